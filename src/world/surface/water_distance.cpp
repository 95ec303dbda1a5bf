/*
 * Measures the signed distance to water, negative over the water and positive on land.
 * waterSignedDistance uses the river alone in the band around it and elsewhere takes the least of
 * the other waters. Channel and fall stream start from a distance in plan; near the edge they
 * correct it by the ground's height against the water level, so that the sign follows the actual
 * shore.
 */
#include "world/surface/water_distance.h"

#include "foundation/seed.h"
#include "foundation/shaping.h"
#include "world/layout/channel.h"
#include "world/layout/fall_stream.h"
#include "world/layout/river.h"
#include "world/layout/tarn.h"
#include "world/surface/surface.h"

namespace {

constexpr double NoWater = 1000000000;

double riverDistance(Vec3 point) {
    const RiverSection section = riverCourseAt(point.x);
    const double offset = point.z - section.centreZ;
    const bool hasIsland = riverIslandHalfWidth(section, 1) > 0 || riverIslandHalfWidth(section, -1) > 0;
    // Without an island the nearer bank decides: an offset of 5 between half widths of 20 and 15
    // gives max(-15, -20) = -15.
    const double distance = hasIsland ? riverEdgeDistance(section, point.z)
                                      : std::max(offset - riverBankHalfWidth(section, 1),
                                                 -offset - riverBankHalfWidth(section, -1));
    // The maximum also cuts the river off at its ends, since beyond the source or the mouth one of
    // these terms is positive.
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
    // One metre above the water counts as 4, and the limit of 6.5 is reached at 1.625 m.
    const double byHeight = std::clamp(4 * above, -6.5, 6.5);
    // If height and plan disagree about the side, the height wins alone; otherwise both have the
    // same sign and a blend keeps it.
    return above * plan <= 0 ? byHeight : blend(byHeight, plan, ramp(std::abs(plan), 3.5, 3));
}

// Near the edge the ground's height above or below the drawn water decides, not the plan.
double shoreDistance(Vec3 point, double planDistance, bool isLowerReach) {
    const StreamSection drawn = fallStreamSpanAt(-point.z, isLowerReach);
    if (!inDrawnWater(drawn, point.x)) return planDistance;
    const double drawnDistance = streamReachDistance(drawn, point.x);
    const double above = groundHeightAt(point) - drawn.level;
    if (above * drawnDistance <= 0) return std::clamp(1.9 * above, -6.5, 6.5);
    return blend(std::clamp(1.9 * above, -5.5, 5.5), planDistance, ramp(std::abs(planDistance), 1.4, 4.1));
}

}  // namespace

double fallStreamSignedDistance(Vec3 point) {
    double nearest = 1000000;
    if (!insideFallStreamBox(point.x, point.z)) return nearest;
    const double s = -point.z;
    // Both reaches are tried, because their ranges with 60 added at each end may overlap; the
    // smaller distance stays.
    for (const bool isLowerReach : {false, true}) {
        const StreamReach& reach = streamReach(isLowerReach);
        if (s < reach.start - 60 || s > reach.end + 60) continue;
        double distance = streamReachDistance(fallStreamAt(s, isLowerReach), point.x);
        // There is no lower bound on the distance here, so the middle of the pool is corrected
        // too, not just a strip along its edge.
        const bool inPlungePool = isLowerReach && 396 <= s && s <= 519 && distance < 8.5;
        const bool atEdge = std::abs(distance) < 6.5 && s >= reach.start;
        if (s <= reach.end && (inPlungePool || atEdge))
            distance = shoreDistance(point, distance, isLowerReach);
        nearest = std::min(nearest, distance);
    }
    return nearest;
}

double waterSignedDistance(Vec3 point) {
    if (-640 <= point.x && point.x <= 3890 && std::abs(point.z) <= HomeHalfSize) return riverDistance(point);

    double distance = NoWater;
    if (isAuthoredWorld()) distance = std::min(fallStreamSignedDistance(point), channelDistance(point));
    const RegionRecord& region = regionRecordAt(point.x, point.z);
    // Subtracting 1.1 moves the shore outward: a field value of 0.8 becomes -0.3 and counts as
    // water.
    if (region.kind == Meadow)
        distance = std::min(distance, tarnBasinField(seededRegionFeature(region), region, point) - 1.1);
    return distance;
}
