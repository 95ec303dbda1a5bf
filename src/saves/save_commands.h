// Journeys on disk: the manual save (F5, F9) and the wake save, which "play" keeps current by itself.
#pragma once

#include <future>
#include <limits>
#include <string>

#include "saves/save_text.h"

// The story's progress: a change is saved at once.
struct SaveSnapshot {
    std::int32_t hull;
    Errand mission;
    std::int32_t bells, stageOverride, coilDay;
    Crossing crossing;
    std::uint32_t repairs, falls, tows, rests;
    LampStage lamp;
    bool spareUsed, stored, hold, shut, landed, aboard, diverted, donated, winding, wheelWound, replied;

    friend bool operator==(const SaveSnapshot&, const SaveSnapshot&) = default;
};
SaveSnapshot snapshotJourneyForSave(const JourneyState& journey);

inline constexpr double SaveInterval = 28;  // seconds of the journey between wake saves while nothing changes
inline constexpr double NotUnderWay = std::numeric_limits<double>::infinity();

// State of the wake save; lives as long as the run. Releasing it waits for a write still under way.
struct SaveRecord {
    std::string wakePath;
    std::future<bool> pendingWrite;
    int saved = 0, deferred = 0, failed = 0;  // wake saves
    bool hasSaved = false;               // the file is this journey's; until then F7 leads to the last one
    bool savedByHand = false;            // so is the manual save
    double nextSaveClock = NotUnderWay;  // journey time, while nothing changes
    double holdOff = 0;                  // seconds before the next wake save may start
    SaveSnapshot snapshot{};             // of the last wake save
    std::string draft;                   // the journey of at most a second ago
    double draftClock = 0;               // journey time
};
void initSaveRecord(SaveRecord& record, const std::string& wakePath);

// What the caller does after a command.
struct SaveOutcome {
    std::string message;          // to show
    bool loaded = false;          // another journey is live now
    bool movedFar = false;        // over 146 m: the world has to be streamed anew
    double writerWaitMillis = 0;  // spent waiting for a wake save
};

SaveOutcome saveJourney(SaveRecord& record, const JourneyState& live, const std::string& path);  // F5
SaveOutcome loadJourney(SaveRecord& record, JourneyState& live, const std::string& path);        // F9
SaveOutcome resumeJourney(SaveRecord& record, JourneyState& live);                               // F7
bool loadJourneySave(const std::string& path, SavedJourney& saved);  // false when there is none

// Writes a save. `replaces`: another journey's may stand there, and stays beside it.
bool writeSave(const std::string& path, const std::string& text, bool replaces);

// Makes `loaded` the live journey at the given clock, unless the one that it would replace can't be saved.
SaveOutcome installLoadedJourney(SaveRecord& record, JourneyState& live, const JourneyState& loaded,
                                 double clock);

// Called once a frame, and once with `final` before the last save.
void updateWakeSave(SaveRecord& record, const JourneyState& journey, double frameSeconds, bool final);
// The last save of a journey that ends or is left, even from within a frame. False when it failed.
bool finishWakeSave(SaveRecord& record);
// Counts a finished write; with `final` it waits for it. False while a write is still running.
bool collectWakeSaveWrite(SaveRecord& record, bool final);
