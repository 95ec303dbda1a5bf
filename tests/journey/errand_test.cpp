#include "journey/errand.h"

#include <gtest/gtest.h>

#include "../support/player.h"

namespace {

constexpr ControlInput I{.pressedI = true}, K{.pressedK = true}, R{.pressedR = true};

// From the start to the tied line.
struct Errands : testing::Test, Player {
    std::int32_t mission() const { return journey.ferry.mission; }
    void flyToRainHouse() {
        ASSERT_TRUE(takeHelm());
        ASSERT_TRUE(flyTo({1500, 2550, -1100}));
        ASSERT_TRUE(flyTo({-600, 2300, -500}));
        ASSERT_TRUE(land(RainHouse));
    }
    void openChannel() {
        ASSERT_TRUE(goAshore());
        ASSERT_TRUE(walkTo(familySpot, 2));
        tick(I);
        ASSERT_EQ(mission(), Errand::asked);
        ASSERT_TRUE(walkTo(ropeSpot + Vec3{0, 0, 1.2}, 0.5));
        tick(I);
        ASSERT_EQ(mission(), Errand::pulling);
        tick({.pressedG = true});
        hold({.thrustAxis = -1}, 1.1);
        ASSERT_EQ(mission(), Errand::channelRuns);
        ASSERT_TRUE(walkTo(familySpot, 2));
    }
};

TEST_F(Errands, PlayedOverTheLowPass) {
    flyToRainHouse();
    openChannel();
    tick(K);
    ASSERT_EQ(mission(), Errand::ready);
    ASSERT_TRUE(takeHelm());
    ASSERT_TRUE(flyTo({-2150, 765, -1410}));
    ASSERT_TRUE(flyTo({-3866, 781, -1305}));
    ASSERT_TRUE(flyTo({-4500, 1020, -1200}));
    ASSERT_TRUE(land(WindSteps));
    ASSERT_TRUE(goAshore());
    ASSERT_TRUE(walkTo(lampSpot, 2));
    while (mission() == Errand::crossing && played < 600) tick();
    ASSERT_EQ(mission(), Errand::arrived);
    tick(I);
    EXPECT_EQ(mission(), Errand::done);
    EXPECT_EQ(journey.lamp, 0u);
    tick(I);
    EXPECT_EQ(journey.lamp, 1u);
    EXPECT_LT(journey.watch, 300);
}

}  // namespace
