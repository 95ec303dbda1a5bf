// Somebody who does what the texts say, and nothing else, finds the bells and what the ferry needs.
#include <gtest/gtest.h>

#include "../support/player.h"
#include "journey/errand.h"
#include "journey/rain_wheel.h"
#include "readout/readout.h"

namespace {

// A player steered by the readout alone: follow reads the text, turns it into a turn or a step,
// ticks and reads again. The tests set up a place and a state of the journey and then only say
// where the walk must end.
struct Reader : Player {
    ReadoutComposer composer;
    int turning = 0;     // ticks, on to the middle of what the texts call "ahead"
    // Left empty, it is found at position 0 of the text, and follow cuts nothing away.
    std::string wanted;  // whose way is followed when the texts name two

    explicit Reader(int place) {
        moorAt(place);
        // With as many bells as the place's index, this place's own bell is the next to ring. The
        // tests of the way back set place + 1 instead, so that it counts as rung.
        journey.bellState.bells = place;
        journey.bellState.rested = place > RainHouse;
        if (place == RainHouse) journey.ferry.mission = Errand::done;
    }
    std::string text() {
        ReadoutLines lines = buildReadoutLines(composer, journey, 1920, 1080, "", false, false);
        return lines.main() + "  " + lines.hint();
    }

    // The bell is reached when the text offers the key for it, not when a position is met, so a
    // prompt that fails to come also fails the test.
    bool reachBell(double seconds) {
        return follow(seconds, [&] { return text().starts_with("R    Ring the bell"); });
    }
    // Turns to where "18 m right" lies and walks; in the hall and without a direction straight on.
    template <class Until>
    bool follow(double seconds, const Until& until) {
        // The loop ends through until or when played reaches the end. until is asked after the
        // text is read and before the tick, so a goal already reached costs no step.
        for (const double end = played + seconds; played < end;) {
            std::string shown = text();
            // Cuts off what stands before the wanted name, so that the first distance left over is
            // that one's. If the name does not occur, the whole text is used.
            if (const auto at = shown.find(wanted); at != std::string::npos) shown.erase(0, at);
            // Fifteen characters from the first " m " hold the direction and keep a later one out.
            // From "18 m right" this takes " m right" and what follows. Without a distance min
            // turns npos into the size, so the piece is empty and the walk goes straight on.
            const std::string way = shown.substr(std::min(shown.find(" m "), shown.size()), 15);
            if (until()) return true;
            const auto says = [&](const char* word) { return way.find(word) != std::string::npos; };
            // For something behind, either side would do; taking the right each time keeps the
            // player from swinging to and fro.
            const bool left = says("left"), right = says("right") || says("behind");
            const bool turns = journey.place == WalkZone::outside && (left || right);
            // While the text names a side the player turns on the spot. Once it says ahead,
            // turning runs down from 8, which gives seven more ticks of full turn, now while
            // walking. Without them the player would walk along the edge of what counts as ahead.
            if (turns)
                turning = left ? -8 : 8;
            else if (turning != 0)
                turning -= turning > 0 ? 1 : -1;
            // The clamp makes a full turn of any count but zero, so turning sets how long the
            // player turns and not how fast.
            tick({.thrustAxis = turns ? 0.0 : 1.0, .turnAxis = std::clamp(1.0 * turning, -1.0, 1.0)});
        }
        return false;
    }
};

struct Case {
    int place;
    double x, z;  // from the place's position
};

TEST(WayToBell, FromTheHelmAndBackByTheTextsAlone) {
    for (const int place : {RainHouse, WindSteps, FoldCamp}) {
        Reader reader(place);
        // The walk begins at the helm where the constructor moored the ship, so the player has to
        // leave it first.
        reader.tick({.pressedE = true});
        EXPECT_TRUE(reader.reachBell(40)) << "place " << place << ": " << reader.text();
        reader.tick({.pressedR = true});
        reader.hold({}, 6);  // the bell speaks
        EXPECT_TRUE(reader.follow(40, [&] { return reader.journey.place != WalkZone::outside; }))
            << "back at place " << place << ": " << reader.text();
    }
}

TEST(WayToBell, FromBesideRampsAndRails) {
    for (const auto [place, x, z] : {Case{RainHouse, 3, 17},
                                     {WindSteps, -20, 0},
                                     {WindSteps, -20, -7},
                                     {WindSteps, -21, 21},
                                     {WindSteps, -14, -14},
                                     {FoldCamp, 5, 20},
                                     {FoldCamp, -1.8, 30}}) {
        // A new Reader for each start, so that neither the rest of a turn nor a text held by the
        // composer comes along from the start before.
        Reader reader(place);
        reader.standAt(SiteAnchorTable[place].position + Vec3{x, 0, z});
        EXPECT_TRUE(reader.reachBell(40)) << x << ' ' << z << ": " << reader.text();
    }
}

TEST(WayToBell, AndToTheRainWheelBesideTheLastOnceItRained) {
    Reader reader(FoldCamp);
    JourneyState& journey = reader.journey;
    // Replaces the count set by the constructor, so that the texts lead back aboard and not to the
    // camp's bell.
    journey.bellState.bells = 0;
    journey.ferry.mission = Errand::done;
    journey.spare = false;
    reader.standAt(RainWheelDrum + Vec3{0, 0, 4});
    EXPECT_TRUE(reader.follow(40, [&] { return journey.place != WalkZone::outside; }))
        << "before: " << reader.text();

    reader.moorAt(FoldCamp);
    // Both clocks get the same value, so the jump to 600 leaves no time between the watch and the
    // ferry's last one.
    journey.watch = journey.ferry.lastWatch = 600;
    reader.tick({.pressedE = true});
    EXPECT_TRUE(reader.follow(40, [&] { return reader.text().starts_with("I    Take the copper wire"); }))
        << reader.text();
}

TEST(WayToBell, ToTheGrateFromTheShadedHallAndFromBehindTheRamp) {
    for (const double z : {2, 12}) {
        Reader reader(RainHouse);
        // The constructor set the errand to done for this place; it has to be open again for the
        // texts to lead to the rope.
        reader.journey.ferry.mission = Errand::asked;
        reader.standAt(SiteAnchorTable[RainHouse].position + Vec3{-26, 0, z});
        EXPECT_TRUE(reader.follow(20, [&] { return reader.text().starts_with("I    Take the rope"); }))
            << z << ": " << reader.text();
    }
}

TEST(WayToBell, FromTheGalleryToOylasWickAndBackAboard) {
    for (const double z : {-12, 8}) {
        Reader reader(WindSteps);
        reader.journey.bellState.bells = FoldCamp;
        reader.journey.ferry.mission = Errand::done;
        reader.standAt(SiteAnchorTable[WindSteps].position + Vec3{-26, 0, z});
        // The text names two ways here, and without this the first distance in it would be
        // followed.
        reader.wanted = "Oyla ";
        EXPECT_TRUE(reader.follow(20, [&] { return isAt(lampSpot, reader.journey.playerPos); }))
            << z << ": " << reader.text();
        // Stands for the end of the first walk, so the way back is tested from a fixed spot and
        // yaw and not from wherever that walk stopped. wanted stays set, which does no harm once
        // the text no longer names Oyla.
        reader.journey.lamp = LampStage::onLookout;
        reader.standAt(lampSpot + Vec3{-1, 0, 1});
        reader.journey.yaw = -2;
        EXPECT_TRUE(reader.follow(20, [&] { return reader.journey.place != WalkZone::outside; }))
            << "back: " << reader.text();
    }
}

TEST(WayToBell, BackAboardFromHouseGalleryAndLodge) {
    for (const auto [place, x, z] : {Case{RainHouse, -36, -10},
                                     {RainHouse, -36, -8},
                                     {RainHouse, -33, -7},
                                     {RainHouse, -36, 7.5},
                                     {RainHouse, -14, -10},
                                     {WindSteps, -26, 12},
                                     {FoldCamp, -4, 57},
                                     {FoldCamp, -12, 52},
                                     {FoldCamp, 14, 56}}) {
        Reader reader(place);
        reader.journey.bellState.bells = place + 1;
        reader.journey.bellState.rested = true;
        reader.standAt(SiteAnchorTable[place].position + Vec3{x, 0, z});
        reader.journey.yaw = 0.1;
        EXPECT_TRUE(reader.follow(60, [&] { return reader.journey.place != WalkZone::outside; }))
            << place << ' ' << x << ' ' << z << ": " << reader.text();
    }
}

TEST(WayToBell, FromTheCampsCourtAndBridgeToAHallOnTheFarBank) {
    const Vec3 camp = SiteAnchorTable[FoldCamp].position;
    for (const Vec3 hall : {Vec3{-26, 0, 70}, {25, 0, 63}})
        for (const Vec3 from : {Vec3{-12, 0, 4}, {0, 0, 40}}) {
            Reader reader(FoldCamp);
            JourneyState& journey = reader.journey;
            journey.bellState.bells = 0;
            // The player is put on the hall's spot first only so that the ship can take over that
            // position. The second standAt brings the player to where the walk begins, so the two
            // must not change places.
            reader.standAt(camp + hall);
            journey.shipPos = journey.playerPos;
            journey.heading = 0;
            journey.support = hallGroundSupport(journey.shipPos, 0).support;
            reader.standAt(camp + from);
            // text() puts two blanks between the main line and the hint, which lets the search ask
            // for the start of the hint.
            EXPECT_NE(reader.text().find("  Follow the line of brass"), std::string::npos) << reader.text();
            EXPECT_TRUE(reader.follow(40, [&] { return journey.place != WalkZone::outside; }))
                << hall.x << ' ' << from.z << ": " << reader.text();
        }
}

TEST(WayToBell, TheRampLiesWhereItOpens) {
    Reader reader(WindSteps);
    reader.journey.bellState.bells = FoldCamp;
    reader.standAt(SiteAnchorTable[WindSteps].position + Vec3{-24.8, 0, 0.5});
    reader.journey.yaw = Pi;
    EXPECT_TRUE(reader.text().starts_with("Vimana    over the ramp   3 m ahead")) << reader.text();
}

TEST(WayToBell, BeforeAStepNobodyReadsOfASlope) {
    Reader reader(WindSteps);
    reader.standAt(SiteAnchorTable[WindSteps].position + Vec3{-21, 0, -6});
    reader.journey.yaw = 0;
    // Walking on against the step brings the message; the way to the ramp has to stay in the same
    // text behind it.
    reader.hold({.thrustAxis = 1}, 1);
    EXPECT_TRUE(reader.text().starts_with("This step is too high.       Ramp    ")) << reader.text();

    Reader passer(RainHouse);
    passer.standAt(SiteAnchorTable[RainHouse].position + Vec3{-24, 0, -2});
    // Half a radian off Pi makes the player pass the edge at a slant, where a step nearby must not
    // be reported as one in the way.
    passer.journey.yaw = Pi - 0.5;
    passer.hold({.thrustAxis = 1}, 0.7);
    EXPECT_FALSE(passer.text().starts_with("This step")) << "along the floor's edge";
}

}  // namespace
