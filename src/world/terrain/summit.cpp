// The summit above the home valley: a plateau with crags beside it, and spurs that radiate from it.
#include "foundation/noise.h"
#include "foundation/shaping.h"
#include "world/terrain/landforms.h"

namespace {

// Raises the summit in two independent steps. summitSpurs takes the largest of a set of leaning
// pyramids, cuts ledges into it and merges it with the valley walls, in the valley's own
// coordinates. summitHeight works in world x and z: it lays a level plateau over the ground, then
// adds crags on the side of positive dz. Both return the height they were given outside a box, and
// their weights fall to 0 at or before its sides. The first spur has the plateau's position and
// height, so these must change together.
constexpr double SummitX = 136, SummitZ = 512, SummitHeight = 1680;

// `across` and `along` place the tip and `top` is its height. `lean` shears the plan, `steepness`
// is the fall for each metre of facet distance, and `bump` is the height of a rib on one flank.
struct Spur {  // a six-sided horn
    double across, top, along, lean, steepness, bump;
};

// clang-format off
constexpr Spur Spurs[] = {
    { 136, 1680, 512,  0.14, 1.92, 28},
    { 468, 1576, 656, -0.32, 2.09, 13},
    { 469, 1440, 573, -0.12, 2.3,   7},
    { 534, 1461, 745, -0.33, 2.23, 19},
    {  77, 1503, 391,  0.34, 2.49, 18},
    {  59, 1590, 527,  0.28, 2.16, 13},
    { 182, 1343, 802,  0.39, 1.53, 21},
    {-260, 1369, 581,  0.11, 1.72, 11},
    { 610, 1197, 731, -0.38, 2.32, 16},
    { 267, 1418, 419,  0.31, 2.41, 21},
    {-186, 1389, 431,  0.02, 2.02, 22},
    { -56, 1423, 422,  0.21, 1.87, 16},
};
// clang-format on

// What all spurs share at one point.
struct SpurGround {
    double across, along, offset, n28, detailNoise, texture;
};

// The largest of six tilted planes gives a pyramid's distance from its tip. For the first spur,
// without noise, du 100 and dw 0 give g 100, k 23 and a facet distance of 111.9, so the flank is
// about 215 m below the top before the rib and texture.
double spurProfile(const SpurGround& at, const Spur& spur) {
    const double du = at.across - spur.across, dw = at.along - spur.along;
    // Holds noise and rib at 0 around the tip, so that the spur meets its `top` exactly.
    const double away = ramp(std::abs(du) + std::abs(dw), 6, 85);
    const double g = du - spur.lean * dw + away * at.offset;
    const double k = (0.16 * at.detailNoise + 4 * at.n28) * away + (0.23 * du + dw);
    const double facets = std::max({1.16 * g - 0.18 * k, 0.23 * k - 0.9 * g, 0.36 * g - 0.94 * k,
                                    -0.39 * g - 0.83 * k, 0.5 * g + 0.84 * k, 0.77 * k - 0.45 * g});
    const double q = 0.56 * k + g, cleft = g - 0.81 * k;
    // The rib is full for q from 46 to 79 and gone at 175; the cleft is a groove 17 m deep at
    // most.
    const double crest =
        spur.bump * ramp(q, 33, 13) * ramp(q, 175, -96) - 17 * ramp(cleft, -51, 13) * ramp(cleft, -11, -26);
    // Shortens the distance far along the valley, which draws each horn out into a spur: at dw 200
    // it is 36 m less.
    const double distance = facets - 0.18 * std::abs(dw) * ramp(std::abs(dw), 38, 143);
    return spur.top - spur.steepness * std::max(distance, 0.0) +
           away * (crest - 18 * gaussian((0.16 * k + q - 71) / 13) + at.texture);
}

// Ledges across the spurs.
double strataRelief(double u, double w, double top, double texture, double n61, double n28, double n12) {
    // The waves and tilts are those of strataHeight in weathering.cpp, with `top` for y. Change
    // both together, or the ledges here no longer follow the same beds.
    const double s1 = sinExact(0.005 * u + 0.0027 * w), s2 = sinExact(0.0036 * w - 0.0018 * u);
    // With 0.059 a metre the sine in band1 repeats after about 106 m of height.
    const double level = 0.059 * (33 * s1 + top + 0.146 * u - 0.238 * w + 19 * s2);
    const double q = w + 0.473 * u + 13.1 * n28;
    const double band1 = ramp(sinExact(0.38 * n61 + level + 0.3 * sinExact(0.02 * q)), -0.173, 0.404);
    const double p = 9.3 * n61 + u - 0.312 * w - 0.21 * texture;
    const double joints = std::abs(sinExact(0.46 * n28 + 0.74 * cosExact(0.013 * q) + 0.034 * p));
    // 1 where joints is below 0.113, that is, in narrow strips along the sine's zeros; there the
    // rock is cut by 18.4 to 29.4 m.
    const double band2 = ramp(joints, 0.619, -0.506);
    const double band3 = ramp(0.38 * n61 + sinExact(0.0132 * q + 0.022 * p), -0.38, 0.57);
    return 11 * band1 - 6.2 + 3 * n12 + 5.4 * n28 + 21.7 * (band3 - 0.52) - (11 * band3 + 18.4) * band2 -
           8.1 * joints;
}

double distanceTo(double x, double z, double toX, double toZ) {
    return std::sqrt((x - toX) * (x - toX) + (z - toZ) * (z - toZ));
}

struct Crag {  // offsets from the summit
    double x, z, top, skewX, skewZ;
};

// Tops are absolute heights. Each crag has a z of 49 or more, which fits summitHeight's early
// return for small dz.
constexpr Crag Crags[] = {{-17, 49, 1722, 0.39, 0.12},
                          {-48, 68, 1686, 0.13, 0.24},
                          {29, 51, 1701, -0.47, -0.39},
                          {55, 66, 1642, -0.2, -0.39}};

// A skewed pyramid like a spur, but its steepness lies in the plane factors: h 10 and k 0 give a
// fall of 23.4 m.
double summitCragHeight(const Crag& crag, double dx, double dz, double m, double n12, double n25) {
    const double h = (dx - crag.x) - crag.skewX * (dz - crag.z) + 1.47 * m + 2.87 * n12;
    const double k = crag.skewZ * (dx - crag.x) + (dz - crag.z) + 2.3 * n25;
    const double facets = std::max({0.31 * k + 2.34 * h, -1.61 * h - 0.15 * k, 1.44 * k + 0.53 * h,
                                    1.22 * k - 0.844 * h, 0.19 * h - 2.01 * k, -1.24 * k - 1.26 * h});
    return crag.top - facets - 7 * ramp(n12 - 0.26 * n25, -0.32, 0.43) + 4.2 * m + 2.84 * n12;
}

}  // namespace

