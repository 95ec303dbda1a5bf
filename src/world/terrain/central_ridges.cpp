// The hills and ridges around the home valley, which give way to the far ranges beyond them.
#include "foundation/noise.h"
#include "foundation/shaping.h"
#include "world/terrain/landforms.h"

namespace {

// Builds the ground near the origin from noise, eight long ridges and three hills.
// centralRidgesTerm lays a lowland, lifts it outwards, merges the ridges in turn by a smooth
// maximum and then adds the hills. It takes position and noises from the sample but leaves the
// height held there unused. With distance the result gives way to macroLandform, which alone
// answers past the outer edge.
struct Ridge {
    double across, along;  // metres from the crest line and along it
    double halfWidth, crest, slope;
};

double ridgeCrestHeight(const ReliefSample& ground, const Ridge& ridge) {
    const double broad = ground.broadNoise, mid = ground.midNoise, b = ridge.along;
    const double m = ridge.across + 72 * broad + 23 * mid;  // the crest line wanders
    const double offset = std::abs(m) / ridge.halfWidth;
    const double summit = ramp(offset, 0.96, -0.87), foot = ramp(offset, 0.28, 0.69);
    const double flank = ramp(offset, 0.12, 0.46), rim = ramp(offset, 1, -0.34);
    const double crestNoise = sampleValueNoise2D(b, 0.57 * ridge.across, 402, 160);
    const double gullyNoise = sampleValueNoise2D(b + 0.71 * m, ridge.across, 156, 162);
    // The flank loses 1.23 crest heights per half width, so before relief it reaches zero about
    // 0.81 of the way out. The crest also sinks away from along = 0: with slope 0.104, 1000 m
    // costs 3 + 104 = 107 m.
    return (0.71 + 0.29 * (1 - foot)) *
           (ridge.crest * (1 - 0.29 * std::abs(crestNoise) - 0.086 * (mid * mid)) -
            std::abs(3e-6 * (b * b) + ridge.slope * b) - 1.23 * ridge.crest * std::abs(m) / ridge.halfWidth -
            93 * std::abs(gullyNoise) * flank * rim +
            (0.34 + 0.66 * summit) * (ground.baseRelief + 1.12 * ground.detailNoise));
}

double mergeCentralRidge(double height, const ReliefSample& ground, const Ridge& ridge) {
    // This far out the flank has dropped by more than the crest's full height, even if the line
    // wanders by 95 m, so the ridge can be skipped.
    if (std::abs(ridge.across) > ridge.halfWidth + 270) return height;
    return smax(height, ridgeCrestHeight(ground, ridge), 93);
}

}  // namespace

double centralRidgesTerm(const ReliefSample& ground) {
    const double x = ground.x, z = ground.z;
    const double far = ramp(std::sqrt(0.86 * (x * x) + z * z), 2740, 1940);
    if (far >= 1) return macroLandform(ground);

    const double lowland = 78 + 59 * ground.broadNoise + 31 * ground.midNoise + 0.61 * ground.detailNoise;
    const double upland = ramp(std::max(std::abs(x), std::abs(z)), 1120, 2150);
    const double warp = 268 * sampleValueNoise2D(x - 0.27 * z, z + 0.27 * x, 811, 10);
    const double ridged =
        1 - std::abs(sampleValueNoise2D(0.93 * x - 0.31 * z + warp, 0.46 * x + 0.73 * z, 838, 9));
    // The large swells carry upland squared and so start late: halfway up the ramp they add a
    // quarter of their 224 to 580 m.
    double height = lowland + upland * (0.75 * ground.baseRelief + upland * (356 * (ridged * ridged) + 224));

    const auto merge = [&](const Ridge& ridge) { height = mergeCentralRidge(height, ground, ridge); };
    if (z > 70) {
        // With warp at 0 this crest peaks at x = -606, where along is 0, and z = 2013 + 0.28 *
        // 606, about 2183.
        merge({0.28 * x + z - 2013 + warp, x + 606, 1552, 1310, 0.104});
        merge({z - 3190 - 0.37 * x - 0.5 * warp, x - 1587, 1103, 1390, 0.071});
    }
    if (x < -435) {
        merge({x + 1927 + 0.37 * z - 0.47 * warp, z - 660, 1050, 738, 0.092});
        merge({x + 3242 - 0.17 * z + warp, z + 2580, 1514, 1125, 0.088});
    }
    if (z < -1751) {
        merge({z + 3542 + 0.16 * x + 0.49 * warp, x - 2390, 1656, 943, 0.077});
        merge({z + 4481 - 0.34 * x - warp, x + 2439, 1432, 1114, 0.054});
    }
    if (x > 2021) {
        merge({x - 3853 + 0.15 * z + 0.66 * warp, z + 904, 1058, 927, 0.115});
        merge({x - 4773 - 0.32 * z - warp, z - 1678, 1315, 1298, 0.064});
    }

    // Three round hills.
    height += 603 * gaussian((x - 1674 - 0.49 * (z + 1958)) / 443, (z + 2226) / 469);
    // The centre slides with z, which slants the hill: its top lies at z = -343 and x about 1988,
    // not 2106.
    height += 504 * gaussian((x - 2106 + 0.55 * (z + 558)) / 454, (z + 343) / 489);
    height += 192 * gaussian((x - 1150) / 231, (z - 146) / 455);
    return far > 0 ? blend(height, macroLandform(ground), far) : height;
}
