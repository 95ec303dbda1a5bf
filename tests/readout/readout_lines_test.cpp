/*
 * Checks the words of the readout: how distances, directions and turns become text, and which
 * lines buildReadoutLines gives for a journey. The fixture keeps one composer and one journey for
 * the length of a test, so held texts and a finished landing survey pass from one call to the
 * next. A test changes the journey, asks for lines and compares them by index; journey.watch must
 * move on for a held text to run out.
 */
#include <gtest/gtest.h>

#include "foundation/maths.h"
#include "readout/readout.h"
#include "readout/wording.h"
#include "world/surface/surface.h"
#include "world/weather/seam.h"

namespace {

// Near a kilometre the figure goes in steps of 5 m, so 997.4 m reads as 995 m. 2e9 m would be two
// million kilometres, but the text stops at one million.
TEST(Wording, Distances) {
    for (const auto& [metres, text] : {std::pair{99.4, "99 m"},
                                       {99.6, "100 m"},
                                       {997.4, "995 m"},
                                       {1000.0, "1.0 km"},
                                       {15040.0, "15.0 km"},
                                       {2e9, "1000000.0 km"}})
        EXPECT_EQ(distanceText(metres), text);
}

TEST(Wording, Directions) {
    struct Case {
        double degrees;
        const char *fine, *coarse;
    };
    for (const Case& c : {Case{3, "ahead", "ahead"},
                          {-12, "left 12 deg", "ahead"},
                          {35, "right 35 deg", "right"},
                          {-120, "left 120 deg", "back left"},
                          {169, "behind", "behind"}}) {
        // The viewer looks along yaw 1 and not 0, so an answer that forgot to subtract the
        // viewer's yaw would fail here.
        const Vec3 offset = 40 * directionFromYaw(1 + c.degrees * 3.141592653589793 / 180);
        EXPECT_EQ(relativeDirectionWords(offset, 1, false), c.fine);
        EXPECT_EQ(relativeDirectionWords(offset, 1, true), c.coarse);
    }
    EXPECT_EQ(turnText(0.02), "straight in");
    EXPECT_EQ(turnText(-0.2), "11 deg left");
}

struct Readout : testing::Test {
    ReadoutComposer composer;
    JourneyState journey;

    Readout() { resetJourneyAtStart(journey); }
    void hover(double height) {
        const Vec3 place = journey.shipPos;
        // The height counts from the top surface under the ship, so hover(3) gives a clearance of
        // 3.0 m whatever the ground's altitude is.
        hoverAt(journey, {place.x, topSurfaceHeightAt(place) + height, place.z}, journey.heading);
    }
    ReadoutLines lines(const std::string& status = "", bool help = false, bool hidden = false) {
        return buildReadoutLines(composer, journey, 1920, 1080, status, help, hidden);
    }
};

TEST_F(Readout, HoveringOverTheLandingSpot) {
    hover(3);
    journey.shipVel.x = 0.3;
    // -0.05 rad is -2.9 degrees, which the bearing shows as 357.
    journey.heading = -0.05;
    const ReadoutLines shown = lines();
    EXPECT_EQ(shown.line[0], "Approach");
    EXPECT_EQ(shown.line[1],
              "0.3 m/s         Clearance   3.0 m         Altitude   126 m         Vertical   0.0 m/s"
              "         Bearing   357");
    EXPECT_TRUE(shown.line[2].starts_with("Dry footing below")) << shown.line[2];
    EXPECT_EQ(lines("", true).line[3], "Balanced") << "beside the help";
    EXPECT_EQ(lines("", true).line[4], "1920 x 1080");
    lines();
    // Four calls of lines() lie behind this count, all with the ship over the same spot.
    EXPECT_EQ(composer.landingSurveys, 1u) << "one survey a spot";
}

TEST_F(Readout, InFlightTextsStayForTwoSeconds) {
    hover(200);
    const std::string calm = lines().line[0];
    struct Moment {
        double watch, contact;
        const char* title;
    };
    // Contact comes at 10.5, still stands at 12.4 after 1.9 s and has gone at 12.6 after 2.1 s. At
    // 12.7 it returns at once, although the calm title has stood for only 0.1 s.
    for (const Moment& m : {Moment{10, 0, calm.c_str()},
                            {10.5, 0.1, "Contact"},
                            {12.4, 0, "Contact"},
                            {12.6, 0, calm.c_str()},
                            {12.7, 0.1, "Contact"}}) {
        journey.watch = m.watch;
        journey.contactCooldown = m.contact;
        EXPECT_EQ(lines().line[0], m.title) << m.watch;
    }
}

TEST_F(Readout, WarningsWaitForNoText) {
    hover(100);
    journey.watch = 260;  // stormy
    journey.shipVel = {60, 0, 0};
    EXPECT_FALSE(lines().line[2].starts_with("Crosswind"));
    // Only 0.1 s passes, far less than the time a title is held, so the warning has to push the
    // former hint aside.
    journey.watch += 0.1;
    journey.shipVel.y = -3;
    EXPECT_TRUE(lines().line[2].starts_with("Crosswind")) << lines().line[2];

    hoverAt(journey, SeamCentre + Vec3{1000, 0, 0}, Pi / 2);
    EXPECT_EQ(lines().line[2].find("North Shelf"), std::string::npos);
    journey.watch += 0.1;
    journey.heading = -Pi / 2;
    EXPECT_TRUE(lines().line[2].starts_with("F  Brake    North Shelf")) << lines().line[2];
}

TEST_F(Readout, QuietUnlessThereIsSomethingToSay) {
    EXPECT_TRUE(lines("", false, true).quiet);
    EXPECT_EQ(lines("", false, true).line[1], "");
    EXPECT_EQ(lines("Journey saved", false, true).line[1], "Journey saved");
    journey.noteSeconds = 1;
    EXPECT_FALSE(lines("", false, true).quiet);
    journey.noteSeconds = 0;
    hover(0);
    journey.shipPos = journey.playerPos = {613, 1773, -800};  // in sight of the seam
    EXPECT_FALSE(lines("", false, true).quiet);
}

TEST_F(Readout, MessagesAndPlaces) {
    EXPECT_EQ(lines("Journey saved", true).line[1], "Journey saved") << "also over the help";
    hover(100);
    journey.ferry.mission = Errand::crossing;
    // In flight the message shrinks to one word in front of the figures instead of taking their
    // place.
    EXPECT_TRUE(lines("Journey saved").line[1].starts_with("Saved    0.0 m/s"));

    resetJourneyAtStart(journey);
    journey.playerPos.x -= 300;  // out of the story's sight
    EXPECT_EQ(lines().line[0], "On foot");
    EXPECT_TRUE(lines().line[2].starts_with("Vimana   ")) << lines().line[2];
}

}  // namespace
