/*
 * Answers how far a point is from water by asking signed fields, negative inside, and keeping the
 * smallest. A strip around the river is answered by the river alone. Elsewhere the fall stream and
 * the channel count only under the default seed, and a tarn only in a meadow region.
 * tarnBasinField is the shared shape behind both the distance and tarnWaterLevel.
 */
#include "world/water/water_distance.h"

#include "world/terrain/height_field.h"
#include "world/terrain/surface.h"
#include "world/water/channel.h"
#include "world/water/fall_stream.h"
#include "world/water/river.h"

namespace {

constexpr double NoWater = 1000000000;

double riverDistance(Vec3 point) {
    const RiverSection section = riverCourseAt(point.x);
    const double offset = point.z - section.centreZ;
    const bool hasIsland = riverIslandHalfWidth(section, 1) > 0 || riverIslandHalfWidth(section, -1) > 0;
    // Without an island the larger of the two bank distances is the signed one: 10 m off the
    // centre between banks at 30 m gives the larger of -20 and -40, so -20.
    const double distance = hasIsland ? riverEdgeDistance(section, point.z)
                                      : std::max(offset - riverBankHalfWidth(section, 1),
                                                 -offset - riverBankHalfWidth(section, -1));
    // Cuts the river off at its ends: 50 m beyond the mouth the result is at least 50, even on the
    // centre line.
    return std::max({distance, RiverSource - point.x, point.x - RiverMouth});
}

double channelDistance(Vec3 point) {
    constexpr double far = 1000000;
    if (!insideChannelBox(point.x, point.z)) return far;
    const double g = channelCoordinate(point.x, point.z);
    if (g < -1331 || g > 1000) return far;
    const double plan = channelCrossSectionDistance(channelStationAt(g), point.z);
    if (std::abs(plan) >= 6.5) return plan;

    // Near the edge the ground's height above or below the water decides, not the plan.
    const double above = groundHeightAt(point) - channelWaterLevel(g);
    // Four metres of distance for each metre of height: ground 0.5 m below the water gives -2.
    const double byHeight = std::clamp(4 * above, -6.5, 6.5);
    // Where plan and height disagree about wet or dry, height wins. Where they agree, the plan
    // takes over towards 6.5, the bound of the return above.
    return above * plan <= 0 ? byHeight : blend(byHeight, plan, ramp(std::abs(plan), 3.5, 3));
}

}  // namespace

double waterSignedDistance(Vec3 point) {
    if (-640 <= point.x && point.x <= 3890 && std::abs(point.z) <= HomeHalfSize) return riverDistance(point);

    double distance = NoWater;
    if (WorldSeed == DefaultSeed)
        distance = std::min(fallStreamSignedDistance(point), channelDistance(point));
    const RegionRecord& region = regionRecordAt(point.x, point.z);
    if (region.kind == Meadow)
        distance = std::min(distance, tarnBasinField(seededRegionFeature(region), region, point) - 1.1);
    return distance;
}

double tarnBasinField(const TarnSite& tarn, const RegionRecord& region, Vec3 point) {
    const Vec3 fromTarn = point - tarn.position;
    const double across = dot(fromTarn, region.inboundAcross), along = dot(fromTarn, region.inboundAlong);
    // Far off, a rough value spares the noise. It stays above 163, well clear of the limits for
    // shore and water.
    if (std::abs(across) > 396 || std::abs(along) > 436)
        return std::max(std::abs(across), std::abs(along)) - 233;

    // Skews and bends the long axis; tarn.side mirrors the bend.
    const double bent = (0.14 * along - 19 * sinExact(0.017 * along)) * tarn.side + across;
    const double noise42 = sampleValueNoise2D(0.56 * along + across, along, 42, tarn.id + 95);
    const double noise16 = sampleValueNoise2D(across, along, 16, tarn.id + 99);
    const double noise94 = sampleValueNoise2D(across, along, 94, tarn.id + 81);

    const double u = bent / tarn.halfWidth, v = (0.22 * across + along) / tarn.halfLength;
    const double rho = std::sqrt(u * u + v * v);
    const double shoulder = gaussian((108 * tarn.side + bent) / 57, (along - 30) / 71);
    // (rho - 1) times the half width turns radii into metres: rho 0.5 with a half width of 80
    // gives -40. The shoulder adds up to 21 and so pushes the shore inwards on one side.
    const double bowl =
        16 * noise94 + (rho - 1) * tarn.halfWidth + 8 * noise42 + 2.6 * noise16 + 21 * shoulder;
    // Dry up to 88 m ahead of the landing floor.
    const double shelf = 88 - dot(point - region.floor, region.inboundAlong);
    // The larger value is the drier one, so the shelf cuts into the bowl, with a rounded join.
    return smax(shelf, bowl, 24);
}

// Writes level only when it returns true.
bool tarnWaterLevel(Vec3 point, double& level) {
    if (std::abs(point.x) <= HomeHalfSize && std::abs(point.z) <= HomeHalfSize) return false;
    const RegionRecord& region = regionRecordAt(point.x, point.z);
    if (region.kind != Meadow) return false;
    const TarnSite tarn = seededRegionFeature(region);
    if (tarnBasinField(tarn, region, point) >= 3.5) return false;
    level = tarn.position.y;
    return true;
}
