// The valley that climbs to the Wind Steps, its terraced massif and the stepped hillside of the site.
#include "foundation/curve.h"
#include "foundation/noise.h"
#include "foundation/shaping.h"
#include "world/layout/sites.h"
#include "world/terrain/landforms.h"

namespace {

// Shapes the ground of one region from landforms that fade out at their own limits.
// windStepsRegionLayer computes the valley in coordinates measured from x = -4352, terraces it,
// merges the massif in and blends the result into the running height by its cover, a weight of the
// kind windStepsCover gives. It then hands a sample with that height to windStepsLandform, which
// sets the hillside and the platform on top. Throughout, ramp(t, s, w) is 0 at s and 1 at s + w,
// so a negative w fades out.
constexpr CurvePoint ValleyWidth[] = {
    {-1700, 330}, {-640, 632}, {-287, 362}, {202, 342},  {443, 357},  {652, 246},  {878, 306},  {1120, 535},
    {1310, 765},  {1650, 786}, {2326, 683}, {2840, 566}, {3520, 501}, {4590, 462}, {5146, 412}, {6175, 535}};
constexpr CurvePoint ValleyCrest[] = {
    {-1690, 73}, {-1200, 203}, {-780, 609}, {-633, 737}, {-317, 918}, {5, 982},    {277, 913},
    {391, 888},  {477, 826},   {542, 706},  {659, 658},  {768, 677},  {904, 663},  {1181, 697},
    {1426, 715}, {1651, 687},  {1897, 627}, {2327, 526}, {2611, 488}, {2862, 512}, {3124, 483},
    {3435, 409}, {3834, 365},  {4503, 311}, {5086, 248}, {5420, 293}, {5816, 164}, {6190, 52}};
constexpr CurvePoint SpurCrest[] = {{1924, 298},  {2243, 411},  {2584, 573},  {3142, 879},  {3348, 1074},
                                    {3430, 1125}, {3512, 1144}, {3593, 1137}, {3661, 1102}, {3751, 966},
                                    {3828, 871},  {4029, 693},  {4437, 459},  {4818, 343},  {5087, 298},
                                    {5282, 279},  {5540, 193},  {5721, 94}};
constexpr CurvePoint MassifCrest[] = {{0, 1250},   {105, 1244}, {189, 1241}, {247, 1218}, {354, 1122},
                                      {522, 1038}, {631, 912},  {793, 797},  {956, 659},  {1240, 508},
                                      {1502, 352}, {1840, 203}, {2318, 108}};

// Benches on both sides of the valley; p is the distance from its line, b runs west, side is +1 or -1.
double windStepsBenchRelief(double p, double b, double side) {
    // clang-format off
    const Lobe benches[] = {
        {124, (p - 533) / 247,                        (b - 1574 + 65 * side) / 349},
        {105, (p - 313) / 319,                        (b - 1744 - 0.25 * p) / 438},
        {245, (p - 779 + 0.091 * (b - 1753)) / 223,   (b - 2061 + 89 * side) / 812},
        {-48, (p - 411) / 147,                        (b - 1318) / 262},
        { 69, (p - 226 - 0.37 * (b - 591)) / 47,      (b - 883) / 261},
        { 52, (p - 191 + 0.304 * (b - 637)) / 68,     (b - 881) / 302},
        { 74, (p - 398 - 0.416 * (b - 859)) / 208,    (b - 1037 - 65 * side) / 398},
        {-51, (p - 553 + 0.146 * (b - 1941)) / 92,    (b - 2029) / 489},
        { 97, (p - 678 + 0.077 * (b - 1581)) / 182,   (b - 1662 + 76 * side) / 329},
    };
    // clang-format on
    const double k = b - 1161 - 0.261 * p - 46 * gaussian((p - 46) / 91) + 31 * side;
    // A rise of 63 follows k = 0, with a trough of 39 beside it at k = -101. Because k contains
    // side, the flanks do not mirror each other: at p = 300 the rise lies near b = 1208 for side
    // +1 and near 1270 for -1. The last term lowers the valley line itself around b = 1197.
    return addLobes(0, benches) +
           (63 * gaussian(k / 65) - 39 * gaussian((k + 101) / 57)) * ramp(p, 17, 91) * ramp(p, 767, -283) -
           47 * gaussian(p / 108, (b - 1197) / 119);
}

double windStepsValleyProfile(double q, double a, const ReliefSample& ground) {
    // Distance counts in local widths, so one falloff serves the whole length: one width from the
    // line the divisor is 1.578, and a crest of 982 has dropped to 622.
    const double e = std::abs(q) / interpMonotone(a, ValleyWidth), e2 = e * e;
    double height = interpMonotone(a, ValleyCrest) / (1 + 0.145 * e2 + 0.433 * (e2 * e2));
    // The ramps below are already 0 at 342 and 3517, so skipping the benches outside these wider
    // limits leaves no seam.
    if (a > 332 && a < 3522)
        height += windStepsBenchRelief(std::abs(q), a, std::copysign(1, q)) * ramp(a, 342, 305) *
                  ramp(a, 3517, -523);
    // What follows is weighted by ramps that start at 2070 or later, so returning here changes no
    // height.
    if (a <= 2030) return height;

    height += ramp(a, 2070, 841) * ramp(a, 6084, -684) *
              (108 * gaussian((42 * sinExact(0.0031 * a) + q + 256) / 149, (a - 3860) / 1378) -
               123 * gaussian((q - 51 * sinExact(0.00247 * a) - 62) / 125));

    const double m = (q - 57 * sinExact(0.003234 * (a - 3512)) - 0.068 * (a - 3512) - 239 +
                      13 * ground.broadNoise + 6 * ground.midNoise) /
                     (248 + 79 * gaussian((a - 3271) / 698) - 62 * ramp(a, 4210, 903));
    const double m2 = m * m;
    const double spur = interpMonotone(a, SpurCrest) / (1 + 0.355 * m2 + 0.169 * (m2 * m2)) +
                        35 * gaussian((std::abs(m) - 0.787) / 0.19, (a - 3595) / 403);
    // The spur fades in from a = 2178 to 2752 and out from 5388 to 5711. Wider limits would soon
    // read SpurCrest beyond its ends at 1924 and 5721.
    return blend(height, smax(height, spur, 65), ramp(a, 2178, 574) * ramp(a, 5711, -323));
}

// A point of the terraced massif, a round mountain east of the valley; p runs south, r east of its foot.
struct MassifPoint {
    double p, r;
    double radius, angle;  // from the middle
    double n31, n11;       // noises, named by their cells
};

// Terraces of three heights that cross one another away from the summit.
double crossedTerraces(const MassifPoint& at, const ReliefSample& ground, double cone, double sway) {
    const auto [p, r, radius, angle, n31, n11] = at;
    const double n106 = sampleValueNoise2D(ground.x, ground.z, 106, 14761);
    const double n54 = sampleValueNoise2D(ground.x, ground.z, 54, 14762);
    const auto [wave, crossWave] =
        sinPairExact(0.017 * p + 3.1 * angle + 0.63 * ground.broadNoise, 0.011 * r - 2.32 * angle);
    const auto [choice, cleft] = sinPairExact(0.0141 * p + 2.42 * angle - 0.71 * n54, 8 * angle - 0.43);

    const double g = 23 * wave + 23 * n54 + 37 * n106 + 7 * n11, f = 21 * crossWave + sway;
    const double riser = 0.113 + 0.151 * ramp(n106 - 0.7 * n54 + 0.21 * n31, 0.36, 0.41);
    // An offset added before stepping and taken off afterwards moves the terrace edges without
    // lifting the ground on average. f is taken off whole, but only 0.57 of g, so the rest of g
    // stays as relief. The next set uses g with the opposite sign and steps of 57, so its edges
    // cross these.
    const double t82 = terraceSteps(g + f + cone, 82, riser) - f - 0.57 * g;
    const double t57 = terraceSteps(f + cone - 0.464 * g, 57, 0.281) - f + 0.23 * g;
    return t82 + 0.61 * ramp(std::abs(choice), 0.31, 0.47) * (t57 - t82) + 9.71 * n11 + 4.2 * n31 -
           46 * ramp(std::abs(cleft), 0.45, 0.363) * ramp(std::abs(0.233 * n106 + n54), 0.22, -0.187);
}

double windStepsTerracedMassif(double p, double r, const ReliefSample& ground) {
    const auto [x, z, running, broad, mid, base, detail] = ground;
    const double b = r - 639, d = std::abs(0.11 * b + p + 23 + 21 * broad);
    const double radius = std::sqrt(0.871 * (b * b) + d * d), angle = atan2Exact(p, b);
    const double n31 = sampleValueNoise2D(x, z, 31, 7721), n11 = sampleValueNoise2D(x, z, 11, 7722);

    const auto [buttresses, ribs] = cosPairExact(0.54 * broad + 17 * angle, 35 * angle);
    const double lobes = sinExact(0.57 * sinExact(2.3 * angle) + 8 * angle + 0.00091 * radius) +
                         0.42 * buttresses + 0.2 * ribs;
    // Mixes a square outline with a round one, then lets lobes and noises push it in and out; a
    // smaller v is higher on the cone. Without them b = d = 500 gives radius 684 and v = 631,
    // where MassifCrest holds 912.
    const double v = 0.29 * std::max(std::abs(b), d) + 0.71 * radius -
                     lobes * (27 + 57 * ramp(radius, 327, 461)) * ramp(radius, 155, 454) - 21 * mid -
                     14 * broad - 8 * n31 - 4.1 * n11;
    const double cone = interpMonotone(v, MassifCrest);

    const double sway = 7.2 * mid + 13.7 * broad - 11 * cosExact(0.00461 * p);
    const double wild = ramp(0.7 * std::max(std::abs(p) - 339, 0.0) + r, 178, 341) * ramp(radius, 458, 246);
    double terraces = terraceSteps(sway + cone, 73, 0.153) - sway;
    if (wild > 0)
        terraces =
            blend(terraces, crossedTerraces({p, r, radius, angle, n31, n11}, ground, cone, sway), wild);
    double height = cone + ramp(radius, 161, 135) * (0.895 - 0.22 * wild) * (terraces - cone);
    height = blend(height, 1250 - 0.071 * b - 0.023 * p + 5.7 * mid, ramp(v, 312, -199));  // summit plateau

    const double bay = ramp(r, -877, 702) * ramp(std::abs(p), 326, 349) * ramp(r, 817, -653);
    const double apron = ramp(radius, 132, 411) * (0.201 * base + 7 * n11 + 2.37 * n31) -
                         128 * gaussian((73 * sinExact(0.004 * (r - 173)) + std::abs(p) - 557) / 151) * bay;
    const double cut = (216 - 112 * ramp(r, -695, 1131) +
                        102 * ramp(r, -162, -348) * ramp(std::abs(p), 407 + 0.319 * std::max(-r, 0.0), 250)) *
                       (1 - ramp(r, 299, 230)) * ramp(std::abs(p), 139, 317) *
                       (1 - 0.28 * ramp(std::abs(p), 502, 371));
    // The first factor is 0 where |p| is below 247 and r below 187, which leaves the valley open
    // there. The last reaches 0 at r = -1197, the very place where windStepsRegionLayer stops
    // asking for the massif, as its a is -r.
    return (height + apron - cut) * std::max(ramp(std::abs(p), 247, 298), ramp(r, 187, 330)) *
           ramp(r, -1197, 640);
}

// The hillside of steps above the site, and the site's platform.
double windStepsLandform(const ReliefSample& ground) {
    const auto [x, z, running, broad, mid, base, detail] = ground;
    const Vec3 site = SiteAnchorTable[WindSteps].position;
    const double a = x - site.x, b = z - site.z;
    if (std::abs(a) > 1180 || std::abs(b) > 791) return running;

    // The larger of two distances, so that the sides meet in edges; the first 73 count as nothing
    // and form the top. Without noise, a = -27 and b = 100 give a fall of 46 and a hill of about
    // 682.
    const double fall =
        std::max(0.516 * std::abs(a + 27) + 0.25 * std::max(b, 0.0),
                 std::abs(b - 0.079 * a + 0.000056 * (a * a) + 29 * broad) + 0.194 * std::abs(a + 114)) +
        14 * mid + 0.54 * detail - 73;
    const double hill = 739 + 0.194 * std::max(-a - 136, 0.0) + 0.042 * b - 1.32 * std::max(fall, 0.0);

    const double n13 = sampleValueNoise2D(x, z, 13.7, 16618), n67 = sampleValueNoise2D(x, z, 67, 16615);
    const double n6 = sampleValueNoise2D(x, z, 6.1, 16617), n32 = sampleValueNoise2D(x, z, 32, 16616);
    const double rough = 12 * n32 + 7.7 * n13 + 2.4 * n6;
    const double k = 13 * broad + 37 * n67 - 24 * sinExact(0.014 * a + 0.024 * b + mid);
    const double steps =
        terraceSteps(hill + rough + k, 10 * mid + 58, 0.119 + 0.13 * ramp(mid, 0.21, -0.95)) - k;
    const double broadSteps = terraceSteps(hill + 0.32 * rough - 0.63 * k, 74, 0.27);
    const double hillside =
        steps + 0.61 * ramp(n67, 0.41, 0.37) * (broadSteps + 0.63 * k - steps) + 0.37 * detail + 4.2 * n13;
    double height = blend(running, smax(hillside, running, 42),
                          ramp(std::abs(a), 1060, -469) * ramp(std::abs(b), 761, -474));

    const double ceiling = 727 + 0.369 * std::max(-b - 29, 0.0) + 0.17 * std::max(std::abs(a) - 52, 0.0) +
                           0.41 * std::max(b - 42, 0.0);
    height = blend(height, smin(height, ceiling, 13),
                   ramp(std::abs(a), 631, -494) * ramp(-b, 461, -345) * ramp(b, 526, -357));

    // Distance outside the rectangle with a from -54 to 23 and b from -27 to 31, negative within.
    // The blend that follows holds the ground at site.y inside and releases it over about 67.
    const double fromPlatform = std::max({std::abs(b - 2) - 29, a - 23, -a - 54});
    height = blend(height, site.y, smoothStep(67 + 5 * mid, -0.3, fromPlatform));
    const double way = site.y - 0.58 * std::max(b - 33, 0.0);
    return blend(height, smin(height, way, 5),
                 ramp(std::abs(a + 18), 123, -54) * ramp(b, 33, 15) * ramp(b, 196, -84));
}

}  // namespace

