// The ground and the water on it, as moving boxes and lines of sight meet them.
#pragma once

#include <cstdint>
#include <span>

#include "foundation/vector.h"
#include "world/rock/rock_contacts.h"
#include "world/surface/sight_line.h"

// Lattice vertex (i, j) raised to the river or tarn over it, from a cache of this thread.
Vec3 cachedLatticeTop(std::int64_t i, std::int64_t j);

// Tests the surface triangles between the two corners against each box: the hall's hull and keel, or the
// probe of the camera's arm. Stops soon after a box turns out to overlap the surface from the start.
void surfaceTrianglesHitBox(Vec3 boundsMin, Vec3 boundsMax, std::span<const MovingBox> boxes,
                            RockContact& contact);

// A line of sight from start to start + delta that must pass the surface with a margin.
struct SightSegment {
    Vec3 start, delta;
    double margin;
};
// One sample at the fraction t lowers the line's bankGap and notes where the line is blocked first.
void sampleSegmentClearance(const SightSegment& segment, double t, SightLine& line);
// Samples wherever the coordinate from `start` to start + change crosses a line of the lattice.
void sampleSegmentAtGridCrossings(const SightSegment& segment, double start, double change, SightLine& line);
