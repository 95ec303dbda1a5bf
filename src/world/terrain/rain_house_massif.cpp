// The massif that carries the Rain House: a crest with ribs, four spines, and a crown around the flat deck.
#include "foundation/curve.h"
#include "foundation/noise.h"
#include "foundation/shaping.h"
#include "world/layout/rain_house.h"
#include "world/layout/sites.h"
#include "world/terrain/landforms.h"

namespace {

// All coordinates below are metres east (e) and north (f) of the site.
constexpr Vec3 Site = SiteAnchorTable[RainHouse].position;

constexpr CurvePoint CrestOffset[] = {{-1927, -351}, {-1330, -3}, {-982, -31}, {-793, -17}, {-553, -4},
                                      {-281, 26},    {-123, 41},  {0, 5},      {582, -199}};
constexpr CurvePoint CrestHeight[] = {{-2020, 322}, {-1547, 860}, {-1312, 1050}, {-1032, 971}, {-877, 1040},
                                      {-750, 1096}, {-491, 1321}, {-286, 1294},  {-159, 1360}, {-82, 1328},
                                      {-8, 1317},   {26, 1312},   {559, 82}};

// (e, f) is the highest point, at height top before the noises; a positive lean shifts the rib
// west by that many metres per metre north.
struct Rib {
    double e, f, top, lean;
};
// width scales the half width of the level top, bump is the sideways bow in metres at mid length,
// and fall is the drop per metre beyond the top. (alongE, alongF) must not be zero, since
// massifSpine divides by its length.
struct Spine {  // runs from (e, f) by (alongE, alongF), falling from base to top
    double e, f, alongE, alongF, base, top, width, bump, fall;
};
// The slope begins at radius and drops by steepness per metre; skew is the share of the east
// offset mixed into the second axis.
struct Knob {
    double e, f, radius, top, skew, steepness;
};

// clang-format off
constexpr Rib Ribs[] = {
    {-225,  93, 1487,  0.3},
    {-372,   9, 1399,  0.62},
    {-936,  58, 1237, -0.4},
    {-544,  52, 1538,  0.82},
    {-119, 106, 1407,  0.37},
};
constexpr Spine Spines[] = {
    {-389,  102, 175,  519, 1097, 611, 86,  66, 1.48},
    {-283, -123, 221, -497,  902, 503, 95, -83, 1.16},
    { -91,   34, 373,  163, 1058, 591, 87,  37, 1.35},
    { -36,  -39, 218, -302, 1125, 652, 57, -13, 1.63},
};
constexpr Knob Knobs[] = {
    { 10, -13, 77, 1282,  0.37, 2.19},
    { 54,  28, 78, 1224, -0.17, 2.74},
    {106, -89, 53, 1149,  0.45, 1.88},
    {-55, -94, 57, 1193, -0.21, 1.9},
};
// clang-format on

struct MassifGround {
    double e, f, baseRelief, detailNoise;
    double n86, n41, n107, n68;  // noises, named by their cells
};

double massifRib(const MassifGround& at, const Rib& rib) {
    const double df = at.f - rib.f, de = at.e - rib.e + rib.lean * df;
    // In whichever direction one leaves the point, at least one plane rises, so the rib falls away
    // on all sides: 10 m to the east costs 13.5 m.
    const double facets = std::max(
        {1.35 * de, -1.03 * de, 0.61 * de - 1.64 * df, 0.98 * df - 0.45 * de, 1.43 * df + 0.61 * de});
    return 13 * at.n41 + rib.top - (17 * at.n86 + facets) + 0.23 * at.baseRelief + at.detailNoise;
}

double massifSpine(const MassifGround& at, const Spine& spine) {
    const double ce = spine.alongE, cf = spine.alongF;
    const double de = at.e - spine.e, df = at.f - spine.f, length = std::sqrt(ce * ce + cf * cf);
    // t runs from 0 to 1 between the ends; s stops there, and what is left over becomes the
    // overshoot in metres.
    const double t = (ce * de + cf * df) / (length * length), s = std::clamp(t, 0.0, 1.0);
    const double overshoot = length * std::abs(t - s);
    // 4 * s * (1 - s) is one at mid length and zero at both ends, so bump bows the spine without
    // moving its ends.
    const double lateral = std::abs((cf * de - ce * df) / length -
                                    (6 * at.n41 + 9 * at.n107 + 4 * spine.bump * s * (1 - s) + 23 * at.n86) +
                                    0.00048 * (de * de - df * df));
    const double beside = std::max(lateral - (1.03 - 0.39 * s) * spine.width, 0.0);
    // An approximate length without a root: 3 and 4 give 4.87 instead of 5.
    const double distance = std::max(overshoot, beside) + 0.29 * std::min(overshoot, beside);

    double texture = 0;
    if (distance < 270) {
        const double gullies = ramp(lateral, 32, 150) * ramp(at.n68, 0.3, -0.9);
        const double ledges = ramp(cosExact(1.2 * at.n86 + 0.029 * de + 0.011 * df), 0.13, 0.36);
        texture =
            (18 * at.n68 + 22 * at.n107 - 27 * gullies + 34 * ledges - 18) * (1 - ramp(distance, 70, 200));
    }
    return 0.78 * at.detailNoise + 0.63 * at.baseRelief + spine.base + (spine.top - spine.base) * s -
           spine.fall * distance + texture;
}

double massifKnob(const MassifGround& at, const Knob& knob) {
    const double de = at.e - knob.e, df = at.f - knob.f;
    const double a = 0.31 * df + de + 9 * at.n86 + 6 * at.n41;
    const double b = knob.skew * de + df + 11 * at.n68 + 6 * at.n86;
    // Zero or less within the knob's outline, where the smax below leaves only the gentle tilt and
    // the noises; it also rounds the edge. With steepness 2.19, 50 m outside costs about 110 m.
    const double outside =
        std::max({1.4 * a + 0.21 * b, -0.83 * a - 0.35 * b, 1.53 * b - 0.35 * a, 0.16 * a - 1.26 * b}) -
        knob.radius;
    return knob.top - (0.32 * de - 0.14 * df) - knob.steepness * smax(outside, 0, 19) + 12 * at.n41 +
           7 * at.n68 + 0.35 * at.detailNoise;
}

template <typename Row>
double highest(const MassifGround& at, std::span<const Row> rows,
               double (*height)(const MassifGround&, const Row&)) {
    // rows must not be empty. Callers name Row themselves, since a span is not deduced from a
    // plain array.
    double best = height(at, rows.front());
    for (const Row& row : rows.subspan(1)) best = std::max(best, height(at, row));
    return best;
}

// The crest line with its ribs, capped by the flank that falls from the site.
double crestHeight(const MassifGround& at) {
    const double e = at.e, f = at.f;
    const double rough = ramp(std::max(std::abs(e), std::abs(f)), 24, 59);  // none at the site
    const double fromCrest =
        f - (interpMonotone(e, CrestOffset) + (21 * at.n41 + 13 * at.n86 + 0.41 * at.detailNoise) * rough);
    // Negative near the crest, where it adds height: on the line at e = 0 it is -46, so the ground
    // stands 46 m above CrestHeight. Farther away the steepest plane decides; fromCrest is
    // positive to the north.
    const double fall = std::max({std::max(-1.82 * fromCrest, 1.35 * fromCrest) - 46,
                                  0.68 * e + 1.19 * fromCrest - 67, 0.49 * e - 1.68 * fromCrest - 84});
    const double cleft = ramp(std::abs(0.43 * e + fromCrest - 133 + 19 * at.n86), 15, -15);
    const double crest =
        interpMonotone(e, CrestHeight) +
        (0.17 * at.baseRelief + 0.53 * at.detailNoise + 17 * at.n86 + 15 * at.n41 - 19 * cleft) * rough -
        (1 - 0.21 * ramp(std::max(std::abs(fromCrest) - 21, 0.0), 309, 409)) * fall;
    const double ribbed = smax(highest<Rib>(at, Ribs, massifRib), crest, 33);

    // The cap is 1530 m at the site's centre and, before the noises, 1351 m at 72 m east of it.
    // The smin at the end lets it lower the crest but not raise it.
    const double east = std::max(e - 22, 0.0);
    const double flankFall = std::max({2.96 * std::max(f - 41, 0.0) + 3.58 * east, 2.28 * east - 3.94 * f,
                                       0.09 * std::min(e, 0.0) - 3.87 * f});
    const double flank = 1530 - flankFall + (0.34 * at.baseRelief + 21 * at.n41 + 13 * at.n86) * rough;
    return smin(ribbed, flank, 39);
}

// The long ridges that lead down from the massif.
double outerRidges(const MassifGround& at) {
    const double e = at.e, f = at.f;
    // The spines are picked by index, so the table's order matters and a fifth row would have no
    // effect. The hard maximum keeps a crease between the western two; the other joins are
    // rounded.
    const double east = smax(massifSpine(at, Spines[2]), massifSpine(at, Spines[3]), 58);
    const double west = std::max(massifSpine(at, Spines[0]), massifSpine(at, Spines[1]));
    const double spines = smax(west, east, 70);
    const double r1 =
        879 - 0.82 * std::abs(f - 0.41 * e - 9) - 0.034 * std::abs(e) - 0.73 * std::max(e - 82, 0.0);
    const double r2 = 768 - 0.75 * std::abs(0.61 * e + f + 132) - 0.28 * std::abs(e + 388);
    const double ridges = smax(r1, r2, 49) + at.baseRelief + 0.67 * at.detailNoise + 23 * at.n86;
    return smax(ridges, spines, 74);
}

// The knobs and cliffs around the site.
double crownHeight(const MassifGround& at, double massif) {
    const double e = at.e, f = at.f;
    if (e <= -238 || e >= 461 || f <= -377 || f >= 427) return massif;
    const double ledge = ramp(std::abs(0.45 * e + f - 44 + 17 * at.n86), 31, -26);
    // Inside the rectangle from e = -31 to 24 and f = -24 to 18 the maximum is negative, so the
    // table rises a little above 1304 m: at (0, 0) it is 1314.4 m.
    const double table =
        1304 - 0.58 * std::max({e - 24, -e - 31, f - 18, -f - 24}) - 41 * ramp(e, 28, 49) * ledge;
    const double cliff = 1362 - 2.55 * std::max(e - 0.83 * f - 73 + 6 * at.n41 + 8 * at.n68, 0.0);
    // The crown is the lowest of table, cliff and knobs, so it stands high only where all three
    // do. The smax below then lets it raise the massif but not cut it.
    const double crown = smin(smin(table, cliff, 32), highest<Knob>(at, Knobs, massifKnob), 17);
    return blend(massif, smax(massif, crown, 19),
                 ramp(e, -238, 77) * ramp(e, 461, -190) * ramp(f, -377, 110) * ramp(f, 427, -208));
}

// Keeps the ground below the lines of sight from the east rail to the great face of the Fold.
double clearViewFromRail(double e, double f, double height) {
    // Level with the site at e = 32 and 36 m lower for each 100 m farther east. The limit holds
    // fully within 24 m of f = -12 and not at all from 46 m on.
    const double seen = Site.y - 0.36 * (e - 32);
    const double open = ramp(e, 26, 6) * ramp(std::abs(f + 12), 46, -22);
    return blend(height, smin(height, seen, 3), open);
}

}  // namespace

