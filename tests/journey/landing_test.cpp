/*
 * Checks that the landing survey and the real landing agree. hallAt() hangs a piloted hall at a
 * place, hold() lifts or sinks it tick by tick, and the tests then look at landing, contacts, hull
 * and height. Further tests cover other world seeds, take-off under thrust, contact with rock and
 * the reasons for a refusal.
 */
#include "journey/landing.h"

#include <gtest/gtest.h>

#include "foundation/noise.h"
#include "foundation/seed.h"
#include "journey/hull_contacts.h"
#include "journey/tick.h"
#include "world/layout/river.h"
#include "world/layout/sites.h"
#include "world/surface/surface.h"

namespace {

JourneyState hallAt(Vec3 place, double heading) {
    JourneyState journey;
    hoverAt(journey, place, heading);
    journey.pilot = true;
    return journey;
}

// Sinking stops at the first tick that lands; rising runs for the full count, since the hall may
// still be landed at its start.
void hold(JourneyState& journey, double lift, int ticks) {
    for (int i = 0; i < ticks; ++i) {
        ControlInput input{.liftAxis = lift};
        tickJourney(journey, input, 1.0 / 60);
        if (lift < 0 && journey.landed) return;
    }
}

// What the readout calls dry footing is: the hall comes down there without a knock, and up again.
TEST(Landing, EverySpotThatPassesTheSurveyCanBeUsed) {
    int spots = 0;
    // Three hash inputs per round give x, z and heading, so the 160 spots are scattered round
    // (-2688, -3900) but are the same in each run.
    for (std::uint64_t i = 0; i < 160; ++i) {
        const double x = -2688 + 240 * (hashToUnit(3 * i) - 0.5),
                     z = -3900 + 240 * (hashToUnit(3 * i + 1) - 0.5);
        const double heading = 6.28 * hashToUnit(3 * i + 2), ground = topSurfaceHeightAt({x, 0, z});
        if (!surveyLandingSpot({x, ground, z}, ground, heading).support.found) continue;
        ++spots;
        JourneyState journey = hallAt({x, ground + 9, z}, heading);
        hold(journey, -1, 600);
        EXPECT_TRUE(journey.landed) << x << " " << z << " heading " << heading;
        EXPECT_EQ(journey.contacts, 0u) << x << " " << z << " heading " << heading;
        hold(journey, 1, 120);
        EXPECT_GT(journey.shipPos.y, ground + 5) << x << " " << z << " heading " << heading;
    }
    // Without this the test would pass even if the survey refused all 160 spots.
    EXPECT_GT(spots, 10);
}

// There nothing stands beside the house that the ferry's errand needs.
TEST(Landing, InWildWorldsTheGardenOfTheRainHouseIsFree) {
    // WorldSeed is shared by the whole program and has to be put back for later tests. The checks
    // are EXPECT and not ASSERT, which would leave the test before the seed is restored.
    for (const std::uint64_t seed : {42, 7}) {
        WorldSeed = seed;
        const Vec3 garden = SiteAnchorTable[RainHouse].position + Vec3{-13, 0, 8};
        JourneyState journey = hallAt(garden + 9 * WorldUp, 0);
        hold(journey, -1, 600);
        EXPECT_TRUE(journey.landed) << seed;
        EXPECT_EQ(journey.hull, 100) << seed;
        WorldSeed = DefaultSeed;
    }
}

// Uneven ground and rock reach into the keel; the hall leaves them with the thrust held all the same.
TEST(Landing, TakesOffUnderThrust) {
    struct Case {
        const char* name;
        Vec3 place;
        double heading;
    };
    for (const Case& c : {Case{"on the Fan Table", {-3628.8, 0, 343.2}, 2.91},
                          {"in the valley", {-2581.3, 0, -4093.2}, 0.15}}) {
        JourneyState journey = hallAt(c.place, c.heading);
        // The table gives no height, so the hall is set 3 m above the surface once its place is
        // known.
        journey.shipPos.y = topSurfaceHeightAt(c.place) + 3;
        hold(journey, -1, 600);
        ASSERT_TRUE(journey.landed) << c.name;
        const Vec3 spot = journey.shipPos;
        for (int i = 0; i < 45; ++i) {
            ControlInput input{.thrustAxis = 1, .liftAxis = 1};
            tickJourney(journey, input, 1.0 / 60);
        }
        EXPECT_GT(journey.shipPos.y, spot.y + 1.5) << c.name;
        EXPECT_GT(horizontalLength(journey.shipPos - spot), 5) << c.name;
        EXPECT_EQ(journey.contacts, 0u) << c.name;
    }
}

// Ground on which nobody can land throws the hall up a little: never into an overhang, where it would stick.
TEST(Landing, UnsafeGroundKeepsTheHullOutOfRock) {
    JourneyState underOverhang = hallAt({1089.270319, 587.833221, -1456.389463}, 1.899815);
    underOverhang.yaw = 1.746398;
    underOverhang.bank = -0.329525;
    underOverhang.shipVel.y = 0.97377;
    JourneyState besideRock = hallAt({-4190.16407, 1073.932925, 441.17985}, -2.209966);
    besideRock.shipVel = {-10.846374, -1.289244, -14.853641};
    besideRock.support = {.tiltX = -0.0915071, .tiltZ = -0.023181, .height = 0.105445, .found = true};

    for (JourneyState journey : {underOverhang, besideRock}) {
        // Both halls must be clear of rock before the tick; otherwise an overlap after it would
        // prove nothing about the tick.
        ASSERT_FALSE(hullOverlapsRock(journey.shipPos, vimanaPoseFrame(journey)));
        ControlInput input{.thrustAxis = -1, .strafeAxis = -1, .liftAxis = -1};
        tickJourney(journey, input, 1.0 / 60);
        EXPECT_FALSE(hullOverlapsRock(journey.shipPos, vimanaPoseFrame(journey))) << journey.shipPos.x;
    }
}

TEST(Landing, Refusals) {
    struct Case {
        const char* name;
        Vec3 place;
        double heading;
        int refusal;
    };
    // Accepted is a value of the same refusal field, so one comparison covers both outcomes. The
    // place in the river is computed from its course at x = 1800 and so follows the channel, while
    // the other places are fixed.
    for (const Case& c :
         {Case{"Wind Steps", {-4992, 719, -1152}, 0, Accepted},
          {"in the river", {1800, 0, riverSideChannelCentre(riverCourseAt(1800), 1)}, 0, WaterTooNear},
          {"on a slope", {-1754, 0, 67}, 0, TooSteep},
          {"beside the hall of the Rain House", {-1478, 1316.75, -288}, 0, NoRoom}}) {
        const double surface = topSurfaceHeightAt(c.place);
        EXPECT_EQ(surveyLandingSpot(c.place, surface, c.heading).refusal, c.refusal) << c.name;
    }
}

}  // namespace
