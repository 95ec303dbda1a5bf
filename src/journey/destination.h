// Where the journey leads next: a mooring place, chosen by the story or by hand.
#pragma once

#include "journey/control_input.h"
#include "journey/journey_state.h"

int storyStage(const JourneyState& journey);

void chooseDestination(JourneyState& journey, const ControlInput& input);  // B
