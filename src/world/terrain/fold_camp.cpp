// The long valley that runs south past Fold Camp, with its benches, side ridges and tributary.
#include "foundation/curve.h"
#include "foundation/shaping.h"
#include "world/layout/sites.h"
#include "world/terrain/landforms.h"

namespace {

// Shapes the ground along a line that runs south and then bends east, and sets a level pad at the
// camp. foldCampRegionLayer turns a point into d along the line and q across it, and
// foldCampValleySections makes a height from these with curves, hills, banks and a tributary.
// Roughness, benches and a lower bound follow, and the caller's cover blends the result over the
// running height. The camp's cut, shelf and pad go on last. foldCampCover computes a weight from
// the same line, which both get from valleyProfileTerm.
constexpr CurvePoint ValleyWidth[] = {{-1210, 678}, {-708, 528}, {-366, 377}, {-134, 274}, {167, 257},
                                      {336, 186},   {544, 164},  {663, 192},  {808, 364},  {1038, 538},
                                      {1312, 578},  {1748, 492}, {2251, 429}, {2690, 407}, {3426, 335},
                                      {4062, 302},  {4818, 362}};
// Pairs of d and the height on the line itself; the widths above say how fast that height falls
// off sideways.
constexpr CurvePoint ValleyCrest[] = {
    {-1160, 147}, {-912, 283}, {-580, 479}, {-417, 611}, {-325, 673}, {-172, 632}, {37, 581},
    {211, 529},   {339, 421},  {451, 355},  {578, 338},  {661, 341},  {804, 384},  {967, 415},
    {1137, 461},  {1391, 476}, {1711, 413}, {2161, 349}, {2462, 335}, {2970, 302}, {3385, 258},
    {3898, 218},  {4293, 191}, {4482, 202}, {4740, 163}, {4940, 67}};

// Everywhere below, q runs across the valley (east of its line) and d along it (south of z = -3200).

// The hills of the upper valley.
double addUpperHills(double height, double q, double d) {
    // Using |q| puts one lobe on both sides of the line, and side then shifts the two copies a
    // little so they do not mirror exactly.
    const double aq = std::abs(q), side = std::copysign(1, q);
    const double upper = ramp(d, 934, -238) * ramp(d, 273, 208);
    // k is zero on a slanting line across the valley: at |q| = 200 it passes d = 858 on the east
    // side and d = 900 on the west. The flank weight keeps its bank away from the centre.
    const double k = d - 827 - 0.26 * aq + 21 * side, flank = ramp(aq, 51, 81) * ramp(aq, 519, -168);
    // clang-format off
    const Lobe hills[] = {
        { 41, (aq - 143 - 0.226 * (d - 436) + 0.051 * side * (d - 440)) / 49, 0, upper},
        {-17, (aq - 223) / 72,                         0,                              upper},
        { 37, (0.296 * (d - 574) + aq - 112) / 42,     (d - 606) / 241,                upper},
        { 54, (aq - 268 - 0.451 * (d - 657)) / 156,    (62 * side + d - 761) / 291,    upper},
        { 49, k / 64,                                  0,                              flank},
        {-26, (k + 101) / 60,                          0,                              flank},
        {-38, q / 73,                                  (d - 826) / 82},
        { 94, (aq - 411) / 169,                        (d - 1032 - 61 * side) / 242},
        { 69, (q + 266) / 236,                         (d - 1321) / 257},
        {-23, (q - 87) / 113,                          (d - 1058) / 291},
        {151, (q + 591 - 0.061 * (d - 1361)) / 179,    (d - 1504) / 623},
        {107, (0.14 * (d - 1257) + q - 527) / 142,     (d - 1386) / 472},
    };
    // clang-format on
    return addLobes(height, hills);
}

// Two banks that follow the lower valley, with knolls on them.
double addLowerBanks(double height, double q, double d) {
    const double line = q - 74 * sinExact(0.00194 * (d - 2157));
    // The two banks sway apart; the change of side is spread over the valley floor.
    const double bank = std::abs(line) - 163 - 49 * sinExact(0.00319 * d + std::clamp(q / 80, -1.0, 1.0));
    // The closing ramps bring everything here to zero at d = 1789 and d = 4876, so the caller may
    // start at 1782 without a step.
    return height + (56 * gaussian(bank / 108) - 76 * gaussian(line / 89) +
                     64 * gaussian((line - 169) / 127, (d - 2868) / 199) +
                     44 * gaussian((line + 154) / 126, (d - 3104) / 177)) *
                        ramp(d, 4876, -679) * ramp(d, 1789, 590);
}

// Where a point lies to the tributary that joins from the east.
struct TributaryPoint {
    double along;   // metres
    double t;       // 0..1 from end to end
    double swing;   // 0..1, the bow of its line
    double across;  // metres, signed
    double distance;
};

TributaryPoint tributaryPoint(double q, double d) {
    // Measured on the straight chord from (q, d) = (-417, 913) to (529, 1571), which is 1152 m
    // long. along runs on past both ends, but t stops there.
    const double along = 0.821 * (q + 417) + 0.571 * (d - 913), t = std::clamp(along / 1152, 0.0, 1.0);
    const double swing = sinExact(Pi * t);
    // The offset is taken from the bowed line at the same t, not from its nearest point. At t =
    // 0.5 that point is q = 56, d = 1242 - 66 = 1176.
    const double e = q - (18 * sinExact(2 * Pi * t) + 946 * t - 417), b = d - (658 * t + 913 - 66 * swing);
    return {along, t, swing, 0.821 * b - 0.571 * e, std::sqrt(e * e + b * b)};
}

double tributaryHeight(const TributaryPoint& at) {
    const double t = at.t, across = at.across;
    const double middle = ramp(t, 0.937, -0.185) * ramp(t, 0.186, 0.226);
    // The divisor is at least 89 m, so the division is sound at both ends of the line.
    const double w = at.distance / (68 * smoothstep01((t - 0.21) * 2) + 89 + 11 * ramp(t, 0.827, 0.159) +
                                    (17 * ramp(across, -64, 128) + 11) * middle);
    const double w2 = w * w;
    const double a = across + 12 * sinExact(12.31 * t) - 16 * sinExact(3.49 * t);
    // Two low banks with a hollow between them lie on a broad swell that is highest on the line.
    // One width out, w = 1, the swell keeps 1 / 1.509 of its height. The last term presses a
    // saddle into it near t = 0.314.
    return (19.3 * gaussian((a + 56) / 46) + 24 * gaussian((a - 59) / 66) - 10.4 * gaussian((a + 3) / 32)) *
               middle +
           (18 * sinExact(1.97 * Pi * (t - 0.292)) + 414 + 179 * smoothstep01(t / 0.311) -
            94 * ramp(t, 0.691, 0.309)) /
               (1 + 0.168 * w2 + 0.341 * (w2 * w2)) -
           23 * gaussian((t - 0.314 + 0.00025 * across) / 0.039, at.distance / 142);
}

// Four terraces and a bowl on the spur at the tributary's head.
double spurTerraces(const TributaryPoint& at, double q, double d, double ground) {
    const double f = at.along;
    if (f <= -265 || f >= 436 || std::abs(at.across) >= 294 || d <= 660) return ground;

    // The distance across the spur, taken from the chord with its own bow and ripple; the terraces
    // below are spaced in it.
    const double g = 17 * sinExact(0.011 * f) + 0.821 * (d - 913) - 0.571 * (q + 417) + 39 * at.swing;
    const double e = (g / 159) * (g / 159);
    const double spur = (424 + 156 * ramp(f, -32, 326)) / (1 + 0.174 * e + 0.603 * (e * e));
    const double crest =
        blend(ground, smax(spur, ground, 29), ramp(f, 399, -131) * ramp(f, -168, 308) * ramp(d, 660, 99));

    const double stepWidth = 51 + 14 * ramp(f, 214, -260), level = 485 + 51 * ramp(f, -4, 215);
    static constexpr double terraceOffsets[] = {-11, -77, -108, -43};
    double height = crest;
    for (int i = 0; i < 4; ++i) {
        const double offset = terraceOffsets[i], s = 13 * (i - 1.5) + f - 41;
        // The terraces sit 1.5 and 0.5 step widths to either side of g = 0. With a step of 65 m
        // their centres are at -97.5, -32.5, 32.5 and 97.5.
        const double beside = g - stepWidth * (i - 1.5);
        const double terrace = 20 * gaussian((s - 123) / 47) - 8 * gaussian((s - 78) / 28) + level -
                               0.046 * (beside * beside) + 16 * gaussian(s / 36) -
                               39 * ramp(f - offset, 106, -106);
        // Each terrace joins the height left by the one before, so the order of the offsets
        // matters. The smooth maximum means a terrace can raise the ground but not dig into it.
        height += (smax(terrace, height, 17) - height) * ramp(f - offset, -103, 134) * ramp(f, 288, -122);
    }
    const double u = 0.471 * (f - 174) + g + 101;
    // Highest, at 514 m, where f = 174 and g = -101, and lower in every direction from there.
    const double bowl = 514 - 0.008 * (u * u) - 0.0031 * ((f - 174) * (f - 174));
    // The outer ramps fade the terraces and the bowl, while the spur in crest has its own fade and
    // stays.
    return crest +
           (ramp(f, 394, -145) * ramp(f, 21, 82) * (smax(bowl, height, 39) - height) + height - crest) *
               ramp(d, 666, 146) * ramp(std::abs(at.across), 271, -85);
}

double foldCampValleySections(double q, double d) {
    const double widths = std::abs(q) / interpMonotone(d, ValleyWidth), y = widths * widths;
    // The section is highest on the line: one width out it keeps 1 / 1.531 of that height, about
    // 65 percent, and two widths out about 14 percent.
    double height = interpMonotone(d, ValleyCrest) / (1 + 0.189 * y + 0.342 * (y * y));
    if (d > 238) height = addUpperHills(height, q, d);
    if (d > 1782) height = addLowerBanks(height, q, d);
    if (d <= 634 || d >= 2019 || q <= -929 || q >= 981) return height;

    const TributaryPoint at = tributaryPoint(q, d);
    // The tributary goes in first, because the spur's terraces are built on the joined ground.
    height = spurTerraces(at, q, d, smax(tributaryHeight(at), height, 29));
    return height + 37 * gaussian((q - 521) / 114, (d - 1622) / 157);
}

// The ground of the camp, with its pad.
double foldCampLandform(const ReliefSample& ground) {
    const Vec3 site = SiteAnchorTable[FoldCamp].position;
    const double a = ground.x - site.x, b = ground.z - site.z, mid = ground.midNoise;
    if (std::abs(a) > 627 || std::abs(b) > 968) return ground.height;

    const double fromLine = std::abs(0.103 * a + b + 0.000331 * (a * a));
    // A cutting surface through the site that climbs 14 m per 100 m westwards and sinks 1.9 m per
    // 100 m eastwards. It is applied by a smooth minimum, so it trims high ground and leaves low
    // ground; the shelf after it can also fill.
    const double ceiling = site.y + 0.14 * std::max(-a, 0.0) - 0.019 * std::max(a, 0.0) + 0.064 * fromLine +
                           14 * mid + 0.11 * ground.detailNoise;
    double height = blend(ground.height, smin(ground.height, ceiling, 18),
                          ramp(fromLine, 925, -648) * ramp(std::abs(a), 617, -335));
    const double shelf = site.y + 0.091 * std::max(std::abs(b) - 59, 0.0) - 0.046 * a + 4 * mid;
    height = blend(height, shelf, ramp(std::abs(b), 202, -141) * ramp(std::abs(a), 214, -143));

    // Zero or less inside a rectangle of 75 by 53 m, where the ground becomes exactly site.y, and
    // then 48 m of blending outside. Anything added after this step would spoil the level pad.
    const double fromPad = std::max({a - 34, -a - 41, b - 24, -b - 29});
    return blend(height, site.y, ramp(fromPad, 48, -48));
}

}  // namespace

