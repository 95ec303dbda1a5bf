/*
 * Finds what the hall's hull runs into and books the cost of a hard impact. Buildings, boats and
 * trees are tested in plan, against a turned rectangle or the distance from it, together with a
 * span of heights that the roll widens. Rock and terrain are met by two solid boxes swept along
 * the motion in the full pose of the hall. Coarse range checks come before the exact shapes, so
 * their limits have to grow with the shapes they guard. Of these functions only hardContact
 * changes the journey.
 */
#include "journey/hull_contacts.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <span>

#include "foundation/maths.h"
#include "foundation/seed.h"
#include "journey/boats.h"
#include "vimana/hall.h"
#include "world/layout/colliders.h"
#include "world/layout/reed_bend.h"
#include "world/layout/sites.h"
#include "world/places/colliders.h"
#include "world/surface/surface.h"
#include "world/surface/surface_contact.h"
#include "world/vegetation/great_trees.h"
#include "world/vegetation/groves.h"

namespace {

// How far a rolled hull reaches below its origin and above its roof.
double rollReach(double bank, double halfWidth) { return halfWidth * std::abs(sinExact(bank)); }

// The hull seen from above, as buildings meet it.
TurnedRectangle hullPlan(Vec3 centre, double heading) {
    const Vec3 ahead = directionFromYaw(heading);
    return {centre, ahead, rightOf(ahead), 8.43, 4.23};
}

struct HeightSpan {
    double low, high;
};

bool hitsBoxes(std::span<const ColliderBox> boxes, const TurnedRectangle& hull, HeightSpan span) {
    return std::ranges::any_of(boxes, [&](const ColliderBox& box) {
        // Heights that just meet count as a hit, while boxesOverlap wants a real overlap in plan.
        return span.low <= box.y1 && box.y0 <= span.high && boxesOverlap(planOf(box), hull);
    });
}

bool hitsVesselsAndStages(Vec3 position, double heading, double bank) {
    if (!isNearAuthoredSite(position, 17)) return false;
    const double reach = rollReach(bank, 4.21);
    return std::ranges::any_of(authoredColliderBoxes(), [&](const AuthoredObstacleBox& box) {
        // Each box lies along the world axes about its own point, so the hull is moved into the
        // box's frame and keeps its heading.
        const Vec3 d = position - box.point;
        return d.y <= box.top + reach + 0.027 && d.y >= -11.65 - reach &&
               boxesOverlap({-box.halfX, box.halfX, -box.halfZ, box.halfZ}, hullPlan(d, heading));
    });
}

bool hitsLodge(Vec3 position, double heading, double bank) {
    if (!isNearGhat(position) || position.y < 103.57 || position.y > 136.47) return false;
    // The lodge's boxes are in the ghat's turned frame, so the position and the heading must both
    // be turned into it.
    const Vec3 local = worldToGhatLocal(position);
    const double reach = rollReach(bank, 4.22);
    return hitsBoxes(LodgeBoxTable, hullPlan(local, heading - GhatYaw),
                     {local.y - reach - 0.03, local.y + HullHeight + 0.046 + reach});
}

bool hitsSiteBuildings(Vec3 position, double heading, double bank) {
    const int site = siteRectangleAt(position, 12);
    if (site < 0) return false;
    // Site boxes are only shifted from the world, not turned, so the heading goes in unchanged.
    const Vec3 local = position - SiteAnchorTable[site].position;
    const double reach = rollReach(bank, 4.21);
    if (local.y > 9.16 + reach || local.y < -16.36 - reach) return false;
    const TurnedRectangle hull = hullPlan(local, heading);
    const HeightSpan span{local.y - reach - 0.027, local.y + HullHeight + 0.04 + reach};
    const SiteColliderSet& set = siteColliderSet(site);
    return hitsBoxes(set.obstacles, hull, span) || hitsBoxes(set.decks, hull, span);
}

// Trees are round: their distance from the hull in plan counts.
struct HullOutline {
    Vec3 position, ahead;

