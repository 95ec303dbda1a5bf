// Shadows that mountains cast over the valley: large maps of 5888 m, drawn a few tiles a frame.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "foundation/vector.h"
#include "platform/gpu.h"
#include "render/matrix.h"
#include "world/layout/grid.h"

struct Renderer;

struct ShadowPatch {
    GpuTexture depth;
    std::array<std::uint8_t, 64 * 64> cells{};  // what each 256 m square was drawn with
    Vec3 centre, light;
    Matrix viewProjection{};  // from metres beside the centre
    bool valid = false;
};

// As slowly as a cloud drifts before the sun.
inline constexpr double TerrainShadowFade = 3;  // seconds

struct TerrainShadows {
    std::array<ShadowPatch, 3> patches;
    int current = -1, previous = -1;
    double fade = 0;  // seconds until the previous map has faded out

    // The map being drawn
    int rendering = -1;
    std::vector<TileKey> tiles;
    std::size_t next = 0;
    std::uint32_t indicesThisStep = 0;

    GpuTexture receiverDelta;  // where the ground no longer is what a map was drawn with
    bool rebuildDelta = false;
    int deltaCurrent = -1, deltaPrevious = -1;
    std::uint32_t deltaChanges = 0;

    std::uint32_t maps = 0, batches = 0, maxIndices = 0, skippedAfterEviction = 0;
    std::uint32_t receiverChecks = 0, maxChangedTiles = 0;
};

void createTerrainShadowMaps(Renderer& renderer);

// Marks where the drawn ground no longer is what the maps were drawn with. Once a frame.
void rebuildCellMask(Renderer& renderer, Vec3 eye);
