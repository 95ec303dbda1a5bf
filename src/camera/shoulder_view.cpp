// The view on foot: through the player's eyes, or from an arm's length behind the shoulder.
#include <algorithm>
#include <cmath>

#include "camera/clearance.h"
#include "camera/view_pose.h"
#include "foundation/maths.h"
#include "foundation/shaping.h"
#include "journey/whereabouts.h"
#include "world/layout/errand_spots.h"
#include "world/surface/surface.h"

namespace {

// Offsets of the eye from the head: along the view, to the right of it and above it.
struct ShoulderArm {
    double back, shoulder, lift;
};

ShoulderArm armIn(WalkZone zone) {
    switch (zone) {
        case WalkZone::outside:
            return {3.63, 0.549, 0.297};
        case WalkZone::lowerRoom:
            return {2.279, 0.717, 0.12};
        case WalkZone::deck:
        case WalkZone::lookout:
            return {2.47, 0.549, 0.297};
        default:  // stairs
            return {2.47, 0.139, 0.297};
    }
}

// Looking aft in the lower room the arm swings out, so that the daybed stays in view.
void lookAft(const JourneyState& journey, Vec3 view, ShoulderArm& arm) {
    const Vec3 p = toVimanaLocal(journey);
    const double aft = smoothStep(2.23, 1.12, std::abs(p.x)) * smoothStep(-1.46, -2.81, p.z) *
                       smoothStep(0.36, 0.96, -dot(view, directionFromYaw(journey.heading)));
    arm.back = blend(arm.back, 2.61, aft);
    arm.shoulder = blend(arm.shoulder, 1.522, aft);
}

// At the landing stage of the Wind Steps the player's back would hide what the story is about.
// Returns how far the view turns aside as well.
double lookPastStage(const JourneyState& journey, Vec3 head, Vec3 view, ShoulderArm& arm) {
    const auto weight = [&](Vec3 spot, Vec3 toSpot, double far, double near, double wide, double narrow) {
        return smoothStep(far, near, horizontalLength(journey.playerPos - spot)) *
               smoothStep(wide, narrow, dot(normalize3(toSpot), view));
    };
    const Vec3 haul = stageSpotB1, lamp = stageSpotB2;
    const double atLamp = weight(lamp, lamp - journey.playerPos, 4.76, 2.81, 0.28, 0.887);
    const double atHaul = weight(haul, CapstanCrank - head, 4.21, 2.85, 0.354, 0.924);
    arm.shoulder = blend(arm.shoulder, 2.25, std::max(atHaul, atLamp));
    arm.back = blend(arm.back, 3.03, atHaul);
    return atHaul;
}

// The hall stops the arm at the last free step.
double armInHall(const JourneyState& journey, Vec3 head, Vec3 arm, double clear) {
    if (vectorLength(head - journey.shipPos) >= 22) return clear;
    const int steps = static_cast<int>(std::ceil(vectorLength(arm) / 0.064));
    for (int i = 1; i <= steps; ++i) {
        const double t = static_cast<double>(i) / steps;
        if (clear <= t) break;
        if (pointBlockedByVimanaHall(journey, head + t * arm)) return static_cast<double>(i - 1) / steps;
    }
    return clear;
}

// The arm is tested against the ground and the great waters; floors and streams lie above them. The eye rises
// over them, or comes in where they lie higher than head and eye.
Vec3 aboveFloors(Vec3 head, Vec3 eye) {
    const auto lowest = [](Vec3 point) { return topSurfaceHeightAt(point) + 0.15; };
    while (lowest(eye) > std::max(head.y, eye.y) && vectorLength(eye - head) > 0.2)
        eye = head + 0.8 * (eye - head);
    eye.y = std::max(eye.y, std::min(lowest(eye), head.y));
    return eye;
}

}  // namespace

CameraPose playerEyePoint(const JourneyState& journey, Vec3 view) {
    const Vec3 head = playerHeadPosition(journey), right = rightOf(directionFromYaw(journey.yaw));
    const Vec3 up = cross(view, right);
    double fade = smoothstep01(journey.outsideViewFade);
    if (walkerAtDoorBrace(journey)) fade *= smoothStep(1.143, 0.462, -journey.pitch);
    if (fade < 0.001) return {head, view};

    const WalkZone zone = journey.place;
    ShoulderArm arm = armIn(zone);
    double aside = 0;
    if (zone == WalkZone::lowerRoom) lookAft(journey, view, arm);
    if (zone == WalkZone::outside && journey.ferry.mission >= Errand::crossing)
        aside = lookPastStage(journey, head, view, arm);

    Vec3 eye = head + fade * (arm.lift * up + arm.shoulder * right - arm.back * view - 0.127 * WorldUp);
    double clear = 1;
    if (zone == WalkZone::outside)
        clear = probeCameraArm(head, eye, true);
    else
        eye.y = std::clamp(eye.y, head.y - 0.603, head.y + (zone == WalkZone::lowerRoom ? 0.163 : 0.514));
    clear = armInHall(journey, head, eye - head, clear);
    if (aside > 0) view = normalize3(view - 0.384 * clear * aside * fade * right);
    eye = head + clear * (eye - head);
    if (zone == WalkZone::outside) eye = aboveFloors(head, eye);
    return {eye, view};
}

void steadyShoulderArm(CameraPose& pose, const JourneyState& journey, double& reach, double dt) {
    constexpr double outwards = 9;  // per second
    const Vec3 head = playerHeadPosition(journey), arm = pose.eye - head;
    const double length = journey.aboard ? 0 : vectorLength(arm);
    // Never longer than what is clear now, or the eye would look through walls.
    reach = std::min(length, reach + (length - reach) * (1 - expExact(-outwards * dt)));
    if (length > 0.01) pose.eye = head + reach / length * arm;
}
