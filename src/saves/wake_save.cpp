#include <algorithm>
#include <cmath>
#include <exception>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <system_error>

#include "journey/rain_wheel.h"
#include "platform/system.h"
#include "saves/save_commands.h"
#include "world/layout/start_anchor.h"

namespace {

constexpr double Interval = 28;      // seconds of the journey between saves while nothing changes
constexpr double DraftInterval = 1;  // ... between proofs of what an unexpected end will write
constexpr double EarnedBy = 240;     // seconds of play that are worth more than an earlier journey

// More than a look round the first river bank.
bool isUnderWay(const JourneyState& journey) {
    return journey.aboard || journey.ferry.mission != Errand::unmet || journey.falls > 0 ||
           journey.tows > 0 || horizontalLength(journey.shipPos - startAnchor.ship) > 1;
}

// F7 leads back to the last journey until a new one is worth as much.
bool mayReplaceFile(const SaveRecord& record, const JourneyState& journey) {
    if (record.hasSaved) return true;
    const bool earned =
        !record.holdsEarlier || journey.ferry.mission != Errand::unmet || journey.bellState.bells > 0;
    return journey.watch - record.lastSaveClock > (earned ? 0 : EarnedBy);
}

// Only a text that opens again takes the place of the last one.
bool renewDraft(SaveRecord& record, const JourneyState& journey) {
    record.draftClock = journey.watch;
    const std::string text = formatJourneySave(journey, journey.watch);
    if (text.empty()) return false;
    if (SavedJourney scratch; !parseJourneySave(text, scratch)) {
        ++record.deferred;
        record.holdOff = 0.65;
        return false;
    }
    record.draft = text + '\n';
    return true;
}

double journeyLength(const std::string& path) {
    SavedJourney saved;
    return loadJourneySave(path, saved) ? saved.clock : -1;
}

// Of the journeys that give way to others the longest stays beside the wake save, and one that can't be read
// until there is a better one.
bool keepEarlier(const std::string& wakePath) {
    const std::string earlierPath = wakePath.substr(0, wakePath.rfind('.')) + "-earlier.sav";
    std::error_code problem;
    if (!std::filesystem::is_regular_file(wakePath, problem) ||
        journeyLength(earlierPath) > journeyLength(wakePath))
        return true;
    std::ifstream file(wakePath, std::ios::binary);
    const std::string text(std::istreambuf_iterator<char>(file), {});
    return file && replaceFile(earlierPath, text);
}

// The write that is due, for this thread or another.
auto draftWriter(SaveRecord& record) {
    record.holdsEarlier = record.holdsEarlier || !record.hasSaved;  // perhaps one that can't be read
    record.hasSaved = true;
    return [path = record.wakePath, text = record.draft, first = record.holdsEarlier] {
        return (!first || keepEarlier(path)) && replaceFile(path, text);
    };
}

void countWrite(SaveRecord& record, bool written) {
    ++(written ? record.saved : record.failed);
    if (!written) record.holdOff = Interval;
    record.holdsEarlier = record.holdsEarlier && !written;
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
    record.holdsEarlier = journeyLength(wakePath) >= 0;
}

void updateWakeSave(SaveRecord& record, const JourneyState& journey, double frameSeconds, bool final) {
    const bool writing = !collectWakeSaveWrite(record, false);
    record.holdOff = std::max(record.holdOff - frameSeconds, 0.0);
    if (!record.hasSaved && !isUnderWay(journey)) record.lastSaveClock = journey.watch;
    if (!mayReplaceFile(record, journey)) return;

    const SaveSnapshot snapshot = snapshotJourneyForSave(journey);
    const bool fresh =
        record.hasSaved && snapshot == record.snapshot && journey.watch - record.lastSaveClock < Interval;
    const bool due = !writing && record.holdOff == 0 && !fresh;
    if (!final && !due && journey.watch - record.draftClock < DraftInterval) return;
    if (!renewDraft(record, journey) || final || !due) return;

    record.snapshot = snapshot;
    record.lastSaveClock = journey.watch;
    record.holdOff = 0.38;
    try {
        record.pendingWrite = std::async(std::launch::async, draftWriter(record));
    } catch (const std::system_error&) {  // no thread to be had
        countWrite(record, false);
    }
}

bool finishWakeSave(SaveRecord& record) {
    collectWakeSaveWrite(record, true);
    if (record.draft.empty()) return true;
    const bool written = draftWriter(record)();
    countWrite(record, written);
    record.draft.clear();
    return written;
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
    countWrite(record, written);
    return true;
}
