/*
 * Builds the structures of the Rain House, the Wind Steps and the Fold Camp into fresh meshes and
 * checks their size, extent, materials and surface. The bells and the map table get tests of their
 * own, the latter by reading ground heights back from its vertices. The last test needs no mesh:
 * it walks routes through the sites in small steps and asks the walking rules whether each step is
 * possible.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <vector>

#include "../support/mesh_place.h"
#include "world/layout/rain_house.h"
#include "world/layout/sites.h"
#include "world/places/site_meshes.h"
#include "world/places/walkable.h"
#include "world/surface/surface.h"

namespace {

template <typename Build>
MeshBuilder built(Build build) {
    MeshBuilder mesh;
    build(mesh);
    return mesh;
}

TEST(SiteBuildings, PartsHaveTheirSizeAndPlace) {
    struct Case {
        const char* name;
        void (*build)(MeshBuilder& mesh, bool near);
        std::size_t far, near;
        double place;  // of the near one
    };
    const Case cases[] = {
        {"raised walk", buildRaisedWalkMesh, 488, 2120, -68523.6},
        {"berth floor", buildMooringBerthFloor, 384, 688, 1567.2},
        {"hall frame", buildRainHouseHallFrame, 1944, 40128, -1157763.5},
        {"furnishings", addRainHouseHallFurnishings, 2808, 26328, -849512.4},
        {"terrace", buildMooringRails, 2664, 7976, 189967.7},
        {"Wind Steps", buildWindStepsSite, 14276, 59184, -585681.6},
        {"Fold Camp", buildFoldCampSite, 17660, 86104, 8848978.2},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(built([&](MeshBuilder& mesh) { c.build(mesh, false); }).vertices.size(), c.far) << c.name;
        const MeshBuilder near = built([&](MeshBuilder& mesh) { c.build(mesh, true); });
        EXPECT_EQ(near.vertices.size(), c.near) << c.name;
        // The count alone would miss a piece that was moved but kept its vertices; the sum over
        // the near mesh catches that.
        EXPECT_NEAR(placeSum(near), c.place, 0.5) << c.name;
    }
    EXPECT_EQ(built(addMapTable).vertices.size(), 18438u);
}

TEST(SiteBuildings, OnlyNearBellsSwing) {
    for (const int site : {RainHouse, WindSteps, FoldCamp}) {
        // The Fold Camp's frame has 320 vertices more, far and near alike, which makes 1728 and
        // 4400 there.
        const std::size_t cap = site == FoldCamp ? 320 : 0;
        MeshBuilder far, near;
        BellMeshes bells;
        buildSiteBellFrame(far, site, false, nullptr);
        // Clapper and rope go into the separate bell meshes, not into the frame, and have the same
        // size at all three sites. The far frame gets no place to put them.
        buildSiteBellFrame(near, site, true, &bells);
        EXPECT_EQ(far.vertices.size(), 1408 + cap);
        EXPECT_EQ(near.vertices.size(), 4080 + cap);
        EXPECT_EQ(bells.clapper.vertices.size(), 352u);
        EXPECT_EQ(bells.rope.vertices.size(), 3008u);
    }
}

TEST(SiteBuildings, TheRaisedWalkIsClosedAndFacesUp) {
    const MeshBuilder mesh = built([](MeshBuilder& walk) { buildRaisedWalkMesh(walk, false); });
    double area = 0;
    // An outline of 28 corners without holes splits into 28 - 2 = 26 triangles. They come first in
    // the index list and use just the first 28 vertices.
    for (std::size_t i = 0; i < 3 * 26; i += 3) {
        Vec3 corner[3];
        for (int k = 0; k < 3; ++k) {
            const MeshVertex& vertex = mesh.vertices[mesh.indices[i + k]];
            ASSERT_LT(mesh.indices[i + k], 28u);
            corner[k] = {vertex.x, vertex.y, vertex.z};
        }
        const double up = cross(corner[1] - corner[0], corner[2] - corner[0]).y;
        EXPECT_GT(up, 0);
        area += up / 2;
    }
    // All triangles face up, so none can cancel another; an overlap or a gap would show in the
    // sum.
    EXPECT_NEAR(area, 338.15, 0.005);
}

// Water and leaves are drawn apart.
TEST(SiteBuildings, StructuresAreSolidAndStandWhereTheyShould) {
    struct Case {
        const char* name;
        void (*build)(MeshBuilder& mesh, bool near);
        double lowest, highest;
    };
    const Case cases[] = {{"Rain House roof", buildRainHouseHallFrame, 0.733, 5.46},
                          {"Wind Steps", buildWindStepsSite, -2.6, 8.382},
                          {"Fold Camp", buildFoldCampSite, -4.441, 8.512}};
    for (const Case& c : cases) {
        const MeshBuilder mesh = built([&](MeshBuilder& site) { c.build(site, true); });
        VertexBounds bounds;
        for (const MeshVertex& vertex : mesh.vertices) {
            bounds.add(vertex);
            // This relies on the order of the materials: water and leaves come at RiverWater or
            // later, solid ones before it. Inserting a material in the wrong place breaks it.
            ASSERT_LT(vertex.material, RiverWater) << c.name;
        }
        EXPECT_NEAR(bounds.low.y, c.lowest, 0.001) << c.name;
        EXPECT_NEAR(bounds.high.y, c.highest, 0.001) << c.name;
    }
}

// The model's heights, in steps of 1/32 m: its grid is the one surface with smooth normals in the table.
TEST(SiteBuildings, TheMapTableShowsTheValley) {
    const MeshBuilder mesh = built(addMapTable);
    constexpr std::size_t columns = 66, rows = 49;
    // Finds the grid's first vertex by its place. The model is 1/7700 of the ground across, so the
    // corner lies 4160 / 7700 = 0.540 from the middle in x. Height and material rule out other
    // vertices at the same spot.
    const auto corner = std::ranges::find_if(mesh.vertices, [](const MeshVertex& vertex) {
        return std::abs(vertex.x - (-28.35 + 4160 / 7700.0)) < 1e-5 && vertex.y > 1.706 &&
               std::abs(vertex.z - (-5.11 + 2592 / 7700.0)) < 1e-5 &&
               vertex.material == static_cast<float>(Paint);
    });
    ASSERT_NE(corner, mesh.vertices.end());
    const auto height = [&](std::size_t row, std::size_t column) {
        // A ground metre is 1/20100 here, and 32 * 20100 = 643200. A float near 1.7 resolves about
        // 0.08 of a step, so rounding gives back the whole number.
        return std::lround((corner[row * columns + column].y - 1.706) * 643200);
    };
    struct Case {
        std::size_t row, column;
        long height;
    };
    // The first and last rows repeat heights that the surface tests expect of the real ground,
    // such as 11556 at the first corner and 12848 at row 48, column 5.
    constexpr Case cases[] = {{0, 0, 11556}, {0, 1, 10238},  {0, 5, 3457},   {48, 0, 19958},
                              {48, 3, 6947}, {48, 5, 12848}, {30, 3, 23008}, {4, 21, 3411}};
    for (const Case& c : cases)
        EXPECT_NEAR(height(c.row, c.column), c.height, 0.2) << c.row << ' ' << c.column;
    long lowest = 1 << 20, highest = 0;
    for (std::size_t i = 0; i < columns * rows; ++i) {
        // Row 0 with a running column reaches the whole grid, since its rows follow one another
        // without gaps.
        lowest = std::min(lowest, height(0, i));
        highest = std::max(highest, height(0, i));
    }
    EXPECT_NEAR(lowest, 1981, 1);
    EXPECT_GT(highest, 65535);  // the mountains are higher than 16 bits can tell
}

TEST(SiteBuildings, WalkersGetEverywhere) {
    struct Way {
        const char* name;
        int site;
        std::vector<PlanPoint> points;
    };
    const Way ways[] = {
        {"up the steps, round the map table and under the bell",
         RainHouse,
         {{-8, 0}, {-25.93, 0}, {-25.93, -6.7}, {-30.05, -6.7}, {-30.05, -3}, {-28, -1.17}}},
        {"from the stair to the north end of the gallery",
         WindSteps,
         {{0, -17.5}, {-27, -17.5}, {-27, 27.9}}},
        {"over the bridge, under the bell and out to the island",
         FoldCamp,
         {{0, 0}, {0, 56}, {1.19, 61.33}, {-1, 66}, {-1, 71}}},
    };
    for (const auto& [name, site, points] : ways) {
        // Turns a place in the site's own plan into a point on its floor. The query starts 1 m
        // above the anchor, and its answer then replaces that height.
        const auto feetAt = [&, site = site](double x, double z) {
            Vec3 point = SiteAnchorTable[site].position + Vec3{x, 1, z};
            point.y = walkableHeightAt(point);
            return point;
        };
        Vec3 feet = feetAt(points[0].x, points[0].z);
        for (std::size_t leg = 1; leg < points.size(); ++leg) {
            const PlanPoint from = points[leg - 1], to = points[leg];
            // Each leg is cut into about 200 steps. The longest leg, 56 m at the Fold Camp, gives
            // steps of 0.28 m.
            for (double t = 0.005; t <= 1; t += 0.005) {
                const Vec3 next = feetAt(from.x + t * (to.x - from.x), from.z + t * (to.z - from.z));
                // Stops at the first blocked step, because the later ones would start from a place
                // that nobody can reach.
                ASSERT_TRUE(isWalkable(next, true) && stepAllowed(feet, next))
                    << name << ", leg " << leg << " at " << t;
                feet = next;
            }
        }
    }
}

}  // namespace
