// The story's part in every substep: what the keys do at its places, and what goes on by itself.
// A step that answers a key takes it out of `input`.
#pragma once

#include "journey/control_input.h"
#include "journey/journey_state.h"

void chooseDestination(JourneyState& journey, const ControlInput& input);  // B
void useLamp(JourneyState& journey, ControlInput& input);                  // I, and the boats that answer
void useRainWheel(JourneyState& journey, ControlInput& input);             // I
void windRainWheel(JourneyState& journey, Vec3 before);          // the walker has moved from `before`
void aimView(JourneyState& journey, const ControlInput& input);  // G on foot: towards what matters here

// The ferry's errand: what the player does ashore, and how the ferry gets on. `landed`: the hall was, when
// the substep began.
void errandWalkerStep(JourneyState& journey, ControlInput& input, bool landed);
void errandWorldStep(JourneyState& journey, bool landed, double elapsed);

struct BellMoment {
    Vec3 shipPos;
    bool pressedR, flyingFromSeat, atDaybed;
    int bellSite;  // whose bell the walker can reach, or -1
    bool landedNearStart;
};
void stepBells(BellState& bells, const BellMoment& moment, double h);
