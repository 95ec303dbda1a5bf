/*
 * Decides where someone on foot can stand in and around the hall, which zone they are in and how
 * high its floor is. Positions are in the hall's own frame, with x to starboard and z towards the
 * bow. The zone has to be remembered from step to step because floors lie above each other: x = 0,
 * z = -3 is walkable in the lower room, on the deck and on the lookout. A step first moves the
 * zone across a threshold and is then tested against the region of the new zone, while
 * VimanaSupport tells which ways in are open.
 */
#include "journey/hall_zones.h"

#include <algorithm>
#include <cmath>

#include "foundation/shaping.h"
#include "vimana/hall.h"

namespace {

bool onDoorLine(Vec3 p) { return std::abs(p.z - DoorZ) <= DoorwayHalfWidth; }
bool onGangwayLine(Vec3 p) { return std::abs(p.x) <= GangwayHalfWidth; }

WalkZone sideStair(Vec3 p) { return p.x < 0 ? WalkZone::portStair : WalkZone::starboardStair; }

// A lowered stair is an obstacle to someone who stays outside. The way up is through its foot,
// where nextZone changes the zone before this test is made.
bool clearOfHall(Vec3 p, const VimanaSupport& support) {
    if (insideVimanaFootprint(p) || pointInWheelCylinder(p, 0.28, 1.87)) return false;
    if (support.gangway && p.z >= SternStairFoot && p.z <= -7.917 && std::abs(p.x) < 1.21) return false;
    const double out = std::abs(p.x);
    return !(sideExitOpen(support, p.x) && out >= 3.426 && out <= SideStairFoot &&
             std::abs(p.z - DoorZ) < 1.01);
}

bool onDeck(Vec3 p, const VimanaSupport& support) {
    if (p.z < -8.001 || p.z > 6.893) return false;
    if (p.z < -7.436) return support.gangway && onGangwayLine(p);
    // Narrows in two stages towards the bow, from 2.825 to no less than 1.515.
    const double halfWidth = 2.825 - 0.35 * ramp(p.z, 3.4, 1.8) - 0.96 * ramp(p.z, 5.2, 2.01);
    if (std::abs(p.x) > halfWidth) return false;

    // Both stair openings are closed to the deck except for a narrow strip at their heads. It must
    // stay walkable, as nextZone lets a walker onto these stairs only from there.
    const bool atStairHeads = p.z >= 2.559;
    if (std::abs(p.x - LowerStairX) < 1.111 && p.z > -2.416 && p.z < 2.874)
        return atStairHeads && onLowerStairLine(p);
    if (std::abs(p.x - LookoutStairX) < 1.067 && p.z > -2.95 && p.z < 2.87)
        return atStairHeads && onLookoutStairLine(p);
    const bool abreastOfHelm = p.z > 3.61 && p.z < 6.46;
    return !abreastOfHelm || std::abs(p.x) >= 0.865;
}

bool inLowerRoom(Vec3 p, const VimanaSupport& support) {
    if (p.z < -5.215 || p.z > -1.599) return false;
    // The last stretch towards the bow is just the foot of the stair.
    if (p.z > -1.949 && !onLowerStairLine(p)) return false;
    const double out = std::abs(p.x);
    if (out > LowerRoomHalfWidth) return out <= 3.461 && sideDoorOpen(support, p.x) && onDoorLine(p);
    const bool daybed = p.z < -4.784 && out < 1.595;
    const bool bench = p.x > 1.948 && p.z < -3.589, locker = p.x < -2.207 && p.z < -3.676;
    return !daybed && !bench && !locker;
}

// The caller passes `out` with the sign of its side, so a point on the other side of the hall is
// negative and fails.
bool onSideStair(Vec3 p, double out, bool open, const VimanaSupport& support) {
    return !support.shuttered && open && onDoorLine(p) && out >= 3.459 && out <= 4.751;
}

bool onLookout(Vec3 p) {
    if (p.z < -5.07 || p.z > 0.253 || p.x > 2.92) return false;
    // Beyond the port edge there is floor only within the action band, as far as x = -4.12.
    if (p.x < -2.904 && (!inActionBand(p) || p.x < -4.12)) return false;
    if (p.z > -2.848 && p.x > 0.865) return p.z <= -2.539 && onLookoutStairLine(p);
    return !(p.x < -2.69 && std::abs(p.z + 1.17) < 0.47);
}

// Moves on by one zone at most, so a long step can't pass through a whole stair. The sides of a
// stair need no test here: the zone stays and inHullWalkRegion refuses the point.
WalkZone nextZone(WalkZone zone, Vec3 from, Vec3 to, const VimanaSupport& support) {
    const bool throughStairHead = from.z >= 2.559 && to.z < InnerStairsZ;
    const double out = std::abs(to.x);
    switch (zone) {
        case WalkZone::outside:
            // Both points count: the walker must come from behind the foot and land just past it.
            // From z = -15.19 that leaves a step of less than 0.23 m; a longer one stays outside
            // and meets the stair as an obstacle.
            if (support.gangway && onGangwayLine(to) && to.z >= SternStairFoot && to.z < -14.959 &&
                from.z <= -15.19)
                return WalkZone::sternStair;
            // The start is measured towards the side of the target, so coming from the other side
            // gives a negative distance and fails.
            if (sideDoorOpen(support, to.x) && onDoorLine(to) && out > 4.55 && out <= SideStairFoot &&
                (to.x < 0 ? -from.x : from.x) >= 4.74)
                return sideStair(to);
            return zone;
        case WalkZone::sternStair:
            return to.z < SternStairFoot ? WalkZone::outside : to.z >= SternStairHead ? WalkZone::deck : zone;
        case WalkZone::deck:
            if (to.z < SternStairHead && support.gangway && onGangwayLine(to)) return WalkZone::sternStair;
            if (throughStairHead && onLowerStairLine(to)) return WalkZone::lowerStair;
            if (throughStairHead && onLookoutStairLine(to)) return WalkZone::lookoutStair;
            return zone;
        case WalkZone::lowerStair:
            return to.z <= LowerStairFoot ? WalkZone::lowerRoom
                   : to.z >= InnerStairsZ ? WalkZone::deck
                                          : zone;
        case WalkZone::lowerRoom:
            if (to.z > LowerStairFoot && onLowerStairLine(to)) return WalkZone::lowerStair;
            return out > DoorX && onDoorLine(to) ? sideStair(to) : zone;
        case WalkZone::portStair:
        case WalkZone::starboardStair:
            return out > SideStairFoot ? WalkZone::outside : out <= DoorX ? WalkZone::lowerRoom : zone;
        case WalkZone::lookoutStair:
            return to.z >= InnerStairsZ       ? WalkZone::deck
                   : to.z <= LookoutStairHead ? WalkZone::lookout
                                              : zone;
        case WalkZone::lookout:
            return from.z <= -2.539 && to.z > LookoutStairHead && onLookoutStairLine(to)
                       ? WalkZone::lookoutStair
                       : zone;
        default:
            return zone;
    }
}

}  // namespace

