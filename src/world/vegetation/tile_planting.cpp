// What stands on a tile of ground: the order of the passes, and the trees of the open valley.
#include <algorithm>

#include "foundation/noise.h"
#include "foundation/shaping.h"
#include "world/layout/grid.h"
#include "world/layout/regions.h"
#include "world/layout/river.h"
#include "world/layout/start_anchor.h"
#include "world/surface/water_distance.h"
#include "world/vegetation/great_trees.h"
#include "world/vegetation/tile_detail.h"
#include "world/vegetation/tile_planting.h"
#include "world/vegetation/trees.h"

namespace {

void growGreatTrees(MeshBuilder& mesh, Vec3 origin, int segments) {
    if (!isAuthoredWorld()) return;
    for (const GreatTreeRecord& tree : greatTreeTable())
        if (onTile(origin, {tree.x, 0, tree.z}))
            buildGreatTreeMesh(mesh, origin, tree, greatTreeSeed(tree), segments > 47);
}

bool underGreatTree(Vec3 point) {
    if (!isAuthoredWorld()) return false;
    for (const GreatTreeRecord& tree : greatTreeTable()) {
        const Vec3 offset{point.x - tree.x, 0, point.z - tree.z};
        // The box saves the exact distance for trees nearby. It also caps the radius at 13 along x
        // and z, which 0.221 of the height reaches at about 59.
        if (std::abs(offset.x) < 13 && std::abs(offset.z) < 13 &&
            horizontalLength(offset) < 0.221 * tree.height)
            return true;
    }
    return false;
}

bool beforeTheFalls(Vec3 point) {
    return 1028 < point.x && point.x < 1148 && std::abs(point.z - FallsZ) < 103;
}

bool isOpenLand(Vec3 point) { return !pointInRegionFeature(point) && !inRiverReachZone(point); }

// Up to three smaller trees beside one that stands near water.
void plantCompanions(MeshBuilder& mesh, Vec3 origin, const TileHeightSampler& heights,
                     const TreeCandidate& tree) {
    for (std::uint64_t c = 0; c < 3; ++c) {
        const std::uint64_t key = tree.seed + 12 + c;
        // Companions stand 5 to 18 away, which may be beyond the border; those are dropped.
        Vec3 foot = tree.foot + (13 * hashToUnit(key) + 5) * directionFromYaw(6.28 * hashToUnit(key + 19));
        if (!onTile(origin, foot) || waterSignedDistance(foot) < 3 || !isOpenLand(foot)) continue;
        foot.y = tileTriangleHeightAt(heights, foot);
        // Keeps the group on one level: a foot more than 7 above or below the large tree's is
        // refused.
        if (std::abs(foot.y - tree.foot.y) > 7 || foot.y > 870) continue;
        // The height is 0.43 to 0.92 of the large tree's, so a tree of 10 gets companions of 4.3
        // to 9.2. Their detail stays at 12 even on the finest tiles.
        plantTree(mesh, origin,
                  {foot, (0.49 * hashToUnit(key + 3) + 0.43) * tree.height, key - 9, tree.highland, 12});
    }
}

// Trees are larger in a ring around the start, away from the water.
double growthAround(double fromStart, double fromWater) {
    // Steps with the larger edge first fall instead of rising. The full factor of 1.448 holds from
    // 184 to 473 from the start and up to 104 from the water. It fades to 1 at 68 and 878 from the
    // start, and at 267 from the water.
    return 1 + 0.448 * smoothStep(68, 184, fromStart) * smoothStep(878, 473, fromStart) *
                   smoothStep(267, 104, fromWater);
}

}  // namespace

// Depends on the tile's place and not on its segments, so a tile keeps its key when its detail
// changes.
std::uint64_t tileDetailKey(Vec3 origin) {
    return splitMix64(latticeKey(tileIndexAt(origin.x), tileIndexAt(origin.z)) + 1921);
}

