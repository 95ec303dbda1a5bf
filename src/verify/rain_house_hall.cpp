// The Rain House stands on solid ground, its steps can be walked and run, and what is solid stops a body.
#include <algorithm>
#include <cmath>
#include <ostream>

#include "foundation/maths.h"
#include "foundation/run_log.h"
#include "journey/hull_contacts.h"
#include "journey/tick.h"
#include "verify/scripted_walks.h"
#include "verify/suites.h"
#include "world/layout/colliders.h"
#include "world/layout/rain_house.h"
#include "world/layout/sites.h"
#include "world/places/colliders.h"
#include "world/surface/surface.h"
#include "world/surface/water_distance.h"

namespace {

// Checks the ground under the Rain House on a grid of points, then sends walkers over it. One
// route round the hall is walked and then run with the same legs, four short runs must end at
// something solid, and the hull is tested at the berth and beside it. Positions are given in the
// site's frame and shifted by Site before the world is asked about them.
constexpr Vec3 Site = SiteAnchorTable[RainHouse].position;
constexpr Rect Apron{-14, 14, -7, 7};

// clang-format off
constexpr Rect Foundations[] = {  // in the site's frame; the platform of the hall has its own outline
    {-23.5,  -14.5,     3.36,   5.34}, {-22.25, -20.075, -1.74,   1.74}, {-38.62, -35.38, -9.675, -7.5},
    // steps and quay
    {-43.9,  -40,     -12.1,   -9.1 }, {-33.5,  -25,    -12.1,   -9.9 }, {-39.9,  -29.9, 10.52,  12.16},
    {-20,    -13.9,   -13.6,  -10.3 }, { 16.52,  24,     -9.1,   -6.56}, { 17.72,  25.4,  6.15,   8.2 },
    // garden and walls
    {-43.68, -27.66,    8.94,   9.84}, {-30.4,  -12.88,  -9.63,  -8.89},
    { 15.1,   25,      -5.82,  -5.04}, { 16.3,   25.83,   4.74,   5.52},
    // ramp and apron
    {-22.25, -14,      -1.74,   1.74}, { 14,     30.5,   -2.1,    2.1 }, { 27.2,   32,   -9,      9   },
    Apron,
};
// clang-format on

bool onFoundation(double x, double z) {
    return insideDeckPolygon(x, z) ||
           std::ranges::any_of(Foundations, [&](const Rect& rect) { return contains(rect, x, z); });
}

// A walker there, in the site's frame, would touch something solid.
bool touchesObstacle(Vec3 feet) {
    // The plan of each box is widened by 0.233 for the body. With the feet at 0, a box from 1.84
    // upwards passes overhead, and one whose top is at 0.035 or lower is stepped over.
    return std::ranges::any_of(rainHouseObstacleBoxes(), [&](const ColliderBox& box) {
        return contains(planOf(box), feet.x, feet.z, 0.233) && box.y0 < feet.y + 1.84 &&
               feet.y < box.y1 - 0.035;
    });
}

void verifyFoundations(VerifyContext& context) {
    int count = 0, dry = 0, open = 0;
    double gap = 0;
    // The quarter-metre grid runs from -46 to 32 in x and from -15 to 13.75 in z, which takes in
    // all the rectangles above. A larger foundation needs wider limits here.
    for (int i = -60; i <= 55; ++i)
        for (int j = -184; j <= 128; ++j) {
            const double x = 0.25 * j, z = 0.25 * i;
            if (!onFoundation(x, z)) continue;
            const Vec3 point = Site + Vec3{x, 0, z};
            ++count;
            gap = std::max(gap, std::abs(groundHeightAt(point) - Site.y));
            dry += waterSignedDistance(point) > 4;
            // Only the apron has to be free of obstacles; points elsewhere count as open, so that
            // the total can be compared with count.
            open += !contains(Apron, x, z) || !touchesObstacle({x, 0, z});
        }
    runLog() << "hall foundations=" << count << " dry=" << dry << " max gap=" << gap << " apron free=" << open
             << std::endl;
    reportCheck(context, gap < 0.008 && dry == count && open == count,
                "continuous rock under steps, quay, garden, hall and ramp");
}

// Round the hall, up and down all its steps.
struct HallWalk {
    JourneyState journey;
    bool run = false;  // Shift held
    int rises = 0, descents = 0;
    double maxStep = 0, walked = 0;
    bool sound = true;  // the walker never stood inside anything
};

// Between the hall's pillars nothing may touch the walker; elsewhere the feet are on the floor.
bool standsSoundly(Vec3 feet) {
    // The obstacle boxes are in the site's frame, the rectangle test and the floor height in the
    // world's, so only the first of these gets the difference.
    if (insideRainHouseRectangle(feet) && touchesObstacle(feet - Site)) return false;
    return std::abs(walkableHeightAt(feet) - feet.y) < 0.001;
}

void walkHallLeg(HallWalk& walk, double x, double z) {
    constexpr double stair = 0.121;  // a tread more than a ramp rises in one tick
    JourneyState& journey = walk.journey;
    const Vec3 target = Site + Vec3{x, 0, z};
    // Worked out anew at each use, because the player moves with every tick.
    const auto way = [&] { return target - journey.playerPos; };
    for (int i = 0; i < 800 && horizontalLength(way()) >= 0.002; ++i) {
        const Vec3 from = journey.playerPos;
        const double speed = walk.run ? 10 : 4.8;
        // Thrust is cut near the target so that the last tick does not overshoot: with 0.04 left
        // at walking speed it is 60 * 0.04 / 4.8 = 0.5. The look is turned by the remaining angle,
        // so the walker corrects its course each tick.
        ControlInput input{.thrustAxis = std::min(60 * horizontalLength(way()) / speed, 1.0),
                           .lookYaw = atan2Exact(way().x, way().z) - journey.yaw,
                           .heldShift = walk.run};
        tickJourney(journey, input, ScriptTick);
        const Vec3 moved = journey.playerPos - from;
        walk.rises += moved.y > stair;
        walk.descents += moved.y < -stair;
        walk.maxStep = std::max(walk.maxStep, std::abs(moved.y));
        walk.sound = walk.sound && standsSoundly(journey.playerPos);
        // A walker that no longer moves is blocked, and the remaining ticks would change nothing.
        if (horizontalLength(moved) < 1e-7) break;
        walk.walked += horizontalLength(moved);
    }
    // Slightly wider than the 0.002 that ends the loop, so a walker that stopped just short still
    // counts as arrived.
    if (horizontalLength(way()) <= 0.003) return;
    const Vec3 at = journey.playerPos - Site;
    runLog() << "hall walk blocked " << x << "," << z << " at " << at.x << "," << at.z << std::endl;
    walk.sound = false;
}

HallWalk walkRainHouseHall(bool run) {
    // The route ends where it begins, at (-14, 0), so it climbs as often as it descends. Its legs
    // add up to 113 in plan.
    constexpr PlanPoint route[] = {{-32, 0},     {-41.7, 0}, {-37, 0},     {-37, -11.2},
                                   {-37, 0},     {-27.3, 0}, {-27.3, 4.4}, {-14.1, 4.4},
                                   {-27.3, 4.4}, {-27.3, 0}, {-14, 0}};
    HallWalk walk;
    walk.run = run;
    walk.journey.shipPos = Site;
    walk.journey.playerPos = walk.journey.shipPos + Vec3{-14, 0, 0};
    walk.journey.playerPos.y = walkableHeightAt(walk.journey.playerPos);
    for (const PlanPoint place : route) walkHallLeg(walk, place.x, place.z);
    runLog() << "hall speed=" << (run ? 10 : 4.8) << " walked=" << walk.walked << " max step=" << walk.maxStep
             << " rises=" << walk.rises << " descents=" << walk.descents << std::endl;
    return walk;
}

bool hallWalkPassed(const HallWalk& walk) {
    // Taking two treads in one tick would count as one rise and lift the walker by more than
    // 0.242, so both the counts and the limit of 0.152 would show it.
    return walk.sound && walk.rises == 10 && walk.descents == 10 && walk.maxStep < 0.152 && walk.walked > 104;
}

// Runs against something solid, which stops it after `expected` metres, and steps back.
bool runAndReverse(double x, double z, double yaw, double expected) {
    JourneyState journey;
    journey.shipPos = Site;
    journey.playerPos = Site + Vec3{x, 0, z};
    journey.playerPos.y = walkableHeightAt(journey.playerPos);
    journey.yaw = yaw;
    const auto runFor = [&](int ticks, double thrust) {
        const Vec3 from = journey.playerPos;
        holdControls(journey, {.thrustAxis = thrust, .heldShift = true}, ticks);
        return horizontalLength(journey.playerPos - from);
    };
    // The order matters: the way back starts from where the obstacle stopped the run. Both are
    // measured between end points, so a walker stuck at the obstacle shows as a short way back.
    const double there = runFor(44, 1), back = runFor(3, -1);
    return expected - 0.25 < there && there <= expected && back > 0.42;
}

bool eavesAndPostsHold() {
    bool hold = true;
    for (int k = -30; k <= 30; ++k) {
        const double yaw = Pi / 2 + 0.01 * k;
        // The hull is turned up to 0.3 radians either way in 61 steps. At the berth no angle may
        // touch the hall; at 8.17 to either side every angle must.
        hold &= !hullHitsHallStructures(Site + Vec3{0, 0.008, 0}, yaw, 0);
        for (const double side : {-8.17, 8.17})
            hold &= hullHitsHallStructures(Site + Vec3{4, 0.008, side}, yaw, 0);
    }
    return hold;
}

}  // namespace

void verifyRainHouseHall(VerifyContext& context) {
    verifyFoundations(context);
    reportCheck(context, hallWalkPassed(walkRainHouseHall(false)),
                "walk both flights, through the hall and up and down the contour ramp");
    reportCheck(context, hallWalkPassed(walkRainHouseHall(true)),
                "run both flights, through the hall and up and down the contour ramp");
    // Yaw 0 faces +z and Pi / 2 faces +x. The first run starts at x = 28 and so has to end above
    // 31.375 and at 31.625 at most.
    reportCheck(context,
                runAndReverse(28, 0, Pi / 2, 3.625) && runAndReverse(-33, 2, Pi / 2, 1.401) &&
                    runAndReverse(-18, -16.5, 0, 2.67) && runAndReverse(-40, 0, -Pi / 2, 2.064),
                "stop at rail, shaft, flower bed and seat, then walk away");
    reportCheck(context, eavesAndPostsHold(), "oriented eaves clear at the berth and stop at both posts");
}
