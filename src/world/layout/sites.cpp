#include "world/layout/sites.h"

#include <cmath>

#include "foundation/maths.h"
#include "foundation/noise.h"
#include "world/layout/road.h"
#include "world/layout/start_anchor.h"

namespace {

const double GhatSine = sinExact(GhatYaw), GhatCosine = cosExact(GhatYaw);

}  // namespace

int siteCount() { return isAuthoredWorld() ? 3 : 1; }

Vec3 ghatLocalToWorld(Vec3 local) {
    return {GhatOrigin.x + local.x * GhatCosine + local.z * GhatSine, GhatOrigin.y + local.y,
            GhatOrigin.z - local.x * GhatSine + local.z * GhatCosine};
}

Vec3 worldToGhatLocal(Vec3 point) {
    const Vec3 d = point - GhatOrigin;
    return {GhatCosine * d.x - GhatSine * d.z, d.y, GhatSine * d.x + GhatCosine * d.z};
}

bool isNearGhat(Vec3 point) {
    return isAuthoredWorld() && std::abs(point.x - GhatOrigin.x) < 55 &&
           std::abs(point.z - GhatOrigin.z) < 55;
}

Vec3 mooringPoint(int place) {
    static const std::array<Vec3, 4> points{{
        {-1436.6666666666667, 1319.21, -264},
        {-4961, 722.67, -1133},
        {-2667, 109.62, -3989},
        ghatLocalToWorld({-52, 3.75, 11}),
    }};
    return points[place];
}

const std::array<AuthoredObstacleBox, 12>& authoredColliderBoxes() {
    const auto vessel = [](int place) {
        return AuthoredObstacleBox{mooringPoint(place) - 7 * WorldUp, 5.37, 2.58, 8.04};
    };
    static const std::array<AuthoredObstacleBox, 12> boxes{{
        {StageAnchors[0], 5.6, 2.76, 4.41},
        {StageAnchors[1], 5.6, 2.76, 4.41},
        {stageSpotA1, 0.91, 0.434, 1.88},
        {stageSpotB1, 1.16, 0.656, 1.892},
        {stageSpotB2, 0.27, 0.31, 1.582},
        {stageSpotA2, 1.12, 0.49, 2.1},
        {stageSpotB3, 2.382, 0.49, 2.34},
        {stageSpotB4, 1.122, 0.143, 2.32},
        vessel(0),
        vessel(1),
        vessel(2),
        vessel(3),
    }};
    return boxes;
}

Vec3 mooringPlacePosition(int place) {
    return place == ReedBend ? startAnchor.ship : SiteAnchorTable[place].position;
}

double mooringPlaceHeading(int place) {
    return place == ReedBend ? startAnchor.heading : SiteAnchorTable[place].yaw;
}

int mooringPlaceWithin(Vec3 point, double radius) {
    if (!isAuthoredWorld()) return -1;
    for (int place = 0; place < 4; ++place)
        if (horizontalLength(point - mooringPlacePosition(place)) <= radius) return place;
    return -1;
}

bool isNearAuthoredSite(Vec3 point, double radius) {
    const auto near = [&](Vec3 centre, double marginX, double marginZ) {
        return std::abs(point.x - centre.x) < radius + marginX &&
               std::abs(point.z - centre.z) < radius + marginZ;
    };
    for (int place = 0; place < 4; ++place)
        if (near(mooringPoint(place), 0, 0)) return true;
    return near(StageAnchors[0], 0, 29) || near(StageAnchors[1], 8, 4);
}

namespace {

constexpr Rect LodgeRoom{-13.839, -7.289, -28.59, -24.291};

constexpr Rect LodgeRectangles[] = {
    {-1.315, 1.315, -32.195, -15.822}, {-13.658, -7.47, -28.409, -24.472},  {-7.6, -1.23, -28.399, -24.482},
    {-7.58, 2.498, -29.311, -28.611},  {-13.629, -7.499, -29.331, -28.539}, {1.839, 2.529, -28.686, -19.505},
};

}  // namespace

bool insideLodgeRoom(Vec3 point) {
    const Vec3 local = worldToGhatLocal(point);
    return isNearGhat(point) && contains(LodgeRoom, local.x, local.z);
}

bool insideLodgeFootprint(Vec3 point) {
    if (!isNearGhat(point)) return false;
    const Vec3 local = worldToGhatLocal(point);
    for (const Rect& rectangle : LodgeRectangles)
        if (contains(rectangle, local.x, local.z)) return true;
    for (const ColliderBox& box : LodgeBoxTable)
        if (contains(planOf(box), local.x, local.z, 0.147)) return true;
    return false;
}

bool insideRainHouseRectangle(Vec3 point) {
    const Vec3 local = point - SiteAnchorTable[RainHouse].position;
    return contains({-48, 33, -16, 15}, local.x, local.z);
}

int siteRectangleAt(Vec3 point, double margin) {
    if (!isAuthoredWorld() || point.x < -5091 - margin || point.x > margin - 2600) return -1;
    const Vec3 steps = point - SiteAnchorTable[WindSteps].position;
    const Vec3 camp = point - SiteAnchorTable[FoldCamp].position;
    if (contains({-38, 47, -51, 37}, steps.x, steps.z, margin)) return WindSteps;
    if (contains({-30, 25, -18, 78}, camp.x, camp.z, margin)) return FoldCamp;
    return -1;
}

Vec3 startTreeAnchor(int tree) {
    struct Offset {
        double side, ahead;
    };
    static constexpr Offset offsets[7] = {{-8.46, 7.99}, {14.88, 8.9}, {20.7, 16.6}, {-11, 14.7},
                                          {35, 32},      {-42, 57},    {-34, 47}};
    constexpr double RoomForTree = 5.28;

    if (tree == 0 && isAuthoredWorld()) return ghatLocalToWorld({-9.57, 0, -21.77});
    const Vec3 ahead = directionFromYaw(startAnchor.heading), side = rightOf(ahead);
    const Vec3 place = startAnchor.player + offsets[tree].side * side + offsets[tree].ahead * ahead;
    if ((tree == 1 || tree == 2) && placementClearance(place) < RoomForTree) {
        const Vec3 away = tree == 1 ? -(side + 0.569 * ahead) : side;
        for (const double distance : {1.36, 2.72, 4.08, 5.44, 6.8, 8.16}) {
            const Vec3 candidate = place + distance * away;
            if (placementClearance(candidate) > RoomForTree) return candidate;
        }
    }
    return place;
}
