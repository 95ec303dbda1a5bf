/*
 * Plans the start and compares the six candidates, the chosen slot and the ship's anchor with
 * recorded positions of the default world.
 */
#include "journey/start_planning.h"

#include <gtest/gtest.h>

#include "world/layout/start_anchor.h"

namespace {

TEST(StartPlanning, TheChosenStartOfTheDefaultWorld) {
    planJourneyStart();
    constexpr struct {
        double x, z;
    } candidates[] = {{2425.893329, -1435.997312}, {2421.121794, -1417.588427}, {2381.47869, -1395.211868},
                      {2392.45346, -1426.423662},  {2409.784377, -1415.063314}, {2412.068577, -1408.853063}};
    ASSERT_EQ(startPlans().size(), 6u);
    for (const StartPlan& plan : startPlans()) {
        // Plans are matched by their slot, so their order in the list doesn't matter. Passing is
        // demanded of slot 4 alone, the one that gets chosen.
        EXPECT_NEAR(plan.start.x, candidates[plan.slot].x, 1e-6) << plan.slot;
        EXPECT_NEAR(plan.start.z, candidates[plan.slot].z, 1e-6) << plan.slot;
        EXPECT_TRUE(plan.slot != 4 || plan.passes());
    }
    EXPECT_EQ(startRecord.slot, 4);
    EXPECT_NEAR(startAnchor.ship.x, 2377.526903, 1e-6);
    EXPECT_NEAR(startAnchor.ship.y, 122.57, 1e-9);
    EXPECT_NEAR(startAnchor.ship.z, -1403.112775, 1e-6);
}

}  // namespace
