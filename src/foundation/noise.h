// Seeded hashing and value noise: the same seed gives the same world everywhere.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

#include "foundation/seed.h"
#include "foundation/vector.h"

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
