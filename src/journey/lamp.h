// Oyla's lamp: its wick hangs at the mooring post of Wind Steps and burns only high above the weather. A
// boat that passes its light answers.
#pragma once

#include "journey/boats.h"
#include "journey/control_input.h"
#include "journey/journey_state.h"

inline constexpr double StillAir = 14000;  // metres

void useLamp(JourneyState& journey, ControlInput& input);  // I, and the boats that answer

bool bracedLookingDownFromDoor(const JourneyState& journey);  // where the wick is in reach

// How near the boat comes to the burning lamp, 0..1; it answers above the second number.
double lampReplyWeight(const BoatPose& boat, Vec3 ship, Vec3 player, LampStage lamp);
inline constexpr double LampIsSeen = 0.526;
