/*
 * Guides the ship down onto a mooring place. The target function measures offset, height and
 * heading against the nearby berth; the assist then replaces the pilot's axes while the descent is
 * held and nothing else is touched. A separate test tells whether the seam lies ahead.
 */
#include <algorithm>
#include <cmath>

#include "foundation/maths.h"
#include "journey/flight.h"
#include "world/layout/sites.h"
#include "world/weather/seam.h"

BerthApproach berthApproachTarget(Vec3 position, double heading, bool allowReverse) {
    BerthApproach a;
    a.berthPlace = mooringPlaceWithin(position, 13.5);
    if (a.berthPlace < 0) return a;
    a.berthOffset = mooringPlacePosition(a.berthPlace) - position;
    a.heightAbove = -a.berthOffset.y;
    a.berthHeading = mooringPlaceHeading(a.berthPlace);
    a.headingError = std::remainder(a.berthHeading - heading, 2 * Pi);
    // Docking stern first leaves at most a quarter turn: an error of 3.0 becomes about -0.14.
    if (allowReverse && std::abs(a.headingError) > Pi / 2) {
        a.reversed = true;
        a.berthHeading += Pi;
        a.headingError = std::remainder(a.berthHeading - heading, 2 * Pi);
    }
    const double distance = horizontalLength(a.berthOffset), error = std::abs(a.headingError);
    a.aligned = distance < 0.28 && error < 0.013;
    // A funnel: from 6.3 up, being near the berth is enough, while lower down the ship must be
    // almost in place. At height 4, an offset of 1 with error 0.1 passes and an offset of 3 does
    // not.
    a.inWindow = a.heightAbove >= -0.025 && a.heightAbove <= FineAlignmentBelow &&
                 (a.heightAbove >= 6.3 || a.aligned || (distance < 2.1 && error < 0.157));
    return a;
}

bool berthApproachAssist(const BerthApproach& berth, ControlInput& input, Vec3 velocity, double yaw,
                         double h) {
    const double speed = horizontalLength(velocity);
    const bool handsOff = input.thrustAxis == 0 && input.strafeAxis == 0 && input.turnAxis == 0 &&
                          std::abs(input.lookYaw) <= 0.001 && !input.heldF;
    // Returns before any axis is changed, so the pilot's input passes through as it was.
    if (!berth.inWindow || speed > 9.5 || !(input.liftAxis < 0) || !input.heldC || !handsOff) return false;

    const double fastest = 0.638 * h;
    input.lookYaw = std::clamp(std::remainder(berth.berthHeading - yaw, 2 * Pi), -fastest, fastest);
    // A pull towards the berth, damped by the present velocity. It reaches the limit of 5.62 about
    // 3 metres out when the ship is at rest.
    Vec3 demand = 1.874 * berth.berthOffset - 0.124 * velocity;
    demand.y = 0;
    if (const double length = vectorLength(demand); length > 5.62) demand *= 5.62 / length;
    // Undoes what the steady controls make of the axes.
    const Vec3 ahead = directionFromYaw(yaw);
    // With the demand limited to 5.62, both axes stay below 1.
    input.strafeAxis = dot(demand, rightOf(ahead)) / 5.87;
    input.thrustAxis = dot(demand, ahead) / 7.65;
    // Holds the height below 11 until the ship is aligned and slow, then lets the descent go on.
    if ((!berth.aligned || speed > 0.57) && berth.heightAbove < 11) input.liftAxis = 0;
    return true;
}

bool seamInView(const JourneyState& journey) {
    constexpr double reach = 1554;
    if (!journey.aboard || journey.landed || journey.hold) return false;
    // Drift and view may differ, so either direction counts; at a speed of 2 or less only the
    // heading does.
    return (vectorLength(journey.shipVel) > 2 &&
            segmentNearSeamAxis(journey.shipPos, journey.shipVel, reach)) ||
           segmentNearSeamAxis(journey.shipPos, directionFromYaw(journey.heading), reach);
}
