/*
 * Makes a texture of wave slopes that repeats without a seam, two grids to a texel. sumWaves adds
 * up seeded waves with whole numbers of periods, normalise brings both grids to one steepness, and
 * halve averages the field down for each mip. Scaling comes before the mips, so smaller levels
 * keep the flattening that averaging brings.
 */
#include <array>
#include <cmath>

#include "foundation/maths.h"
#include "foundation/noise.h"
#include "foundation/parallel.h"
#include "foundation/shaping.h"
#include "world/water/water_fields.h"

namespace {

// Nine levels lead from 256 down to 1. Side must equal the length of a Profile, or the phase no
// longer closes at the grid's edge.
constexpr int Side = 256, Levels = 9, WavesPerGrid = 73;

using Slopes = std::array<float, 4>;     // of grid 0 and grid 1, (x, z) each
using Profile = std::array<float, 256>;  // a wave's height over one period
using PhaseIndex = std::uint8_t;         // wraps with the period

// Crests of the second grid are sharpened by a second harmonic.
std::array<Profile, 2> waveProfiles() {
    Profile sine;
    for (std::size_t i = 0; i < sine.size(); ++i)
        sine[i] = static_cast<float>(sinExact(static_cast<double>(i) * 0.02454369260617026));
    Profile sharp;
    // The offset of 64 is a quarter period, and the index wraps at 256. At the crest, i = 64, it
    // reads entry 192, which is -1, and gives 1.183; the trough at 192 reads the same entry and
    // gives -0.817.
    for (std::size_t i = 0; i < sine.size(); ++i)
        sharp[i] = sine[i] - 0.183f * sine[static_cast<PhaseIndex>(2 * i + 64)];
    return {sine, sharp};
}

struct Wave {
    int kx, kz;  // whole periods over the grid
    float slopeX, slopeZ;
    PhaseIndex phase;
};

Wave drawWave(std::uint64_t seed, double mainHeading) {
    const std::uint64_t key = splitMix64(seed);
    const double u0 = hashToUnit(key), u1 = hashToUnit(key + 1), u2 = hashToUnit(key + 2);
    const double heading = (u1 - 0.5) * (1.18 * u0 + 0.836) + mainHeading;
    // Squaring u0 favours small numbers, that is long waves, between 2.3 and 42.3 periods over the
    // grid. The same u0 widens the spread of headings, so short waves stray further from the main
    // one.
    const double number = 40 * u0 * u0 + 2.3;
    // Rounding to whole periods is what makes the grid tile, at the price of a slightly turned
    // heading.
    const double kx = std::round(number * cosExact(heading)), kz = std::round(number * sinExact(heading));
    const double amplitude = ramp(number, 1.68, 6.32) * (0.835 * u2 + 0.475) * ramp(number, 46, -15);
    return {static_cast<int>(kx), static_cast<int>(kz), static_cast<float>(kx / number * amplitude),
            static_cast<float>(kz / number * amplitude), static_cast<PhaseIndex>(hashToUnit(key + 3) * 256)};
}

std::vector<Slopes> sumWaves() {
    const std::array<Profile, 2> profiles = waveProfiles();
    std::array<std::array<Wave, WavesPerGrid>, 2> waves;
    for (std::size_t grid = 0; grid < 2; ++grid)
        for (std::size_t i = 0; i < WavesPerGrid; ++i)
            waves[grid][i] = drawWave(534791 * grid + 823071 + 43 * i, grid == 0 ? 0.318 : -0.733);

    std::vector<Slopes> slopes(Side * Side);
    inParallel(Side, [&](int first, int last) {
        for (int row = first; row < last; ++row)
            for (std::size_t grid = 0; grid < 2; ++grid)
                for (const Wave& wave : waves[grid])
                    for (int column = 0; column < Side; ++column) {
                        // The cast wraps modulo 256, for negative sums too. With kx = 3, column
                        // 100 adds 300, which is 44; column 256 would add 768, which is 0 again,
                        // as at column 0.
                        const auto phase =
                            static_cast<PhaseIndex>(wave.phase + wave.kx * column + wave.kz * row);
                        const float height = profiles[grid][phase];
                        Slopes& slope = slopes[static_cast<std::size_t>(row * Side + column)];
                        slope[2 * grid] += height * wave.slopeX;
                        slope[2 * grid + 1] += height * wave.slopeZ;
                    }
    });
    return slopes;
}

// Gives both grids the same steepness.
void normalise(std::vector<Slopes>& slopes) {
    constexpr double MeanSlope = 0.352;  // root mean square
    for (std::size_t grid = 0; grid < 2; ++grid) {
        double squares = 0;
        for (const Slopes& slope : slopes) {
            const double x = slope[2 * grid], z = slope[2 * grid + 1];
            squares += x * x + z * z;
        }
        // One factor for x and z together keeps the directions of the slopes.
        const auto scale = static_cast<float>(MeanSlope / std::sqrt(squares / (Side * Side)));
        for (Slopes& slope : slopes) {
            slope[2 * grid] *= scale;
            slope[2 * grid + 1] *= scale;
        }
    }
}

// The next smaller mip, in place.
void halve(std::vector<Slopes>& slopes, std::size_t side) {
    for (std::size_t y = 0; y < side / 2; ++y)
        for (std::size_t x = 0; x < side / 2; ++x) {
            // Working in place is possible because a result never lands beyond the texels it is
            // made from, and later blocks lie further on. With side 4, block (1, 1) reads 10, 11,
            // 14 and 15 and writes 3.
            const Slopes* upper = &slopes[2 * y * side + 2 * x];
            const Slopes* lower = upper + side;
            Slopes mean;
            for (std::size_t k = 0; k < 4; ++k)
                mean[k] = (upper[0][k] + upper[1][k] + lower[0][k] + lower[1][k]) * 0.25f;
            slopes[y * side / 2 + x] = mean;
        }
}

}  // namespace

PaintedTexture paintWaveGrids() {
    std::vector<Slopes> slopes = sumWaves();
    normalise(slopes);

    PaintedTexture texture{{.width = Side, .height = Side, .format = GpuFormat::RGBA8Signed, .mips = Levels},
                           {}};
    for (std::size_t side = Side; side > 0; side /= 2) {
        // Only the first side x side entries belong to the current level; the vector keeps its
        // size and holds leftovers behind them.
        for (std::size_t i = 0; i < side * side; ++i)
            for (const float value : slopes[i])
                texture.bytes.push_back(
                    static_cast<std::uint8_t>(std::lround(std::clamp(value, -1.0f, 1.0f) * 127)));
        // Must follow the writing of the level, which it overwrites. At side 1 it does nothing and
        // the loop ends.
        halve(slopes, side);
    }
    return texture;
}
