#include "journey/walker.h"

#include <algorithm>
#include <cmath>

#include "foundation/maths.h"
#include "foundation/shaping.h"
#include "journey/rain_wheel.h"
#include "journey/whereabouts.h"
#include "vimana/hall.h"
#include "world/layout/reed_bend.h"
#include "world/layout/sites.h"
#include "world/places/walkable.h"
#include "world/places/ways_up.h"
#include "world/rock/rock_body.h"
#include "world/rock/rock_column.h"
#include "world/surface/surface.h"
#include "world/surface/water_distance.h"

namespace {

constexpr double NearHall = 21;  // metres; farther away the hall is no obstacle

// How fast the player goes, in m/s; who holds Shift runs.
struct Pace {
    double walk, run;
};

// clang-format off
constexpr Pace OutsidePace{4.8,  10};
constexpr Pace LodgePace  {2.77, 4.62};  // at Reed Bend
constexpr Pace HallPace   {3.17, 4.83};
constexpr Pace StairPace  {2.51, 3.79};
// clang-format on
constexpr double BracedPace = 1.37;  // at the lookout's open side, with C
constexpr double LostInAsh = 4.9;    // of the run outside, when ash lies thick on the player

double wrapPi(double angle) { return std::remainder(angle, 2 * Pi); }

double distanceToHall(const JourneyState& journey, Vec3 point) {
    return horizontalLength(point - journey.shipPos);
}

double walkingSpeed(const JourneyState& journey, const ControlInput& input) {
    const auto pace = [&](const Pace& of) { return input.heldShift ? of.run : of.walk; };
    if (journey.place == WalkZone::lookout && input.heldC && toVimanaLocal(journey).x < -2.12)
        return BracedPace;
    if (isStair(journey.place)) return pace(StairPace);
    if (journey.place != WalkZone::outside) return pace(HallPace);
    if (insideLodgeRoom(journey.playerPos)) return pace(LodgePace);
    return input.heldShift ? OutsidePace.run - LostInAsh * ramp(journey.ashLoad, 0.48, 0.49)
                           : OutsidePace.walk;
}

// Bracing at the lookout's open side takes both feet.
bool bracing(JourneyState& journey, const ControlInput& input, double h) {
    if (journey.place != WalkZone::lookout) return false;
    const bool braces = input.heldC && walkerAtDoorBrace(journey), braced = journey.brace > 0;
    journey.brace = std::clamp(journey.brace + (braces ? 1.522 : -2.047) * h, 0.0, 1.0);
    return braces || braced;
}

// A step round the drum, facing it. None while the walker still turns, or when the coil is wound.
Vec3 windingStep(JourneyState& journey, double strafe, double h) {
    if (std::abs(journey.wheelAngle) >= TwoTurns) return {};
    const Vec3 toDrum = RainWheelDrum - journey.playerPos;
    const double bearing = atan2Exact(toDrum.x, toDrum.z);
    journey.yaw += std::clamp(wrapPi(bearing - journey.yaw), -3.31 * h, 3.31 * h);
    journey.pitch += std::clamp(-0.284 - journey.pitch, -1.26 * h, 1.26 * h);
    if (std::abs(wrapPi(bearing - journey.yaw)) > 0.51) return {};

    const double r = horizontalLength(toDrum);
    const double nextR = r + std::clamp(1.691 - r, -1.273 * h, 1.273 * h);
    const double nextBearing = bearing - std::min(2.946 / std::max(r, 1.0), 1.314) * strafe * h;
    return r * directionFromYaw(bearing) - nextR * directionFromYaw(nextBearing);
}

// Along which axes does a refused step slide? Along the hall's beside it, along the world's where sites have
// their walls. False in open country.
bool slideHeading(const JourneyState& journey, double& heading) {
    const Vec3 from = journey.playerPos;
    const bool outside = journey.place == WalkZone::outside, besideHall = distanceToHall(journey, from) <= 20;
    const bool onGrounds = siteRectangleAt(from, 0.4) >= 0 || insideRainHouseRectangle(from);
    heading = outside && (onGrounds || !besideHall) ? 0 : journey.heading;
    return !outside || onGrounds || besideHall || isNearAuthoredSite(from, 28);
}

// The hall's stairs are a pace wide: who walks against the rail beside one is led to it.
bool stepToStair(JourneyState& journey, Vec3 step, double h) {
    if (distanceToHall(journey, journey.playerPos) > NearHall) return false;
    const VimanaPoseFrame frame = vimanaPoseFrame(journey);
    const double length = vectorLength(step);
    const Vec3 way = Vec3{dot(step, frame.right), 0, dot(step, frame.forward)} * (1 / length);
    const Vec3 aside = asideOfStair(journey.place, worldToHall(journey, frame, journey.playerPos), way,
                                    vimanaSupportForWalker(journey));
    const double distance = vectorLength(aside);
    if (distance < 1e-6) return false;
    const Vec3 sidestep = std::min(length / distance, 1.0) * aside;
    return tryWalkerMove(journey, sidestep.x * frame.right + sidestep.z * frame.forward, h);
}

// ... and who walks below a ramp against its side is led along it to its foot, or stands still on the way.
bool stepAlongRamp(JourneyState& journey, Vec3 step, double h) {
    const Vec3 from = journey.playerPos;
    const int place = mooringPlaceWithin(from, 90);
    if (journey.place != WalkZone::outside || place < 0 || place == ReedBend) return false;
    const WayUp ramp = nearestWayUp(place, from);
    const Vec3 run = ramp.top - ramp.foot;  // some end a little aside, but their sides lie along the axes
    const Vec3 up = std::abs(run.x) > std::abs(run.z) ? Vec3{std::copysign(1.0, run.x), 0, 0}
                                                      : Vec3{0, 0, std::copysign(1.0, run.z)};
    const double along = dot(from - ramp.foot, up), aside = dot(from - ramp.foot, rightOf(up));
    const double pace = vectorLength(step), height = walkableHeightAt(ramp.foot + along * up);
    const bool againstSide = std::abs(dot(step, up)) < 0.34 * pace && aside * dot(step, rightOf(up)) < 0;
    if (!againstSide || along <= 0 || along >= dot(run, up) || std::abs(aside) >= 3 || height < from.y + 0.1)
        return false;
    tryWalkerMove(journey, -pace * up, h);
    return true;
}

// Posts, trunks and gates are passed on the side where the way goes on sooner. That is tried out beforehand,
// in the steps that will be taken: each brings the end nearer, and none leads back.
bool stepRoundPost(JourneyState& journey, Vec3 step, double h) {
    Vec3 next = journey.playerPos + step;
    next.y = walkableHeightAt(next);
    if (journey.place != WalkZone::outside || siteRectangleAt(next, 0.4) < 0 || inWater(next)) return false;
    const double pace = vectorLength(step);
    const auto moves = [&](JourneyState& walker, Vec3 way) {
        return tryWalkerMove(walker, way, h) && !walker.drop && walker.place == WalkZone::outside;
    };
    const auto goesOn = [&](JourneyState walker) {
        return moves(walker, step) && moves(walker, 0.3 / pace * step);
    };
    struct Detour {
        double length = 1.2;  // metres: longer ones are left to the player
        Vec3 begin;
    };
    const auto detour = [&](Vec3 aside) {
        Detour way;
        JourneyState walker = journey;
        for (double length = pace; length < way.length; length += pace) {
            if (!moves(walker, std::sqrt(0.5) * (step + aside)) && !moves(walker, aside)) break;
            if (length == pace) way.begin = walker.playerPos;
            if (goesOn(walker)) way.length = length;
        }
        return way;
    };
    const Detour left = detour(-rightOf(step)), right = detour(rightOf(step));
    const Detour& shorter = right.length < left.length ? right : left;
    if (shorter.length == Detour{}.length) return false;
    journey.playerPos = shorter.begin;
    return true;
}

void slideAlongWall(JourneyState& journey, Vec3 step, double h) {
    if (stepToStair(journey, step, h)) return;
    double heading;
    if (!slideHeading(journey, heading)) return;
    const Vec3 ahead = directionFromYaw(heading), side = rightOf(ahead);
    Vec3 first = dot(step, ahead) * ahead, second = dot(step, side) * side;
    if (vectorLength(second) > vectorLength(first)) std::swap(first, second);
    const auto slides = [&](Vec3 part) {
        return vectorLength(part) > 1e-5 && tryWalkerMove(journey, part, h);
    };
    const auto passes = [&](Vec3 way) { return stepRoundPost(journey, way, h); };
    if (!slides(first) && !stepAlongRamp(journey, step, h) && !passes(step) && !passes(first)) slides(second);
}

// Steep ground slows the walker, an edge makes it fall, a wall of earth stops it.
enum class Slope { Walk, Fall, TooSteep };

Slope meetSlope(const JourneyState& journey, Vec3 step, Vec3& to) {
    const Vec3 from = journey.playerPos;
    const double length = horizontalLength(step), drop = from.y - to.y;
    if (length <= 1e-6 || std::abs(drop) <= 0.26 * length) return Slope::Walk;

    constexpr double feeler = 0.58;
    const Vec3 ahead = from + (feeler / length) * step;
    const double rise = walkableHeightAt(ahead) - from.y;
    const bool onFloor = isOnAuthoredWalkSurface(from);
    if ((drop > 0.62 || rise < -0.86) && stepAllowed(from, to) && isWalkable({to.x, from.y, to.z}) &&
        isWalkable({ahead.x, from.y, ahead.z}) && !onFloor)
        return Slope::Fall;
    if (rise > 0.86 && to.y > from.y) return Slope::TooSteep;
    if (std::abs(rise) > 0.186 && distanceToHall(journey, from) > NearHall &&
        1.52 * length > std::abs(drop) && !insideLodgeFootprint(from) && !onFloor) {
        to = from + feeler / std::sqrt(feeler * feeler + rise * rise) * step;
        to.y = walkableHeightAt(to);
    }
    return Slope::Walk;
}

bool refuseStep(JourneyState& journey) {
    if (journey.noteSeconds <= 0) showNote(journey, Note::tooSteep, 1.7);
    return false;
}

// The rules of the world outside. `to` may end up short of the step; a fall counts as a move.
bool stepOutside(JourneyState& journey, Vec3 step, Vec3 to, WalkZone zone, double h) {
    const Vec3 from = journey.playerPos;
    if (insideFoldFootprint(to) && to.y + 1.95 > rockColumnAt(to).ceilingAbove) return false;
    if (journey.place == WalkZone::outside && zone == WalkZone::outside)
        switch (meetSlope(journey, step, to)) {
            case Slope::Fall:
                beginWalkerFall(journey, step);
                return true;
            case Slope::TooSteep:
                return refuseStep(journey);
            case Slope::Walk:
                break;
        }
    if (inWater(to)) return false;
    if (!stepAllowed(from, to)) return refuseStep(journey);
    if (std::abs(from.y - to.y) >= 7 * h + 0.36) return false;
    if (isWalkable(to)) {
        journey.playerPos = to;
        journey.place = zone;
        return true;
    }
    const bool blockedByTree =
        !headClearance(to) || !clearOfGreatTreeTrunks(to) || !clearOfWindStepsTrees(to);
    if (zone == WalkZone::outside && blockedByTree) journey.blockedStepTimer = 1.4;
    return false;
}

}  // namespace

