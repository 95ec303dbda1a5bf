// From keys and mouse to what the player asks for.
#pragma once

#include "app/key_state.h"
#include "journey/control_input.h"
#include "journey/journey_state.h"

// Mouse motion in counts since the last frame; dt in seconds.
ControlInput buildControlInput(const JourneyState& journey, double dt, const KeyFlags& heldKeys,
                               const KeyFlags& pressedKeys, double mouseDx, double mouseDy);
