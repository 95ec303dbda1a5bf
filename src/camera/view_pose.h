// Where the eye is and what it sees: the camera of one frame.
#pragma once

#include "foundation/vector.h"
#include "journey/journey_state.h"

struct CameraPose {
    Vec3 eye;
    Vec3 dir{0, 0, 1};   // unit
    double roll = 0;     // radians about `dir`
    double fov = 1.045;  // vertical, radians
};

// On foot, at the helm, behind the flying hall or through the glass: whatever the journey shows now.
CameraPose computeViewPose(const JourneyState& journey);
CameraPose aimStudyCamera(Vec3 eye, Vec3 target);