// The line runs due south for 621 m and then swings east ever more steeply.
double valleyProfileTerm(double south) {
    // North of 621 m k stays at zero, so negative values of south are fine and give a straight
    // line.
    const double k = std::max(south - 621, 0.0);
    return (0.239 + 0.062 * ramp(k, 776, 2715)) * k * smoothstep01(k / 1568);
}

double ridgeLineTerm(double across, double height, double south) {
    // A height above tilted, wavy layers: a surface of equal value drops 15.3 m per 100 m east and
    // climbs 7.8 m per 100 m south, apart from the waves.
    return 0.153 * across + height - 0.078 * south - 52 * sinExact(0.00131 * south + 0.00241 * across) -
           26 * sinExact(0.0053 * across - 0.00119 * south);
}

double foldCampCover(double x, double z) {
    // These limits lie just outside the points where the ramps below reach zero, so the early
    // return cuts nothing off. Move both together.
    if (x <= -6040 || x > -1190 || z <= -9020 || z >= -1510) return 0;
    const double d = -(z + 3200), f = std::abs(x + 3584 - valleyProfileTerm(d));
    return ramp(f, 2021, -1077) * ramp(d, -1673, 698) * ramp(d, 5714, -1464) * ramp(x, -1194, -943) *
           ramp(x, -5997, 1126) * ramp(z, -9011, 669);
}

