/*
 * Answers questions about the player's position from the journey's state without changing it. The
 * spot tests first check the walking zone, then compare hall coordinates with fixed bounds, so
 * they hold wherever the hall stands. Head and floor heights take one of two paths: world surfaces
 * when aboard or outside, otherwise into the hall's frame, onto the zone's floor and back to the
 * world.
 */
#include "journey/whereabouts.h"

#include <algorithm>
#include <cmath>

#include "foundation/seed.h"
#include "foundation/shaping.h"
#include "world/layout/reed_bend.h"
#include "world/layout/sites.h"
#include "world/surface/surface.h"

namespace {

bool walksIn(const JourneyState& journey, WalkZone zone) { return !journey.aboard && journey.place == zone; }

double square(double x) { return x * x; }

// The head glides over the treads of the ghat's stair.
bool onGhatStair(Vec3 point, double& smoothFloor) {
    const Vec3 local = worldToGhatLocal(point);
    if (!insideLodgeRoom(point) || !contains(GhatStair, local.x, local.z)) return false;
    // A straight line through the middle of the treads: 1.5 tread depths in from x1 gives 2,
    // exactly the second tread's height. The clamp keeps the ends level, and smoothFloor is
    // written only on success.
    const double tread = std::clamp((GhatStair.x1 - local.x) / GhatTreadDepth + 0.5, 1.0, 1.0 * GhatTreads);
    smoothFloor = 122.643 - GhatTreadRise * tread;
    return true;
}

}  // namespace

bool atHelmSeat(const JourneyState& journey) {
    if (!walksIn(journey, WalkZone::deck) || journey.transfer.kind != 0) return false;
    if (!journey.landed && !journey.hold) return false;
    const Vec3 p = toVimanaLocal(journey);
    const double aside = std::abs(p.x);
    // Between z 3.661 and 6.46 the middle is left out: at z = 5, x = 1 counts but x = 0.5 does
    // not.
    return aside <= 1.34 && p.z >= 2.46 && (p.z <= 3.661 || p.z >= 6.46 || aside >= 0.861);
}

bool walkerAtDaybed(const JourneyState& journey) {
    if (!walksIn(journey, WalkZone::lowerRoom)) return false;
    const Vec3 p = toVimanaLocal(journey);
    // Distance to a block with rounded reach: x = 2, z = -4.2 is 0.72 and 0.91 m off its edges,
    // and 0.52 + 0.83 stays below 1.66.
    return square(std::max(p.z + 5.11, 0.0)) + square(std::max(std::abs(p.x) - 1.28, 0.0)) < square(1.29);
}

bool walkerAtCoilLocker(const JourneyState& journey) {
    if (!walksIn(journey, WalkZone::lowerRoom)) return false;
    const Vec3 p = toVimanaLocal(journey);
    return p.x < -1.23 && p.z < -3.23;
}

bool walkerAtRepairCorner(const JourneyState& journey) {
    if (!walksIn(journey, WalkZone::lowerRoom)) return false;
    const Vec3 p = toVimanaLocal(journey);
    return p.x > 1.15 && p.z < -3.08;
}

// The areas overlap: x = -1.3, z = -4 is both at the daybed and at the coil locker, and here the
// locker wins.
bool walkerAtDaybedNotCorner(const JourneyState& journey) {
    return walkerAtDaybed(journey) && !walkerAtCoilLocker(journey) && !walkerAtRepairCorner(journey);
}

bool walkerAtDoorBrace(const JourneyState& journey) {
    if (!walksIn(journey, WalkZone::lookout)) return false;
    const Vec3 p = toVimanaLocal(journey);
    return p.x <= -3.046 && inActionBand(p);
}

double leanOut(const JourneyState& journey) { return ramp(journey.brace, 0.235, 0.765); }

int siteIndexAtPlayer(const JourneyState& journey) {
    if (!walksIn(journey, WalkZone::outside) || journey.transfer.kind != 0 || !isAuthoredWorld()) return -1;
    for (std::size_t site = 0; site < SiteAnchorTable.size(); ++site) {
        const Vec3 d = SiteAnchorTable[site].position + SiteAnchorTable[site].bellOffset - journey.playerPos;
        if (std::abs(d.y) < 0.63 && horizontalLength(d) <= 2.47) return static_cast<int>(site);
    }
    return -1;
}

Vec3 playerHeadPosition(const JourneyState& journey) {
    if (journey.transfer.kind != 0) return journey.playerPos + journey.transfer.eyeHeight * WorldUp;
    if (journey.aboard || journey.place == WalkZone::outside) {
        Vec3 feet = journey.playerPos;
        if (double floor; onGhatStair(feet, floor)) feet.y = floor;
        return feet + EyeHeight * WorldUp;
    }
    const VimanaPoseFrame frame = vimanaPoseFrame(journey);
    Vec3 p = worldToHall(journey, frame, journey.playerPos);
    // The floor is looked up before the lean moves p, so leaning past the edge cannot change the
    // height stood on.
    p.y = vimanaZoneFloorHeight(journey.place, p, journey.support, true);
    if (journey.place == WalkZone::lookout && journey.brace > 0) {  // leaning out over the port side
        const double lean = leanOut(journey);
        p.y -= 0.363 * lean;
        p.x += lean * (-4.994 - p.x);
        p.z += 0.82 * lean * (-3.818 - p.z);
    }
    // Eye height is added after the return to world space, so it is measured along the world's
    // vertical whatever the hall's pose.
    return hallToWorld(journey, frame, p) + EyeHeight * WorldUp;
}

double supportHeightUnderPlayer(const JourneyState& journey, Vec3 point) {
    if (journey.aboard || journey.place == WalkZone::outside) return walkableHeightAt(point);
    const VimanaPoseFrame frame = vimanaPoseFrame(journey);
    Vec3 p = worldToHall(journey, frame, point);
    p.y = vimanaZoneFloorHeight(journey.place, p, journey.support, false);
    return hallToWorld(journey, frame, p).y;
}

// Works on a copy, leaving the journey's own support untouched. Support from a landing is ignored
// once the hall is no longer landed, and shutters above 0 count as closed even when shut is false.
VimanaSupport vimanaSupportForWalker(const JourneyState& journey) {
    VimanaSupport support = journey.landed ? journey.support : VimanaSupport{};
    if (journey.hold) support.found = true;
    support.shuttered = journey.shut || journey.shutters > 0;
    return support;
}
