/*
 * Puts a simulated journey into a chosen state and compares the text composed from it, or steers
 * by that text and checks where it leads. The fixture is test case and player in one: its helpers
 * place the hall or the walker and let time pass, while many cases also write journey fields
 * directly, and the next readout reflects them without a tick. Fields keep their values until they
 * are written again, so the steps within a case depend on their order. The composer lives as long
 * as the case, and loops that need a fresh start assign a new one.
 */
#include <gtest/gtest.h>

#include <set>

#include "../support/player.h"
#include "foundation/seed.h"
#include "journey/errand.h"
#include "journey/lamp.h"
#include "journey/rain_wheel.h"
#include "readout/message_texts.h"
#include "readout/readout.h"
#include "world/layout/errand_spots.h"
#include "world/layout/sites.h"
#include "world/vegetation/great_trees.h"
#include "world/weather/seam.h"

namespace {

constexpr ControlInput I{.pressedI = true};

struct Prompts : testing::Test, Player {
    ReadoutComposer composer;

    ReadoutLines lines() { return buildReadoutLines(composer, journey, 1920, 1080, "", false, false); }
    // The three lines come from one readout. The closing F1 part is added here, so callers give
    // the hint without it; a hint compared directly must spell it out.
    void expectLines(const char* title, const std::string& main, const std::string& hint) {
        const ReadoutLines shown = lines();
        EXPECT_EQ(shown.line[0], title);
        EXPECT_EQ(shown.line[1], main);
        EXPECT_EQ(shown.line[2], hint + "        F1    Controls");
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
    // Places on board are given in the hall's own coordinates and turned into world ones by its
    // present pose. They must be computed anew after the hall has moved or turned.
    journey.playerPos = hallToWorld(journey, vimanaPoseFrame(journey), {0.9, 2.7, 6.4});
    EXPECT_TRUE(lines().line[1].starts_with("E    Take the helm")) << "beside the seat";
    standAt({-1467, 1316, -277});
    journey.yaw = 0.35;
    EXPECT_TRUE(lines().line[1].starts_with("Stranded ferry")) << "the stair is behind the walker";

    journey.ferry.mission = Errand::channelRuns;
    standAt(familySpot);
    expectLines("The Empty Seat", "R    Give your only repair coil        K    Keep it and guide them low",
                "I had room and turned them away. With my coil they can fly high in clear air.");
    // With the hall 90 m off its place the offer still stands, but pressing R gives the reason why
    // it cannot be taken up yet.
    journey.shipPos.x += 90;
    EXPECT_TRUE(lines().line[1].starts_with("R    Give your only repair coil"));
    tick({.pressedR = true});
    EXPECT_EQ(lines().line[1], "Land your own vimana in the marked court before handling the line.");

    moorAt(RainHouse);
    // One metre short of the spot, K declines and G turns the walker. Five seconds straight ahead
    // must then end in some zone other than outside, so the direction G gives has to be the true
    // way to the stair.
    standAt(familySpot - Vec3{0, 0, 1});
    tick({.pressedK = true});
    tick({.pressedG = true});
    EXPECT_EQ(lines().line[2], "Return to the stern stair       15 m ahead        F1    Controls");
    hold({.thrustAxis = 1}, 5);
    EXPECT_NE(journey.place, WalkZone::outside) << "G, then W leads aboard";
}

TEST_F(Prompts, TheMapTableExplainsItself) {
    moorAt(RainHouse);
    standAt({-1478.6, 1316, -291.9});
    // The table explains itself to someone who stands by it and looks down. With the pitch back at
    // 0, from the same spot and with the same yaw, the line returns to the ferry.
    journey.yaw = Pi;
    journey.pitch = -0.4;
    expectLines("Rain House", "Blue inlay    Low pass at 765 m       Broken gold    Storm over the saddle",
                "R    Optional bell by the front steps. The ferry waits at the dry wheel.");
    journey.pitch = 0;
    EXPECT_TRUE(lines().line[1].starts_with("Stranded ferry")) << "who looks up goes on with the story";

    standAt(SiteAnchorTable[RainHouse].position + SiteAnchorTable[RainHouse].bellOffset);
    journey.yaw = Pi / 2;
    tick({.pressedR = true});
    expectLines("Rain House", "Wind Steps is calling. A storm is gathering over the saddle.",
                "Map table   4 m right       Take the low pass or shelter below deck.");
}

TEST_F(Prompts, TheFamilyIsHome) {
    moorAt(WindSteps);
    standAt(lampSpot);
    // The same key gives different answers by the state of the errand: a ferry adrift and diverted
    // must first be brought in, while one that has arrived brings the family ashore.
    journey.ferry = {.mission = Errand::adrift, .diverted = true};
    tick(I);
    EXPECT_EQ(lines().line[1], "Caught on the outer line. Bring the ferry in from the brass capstan.");
    journey.ferry = {.mission = Errand::arrived};
    tick(I);
    expectLines("Wind Steps", "Oyla helps her mother ashore. They saved the saplings too.",
                "G    Face the family    I    Take Oyla's wick    They can rest in the lower room.");
    // Seven seconds on, the offer to face the family must still be there. G then has to raise the
    // view above 0.1, since they stand higher than the walker's level gaze.
    hold({}, 7);
    EXPECT_TRUE(lines().line[2].starts_with("G    Face the family")) << "a slow reader sees them, too";
    tick({.pressedG = true});
    EXPECT_GT(journey.pitch, 0.1);
}

// One situation for each composer, with the whole text that it leaves.
TEST_F(Prompts, InTheAir) {
    moorAt(RainHouse);
    journey.landed = false;
    const Vec3 berth = journey.shipPos;
    // Sets place and speed but not the heading, so each expectation below also rests on the
    // heading written last. The walker moves with the hall, as someone at the helm does.
    const auto hintAt = [&](Vec3 offset, Vec3 velocity) {
        journey.shipPos = journey.playerPos = berth + offset;
        journey.shipVel = velocity;
        return lines().line[2];
    };
    EXPECT_EQ(hintAt({0, 10, 0}, {0, -1, 0}),
              "Aligned       Ctrl    Land       Space    Abort and rise        F1    Controls");
    // Pi - 0.25 is about 166 degrees, and the 0.25 left over about 14. The hint offers both turns,
    // since the hall may lie in the berth with its bow either way; with berthAssist set, the short
    // one is named first.
    journey.heading += Pi - 0.25;
    EXPECT_EQ(
        hintAt({0, 10, 0}, {0, -1, 0}),
        "Hold C + Ctrl    166 deg left and land       Add Shift    14 deg right       Space    Abort    "
        "    F1    Controls");
    journey.berthAssist = true;
    EXPECT_EQ(hintAt({0, 10, 0}, {0, -1, 0}),
              "Short turn   14 deg right       C + Ctrl    Land       Space    Abort        F1    Controls");
    journey.berthAssist = false;
    journey.heading = mooringPlaceHeading(RainHouse);
    // The heading is back at that of the berth, bow east along +x. From 30 m short of it and 5 m
    // to the side, the two distances appear as the keys that close them.
    EXPECT_EQ(hintAt({-30, 40, 5}, {12, 0, 0}),
              "Centre     W  30 m    X  5 m       C    Fine control       F    Brake        F1    Controls");
    EXPECT_EQ(
        hintAt({-200, 300, 0}, {60, 0, 0}),
        "Berth   200 m ahead at 1,316 m     amber lamps     Bow east     F    Brake over the circle        "
        "F1    Controls");
    // The berth lies at 1,316 m, so 90 m below it is the 1,226 m of the next check. From there the
    // advice is to climb before going ahead, and the main line warns of the ground in front.
    EXPECT_EQ(
        hintAt({-200, -90, 0}, {60, 0, 0}),
        "Space    Rise above 1,360 m       Berth   200 m ahead at 1,316 m     amber lamps     Bow east      "
        "  F1    Controls");
    EXPECT_EQ(lines().line[1],
              "Ground in 1 s!          Altitude   1226 m          Space    Rise          F    Brake");
    // Called for its effect alone: the same place with the speed reversed must drop the warning,
    // which depends on where the hall is heading and not on how near the cliff is.
    hintAt({-200, -90, 0}, {-60, 0, 0});
    EXPECT_TRUE(lines().line[1].starts_with("60 m/s")) << "away from the cliff";
    EXPECT_EQ(hintAt({-4000, 4000, 0}, {}),
              "J    Hold      Shift + Space    Climb       Ctrl    Descend       F    Brake       V    View  "
              "      F1    Controls");
    journey.shipVel.y = 5;
    EXPECT_EQ(lines().line[0], "Ascent");
    journey.hold = true;
    journey.hull = 60;
    EXPECT_TRUE(lines().line[2].starts_with("Hold set on a weakened frame.")) << lines().line[2];
    journey.hold = false;
    journey.watch = 260;  // stormy: only who comes down is told how
    EXPECT_TRUE(hintAt({-200, 100, 0}, {60, -3, 0}).starts_with("Crosswind"));
    EXPECT_TRUE(hintAt({-200, 100, 0}, {60, 0, 0}).starts_with("Berth"));
    journey.watch = 0;
    // Another goal than the berth below turns the advice from landing to leaving, even though the
    // hall still sinks slowly 40 m above the court it has left.
    journey.stageOverride = FoldCamp;  // just lifted off
    EXPECT_TRUE(hintAt({0, 40, 0}, {0, -0.5, 0})
                    .ends_with("covered bridge       Shift    Boost        F1    Controls"));
    journey.stageOverride = -1;

    // The distance is measured level: 4000 m out and 6000 m up reads as 4.0 km, where the slant
    // would be over 7. The altitude is 1316 + 6000.
    journey.hull = 34;
    EXPECT_TRUE(hintAt({-4000, 6000, 0}, {}).starts_with("Repair before holding      V    View"));
    EXPECT_EQ(lines().line[1],
              "Altitude   7316 m       Vertical   0 m/s       Bearing   90       Rain House    4.0 km ahead");

    // In the seam's pull: away from it, by the keys of the helm.
    journey.hull = 100;
    // The bow still points east and the seam lies 300 m ahead, so backing off with S is the way
    // out.
    journey.shipPos = journey.playerPos = SeamCentre + Vec3{-300, 0, 0};
    EXPECT_EQ(lines().line[0], "In the pull");
    EXPECT_EQ(lines().line[2],
              "S + X + Shift    Power out       Keep moving until the pull fades.        F1    Controls");
}

// The Rain House's court lies on a cliff, and trees stand round that of the Wind Steps. Whoever rises when
// the hint says so, and else goes where it says, gets there.
TEST_F(Prompts, FromBelowTheBerth) {
    struct Case {
        int place;
        double above, side;
    };
    // side is the direction from the berth, in radians, in which the hall starts 105 m out; above
    // is its height over the berth, negative for below. The heading is a quarter turn off, so the
    // hall does not begin by facing its goal.
    for (const Case& c : {Case{RainHouse, -12, 0},
                          {RainHouse, -12, 0.5},
                          {RainHouse, -12, 1},
                          {RainHouse, -12, 1.6},
                          {RainHouse, -12, 2.1},
                          {RainHouse, -12, 2.6},
                          {RainHouse, -12, 3.1},
                          {WindSteps, 10, 3.6}}) {
        const Vec3 berth = mooringPlacePosition(c.place);
        composer = {};
        journey.stageOverride = c.place;
        hoverAt(journey, berth + 105 * directionFromYaw(c.side) + c.above * WorldUp, c.side + Pi / 2);
        const std::string hint = lines().line[2];
        EXPECT_NE(hint.find("Space    Rise above "), std::string::npos) << hint;
        for (const double end = played + 30;
             played < end && horizontalLength(berth - journey.shipPos) > 13;) {
            // The hint is read afresh before each step and obeyed by itself: while it says to rise
            // there is no thrust, otherwise the hall turns to the berth and goes ahead. Thirty
            // seconds must bring it within 13 m without a single contact.
            const bool rises = lines().line[2].find("Space    Rise") != std::string::npos;
            if (!rises) turnTo(berth);
            tick({.thrustAxis = rises ? 0.0 : 1.0, .liftAxis = rises ? 1.0 : 0.0, .heldC = true});
        }
        EXPECT_LE(horizontalLength(berth - journey.shipPos), 13) << c.side;
        EXPECT_EQ(journey.contacts, 0u) << c.side;
    }
}

// Straight on by the needle, and up where the hint says so.
TEST_F(Prompts, NoWayLeadsIntoAHillside) {
    struct Case {
        int from, to;
        bool storm;  // over the way to the second bell
    };
    for (const Case& c : {Case{FoldCamp, ReedBend, false},
                          {ReedBend, FoldCamp, false},
                          {WindSteps, ReedBend, false},
                          {FoldCamp, WindSteps, true},
                          {ReedBend, WindSteps, true}}) {
        const Vec3 target = mooringPlacePosition(c.to);
        composer = {};
        // The flag serves as the number of bells: true becomes 1, which is what brings the storm.
        journey.bellState.bells = c.storm;
        journey.stageOverride = c.to;
        hoverAt(journey, mooringPlacePosition(c.from) + 120 * WorldUp, 0);
        turnTo(target);
        // turnTo aims the view; copying it to the heading lets the flight begin with the bow on
        // the goal and not in a long curve.
        journey.heading = journey.yaw;
        for (const double end = played + 200;
             played < end && horizontalLength(target - journey.shipPos) > 250;) {
            turnTo(target);
            const bool rises = lines().line[2].starts_with("Space    Rise");
            // Unlike the approach to a berth, thrust stays on while rising. The warning therefore
            // has to come early enough for the climb to succeed at full way, within 200 seconds
            // and down to 250 m from the goal.
            tick({.thrustAxis = 1, .liftAxis = rises ? 1.0 : 0.0});
        }
        EXPECT_LE(horizontalLength(target - journey.shipPos), 250) << c.from << " to " << c.to;
        EXPECT_EQ(journey.contacts, 0u) << c.from << " to " << c.to;
    }
}

TEST_F(Prompts, GroundAheadOnlyComesNearer) {
    const Vec3 from = mooringPlacePosition(FoldCamp), way = mooringPlacePosition(WindSteps) - from;
    const Vec3 ahead = directionFromYaw(atan2Exact(way.x, way.z));
    journey.stageOverride = WindSteps;
    double before = 99;
    for (double gone = 500; gone < 900; ++gone) {
        hoverAt(journey, from + gone * ahead + 200 * WorldUp, atan2Exact(way.x, way.z));
        journey.shipVel = 30 * ahead;
        const std::string text = lines().line[1];
        // "Ground in " has ten characters, so the number begins at index 10. A missing warning
        // counts as 99, which means that one which has appeared may not vanish again before the
        // end, metre by metre.
        const double seconds = text.starts_with("Ground in ") ? std::stod(text.substr(10)) : 99;
        EXPECT_LE(seconds, before) << gone;
        before = seconds;
    }
    EXPECT_LT(before, 3);
}

TEST_F(Prompts, AwayFromWhatStruck) {
    struct Case {
        const char* name;
        Vec3 from;
        double towards;
    };
    constexpr double courierRests = 90;  // at the Rain House
    // The last value is the yaw that leads into the obstacle: -Pi / 2 goes towards -x, Pi towards
    // -z.
    for (const Case& c : {Case{"rock", mooringPlacePosition(RainHouse) + Vec3{105, -12, 0}, -Pi / 2},
                          {"falls", {1132, 392, -1300}, -Pi / 2},
                          {"moored boat", mooringPoint(RainHouse) + Vec3{0, 2, 19}, Pi}})
        for (const bool astern : {false, true}) {
            // Time runs on during the flights, so the watch is set again for each start; otherwise
            // the boat might have left. For the stern the heading turns by Pi and the thrust is
            // reversed, so the hall travels the same way and strikes with its other end.
            journey.watch = courierRests;
            hoverAt(journey, c.from, astern ? c.towards + Pi : c.towards);
            // A positive contactCooldown tells that something was struck. The key must then lead
            // back along the way just flown: S after the bow has hit, W after the stern.
            for (const double end = played + 30; played < end && journey.contactCooldown <= 0;)
                tick({.thrustAxis = astern ? -1.0 : 1.0, .heldC = true});
            const std::string hint = lines().line[2];
            EXPECT_NE(hint.find(astern ? "W    Back away" : "S    Back away"), std::string::npos)
                << c.name << ": " << hint;
            hold({}, 1);
        }
}

// Whoever presses the keys of the hint gets out of the seam's pull.
TEST_F(Prompts, OutOfThePull) {
    int places = 0, escaped = 0;
    // Three heights, eight sides and three distances make 72 starts. The heading differs for each,
    // as places counts up and is multiplied by 0.7. Hull and emergency are reset so that the
    // strain of one start does not weigh on the next.
    for (const double height : {-250.0, 0.0, 250.0})
        for (int side = 0; side < 8; ++side)
            for (const double distance : {150.0, 260.0, 350.0}) {
                journey.hull = 100;
                journey.emergency = false;
                journey.emergencyTimer = 0;
                hoverAt(journey, SeamCentre + height * seamAxis + distance * ringDirection(side, 8),
                        0.7 * places++);
                for (const double end = played + 7; played < end;) {
                    const std::string hint = lines().line[2];
                    // A title that ends in neither pull nor strain means the hall is out. Seven
                    // seconds without that count as a failure, and one start in the whole set may
                    // fail.
                    if (!lines().line[0].ends_with("pull") && !lines().line[0].ends_with("strain")) {
                        ++escaped;
                        break;
                    }
                    // The hint is read as keys: in "S + X + Shift" the first character gives
                    // thrust and the one at index 4 the sideways key. Shift is held just when it
                    // is named, so a change in this wording must be followed here.
                    tick({.thrustAxis = hint[0] == 'W' ? 1.0 : -1.0,
                          .strafeAxis = hint.substr(4, 1) == "X" ? 1.0 : -1.0,
                          .heldShift = hint.find("+ Shift") != std::string::npos});
                }
            }
    EXPECT_GE(escaped, places - 1) << "of " << places;
}

TEST_F(Prompts, TheEscortIsToldOfTheHighPass) {
    moorAt(RainHouse);
    journey.landed = false;
    journey.ferry.mission = Errand::crossing;
    journey.shipVel = {-100, 0, 0};
    // Leaves the speed alone, so the hall goes on at 100 m/s towards -x. At -2500 there are 470 m
    // left to brake, which puts the limit at -2970, where the next check finds the pass committed.
    const auto hintAt = [&](double x) {
        journey.shipPos = journey.playerPos = {x, 1500, -700};
        return lines().line[2];
    };
    EXPECT_TRUE(hintAt(-1800).ends_with("    Tears sail    F    Brake    Hold L   Ferry")) << hintAt(-1800);
    EXPECT_TRUE(hintAt(-2500).starts_with("High tears sail. Last 470 m to brake.")) << hintAt(-2500);
    EXPECT_TRUE(hintAt(-2970).starts_with("High pass committed. Watch their sail.")) << hintAt(-2970);
    journey.shipPos = journey.playerPos = mooringPlacePosition(RainHouse) + Vec3{0, 90, 0};
    EXPECT_NE(lines().line[2].find("past the edge, then down"), std::string::npos) << lines().line[2];
    journey.shipVel = {};
    journey.hull = 20;
    EXPECT_TRUE(lines().line[2].starts_with("Teal")) << "no room for more: " << lines().line[2];
    journey.hull = 100;
    journey.shipVel = {-100, 0, 0};
    journey.stageOverride = FoldCamp;  // who flies elsewhere hears of nothing but the last chance
    EXPECT_TRUE(hintAt(-2500).starts_with("High tears sail."));
    EXPECT_FALSE(hintAt(-1800).ends_with("L   Ferry"));
}

TEST_F(Prompts, HoveringChangesNoText) {
    for (const Vec3 offset : {Vec3{3, 8, 0}, Vec3{40, 30, 5}}) {
        moorAt(WindSteps);
        journey.ferry.mission = Errand::done;
        journey.watch = 240;  // gusts
        const Vec3 place = journey.shipPos + offset;
        // Here offset.y is the height above the ground under the hall, not above the berth. The
        // second offset would otherwise hang at an unknown height over the slope.
        hoverAt(journey, {place.x, topSurfaceHeightAt(place) + offset.y, place.z}, 2);
        hold({}, 1);
        // After a second to settle, the title is the measure: it must stay the same through forty
        // seconds of gusts. The other lines are not compared.
        const std::string title = lines().line[0];
        for (int second = 0; second < 40; ++second) {
            hold({}, 1);
            ASSERT_EQ(lines().line[0], title) << second;
        }
    }
}

TEST_F(Prompts, AHallAtRestNeedsNoBrake) {
    for (const bool struck : {false, true}) {
        hoverAt(journey, mooringPlacePosition(RainHouse) + Vec3{10, 20, 0}, 0);
        journey.shipVel = {20, 0, 0};
        // The flag becomes 0 or 1. By the second readout the cooldown is 0 in both rounds, so what
        // keeps the brake hint after a strike is the first readout, 0.1 s earlier. Three more
        // seconds on the watch let that fade before the next round.
        journey.contactCooldown = struck;
        EXPECT_TRUE(lines().hint().starts_with("F    Brake "));
        journey.shipVel = {};
        journey.contactCooldown = 0;
        journey.watch += 0.1;
        EXPECT_EQ(lines().hint().starts_with("F    Brake "), struck) << "there it leads away";
        journey.watch += 3;
    }
}

TEST_F(Prompts, LampInStillAir) {
    journey.lamp = LampStage::onLookout;
    hoverAt(journey, {0, 14500, 0}, 0);
    EXPECT_TRUE(lines().line[1].ends_with("J    Set hold")) << lines().line[1];
    journey.hold = true;
    EXPECT_EQ(lines().line[1], "14500 m      E    Leave the helm. Take the left stair up to the red posts.");

    journey.hold = false;
    journey.ferry.mission = Errand::done;
    // The number of bells rung is also the index of the place that comes next, and one less is the
    // place just served. So the lamp must wait at moorAt(bells) and may speak at moorAt(bells -
    // 1).
    for (const int bells : {1, 2, 3}) {
        journey.bellState = {.bells = bells, .rested = true};
        moorAt(bells);
        EXPECT_FALSE(lines().main().starts_with("Oyla's lamp")) << "what awaits there comes first";
        moorAt(bells - 1);
        EXPECT_TRUE(lines().main().starts_with("Oyla's lamp"));
    }
    moorAt(ReedBend);
    tick();
    EXPECT_TRUE(lines().main().starts_with("Three bells.   "));
    // The news of the third bell has the line for a while. Six seconds later it must have made
    // room for the lamp.
    hold({}, 6);
    EXPECT_TRUE(lines().main().starts_with("Oyla's lamp")) << "it is all that is left to do";
    journey.bellState = {};
    journey.watch = 60;  // no courier passes
    EXPECT_TRUE(lines().main().starts_with("Home."));
    EXPECT_TRUE(lines().hint().starts_with("Oyla's lamp"));
}

// From wherever one stands before the gap, and whichever way one looks: the keys of the hint, and the posts
// are caught. When the lamp is lit nobody is sent there any more.
TEST_F(Prompts, ToTheRedPostsByTheHint) {
    journey.lamp = LampStage::onLookout;
    // Five spots on the lookout, in the hall's coordinates, and twelve directions of view from 0
    // to 5.5 radians make 60 starts. The brace is set back to 0, as the round before has raised
    // it.
    for (const auto& [x, z] : {std::pair{-2.5, -3.8}, {-1.0, -3.8}, {1.0, -3.8}, {-2.5, -5.0}, {-2.5, -2.9}})
        for (double turn = 0; turn < 6; turn += 0.5) {
            hoverAt(journey, {0, 14500, 0}, 0);
            journey.hold = true;
            journey.aboard = false;
            journey.brace = 0;
            journey.place = WalkZone::lookout;
            journey.playerPos = hallToWorld(journey, vimanaPoseFrame(journey), {x, 5.5, z});
            journey.yaw = turn;
            // The main line begins with the key to press, read again after each tick because the
            // right key changes with the place. Sixty ticks bound the walk if the line never goes
            // away.
            for (int i = 0; i < 60 && lines().main().ends_with("to line up with the gap."); ++i) {
                const char key = lines().main()[0];
                tick({.thrustAxis = 1.0 * (key == 'W') - (key == 'S'),
                      .strafeAxis = 1.0 * (key == 'D') - (key == 'A')});
            }
            if (lines().hint().starts_with("G ")) tick({.pressedG = true});
            // Read after G, since that turns the view and with it the side on which the posts lie.
            // A hint that names neither D nor A leaves side at 0, and the check of the brace then
            // fails with the text shown.
            const std::string hint = lines().hint();
            const double side = hint.starts_with("Hold C + D") ? 1 : hint.starts_with("Hold C + A") ? -1 : 0;
            hold({.strafeAxis = side, .heldC = true}, 4);
            EXPECT_GT(journey.brace, 0.9) << x << ' ' << z << ' ' << turn << ": " << hint;
        }
    journey.lamp = LampStage::burning;
    hold({}, 1);
    EXPECT_TRUE(lines().hint().starts_with("G    Face aft, then A to the stair")) << lines().hint();
}

// Who has a coil needs no advice how to get one, and a bell that was rung is no more to be rung.
TEST_F(Prompts, OfWhatIsLeftToDo) {
    moorAt(FoldCamp);
    standAt(RainWheelDrum + Vec3{0, 0, -1.5});
    EXPECT_TRUE(lines().hint().starts_with("Blue bench for repairs       Back to the hall"))
        << lines().hint();
    // Two bells rung and a full rest make the third bell the next task, so the hint passes from
    // the bench to the bell.
    journey.bellState = {.bells = 2, .rested = true};
    EXPECT_TRUE(lines().hint().starts_with("Bell    ")) << lines().hint();
    standAt(SiteAnchorTable[FoldCamp].position + SiteAnchorTable[FoldCamp].bellOffset);
    tick({.pressedR = true});
    EXPECT_EQ(lines().main(), "Three bells. Wind refilled for the way home.");
    // The note stays the same but its text looks at the stores: without a spare coil it adds where
    // to wind one.
    journey.spare = false;
    EXPECT_EQ(lines().main(), "Three bells. Wind refilled. Wind a spare at the copper drum after rain.");

    moorAt(RainHouse);
    for (const int rung : {0, 1}) {
        journey.bellState = {.bells = rung};
        EXPECT_EQ(lines().hint().find("Optional bell") == std::string::npos, rung == 1) << lines().hint();
    }
}

TEST_F(Prompts, ATreeInTheWayIsNoPost) {
    // Starts 4 m off on the -x side, faces +x and walks against the obstacle. The answer is
    // whether the line speaks of roots, which is right for a tree and wrong for what stands at the
    // Rain House.
    const auto walkAgainst = [&](Vec3 obstacle) {
        standAt(obstacle - Vec3{4, 0, 0});
        journey.yaw = Pi / 2;
        hold({.thrustAxis = 1}, 1.5);
        return lines().line[1] == "Heavy roots block this step.";
    };
    moorAt(FoldCamp);
    const GreatTreeRecord& tree = greatTreeTable()[0];
    EXPECT_TRUE(walkAgainst({tree.x, 0, tree.z})) << lines().line[1];
    // Gives the note time to go, so that the roots of the tree are not read as the answer to the
    // second obstacle.
    hold({}, 2);
    EXPECT_FALSE(walkAgainst(SiteAnchorTable[RainHouse].position + Vec3{-31, 0, 2}));
}

TEST_F(Prompts, TheRopeLetGo) {
    moorAt(RainHouse);
    journey.ferry.mission = Errand::asked;
    standAt(ropeSpot + Vec3{0, 0, 1});
    tick(I);
    EXPECT_EQ(journey.ferry.mission, Errand::pulling);
    journey.yaw = 0;
    hold({.thrustAxis = 1}, 0.7);
    tick(I);
    EXPECT_EQ(lines().line[1], "The grate slid back. Take the rope again and pull along the channel.");
}

TEST_F(Prompts, BelowDeck) {
    moorAt(RainHouse);
    journey.aboard = false;
    journey.place = WalkZone::lowerRoom;
    // The turn is counted from the hall's heading, so 0 faces the bow and Pi aft, however the hall
    // lies at its berth. The way to the stair is worded for that view.
    const auto stand = [&](double x, double z, double turn) {
        journey.playerPos = hallToWorld(journey, vimanaPoseFrame(journey), {x, 0.46, z});
        journey.yaw = journey.heading + turn;
        return lines().line[2];
    };
    EXPECT_EQ(
        stand(-2.4, -4.9, 0),
        "T    Close shutters       W past bed, D to stair, W up       G    Face aft        F1    Controls");
    EXPECT_EQ(stand(2, -3.4, Pi / 2),
              "T    Close shutters       G    Face aft, then D to stair, S up        F1    Controls");
    EXPECT_EQ(lines().line[1], "Blue bench        Frame sound");
    journey.hull = 40;
    EXPECT_EQ(lines().line[1], "I    Fit coil to 100%       K    Keep coil and bind to 58% in 83 s");
    journey.emergency = true;
    stand(-2, -3.4, 0);
    EXPECT_EQ(lines().line[1], "Red locker        Your coil fits the blue bench");
    journey.emergency = false;
    journey.shut = true;
    journey.shutters = 1;
    stand(0, -4.4, Pi);
    tick(I);
    EXPECT_EQ(lines().line[1], "N    Sleep until the next watch") << "I at the bed";
    // Ends the note by hand, so that the standing text of the room beneath it can be read.
    journey.noteSeconds = 0;
    EXPECT_EQ(lines().line[0], "Shelter");
    EXPECT_EQ(lines().line[1], "N    Sleep until Night      Watch advances 224 s");

    // At 0.3 the wind is too low for a bell. Rest must refill it, after which the title and the
    // lamps name the next goal.
    journey.bellState = {.bells = 1, .wind = 0.3};
    tick({.pressedR = true});
    hold({}, 5);
    expectLines("Clear sky", "Wind restored       The jade lamps are lit at Wind Steps",
                "Retrace the stair to the helm.");
}

TEST_F(Prompts, FromAHallInTheAirNobodyIsSentAshore) {
    moorAt(RainHouse);
    changeSeat();
    journey.playerPos = hallToWorld(journey, vimanaPoseFrame(journey), {0, 2.7, 0});
    EXPECT_TRUE(lines().hint().starts_with("Walk down the stern stair.")) << lines().hint();
    // Walking down the stair makes sense only at a berth. The same spot on deck in a hall that
    // holds in the air must give plain walking keys.
    journey.landed = false;
    journey.hold = true;
    EXPECT_TRUE(lines().hint().starts_with("WASD    Walk")) << lines().hint();
}

// What a refusal answers depends on where the player reads it.
TEST_F(Prompts, NotesKnowThePlace) {
    EXPECT_STREQ(noteText(Note::tooNearSeamToHold),
                 "Too close to hold. Move over 125 m from the seam before trying again.");
    // These values have no text of their own and must yield an empty string, not a null pointer or
    // another note's words.
    for (const unsigned silent : {0, 7, 32, 33, 34, 46}) EXPECT_STREQ(noteText(Note{silent}), "");
    std::set<std::string> texts;
    // Goes through the values by number up to tooSteep. The silent ones share the empty string,
    // which the set counts once, so 42 stands for 41 real texts. A note with a new text changes
    // this figure.
    for (Note note{}; note <= Note::tooSteep; note = Note{unsigned(note) + 1}) texts.insert(noteText(note));
    EXPECT_EQ(texts.size(), 42u) << "one for each";

    moorAt(RainHouse);
    // One refusal, read in two places: from the helm it names the way to the side stair, on deck
    // the stair beside the helm. The text is made when it is read, not when the key is pressed.
    tick({.pressedT = true});
    EXPECT_EQ(lines().line[1], "Side stair   5 m back right     Step into the room before pulling T.");
    journey.aboard = false;
    journey.place = WalkZone::deck;
    EXPECT_EQ(lines().line[1], "Pull the blinds from inside the lower room. Take the stair beside the helm.");
    showNote(journey, Note::tooFarFromBed, 3);
    EXPECT_EQ(lines().line[1], "Stand by the middle of the bed below deck");
    // The seed is global to the program, so it has to be put back below before any later case asks
    // for the Fold Camp.
    WorldSeed = 42;  // without the Fold Camp, where coils are wound
    journey.spare = journey.stored = false;
    showNote(journey, Note::noCoil, 3);
    EXPECT_EQ(lines().line[1], "Empty.");
    showNote(journey, Note::ropeMendsNoFurther, 3);
    EXPECT_EQ(lines().line[1], "Rope cannot mend more.");
    WorldSeed = DefaultSeed;
    // The note about the rope still has time left, yet the slipped silk takes the line from it.
    journey.drop = true;
    EXPECT_EQ(lines().line[1], "The silk has slipped from its footing") << "goes before all else";
}

TEST_F(Prompts, BellsAtTheHelm) {
    journey.bellState = {.bells = 3, .rested = true, .home = true};
    journey.aboard = true;
    EXPECT_EQ(lines().line[1], "Three bells heard. You are back at the river.");
    journey.ferry.mission = Errand::done;
    journey.watch = 60;  // no courier passes
    EXPECT_EQ(lines().line[1],
              "Three bells.   Two seats filled. You led five trees safely through the spray.");
    EXPECT_TRUE(lines().line[2].ends_with(" s    B    Fly on        F1    Controls")) << lines().line[2];
    journey.ferry.mission = Errand::unmet;

    // Off the hall and without the ferry's story, the same three bells give the closing words for
    // a walker.
    standAt(journey.shipPos + Vec3{30, 0, 0});
    EXPECT_EQ(lines().line[1], "Three bells heard. The valley is yours to explore.");

    moorAt(WindSteps);
    journey.bellState = {.bells = 1, .wind = 0.4};
    EXPECT_EQ(lines().line[1], "Wind  40%       E    Leave the helm and rest below deck");
    standAt(SiteAnchorTable[WindSteps].position + SiteAnchorTable[WindSteps].bellOffset);
    EXPECT_EQ(lines().line[1], "The bell needs 46% wind. Shelter by the daybed below deck.");
    // The limit itself is enough: 0.40 is refused with the figure of 46%, and exactly 0.46 offers
    // the bell.
    journey.bellState.wind = 0.46;
    EXPECT_EQ(lines().line[1], "R    Ring the bell       Open the river route");
}

TEST(Overlay, AdapterSizesAndSpeed) {
    // The values go in by position: scene, clouds and display sizes first, then the adapter's
    // name. Its 47 letters are cut to 43 and three dots. The 169 is in tenths of a millisecond and
    // reads as 16.9 ms.
    PerformanceFigures figures{1920,       1080, 960, 540, 3840, 2160, std::string(47, 'x'),
                               "Balanced", 61,   60,  169, 2};
    ReadoutLines shown = buildPerformanceOverlay(figures, "");
    EXPECT_EQ(shown.line[0], "Display   61 C");
    EXPECT_EQ(shown.line[1],
              std::string(43, 'x') + "...      Scene  1920 x 1080      Display  3840 x 2160    Scaled");
    EXPECT_TRUE(shown.line[2].starts_with("Clouds / river  960 x 540      F2  Balanced"));
    EXPECT_EQ(shown.line[3], "Balanced   Sync 2");
    EXPECT_EQ(shown.line[4], "60 fps    p95 16.9 ms");
    // Zero means not measured: the temperature drops out of the title, and the last line shows the
    // scene's size in place of the speed. A status text takes the place of the F2 part.
    figures.temperature = figures.p95 = 0;
    shown = buildPerformanceOverlay(figures, "Saved");
    EXPECT_EQ(shown.line[0], "Display");
    EXPECT_EQ(shown.line[2], "Clouds / river  960 x 540      Saved");
    EXPECT_EQ(shown.line[4], "1920 x 1080");
}

}  // namespace
