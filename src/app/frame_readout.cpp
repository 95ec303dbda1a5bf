/*
 * Turns the state of the run into lines of text and draws them over the scene that was rendered
 * just before. drawFrameReadout decides by the run options which readouts a frame gets. The
 * player's readout is composed, gets the printed key names, and may then be replaced as a whole by
 * the performance overlay. Both routes share game.readout, which carries state from one frame to
 * the next, so the study readouts set part of it back first.
 */
#include "app/frame_steps.h"
#include "readout/key_names.h"

namespace {

// The status line: a running trial of the screen's own size goes before any message.
std::string noteLine(const Game& game, const LoopFrame& frame) {
    const FrameLoopState& loop = game.loop;
    const double deadline = game.displayMode.trialDeadline;
    // A deadline of 0 means that no trial runs. The cast drops the fraction and 1 is added: with
    // 9.2 s left the line says 10 s, and in the last second it says 1 s rather than 0.
    if (deadline != 0)
        return "Enter   Keep Native    F2   Balanced    Revert in " +
               std::to_string(static_cast<int>(deadline - frame.pumped) + 1) + " s";
    // Measured in worldSeconds, which stands still until the world is ready, so a message set
    // during a load outlasts the load.
    return loop.statusUntil > loop.worldSeconds ? loop.statusText : "";
}

ReadoutLines performanceOverlay(const Game& game, const std::string& note) {
    const Renderer& renderer = game.renderer;
    const Screen screen = primaryScreen();
    // The guard counts in tenths of a degree, and adding 5 rounds to the nearest whole one: 634
    // gives 63, 635 gives 64. Without a valid sensor the overlay gets 0.
    const int temperature = game.guard.sensorValid ? static_cast<int>(game.guard.temperature + 5) / 10 : 0;
    return buildPerformanceOverlay(
        {renderer.sceneWidth, renderer.sceneHeight, renderer.mistWidth, renderer.mistHeight, screen.width,
         screen.height, renderer.adapterText, displayPresetName(renderer), temperature,
         game.frameTimes.framesPerSecond, game.frameTimes.p95Tenths, game.loop.syncInterval},
        note);
}

void drawJourneyReadout(Game& game, const LoopFrame& frame) {
    const FrameLoopState& loop = game.loop;
    const std::string note = noteLine(game, frame);
    ReadoutLines lines =
        buildReadoutLines(game.readout, game.journey, game.renderer.sceneWidth, game.renderer.sceneHeight,
                          note, loop.helpShown, loop.readoutHidden);
    for (std::string& line : lines.line) line = withPrintedKeys(line, printedOn);
    if (lines.quiet || loop.helpShown) lines.upperRight() = displayPresetName(game.renderer);
    // Replaces the whole set, its quiet flag included, so the next test judges whichever set is
    // left. REC is added after that and thus appears on both.
    if (loop.overlayShown) lines = performanceOverlay(game, note);
    if (lines.quiet) return;
    if (game.take.recording) lines.upperRight() += "     REC";
    drawReadout(game.renderer, lines);
}

void drawStudyReadout(Game& game, const JourneyState& shown, bool help, bool hidden) {
    game.readout.shownSince = -2;  // nothing stays from the view before
    drawReadout(game.renderer, buildReadoutLines(game.readout, shown, game.renderer.width,
                                                 game.renderer.height, "", help, hidden));
}

}  // namespace

void drawFrameReadout(Game& game, const LoopFrame& frame, const JourneyState& shown) {
    const RunOptions& options = game.options;
    // In a study run the player's readout appears only with the first study of a blind run.
    if (!options.study || (options.blind && game.loop.studyIndex == 0)) drawJourneyReadout(game, frame);
    if (options.readoutShown)
        drawStudyReadout(game, shown, options.runId == "dial-help", options.runId == "dial-small");
    if (options.profile) {
        drawStudyReadout(game, shown, false, false);
        // Called after the readout is drawn, so the time since waitEnd includes it.
        endProfileFrame(game.profile, *game.renderer.gpu, millisSince(frame.facts.waitEnd),
                        game.keys.windowFocus && game.inFront());
    }
}