double terraceSteps(double value, double step, double riserWidth) {
    const double q = value / step, k = std::floor(q), f = q - k;
    const double riser = ramp(f, 0.5 - riserWidth, 2 * riserWidth);
    return (k + f + 0.86 * (riser - f)) * step;
}

// Signed offset from the valley's line, measured along z and positive towards smaller z. The line
// is z = 384 up to a = 250, then bends; at a = 3000 the shift is 1398, so it lies at z = 1782.
double acrossWindStepsValley(double x, double z) {
    const double a = -x - 4352;
    return 384 - z + 0.466 * std::max(a, 0.0) * ramp(a, 250, 2170);
}

double windStepsCover(double x, double z) {
    // These limits lie just outside the points where the ramps reach 0 (a = -2014 is x = -2338),
    // so the early return leaves no edge.
    if (x > -2310 || x < -11120 || z <= -2230 || z >= 5440) return 0;
    const double a = -x - 4352;
    return ramp(z, -2228, 386) * ramp(z, 5437, -756) *
           (ramp(a, -2014, 810) * ramp(a, 6634, -1186) *
            ramp(std::abs(acrossWindStepsValley(x, z)), 2580, -1232));
}

double windStepsRegionLayer(const ReliefSample& sample, double cover) {
    const auto [x, z, running, broad, mid, base, detail] = sample;
    const double a = -x - 4352, v = 384 - z, d = acrossWindStepsValley(x, z), e = std::abs(d);

    const double valley = windStepsValleyProfile(d + ramp(e, 366, 495) * (47 * broad + 15 * mid), a, sample);
    const double smooth = gaussian((d - 239) / 133, (a - 3512) / 156);
    double height =
        valley + (1 - 0.946 * smooth) * (0.28 + 0.37 * ramp(e, 78, 420) + 0.21 * ramp(a, 1679, 772)) * base;
    // Only the difference that terracing makes is added, so the weights can fade it. The tilt lets
    // the terraces drop by 7.1 for every 100 of d.
    const double tilt = 0.071 * d;
    height += 0.718 * ramp(a, 5111, -1120) * ramp(a, 2214, 889) * ramp(std::abs(d - 239), 37, 395) *
              (terraceSteps(height + tilt, 52, 0.26) - tilt - height);
    if (a < 1197) height = smax(height, windStepsTerracedMassif(v, x + 4352, sample), 42);
    height = smax(height, 161 + 66 * broad + 34 * mid + 0.687 * detail, 109);

    // windStepsLandform takes the running height from its sample, so it gets a copy that holds the
    // blended one.
    ReliefSample ground = sample;
    ground.height = blend(running, height, cover);
    return windStepsLandform(ground);
}
