// The journey's clockwork: one frame is stepped in equal substeps of about 1/60 s.
#pragma once

#include "journey/control_input.h"
#include "journey/journey_state.h"

// One frame of dt seconds. A key press acts in its first substep only; `input` is used up.
void tickJourney(JourneyState& journey, ControlInput& input, double dt);

void stepJourney(JourneyState& journey, ControlInput input, double h);  // one substep of h seconds
void advanceWorldClock(JourneyState& journey, double h);                // its clocks and fading values