double summitSpurs(double across, double along, double height, double baseRelief, double detailNoise) {
    const double u = across, w = along;
    if (w <= 141 || w >= 1210 || std::abs(u) >= 983) return height;

    const double n61 = sampleValueNoise2D(u - 0.27 * w, w + 0.14 * u, 61, 211);
    const double n28 = sampleValueNoise2D(0.42 * w + 0.61 * u, w - 0.43 * u, 28, 212);
    const double n12 = sampleValueNoise2D(u, w, 12, 213);
    const double texture = 0.24 * detailNoise + 0.21 * baseRelief + 3 * n12 + 10 * n28 + 15 * n61;
    const SpurGround at{u, w, 1.4 * n12 + 4.5 * n28 + 11 * n61, n28, detailNoise, texture};

    // The order of Spurs matters: the first two are the peaks, and the ledge mask below also reads
    // the second by its index.
    const double peaks = std::max(spurProfile(at, Spurs[0]), spurProfile(at, Spurs[1]));
    double others = spurProfile(at, Spurs[2]);
    for (const Spur& spur : std::span(Spurs).subspan(3)) others = std::max(others, spurProfile(at, spur));
    // Rounds only the seam between the peaks and the rest; among themselves the others meet in
    // sharp creases.
    double top = smax(peaks, others, 19);

    // The peaks themselves and the feet stay free of ledges.
    const double ledges = ramp(std::abs(u), 948, -280) * ramp(w, 1147, -279) * ramp(w, 245, 130) *
                          ramp(distanceTo(u, w, Spurs[1].across, Spurs[1].along), 11, 47) *
                          ramp(distanceTo(u, w, SummitX, SummitZ), 14, 64) * ramp(top, 1083, 275);
    // strataRelief reads `top` before the ledges are added, so the beds follow the unbroken slope.
    if (ledges > 0) top += ledges * strataRelief(u, w, top, texture, n61, n28, n12);
    return blend(height, smax(height, top, 31),
                 ramp(w, 141, 162) * ramp(w, 1210, -321) * ramp(std::abs(u), 983, -247));
}

double summitHeight(const ReliefSample& ground) {
    const double x = ground.x, z = ground.z, dx = x - SummitX, dz = z - SummitZ;
    if (std::abs(dx) >= 125 || std::abs(dz) >= 125) return ground.height;

    // Round near the top, faceted farther out.
    const double r = std::sqrt(dx * dx + dz * dz);
    const double facets = std::max(
        {0.88 * dx + 0.6 * dz, -0.38 * dx + 0.9 * dz, -1.08 * dx - 0.42 * dz, 0.34 * dx - 0.99 * dz});
    // A plain circle up to 19 m, two thirds faceted from 31 m. At dx 50, dz 0 the facets give 44,
    // so the distance is 50 - 0.67 * 6, about 46.
    const double distance = r + 0.67 * smoothstep01(std::max(r - 19, 0.0) / 12) * (facets - r);
    const double m = sampleValueNoise2D(x - 0.17 * z, 0.41 * x + z, 17, 216);
    const double foot = 48 + 7 * ground.midNoise + 7 * m;
    // Level at 1680 up to a distance of 21, back on the old ground at `foot`.
    const double height = blend(ground.height, SummitHeight, smoothStep(foot, 21, distance));
    // The crags' weight is 0 up to dz 7, so this only saves their noise.
    if (dz <= 6) return height;

    const double n12 = sampleValueNoise2D(0.71 * dx - 0.26 * dz, 0.23 * dx + dz, 12, 296);
    const double n25 = sampleValueNoise2D(dx - 0.48 * dz, 0.16 * dx + dz, 25, 297);
    double crags = summitCragHeight(Crags[0], dx, dz, m, n12, n25);
    for (const Crag& crag : std::span(Crags).subspan(1))
        crags = std::max(crags, summitCragHeight(crag, dx, dz, m, n12, n25));
    // The factor in r keeps the crags off the inner 21 m of the plateau.
    return blend(height, smax(height, crags, 9),
                 ramp(dz, 7, 29) * ramp(dz, 124, -29) * ramp(std::abs(dx), 124, -33) * ramp(r, 21, 19));
}
