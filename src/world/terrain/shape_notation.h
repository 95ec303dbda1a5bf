// The notation in which the shapes of the rock are written; `gaussian` comes with the heights.
#pragma once

#include "foundation/noise.h"
#include "foundation/shaping.h"

inline constexpr auto noise = sampleValueNoise2D;

// 0 at `from`, 1 at `to`; `to` may lie below `from`.
constexpr double fade(double value, double from, double to) { return smoothStep(from, to, value); }