double rainHouseMassifHeight(const ReliefSample& ground) {
    const double x = ground.x, z = ground.z;
    if (x <= -3430 || x >= -526 || z <= -1780 || z >= 967) return ground.height;

    const double e = x - Site.x, f = z - Site.z;
    const MassifGround at{e,
                          f,
                          ground.baseRelief,
                          ground.detailNoise,
                          sampleValueNoise2D(0.3 * z + x, z - 0.17 * x, 86, 406),
                          sampleValueNoise2D(0.83 * x - 0.35 * z, 0.42 * x + z, 41, 407),
                          sampleValueNoise2D(e - 0.8 * f, 0.19 * e + f, 107, 411),
                          sampleValueNoise2D(0.73 * f + 0.63 * e, f - 0.4 * e, 68, 412)};
    // The order matters: the crown is laid on the finished massif, the view is cut after the
    // ground has been joined, and the deck comes last so that nothing roughens it.
    const double massif = crownHeight(at, smax(crestHeight(at), outerRidges(at), 52));
    const double joined =
        blend(ground.height, smax(massif, ground.height, 82),
              ramp(x, -3430, 565) * ramp(x, -526, -295) * ramp(z, -1780, 610) * ramp(z, 967, -455));
    const double height = clearViewFromRail(e, f, joined);

    // The deck of the site, the path that leads west from it and the ferry's landing stage lie flat; the east
    // edge falls away.
    const double deck =
        std::max({std::abs(e) - 28, std::abs(f + 6) - 22, 0.68 * std::abs(f + 5) + 0.73 * std::abs(e) - 33});
    // Like deck, zero or less inside, with the corners cut by the slanted last term. It overlaps
    // the deck from e = -28 to -20, so no gap is left between them.
    const double path =
        std::max({-e - 47, e + 20, std::abs(f) - 14, 0.64 * std::abs(e + 33.5) + 0.76 * std::abs(f) - 17});
    const double stage = std::max(std::abs(e - StagePathX) - 3, std::abs(f - 19.18) - 0.5);
    // Full weight reaches 4 m beyond the shapes; from the deck's edge at 28 that is e = 32, where
    // the fall begins. With n41 = 0, the target at e = 42 lies 21.5 m below the deck.
    return blend(height, Site.y - std::max(e - 32, 0.0) * (0.62 * at.n41 + 2.15),
                 smoothStep(5 * at.n86 + 23, 4, std::min({path, deck, stage})));
}
