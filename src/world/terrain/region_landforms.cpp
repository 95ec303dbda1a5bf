// What the far regions look like: a meadow basin with its tarn, a pass, steps, or a long massif, each with
// a flat landing floor and free ways to it.
#include "foundation/curve.h"
#include "foundation/noise.h"
#include "foundation/shaping.h"
#include "world/layout/tarn.h"
#include "world/terrain/landforms.h"

namespace {

// Shapes the sampled relief around a region's landing floor. regionShapedHeight leads: it passes
// points outside a shaped region through, builds a massif or one of three smaller landforms, lays
// the floor pad, fades to natural ground near the edge, then cuts the track, the approach and a
// meadow's tarn. The stages hand their result on through ground.height, so a stage moved earlier
// can be buried by a later one. In ramp the second argument is where it leaves 0 and the third the
// signed width to reach 1; a negative width falls with growing values.
constexpr auto noise = sampleValueNoise2D;

// A point as the region sees it; `u` runs along the approach to the floor, `v` across it.
struct FloorPoint {
    // Measured from region.floor and unscaled: positive u lies ahead, under the approach, and
    // negative u behind, where the track runs.
    double u, v;
};

// The coordinates that Meadow, Pass and Steps are drawn in.
struct KindFrame {
    double along, lateral, radius;
};

double meadowBasin(const RegionRecord& region, const KindFrame& at, const ReliefSample& ground) {
    const double broad = ground.broadNoise, mid = ground.midNoise;
    // The sides start 165 from the axis and are complete at 574; with noise 0, a point 574 beside
    // the floor stands 0.17 * 574 + 161, about 259, above it.
    const double rim = ramp(53 * broad + std::abs(at.lateral) + 24 * mid, 165, 409);
    const double end = ramp(at.along, 127, 324);
    const double basin = region.floor.y + 0.093 * std::abs(at.along) + 0.17 * std::abs(at.lateral) +
                         48 * broad + 19 * mid + 0.38 * ground.detailNoise +
                         rim * (161 + 188 * end + 49 * mid) + 196 * end;
    // Natural ground is squeezed into a band from 71 below to 36 above the basin; the band widens
    // with radius, so the hills return gradually.
    const double ceiling = basin + 36 + 222 * ramp(at.radius, 729, 962);
    const double lowest = basin - 71 - 442 * ramp(at.radius, 433, 864);
    return smax(smin(ground.height, ceiling, 97), lowest, 94);
}

double passBetweenRidges(const RegionRecord& region, const KindFrame& at, const ReliefSample& ground) {
    const double broad = ground.broadNoise, mid = ground.midNoise;
    double ridge = -1000000;
    for (const double flank : {-1.0, 1.0}) {
        // The higher ridge sits 281 further along and the lower one 281 back, whichever side they
        // stand on. The comparison with region.side is exact, so side has to be -1 or 1, or both
        // crests become 277.
        const double along = at.along - 281 * flank * region.side - 118 * broad;
        const double crest = flank == region.side ? 421 : 277;
        ridge = std::max(ridge,
                         crest * region.heightScale + region.floor.y -
                             1.17 * std::abs(flank * at.lateral - (0.17 * std::abs(along) + 423 + 76 * mid)) -
                             0.27 * std::abs(along) + 0.73 * ground.baseRelief + 0.54 * ground.detailNoise -
                             64 * std::abs(noise(along, 0.45 * along + at.lateral, 175, region.id + 29)) +
                             53 * ramp(std::abs(mid), 0.22, 0.4));
    }
    // This plane keeps the gap open. At the floor's centre, with noise and relief 0 and
    // heightScale 1, the higher ridge gives 421 - 551 - 76 = -206 relative to the floor, so the
    // plane at -77 decides.
    const double saddle = smax(ridge,
                               region.floor.y - 77 - 0.13 * std::abs(at.along) - 0.29 * std::abs(at.lateral) +
                                   0.45 * ground.baseRelief,
                               129);
    const double ceiling = saddle + 41 + 237 * ramp(at.radius, 466, 962);
    return smax(smin(ground.height, ceiling, 84), saddle, 76);
}

double steppedTerraces(const RegionRecord& region, const KindFrame& at, const ReliefSample& ground) {
    const double broad = ground.broadNoise, mid = ground.midNoise, z = at.along;
    const double lateral = region.side * at.lateral;
    const double t = 79 * broad + lateral + 21 * mid, e = 0.29 * lateral + z - 168;
    // The largest of four tilted planes measures distance from a four-sided block. At the floor,
    // with noise 0, e is -168, so the last plane gives 207 and outside becomes 64.
    const double facets =
        std::max({0.96 * t + 0.32 * e, 0.39 * e - 0.75 * t, 0.88 * e - 0.17 * t, -1.23 * e - 0.22 * t});
    const double outside = std::max(facets - 143, 0.0);
    const double step =
        86 * std::abs(noise(0.46 * z + lateral, z - 0.47 * t, 199, region.id + 37)) + 53 * mid + outside;
    // Three risers begin at step values 91, 246 and 423 and take off 137, about 105 and about 177;
    // the sum is constant between them, which makes the treads.
    const double risers = ramp(step, 91, 57) + 0.77 * ramp(step, 246, 91) + 1.29 * ramp(step, 423, 144);
    const double terrace =
        region.floor.y + 99 - 0.39 * outside - 137 * risers + 0.63 * ground.baseRelief - 0.097 * lateral +
        0.51 * ground.detailNoise -
        106 * smoothstep01(outside / 310) * ramp(std::abs(0.34 * z + lateral + 81 * broad - 101), 137, -126);
    const double ceiling = terrace + 66 + 358 * ramp(at.radius, 589, 722);
    return smax(smin(ground.height, ceiling, 128), terrace, 97);
}

double regionKindLandform(const RegionRecord& region, FloorPoint at, const ReliefSample& ground) {
    // Both scales divide, so neither may be 0. They stretch the plan only; of these three
    // landforms just the pass scales its height too.
    const double z = at.u / region.alongScale, x = at.v / region.acrossScale;
    const KindFrame frame{z, region.skew * z + x + 71 * ground.broadNoise + 13 * ground.midNoise,
                          std::sqrt(0.58 * (z * z) + 0.83 * (x * x))};
    switch (region.kind) {
        case Meadow:
            return meadowBasin(region, frame, ground);
        case Pass:
            return passBetweenRidges(region, frame, ground);
        default:
            return steppedTerraces(region, frame, ground);
    }
}

// Keys rise in w. massifBody divides by the interpolated width, so the values have to stay above
// 0.
constexpr CurvePoint MassifWidth[] = {{-5187, 437}, {-4300, 413}, {-3400, 431}, {-2600, 516}, {-1998, 573},
                                      {-1376, 675}, {-1137, 578}, {-910, 381},  {-718, 262},  {-482, 259},
                                      {-287, 295},  {20, 355},    {247, 426},   {619, 642},   {1392, 641}};
constexpr CurvePoint MassifProfile[] = {{-5487, -185}, {-4268, 72},  {-3456, 303}, {-2531, 509},
                                        {-1914, 625},  {-1493, 787}, {-1084, 931}, {-885, 929},
                                        {-704, 882},   {-512, 1007}, {-292, 1086}, {146, 1155},
                                        {405, 1145},   {682, 907},   {1025, 293},  {1456, -137}};

// The long ridge of a High or Low region; t runs across it, w along it.
double massifBody(bool high, std::uint64_t id, double t, double side, double a, double w) {
    const double distance = std::abs(t), ts = t * side;
    // f is the squared distance in local widths: at one width the profile height is divided by
    // 1.53, at two widths (f = 4) by 7.44.
    const double widths = distance / interpMonotone(w, MassifWidth), f = widths * widths;
    const double body = 182 * gaussian(((w + 1398) * 0.12 + distance - 571) / 211, (w + 1618) / 728) +
                        271 * gaussian((w + 1265 - 0.28 * ts) / 243, (distance - 467) / 251) +
                        (169 * gaussian((distance - 205) / 168) - 101 * gaussian(t / 147)) *
                            ramp(w, -4698, 1061) * ramp(w, -1801, -1143) +
                        interpMonotone(w, MassifProfile) / (1 + 0.17 * f + 0.36 * (f * f));
    if (high) {
        // The summit is a flat table, 145 either way of a = 545 and 183 either side of the axis,
        // with sloping edges and a further drop of 68 between distances 231 and 278.
        const double table = 1283 - 0.61 * std::max(distance - 183, 0.0) -
                             1.38 * std::max(std::abs(a - 545) - 145, 0.0) -
                             26 * std::abs(noise(t, 0.5 * t + a, 81, id + 38)) - 68 * ramp(distance, 231, 47);
        return smax(body + 138 * gaussian((ts + 214) / 157, (w + 2752) / 366) +
                        592 * gaussian((ts - 213) / 191, (w + 3037) / 426),
                    table, 38);
    }
    // A paraboloid with its top of 1377 at a = 313; it has lost 400 at 500 across the axis, so
    // further out body wins the smax.
    const double dome = 1377 - 0.0016 * (t * t) - 0.0018 * ((a - 313) * (a - 313));
    return smax(body + 196 * gaussian((ts - 577) / 214, (w + 1547) / 308) +
                    279 * gaussian((w + 1618 - 0.48 * ts) / 178, (ts - 185) / 436),
                dome, 66);
}

double regionMassifLandform(const RegionRecord& region, Vec3 fromCentre, const ReliefSample& ground) {
    const double broad = ground.broadNoise, base = ground.baseRelief, detail = ground.detailNoise;
    const double fromProfile = dot(fromCentre, region.axisAlong) - region.reach;
    const double a = fromProfile / region.alongScale;
    // Bend and noise enter only below a = -495 and are complete at -1218, so the axis stays
    // straight under the summit.
    const double t =
        (63 * broad + 27 * ground.midNoise + 0.051 * (a + 1001) * region.side) * ramp(a, -495, -723) +
        (dot(fromCentre, region.axisAcross) - region.skew * fromProfile) / region.acrossScale;
    // Below a = -873 the curves are read 1.44 times as fast: a = -2000 gives w = -2496, which
    // shortens the tail.
    const double w = a - 0.44 * std::max(-a - 873, 0.0), distance = std::abs(t);

    double ridge = massifBody(region.kind == High, region.id, t, region.side, a, w);
    // The result replaces the ridge inside this box only, so one that differs from its input at
    // the box edge would show as a step.
    if (a > -766 && a < 492 && distance < 580) ridge = regionFoldRidge(region, t, a, ridge);

    // A cap on the natural ground, so that existing hills cannot bury the massif; it climbs again
    // past distance 511 and past a = 784.
    const double foot = 0.076 * std::abs(w) + region.rise + 83 + 48 * broad + 0.36 * base +
                        0.44 * std::max(distance - 511, 0.0) + 0.63 * std::max(a - 784, 0.0);
    // Near the crest the common roughness gives way to a finer one.
    const double n24 = noise(0.49 * t - a, 0.34 * t + 0.72 * a, 24, region.id + 53);
    const double n58 = noise(t + 0.28 * a, a - 0.53 * t, 58, region.id + 52);
    // This is 0 within 157 of the axis above a = -304, so the very top keeps only a thin share of
    // detail and base. The cap stops the two ramps adding up to 2.
    const double mix = std::min(ramp(a, -304, -180) + ramp(distance, 157, 176), 1.0);
    const double common = 0.49 * detail + 0.62 * base;
    const double fine = (9 * n58 + 0.19 * detail + 6.7 * n24) * mix + 0.129 * detail + 0.109 * base;
    const double nearCrest = ramp(distance, 492, -214) * (ramp(a, -871, 550) * ramp(a, 649, -385));
    const double massif = ridge * region.heightScale + region.rise + common + nearCrest * (fine - common);
    return smax(massif, smin(ground.height, foot, 85), 87);
}

double regionFloorPad(const RegionRecord& region, FloorPoint at, const ReliefSample& ground) {
    const double u = at.u, v = at.v, radius = std::sqrt(v * v + u * u), level = region.floor.y;
    if (radius > 669) return ground.height;

    const bool meadow = region.kind == Meadow;
    const double broad = ground.broadNoise, mid = ground.midNoise, detail = ground.detailNoise;
    const double wander = ramp(radius, 35, 133) * region.side * (26 * broad + 17 * mid + 0.34 * detail);
    const double outside = std::max({0.91 * std::abs(wander + 0.16 * u + v) - 37, u - 43, -u - 59, 0.0});
    const double rough = ramp(outside, 9, 130);
    // With mid 0 and u below 29, the ground 100 outside the box has dropped 5 on a meadow and 70
    // elsewhere.
    const double fall = (((0.24 * mid + 0.84) * 0.44 + 0.55) * outside + 0.41 * std::max(u - 29, 0.0)) *
                        (meadow ? 0.058 : 0.757);
    double pad;
    if (meadow) {
        pad = level + ramp(outside, 24, 152) * ((0.143 * detail + 3 * mid) * rough - fall);
    } else {
        const double ledges = ramp(19 * mid + outside, 131, 38) + ramp(outside - 16 * broad, 241, 62);
        const double slope = (7 * broad + 12 * mid + 0.52 * detail - 41 * ledges) * rough + level - fall;
        // The ceiling climbs away from the box, except behind the floor near its axis: at outside
        // 100 it goes there from 49 above the level to 20 below, which leaves the track a way out.
        const double ceiling = 0.76 * std::max(outside - 35, 0.0) + level -
                               0.69 * outside * ramp(u, -15, -134) * ramp(std::abs(v), 401, -285);
        pad = smin(smax(ground.height, slope, 47), ceiling, 41);
    }
    // The landing deck itself is an octagon at the floor level.
    const double fromDeck =
        std::max({std::abs(v) - 22, std::abs(u + 3) - 27, 0.76 * std::abs(u) + 0.69 * std::abs(v) - 30});
    // The level holds until 9 beyond the octagon, so pad noise and slopes begin clear of the deck.
    const double deck = smoothStep(6 * mid + 58, 9, fromDeck);
    return blend(ground.height, blend(pad, level, deck),
                 meadow ? smoothStep(539, 193, radius) : smoothStep(668, 293, radius));
}

// The way that climbs gently behind the floor.
double cutTrack(const RegionRecord& region, FloorPoint at, double fromCentre, const ReliefSample& ground) {
    const double w = -at.u, r = region.radius;
    // The strip widens as it goes back: at w = 200 it is whole to 129 either side and gone at 301.
    // The last factor closes it at the region's edge, since the caller's edge fade has already
    // run.
    const double weight = ramp(w, 25, 54) * ramp(w, 997, -328) *
                          smoothStep(0.6 * w + 181, 0.46 * w + 37, std::abs(at.v)) *
                          smoothStep(r, 0.806 * r, fromCentre);
    if (weight <= 0) return ground.height;
    const double track =
        region.floor.y + 4.5 + 0.213 * std::max(w - 22, 0.0) +
        ramp(w, 74, 256) * (8 * ground.broadNoise + 13 * ground.midNoise + 0.19 * ground.detailNoise);
    return blend(ground.height, smin(ground.height, track, 21), weight);
}

// Free air ahead of the floor: the ground falls away below the approach.
double cutApproach(const RegionRecord& region, FloorPoint at, double fromCentre, const ReliefSample& ground) {
    const double u = at.u, r = region.radius, end = region.kind >= High ? 686 : 971;
    // This starts at u = 33 while cutTrack needs u below -25, so the two cuts never overlap.
    const double weight = ramp(u, 33, 22) * smoothStep(end, 0.61 * end, u) *
                          smoothStep(0.76 * u + 149, 0.51 * u + 21, std::abs(at.v)) *
                          smoothStep(r, 0.77 * r, fromCentre);
    if (weight <= 0) return ground.height;
    const double broad = ground.broadNoise, mid = ground.midNoise, level = region.floor.y;
    const double q = std::max(u - 34, 0.0);
    const double rough = ramp(q, 9, 115) * (28 * broad + 13 * mid + 0.43 * ground.detailNoise);
    if (region.kind == Meadow)
        return blend(ground.height, smin(ground.height, level - 0.061 * q + 0.21 * rough, 4), weight);
    // At u = 334 (q = 300) with noise 0, a pass lies 129 + 57 + 36 = 222 below the floor and the
    // steeper kinds 294, against 18 for a meadow.
    const double slope = level - (region.kind == Pass ? 0.43 : 0.671) * q + rough -
                         57 * ramp(41 * broad + q, 222, 59) - 36 * ramp(36 * mid + q, 118, 35);
    return blend(ground.height, smin(ground.height, slope, 18), weight);
}

// The basin of a meadow's tarn, and the channel that drains it towards the floor.
double regionTarnCut(const RegionRecord& region, FloorPoint at, const ReliefSample& ground) {
    const double u = at.u;
    const TarnSite tarn = seededRegionFeature(region);
    const double b = tarnBasinField(tarn, region, {ground.x, 0, ground.z});
    if (b > 143) return ground.height;

    const double water = tarn.position.y;
    // The bed meets the water level where b is 0. At b = -20 it lies 5.5 below, and from about -37
    // inward the depth stays 10.3.
    const double bed =
        water + std::clamp(0.276 * b, -10.3, 8.9) + ramp(b, 48, 55) * (0.29 * b + 0.39 * ground.detailNoise);
    const double basin = blend(ground.height, bed, ramp(u, 34, 45) * ramp(b, 143, -97));
    const double channel = water + std::max(5.1 - 0.082 * (u - 34), 1.13);
    const double aside = std::abs(at.v - 0.131 * region.side * u);
    const double cut = blend(basin, smin(basin, channel, 0.48),
                             ramp(u, 34, 23) * ramp(b, 141, -49) * ramp(u, 174, -52) *
                                 smoothStep(0.54 * u + 23, 0.3 * u + 3, aside));
    // The basin field ends here while it still cuts: fade out before.
    const double end = std::min(763.0, 551 + tarn.halfLength);
    // Here u is the start and end the value: the cut is whole while u is at least 80 short of end,
    // and gone at end. The cap of 763 matches the caller's limit on u.
    return blend(ground.height, cut, ramp(end, u, 80));
}

}  // namespace

