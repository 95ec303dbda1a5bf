// Whole frames without a screen, under the validation layer.
#include <gtest/gtest.h>

#include <cstdlib>
#include <numeric>

#include "camera/view_pose.h"
#include "diagnostics/guard/resource_guard.h"
#include "diagnostics/photograph.h"
#include "platform/system.h"
#include "render/renderer.h"
#include "render/scene.h"
#include "world/weather/sky_light.h"

namespace {

struct SceneTest : testing::Test {
    static void SetUpTestSuite() {
        guard = std::make_unique<ResourceGuard>();
        renderer = std::make_unique<Renderer>();
        createSceneRenderer(*renderer, *guard, true);
        initRenderer(*renderer);
        applyDisplayPreset(*renderer, 1280, 0, false, false);
        prepareScenePipelines(*renderer);
        buildWorldFieldTextures(*renderer);
        buildStaticWorldMeshes(*renderer);
    }
    static void TearDownTestSuite() {
        renderer.reset();
        guard.reset();
    }

    void lookFrom(Vec3 eye, Vec3 direction) {
        pose = aimStudyCamera(eye, eye + 100 * direction);
        const WeatherSample weather = sampleWeatherSchedule(time);
        renderer->sunStepped = sunDirectionAt(weather, true);
        renderer->sunSmooth = sunDirectionAt(weather, false);
        renderer->lastPlanCheck = -1;
        do {
            streamTerrainTiles(*renderer, eye, {}, AtOnce);
            pauseSeconds(0.001);
        } while (renderer->missingTiles != 0 || pendingStreamJobs(*renderer) != 0);
        while (!drawTerrainShadowPatches(*renderer, eye, true, 0)) {
        }
    }
    std::vector<std::uint8_t> picture() {
        renderSceneFrame(*renderer, pose, journey, time);
        const GpuCopy copy = renderer->gpu->startCopy(backBuffer(*renderer));
        const auto pixels = renderer->gpu->pixels(copy);
        return {pixels.begin(), pixels.end()};
    }

    static inline std::unique_ptr<ResourceGuard> guard;
    static inline std::unique_ptr<Renderer> renderer;
    JourneyState journey;
    CameraPose pose;
    double time = 100;
};

// KELVA_PICTURE=valley.png keeps the picture.
TEST_F(SceneTest, DrawsTheValleyWithoutAScreen) {
    lookFrom({2413, 125, -1416}, {-1, 0.07, -0.2});
    picture();
    EXPECT_EQ(renderer->gpu->latePipelines(), 0u);
    if (const char* path = std::getenv("KELVA_PICTURE")) {
        writePhotoPngNow(*renderer->gpu, backBuffer(*renderer), path);
    }
}

TEST_F(SceneTest, LeavingOutHiddenTilesChangesNoPixel) {
    const Vec3 views[][2] = {{{2413, 125, -1416}, {-1, 0.07, -0.2}},
                             {{1750, 900, -1500}, {-0.9, -0.1, 0.55}}};
    for (const auto& [eye, direction] : views) {
        lookFrom(eye, direction);
        const std::uint32_t& tests = renderer->counters.depthTests;
        const std::uint32_t before = tests;
        const std::vector<std::uint8_t> tested = picture();
        const std::uint32_t after = tests;
        EXPECT_GT(after, before);
        renderer->scene->testDistantTiles = false;
        EXPECT_EQ(tested, picture());
        EXPECT_EQ(tests, after);
        renderer->scene->testDistantTiles = true;
    }
}

TEST_F(SceneTest, RockLooksTheSameLitAtOnceOrLater) {
    const Vec3 views[][2] = {{{2413, 125, -1416}, {-1, 0.07, -0.2}},
                             {{1750, 900, -1500}, {-0.9, -0.1, 0.55}}};
    for (const auto& [eye, direction] : views) {
        lookFrom(eye, direction);
        const std::uint32_t& stored = renderer->counters.landDeferred;
        const std::uint32_t before = stored;
        const std::vector<std::uint8_t> later = picture();
        EXPECT_GT(stored, before);
        renderer->materialGridEnabled = false;
        const std::vector<std::uint8_t> atOnce = picture();
        renderer->materialGridEnabled = true;
        const double difference =
            std::transform_reduce(later.begin(), later.end(), atOnce.begin(), 0.0, std::plus(),
                                  [](int a, int b) { return std::abs(a - b); });
        EXPECT_LT(difference / static_cast<double>(later.size()), 0.25);  // of 255 steps
    }
}

}  // namespace
