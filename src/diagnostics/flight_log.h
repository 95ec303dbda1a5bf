// The flight log: 25 rows a second of where the player and the hall are and how the world around them does.
#pragma once

#include <functional>
#include <map>
#include <string>

#include "camera/view_pose.h"
#include "diagnostics/frame_facts.h"
#include "diagnostics/frame_journal.h"
#include "diagnostics/line_writer.h"
#include "world/layout/grid.h"

struct FlightLogRecorder {
    bool active = false;
    bool openedOnce = false;  // a run keeps one flight log at most
    double nextRow = 0;       // steady clock, seconds
    int rows = 0;
    LineWriter writer;

    // Ground that the player has stood on in full detail; true once it has left the graphics card
    std::map<TileKey, bool> trodden;
    int retired = 0, revisited = 0;

    FrameJournal journal;
};

// What a row is made of besides the frame's facts.
struct FlightMoment {
    const JourneyState& journey;
    const CameraPose& pose;
    double lightTime;
    bool takeRecording, photoPending;
    // The display keys
    int stableFrames;
    bool presetLocked;
    double trialDeadline;
    // Segments of a 256 m tile of ground: 0 while it is not drawn, -1 when it is not there
    std::function<int(const TileKey&)> groundDetail;
};

// Names and opens the log, and the journal beside it. False when that is not possible (again).
bool openFlightLog(FlightLogRecorder& recorder, const std::string& baseName);
// Once a frame. False when the log had to end because the disk is full or falls behind.
bool recordFlightSample(FlightLogRecorder& recorder, const ResourceGuard& guard, const FrameFacts& facts,
                        const FlightMoment& moment);
void endFlightLog(FlightLogRecorder& recorder);
