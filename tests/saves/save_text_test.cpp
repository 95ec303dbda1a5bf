/*
 * Saves journeys as text, reads them back and checks which texts open and what loading changes in
 * them. Older saves are cut from a current one and sealed again, so that a refusal comes from what
 * the text says and not from a broken seal. The middle tests put walker, ship or shutters in
 * awkward states before saving. The last one plays the same errand twice, once with reloads on the
 * way, and compares the closing texts.
 */
#include "saves/save_text.h"

#include <gtest/gtest.h>

#include "../support/errand_player.h"
#include "foundation/noise.h"
#include "journey/errand.h"
#include "world/layout/sites.h"
#include "world/places/walkable.h"

namespace {

// Gives the verdict alone; tests that look at the loaded journey call parseJourneySave themselves.
bool opens(const std::string& text) {
    SavedJourney saved;
    return parseJourneySave(text, saved);
}

// As an older version would have written it: the first `tokens` of the payload, under its own digit.
std::string asVersion(int version, std::string text) {
    // Indexed by version. Version 3 has one token more than version 2, while 5 and 6 are equally
    // long and differ here only in their digit.
    constexpr int tokens[] = {0, 83, 96, 97, 100, 103, 103, 104};
    std::size_t end = 0;
    // Each search starts one past the last hit, so after n rounds end stands on the nth space and
    // the cut keeps n tokens. For version 7 that is the space before the seal: the old seal goes
    // and sealSave adds a new one.
    for (int i = 0; i < tokens[version]; ++i) end = text.find(' ', end + 1);
    text.resize(end);
    text[std::string("KELVA-TIRUN.").size()] = static_cast<char>('0' + version);
    return sealSave(text);
}

TEST(SaveText, AFreshJourney) {
    const std::string text = formatJourneySave(JourneyState{}, 0);
    EXPECT_TRUE(text.starts_with("KELVA-TIRUN.7 740831 0 0 ")) << text;
    EXPECT_TRUE(text.ends_with(" -1 -1 0 0 0 0 0 0 16000440891149497388")) << text;
    // The last space parts the payload, 285 characters long, from its seal.
    EXPECT_EQ(text.rfind(' '), 285u);
}

TEST(SaveText, OlderVersionsOpen) {
    JourneyState start;
    resetJourneyAtStart(start);
    start.watch = 12.5;
    start.stageOverride = 2;
    const std::string text = formatJourneySave(start, start.watch);
    for (int version = 1; version <= 7; ++version) {
        SavedJourney saved;
        ASSERT_TRUE(parseJourneySave(asVersion(version, text), saved)) << version;
        // The 83 tokens of version 1 end before this field, so it takes the saved watch, 12.5.
        // From version 2 on the stored 0 is read.
        EXPECT_EQ(saved.journey.ferry.lastWatch, version == 1 ? 12.5 : 0);
        // This is the one token that version 3 added; without it the journey keeps -1, no
        // override.
        EXPECT_EQ(saved.journey.stageOverride, version >= 3 ? 2 : -1) << version;
    }
    // Nothing may follow the seal, not even a space.
    EXPECT_FALSE(opens(asVersion(6, text) + ' '));
    const std::string payload = text.substr(0, text.rfind(' '));
    EXPECT_TRUE(opens(sealSave(payload)));
    // A fresh seal does not help a payload with one token too many or, below, one too few: the
    // count must fit the version exactly.
    EXPECT_FALSE(opens(sealSave(payload + " 0")));
    EXPECT_FALSE(opens(sealSave(payload.substr(0, payload.rfind(' ')))));
    for (const char digit : {'0', '8'}) {
        std::string strange = payload;
        strange[12] = digit;
        EXPECT_FALSE(opens(sealSave(strange))) << digit;
    }
}

// Beside the landed hall at the start, hall-local.
TEST(SaveText, WalkersOfOldSavesStepClear) {
    struct Case {
        const char* place;
        double x, z;
        bool shuttered;
        // The newest version in which this place opens: 7 stands for all of them, 0 for none, and
        // 6 for places that old saves are helped out of but version 7 refuses.
        int lastToOpen;
    };
    for (const Case& c :
         {Case{"in the open", -8, 2.6, false, 7}, Case{"in a wheel", -4.2, 2.6, false, 6},
          Case{"at the foot of a side stair", -4.6, -3.6, false, 0},
          Case{"... of a closed one", -4.6, -3.6, true, 6}, Case{"in the hull", 0, 0, true, 0}}) {
        JourneyState journey;
        resetJourneyAtStart(journey);
        journey.shut = c.shuttered;
        journey.shutters = c.shuttered;
        journey.playerPos = hallToWorld(journey, vimanaPoseFrame(journey), {c.x, 0, c.z});
        // The height is looked up only after the place is turned into world coordinates, as it
        // depends on where the walker stands.
        journey.playerPos.y = walkableHeightAt(journey.playerPos);
        const std::string text = formatJourneySave(journey, 0);
        for (int version = 1; version <= 7; ++version) {
            SavedJourney saved;
            ASSERT_EQ(parseJourneySave(asVersion(version, text), saved), version <= c.lastToOpen)
                << c.place << " in version " << version;
            if (version > c.lastToOpen) continue;
            const double moved = vectorLength(saved.journey.playerPos - journey.playerPos);
            EXPECT_EQ(saved.stepped, c.lastToOpen < 7) << c.place;
            // Compared with exactly 0, so a walker who was not moved must come back to the last
            // bit.
            EXPECT_EQ(saved.stepped, moved > 0) << c.place;
            EXPECT_LT(moved, 0.9) << c.place;
            // The new place has to hold in the current version too, or the next save of this
            // journey would be lost.
            EXPECT_TRUE(opens(formatJourneySave(saved.journey, 0))) << c.place;
        }
    }
}

// They were no obstacles at first.
TEST(SaveText, WalkersStepOutOfTheChannelWorks) {
    for (const Vec3 place : {stageSpotA1, stageSpotA2}) {
        JourneyState journey;
        resetJourneyAtStart(journey);
        journey.playerPos = place;
        journey.playerPos.y = walkableHeightAt(place);
        // Makes sure that the spot really is blocked; otherwise the step below would prove
        // nothing.
        ASSERT_FALSE(isWalkable(journey.playerPos));
        SavedJourney saved;
        ASSERT_TRUE(parseJourneySave(formatJourneySave(journey, 0), saved));
        // Unlike the wheel above, these spots are left by a step even in a save of the current
        // version.
        EXPECT_TRUE(saved.stepped);
        EXPECT_TRUE(isWalkable(saved.journey.playerPos));
    }
}

TEST(SaveText, NobodyIsLockedOut) {
    JourneyState journey;
    resetJourneyAtStart(journey);
    // Turns the ship on the spot until it finds a landing without the gangway. The bound in the
    // loop ends the test if no heading serves.
    while (journey.support.gangway || !journey.support.found) {
        journey.heading += 0.26;
        ASSERT_LT(journey.heading, 3.1) << "the stern stair always finds ground";
        journey.support = hallGroundSupport(journey.shipPos, journey.heading).support;
    }
    journey.shut = true;
    journey.shutters = 1;
    journey.playerPos = hallToWorld(journey, vimanaPoseFrame(journey), {-8, 0, 2.6});
    journey.playerPos.y = walkableHeightAt(journey.playerPos);
    SavedJourney saved;
    ASSERT_TRUE(parseJourneySave(formatJourneySave(journey, 0), saved));
    // With the hall shut and the walker outside, the loaded journey must still offer a way in.
    EXPECT_TRUE(canBoard(vimanaSupportForWalker(saved.journey)));
}

TEST(SaveText, HalfOpenShuttersGiveWayInOldSaves) {
    Player player;
    JourneyState& journey = player.journey;
    journey.place = WalkZone::portStair;
    // Halfway between open, 0, and shut, 1, with the walker on the stair that they close.
    journey.shutters = 0.5;
    journey.playerPos = hallToWorld(journey, vimanaPoseFrame(journey), {-3.7, 0, -2.59});
    journey.playerPos.y = supportHeightUnderPlayer(journey, journey.playerPos);
    const std::string text = formatJourneySave(journey, 0);
    SavedJourney saved;
    ASSERT_TRUE(parseJourneySave(asVersion(6, text), saved));
    // The old save opens with the shutters drawn back fully; the same state in version 7 is
    // refused below.
    EXPECT_EQ(saved.journey.shutters, 0);
    EXPECT_FALSE(opens(text));
}

TEST(SaveText, EveryLandingStageAndNoteOpens) {
    Player player;
    JourneyState& journey = player.journey;
    int landings = 0;
    // Spots lie up to 120 to each side of the centre. Each takes three hash inputs of its own, 3i
    // to 3i + 2, so x, z and heading do not repeat one another.
    for (std::uint64_t i = 0; i < 160; ++i) {
        const Vec3 spot{-2688 + 240 * (hashToUnit(3 * i) - 0.5), 0,
                        -3900 + 240 * (hashToUnit(3 * i + 1) - 0.5)};
        const double heading = 3 * hashToUnit(3 * i + 2), ground = topSurfaceHeightAt(spot);
        if (!surveyLandingSpot(spot, ground, heading).support.found) continue;
        // Comes before the ship is moved, as it also puts the player at the ship's old position;
        // the lines below set both anew.
        player.sitDown();
        journey.landed = false;
        journey.shipPos = journey.playerPos = {spot.x, ground + 3, spot.z};
        journey.heading = journey.yaw = heading;
        // From 3 above the ground, with at most five seconds to come down. The save must open even
        // if the ship has not landed by then.
        for (int step = 0; step < 300 && !journey.landed; ++step) player.tick({.liftAxis = -1});
        landings += journey.landed;
        EXPECT_TRUE(opens(formatJourneySave(journey, 0)))
            << spot.x << " " << spot.z << " heading " << heading;
    }
    // Guards against a run in which hardly any spot was fit and the loop checked next to nothing.
    EXPECT_GT(landings, 10);

    for (journey.stageOverride = -1; journey.stageOverride <= ReedBend; ++journey.stageOverride)
        EXPECT_TRUE(opens(formatJourneySave(journey, 0))) << journey.stageOverride;
    // The loop counted in the journey itself and left it one past ReedBend.
    journey.stageOverride = -1;
    for (unsigned note = 0; note <= unsigned(Note::tooSteep); ++note) {
        journey.note = Note{note};
        EXPECT_TRUE(opens(formatJourneySave(journey, 0))) << note;
    }
}

// From the start by way of the Rain House's bell to the white ferry's mooring, over the high pass.
std::string playedStory(bool restored) {
    ErrandPlayer player;
    JourneyState& journey = player.journey;
    int ticks = 0, refused = 0;
    if (restored)
        player.onTick = [&] {
            const std::string text = formatJourneySave(journey, journey.watch);
            SavedJourney saved;
            // Reloads at every seventh tick, if the journey gives a text at that moment; an empty
            // one is passed over and not counted as refused.
            if (++ticks % 7 != 0 || text.empty()) return;
            if (parseJourneySave(text, saved))
                journey = saved.journey;
            else
                ++refused;
        };
    const Vec3 house = SiteAnchorTable[RainHouse].position;
    EXPECT_TRUE(player.reachRainHouse() && player.goAshore());
    EXPECT_TRUE(player.walkTo(house + SiteAnchorTable[RainHouse].bellOffset, 1));
    player.tick({.pressedR = true});
    EXPECT_TRUE(player.walkTo(house + Vec3{-17.2, 0, 0}, 0.3) && player.walkTo(familySpot, 2));
    player.tick({.pressedI = true});
    EXPECT_TRUE(player.walkTo(ropeSpot + Vec3{0, 0, 1.2}));
    player.tick({.pressedI = true});
    player.tick({.pressedG = true});
    player.hold({.thrustAxis = -1}, 1.1);
    EXPECT_EQ(journey.bellState.bells, 1);
    EXPECT_EQ(journey.ferry.mission, Errand::channelRuns);

    EXPECT_TRUE(player.walkTo(familySpot, 2));
    player.tick({.pressedK = true});
    EXPECT_TRUE(player.leadOverHighPass() && player.goAshore() && player.walkTo(haulSpot, 2));
    EXPECT_TRUE(player.waitWhile(Errand::crossing));
    player.tick({.pressedK = true});
    EXPECT_TRUE(player.waitWhile(Errand::hauledIn) && player.walkTo(lampSpot, 2));
    player.tick({.pressedI = true});
    player.hold({}, 1);
    EXPECT_EQ(journey.ferry.mission, Errand::done);
    // A refused save leaves the journey as it was, so the closing texts would still agree; only
    // this count shows it.
    EXPECT_EQ(refused, 0);
    return formatJourneySave(journey, journey.watch);
}

// Both runs get the same script, so one differing digit in the closing text means that a reload
// changed the course.
TEST(SaveText, AJourneyNeverNoticesThatItWasSaved) { EXPECT_EQ(playedStory(true), playedStory(false)); }

}  // namespace
