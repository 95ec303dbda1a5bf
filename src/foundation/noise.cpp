/*
 * Two kinds of value noise on a square lattice. The seeded kind finds the lattice cell of a point,
 * turns it into a key that also carries the salt, fetches the four corner values from a small
 * per-thread table and blends them with eased weights. The periodic kind keeps no table and does
 * not use the world seed: it hashes its corners on each call and blends them linearly.
 */
#include "foundation/noise.h"

namespace {

// A coordinate in lattice units. (std::floor is a library call on plain x86-64, and this is the innermost
// function of the world.)
struct LatticePosition {
    std::int64_t cell;
    double fraction;  // 0..1
};
// The cast cuts towards zero, so negative coordinates need the step down: -2.3 becomes -2, then
// cell -3 with fraction 0.7.
inline LatticePosition locate(double coordinate) {
    auto cell = static_cast<std::int64_t>(coordinate);
    if (static_cast<double>(cell) > coordinate) --cell;
    return {cell, coordinate - static_cast<double>(cell)};
}

// The upper 32 bits of the hash, scaled by about 2^-31 and shifted down by 1, give [-1, 1).
inline double cornerValue(std::uint64_t key) {
    return static_cast<double>(static_cast<std::int64_t>(splitMix64(key) >> 32)) * 4.656612873e-10 - 1;
}

struct LatticeCell {
    std::uint64_t key;  // of its first corner
    double corner[4];
};

// The key is linear in both cell numbers, so adding a step gives exactly the key the neighbour
// would compute for itself. That keeps the noise continuous across cell borders.
void hashCorners(LatticeCell& cell, std::uint64_t key) {
    cell = {key,
            {cornerValue(key), cornerValue(key + LatticeStepX), cornerValue(key + LatticeStepZ),
             cornerValue(key + LatticeStepX + LatticeStepZ)}};
}

inline double blendCorners(const double (&corner)[4], double fx, double fz) {
    const double sx = fx * fx * (3 - 2 * fx), sz = fz * fz * (3 - 2 * fz);
    const double bottom = corner[0] + (corner[1] - corner[0]) * sx;
    const double top = corner[2] + (corner[3] - corner[2]) * sx;
    return bottom + (top - bottom) * sz;
}

}  // namespace

double sampleValueNoise2D(double x, double z, double cell, std::uint64_t salt) {
    static thread_local LatticeCell cells[1024];

    const LatticePosition px = locate(x / cell), pz = locate(z / cell);
    const std::uint64_t key = latticeKey(px.cell, pz.cell) + 113 * salt;
    // The top 10 bits of the product pick one of the 1024 slots; a newcomer simply replaces what
    // was there.
    LatticeCell& known = cells[(key * LatticeStepZ) >> 54];
    // Fresh slots are zeroed and would pass for a match with key 0, so that key is hashed each
    // time.
    if (known.key != key || key == 0) hashCorners(known, key);
    return blendCorners(known.corner, px.fraction, pz.fraction);
}

double periodicByteNoise2D(double x, double z) {
    const double floorX = std::floor(x), floorZ = std::floor(z);
    const auto xi = static_cast<std::int64_t>(floorX), zi = static_cast<std::int64_t>(floorZ);
    const double wx = x - floorX, wz = z - floorZ;
    const auto corner = [&](std::int64_t i, std::int64_t j) {
        // The mask wraps negative numbers too: -1 becomes 255, and 256 meets 0 again.
        const auto key = static_cast<std::uint64_t>((i & 255) | ((j & 255) << 8));
        return static_cast<double>(splitMix64(key) & 255) / 255;
    };
    const double a = corner(xi, zi), b = corner(xi + 1, zi);
    const double c = corner(xi, zi + 1), d = corner(xi + 1, zi + 1);
    const double bottom = a + (b - a) * wx, top = c + (d - c) * wx;
    return bottom + (top - bottom) * wz;
}

double blendedNoise3(Vec3 p) {
    // The weights add up to 1, so the sum stays in [0, 1]. The first octave swaps x and z.
    return 0.311 * periodicByteNoise2D(0.427 * p.z + 11, 0.427 * p.x - 27) +
           0.513 * periodicByteNoise2D(0.131 * p.x, 0.131 * p.z) +
           0.176 * periodicByteNoise2D(1.174 * p.x - 7, 1.174 * p.z + 45);
}
