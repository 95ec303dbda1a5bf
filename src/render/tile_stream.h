// The terrain tiles that lie on the graphics card.
#pragma once

#include <cstdint>
#include <map>

#include "render/gpu_mesh.h"
#include "world/terrain/tile_plan.h"

struct StreamTables {
    std::map<TileKey, GpuMesh> resident;
    std::uint64_t residentBytes = 0;
    std::uint32_t changes = 0;             // of the resident tiles and their draw states
    std::uint32_t installedThisFrame = 0;  // tiles
};
