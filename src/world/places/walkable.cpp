/*
 * Answers whether a body fits at a point and whether one may step from one point to another.
 * isWalkable joins the obstacle tests and stops at the first that fails. Positions come in world
 * space; the tests against the tables of a site or the lodge first move them into the frame of
 * that place. Nothing is kept between calls. Step height and water are no part of isWalkable, so
 * whoever moves a walker asks stepAllowed and inWater as well.
 */
#include "world/places/walkable.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "foundation/seed.h"
#include "foundation/shaping.h"
#include "world/layout/colliders.h"
#include "world/layout/reed_bend.h"
#include "world/layout/sites.h"
#include "world/places/colliders.h"
#include "world/surface/footing.h"
#include "world/surface/water_distance.h"
#include "world/vegetation/great_trees.h"
#include "world/vegetation/groves.h"

namespace {

constexpr double BodyHeight = 1.84, HighestStep = 0.218;

bool clearOfVesselsAndStages(Vec3 point) {
    if (!isAuthoredWorld() || !isNearAuthoredSite(point, 8)) return true;
    // Feet up to 2.33 under the box's own point are still blocked: 2 m under it is refused, 2.4 m
    // under it is free.
    constexpr double below = 2.33, margin = 0.249;
    return std::ranges::none_of(authoredColliderBoxes(), [&](const AuthoredObstacleBox& box) {
        const Vec3 d = point - box.point;
        return -below < d.y && d.y < box.top && std::abs(d.x) <= box.halfX + margin &&
               std::abs(d.z) <= box.halfZ + margin;
    });
}

// Tops lower than `step` are stepped over.
bool clearOfBoxes(std::span<const ColliderBox> boxes, Vec3 p, double step, double margin) {
    return std::ranges::none_of(boxes, [&](const ColliderBox& box) {
        // With a `step` of 0.024, a top 0.02 above the feet does not block, and an underside 1.9
        // above them leaves room for the 1.84 of the body.
        return p.y < box.y1 - step && p.y + BodyHeight > box.y0 && contains(planOf(box), p.x, p.z, margin);
    });
}

}  // namespace

bool clearOfSiteBuildings(Vec3 point) {
    const int site = siteRectangleAt(point, 0);
    if (site >= 0) {
        const Vec3 local = point - SiteAnchorTable[site].position;
        return clearOfBoxes(siteColliderSet(site).obstacles, local, 0.024, 0.24);
    }
    // Reached only when siteRectangleAt finds no site; the Rain House has a rectangle and boxes of
    // its own.
    return !insideRainHouseRectangle(point) ||
           clearOfBoxes(rainHouseObstacleBoxes(), point - SiteAnchorTable[RainHouse].position, 0.035, 0.233);
}

bool clearOfLodge(Vec3 point) {
    if (!isNearGhat(point)) return true;
    const Vec3 p = worldToGhatLocal(point);
    return std::ranges::none_of(LodgeBoxTable, [&](const ColliderBox& box) {
        return p.y <= box.y1 - 0.014 && box.y0 <= p.y + BodyHeight && contains(planOf(box), p.x, p.z, 0.204);
    });
}

// `skipHead` drops only the probe of headClearance; the box tests still reckon with the full body
// height.
bool isWalkable(Vec3 point, bool skipHead) {
    return (skipHead || headClearance(point)) && clearOfVesselsAndStages(point) &&
           clearOfGreatTreeTrunks(point) && clearOfWindStepsTrees(point) && clearOfLodge(point) &&
           clearOfSiteBuildings(point);
}

bool headClearance(Vec3 point) {
    return segmentHitsPlaceItems(point + 0.514 * WorldUp, point + 1.62 * WorldUp, 0.222) >= 1;
}

bool clearOfGreatTreeTrunks(Vec3 point) {
    if (!isAuthoredWorld()) return true;
    return std::ranges::none_of(greatTreeTable(), [&](const GreatTreeRecord& tree) {
        if (std::abs(point.x - tree.x) >= 12 || std::abs(point.z - tree.z) >= 12) return false;
        const double rise = (point.y - tree.groundY) / tree.height;
        if (rise < -0.39 || rise > 1) return false;
        const Vec3 stem = greatTreeStemPoint(tree, std::clamp(rise + 0.019, 0.0, 0.56));
        // The trunk narrows from 1.39 girths at the ground to 0.79 girths at a share of 0.28 of
        // the height, and 0.217 is kept free around it.
        const double radius = (1.39 - 0.6 * smoothstep01(rise / 0.28)) * greatTreeGirth(tree) + 0.217;
        return horizontalLength(point - stem) < radius;
    });
}

bool clearOfWindStepsTrees(Vec3 point) {
    const Vec3 steps = point - SiteAnchorTable[WindSteps].position;
    if (!isAuthoredWorld() || std::abs(steps.x) > 131 || std::abs(steps.z) > 131) return true;
    return std::ranges::none_of(windStepsTreeList(), [&](const GroveTree& tree) {
        // In metres, while the great trees take a share of the height; here `u` is that share.
        const double rise = point.y - tree.y;
        if (std::abs(point.x - tree.x) > 3 || std::abs(point.z - tree.z) > 3) return false;
        if (rise < -1.91 || rise > tree.height) return false;
        const double u = std::clamp((rise + 0.284) / tree.height, 0.0, 1.0);
        const Vec3 stem = groveTrunkPoint(tree, u);
        const double radius = (1.57 - 0.99 * smoothstep01(u / 0.68)) * groveTrunkRadius(tree) + 0.224;
        return horizontalLength(point - stem) < radius;
    });
}

bool stepAllowed(Vec3 from, Vec3 to) {
    const double rise = std::abs(to.y - from.y);
    if (rise > HighestStep && (insideLodgeFootprint(from) || insideLodgeFootprint(to))) return false;
    if (rise >= HighestStep && (insideRainHouseRectangle(from) || insideRainHouseRectangle(to))) return false;
    // Looked up 0.4 beyond the rectangle, so that a step just over its edge still finds the site
    // being left.
    const int site = siteRectangleAt(to, 0.4);
    if (site < 0 || rise < HighestStep) return true;

    const Vec3 anchor = SiteAnchorTable[site].position;
    const Vec3 a = from - anchor, b = to - anchor;
    // Either end on a deck forbids the step, so nobody climbs or drops over an edge. A stair tread
    // of 0.15 has already passed above.
    return std::ranges::none_of(siteColliderSet(site).decks, [&](const ColliderBox& deck) {
        return contains(planOf(deck), a.x, a.z, 0.27) || contains(planOf(deck), b.x, b.z, 0.27);
    });
}

bool isOnAuthoredWalkSurface(Vec3 point) {
    if (isNearGhat(point)) {
        const Vec3 p = worldToGhatLocal(point);
        if (contains(GhatStair, p.x, p.z) && std::abs(ghatTreadHeight(p.x) - p.y) < 0.013) return true;
    }
    constexpr Rect bridge{-2.37, 2.37, 23, 53};
    const Vec3 camp = point - SiteAnchorTable[FoldCamp].position;
    // The height counts too: by x and z alone, somebody in the water under the bridge would pass
    // for standing on it.
    return isAuthoredWorld() && contains(bridge, camp.x, camp.z) && std::abs(camp.y - FoldCampDeck) < 0.036;
}

bool inWater(Vec3 point) { return waterSignedDistance(point) < 0 && !isOnAuthoredWalkSurface(point); }
