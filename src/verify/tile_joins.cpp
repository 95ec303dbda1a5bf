// The land without cracks, holes or doubles: how ring tiles join their neighbours, and whether each square of
// the plans around a viewer on the move is drawn exactly once.
#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <ostream>

#include "foundation/run_log.h"
#include "verify/suites.h"
#include "world/layout/grid.h"
#include "world/layout/start_anchor.h"
#include "world/terrain/height_field.h"
#include "world/tiles/tile_indices.h"
#include "world/tiles/tile_mesh.h"

namespace {

// Each side is one bit, so the masks 0 to 15 name every combination: 5 is both x sides. A set bit
// asks for a fine border on that side.
constexpr int PlusX = 1, PlusZ = 2, MinusX = 4, MinusZ = 8;  // sides of a ring tile, as in its join masks

// One instance runs through all tiles and masks. Flags only fall, counts add up, and the error and
// the gap keep their largest value.
struct JoinFindings {
    bool closed = true, onLattice = true;
    int borderEdges = 0, fineEndpoints = 0, coarseEndpoints = 0;
    double areaError = 0;  // m2
    double gap = 0;        // metres between a border vertex and the ground's lattice
};

// In a closed surface with one winding, an inner edge is used twice in opposite directions, giving
// count 2 and balance 0. An outer edge has count 1 and balance 1 or -1. Two triangles wound
// against each other would leave a balance of 2 or -2.
struct EdgeUse {
    int count = 0, balance = 0;  // balance: uses from the smaller index to the larger, less the others
};
using EdgeTally = std::map<std::pair<std::uint32_t, std::uint32_t>, EdgeUse>;

// Returns the area that the triangles cover in plan.
double tallyEdges(const MeshBuilder& mesh, JoinIndexSet::List list, EdgeTally& edges, JoinFindings& found) {
    double area = 0;
    for (int i = list.start; i < list.start + list.count; i += 3) {
        const std::uint32_t corners[] = {mesh.indices.at(i), mesh.indices.at(i + 1), mesh.indices.at(i + 2)};
        const MeshVertex &a = mesh.vertices.at(corners[0]), &b = mesh.vertices.at(corners[1]),
                         &c = mesh.vertices.at(corners[2]);
        // Twice the signed area in plan, worked in double from the float positions. It is positive
        // for a triangle that faces up, so flipped triangles and those without area both break the
        // closure.
        const double twice =
            (double{b.z} - a.z) * (double{c.x} - a.x) - (double{b.x} - a.x) * (double{c.z} - a.z);
        if (twice <= 0) found.closed = false;
        area += twice / 2;
        for (int corner = 0; corner < 3; ++corner) {
            const std::uint32_t from = corners[corner], to = corners[(corner + 1) % 3];
            // The smaller index goes first, so both directions of an edge share one entry and only
            // the balance tells them apart.
            EdgeUse& edge = edges[std::minmax(from, to)];
            ++edge.count;
            edge.balance += to < from ? -1 : 1;
        }
    }
    return area;
}

// Both ends must lie exactly on the same side. An edge between two different sides returns 0 and
// is then judged as an inner edge, which needs a second triangle.
int sideOf(const MeshVertex& a, const MeshVertex& b) {
    if (a.x == 0 && b.x == 0) return MinusX;
    if (a.x == 256 && b.x == 256) return PlusX;
    if (a.z == 0 && b.z == 0) return MinusZ;
    if (a.z == 256 && b.z == 256) return PlusZ;
    return 0;
}

// Checks one end of a border edge against the ground. A tile side has 96 lattice steps, so a
// coarse side of 6 edges may only use every 16th: a vertex at 128 m has index 48 and passes.
void checkEndpoint(const TileKey& tile, const MeshVertex& vertex, bool fine, JoinFindings& found) {
    const auto latticeIndex = [](float metres) { return std::llround(metres / LatticePitch); };
    const std::int64_t i = latticeIndex(vertex.x), j = latticeIndex(vertex.z);
    ++(fine ? found.fineEndpoints : found.coarseEndpoints);
    if (!fine && (i % 16 != 0 || j % 16 != 0)) found.onLattice = false;
    // The ground is rounded to float like the vertex, which lets verifyJoins demand a gap of
    // exactly 0.
    const auto ground = static_cast<float>(latticeHeight(96 * tile.x + i, 96 * tile.z + j));
    found.gap = std::max(found.gap, std::abs(double{vertex.y} - ground));
}

// Judges one mask by its edges and its area together. Closed edges alone would not show that the
// whole square is covered, and the right area alone would not show a crack. The full tile is 256
// by 256 m, so 65536 m2.
void checkJoin(const TileKey& tile, const MeshBuilder& mesh, int mask, JoinFindings& found) {
    EdgeTally edges;
    const double area = tallyEdges(mesh, joinIndexTables().lists[mask], edges, found);
    found.areaError = std::max(found.areaError, std::abs(area - 65536));

    std::map<int, int> sideEdges;
    for (const auto& [ends, use] : edges) {
        const MeshVertex &a = mesh.vertices[ends.first], &b = mesh.vertices[ends.second];
        const int side = sideOf(a, b);
        if (side == 0) {
            if (use.count != 2 || use.balance != 0) found.closed = false;
            continue;
        }
        if (use.count != 1 || std::abs(use.balance) != 1) found.closed = false;
        ++sideEdges[side];
        ++found.borderEdges;
        // A corner of the tile is visited from both of its sides. With only PlusX set, the corner
        // at x = 256, z = 0 is checked as fine from one side and as coarse from the other.
        for (const MeshVertex* end : {&a, &b}) checkEndpoint(tile, *end, (mask & side) != 0, found);
    }
    for (const int side : {PlusX, PlusZ, MinusX, MinusZ}) {
        // A side without any edge reads as 0 here and fails too.
        if (sideEdges[side] != ((mask & side) ? 48 : 6)) found.closed = false;
    }
}

// A ring tile stands on the same vertices as the block that it replaces.
void compareWithBlock(const TileKey& tile, const MeshBuilder& mesh, JoinFindings& found) {
    // The shift rounds down and the mask gives the place inside the block, also below zero: tile
    // -1 is square 7 of block -1, and tile 8 is square 0 of block 1.
    const TileKey block{tile.x >> 3, tile.z >> 3, 8};
    const MeshBuilder blockMesh = buildTerrainTile({block, 48}).mesh;
    const int squareX = static_cast<int>(tile.x & 7), squareZ = static_cast<int>(tile.z & 7);
    for (int row = 0; row < 7; ++row) {
        for (int column = 0; column < 7; ++column) {
            const MeshVertex& a = mesh.vertices.at(7 * row + column);
            // The block has 49 vertices to a row and 6 segments to each of its 8 squares. For tile
            // {7, 8} the first vertex is therefore number 42 of row 0.
            const MeshVertex& b = blockMesh.vertices.at(49 * (6 * squareZ + row) + 6 * squareX + column);
            // Heights and normals must be identical, or the land would jump when one replaces the
            // other. The positions are counted from different corners, so they get a small
            // tolerance.
            const bool same = a.y == b.y && a.nx == b.nx && a.ny == b.ny && a.nz == b.nz &&
                              std::abs(b.x - 256 * squareX - a.x) <= 2e-4 &&
                              std::abs(b.z - 256 * squareZ - a.z) <= 2e-4;
            if (!same) found.onLattice = false;
        }
    }
}

void verifyJoins(VerifyContext& context) {
    JoinFindings found;
    // These tiles sit at the edges of their blocks on both sides of the origin, and one lies far
    // out.
    for (const TileKey tile : {TileKey{-1, -1, 0}, {7, 8, 0}, {-8, 7, 0}, {39729, -57589, 0}}) {
        const MeshBuilder mesh = buildTerrainTile({tile, 6}).mesh;
        // Each join is only a range in the mesh's index list, so one mesh serves all 16 masks.
        for (int mask = 0; mask < 16; ++mask) checkJoin(tile, mesh, mask, found);
        compareWithBlock(tile, mesh, found);
    }
    runLog() << "transition edges=" << found.borderEdges << " area error m2=" << found.areaError
             << " fine endpoints=" << found.fineEndpoints << " coarse endpoints=" << found.coarseEndpoints
             << " max gap m=" << found.gap << std::endl;
    reportCheck(context, found.closed && found.areaError < 0.01,
                "all 16 joins oriented, closed and covering one tile");
    reportCheck(context, found.onLattice && found.gap == 0, "coarse and fine joins on actual signed lattice");
}

struct PlanFindings {
    bool owned = true;    // each square belongs to the block that its coordinates name
    bool covered = true;  // and is drawn exactly once
    int plans = 0, squares = 0;
    std::size_t mostRequests = 0;
};

// The block of a tile, by plain division.
std::int64_t ownerOf(std::int64_t tile) { return (tile - (tile % 8 + 8) % 8) / 8; }

// Far and negative tiles open their square in the right block.
bool ownershipHoldsFarOut() {
    for (const std::int64_t v : {-1000000001, -16, -15, -1, 0, 14, 15, 1223456789}) {
        const std::int64_t owner = ownerOf(v);
        const TileDrawSet draw = buildTileDrawSet({{{v, v, 1}, 12}});
        const auto block = draw.find({owner, owner, 8});
        // Tile v lies at the same place s along x and z, so its bit is s + 8 * s. For -15 the
        // owner is -2, s is 1 and the bit is 9; no other bit may be set.
        if (block == draw.end() || block->second.coverage != std::uint64_t{1} << 9 * (v - 8 * owner))
            return false;
    }
    return true;
}

// Counts who draws each of the block's 64 squares. A block that is not in the draw set is taken
// with coverage 0, as one from which no tile has taken a square.
void checkBlock(const TileKey& block, const TileDrawSet& draw, PlanFindings& found) {
    const auto entry = draw.find(block);
    std::array<int, 64> draws{};  // by the block itself
    forEachOpenRun(entry == draw.end() ? 0 : entry->second.coverage, [&](int first, int count) {
        // A run outside the block must not reach the array below, so it is recorded as a failure
        // and dropped.
        if (first < 0 || first + count > 64) {
            found.covered = false;
            return;
        }
        for (int square = first; square < first + count; ++square) ++draws[square];
    });
    for (int square = 0; square < 64; ++square) {
        // Squares run along x first. In block {-1, -1}, square 10 is tile {-6, -7}, and its low
        // bits give 2 + 8 * 1 = 10 again.
        const std::int64_t x = 8 * block.x + square % 8, z = 8 * block.z + square / 8;
        if (ownerOf(x) != block.x || ownerOf(z) != block.z || (x & 7) + 8 * (z & 7) != square)
            found.owned = false;
        // The three terms are the tile at level 1, the ring tile at level 0 and the block itself.
        // A sum of 0 is a hole, and 2 or more is a double.
        if (draw.contains({x, z, 1}) + draw.contains({x, z, 0}) + draws[square] != 1) found.covered = false;
        ++found.squares;
    }
}

void checkPlan(Vec3 viewer, Vec3 velocity, PlanFindings& found) {
    const TilePlan plan = planTileRequests(viewer, velocity);
    const TileDrawSet draw = buildTileDrawSet(plan);
    found.mostRequests = std::max(found.mostRequests, plan.size());
    ++found.plans;

    const TileKey under = tileKeyAt(viewer);
    const auto planned = plan.find(under);
    // The viewer's own tile must be drawn, and requested with at least 48 segments.
    if (!draw.contains(under) || planned == plan.end() || planned->second < 48) found.covered = false;
    for (const auto& [key, segments] : plan) {
        if (key.level == 8) checkBlock(key, draw, found);
        if (key.level != 1) continue;
        // Each tile of level 1 needs its block in the plan, and on all four sides another tile of
        // level 1 or a ring tile, so that it never borders directly on a bare block.
        if (!plan.contains({key.x >> 3, key.z >> 3, 8})) found.covered = false;
        for (const auto& [x, z] : {std::pair{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) {
            if (!plan.contains({key.x + x, key.z + z, 1}) && !plan.contains({key.x + x, key.z + z, 0}))
                found.covered = false;
        }
    }
}

void verifyPlans(VerifyContext& context) {
    constexpr double speed = 157;  // m/s
    struct Leg {
        double seconds;
        bool outbound;
    };
    // Seconds measure the distance from the start, not the time of the flight: {96, false} is
    // 15072 m out, flying home. Eight legs on four headings give 32 plans.
    constexpr Leg legs[] = {{0, true},  {11, true},  {30, true},  {59, true},
                            {96, true}, {122, true}, {96, false}, {37, false}};
    PlanFindings found;
    for (const double heading : {0.2, 2.17, 3.91, 5.66}) {
        const Vec3 direction = directionFromYaw(heading);
        for (const Leg leg : legs) {
            const Vec3 velocity = speed * direction;
            checkPlan(startAnchor.player + leg.seconds * velocity, leg.outbound ? velocity : -velocity,
                      found);
        }
    }
    runLog() << "panorama plans=" << found.plans << " patch checks=" << found.squares
             << " max requests=" << found.mostRequests << std::endl;
    reportCheck(context, found.owned && ownershipHoldsFarOut(),
                "signed block ownership and origin crossings");
    reportCheck(context, found.covered && found.mostRequests < 880,
                "no duplicate or missing patch in sampled outbound and return plans");
}

}  // namespace

void verifyTileJoins(VerifyContext& context) {
    verifyJoins(context);
    verifyPlans(context);
}
