/*
 * Arranges a mesh so that one index list serves several distances, by drawing more or less of it.
 * simplify() first takes the leaves out and appends thinned copies behind everything else, with a
 * range for each group; then it sorts the solid triangles from large to small into runs.
 * countLarger() and thinnessAt() tell what to draw of these for a given view. Runs and ranges hold
 * places in the index list, so nothing before them may shift afterwards.
 */
#include "render/simple_meshes.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <span>
#include <utility>

#include "world/layout/grid.h"
#include "world/vegetation/leaf_balls.h"

namespace {

// Metres; triangles are sorted into those up to the one and above the next.
constexpr std::array<double, 14> Sizes{1e9, 4, 2.8, 2, 1.4, 1, 0.7, 0.4, 0.2, 0.1, 0.07, 0.05, 0.035, 0.025};
// The ground is divided until a square holds about so many: 6000 triangles give 2 x 2 squares, and
// from 96000 on it stays at 8 x 8.
constexpr double TrianglesASquare = 1500;
constexpr int MostAcross = 8;

using Triangle = std::array<std::uint32_t, 3>;

Vec3 placeOf(const MeshVertex& vertex) { return {vertex.x, vertex.y, vertex.z}; }

double longestEdge(const MeshBuilder& mesh, const Triangle& triangle) {
    const auto at = [&](int i) { return placeOf(mesh.vertices[triangle[i]]); };
    return std::max({vectorLength(at(1) - at(0)), vectorLength(at(2) - at(1)), vectorLength(at(0) - at(2))});
}

// The squares on the ground in which triangles belong together.
struct Squares {
    VertexBounds bounds;
    int across;

    std::size_t indexOf(const MeshVertex& vertex) const {
        // A vertex on the far edge would come out as `across`, hence the clamp; the least length
        // of 1e-3 avoids a division by zero where all lie in line.
        const auto along = [&](double place, double low, double high) {
            return std::clamp(static_cast<int>(across * (place - low) / std::max(high - low, 1e-3)), 0,
                              across - 1);
        };
        return static_cast<std::size_t>(along(vertex.x, bounds.low.x, bounds.high.x) +
                                        across * along(vertex.z, bounds.low.z, bounds.high.z));
    }
};

}  // namespace

// Reorders the indices from `first` to `end` in place, by falling size and within a size square by
// square. The part must consist of whole triangles; their winding stays. An empty part gives no
// runs.
std::vector<SizedRun> sortBySize(MeshBuilder& mesh, std::size_t first, std::size_t end) {
    Squares squares{{}, 1};
    for (std::size_t i = first; i < end; ++i) squares.bounds.add(mesh.vertices[mesh.indices[i]]);
    const double triangles = static_cast<double>(end - first) / 3;
    squares.across = std::clamp(static_cast<int>(std::sqrt(triangles / TrianglesASquare)), 1, MostAcross);
    const auto squareCount = static_cast<std::size_t>(squares.across * squares.across);

    std::vector<std::vector<Triangle>> piles(Sizes.size() * squareCount);
    for (std::size_t i = first; i < end; i += 3) {
        const Triangle triangle{mesh.indices[i], mesh.indices[i + 1], mesh.indices[i + 2]};
        const double longest = longestEdge(mesh, triangle);
        // Climbs from the finest size until the triangle fits: a longest edge of 0.5 passes 0.4
        // and stops at 0.7. The 1e9 in front catches what is longer than 4.
        std::size_t size = Sizes.size() - 1;
        while (longest > Sizes[size]) --size;
        piles[size * squareCount + squares.indexOf(mesh.vertices[triangle[0]])].push_back(triangle);
    }

    std::vector<SizedRun> runs;
    // The piles hold copies, so the old indices can be overwritten from here on.
    auto to = mesh.indices.begin() + static_cast<std::ptrdiff_t>(first);
    for (std::size_t i = 0; i < piles.size(); ++i) {
        if (piles[i].empty()) continue;
        const auto start = static_cast<std::uint32_t>(to - mesh.indices.begin());
        VertexBounds bounds;
        for (const Triangle& triangle : piles[i]) {
            for (const std::uint32_t corner : triangle) bounds.add(mesh.vertices[corner]);
            to = std::copy(triangle.begin(), triangle.end(), to);
        }
        // A run's size is the upper limit of its longest edges, not their mean.
        runs.push_back({start, 3 * static_cast<std::uint32_t>(piles[i].size()), Sizes[i / squareCount],
                        bounds.centre(), vectorLength(bounds.halfExtents())});
    }
    return runs;
}

// As sizes fall from run to run, the sum is also how many indices to draw from the start of the
// first run. For 0.4 it takes the runs of 0.7 and above, which hold the triangles with an edge
// longer than 0.4.
std::uint32_t countLarger(const std::vector<SizedRun>& runs, double size) {
    std::uint32_t count = 0;
    for (const SizedRun& run : runs) count += run.size > size ? run.count : 0;
    return count;
}

