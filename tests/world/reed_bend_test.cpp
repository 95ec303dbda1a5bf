/*
 * Builds the pieces of the riverside ghat one by one and together, far and near, and checks their
 * exact vertex counts, the lie of the water, the flames of one lamp and the places of the lights.
 * Each count is taken from a fresh MeshBuilder. The part counts and the total depend on each
 * other, so a change to one piece moves its own row and the last one.
 */
#include <gtest/gtest.h>

#include <set>

#include "world/layout/colliders.h"
#include "world/layout/lamps.h"
#include "world/layout/reed_bend.h"
#include "world/layout/sites.h"
#include "world/places/reed_bend/parts.h"
#include "world/places/site_meshes.h"

namespace {

template <typename Build>
std::size_t verticesOf(Build build) {
    MeshBuilder mesh;
    build(mesh);
    return mesh.vertices.size();
}

TEST(ReedBend, PartsHaveTheirSize) {
    struct Case {
        const char* name;
        void (*build)(MeshBuilder& mesh, bool near);
        std::size_t far, near;
    };
    const std::size_t pads = 2 * 302 + 5114;  // on the fountain's water
    // The far rows add up to the total: 4560 + 2460 + 1285 + 7115 + 1140 = 16560. The near rows
    // give 71126 without the pads; the remaining 1404 are the fallen petals, 117 * 12, which are
    // in the near mesh alone.
    const Case cases[] = {
        {"platform", ghat::buildGhatPlatform, 4560, 15464},
        {"runnel", ghat::buildWaterRunnel, 2460, 10364},
        {"fountain", ghat::buildFountain, 1285, 4539 + pads},
        {"lamp stands",
         [](MeshBuilder& mesh, bool near) {
             for (int box = 2; box <= 6; ++box) ghat::buildLampStand(mesh, box, near);
         },
         7115, 39427},
        {"lamp pots", ghat::buildLampPots, 1140, 1332},
        {"all", buildReedBendMesh, 16560, 72530 + pads},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(verticesOf([&](MeshBuilder& mesh) { c.build(mesh, false); }), c.far) << c.name;
        EXPECT_EQ(verticesOf([&](MeshBuilder& mesh) { c.build(mesh, true); }), c.near) << c.name;
    }
    EXPECT_EQ(verticesOf(ghat::scatterFallenPetals), 117u * 12);
}

// All water faces up or falls, and the steps lead down to it.
TEST(ReedBend, WaterLiesOpenToTheSky) {
    MeshBuilder mesh;
    buildReedBendMesh(mesh, true);
    const std::set<float> surfaces{RunnelWater, CascadeWater, BasinWater};
    // Starting at 0 is enough because the expected depth lies below it: 0.073 - 2.301 - 0.014 =
    // -2.242.
    float lowest = 0;
    std::size_t water = 0;
    for (const MeshVertex& vertex : mesh.vertices) {
        if (!surfaces.contains(vertex.material)) continue;
        ++water;
        EXPECT_GT(vertex.ny, 0.99);
        lowest = std::min(lowest, vertex.y);
    }
    // Without a count, a mesh with no water at all would pass the loop.
    EXPECT_GT(water, 200u);
    EXPECT_NEAR(lowest, 0.073 - 15 * 0.1534 - 0.014, 1e-6);
    EXPECT_TRUE(mesh.ranges.empty());
}

TEST(ReedBend, FlamesBurnAboveTheirWicks) {
    MeshBuilder mesh;
    ghat::addOilLamp(mesh, {0, 1, 0}, 0.8);
    std::size_t flame = 0;
    for (const MeshVertex& vertex : mesh.vertices) {
        if (vertex.material != static_cast<float>(WickFlame)) continue;
        ++flame;
        EXPECT_GT(vertex.y, 1.009);
    }
    EXPECT_EQ(flame, 101u);
}

// Their light and halos come from a list of their own.
TEST(ReedBend, LampsShineFromTheirStands) {
    for (int lamp = 0; lamp < 5; ++lamp) {
        // Lamp 0 belongs to box 2 and lamp 4 to box 6, the same boxes that buildLampStand gets
        // above.
        const ColliderBox& stand = LodgeBoxTable[static_cast<std::size_t>(lamp) + 2];
        const Vec3 dish{(stand.x0 + stand.x1) / 2, stand.y1 - 0.063, (stand.z0 + stand.z1) / 2};
        EXPECT_LT(vectorLength(ghatLocalToWorld(dish) - GhatLamps[lamp]), 0.001) << lamp;
    }
}

}  // namespace
