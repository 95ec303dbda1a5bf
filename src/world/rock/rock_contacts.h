// When does a solid box that moves along a line first touch the rock, or any triangle?
#pragma once

#include <array>

#include "foundation/vector.h"

struct FoldBody;

struct MovingBox {
    std::array<Vec3, 3> axes;  // unit, in the world
    Vec3 halfExtents;          // along the axes
    Vec3 centre;               // at the start of the step
    Vec3 motionLocal;          // over the step, along the axes
    Vec3 sweepMin, sweepMax;   // bounds of all that the box covers
};
MovingBox makeMovingBox(Vec3 centre, const std::array<Vec3, 3>& axes, Vec3 halfExtents, Vec3 motion);

// The earliest contact so far; several queries of one step may add to the same record.
struct RockContact {
    double time = 2;             // fraction of the step; above 1 there is no contact
    Vec3 normal;                 // unit, from the rock towards the box; zero when nothing moves
    bool overlapping = false;    // the box was in the rock when the step began
    int tests = 0, visited = 0;  // triangles tested, index entries looked at
};

RockContact queryRockContacts(const MovingBox& box);
void walkRockContacts(const MovingBox& box, const FoldBody& body, RockContact& contact);
void testTriangleInBodyFrame(const MovingBox& box, Vec3 a, Vec3 b, Vec3 c, RockContact& contact);
