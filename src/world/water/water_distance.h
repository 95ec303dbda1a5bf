// How far is it to open water?
#pragma once

#include "foundation/vector.h"
#include "world/terrain/regions.h"

// Metres, negative inside water; very large where no water is near.
double waterSignedDistance(Vec3 point);

// The bowl of a meadow's tarn: below 3.5 the water covers the ground, 1.1 is the water's edge.
double tarnBasinField(const TarnSite& tarn, const RegionRecord& region, Vec3 point);
bool tarnWaterLevel(Vec3 point, double& level);
