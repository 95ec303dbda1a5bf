/*
 * Acts on the keys that steer the run: the flight log, film takes, help and overlays, the mouse,
 * loads, saves and photographs. handleFunctionKeys comes first in a frame, loadOnRequest before
 * the controls are read, saveOnRequest after the journey has stepped, and photographOnRequest once
 * the picture is drawn. Loads and saves end in report, which hands their outcome to the frame, the
 * status line and the streaming. A film take lasts over many frames, and handleMovieTake looks in
 * each of them whether it must end.
 */
#include <ostream>

#include "app/frame_steps.h"
#include "audio/sound_scene.h"
#include "foundation/run_log.h"
#include "foundation/seed.h"

namespace {

void toggleFlightLog(Game& game) {
    if (game.flightLog.active) {
        endFlightLog(game.flightLog);
        showStatusMessage(game.loop, "Flight log closed");
    } else if (!openFlightLog(game.flightLog, game.options.baseName)) {
        showStatusMessage(game.loop, "Open the game again for a new flight log");
    } else if (game.loop.ready && !game.loop.readoutHidden) {
        showStatusMessage(game.loop, "Logging this flight     F11    Stop");
    }
}

// Whatever changes the picture or the journey under a take ends it.
bool interruptsTake(const Game& game, const KeyFlags& pressed) {
    // F5 isn't among these keys, so a save leaves the take running.
    for (const int key : {Key::Esc, Key::F2, Key::F3, Key::F4, Key::F7, Key::F8, Key::F9})
        if (pressed[key]) return true;
    // The same test guards the beginning and the whole length of a take: a picture of 2560 by 1440
    // can't start one, and a change to that size ends one.
    const bool filmSize = game.renderer.width == 1920 && game.renderer.height == 1080;
    return !game.loop.ready || !filmSize || game.keys.quitRequested;
}

void endTakeWhenDue(Game& game, const LoopFrame& frame, bool interrupted) {
    const bool focus = game.keys.windowFocus;
    if (focus && !interrupted && !frame.keys.pressed[Key::F10]) return;
    // Lost focus goes before an interruption, and that before F10: F2 and F10 in one frame give
    // "interrupted".
    const char* reason = !focus ? "unfocused" : interrupted ? "interrupted" : "stop";
    if (!endMovieTake(game.take, frame.pumped, reason))
        showStatusMessage(game.loop, FilmNotSaved);
    else if (!game.loop.readoutHidden && !interrupted)
        showStatusMessage(game.loop, focus ? "Recording stopped" : "Recording stopped on focus change");
}

void setFilming(Renderer& renderer, bool filming) {
    // handleMovieTake calls this in every frame without a take. Without this test an enlarged
    // picture would have its preset applied again each time.
    if (renderer.filming == filming) return;
    renderer.filming = filming;
    if (renderer.picture.enlarged) reapplyDisplayPreset(renderer);
}

void handleMovieTake(Game& game, const LoopFrame& frame) {
    const RunOptions& options = game.options;
    const bool interrupted = interruptsTake(game, frame.keys.pressed);
    // Returns here while a take runs, so the F10 that stops it can't begin another in the same
    // frame. The next frame gets past this line and switches filming off.
    if (game.take.recording) return endTakeWhenDue(game, frame, interrupted);
    setFilming(game.renderer, false);
    if (!frame.keys.pressed[Key::F10] || !(options.play || options.live)) return;
    // A run gets one take only: once begunOnce is set, F10 just leads to the message below.
    if (!game.take.begunOnce && game.keys.windowFocus && !interrupted) {
        // Has to come before beginMovieTake, because it may apply the display preset again and the
        // back buffer handed over below should be the one that results.
        setFilming(game.renderer, true);
        if (!beginMovieTake(game.take, *game.renderer.gpu, game.sound, game.guard, backBuffer(game.renderer),
                            options.baseName))
            showStatusMessage(game.loop, "Cannot open the capture folder");
    } else if (options.play) {
        showStatusMessage(game.loop, game.take.begunOnce ? "Open the game again for a new recording"
                                                         : "Choose F2 for Balanced before recording");
    }
}

// The first Esc gives the mouse back, the next one ends the game.
void handleEscape(KeyState& keys, Window& window) {
    if (!keys.mouseCaptured) {
        keys.quitRequested = true;
        return;
    }
    // Both flags must fall, since applyMouseState shows the cursor only when neither is set.
    keys.mouseCaptured = keys.cursorHiddenByTyping = false;
    applyMouseState(keys, window);
}

void toggleStillSeam(Game& game) {
    bool& still = game.journey.stillSeam;
    still = !still;
    showStatusMessage(game.loop, still ? "Seam    Still contours. The wind and pull are unchanged."
                                       : "Seam    Moving refraction");
    runLog() << "still_seam=" << still << " world=" << game.loop.worldSeconds << std::endl;
}

void toggleReadout(FrameLoopState& loop, const KeyFlags& pressed) {
    // Help and overlay exclude each other. With F1 and F6 in one frame F6 has the last word: help
    // is closed and the overlay toggles from closed to open.
    if (pressed[Key::F1]) {
        loop.helpShown = !loop.helpShown;
        loop.overlayShown = false;
    }
    if (pressed[Key::F6]) {
        loop.overlayShown = !loop.overlayShown;
        loop.helpShown = false;
    }
    if (pressed['H']) {
        loop.readoutHidden = !loop.readoutHidden;
        loop.helpShown = loop.overlayShown = false;
    }
}

std::string manualSavePath(const RunOptions& options) {
    // A live run saves under its own base name. Other runs share one file for each world: a seed
    // of 42 would give tirun-42.sav.
    return options.live ? options.baseName + ".sav" : "tirun-" + std::to_string(WorldSeed) + ".sav";
}

void report(Game& game, LoopFrame& frame, const SaveOutcome& outcome) {
    // Joined with the old value, so that a failed F9 doesn't undo the new journey that F8 began in
    // the same frame.
    frame.newJourney = frame.newJourney || outcome.loaded;
    if (outcome.movedFar) restartStreaming(game);
    showStatusMessage(game.loop, outcome.message);
    // Takes over the count of failures, because the outcome's message has just told of them.
    // Otherwise stepTheJourney would find a higher count in this frame and put its automatic save
    // warning over that message.
    game.loop.failedSaves = game.saves.failed;
    game.renderer.stageTimes.writerWait = static_cast<float>(outcome.writerWaitMillis);
}

void returnToTheRiver(Game& game, LoopFrame& frame) {
    // The start is built in a journey of its own and installed afterwards, so the running one
    // isn't reset by hand. Mute is carried over, as it belongs to the player and not to the
    // journey.
    JourneyState fresh;
    resetJourneyAtStart(fresh);
    fresh.mute = game.journey.mute;
    SaveOutcome outcome = installLoadedJourney(game.saves, game.journey, fresh, 0);
    if (outcome.loaded) outcome.message = "Back at the river";
    report(game, frame, outcome);
}

}  // namespace

