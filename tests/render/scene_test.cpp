// Whole frames without a screen, under the validation layer.
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <numeric>

#include "camera/view_pose.h"
#include "diagnostics/guard/resource_guard.h"
#include "diagnostics/photograph.h"
#include "platform/system.h"
#include "render/renderer.h"
#include "render/scene.h"
#include "world/surface/surface.h"
#include "world/weather/sky_light.h"

namespace {

// The renderer and its world are built once and shared by the tests of this suite, so a test that
// changes a setting of the renderer must put it back. Journey, pose and time are new for each
// test.
struct SceneTest : testing::Test {
    static void SetUpTestSuite() {
        guard = std::make_unique<ResourceGuard>();
        renderer = std::make_unique<Renderer>();
        createSceneRenderer(*renderer, *guard, true);
        initRenderer(*renderer);
        applyDisplayPreset(*renderer, 1280, 0, false, false);
        // Done before the first frame, so that the first test can expect no pipeline to be made
        // late.
        prepareScenePipelines(*renderer);
        buildWorldFieldTextures(*renderer);
        buildStaticWorldMeshes(*renderer);
    }
    static void TearDownTestSuite() {
        // The renderer goes before the guard it was created with.
        renderer.reset();
        guard.reset();
    }

    // Brings everything that a picture depends on to rest: the pose, the sun, the tiles and the
    // shadows of the land. The sun comes from `time`, so a test that wants another hour must set
    // it before this call.
    void lookFrom(Vec3 eye, Vec3 direction) {
        pose = aimStudyCamera(eye, eye + 100 * direction);
        const WeatherSample weather = sampleWeatherSchedule(time);
        renderer->sunStepped = sunDirectionAt(weather, true);
        renderer->sunSmooth = sunDirectionAt(weather, false);
        renderer->lastPlanCheck = -1;
        // The first call comes before the check, because the counters still speak of the previous
        // place. The pause leaves the jobs time to finish.
        do {
            streamTerrainTiles(*renderer, eye, {}, AtOnce);
            pauseSeconds(0.001);
        } while (renderer->missingTiles != 0 || pendingStreamJobs(*renderer) != 0);
        // The work is done in the condition: the call is repeated until it reports that no patches
        // are left to draw.
        while (!drawTerrainShadowPatches(*renderer, eye, true, 0)) {
        }
    }
    // Draws one frame and returns the bytes of the back buffer, four a pixel. Each call is a
    // further frame on the same renderer, so what earlier frames left behind may show.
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
        // A reference that follows the counter, while `before` and `after` keep its value at one
        // moment.
        const std::uint32_t& tests = renderer->counters.depthTests;
        const std::uint32_t before = tests;
        const std::vector<std::uint8_t> tested = picture();
        const std::uint32_t after = tests;
        EXPECT_GT(after, before);
        renderer->scene->testDistantTiles = false;
        // Without the tests the picture must be equal byte for byte, and the counter must stand
        // still, which proves that the switch worked.
        EXPECT_EQ(tested, picture());
        EXPECT_EQ(tests, after);
        // Later views and tests share this renderer. The checks above do not end the test when
        // they fail, so this line is reached.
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
        // Shows that the first picture really lit some land later; otherwise the comparison would
        // prove nothing.
        EXPECT_GT(stored, before);
        renderer->materialGridEnabled = false;
        const std::vector<std::uint8_t> atOnce = picture();
        renderer->materialGridEnabled = true;
        // The mean difference of a byte, without sign, so that brighter and darker places do not
        // cancel out. If one byte in four were off by a single step, the mean would be 0.25 and
        // the test would fail.
        const double difference =
            std::transform_reduce(later.begin(), later.end(), atOnce.begin(), 0.0, std::plus(),
                                  [](int a, int b) { return std::abs(a - b); });
        EXPECT_LT(difference / static_cast<double>(later.size()), 0.25);  // of 255 steps
    }
}

// The mean colours of 8 x 5 fields. Another version of the driver stays within the tolerance, a wrong light,
// a missing pass or a thing in the wrong place does not.
std::vector<double> fieldColours(const std::vector<std::uint8_t>& picture, const TextureShape& shape) {
    const int width = shape.width, height = shape.height;
    constexpr int columns = 8, rows = 5;
    // 40 fields of three channels make 120 sums.
    std::vector<double> sums(columns * rows * 3);
    // Whole-number division finds the field. In a picture of 1280 x 720 the pixel (700, 300) lies
    // in column 700 * 8 / 1280 = 4 and row 300 * 5 / 720 = 2, so in field 2 * 8 + 4 = 20, whose
    // sums start at 60. The fourth byte of a pixel is left out.
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            for (int channel = 0; channel < 3; ++channel)
                sums[(y * rows / height * columns + x * columns / width) * 3 + channel] +=
                    picture[(static_cast<std::size_t>(y) * width + x) * 4 + channel];
    // All fields are taken to have the same number of pixels, 23040 in a picture of 1280 x 720.
    for (double& sum : sums) sum /= width * height / (columns * rows);
    return sums;
}

