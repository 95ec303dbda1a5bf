// The passes that decorate one terrain tile, in the order in which buildTileDetail runs them. Each adds what
// falls on the tile at `origin` and is a pure function of tile, segments, start and seed.
#pragma once

#include <cstdint>

#include "foundation/mesh.h"
#include "world/vegetation/tile_detail.h"

// On every tile of 12 segments or more
void plantTileGroves(MeshBuilder& mesh, Vec3 origin, int segments, const TileHeightSampler& heights);
void dressAuthoredSiteTile(MeshBuilder& mesh, Vec3 origin, int segments);  // default world, from 48 segments
void laySiteFlagstonePaths(MeshBuilder& mesh, Vec3 origin, int segments);  // default world, from 24 segments
void plantScatteredTrees(MeshBuilder& mesh, Vec3 origin, int segments, const TileHeightSampler& heights);
void buildRiverbankRocks(MeshBuilder& mesh, Vec3 origin, int segments, const TileHeightSampler& heights);
void buildTileRouteStones(MeshBuilder& mesh, Vec3 origin, int segments, const TileHeightSampler& heights);
// ... which ends with the trees, boulders and tufts along the descending channel:
void buildFoldCampTileDetail(MeshBuilder& mesh, const TileHeightSampler& heights, Vec3 origin);

// From 48 segments on
void plantRegionFeatureBanks(TileDetailTarget& tile);
void dressStartArea(TileDetailTarget& tile);  // trees, boulders and pebbles round the start
void buildStartAreaGarden(TileDetailTarget& tile);
void plantStartPathVerges(TileDetailTarget& tile);
void plantRiverRoadVerges(TileDetailTarget& tile);
void plantIslandReach(TileDetailTarget& tile);  // palms and shrubs above and below the falls
void plantWaterside(TileDetailTarget& tile);

// What every random choice on a tile is drawn from.
std::uint64_t tileDetailKey(Vec3 origin);
