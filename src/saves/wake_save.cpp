#include <algorithm>
#include <cmath>
#include <exception>
#include <system_error>

#include "journey/rain_wheel.h"
#include "platform/system.h"
#include "saves/save_commands.h"

namespace {

constexpr double Interval = 28;  // seconds of the journey between saves while nothing changes

// A journey that only looked round the first river bank leaves the last crossing alone.
bool hasBegun(const JourneyState& journey) {
    return journey.aboard || journey.ferry.mission != Errand::unmet || journey.falls > 0 || journey.tows > 0;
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
}

void updateWakeSave(SaveRecord& record, const JourneyState& journey, double frameSeconds, bool final) {
    if (!collectWakeSaveWrite(record, final) || record.paused) return;
    record.holdOff = std::max(record.holdOff - frameSeconds, 0.0);
    if (!final && record.holdOff > 0) return;
    if (!record.hasSaved && !hasBegun(journey)) return;

    const SaveSnapshot snapshot = snapshotJourneyForSave(journey);
    const bool fresh =
        record.hasSaved && snapshot == record.snapshot && journey.watch - record.lastSaveClock < Interval;
    if (fresh && !final) return;
    const std::string text = formatJourneySave(journey, journey.watch);
    if (text.empty()) return;
    if (SavedJourney scratch; !parseJourneySave(text, scratch)) {
        ++record.deferred;
        record.holdOff = 0.65;
        return;
    }
    try {
        record.pendingWrite = std::async(std::launch::async, replaceFile, record.wakePath, text + '\n');
    } catch (const std::system_error&) {  // no thread to be had
        record.paused = true;
        ++record.failed;
        return;
    }
    record.snapshot = snapshot;
    record.lastSaveClock = journey.watch;
    record.hasSaved = true;
    record.holdOff = 0.38;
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
    ++(written ? record.saved : record.failed);
    record.paused = record.paused || !written;
    return true;
}
