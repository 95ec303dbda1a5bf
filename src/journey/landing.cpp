/*
 * Decides whether the hall can stand on a spot, which exits open there, and whether it may hang
 * still in the air. A survey refuses with the first reason it meets: surveyLandingSpot makes the
 * broad tests, then hallGroundSupport fits a plane, rests the hull on it, checks the room around
 * it and tries the three exits. These steps share one VimanaSupport and must keep their order,
 * since the tilt is needed for the height and both for the pose in which the stairs are tested.
 * holdCommand stands apart and sets or releases the hold in flight.
 */
#include "journey/landing.h"

#include <algorithm>
#include <cmath>

#include "foundation/shaping.h"
#include "journey/hull_contacts.h"
#include "journey/rules.h"
#include "vimana/hall.h"
#include "world/places/walkable.h"
#include "world/rock/rock_body.h"
#include "world/rock/rock_column.h"
#include "world/surface/surface.h"
#include "world/surface/water_distance.h"
#include "world/weather/seam.h"

namespace {

// A landing spot seen from the hall: x to starboard, z to the bow.
struct Ground {
    Vec3 position, ahead;

    Vec3 at(double x, double z) const { return position + x * rightOf(ahead) + z * ahead; }
    double riseAt(double x, double z) const { return walkableHeightAt(at(x, z)) - position.y; }
};

// Half the rows' distance and length: where the hull rests.
constexpr double RestX = 2.34, RestZ = 5.92;

// The slopes of the plane through the four corners.
void fitPlane(const Ground& ground, VimanaSupport& support) {
    // Each corner adds its share to both slopes, so the support must come in with zero tilt.
    // Ground rising 0.1 per metre to starboard gives rises of 0.234 and -0.234 at the corners;
    // each adds 0.234 / (4 * 2.34) = 0.025, and the four make 0.1.
    for (const double x : {-RestX, RestX})
        for (const double z : {-RestZ, RestZ}) {
            const double rise = ground.riseAt(x, z);
            support.tiltX += rise / (4 * x);
            support.tiltZ += rise / (4 * z);
        }
}

// Two rows of points carry the hull; the highest above the plane lifts it.
LandingRefusal restOnRows(const Ground& ground, VimanaSupport& support) {
    double highest = -1e9, lowest = 1e9;
    for (const double x : {-RestX, RestX})
        for (int i = -5; i <= 5; ++i) {
            // Eleven points a row, 1.184 apart, from stern to bow.
            const double z = i * RestZ / 5;
            if (waterSignedDistance(ground.at(x, z)) < 0.51) return WaterTooNear;
            // What is left once the slope is taken away: bumps are positive, hollows negative.
            const double rise = ground.riseAt(x, z) - x * support.tiltX - z * support.tiltZ;
            highest = std::max(highest, rise);
            lowest = std::min(lowest, rise);
        }
    // The spread has its own limit, because a bump of 0.25 and a hollow of -0.25 pass singly but
    // lie 0.5 apart.
    if (highest - lowest > 0.46 || highest > 0.272 || lowest < -0.52) return Uneven;
    // The hull is lifted onto the highest bump but never sunk below the plane, even if all points
    // lie under it.
    support.height = std::max(highest, 0.0);
    return Accepted;
}

// Nothing may stick up into the hull, and no rock may hang down to its roof.
LandingRefusal checkRoom(const Ground& ground, const VimanaSupport& support) {
    // This grid reaches beyond the resting rows, out to 3.6 sideways and 7.99 along the hull, to
    // catch what the rows miss.
    for (const double x : {-3.6, 0.0, 3.6})
        for (const double z : {-7.99, -3.0, 0.0, 3.0, 7.99}) {
            const Vec3 point = ground.at(x, z);
            const double plane = support.height + x * support.tiltX + z * support.tiltZ;
            if (ground.riseAt(x, z) > plane + 0.192) return Uneven;
            if (waterSignedDistance(point) < 0.063) return WaterTooNear;
            // Rock columns are looked up only inside the fold footprint. The roof follows the
            // tilted plane, so the headroom needed differs from point to point.
            if (insideFoldFootprint(point) &&
                rockColumnAt(point).ceilingAbove < point.y + plane + HullHeight + 0.23)
                return NoRoom;
        }
    return Accepted;
}

// The stair that an exit lets down: from its foot outside to the edge of the floor.
struct Stair {
    double halfWidth, floor;
    int treads;
    double lowest, highest;  // foot, hall-local height
    double beyond;           // of the point just outside the foot, as a share of the stair
    Vec3 foot, edge;         // hall-local; y is not used
    Vec3 across;
};

Stair stairOf(HallExit exit) {
    if (exit == HallExit::Stern) {
        constexpr Vec3 foot{0, 0, SternStairFoot}, edge{0, 0, SternStairHead};
        return {0.87, MainDeck, SternStairSteps, -0.63, 0.56, -0.065, foot, edge, {1, 0, 0}};
    }
    // The two side stairs mirror each other in x. They run along x, so their width lies along z,
    // the other way round from the stern stair.
    const double side = exit == HallExit::Port ? -1 : 1;
    const Vec3 foot{SideStairFoot * side, 0, DoorZ}, edge{DoorX * side, 0, DoorZ};
    return {0.695, HoldFloor, SideStairSteps, -0.298, 0.249, -0.341, foot, edge, {0, 0, 1}};
}

}  // namespace