// A new stair zone also needs its cases in nextZone and the two functions below, whose defaults
// give it a floor far down and no walkable region.
bool isStair(WalkZone zone) {
    switch (zone) {
        case WalkZone::sternStair:
        case WalkZone::lowerStair:
        case WalkZone::portStair:
        case WalkZone::starboardStair:
        case WalkZone::lookoutStair:
            return true;
        default:
            return false;
    }
}

double vimanaZoneFloorHeight(WalkZone zone, Vec3 p, const VimanaSupport& support, bool smooth) {
    // Runs from 0 at the foot to 1 at the door, alike on both sides.
    const double up = (SideStairFoot - std::abs(p.x)) / (SideStairFoot - DoorX);  // a side stair
    switch (zone) {
        case WalkZone::outside:
            return p.y;
        case WalkZone::sternStair:
            // The outer stairs start at heights taken from the support, as each foot may meet the
            // ground at a different level.
            return quantisedLerp(support.sternFoot, MainDeck, (p.z - SternStairFoot) / SternStairLength,
                                 SternStairSteps, smooth);
        case WalkZone::deck:
            return vimanaDeckFloorHeight(p.x, p.z);
        case WalkZone::lowerStair:
            return quantisedLerp(HoldFloor, MainDeck,
                                 (p.z - LowerStairFoot) / (InnerStairsZ - LowerStairFoot), LowerStairSteps,
                                 smooth);
        case WalkZone::lowerRoom:
            return HoldFloor;
        case WalkZone::portStair:
            return quantisedLerp(support.portFoot, HoldFloor, up, SideStairSteps, smooth);
        case WalkZone::starboardStair:
            return quantisedLerp(support.starboardFoot, HoldFloor, up, SideStairSteps, smooth);
        case WalkZone::lookoutStair:
            // Counted from the bow end, because this stair rises towards the stern while the
            // others along the hall rise towards the bow.
            return quantisedLerp(MainDeck, UpperDeck,
                                 (InnerStairsZ - p.z) / (InnerStairsZ - LookoutStairHead), LookoutStairSteps,
                                 smooth);
        case WalkZone::lookout:
            return UpperDeck;
        default:
            return -100000;
    }
}

