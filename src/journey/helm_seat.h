// The helm seat, and the short walks into it and out of it.
#pragma once

#include "journey/journey_state.h"

inline constexpr double SeatedPitch = -0.071;  // of the view ahead

void takeHelmSeat(JourneyState& journey);   // begins the walk in
void leaveHelmSeat(JourneyState& journey);  // begins the walk out, if the hall stands or hangs still
void advanceSeatTransfer(JourneyState& journey, double h);

// Hall-local; t is 0 where the walk begins on deck and 1 in the seat.
Vec3 seatPathPoint(const SeatTransfer& transfer, double t);