// The value in foot counts only when this returns true: it is set before the treads are tested,
// and a later refusal leaves it changed.
bool exitCanOpen(Vec3 hallPosition, const VimanaPoseFrame& frame, HallExit exit, double& foot) {
    const Stair stair = stairOf(exit);
    const auto toWorld = [&](Vec3 local) { return hallToWorld(hallPosition, frame, local); };
    double highest = -1e9, lowest = 1e9;
    for (const double offset : {-stair.halfWidth, 0.0, stair.halfWidth}) {
        const Vec3 point = toWorld(stair.foot + offset * stair.across);
        // Dividing by the upright part of the hall's up vector turns a vertical gap into a height
        // along the tilted hall axis. With up.y at 0.99, a gap of 0.5 becomes about 0.505.
        const double rise = (walkableHeightAt(point) - point.y) / frame.up.y;
        highest = std::max(highest, rise);
        lowest = std::min(lowest, rise);
    }
    // The ground must be even across the stair's width and within the range that this stair can
    // reach.
    if (highest - lowest > 0.213 || highest < stair.lowest || highest > stair.highest) return false;
    foot = highest + 0.031;

    // The way up, with one point on the ground before the first tread.
    for (const double offset : {-stair.halfWidth, 0.0, stair.halfWidth})
        for (int tread = -1; tread <= 2 * stair.treads; ++tread) {
            // Tread -1 is the ground outside and 0 the foot; after that come two samples a tread,
            // each just short of a half or whole step. With 4 treads, sample 2 falls at 1.965 / 8
            // = 0.2456, still before the first edge at 0.25.
            const double u = tread < 0 ? stair.beyond : tread == 0 ? 0 : (tread - 0.035) / (2 * stair.treads);
            Vec3 local = stair.foot + u * (stair.edge - stair.foot) + offset * stair.across;
            local.y = quantisedLerp(foot, stair.floor, u, stair.treads, false);
            Vec3 point = toWorld(local);
            const double ground = walkableHeightAt(point);
            // Outside the foot the ground may differ a little either way, and the point moves onto
            // it so that the tests below apply where the walker really stands. On the stair itself
            // ground may lie far below, but not poke through a tread.
            if (tread < 0) {
                if (std::abs(ground - point.y) > 0.293) return false;
                point.y = ground;
            } else if (ground > point.y + 0.009) {
                return false;
            }
            if (waterSignedDistance(point) < 0.12 || !isWalkable(point)) return false;
            if (insideFoldFootprint(point)) {
                const RockColumn column = rockColumnAt(point);
                if (rockColumnInside(column) || column.nearestAbove < point.y + 1.94) return false;
            }
        }
    return true;
}

