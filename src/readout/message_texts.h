// What the journey's messages say, and who says it.
#pragma once

#include <string>

#include "journey/journey_state.h"

const char* noteText(Note note);  // "" for none

// What is said at this moment of the ferry's errand.
std::string composeErrandDialogue(const JourneyState& journey);
// The coil or the harder way, at the ferry or at the capstan.
std::string composeChoicePrompt(const JourneyState& journey, bool atCapstan);
