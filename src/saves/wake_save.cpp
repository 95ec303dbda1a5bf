#include <algorithm>
#include <cmath>
#include <exception>
#include <system_error>

#include "journey/rain_wheel.h"
#include "platform/system.h"
#include "saves/save_commands.h"

namespace {

constexpr double Interval = 28;      // seconds of the journey between saves while nothing changes
constexpr double DraftInterval = 1;  // ... between proofs of what an unexpected end will write
constexpr double EarnedBy = 240;     // seconds of play that are worth more than an earlier journey

// More than a look round the first river bank.
bool isUnderWay(const JourneyState& journey) {
    return journey.aboard || journey.ferry.mission != Errand::unmet || journey.falls > 0 || journey.tows > 0;
}

// The last crossing stays until this one has earned its place.
bool mayReplaceFile(const SaveRecord& record, const JourneyState& journey) {
    if (record.hasSaved) return true;
    if (!record.keepsEarlier) return isUnderWay(journey);
    return record.flown >= EarnedBy || journey.ferry.mission != record.snapshot.mission ||
           journey.bellState.bells != record.snapshot.bells;
}

// Only a text that opens again takes the place of the last one.
bool renewDraft(SaveRecord& record, const JourneyState& journey, bool due) {
    record.draftClock = journey.watch;
    const std::string text = formatJourneySave(journey, journey.watch);
    if (text.empty()) return false;
    if (SavedJourney scratch; parseJourneySave(text, scratch)) {
        record.draft = text + '\n';
        return true;
    }
    if (due) {
        ++record.deferred;
        record.holdOff = 0.65;
    }
    return false;
}

void pause(SaveRecord& record) {
    ++record.failed;
    record.paused = true;
    record.holdOff = Interval;
}

}  // namespace

SaveSnapshot snapshotJourneyForSave(const JourneyState& j) {
    return {.hull = j.hull,
            .mission = j.ferry.mission,
            .bells = j.bellState.bells,
            .stageOverride = j.stageOverride,
            .coilDay = j.coilDay,
            .crossing = j.ferry.crossing,
            .repairs = j.repairs,
            .falls = j.falls,
            .tows = j.tows,
            .rests = j.rests,
            .lamp = j.lamp,
            .spareUsed = !j.spare,
            .stored = j.stored,
            .hold = j.hold,
            .shut = j.shut,
            .landed = j.landed,
            .aboard = j.aboard,
            .diverted = j.ferry.diverted,
            .donated = j.ferry.donated,
            .winding = j.winding,
            .wheelWound = std::abs(j.wheelAngle) >= TwoTurns,
            .replied = j.replyTime > 0};
}

void initSaveRecord(SaveRecord& record, const std::string& wakePath, const JourneyState& journey) {
    record = {};
    record.wakePath = wakePath;
    record.snapshot = snapshotJourneyForSave(journey);
    SavedJourney earlier;
    record.keepsEarlier = loadJourneySave(wakePath, earlier);
}

void updateWakeSave(SaveRecord& record, const JourneyState& journey, double frameSeconds, bool final) {
    const bool writing = !collectWakeSaveWrite(record, final);
    record.holdOff = std::max(record.holdOff - frameSeconds, 0.0);
    if (record.flown >= 0 || isUnderWay(journey)) record.flown = std::max(record.flown, 0.0) + frameSeconds;
    if (!mayReplaceFile(record, journey)) return;

    const SaveSnapshot snapshot = snapshotJourneyForSave(journey);
    const bool fresh =
        record.hasSaved && snapshot == record.snapshot && journey.watch - record.lastSaveClock < Interval;
    const bool due = final || (!writing && record.holdOff == 0 && !fresh);
    if (!due && journey.watch - record.draftClock < DraftInterval) return;

    const bool renewed = renewDraft(record, journey, due);
    if (final) return finishWakeSave(record);
    if (!due || !renewed) return;
    record.snapshot = snapshot;
    record.lastSaveClock = journey.watch;
    record.hasSaved = true;
    record.keepsEarlier = false;
    record.holdOff = 0.38;
    writeDraft(record);
}

void writeDraft(SaveRecord& record) {
    if (record.draft.empty() || record.pendingWrite.valid()) return;
    try {
        record.pendingWrite = std::async(std::launch::async, replaceFile, record.wakePath, record.draft);
        record.draft.clear();
    } catch (const std::system_error&) {  // no thread to be had
        pause(record);
    }
}

void finishWakeSave(SaveRecord& record) {
    collectWakeSaveWrite(record, true);
    if (record.draft.empty()) return;
    ++(replaceFile(record.wakePath, record.draft) ? record.saved : record.failed);
    record.draft.clear();
}

bool collectWakeSaveWrite(SaveRecord& record, bool final) {
    if (!record.pendingWrite.valid()) return true;
    if (!final && record.pendingWrite.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
        return false;
    bool written = false;
    try {
        written = record.pendingWrite.get();
    } catch (const std::exception&) {  // no memory for it
    }
    if (!written) {
        pause(record);
        return true;
    }
    ++record.saved;
    record.paused = false;
    return true;
}
