// How far is it to open water?
#pragma once

#include "foundation/vector.h"

// Metres, negative inside water; very large where no water is near.
double waterSignedDistance(Vec3 point);

double fallStreamSignedDistance(Vec3 point);  // of the fall stream alone
