// Fifteen long massifs that ring the home valley of the default world.
#include "foundation/noise.h"
#include "foundation/shaping.h"
#include "world/terrain/landforms.h"

namespace {

// Raises the running height where one of the tabled massifs stands. For a point in the ring around
// the home valley, outerMassifsTerm walks the table, turns the offset into distances along and
// across each long axis, and joins massifHeight's result by a smooth maximum, so later rows build
// on earlier ones. massifHeight reads the shared noises but not the running height. (dirX, dirZ)
// must have length one, as those distances are compared with halfLength and halfWidth; tilt is
// metres sideways per metre along.
struct Massif {  // metres; (dirX, dirZ) is the long axis
    double x, z, peak, halfLength, halfWidth, dirX, dirZ, tilt;
};

// clang-format off
constexpr Massif Massifs[] = {
    { 4216,  1083, 2840, 2519, 1038,  0.562,  0.827,   0.16},
    { 3977,   173, 2156, 1743,  694, -0.041,  0.999,  -0.21},
    { 5941,  -384, 3157, 2312, 1018, -0.233,  0.973,   0.31},
    { 6243, -3528, 2595, 1746, 1227,  0.826,  0.564,  -0.12},
    { -250,  4902, 3116, 2720, 1390,  0.981, -0.195,   0.18},
    { 1221,  4151, 2529, 1870, 1163,  0.617, -0.787, -0.081},
    { 2339,  4215, 2293, 1950, 1163,  0.892,  0.452,   0.14},
    {-2481,  3549, 2417, 2163,  974,  0.957,   0.29,  -0.27},
    {-3728,  3941, 2836, 1862,  941,  0.437,  0.899,   0.21},
    { 1599, -4523, 2511, 2194,  903,   0.63,  0.777,  -0.21},
    { 2747, -5301, 3168, 2617, 1492,  0.636, -0.772,   0.13},
    { 2361, -6224, 2402, 1698, 1129,   0.98, -0.199,  -0.18},
    {-6741, -3784, 2539, 2210, 1068,  0.622, -0.783,   0.28},
    {-8205, -2455, 3031, 2735, 1592,  0.313,  -0.95, -0.207},
    {-9697,  -937, 2733, 2210,  949,  0.921, -0.389,   0.32},
};
// clang-format on

double massifHeight(const ReliefSample& ground, const Massif& massif, double along, double across) {
    // Bound by position: the names must follow the field order of ReliefSample, and a swap of two
    // doubles would still compile.
    const auto [x, z, running, broad, mid, base, detail] = ground;
    const double sway = sampleValueNoise2D(x - 0.312 * z, 0.694 * x + 0.317 * z, 484, 725);
    const double offset = 49 * sinExact(0.0071 * along + massif.x) + massif.tilt * along + across +
                          171 * broad + 59 * mid + 133 * sway;
    const double g = std::abs(along) / massif.halfLength, j = std::abs(offset) / massif.halfWidth;
    // The largest of four slanted planes makes a cone with flat faces. It is zero in the middle;
    // at g = j = 0.5 it is 0.635, which leaves 36.5 % of the peak.
    const double facets =
        std::max({0.83 * g + 0.44 * j, 0.96 * j + 0.31 * g, 1.164 * j + 0.093 * g, 0.218 * j + 0.997 * g});

    // An absolute noise is zero along the lines where the noise changes sign. As it is subtracted
    // below, those lines stay up as sharp ridges.
    const double gullies =
        std::abs(sampleValueNoise2D(0.383 * across + along, 0.38 * across, 197, 717)) + 0.43 * std::abs(mid);
    const double ribs =
        std::abs(sampleValueNoise2D(0.516 * offset + along - 21 * broad, 0.413 * across, 92, 721));
    const double hollows = std::abs(
        sampleValueNoise2D(0.33 * offset + along - 81 * broad + 56 * mid, 0.271 * offset, 338, 1195));
    const double crest = std::abs(sampleValueNoise2D(along, 0.462 * offset, 611, 1213));

    // A cone, and a second peak beside it.
    const double cone = (1 - facets) * massif.peak;
    const double s = std::abs(0.29 * along + offset - 153 * sway) / massif.halfWidth;
    const double u = std::abs(along - 0.32 * massif.halfLength) / massif.halfLength;
    const double shoulder =
        (0.15 * crest + 0.655) * massif.peak * (1 - std::max(0.65 * u + 1.21 * s, 0.53 * s + 1.67 * u));

    return (197 * broad + 392 * sway + 213 - (326 * hollows + 81 * ribs + 91 * gullies)) *
               ramp(facets, 0.011, 0.486) * (1 - 0.264 * g) +
           smax(shoulder, cone, 139) -
           (117 * std::abs(sinExact(1.28 * j + 0.0093 * along + massif.z)) +
            (146 * ramp(j + g, 0.073, 0.498) + 84) * gullies + 53 * ribs + 81 * g) +
           1.67 * base + 1.493 * detail;
}

}  // namespace

double outerMassifsTerm(const ReliefSample& ground) {
    const double x = ground.x, z = ground.z;
    // The limits enclose the reach of every table row, the farthest being x = -12856 and z =
    // -9410; a massif placed farther out would be cut off.
    if (!isAuthoredWorld() || std::abs(x) > 13000 || std::abs(z) > 9460) return ground.height;
    // Metres outside the inner rectangle, negative within it. The weight grows from zero at the
    // border to one at 719 m.
    const double outside = std::max({-5210 - x, x - 2776, -2617 - z, z - 1854});
    if (outside <= 0) return ground.height;
    const double ringWeight = smoothstep01(outside / 719);

    double height = ground.height;
    for (const Massif& massif : Massifs) {
        const double dx = x - massif.x, dz = z - massif.z;
        // A turned box extends no farther than this along x or z, so distant massifs drop out
        // before the rotation.
        const double reach = massif.halfLength + massif.halfWidth;
        if (std::abs(dx) > reach || std::abs(dz) > reach) continue;
        const double along = massif.dirX * dx + massif.dirZ * dz;
        const double across = massif.dirX * dz - massif.dirZ * dx;
        if (std::abs(along) > massif.halfLength || std::abs(across) > massif.halfWidth) continue;
        // Zero at the limits tested above, so skipping a massif there makes no step.
        const double weight = smoothStep(massif.halfWidth, 0.69 * massif.halfWidth, std::abs(across)) *
                              ringWeight *
                              smoothStep(massif.halfLength, 0.75 * massif.halfLength, std::abs(along));
        height = blend(height, smax(height, massifHeight(ground, massif, along, across), 133), weight);
    }
    return height;
}
