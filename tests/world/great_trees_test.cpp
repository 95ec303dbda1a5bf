/*
 * Pins the great trees' seeds, positions and model sizes, and checks how the trees meet the ground
 * and moving things. The table row and the seed derived from it feed the mesh builder, while the
 * stem and limb points come from the row alone.
 */
#include "world/vegetation/great_trees.h"

#include <gtest/gtest.h>

#include "world/surface/surface.h"

namespace {

void expectNear(Vec3 actual, Vec3 expected) {
    EXPECT_NEAR(actual.x, expected.x, 1e-4);
    EXPECT_NEAR(actual.y, expected.y, 1e-4);
    EXPECT_NEAR(actual.z, expected.z, 1e-4);
}

TEST(GreatTrees, StandWhereTheyAlwaysStood) {
    const GreatTreeRecord& tree = greatTreeTable()[0];
    EXPECT_EQ(greatTreeSeed(tree), 0xa48542cdf194dcabu);
    EXPECT_EQ(greatTreeSeed(greatTreeTable()[4]), 0x64273e81ef4e068eu);
    EXPECT_NEAR(greatTreeTable()[4].groundY, 1322.598, 1e-3);
    EXPECT_NEAR(greatTreeTable()[6].groundY, 719, 1e-3);
    EXPECT_NEAR(tree.groundY, 123.585, 1e-3);
    expectNear(greatTreeStemPoint(tree, 0.5), {2398.2845, 142.7850, -1381.7345});
    expectNear(greatTreeLimbPoint(tree, 0, 1), {2412.1029, 155.9748, -1376.4386});
}

TEST(GreatTrees, ModelsKeepTheirSize) {
    struct Case {
        std::size_t row;
        bool full;
        std::size_t vertices;
    };
    for (const Case& c :
         {Case{0, true, 8776}, Case{1, true, 8344}, Case{0, false, 1949}, Case{1, false, 1949}}) {
        const GreatTreeRecord& tree = greatTreeTable()[c.row];
        MeshBuilder mesh;
        buildGreatTreeMesh(mesh, {tree.x, 0, tree.z}, tree, greatTreeSeed(tree), c.full);
        EXPECT_EQ(mesh.vertices.size(), c.vertices) << c.row << (c.full ? " near" : " far");
    }
}

TEST(GreatTrees, StandInTheGroundOnAnySlope) {
    for (const GreatTreeRecord& tree : greatTreeTable()) {
        // The origin has height 0, so the mesh's y values are world heights and can be compared
        // with the ground directly.
        const Vec3 origin{tree.x, 0, tree.z};
        MeshBuilder mesh;
        buildGreatTreeMesh(mesh, origin, tree, greatTreeSeed(tree), true);
        // The whole ring must be below the ground at its own spot, or a gap would show on the
        // downhill side.
        for (std::size_t i = 0; i < 29; ++i) {  // the open end of the trunk
            const MeshVertex& vertex = mesh.vertices[i];
            EXPECT_LT(vertex.y, groundHeightAt(origin + Vec3{vertex.x, 0, vertex.z})) << tree.x;
        }
    }
}

TEST(GreatTrees, TrunksStopWhatMovesCrownsDoNot) {
    const GreatTreeRecord& tree = greatTreeTable()[0];
    // Sweeps 40 m along x through the trunk's axis. The result is the fraction travelled before a
    // hit: 0.4102 means 16.4 m, about 3.6 m short of the axis, and 1 means a free path.
    const auto crossing = [&](double height) {
        const Vec3 middle{tree.x, tree.groundY + height, tree.z}, west{20, 0, 0};
        return segmentHitsPlaceItems(middle - west, middle + west, 0.2);
    };
    EXPECT_NEAR(crossing(1), 0.4102, 1e-4);
    EXPECT_EQ(crossing(0.8 * tree.height), 1);
    EXPECT_EQ(segmentHitsPlaceItems(greatTreeStemPoint(tree, 0.1), {}, 0), 0) << "from within the trunk";
}

}  // namespace
