// What people made to stand on: stairs, floors and landings of the authored places.
#pragma once

#include "foundation/vector.h"

// The higher of `ground` and the authored surface under the point.
double footingHeightAt(Vec3 point, double ground);

double ghatTreadHeight(double x);  // of the stair at Reed Bend, in the ghat's frame
