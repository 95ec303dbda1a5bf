// What a frame leaves behind: its facts, lines of the run log, and rows of flight log and journal.
#include <ostream>

#include "app/frame_steps.h"
#include "foundation/run_log.h"

// Copies the state into frame.facts, where countDisplayFrames finds the focus and writeTelemetry
// the row to record. They see the values as they stood at this call, not later changes.
void noteFacts(const Game& game, LoopFrame& frame) {
    const Renderer& renderer = game.renderer;
    FrameFacts& facts = frame.facts;
    facts.ready = game.loop.ready;
    facts.drawn = frame.draw;
    facts.keyboard = game.keys.windowFocus;
    facts.focus = game.inFront();
    // The size of the scene, which is a different field from the renderer.width that the display
    // log reports.
    facts.width = renderer.sceneWidth;
    facts.height = renderer.sceneHeight;
    facts.syncInterval = game.loop.syncInterval;
    facts.pendingTiles = pendingStreamJobs(renderer);
    facts.missingTiles = renderer.missingTiles;
    facts.residentTiles = renderer.residentTiles;
    facts.evictions = renderer.counters.evictions;
    facts.installedTiles = renderer.installedTiles;
    facts.uploadedBytes = renderer.uploadedBytes;
    facts.lastUploadBytes = renderer.lastUploadBytes;
    facts.tileBuildMillis = renderer.tileBuildSeconds * 1000;
    facts.meshBytes = renderer.meshBytes;
    facts.audioRetained = game.sound.retainedBlocks;
    facts.audioEmptyTotal = game.sound.emptyQueueCount;
    facts.collisionFailures = game.loop.collisionFailures;
    facts.underfootLate = game.loop.underfootLate;
}

namespace {

// Nothing tells what lies over a window's lower edge; the window with the keyboard is on top.
bool isWindowBottomVisible(const Game& game) { return game.window->isVisible() && game.inFront(); }

}  // namespace

void logOwnership(const Game& game, const LoopFrame& frame) {
    // Frames 0, 120, 240 and so on, and the frame on which the player quits. A frame that wasn't
    // drawn is left out even then.
    const bool due = game.loop.frame % 120 == 0 || game.keys.quitRequested;
    if (game.options.preview || !frame.draw || !due) return;
    runLog() << "ownership frame=" << game.loop.frame << " active=" << game.keys.windowFocus
             << " foreground=" << game.inFront() << " visible=" << game.window->isVisible()
             << " dial_centre=" << isWindowBottomVisible(game) << std::endl;
}

void noteSlowOpening(Game& game, const LoopFrame& frame) {
    const double noted = nowSeconds(), wall = noted - frame.facts.start;
    // Notes frames longer than 33.3 ms, about one frame at 30 per second, and just in the first
    // two seconds of a played world.
    if (!game.options.play || !frame.draw || game.loop.worldSeconds >= 2 || wall <= 0.0333) return;
    noteOpeningHitch(game.earlyFrames, frame.facts, wall);
    // Measured from the same moment that ended the frame's wall time, so the cost of taking the
    // note is kept apart from the hitch.
    game.renderer.stageTimes.openingNote = static_cast<float>(millisSince(noted));
}

namespace {

// A player's journey goes on without the log; a run that exists for it does not.
void flightLogFailed(Game& game) {
    if (!game.options.play) stopForGuard(game.guard, "Local flight log unavailable or falling behind.");
    showStatusMessage(game.loop, "The flight log could not be saved");
}

}  // namespace

void writeTelemetry(Game& game, const LoopFrame& frame) {
    FrameStageTimes& times = game.renderer.stageTimes;
    // Moves the last mark to the end of presenting, so that StageAfter starts there. A mark of 0
    // is left alone.
    if (times.lastMark != 0) times.lastMark = frame.facts.presentEnd;
    markFrameStage(times, StageAfter);
    checkResourceGuard(game.guard, false);
    markFrameStage(times, StageHealth);
    // Stands after the guard's check, which is needed with or without a flight log.
    if (!game.flightLog.active) return;
    const ModeControllerState& mode = game.displayMode;
    const bool written = recordFlightSample(
        game.flightLog, game.guard, frame.facts,
        {.journey = game.journey,
         .pose = frame.pose,
         .lightTime = frame.lightTime,
         .takeRecording = game.take.recording,
         .photoPending = game.photo.pending(),
         .stableFrames = mode.stableFrames,
         .presetLocked = mode.locked,
         .trialDeadline = mode.trialDeadline,
         .groundDetail = [&](const TileKey& key) { return groundDetail(game.renderer, key); }});
    // A failed sample doesn't end the function: the journal row is still appended.
    if (!written) flightLogFailed(game);
    markFrameStage(times, StageJournal);
    // Comes after the last mark, so the row carries the time spent on the sample but not on
    // itself.
    appendFrameJournalRecord(game.flightLog.journal, game.guard, frame.facts, game.journey, times);
}

void logPose(Game& game, const LoopFrame& frame) {
    FrameLoopState& loop = game.loop;
    bool due = frame.actPressed || game.keys.quitRequested;
    if (game.options.live || game.options.bench) {
        // Live and bench runs log a pose each twelfth frame and at a change of phase.
        // previousPhase is updated after the comparison, so one change gives one line.
        due = due || loop.frame % 12 == 0 || loop.phase != loop.previousPhase;
        loop.previousPhase = loop.phase;
    }
    if (due) logPoseLine(game.journey, frame.facts);
}
