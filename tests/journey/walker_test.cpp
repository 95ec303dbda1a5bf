/*
 * Walks a player over ground, stairs and decks and checks where the steps lead. Some tests drive a
 * bare JourneyState through walkTicks(), others use the Player helper to moor the hall, place the
 * walker and hold keys. Positions in the hall are given in its own frame and turned into world
 * positions by insideHall(), so the hall's place and heading must be settled first. The cases
 * cover speed, obstacles, falls, the stairs between the zones and the helm seat.
 */
#include "journey/walker.h"

#include <gtest/gtest.h>

#include "../support/player.h"
#include "vimana/hall.h"
#include "world/layout/start_anchor.h"
#include "world/surface/surface.h"

namespace {

// Returns the count so that a caller can add up the ticks it has spent.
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

    // Presses E for one tick, then waits until the transfer is over, and returns the ticks with
    // that first one included: 57 to sit down, 68 to stand up again. If E started nothing, the
    // result would be 1.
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

Vec3 insideHall(const JourneyState& journey, Vec3 local) {
    return hallToWorld(journey, vimanaPoseFrame(journey), local);
}

TEST(Walker, Speeds) {
    struct Case {
        const char* name;
        WalkZone place;
        Vec3 local;
        double walks, runs;
    };
    for (const Case& c : {Case{"meadow", WalkZone::outside, {0, 0, -26}, 4.8, 10},
                          {"deck", WalkZone::deck, {0, 2.7, 0}, 3.17, 4.83},
                          {"stern stair", WalkZone::sternStair, {0, 1.4, -11}, 2.51, 3.79},
                          {"lower room", WalkZone::lowerRoom, {0, 0.46, -3}, 3.17, 4.83}})
        for (const bool run : {false, true}) {
            JourneyState journey;
            resetJourneyAtStart(journey);
            journey.place = c.place;
            journey.playerPos = insideHall(journey, c.local);
            const Vec3 from = journey.playerPos;
            // Two keys are not faster than one.
            walkTicks(journey, 1, {.thrustAxis = -1, .strafeAxis = run ? 1.0 : 0.0, .heldShift = run});
            // One tick times 60 gives metres per second. The tolerance of 1e-9 means that full
            // speed is there from the first tick, with no run-up, and that the sideways key of the
            // running cases adds nothing.
            EXPECT_NEAR(60 * horizontalLength(journey.playerPos - from), run ? c.runs : c.walks, 1e-9)
                << c.name << (run ? ", running" : "");
        }
}

TEST(Walker, StopsBelowACliff) {
    JourneyState journey;
    resetJourneyAtStart(journey);
    const Vec3 foot{-4865, 0, -1100};
    journey.playerPos = {foot.x, walkableHeightAt(foot), foot.z};
    journey.yaw = -2.356;
    const Vec3 from = journey.playerPos;
    walkTicks(journey, 60, {.thrustAxis = 1});
    // Exact equality: the walker may not creep along or up the foot of the cliff, not even a
    // little, in a whole second.
    EXPECT_EQ(journey.playerPos, from);
    EXPECT_EQ(journey.note, Note::tooSteep);
}

// Who can't get past something stands still or is led round it, never back and forth.
TEST(Walker, NobodyRunsOnTheSpot) {
    struct Case {
        const char* name;
        int place;
        double x, z, view;  // from the place, degrees
        bool runs;
    };
    for (const Case& c : {Case{"at the column, back from the bell", WindSteps, -27.51, 9.12, 162, false},
                          {"on the floor at the ramp's top", WindSteps, -22.829, 0.624, 197.46, false},
                          {"beside the hall", WindSteps, -4.016, -3.7, 109, true},
                          {"beside the steps' upper end", RainHouse, -23.41, -6.283, 353.27, true},
                          {"behind the lodge", FoldCamp, -4.874, 66.513, -68, false},
                          {"before the post at the bridge's side", FoldCamp, 2.628, 23.588, -71.1, false},
                          {"askew against something round", WindSteps, -31.95, -35.05, -142.1, false}}) {
        Player player;
        player.moorAt(c.place);
        player.standAt(SiteAnchorTable[c.place].position + Vec3{c.x, 0, c.z});
        player.journey.yaw = c.view * Pi / 180;
        int turnedBack = 0;  // by more than 120 degrees
        Vec3 last{};
        for (int tick = 0; tick < 300; ++tick) {
            const Vec3 from = player.journey.playerPos;
            player.tick({.thrustAxis = 1, .heldShift = c.runs});
            const Vec3 step = player.journey.playerPos - from;
            // The dot product of two steps is below -0.5 times their lengths when the angle
            // between them is over 120 degrees. With a step of zero length both sides are 0 and
            // the comparison is false, so standing still doesn't count, nor does the first tick.
            turnedBack +=
                step.x * last.x + step.z * last.z < -0.5 * horizontalLength(step) * horizontalLength(last);
            last = step;
        }
        EXPECT_EQ(turnedBack, 0) << c.name;
    }
}

TEST(Walker, GetsPastNarrowThings) {
    struct Case {
        const char* name;
        double x, z, toX, toZ;  // from the place
    };
    const Vec3 site = SiteAnchorTable[WindSteps].position;
    // Start and goal are offsets from the Wind Steps anchor; the ways are about 19, 12 and 31 m
    // long.
    for (const Case& c : {Case{"gate", 24.7, -11.78, 20.51, -30.78},
                          {"capstan", 13.08, -15.33, 13.64, -2.87},
                          {"trunk", 44.37, -4.46, 13.31, -6.28}}) {
        Player player;
        player.moorAt(WindSteps);
        player.standAt(site + Vec3{c.x, 0, c.z});
        EXPECT_TRUE(player.walkTo(site + Vec3{c.toX, 0, c.toZ}, 0.8, 20)) << c.name;
    }
}

TEST(Walker, SlidesAlongWallsHoweverTheHallStands) {
    Player player;
    player.moorAt(RainHouse);
    // Turned by hand after mooring, so the walls lie askew to the world's axes. The walker meets
    // them at a yaw 46 degrees off the heading and must still get more than 8 m away in 4 s.
    player.journey.heading = 84 * Pi / 180;
    player.standAt(SiteAnchorTable[RainHouse].position + Vec3{-25.61, 0, 6.17});
    const Vec3 from = player.journey.playerPos;
    player.journey.yaw = 130 * Pi / 180;
    player.hold({.thrustAxis = 1}, 4);
    EXPECT_GT(horizontalLength(player.journey.playerPos - from), 8);
}

TEST(Walker, FallsEndOnTheGroundOrOnDeck) {
    // The two heights lie on either side of the limit between a slide and a fall. From 7.2 m the
    // walker stays outside with a note; from 7.4 m the fall is counted and the walker is back on
    // deck at the helm seat.
    for (const double height : {7.2, 7.4}) {
        JourneyState journey;
        resetJourneyAtStart(journey);
        journey.playerPos.y += height;
        beginWalkerFall(journey, {0, 0, 1});
        int ticks = 0;
        while (journey.drop && ticks < 600) ticks += walkTicks(journey, 1);
        const bool hurt = height > 7.3;
        EXPECT_EQ(journey.place, hurt ? WalkZone::deck : WalkZone::outside) << height;
        EXPECT_EQ(journey.falls, hurt ? 1u : 0u) << height;
        EXPECT_TRUE(hurt ? atHelmSeat(journey) : journey.note == Note::slid) << height;
        // The key that was held at the edge does not carry the walker on.
        const Vec3 landed = journey.playerPos;
        walkTicks(journey, 5, {.thrustAxis = 1});
        EXPECT_EQ(journey.playerPos, landed);
        // One tick without keys counts as letting go; after it the next key moves the walker
        // again.
        walkTicks(journey, 1);
        walkTicks(journey, 1, {.thrustAxis = -1});
        EXPECT_NE(journey.playerPos, landed);
    }
}

// "A then W" has to lead up or down, however long the first key was held.
TEST(Walker, FindsTheStairFromTheRailBesideIt) {
    struct Case {
        WalkZone from, to;
        double z, along;
        std::initializer_list<double> x;
    };
    // The view stays along the hall's heading, so `along` alone says whether the walker goes
    // forward or backward. From the deck, negative x leads down to the lower room and positive x
    // up to the lookout.
    for (const Case& c : {Case{WalkZone::deck, WalkZone::lowerRoom, 3.1, -1, {-0.95, -1.5, -1.9, -2.4, -2.8}},
                          {WalkZone::deck, WalkZone::lookout, 3.1, -1, {0.95, 1.5, 1.9, 2.4, 2.8}},
                          {WalkZone::lowerRoom, WalkZone::deck, -2.1, 1, {-1, -1.4, -1.9, -2.6}},
                          {WalkZone::lookout, WalkZone::deck, -3, 1, {1, 1.5, 1.9, 2.8}},
                          {WalkZone::outside, WalkZone::deck, -17, 1, {-1.1, -0.6, 0.5, 1.1}}})
        for (const double x : c.x) {
            JourneyState journey;
            resetJourneyAtStart(journey);
            journey.place = c.from;
            const Vec3 local{x, 0, c.z};
            // The floor's height depends on the zone and the place in it, so it is looked up for
            // each start.
            journey.playerPos =
                insideHall(journey, {x, vimanaZoneFloorHeight(c.from, local, journey.support, false), c.z});
            journey.yaw = journey.heading;
            for (int tick = 0; tick < 300 && journey.place != c.to; ++tick)
                walkTicks(journey, 1, {.thrustAxis = c.along});
            EXPECT_EQ(journey.place, c.to) << "from " << int(c.from) << " at " << x;
        }
}

// The same from farther away, on a slant; who has just come down and turns aside stays ashore.
TEST(Walker, UpTheSternStairOnASlant) {
    // Four sites and seven angles make 28 starts, each 4 m from the foot of the stair. Two seconds
    // at the walking speed of 4.8 m/s would cover 9.6 m, enough to reach it.
    for (const int place : {RainHouse, WindSteps, FoldCamp, ReedBend})
        for (int degrees = -75; degrees <= 75; degrees += 25) {
            Player player;
            player.moorAt(place);
            const Vec3 from = 4 * directionFromYaw(degrees * Pi / 180);
            player.standAt(insideHall(player.journey, {from.x, 0, SternStairFoot - from.z}));
            player.turnTo(insideHall(player.journey, {0, 0, SternStairFoot}));
            player.hold({.thrustAxis = 1}, 2);
            EXPECT_EQ(player.journey.place, WalkZone::sternStair) << place << ", " << degrees << " deg";
        }
    Player player;
    player.moorAt(RainHouse);
    player.changeSeat();
    // Faces astern and walks until outside, then turns the view by the given angle from the hall's
    // heading.
    const auto comeDownAndTurnTo = [&](double degrees) {
        player.journey.yaw = player.journey.heading + Pi;
        while (player.journey.place != WalkZone::outside) player.tick({.thrustAxis = 1});
        player.journey.yaw = player.journey.heading + degrees * Pi / 180;
    };
    comeDownAndTurnTo(130);
    // At 4.8 m/s, 0.2 s is the metre that the message speaks of. Turning by Pi then leads straight
    // back to the stair.
    player.hold({.thrustAxis = 1}, 0.2);
    player.journey.yaw += Pi;
    player.hold({.thrustAxis = 1}, 1);
    EXPECT_EQ(player.journey.place, WalkZone::sternStair) << "a metre on, and back";
    // Unlike the walk back, this turn aside must not draw the walker up the stair again.
    comeDownAndTurnTo(80);
    player.hold({.thrustAxis = 1}, 1);
    EXPECT_EQ(player.journey.place, WalkZone::outside);
}

TEST(Walker, SitsDownFromInFrontOfTheConsole) {
    for (const double x : {-0.5, 0.0, 1.2}) {
        Player player;
        player.moorAt(ReedBend);
        player.changeSeat();
        // Starts just beyond the console, which fills z from 4.6 to 6.4 and x to 0.86 on both
        // sides. Two starts are right in front of it and one is off to the side.
        player.journey.playerPos = insideHall(player.journey, {x, MainDeck, 6.6});
        player.tick({.pressedE = true});
        for (; player.journey.transfer.kind != 0; player.tick()) {
            const Vec3 local = toVimanaLocal(player.journey);
            // Checked in each tick of the transfer, because the end position alone wouldn't show a
            // path through the console.
            EXPECT_FALSE(local.z > 4.6 && local.z < 6.4 && std::abs(local.x) < 0.86) << "through the console";
        }
        EXPECT_TRUE(player.journey.aboard) << x;
    }
}

// ... one lands beside the hall, but not where all its doors are closed.
TEST(Walker, OverTheOpenSideOfTheLookout) {
    for (const bool fastened : {false, true}) {
        JourneyState journey;
        resetJourneyAtStart(journey);
        journey.support.gangway = false;
        journey.shut = fastened;
        journey.shutters = fastened;
        journey.place = WalkZone::lookout;
        journey.playerPos = insideHall(journey, {-4.1, 5.5, -3.8});
        // A quarter turn from the heading faces the open side, and from x = -4.1 a single step
        // goes over the edge. The 240 ticks after it give the fall four seconds to end.
        journey.yaw = journey.heading - 1.5707963;
        walkTicks(journey, 1, {.thrustAxis = 1});
        EXPECT_TRUE(journey.drop);
        EXPECT_EQ(journey.note, Note::slipped);
        walkTicks(journey, 240);
        EXPECT_FALSE(journey.drop);
        EXPECT_EQ(journey.place, fastened ? WalkZone::deck : WalkZone::outside);
    }
}

}  // namespace
