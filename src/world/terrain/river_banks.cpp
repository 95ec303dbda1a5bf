// The ground between the river and the hills on its north side, and the falls.
#include "foundation/noise.h"
#include "foundation/shaping.h"
#include "world/terrain/river_corridor.h"

// Reshapes the land beside the river in four separate passes: a carved bench on the north side,
// the falls, the fill along the road and the slope between bank and road. They take the height
// left by earlier passes, compute a target surface and move towards it by a weight made of ramps,
// so they fade into their surroundings. Positive offset is the north side. The falls gather noise
// and masks in FallsPoint, turn them into four step weights, and sum the level differences those
// weights select.
double northBenchCarve(const CorridorPoint& p, double height) {
    const double x = p.x, z = p.z, dz = p.offset, noise = p.noise33;
    const double bank = riverBankHalfWidth(p.river, 1);
    // The x limits, -221 and bank + 7 are also the zero points of the final weight's ramps, so the
    // carve starts there without a step; change them in pairs.
    if (x < 387 || x > 2100 || z < -1600 || z > -221 || dz < bank + 7) return height;

    const double lowest = p.river.level + 6 - 307 * ramp(x, 1298, -135) * ramp(x, 541, 317) + 3 * noise;
    // Leaving out the dz terms and noise, the bench stands at 149 + 254 + 174 = 577 for x = 763
    // and at about 252 for x = 1473.
    const double bench =
        ramp(dz, 1, 428) * (24 * sinExact(0.028 * x + 0.026 * dz + 0.56 * noise) + 13 * noise) +
        149 * ramp(x, 1473, -710) + 254 + 0.43 * std::max(1168 - x, 0.0) - 0.11 * std::max(x - 1453, 0.0) +
        ramp(x, 1120, 370) * ramp(dz, 506, 220) * (100 + 61 * noise);
    // The smin against height comes last, so the bench cuts hills down and does not fill hollows.
    return blend(height, smin(smax(bench, lowest, 16), height, 62),
                 ramp(x, 2100, -279) * ramp(x, 387, 298) * ramp(dz - bank, 7, 94) * ramp(z, -221, -320));
}

namespace {

// How far the ground is upstream of each of the four steps down from the upper river, 0 to 1.
struct FallsSteps {
    double first, second, third, fourth;
};

// A point at the falls.
struct FallsPoint {
    const CorridorPoint& p;
    // Members initialise in declaration order and later ones read earlier ones, so a and b have to
    // stay ahead of the noise, and the noise ahead of texture.
    double a = p.x - FallsLip, b = p.offset, offset = std::abs(b);  // along and across the river

    double noise93 = sampleValueNoise2D(a + 0.67 * b, b - 0.13 * a, 93, 511);
    double noise42 = sampleValueNoise2D(0.44 * a + b, a - 0.24 * b, 42, 512);
    double noise18 = sampleValueNoise2D(a, b, 18, 513);
    double noise8 = sampleValueNoise2D(0.73 * a + 0.37 * b, b - 0.82 * a, 8, 514);
    // The value peaks at 1 along the lines where the noise crosses zero, which gives thin
    // branching ridges.
    double creases = 1 - 2 * std::abs(sampleValueNoise2D(0.42 * a + b, 0.7 * a - 0.46 * b, 23, 515));
    double texture = 2.6 * noise8 + 5.1 * noise18 + 5.6 * creases;

    double middle = ramp(offset, 57, -46), dry = ramp(p.bankDistance, -2, 20);
    double outer = ramp(offset, 88, 173), beside = ramp(offset, 60, 50);
    double pool = ramp(p.bankDistance, 17, -21) * ramp(a, -9, 26) * ramp(a, 85, -43);

    double noses =
        gaussian((0.46 * a + b + 33) / 11, (a + 4) / 83) + gaussian((0.16 * a + b - 18) / 18, (a + 21) / 96);
    double spurs = gaussian((b + 122 - 0.17 * a) / 36, (a - 73) / 77) +
                   gaussian((0.21 * a + b - 108) / 19, (a - 72) / 53);
    double gullies = 13 * (gaussian((0.63 * a + b + 129) / 22, (a - 34) / 77) +
                           gaussian((0.31 * a + b - 8) / 8, (a + 38) / 98));

