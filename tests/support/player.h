// Plays a journey through its controls alone, 60 steps a second.
#pragma once

#include <algorithm>
#include <cmath>
#include <functional>

#include "foundation/maths.h"
#include "journey/landing.h"
#include "journey/tick.h"
#include "journey/whereabouts.h"
#include "world/layout/sites.h"
#include "world/surface/surface.h"

// Drives a JourneyState by building control inputs and handing them to tick, which advances the
// journey, the clock and the onTick hook together. Walking, changing seats and flying are loops
// over tick that read the journey after each step and stop at a goal or a time limit, so a false
// result means that time ran out or a step before failed. Only moorAt, sitDown and standAt set a
// situation directly, without the way there.
struct Player {
    JourneyState journey;
    double played = 0;             // seconds
    std::function<void()> onTick;  // after every step

    Player() { resetJourneyAtStart(journey); }

    // The hook runs last, so it sees the finished step and may replace the journey before the next
    // one.
    void tick(ControlInput input = {}) {
        tickJourney(journey, input, 1.0 / 60);
        played += 1.0 / 60;
        if (onTick) onTick();
    }
    void hold(const ControlInput& held, double seconds) {
        for (double end = played + seconds; played < end;) tick(held);
    }
    void turnTo(Vec3 target) {
        const Vec3 way = target - journey.playerPos;
        // Yaw 0 looks along +z and a quarter turn along +x: for a way of (1, 0, 0) this gives Pi /
        // 2.
        journey.yaw = atan2Exact(way.x, way.z);
    }

    // Without the way there.
    void moorAt(int place) {
        journey.shipPos = mooringPlacePosition(place);
        journey.heading = journey.yaw = mooringPlaceHeading(place);
        // Needs the new position and heading, so it follows them; sitDown comes at the end because
        // it copies shipPos.
        journey.support = hallGroundSupport(journey.shipPos, journey.heading).support;
        journey.homePlace = place;
        journey.shipVel = {};
        journey.landed = true;
        journey.hold = journey.drop = journey.emergency = false;
        journey.emergencyTimer = 0;
        sitDown();
    }
    void sitDown() {
        journey.aboard = true;
        journey.place = WalkZone::outside;
        journey.transfer = {};
        journey.playerPos = journey.shipPos;
    }
    void standAt(Vec3 spot) {
        journey.aboard = journey.moveLatch = false;
        journey.place = WalkZone::outside;
        journey.playerPos = {spot.x, walkableHeightAt(spot), spot.z};
    }

    // Goes in a straight line, aiming anew at each step, and knows no way round obstacles: a
    // blocked walk uses up its time. Height does not count.
    bool walkTo(Vec3 target, double within = 0.5, double seconds = 40) {
        for (double end = played + seconds; played < end;) {
            if (horizontalLength(target - journey.playerPos) <= within) return true;
            turnTo(target);
            tick({.thrustAxis = 1});
        }
        return false;
    }
    // Up the stern stair and into the seat, or out of it and down.
    bool takeHelm() {
        const VimanaPoseFrame frame = vimanaPoseFrame(journey);
        const auto inHall = [&](double z) { return hallToWorld(journey, frame, {0, 0, z}); };
        // The first point lies behind the stern on the midline, so that the second leg runs
        // straight up the stair.
        if (!walkTo(inHall(-18), 0.3) || !walkTo(inHall(3.2), 0.3)) return false;
        return changeSeat() && journey.aboard;
    }
    bool goAshore() {
        const VimanaPoseFrame frame = vimanaPoseFrame(journey);
        return changeSeat() && !journey.aboard && walkTo(hallToWorld(journey, frame, {0, 0, -17}), 0.3);
    }
    bool changeSeat() {
        // One press starts the change, then empty ticks let it finish. If the press starts
        // nothing, kind is 0 at once and the result is true, which is why callers check aboard as
        // well.
        tick({.pressedE = true});
        for (const double end = played + 10; played < end && journey.transfer.kind != 0;) tick();
        return journey.transfer.kind == 0;
    }

    // Through a point in the air, or to a stop above it.
    bool flyTo(Vec3 target, bool stop = false, double seconds = 120) {
        const double end = played + seconds;
        // Climbs clear of the ground first; this time counts towards the same limit.
        while (played < end && (journey.landed || (!stop && vimanaHeightAboveGround(journey) < 40)))
            tick({.liftAxis = 1});
        while (played < end) {
            const Vec3 way = target - journey.shipPos;
            const double distance = horizontalLength(way), speed = horizontalLength(journey.shipVel);
            if (stop ? distance < 6 && speed < 2 && std::abs(way.y) < 10 : distance < 60) return true;
            // Takes the short way round: from yaw 3 to bearing -3 the difference of -6 becomes
            // about 0.28.
            const double turn = std::remainder(atan2Exact(way.x, way.z) - journey.yaw, 2 * Pi);
            // Braking starts earlier at speed: at 20 from 9 away, at 4 from 5.
            const bool brake = stop && speed > 1 && distance < 4 + 0.25 * speed;
            ControlInput input{.heldShift = distance > 150 || std::abs(way.y) > 100,
                               .heldF = brake,
                               .heldC = distance < 40 && std::abs(way.y) < 100};
            // Close to the target the bearing swings wildly, so the yaw is left alone there.
            if (distance > 10) input.lookYaw = std::clamp(turn, -0.03, 0.03);
            // Pushes on only when roughly facing the target and less than 300 below it; for a
            // target at 2550 it first climbs past 2250.
            input.thrustAxis = distance > 4 && std::abs(turn) < 0.5 && journey.shipPos.y > target.y - 300;
            input.liftAxis = way.y > 8 ? 1 : way.y < -8 ? -1 : 0;
            tick(input);
        }
        return false;
    }
    bool land(int place) {
        const Vec3 berth = mooringPlacePosition(place);
        // Stops above the berth, within 6 to the side, since the descent below does not steer.
        if (!flyTo(berth + 25 * WorldUp, true)) return false;
        for (double end = played + 60; played < end && !journey.landed;)
            tick({.liftAxis = -1, .heldC = true});
        return journey.landed;
    }
};
