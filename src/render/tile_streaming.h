// The terrain tiles that lie on the graphics card, and those on their way there.
#pragma once

#include <cstdint>
#include <map>
#include <optional>

#include "render/gpu_mesh.h"
#include "world/layout/grid.h"
#include "world/tiles/tile_plan.h"
#include "world/tiles/tile_workers.h"

inline constexpr std::uint32_t MostUploadBytes = 1'500'000;  // a frame

// A tile that is too large for one frame, sent over several.
struct StagedTile {
    TileMeshResult tile;
    GpuMesh mesh;
    std::vector<std::uint16_t> narrowIndices;
    std::uint32_t sent = 0;  // bytes, first of the vertices, then of the indices
};

struct StreamTables {
    std::map<TileKey, GpuMesh> resident;
    std::vector<std::pair<const TileKey, GpuMesh>*> listed;  // the same in their order, for every frame
    std::uint32_t listedChanges = 0;
    std::map<TileKey, GpuMesh> leaving;  // replaced or no longer wanted, but still fading away
    std::uint64_t residentBytes = 0;     // of both
    std::uint32_t changes = 0;           // of the resident tiles and their draw states

    TilePlan plan;            // what is wanted now
    Vec3 position, velocity;  // of the viewer it was made for
    TileDrawSet drawSet;      // of the last plan whose near tiles were all there
    bool settled = false;     // that plan is the current one
    double fadingFor = 0;     // seconds until the draw set stands alone; it stays until then

    std::optional<StagedTile> staged;
    TileWorkerPool pool;
};
