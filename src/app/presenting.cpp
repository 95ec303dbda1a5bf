#include <cmath>
#include <ostream>

#include "app/frame_steps.h"
#include "foundation/run_log.h"
#include "platform/gpu.h"

namespace {

void presentDrawnFrame(Game& game, LoopFrame& frame) {
    FrameLoopState& loop = game.loop;
    presentFrame(game.renderer, loop.syncInterval);
    if (!game.renderer.presentPosted) pauseSeconds(1.0 / 60);  // nothing else paces a hidden window
    frame.facts.presented = game.renderer.presentPosted;
    frame.facts.presentEnd = nowSeconds();
    recordArrivalPresent(game.earlyFrames, frame.facts);
    game.renderer.stageTimes.presentStats = static_cast<float>(millisSince(frame.facts.presentEnd));
    if (loop.firstPresentDone) return;
    runLog() << "first_present_ms=" << millisSince(game.startTime) << " frames=" << loop.frame << std::endl;
    loop.firstPresentDone = true;
}

// The bar of the loading card follows the tiles, in steps that can be seen and never backwards.
void advanceLoadingBar(Game& game, const LoopFrame& frame) {
    FrameLoopState& loop = game.loop;
    Renderer& renderer = game.renderer;
    if (!game.options.play || loop.firstPresentDone || loop.barsShown >= 30 || renderer.plannedTiles == 0)
        return;
    const double progress = 1 - static_cast<double>(renderer.missingTiles) / renderer.plannedTiles;
    const double bar = frame.regionMoved ? progress * 0.46 + 0.29 : progress * 0.197 + 0.79;
    if (bar <= loop.barValue + 0.022 || frame.pumped < loop.nextBarTime) return;
    const double start = nowSeconds();
    drawTitleCard(renderer, frame.regionMoved ? "Raising the range" : "Opening the river", bar);
    presentFrame(renderer, 1);
    loop.barValue = bar;
    // Where a processor draws the card, it must not hold up the loading that it reports.
    loop.nextBarTime = start + (renderer.softwareAdapter ? 10 * (nowSeconds() - start) : 0.072);
    ++loop.barsShown;
}

void restWhileLoading(FrameStageTimes& times) {
    const double start = nowSeconds();
    pauseSeconds(0.003);
    times.loadingPause = static_cast<float>(millisSince(start));
}

// After a long frame the card is awaited before the screen is, which tells the slow one.
void awaitSlowCard(const Game& game, const LoopFrame& frame) {
    if (!frame.draw || game.renderer.softwareAdapter || game.loop.lastFrameSeconds < 0.12) return;
    Gpu& gpu = *game.renderer.gpu;
    gpu.waitFor(gpu.submit(), 4);
}

}  // namespace

void showFrame(Game& game, LoopFrame& frame) {
    awaitSlowCard(game, frame);
    frame.facts.workEnd = frame.facts.presentEnd = nowSeconds();
    if (!frame.draw) {
        advanceLoadingBar(game, frame);
        restWhileLoading(game.renderer.stageTimes);
    } else if (!game.options.preview) {
        presentDrawnFrame(game, frame);
    } else if (game.options.lab) {
        game.renderer.gpu->submit();
        const double rest = 0.026 - (nowSeconds() - frame.facts.start);
        if (rest > 0.001) pauseSeconds(std::floor(rest * 1000) / 1000);
    }
}
