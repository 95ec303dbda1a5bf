// Smooth lines through the keyed rows of a table; stations outside the keys give the end values.
//
// key(i) rises strictly; value(i) is the table's entry, a number or a Vec3.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstddef>

#include "foundation/shaping.h"
#include "foundation/vector.h"

// Slopes are those between the neighbouring keys.
template <class Key, class Value>
auto keyedHermite(double station, std::size_t count, Key key, Value value) {
    std::size_t i = 0;
    while (i + 2 < count && station > key(i + 1)) ++i;

    const std::size_t before = i == 0 ? 0 : i - 1, after = std::min(i + 2, count - 1);
    const double span = key(i + 1) - key(i);
    const double t = clamp01((station - key(i)) / span);
    const auto from = value(i), to = value(i + 1);
    const auto slope0 = (to - value(before)) * (span / (key(i + 1) - key(before)));
    const auto slope1 = (value(after) - from) * (span / (key(after) - key(i)));
    return from + (to - from) * smoothstep01(t) + (slope0 * (1 - t) - slope1 * t) * (t * (1 - t));
}

// The slope of a path at its middle key, from the secants and lengths of the pieces on both sides: nearly
// flat at an extremum, and never much steeper than the flatter piece.
inline double keyedPathSlope(double secant0, double secant1, double length0, double length1) {
    const double slope = (secant1 * length0 + secant0 * length1) / (length0 + length1);
    if (secant0 * secant1 <= 0) return 0.134 * slope;
    const double steepest = 2.6 * std::min(std::abs(secant0), std::abs(secant1));
    return std::clamp(slope, -steepest, steepest);
}
inline Vec3 keyedPathSlope(Vec3 secant0, Vec3 secant1, double length0, double length1) {
    return {keyedPathSlope(secant0.x, secant1.x, length0, length1),
            keyedPathSlope(secant0.y, secant1.y, length0, length1),
            keyedPathSlope(secant0.z, secant1.z, length0, length1)};
}

template <class Key, class Point>
Vec3 keyedPath(double station, std::size_t count, Key key, Point point) {
    if (station <= key(0)) return point(0);
    if (station >= key(count - 1)) return point(count - 1);
    std::size_t i = 0;
    while (station > key(i + 1)) ++i;

    const auto length = [&](std::size_t k) { return key(k + 1) - key(k); };
    const auto secant = [&](std::size_t k) { return (point(k + 1) - point(k)) * (1 / length(k)); };
    const auto slopeAt = [&](std::size_t k) {
        return keyedPathSlope(secant(k - 1), secant(k), length(k - 1), length(k));
    };
    const Vec3 slope0 = i == 0 ? secant(0) : slopeAt(i);
    const Vec3 slope1 = i + 2 == count ? secant(i) : slopeAt(i + 1);
    const double t = (station - key(i)) / length(i);
    return point(i) + (point(i + 1) - point(i)) * smoothstep01(t) +
           (slope0 * (1 - t) - slope1 * t) * (length(i) * t * (1 - t));
}
