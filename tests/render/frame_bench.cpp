// The processor's share of a frame: culling, constants and recording, without the card's work.
#include <benchmark/benchmark.h>

#include "camera/view_pose.h"
#include "diagnostics/guard/resource_guard.h"
#include "platform/system.h"
#include "render/renderer.h"

static void RecordFrame(benchmark::State& state) {
    ResourceGuard guard;
    Renderer renderer;
    createSceneRenderer(renderer, guard, false);  // hidden ones run under the validation layer
    initRenderer(renderer);
    applyDisplayPreset(renderer, 1280, 0, false, false);
    prepareScenePipelines(renderer);
    buildWorldFieldTextures(renderer);
    buildStaticWorldMeshes(renderer);
    const CameraPose pose = aimStudyCamera({2413, 125, -1416}, {2313, 132, -1436});
    // Everything near the camera is loaded before the clock runs, so the measured frames record
    // the full scene and no streaming. The pause leaves the workers time between two looks.
    do {
        streamTerrainTiles(renderer, pose.eye, {}, AtOnce);
        pauseSeconds(0.001);
    } while (renderer.missingTiles != 0 || pendingStreamJobs(renderer) != 0);
    // The shadow patches come in portions; the call is repeated until it reports that none is
    // left.
    while (!drawTerrainShadowPatches(renderer, pose.eye, true, 0)) {
    }
    const JourneyState journey;
    for (auto _ : state) {
        // Waits for the card before the clock starts, so that its work on the last frame does not
        // slow the recording of the next. Only renderSceneFrame lies between the two times.
        renderer.gpu->waitFor(renderer.gpu->submit(), 60);
        const double start = nowSeconds();
        renderSceneFrame(renderer, pose, journey, 100);
        state.SetIterationTime(nowSeconds() - start);
    }
}
BENCHMARK(RecordFrame)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(30);
