// Where the journey leads next: a mooring place, chosen by the story or by hand.
#pragma once

#include "journey/control_input.h"
#include "journey/journey_state.h"

int storyDestination(const JourneyState& journey);  // the story's own
int storyStage(const JourneyState& journey);        // or the one chosen by hand

void chooseDestination(JourneyState& journey, const ControlInput& input);  // B
