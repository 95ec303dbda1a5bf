/*
 * Saves the journey while it goes on, without holding up the frame. A call to updateWakeSave
 * collects a finished write, renews a draft text that is proved to open again, and hands a due
 * draft to another thread. finishWakeSave waits for that thread and writes the last draft itself.
 * SaveRecord holds what the calls share, and no write starts while another is running. Until a
 * write has succeeded, a long enough journey already at the path is set aside first.
 */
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
#include "saves/save_rules.h"
#include "world/layout/start_anchor.h"

namespace {

constexpr double DraftInterval = 1;         // seconds between proofs of what an unexpected end will write
constexpr double WorthKeeping = 240;        // seconds of a journey
constexpr double Unreadable = LatestClock;  // the length of what may be of a later version

// More than a look round the first river bank.
bool isUnderWay(const JourneyState& journey) {
    return journey.aboard || journey.ferry.mission != Errand::unmet || journey.falls > 0 ||
           journey.tows > 0 || horizontalLength(journey.shipPos - startAnchor.ship) > 1;
}

// Only a text that opens again takes the place of the last one.
bool renewDraft(SaveRecord& record, const JourneyState& journey) {
    // Set before the attempt, so that a refused draft also waits out DraftInterval unless a write
    // is due. After a refusal the previous draft stays in place.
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
    std::error_code problem;
    if (!std::filesystem::is_regular_file(path, problem)) return 0;
    SavedJourney saved;
    return loadJourneySave(path, saved) ? saved.clock : Unreadable;
}

bool readWhole(const std::string& path, std::string& text) {
    std::ifstream file(path, std::ios::binary);
    text.assign(std::istreambuf_iterator<char>(file), {});
    return file.is_open();
}

// The journey that gives way stays beside the save, under the time at which it was last saved.
bool keepReplaced(const std::string& savePath) {
    if (journeyLength(savePath) < WorthKeeping) return true;
    std::string text, kept;
    if (!readWhole(savePath, text)) return false;
    const std::string name = savePath.substr(0, savePath.rfind('.')) + '-' + lastWritten(savePath);
    std::string path = name + ".sav";
    std::error_code problem;
    for (int other = 2; std::filesystem::exists(path, problem); ++other) {
        if (readWhole(path, kept) && kept == text) return true;  // before a write that failed
        path = name + '-' + std::to_string(other) + ".sav";
    }
    return replaceFile(path, text);
}

// The write that is due, for this thread or another.
auto draftWriter(const SaveRecord& record) {
    // Copies, so that the writing thread shares nothing with a record whose draft goes on
    // changing.
    return [path = record.wakePath, text = record.draft, replaces = !record.hasSaved] {
        return writeSave(path, text, replaces);
    };
}

void countWrite(SaveRecord& record, bool written) {
    ++(written ? record.saved : record.failed);
    if (!written) record.holdOff = SaveInterval;
    record.hasSaved = record.hasSaved || written;
}

}  // namespace

// Reduced to what marks an event: the wheel's angle and the reply time become yes or no, so a
// turning wheel makes a difference on crossing TwoTurns and not in each frame.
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

bool writeSave(const std::string& path, const std::string& text, bool replaces) {
    // The order protects the old journey: if its copy fails, the file at path is not touched.
    return (!replaces || keepReplaced(path)) && replaceFile(path, text);
}

void initSaveRecord(SaveRecord& record, const std::string& wakePath) { record = {.wakePath = wakePath}; }

void updateWakeSave(SaveRecord& record, const JourneyState& journey, double frameSeconds, bool final) {
    const bool writing = !collectWakeSaveWrite(record, false);
    record.holdOff = std::max(record.holdOff - frameSeconds, 0.0);
    // A new journey does not push out a longer one at once: over a saved one of 100 s it starts
    // saving at 100 s, over one of 1000 s at 240 s, and without a file straight away.
    if (record.nextSaveClock == NotUnderWay && isUnderWay(journey))
        record.nextSaveClock = std::min(WorthKeeping, journeyLength(record.wakePath));
    const bool early = journey.watch < record.nextSaveClock;
    // No draft is made before that time, so finishWakeSave leaves the old file as it is.
    if (early && !record.hasSaved) return;

    const SaveSnapshot snapshot = snapshotJourneyForSave(journey);
    const bool due = !writing && record.holdOff == 0 && (!early || snapshot != record.snapshot);
    if (!final && !due && journey.watch - record.draftClock < DraftInterval) return;
    if (!renewDraft(record, journey) || final || !due) return;

    record.snapshot = snapshot;
    record.nextSaveClock = journey.watch + SaveInterval;
    record.holdOff = 0.38;
    try {
        // The future is empty here, since due requires that no write is running; assigning over a
        // running one would wait for it.
        record.pendingWrite = std::async(std::launch::async, draftWriter(record));
    } catch (const std::system_error&) {  // no thread to be had
        countWrite(record, false);
    }
}

bool finishWakeSave(SaveRecord& record) {
    // The running write must end first: two must not meet on one path, and its outcome sets
    // hasSaved, which decides whether the old file is set aside.
    collectWakeSaveWrite(record, true);
    if (record.draft.empty()) return true;
    const bool written = draftWriter(record)();
    countWrite(record, written);
    if (written) record.draft.clear();
    return written;
}

// True means that no write is running any more, not that one succeeded. With final it waits for
// the end.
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
