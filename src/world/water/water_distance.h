// How far is it to open water?
#pragma once

#include "foundation/vector.h"
#include "world/terrain/regions.h"

// Metres, negative inside water; very large where no water is near.
double waterSignedDistance(Vec3 point);
double tarnBasinField(const TarnSite& tarn, const RegionRecord& region, Vec3 point);
