// The flight log, 25 rows a second, and the frame journal, a row for each frame while the log runs.
#pragma once

#include <string>

#include "camera/view_pose.h"
#include "diagnostics/frame_facts.h"
#include "diagnostics/frame_stages.h"

struct FlightLogRecorder {
    bool active = false;
    bool openedOnce = false;  // a run keeps one flight log at most
};

bool openFlightLog(FlightLogRecorder& recorder, const std::string& baseName);  // false: not possible (again)
void recordFlightSample(FlightLogRecorder& recorder, const FrameFacts& facts, const JourneyState& journey,
                        const CameraPose& pose, double lightTime, bool takeRecording, bool photoPending);
void appendFrameJournalRecord(FlightLogRecorder& recorder, const FrameFacts& facts,
                              const JourneyState& journey, const FrameStageTimes& times);
void endFlightLog(FlightLogRecorder& recorder);
void writeFrameJournal(FlightLogRecorder& recorder);  // at the end of the run
