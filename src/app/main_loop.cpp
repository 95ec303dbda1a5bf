/*
 * Carries a run from frame to frame until quitting is asked for or the bench route ends. Each pass
 * fills a new LoopFrame: it waits for the display, gathers input, steps the journey, places the
 * camera, streams and draws the world, records the picture, shows it and clears the pressed keys.
 * loop.ready holds the journey back until tiles and shadows have settled, and a far jump takes it
 * away again. Steps read what earlier ones left in the frame and the game, so their order matters.
 */
#include <algorithm>
#include <cmath>
#include <ostream>
#include <stdexcept>

#include "album/study_checks.h"
#include "app/control_input.h"
#include "app/frame_steps.h"
#include "camera/view_pose.h"
#include "foundation/run_log.h"
#include "journey/tick.h"
#include "world/layout/grid.h"
#include "world/surface/surface.h"
#include "world/weather/sky_light.h"

namespace {

// Panels and docks keep away once the desktop knows that the window fills the screen.
void markFullScreen(Game& game) {
    // Cleared before the request, so a refusal isn't repeated in every frame. The log turns a
    // result of 0 into shell_mark=1.
    game.loop.taskbarMarkDue = false;
    runLog() << "borderless shell_mark=" << !game.window->requestFullscreenMark() << std::endl;
}

constexpr int PicturesBeforeRoute = 120;  // of a bench run, once the world is there

// Waits for the display, hears the player and measures the frame.
void beginFrame(Game& game, LoopFrame& frame) {
    FrameLoopState& loop = game.loop;
    // Also sets lastMark and keyCode back to 0, so nothing of the last frame's timing or keys is
    // reported for this one.
    game.renderer.stageTimes = {};
    // The renderer's count runs on through the run. The difference is this frame's share: 7 before
    // and 9 after make 2.
    const std::uint32_t expiredBefore = game.renderer.displayWaitsExpired;
    frame.facts.frame = loop.frame;
    frame.facts.start = nowSeconds();
    waitForFrameLatency(game.renderer);
    frame.facts.waitEnd = nowSeconds();
    frame.facts.expiredWaits = game.renderer.displayWaitsExpired - expiredBefore;
    // Read before hearPlayer, which may change it; only the step from unfocused to focused asks
    // for the mark again.
    const bool hadFocus = game.keys.windowFocus;
    hearPlayer(game);
    // Some desktops take the full screen away from a window that another one covered.
    if (game.keys.windowFocus && !hadFocus) loop.taskbarMarkDue = true;
    if (loop.taskbarMarkDue && game.inFront() && !game.keys.quitRequested) markFullScreen(game);

    frame.pumped = nowSeconds();
    // Measured from one pump to the next, so the time spent waiting for the display is part of the
    // step.
    frame.facts.dt = frameSeconds(game.options.bench, frame.pumped - loop.lastPumpTime);
    if (loop.ready) loop.worldSeconds += frame.facts.dt;
    frame.facts.worldSeconds = loop.worldSeconds;
}

// Scripts press keys as a person does. False at the end of the bench route.
bool readKeys(Game& game, LoopFrame& frame) {
    KeyState& keys = game.keys;
    // The route is read only once the world is ready, so the pictures before it use up none of its
    // keys.
    if (game.loop.ready && game.options.bench && !feedTimedTestKeys(game.route, keys.scripted)) return false;
    if (game.loop.ready && game.options.live) {
        if (!game.flightLog.openedOnce && !openFlightLog(game.flightLog, game.options.baseName))
            throw std::runtime_error("Cannot start local telemetry");
        pollPilotScript(game.pilot, game.loop.worldSeconds, keys.scripted);
        // The frame still runs to its end, as the loop looks at quitRequested only before the next
        // one.
        if (keys.scripted.pressed[ScriptedQuit]) keys.quitRequested = true;
    }
    frame.keys = keysOfFrame(keys);
    return true;
}

// Stages are timed while the flight log runs.
void startStageTimes(Game& game, const LoopFrame& frame) {
    // Starting from waitEnd keeps the wait for the display out of the first stage.
    if (game.flightLog.active) game.renderer.stageTimes.lastMark = frame.facts.waitEnd;
    markFrameStage(game.renderer.stageTimes, StageInput);
}

int stepsOf(const LoopFrame& frame) {
    // Splits the frame into steps of at most LongestStep: 0.1 s gives 0.1 / 0.067 = 1.49, thus 2
    // steps of 0.05 s. The small subtraction keeps a rounding error at the full 0.335 s from
    // making 6 steps out of 5. As frameSeconds never returns less than 0.0001, the result is at
    // least 1 and stepSeconds can divide by it.
    return static_cast<int>(std::ceil(frame.facts.dt / LongestStep - 1e-9));
}
double stepSeconds(const LoopFrame& frame) { return frame.facts.dt / stepsOf(frame); }

void readControls(Game& game, LoopFrame& frame) {
    KeyState& keys = game.keys;
    // A bench run flies its route and nothing else, whatever a person does with keys and mouse.
    const KeySet& steering = game.options.bench ? keys.scripted : frame.keys;
    // Drops a person's motion before buildControlInput reads the sums.
    if (game.options.bench) keys.mouseDxSum = keys.mouseDySum = 0;
    // Gets the length of one step and not of the frame, because stepTheJourney uses this control
    // for the first step alone.
    frame.control = buildControlInput(game.journey, stepSeconds(frame), steering.held, steering.pressed,
                                      keys.mouseDxSum, keys.mouseDySum);
    frame.held = steering.held;
    frame.actPressed = frame.control.pressedE;
    // Cleared even if the journey doesn't step, so that motion made during a load doesn't swing
    // the view afterwards.
    keys.mouseDxSum = keys.mouseDySum = 0;
    markFrameStage(game.renderer.stageTimes, StageControls);
}

void stepTheJourney(Game& game, LoopFrame& frame) {
    const Vec3 before = game.journey.playerPos;
    const double step = stepSeconds(frame);
    tickJourney(game.journey, frame.control, step);
    // Keys count as pressed, and the mouse as moved, in the first step only.
    for (int i = 1; i < stepsOf(frame); ++i) {
        // Built anew for each step, because it reads the journey that the step before has changed.
        ControlInput held = buildControlInput(game.journey, step, frame.held, {}, 0, 0);
        tickJourney(game.journey, held, step);
    }
    markFrameStage(game.renderer.stageTimes, StageSim);
    // Saves after the last step, so the file holds the state that this frame shows.
    saveOnRequest(game, frame);
    if (game.options.play) updateWakeSave(game.saves, game.journey, frame.facts.dt, false);
    // Only a rise is told: from 2 to 3 failures the message appears once. The next line also
    // follows the count down, so a failure after a recovery is told again.
    if (game.saves.failed > game.loop.failedSaves)
        showStatusMessage(game.loop, "Automatic save paused. Check free space and save with F5.");
    game.loop.failedSaves = game.saves.failed;
    const double metres = horizontalLength(game.journey.playerPos - before);
    // Height doesn't count. A frame covers at most 0.335 s, so this takes more than 435 m/s; such
    // a move is treated as a jump and the world is streamed anew.
    if (metres > 146) {
        restartStreaming(game);
        runLog() << "recovery_stream metres=" << metres << std::endl;
    }
}

void placeCamera(Game& game, LoopFrame& frame) {
    // Ends the stage for saving that stepTheJourney left open. It stands here so that frames
    // without a step are marked too.
    markFrameStage(game.renderer.stageTimes, StageSave);
    // Into another journey the camera doesn't glide, it is there.
    const double eased = frame.newJourney ? 1e9 : frame.facts.dt;
    followHallPace(game.loop.hallPace, game.journey, eased);
    frame.pose = computeViewPose(game.journey, game.loop.hallPace);
    steadyShoulderArm(frame.pose, game.journey, game.loop.shoulderReach, eased);
    frame.lightTime = game.journey.watch;
    game.loop.phase = game.options.bench && game.loop.ready ? game.route.label : "cold";
    // Comes after the journey's pose and hour are set and before the sun is worked out from
    // lightTime, so what a study puts into the frame takes effect in this picture.
    if (game.options.study) showCurrentStudy(game, frame);
    if (game.options.bench) beginBenchFrame(game.bench, *game.renderer.gpu);
    frame.staticView = game.options.study || !game.loop.ready;
    const WeatherSample weather = sampleWeatherSchedule(frame.lightTime);
    game.renderer.sunStepped = sunDirectionAt(weather, true);
    game.renderer.sunSmooth = sunDirectionAt(weather, false);
}

// While the shadows of a new region are drawn, the tiles of the valley's middle are what is needed.
void streamWorld(Game& game, LoopFrame& frame) {
    Renderer& renderer = game.renderer;
    // The region is checked only in a static view. In a running journey regionMoved stays false
    // and the tiles follow the eye.
    frame.regionMoved = frame.staticView && shadowRegionChanged(renderer, frame.pose.eye);
    markFrameStage(renderer.stageTimes, StageCamera);
    if (frame.regionMoved)
        streamTerrainTiles(renderer, HomeValleyCentre, {}, AtOnce);
    else
        streamTerrainTiles(renderer, frame.pose.eye, game.journey.shipVel,
                           frame.staticView ? AtOnce : frame.facts.dt);
    const bool complete = renderer.missingTiles == 0 && pendingStreamJobs(renderer) == 0;
    // Counts frames in a row: one missing tile or waiting job sends it from 80 back to 0.
    game.loop.settled = complete ? game.loop.settled + 1 : 0;
    markFrameStage(renderer.stageTimes, StageStream);
}

void drawShadowsAndSettle(Game& game, LoopFrame& frame) {
    FrameLoopState& loop = game.loop;
    // Holds the frame until the shadows are complete. This is for loads close by: after a far one
    // report has already taken ready away, and the normal settling below does the work.
    if (frame.newJourney && loop.ready)  // the shadows of its hour are there with it
        while (!drawTerrainShadowPatches(game.renderer, frame.pose.eye, true, 0)) {
        }
    // A static view waits for its tiles before it draws shadows, while a running journey draws
    // them in every frame. Unfinished shadows set settled back, which delays ready but doesn't
    // take it away once given.
    if ((loop.settled > 0 || !frame.staticView) &&
        !drawTerrainShadowPatches(game.renderer, frame.pose.eye, frame.staticView, frame.facts.dt))
        loop.settled = 0;
    // The tiles streamed so far were those of the valley's middle. Now that the shadows are there,
    // those round the eye are planned, and the count starts again.
    if (frame.regionMoved && loop.settled > 0) planTilesAnew(game);
    // A study wants five settled frames before its picture counts. Otherwise one is enough, so
    // pictures already appear before the journey is ready.
    frame.draw = game.options.study ? loop.settled >= 5 : loop.ready || loop.settled > 0;
    // Ready takes two settled frames in a row, or 121 in a bench run.
    if (!loop.ready && loop.settled > (game.options.bench ? PicturesBeforeRoute : 1)) {
        loop.ready = true;
        runLog() << "ready_ms=" << (frame.pumped - game.startTime) * 1000 << " frames=" << loop.frame
                 << " tiles=" << game.renderer.residentTiles << std::endl;
    }
    markFrameStage(game.renderer.stageTimes, StageSun);
}

void feedSound(Game& game) {
    if (!game.options.study)
        feedAudioOutput(game.sound, game.journey, game.loop.ready, game.keys.windowFocus);
    markFrameStage(game.renderer.stageTimes, StageAudio);
}

// Counts what must never happen: a walker under the ground, or on ground that is not fully drawn.
void checkFooting(Game& game, LoopFrame& frame) {
    const Vec3 player = game.journey.playerPos;
    // Noted before the return below, so the frame's facts hold it for frames that aren't counted
    // too.
    frame.facts.fullGround = groundDetail(game.renderer, tileKeyAt(player)) >= 48;
    if (!game.loop.ready || game.options.study) return;
    const double top = topSurfaceHeightAt(player);
    // Allows 5 mm: with the surface at 10 m, a player at 9.996 passes and one at 9.99 counts. The
    // test for a finite height is needed because a comparison with NaN is false and would hide the
    // failure.
    if (!std::isfinite(top) || top - 0.005 > player.y) ++game.loop.collisionFailures;
    if (!frame.facts.fullGround) ++game.loop.underfootLate;
}

// A hot graphics card presents every second, third or fourth refresh only.
void chooseCadence(Game& game, const LoopFrame& frame) {
    const ResourceGuard& guard = game.guard;
    FrameLoopState& loop = game.loop;
    // Without a drawn frame or a valid sensor the last interval stays in force.
    if (frame.draw && game.options.play && guard.sensorValid) {
        Renderer& renderer = game.renderer;
        updateCadenceTier(game.cadence, guard.lastValidSampleTime, guard.temperature, guard.ceiling,
                          renderer.dedicatedAdapter);
        const int interval = presentIntervalForRate(game.cadence, renderer.refreshHz);
        // The first test writes the starting interval to the log even if it doesn't differ from
        // the default.
        if (!loop.firstPresentDone || interval != loop.syncInterval) {
            runLog() << "cadence frame=" << loop.frame << " refresh=" << renderer.refreshHz
                     << " sync=" << interval << " temperature_dC=" << guard.temperature
                     << " shared_tier=" << !renderer.dedicatedAdapter << std::endl;
            // Times measured at the old interval would distort the rate and the percentile shown
            // for the new one.
            game.frameTimes = {};
        }
        loop.syncInterval = interval;
    }
    markFrameStage(game.renderer.stageTimes, StageChecks);
}

void drawFrame(Game& game, const LoopFrame& frame) {
    FrameStageTimes& times = game.renderer.stageTimes;
    if (frame.draw) {
        // Begins before the scene is rendered, so that the sample covers it.
        if (game.options.profile) beginStudySample(game, frame);
        // A study with a fixture shows its own stored state; any other picture shows the running
        // journey.
        const JourneyState& shown = frame.study && frame.study->fixture ? frame.study->state : game.journey;
        game.renderer.wholeFold = frame.study && measuresFold(frame.study->name);
        renderSceneFrame(game.renderer, frame.pose, shown, frame.lightTime);
        markFrameStage(times, StageScene);
        // Left out of profile runs, where its work would fall into the sample that is being taken.
        if (frame.study && !game.options.profile)
            checkStudyCoverage(game.renderer, frame.study->name, frame.pose);
        drawFrameReadout(game, frame, shown);
    }
    markFrameStage(times, StageLabels);
}

void takePictures(Game& game, LoopFrame& frame) {
    FrameStageTimes& times = game.renderer.stageTimes;
    noteFacts(game, frame);
    // Only until the first picture has been presented. firstDraw is filled in only if the stage
    // clock was started, that is, while the flight log runs.
    if (!game.options.study && frame.draw && !game.loop.firstPresentDone) {
        waitFirstFrame(game.renderer);
        if (times.lastMark != 0) times.firstDraw = static_cast<float>(millisSince(times.lastMark));
    }
    if (game.options.bench)
        recordBenchSample(game.bench, *game.renderer.gpu, game.loop.phase, frame.facts, game.journey,
                          millisSince(frame.facts.waitEnd));
    if (frame.study && frame.draw)
        finishStudyFrame(game, frame);
    else
        photographOnRequest(game, frame);
    // Called in every frame, so that a photograph is encoded a slice at a time rather than in one
    // long halt.
    if (!encodePhotoSlice(game.photo, *game.renderer.gpu, false))
        showStatusMessage(game.loop, "The photograph could not be saved. Check free space.");
    // Takes the picture before showFrame, while the back buffer still holds this frame with its
    // readout.
    if (game.loop.ready && frame.draw &&
        !captureTakeFrame(game.take, backBuffer(game.renderer), game.journey, frame.facts.frame,
                          game.keys.windowFocus, nowSeconds()))
        showStatusMessage(game.loop, FilmNotSaved);
    markFrameStage(times, StageCapture);
}

void endFrame(Game& game, LoopFrame& frame) {
    logOwnership(game, frame);
    noteSlowOpening(game, frame);
    writeTelemetry(game, frame);

    // Desktops show few frames of a covered window, or none: waiting for the screen is no stall.
    const double work = frame.facts.workEnd - frame.facts.start - frame.saveSeconds;
    if (!watchFrameStall(game.guard, work)) spareSlowCard(game);
    // Unlike work, this runs up to now and so includes showing the frame.
    const double wall = nowSeconds() - frame.facts.start - frame.saveSeconds;
    game.loop.lastFrameSeconds = wall;
    if (game.options.play) countDisplayFrames(game, frame, wall);
    logPose(game, frame);

    if (game.options.bench) game.bench.samples.back().frameMillis = millisSince(frame.facts.start);
    if (game.options.profile && frame.draw)
        game.profile.samples.back().wallMillis = millisSince(frame.facts.start);
    if (game.options.study || game.options.bench) renewTerminalLine(howFar(game));
    // Only pressed is cleared, so a key press acts in one frame while a held key stays held.
    game.keys.physical.pressed.reset();
    game.keys.scripted.pressed.reset();
    game.loop.lastPumpTime = frame.pumped;
    ++game.loop.frame;
}

}  // namespace

