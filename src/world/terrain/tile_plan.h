// Which squares of ground are drawn around a viewer, and how finely each is meshed.
#pragma once

#include <algorithm>
#include <bit>
#include <compare>
#include <cstdint>
#include <map>

#include "foundation/mesh.h"
#include "foundation/vector.h"

// Level 1: 256 m tiles near the viewer. Level 0: the ring of coarse 256 m tiles that joins them to the
// distance. Level 8: blocks of 2048 m out to the horizon.
struct TileKey {
    std::int64_t x = 0, z = 0;  // in spans
    std::int32_t level = 1;

    friend auto operator<=>(const TileKey&, const TileKey&) = default;

    double span() const { return 256.0 * (level > 1 ? level : 1); }
    Vec3 origin() const { return {static_cast<double>(x) * span(), 0, static_cast<double>(z) * span()}; }
    Vec3 centre() const { return origin() + span() * Vec3{0.5, 0, 0.5}; }
};

struct TileRequest {
    TileKey key;
    std::int32_t segments = 0;  // of the mesh along each side; 0: none

    friend bool operator==(const TileRequest&, const TileRequest&) = default;
};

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

TileKey tileKeyAt(Vec3 point);  // of the level-1 tile
bool tileOnDescendingChannel(std::int64_t tileX, std::int64_t tileZ);

struct TileMeshResult {
    TileRequest request;
    MeshBuilder mesh;
    double buildSeconds = 0;  // that a worker took
};
