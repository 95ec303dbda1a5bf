// Which saved journeys can go on: those that play can lead to, in the world as it stands today.
//
// Whoever changes ground, floors or obstacles where people save makes their saves unreadable: leave such
// places alone, or begin a new version whose walkers step clear, as those of the first six do.
#pragma once

#include "journey/journey_state.h"

// What each version added. One that an older program wrote must always open.
enum SaveVersions {
    FirstVersion = 1,
    WithErrand,
    WithChosenPlace,
    WithRainWheel,
    WithLamp,
    WithHeadroom,   // a walker's head fits where the feet stand
    WithSolidHall,  // wheels and closed side stairs stand in a walker's way; boats answer the lamp
    SaveVersion = WithSolidHall
};
inline constexpr double LatestClock = 1e12;  // days are counted in 32 bits

// May mend what an older version could not know, and tells in `stepped` whether the walker was moved.
bool canResume(JourneyState& journey, int version, bool& stepped);
