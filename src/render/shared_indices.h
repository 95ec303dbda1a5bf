// The reduced index tables with which distant tiles and blocks are drawn.
#pragma once

#include <array>
#include <span>

#include "foundation/mesh.h"
#include "world/tiles/tile_indices.h"

// The last two are for coarse ground.
enum SharedTable { By2Of96, By4Of96, By2Of48, By8Of96, By4Of48, SharedTableCount };

const std::array<DistantPatchIndices, SharedTableCount>& sharedTileIndexTables();

// How far the drawn ground leaves the full grid at the worst vertex, metres.
float maxStreamReconstructionError(const DistantPatchIndices& table, std::span<const MeshVertex> vertices);
