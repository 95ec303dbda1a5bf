// Where the eye is and what it sees: the camera of one frame.
#pragma once

#include <cmath>

#include "foundation/vector.h"
#include "journey/journey_state.h"
#include "world/layout/shared_numbers.h"

struct CameraPose {
    Vec3 eye;
    Vec3 dir{0, 0, 1};  // unit
    double roll = 0;    // radians about `dir`
    double fov = PlainFov;

    double zoom() const { return std::tan(PlainFov / 2) / std::tan(fov / 2); }  // of the glass, else 1
};

// On foot, at the helm, behind the flying hall or through the glass: whatever the journey shows now.
CameraPose computeViewPose(const JourneyState& journey);

// Speed and height above ground by which the camera behind the hall keeps its distance. A crash or the edge
// of a cliff changes them at once: the camera follows them gently.
struct HallPace {
    double speed = 0, clearance = 0;
};
void followHallPace(HallPace& pace, const JourneyState& journey, double dt);
CameraPose computeViewPose(const JourneyState& journey, const HallPace& pace);

CameraPose aimStudyCamera(Vec3 eye, Vec3 target);

// On foot, looking along `view`: through the player's eyes, or over the shoulder.
CameraPose playerEyePoint(const JourneyState& journey, Vec3 view);
// Over the shoulder, obstacles and stairs change the arm at once: `reach`, its length in the last frame,
// follows so quickly inwards that the eye stays out of walls, and gently outwards.
void steadyShoulderArm(CameraPose& pose, const JourneyState& journey, double& reach, double dt);
// Does the hall hide the point from a walker in its zone?
bool pointBlockedByVimanaHall(const JourneyState& journey, Vec3 point);

Vec3 handHoldPoint(const JourneyState& journey);        // where carried things are held
Vec3 carriedCoilPosition(const JourneyState& journey);  // on its way to the ferry or the capstan
