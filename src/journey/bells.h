// The three bells, rung in order, and the rest that the pass wind asks for after the first.
#pragma once

#include "journey/journey_state.h"

inline constexpr double PassWind = 0.46;  // the least that the second bell needs
inline constexpr double PassRest = 4.32;  // played seconds of the rest

struct BellMoment {
    Vec3 shipPos;
    bool pressedR, flyingFromSeat, atDaybed;
    int bellSite;  // whose bell the walker can reach, or -1
    bool landedNearStart;
};
void stepBells(BellState& bells, const BellMoment& moment, double h);

bool isValidBellState(const BellState& bells);  // can a journey get there?