    bool touches(Vec3 point, double radius) const {
        const Vec3 d = point - position;
        // Each excess is 0 within the hull's extent, which leaves the distance to the nearest edge
        // or corner. A point 10.41 m ahead and 5.71 m to the side is 2 and 1.5 m beyond, thus 2.5
        // m away.
        const double along = std::max(std::abs(dot(d, ahead)) - 8.41, 0.0);
        const double across = std::max(std::abs(dot(d, rightOf(ahead))) - 4.21, 0.0);
        return std::sqrt(along * along + across * across) < radius;
    }
};

bool hitsGreatTree(const GreatTreeRecord& tree, const HullOutline& hull, HeightSpan span) {
    if (tree.groundY - 2 > span.high || span.low > tree.groundY + 1.04 * tree.height) return false;
    // Heights become fractions of the stem, held to 0..0.73. For a tree 40 m high on ground at
    // 100, a hull from 110 to 121 gives 0.25 and 0.525, and the stem is tried at both and midway
    // between them.
    const auto fractionAt = [&](double y) { return std::clamp((y - tree.groundY) / tree.height, 0.0, 0.73); };
    const double low = fractionAt(span.low), high = fractionAt(span.high), girth = greatTreeGirth(tree);
    if (hull.touches(greatTreeStemPoint(tree, low), 1.19 * girth) ||
        hull.touches(greatTreeStemPoint(tree, (low + high) / 2), girth) ||
        hull.touches(greatTreeStemPoint(tree, high), 0.94 * girth))
        return true;
    // A hull whose top stays below about a quarter of the tree is tested against the stem alone.
    if (high < 0.253) return false;

    for (int limb = 0; limb < 9; ++limb)
        for (const double fraction : {0.38, 0.69, 0.94}) {
            const Vec3 point = greatTreeLimbPoint(tree, limb, fraction);
            // Limbs thin outwards, from 0.538 of the girth at the first sample to 0.314 at the
            // last. `touches` looks at the plan only, so the height of each sample is compared
            // separately.
            const double radius = (0.69 - 0.4 * fraction) * girth;
            if (point.y + radius < span.low || point.y - radius > span.high) continue;
            if (hull.touches(point, radius)) return true;
        }
    return false;
}

}  // namespace

// Separating axes: the two overlap unless a gap shows along x, z or one of the turned rectangle's
// own axes, which must be unit vectors. On each axis the summed half extents must exceed the
// distance of the centres, so touching edges do not count. With a hull along z, half width 4.23,
// and a box of half width 2, the x test passes while the centres are less than 6.23 m apart.
bool boxesOverlap(const Rect& rect, const TurnedRectangle& turned) {
    const auto& [centre, a, b, halfA, halfB] = turned;
    const double halfX = (rect.x1 - rect.x0) / 2, halfZ = (rect.z1 - rect.z0) / 2;
    const double dx = centre.x - (rect.x0 + rect.x1) / 2, dz = centre.z - (rect.z0 + rect.z1) / 2;
    return std::abs(a.x) * halfA + halfX + std::abs(b.x) * halfB > std::abs(dx) &&
           std::abs(a.z) * halfA + halfZ + std::abs(b.z) * halfB > std::abs(dz) &&
           halfX * std::abs(a.x) + halfZ * std::abs(a.z) + halfA > std::abs(dx * a.x + dz * a.z) &&
           halfX * std::abs(b.x) + halfZ * std::abs(b.z) + halfB > std::abs(dx * b.x + dz * b.z);
}

bool hullHitsGreatTrees(Vec3 position, double heading, double bank) {
    const double reach = rollReach(bank, 4.2);
    const HullOutline hull{position, directionFromYaw(heading)};
    return std::ranges::any_of(greatTreeTable(), [&](const GreatTreeRecord& tree) {
        // A cheap cut on each axis before the stem and limbs are worked out; a tree that reached
        // farther than this would be missed.
        return std::abs(position.x - tree.x) <= 47 && std::abs(position.z - tree.z) <= 47 &&
               hitsGreatTree(tree, hull, {position.y - reach, position.y + HullHeight + reach});
    });
}

