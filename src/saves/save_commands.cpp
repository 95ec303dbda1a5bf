/*
 * Carries out the manual save and the two ways back into an earlier journey. Saving turns the live
 * state into text, reads that text back as a test, and only then writes the file. Loading verifies
 * the file into a separate SavedJourney and replaces the live journey only after the old one has
 * had its last wake save. Both ways of loading clear the flags in SaveRecord that tell whose the
 * files are; the command that knows which file was read then sets its own flag again.
 */
#include "saves/save_commands.h"

#include <filesystem>
#include <fstream>
#include <ostream>

#include "foundation/run_log.h"
#include "platform/system.h"

namespace {

constexpr const char* CannotBeSaved = "This journey cannot be saved. Check free space";

SaveOutcome recover(SaveRecord& record, JourneyState& live, const std::string& path, const char* verb,
                    const char* message, const char* nothing) {
    SavedJourney saved;
    if (!loadJourneySave(path, saved)) {
        runLog() << "load declined " << path << std::endl;
        return {nothing};
    }
    SaveOutcome outcome = installLoadedJourney(record, live, saved.journey, saved.clock);
    if (!outcome.loaded) return outcome;
    // installLoadedJourney leaves this at NotUnderWay, which is infinity, so the next wake save is
    // set here: a save with clock 100 makes it 128.
    record.nextSaveClock = saved.clock + SaveInterval;
    outcome.message = saved.stepped ? "Older save     Stepped clear of the tree roots" : message;
    if (saved.stepped) runLog() << "resumed beside previously open roots" << std::endl;
    runLog() << verb << ' ' << formatJourneySave(live, saved.clock) << std::endl;
    return outcome;
}

}  // namespace

SaveOutcome saveJourney(SaveRecord& record, const JourneyState& live, const std::string& path) {
    const std::string text = formatJourneySave(live, live.watch);
    // The text is empty while a transfer is under way or the player is helpless.
    if (text.empty()) return {"Wait until your footing is steady before saving"};
    if (SavedJourney scratch; !parseJourneySave(text, scratch)) {  // it could not be loaded
        runLog() << "save_declined invalid state" << std::endl;
        return {"Cannot save in this position"};
    }
    // Until this journey has saved by hand, the file may be another journey's, so the flag goes in
    // negated. loadJourneySave insists on the line break at the end.
    if (!writeSave(path, text + '\n', !record.savedByHand)) {
        runLog() << "save_failed io" << std::endl;
        return {"Save failed"};
    }
    record.savedByHand = true;
    runLog() << "saved " << path << std::endl;
    return {"Journey saved"};
}

SaveOutcome loadJourney(SaveRecord& record, JourneyState& live, const std::string& path) {
    SaveOutcome outcome =
        recover(record, live, path, "loaded", "Journey resumed", "No valid Tirun save for this valley");
    if (outcome.loaded) record.savedByHand = true;
    return outcome;
}

SaveOutcome resumeJourney(SaveRecord& record, JourneyState& live) {
    const double start = nowSeconds();
    // Waits for a write still under way before the same file is read; the time this takes is
    // reported in writerWaitMillis.
    collectWakeSaveWrite(record, true);
    const double waited = nowSeconds() - start;
    if (!record.hasSaved && !finishWakeSave(record)) return {CannotBeSaved};
    record.draft.clear();  // or it would replace the crossing that is asked for
    SaveOutcome outcome = recover(record, live, record.wakePath, "recovered", "Last crossing resumed",
                                  "There is no recorded crossing yet");
    if (outcome.loaded) record.hasSaved = true;
    outcome.writerWaitMillis = waited * 1000;
    return outcome;
}

// One line and nothing after it. A pipe of that name would hold the game for ever.
bool loadJourneySave(const std::string& path, SavedJourney& saved) {
    std::error_code error;
    if (!std::filesystem::is_regular_file(path, error)) return false;
    // Room for the longest text, its line break and one byte more, so that a file that goes on
    // after that is noticed without reading all of it.
    std::string line(LongestText + 2, '\0');
    std::ifstream file(path, std::ios::binary);
    file.read(line.data(), static_cast<std::streamsize>(line.size()));
    line.resize(static_cast<std::size_t>(file.gcount()));
    // "a\nb\n" has its first break at 1 and not at 3, so it is refused. The test for empty is
    // needed because size() - 1 would wrap round to npos, which is also what find returns.
    if (line.empty() || line.find('\n') != line.size() - 1) return false;
    line.pop_back();
    return parseJourneySave(line, saved);
}

SaveOutcome installLoadedJourney(SaveRecord& record, JourneyState& live, const JourneyState& loaded,
                                 double clock) {
    if (!finishWakeSave(record)) return {CannotBeSaved};
    const double metres = horizontalLength(loaded.playerPos - live.playerPos);
    if (metres > 146) runLog() << "resume_stream metres=" << metres << std::endl;
    // stillSeam is not among the saved fields, so the running value is carried over the
    // assignment.
    const bool stillSeam = live.stillSeam;
    live = loaded;
    live.stillSeam = stillSeam;
    live.watch = clock;
    // Taken after the replacement, so that the loaded progress itself does not count as a change
    // to be saved.
    record.snapshot = snapshotJourneyForSave(live);
    record.hasSaved = record.savedByHand = false;
    record.nextSaveClock = NotUnderWay;
    record.draftClock = clock;
    record.holdOff = 0;
    return {.loaded = true, .movedFar = metres > 146};
}
