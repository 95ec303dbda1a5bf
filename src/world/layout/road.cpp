/*
 * Lays the road along the river's +z bank and a footpath from the start down to it. Both hang on
 * roadZAt, which follows the river's section at x, so a change to the river moves them too.
 * placementClearance turns the two lines and the start strip into one distance.
 */
#include "world/layout/road.h"

#include "foundation/curve.h"
#include "foundation/shaping.h"
#include "world/layout/start_anchor.h"

namespace {

// Past the falls the road keeps its own distance from the centre line, metres along x.
constexpr CurvePoint DetourOffset[] = {{623, 189},  {752, 218},  {847, 203},  {932, 257},  {1013, 219},
                                       {1110, 277}, {1219, 206}, {1328, 244}, {1461, 183}, {1620, 139}};

double roadZAt(double x) { return roadZAt(x, riverCourseAt(x)); }

Vec3 bezierPoint(const StartRiverPath& path, double t) {
    const double s = 1 - t;
    return s * s * s * path.p0 + 3 * s * s * t * path.p1 + 3 * s * t * t * path.p2 + t * t * t * path.p3;
}

}  // namespace

double roadZAt(double x, const RiverSection& section) {
    const double aroundGhat = ramp(x, 2250, 80) * ramp(x, 2550, -80);
    // At x = 1810 this is 29 + 13 = 42 m, which puts the road at z = -1156.03, that of
    // RoadLookout; another margin would part them.
    const double offset = riverBankHalfWidth(section, 1) + 13 + 15 * aroundGhat;
    if (x <= 623 || x >= 1620) return section.centreZ + offset;
    // At full weight, from 966 to 1368, the bank's offset cancels out: at 1110 the road lies at
    // -1366 + 277 = -1089.
    return section.centreZ + offset + roadDetourWeight(x) * (interpMonotone(x, DetourOffset) - offset);
}

double roadDetourWeight(double x) { return ramp(x, 623, 343) * ramp(x, 1620, -252); }

Vec3 roadPointAt(double x) { return {x, 0, roadZAt(x)}; }

StartRiverPath startRiverPathControls() {
    const Vec3 start = startAnchor.player, ahead = directionFromYaw(startAnchor.heading);
    const double endX = startAnchor.ship.x - 24, bendX = endX + 34;
    const Vec3 end = roadPointAt(endX), bend = roadPointAt(bendX);

    const double bendSide = (bend.x - start.x) * ahead.z - (bend.z - start.z) * ahead.x;
    // The swing goes the way that bendSide is measured, and shrinks the farther the bend lies that
    // way: 10 m give 5.3, while 0 is held at 8.8.
    const double swing = std::clamp(14.4 - 0.91 * bendSide, 1.0, 8.8);
    const Vec3 first{start.x + 11 * ahead.x, 0, start.z + 11 * ahead.z};
    const Vec3 second{first.x + 6.2 * ahead.x + swing * ahead.z, 0,
                      first.z + 6.2 * ahead.z - swing * ahead.x};
    // The last two points lie on the road, so the path arrives running nearly along it.
    return {first, second, bend, end};
}

Vec3 startRiverPathPoint(double t) { return bezierPoint(startRiverPathControls(), t); }

RoadAndFootpathSample roadAndFootpathAt(double x) {
    RoadAndFootpathSample sample{};
    const double roadSlope = roadZAt(x + 0.5) - roadZAt(x - 0.5);
    // Turns a distance along z into one square to the road: a slope of 0.75 gives 0.8, so 10 m
    // become 8.
    sample.roadCos = 1 / std::sqrt(roadSlope * roadSlope + 1);

    const StartRiverPath path = startRiverPathControls();
    // footpathWindow stays 0 here, which tells placementClearance to pass over the footpath.
    if (x > path.p0.x + 1 || x < path.p3.x - 1) {
        sample.footpathZ = x > path.p0.x ? path.p0.z : path.p3.z;
        sample.footpathCos = 1;
        return sample;
    }
    double low = 0, high = 1;  // the path runs towards lower x
    // Sixteen halvings leave t within 1/131072, provided x falls steadily as t grows.
    for (int i = 0; i < 16; ++i) {
        const double middle = (low + high) / 2;
        (bezierPoint(path, middle).x > x ? low : high) = middle;
    }
    const double t = (low + high) / 2;
    sample.footpathZ = bezierPoint(path, t).z;
    const Vec3 along = bezierPoint(path, t + 0.0001) - bezierPoint(path, t - 0.0001);
    sample.footpathCos = std::abs(along.x) / std::max(vectorLength(along), 1e-6);
    sample.footpathWindow = ramp(x, path.p3.x - 1, 2) * ramp(path.p0.x + 1, x, 2);
    return sample;
}

double placementClearance(Vec3 point) {
    const Vec3 ahead = directionFromYaw(startAnchor.heading);
    const double dx = point.x - startAnchor.player.x, dz = point.z - startAnchor.player.z;
    const double forward = dx * ahead.x + dz * ahead.z, side = dx * ahead.z - dz * ahead.x;
    const double beyondEnds = std::max(forward - 37, -8 - forward);
    // Between the strip's ends the first term is negative and the sideways distance wins; past an
    // end the greater of the two counts.
    double clearance = std::max(beyondEnds, std::abs(stripWobble(forward) + side));

    const RoadAndFootpathSample lines = roadAndFootpathAt(point.x);
    clearance = std::min(clearance, std::abs(point.z - roadZAt(point.x)) * lines.roadCos);
    if (lines.footpathWindow > 0)
        clearance = std::min(clearance, std::abs(point.z - lines.footpathZ) * lines.footpathCos);
    return clearance;
}
