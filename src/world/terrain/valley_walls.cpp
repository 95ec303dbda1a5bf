// The bent central valley: how it turns, and the walls that rise from it to the summit.
#include "foundation/curve.h"
#include "foundation/shaping.h"
#include "world/terrain/landforms.h"

namespace {

// Builds the central valley in coordinates that turn with it. bentValleyHeight rotates a world
// point about the pivot into a distance across and a position along the valley, lays a floor, and
// merges the walls over it. valleyWallsHeight makes those walls in order: the base profile with
// its lobes and notch, the shelf, the twin ridges, the roughness and last the summit's spurs.
// bendAt supplies the rotation for both public mappings, so that they agree on the angle at a
// given point.
constexpr double BendPivotZ = -171, FullBend = 0.315;

struct Turn {
    double sine, cosine;
};

// The exact comparisons are shortcuts: bendAngleAt returns a true 0 in the unbent part, and any
// angle that just misses FullBend is computed in full with nearly the same result.
Turn bendAt(double x, double z) {
    static const Turn full{sinExact(FullBend), cosExact(FullBend)};  // as in most of the south
    const double angle = bendAngleAt(x, z);
    if (angle == 0) return {0, 1};
    return angle == FullBend ? full : Turn{sinExact(angle), cosExact(angle)};
}

// Position along the valley, then the height of the wall's base on the centre line, in rising
// order of position.
constexpr CurvePoint WallProfile[] = {{-6000, -60}, {-5500, 101},  {-4840, 247},  {-4150, 382},  {-3660, 489},
                                      {-3220, 548}, {-2870, 706},  {-2600, 732},  {-2290, 765},  {-2050, 845},
                                      {-1770, 951}, {-1560, 1008}, {-1320, 1041}, {-1140, 1013}, {-982, 991},
                                      {-840, 941},  {-696, 924},   {-559, 954},   {-471, 996},   {-350, 1025},
                                      {-125, 1042}, {112, 1115},   {314, 1185},   {485, 1140},   {676, 887},
                                      {815, 590},   {1011, 338},   {1250, 102},   {1450, -35}};
// Position along the valley, then the distance across that scales the fall of the profile to the
// sides.
constexpr CurvePoint WallWidth[] = {{-5990, 448}, {-4630, 401}, {-3730, 439}, {-2970, 537}, {-2410, 529},
                                    {-1770, 622}, {-1450, 677}, {-1240, 656}, {-1090, 556}, {-940, 408},
                                    {-814, 293},  {-697, 221},  {-561, 196},  {-407, 215},  {-276, 259},
                                    {18, 334},    {308, 415},   {593, 540},   {1030, 563},  {1470, 553}};

// The valley's middle, between the bend and the notch.
double addMiddleLobes(double height, double across, double along) {
    const double u = across, w = along, a = std::abs(u), side = u > 0 ? 1 : -1;
    // The last term is a smooth sign of u that turns over some 27 m, so this V-shaped line crosses
    // the middle without a jump.
    const double o = 0.345 * a + (w + 951) - 33 * sinExact(0.011 * a) - 19 * u / std::sqrt(u * u + 729);
    const double g = w + 1317 - 43 * side;
    // These windows confine the lobes along the valley; every one of them is 0 for w at or below
    // -3250.
    const double wp = ramp(w, -1637, 407) * ramp(w, -706, -189);
    const double w0 = ramp(w, -339, -104) * ramp(w, -1220, 308);
    const double w1 = ramp(w, -706, -484) * ramp(w, -3250, 1130);
    const double flank = wp * ramp(a, 18, 89) * ramp(a, 648, -246);
    const double wide = ramp(w, -2560, 1019) * ramp(w, -783, -393);
    // clang-format off
    const Lobe lobes[] = {
        {  72, o / 61,                                      0,                               flank},
        { -31, (o + 105) / 95,                              0,                               flank},
        {  31, (a - 106) / 49,                              (o + 12) / 88,                   wp},
        { -85, u / 86,                                      (w + 952) / 108,                 wp},
        {  17, u / 58,                                      0,                               w0},
        {  48, (a - (0.343 * (w + 411) + 217)) / 42,        0,                               w0},
        { -24, (a - 93) / 54,                               (w + 623) / 201,                 w0},
        {  73, (a - (377 - 0.62 * (w + 862))) / 148,        0,                               ramp(w, -1580, 508) * ramp(w, -416, -196)},
        {  29, (a - 554) / 183,                             (0.32 * (a - 558) + g - 49) / 192, w1},
        { 103, (a - 547) / 247,                             g / 274,                         w1},
        {  74, (a - 265) / 262,                             (0.19 * a + w + 1511) / 352,     w1},
        { 186, (0.106 * (w + 2090) + a - 726) / 219,        (w + 1947 - 89 * side) / 781,    w1},
        {  37, (a - 242) / 321,                             (w + 1389 - 0.38 * u) / 591,     wide},
        { -19, u / 94,                                      0,                               wide},
        { -52, (a - 441) / 206,                             (w + 1270) / 257,                w1},
        { -28, (a - 459 - 0.12 * (w + 1258)) / 86,          (w + 1694) / 276,                w1},
        {  12, u / 68,                                      0,                               ramp(w, -978, -264) * ramp(w, -2240, 471)},
    };
    // clang-format on
    height = addLobes(height, lobes);
    if (u >= 0) return height;

    // A trough and a knob on one side only.
    const double window = ramp(a, 23, 619) * ramp(w, -636, -531) * ramp(w, -2835, 1065);
    height -= (73 + 64 * gaussian(((w + 1390) * 0.54 + a - 594) / 303, (w + 1318) / 364) +
               66 * gaussian((a - 393) / 176, (w + 1160) / 190)) *
              window;
    return height + 68 * gaussian((a - 687) / 145, (w + 1537) / 247) * window;
}

double valleyWallBase(double across, double along) {
    const double u = across, w = along, a = std::abs(u), side = u > 0 ? 1 : -1;
    const double widths = a / interpMonotone(w, WallWidth), f = widths * widths;
    // At w -1770 the tables give 951 and 622; 622 m out f is 1, and the height is 951 / 1.258,
    // about 756.
    double height = interpMonotone(w, WallProfile) / (1 + 0.122 * f + 0.136 * (f * f));

    // The last ramp below is 0 down to -2225, so this branch begins without a step.
    if (w < -2150) {
        const double swing = sinExact(0.0011 * w + 0.22 * side);
        // Distance from a crest line that swings from side to side, in units of its width, which
        // grows along the valley from 124 to 161 m.
        const double d = (a - (38 * swing + 221 + 0.009 * (w + 3860))) / (37 * ramp(w, -5050, 1900) + 124);
        // `side` staggers the high points: w -3835 where u is positive, -3545 on the other side.
        const double crest = (68 * gaussian((145 * side + w + 3690) / 212) + 51) * gaussian(d);
        height += (crest - 115 * gaussian(u / 127)) * ramp(w, -5960, 1430) * ramp(w, -2225, -905);
    }
    if (w > -3400 && w < -355) height = addMiddleLobes(height, across, along);
    if (w > -1610 && w < -177) {
        const double v = 0.58 * (a - 231) + (w + 680);
        const double notch = 57 * gaussian((52 * side + v) / 95) - 29 * gaussian((v - 117) / 72) + 738 -
                             0.717 * (a - 252) + 0.075 * (w + 612);
        // smax can only raise the wall towards `notch`, and the blend is 0 at both ends of the
        // range tested above.
        height = blend(height, smax(height, notch, 88), ramp(w, -177, -363) * ramp(w, -1610, 460));
    }
    return height;
}

double valleyWallsHeight(double across, double along, double baseRelief, double detailNoise) {
    const double w = along, a = std::abs(across);
    // At a 305 and w -92 all three ramps are 1 and the shelf is 748 high; 100 m farther out it is
    // 650. Outside the ramps it is 0, which also keeps the base from sinking below 0 in the smax.
    const double shelf = ramp(w, -1094, 477) * ramp(w, 1002, -665) * ramp(a, 1240, -466) *
                         (748 - 0.98 * (a - 305) + 0.39 * (w + 92));
    const double walls = twinCrestRidges(a, w, smax(valleyWallBase(across, w), shelf, 81));
    const double roughness = (0.56 + 0.44 * ramp(w, -4080, 1290)) *
                             (1 - 0.57 * ramp(a, 1365, -750) * ramp(w, -2600, 829) * ramp(w, -253, -270)) *
                             (1 - 0.57 * ramp(w, -937, 239) * ramp(a, 481, -246) * ramp(w, -121, -232));
    // baseRelief goes in twice: scaled into the walls, and unscaled for the spurs' own texture.
    return summitSpurs(across, w, roughness * baseRelief + walls, baseRelief, detailNoise);
}

}  // namespace

