/*
 * Holds a walk and a run round the hall to the same path length and longest step, each with its
 * own tick count.
 */
#include "verify/scripted_walks.h"

#include <gtest/gtest.h>

namespace {

TEST(ScriptedWalks, RoundTheRainHouse) {
    for (const bool run : {false, true}) {
        const HallWalk walk = walkRainHouseHall(run);
        EXPECT_TRUE(hallWalkPassed(walk));
        EXPECT_EQ(walk.ticks, run ? 686 : 1415);
        EXPECT_NEAR(walk.walked, 113.0, 0.05);
        EXPECT_NEAR(walk.maxStep, 0.15, 1e-9);
    }
}

}  // namespace
