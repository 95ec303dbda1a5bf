/*
 * Builds triangle lists over fixed vertex numbers, in two forms. For ring tiles it writes one list
 * per combination of the four neighbours, one behind the other, and turns the cells along a joined
 * edge into fans over the extra edge vertices; this set is built on the first call and kept. For
 * distant tiles it thins the inside of a grid but keeps its border. As each of those triangles is
 * added, the vertices it covers get the weights that place them on it, and a last check finds any
 * vertex left uncovered.
 */
#include "world/tiles/tile_indices.h"

#include <algorithm>
#include <stdexcept>

namespace {

// Vertices of a ring tile: 7 x 7 of the grid, the 36 middles of its cells, 42 along each edge.
constexpr int RingCells = 6, CellCentres = 49, EdgeStart = 85, EdgeLength = 42, EdgeStep = 7;

// One side of a cell's fan, from corner to corner, by the seven edge vertices between them when joined.
struct FanSide {
    int from, to;
    int joinBit;      // of the neighbour beyond this side
    int edge, along;  // edge vertices run from `along`, backwards for the last two sides
    bool onEdge, backwards;
};

// Walks one side from corner to corner, each triangle starting where the last one ended. A joined
// side gives eight triangles, any other side one.
void addFan(std::vector<std::uint32_t>& indices, int centre, const FanSide& side, int mask) {
    int previous = side.from;
    const auto step = [&](int next) {
        indices.insert(indices.end(),
                       {static_cast<std::uint32_t>(centre), static_cast<std::uint32_t>(previous),
                        static_cast<std::uint32_t>(next)});
        previous = next;
    };
    if (side.onEdge && (mask & side.joinBit)) {
        const int first = EdgeStart + EdgeLength * side.edge + EdgeStep * side.along;
        // Edge vertices are numbered by growing row or column, but the fan goes round the cell, so
        // the right and top sides count down: the top side of column 2 takes 231 to 225.
        for (int k = 0; k < EdgeStep; ++k) step(first + (side.backwards ? EdgeStep - 1 - k : k));
    }
    step(side.to);
}

void addRingCell(std::vector<std::uint32_t>& indices, int row, int column, int mask) {
    const int topLeft = 7 * row + column, topRight = topLeft + 1;
    const int bottomLeft = topLeft + 7, bottomRight = topLeft + 8;
    const FanSide sides[] = {
        {topLeft, bottomLeft, 4, 0, row, column == 0, false},
        {bottomLeft, bottomRight, 2, 1, column, row == RingCells - 1, false},
        {bottomRight, topRight, 1, 2, row, column == RingCells - 1, true},
        {topRight, topLeft, 8, 3, column, row == 0, true},
    };
    // A cell without a joined side keeps the two plain triangles and leaves its middle vertex
    // unused.
    const bool joined = std::any_of(std::begin(sides), std::end(sides), [&](const FanSide& side) {
        return side.onEdge && (mask & side.joinBit);
    });
    if (!joined) {
        for (const int vertex : {topLeft, bottomLeft, topRight, bottomRight, topRight, bottomLeft}) {
            indices.push_back(static_cast<std::uint32_t>(vertex));
        }
        return;
    }
    const int centre = CellCentres + RingCells * row + column;
    for (const FanSide& side : sides) addFan(indices, centre, side, mask);
}

JoinIndexSet buildJoinIndexTables() {
    JoinIndexSet set;
    for (int mask = 0; mask < 16; ++mask) {
        // Both numbers count indices. Mask 0 has 36 cells of 6 and so starts at 0 with 216; mask 1
        // starts at 216 with 378, because its six joined cells take 33 each.
        const auto start = static_cast<std::int32_t>(set.indices.size());
        for (int row = 0; row < RingCells; ++row) {
            for (int column = 0; column < RingCells; ++column) addRingCell(set.indices, row, column, mask);
        }
        set.lists[mask] = {start, static_cast<std::int32_t>(set.indices.size()) - start};
    }
    return set;
}

struct Patch {
    DistantPatchIndices table;
    std::vector<bool> covered;  // by vertex
    int side;                   // vertices along a side