void handleFunctionKeys(Game& game, const LoopFrame& frame) {
    const KeyFlags& pressed = frame.keys.pressed;
    if (pressed[Key::F11] && game.options.play) toggleFlightLog(game);
    // Stands before handleDisplayKeys, so that a take is closed before the display keys can change
    // the picture under it.
    handleMovieTake(game, frame);
    if (pressed[Key::Esc] && game.window) handleEscape(game.keys, *game.window);
    if (pressed['M']) game.journey.mute = !game.journey.mute;
    if (pressed['U']) toggleStillSeam(game);
    toggleReadout(game.loop, pressed);
    if (game.options.play) handleDisplayKeys(game, frame);
}

void loadOnRequest(Game& game, LoopFrame& frame) {
    const double start = nowSeconds();
    const KeyFlags& pressed = frame.keys.pressed;
    std::uint32_t& keyCode = game.renderer.stageTimes.keyCode;
    if (pressed[Key::F8] && game.options.play) {
        keyCode = 8;
        returnToTheRiver(game, frame);
    }
    // Not an else of F8: with both keys in one frame F8 acts first, then F9 loads on top and its
    // code remains. F7 is looked at only when F9 did nothing.
    if (pressed[Key::F9] && (game.options.play || game.options.live)) {
        keyCode = 9;
        report(game, frame, loadJourney(game.saves, game.journey, manualSavePath(game.options)));
    } else if (pressed[Key::F7] && game.options.play) {
        keyCode = 7;
        report(game, frame, resumeJourney(game.saves, game.journey));
    }
    if (frame.newJourney) {
        // The live sound state is shared, so it is changed only while its lock is held. The inner
        // block releases the lock before the time is taken.
        const std::lock_guard guard(game.sound.lock);
        forgetJourney(game.sound.live);
    }
    // Written in every frame, nearly 0 when nothing was loaded. endFrame subtracts it, so that
    // waiting for the disk doesn't count as a stall.
    frame.saveSeconds = nowSeconds() - start;
    markFrameStage(game.renderer.stageTimes, StageRestore);
}

void saveOnRequest(Game& game, LoopFrame& frame) {
    const KeyFlags& pressed = frame.keys.pressed;
    if (!pressed[Key::F5] || game.options.bench) return;
    // A load in the same frame wins. This also keeps the load's saveSeconds from being overwritten
    // below.
    if (pressed[Key::F7] || pressed[Key::F8] || pressed[Key::F9]) return;
    game.renderer.stageTimes.keyCode = 5;
    const double start = nowSeconds();
    report(game, frame, saveJourney(game.saves, game.journey, manualSavePath(game.options)));
    frame.saveSeconds = nowSeconds() - start;
}

void photographOnRequest(Game& game, const LoopFrame& frame) {
    if (!frame.keys.pressed[Key::F12] || !frame.draw || game.options.bench) return;
    // Process ID and frame number keep the names apart: process 4711 at frame 90 writes a name
    // that ends in -4711-90.png.
    const std::string path = game.options.baseName + "-" + std::to_string(processId()) + "-" +
                             std::to_string(game.loop.frame) + ".png";
    if (beginPhoto(game.photo, *game.renderer.gpu, backBuffer(game.renderer), path))
        runLog() << "photo " << path << " t=" << game.loop.worldSeconds << std::endl;
    else
        showStatusMessage(game.loop, "A photograph is still being saved");
}
