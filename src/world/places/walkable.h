// May a walker stand here, and step from here to there?
#pragma once

#include "foundation/vector.h"

// Free of trunks, walls and furniture, with room for body and head. Water and slopes are asked apart.
// Saves of old versions may place the head among roots: they skip it.
bool isWalkable(Vec3 point, bool skipHead = false);

// Its parts.
bool headClearance(Vec3 point);
bool clearOfLodge(Vec3 point);          // at Reed Bend
bool clearOfSiteBuildings(Vec3 point);  // at the other places
bool clearOfGreatTreeTrunks(Vec3 point);
bool clearOfWindStepsTrees(Vec3 point);

// On the floors of the authored places only stairs and ramps lead up and down.
bool stepAllowed(Vec3 from, Vec3 to);

// Stairs and bridges that lead through water.
bool isOnAuthoredWalkSurface(Vec3 point);
bool inWater(Vec3 point);  // and not on one of them
