/*
 * Decides how large the picture is drawn, from the display keys and from how steadily frames
 * arrive. handleDisplayKeys gathers the state of window, card and screen for decideModeEvent and
 * carries out its answer. countDisplayFrames keeps the runs of fast and slow frames in
 * game.displayMode, and a long enough fast run leads to an offer or to another try at full size.
 * Changes of size also clear the frame times, which belong to the old size.
 */
#include <ostream>

#include "app/frame_steps.h"
#include "foundation/run_log.h"

namespace {

// Returns displayMode to its defaults except for the lock, which is read before the assignment
// overwrites it. Counters and announcements therefore start afresh.
void drawBalanced(Game& game, bool small) {
    game.renderer.picture = small ? SmallPicture : WholePicture;
    game.displayMode = {.locked = game.displayMode.locked};
    applyDisplayPreset(game.renderer, 1920, 0, false, false);
    game.frameTimes = {};
}

// Whatever held the pictures up may be over. A card that is too slow shows it at once, and then stays small.
void tryFullSizeAgain(Game& game) {
    const bool small = game.renderer.picture.enlarged && !game.renderer.picture.simplified;
    // The flag is set before the switch and not cleared here, so a card that falls back to the
    // small picture isn't sent round again.
    if (!small || game.loop.triedFullSizeAgain || game.displayMode.stableFrames < EnoughStableFrames) return;
    game.loop.triedFullSizeAgain = true;
    drawBalanced(game, false);
    showStatusMessage(game.loop, displayStatusText(ModeReason::balanced));
}

// Enough fast frames in a row at QHD earn the offer of the screen's own size.
void offerNative(Game& game) {
    ModeControllerState& mode = game.displayMode;
    // Tests for the exact count, so the offer can come just on the frame that reaches it. If the
    // run is broken the count has to climb there again, and qhdAnnounced then stops a repeat.
    if (mode.stableFrames != EnoughStableFrames || game.renderer.width != 2560 || mode.qhdAnnounced) return;
    mode.qhdAnnounced = true;
    runLog() << "qhd_stable t=" << game.loop.worldSeconds << " consecutive=" << mode.stableFrames
             << std::endl;
    showStatusMessage(game.loop, "F4   Try Native on the active display     F2   Balanced");
}

}  // namespace

void spareSlowCard(Game& game) {
    drawBalanced(game, true);
    showStatusMessage(game.loop, "Smaller picture for a slow graphics card      F2   Balanced");
}

void handleDisplayKeys(Game& game, const LoopFrame& frame) {
    const KeyFlags& pressed = frame.keys.pressed;
    Renderer& renderer = game.renderer;
    const Screen screen = primaryScreen();
    checkResourceGuard(game.guard, false);  // after a halt the last temperature is too old
    // Headroom is looked up just for F4; without the key the answer counts as yes.
    const bool nativeFits = !pressed[Key::F4] || checkNativeHeadroom(renderer, screen.width, screen.height);
    // The screen can change its size under a native picture. That is reported below as lost focus.
    const bool nativeMismatch =
        renderer.native && (renderer.width != screen.width || renderer.height != screen.height);
    ModeRequest request = decideModeEvent(
        game.displayMode,
        {.width = renderer.width,
         .now = frame.pumped,
         .focused = game.inFront() && !nativeMismatch,
         .started = game.loop.ready,
         // A small picture is no step to a large one.
         .thermalHeadroom = hasModeHeadroom(game.guard, frame.pumped) && !renderer.picture.enlarged,
         .card = !renderer.softwareAdapter,
         .nativeFits = nativeFits,
         .f2 = pressed[Key::F2],
         .shiftF2 = pressed[Key::F2] && frame.keys.held[Key::Shift],
         .f3 = pressed[Key::F3],
         .f4 = pressed[Key::F4],
         .enter = pressed[Key::Enter],
         .screenWidth = screen.width,
         .screenHeight = screen.height});
    if (request.reason == ModeReason::none) return;
    // Leaving the small picture needs the preset applied again. Setting the width ensures it,
    // since a request of width 0 skips that step.
    if (request.reason == ModeReason::balanced && renderer.picture.enlarged && !renderer.picture.simplified) {
        renderer.picture = WholePicture;
        request.width = 1920;
    }
    const char* text = displayStatusText(request.reason);
    runLog() << "mode_event t=" << game.loop.worldSeconds << " from=" << renderer.width
             << " requested=" << request.width << " sensor_valid=" << game.guard.sensorValid
             << " temperature_dC=" << game.guard.temperature << " reason=" << text << std::endl;
    // Width 0 means a message without a change of size. A real change gets a fresh allowance of
    // mode_frame lines.
    if (request.width != 0) {
        applyDisplayPreset(renderer, request.width, request.height, request.native, game.displayMode.highOn);
        game.loop.modeFrameLines = 0;
        game.frameTimes = {};
    }
    showStatusMessage(game.loop, text);
}

void countDisplayFrames(Game& game, const LoopFrame& frame, double wallSeconds) {
    ModeControllerState& mode = game.displayMode;
    const int width = game.renderer.width;
    const bool elevated = width > 1920 || mode.nativeOn || mode.highOn;
    // Frames that were not drawn, not posted or not in front say nothing about the card's speed.
    // They break the stable run but leave slowFrames as it was.
    const bool counts = game.loop.ready && frame.draw && frame.facts.focus && game.renderer.presentPosted;
    updateFrameTimeStats(game.frameTimes, counts, wallSeconds);
    if (!counts) {
        mode.stableFrames = 0;
    } else {
        if (mode.nativeOn) ++mode.nativeFrames;
        // The two limits leave a gap: a frame of 0.08 s is neither fast nor slow and sets both
        // runs back to 0.
        if (elevated) mode.slowFrames = wallSeconds > 0.095 ? mode.slowFrames + 1 : 0;
        if (!mode.nativeOn && width <= 2560) {
            mode.stableFrames = wallSeconds < 0.066 ? mode.stableFrames + 1 : 0;
            offerNative(game);
            tryFullSizeAgain(game);
        }
    }
    // At most 1200 lines for each change of size, ended without a flush to keep the logging cheap.
    if (!elevated || !frame.draw || game.loop.modeFrameLines >= 1200) return;
    ++game.loop.modeFrameLines;
    const Vec3 player = game.journey.playerPos;
    runLog() << "mode_frame frame=" << game.loop.frame << " time=" << nowSeconds()
             << " world=" << game.loop.worldSeconds << " width=" << width
             << " height=" << game.renderer.height << " native=" << game.renderer.native
             << " wall_ms=" << wallSeconds * 1000 << " posted=" << game.renderer.presentPosted
             << " focus=" << frame.facts.focus << " foot=" << !game.journey.aboard << " xyz=" << player.x
             << "," << player.y << "," << player.z << " temperature_dC=" << game.guard.temperature << "\n";
}
