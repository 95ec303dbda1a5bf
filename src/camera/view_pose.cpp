/*
 * Turns the journey's state into a camera pose. A walker gets the view on foot; aboard, the
 * spyglass comes first if it has something to show, then the helm, then the chase view behind the
 * hall. The chase view mixes a high and a low position by speed, height and pitch, and shortens
 * its arm where the world is in the way. It depends on a HallPace that the caller keeps and
 * followHallPace eases along, so the camera does not jump with sudden changes. The last two
 * functions place what the walker holds or hands over.
 */
#include "camera/view_pose.h"

#include <algorithm>
#include <optional>

#include "camera/clearance.h"
#include "foundation/maths.h"
#include "foundation/shaping.h"
#include "journey/boats.h"
#include "journey/errand.h"
#include "journey/shown_weights.h"
#include "journey/whereabouts.h"
#include "vimana/hall.h"
#include "world/surface/surface.h"

namespace {

// The player's gaze: `up` and `right` complete it.
struct Gaze {
    // The three vectors `view`, `up` and `right` are at right angles to each other; `ahead`
    // ignores the pitch.
    Vec3 view, up, right, ahead;  // ahead: level
    double pitch;
};

Gaze gazeOf(const JourneyState& journey) {
    const double pitch = journey.pitch;
    const Vec3 ahead = directionFromYaw(viewYaw(journey)), right = rightOf(ahead);
    const Vec3 view = cosExact(pitch) * ahead + sinExact(pitch) * WorldUp;
    return {view, cross(view, right), right, ahead, pitch};
}

// `halfSize` metres round the target fill the glass.
CameraPose throughGlass(Vec3 eye, Vec3 target, double halfSize, double narrowest) {
    CameraPose pose = aimStudyCamera(eye, target);
    // A half size of 14 at 140 m gives an angle of about 0.1 and a field of view of about 0.2. The
    // clamp keeps the glass from showing more than the plain view does.
    const double angle = atan2Exact(halfSize, vectorLength(target - eye));
    pose.fov = std::clamp(2 * angle, narrowest, PlainFov);
    return pose;
}

std::optional<CameraPose> passingBoatView(const JourneyState& journey) {
    const int boat = moverNearPoint(journey.shipPos, journey.watch);
    // An empty result makes computeViewPose fall through to the ordinary views.
    if (boat < 0) return {};
    const Vec3 eye = journey.shipPos + 11.67 * WorldUp;
    const Vec3 target = scheduledMoverPose(boat, journey.watch, journey.shipPos).position + 4.35 * WorldUp;
    // A target almost straight above or below the eye gives no usable view.
    if (horizontalLength(target - eye) <= 1) return {};
    return throughGlass(eye, target, 14, 0.093);
}

std::optional<CameraPose> followedFerryView(const JourneyState& journey, const VimanaPoseFrame& frame) {
    const Vec3 target = ferryPosition(journey.ferry) + 2.05 * WorldUp;
    const Vec3 pivot = hallToWorld(journey, frame, {0, 5.7, 0});
    // The eye leaves the hall towards the ferry, so the hall itself ends up behind it.
    const Vec3 wanted = pivot + 14 * normalize3(target - pivot) + 3.4 * WorldUp;
    const bool nearGround = vimanaHeightAboveGround(journey) < 91;
    const Vec3 eye = pivot + probeCameraArm(pivot, wanted, nearGround) * (wanted - pivot);
    if (vectorLength(target - eye) <= 2) return {};
    return throughGlass(eye, target, 22, 0.024);
}

std::optional<CameraPose> glassView(const JourneyState& journey, const VimanaPoseFrame& frame) {
    if (!journey.glass || helpless(journey)) return {};
    if (journey.landed && journey.ferry.mission == Errand::done) return passingBoatView(journey);
    if (!journey.landed && journey.ferry.mission == Errand::crossing)
        return followedFerryView(journey, frame);
    return {};
}

constexpr double ChaseLowBelow = 74;  // metres above ground

// The clearance is capped before it is smoothed. Coming down from a great height, the low view
// then starts to blend in from 74 and not only after the smoothed value has sunk that far.
HallPace hallPace(const JourneyState& journey) {
    return {horizontalLength(journey.shipVel), std::min(vimanaHeightAboveGround(journey), ChaseLowBelow)};
}

// ... or so close to it that one sees only planks.
bool insideHall(Vec3 local) {
    return std::abs(local.x) < 4.9 && std::abs(local.z) < 9.3 && local.y > -0.4 && local.y < 12;
}

// Where a slope leaves no room behind the hall.
CameraPose aboveRoof(Vec3 roof, Vec3 ahead) {
    // The arm goes 13 up and 5 back from the roof, and is itself probed against the slope.
    const Vec3 arm = 13 * WorldUp - 5 * ahead;
    return aimStudyCamera(roof + probeCameraArm(roof, roof + arm, true) * arm,
                          roof - 5 * WorldUp + 9 * ahead);
}

// Behind and above the hall; to its side and closer in when it flies low.
CameraPose chaseView(const JourneyState& journey, const VimanaPoseFrame& frame, const Gaze& gaze,
                     const HallPace& pace) {
    const auto& [view, up, right, ahead, pitch] = gaze;
    const double fast = smoothStep(39, 146, pace.speed);
    const double down = smoothStep(0.37, 1.208, -pitch), orbit = sinExact(journey.orbit);
    const Vec3 pivot = hallToWorld(journey, frame, {0, 3.7544, 0});

    // Slow and level, the eye is 10.32 up and 40.1 back; at full speed it is 15.61 up and 49.6
    // back. Looking down brings it to 6.28 up and swings it to the side.
    const double rise = blend(10.32 + 5.29 * fast, 6.28, down);
    const double back = 40.1 + 9.5 * fast + 6.39 * down * (1 - fast);
    const double side = blend(10.1 * smoothStep(1, 29, pace.clearance) + 10.7 * orbit, 19.6, down);
    Vec3 eye = pivot - back * view + rise * up - side * right;

    // This weight is 1 only near the ground, at low speed and without looking down; any of the
    // three can bring it to 0, which leaves the high position alone.
    const double low = (1 - smoothStep(1, ChaseLowBelow, pace.clearance)) * (1 - down) * (1 - fast);
    if (low > 0) {
        const double lookUp = smoothStep(0.038, 1.218, pitch), closer = smoothStep(0.036, 1.041, pitch);
        const Vec3 lowEye = pivot - blend(22.3, 12.0, closer) * ahead +
                            (blend(10.87, 0.722, lookUp) + 21.12 * std::max(-pitch, 0.0)) * WorldUp -
                            blend(4.55, 1.36, lookUp) * orbit * right;
        eye = eye + low * (lowEye - eye);
    }
    // Unlike pace.clearance this is neither capped nor smoothed, because the collision tests need
    // the real height.
    const double clearance = vimanaHeightAboveGround(journey);
    bool nearGround = clearance < 91;
    // The eye is lifted over the ground beneath it, but for that reason never to more than 9 above
    // the pivot; steeper slopes are left to the probe.
    if (nearGround)
        eye.y = std::max({eye.y, pivot.y - 0.787 - 0.84 * std::max(clearance, 0.0),
                          std::min(pivot.y + 9, topSurfaceHeightAt(eye) + 1.39)});
    else  // high up, but a slope may stand behind the hall
        nearGround = topSurfaceHeightAt(eye) > eye.y;
    eye = pivot + probeCameraArm(pivot, eye, nearGround) * (eye - pivot);
    // The shortened arm can end within the hall's own bounds, so this check must follow the probe.
    if (insideHall(worldToHall(journey, frame, eye)))
        return aboveRoof(hallToWorld(journey, frame, {0, 11, 0}), ahead);

    CameraPose pose{eye, view};
    if (low > 0) {  // the view turns to the hall, and up past it when the player looks up
        const Vec3 toHall = pivot + 1.11 * frame.up - eye;
        const double lift = 1.08 * smoothStep(0.51, 1.29, pitch) + 0.21 * std::max(pitch, 0.0);
        // Taking out the part along `right` lets the view tilt towards the hall without turning
        // sideways from where the player looks.
        const Vec3 turned = normalize3(normalize3(toHall - dot(toHall, right) * right) + lift * WorldUp);
        pose.dir = normalize3(view + low * (turned - view));
    }
    return pose;
}

}  // namespace

