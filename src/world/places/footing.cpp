/*
 * Returns the ground height it is given, whatever the position.
 */
#include "world/places/footing.h"

double footingHeightAt(Vec3, double ground) { return ground; }
