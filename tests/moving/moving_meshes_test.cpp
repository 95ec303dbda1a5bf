/*
 * Builds the meshes of things that move and compares them with recorded figures. Many tests fill a
 * Scene with a journey and a camera, let its build method run one builder on them and check the
 * size of the mesh; others look at single vertices or count those of one material or colour. The
 * last test plays through the errand and sums up sampled frames on the way.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <tuple>

#include "../support/errand_player.h"
#include "../support/mesh_place.h"
#include "foundation/maths.h"
#include "journey/boats.h"
#include "journey/hall_zones.h"
#include "journey/mooring_rope.h"
#include "journey/rain_wheel.h"
#include "moving/hall_parts.h"
#include "moving/lofted_hull.h"
#include "moving/members.h"
#include "moving/mooring_stage.h"
#include "moving/moving_meshes.h"
#include "moving/outdoor_palette.h"
#include "vimana/hall.h"

namespace {

struct Size {
    std::size_t vertices, indices;

    friend bool operator==(const Size&, const Size&) = default;
    // GoogleTest calls PrintTo when a comparison fails, and the message then shows both counts.
    friend void PrintTo(const Size& size, std::ostream* out) {
        *out << size.vertices << " vertices, " << size.indices << " indices";
    }
};
Size sizeOf(const MeshBuilder& mesh) { return {mesh.vertices.size(), mesh.indices.size()}; }

struct Scene {
    JourneyState journey;
    CameraPose camera;

    // The ship starts 100 away from the player at the same height. The eye is copied from
    // playerPos once, so a test that moves the player must also move the eye.
    Scene() {
        journey.playerPos = {2000, 900, -1000};
        journey.shipPos = {2000, 900, -1100};
        journey.ferry.mission = Errand::unmet;
        camera.eye = journey.playerPos;
    }
    // Runs any builder whose first argument is a frame context. The context is made afresh for
    // each call, so changes to journey or camera count from the next build on.
    template <typename Member, typename... More>
    MeshBuilder build(Member member, More... more) const {
        MeshBuilder mesh;
        member(buildMovingFrameContext(mesh, journey, camera), more...);
        return mesh;
    }
};

void expectPoint(const MeshVertex& vertex, Vec3 point, double error = 2e-5) {
    EXPECT_NEAR(vertex.x, point.x, error);
    EXPECT_NEAR(vertex.y, point.y, error);
    EXPECT_NEAR(vertex.z, point.z, error);
}

Size hullSeenFrom(double distance) {
    MeshBuilder mesh;
    const HullLook ferry{.colour = 0xFFECD1, .powered = true, .potted = true, .ferryBow = true};
    buildLoftedHull({mesh, {0, 0, distance}, 0, 1}, 0, ferry);
    return sizeOf(mesh);
}

TEST(Boats, LoseDetailWithDistance) {
    EXPECT_EQ(hullSeenFrom(101.9), (Size{8612, 13194}));
    EXPECT_EQ(hullSeenFrom(102.1), (Size{1146, 1698}));
    EXPECT_EQ(hullSeenFrom(2000), (Size{432, 648}));
    EXPECT_EQ(hullSeenFrom(3761), (Size{0, 0}));
}

TEST(Boats, SailByTimetable) {
    Scene scene;
    for (const auto& [boat, time, size] :
         {std::tuple{0, 50.0, Size{8986, 13716}}, {1, 80.0, Size{8894, 13620}}}) {
        scene.journey.watch = time;
        // The pose is asked for the time that the watch shows, which puts the eye 20 beside the
        // vessel; with two different times it could have sailed on.
        scene.camera.eye = scheduledMoverPose(boat, time, scene.journey.shipPos).position + Vec3{20, 0, 0};
        EXPECT_EQ(sizeOf(scene.build(buildScheduledVessels)), size) << boat;
    }
}

TEST(Boats, StagesLoseDetailWithDistance) {
    const auto stageSeenFrom = [](double distance) {
        MeshBuilder mesh;
        buildMooringDressing(mesh, {0, 0, distance}, RedPaint, 0, false);
        return sizeOf(mesh);
    };
    EXPECT_EQ(stageSeenFrom(30), (Size{7684, 10968}));
    EXPECT_EQ(stageSeenFrom(200), (Size{1864, 2700}));
    EXPECT_EQ(stageSeenFrom(241), (Size{48, 72}));
    EXPECT_EQ(stageSeenFrom(781), (Size{0, 0}));
}

TEST(Player, HasACloakAndAFlame) {
    Scene scene;
    scene.journey.place = WalkZone::lowerRoom;  // without wind
    scene.journey.playerPos = scene.journey.shipPos + Vec3{0, 0, -3.4};
    struct Case {
        double time;
        std::size_t vertex;
        Vec3 point;  // from the feet
    };
    // 32 rows of 11 faces with 4 corners make 1408 vertices before the wrap. The second case, 4 *
    // (11 * 31 + 10) + 2 = 1406, is the third corner of the last face ahead of that border.
    constexpr std::size_t Wrap = 4 * 11 * 32;  // after the sash; 11 faces a row
    for (const Case& c : {Case{0, 4 * (11 * 16 + 6), {-0.29425, 0.86656, -0.06343}},
                          {2, 4 * (11 * 31 + 10) + 2, {-0.10104, 0.28510, -0.18141}},
                          {2, Wrap + 4 * (11 * 26 + 10) + 2, {0.56076, 1.20781, -0.05751}}}) {
        scene.journey.watch = c.time;
        // Vertices are relative to the eye. With the eye at the feet and raised by the figure's
        // own hover, the hover cancels out and the points count from the feet; at time 0 the lift
        // is 0.034.
        scene.camera.eye = scene.journey.playerPos;
        scene.camera.eye.y += 0.034 + 0.008 * sinExact(1.61 * c.time);  // the figure hovers
        const MeshBuilder body = scene.build(buildPlayerBody);
        EXPECT_EQ(sizeOf(body), (Size{2776, 4134}));
        expectPoint(body.vertices[c.vertex], c.point);
        // Comparing whole colours finds the largest top byte, since the lower bytes only break
        // ties.
        const auto brightest =
            std::max_element(body.vertices.begin(), body.vertices.end(),
                             [](const auto& a, const auto& b) { return a.colour < b.colour; });
        EXPECT_GT(brightest->colour >> 24, 100u) << "the flame lights the cloth next to it";
    }
}

TEST(Player, ReachesForTheHelm) {
    Scene scene;
    scene.journey.playerPos = scene.journey.shipPos;
    scene.journey.aboard = scene.journey.pilot = true;
    scene.camera.eye = scene.journey.shipPos + HelmEye;
    // At the helm but idle, no hands are built; they appear once controlActivity is set.
    EXPECT_EQ(sizeOf(scene.build(buildFirstPersonHands)), (Size{0, 0}));
    scene.journey.controlActivity = 1;
    EXPECT_EQ(sizeOf(scene.build(buildFirstPersonHands)), (Size{880, 1320}));
    EXPECT_EQ(sizeOf(scene.build(buildVimanaNearParts)), (Size{174, 258}));
}

TEST(Hall, PointsTheWay) {
    MeshBuilder mesh;
    JourneyState journey;
    resetJourneyAtStart(journey);
    buildHelmDial(mesh, journey);
    // The needle is read from the first vertices of the mesh, so anything that buildHelmDial put
    // ahead of it would break this test.
    const MeshVertex &foot = mesh.vertices[0], &tip = mesh.vertices[2];
    const Vec3 needle = normalize3({tip.x - foot.x, tip.y - foot.y, tip.z - foot.z});
    EXPECT_NEAR(needle.x, -0.0713, 1e-3);
    EXPECT_NEAR(needle.y, 0.9373, 1e-3);
    EXPECT_NEAR(needle.z, 0.3411, 1e-3);
}

TEST(Hall, GaugeShowsWhatTheHullBears) {
    struct Case {
        int hull, alarms, lit;
    };
    for (const Case& c : {Case{0, 1, 0}, {21, 1, 1}, {50, 0, 3}, {100, 0, 5}}) {
        MeshBuilder mesh;
        buildReserveGauge(mesh, c.hull);
        // A box has 6 faces of 4 corners, so 24 vertices of one material count as one lamp.
        const auto boxes = [&](double material) {
            return std::count_if(mesh.vertices.begin(), mesh.vertices.end(),
                                 [&](const MeshVertex& vertex) {
                                     return vertex.material == static_cast<float>(material);
                                 }) /
                   24;
        };
        EXPECT_EQ(boxes(AlarmLamp), c.alarms) << c.hull;
        EXPECT_EQ(boxes(SmallLamp), c.lit) << c.hull;
    }
}

TEST(Hall, CoilBreaksAsTheHullSuffers) {
    // Counts the vertices in three colours, in units of 16. One point of hull, from 94 to 93,
    // costs three units, while the 24 points from 93 to 69 cost only two more.
    const auto wire = [](int hull) {
        MeshBuilder mesh;
        JourneyState journey;
        journey.hull = hull;
        buildBindingCoil(mesh, journey);
        return std::count_if(mesh.vertices.begin(), mesh.vertices.end(),
                             [](const MeshVertex& vertex) {
                                 return vertex.colour == 0xCC4F25 || vertex.colour == 0xFB9D41 ||
                                        vertex.colour == 0x4B2922;
                             }) /
               16;
    };
    EXPECT_EQ(wire(94), 72);
    EXPECT_EQ(wire(93), 69);
    EXPECT_EQ(wire(69), 67);
}

TEST(Hall, KeepsWhatTheFamilyLeft) {
    MeshBuilder guests;
    buildGuestDressing(guests, {}, 120);
    EXPECT_EQ(sizeOf(guests), (Size{548, 792}));

    Scene scene;
    scene.camera.eye = scene.journey.shipPos;
    // With the errand unmet, a lamp on the lookout builds nothing. The same stage shows once the
    // errand is done, and burning adds 154 vertices.
    scene.journey.lamp = LampStage::onLookout;
    EXPECT_EQ(sizeOf(scene.build(buildLamp)), (Size{0, 0}));
    scene.journey.ferry.mission = Errand::done;
    EXPECT_EQ(sizeOf(scene.build(buildLamp)), (Size{852, 1938}));
    scene.journey.lamp = LampStage::burning;
    EXPECT_EQ(sizeOf(scene.build(buildLamp)), (Size{1006, 2148}));
}

TEST(WickWheel, WaitsToBeWound) {
    Scene scene;
    scene.journey.watch = 660;  // after the rain, in dry air
    scene.camera.eye = RainWheelDrum + Vec3{3, 0, 0};
    EXPECT_EQ(sizeOf(scene.build(buildWickWheel)), (Size{6406, 8430}));
    // coilDay stays 0 for the last build too, so the smaller size there comes from distance alone:
    // the eye is then 3 + 57 = 60 from the drum.
    scene.journey.coilDay = 0;
    EXPECT_EQ(sizeOf(scene.build(buildWickWheel)), (Size{5086, 6372}));
    scene.camera.eye.x += 57;
    EXPECT_EQ(sizeOf(scene.build(buildWickWheel)), (Size{1812, 2208}));
}

TEST(Weather, AshFallsAtNight) {
    Scene scene;
    scene.camera.dir = {0, 0, 1};
    const MeshBuilder mesh = scene.build(buildWeatherParticles, 400.0);
    const auto sprites = [&](double material) {
        return std::count_if(mesh.vertices.begin(), mesh.vertices.end(),
                             [&](const MeshVertex& vertex) {
                                 return vertex.material == static_cast<float>(material);
                             }) /
               4;
    };
    EXPECT_EQ(sprites(AshFlake), 357);
    EXPECT_EQ(sprites(RainDrop), 0);
}

TEST(MooringRope, IsWoundByHand) {
    const Vec3 end = coilTakeUpPoint(0.7);
    EXPECT_NEAR(end.x, -4979.5814, 1e-4);
    EXPECT_NEAR(end.y, 720.0220, 1e-4);
    EXPECT_NEAR(end.z, -1169.7201, 1e-4);
}

// Boats, ropes, lamps and animals all along the errand, seen from beside the player.
TEST(MovingMeshes, StayInTheirPlacesThroughTheErrand) {
    ErrandPlayer play;
    double sum = 0;
    // Samples ticks 0, 240, 480 and so on. The counter lives inside the lambda, which must
    // therefore be mutable, and the hook has to be set before the first step of the play.
    play.onTick = [&, tick = 0]() mutable {
        if (tick++ % 240 != 0) return;
        CameraPose camera;
        camera.eye = play.journey.playerPos + Vec3{-6, 3, -6};
        camera.dir = {0.7, 0, 0.7};
        MeshBuilder mesh;
        buildMovingMeshes(mesh, play.journey, camera, play.journey.watch);
        sum += placeSum(mesh) / 1000;
    };
    // && stops at the first step that fails. The sum depends on which ticks were played, so it can
    // be compared only after all four.
    ASSERT_TRUE(play.reachRainHouse() && play.openChannel() && play.leadOverLowPass() && play.goAshore());
    EXPECT_NEAR(sum, -15832.3, 1);
}

}  // namespace
