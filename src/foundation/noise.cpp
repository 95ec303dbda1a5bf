#include "foundation/noise.h"

namespace {

double cornerValue(std::uint64_t key) {
    return static_cast<double>(splitMix64(key) >> 32) * 4.656612873e-10 - 1;
}

void hashCorners(std::int64_t xi, std::int64_t zi, std::int64_t salt, double (&corner)[4]) {
    const std::uint64_t salted = 113 * static_cast<std::uint64_t>(salt);
    corner[0] = cornerValue(latticeKey(xi, zi) + salted);
    corner[1] = cornerValue(latticeKey(xi + 1, zi) + salted);
    corner[2] = cornerValue(latticeKey(xi, zi + 1) + salted);
    corner[3] = cornerValue(latticeKey(xi + 1, zi + 1) + salted);
}

double blendCorners(const double (&corner)[4], double fx, double fz) {
    const double sx = smoothstep01(fx), sz = smoothstep01(fz);
    const double bottom = corner[0] + (corner[1] - corner[0]) * sx;
    const double top = corner[2] + (corner[3] - corner[2]) * sx;
    return bottom + (top - bottom) * sz;
}

}  // namespace

double sampleValueNoise2D(double x, double z, double cell, std::int64_t salt) {
    const double qx = x / cell, qz = z / cell;
    const double floorX = std::floor(qx), floorZ = std::floor(qz);
    double corner[4];
    hashCorners(static_cast<std::int64_t>(floorX), static_cast<std::int64_t>(floorZ), salt, corner);
    return blendCorners(corner, qx - floorX, qz - floorZ);
}

double ValueNoise::operator()(double x, double z) {
    const double qx = x / cell_, qz = z / cell_;
    const double floorX = std::floor(qx), floorZ = std::floor(qz);
    const auto xi = static_cast<std::int64_t>(floorX), zi = static_cast<std::int64_t>(floorZ);
    if (!known_ || xi != xi_ || zi != zi_ || seed_ != WorldSeed) {
        hashCorners(xi, zi, salt_, corner_);
        known_ = true;
        xi_ = xi;
        zi_ = zi;
        seed_ = WorldSeed;
    }
    return blendCorners(corner_, qx - floorX, qz - floorZ);
}

void sampleValueNoise2D(const double* x, const double* z, std::size_t count, double cell, std::int64_t salt,
                        double* out) {
    ValueNoise noise(cell, salt);
    for (std::size_t i = 0; i < count; ++i) out[i] = noise(x[i], z[i]);
}

double periodicByteNoise2D(double x, double z) {
    const double floorX = std::floor(x), floorZ = std::floor(z);
    const auto xi = static_cast<std::int64_t>(floorX), zi = static_cast<std::int64_t>(floorZ);
    const double wx = x - floorX, wz = z - floorZ;
    const auto corner = [&](std::int64_t i, std::int64_t j) {
        const auto key = static_cast<std::uint64_t>((i & 255) | ((j & 255) << 8));
        return static_cast<double>(splitMix64(key) & 255) / 255;
    };
    const double a = corner(xi, zi), b = corner(xi + 1, zi);
    const double c = corner(xi, zi + 1), d = corner(xi + 1, zi + 1);
    const double bottom = a + (b - a) * wx, top = c + (d - c) * wx;
    return bottom + (top - bottom) * wz;
}

double blendedNoise3(Vec3 p) {
    return 0.311 * periodicByteNoise2D(0.427 * p.z + 11, 0.427 * p.x - 27) +
           0.513 * periodicByteNoise2D(0.131 * p.x, 0.131 * p.z) +
           0.176 * periodicByteNoise2D(1.174 * p.x - 7, 1.174 * p.z + 45);
}
