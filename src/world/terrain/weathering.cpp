// The weathering that the Fold shares with the ground around it.
#include <algorithm>
#include <cmath>

#include "world/layout/sites.h"
#include "world/terrain/fold_shape.h"
#include "world/terrain/river_corridor.h"
#include "world/terrain/shape_notation.h"

namespace {

// 0 within 4 m of open water and 16 m of the riverside road.
double riverClearance(Vec3 point) {
    const RiverColumn& column = riverColumnAt(point.x);
    // Positive beyond either end of the river. Taken as the larger distance below, it lets the
    // weight recover there even on the line of the water or the road.
    const double outsideReach = std::max(point.x - RiverMouth, RiverSource - point.x);
    const double water = riverEdgeDistance(column.river, point.z);
    const double road = std::abs(point.z - column.roadZ);
    return fade(std::max(outsideReach, road), 16, 58) * fade(std::max(outsideReach, water), 4, 54);
}

}  // namespace

// A coordinate that stays constant along a gently folded bed and grows by 1 for each metre of y.
// With x and z 0 it is y - middle; at x 100 it is 27 more, so the same bed lies 27 m lower there.
double strataHeight(Vec3 point, double middle) {
    const auto [x, y, z] = point;
    const auto [wave, crossWave] = sinPairExact(0.005 * x + 0.0027 * z, 0.0036 * z - 0.0018 * x);
    return 33 * wave + (0.146 * x + y - 0.238 * z) + 19 * crossWave - middle;
}

// A product of masks, so one 0 is enough to stop the weathering. It starts above y 179 and is full
// from 397, unless a site, a peak or the river lowers it.
double weatheringWeight(Vec3 point) {
    const auto [x, y, z] = point;
    double weight = fade(x, -1781, -1090) * fade(x, 1784, 1127) * fade(z, -2310, -1660) * fade(z, 1390, 805) *
                    fade(y, 179, 397);
    if (weight <= 0) return weight;
    const auto distanceTo = [&](double px, double pz) { return horizontalLength(point - Vec3{px, 0, pz}); };
    if (x < -815) {
        const Vec3 rainHouse = SiteAnchorTable[RainHouse].position;
        weight *= fade(distanceTo(rainHouse.x, rainHouse.z), 56, 129);
    }
    // The wider mask ends at z 355 and the other at 560, so the test on z cuts off neither.
    if (z > 207) weight *= fade(distanceTo(136, 512), 65, 157) * fade(distanceTo(468, 656), 12, 96);  // peak
    if (x > -65 && z < -867) weight *= riverClearance(point);
    return weight;
}

// Noise in ever smaller cells is sampled at places shifted by the coarser noise and by g, so the
// pattern bends with the beds. The order of the samples therefore matters.
WeatheringOffset weatheringNoiseOffset(Vec3 point) {
    const auto [x, y, z] = point;
    const double g = strataHeight(point, 1051);
    const double a0 = 0.829 * x - 0.56 * z + 0.21 * g, b0 = 0.56 * x + 0.829 * z - 0.17 * g;
    const double n1 = noise(a0, b0, 154, 230);
    const double n2 = noise(b0 - 0.22 * g, 0.54 * g + a0, 118, 231);
    const double a = 14 * n1 + b0, b = 12 * n2 + a0 + 5 * n1;
    const double n3 = noise(b, 0.33 * a + 0.53 * g, 53, 232);
    const double n4 = noise(0.32 * g + a, b - 0.47 * g, 43, 233);
    // Folded noise: 1 along the lines where the noise is 0, falling away to both sides.
    const double n5 = 1 - 2 * std::abs(noise(5 * n4 + b, 0.49 * g + a, 29, 234));
    const double n6 = noise(0.15 * b + g, a - 0.56 * g, 19, 235);
    const double n7 = noise(0.1 * g + b, a, 13, 236);
    const double n8 = 1 - 2 * std::abs(noise(b - 0.34 * g, 0.78 * g + a, 17, 238));

    // Thin lines where n3 is near 0, kept only where the first factor lets them through.
    const double gullies = fade(0.3 * n5 + n2, -0.42, 0.57) * fade(std::abs(n3), 0.22, 0.01);
    const auto [bend, turn] = cosPairExact(0.017 * a0 - 0.011 * g, 0.014 * g + 0.022 * b);
    // The term 0.072 * g repeats the beds about every 87 m across the strata.
    const double phase = 0.58 * sinExact(0.021 * g + 0.009 * b) + 0.072 * g + 0.53 * n1 + 0.24 * n4 +
                         0.0054 * b0 + 0.31 * bend;
    const double joint = 0.62 * turn + 0.15 * n6 + 0.123 * g + 0.73 * n1 + 0.46 * n3;
    // The overtones make the bands uneven, unlike a plain sine.
    const auto [wave, overtone] = sinPairExact(phase, 2 * phase);
    const auto [secondOvertone, crack] = sinPairExact(3 * phase, joint);
    const double strata = (wave - 0.31 * overtone + 0.11 * secondOvertone) *
                          (0.77 * fade(0.71 * n2 + 0.82 * n3 - 0.26 * n1, -0.54, 0.54) + 0.23);
    const double clefts = fade(std::abs(noise(0.87 * a + 0.62 * b, a - 0.39 * g, 79, 237)), 0.59, 0.05);
    const double joints = fade(n2 - 0.27 * n3, -0.56, 0.59) * fade(std::abs(crack), 0.27, 0.02);

    // From 0.81 low down to 0.35 high up.
    const double scale = 0.46 * fade(y - 0.17 * z + 0.05 * x, 1416, 885) + 0.35;
    // Runs smoothly from -1 to 1 and is 0 at x 0, so `push` acts in opposite directions on the two
    // sides without a jump between them.
    const double outward = 2 * fade(x, -271, 271) - 1;
    const double push = 1.85 * strata - 1.33 * joints - 2.32 * gullies + 1.33 * n8 + 1.9 * n4;
    // The three parts share strata, joints and gullies, so a ledge or crack shows at the same
    // place in each.
    return {scale * (5.4 * n2 + 8.3 * n1 + 3.5 * n4 + 3.6 * (n5 - 0.4) + 1.2 * n8 + 0.68 * n6 + 0.94 * n7 -
                     6.6 * gullies - 3.5 * clefts - 2.3 * joints + 3.2 * strata),
            scale * (5.2 * n2 + 1.72 * n3 + 1.25 * n6 + outward * push),
            scale * (1.5 * n4 + 3.6 * n1 + 1.28 * n5 - 0.89 * n7 - 0.53 * push)};
}
