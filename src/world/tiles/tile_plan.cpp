/*
 * Turns a viewer's position and velocity into a plan, a map from square to mesh segments, and the
 * plan into what is drawn. The passes share one plan: the first two assign the distant blocks and
 * the near tiles, and those for lakes, home and named places then only raise them. The coarse ring
 * comes last, because it depends on where all the fine tiles lie. The draw set is read from the
 * finished plan and tells how ring tiles and blocks meet finer ground.
 */
#include "world/tiles/tile_plan.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <vector>

#include "foundation/seed.h"
#include "world/layout/channel.h"
#include "world/layout/grid.h"
#include "world/layout/regions.h"
#include "world/layout/river.h"
#include "world/layout/tarn.h"
#include "world/surface/surface.h"

namespace {

// A ring tile has cells of 256 / 6 = 42.7 m, and a block, eight tiles wide, has 2048 / 48 = 42.7 m
// too. Changing one number alone would give the two different grids.
constexpr int RingSegments = 6, BlockSegments = 48;
constexpr double TileReach = 2010;                     // metres from the viewer
constexpr double FineReach = 621, MediumReach = 1280;  // of tiles with 48 and 24 segments

struct Viewer {
    Vec3 position, ahead;  // ahead: where the viewer will be in 2.3 s

    double distanceTo(Vec3 point) const {
        return std::min(horizontalLength(point - position), horizontalLength(point - ahead));
    }
};

// Goes with the `& 7` in buildTileDrawSet: tile -1 is square 7 of block -1, where a division would
// put it into block 0.
std::int64_t blockOf(std::int64_t tile) { return tile >> 3; }  // rounds down

// Adds the tile where it is missing, and never takes detail away.
void raise(TilePlan& plan, std::int64_t x, std::int64_t z, int segments) {
    int& planned = plan[{x, z, 1}];
    planned = std::max(planned, segments);
}

void planBlocks(TilePlan& plan, const Viewer& viewer) {
    const std::int64_t blockX = blockOf(tileIndexAt(viewer.position.x));
    const std::int64_t blockZ = blockOf(tileIndexAt(viewer.position.z));
    for (std::int64_t z = blockZ - 11; z <= blockZ + 11; ++z) {
        for (std::int64_t x = blockX - 11; x <= blockX + 11; ++x) {
            const TileKey block{x, z, 8};
            if (viewer.distanceTo(block.centre()) < BlockReach) plan[block] = BlockSegments;
        }
    }
}

void planNearTiles(TilePlan& plan, const Viewer& viewer) {
    const std::int64_t tileX = tileIndexAt(viewer.position.x), tileZ = tileIndexAt(viewer.position.z);
    for (std::int64_t z = tileZ - 10; z <= tileZ + 10; ++z) {
        for (std::int64_t x = tileX - 10; x <= tileX + 10; ++x) {
            const TileKey tile{x, z};
            const double distance = viewer.distanceTo(tile.centre());
            if (distance >= TileReach) continue;
            const int byDistance = distance < FineReach ? 48 : distance < MediumReach ? 24 : 12;
            // Assigned, not raised, so this pass has to run before those that call raise, or it
            // would undo them. At 700 m the distance asks for 24 segments, which the region can
            // only increase; at exactly 1280 m it asks for 12.
            plan[tile] = isFullDetailTile(x, z) ? 96 : std::max(byDistance, tileDetailByRegion(x, z));
        }
    }
}

// The shores of the lakes around are seen from far away.
void planTarns(TilePlan& plan, const Viewer& viewer) {
    const std::int64_t cellX = regionIndexAt(viewer.position.x), cellZ = regionIndexAt(viewer.position.z);
    for (std::int64_t cz = cellZ - 1; cz <= cellZ + 1; ++cz) {
        for (std::int64_t cx = cellX - 1; cx <= cellX + 1; ++cx) {
            const RegionRecord region = computeRegionRecord(cx, cz);
            if (region.kind != Meadow) continue;
            const Vec3 tarn = seededRegionFeature(region).position;
            if (horizontalLength(tarn - viewer.position) > 4370) continue;

            const std::int64_t tileX = tileIndexAt(tarn.x), tileZ = tileIndexAt(tarn.z);
            for (std::int64_t z = tileZ - 3; z <= tileZ + 3; ++z) {
                for (std::int64_t x = tileX - 3; x <= tileX + 3; ++x) {
                    if (horizontalLength(TileKey{x, z}.centre() - tarn) < 617) raise(plan, x, z, 12);
                }
            }
        }
    }
}

int homeDetail(int x, int z) {
    if (isFullDetailTile(x, z)) return 96;
    // The middle of home gets 48 segments, its last row z = 3 only 24. Elsewhere a tile gets 48
    // when x is not negative and its centre is less than 296 m in z from the river's course. 0
    // means no wish, and planHome then leaves the tile as it is.
    if (-2 <= x && x <= 2 && -2 <= z && z <= 3) return z == 3 ? 24 : 48;
    const Vec3 centre = TileKey{x, z}.centre();
    return x >= 0 && std::abs(centre.z - riverCourseAt(centre.x).centreZ) < 296 ? 48 : 0;
}

void planHome(TilePlan& plan, const Viewer& viewer) {
    if (horizontalLength(viewer.position - Vec3{1216, 0, -640}) >= 8650) return;
    for (int z = -9; z <= 3; ++z) {
        for (int x = -6; x <= 13; ++x) {
            if (const int segments = homeDetail(x, z)) raise(plan, x, z, segments);
        }
    }
}

// The places of the default world keep their detail wherever they are in view.
struct DetailedTiles {
    int x0, x1, z0, z1;  // the last ones are included
    int segments;
    bool onChannelOnly = false;
};
struct DetailedPlace {
    double x, z, reach;
    bool atReach;  // also from exactly that far
    std::array<DetailedTiles, 3> tiles;
};

// clang-format off
constexpr DetailedPlace FanTable{-4352, 384, 7860, true, {{
    {-21, -14, -2, 4, 24}, {-20, -15, -1, 3, 96}}}};
// Boxes may overlap, since raise keeps the higher number: of these 6 by 7 tiles the inner 4 by 5
// get 96 segments, and a rim one tile wide gets at least 24.
constexpr DetailedPlace LongFold{-3584, -3200, 7860, true, {{
    {-17, -12, -16, -10, 24}, {-16, -13, -15, -11, 96}}}};
constexpr DetailedPlace FallStream{-3381, -420, 4460, false, {{
    {-14, -14, -4, 0, 48}, {-14, -14, -2, -2, 96}, {-13, -13, -6, -2, 48}}}};
constexpr DetailedPlace FoldCamp{-2688, -3968, 3890, false, {{
    {-13, -8, -20, -14, 48, true}, {-11, -11, -16, -16, 96, true}}}};
constexpr DetailedPlace WindSteps{-4992, -1152, 4150, false, {{
    {-22, -18, -6, -3, 24}, {-22, -18, -5, -4, 48}, {-20, -20, -5, -5, 96}}}};
// clang-format on

void planPlace(TilePlan& plan, const Viewer& viewer, const DetailedPlace& place) {
    const double distance = viewer.distanceTo({place.x, 0, place.z});
    if (distance > place.reach || (distance == place.reach && !place.atReach)) return;
    for (const DetailedTiles& tiles : place.tiles) {
        // A place with fewer than three boxes leaves the others zeroed.
        if (tiles.segments == 0) continue;
        for (int x = tiles.x0; x <= tiles.x1; ++x) {
            for (int z = tiles.z0; z <= tiles.z1; ++z) {
                if (!tiles.onChannelOnly || tileOnDescendingChannel(x, z)) raise(plan, x, z, tiles.segments);
            }
        }
    }
}

struct Neighbour {
    int x, z;
};
constexpr std::array<Neighbour, 4> Neighbours{{{1, 0}, {0, 1}, {-1, 0}, {0, -1}}};  // by join-mask bit

// A coarse tile on every free side of a finer one.
void planRing(TilePlan& plan) {
    // Collected first, so that the plan does not change while it is walked. A square beside two
    // finer tiles is listed twice, which the assignment at the end makes harmless.
    std::vector<TileKey> ring;
    for (const auto& [key, segments] : plan) {
        if (key.level != 1) continue;
        for (const Neighbour side : Neighbours) {
            if (!plan.contains({key.x + side.x, key.z + side.z, 1}))
                ring.push_back({key.x + side.x, key.z + side.z, 0});
        }
    }
    for (const TileKey& key : ring) plan[key] = RingSegments;
}

}  // namespace

