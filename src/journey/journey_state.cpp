/*
 * Sets up a journey and converts between the world and the hall's own frame. The pose is derived
 * afresh from position, heading, bank and ground support, not stored, so points taken to the hall
 * and back need the same frame both ways. While seated, the player's position is the ship's.
 */
#include "journey/journey_state.h"

#include "foundation/maths.h"
#include "foundation/shaping.h"
#include "journey/landing.h"
#include "world/layout/start_anchor.h"
#include "world/surface/surface.h"

void resetJourneyAtStart(JourneyState& journey) {
    journey = JourneyState{};
    journey.playerPos = startAnchor.player;
    journey.shipPos = startAnchor.ship;
    journey.heading = journey.yaw = startAnchor.heading;
    journey.pitch = 0.21;
    // Last, because the support depends on the position and heading just set; a landed hall takes
    // its tilt and lift from it.
    journey.support = hallGroundSupport(journey.shipPos, journey.heading).support;
}

void hoverAt(JourneyState& journey, Vec3 place, double heading) {
    journey.playerPos = journey.shipPos = place;
    journey.heading = journey.yaw = heading;
    journey.shipVel = {};
    // Without support the pose weight is 0, so no tilt of the old berth stays with the hall.
    journey.support = {};
    journey.aboard = true;
    journey.landed = false;
}

VimanaPoseFrame orientationFrame(const VimanaSupport& support, double heading, double bank, double weight) {
    const double across = weight * support.tiltX, along = weight * support.tiltZ;
    const Vec3 ahead = directionFromYaw(heading), side = rightOf(ahead);
    // The tilts are slopes: a tiltZ of 0.1 at full weight raises the bow 0.1 m per metre. Normal
    // and forward stay at right angles, and the bank then rolls the hall about forward.
    const Vec3 normal = normalize3(WorldUp - across * side - along * ahead);
    const Vec3 forward = normalize3(ahead + along * WorldUp), right = cross(normal, forward);

    const double c = cosExact(bank), s = sinExact(bank);
    return {c * right - s * normal, s * right + c * normal, forward, weight * support.height * WorldUp};
}

// The negative length makes the ramp fall with height, from 1 at 0.01 m to 0 at 1.48 m.
double heldByGround(double clearance) { return ramp(clearance, 1.48, -1.47); }

VimanaPoseFrame vimanaPoseFrame(const JourneyState& journey) {
    double weight = 0;
    if (journey.landed)
        weight = 1;
    else if (journey.support.found)
        weight = heldByGround(vimanaHeightAboveGround(journey));
    return orientationFrame(journey.support, journey.heading, journey.bank, weight);
}

Vec3 hallToWorld(Vec3 shipPos, const VimanaPoseFrame& frame, Vec3 local) {
    return shipPos + frame.offset + local.x * frame.right + local.y * frame.up + local.z * frame.forward;
}

Vec3 hallToWorld(const JourneyState& journey, const VimanaPoseFrame& frame, Vec3 local) {
    return hallToWorld(journey.shipPos, frame, local);
}

Vec3 worldToHall(const JourneyState& journey, const VimanaPoseFrame& frame, Vec3 point) {
    const Vec3 d = point - journey.shipPos - frame.offset;
    // Dot products undo hallToWorld because the axes are perpendicular unit vectors.
    return {dot(d, frame.right), dot(d, frame.up), dot(d, frame.forward)};
}

Vec3 toVimanaLocal(const JourneyState& journey) {
    return worldToHall(journey, vimanaPoseFrame(journey), journey.playerPos);
}

double viewYaw(const JourneyState& journey) {
    return journey.aboard ? journey.yaw + journey.orbit : journey.yaw;
}

double vimanaHeightAboveGround(const JourneyState& journey) {
    return journey.shipPos.y - topSurfaceHeightAt(journey.shipPos);
}
