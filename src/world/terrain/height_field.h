// The ground of the whole world: one pure function of position and seed, in four levels.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <span>

#include "foundation/maths.h"
#include "foundation/noise.h"
#include "foundation/vector.h"

// Pitch of the terrain lattice; vertex (i, j) stands at (i * LatticePitch, j * LatticePitch).
inline constexpr double LatticePitch = 2.6666666666666665;

// The ground is drawn in square tiles, counted from the world's origin.
inline constexpr double TileSize = 256;                           // metres; 96 lattice cells
inline constexpr Vec3 TileMiddle{TileSize / 2, 0, TileSize / 2};  // from a tile's origin
inline std::int64_t tileIndexAt(double metres) {
    return static_cast<std::int64_t>(std::floor(metres / TileSize));
}

double terrainRelief(double x, double z);              // hills, ridges, valleys, authored landforms
double terrainHeightWithRiver(double x, double z);     // ... with the river's corridor
double terrainHeightWeathered(double x, double z);     // ... with the weathering around the Fold
double latticeHeight(std::int64_t i, std::int64_t j);  // ... as tiles are drawn and feet stand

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

// A row of a table of lobes: amplitude * gaussian(u, v) * window, in metres.
struct Lobe {
    double amplitude, u, v = 0, window = 1;
};

double addLobes(double height, std::span<const Lobe> lobes);  // at most 24

// A soft staircase with flat treads; the riser takes the middle 2 * riserWidth of each step.
double terraceSteps(double value, double step, double riserWidth);
