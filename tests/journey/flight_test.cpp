/*
 * Pins down how the hall flies, lands, collides and holds, with numbers that a change of the
 * flight model would shift. The flight tests start from seatedAtStart(), change what they need and
 * let ticks() run the whole journey at 60 ticks a second. The damage, tree and hold tests call
 * hardContact, hullCollides and holdCommand directly, so their results don't hang on a flight
 * path.
 */
#include <gtest/gtest.h>

#include "journey/helm_seat.h"
#include "journey/hull_contacts.h"
#include "journey/landing.h"
#include "journey/tick.h"
#include "world/surface/surface.h"
#include "world/vegetation/great_trees.h"
#include "world/vegetation/groves.h"

namespace {

JourneyState seatedAtStart() {
    JourneyState journey;
    resetJourneyAtStart(journey);
    journey.aboard = journey.pilot = true;
    journey.playerPos = journey.shipPos;
    return journey;
}

// Runs up to `most` ticks and returns how many were run; with untilLanded it stops after the tick
// that lands, so a result equal to `most` can mean that the hall never came down. Each tick gets a
// fresh copy of the input, so a pressed key counts as pressed again in each of them.
int ticks(JourneyState& journey, int most, ControlInput held, bool untilLanded = false) {
    for (int i = 0; i < most; ++i) {
        ControlInput input = held;
        tickJourney(journey, input, 1.0 / 60);
        if (untilLanded && journey.landed) return i + 1;
    }
    return most;
}

constexpr ControlInput Rise{.liftAxis = 1}, Sink{.liftAxis = -1};

TEST(Flight, RisesAndLandsInTheKnownTimes) {
    JourneyState journey = seatedAtStart();
    const double ground = journey.shipPos.y;
    ticks(journey, 30, Rise);
    EXPECT_NEAR(journey.shipPos.y - ground, 1.237, 5e-4);
    ticks(journey, 210, Rise);
    EXPECT_NEAR(journey.shipPos.y - ground, 90.41, 5e-3);

    // Reversing the lift on the way up must not upset the landing: 253 ticks is well under the
    // limit of 400, and there is no contact.
    journey = seatedAtStart();
    ticks(journey, 64, Rise);
    ticks(journey, 40, Sink);
    ticks(journey, 112, Rise);
    EXPECT_NEAR(journey.shipPos.y - ground, 48.88, 5e-3);
    EXPECT_EQ(ticks(journey, 400, Sink, true), 253);
    EXPECT_EQ(journey.contacts, 0u);

    struct Descent {
        double height;
        int ticks;
    };
    for (const Descent& c : {Descent{5, 98}, {8, 117}, {23, 173}, {31, 194}, {39, 212}}) {
        journey = seatedAtStart();
        journey.landed = false;
        journey.shipPos.y += c.height;
        EXPECT_EQ(ticks(journey, 400, Sink, true), c.ticks) << "from " << c.height << " m";
        EXPECT_TRUE(journey.support.gangway);
    }
}

TEST(Flight, SpeedAndTheTopRock) {
    JourneyState journey = seatedAtStart();
    journey.landed = false;
    journey.shipPos.y += 300;
    ticks(journey, 60, {.thrustAxis = 1});
    EXPECT_NEAR(horizontalLength(journey.shipVel), 50.82, 5e-3);
    journey.orbit = 1;
    journey.pitch = -1;
    ticks(journey, 1, {.pressedG = true});
    EXPECT_EQ(journey.orbit, 0) << "G looks ahead again";
    EXPECT_EQ(journey.pitch, SeatedPitch);
    const double yaw = journey.yaw;
    ticks(journey, 60, {.turnAxis = 1, .heldC = true});
    EXPECT_NEAR(journey.yaw - yaw, 0.541, 1e-3) << "finer with C";

    journey = seatedAtStart();
    // Hangs 31 m above the expected 1680; the descent from 31 m above took 194 ticks, so 330 leave
    // room.
    hoverAt(journey, {136, 1711, 512}, journey.heading);
    ticks(journey, 330, Sink, true);
    EXPECT_TRUE(journey.landed);
    EXPECT_NEAR(journey.shipPos.y, 1680, 1e-3);
}

// The bow stops at the curtain of water, and the hall comes away from it while it turns.
TEST(Contacts, FallsStopTheHallAndLetItGo) {
    struct Case {
        const char* name;
        Vec3 place;
        double heading;
    };
    for (const Case& c :
         {Case{"of the river", {1150, 500, -1296}, -1.57}, {"of the fall stream", {-3384, 600, -460}, 0}}) {
        JourneyState journey = seatedAtStart();
        hoverAt(journey, c.place, c.heading);
        ticks(journey, 900, {.thrustAxis = 1, .heldC = true});
        EXPECT_GT(journey.contacts, 0u) << c.name;
        EXPECT_EQ(journey.shipPos.y, c.place.y) << c.name;
        EXPECT_FALSE(hullInFalls(journey.shipPos, journey.heading)) << c.name;

        const Vec3 stopped = journey.shipPos;
        // Two radians are about 115 degrees. Four seconds of backward thrust must then move the
        // hall more than 15 m, which it couldn't do if it stuck to the water.
        journey.yaw += 2;
        ticks(journey, 240, {.thrustAxis = -1});
        EXPECT_GT(vectorLength(journey.shipPos - stopped), 15) << c.name;
    }
}

TEST(Contacts, DamageAndEmergency) {
    struct Case {
        int hull;
        double impact;
        int left;
        bool emergency;
    };
    // Damage starts at 4.25 m/s, where 9 % is lost. An emergency has two causes: a blow of 53 m/s
    // even on a whole hull, or a hull that falls to 18. So 28 - 9 = 19 still flies on, while 27 -
    // 9 = 18 does not.
    for (const Case& c : {Case{100, 4.249, 100, false},
                          {100, 4.25, 91, false},
                          {100, 10, 84, false},
                          {100, 52.99, 31, false},
                          {100, 53, 18, true},
                          {28, 4.25, 19, false},
                          {27, 4.25, 18, true}}) {
        JourneyState journey;
        journey.landed = false;
        journey.hull = c.hull;
        hardContact(journey, c.impact, Note::impact);
        EXPECT_EQ(journey.hull, c.left) << c.hull << " % met " << c.impact << " m/s";
        EXPECT_EQ(journey.emergency, c.emergency) << c.hull << " % met " << c.impact << " m/s";
        // Left out for the blow of 4.249, which cost nothing and so has no damage for the second
        // one to follow.
        if (c.left < c.hull) hardContact(journey, 20, Note::impact);
        EXPECT_EQ(journey.hull, c.left) << "a second blow at once is free";
    }
}

TEST(Contacts, ALaterBlowCountsAgain) {
    JourneyState journey = seatedAtStart();
    journey.landed = false;
    journey.shipPos.y += 2000;
    // Of three equal blows the second is free and the third, two seconds later, counts: 100 - 16 -
    // 16 = 68. The height keeps other contacts out of the sum.
    hardContact(journey, 10, Note::impact);
    hardContact(journey, 10, Note::impact);
    ticks(journey, 120, {});
    hardContact(journey, 10, Note::impact);
    EXPECT_EQ(journey.hull, 68);
}

// How far to the east of a tree the hall first has room, its bow to the north.
TEST(Contacts, TreesStandInTheWay) {
    const auto footOf = [](const auto& tree, double y) { return Vec3{tree.x, y, tree.z}; };
    const GreatTreeRecord &wide = greatTreeTable()[0], &slender = greatTreeTable()[5];
    const GroveTree& grove = windStepsTreeList()[0];
    struct Case {
        const char* name;
        Vec3 foot;
        double height, room;
    };
    for (const Case& c : {Case{"a trunk", footOf(wide, wide.groundY), 0, 6.70},
                          {"its limbs", footOf(wide, wide.groundY), 15, 17.71},
                          {"above it", footOf(wide, wide.groundY), 40, 0},
                          {"a slender one", footOf(slender, slender.groundY), 0, 5.45},
                          {"the grove", footOf(grove, grove.y), 0, 12.01},
                          {"above the grove", footOf(grove, grove.y), 12.5, 0}}) {
        // Moves the hall east in steps of 1 cm until it no longer collides, 40 m at most. A result
        // of 0 means that it has room right above the foot.
        double room = 0;
        while (room < 40 && hullCollides(c.foot + Vec3{room, c.height, 0}, 0, 0)) room += 0.01;
        EXPECT_NEAR(room, c.room, 0.02) << c.name;
    }
}

TEST(Hold, Limits) {
    struct Case {
        const char* name;
        double height, speed, bank;
        int hull;
        bool holds;
    };
    // The first row sits on the limits of speed, bank and hull at once and must still hold; each
    // later row breaks just one limit. The extra 0.0001 m keeps rounding in surface plus height
    // from deciding the result.
    for (const Case& c : {Case{"all at the limit", 22.0001, 3.2, 0.065, 35, true},
                          {"too low", 21.9, 0, 0, 100, false},
                          {"too fast", 22.0001, 3.21, 0, 100, false},
                          {"banked", 22.0001, 0, 0.066, 100, false},
                          {"weak hull", 22.0001, 0, 0, 34, false}}) {
        JourneyState journey = seatedAtStart();
        journey.landed = false;
        journey.shipPos.y = topSurfaceHeightAt(journey.shipPos) + c.height;
        journey.shipVel.x = c.speed;
        journey.bank = c.bank;
        journey.hull = c.hull;
        holdCommand(journey);
        EXPECT_EQ(journey.hold, c.holds) << c.name;
    }
}

}  // namespace