double frameSeconds(bool bench, double measured) {
    // The upper bound is 5 x 0.067 = 0.335 s: after a halt of 2 s the journey moves on by 0.335 s
    // and the rest is dropped.
    return bench ? 1.0 / 60 : std::clamp(measured, 0.0001, MostSteps * LongestStep);
}

void hearPlayer(Game& game) {
    if (game.window)
        pumpMessages(game.keys, *game.window);
    else if (endAsked())
        game.keys.quitRequested = true;
}

std::string howFar(const Game& game) {
    const auto of = [](std::size_t done, std::size_t all) {
        return std::to_string(done) + " of " + std::to_string(all);
    };
    if (game.options.bench && !game.loop.ready && game.loop.worldSeconds == 0)
        return "Pictures until the route begins: " + std::to_string(PicturesBeforeRoute - game.loop.settled);
    if (game.options.bench)
        return of(static_cast<std::size_t>(game.loop.worldSeconds), game.routeFrames / 60) + " seconds";
    return of(game.loop.studyIndex, game.studies.size()) + (game.options.profile ? " views" : " pictures");
}

void runMainLoop(Game& game) {
    // A wish to quit lets the current frame finish. The end of the bench route leaves at once,
    // before anything of that frame is drawn.
    while (!game.keys.quitRequested) {
        LoopFrame frame;
        beginFrame(game, frame);
        if (!readKeys(game, frame)) return;
        // Before startStageTimes, so that a flight log opened with F11 has its stages timed from
        // this frame on.
        handleFunctionKeys(game, frame);
        startStageTimes(game, frame);
        loadOnRequest(game, frame);
        readControls(game, frame);
        if (game.loop.ready && !game.options.study) stepTheJourney(game, frame);
        placeCamera(game, frame);
        streamWorld(game, frame);
        drawShadowsAndSettle(game, frame);
        feedSound(game);
        checkFooting(game, frame);
        chooseCadence(game, frame);
        drawFrame(game, frame);
        takePictures(game, frame);
        showFrame(game, frame);
        endFrame(game, frame);
    }
}

void showStatusMessage(FrameLoopState& loop, const std::string& text) {
    loop.statusText = text;
    loop.statusUntil = loop.worldSeconds + 2;
}

void planTilesAnew(Game& game) {
    // Tiles that were complete under the old plan must not count for the new one.
    game.loop.settled = 0;
    game.renderer.lastPlanCheck = -1;
}

void restartStreaming(Game& game) {
    // Stops the journey and worldSeconds until the world has settled again. Both callers in the
    // loop come before placeCamera, so this very frame is already a static view and streams the
    // new place at once.
    game.loop.ready = false;
    planTilesAnew(game);
    dropTerrainShadows(game.renderer);
}