void stepWalker(JourneyState& journey, const ControlInput& input, double h) {
    if (bracing(journey, input, h)) return;

    const Vec3 ahead = directionFromYaw(journey.yaw);
    const Vec3 wish = input.thrustAxis * ahead + input.strafeAxis * rightOf(ahead);
    const double length = vectorLength(wish);
    journey.lastWalkDir = length > 1e-7 ? wish * (1 / std::max(length, 1e-6)) : Vec3{};
    if (length < 1e-7) return;

    Vec3 step =
        wish * (1 / std::max(length, 1e-6) * std::min(length, 1.0) * h * walkingSpeed(journey, input));
    if (journey.winding && input.heldC && input.strafeAxis != 0 && input.thrustAxis == 0) {
        step = windingStep(journey, input.strafeAxis, h);
        if (step == Vec3{}) return;
    }
    const Vec3 from = journey.playerPos;
    const double noteSeconds = journey.noteSeconds;
    if (!tryWalkerMove(journey, step, h)) slideAlongWall(journey, step, h);
    // Who gets past a steep edge doesn't read of it.
    if (journey.note == Note::tooSteep &&
        horizontalLength(journey.playerPos - from) >= 0.5 * vectorLength(step))
        journey.noteSeconds = noteSeconds;
    if (journey.place == WalkZone::sternStair)
        journey.atStairFoot = true;
    else if (journey.atStairFoot)
        journey.atStairFoot = horizontalLength(toVimanaLocal(journey) - Vec3{0, 0, SternStairFoot}) < 0.6;
}