double foldCampRegionLayer(const ReliefSample& sample, double cover) {
    const auto [x, z, running, broad, mid, base, detail] = sample;
    const double d = -(z + 3200), e = x + 3584 - valleyProfileTerm(d), f = std::abs(e);

    // Noise bends the distance across the line, but not within 219 m of it, so the middle keeps
    // its exact shape.
    const double q = e + (1 - 0.747 * ramp(d, 1721, -396) * ramp(d, 654, 218) * ramp(f, 711, -216)) *
                             ramp(f, 219, 327) * (37 * broad + 9 * mid);
    const double valley = foldCampValleySections(q, d);
    const double rough = (1 - 0.964 * gaussian((e + 79) / 102, (d + 324) / 107)) *
                         (0.166 + 0.219 * ramp(f, 97, 400) + 0.337 * ramp(f, 822, 839)) * base;

    // Soft benches along the strata.
    const double bench = 35 + 5 * sinExact(0.00317 * d);
    const double strata = (ridgeLineTerm(e, valley, d) + 8.1 * broad + 5.6 * mid + 0.21 * base) / bench;
    const double inBench = strata - std::floor(strata);
    // Slope is traded for steps: ground low in a bench sinks and ground high in it rises. At both
    // ends of a bench the difference is 0, so the jump in inBench does not show. At full strength
    // and bench = 35, inBench = 0.286 gives about -6 m.
    const double benches =
        (0.091 + (0.24 + 0.27 * ramp(broad - 0.31 * mid, 0.62, -1.13)) * ramp(f, 68, 241)) *
        (ramp(inBench, 0.286, 0.434) - inBench) * bench;
    const double height = valley + rough * (1 - 0.499 * gaussian((e + 27) / 270, (d + 322) / 197)) + benches;

    const double floor = 101 + 47 * broad + 19 * mid + 0.32 * detail;
    ReliefSample ground = sample;
    // The camp works on a copy that holds the blended height. Its own steps are not scaled by
    // cover, so the pad stays level where cover is below 1.
    ground.height = blend(running, smax(height, floor, 72), cover);
    return foldCampLandform(ground);
}
