// Where does a straight segment first meet a rock form?
#pragma once

#include <cstdint>
#include <limits>

#include "foundation/vector.h"

struct FoldBody;

struct RockHit {
    double fraction = std::numeric_limits<double>::infinity();  // 0 at the start, 1 at the end
    Vec3 normal;                                                // unit, of the face that was hit
    std::uint32_t triangle = 0;                                 // in the body that was asked

    bool found() const { return fraction < std::numeric_limits<double>::infinity(); }
};

// `frontOnly` passes through faces seen from behind.
RockHit castSegment(const FoldBody& body, Vec3 from, Vec3 to, bool frontOnly);
RockHit castSegmentRockForms(Vec3 from, Vec3 to, bool frontOnly);

// The Fold's surface within the vimana's footprint around a point, 8.442 m by 16.842 m along `heading`.
struct FootprintRockSpan {
    double lowestAbove = 1e9, highestBelow = -1e9;  // of the pieces wholly above and below the point
    int touching = 0, straddling = 0;               // pieces in the footprint; pieces at the point's height
};
FootprintRockSpan probeFoldUnderFootprint(const FoldBody& fold, Vec3 point, double heading);
