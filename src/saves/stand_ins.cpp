// Stand-ins until the real functions land; whoever writes one deletes its line here.
#include <ostream>

#include "foundation/run_log.h"
#include "saves/save_commands.h"

void initSaveRecord(SaveRecord& record, const std::string& wakePath, const JourneyState&) {
    record = {};
    record.wakePath = wakePath;
}

SaveOutcome saveJourney(const JourneyState&, const std::string&) { return {"Save failed"}; }
SaveOutcome loadJourney(SaveRecord&, JourneyState&, const std::string&) {
    return {"No valid Tirun save for this valley"};
}
SaveOutcome resumeJourney(SaveRecord&, JourneyState&) { return {"There is no recorded crossing yet"}; }
bool loadJourneySave(const std::string&, JourneyState&) { return false; }

// Replaces the live journey with the loaded one and returns true when the player moves more than
// 146 metres on the flat, height left out. The distance has to be taken first, because the
// assignment to live overwrites the old position.
bool installLoadedJourney(SaveRecord& record, JourneyState& live, const JourneyState& loaded, double clock) {
    const double metres = horizontalLength(loaded.playerPos - live.playerPos);
    if (metres > 146) runLog() << "resume_stream metres=" << metres << std::endl;
    // Belongs to the running journey, not to the save, so it is carried across the assignment that
    // replaces the whole state.
    const bool stillSeam = live.stillSeam;
    live = loaded;
    live.stillSeam = stillSeam;
    live.watch = clock;
    record.lastSaveClock = clock;
    record.hasSaved = false;
    record.holdOff = 0;
    return metres > 146;
}

void updateWakeSave(SaveRecord&, const JourneyState&, double, bool) {}
bool collectWakeSaveWrite(SaveRecord&, bool) { return true; }
