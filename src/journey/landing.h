// Where can the hall stand, and which of its exits open there? And: may it hang still in the air?
#pragma once

#include "journey/journey_state.h"

// Why the hall cannot land.
enum LandingRefusal { Accepted, WaterTooNear, TooSteep, Uneven, NoRoom, NoExit };

struct LandingSurvey {
    VimanaSupport support;
    LandingRefusal refusal = Accepted;
};

// The ground alone: a plane fitted under the hull, water, headroom in the rock, and the exits.
LandingSurvey hallGroundSupport(Vec3 position, double heading);

enum class HallExit { Port = -1, Stern, Starboard };
// `foot` becomes the hall-local height at which its stair ends.
bool exitCanOpen(Vec3 hallPosition, const VimanaPoseFrame& frame, HallExit exit, double& foot);

// ... with the buildings, trees and rock around. `surface` is the height of the top surface there.
LandingSurvey surveyLandingSpot(Vec3 position, double surface, double heading);

void holdCommand(JourneyState& journey);  // J: hang still, or go on
bool canHoldHere(const JourneyState& journey);