bool hullHitsWindStepsGrove(Vec3 position, double heading, double bank) {
    const Vec3 steps = position - SiteAnchorTable[WindSteps].position;
    if (std::abs(steps.x) >= 144 || std::abs(steps.z) >= 144) return false;
    const double reach = rollReach(bank, 4.22);
    const HullOutline hull{position, directionFromYaw(heading)};
    return std::ranges::any_of(windStepsTreeList(), [&](const GroveTree& tree) {
        if (std::abs(position.x - tree.x) > 16 || std::abs(position.z - tree.z) > 16) return false;
        // Heights above the foot of the tree, which the clamps below turn into fractions of its
        // trunk.
        const double low = position.y - tree.y - reach, high = position.y - tree.y + HullHeight + reach;
        if (tree.height < low || high < -1) return false;
        const double u0 = std::clamp(low / tree.height, 0.0, 1.0);
        const double u2 = std::clamp(high / tree.height, 0.0, 1.0);
        return std::ranges::any_of(std::array{u0, (u0 + u2) / 2, u2}, [&](double u) {
            // The allowance shrinks with height: a trunk radius of 0.25 gives 0.429 m at the foot
            // and 0.294 m halfway up.
            return hull.touches(groveTrunkPoint(tree, u), (1.46 - 1.08 * u) * groveTrunkRadius(tree) + 0.064);
        });
    });
}

bool hullHitsHallStructures(Vec3 position, double heading, double bank) {
    constexpr Rect platform{-45.7, -22.25, -8.15, 8.3};
    const Vec3 local = position - SiteAnchorTable[RainHouse].position;
    const double reach = rollReach(bank, 4.21);
    if (local.x < -56 || local.x > 44 || std::abs(local.z) > 29) return false;
    if (local.y > 7.41 + reach || local.y < -13.04 - reach) return false;
    const TurnedRectangle hull = hullPlan(local, heading);
    return hitsBoxes(rainHouseObstacleBoxes(), hull,
                     {local.y - reach - 0.027, local.y + HullHeight + 0.04 + reach}) ||
           (local.y < reach + 0.74 && boxesOverlap(platform, hull));
}

bool hullCollides(Vec3 position, double heading, double bank) {
    // Outside the authored world the Rain House is the only structure tested.
    if (!isAuthoredWorld()) return hullHitsHallStructures(position, heading, bank);
    return hitsVesselsAndStages(position, heading, bank) || hullHitsGreatTrees(position, heading, bank) ||
           hullHitsWindStepsGrove(position, heading, bank) ||
           hullHitsHallStructures(position, heading, bank) || hitsLodge(position, heading, bank) ||
           hitsSiteBuildings(position, heading, bank);
}

bool hullHitsBoats(Vec3 position, double heading, double bank, double watch) {
    struct Hull {
        double halfWidth, halfLength, height;
    };
    // Indexed by the same number that scheduledMoverPose takes, so the order matters.
    static constexpr Hull boats[] = {{1.72, 4.16, 4.39}, {1.51, 3.63, 3.76}};
    if (!isAuthoredWorld()) return false;
    const double reach = rollReach(bank, 4.21);
    for (int boat = 0; boat < 2; ++boat) {
        const BoatPose pose = scheduledMoverPose(boat, watch, position);
        const auto& [halfWidth, halfLength, height] = boats[boat];
        const Vec3 d = position - pose.position;
        if (std::abs(d.x) > 16 || std::abs(d.z) > 16) continue;
        if (d.y < -HullHeight - reach || d.y > height + reach) continue;
        const Vec3 boatAhead = directionFromYaw(pose.heading);
        // The hall is brought into the boat's frame, where the boat is a plain rectangle with its
        // length along z; the heading becomes the difference of the two.
        const Vec3 local{dot(d, rightOf(boatAhead)), 0, dot(d, boatAhead)};
        const Vec3 ahead = directionFromYaw(heading - pose.heading);
        if (boxesOverlap({-halfWidth, halfWidth, -halfLength, halfLength},
                         {local, ahead, rightOf(ahead), 8.21, 4.05}))
            return true;
    }
    return false;
}

