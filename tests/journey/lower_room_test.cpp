/*
 * Tests what can be done in the lower room, which is resting, repairing and stowing the coil, and
 * the tow that follows an emergency. belowDeck() puts the player at a hall-local spot, and tick()
 * sends one key press and lets time run.
 */
#include "journey/lower_room.h"

#include <gtest/gtest.h>

#include "journey/tick.h"
#include "journey/whereabouts.h"
#include "world/layout/sites.h"

namespace {

// In the lower room, hall-local.
constexpr Vec3 Daybed{0, 0.46, -4.4}, Locker{-2, 0.46, -3.4}, Bench{1.8, 0.46, -3.4};

JourneyState belowDeck(Vec3 local) {
    JourneyState journey;
    resetJourneyAtStart(journey);
    journey.place = WalkZone::lowerRoom;
    journey.playerPos = hallToWorld(journey, vimanaPoseFrame(journey), local);
    return journey;
}

// The input reaches the first tick and is then cleared, so a key is pressed once however large the
// count is.
void tick(JourneyState& journey, ControlInput input = {}, int count = 1) {
    for (int i = 0; i < count; ++i) {
        tickJourney(journey, input, 1.0 / 60);
        input = {};
    }
}

TEST(LowerRoom, WakeMarks) {
    // The results are durations: 100 + 124 = 224, and 719 + 225 = 944, which is the same mark 720
    // later. At 223 the mark at 224 is too close, so the next one counts: 223 + 278 = 501.
    EXPECT_EQ(timeToNextWakeMark(100), 124);
    EXPECT_EQ(timeToNextWakeMark(223), 278);
    EXPECT_EQ(timeToNextWakeMark(719), 225);
}

TEST(LowerRoom, ARestRunsToTheNextMark) {
    JourneyState journey = belowDeck(Daybed);
    journey.watch = 100;
    tick(journey, {.pressedN = true});
    EXPECT_EQ(journey.note, Note::tooFarFromBed) << "the shutters are open";
    tick(journey, {.pressedT = true}, 60);
    tick(journey, {.pressedN = true}, 260);
    EXPECT_EQ(journey.rests, 1u);
    EXPECT_EQ(journey.note, Note::rested);
    EXPECT_NEAR(journey.watch, 224, 0.5);
}

TEST(LowerRoom, Repairs) {
    struct Case {
        const char* name;
        int hull;
        bool spare, stored, rope;
        int repaired;
        Note note;
    };
    for (const Case& c : {Case{"nothing to do", 100, true, false, false, 100, Note::hullIsSound},
                          {"with the coil", 40, true, false, false, 100, Note::coilFitted},
                          {"with rope", 40, true, false, true, 58, Note::hullBound},
                          {"rope mends no further", 58, false, false, true, 58, Note::ropeMendsNoFurther},
                          {"the coil lies in the locker", 40, false, true, false, 40, Note::coilIsInLocker},
                          {"no coil left", 40, false, false, false, 58, Note::hullBound}}) {
        JourneyState journey = belowDeck(Bench);
        journey.hull = c.hull;
        journey.bandage = c.hull < 100;
        journey.spare = c.spare;
        journey.stored = c.stored;
        tick(journey, {.pressedK = c.rope, .pressedI = !c.rope});
        EXPECT_EQ(journey.hull, c.repaired) << c.name;
        EXPECT_EQ(journey.bandage, c.repaired < 100) << c.name;
        EXPECT_EQ(journey.note, c.note) << c.name;
    }
}

TEST(LowerRoom, TheCoilGoesIntoTheLockerAndBack) {
    JourneyState journey = belowDeck(Locker);
    for (const bool stored : {true, false}) {
        tick(journey, {.pressedI = true});
        EXPECT_EQ(journey.stored, stored);
        EXPECT_EQ(journey.spare, !stored);
    }
}

TEST(Tow, BringsAWreckHome) {
    for (const int home : {0, 1, 2, 3}) {
        JourneyState journey;
        resetJourneyAtStart(journey);
        hoverAt(journey, {0, 2000, 2000}, 0);
        journey.homePlace = home;
        // Less than a tick of 1/60 s, so the timer runs out and the tow is complete within the
        // single tick below.
        journey.emergencyTimer = 0.01;
        tick(journey);
        EXPECT_EQ(journey.homePlace, home);
        EXPECT_LT(horizontalLength(journey.shipPos - mooringPlacePosition(home)), 1e-9) << home;
        EXPECT_EQ(journey.heading, mooringPlaceHeading(home)) << home;
        EXPECT_TRUE(journey.support.gangway) << home;
        EXPECT_TRUE(atHelmSeat(journey)) << home;
        EXPECT_EQ(journey.tows, 1u);
    }
}

}  // namespace
