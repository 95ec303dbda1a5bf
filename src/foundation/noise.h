// Seeded hashing, value noise and the easing functions: the same seed gives the same world everywhere.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

#include "foundation/vector.h"

inline constexpr std::uint64_t DefaultSeed = 740831;  // the world with the authored places

// Written once, from the command line, before any world data is generated.
inline std::uint64_t WorldSeed = DefaultSeed;

constexpr std::uint64_t splitMix64(std::uint64_t k) {
    k ^= k >> 30;
    k *= 0xBF58476D1CE4E5B9;
    k ^= k >> 27;
    k *= 0x94D049BB133111EB;
    k ^= k >> 31;
    return k;
}

constexpr double hashToUnit(std::uint64_t k) { return static_cast<double>(splitMix64(k) >> 32) * 0x1p-32; }

// What a lattice point's random values are drawn from: add a salt for each use, then hash.
inline constexpr std::uint64_t LatticeStepX = 0x9E3779B97F4A7C15, LatticeStepZ = 0xD1B54A32D192ED03;
inline std::uint64_t latticeKey(std::int64_t xi, std::int64_t zi) {
    return WorldSeed + static_cast<std::uint64_t>(xi) * LatticeStepX +
           static_cast<std::uint64_t>(zi) * LatticeStepZ;
}

// Seeded value noise in [-1, 1) on a square lattice of pitch `cell` metres. Quickest where neighbouring
// points follow one another: each thread remembers the lattice cells it has just been in.
double sampleValueNoise2D(double x, double z, double cell, std::uint64_t salt);

// Unseeded noise in [0, 1] that repeats every 256 lattice units.
double periodicByteNoise2D(double x, double z);
double blendedNoise3(Vec3 point);  // three octaves of it; y is ignored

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
