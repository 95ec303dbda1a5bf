// What the parts of one substep of flight hand to each other.
#pragma once

#include "journey/control_input.h"
#include "journey/journey_state.h"

struct FlightStep {
    const ControlInput& input;
    double h;          // seconds
    double clearance;  // above the top surface, when the substep began
    double startHeading, startBank;
};

// Moves the hall by its velocity, meets the world and perhaps touches down.
void moveHall(JourneyState& journey, const FlightStep& step);
