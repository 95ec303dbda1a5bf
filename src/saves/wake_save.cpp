#include <algorithm>
#include <cmath>
#include <exception>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <system_error>
#include <utility>
#include <vector>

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

// The journey that gives way stays beside the wake save. When all places are taken, the shorter of the two
// that are nearest in length makes room: mostly they are one journey, and F9 led back to where they part.
// What can't be read goes last.
bool keepReplaced(const std::string& wakePath) {
    const double length = journeyLength(wakePath);
    if (length < WorthKeeping) return true;
    std::string text, kept;
    if (!readWhole(wakePath, text)) return false;
    std::vector<std::pair<double, std::string>> places;
    std::error_code problem;
    for (char digit = '1'; digit <= '9'; ++digit) {
        const std::string path = wakePath.substr(0, wakePath.rfind('.')) + '-' + digit + ".sav";
        if (std::filesystem::is_directory(path, problem)) continue;
        places.emplace_back(journeyLength(path), path);
        // Kept already, before a write that failed.
        if (places.back().first == length && readWhole(path, kept) && kept == text) return true;
    }
    if (places.empty()) return false;
    std::ranges::sort(places);  // free ones first
    const auto gap = [&](std::size_t i) { return places[i + 1].first - places[i].first; };
    std::size_t chosen = 0;
    for (std::size_t i = 1; places[0].first > 0 && i + 1 < places.size(); ++i)
        if (places[i].first < Unreadable && gap(i) < gap(chosen)) chosen = i;
    return replaceFile(places[chosen].second, text);
}

// The write that is due, for this thread or another.
auto draftWriter(const SaveRecord& record) {
    return [path = record.wakePath, text = record.draft, replaces = !record.hasSaved] {
        return (!replaces || keepReplaced(path)) && replaceFile(path, text);
    };
}

void countWrite(SaveRecord& record, bool written) {
    ++(written ? record.saved : record.failed);
    if (!written) record.holdOff = SaveInterval;
    record.hasSaved = record.hasSaved || written;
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

void initSaveRecord(SaveRecord& record, const std::string& wakePath) { record = {.wakePath = wakePath}; }

void updateWakeSave(SaveRecord& record, const JourneyState& journey, double frameSeconds, bool final) {
    const bool writing = !collectWakeSaveWrite(record, false);
    record.holdOff = std::max(record.holdOff - frameSeconds, 0.0);
    if (record.nextSaveClock == NotUnderWay && isUnderWay(journey))
        record.nextSaveClock = std::min(WorthKeeping, journeyLength(record.wakePath));
    const bool early = journey.watch < record.nextSaveClock;
    if (early && !record.hasSaved) return;

    const SaveSnapshot snapshot = snapshotJourneyForSave(journey);
    const bool due = !writing && record.holdOff == 0 && (!early || snapshot != record.snapshot);
    if (!final && !due && journey.watch - record.draftClock < DraftInterval) return;
    if (!renewDraft(record, journey) || final || !due) return;

    record.snapshot = snapshot;
    record.nextSaveClock = journey.watch + SaveInterval;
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
