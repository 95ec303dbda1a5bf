// What a vertical line meets in the rock forms, seen from the height of a point on it.
#pragma once

#include <limits>

#include "foundation/vector.h"

struct FoldBody;

struct RockColumn {
    static constexpr double None = std::numeric_limits<double>::infinity();

    double top = -None;                                // highest upward face anywhere on the line
    double nearestBelow = -None, nearestAbove = None;  // of either facing; a face at the point is below
    double floorBelow = -None, floorAbove = None;      // nearest upward faces
    double ceilingAbove = None;                        // nearest downward face above
    int belowFacing = -1, aboveFacing = 1;             // of the nearest faces: +1 up, -1 down
    int crossings = 0;
};

// Inside the forms' footprints only; throws "Uncovered rock column" where no upward face covers the point.
RockColumn rockColumnAt(Vec3 point);
RockColumn queryRockColumn(const FoldBody& body, Vec3 point);

// Is the column's point inside the rock? A point below the whole surface is.
constexpr bool rockColumnInside(const RockColumn& column) {
    return column.belowFacing < 0 || (column.aboveFacing > 0 && column.nearestAbove < RockColumn::None);
}

// Where a walker at the column's point stands: the floor below, or the one above when the point is in rock.
constexpr double rockColumnFloor(const RockColumn& column) {
    if (column.floorBelow == -RockColumn::None) return column.floorAbove;
    if (column.floorAbove == RockColumn::None || column.aboveFacing < 0) return column.floorBelow;
    return column.floorAbove;
}
