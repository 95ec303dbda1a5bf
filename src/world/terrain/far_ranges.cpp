// The world beyond the home valley: lowlands, parallel mountain ranges and two long valleys through them.
#include "foundation/noise.h"
#include "foundation/shaping.h"
#include "world/terrain/landforms.h"

namespace {

// Computes the height of the land far from the origin. macroLandform turns and warps the position,
// then asks mountainRangeBands twice, for lesser and for great ranges lying at an angle to each
// other, and joins the two by a smooth maximum. mountainRangeBands finds the bands near the point
// and passes the height through mergeRange for each. Low ground then gets small ridges, and two
// valley arms are cut last, so they go through everything before them.
constexpr auto noise = sampleValueNoise2D;

// Side by side mountain ranges, one a band; `a` runs along them and `b` across.
struct RangeBands {
    double period;  // metres from range to range
    // Keeps the two sets of ranges apart: equal band numbers give different ids under different
    // salts.
    std::uint64_t salt;
    double floor, rise, shoulder;
};

// Creases of three sizes in a flank.
double flankCreases(std::uint64_t id, double u, double v) {
    const double coarse = noise(u, v, 379, id + 20);
    const double medium = noise(u - 0.28 * v, 0.41 * v + 43 * coarse, 139, id + 22);
    const double fine = noise(u + 0.37 * v, v, 57, id + 23);
    // The value peaks at 0.033 where the noises cross zero and falls on either side, which draws
    // sharp ribs with hollows between them.
    return 0.033 - 0.059 * (0.22 * std::abs(0.34 * fine + medium) + std::abs(0.26 * medium + coarse) +
                            0.13 * std::abs(fine));
}

// Joins one range to `height`; the point lies `offset` metres from the centre line of its band.
double mergeRange(double height, const RangeBands& bands, std::uint64_t id, double a, double offset) {
    // The hash decides which way the wider flank faces. Each use of id adds its own number, so
    // that the features of a range do not repeat one another.
    const double facing = hashToUnit(id) > 0.5 ? 1 : -1;
    const double along = a + 3978 * hashToUnit(id + 3);
    const double sway = noise(along, 72, 2676, id + 4);
    const double wobble = noise(along + 62 * sway, 31, 1169, id + 6);
    const double across = facing * ((0.149 * sway + 0.048 * wobble) * bands.period + offset);
    // 0 on the crest, 1 at the foot; the two flanks differ in width.
    const double fall = std::abs(across) / ((across < 0 ? 0.533 : 0.397) * bands.period);
    // For a period of 6260 m the flanks end 3337 m and 2485 m from the crest.
    if (fall >= 1) return height;

    const double mass = noise(along + 0.18 * across, 37, 1466, id + 10);
    const double prominence =
        ramp(noise(along + 111 * wobble, 121, 3825, id + 9) + 0.28 * mass + 0.64 * (hashToUnit(id + 2) - 0.5),
             -0.67, 1.44);
    const double ribs = std::abs(noise(along + 0.54 * across, 0.16 * across, 322, id + 17));
    const double gullies = std::abs(noise(along - 0.39 * across, 0.16 * across, 655, id + 16));
    const double dips = noise(along + 0.34 * wobble, 29, 530, id + 11);
    const double teeth = noise(along, 74, 224, id + 12);
    // The creases have zero weight from 0.77 outwards, so their three noises are skipped there
    // without a seam.
    const double creases =
        fall < 0.77 ? flankCreases(id, along + (0.43 + 0.14 * mass) * across, 0.63 * across) : 0;

    const double tip = 0.009 + 0.031 * (1 - prominence);  // rounds the crest
    // On the crest fall is 0 and cone is 1. With tip = 0.04 and fall = 0.04 the cone has lost
    // 0.017 instead of 0.04, so low ranges get blunter tops than prominent ones.
    const double cone = 1 - std::clamp(std::sqrt(tip * tip + fall * fall) - tip, 0.0, 1.0);
    const double profile =
        (1 - 0.146 * std::abs(dips + 0.29 * teeth) - 0.026 * ribs) * ramp(fall, 1, -0.32) *
            (0.39 + 0.61 * cone) * cone +
        (0.046 - 0.152 * gullies - 0.039 * ribs) * ramp(fall, 0.998, -0.408) * ramp(fall, 0.051, 0.319) +
        creases * ramp(fall, 0.77, -0.52);
    // At the foot both parts fade to nothing and range equals bands.floor, so the early return at
    // fall = 1 leaves no step. The joining width shrinks there too, since a wide smooth maximum of
    // two near-equal heights would bulge above both. The small constant keeps that width above
    // zero.
    const double range = bands.floor +
                         std::max(profile, 0.0) * bands.rise * (0.138 + 0.79 * prominence + 0.081 * mass) +
                         ramp(fall, 1, -0.59) * (0.17 + 0.83 * prominence) * bands.shoulder;
    // Ranges meet smoothly near their crests and sharply at their feet.
    return smax(height, range, 87 * smoothstep01(4 * (1 - fall)) + 0.0001);
}

double mountainRangeBands(double a, double b, const RangeBands& bands) {
    const double band = std::floor(b / bands.period);
    const double inBand = b - band * bands.period;
    double height = bands.floor;
    // Centres of bands further off lie at least 1.5 periods away, while a range reaches 0.533 of a
    // period plus a sway of about 0.2, so three bands are enough.
    for (int i = -1; i <= 1; ++i) {
        const double offset = inBand - (i + 0.5) * bands.period;
        if (std::abs(offset) > 0.87 * bands.period) continue;
        // floor keeps the numbering even below zero. With b = -100 and period 4098, band is -1 and
        // inBand 3998; the offsets are 6047, which is skipped, then 1949 and -2149, for ranges -1
        // and 0.
        const std::int64_t number = static_cast<std::int64_t>(band) + i;
        const std::uint64_t id = splitMix64(latticeKey(number, 0) + 113 * bands.salt + 0x80489F5479F9838D);
        height = mergeRange(height, bands, id, a, offset);
    }
    return height;
}

}  // namespace