// The angle grows with distance from the pivot, from 0 at 210 m to 0.315 radians at 920 m, so the
// valley curves instead of kinking. The ramp in z joins it to the unbent part.
double bendAngleAt(double x, double z) {
    if (z >= -145) return 0;
    const double dz = z - BendPivotZ;
    return FullBend * ramp(std::sqrt(x * x + dz * dz), 210, 710) * ramp(z, -145, -162);
}

// Turns the opposite way to bentValleyHeight, with the angle read at the point given. It undoes
// that mapping where both points have the same angle: 1000 m down the valley's axis, (0, -1171)
// becomes about (-310, -1122), which maps back to across 0. The height is kept.
Vec3 rotateAboutBendPivot(Vec3 p) {
    const auto [s, c] = bendAt(p.x, p.z);
    const double dz = p.z - BendPivotZ;
    return {dz * s + p.x * c, p.y, dz * c + BendPivotZ - p.x * s};
}

double bentValleyHeight(const ReliefSample& ground) {
    const auto [x, z, running, broad, mid, base, detail] = ground;
    const auto [s, c] = bendAt(x, z);
    const double across = x * c - (z - BendPivotZ) * s;
    const double along = (z - BendPivotZ) * c + BendPivotZ + x * s;
    const double a = std::abs(across);
    // Both blends below have reached 0 at this distance.
    if (a >= 2090) return running;

    const double floor = 84 + 52 * broad + 32 * mid + 0.6 * detail;
    double height =
        blend(running, floor, ramp(along, -1560, -1540) * ramp(along, -6450, 770) * ramp(a, 2060, -1090));
    if (along > -6050 && along < 1460) {
        // Noise moves the walls sideways only beyond 481 m from the centre line, so the middle and
        // the two peaks keep their places.
        const double shift = (41 * mid + 75 * broad) * ramp(a, 481, 840);
        const double walls = valleyWallsHeight(across + shift, along, base, detail);
        // The wide smax rounds the foot of the walls into the floor, and the weight is 0 at both
        // ends of the range.
        height = blend(height, smax(height, walls, 136),
                       ramp(along, -6050, 470) * ramp(a, 2090, -600) * ramp(along, 1460, -360));
    }
    return height;
}
