// The curves that the world is shaped with: steps, ramps, soft edges and bells.
#pragma once

#include <algorithm>
#include <cmath>

#include "foundation/maths.h"

constexpr double blend(double from, double to, double weight) { return from + weight * (to - from); }

constexpr double clamp01(double value) { return std::clamp(value, 0.0, 1.0); }

constexpr double smoothstep01(double x) {
    const double t = clamp01(x);
    return t * t * (3 - 2 * t);
}

// The edges first, the value last; edge1 below edge0 makes a falling step.
constexpr double smoothStep(double edge0, double edge1, double x) {
    return smoothstep01((x - edge0) / (edge1 - edge0));
}

// From a to b in `steps` equal risers, or evenly when `continuous`.
inline double quantisedLerp(double a, double b, double t, int steps, bool continuous) {
    double q = steps * std::clamp(t, 0.0, 1.0);
    if (!continuous) q = std::floor(q + 0.5);
    return a + (b - a) * q / steps;
}

// Smooth maximum and minimum of width k.
inline double smax(double a, double b, double k) {
    const double near = std::max(0.0, 1 - std::abs(a - b) / k);
    return std::max(a, b) + (k / 4) * (near * near);
}
inline double smin(double a, double b, double k) { return -smax(-a, -b, k); }

// A ramp that is 0 at `start` and 1 at start + span; a negative span falls.
constexpr double ramp(double value, double start, double span) {
    return smoothstep01((value - start) / span);
}

// The round lobe of height 1 that landforms are dotted with; beyond its end less than a nanometre is left.
inline constexpr double LobeEnd = 40;  // the square of the distance
inline double gaussian(double a, double b = 0) {
    const double square = a * a + b * b;
    return square > LobeEnd ? 0 : expExact(-square);
}
