// The frame journal: a row for each frame while the flight log runs, kept in memory until the run ends.
#pragma once

#include <string>
#include <vector>

#include "diagnostics/frame_facts.h"
#include "diagnostics/frame_stages.h"
#include "journey/journey_state.h"

struct ResourceGuard;  // diagnostics/guard/

struct JournalRecord {
    FrameFacts facts;
    FrameStageTimes times;
    double frameMillis;  // up to the journal
    std::int32_t bells;
    WalkZone place;
    bool aboard, landed, home;
    float x, y, z, bank, front, wind;
    // Of the guard
    bool sensorValid;
    std::uint32_t temperature, processPeak, localPeak;  // bytes: the low 32 bits
};

struct FrameJournal {
    std::string path;  // empty: nothing is recorded
    std::vector<JournalRecord> records;
};

void openFrameJournal(FrameJournal& journal, const std::string& path);
void appendFrameJournalRecord(FrameJournal& journal, const ResourceGuard& guard, const FrameFacts& facts,
                              const JourneyState& journey, const FrameStageTimes& times);
void writeFrameJournal(FrameJournal& journal);  // once; never over another file
