/*
 * Checks where the camera stands and looks for a given journey: on foot, in the pilot's seat,
 * chasing the hall and over the player's shoulder. Most tests set up a JourneyState by hand, call
 * computeViewPose and compare the eye with the ground, the water, the walls or the player's head.
 * Two tests run over many ticks, because followHallPace and steadyShoulderArm carry a state from
 * tick to tick. Sweeps over height, pitch and yaw look for single poses in which the eye would end
 * up inside something.
 */
#include "camera/view_pose.h"

#include <gtest/gtest.h>

#include "camera/clearance.h"
#include "foundation/maths.h"
#include "journey/errand.h"
#include "journey/hall_zones.h"
#include "journey/whereabouts.h"
#include "vimana/hall.h"
#include "world/layout/sites.h"
#include "world/surface/surface.h"

namespace {

// The journey at its start, with the hall lifted to the given height above the surface below it.
// Place and heading stay those of the start.
JourneyState hovering(double height) {
    JourneyState journey;
    resetJourneyAtStart(journey);
    const Vec3 place = journey.shipPos;
    hoverAt(journey, {place.x, topSurfaceHeightAt(place) + height, place.z}, journey.heading);
    return journey;
}

TEST(CameraArm, FreeAirAndWalls) {
    const Vec3 sky{0, 3000, 3000};
    // The result is the free part of the way from the first point to the second: 1 for all of it,
    // 0 for none.
    EXPECT_EQ(probeCameraArm(sky, sky + Vec3{0, 0, 40}, false), 1);
    // Against the long wall of the Rain House, from the south.
    const Vec3 hall = SiteAnchorTable[RainHouse].position;
    const Vec3 from = hall + Vec3{-41, 2.5, -9.12}, to = from + Vec3{0, 0, 5.64};
    const double reached = probeCameraArm(from, to, false);
    // The way runs 5.64 m from z = -9.12 and meets the wall halfway, at -6.30. The camera stops
    // 0.087 m short of it, so the result is about 0.485. The start at z = -6 below lies beyond
    // that face, within the wall.
    EXPECT_NEAR(reached, 0.5 - 0.087 / 5.64, 1e-9);
    EXPECT_EQ(probeCameraArm(hall + Vec3{-41, 2.5, -6}, to, false), 0) << "begins in the wall";
}

TEST(ViewPose, EyesRollAndWidth) {
    JourneyState journey;
    resetJourneyAtStart(journey);
    const CameraPose onFoot = computeViewPose(journey);
    EXPECT_EQ(onFoot.eye, journey.playerPos + 1.6 * WorldUp);
    EXPECT_EQ(onFoot.fov, 1.045);

    journey = hovering(300);
    journey.pilot = true;
    EXPECT_EQ(computeViewPose(journey).roll, 0);
    journey.bank = 0.4;
    // The pilot's view takes over nearly all of the bank, the view from behind less than half: 0.4
    // rad become 0.375 and 0.159.
    EXPECT_NEAR(computeViewPose(journey).roll, 0.937 * 0.4, 1e-12);
    journey.pilot = false;
    EXPECT_NEAR(computeViewPose(journey).roll, 0.397 * 0.4, 1e-12);
}

TEST(ViewPose, TheChaseCameraStaysAboveTheGroundAndSeesTheHall) {
    for (const double height : {0.02, 0.5, 3.0, 12.0, 40.0, 90.0, 200.0})
        for (const double pitch : {-1.2, -0.4, 0.0, 0.21, 1.0})
            for (const double orbit : {-2.0, 0.0, 1.0, 3.0}) {
                JourneyState journey = hovering(height);
                journey.pitch = pitch;
                journey.orbit = orbit;
                const CameraPose pose = computeViewPose(journey);
                // Measured at the eye's own place, not at the hall's, because the ground under the
                // camera may be higher.
                EXPECT_GT(pose.eye.y, topSurfaceHeightAt(pose.eye) + 0.19)
                    << height << " m, pitch " << pitch << ", orbit " << orbit;
                EXPECT_NEAR(vectorLength(pose.dir), 1, 1e-12);
            }
}

// From full flight to a standstill just above the ground, within one tick.
TEST(ViewPose, TheChaseCameraGlidesAfterACrash) {
    JourneyState journey = hovering(200);
    journey.shipVel = 150 * directionFromYaw(journey.heading);
    HallPace pace;
    // A single tick of 100 s lets the pace settle at full speed. The next check shows it: the pose
    // with pace and the one without then agree.
    followHallPace(pace, journey, 100);
    // Taken relative to the hall, so the fall of 190 m below does not count as a movement of the
    // camera. Journey and pace are captured by reference, so each call sees their present state.
    const auto eyeFromHall = [&] { return computeViewPose(journey, pace).eye - journey.shipPos; };
    EXPECT_LT(vectorLength(computeViewPose(journey).eye - journey.shipPos - eyeFromHall()), 1e-9);

    Vec3 eye = eyeFromHall();
    journey.shipVel = {};
    journey.shipPos.y -= 190;
    double longest = 0;
    for (int tick = 0; tick < 360; ++tick) {
        followHallPace(pace, journey, 1.0 / 60);
        const Vec3 next = eyeFromHall();
        // Stopping shortens the camera's distance in the pose without pace at once. With pace the
        // change is spread over the ticks, and no single one may move the eye by 1.5 m.
        longest = std::max(longest, vectorLength(next - eye));
        eye = next;
    }
    EXPECT_LT(longest, 1.5);
    // After 360 ticks, which are 6 s, the glide must have arrived where the pose without pace
    // already is.
    EXPECT_LT(vectorLength(computeViewPose(journey).eye - journey.shipPos - eye), 0.1);
}

// A hall that turns its back to a waterfall is seen from this side of the water.
TEST(ViewPose, TheChaseCameraStaysInFrontOfFalls) {
    struct Case {
        const char* name;
        Vec3 hall;
        double heading;
    };
    for (const Case& c :
         {Case{"the river's", {1135, 440, -1296}, 1.57}, {"the fall stream's", {-3384, 580, -440}, 3.14}}) {
        JourneyState journey = hovering(0);
        journey.shipPos = journey.playerPos = c.hall;
        journey.heading = journey.yaw = c.heading;
        const Vec3 eye = computeViewPose(journey).eye;
        EXPECT_GT(eye.y, waterSurfaceAt(eye)) << c.name;
        // Being above the water is not enough: a camera drawn right up to the hall would pass that
        // check as well.
        EXPECT_GT(vectorLength(eye - c.hall), 10) << c.name;
    }
}

TEST(ViewPose, BesideASlopeAndAboveTheFerryTheHallIsNotSeenFromInside) {
    // Gives the eye in the hall's own axes, so that height and footprint can be compared with the
    // hull whatever its heading.
    const auto fromHall = [](const JourneyState& journey) {
        return worldToHall(journey, vimanaPoseFrame(journey), computeViewPose(journey).eye);
    };
    JourneyState journey;
    hoverAt(journey, {1558, 594, 1311}, -1.68);
    EXPECT_GT(fromHall(journey).y, HullHeight);

    journey.ferry.mission = Errand::crossing;
    journey.glass = true;
    for (const double up : {0.9, 1.15}) {
        // A unit vector, raised by the angle from the heading, so the hall is exactly 400 m from
        // the ferry: about 313 m above it at 0.9 rad and 365 m at 1.15. The ferry lies behind and
        // below.
        const Vec3 above = cosExact(up) * directionFromYaw(journey.heading) + sinExact(up) * WorldUp;
        hoverAt(journey, ferryPosition(journey.ferry) + 400 * above, journey.heading);
        EXPECT_FALSE(insideVimanaFootprint(fromHall(journey))) << up;
    }
}

// Over the shoulder, the camera never enters the hall's walls.
TEST(ViewPose, ShoulderViewNearTheHall) {
    JourneyState journey;
    resetJourneyAtStart(journey);
    journey.outsideView = true;
    // The fade is put at its end, so one pose shows the full shoulder view without ticks in
    // between.
    journey.outsideViewFade = 1;
    for (double ahead = 0; ahead < 18; ahead += 0.5)
        for (double yaw = -3; yaw < 3.2; yaw += 0.4) {
            JourneyState here = journey;
            here.playerPos += ahead * directionFromYaw(journey.heading);
            // The player is moved level with the start, so the height has to be found anew for the
            // ground or floor at each spot.
            here.playerPos.y = walkableHeightAt(here.playerPos);
            here.yaw = yaw;
            EXPECT_FALSE(pointBlockedByVimanaHall(here, computeViewPose(here).eye)) << ahead << " " << yaw;
        }
}

// Not even where stairs and rails are near does the player's own back fill the picture.
TEST(ViewPose, TheShoulderViewHasRoomInTheHall) {
    JourneyState journey;
    resetJourneyAtStart(journey);
    journey.outsideView = true;
    journey.outsideViewFade = 1;
    struct Case {
        const char* name;
        WalkZone zone;
        double x, z, turn;  // from the hall's heading
    };
    for (const Case& c :
         {Case{"deck, ahead", WalkZone::deck, 0, -1, 0}, Case{"deck, astern", WalkZone::deck, 0, -5, Pi},
          Case{"lower room, ahead", WalkZone::lowerRoom, 0, -3, 0},
          Case{"lower room, astern", WalkZone::lowerRoom, 0, -4, Pi},
          Case{"lookout, to port", WalkZone::lookout, -1, -4, -Pi / 2},
          Case{"lookout, astern", WalkZone::lookout, 0, -3.5, Pi}}) {
        journey.place = c.zone;
        // The floor height is asked for and used in the hall's coordinates; only the finished spot
        // is turned into a world position.
        const double floor = vimanaZoneFloorHeight(c.zone, {c.x, 0, c.z}, journey.support, false);
        journey.playerPos = hallToWorld(journey, vimanaPoseFrame(journey), {c.x, floor, c.z});
        journey.yaw = journey.heading + c.turn;
        // The distance to the head is what counts here: an arm shortened by a wall or rail to less
        // than 1 m would show mostly the player's back.
        EXPECT_GT(vectorLength(computeViewPose(journey).eye - playerHeadPosition(journey)), 1) << c.name;
    }
}

TEST(ViewPose, TheShoulderViewStaysAboveStreamAndMeadowBehindThePlayer) {
    JourneyState journey;
    resetJourneyAtStart(journey);
    journey.outsideView = true;
    journey.outsideViewFade = 1;
    // On the bank at the Fold Camp: above the water, and below the edge of the meadow.
    for (const Vec3 place : {Vec3{-2691.98, 0, -3939.1}, {-2712.48, 0, -3944.12}})
        for (double yaw = -3; yaw < 3.2; yaw += 0.2) {
            journey.playerPos = {place.x, walkableHeightAt(place), place.z};
            journey.yaw = yaw;
            // Each place has its own pitch: the one at x = -2712.48 gets 0.11, the other 0.65.
            journey.pitch = place.x < -2700 ? 0.11 : 0.65;
            const Vec3 eye = computeViewPose(journey).eye;
            EXPECT_GT(eye.y, topSurfaceHeightAt(eye) + 0.1) << place.x << " " << yaw;
        }
    // Down a slope, with the eye well above the ground behind the player.
    journey.playerPos = {2307, walkableHeightAt({2307, 0, -1500}), -1500};
    journey.yaw = 0.5;
    journey.pitch = -0.6;
    // Staying above the ground must not be bought with a short arm where the ground leaves room.
    EXPECT_GT(vectorLength(computeViewPose(journey).eye - playerHeadPosition(journey)), 3.5);
}

TEST(ViewPose, TheShoulderArmIsNeverLongerThanItsWayIsClear) {
    JourneyState journey;
    resetJourneyAtStart(journey);
    journey.outsideView = true;
    journey.outsideViewFade = 1;
    const Vec3 head = playerHeadPosition(journey);
    const double full = vectorLength(computeViewPose(journey).eye - head);
    const auto lengthAfter = [&](double reach, int ticks) {
        CameraPose pose;
        for (int i = 0; i < ticks; ++i) {
            // The pose is computed afresh in each tick, so what the arm remembers is not in the
            // pose. Calls of this lambda share one journey and build on each other.
            pose = computeViewPose(journey);
            steadyShoulderArm(pose, journey, reach, 1.0 / 60);
        }
        return vectorLength(pose.eye - head);
    };
    // Within the first tick the arm may regain less than 0.2 m of the missing metre; 30 more
    // ticks, half a second, bring it within 2 cm of its full length. A reach beyond the full
    // length does not stretch it.
    EXPECT_LT(lengthAfter(full - 1, 1), full - 0.8);
    EXPECT_NEAR(lengthAfter(full - 1, 30), full, 0.02);
    EXPECT_NEAR(lengthAfter(full + 1, 1), full, 1e-9);
}

}  // namespace
