// The beds and banks of the two mountain streams (default world).
#include "foundation/noise.h"
#include "foundation/shaping.h"
#include "world/layout/channel.h"
#include "world/layout/fall_stream.h"
#include "world/terrain/landforms.h"

// Cuts two streams into ground that already has a height. Both public functions hand back that
// height unchanged away from their stream, and otherwise blend it towards a valley shaped by the
// distance from the water's edge. That distance is negative in water, so one set of formulas runs
// from the bed over the shore to the banks. fallStreamCarve gets its bed and banks from
// riverArmBedHeight, and calls it again for the reaches above and below the cliff.
double descendingChannelCarve(const ReliefSample& sample) {
    const auto& [x, z, height, broadNoise, midNoise, baseRelief, detailNoise] = sample;
    if (!insideChannelBox(x, z)) return height;
    const double g = channelCoordinate(x, z);
    if (g < -1373 || g > 1046) return height;
    const ChannelStation station = channelStationAt(g);
    const double edge = channelCrossSectionDistance(station, z);  // negative in water
    if (edge > 142) return height;

    // 1 for g from -201 to 389 and 0 outside -419 to 563. At 1 the banks are low and smooth: their
    // slope below drops from 0.77 to 0.133.
    const double reach = ramp(g, -419, 218) * ramp(g, 563, -174);
    const double campX = x + 2688, campZ = z + 3968;
    const double calm = 1 - 0.87 * ramp(std::abs(campX), 142, -87) * ramp(std::abs(campZ), 127, -91);
    const double rough = sampleValueNoise2D(x, z, 12, 16239) + 0.39 * sampleValueNoise2D(x, z, 4.7, 16240);

    const double ashore = std::max(edge, 0.0);
    const double bankRoughness =
        ramp(ashore, 6, 42) * calm * (13 * midNoise + 6 * rough + 4 * broadNoise) * (1 - 0.84 * reach);
    // The clamp ends the shore's slope 8 m from the edge, just where the bank's own slope takes
    // over. With reach 0 and no noise the ground there is 8 * 0.383, about 3.1 m above the
    // station's level.
    const double bed =
        ramp(std::abs(edge), 2, 22) * calm * (0.64 * rough + 0.72 * midNoise) * (1 - 0.43 * reach) +
        (0.383 - 0.128 * reach) * std::clamp(edge, -12.0, 8.0) + 0.09 * calm * rough -
        1.7 * ramp(edge, -7, -26);
    // The floor of 1.18 m keeps noise from digging the bank down to the water's level.
    const double bank =
        std::max((0.77 - 0.637 * reach) * std::max(ashore - 8, 0.0) + bed + bankRoughness, 1.18);
    // All bed up to 4 m ashore, all bank from 17 m.
    double valley = station.level + bank + ramp(ashore, 17, -13) * (bed - bank) +
                    ramp(ashore, 28, 66) * ramp(ashore, -1, 11) * (1 - reach) * 0.17 * bankRoughness;
    if (edge > 5) valley = std::max(valley, station.level + 1.07);

    // Both strips end south of the camp; left open, the first is a straight wall across the slope.
    const double campPad = std::max(ramp(std::abs(campX), 21, -11) * ramp(campZ, 112, -31),
                                    ramp(campX, 72, -38) * ramp(campX, -77, 36) * ramp(campZ, 31, -6)) *
                           ramp(campZ, -92, 47) * ramp(edge, 2, 5.2);
    // The pad has an absolute height, not one relative to the stream; its weight is 0 up to 2 m
    // from the edge, so the bed is left alone.
    valley = blend(valley, 106.6 + 0.039 * std::max(campZ - 73, 0.0), campPad);

    // Reaches 0 at 141 m from the edge, or at 92 m where reach is 1, so the early return at 142 m
    // leaves no step.
    const double weight = ramp(x, -3222, 99) * ramp(x, -1836, -84) * ramp(z, -5032, 81) *
                          ramp(z, -3401, -81) * smoothStep(141 - 49 * reach, 11, edge);
    return blend(height, valley, weight);
}

