/*
 * Plays through the story's bells, the choice of the next place, the rain wheel and the lamp, by
 * pressing keys tick by tick as a player would. The fixture joins the test with Player, whose
 * journey holds the state; moorAt and standAt skip the travelling, and tick and hold let time
 * pass. Steps that would take too long are set directly in journey, so the order of the lines
 * matters: each press is judged by the state the lines before it left behind.
 */
#include "journey/bells.h"

#include <gtest/gtest.h>

#include "../support/player.h"
#include "journey/boats.h"
#include "journey/destination.h"
#include "journey/rain_wheel.h"
#include "world/layout/sites.h"

namespace {

constexpr ControlInput I{.pressedI = true}, R{.pressedR = true};

struct Bells : testing::Test, Player {
    // A read-only view of the journey's own state. Where a test has to change it, it writes to
    // journey.bellState, and the change shows here.
    const BellState& bells = journey.bellState;

    void ringAt(int site) {
        moorAt(site);
        standAt(SiteAnchorTable[site].position + SiteAnchorTable[site].bellOffset);
        tick(R);
    }
    // The place is given in the hall's own axes and turned into world coordinates by the hall's
    // present pose, so it fits wherever the hall is moored.
    void standBelowDeck(Vec3 local) {
        journey.aboard = false;
        journey.place = WalkZone::lowerRoom;
        journey.playerPos = hallToWorld(journey, vimanaPoseFrame(journey), local);
    }
};

TEST_F(Bells, AreRungInOrderWithARestAfterTheFirst) {
    ringAt(WindSteps);
    EXPECT_EQ(bells.echo, BellEcho::outOfOrder);
    ringAt(RainHouse);
    EXPECT_EQ(bells.bells, 1);
    ringAt(RainHouse);
    EXPECT_EQ(bells.echo, BellEcho::alreadyRung);
    hold({}, 6);
    EXPECT_EQ(bells.front, 1) << "the storm has gathered";
    // Puts the storm's strength just where the test needs it; at 0.45 the second bell is refused.
    journey.bellState.wind = 0.45;
    ringAt(WindSteps);
    EXPECT_EQ(bells.echo, BellEcho::windTooLow);

    // Interrupted and taken up again, the rest adds no more than its 96 s.
    const double watch = journey.watch - played;
    for (const double seconds : {2.0, 4.4}) {
        standBelowDeck({0, 0.46, -4.4});
        tick(R);
        hold({}, seconds);
        // Moving from z -4.4 to -2 leaves the resting place. The first rest is broken off after 2
        // s and the second runs to its end, but nothing may be left waiting after either.
        standBelowDeck({0, 0.46, -2});
        tick();
        EXPECT_EQ(bells.waiting, 0);
        EXPECT_TRUE(isValidBellState(bells));
    }
    EXPECT_TRUE(bells.rested);
    EXPECT_EQ(bells.wind, 1);
    // Both clocks run on with each tick, so their difference grows only by the time that the rest
    // skips.
    EXPECT_NEAR(journey.watch - played - watch, 96, 1e-6);

    ringAt(WindSteps);
    ringAt(FoldCamp);
    EXPECT_EQ(bells.bells, 3);
    EXPECT_FALSE(bells.home);
    // The third bell doesn't end the story by itself; home becomes true on mooring at Reed Bend.
    moorAt(ReedBend);
    tick();
    EXPECT_TRUE(bells.home);
    EXPECT_TRUE(isValidBellState(bells));
}

TEST_F(Bells, BChoosesTheNextPlaceButNotTheBerth) {
    moorAt(ReedBend);
    // The round passes over Reed Bend, where the hall is moored. When it reaches the story's own
    // place the override goes back to -1, so the story leads again.
    for (const int chosen : {WindSteps, FoldCamp, RainHouse, WindSteps}) {
        tick({.pressedB = true});
        EXPECT_EQ(storyStage(journey), chosen);
        EXPECT_EQ(journey.stageOverride, chosen == RainHouse ? -1 : chosen) << "the story's own";
    }
    moorAt(RainHouse);
    // Here Rain House stays in the round although the hall is moored there.
    for (const int chosen : {FoldCamp, ReedBend, RainHouse, WindSteps}) {
        tick({.pressedB = true});
        EXPECT_EQ(storyStage(journey), chosen);
    }
}

TEST_F(Bells, TwoTurnsAboutTheRainWheelWindACoil) {
    moorAt(FoldCamp);
    standAt(RainWheelDrum + Vec3{2.2, 0, 0});
    journey.watch = 500;
    tick(I);
    EXPECT_EQ(journey.note, Note::oneCoilFits);
    // A spare coil is already on board at the start, so it has to go before a new one can be
    // wound.
    journey.spare = false;
    tick(I);
    ASSERT_TRUE(journey.winding);
    int ticks = 0;
    // Walking round the drum turns the angle downwards, hence the negative goal. The cap of 900
    // ticks ends the loop if the wheel gets stuck.
    for (; journey.wheelAngle > -TwoTurns && ticks < 900; ++ticks) tick({.strafeAxis = 1, .heldC = true});
    EXPECT_EQ(ticks, 574) << "facing the drum";
    // The wire draws the walker in from 2.2 to 1.69.
    EXPECT_NEAR(horizontalLength(journey.playerPos - RainWheelDrum), 1.69, 0.005);
    tick(I);
    EXPECT_TRUE(journey.spare);

    journey.spare = false;
    tick(I);
    EXPECT_EQ(journey.note, Note::wheelNeedsRain) << "one coil a day";
    // Moves the clock on by one day of 720 s, after which the wheel gives another coil.
    journey.watch += 720;
    tick(I);
    ASSERT_TRUE(journey.winding);
    standAt(RainWheelDrum + Vec3{3.3, 0, 0});
    // At 3.3 from the drum the wire is lost on the next tick, even with hardly any movement.
    tick({.strafeAxis = 0.01});
    EXPECT_EQ(journey.note, Note::wireUnwound) << "too far away";
}

TEST_F(Bells, TheLampIsLitInStillAirAndABoatAnswers) {
    moorAt(WindSteps);
    // The errand and the lamp's earlier stages are taken as done, so the climb can begin at once.
    journey.ferry.mission = Errand::done;
    journey.lamp = LampStage::onLookout;
    journey.landed = false;
    journey.shipPos.y += 30;
    const double start = played;
    while (journey.shipPos.y < 14010 && played < start + 200) tick({.liftAxis = 1, .heldShift = true});
    EXPECT_NEAR(played - start, 99, 1);
    hold({.heldF = true}, 2);
    tick({.pressedJ = true});
    ASSERT_TRUE(journey.hold);

    // In a hall that hangs in the air one walks as anywhere.
    ASSERT_TRUE(changeSeat());
    const Vec3 seat = toVimanaLocal(journey);
    hold({.strafeAxis = 1}, 0.5);
    EXPECT_GT(horizontalLength(toVimanaLocal(journey) - seat), 0.5);

    // Puts the player on the lookout, facing a quarter turn from the hall's heading and looking
    // steeply down.
    const auto lookOut = [&] {
        journey.aboard = false;
        journey.place = WalkZone::lookout;
        journey.playerPos = hallToWorld(journey, vimanaPoseFrame(journey), {-3.2, 5.6, -3.8});
        journey.yaw = journey.heading - Pi / 2;
        journey.pitch = -1.2;
    };
    lookOut();
    tick(I);
    EXPECT_EQ(journey.note, Note::leanOutToWick);
    // The same key failed a moment ago; what makes the difference is leaning out with C for a
    // second first.
    hold({.heldC = true}, 1);
    tick({.heldC = true, .pressedI = true});
    EXPECT_EQ(journey.lamp, LampStage::burning);

    // Boat 0 sails at 25 s.
    journey.watch = 720 + 50;
    journey.hold = false;
    journey.shipPos = scheduledMoverPose(0, journey.watch, {}).position + Vec3{0, 0, 90};
    journey.playerPos = journey.shipPos;
    journey.aboard = true;
    tick();
    EXPECT_GT(journey.replyTime, 0);
}

}  // namespace
