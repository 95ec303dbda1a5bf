// What the shaders are told about a frame.
#include "render/frame/frame_constants.h"

#include <gtest/gtest.h>

#include <cmath>

#include "diagnostics/guard/resource_guard.h"
#include "render/renderer.h"
#include "render/scene.h"
#include "world/layout/sites.h"
#include "world/weather/sky_light.h"

namespace {

struct FrameConstantsTest : testing::Test {
    FrameConstantsTest() {
        createSceneRenderer(renderer, guard, true);
        renderer.sceneWidth = 1920;
        renderer.sceneHeight = 1080;
        // The sun of moment 100, the same time that at() passes on, so that the smoothed sun and
        // the weather agree from the first call.
        renderer.sunSmooth = sunDirectionAt(sampleWeatherSchedule(100), false);
    }
    // Returns the constants and leaves the matching view in the fixture, where the tests read it
    // after the call. The view is emptied first, so a value from an earlier eye cannot pass for a
    // new one.
    FrameConstants at(Vec3 eye, Vec3 dir = {0, 0, 1}) {
        FrameConstants constants;
        view = {};
        fillFrameConstants(renderer, {eye, dir}, journey, 100, constants, view);
        return constants;
    }

    ResourceGuard guard;
    Renderer renderer;
    JourneyState journey;
    FrameView view;
};

TEST_F(FrameConstantsTest, DepthIsOneAtTheEyeAndZeroAtTheHorizon) {
    at({0, 500, 0});
    const auto depth = [&](double distance) {
        const auto p = transform({0, 0, distance}, view.viewProjection);
        return p[2] / p[3];
    };
    EXPECT_NEAR(depth(0.13), 1, 1e-12);
    // Depth runs backwards from 1 at 0.13 to 0 at 24576. At 100 it is 0.13 * (24576 - 100) / (100
    // * (24576 - 0.13)), which is 0.0012947.
    EXPECT_NEAR(depth(100), 0.0012947, 5e-8);
    EXPECT_NEAR(depth(24576), 0, 1e-12);
}

TEST_F(FrameConstantsTest, USeesTheSeamStill) {
    EXPECT_EQ(at({0, 500, 0}).optics.x, 0);
    journey.stillSeam = true;
    EXPECT_EQ(at({0, 500, 0}).optics.x, 1);
}

TEST_F(FrameConstantsTest, TheHorizonRecedesFromGreatHeight) {
    // Both values fit 1.65 times the height with 24576 as the least: 14894 gives 24575.1, just
    // under that floor, and 20000 gives 33000.
    EXPECT_EQ(at({0, 14894, 0}).upperSky.w, 24576);
    EXPECT_FLOAT_EQ(at({0, 20000, 0}).upperSky.w, 33000);
}

TEST_F(FrameConstantsTest, RightAndUpAreOnTheScreenWhereTheyAreInTheWorld) {
    at({0, 500, 0});
    const auto p = transform({1, 2, 10}, view.viewProjection);  // looking along +z, +x lies to the right
    EXPECT_GT(p[0], 0);
    EXPECT_GT(p[1], 0);
}

TEST_F(FrameConstantsTest, FarPlacesKeepSmallNumbers) {
    // As a float, 5e6 can move only in steps of 0.5, while below 262144 the steps are at most
    // 1/64. The eye is therefore given in coordinates that start again before they grow large.
    for (const double x : {3e5, -7.9e5, 5e6}) {
        const FrameConstants constants = at({x, 1000, -x / 2});
        EXPECT_LE(std::abs(constants.localEye.x), 262144);
        EXPECT_LE(std::abs(constants.localEye.z), 262144);
        EXPECT_LE(std::abs(constants.strata.x), 8192);
        EXPECT_LE(std::abs(constants.strata.z), 8192);
    }
}

TEST_F(FrameConstantsTest, NearShadowsGrowSharperAtTheMoorings) {
    // The map has the same number of texels at every width, so 50 instead of 132 makes them more
    // than twice as fine.
    const struct {
        Vec3 eye;
        double width;
    } cases[] = {{{0, 2000, 0}, 132},
                 {{-1482.6666666666667, 1318.42, -288}, 50},
                 {SiteAnchorTable[WindSteps].position + Vec3{-14, 2.7, 3.1}, 89},
                 {SiteAnchorTable[FoldCamp].position + Vec3{-4, 2.3, 28.5}, 115}};
    for (const auto& [eye, width] : cases) {
        at(eye);
        EXPECT_NEAR(view.lightWidth, width, 1e-9);
    }
    renderer.studyLight = 1;  // bare form
    at(cases[1].eye);
    EXPECT_EQ(view.lightWidth, 132);
    renderer.studyLight = 0;
}

TEST_F(FrameConstantsTest, NearShadowsHoldTheHallBesideAMooring) {
    const Vec3 house{-1482.6666666666667, 1318.42, -288};
    journey.shipPos = house + Vec3{-38, -4, 6};
    at(house);
    // lightTarget counts from the eye, so both the eye and the target are subtracted to get the
    // hall's place in the shadow map.
    const Vec3 hall = journey.shipPos - house - view.lightTarget;
    // Along both axes of the light the hall's middle and 8 more have to lie within half the width,
    // or a part of it would cast no near shadow.
    for (const Vec3& axis : {view.lightRight, view.lightUp})
        EXPECT_LT(std::abs(dot(hall, axis)) + 8, view.lightWidth / 2);
    EXPECT_LT(view.lightWidth, 100);
}

TEST_F(FrameConstantsTest, NearShadowsKeepTheirTexelsOnTheGroundAsTheEyeMoves) {
    const Vec3 place{2300, 130, -1470}, seat{0, 4.06, 4.53};
    const auto texelsFrom = [&](Vec3 still, Vec3 eye) {
        // The call is made for the view it leaves behind, which the next line reads.
        at(eye);
        // Gives the place of the map's middle along the light's right axis, measured in texels
        // from a point that should seem still. Between two eyes it may differ by whole texels
        // only; a fraction would make shadow edges crawl.
        return dot(eye + view.lightTarget - still, view.lightRight) * 2048 / view.lightWidth;
    };
    const auto onGround = [&](Vec3 step) { return texelsFrom({}, place + step); };
    const auto onDeck = [&](Vec3 step) {  // in flight, while the pilot's head moves, too
        journey.shipPos = place + step;
        // In flight the texels have to rest on the deck and not on the ground, so the ship is the
        // still point. The extra tenth of the step is the head's own movement.
        return texelsFrom(journey.shipPos, journey.shipPos + seat + 0.1 * step);
    };
    const auto expectWholeTexels = [](const auto& texels) {
        const double start = texels(Vec3{});
        for (const Vec3& step : {Vec3{0.025, 0, 0}, Vec3{0.4, 0.1, -0.7}}) {
            const double moved = texels(step) - start;
            EXPECT_NEAR(moved, std::round(moved), 1e-6);
        }
    };
    expectWholeTexels(onGround);
    // Set only after the check on the ground, because from here on the ship is what the shadows
    // keep to.
    journey.aboard = true;
    journey.landed = false;
    expectWholeTexels(onDeck);
}

TEST_F(FrameConstantsTest, TheSeamTakesItsPartOfTheScreenOnly) {
    // x and z of the window are the left and right ends of the seam's part of the screen, from 0
    // to 1. With the seam behind the eye the part is empty and z is 0.
    const FrameConstants away = at({613, 1773, -2500}, {0, 0, -1});
    EXPECT_EQ(away.seamWindow.z, 0);
    const FrameConstants before = at({613, 1773, -2500});
    EXPECT_GT(before.faultRay.w, 0);
    EXPECT_GT(before.seamWindow.x, 0);
    EXPECT_LT(before.seamWindow.z, 1);
    const FrameConstants atTheEdge = at({13, 1773, -1175});  // beside the eye: in the picture's right edge
    EXPECT_GT(atTheEdge.seamWindow.x, 0.9);
    EXPECT_EQ(atTheEdge.seamWindow.z, 1);
    EXPECT_EQ(at({-87, 1773, -1175}).seamWindow.z, 0);
    // From within the seam there is no edge to cut at, so its part must cover the whole width.
    const FrameConstants inside = at({613, 1773, -1175});
    EXPECT_LE(inside.seamWindow.x, 0);
    EXPECT_GE(inside.seamWindow.z, 1);
}

}  // namespace