void plantScatteredTrees(MeshBuilder& mesh, Vec3 origin, int segments, const TileHeightSampler& heights) {
    const std::uint64_t tileKey = tileDetailKey(origin);
    // Coarse tiles try the first 27 candidates of the same sequence, so their trees are largely
    // among those of the fine tile and few of them jump when the detail changes.
    const std::uint64_t candidates = segments < 24 ? 27 : 104;
    for (std::uint64_t k = 0; k < candidates; ++k) {
        const std::uint64_t key = splitMix64(tileKey + k);
        Vec3 foot = origin + TileSize * Vec3{hashToUnit(key), 0, hashToUnit(key + 1)};
        if (!isOpenLand(foot) || underGreatTree(foot) || beforeTheFalls(foot)) continue;
        const double fromWater = waterSignedDistance(foot);
        if (fromWater < 5) continue;
        const double ground = tileTriangleHeightAt(heights, foot);
        if (ground > 868 || ground < 60) continue;

        const bool highland = ground > HighlandStart;
        const double density =
            0.26 * sampleValueNoise2D(foot.x, foot.z, 21, 27) + sampleValueNoise2D(foot.x, foot.z, 66, 26);
        // Lowland within 87 of the water is the easiest place to grow and highland the hardest. A
        // density of 0 is enough at 50 from the water, but not at 100 or in the highland.
        if (density < (highland ? 0.26 : fromWater < 87 ? -0.49 : 0.03)) continue;
        const auto rise = [&](Vec3 step) {
            return std::abs(tileTriangleHeightAt(heights, foot + step) - ground);
        };
        // Refuses ground that rises or falls by more than about 2 over a step of 3, or some 34
        // degrees. It looks towards +x and +z only; past the tile's border the sampler asks the
        // world.
        if (rise({3, 0, 0}) > 2.05 || rise({0, 0, 3}) > 2) continue;

        const double u = hashToUnit(key + 5), fromStart = horizontalLength(foot - startAnchor.player);
        // Squaring u favours small trees. In the lowland heights run from 5 to 21 before growth,
        // with 9 at u = 0.5; in the highland they run from 4 to 12, with 6 there.
        double height = u * u * (highland ? 8 : 16) + (highland ? 4 : 5);
        if (!highland) height *= growthAround(fromStart, fromWater);
        // Only trees within 125 of the start on the finest tiles get 48; elsewhere the detail is
        // that of the tile, up to 24.
        const int detail = segments > 47 && fromStart < 125 ? 48 : std::min(segments, 24);
        foot.y = ground;
        const TreeCandidate tree{foot, height, key, highland, detail};
        plantTree(mesh, origin, tree);
        if (segments > 23 && fromWater < 110 && density > 0.06) plantCompanions(mesh, origin, heights, tree);
    }
}

void buildTileDetail(MeshBuilder& mesh, Vec3 origin, int segments) {
    if (segments < 12) return;
    // Shared by the passes below that need the drawn ground. It finds the ground by its place at
    // the front of the mesh, so those passes may only append.
    const TileHeightSampler heights = initTileHeightSampler(mesh, origin, segments);
    plantTileGroves(mesh, origin, segments, heights);
    growGreatTrees(mesh, origin, segments);
    dressAuthoredSiteTile(mesh, origin, segments);
    laySiteFlagstonePaths(mesh, origin, segments);
    plantScatteredTrees(mesh, origin, segments, heights);
    buildRiverbankRocks(mesh, origin, segments, heights);
    buildTileRouteStones(mesh, origin, segments, heights);
    if (segments < 48) return;

    // One target for all passes from here on, since its counts hold for the whole tile. A second
    // one would start again from zero.
    TileDetailTarget tile{mesh, origin};
    plantRegionFeatureBanks(tile);
    if (horizontalLength(origin + TileMiddle - startAnchor.player) < 318) {
        dressStartArea(tile);
        buildStartAreaGarden(tile);
        plantStartPathVerges(tile);
    }
    constexpr Rect riverBand{32, 3328, -2090, -831};
    // Leaves when the tile and the band don't overlap. A pass added after this return would run
    // only for tiles along the river, so passes for other tiles belong above it.
    if (origin.x + TileSize < riverBand.x0 || origin.x > riverBand.x1 || origin.z + TileSize < riverBand.z0 ||
        origin.z > riverBand.z1)
        return;
    plantRiverRoadVerges(tile);
    plantIslandReach(tile);
    plantWaterside(tile);
}
