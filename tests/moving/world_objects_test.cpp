/*
 * Builds landing stages, a lift coil, the rain house channel and then the world objects together,
 * and checks sizes, materials, colours and finite numbers. A Scene puts eye and player at one spot
 * and runs one builder for each call of build. The channel test keeps one scene and changes only
 * its sinceWaiting between builds.
 */
#include "moving/world_objects.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "moving/lift_coil.h"
#include "moving/members.h"
#include "moving/rain_house_props.h"
#include "world/layout/errand_spots.h"

namespace {

struct Scene {
    JourneyState journey;
    CameraPose camera;

    explicit Scene(Vec3 eye) {
        camera.eye = eye;
        journey.playerPos = eye;
    }
    template <typename Member, typename... More>
    MeshBuilder build(Member member, More... more) const {
        MeshBuilder mesh;
        member(buildMovingFrameContext(mesh, journey, camera), more...);
        return mesh;
    }
};

// Matches within 1e-3, so that a small rounding difference between the vertex's value and the
// double does not matter.
int countMaterial(const MeshBuilder& mesh, double material) {
    return static_cast<int>(
        std::count_if(mesh.vertices.begin(), mesh.vertices.end(),
                      [&](const MeshVertex& v) { return std::abs(v.material - material) < 1e-3; }));
}

TEST(WorldObjects, AStageCloseBy) {
    const MeshBuilder stage = Scene(StageAnchors[1] + Vec3{3, 2, 3}).build(buildLandingStages);
    EXPECT_EQ(stage.vertices.size(), 2712u);
    EXPECT_EQ(stage.indices.size(), 5568u);
}

TEST(WorldObjects, ACoilIsFinerBesideTheEngine) {
    const auto windingVertices = [](Vec3 eye) {
        // Both eyes get the coil with the same arguments, so the step from 43 to 73 groups of 4
        // vertices comes from where the eye stands.
        return countMaterial(Scene(eye).build(buildLiftCoil, Vec3{0, 0, 2}, 0.0), SmallFitting);
    };
    EXPECT_EQ(windingVertices(StageAnchors[1]), 4 * 43);
    EXPECT_EQ(windingVertices(stageSpotA1 + Vec3{0, 2, -3}), 4 * 73);
}

// The lanterns turn from orange to teal as the water passes them.
TEST(WorldObjects, WaterRunsDownTheChannel) {
    Scene scene(StageAnchors[0] + Vec3{2, 2, -15});
    const auto channelAfter = [&](double seconds) {
        scene.journey.ferry.sinceWaiting = seconds;
        return scene.build(buildRainHouseChannel);
    };
    // A lantern has 2 + 4 * 7 = 30 vertices in this colour, and the division turns vertices into
    // lanterns.
    const auto tealLanterns = [](const MeshBuilder& mesh) {
        return std::count_if(mesh.vertices.begin(), mesh.vertices.end(),
                             [](const MeshVertex& v) { return v.colour == 0x6FD8C9; }) /
               (2 + 4 * 7);
    };
    // Finds the largest z that running water reaches; a mesh without water gives -1e9. Vertices
    // are relative to the eye, so eye.z is added back.
    const auto lastWater = [&](const MeshBuilder& mesh) {
        double z = -1e9;
        for (const MeshVertex& v : mesh.vertices)
            if (std::abs(v.material - RunningWater) < 1e-3) z = std::max(z, scene.camera.eye.z + v.z + 288.0);
        return z;
    };
    EXPECT_EQ(countMaterial(channelAfter(0), RunningWater), 0);
    EXPECT_EQ(tealLanterns(channelAfter(0)), 0);
    EXPECT_EQ(tealLanterns(channelAfter(3)), 4);
    EXPECT_NEAR(lastWater(channelAfter(3)), 2.47, 1e-3) << "at 3.74 it is still below the gate's sill";
    EXPECT_EQ(tealLanterns(channelAfter(6)), 8);
    EXPECT_NEAR(lastWater(channelAfter(6)), 16.34, 1e-3);
}

// Whatever the errand's state: things stand outdoors, and no number is lost on the way.
TEST(WorldObjects, AreSoundInEveryState) {
    // The errand is stepped through as a number, from zero to done, which needs values without
    // gaps.
    for (const Vec3 stage : StageAnchors)
        for (Errand mission{}; mission <= Errand::done; mission = Errand{int(mission) + 1})
            for (const bool diverted : {false, true}) {
                Scene scene(stage + Vec3{-6, 2, -5});
                FerryState& ferry = scene.journey.ferry;
                ferry.mission = mission;
                ferry.diverted = diverted;
                ferry.donated = mission > Errand::ready;
                // The ferry time is 0 up to ready, then 36, and 44 once the errand is past adrift.
                ferry.ferryTime = mission > Errand::adrift ? 44 : mission > Errand::ready ? 36 : 0;
                ferry.sinceWaiting = mission >= Errand::channelRuns ? 30 : 0;
                const MeshBuilder mesh = scene.build(buildWorldObjects);
                // Without this an empty mesh would pass, as the loop below would have nothing to
                // check.
                ASSERT_GT(mesh.indices.size(), 3000u);
                for (const MeshVertex& v : mesh.vertices) {
                    // One infinite or undefined number spoils the whole sum, so a single check
                    // covers all six.
                    ASSERT_TRUE(std::isfinite(v.x + v.y + v.z + v.nx + v.ny + v.nz))
                        << int(mission) << " " << v.material;
                    ASSERT_GT(v.material, FirstJewel);
                }
            }
}

}  // namespace
