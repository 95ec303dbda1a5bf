// The rain wheel in the lodge at Fold Camp: after the dawn rain, two turns about its drum wind a spare coil.
#pragma once

#include "foundation/maths.h"
#include "journey/control_input.h"
#include "journey/journey_state.h"

inline constexpr Vec3 RainWheelDrum{-2690.91, 107.332, -3909.71};  // y: where the walker stands
inline constexpr double RainWheelReach = 2.64, WireReach = 3.24;   // to take the wire; to keep hold of it
inline constexpr double TwoTurns = 4 * Pi;

void useRainWheel(JourneyState& journey, ControlInput& input);  // I
void windRainWheel(JourneyState& journey, Vec3 before);         // the walker has moved from `before`

bool withinRainWheelReach(Vec3 point, double radius);
int coilDayAt(double watch);                   // days begin when the first rain has filled the drum
bool drumIsFull(const JourneyState& journey);  // it has rained since the last coil was wound