    void addTriangle(int a, int b, int c);
    void addSide(int centre, int from, int to, bool onBorder);
};

void Patch::addTriangle(int a, int b, int c) {
    struct Cell {
        int column, row;
    };
    const auto at = [&](int vertex) { return Cell{vertex % side, vertex / side}; };
    const Cell pa = at(a), pb = at(b), pc = at(c);
    const auto area = [](Cell origin, Cell first, Cell second) {
        return (second.column - origin.column) * (first.row - origin.row) -
               (second.row - origin.row) * (first.column - origin.column);
    };
    // Twice the triangle's area, positive in the order top left, bottom left, top right. A
    // triangle that is reversed or has collapsed to a line is refused.
    const int whole = area(pa, pb, pc);
    if (whole <= 0) throw std::runtime_error("Bad distant winding");
    for (const int vertex : {a, b, c}) table.indices.push_back(static_cast<std::uint16_t>(vertex));

    const auto [left, right] = std::minmax({pa.column, pb.column, pc.column});
    const auto [top, bottom] = std::minmax({pa.row, pb.row, pc.row});
    for (int row = top; row <= bottom; ++row) {
        for (int column = left; column <= right; ++column) {
            const int vertex = row * side + column;
            // The weights of b and c, in units of the whole triangle.
            const int wb = area(pa, {column, row}, pc), wc = area(pa, pb, {column, row});
            // Whole numbers make these tests exact: a vertex on an edge counts as inside, and
            // covered leaves it to the first triangle that reaches it. Midway between a and c,
            // with whole = 4, wb is 0 and wc is 2, which gives the weights 0 and 0.5.
            if (covered[vertex] || wb < 0 || wc < 0 || wb + wc > whole) continue;
            covered[vertex] = true;
            if (vertex == a || vertex == b || vertex == c) continue;
            table.interpolations.push_back({static_cast<std::uint16_t>(vertex), static_cast<std::uint16_t>(a),
                                            static_cast<std::uint16_t>(b), static_cast<std::uint16_t>(c),
                                            static_cast<float>(wb) / static_cast<float>(whole),
                                            static_cast<float>(wc) / static_cast<float>(whole)});
        }
    }
}

void Patch::addSide(int centre, int from, int to, bool onBorder) {
    // On the border the division leaves the distance between neighbouring vertices, 1 or side with
    // the sign of the walk; elsewhere one triangle spans the whole side.
    const int step = onBorder ? (to - from) / table.stride : to - from;
    for (int vertex = from; vertex != to; vertex += step) addTriangle(centre, vertex, vertex + step);
}

}  // namespace

const JoinIndexSet& joinIndexTables() {
    static const JoinIndexSet set = buildJoinIndexTables();
    return set;
}

// segments must be a multiple of stride, or the right and bottom borders are not recognised. With
// stride 1 a cell's centre falls on its corner and addTriangle throws. The 16-bit indices allow at
// most 255 segments.
DistantPatchIndices buildDistantPatchIndices(int segments, int stride) {
    const int side = segments + 1;
    Patch patch{{segments, stride, {}, {}}, std::vector<bool>(static_cast<std::size_t>(side) * side), side};
    for (int row = 0; row < segments; row += stride) {
        for (int column = 0; column < segments; column += stride) {
            const int topLeft = row * side + column, bottomLeft = topLeft + stride * side;
            const int topRight = topLeft + stride, bottomRight = bottomLeft + stride;
            const bool left = column == 0, right = column + stride == segments;
            const bool top = row == 0, bottom = row + stride == segments;
            if (!left && !right && !top && !bottom) {
                patch.addTriangle(topLeft, bottomLeft, topRight);
                patch.addTriangle(topRight, bottomLeft, bottomRight);
                continue;
            }
            const int centre = topLeft + stride / 2 * (side + 1);
            patch.addSide(centre, topLeft, bottomLeft, left);
            patch.addSide(centre, bottomLeft, bottomRight, bottom);
            patch.addSide(centre, bottomRight, topRight, right);
            patch.addSide(centre, topRight, topLeft, top);
        }
    }
    if (std::find(patch.covered.begin(), patch.covered.end(), false) != patch.covered.end()) {
        throw std::runtime_error("Bad distant coverage");
    }
    // A plain return would copy both lists, since table is a member and not the local itself.
    return std::move(patch.table);
}
