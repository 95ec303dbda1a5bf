#include "verify/scripted_walks.h"

#include <algorithm>
#include <cmath>
#include <ostream>

#include "foundation/maths.h"
#include "foundation/run_log.h"
#include "journey/tick.h"
#include "journey/whereabouts.h"
#include "vimana/hall.h"
#include "world/layout/rain_house.h"
#include "world/layout/sites.h"
#include "world/places/colliders.h"
#include "world/surface/surface.h"
#include "world/surface/water_distance.h"

namespace {

void tickOnce(JourneyState& journey, ControlInput input) { tickJourney(journey, input, ScriptTick); }

bool walkThrough(JourneyState& journey, std::initializer_list<PlanPoint> places) {
    return std::ranges::all_of(places, [&](PlanPoint p) { return steerPlayerToPoint(journey, p.x, p.z); });
}

bool inLowerRoom(const JourneyState& journey) {
    return !journey.aboard && journey.place == WalkZone::lowerRoom && !atHelmSeat(journey);
}

// Between the hall's pillars nothing may touch the walker; elsewhere the feet are on the floor.
bool standsSoundly(Vec3 feet) {
    if (insideRainHouseRectangle(feet)) {
        const Vec3 p = feet - SiteAnchorTable[RainHouse].position;
        if (std::ranges::any_of(rainHouseObstacleBoxes(), [&](const ColliderBox& box) {
                return contains(planOf(box), p.x, p.z, 0.233) && box.y0 < p.y + 1.84 && p.y < box.y1 - 0.035;
            }))
            return false;
    }
    return std::abs(walkableHeightAt(feet) - feet.y) < 0.001;
}

}  // namespace

void runScriptedTicks(JourneyState& journey, const ControlInput& held, int count, int& sunk) {
    for (int i = 0; i < count; ++i) {
        tickOnce(journey, held);
        const double surface = topSurfaceHeightAt(journey.playerPos);
        if (!std::isfinite(surface) || surface > journey.playerPos.y + 0.005) ++sunk;
    }
}

bool pressUseAndSettle(JourneyState& journey) {
    const bool wasSeated = journey.aboard;
    tickOnce(journey, {.pressedE = true});
    for (int i = 0; i < 85 && journey.transfer.kind != 0; ++i) tickOnce(journey, {});
    return journey.transfer.kind == 0 && journey.aboard != wasSeated;
}

bool steerPlayerToPoint(JourneyState& journey, double x, double z) {
    const Vec3 ahead = directionFromYaw(journey.heading);
    for (int round = 0; round < 915 && !journey.aboard && journey.transfer.kind == 0; ++round) {
        const Vec3 local = toVimanaLocal(journey);
        const Vec3 way = (x - local.x) * rightOf(ahead) + (z - local.z) * ahead;
        const double distance = horizontalLength(way);
        if (distance < 0.005) return true;

        const Vec3 wish = way * (1 / std::max(distance, 0.08)), view = directionFromYaw(journey.yaw);
        const Vec3 feet = journey.playerPos, head = playerHeadPosition(journey);
        tickOnce(journey, {.thrustAxis = dot(wish, view), .strafeAxis = dot(wish, rightOf(view))});

        const Vec3 moved = journey.playerPos - feet;
        if (horizontalLength(moved) < 1e-6 || std::abs(moved.y) > 0.249) return false;
        if (vectorLength(playerHeadPosition(journey) - head) > 0.246) return false;
        if (walkableHeightAt(journey.playerPos) - 0.005 > journey.playerPos.y) return false;
        if (waterSignedDistance(journey.playerPos) < 0) return false;
    }
    return false;
}

bool walkDeckRoute(JourneyState& journey, int side, bool toHelm) {
    if (side == 0) return steerPlayerToPoint(journey, 0, toHelm ? 3.347 : -16.3);
    const VimanaSupport support = vimanaSupportForWalker(journey);
    if (support.shuttered || !(side < 0 ? support.port : support.starboard)) return false;
    if (toHelm)
        return walkThrough(journey, {{LowerStairX, DoorZ}}) && inLowerRoom(journey) &&
               walkThrough(journey, {{LowerStairX, 3.347}, {0, 3.347}});
    return walkThrough(journey, {{LowerStairX, 3.347}, {LowerStairX, DoorZ}}) && inLowerRoom(journey) &&
           walkThrough(journey, {{5.46 * side, DoorZ}});
}

bool leaveHall(JourneyState& journey, int side) {
    return journey.landed && journey.aboard && pressUseAndSettle(journey) && atHelmSeat(journey) &&
           walkDeckRoute(journey, side, false) && journey.place == WalkZone::outside;
}

bool boardHall(JourneyState& journey, int side) {
    return journey.landed && !journey.aboard && walkDeckRoute(journey, side, true) && atHelmSeat(journey) &&
           pressUseAndSettle(journey) && journey.aboard;
}

void walkHallLeg(HallWalk& walk, double x, double z) {
    constexpr double stair = 0.121;  // a tread more than a ramp rises in one tick
    JourneyState& journey = walk.journey;
    const Vec3 hall = SiteAnchorTable[RainHouse].position, target = hall + Vec3{x, 0, z};
    const auto way = [&] { return target - journey.playerPos; };
    for (int i = 0; i < 800 && horizontalLength(way()) >= 0.002; ++i) {
        const Vec3 from = journey.playerPos;
        const double speed = walk.run ? 10 : 4.8;
        tickOnce(journey, {.thrustAxis = std::min(60 * horizontalLength(way()) / speed, 1.0),
                           .lookYaw = atan2Exact(way().x, way().z) - journey.yaw,
                           .heldShift = walk.run});
        ++walk.ticks;
        const Vec3 moved = journey.playerPos - from;
        walk.rises += moved.y > stair;
        walk.descents += moved.y < -stair;
        walk.maxStep = std::max(walk.maxStep, std::abs(moved.y));
        walk.sound = walk.sound && standsSoundly(journey.playerPos);
        if (horizontalLength(moved) < 1e-7) break;
        walk.walked += horizontalLength(moved);
    }
    if (horizontalLength(way()) <= 0.003) return;
    const Vec3 at = journey.playerPos - hall;
    runLog() << "hall walk blocked " << x << "," << z << " at " << at.x << "," << at.z << std::endl;
    walk.sound = false;
}

HallWalk walkRainHouseHall(bool run) {
    constexpr PlanPoint route[] = {{-32, 0},     {-41.7, 0}, {-37, 0},     {-37, -11.2},
                                   {-37, 0},     {-27.3, 0}, {-27.3, 4.4}, {-14.1, 4.4},
                                   {-27.3, 4.4}, {-27.3, 0}, {-14, 0}};
    HallWalk walk;
    walk.run = run;
    walk.journey.shipPos = SiteAnchorTable[RainHouse].position;
    walk.journey.playerPos = walk.journey.shipPos + Vec3{-14, 0, 0};
    walk.journey.playerPos.y = walkableHeightAt(walk.journey.playerPos);
    for (const PlanPoint place : route) walkHallLeg(walk, place.x, place.z);
    runLog() << "hall speed=" << (run ? 10 : 4.8) << " walked=" << walk.walked << " max step=" << walk.maxStep
             << " rises=" << walk.rises << " descents=" << walk.descents << std::endl;
    return walk;
}

bool hallWalkPassed(const HallWalk& walk) {
    return walk.sound && walk.rises == 10 && walk.descents == 10 && walk.maxStep < 0.152 && walk.walked > 104;
}
