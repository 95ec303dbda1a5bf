/*
 * Plays a walker or pilot by feeding control input to the real journey tick and watching what
 * comes of it. Two kinds of walk rest on this: walkToPoint turns the player towards a world
 * position, while steerPlayerToPoint keeps the view and moves to a place in the hall's own frame.
 * Deck routes string such places together, and leaveHall and boardHall add the seat at one end. A
 * walk that fails leaves the journey where it stopped, so a caller can't go on as if nothing had
 * moved.
 */
#include "verify/scripted_walks.h"

#include <algorithm>
#include <cmath>

#include "foundation/maths.h"
#include "journey/tick.h"
#include "journey/whereabouts.h"
#include "vimana/hall.h"
#include "world/layout/rain_house.h"
#include "world/surface/surface.h"
#include "world/surface/water_distance.h"

namespace {

void tickOnce(JourneyState& journey, ControlInput input) { tickJourney(journey, input, ScriptTick); }

// Visits the places in the order given and stops at the first one that can't be reached.
bool walkThrough(JourneyState& journey, std::initializer_list<PlanPoint> places) {
    return std::ranges::all_of(places, [&](PlanPoint p) { return steerPlayerToPoint(journey, p.x, p.z); });
}

bool inLowerRoom(const JourneyState& journey) {
    return !journey.aboard && journey.place == WalkZone::lowerRoom && !atHelmSeat(journey);
}

}  // namespace

void runScriptedTicks(JourneyState& journey, const ControlInput& held, int count, int& sunk) {
    for (int i = 0; i < count; ++i) {
        tickOnce(journey, held);
        const double surface = topSurfaceHeightAt(journey.playerPos);
        // A height that isn't finite counts as a failure too, since a comparison with NaN would be
        // false and let it pass. Up to 5 mm below the surface is tolerated.
        if (!std::isfinite(surface) || surface > journey.playerPos.y + 0.005) ++sunk;
    }
}

void holdControls(JourneyState& journey, const ControlInput& held, int ticks) {
    for (int i = 0; i < ticks; ++i) tickOnce(journey, held);
}

bool walkToPoint(RiverWalk& walk, Vec3 target, double within, int ticks) {
    JourneyState& journey = walk.journey;
    const auto distance = [&] { return horizontalLength(target - journey.playerPos); };
    for (int i = 0; i < ticks && distance() > within; ++i) {
        const Vec3 from = journey.playerPos, way = target - from;
        // Full thrust beyond 0.08 m, then in proportion: 0.04 m left gives 0.5, which keeps the
        // walker from overshooting. The yaw input is the difference to the wanted direction, so
        // the player faces the target anew each tick.
        tickOnce(journey, {.thrustAxis = std::min(distance() / 0.08, 1.0),
                           .lookYaw = atan2Exact(way.x, way.z) - journey.yaw});
        const Vec3 step = journey.playerPos - from;
        ++walk.ticks;
        // A tick without horizontal movement means something is in the way. It is counted in ticks
        // but adds nothing to the other measures.
        if (horizontalLength(step) < 1e-6) return false;
        walk.maxStep = std::max(walk.maxStep, std::abs(step.y));
        walk.metres += horizontalLength(step);
        walk.minDry = std::min(walk.minDry, waterSignedDistance(journey.playerPos));
    }
    // The loop may also have ended because the ticks ran out, so the distance decides.
    return distance() <= within;
}

bool pressUseAndSettle(JourneyState& journey) {
    const bool wasSeated = journey.aboard;
    tickOnce(journey, {.pressedE = true});
    // The key is held for one tick only; the idle ticks after it let the transfer play out, for at
    // most 85, about 1.4 seconds.
    for (int i = 0; i < 85 && journey.transfer.kind != 0; ++i) tickOnce(journey, {});
    // The seat must really have changed hands: a press that starts no transfer ends with kind 0 as
    // well.
    return journey.transfer.kind == 0 && journey.aboard != wasSeated;
}

bool steerPlayerToPoint(JourneyState& journey, double x, double z) {
    const Vec3 ahead = directionFromYaw(journey.heading);
    // Gives up after 915 ticks, about 15 seconds, or as soon as the player is seated or in a
    // transfer, where walking input means nothing.
    for (int round = 0; round < 915 && !journey.aboard && journey.transfer.kind == 0; ++round) {
        const Vec3 local = toVimanaLocal(journey);
        const Vec3 way = (x - local.x) * rightOf(ahead) + (z - local.z) * ahead;
        const double distance = horizontalLength(way);
        if (distance < 0.005) return true;

        // The wish has length 1 until 0.08 m from the place and shrinks after that, to 0.5 at 0.04
        // m. Below it is split into thrust and strafe along the view, so the player walks sideways
        // or backwards without turning.
        const Vec3 wish = way * (1 / std::max(distance, 0.08)), view = directionFromYaw(journey.yaw);
        const Vec3 feet = journey.playerPos, head = playerHeadPosition(journey);
        tickOnce(journey, {.thrustAxis = dot(wish, view), .strafeAxis = dot(wish, rightOf(view))});

        const Vec3 moved = journey.playerPos - feet;
        // Each tick is judged by itself: no movement, or a change in height above 0.249, ends the
        // walk. The head is tested apart from the feet, since the camera can jump when they don't.
        if (horizontalLength(moved) < 1e-6 || std::abs(moved.y) > 0.249) return false;
        if (vectorLength(playerHeadPosition(journey) - head) > 0.246) return false;
        if (walkableHeightAt(journey.playerPos) - 0.005 > journey.playerPos.y) return false;
        if (waterSignedDistance(journey.playerPos) < 0) return false;
    }
    return false;
}

bool walkDeckRoute(JourneyState& journey, int side, bool toHelm) {
    if (side == 0) return steerPlayerToPoint(journey, 0, toHelm ? BehindSeat : SternStairFoot - 1.1);
    const VimanaSupport support = vimanaSupportForWalker(journey);
    // Asked before the first step, so a closed door fails without moving the player.
    if (!sideDoorOpen(support, side)) return false;
    if (toHelm)
        return walkThrough(journey, {{LowerStairX, DoorZ}}) && inLowerRoom(journey) &&
               walkThrough(journey, {{LowerStairX, BehindSeat}, {0, BehindSeat}});
    // Going out, the route passes behind the seat, then to the inner side of the door, and must be
    // in the lower room before it heads for the door's side. The way in starts at that same inner
    // place.
    return walkThrough(journey, {{LowerStairX, BehindSeat}, {LowerStairX, DoorZ}}) && inLowerRoom(journey) &&
           walkThrough(journey, {{5.46 * side, DoorZ}});
}

bool leaveHall(JourneyState& journey, int side) {
    // The order of the terms is the order of the actions: each runs only if those before it
    // succeeded. The player has to leave the seat before walking, and boardHall does the reverse.
    return journey.landed && journey.aboard && pressUseAndSettle(journey) && atHelmSeat(journey) &&
           walkDeckRoute(journey, side, false) && journey.place == WalkZone::outside;
}

bool boardHall(JourneyState& journey, int side) {
    return journey.landed && !journey.aboard && walkDeckRoute(journey, side, true) && atHelmSeat(journey) &&
           pressUseAndSettle(journey) && journey.aboard;
}