bool hullInFalls(Vec3 position, double heading) {
    const Vec3 ahead = directionFromYaw(heading), side = rightOf(ahead);
    // Nine points, at the stern, middle and bow on both sides and the centre line; water above the
    // roof at one of them is enough.
    for (const double along : {-8.42, 0.0, 8.42})
        for (const double across : {-4.22, 0.0, 4.22})
            if (waterSurfaceAt(position + along * ahead + across * side) > position.y + HullHeight)
                return true;
    return false;
}

namespace {

// The hull proper and the keel below it, as rock and terrain meet them: half sizes across, up and along.
struct HullBox {
    Vec3 half;
    double height;  // of the centre
};
// The hull box spans 0.413 to 11.258 m above the origin and the keel 0 to 0.478, so they overlap
// by 0.065 m and leave no gap between them.
constexpr HullBox Hull{{4.221, 5.4225, 8.421}, 5.8355}, Keel{{2.552, 0.239, 5.929}, 0.239};

MovingBox movingHullBox(const HullBox& box, Vec3 origin, Vec3 motion, const VimanaPoseFrame& frame) {
    // The centre is raised along the hall's own up axis, so a tilted or banked hall carries both
    // boxes with it.
    return makeMovingBox(origin + frame.offset + box.height * frame.up,
                         {frame.right, frame.up, frame.forward}, box.half, motion);
}

}  // namespace

RockContact sweepHullAgainstRock(Vec3 origin, Vec3 motion, const VimanaPoseFrame& frame, bool nearGround,
                                 bool pinned) {
    const MovingBox boxes[] = {movingHullBox(Hull, origin, motion, frame),
                               movingHullBox(Keel, origin, motion, frame)};
    const auto& [hull, keel] = boxes;
    RockContact contact = queryRockContacts(hull);
    // With the hull already in rock there is no first contact to look for, so neither keel nor
    // terrain is asked.
    if (contact.overlapping) return contact;
    if (!pinned)
        if (const RockContact below = queryRockContacts(keel); below.time < contact.time) contact = below;
    if (!nearGround) return contact;

    const auto lowest = [](Vec3 a, Vec3 b) {
        return Vec3{std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)};
    };
    // Negating both corners and the result makes `lowest` yield the highest corner. The bounds
    // take in both sweeps, but a pinned hall offers only its hull box to the triangles.
    surfaceTrianglesHitBox(lowest(hull.sweepMin, keel.sweepMin), -lowest(-hull.sweepMax, -keel.sweepMax),
                           std::span(boxes).first(pinned ? 1 : 2), contact);
    return contact;
}

bool hullOverlapsRock(Vec3 position, const VimanaPoseFrame& frame) {
    // No motion, and no keel, which may rest on rock.
    return queryRockContacts(movingHullBox(Hull, position, {}, frame)).overlapping;
}

void hardContact(JourneyState& journey, double impact, Note note) {
    constexpr double harmless = 4.25;
    if (journey.damageCooldown > 0 || journey.emergencyTimer > 0 || journey.landed || impact < harmless)
        return;
    // An impact of 14.25 m/s gives 10 * 1.24 + 9 = 21.4, cut to 21 percent; the weakest one that
    // counts costs 9.
    const int damage = static_cast<int>(std::clamp((impact - harmless) * 1.24 + 9, 9.0, 100.0));
    journey.shake = 1.25;
    journey.hull = std::max(journey.hull - damage, 0);
    journey.damageCooldown = 1.65;
    showNote(journey, note, 4.4);
    // The hall is wrecked by one impact of 53 m/s or more, or once less than 19 percent is left.
    // The hull is then held to 18 at most, and the note of the tow replaces the caller's.
    if (impact < 53 && journey.hull >= 19) return;

    journey.hull = std::min(journey.hull, 18);
    journey.emergencyTimer = 2.8;
    journey.emergency = true;
    journey.hold = false;
    journey.shipVel = {};
    showNote(journey, Note::towIsComing, 3.2);
}