double macroLandform(const ReliefSample& ground) {
    const auto [x, z, running, broad, mid, base, detail] = ground;
    // A turn by 35 degrees, which keeps distances.
    const double p = 0.819152044 * x + 0.573576436 * z, q = 0.819152044 * z - 0.573576436 * x;
    const double n3010 = sampleValueNoise2D(p, q, 3010, 301);
    const double n1731 = sampleValueNoise2D(p + 0.45 * q, q - 0.25 * p, 1731, 302);
    const double n840 = sampleValueNoise2D(p - 0.27 * q, q + 0.19 * p, 840, 303);
    const double n328 = sampleValueNoise2D(p, q, 328, 304);
    const double n167 = sampleValueNoise2D(x + 0.16 * z, z - 0.31 * x, 167, 305);
    const double warpedP = p + 784 * n3010 + 228 * n1731 + 58 * n840 + 14 * n167;
    const double warpedQ =
        q + 957 * sampleValueNoise2D(p, q, 4430, 300) + 249 * n1731 + 87 * n840 + 39 * n328 + 9 * n167;

    const double plain = 185 + 114 * sampleValueNoise2D(x, z, 6010, 354) + 84 * n3010 + 54 * n1731 +
                         37 * n840 + 14 * broad + 8 * mid;
    // The bound at 36 m comes before the detail, and both sets of ranges stand on this same floor.
    const double lowland = smax(plain, 36, 46) + 0.29 * detail;
    const double lesserRanges =
        mountainRangeBands(0.791 * warpedQ + 0.612 * warpedP, 0.791 * warpedP - 0.612 * warpedQ,
                           {4098, 359, lowland, 1310, 0.54 * base});
    const double greatRanges = mountainRangeBands(warpedP, warpedQ, {6260, 358, lowland, 2300, 0.45 * base});
    const double ranges = smax(lesserRanges, greatRanges, 155);

    const double low = ramp(ranges, 1340, -1062);
    const double ridged =
        1 - std::abs(sampleValueNoise2D(x - 0.44 * z + 62 * broad, 0.69 * z + 0.17 * x, 630, 357));
    // Squaring low keeps these ridges off the slopes: at 809 m low is one half and at most 27 of
    // the 108 m remain.
    const double height = ranges + low * low * (108 * (ridged * ridged) + 0.22 * base);

    // Two valley arms open from about |x| = 1930 and cut the ranges down.
    const double distance = std::abs(x);
    if (distance >= 18740 || z <= -7200 || z >= 22812) return height;
    const double line = 0.52 * distance + 327 * (x < 0 ? -1 : 1) + 392 * n1731 + 237 * n840 + 82 * broad;
    const double fromLine = std::abs(z - line), halfWidth = 0.29 * distance + 2026;
    // A little under a quarter of the relief survives in the valley: 2000 m above the lowland
    // leaves 482 m. The smooth minimum below can cut ground but not fill it.
    const double valley =
        219 + 59 * n1731 + 45 * broad + 11 * mid + 0.241 * std::max(height - lowland, 0.0) + 0.071 * fromLine;
    return blend(height, smin(height, valley, 135),
                 ramp(distance, 1930, 2320) * ramp(distance, 18740, -5628) *
                     smoothStep(1.44 * halfWidth, 0.42 * halfWidth, fromLine));
}
