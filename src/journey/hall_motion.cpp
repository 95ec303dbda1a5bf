// One move of the flying hall: the world stops it, turns it aside or lets it land.
#include <algorithm>

#include "foundation/shaping.h"
#include "journey/flight_step.h"
#include "journey/hull_contacts.h"
#include "journey/landing.h"
#include "world/layout/sites.h"
#include "world/rock/rock_body.h"
#include "world/rock/rock_casts.h"
#include "world/surface/surface.h"

namespace {

void countContact(JourneyState& journey) {
    if (journey.contactCooldown <= 0) ++journey.contacts;
    journey.contactCooldown = 0.53;
}

// The hall on its way through one substep.
struct Move {
    JourneyState& journey;
    const FlightStep& step;
    double speed;             // with which it set out
    Vec3 target{};            // where it will be
    double surface = 0;       // height of the top surface there
    bool nearGround = false;  // low enough to meet a slope beside it
    bool pinned = false;      // settling on its landing spot

    Vec3 from() const { return journey.shipPos; }
    void retarget(Vec3 point) {
        target = point;
        surface = topSurfaceHeightAt(point);
    }
    void stay() {
        retarget(from());
        journey.shipVel = {};
    }
    void turnBack() {
        journey.heading = step.startHeading;
        journey.bank = step.startBank;
    }
    RockContact sweepTo(Vec3 point) const {
        const double weight = journey.support.found ? heldByGround(step.clearance) : 0;
        return sweepHullAgainstRock(from(), point - from(),
                                    orientationFrame(journey.support, journey.heading, journey.bank, weight),
                                    nearGround, pinned);
    }
    bool reaches(Vec3 point) const { return sweepTo(point).time > 1; }
};

// A hall that settles on its spot stands on it already: the ground under its keel is no obstacle.
bool settleOnSupport(Move& move) {
    JourneyState& journey = move.journey;
    const double speed = horizontalLength(journey.shipVel), clearance = move.step.clearance;
    if (clearance < 1.52 && speed < 6 && move.step.input.liftAxis < 0 &&
        move.target.y >= move.surface - 0.117) {
        const Vec3 spot{move.target.x, move.surface, move.target.z};
        const VimanaSupport support = hallGroundSupport(spot, journey.heading).support;
        if (support.found && !hullCollides(spot, journey.heading, 0)) {
            journey.support = support;
            return true;
        }
    }
    return journey.support.found && clearance <= 1.52 && speed < 0.021;
}

// Uneven ground and rock reach into the keel of a hall that stands on them, but never hold it down.
bool liftsOff(Move move, Vec3 above) {
    move.nearGround = false;
    move.pinned = true;
    return move.reaches(above);
}

void meetRockAndGround(Move& move, const RockContact& contact) {
    JourneyState& journey = move.journey;
    const Vec3 from = move.from(), way = move.target - from, above = from + way.y * WorldUp;
    const bool rises = move.step.input.liftAxis > 0 && way.y > 0;
    const bool lifts = rises && contact.overlapping && liftsOff(move, above);
    const bool climbs = lifts || (rises && horizontalLength(journey.shipVel) > 0.001 && move.reaches(above));
    if (!lifts || !journey.support.found) {  // leaving its own landing spot is no knock
        const double into = std::max(-dot(contact.normal, journey.shipVel), 0.0);
        hardContact(journey, into + 0.026 * std::max(move.speed - into, 0.0), Note::impact);
        countContact(journey);
    }
    if (climbs) {
        journey.shipVel.x = journey.shipVel.z = 0;
        return move.retarget(above);
    }
    constexpr double gap = 0.009;
    const double free = std::max(contact.time - gap / std::max(vectorLength(way), gap), 0.0);
    journey.shipVel = {};
    move.retarget(from + free * way);
}

void sweepThroughWorld(Move& move) {
    JourneyState& journey = move.journey;
    constexpr double highestCliff = 250;  // that the hull can touch beside the ground below it
    move.nearGround = std::min(move.step.clearance, move.target.y - move.surface) < highestCliff;
    const Vec3 from = move.from(), to = move.target;
    const Vec3 low{std::min(from.x, to.x) - 12, 0, std::min(from.z, to.z) - 12};
    const Vec3 high{std::max(from.x, to.x) + 12, 0, std::max(from.z, to.z) + 12};
    if (!move.nearGround && !segmentTouchesFoldFootprint(low, high)) return;

    move.pinned = settleOnSupport(move);
    RockContact contact = move.sweepTo(move.target);
    if (contact.overlapping &&
        (journey.heading != move.step.startHeading || journey.bank != move.step.startBank)) {
        move.turnBack();
        contact = move.sweepTo(move.target);
    }
    if (contact.time <= 1) meetRockAndGround(move, contact);
}

// Fast halls meet rock walls here: two feelers along the way.
void probeRockWalls(Move& move) {
    JourneyState& journey = move.journey;
    if (!segmentTouchesFoldFootprint(move.from(), move.target)) return;
    for (const double height : {1.35, 3.1}) {
        const Vec3 lift = height * WorldUp;
        const RockHit hit = castSegmentRockForms(move.from() + lift, move.target + lift, true);
        if (!hit.found()) continue;
        const double into = dot(hit.normal, journey.shipVel);
        hardContact(journey, std::max(-into, 0.0), Note::impact);
        const Vec3 way = move.target - move.from();
        move.retarget(move.from() + std::max(hit.fraction - 0.003, 0.0) * way);
        if (hit.normal.y < 0 && horizontalLength(journey.shipVel) < 0.001 && journey.shipVel.y > 0)
            journey.shipVel = {};
        else
            journey.shipVel -= std::min(into, 0.0) * hit.normal;
    }
}

void meetRisingGround(Move& move) {
    if (move.surface <= move.from().y + 0.463 || move.surface <= move.target.y + 0.02) return;
    hardContact(move.journey, move.speed, Note::impact);
    countContact(move.journey);
    move.stay();
}

// A hall that already overlaps a boat may move away from it.
void meetBoats(Move& move) {
    const JourneyState& journey = move.journey;
    if (!hullHitsBoats(move.target, journey.heading, journey.bank, journey.watch) ||
        hullHitsBoats(move.from(), move.step.startHeading, move.step.startBank, journey.watch))
        return;
    hardContact(move.journey, move.speed, Note::impact);
    countContact(move.journey);
    move.turnBack();
    move.stay();
}

// The curtains of water before the cliffs: behind them the hall would be caught.
void meetFalls(Move& move) {
    const JourneyState& journey = move.journey;
    if (!hullInFalls(move.target, journey.heading) || hullInFalls(move.from(), move.step.startHeading))
        return;
    move.turnBack();
    if (!hullInFalls(move.target, journey.heading) && move.reaches(move.target)) return;
    hardContact(move.journey, move.speed, Note::impact);
    countContact(move.journey);
    move.stay();
}

// Slides along buildings: level first, then straight up or down.
void meetStructures(Move& move) {
    JourneyState& journey = move.journey;
    const auto isFree = [&](Vec3 point) {
        return !hullCollides(point, journey.heading, journey.bank) && move.reaches(point);
    };
    if (!hullCollides(move.target, journey.heading, journey.bank)) return;
    hardContact(journey, move.speed, Note::impact);
    const Vec3 from = move.from(), level{move.target.x, from.y, move.target.z},
               upright{from.x, move.target.y, from.z};
    if (isFree(level)) {
        move.retarget(level);
        journey.shipVel.y = std::max(journey.shipVel.y, 0.0);
    } else if (isFree(upright)) {
        move.retarget(upright);
        journey.shipVel.x = journey.shipVel.z = 0;
    } else {
        move.stay();
    }
}

void touchDown(Move& move) {
    JourneyState& journey = move.journey;
    const double lift = move.step.input.liftAxis;
    if (move.target.y > move.surface + 0.02 || lift > 0) return;
    if (lift < 0 && horizontalLength(journey.shipVel) < 6) {
        const VimanaSupport support = surveyLandingSpot(move.target, move.surface, journey.heading).support;
        if (support.found) {
            journey.landed = true;
            journey.shipVel = {};
            journey.bank = 0;
            journey.support = support;
            move.target.y = move.surface;
            if (const int place = mooringPlaceWithin(move.target, 14); place >= 0) {
                journey.homePlace = place;
                journey.stageOverride = -1;
            }
            return;
        }
    }
    hardContact(journey, std::max(lift < 0 ? 6.0 : 0.0, move.speed), Note::unsafeGround);
    journey.shipVel.y = std::max(journey.shipVel.y, 0.0);
    journey.shipVel.x *= 0.91;
    journey.shipVel.z *= 0.91;
    move.target.y = move.surface + 0.16;
}

}  // namespace

void moveHall(JourneyState& journey, const FlightStep& step) {
    Move move{journey, step, vectorLength(journey.shipVel)};
    move.retarget(journey.shipPos + step.h * journey.shipVel);
    sweepThroughWorld(move);
    probeRockWalls(move);
    meetRisingGround(move);
    meetBoats(move);
    meetFalls(move);
    meetStructures(move);
    if (journey.emergencyTimer > 0) {
        journey.shipVel = {};
        return;
    }
    const Vec3 from = journey.shipPos;
    touchDown(move);
    const bool raised = move.surface > move.target.y;
    journey.shipPos = {move.target.x, std::max(move.surface, move.target.y), move.target.z};
    // Ground that lifts or tilts the hall must not press it into rock beside or above it.
    if (!journey.landed && (raised || step.input.liftAxis <= 0) &&
        hullOverlapsRock(journey.shipPos, vimanaPoseFrame(journey))) {
        journey.shipPos = from;
        journey.shipVel = {};
    }
    journey.playerPos = journey.shipPos;
}
