// The curves in which the shapes of the rock are written.
#pragma once

#include "foundation/maths.h"
#include "foundation/noise.h"

// 0 at `from`, 1 at `to`; `to` may lie below `from`.
constexpr double fade(double value, double from, double to) {
    return smoothstep01((value - from) / (to - from));
}

// 1 at 0, falling to both sides; `bump` is its round hill over a plane.
inline double bell(double t) { return expExact(-(t * t)); }
inline double bump(double u, double v) { return expExact(-(u * u) - v * v); }
