// Below deck: shutters, rest, the coil locker and the repair bench. And the tow that brings a wreck home.
#pragma once

#include "journey/control_input.h"
#include "journey/journey_state.h"

// Uses up R where it answers the player.
void lowerRoomActions(JourneyState& journey, ControlInput& input, double h);

double timeToNextWakeMark(double phase);  // seconds of the day until a rest ends

void towHome(JourneyState& journey);

// On deck behind the helm, looking astern.
void standOnDeck(JourneyState& journey, double pitch);
