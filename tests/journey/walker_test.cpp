#include "journey/walker.h"

#include <gtest/gtest.h>

#include "journey/tick.h"
#include "journey/whereabouts.h"
#include "world/places/start_anchor.h"

namespace {

int walkTicks(JourneyState& journey, int count, const ControlInput& held = {}) {
    for (int i = 0; i < count; ++i) {
        ControlInput input = held;
        tickJourney(journey, input, 1.0 / 60);
    }
    return count;
}

TEST(Walker, FromTheStartToTheHelmAndIntoTheSeat) {
    JourneyState journey;
    resetJourneyAtStart(journey);
    ASSERT_TRUE(journey.support.gangway);
    walkTicks(journey, 745, {.thrustAxis = 1});
    const Vec3 local = toVimanaLocal(journey);
    EXPECT_NEAR(local.y, 2.802, 0.005);
    EXPECT_NEAR(local.x, 0, 0.03);
    ASSERT_TRUE(atHelmSeat(journey)) << local.x << " " << local.y << " " << local.z;
    EXPECT_GT(horizontalLength(journey.playerPos - startAnchor.player), 36);

    const auto changeSeat = [&] {
        walkTicks(journey, 1, {.pressedE = true});
        int ticks = 1;
        for (; journey.transfer.kind != 0; ++ticks) walkTicks(journey, 1);
        return ticks;
    };
    EXPECT_EQ(changeSeat(), 57);
    EXPECT_TRUE(journey.aboard);
    EXPECT_EQ(changeSeat(), 68);
    EXPECT_FALSE(journey.aboard);
    EXPECT_TRUE(atHelmSeat(journey));
}

}  // namespace
