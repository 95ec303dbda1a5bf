/*
 * Finds how far a straight camera arm can extend before it meets rock, terrain, water, buildings,
 * trunks or moorings. Each test works on the fraction of the arm still free, and a hit can only
 * shorten it. Boxes are tested by clipping the arm against one pair of planes per axis, trunks by
 * solving for the entry into a circle. probeCameraArm joins these answers with a swept box against
 * rock and ground, then draws the eye back a little from whatever was hit.
 */
#include "camera/clearance.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "foundation/seed.h"
#include "foundation/shaping.h"
#include "world/layout/colliders.h"
#include "world/layout/reed_bend.h"
#include "world/layout/sites.h"
#include "world/places/colliders.h"
#include "world/surface/surface.h"
#include "world/surface/surface_contact.h"
#include "world/vegetation/great_trees.h"
#include "world/vegetation/groves.h"

namespace {

// clipSegmentToSlab adds the first to both sides of a slab; the second is added to trunk radii.
constexpr double BoxMargin = 0.18, TrunkMargin = 0.147;

// Do the spans of the arm reach the box on all axes?
bool armReaches(Vec3 from, Vec3 to, const ColliderBox& box) {
    // This compares bounding spans only, so true may still turn out a miss, while false spares the
    // test of each box.
    return std::min(from.x, to.x) <= box.x1 && std::max(from.x, to.x) >= box.x0 &&
           std::min(from.z, to.z) <= box.z1 && std::max(from.z, to.z) >= box.z0 &&
           std::min(from.y, to.y) <= box.y1 && std::max(from.y, to.y) >= box.y0;
}

// A leaning piece of trunk: a circle that moves from `bottom` to `top`, with height.
struct TrunkPiece {
    // The two heights must differ, because the lean is found by dividing by the height between
    // them.
    Vec3 bottom, top;
    double radius;
};

void armHitsTrunk(double& clear, Vec3 from, Vec3 delta, const TrunkPiece& piece) {
    // Seen along the lean the trunk stands upright.
    const Vec3 axis = piece.top - piece.bottom, lean = axis * (1 / axis.y), start = from - piece.bottom;
    // Subtracting the lean at the point's own height leaves its offset from the trunk's axis,
    // which turns the leaning trunk into a circle round the origin.
    const double x = start.x - start.y * lean.x, z = start.z - start.y * lean.z;
    const double dx = delta.x - delta.y * lean.x, dz = delta.z - delta.y * lean.z;

    // The window ends at the present `clear`, so a trunk beyond an earlier hit changes nothing.
    ArmWindow window{0, clear};
    const double a = dx * dx + dz * dz, c = x * x + z * z - piece.radius * piece.radius;
    // The arm runs along the trunk and a division by `a` would fail. It then hits only if it
    // starts within the circle.
    if (a < 1e-10) {
        if (c > 0) return;
    } else {
        const double b = x * dx + z * dz, discriminant = b * b - a * c;
        if (discriminant < 0) return;
        const double root = std::sqrt(discriminant);
        window.enter = std::max(window.enter, (-b - root) / a);
        window.leave = std::min(window.leave, (-b + root) / a);
    }
    // Height is clipped last. A trunk wholly behind the start has leave below 0 and enter at 0,
    // and drops out here.
    if (clipSegmentToSlab(window, start.y, delta.y, 0, axis.y)) clear = window.enter;
}

// Falls hang in the air before their cliffs, where the arm meets neither rock nor ground.
double armHitsWater(Vec3 from, Vec3 to) {
    const auto isUnderWater = [&](double t) {
        const Vec3 point = from + t * (to - from);
        return point.y < waterSurfaceAt(point);
    };
    // Only the two ends decide. An arm that starts under water or ends in the air keeps its full
    // length.
    if (!isUnderWater(1) || isUnderWater(0)) return 1;
    // `clear` stays at a dry point and `wet` at a wet one. Twelve halvings bring them within
    // 1/4096 of the arm, and the dry side is returned.
    double clear = 0, wet = 1;
    for (int i = 0; i < 12; ++i) {
        const double middle = (clear + wet) / 2;
        (isUnderWater(middle) ? wet : clear) = middle;
    }
    return clear;
}

}  // namespace