double regionShapedHeight(const ReliefSample& sample) {
    if (std::abs(sample.x) < HomeHalfSize && std::abs(sample.z) < HomeHalfSize) return sample.height;
    const RegionRecord& region = regionRecordAt(sample.x, sample.z);
    // Kinds are compared by order: those before Meadow stay natural and those from High on are
    // massifs, so reordering the enum changes the shapes.
    if (region.kind < Meadow) return sample.height;
    const Vec3 point{sample.x, 0, sample.z}, fromCentre = point - region.centre;
    const double squared = fromCentre.x * fromCentre.x + fromCentre.z * fromCentre.z;
    if (squared >= region.radius * region.radius) return sample.height;

    const bool massif = region.kind >= High;
    const double distance = std::sqrt(squared);
    const FloorPoint at{dot(point - region.floor, region.inboundAlong),
                        dot(point - region.floor, region.inboundAcross)};
    ReliefSample ground = sample;
    ground.height =
        massif ? regionMassifLandform(region, fromCentre, ground) : regionKindLandform(region, at, ground);
    ground.height = regionFloorPad(region, at, ground);
    // This fade needs the untouched sample.height, and it comes before the two cuts because they
    // carry edge factors of their own and would otherwise be weakened twice.
    ground.height = blend(sample.height, ground.height,
                          smoothStep(region.radius, (massif ? 0.724 : 0.49) * region.radius, distance));
    ground.height = cutTrack(region, at, distance, ground);
    ground.height = cutApproach(region, at, distance, ground);
    if (region.kind == Meadow && at.u > 33 && at.u < 763 && std::abs(at.v) < 467)
        ground.height = regionTarnCut(region, at, ground);
    return ground.height;
}
