// Low planting that accompanies a path, a road or a brook.
#pragma once

#include <cstdint>

#include "world/vegetation/tile_detail.h"

struct FeaturePlant {
    std::uint64_t seed;
    double size;       // metres
    double clearance;  // metres from the middle of what it accompanies: close to it plants stay low
    bool mayBloom = false, lush = false;
};

// A tuft or shrub on the ground below `point`, unless a berth, water, a wall or the tile's limits forbid it.
void plantAlongFeature(TileDetailTarget& tile, Vec3 point, const FeaturePlant& plant);
