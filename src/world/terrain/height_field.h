// The ground of the whole world: one pure function of position and seed, in four levels.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <span>

#include "foundation/maths.h"
#include "foundation/vector.h"

double terrainRelief(double x, double z);              // hills, ridges, valleys, authored landforms
double terrainHeightWithRiver(double x, double z);     // ... with the river's corridor
double terrainHeightWeathered(double x, double z);     // ... with the weathering around the Fold
double latticeHeight(std::int64_t i, std::int64_t j);  // ... as tiles are drawn and feet stand
