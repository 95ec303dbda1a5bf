// Where the hall's walls, floors and rails hide the walker from a camera behind its shoulder. Hall-local
// points.
#include <algorithm>
#include <cmath>

#include "camera/view_pose.h"
#include "foundation/shaping.h"
#include "journey/whereabouts.h"
#include "vimana/hall.h"

namespace {

bool between(double value, double low, double high) { return low <= value && value <= high; }

bool blockedInLowerRoom(Vec3 p, const VimanaSupport& walked) {
    const double out = std::abs(p.x);
    // Points beyond the room's floor, ceiling or end walls count as blocked.
    if (!between(p.y, 0.7, 2.356) || !between(p.z, -5.296, -1.792)) return true;
    // The after part of the room is narrower.
    if (p.z < -3.746 && out > 2.13) return true;
    if (out <= 3.08) return false;
    // Past the side wall a point is free only within the doorway, and only if the door on its own
    // side is open.
    const bool inDoorway = std::abs(p.z - DoorZ) < 0.54;
    return !inDoorway || !sideDoorOpen(walked, p.x);
}

bool blockedOnInnerStair(WalkZone zone, Vec3 p, const VimanaSupport& support) {
    // The eye must stay 0.305 above the stair's floor at this very point, so the limit climbs with
    // the steps.
    if (p.y < vimanaZoneFloorHeight(zone, p, support, true) + 0.305) return true;
    if (zone == WalkZone::lookoutStair)
        return std::abs(p.x - LookoutStairX) > 0.532 || p.y > 7.68 || (p.z > 2.08 && p.y > 5.078);
    return std::abs(p.x - LowerStairX) > 0.532 || p.y > 4.997 || (p.z < -1.32 && p.y > 2.368);
}

bool blockedOnLookout(Vec3 p) {
    if (!between(p.y, 5.71, 7.816) || !between(p.z, -5.047, 0.215)) return true;
    // On the side of negative x this stretch has no wall, and the limit on width is lifted there.
    const bool openSide = p.x < 0 && p.z > -4.964 && p.z < -3.036;
    return (std::abs(p.x) > 3.034 && !openSide) || (p.x > 0.921 && p.z > -2.71 && p.y < 6.453);
}

bool blockedOnDeck(Vec3 p, const VimanaSupport& support) {
    const double out = std::abs(p.x);
    if (p.z < -7.686) {  // over the stern stair
        // `t` runs from 0 at the foot of the stair to 1 at its full length, and the clamp holds
        // the floor level beyond either end. Halfway, the floor is midway between the stern foot
        // and the main deck, and the eye must be 0.32 above it.
        const double t = std::clamp((p.z - SternStairFoot) / SternStairLength, 0.0, 1.0);
        return p.y < t * (MainDeck - support.sternFoot) + support.sternFoot + 0.32 || out > 0.729 ||
               p.y > 5.024;
    }
    if (out > 3.006 || !between(p.y, 2.993, 5.052) || p.z > 6.94) return true;
    // The lookout stair blocks at any height the deck allows; the rail and the helm can be looked
    // over.
    const bool inLookoutStair = p.z > -2.769 && p.z < 2.82 && std::abs(p.x - LookoutStairX) < 1.03;
    const bool inStairRail = p.z > -2.29 && p.z < 2.73 && std::abs(p.x - LowerStairX) < 1.013 && p.y < 3.821;
    const bool inHelm = p.z > 3.58 && p.z < 6.46 && out < 0.839 && p.y < 4.4;
    return inLookoutStair || inStairRail || inHelm;
}

bool blockedOutside(Vec3 p, const JourneyState& journey, const VimanaSupport& walked) {
    const double out = std::abs(p.x);
    // From outside the body of the hall is solid at every height, so no view passes through it.
    if (out < 3.94 && p.z > -8.45 && p.z < 8.48) return true;
    if (pointInWheelCylinder(p, 0.212, 0)) return true;
    // The stern stair is an obstacle only while the hall is landed with its gangway out.
    if (journey.landed && journey.support.gangway && p.z >= SternStairFoot && p.z < -7.9 && out < 1.16) {
        if (p.y < vimanaZoneFloorHeight(WalkZone::sternStair, p, journey.support, false) + 1.15) return true;
    }
    return sideExitOpen(walked, p.x) && std::abs(p.z - DoorZ) < 1 && out > DoorX && p.y < 1.56;
}

}  // namespace

bool pointBlockedByVimanaHall(const JourneyState& journey, Vec3 point) {
    const Vec3 p = worldToHall(journey, vimanaPoseFrame(journey), point);
    // Outside these bounds nothing of the hall can block, whatever the zone.
    if (!between(std::abs(p.x), 0, 4.93) || !between(p.z, -15.33, 8.64) || !between(p.y, -0.28, 11.38))
        return false;
    // The walker's zone picks the rules, not the point's. A point at height 4 may be free from the
    // deck but is always blocked from the lookout, whose space starts at 5.71.
    switch (journey.place) {
        case WalkZone::lowerRoom:
        case WalkZone::portStair:
        case WalkZone::starboardStair:
            return blockedInLowerRoom(p, vimanaSupportForWalker(journey));
        case WalkZone::lowerStair:
        case WalkZone::lookoutStair:
            return blockedOnInnerStair(journey.place, p, journey.support);
        case WalkZone::lookout:
            return blockedOnLookout(p);
        case WalkZone::outside:
            return blockedOutside(p, journey, vimanaSupportForWalker(journey));
        default:
            return blockedOnDeck(p, journey.support);
    }
}
