/*
 * Ends a run in one of three ways: in good order through finishGame, through the destructor of the
 * game, or at once when the screen is lost. They share a pointer to the save that is still to be
 * finished, and whichever comes first takes it. The destructor also runs after finishGame and
 * repeats some of its calls, such as those for the flight log and the frame journal, so these must
 * bear being called twice. Reports that need the GPU are written before it is released.
 */
#include <cstdlib>
#include <iostream>
#include <stdexcept>
#include <utility>

#include "app/game.h"
#include "foundation/run_log.h"
#include "platform/gpu.h"
#include "world/tiles/tile_workers.h"

namespace {

constexpr const char* EndNotSaved = "The end of this journey could not be saved.";

// Not owned: it points into the game, so it must be taken before the game's members die. Null
// means that there is nothing left to finish.
SaveRecord* keptCrossing = nullptr;
const Game* shownGame = nullptr;  // while its screen may go

// The last wake save; whatever comes first calls it, and only the first call counts. False when it failed.
bool finishCrossing() {
    // Emptied before the work begins, so a later call returns true even if this one fails, and the
    // failure is told only once.
    SaveRecord* saves = std::exchange(keptCrossing, nullptr);
    if (!saves) return true;
    const bool kept = finishWakeSave(*saves);
    runLog() << "wake saved=" << saves->saved << " deferred=" << saves->deferred
             << " failed=" << saves->failed << std::endl;
    return kept;
}

// For the ways out that cannot throw: the destructor and the loss of the screen.
void finishCrossingAfterFailure() {
    if (!finishCrossing()) std::cerr << EndNotSaved << std::endl;
}

void writeRenderSummary(Game& game) {
    const Renderer& renderer = game.renderer;
    const RenderCounters& n = renderer.counters;
    runLog() << "readout updates=" << n.readoutUpdates << " clipped=" << n.readoutClipped
             << " landing_surveys=" << game.readout.landingSurveys << std::endl;
    logShadowMapStats(renderer);
    runLog() << "rock_light direct=" << n.landDirect << " deferred=" << n.landDeferred
             << " high=" << n.landHigh << std::endl;
    runLog() << "close_survey triangles=" << n.groundTriangles << " omitted=" << n.groundSaved
             << " fine_tiles=" << n.fullTiles << " distant_tiles=" << n.reducedTiles
             << " above_horizon=" << n.tilesUnderFirmament << " omitted_dry=" << n.trunksSkipped << std::endl;
    runLog() << "tile_depth dispatches=" << n.depthDispatches << " tests=" << n.depthTests << std::endl;
    runLog() << "wind triangles including shadow passes: canopy=" << n.leavesDrawn
             << " sward=" << n.nearLeavesDrawn << " omitted_sward=" << n.nearLeavesSkipped
             << " omitted_canopy=" << n.leavesCulled << std::endl;
    runLog() << "reflection_source=stationary_scene mobile_after_gather=1 atlas=" << renderer.mistWidth << "x"
             << renderer.mistHeight << " linear_depth=1" << std::endl;
    // The value of buffer_reused is not measured; it is 1 when no renderer variant flag is set.
    runLog() << "water_frames=" << n.waterFrames << " with_opaque_bank_copy=" << n.bankFrames
             << " buffer_reused=" << !anyRendererVariantFlag(renderer)
             << " integration=" << renderer.mistWidth << "x" << renderer.mistHeight << std::endl;
}

void writeStreamingSummary(const Game& game) {
    const RenderCounters& n = game.renderer.counters;
    runLog() << "static_indices r16=" << n.narrowMeshes << " r32=" << n.wideMeshes
             << " transfer_saved_bytes=" << n.indexBytesSaved << std::endl;
    runLog() << "terrain plans=" << n.plans << " peak_upload_bytes=" << n.peakUploadBytes
             << " max_staged_bytes=" << n.maxStagedBytes << " staged_tiles=" << n.stagedTiles << std::endl;
    // The 0 for device losses is fixed text; finishGame passes the lost status to checkGraphics
    // before it gets here.
    runLog() << "workers=" << TileWorkerCount << " peak_pending=" << n.peakPending
             << " device_losses=0 collision_failures=" << game.loop.collisionFailures
             << " underfoot_mesh_late=" << game.loop.underfootLate << " evictions=" << n.evictions
             << std::endl;
}

// Not by exit(): threads go on, and the world's tables, which they read, must stay.
void leaveWithoutScreen() {
    renewTerminalLine("");
    // No destructor runs after _Exit, so the save has to be finished here. The lines end in
    // std::endl because _Exit need not flush streams.
    finishCrossingAfterFailure();
    if (shownGame) giveBackId(*shownGame);
    constexpr const char* Gone = "The screen is gone.";
    runLog() << Gone << std::endl;
    std::cerr << Gone << std::endl;
    std::_Exit(1);
}

}  // namespace

void keepCrossing(SaveRecord& saves) { keptCrossing = &saves; }

void endWithScreen(const Game& game) {
    // Set before the callback is registered, so the callback finds its game from the start.
    shownGame = &game;
    whenScreenGoes(leaveWithoutScreen);
}

void finishGame(Game& game, ClipReceipt& receipt) {
    const RunOptions& options = game.options;
    // The last state must be handed over before finishCrossing, which gives up the record.
    if (options.play && game.loop.ready) updateWakeSave(game.saves, game.journey, 0, true);
    // A failed save is only remembered here and thrown further down, after the reports and the
    // render summary are written.
    const bool kept = finishCrossing();
    endMovieTake(game.take, nowSeconds(), "exit");
    waitPhotograph(game.photo, *game.renderer.gpu, game.guard);
    logPresentHistory(game.earlyFrames);
    if (options.play)
        runLog() << "loading_progress frames=" << game.loop.barsShown << " last=" << game.loop.barValue
                 << std::endl;
    endFlightLog(game.flightLog);
    writeFrameJournal(game.flightLog.journal);
    if (options.bench) writeBenchReport(game.bench, *game.renderer.gpu, options.baseName);
    if (options.profile) writeProfileReport(game.profile, *game.renderer.gpu, options.baseName);
    writeRenderSummary(game);
    if (!kept) throw std::runtime_error(EndNotSaved);
    checkResourceGuard(game.guard, true);
    logHealthSummary(game.guard);
    checkGraphics(game.renderer.gpu->lostStatus());
    writeStreamingSummary(game);
    // Filled last, so the receipt stays empty if a step above throws.
    if (!game.take.folder.empty()) receipt = {options.runLogPath(), game.take.folder + "/take.log"};
}

// What was left open by a failure is closed here as well, so that its last lines reach the run log.
Game::~Game() {
    finishCrossingAfterFailure();
    // From here on a lost screen no longer reaches into a game that is being taken apart.
    shownGame = nullptr;
    logPresentHistory(earlyFrames);
    closeSoundEngine(sound);
    // Members would otherwise die only after this body, when the GPU and the renderer have already
    // been given up.
    photo = {};
    bench = {};
    profile = {};
    endFlightLog(flightLog);
    writeFrameJournal(flightLog.journal);
    closeMovieTake(take);
    releaseGpu(guard);
    destroySceneRenderer(renderer);
    // A failure during loading can leave the planning thread at work, and it is awaited before the
    // guard closes. After get() the future is no longer valid and must not be waited on.
    if (planning.valid()) planning.wait();
    closeGuard(guard);
}