namespace {

// A leaf card: the first two of its corners are its foot, the last two its tip.
struct Card {
    std::array<MeshVertex, 4> corners;
    std::pair<std::int32_t, std::int32_t> square;

    bool isNear() const { return isNearLeaf(corners[0].material); }
    // Near leaves sort behind the others, and within both the squares follow each other.
    auto group() const { return std::pair{isNear(), square}; }
};

std::vector<Card> cardsOf(const std::vector<MeshVertex>& vertices, double squareSide) {
    constexpr std::uint32_t tipRow = 3;  // of a card's coordinates
    std::vector<Card> cards;
    for (std::size_t i = 0; i < vertices.size();) {
        if (vertices[i].material < LeafCard) {
            ++i;
            continue;
        }
        // A card has four vertices, or eight with rows between foot and tip. The top four bits of
        // the colour tell the row: if the third vertex is of the tip row, the tip starts there,
        // otherwise at the seventh. Rows between are dropped.
        const std::size_t tip = i + (vertices[i + 2].colour >> 28 == tipRow ? 2 : 6);
        const auto square = [&](float metres) {
            // Rounding down keeps -1 m and 1 m in different squares; a mere cast would put both
            // into square 0.
            return static_cast<std::int32_t>(std::floor(metres / squareSide));
        };
        cards.push_back({{vertices[i], vertices[i + 1], vertices[tip], vertices[tip + 1]},
                         {square(vertices[i].x), square(vertices[i].z)}});
        i = tip + 2;
    }
    // groupsOf() finds groups by their neighbours, so the cards of each must stand together.
    std::stable_sort(cards.begin(), cards.end(),
                     [](const Card& a, const Card& b) { return a.group() < b.group(); });
    return cards;
}

// The card grows about its middle, not its foot, and gets vertices of its own.
void addCard(MeshBuilder& mesh, const Card& card, double size) {
    Vec3 centre;
    for (const MeshVertex& corner : card.corners) centre += 0.25 * placeOf(corner);
    const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
    for (MeshVertex corner : card.corners) {
        const Vec3 place = centre + size * (placeOf(corner) - centre);
        corner.x = static_cast<float>(place.x);
        corner.y = static_cast<float>(place.y);
        corner.z = static_cast<float>(place.z);
        mesh.vertices.push_back(corner);
    }
    addTriangleIndices(mesh, first, first + 2, first + 1);
    addTriangleIndices(mesh, first + 1, first + 2, first + 3);
}

// The card must be so far away that its ball is drawn.
void addBall(MeshBuilder& mesh, const Card& card) {
    const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
    for (std::uint32_t i = 0; i < 3; ++i) {
        MeshVertex corner = card.corners[i];
        // The number of the ball's corner replaces the card's row in the top four bits; the colour
        // below them stays.
        corner.colour = (corner.colour & 0x0FFFFFFF) | (FirstBallCorner + i) << 28;
        mesh.vertices.push_back(corner);
    }
    addTriangleIndices(mesh, first, first + 1, first + 2);
}

// Each index is judged by itself, so a triangle must be either all leaf or not at all.
void removeLeaves(MeshBuilder& mesh) {
    MeshBuilder rest;
    std::vector<std::uint32_t> moved(mesh.vertices.size());
    for (std::size_t i = 0; i < mesh.vertices.size(); ++i) {
        // Leaves get an entry too, but it is not read.
        moved[i] = static_cast<std::uint32_t>(rest.vertices.size());
        if (mesh.vertices[i].material < LeafCard) rest.vertices.push_back(mesh.vertices[i]);
    }
    for (const std::uint32_t index : mesh.indices) {
        if (mesh.vertices[index].material < LeafCard) rest.indices.push_back(moved[index]);
    }
    mesh = std::move(rest);
}

// Cards of one square, and what they take up.
struct CardGroup {
    // Only a view: the sorted cards must outlive the group.
    std::span<const Card> cards;
    Vec3 centre;
    double radius;
};

std::vector<CardGroup> groupsOf(const std::vector<Card>& cards) {
    constexpr double margin = 1.5;  // for the wind, and cards that are enlarged
    std::vector<CardGroup> groups;
    for (auto first = cards.begin(); first != cards.end();) {
        const auto end = std::find_if(first, cards.end(),
                                      [&](const Card& card) { return card.group() != first->group(); });
        VertexBounds bounds;
        for (auto card = first; card != end; ++card) {
            for (const MeshVertex& corner : card->corners) bounds.add(corner);
        }
        groups.push_back({{first, end}, bounds.centre(), vectorLength(bounds.halfExtents()) + margin});
        first = end;
    }
    return groups;
}

// Adds the cards of a group that are drawn at a distance. Crowns leave out what the shaders draw no more;
// of plants on the ground each is added, every third or every seventh, enlarged so that they stay as full.
void addCards(MeshBuilder& mesh, std::span<const Card> cards, int thinness) {
    const std::size_t every = thinness == 0 ? 1 : thinness == 1 ? 3 : 7;
    // Starts anew with each group, so its first plant stays even when thinnest: of 20 plants the
    // 1st, 8th and 15th.
    std::size_t plants = 0;
    for (const Card& card : cards) {
        const LeafBall ball = ballOf(card.corners[0]);
        if (ball.reach > 0) {
            if (thinness == 2 && (ball.kind & StaysFar) != 0)
                addBall(mesh, card);
            else if (thinness == 0 || (thinness == 1 && ball.side > 0))
                addCard(mesh, card, 1);
        } else if (plants++ % every == 0) {
            // The root makes up for the area: a third of the cards, with sides 1.73 times as long,
            // cover as much as all did.
            addCard(mesh, card, std::sqrt(static_cast<double>(every)));
        }
    }
}

// All leaves, fewer and fewest.
void thinLeaves(MeshBuilder& mesh, bool distant) {
    // Copies, because removeLeaves() drops the vertices from which they were read.
    const std::vector<Card> cards = cardsOf(mesh.vertices, distant ? TileSize : 32);
    if (cards.empty()) return;
    const std::vector<CardGroup> groups = groupsOf(cards);
    removeLeaves(mesh);
    for (const bool near : {false, true}) {
        for (int thinness = distant ? 2 : 0; thinness < 3; ++thinness) {
            for (const CardGroup& group : groups) {
                if (group.cards[0].isNear() != near) continue;
                const auto first = static_cast<std::uint32_t>(mesh.indices.size());
                addCards(mesh, group.cards, thinness);
                // The last value is twice the thinness, plus 1 for near leaves: 3 is a near group
                // thinned once. Distant meshes have only 4 and 5. A group that added nothing still
                // gets its range, with a count of 0.
                mesh.ranges.push_back({first, static_cast<std::uint32_t>(mesh.indices.size()) - first,
                                       group.centre, group.radius,
                                       static_cast<std::uint8_t>(2 * thinness + near)});
            }
        }
    }
}

}  // namespace

