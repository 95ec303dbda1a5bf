// Ring tiles and blocks: every 16th vertex of the terrain lattice.
#include "world/layout/grid.h"
#include "world/tiles/tile_build.h"
#include "world/tiles/tile_indices.h"

namespace {

constexpr int CoarseStep = 16;  // lattice cells
constexpr int SquareCells = 6;  // of this grid, along the side of a 256 m square
constexpr int SquareLattice = 96;

// The middles of the cells, then the vertices that a finer neighbour has along each edge; the join index
// tables name them by this order.
void addJoinVertices(MeshBuilder& mesh, const TileKey& key) {
    LatticeGround ground(key);
    const auto add = [&](int column, int row) {
        addGroundVertex(mesh, key.origin(), {column * LatticePitch, ground(column, row), row * LatticePitch},
                        ground.normalAt(column, row));
    };
    constexpr int middle = CoarseStep / 2, last = SquareCells * CoarseStep;
    for (int row = 0; row < last; row += CoarseStep) {
        for (int column = 0; column < last; column += CoarseStep) add(column + middle, row + middle);
    }
    for (int edge = 0; edge < 4; ++edge) {
        for (int along = 2; along < last; along += 2) {
            if (along % CoarseStep == 0) continue;  // a vertex of the grid
            if (edge == 0) add(0, along);
            if (edge == 1) add(along, last);
            if (edge == 2) add(last, along);
            if (edge == 3) add(along, 0);
        }
    }
}

// Square by square, so that those with finer tiles can be left out.
void addBlockIndices(MeshBuilder& mesh, int segments) {
    mesh.indices.reserve(13824);
    for (int square = 0; square < 64; ++square) {
        const int firstRow = SquareCells * (square / 8), firstColumn = SquareCells * (square % 8);
        for (int row = firstRow; row < firstRow + SquareCells; ++row) {
            for (int column = firstColumn; column < firstColumn + SquareCells; ++column) {
                const auto topLeft = static_cast<std::uint32_t>(row * (segments + 1) + column);
                const std::uint32_t bottomLeft = topLeft + static_cast<std::uint32_t>(segments + 1);
                addTriangleIndices(mesh, topLeft, bottomLeft, topLeft + 1);
                addTriangleIndices(mesh, bottomLeft + 1, topLeft + 1, bottomLeft);
            }
        }
    }
}

}  // namespace

MeshBuilder buildTerrainTileCoarse(const TileKey& key, int segments) {
    const std::int64_t latticeSpan = SquareLattice * (key.level > 1 ? key.level : 1);
    const HeightGrid heights(key.x * latticeSpan, key.z * latticeSpan, CoarseStep, segments);
    MeshBuilder mesh;
    mesh.vertices.reserve(key.level == 0 ? 253 : 2401);
    for (int row = 0; row <= segments; ++row) {
        for (int column = 0; column <= segments; ++column) {
            addGroundVertex(mesh, key.origin(), heights.at(row, column), heights.normalAt(row, column));
        }
    }
    if (key.level == 0) {
        addJoinVertices(mesh, key);
        mesh.indices = joinIndexTables().indices;
    } else {
        addBlockIndices(mesh, segments);
    }
    return mesh;
}
