// The meshes of the ground: 256 m tiles with their water and all that stands on them, the coarse ring
// around them, and the blocks of the distance. Pure functions of key, segments and seed.
#pragma once

#include <cstdint>

#include "world/tiles/tile_plan.h"

// Positions are relative to the tile's origin in x and z, heights absolute. The indices of the ground come
// first, in row order of its grid cells, then those of water and detail. Any thread.
TileMeshResult buildTerrainTile(const TileRequest& request);

// What the ground looks like at a point, in the vertex colour: red the patches of its tint, green how near
// water is, blue its grain. The A byte is left for the cavity between higher ground.
std::uint32_t terrainSurfaceChannels(double x, double z);