LandingSurvey hallGroundSupport(Vec3 position, double heading) {
    const Ground ground{position, directionFromYaw(heading)};
    VimanaSupport support;
    fitPlane(ground, support);
    // The squared steepness is compared, which spares a root: 0.024 is a slope of about 0.155, or
    // nearly 9 degrees.
    if (support.tiltX * support.tiltX + support.tiltZ * support.tiltZ > 0.024) return {{}, TooSteep};
    // Accepted is the enum's zero, so any real refusal counts as true here and ends the survey.
    if (const LandingRefusal refusal = restOnRows(ground, support)) return {{}, refusal};
    if (const LandingRefusal refusal = checkRoom(ground, support)) return {{}, refusal};

    const VimanaPoseFrame frame = orientationFrame(support, heading, 0, 1);
    support.gangway = exitCanOpen(position, frame, HallExit::Stern, support.sternFoot);
    support.port = exitCanOpen(position, frame, HallExit::Port, support.portFoot);
    support.starboard = exitCanOpen(position, frame, HallExit::Starboard, support.starboardFoot);
    support.found = support.gangway || support.port || support.starboard;
    // One open exit is enough. Without one the fitted support is still returned, so callers must
    // look at found or the refusal before relying on it.
    return {support, support.found ? Accepted : NoExit};
}

LandingSurvey surveyLandingSpot(Vec3 position, double surface, double heading) {
    const Ground ground{position, directionFromYaw(heading)};
    const Vec3 spot{position.x, surface, position.z};
    if (waterSignedDistance(position) <= 4) return {{}, WaterTooNear};
    // Slopes are taken over 4 metres each way, so 2.2 allows a rise of 0.55 per metre. The
    // position's own height cancels out of the difference.
    if (std::abs(ground.riseAt(0, 2) - ground.riseAt(0, -2)) >= 2.2 ||
        std::abs(ground.riseAt(2, 0) - ground.riseAt(-2, 0)) >= 2.2)
        return {{}, TooSteep};
    if (hullCollides(spot, heading, 0)) return {{}, NoRoom};

    LandingSurvey survey = hallGroundSupport(spot, heading);
    const Vec3 around{12, 0, 12};
    // The rock test needs the fitted tilt, so it comes last. It runs only if an exit was found,
    // which keeps an earlier refusal from being replaced by NoRoom.
    if (survey.support.found && segmentTouchesFoldFootprint(spot - around, spot + around) &&
        hullOverlapsRock(spot, orientationFrame(survey.support, heading, 0, 1))) {
        survey.support.found = false;
        survey.refusal = NoRoom;
    }
    return survey;
}

bool canHoldHere(const JourneyState& journey) {
    if (vimanaHeightAboveGround(journey) < HoldClearance) return false;
    if (hullCollides(journey.shipPos, journey.heading, 0)) return false;
    const VimanaPoseFrame level = orientationFrame({}, journey.heading, 0, 0);
    // The sweep has no travel, so it only asks whether the level hull overlaps rock where it is.
    return !sweepHullAgainstRock(journey.shipPos, {}, level, true, false).overlapping;
}

void holdCommand(JourneyState& journey) {
    const auto refuse = [&](Note note) { showNote(journey, note, 3.3); };
    if (!journey.aboard || journey.landed || helpless(journey) || journey.transfer.kind != 0)
        return refuse(Note::holdNeedsOpenAir);
    // Letting go comes before the tests below, so a hold can be released even where it could no
    // longer be set.
    if (journey.hold) {
        journey.hold = false;
        journey.yaw = journey.heading;
        countAction(journey);
        return showNote(journey, Note::manualFlight, 1.85);
    }
    // Setting a hold stops the ship and levels it at once. These limits, with the bank at about
    // 3.7 degrees, keep that jump small.
    if (vectorLength(journey.shipVel) > 3.2 || std::abs(journey.bank) > 0.065)
        return refuse(Note::tooUnsteadyToHold);
    if (!canHoldHere(journey)) return refuse(Note::tooLowToHold);
    if (sampleSeamProximity(journey.shipPos).seamDistance < SeamStrains)
        return refuse(Note::tooNearSeamToHold);
    if (journey.hull < HoldHull) return refuse(Note::tooDamagedToHold);
    journey.hold = true;
    journey.shipVel = {};
    journey.support = {};
    journey.bank = 0;
    journey.yaw = journey.heading;
    countAction(journey);
    showNote(journey, Note::holdSet, 2.65);
}
