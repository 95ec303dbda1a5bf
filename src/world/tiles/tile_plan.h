// Which squares of ground are drawn around a viewer, and how finely each is meshed.
#pragma once

#include <algorithm>
#include <bit>
#include <cstdint>
#include <map>
#include <vector>

#include "foundation/mesh.h"
#include "foundation/sized_run.h"
#include "foundation/vector.h"
#include "world/layout/grid.h"

struct TileRequest {
    TileKey key;
    std::int32_t segments = 0;  // of the mesh along each side; 0: none

    friend bool operator==(const TileRequest&, const TileRequest&) = default;
};

inline constexpr double BlockReach = 18752;  // metres from the viewer to the horizon

using TilePlan = std::map<TileKey, std::int32_t>;  // key to segments

// How a tile is drawn beside its neighbours, so that every point of the ground is drawn once.
struct TileDrawState {
    bool drawn = false;
    std::int32_t joinMask = 0;   // level 0: its level-1 neighbours, bits 1 +x, 2 +z, 4 -x, 8 -z
    std::uint64_t coverage = 0;  // level 8: its 256 m squares with finer tiles, bit x + 8 z

    friend bool operator==(const TileDrawState&, const TileDrawState&) = default;
};
using TileDrawSet = std::map<TileKey, TileDrawState>;

// Calls draw(first, count) for each run of a block's squares that no finer tile covers.
template <class Draw>
void forEachOpenRun(std::uint64_t coverage, const Draw& draw) {
    for (int square = 0; square < 64;) {
        const int run = std::min(std::countr_zero(coverage >> square), 64 - square);
        if (run > 0) draw(square, run);
        square += run;
        if (square < 64) square += std::countr_one(coverage >> square);
    }
}

// What a viewer at `position` who moves at `velocity` (m/s) needs. The same for the same viewer and seed.
TilePlan planTileRequests(Vec3 position, Vec3 velocity);
TileDrawSet buildTileDrawSet(const TilePlan& plan);

struct TileMeshResult {
    TileRequest request;
    MeshBuilder mesh;
    std::vector<SizedRun> solids;  // of a mesh for simple pictures: all but ground, water and leaves
    std::size_t bytes = 0;         // as it was built; `finish` of the workers may change that
    double buildSeconds = 0;       // that a worker took
};