    FallsSteps steps() const;
    double height() const;
};

FallsSteps FallsPoint::steps() const {
    const double corners = ramp(std::abs(offset - 70), 46, -27) * (6 * noise42 + 8);
    const double width = 1 + 3.8 * outer + 0.37 * beside, skew = -0.19 * b * beside;
    // A positive shift moves the edges downstream, so noses, spurs and the middle of the river jut
    // out while gullies bite back. Over water dry is 0 and the shift shrinks to 0.61 of itself.
    const double shift = (14 * noses + 13 * middle + 9 * spurs - gullies + 4 * noise42 + 8 * noise93 +
                          2.7 * noise18 - 4 * creases) *
                         (0.39 * dry + 0.61);
    const auto upstreamOf = [this](double centre, double halfWidth) {
        // This is 1 at halfWidth upstream of the centre, 0 at halfWidth downstream and halfway at
        // the centre.
        return ramp(a - centre, halfWidth, -2 * halfWidth);
    };
    // With no shift, pool, noise or corners the centres in midstream are 0, 4, 13 and 24, a near
    // cliff. Where outer is 1 they spread to -67, -25, 36 and 88 and the widths grow 4.8 times, so
    // the cliff becomes a broken slope.
    return {upstreamOf(0.15 * skew - 67 * outer + 0.38 * shift - 1.4 * corners, 5.9 * width),
            upstreamOf(0.37 * skew - 29 * outer + 0.73 * shift + 4 - corners, 4.1 * width),
            upstreamOf(0.43 * skew + 23 * outer + 0.86 * shift + 13 + 4.6 * noise18 - 0.77 * corners,
                       5.2 * width),
            upstreamOf(0.27 * skew + 64 * outer + shift + 24 + 3.4 * noise8 - 0.33 * corners - 11.5 * pool,
                       6.3 * width)};
}

double FallsPoint::height() const {
    const double tilt = 0.076 * b + 0.15 * a + 15 * noise93 + 5.3 * noise42;
    const double level1 = 0.85 * tilt + 511 + 8.2 * noise42 + texture;
    const double level2 = tilt + 587 + texture - gullies;
    const double level3 = 0.63 * tilt + 427 + texture + 15 * spurs;
    const double level0 = (4 * noise18 + 3.9 + 2.4 * noise8 + 23 * spurs + 4 * creases) * dry +
                          (RiverPoolLevel - 1.5) - 6.4 * pool;
    const auto [step1, step2, step3, step4] = steps();
    const double top = ((5.2 * std::abs(sinExact(0.097 * b - 0.03 * a)) + 23 * noses + 14 * middle +
                         12 * noise93 + 6 * noise42 + texture - gullies) *
                            dry +
                        std::max(p.river.level, RiverLipLevel) + 4.4 - level2) *
                       step1;
    // The sum telescopes. Far downstream all steps are 0 and level0 remains; far upstream all are
    // 1, the levels cancel and only the upper river's height is left. From the top the levels run
    // 2, 1, 3, 0, so the pairs below must keep that order.
    double falls = top + level0;
    falls += step4 * (level3 - level0);
    falls += step3 * (level1 - level3);
    falls += step2 * (level2 - level1);
    falls += ramp(a, -5, 33) * ramp(a, 109, -75) * (1.28 * noise8 + 2.3 * noise18) * dry;

    const double flank = ramp(a, 36, -155) * ramp(offset, 90, 196);
    falls += (b > 0 ? 0.89 : 0.49) * flank * (p.column.roadLevel + 10 + 9 * noise93 + 4 * noise18 - falls);
    return falls;
}

}  // namespace

