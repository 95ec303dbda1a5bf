// How smoothly the game runs: the first frames of a run, the frame rate on the screen, and pose lines.
#pragma once

#include <array>
#include <vector>

#include "diagnostics/frame_facts.h"
#include "journey/journey_state.h"

// Slow frames of the first two seconds, and the first presents.
struct EarlyFrameMonitor {
    struct Hitch {
        FrameFacts facts;
        double wall;  // seconds
    };
    struct Arrival {
        FrameFacts facts;
        double sinceLast;  // seconds, 0 for the first
    };
    std::vector<Hitch> hitches;
    std::vector<Arrival> arrivals;
    bool written = false;
};
void noteOpeningHitch(EarlyFrameMonitor& monitor, const FrameFacts& facts, double wallSeconds);
void recordArrivalPresent(EarlyFrameMonitor& monitor, const FrameFacts& facts);
void logPresentHistory(EarlyFrameMonitor& monitor);  // once

struct FrameTimeStats {
    int framesPerSecond = 0;
    int p95Tenths = 0;  // of a millisecond: the 95th percentile of the frame times

    // The frames since the figures were last worked out, in seconds
    std::array<double, 256> samples;
    int count = 0;
    double sum = 0;
};
// Once a frame; the figures are new every second. A frame that does not count clears them.
void updateFrameTimeStats(FrameTimeStats& stats, bool counts, double wallSeconds);

void logPoseLine(const JourneyState& journey, const FrameFacts& facts);
