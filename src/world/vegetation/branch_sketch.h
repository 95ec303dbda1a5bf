// A small plant as a list of brush strokes, drawn by a seeded hand. Coordinates are (u, v), 0 to 1; plants
// are rooted at (0.5, 0) and grow towards larger v.
#pragma once

#include <cstdint>
#include <vector>

#include "foundation/maths.h"
#include "foundation/noise.h"

inline constexpr int BranchMapLayers = 11;

struct MapPoint {
    double u, v;
};
constexpr MapPoint operator+(MapPoint a, MapPoint b) { return {a.u + b.u, a.v + b.v}; }
constexpr MapPoint operator-(MapPoint a, MapPoint b) { return {a.u - b.u, a.v - b.v}; }
constexpr MapPoint operator*(double s, MapPoint a) { return {s * a.u, s * a.v}; }

// Angle 0 points up the plant, positive angles turn towards larger u.
inline MapPoint mapDirection(double angle) { return {sinExact(angle), cosExact(angle)}; }

enum class StrokeKind { Wood, Blade, Leaf, Petal };

struct BranchStroke {
    MapPoint from, to;
    double halfWidth;
    double endRatio;  // width at the end over width at the start; wood and blades only
    double shade;     // 0..1
    StrokeKind kind;
};

// A stem so thin that small mips must be told to keep it.
struct BranchSegment {
    MapPoint from, to;
};

struct BranchSketch {
    std::uint64_t state = 0;  // of the draws: each adds 1
    std::vector<BranchStroke> strokes;
    std::vector<BranchSegment> segments;

    double nextUnit() { return hashToUnit(++state); }
    double between(double a, double b) { return a + (b - a) * nextUnit(); }
    void stroke(MapPoint from, MapPoint to, double halfWidth, double endRatio, double shade,
                StrokeKind kind) {
        strokes.push_back({from, to, halfWidth, endRatio, shade, kind});
    }
};

constexpr std::uint64_t branchSketchSeed(int layer) {
    return splitMix64(static_cast<std::uint64_t>(layer) * 347 + 3228901);
}
BranchSketch growBranchSketch(int layer);
