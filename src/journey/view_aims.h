// G on foot: the view turns towards what matters here.
#pragma once

#include "journey/control_input.h"
#include "journey/journey_state.h"

void aimView(JourneyState& journey, const ControlInput& input);