TilePlan planTileRequests(Vec3 position, Vec3 velocity) {
    const Viewer viewer{position, position + 2.3 * velocity};
    TilePlan plan;
    planBlocks(plan, viewer);
    planNearTiles(plan, viewer);
    planTarns(plan, viewer);
    planHome(plan, viewer);
    if (isAuthoredWorld()) {
        for (const DetailedPlace& place : {FanTable, LongFold, FallStream, FoldCamp, WindSteps}) {
            planPlace(plan, viewer, place);
        }
    }
    planRing(plan);
    return plan;
}

TileDrawSet buildTileDrawSet(const TilePlan& plan) {
    TileDrawSet draw;
    for (const auto& [key, segments] : plan) {
        if (key.level > 1) continue;
        TileDrawState& tile = draw[key];
        tile.drawn = true;
        if (key.level == 0) {
            for (std::size_t side = 0; side < Neighbours.size(); ++side) {
                // The bit is the index in Neighbours: finer tiles at +x and -z give 1 + 8 = 9.
                if (plan.contains({key.x + Neighbours[side].x, key.z + Neighbours[side].z, 1}))
                    tile.joinMask |= 1 << side;
            }
        }
        TileDrawState& block = draw[{blockOf(key.x), blockOf(key.z), 8}];
        // Ring tiles count as cover too. Tile (-1, 2) sets bit 7 + 8 * 2 = 23 of block (-1, 0).
        // Once all 64 bits are set, the block itself is not drawn.
        block.coverage |= std::uint64_t{1} << ((key.x & 7) + 8 * (key.z & 7));
        block.drawn = block.coverage != ~std::uint64_t{0};
    }
    return draw;
}
