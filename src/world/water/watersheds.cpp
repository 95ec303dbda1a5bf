/*
 * Paints a map of 512 x 512 texels whose channels say how near a place is to the middle of a basin
 * and how much it belongs to certain valleys. Basin distances are measured in each ellipse's own
 * radii, and the nearest basin counts. The central basins serve every world; the western ones and
 * the valley masks apply only in a bounded part of the authored world. Rows are painted in
 * parallel, each worker writing only its own.
 */
#include <cmath>

#include "foundation/noise.h"
#include "foundation/parallel.h"
#include "foundation/shaping.h"
#include "world/terrain/landforms.h"
#include "world/water/water_fields.h"
#include "world/weather/weather.h"

namespace {

constexpr int Side = 512;
constexpr double Pitch = 64;  // metres

// An elliptic hollow; the shear leans it along the axis named by its table.
struct Basin {
    double x, z, shear, halfX, halfZ;
};

// clang-format off
constexpr Basin CentralBasins[] = {  // shear: z against x
    { -116,  -563,  0.219, 1462, 1117},
    { 1279, -1215,  0.36,  1106,  533},
    {-1104,  -225,  0,      921,  662},
};
// Not interchangeable with the central table: here x is shifted by shear times the offset in z,
// there z by shear times the offset in x.
constexpr Basin WesternBasins[] = {  // shear: x against z
    {-4390,   278,  0.14,  1246, 1660},
    {-4984,  -344,  0.17,   814, 1396},
    {-4213,  -989, -0.23,  1102, 1113},
    {-7885,  1723,  0.14,   905,  709},
    {-3491, -3751, -0.24,  1289, 1724},
    {-2836, -3796, -0.23,  1106, 1046},
    {-3139,  -697,  0.161,  866, 1006},
    {-2265, -3862,  0.79,   691,  389},
    {-2953, -4443,  0.43,   562,  808},
    {-1909, -1023,  0.624,  362,  818},
};
constexpr Basin WesternTrough{-6407, 289, -0.976, 537, 1520};
// clang-format on

// In radii: 0 in the middle, 1 on the rim.
double centralDistance(double x, double z) {
    double nearest = 1e9;
    for (const Basin& basin : CentralBasins) {
        // For the third basin, the point (-183, -225) has dx = 921 and no offset in z, so the
        // distance is 1: on the rim.
        const double dx = x - basin.x, across = dx / basin.halfX,
                     along = (basin.shear * dx + z - basin.z) / basin.halfZ;
        nearest = std::min(nearest, std::sqrt(across * across + along * along));
    }
    return nearest;
}

double westernDistance(const Basin& basin, double x, double z) {
    const double dz = z - basin.z, along = dz / basin.halfZ,
                 across = (x - basin.x - basin.shear * dz) / basin.halfX;
    return std::sqrt(along * along + across * across);
}

double westernDistance(double x, double z) {
    // The trough is only a faint hollow: its value is 0.63 in the middle and 0.978 on its rim, so
    // a real basin nearby easily wins.
    double nearest = 0.63 + 0.348 * westernDistance(WesternTrough, x, z);
    for (const Basin& basin : WesternBasins) nearest = std::min(nearest, westernDistance(basin, x, z));
    return nearest;
}

// A product of ramps, so a single one at 0 ends the valley. Noise moves the side edges by up to
// 117 m for each unit of it, which keeps them from running straight.
double foldCampValley(double x, double z, double noise) {
    const double valleyLine = -3584 + valleyProfileTerm(-z - 3200);
    return ramp(z, -1726, -860) * ramp(z, -9247, 1613) *
           ramp(std::abs(x - valleyLine) - 117 * noise, 2234, -1193) * ramp(x, -1129, -892);
}

double windStepsValley(double x, double z, double midNoise, double noise) {
    const double across = std::abs(acrossWindStepsValley(x, z));
    return ramp(x, -2227, -1083) * ramp(x, -11002, 1459) *
           ramp(across - 159 * midNoise - 76 * noise, 2435, -1266) * ramp(z, -2169, 627);
}

}  // namespace

PaintedTexture computeWatershedMap() {
    // The bytes start at 0, and outside the western part the last three channels stay so.
    PaintedTexture map{{.width = Side, .height = Side}, std::vector<std::uint8_t>(4u * Side * Side)};
    inParallel(Side, [&](int first, int last) {
        std::uint8_t* texel = &map.bytes[4u * Side * static_cast<std::size_t>(first)];
        for (int row = first; row < last; ++row)
            for (int column = 0; column < Side; ++column, texel += 4) {
                // Taken at texel centres: column 0 lies at x = -16352, and columns 255 and 256 at
                // -32 and +32, so no texel sits on the origin.
                const double x = (column + 0.5 - Side / 2) * Pitch, z = (row + 0.5 - Side / 2) * Pitch;
                double distance = centralDistance(x, z);
                if (isAuthoredWorld() && x < -960 && z < 5910 && z > -9700) {
                    const double nw = sampleValueNoise2D(x, z, 271, 17816);
                    const double nv = sampleValueNoise2D(x, z, 431, 17817);
                    // Noise ripples the western rims only; the central distance enters the minimum
                    // unchanged.
                    distance = std::min(0.083 * nv + westernDistance(x, z) + 0.052 * nw, distance);
                    const double foldCamp = foldCampValley(x, z, nw);
                    // Fold Camp comes first where the valleys overlap: at 0.75 of it, a quarter of
                    // the other remains.
                    texel[1] = unitToByte(windStepsValley(x, z, nv, nw) * (1 - foldCamp));
                    texel[2] = unitToByte(foldCamp);
                    texel[3] = unitToByte(stormShelfFootprint(x, z));
                }
                // Halved so that the byte reaches out to two radii; a rim at 1 is stored as 0.5.
                texel[0] = unitToByte(0.5 * distance);
            }
    });
    return map;
}