double fallsLandform(const CorridorPoint& p, double height) {
    const double a = p.x - FallsLip, offset = std::abs(p.offset);
    if (a <= -336 || a >= 218 || offset >= 414) return height;
    const double weight = ramp(a, -336, 178) * ramp(a, 218, -110) *
                          (p.offset > 0 ? smoothStep(231, 134, offset) : smoothStep(414, 157, offset));
    // Building FallsPoint samples noise five times, so points with no visible share skip it.
    if (weight < 1e-8) return height;
    return blend(height, FallsPoint{p}.height(), weight);
}

double roadShoulderFill(const CorridorPoint& p, double height) {
    const double x = p.x, z = p.z, fromRoad = z - p.column.roadZ;
    if (x < 427 || x > 1640 || p.offset < 0 || fromRoad < -128 || fromRoad > 614) return height;
    const double weight = ramp(x, 427, 260) * ramp(x, 1640, -369) * ramp(p.bankDistance, 3, 19) *
                          ramp(fromRoad, -128, 89) * ramp(fromRoad, 614, -235);
    if (weight <= 0) return height;

    const double beyond = std::max(fromRoad - 6, 0.0);
    const double noise108 = sampleValueNoise2D(x - 0.47 * z, 0.46 * x + z, 108, 561);
    const double noise49 = sampleValueNoise2D(x - 0.27 * z, 0.22 * x + z, 49, 562);
    const double along = x - 0.36 * beyond + 22 * noise108 + 13 * noise49;
    const double spurs = 0.61 * gaussian((along - 1127) / 84) + gaussian((along - 847) / 48) +
                         0.89 * gaussian((along - 638) / 66);
    const double hollows = 0.75 * gaussian((along - 778) / 46) + gaussian((along - 1003) / 66);
    const double slope =
        11 * sampleValueNoise2D(x, z, 28, 563) + 21 * noise108 + 13 * noise49 + 31 * spurs - 42 * hollows;
    // With slope 0, the fill 100 beyond the road's edge strip lies 4.1 + 72 + 17, about 93, below
    // the road.
    const double fill = slope * ramp(fromRoad, 5, 72) + p.column.roadLevel - 4.1 -
                        (0.72 * beyond + 0.0017 * (beyond * beyond)) - 0.291 * std::max(-fromRoad, 0.0);
    // The first factor is 0 on the road's centre line, so the fill leaves the road itself alone.
    // As smax is not below height, this pass only raises ground.
    return height + smoothstep01(std::abs(fromRoad) / 14) * ramp(fromRoad, -124, 108) * weight *
                        (smax(fill, height, 22) - height);
}

double roadBankRamp(const CorridorPoint& p, double height) {
    const double x = p.x, z = p.z, roadZ = p.column.roadZ;
    if (x < 570 || x > 1040 || p.offset < 0) return height;
    const double bankZ = p.river.centreZ + riverBankHalfWidth(p.river, 1);
    const double fromBank = z - bankZ, gap = std::max(roadZ - bankZ, 4.0);
    const double weight =
        ramp(x, 574, 124) * ramp(x, 1032, -170) * ramp(fromBank, 4, 17) * ramp(z - roadZ, 42, -36);
    if (weight <= 0) return height;

    const double noise51 = sampleValueNoise2D(x + 0.27 * z, z, 51, 572);
    const double noise23 = sampleValueNoise2D(x - 0.33 * z, 0.14 * x + z, 23, 573);
    // Before its detour the road lies exactly 13 m from the bank: a step, not a division by zero.
    const double t = smoothstep01((fromBank - 9) / std::max(gap - 13, 1e-9));
    const double foot = p.river.level + 3.4;
    const double slope = foot + t * (p.column.roadLevel - p.river.level - 3.4);
    const double mounds = 6.7 * (0.5 + 0.5 * sinExact(0.08 * (x + 13 * noise51 + 3 * noise23))) +
                          5.4 * noise23 + 12.4 * noise51 - 1.2;
    // The sine is 0 at both ends of the slope, so the mounds disturb neither bank nor road, and
    // they shrink where the gap is narrow.
    return blend(height, slope + mounds * sinExact(Pi * t) * smoothstep01(gap / 77), weight);
}
