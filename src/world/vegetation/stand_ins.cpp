// Stand-ins until the real functions land; whoever writes one deletes its line here.
#include "foundation/noise.h"
#include "world/terrain/tile_plan.h"
#include "world/vegetation/groves.h"
#include "world/vegetation/tile_planting.h"

// An empty list, so a loop over these trees does nothing.
std::span<const GroveTree> windStepsTreeList() { return {}; }

// An empty body leaves the mesh as it was.
void plantTileGroves(MeshBuilder&, Vec3, int, const TileHeightSampler&) {}
void dressAuthoredSiteTile(MeshBuilder&, Vec3, int) {}
void laySiteFlagstonePaths(MeshBuilder&, Vec3, int) {}
// Unlike its neighbours this one does work: for tiles of 48 segments or more, in a world of the
// default seed, it adds the Fold Camp's detail where the descending channel runs.
void buildTileRouteStones(MeshBuilder& mesh, Vec3 origin, int segments, const TileHeightSampler& heights) {
    if (segments < 48 || WorldSeed != DefaultSeed) return;
    const TileKey tile = tileKeyAt(origin);
    if (tileOnDescendingChannel(tile.x, tile.z)) buildFoldCampTileDetail(mesh, heights, origin);
}
void plantRegionFeatureBanks(TileDetailTarget&) {}
void buildStartAreaGarden(TileDetailTarget&) {}
void plantStartPathVerges(TileDetailTarget&) {}
void plantRiverRoadVerges(TileDetailTarget&) {}
