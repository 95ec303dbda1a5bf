/*
 * Plays the ferry errand through its stages and checks what comes of each way to do it. The first
 * two tests go from the start to done by the player's own steps, whose order matters because a
 * stage is reached from the one before. The tests after them write the ferry's state directly to
 * measure the spray or the view. The last one throws random events at a journey until a given
 * stage is met, and finish() must then bring it to done.
 */
#include "journey/errand.h"

#include <gtest/gtest.h>

#include "../support/errand_player.h"
#include "foundation/noise.h"
#include "journey/boats.h"
#include "world/layout/low_pass.h"
#include "world/layout/sites.h"

namespace {

constexpr ControlInput I{.pressedI = true}, K{.pressedK = true};

struct Errands : testing::Test, ErrandPlayer {};

TEST_F(Errands, PlayedOverTheLowPass) {
    ASSERT_TRUE(reachRainHouse());
    ASSERT_TRUE(openChannel());
    tick(K);
    ASSERT_EQ(mission(), Errand::ready);
    ASSERT_TRUE(leadOverLowPass());
    ASSERT_TRUE(goAshore());
    ASSERT_TRUE(walkTo(lampSpot, 2));
    ASSERT_TRUE(waitWhile(Errand::crossing));
    ASSERT_EQ(mission(), Errand::arrived);
    // Two presses at the same spot do two things: the first ends the errand with the lamp at its
    // post, the second brings the lamp to the lookout.
    tick(I);
    EXPECT_EQ(mission(), Errand::done);
    EXPECT_EQ(journey.lamp, LampStage::atPost);
    tick(I);
    EXPECT_EQ(journey.lamp, LampStage::onLookout);
    EXPECT_LT(journey.watch, 300);
}

TEST_F(Errands, HauledInByHandAfterTheHighPass) {
    ASSERT_TRUE(reachRainHouse());
    ASSERT_TRUE(openChannel());
    tick(K);
    ASSERT_TRUE(leadOverHighPass());
    ASSERT_TRUE(waitWhile(Errand::crossing));
    ASSERT_EQ(mission(), Errand::adrift);
    ASSERT_TRUE(goAshore());
    ASSERT_TRUE(walkTo(haulSpot, 2));
    // Two clocks are compared: the hauling takes 10.55 s of play while the watch moves on by
    // 74.55, which is 64 more than was played.
    const double watch = journey.watch, from = played;
    tick(I);  // its message must not end the hauling early
    tick(K);
    EXPECT_EQ(journey.hull, 72);
    ASSERT_TRUE(waitWhile(Errand::hauledIn));
    EXPECT_NEAR(played - from, 10.55, 0.02);
    EXPECT_NEAR(journey.watch - watch, 74.55, 0.02);
    ASSERT_TRUE(walkTo(lampSpot, 2));
    tick(I);
    EXPECT_EQ(mission(), Errand::done);
    EXPECT_LT(journey.watch, 400);
}

TEST_F(Errands, SpraysTheSailOnTheHighPass) {
    for (const auto& [time, weight] : {std::pair{12, 0.4583}, {15, 1.0}, {22, 0.6639}})
        EXPECT_NEAR(passExposureWeight(ferryRoutePoint(time, false, false)), weight, 5e-5) << time;

    // Runs one crossing from ferry time 5 until it reaches 26, is diverted or has taken 200 s, and
    // returns the seconds. Assigning the whole ferry struct clears the pressure of the run before;
    // callers read the new one from the journey.
    const auto cross = [&](bool donated, double step) {
        journey.ferry = {.mission = Errand::crossing, .crossing = Crossing::highPass, .donated = donated};
        journey.ferry.ferryTime = 5;
        journey.landed = false;
        journey.shipPos = {-4900, 1200, -900};
        double seconds = 0;
        while (journey.ferry.ferryTime < 26 && !journey.ferry.diverted && seconds < 200) {
            seconds += step;
            journey.watch = seconds;
            errandWorldStep(journey, step);
        }
        return seconds;
    };
    // The pressure must not depend on the step size, even for a step of 69 s, longer than the 21
    // of ferry time between 5 and 26.
    for (const double step : {1.0 / 60, 0.5, 69.0}) {
        cross(true, step);
        EXPECT_NEAR(journey.ferry.pressure, 12.538, 0.01) << "in steps of " << step;
    }
    // Without the donation the run ends at ferry time 13.415 after 10.25 s, short of both 26 and
    // 200, so it is the diversion that stops it.
    EXPECT_NEAR(cross(false, 1.0 / 60), 10.25, 0.02);
    EXPECT_NEAR(journey.ferry.ferryTime, 13.415, 0.02);
}

TEST_F(Errands, GTurnsToWhatMatters) {
    struct Case {
        Errand mission;
        Vec3 place;
        double yaw, pitch;
    };
    for (const Case& c : {Case{Errand::unmet, familySpot + Vec3{1, 0, -1}, -0.344, 0.027},
                          {Errand::pulling, ropeSpot + Vec3{1, 0, 3}, Pi, -0.352},
                          {Errand::adrift, haulSpot + Vec3{-2.3, 0, 0}, Pi / 2, -0.566},
                          {Errand::arrived, lampSpot + Vec3{0, 0, -2}, 0.922, 0.31}}) {
        // Relies on the order of the Errand values: stages before ready are played at the Rain
        // House, the later ones at the Wind Steps.
        moorAt(c.mission < Errand::ready ? RainHouse : WindSteps);
        standAt(c.place);
        journey.playerPos = c.place;
        journey.ferry.mission = c.mission;
        tick({.pressedG = true});
        EXPECT_NEAR(journey.yaw, c.yaw, 1e-3) << int(c.mission);
        EXPECT_NEAR(journey.pitch, c.pitch, 2e-3) << int(c.mission);
    }
}

// Does what the texts say, from wherever the journey stands.
void finish(Player& player) {
    JourneyState& journey = player.journey;
    // The stage is read anew in each round, so an action that changed nothing is tried again, up
    // to 20 rounds.
    for (int i = 0; i < 20 && journey.ferry.mission != Errand::done; ++i) {
        const bool atRainHouse = journey.ferry.mission < Errand::ready;
        player.moorAt(atRainHouse ? RainHouse : WindSteps);
        switch (journey.ferry.mission) {
            case Errand::unmet:
                player.standAt(familySpot);
                player.tick(I);
                break;
            case Errand::asked:
            case Errand::pulling:
                player.standAt(ropeSpot + Vec3{0, 0, 1.1});
                if (journey.ferry.mission == Errand::asked) player.tick(I);
                journey.yaw = Pi;
                player.hold({.thrustAxis = -1}, 1.2);
                break;
            case Errand::channelRuns:
                player.standAt(familySpot);
                player.tick(K);
                break;
            case Errand::ready:
            case Errand::crossing:
                hoverAt(journey, LowPass, journey.heading);
                player.tick();
                player.moorAt(WindSteps);
                player.hold({}, 75);
                break;
            case Errand::adrift:
                player.standAt(haulSpot);
                player.tick(K);
                break;
            case Errand::hauledIn:
                // Outlasts the 10.55 s that the hauling takes in the test above.
                player.hold({}, 11);
                break;
            default:
                player.standAt(lampSpot);
                player.tick(I);
        }
    }
}

TEST(Errand, CanAlwaysBeFinished) {
    std::uint64_t random = 1;
    // Yields 0 to count - 1 from one chain with a fixed start, so a failure repeats. The chain
    // goes on from run to run: one draw more or less changes the events of the runs after it.
    const auto draw = [&](int count) { return static_cast<int>((random = splitMix64(random + 77)) % count); };
    for (int run = 0; run < 40; ++run) {
        Player player;
        JourneyState& journey = player.journey;
        const Errand interrupted{run % 10};
        for (int event = 0; event < 4000 && journey.ferry.mission != interrupted; ++event) {
            // A run that looks for an earlier stage would be stuck at done, so it starts again;
            // when done itself is wanted, the loop has already ended.
            if (journey.ferry.mission == Errand::done) resetJourneyAtStart(journey);  // by another way
            const Vec3 spots[] = {familySpot, ropeSpot + Vec3{0, 0, 1.2}, haulSpot, lampSpot};
            switch (draw(8)) {
                case 0:  // flown anywhere
                    hoverAt(journey,
                            {-5000.0 + 100 * draw(70), 700.0 + 100 * draw(30), -1500.0 + 100 * draw(15)}, 0);
                    player.hold({}, draw(10));
                    break;
                case 1:
                    journey.emergencyTimer = 0.01;
                    player.tick();
                    break;
                case 2:
                    player.hold({}, 10 * draw(7));
                    break;
                case 3:
                    journey.spare = draw(2);
                    journey.stored = draw(2);
                    break;
                default: {  // keys at the places of the errand
                    const int spot = draw(4);
                    player.moorAt(spot < 2 ? RainHouse : WindSteps);
                    player.standAt(spots[spot]);
                    journey.yaw = Pi;
                    player.tick(
                        {.pressedR = draw(3) == 0, .pressedK = draw(3) == 0, .pressedI = draw(2) == 0});
                    player.hold({.thrustAxis = draw(3) - 1.0}, 1.2);
                }
            }
        }
        ASSERT_EQ(journey.ferry.mission, interrupted) << "in run " << run;
        finish(player);
        ASSERT_EQ(journey.ferry.mission, Errand::done) << "from " << int(interrupted) << " in run " << run;
    }
}

}  // namespace
