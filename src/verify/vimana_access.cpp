// The landed hall: how it stands, how it is entered from either side, and whether it can break off a landing.
#include <algorithm>
#include <cmath>
#include <ostream>

#include "foundation/maths.h"
#include "foundation/run_log.h"
#include "journey/hall_zones.h"
#include "journey/landing.h"
#include "verify/scripted_walks.h"
#include "verify/sight_probes.h"
#include "verify/suites.h"
#include "vimana/hall.h"
#include "world/layout/regions.h"
#include "world/layout/sites.h"
#include "world/layout/start_anchor.h"
#include "world/surface/surface.h"
#include "world/surface/water_distance.h"

namespace {

// Above what carries feet and runners, metres.
double clearance(Vec3 point) { return point.y - walkableHeightAt(point); }

// The runners rest on the ground along their whole length, and the last tread of the stair ends there.
void verifyRunners(VerifyContext& context, const JourneyState& journey) {
    const VimanaPoseFrame frame = vimanaPoseFrame(journey);
    const VimanaSupport& support = journey.support;
    int stations = 0, wet = 0;
    double lowest = 1e9, highest = -1e9;
    // The stations run from -5.92 to 5.92 along the hall, with c = 60 in the middle. Six lines,
    // three under each runner, make 726 points.
    for (int c = 0; c <= 120; ++c)
        for (const double x : {-2.538, -2.34, -2.142, 2.142, 2.34, 2.538}) {
            const Vec3 point = hallToWorld(journey, frame, {x, 0, (c / 60.0 - 1) * 5.92});
            ++stations;
            // A distance of 0 counts as wet, so the runners may not even touch the shoreline.
            wet += waterSignedDistance(point) <= 0;
            lowest = std::min(lowest, clearance(point));
            highest = std::max(highest, clearance(point));
        }

    double bump = -1e9, lip = -1e9;  // of the ground through a tread, of the first tread over the ground
    // Follows the stair for 7.2 m from its foot, along the middle and near both edges.
    for (int m = 0; m <= 72; ++m)
        for (const double x : {-0.89, 0.0, 0.89}) {
            Vec3 tread{x, 0, 0.1 * m + SternStairFoot};
            tread.y = vimanaZoneFloorHeight(WalkZone::sternStair, tread, support, false);
            const double above = clearance(hallToWorld(journey, frame, tread));
            // The sign is turned, so bump is the most that the ground rises above a tread. The lip
            // is taken at the foot only, where it is the step up from the ground.
            bump = std::max(bump, -above);
            if (m == 0) lip = std::max(lip, above);
        }
    runLog() << "slip stations=" << stations << " wet=" << wet << " min=" << lowest << " max=" << highest
             << " bump=" << bump << " lip=" << lip << " raised=" << support.height << std::endl;
    // The runners may hang less than 63 mm over the ground and sink less than 32 mm into it.
    const bool level = highest < 0.063 && lowest > -0.032, walkable = bump < 0.018 && lip < 0.09;
    reportCheck(context, journey.landed && support.found && support.gangway && wet == 0 && level && walkable,
                "dry contact along both runner shoes and a walkable lower leaf");
}

struct PullOut {
    bool sound = false;
    double lowest = 1e9, regained = 0;  // height above the ground and water, metres
};

// Sinks towards the place, rises again, and lands at the second try.
PullOut pullOut(Vec3 place, double heading) {
    // Starts 8 m above the top surface, which over water is the water and not the bed.
    JourneyState journey;
    const double surface = topSurfaceHeightAt(place);
    hoverAt(journey, {place.x, surface + 8, place.z}, heading);
    const auto lift = [&](double axis) { holdControls(journey, {.liftAxis = axis}, 1); };

    PullOut result;
    bool early = false;
    // After 44 calls with the lift down, 49 follow with it up. The lowest height is tracked
    // through both parts, so any further sinking after the turn still counts.
    for (int i = 0; i < 44 + 49; ++i) {
        lift(i < 44 ? -1 : 1);
        // A landing during the first try spoils the result, even if the hall takes off again.
        early |= journey.landed;
        result.lowest = std::min(result.lowest, vimanaHeightAboveGround(journey));
    }
    result.regained = vimanaHeightAboveGround(journey) - result.lowest;
    // The second descent ends at touchdown or after 280 calls, so a place where the hall cannot
    // land fails instead of hanging the run.
    for (int i = 0; i < 280 && !journey.landed; ++i) lift(-1);
    result.sound = !early && surveyLandingSpot(place, surface, heading).support.found && journey.landed &&
                   journey.contacts == 0 && journey.support.found;
    return result;
}

void verifyPullOuts(VerifyContext& context) {
    // The remainder brings a heading into the range from -Pi to Pi: 1.5 Pi becomes -0.5 Pi.
    const RegionRecord west = nearestRegionOfKind(-1, Opening), east = nearestRegionOfKind(1, Opening);
    const SiteAnchor& rainHouse = SiteAnchorTable[RainHouse];
    int sound = 0;
    double lowest = 1e9, regained = 1e9;
    for (const PullOut& result : {pullOut(west.floor, std::remainder(west.inbound, 2 * Pi)),
                                  pullOut(rainHouse.position, rainHouse.yaw),
                                  pullOut(east.floor, std::remainder(east.inbound, 2 * Pi)),
                                  pullOut(startAnchor.ship, startAnchor.heading)}) {
        // Both heights keep the worst of the four places, so the limits below hold for each one.
        sound += result.sound;
        lowest = std::min(lowest, result.lowest);
        regained = std::min(regained, result.regained);
    }
    runLog() << "pullouts=" << sound << " lowest=" << lowest << " regained=" << regained << std::endl;
    reportCheck(context, sound == 4 && lowest > 1 && regained > 4,
                "abort and retry above both anchorages and two off-route landings");
}

// Who stands at the start sees the valley past the hall.
void verifyRoof(VerifyContext& context, const JourneyState& journey) {
    MeshBuilder hall;
    buildVimanaMesh(hall);
    // The access parts are built from the support found at the landing, so the journey must
    // already have landed.
    buildVimanaAccess(hall, journey.support);
    const VimanaPoseFrame frame = vimanaPoseFrame(journey);
    for (MeshVertex& vertex : hall.vertices) {
        // The zero origin leaves the vertices turned but still relative to the ship, which keeps
        // the floats small. The ray cast gets the ship's position separately.
        const Vec3 placed = hallToWorld(Vec3{}, frame, {vertex.x, vertex.y, vertex.z});
        vertex.x = static_cast<float>(placed.x);
        vertex.y = static_cast<float>(placed.y);
        vertex.z = static_cast<float>(placed.z);
    }
    SightRayFan fan = buildSightRayFan(startEye());
    castRayFanAgainstMesh(fan, hall, journey.shipPos);
    runLog() << "eaves triangles=" << hall.indices.size() / 3 << " rays=" << fan.rays.size()
             << " blocked=" << fan.blocked() << std::endl;
    // The number of rays is checked too, since an empty or shortened fan could pass with nothing
    // blocked.
    reportCheck(context, fan.blocked() == 0 && fan.rays.size() == 115,
                "roof clears both waterfalls, peaks and daylight");
}

// Takes the journey by value, so that each side begins from the same landed hall, whatever the
// other side did.
void verifySideDoor(VerifyContext& context, JourneyState journey, int side) {
    const VimanaPoseFrame frame = vimanaPoseFrame(journey);
    journey.playerPos = hallToWorld(journey, frame, {6.81 * side, 0, DoorZ});
    // The height is read only after x and z are set, because it belongs to the new place outside
    // the door.
    journey.playerPos.y = walkableHeightAt(journey.playerPos);

    // On the stair E does nothing.
    bool entered = steerPlayerToPoint(journey, 3.91 * side, DoorZ);
    // Multiplying by the side mirrors port onto starboard, so one range around the target of 3.91
    // serves both.
    const double out = side * toVimanaLocal(journey).x;
    holdControls(journey, {.pressedE = true}, 1);
    const WalkZone stair = side < 0 ? WalkZone::portStair : WalkZone::starboardStair;
    // Still on the stair, not aboard and with no transfer begun: the key had no effect there.
    entered = entered && !journey.aboard && journey.transfer.kind == 0 && journey.place == stair;

    // Boarding a second time shows that leaving puts the door back into a usable state. It also
    // leaves the player aboard, which the lift below needs.
    const bool boarded = boardHall(journey, side) && leaveHall(journey, side) && boardHall(journey, side);
    holdControls(journey, {.liftAxis = 1}, 30);
    const bool flies = journey.aboard && (!journey.landed || !journey.support.gangway) &&
                       vimanaHeightAboveGround(journey) > 1;
    reportCheck(context, entered && 3.87 <= out && out < 3.96 && boarded && flies,
                std::string(side < 0 ? "port" : "starboard") + " access, reboard and lift");
}

}  // namespace

void verifyVimanaAccess(VerifyContext& context) {
    // The reset comes first, since the runners, the roof and both doors are judged on this one
    // landed journey. The pull-outs make journeys of their own and leave it alone.
    JourneyState journey;
    resetJourneyAtStart(journey);
    verifyRunners(context, journey);
    verifyPullOuts(context);
    verifyRoof(context, journey);
    for (const int side : {-1, 1}) verifySideDoor(context, journey, side);
}