bool clipSegmentToSlab(ArmWindow& window, double start, double delta, double low, double high) {
    low -= BoxMargin;
    high += BoxMargin;
    // An arm parallel to the slab cannot be divided by its delta; it passes if its start lies
    // between the grown planes.
    if (std::abs(delta) < 1e-8) return low <= start && start <= high && window.enter <= window.leave;
    // For start 0, delta 10 and a slab from 4 to 6, the grown planes are 3.82 and 6.18 and the
    // window becomes 0.382 to 0.618. Taking the smaller as entry also serves a negative delta.
    const double t1 = (low - start) / delta, t2 = (high - start) / delta;
    window.enter = std::max(window.enter, std::min(t1, t2));
    window.leave = std::min(window.leave, std::max(t1, t2));
    return window.enter <= window.leave;
}

void segmentHitsBoxes(PlaceArm& arm, std::span<const ColliderBox> boxes) {
    for (const ColliderBox& box : boxes) {
        // The window must be fresh for each box, since clipping narrows it even when the box is
        // missed. An arm that starts inside a box gets 0.
        ArmWindow window{0, arm.clear};
        if (clipSegmentToSlab(window, arm.start.x, arm.delta.x, box.x0, box.x1) &&
            clipSegmentToSlab(window, arm.start.z, arm.delta.z, box.z0, box.z1) &&
            clipSegmentToSlab(window, arm.start.y, arm.delta.y, box.y0, box.y1))
            arm.clear = window.enter;
    }
}

double armHitsRainHouseHall(Vec3 from, Vec3 to) {
    const Vec3 anchor = SiteAnchorTable[RainHouse].position;
    PlaceArm arm{1, from - anchor, to - from};
    // The box lists x, z and then y limits; the very low floor leaves only the upper limit to
    // matter in height.
    if (armReaches(arm.start, to - anchor, {-48, 34, -17, 16, -1e9, 7.41}))
        segmentHitsBoxes(arm, rainHouseObstacleBoxes());
    return arm.clear;
}

double armHitsLodgeBoxes(Vec3 from, Vec3 to) {
    if (!isNearGhat(from) && !isNearGhat(to)) return 1;
    const Vec3 start = worldToGhatLocal(from);
    // Taking the difference of two converted points keeps the direction right even if the local
    // frame is turned.
    PlaceArm arm{1, start, worldToGhatLocal(to) - start};
    segmentHitsBoxes(arm, LodgeBoxTable);
    return arm.clear;
}

double armHitsMoorings(Vec3 from, Vec3 to) {
    if (!isAuthoredWorld() || !isNearAuthoredSite(from, 19)) return 1;
    // The boxes with the margins that stages and boats have, less the one that every box is grown by.
    constexpr double side = 0.165 - BoxMargin, below = 0.385 - BoxMargin;
    double clear = 1;
    for (const AuthoredObstacleBox& box : authoredColliderBoxes()) {
        PlaceArm arm{clear, from - box.point, to - from};
        // `side` is -0.015 and `below` 0.205, so after the common growth of 0.18 a box ends up
        // 0.165 wider on each side and reaches 0.385 below its point.
        const ColliderBox grown{-box.halfX - side, box.halfX + side, -box.halfZ - side,
                                box.halfZ + side,  -below,           box.top + side};
        segmentHitsBoxes(arm, {&grown, 1});
        clear = arm.clear;
    }
    return clear;
}

