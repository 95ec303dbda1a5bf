// What people made to stand on: stairs, floors and landings of the authored places.
#pragma once

#include "foundation/mesh.h"
#include "foundation/vector.h"

// The higher of `ground` and the authored surface under the point.
double footingHeightAt(Vec3 point, double ground);

// The stair at Reed Bend leads from the ghat down towards the water, in the ghat's frame along -x.
inline constexpr Rect GhatStair{-13.588, -7.54, -28.339, -24.542};
double ghatTreadHeight(double x);  // above the ghat's origin
