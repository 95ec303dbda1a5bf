// What a vertical line meets in the rock forms.
#pragma once

#include "foundation/vector.h"

struct RockColumn {
    double top;             // highest upward face; -infinity when none
    double nearestAbove;    // nearest face above the point
    double highestUpBelow;  // highest upward face at or below the point
    double lowestUpAbove, lowestDownAbove;
    int facingBelow, facingAbove;  // +1 up, -1 down; +1 above when there is none
    int crossings;
};

// Inside the forms' footprints only; throws "Uncovered rock column" where no upward face covers the point.
RockColumn rockColumnAt(Vec3 point);
