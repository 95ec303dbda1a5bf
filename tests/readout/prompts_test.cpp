#include <gtest/gtest.h>

#include "../support/player.h"
#include "journey/errand.h"
#include "readout/composers.h"
#include "readout/message_texts.h"

namespace {

constexpr ControlInput I{.pressedI = true}, G{.pressedG = true};

struct Prompts : testing::Test, Player {
    ReadoutComposer composer;

    ReadoutLines lines() { return buildReadoutLines(composer, journey, 1920, 1080, "", false, false); }
    void expectLines(const char* title, const std::string& main, const std::string& hint) {
        const ReadoutLines shown = lines();
        EXPECT_EQ(shown.line[0], title);
        EXPECT_EQ(shown.line[1], main);
        EXPECT_EQ(shown.line[2], hint + "        F1    Controls");
    }
    void moorAt(int place) {
        journey.shipPos = journey.playerPos = mooringPlacePosition(place);
        journey.heading = journey.yaw = mooringPlaceHeading(place);
        journey.support = hallGroundSupport(journey.shipPos, journey.heading).support;
        journey.homePlace = place;
        journey.aboard = true;
    }
    void standAt(Vec3 spot) {
        journey.aboard = false;
        journey.place = WalkZone::outside;
        journey.playerPos = spot;
        journey.playerPos.y = walkableHeightAt(spot);
    }
};

TEST_F(Prompts, AtTheStart) {
    expectLines(
        "Reed Bend",
        "W    Walk up the stern stair to the helm          Shift    Run          Click or arrows    Look",
        "Board the vimana      19 m to the stair       E at the helm       F5 / F9    Save / load");
    EXPECT_EQ(lines().line[3], "Day  Hull 100%");
    EXPECT_EQ(lines().line[4], "1 spare coil");
}

TEST_F(Prompts, FromTheHelmToTheFerry) {
    moorAt(RainHouse);
    changeSeat();
    expectLines("Helm deck",
                "E    Take the helm       A then W    Up to lookout       D then W    Down to shelter",
                "Down the stern stair. From the foot, white ferry   16 m right       I    Inspect");
    journey.ferry.mission = Errand::channelRuns;
    standAt(familySpot);
    expectLines("The Empty Seat", "R    Give your only repair coil        K    Keep it and guide them low",
                "I had room and turned them away. With my coil they can fly high in clear air.");
}

TEST_F(Prompts, TheFamilyIsHome) {
    moorAt(WindSteps);
    journey.ferry.mission = Errand::arrived;
    standAt(lampSpot);
    tick(I);
    expectLines("Wind Steps", "Oyla helps her mother ashore. They saved the saplings too.",
                "G    Face the family    I    Take Oyla's wick    They can rest in the lower room.");
}

}  // namespace
