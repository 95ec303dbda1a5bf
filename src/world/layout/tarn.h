// The tarns: each meadow of the far world holds a lake.
#pragma once

#include "world/layout/regions.h"

// The tarn of a meadow.
struct TarnSite {
    Vec3 position;  // y is the water level
    double halfWidth, halfLength, side;
    std::uint64_t id;
};
TarnSite seededRegionFeature(const RegionRecord& region);

// The bowl of a meadow's tarn: below 3.5 the water covers the ground, 1.1 is the water's edge.
double tarnBasinField(const TarnSite& tarn, const RegionRecord& region, Vec3 point);
bool tarnWaterLevel(Vec3 point, double& level);