TEST_F(SceneTest, PicturesKeepTheirColours) {
    struct Look {
        const char* name;
        Vec3 eye, direction;
        double time;
    };
    const Look looks[] = {{"start", {2413, 125, -1416}, {-1, 0.07, -0.2}, 100},
                          {"start-by-night", {2413, 125, -1416}, {-1, 0.07, -0.2}, 300},
                          {"over-the-falls", {1750, 900, -1500}, {-0.9, -0.1, 0.55}, 598}};
    // The kept file is read straight through, a name and 120 numbers for each look, so its order
    // must be that of the table above.
    std::ifstream kept(KELVA_SCENE_COLOURS);
    std::ofstream seen("scene_colours.txt");
    for (const Look& look : looks) {
        time = look.time;
        lookFrom(look.eye, look.direction);
        const auto colours = fieldColours(picture(), shapeOf(backBuffer(*renderer)));
        std::string name;
        kept >> name;
        EXPECT_EQ(name, look.name);
        seen << look.name << '\n';
        double worst = 0;
        for (std::size_t i = 0; i < colours.size(); ++i) {
            // Once the file has ended, reading leaves this value alone. The difference is then at
            // least 99 and the look fails instead of passing unseen.
            double before = -99;
            kept >> before;
            worst = std::max(worst, std::abs(colours[i] - before));
            // Rounded to tenths, with a new line after 24 numbers, which is one row of 8 fields.
            seen << std::lround(10 * colours[i]) / 10.0 << (i % 24 == 23 ? '\n' : ' ');
        }
        EXPECT_LT(worst, 1.5) << look.name << ", of 255 steps";
    }
    if (HasFailure())
        std::cout << "If the picture is meant to change: cp "
                  << std::filesystem::absolute("scene_colours.txt") << ' ' << KELVA_SCENE_COLOURS << '\n';
}

// As a slow card draws it. A film's size needs no window.
struct SmallScene {
    // Sets the small picture for as long as the object lives. The destructor puts the whole
    // picture back even if a test ends early, which the shared renderer needs.
    explicit SmallScene(Renderer& shown) : renderer(shown) { set(true); }
    ~SmallScene() { set(false); }

    void set(bool small) const {
        renderer.picture = small ? SmallPicture : WholePicture;
        renderer.filming = small;
        // Comes last, as the preset is to be applied with both new values.
        reapplyDisplayPreset(renderer);
    }
    Renderer& renderer;
};

TEST_F(SceneTest, ALandedHallDoesNotGetTheShadowsOfItsFlight) {
    const SmallScene small(*renderer);
    const Vec3 eye{2413, 125, -1416};
    lookFrom(eye, {-1, 0.07, -0.2});
    const CameraPose landing = pose;
    journey.aboard = true;
    const std::vector<std::uint8_t> before = picture();
    // One frame in flight, seen in another direction, changes what is remembered about shadows.
    // Back in the landing pose the picture must be the same to the byte.
    journey.landed = false;
    pose = aimStudyCamera(eye, eye + Vec3{100, 0, 0});
    picture();
    journey.landed = true;
    pose = landing;
    EXPECT_EQ(picture(), before);
}

// The sun has moved on when the next map is there: patches of light under trees glide to their new places.
TEST_F(SceneTest, ShadowsDoNotJumpWhenTheirMapIsChanged) {
    const SmallScene small(*renderer);
    const Vec3 ground{2300, topSurfaceHeightAt({2300, 400, -1470}), -1470};
    lookFrom(ground + Vec3{0, 1.7, 0}, {-0.9, -0.2, -0.3});
    picture();
    // Only the smooth direction moves on by 1.3; the stepped one stays where `lookFrom` put it.
    renderer->sunSmooth = sunDirectionAt(sampleWeatherSchedule(time + 1.3), false);
    std::vector<std::uint8_t> before = picture();
    for (int i = 0; i < 10; ++i) {
        const std::vector<std::uint8_t> now = picture();
        // Counts the bytes that changed by more than 6 steps since the previous frame. As each
        // frame is compared with the one just before it, a slow glide passes and a jump does not.
        const int changed = std::transform_reduce(now.begin(), now.end(), before.begin(), 0, std::plus(),
                                                  [](int a, int b) { return std::abs(a - b) > 6; });
        EXPECT_LT(changed, 1000) << i;
        before = now;
    }
}

}  // namespace