void turnOutwards(MeshBuilder& mesh) {
    // Taken before the loop, so that the reversed triangles appended below are not visited
    // themselves.
    const std::size_t end = mesh.indices.size();
    for (std::size_t i = 0; i < end; i += 3) {
        const Triangle triangle{mesh.indices[i], mesh.indices[i + 1], mesh.indices[i + 2]};
        const MeshVertex &a = mesh.vertices[triangle[0]], &b = mesh.vertices[triangle[1]],
                         &c = mesh.vertices[triangle[2]];
        if (a.material == TileGround || a.material > BoulderStone) continue;
        if (a.material > Bark && a.material < BoulderStone) {
            // These materials get a second triangle with the opposite winding, so one of the two
            // faces the eye from either side.
            addTriangleIndices(mesh, triangle[0], triangle[2], triangle[1]);
            continue;
        }
        // The vertex normals decide which side is out. With corners (0,0,0), (1,0,0), (0,0,1) the
        // face points to (0,-1,0); if the normals point up, the product is -3 and two corners are
        // swapped.
        const Vec3 face = cross(placeOf(b) - placeOf(a), placeOf(c) - placeOf(a));
        if (dot(face, {a.nx + b.nx + c.nx, a.ny + b.ny + c.ny, a.nz + b.nz + c.nz}) < 0)
            std::swap(mesh.indices[i + 1], mesh.indices[i + 2]);
    }
}

// Leaves come first because thinning moves them to the end, where the second search below needs
// them. Sorting then permutes only the solid indices in front, so the leaf ranges stay valid.
std::vector<SizedRun> simplify(MeshBuilder& mesh, int segments) {
    thinLeaves(mesh, segments == 12 || segments == 24);
    const auto before = [&](auto belongs) {
        // A binary search: ground and water must already stand at the head of the index list, or
        // the border found is meaningless.
        const auto place =
            std::partition_point(mesh.indices.begin(), mesh.indices.end(),
                                 [&](std::uint32_t index) { return belongs(mesh.vertices[index].material); });
        return static_cast<std::size_t>(place - mesh.indices.begin());
    };
    const std::size_t first =
        before([](float m) { return m == TileGround || (m >= RiverWater && m <= FlyingFoam); });
    return sortBySize(mesh, first, before([](float m) { return m < LeafCard; }));
}

// Nearness goes first: below MostCardReach all leaves are drawn, however coarse the pixel. The
// result matches half the last value of a leaf range, rounded down.
int thinnessAt(double nearest, double pixel) {
    return nearest < MostCardReach ? 0 : pixel < CoarsePixel ? 1 : 2;
}