double armHitsPlaceItems(Vec3 from, Vec3 to) {
    if (!isAuthoredWorld()) return 1;
    double clear = segmentHitsPlaceItems(from, to, TrunkMargin);
    const Vec3 delta = to - from;
    const double reach = vectorLength(delta) + 19, plan = delta.x * delta.x + delta.z * delta.z;
    // A vertical arm has no length in plan to divide by, so the great trees are left out for it.
    if (plan < 1e-9) return clear;
    for (const GreatTreeRecord& tree : greatTreeTable()) {
        if (std::abs(from.x - tree.x) >= reach || std::abs(from.z - tree.z) >= reach) continue;
        // The whole tree is judged at the height of the arm's middle, as one circle in plan round
        // the stem at that height.
        const double rise = ((from.y + to.y) / 2 - tree.groundY) / tree.height;
        if (rise < -0.2 || rise > 1) continue;
        const Vec3 gap = from - greatTreeStemPoint(tree, std::clamp(rise, 0.0, 0.71));
        const double radius =
            (1.329 - 0.659 * smoothStep(0, 0.412, rise)) * greatTreeGirth(tree) + TrunkMargin;
        // `nearest` is where the arm's line passes closest to the stem. With a plan length of 4 m,
        // a radius of 1 m and a line through the centre, half the chord is 0.25 of the arm, so a
        // centre at 0.75 gives 0.5. Trees behind the start are skipped.
        const double nearest = -(gap.x * delta.x + gap.z * delta.z) / plan;
        const Vec3 miss = gap + nearest * delta;
        const double half = radius * radius - miss.x * miss.x - miss.z * miss.z;
        if (half >= 0 && nearest >= 0)
            clear = std::min(clear, std::max(nearest - std::sqrt(half / plan), 0.0));
    }
    return clear;
}

double armHitsGroveTrees(Vec3 from, Vec3 to) {
    const Vec3 delta = to - from, steps = from - SiteAnchorTable[WindSteps].position;
    const double reach = vectorLength(delta) + 4;
    double clear = 1;
    if (!isAuthoredWorld() || std::abs(steps.x) >= reach + 128 || std::abs(steps.z) >= reach + 128)
        return clear;
    for (const GroveTree& tree : windStepsTreeList()) {
        if (std::abs(from.x - tree.x) > reach || std::abs(from.z - tree.z) > reach) continue;
        double low = 0;
        // Three straight pieces follow the bend of the trunk. Each keeps the radius of its lower
        // end: factors 1.51, about 1.04 and about 0.59.
        for (const double high : {0.369, 0.721, 0.987}) {
            armHitsTrunk(clear, from, delta,
                         {groveTrunkPoint(tree, low), groveTrunkPoint(tree, high),
                          (1.51 - 1.27 * low) * groveTrunkRadius(tree) + TrunkMargin});
            low = high;
        }
    }
    return clear;
}

double cameraClearance(Vec3 from, Vec3 to) {
    double clear =
        std::min({armHitsRainHouseHall(from, to), armHitsLodgeBoxes(from, to), armHitsPlaceItems(from, to),
                  armHitsMoorings(from, to), armHitsGroveTrees(from, to)});
    if (!isAuthoredWorld()) return clear;
    for (const int site : {1, 2}) {
        const Vec3 anchor = SiteAnchorTable[site].position;
        // Starting from the present `clear` lets a site only shorten the arm.
        PlaceArm arm{clear, from - anchor, to - from};
        if (!armReaches(arm.start, to - anchor, {-38, 47, -51, 78, -7, 9.12})) continue;
        segmentHitsBoxes(arm, siteColliderSet(site).obstacles);
        segmentHitsBoxes(arm, siteColliderSet(site).decks);
        clear = arm.clear;
    }
    return clear;
}

double probeCameraArm(Vec3 from, Vec3 to, bool nearGround) {
    constexpr double halfSize = 0.194, distance = 0.087;
    const std::array<Vec3, 3> axes{{{1, 0, 0}, WorldUp, {0, 0, 1}}};
    const MovingBox probe = makeMovingBox(from, axes, {halfSize, halfSize, halfSize}, to - from);
    RockContact contact = queryRockContacts(probe);
    // The terrain adds to the same contact, so the rock must have been queried first.
    if (nearGround) surfaceTrianglesHitBox(probe.sweepMin, probe.sweepMax, {&probe, 1}, contact);

    double clear = std::min(cameraClearance(from, to), armHitsWater(from, to));
    if (contact.time <= 1) clear = std::min(clear, contact.time);
    if (clear == 1) return 1;
    // The gap of 0.087 m becomes a fraction: on an arm of 8.7 m it takes off 0.01. An arm shorter
    // than the gap comes out as 0 once anything is hit.
    return std::max(clear - distance / std::max(distance, vectorLength(to - from)), 0.0);
}
