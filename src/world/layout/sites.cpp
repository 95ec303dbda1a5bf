/*
 * Answers where the mooring places lie and whether a point is near one. The table in the header
 * holds the three sites; Reed Bend, index 3, has no row there and is read from startAnchor, so
 * start planning must have run before its position or heading is asked for. The proximity tests
 * work in plan and ignore height.
 */
#include "world/layout/sites.h"

#include <cassert>
#include <cmath>

#include "foundation/mesh.h"
#include "foundation/seed.h"
#include "world/layout/errand_spots.h"
#include "world/layout/reed_bend.h"
#include "world/layout/start_anchor.h"

int siteCount() { return isAuthoredWorld() ? 3 : 1; }

Vec3 mooringPoint(int place) {
    static const std::array<Vec3, 4> points{{
        {-1436.6666666666667, 1319.21, -264},
        {-4961, 722.67, -1133},
        {-2667, 109.62, -3989},
        ghatLocalToWorld({-52, 3.75, 11}),
    }};
    assert(RainHouse <= place && place <= ReedBend);
    return points[place];
}

Vec3 mooringPlacePosition(int place) {
    assert(RainHouse <= place && place <= ReedBend);
    return place == ReedBend ? startAnchor.ship : SiteAnchorTable[place].position;
}

double mooringPlaceHeading(int place) {
    assert(RainHouse <= place && place <= ReedBend);
    return place == ReedBend ? startAnchor.heading : SiteAnchorTable[place].yaw;
}

int mooringPlaceWithin(Vec3 point, double radius) {
    if (!isAuthoredWorld()) return -1;
    // Places are tried in enum order, so where two lie within the radius the lower number wins,
    // not the nearer.
    for (int place = 0; place < 4; ++place)
        if (horizontalLength(point - mooringPlacePosition(place)) <= radius) return place;
    return -1;
}

bool isNearAuthoredSite(Vec3 point, double radius) {
    // A square test, not a circle: with radius 10, a point 9 m off on both axes still counts,
    // though it is 12.7 m away.
    const auto near = [&](Vec3 centre, double marginX, double marginZ) {
        return std::abs(point.x - centre.x) < radius + marginX &&
               std::abs(point.z - centre.z) < radius + marginZ;
    };
    for (int place = 0; place < 4; ++place)
        if (near(mooringPoint(place), 0, 0)) return true;
    return near(StageAnchors[0], 0, 29) || near(StageAnchors[1], 8, 4);
}

bool insideRainHouseRectangle(Vec3 point) {
    const Vec3 local = point - SiteAnchorTable[RainHouse].position;
    return contains({-48, 33, -16, 15}, local.x, local.z);
}

int siteRectangleAt(Vec3 point, double margin) {
    // Cheap rejection by x. The window must hold both rectangles, which run from -4992 - 38 =
    // -5030 to -2688 + 25 = -2663.
    if (!isAuthoredWorld() || point.x < -5091 - margin || point.x > margin - 2600) return -1;
    const Vec3 steps = point - SiteAnchorTable[WindSteps].position;
    const Vec3 camp = point - SiteAnchorTable[FoldCamp].position;
    if (contains({-38, 47, -51, 37}, steps.x, steps.z, margin)) return WindSteps;
    if (contains({-30, 25, -18, 78}, camp.x, camp.z, margin)) return FoldCamp;
    return -1;
}
