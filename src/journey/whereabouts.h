// Where the player is: the spots in the hall where something can be done, and what is underfoot and overhead.
#pragma once

#include "journey/hall_zones.h"
#include "journey/journey_state.h"

// All false while seated.
bool atHelmSeat(const JourneyState& journey);  // the hall stands or hangs still
bool walkerAtDaybed(const JourneyState& journey);
bool walkerAtCoilLocker(const JourneyState& journey);
bool walkerAtRepairCorner(const JourneyState& journey);
bool walkerAtDaybedNotCorner(const JourneyState& journey);  // at neither of the two
bool walkerAtDoorBrace(const JourneyState& journey);        // at the lookout's open side
double leanOut(const JourneyState& journey);                // 0..1: over the edge there, as the brace holds

int siteIndexAtPlayer(const JourneyState& journey);  // whose bell the walker can reach, or -1

Vec3 playerHeadPosition(const JourneyState& journey);
double supportHeightUnderPlayer(const JourneyState& journey, Vec3 point);

// The hall's exits as a walker finds them: a hanging hall can be walked, shutters close its doors.
VimanaSupport vimanaSupportForWalker(const JourneyState& journey);
