// A smooth line through the keyed rows of a table; stations outside the keys give the end values.
#pragma once

#include <algorithm>
#include <cstddef>

#include "foundation/noise.h"

// key(i) rises strictly; value(i) is a number or a Vec3.
template <class Key, class Value>
auto keyedHermite(double station, std::size_t count, Key key, Value value) {
    std::size_t i = 0;
    while (i + 2 < count && station > key(i + 1)) ++i;

    const std::size_t before = i == 0 ? 0 : i - 1, after = std::min(i + 2, count - 1);
    const double span = key(i + 1) - key(i);
    const double t = std::clamp((station - key(i)) / span, 0.0, 1.0);
    const auto from = value(i), to = value(i + 1);
    const auto slope0 = (to - value(before)) * (span / (key(i + 1) - key(before)));
    const auto slope1 = (value(after) - from) * (span / (key(after) - key(i)));
    return from + (to - from) * smoothstep01(t) + (slope0 * (1 - t) - slope1 * t) * (t * (1 - t));
}
