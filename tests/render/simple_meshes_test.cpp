// Meshes for simple pictures: what is large comes first, and far leaves are few and large.
#include "render/simple_meshes.h"

#include <gtest/gtest.h>

#include "world/vegetation/plant_parts.h"

TEST(SimpleMeshes, LeaveOutWhatIsSmallAndThinTheLeaves) {
    MeshBuilder mesh;
    addFlatTriangle(mesh, {0, 0, 0}, {9, 0, 0}, {0, 0, 9}, {0, TileGround});
    for (const double size : {0.5, 3.0, 0.05})
        addFlatTriangle(mesh, {1, 0, 1}, {1 + size, 0, 1}, {1, 0, 1 + size}, {0, Bark});
    constexpr int leaves = 21;
    // 21 can be divided by 3 and by 7, so the thinned ranges hold whole numbers of leaves: 21, 7
    // and 3.
    for (int i = 0; i < leaves; ++i)
        addFrondBlade(mesh, {.root = {5, 1, 5}, .frond = {0, 2, 0}, .width = {1, 0, 0}, .fine = i % 2 == 0});

    const std::vector<SizedRun> solids = simplify(mesh, 48);
    // Three triangles of bark; the ground is not among the runs, or there would be 12 indices.
    EXPECT_EQ(countLarger(solids, 0), 9u);
    EXPECT_EQ(countLarger(solids, 1), 3u) << "the largest of three";
    // The second corner stands at 1 + size, so x = 4 tells the triangle of size 3 from the others.
    const MeshVertex& largest = mesh.vertices[mesh.indices[solids[0].first + 1]];
    EXPECT_EQ(largest.x, 4) << "stands first";
    EXPECT_EQ(mesh.vertices[mesh.indices[0]].material, TileGround) << "the ground stays in front";

    ASSERT_EQ(mesh.ranges.size(), 3u);
    double area = 0;
    for (const DetailRange& range : mesh.ranges) {
        // Six indices a leaf: 126, 42 and 18.
        EXPECT_EQ(range.count, 6u * leaves / (thinness(range) == 0 ? 1 : thinness(range) == 1 ? 3 : 7));
        const MeshVertex &left = mesh.vertices[mesh.indices[range.first]],
                         &right = mesh.vertices[mesh.indices[range.first + 2]],
                         &tip = mesh.vertices[mesh.indices[range.first + 1]];
        // The number of leaves times width and height of the first one. The first range sets the
        // measure, so with a third of the leaves each must cover three times as much.
        const double covered = range.count / 6 * (right.x - left.x) * (tip.y - left.y);
        if (area == 0) area = covered;
        EXPECT_NEAR(covered, area, 1e-3) << "fewer leaves cover as much";
    }
}

TEST(SimpleMeshes, TurnTrunksOutwardsAndGiveThinLeavesTwoFaces) {
    MeshBuilder mesh;
    // Both triangles are wound to face down: the cross product of (1, 0, 0) and (0, 0, 1) is (0,
    // -1, 0).
    for (const double material : {Bark, Litter})
        addFlatTriangle(mesh, {0, 0, 0}, {1, 0, 0}, {0, 0, 1}, {0, material});
    const auto facesUp = [&](std::size_t first) {
        const auto place = [&](std::size_t i) {
            const MeshVertex& vertex = mesh.vertices[mesh.indices[first + i]];
            return Vec3{vertex.x, vertex.y, vertex.z};
        };
        return cross(place(1) - place(0), place(2) - place(0)).y > 0;
    };
    // Normals that point up now contradict the winding, which is what the call has to settle.
    for (MeshVertex& vertex : mesh.vertices) vertex.ny = 1;
    ASSERT_FALSE(facesUp(0));

    turnOutwards(mesh);
    EXPECT_TRUE(facesUp(0)) << "as its normals say";
    // Three indices of bark, turned over, and twice three of litter, one triangle for each side.
    ASSERT_EQ(mesh.indices.size(), 9u);
    EXPECT_NE(facesUp(3), facesUp(6)) << "back to back";
}
