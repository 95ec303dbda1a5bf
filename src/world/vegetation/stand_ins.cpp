// Stand-ins until the real functions land; whoever writes one deletes its line here.
#include "foundation/noise.h"
#include "world/terrain/tile_plan.h"
#include "world/vegetation/great_trees.h"
#include "world/vegetation/groves.h"
#include "world/vegetation/tile_planting.h"

std::span<const GreatTreeRecord> greatTreeTable() { return {}; }
std::uint64_t greatTreeSeed(const GreatTreeRecord&) { return 0; }
void buildGreatTreeMesh(MeshBuilder&, Vec3, const GreatTreeRecord&, std::uint64_t, bool) {}
Vec3 greatTreeStemPoint(const GreatTreeRecord& tree, double) { return {tree.x, tree.groundY, tree.z}; }
Vec3 greatTreeLimbPoint(const GreatTreeRecord& tree, int, double) { return {tree.x, tree.groundY, tree.z}; }
double segmentHitsPlaceItems(Vec3, Vec3, double) { return 1; }

std::span<const GroveTree> windStepsTreeList() { return {}; }

void plantTileGroves(MeshBuilder&, Vec3, int, const TileHeightSampler&) {}
void dressAuthoredSiteTile(MeshBuilder&, Vec3, int) {}
void laySiteFlagstonePaths(MeshBuilder&, Vec3, int) {}
void buildTileRouteStones(MeshBuilder& mesh, Vec3 origin, int segments, const TileHeightSampler& heights) {
    if (segments < 48 || WorldSeed != DefaultSeed) return;
    const TileKey tile = tileKeyAt(origin);
    if (tileOnDescendingChannel(tile.x, tile.z)) buildFoldCampTileDetail(mesh, heights, origin);
}
void plantRegionFeatureBanks(TileDetailTarget&) {}
void buildStartAreaGarden(TileDetailTarget&) {}
void plantStartPathVerges(TileDetailTarget&) {}
void plantRiverRoadVerges(TileDetailTarget&) {}