namespace {

// The section need not belong to the sample's own s: fallStreamCarve passes held sections to carry
// a reach on past its end. The noise still comes from the sample's x and z.
double riverArmBedHeight(const ReliefSample& sample, const StreamSection& section) {
    const double x = sample.x, z = sample.z, edge = streamReachDistance(section, x);
    const double mouth = ramp(section.s, 1181, 186);
    const double noise11 = sampleValueNoise2D(x, z, 11, 7110), noise6 = sampleValueNoise2D(x, z, 5.6, 7111);
    const double noise38 = sampleValueNoise2D(x, z, 38, 7112);
    const double bed = (0.668 * noise6 + 1.56 * noise11) * ramp(std::abs(edge), 2, 27) +
                       (0.666 - 0.272 * mouth) * std::clamp(edge, -13.0, 8.0) -
                       (section.isLowerReach ? 6.44 : 2) * ramp(edge, -11, -25) + section.level;
    const double ashore = std::max(edge - 8, 0.0);
    const double benches = terraceSteps(
        14 * noise38 + 0.87 * sample.detailNoise + 13 * sample.midNoise + 1.17 * ashore + bed, 39, 0.213);
    const double bank = (0.9 - 0.619 * mouth) * ashore + bed;
    // Benches replace up to 60% of the slope from 61 m off the edge, and none of it within 5 m or
    // at the mouth.
    return bank + (std::max(benches, section.level + 4.8) - bank) * 0.6 * ramp(edge, 5, 56) * (1 - mouth);
}

}  // namespace

double fallStreamCarve(const ReliefSample& sample) {
    const auto& [x, z, height, broadNoise, midNoise, baseRelief, detailNoise] = sample;
    const double s = -z, dx = x + 3384;
    if (!insideFallStreamBox(x, z) || (std::abs(dx) > 298 && s < 768)) return height;
    const StreamSection section = fallStreamAt(s, s > UpperReach.end);
    const double edge = streamReachDistance(section, x);
    // Between these two values of s atFall is 1, so the weight depends on dx alone and a large
    // edge must not end the work.
    if (edge > 178 && (s < 353 || s > 484)) return height;

    double weight = ramp(edge, 158, -148.5), valley = riverArmBedHeight(sample, section);
    if (276 < s && s < 601) {  // the cliff, from the upper reach's banks to the pool
        // Each reach is held at its last station next to the cliff, so both heights exist on
        // either side of the drop and can be blended.
        const StreamSection upper = fallStreamUpperAt(std::min(s, FallStreamLip));
        const StreamSection lower = fallStreamLowerAt(std::max(s, 396.0));
        const double rough = 13 * sampleValueNoise2D(x, z, 31, 7113) + 0.71 * detailNoise +
                             4.7 * sampleValueNoise2D(x, z, 9.7, 7114);
        const double beside = ramp(std::abs(dx), 12, 64);
        const double strata =
            sinExact(1.7 * sampleValueNoise2D(x, z, 23, 7116) + 0.43 * midNoise + 0.21 * dx);
        const double ledge = ramp(std::abs(strata), 0.4, 0.4);
        // The s at which the drop begins: 383.69 on the centre line. Far to the side, without
        // noise or ledge, it is 436.69 where dx is negative and 402.69 where it is positive, so
        // the fall sits in a recess.
        const double lip =
            (0.821 * rough + 31 + 6.4 * ledge) * beside + 383.69 + (dx < 0 ? 22 : -12) * beside;
        const double top = (1.22 * sampleValueNoise2D(x, z, 4.3, 7115) + 0.17 * rough) * beside +
                           riverArmBedHeight(sample, upper);
        const double cliffTop = (9 * sampleValueNoise2D(x, z, 16, 7442) + 11 * ledge - 4) * beside + top -
                                (dx < 0 ? 52 : 92) * ramp(s, 351, 118) * beside;
        // The drop takes 14 m of s at the fall and 43 m far beside it, which leaves the flanks
        // less steep.
        const double cliff =
            blend(cliffTop, riverArmBedHeight(sample, lower), ramp(s, lip, 14 + 29 * beside));
        const double atFall = ramp(s, 276, 75) * ramp(s, 601, -116);
        weight = blend(weight, ramp(std::abs(dx), 191, -126), atFall);
        valley = blend(valley, cliff, atFall);
    }
    return height + ramp(x, -2816, -111) * ramp(x, -3584, 70) * ramp(z, -1536, 95) * ramp(z, 384, -173) *
                        weight * (valley - height);
}