bool inHullWalkRegion(WalkZone zone, Vec3 p, const VimanaSupport& support) {
    if (zone == WalkZone::outside) return clearOfHall(p, support);
    // Without support under the hall, only the ground outside can be walked.
    if (!support.found) return false;
    switch (zone) {
        case WalkZone::sternStair:
            // Neighbouring regions overlap by 2 mm: this one ends at -7.999 and the deck begins at
            // -8.001. A walker right on a threshold is thus accepted in either zone.
            return support.gangway && p.z >= -15.201 && p.z <= -7.999 && onGangwayLine(p);
        case WalkZone::deck:
            return onDeck(p, support);
        case WalkZone::lowerStair:
            return onLowerStairLine(p) && p.z >= -1.601 && p.z <= 2.561;
        case WalkZone::lowerRoom:
            return inLowerRoom(p, support);
        case WalkZone::portStair:
            return onSideStair(p, -p.x, support.port, support);
        case WalkZone::starboardStair:
            return onSideStair(p, p.x, support.starboard, support);
        case WalkZone::lookoutStair:
            return onLookoutStairLine(p) && p.z >= -2.541 && p.z <= 2.561;
        case WalkZone::lookout:
            return onLookout(p);
        default:
            return false;
    }
}

// Not the doors of the lower room: who looks for the stair there must not end up ashore.
Vec3 asideOfStair(WalkZone zone, Vec3 p, Vec3 way, const VimanaSupport& support) {
    // A stair mouth: the zone it is entered from, its middle, and the direction that leads into
    // it.
    struct Stair {
        WalkZone zone;
        double x, z;
        Vec3 through;
        bool open = true;
    };
    constexpr Vec3 bow{0, 0, 1}, port{-1, 0, 0};
    const bool portDoor = sideDoorOpen(support, -1), starboardDoor = sideDoorOpen(support, 1);
    const Stair stairs[] = {{WalkZone::deck, LowerStairX, 2.87, -bow},
                            {WalkZone::deck, LookoutStairX, 2.87, -bow},
                            {WalkZone::deck, 0, -7.44, -bow, support.gangway},
                            {WalkZone::lookout, LookoutStairX, -2.85, bow},
                            {WalkZone::lowerRoom, LowerStairX, -1.95, bow},
                            {WalkZone::outside, 0, SternStairFoot, bow, support.gangway},
                            {WalkZone::outside, -SideStairFoot, DoorZ, -port, portDoor},
                            {WalkZone::outside, SideStairFoot, DoorZ, port, starboardDoor}};
    // Returns the sideways way to the middle of the first open mouth that fits, or zero if there
    // is none. `way` should have length 1, so that 0.94 means within about 20 degrees. Standing at
    // x = 0.8, 0.1 m short of the stern stair and facing the bow, gives -0.8 along x.
    for (const Stair& stair : stairs) {
        const Vec3 to = Vec3{stair.x - p.x, 0, stair.z - p.z};
        const double ahead = dot(to, stair.through);
        const Vec3 aside = to - ahead * stair.through;
        if (stair.open && stair.zone == zone && dot(way, stair.through) > 0.94 && std::abs(ahead) < 0.25 &&
            vectorLength(aside) < 1.25)
            return aside;
    }
    return {};
}

bool insideVimanaFootprint(Vec3 p) {
    // Squared, so the sides draw in slowly at first: the half width is 3.87 up to z = 3.4, 3.5 at
    // 5.785 and 2.39 at the bow.
    const double c = std::clamp((p.z - 3.4) / 4.77, 0.0, 1.0);
    return p.y >= -2.02 && p.y <= HullHeight && std::abs(p.z) < 8.28 && std::abs(p.x) < 3.87 - 1.48 * c * c;
}

bool onLowerStairLine(Vec3 p) { return std::abs(p.x - LowerStairX) <= 0.423; }
bool onLookoutStairLine(Vec3 p) { return std::abs(p.x - LookoutStairX) <= 0.39; }
bool inActionBand(Vec3 p) { return p.z > ActionBandStern && p.z < ActionBandBow; }

bool advanceWalkZone(WalkZone& zone, Vec3 local, Vec3 next, const VimanaSupport& support) {
    // The zone is written even if the result is false, so a caller that refuses the step must put
    // the old one back.
    zone = nextZone(zone, local, next, support);
    return inHullWalkRegion(zone, next, support);
}