bool tryWalkerMove(JourneyState& journey, Vec3 step, double h) {
    const bool wasOutside = journey.place == WalkZone::outside;
    Vec3 to = journey.playerPos + step;
    if (wasOutside) {
        to.y = walkableHeightAt(to);
        if (distanceToHall(journey, to) >= NearHall)
            return stepOutside(journey, step, to, WalkZone::outside, h);
    }

    const VimanaPoseFrame frame = vimanaPoseFrame(journey);
    const Vec3 local = worldToHall(journey, frame, journey.playerPos);
    Vec3 next = wasOutside ? worldToHall(journey, frame, to)
                           : local + Vec3{dot(step, frame.right), 0, dot(step, frame.forward)};
    if (journey.place == WalkZone::lookout && next.x < -4.12 && inActionBand(next)) {
        beginWalkerFall(journey, step);
        return true;
    }
    const VimanaSupport support = vimanaSupportForWalker(journey);
    WalkZone zone = journey.place;
    if (!advanceWalkZone(zone, local, next, support)) return false;
    // Who has just come down the stern stair and walks past its foot stays ashore.
    if (wasOutside && zone == WalkZone::sternStair && journey.atStairFoot &&
        dot(journey.lastWalkDir, frame.forward) < 0.8)
        return false;

    if (zone != WalkZone::outside) {
        next.y = vimanaZoneFloorHeight(zone, next, support, false);
        to = hallToWorld(journey, frame, next);
        if (!wasOutside) {
            if (zone == WalkZone::lookout) journey.lookoutVisited = true;
            journey.place = zone;
            journey.playerPos = to;
            return true;
        }
    } else if (!wasOutside) {
        to = hallToWorld(journey, frame, next);
        to.y = walkableHeightAt(to);
    }
    return stepOutside(journey, step, to, zone, h);
}

bool findFreeStandingSpot(JourneyState& journey) {
    const Vec3 from = journey.playerPos;
    const VimanaSupport support = vimanaSupportForWalker(journey);
    const VimanaPoseFrame frame = vimanaPoseFrame(journey);
    for (int ring = 1; ring <= 48; ++ring)
        for (int j = 0; j < 32; ++j) {
            Vec3 to = from + 0.125 * ring * directionFromYaw(journey.yaw + j * 2 * Pi / 32);
            to.y = walkableHeightAt(to);
            if (std::abs(to.y - from.y) > 0.26 + 0.076 * ring || waterSignedDistance(to) < 0) continue;
            if (!stepAllowed(from, to) || !isWalkable(to)) continue;
            if (distanceToHall(journey, to) < NearHall &&
                !inHullWalkRegion(journey.place, worldToHall(journey, frame, to), support))
                continue;
            journey.playerPos = to;
            return true;
        }
    return false;
}
