/*
 * Holds the hall's mesh to known sizes, first builder by builder and then as a whole, and checks
 * heights, winding and the marks of moving parts. The parts for getting aboard are built
 * separately from a VimanaSupport and counted for several states. The counts hang together: the
 * order and sizes in the first test give the vertex numbers used in the second, so a changed
 * builder means new numbers in both.
 */
#include "vimana/hall.h"

#include <gtest/gtest.h>

#include <map>

#include "vimana/hall_builders.h"

namespace {

TEST(Hall, EveryBuilderAppendsItsShare) {
    constexpr struct {
        const char* name;
        std::size_t vertices, indices;
    } Shares[] = {
        {"skids", 1328, 1992},           {"skin", 6560, 9840},        {"ribbons", 600, 1728},
        {"inner stair", 4496, 6948},     {"cabin frame", 4912, 7368}, {"rug", 488, 732},
        {"daybed", 2680, 5946},          {"furniture", 5792, 13428},  {"fittings", 2976, 4482},
        {"end walls", 4080, 7908},       {"valance", 360, 756},       {"partition", 1484, 2442},
        {"side wheels", 4384, 10056},    {"rail runs", 1416, 2124},   {"house frames", 3264, 4896},
        {"roof", 7068, 10602},           {"pavilion", 7676, 15114},   {"stern wheel", 4608, 8208},
        {"stern dressing", 5840, 15132}, {"helm", 7450, 16800},       {"bulwark", 4552, 8772},
        {"post collars", 4352, 12576},   {"blinds", 2912, 8064},      {"upper stair", 3852, 5754},
        {"railings", 3366, 5604},        {"canopy", 1812, 2886},
    };
    // Comes first, as the loop below indexes both tables together.
    ASSERT_EQ(std::size(Shares), hall::HallBuilders.size());
    for (std::size_t i = 0; i < hall::HallBuilders.size(); ++i) {
        MeshBuilder mesh;
        hall::HallBuilders[i].append(mesh);
        EXPECT_EQ(hall::HallBuilders[i].name, Shares[i].name);
        EXPECT_EQ(mesh.vertices.size(), Shares[i].vertices) << Shares[i].name;
        EXPECT_EQ(mesh.indices.size(), Shares[i].indices) << Shares[i].name;
    }
}

TEST(Hall, TheHouseIsLiftedOntoTheMainDeck) {
    MeshBuilder mesh, firstRail, lastBlind;
    buildVimanaMesh(mesh);
    hall::addRailRuns(firstRail);
    hall::addRolledBlinds(lastBlind);
    // The sum of all the shares above, as is the index count.
    EXPECT_EQ(mesh.vertices.size(), 98308u);
    EXPECT_EQ(mesh.indices.size(), 190158u);
    // The shares from skids to side wheels add up to 40140, so this is the first vertex of the
    // rail runs. With the blinds the sum is 89278, which makes 89277 their last vertex and 89278
    // the first of the upper stair.
    EXPECT_EQ(mesh.vertices[40140].y, firstRail.vertices.front().y + 2.1f);
    EXPECT_EQ(mesh.vertices[89277].y, lastBlind.vertices.back().y + 2.1f);
    EXPECT_FLOAT_EQ(mesh.vertices[89278].y, UpperDeck);  // the upper deck's floor stays where it was drawn
}

TEST(Hall, FacesAreWoundTheWayTheirNormalsPoint) {
    MeshBuilder mesh;
    buildVimanaMesh(mesh);
    buildVimanaAccess(mesh, AllExitsOpen);
    // Built a second time with no exits, so that the parts for flight are checked too.
    buildVimanaAccess(mesh, {});
    for (std::size_t i = 0; i < mesh.indices.size(); i += 3) {
        const MeshVertex &a = mesh.vertices[mesh.indices[i]], &b = mesh.vertices[mesh.indices[i + 1]],
                         &c = mesh.vertices[mesh.indices[i + 2]];
        const Vec3 face =
            cross(Vec3{b.x, b.y, b.z} - Vec3{a.x, a.y, a.z}, Vec3{c.x, c.y, c.z} - Vec3{a.x, a.y, a.z});
        // The length is twice the triangle's area; a triangle without area has no direction to
        // compare.
        if (vectorLength(face) < 1e-9) continue;
        ASSERT_GT(dot(face, {a.nx, a.ny, a.nz}), 0) << "triangle " << i / 3;
    }
}

// The shaders move shutters, slats and bells by the top byte of their colours.
TEST(Hall, MovingPartsAreMarked) {
    std::map<int, int> marks;
    MeshBuilder fittings, dressing;
    hall::addCabinFittings(fittings);
    for (const MeshVertex& vertex : fittings.vertices) ++marks[vertex.colour >> 24];
    // The marks add up to 2976, all the vertices of the fittings, so a vertex that loses its mark
    // shows up under 0.
    EXPECT_EQ(marks, (std::map<int, int>{
                         {0, 1440}, {0xF7, 192}, {0xF8, 96}, {0xFA, 256}, {0xFB, 128}, {0xFC, 864}}));

    marks.clear();
    hall::addSternDressing(dressing);
    for (const MeshVertex& vertex : dressing.vertices) ++marks[vertex.colour >> 24];
    // A mark that does not occur reads as 0 and fails here.
    EXPECT_GT(marks[91], 0);  // a bell amidships hangs at 3.212
}

TEST(Hall, AccessFollowsTheSupport) {
    VimanaSupport shuttered = AllExitsOpen;
    // Keeps all exits and only draws the doors, which takes away 1904 vertices.
    shuttered.shuttered = true;
    const struct {
        const char* name;
        VimanaSupport support;
        std::size_t vertices, indices;
    } cases[] = {
        {"in flight", {}, 1072, 1608},
        {"all open", AllExitsOpen, 7256, 12300},
        {"doors drawn shut", shuttered, 5352, 9108},
    };
    for (const auto& [name, support, vertices, indices] : cases) {
        MeshBuilder mesh;
        buildVimanaAccess(mesh, support);
        EXPECT_EQ(mesh.vertices.size(), vertices) << name;
        EXPECT_EQ(mesh.indices.size(), indices) << name;
    }
}

TEST(Hall, OutlineAndWheels) {
    // The outermost pairs show that the width stays constant beyond both ends: -100 gives the same
    // as -8, and 100 the same as 8.
    constexpr double Widths[][2] = {{-100, 2.91},  {-8, 2.91}, {0, 3.6},
                                    {7.2, 2.2725}, {8, 1.217}, {100, 1.217}};
    for (const auto& [z, width] : Widths) EXPECT_NEAR(hullHalfWidthAt(z), width, 1e-12) << z;

    // Without margins the wheel ends between 3.9 and 4.0 to the side.
    EXPECT_TRUE(pointInWheelCylinder({3.9, 2.275, 4.555}, 0, 0));
    EXPECT_FALSE(pointInWheelCylinder({4.0, 2.275, 4.555}, 0, 0));
    EXPECT_TRUE(pointInWheelCylinder({0, 0.1, 4.555}, 0.28, 1.87));
    // The same point as above: the first margin alone does not reach it, the second is needed as
    // well.
    EXPECT_FALSE(pointInWheelCylinder({0, 0.1, 4.555}, 0.28, 0));
}

}  // namespace
