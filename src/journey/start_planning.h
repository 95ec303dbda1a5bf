// Where the journey starts: six candidates from the seed, one is chosen (world/places/start_anchor.h).
#pragma once

#include <string>

// Runs on a thread of its own while the window opens; read its results after joining it.
void planJourneyStart();

void logStartCandidates();
std::string writeWorldPlanReport();
