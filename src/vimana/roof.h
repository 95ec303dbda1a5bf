// The house's roof as a surface, in the house's own frame (see HouseLift).
#pragma once

#include "foundation/vector.h"

namespace hall {

double roofHalfWidthAt(double z);
double roofHeightAt(double z, double x);
double bowRiseAt(double z);  // the part of its height by which it climbs towards the bow

// Line 0 is the ridge, line 7 the eave.
Vec3 roofPoint(double z, double side, int line);

}  // namespace hall
