// The player on foot: walking, sliding along walls, and falling off edges.
#pragma once

#include "journey/control_input.h"
#include "journey/journey_state.h"

void stepWalker(JourneyState& journey, const ControlInput& input, double h);

// False when the step is refused; then only messages have changed.
bool tryWalkerMove(JourneyState& journey, Vec3 step, double h);

// A fall carries the player on in `direction`. It ends on safe ground, or back on the hall's deck.
void beginWalkerFall(JourneyState& journey, Vec3 direction);
void stepWalkerFall(JourneyState& journey, double h);

// Moves a walker who stands inside something to the nearest free spot within 6 m; false when there is none.
bool findFreeStandingSpot(JourneyState& journey);
