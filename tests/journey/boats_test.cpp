/*
 * Checks where the ferry and the two timetable boats are at given moments, against recorded points
 * and against limits on how far they may move in a short step. The poses are asked for by time
 * alone, without playing the journey, so any moment can be tested by itself. The track functions
 * give the bare route, while the timetable adds the day's hours and the wind.
 */
#include "journey/boats.h"

#include <gtest/gtest.h>

#include "foundation/maths.h"
#include "world/layout/errand_spots.h"
#include "world/layout/sites.h"

namespace {

void expectAt(Vec3 place, Vec3 expected, const char* what) {
    // The expected points are rounded to three decimals, which alone can put them 0.0009 away.
    EXPECT_LT(vectorLength(place - expected), 1.5e-3)
        << what << ": " << place.x << " " << place.y << " " << place.z;
}

TEST(Tracks, TheFerryOnItsWay) {
    expectAt(ferryRoutePoint(0, true, false), StageAnchors[0], "stranded");
    expectAt(ferryRoutePoint(3.5, true, false), {-1494.197, 1433.574, -312.785}, "lifting off");
    expectAt(ferryRoutePoint(40, true, false), {-4965.384, 744.208, -1176.687}, "coming in");
    // The same moment as the line before, but with other flags the ferry hangs at a fixed spot
    // instead of coming in.
    expectAt(ferryRoutePoint(40, false, true), stageSpotB5, "stuck");
    expectAt(ferryRoutePoint(60, false, false), StageAnchors[1], "moored");
}

TEST(Boats, TheDaysTimetable) {
    // Boat 0 leaves Reed Bend at 25 s, boat 1 leaves the Wind Steps at 134 s.
    const BoatPose first = moverTimetablePosition(0, 25 + 25), second = moverTimetablePosition(1, 134 + 20);
    EXPECT_EQ(first.tripPhase, UnderWay);
    EXPECT_EQ(first.toPlace, RainHouse);
    EXPECT_EQ(second.fromPlace, WindSteps);
    expectAt(vesselTrackPoint(0, 25), {1377.124, 607.798, -1037.167}, "boat 0");
    expectAt(vesselTrackPoint(1, 20), {-4065.481, 783.765, -2279.032}, "boat 1");
    EXPECT_LT(horizontalLength(first.position - vesselTrackPoint(0, 25)), 12) << "but for the wind";

    const BoatPose night = moverTimetablePosition(0, 20);
    EXPECT_EQ(night.tripPhase, Moored) << "at rest after the last trip of the day before";
    expectAt(night.position, mooringPoint(ReedBend), "at rest");
    // A moored boat is not found, even at its own berth. One under way is.
    EXPECT_EQ(moverNearPoint(mooringPoint(ReedBend), 20), -1);
    EXPECT_EQ(moverNearPoint(first.position, 50), 0);
}

TEST(Boats, ClimbOverTheHall) {
    // The first call sets the hall far above, which gives the undisturbed track. With the hall
    // right on that point, the boat passes 17.6 higher.
    const Vec3 track = scheduledMoverPose(0, 50, {0, 9000, 0}).position;
    EXPECT_NEAR(scheduledMoverPose(0, 50, track).position.y - track.y, 17.6, 1e-9);
}

// No jump from one moment to the next, over a whole day with its storms.
TEST(Boats, MoveSmoothly) {
    for (const int boat : {0, 1}) {
        BoatPose before = moverTimetablePosition(boat, 0);
        for (double time = 0.05; time < 1440; time += 0.05) {
            const BoatPose now = moverTimetablePosition(boat, time);
            EXPECT_LT(vectorLength(now.position - before.position), 11) << boat << " at " << time;
            // The remainder brings the difference into -Pi to Pi, so a heading that passes from Pi
            // to -Pi doesn't look like a full turn.
            EXPECT_LT(std::abs(std::remainder(now.heading - before.heading, 2 * Pi)), 0.2)
                << boat << " at " << time;
            before = now;
        }
    }
}

TEST(Boats, WaitForTheCourier) {
    EXPECT_DOUBLE_EQ(courierScheduleWindow(RainHouse, 100), 450);
    EXPECT_DOUBLE_EQ(courierScheduleWindow(ReedBend, 700), 45);
}

}  // namespace