CameraPose aimStudyCamera(Vec3 eye, Vec3 target) { return {eye, normalize3(target - eye)}; }

CameraPose computeViewPose(const JourneyState& journey) {
    // Without a remembered pace the present one is used, so this view is not smoothed.
    return computeViewPose(journey, hallPace(journey));
}

void followHallPace(HallPace& pace, const JourneyState& journey, double dt) {
    const HallPace now = hallPace(journey);
    // The share depends on dt so that the easing is the same at any frame rate: half a second
    // covers about 63% of the gap, and a dt of 0 changes nothing.
    const double share = 1 - expExact(-2 * dt);
    pace.speed += share * (now.speed - pace.speed);
    pace.clearance += share * (now.clearance - pace.clearance);
}

CameraPose computeViewPose(const JourneyState& journey, const HallPace& pace) {
    const Gaze gaze = gazeOf(journey);
    if (!journey.aboard) return playerEyePoint(journey, gaze.view);
    const VimanaPoseFrame frame = vimanaPoseFrame(journey);
    if (const auto glass = glassView(journey, frame)) return *glass;

    // Looking along the heading shows the full bank, looking abeam none, and looking aft the
    // opposite tilt.
    const double roll = cosExact(viewYaw(journey) - journey.heading) * journey.bank;
    if (journey.pilot) return {hallToWorld(journey, frame, HelmEye), gaze.view, 0.937 * roll};
    CameraPose pose = chaseView(journey, frame, gaze, pace);
    pose.roll = 0.397 * roll;
    return pose;
}

Vec3 handHoldPoint(const JourneyState& journey) {
    // The hand follows the gaze only within these limits. At level pitch it is 0.51 ahead of the
    // head, 0.31 to the right and 0.193 below.
    const double pitch = std::clamp(journey.pitch, -0.94, 0.65);
    const double c = cosExact(pitch), s = sinExact(pitch);
    const Vec3 ahead = directionFromYaw(journey.yaw);
    return playerHeadPosition(journey) + (0.51 * c + 0.193 * s) * ahead + 0.31 * rightOf(ahead) +
           (0.51 * s - 0.193 * c) * WorldUp;
}

Vec3 carriedCoilPosition(const JourneyState& journey) {
    const FerryState& ferry = journey.ferry;
    const Vec3 target =
        ferry.coilPaid ? haulSpot + Vec3{-1.062, 0.851, 0} : familySpot + Vec3{0, 1.126, -0.351};
    const double weight = coilHandoverWeight(ferry);
    // Once handed over, the coil no longer depends on the walker.
    if (weight >= 1) return target;
    const Vec3 start =
        handHoldPoint(journey) - 0.17 * rightOf(directionFromYaw(journey.yaw)) - 0.046 * WorldUp;
    // The sine is 0 at both ends and lifts the coil by 0.184 halfway, so it travels in an arc that
    // meets hand and target exactly.
    return start + weight * (target - start) + 0.184 * sinExact(Pi * weight) * WorldUp;
}
