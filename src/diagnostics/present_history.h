// How smoothly the game runs: the first frames of a run, the frame rate on the screen, and pose lines.
#pragma once

#include "diagnostics/frame_facts.h"
#include "journey/journey_state.h"

// Slow frames of the first two seconds, and the first presents.
struct EarlyFrameMonitor {};
void noteOpeningHitch(EarlyFrameMonitor& monitor, const FrameFacts& facts, double wallSeconds);
void recordArrivalPresent(EarlyFrameMonitor& monitor, const FrameFacts& facts);
void logPresentHistory(EarlyFrameMonitor& monitor);  // once

struct FrameTimeStats {
    int framesPerSecond = 0;
    int p95Tenths = 0;  // of a millisecond: the 95th percentile of the frame times
};
// A frame that does not count clears the figures.
void updateFrameTimeStats(FrameTimeStats& stats, bool counts, double wallSeconds);

void logPoseLine(const JourneyState& journey, const FrameFacts& facts);
