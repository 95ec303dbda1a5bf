// The sky seam (default world): a wavy tear that leans steeply through the sky. It pulls at what
// comes near and damages what comes too near.
#pragma once

#include "foundation/vector.h"

inline constexpr Vec3 SeamCentre{613, 1773, -1175};
inline constexpr double SeamHalfLength = 309;  // to either side of the centre, along the axis

// How near one must be, in metres.
inline constexpr double SeamSensed = 708;  // it is heard and spoken of, whichever way one looks
inline constexpr double SeamPulls = 378;
inline constexpr double SeamStrains = 122;   // the hull: it can't take a hold
inline constexpr double ClearOfSeam = 2480;  // from this height on one passes over it

inline const Vec3 seamAxis = normalize3({0.162, 0.943, -0.351});

struct SeamSample {
    Vec3 seamPoint;             // the seam's nearest point
    Vec3 seamDirection;         // towards it; shorter than 1 only within a metre
    double seamDistance = 1e8;  // metres
    double pull = 0;            // 0..1
    double tear = 0;            // 0..1, never above `pull`
};
SeamSample sampleSeamProximity(Vec3 point);

// Does the way from `point` along `dir`, `reach` metres long, come within reach of its pull, bends included?
bool segmentNearSeamAxis(Vec3 point, Vec3 dir, double reach);
