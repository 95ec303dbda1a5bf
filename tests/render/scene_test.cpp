// A whole frame without a screen, under the validation layer.
#include <gtest/gtest.h>

#include <cstdlib>

#include "camera/view_pose.h"
#include "diagnostics/photograph.h"
#include "platform/system.h"
#include "render/renderer.h"
#include "world/weather/sky_light.h"

namespace {

TEST(SceneTest, DrawsTheValleyWithoutAScreen) {
    ResourceGuard guard;
    Renderer renderer;
    createSceneRenderer(renderer, guard, true);
    initRenderer(renderer);
    applyDisplayPreset(renderer, 1280, 0, false, false);
    buildWorldFieldTextures(renderer);
    buildStaticWorldMeshes(renderer);

    JourneyState journey;
    initJourneyState(journey);
    const CameraPose pose = aimStudyCamera({2413, 125, -1416}, {2413 - 100, 125 + 7, -1416 - 20});
    const WeatherSample weather = sampleWeatherSchedule(100);
    renderer.sunStepped = sunDirectionAt(weather, true);
    renderer.sunSmooth = sunDirectionAt(weather, false);
    do {
        streamTerrainTiles(renderer, pose.eye, {});
        pauseSeconds(0.001);
    } while (renderer.missingTiles != 0 || pendingStreamJobs(renderer) != 0);
    while (!drawTerrainShadowPatches(renderer, pose.eye, true)) {
    }
    renderSceneFrame(renderer, pose, journey, 100);
    EXPECT_EQ(renderer.gpu->latePipelines(), 0u);
    if (const char* path = std::getenv("KELVA_PICTURE")) {
        writePhotoPngNow(*renderer.gpu, backBuffer(renderer), path);
    }
}

}  // namespace
