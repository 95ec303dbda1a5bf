/*
 * Brings a new game to the point where the main loop can begin. The start of the journey is
 * planned on a second thread while this one opens the window and the renderer and prepares
 * pipelines and field textures. The two meet in waitForPlanning, and the static meshes and the
 * journey's start come only after that. A study needs the plan earlier, for its list of views, and
 * so waits before anything is opened. A wish to quit is tested after the waiting and makes
 * startGame return false.
 */
#include <chrono>
#include <ostream>
#include <stdexcept>

#include "app/game.h"
#include "app/study_list.h"
#include "diagnostics/world_plan_report.h"
#include "foundation/run_log.h"
#include "foundation/seed.h"
#include "journey/start_planning.h"
#include "world/rock/rock_body.h"

namespace {

void openWindow(Game& game) {
    if (game.options.preview) return;  // pictures need no screen
    // Registered before the window exists, so a screen lost during its creation is already
    // handled.
    endWithScreen(game);
    game.window = std::make_unique<Window>("Kelva    /    Tirun", 1920, 1080);
    // The renderer only borrows the window, which the game owns. In a preview there is none, so
    // later steps test for null.
    game.renderer.window = game.window.get();
}

void openRenderer(Game& game) {
    const RunOptions& options = game.options;
    Renderer& renderer = game.renderer;
    createSceneRenderer(renderer, game.guard, options.preview);
    // These settings stand between creation and initRenderer, so that they are in place when it
    // runs.
    renderer.materialGridEnabled = !options.rockLitAtOnce;
    renderer.gridPreview = options.fineGrid;
    if (options.profile) renderer.profile = &game.profile;
    initRenderer(renderer);
    checkResourceGuard(game.guard, true);

    if (game.window && !game.window->fillScreen())
        throw std::runtime_error("Could not fill the primary display.");
    const bool high =
        options.play && renderer.dedicatedAdapter && gpuHasThermalHeadroom(game.guard, nowSeconds());
    // A plain preview is 1280 wide; a lab run, large pictures and everything outside preview get
    // 1920.
    const bool small = options.preview && !options.lab && !options.largePictures;
    applyDisplayPreset(renderer, small ? 1280 : 1920, 0, false, high);
    game.displayMode.highOn = high;  // or F2 would find nothing to leave
}

void bringToFront(Game& game) {
    if (!game.window) return;
    const bool granted = game.window->requestForeground();
    // Messages are handled after the request, so the focus logged below takes in what has arrived
    // by then.
    pumpMessages(game.keys, *game.window);
    game.loop.taskbarMarkDue = true;
    runLog() << "window request=" << granted << " active=" << game.keys.windowFocus
             << " foreground=" << game.inFront() << std::endl;
}

// The window stays alive while the start is planned on its own thread.
void waitForPlanning(Game& game) {
    // A wish to quit does not end this loop: the plan is finished first, and startGame looks at
    // the wish afterwards.
    while (game.planning.wait_for(std::chrono::milliseconds(16)) != std::future_status::ready) {
        hearPlayer(game);
        checkResourceGuard(game.guard, false);
    }
    // An exception from the planning thread comes out here. The call also makes the future
    // invalid, which is how startGame knows not to wait a second time.
    const double planMillis = game.planning.get();
    logStartCandidates();
    checkResourceGuard(game.guard, true);
    runLog() << "plan_ms=" << planMillis << " plan_ready_ms=" << millisSince(game.startTime)
             << " initial_workers=1 joined=1" << std::endl;
    if (game.options.blind) runLog() << writeWorldPlanReport() << std::endl;
}

void openSound(Game& game) {
    if (game.options.study) return;
    openAudioOutput(game.sound);
    runLog() << "audio=" << game.sound.output.isOpen() << std::endl;
}

void openSaves(Game& game) {
    // The seed is part of the name, so worlds with different seeds do not share a save.
    initSaveRecord(game.saves, "tirun-wake-" + std::to_string(WorldSeed) + ".sav");
    if (!game.options.play) return;
    // Registered before the old save is read, so each way out from here on finishes the record.
    keepCrossing(game.saves);
    // The loaded journey is dropped again; it only decides whether the offer to resume is shown.
    if (SavedJourney last; !loadJourneySave(game.saves.wakePath, last)) return;
    showStatusMessage(game.loop, "F7    Resume the last crossing       F9    Load a manual save");
    game.loop.statusUntil = 4.83;
}

void openRoute(Game& game) {
    game.routeFrames = countRouteFrames("split-route.txt");
    if (game.routeFrames == 0) throw std::runtime_error("Missing split-route.txt");
    // Counting has used up its own reader, so the run gets a new one that stands at the first
    // entry.
    game.route = TimedKeyReader("split-route.txt");
}

}  // namespace

double runPlanningTask() {
    const double start = nowSeconds();
    buildRockForms();  // the candidates are judged by what they see of them
    planJourneyStart();
    return millisSince(start);
}

bool startGame(Game& game) {
    // If a later step throws, the destructor of the game still waits for this thread.
    game.planning = std::async(std::launch::async, runPlanningTask);
    // A mistyped route or view is told before anything is opened.
    if (game.options.bench) openRoute(game);
    if (game.options.study) {
        waitForPlanning(game);
        if (game.keys.quitRequested) return false;
        resetJourneyAtStart(game.journey);
        game.studies = buildStudyList(game.options, game.journey);
    }
    openWindow(game);
    openRenderer(game);
    bringToFront(game);
    showLoadingScreen(game, "Tracing the ridge", true);
    // This and the field textures may run while the plan is still being made, so they must not
    // rely on it.
    prepareScenePipelines(game.renderer);
    buildWorldFieldTextures(game.renderer);
    if (game.planning.valid()) waitForPlanning(game);
    hearPlayer(game);
    showLoadingScreen(game, "Loading the valley", false);
    if (game.keys.quitRequested) return false;

    buildStaticWorldMeshes(game.renderer);
    resetJourneyAtStart(game.journey);
    openSound(game);
    openSaves(game);

    // Taken after the loading, so a gap measured from here does not include it.
    game.loop.lastPumpTime = nowSeconds();
    runLog() << "initialization_ms=" << millisSince(game.startTime) << std::endl;
    // The 3 repeats the pause of 0.003 s in restWhileLoading; the two must change together.
    if (game.options.play) runLog() << "stream_timer=waitable rest_ms=3" << std::endl;
    return true;
}

void showLoadingScreen(Game& game, const char* text, bool first) {
    const RunOptions& options = game.options;
    const bool photographed = first && options.loadingCardShown;
    if (!options.play && !photographed) return;
    if (game.keys.quitRequested) return;

    const double start = nowSeconds();
    waitForFrameLatency(game.renderer);
    // The bar starts at 0.018 and moves to 0.243; advanceLoadingBar goes on from there, with 0.29
    // as the lowest value of its first stretch.
    drawTitleCard(game.renderer, text, first ? 0.018 : 0.243);
    // Measured before the card is presented or written, so the stall watch counts the latency wait
    // and the drawing, but not the output.
    const double work = nowSeconds() - start;
    if (photographed)
        writePhotoPngNow(*game.renderer.gpu, backBuffer(game.renderer), options.baseName + "-loading.png");
    else
        presentFrame(game.renderer, 1);
    runLog() << (first ? "arrival_ms=" : "basin_ms=") << millisSince(game.startTime)
             << " post_ms=" << millisSince(start) << std::endl;
    watchFrameStall(game.guard, work);
}
