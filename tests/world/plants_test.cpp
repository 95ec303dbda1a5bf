/*
 * Builds plants, stones and trees into fresh meshes and checks what the vertices carry: counts,
 * colours, materials, normals and the data packed into them. Leaf vertices use their fields in
 * special ways: the top byte of the colour tells the corner, and the length of the normal tells
 * the depth in the crown. The tests of leaf balls read the same vertices through ballOf. Most
 * models are built at a fixed spot with a fixed seed, so the counts are exact.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <functional>

#include "world/layout/reed_bend.h"
#include "world/layout/sites.h"
#include "world/layout/start_anchor.h"
#include "world/vegetation/groves.h"
#include "world/vegetation/leaf_balls.h"
#include "world/vegetation/plant_parts.h"
#include "world/vegetation/small_plants.h"
#include "world/vegetation/stones.h"
#include "world/vegetation/trees.h"

namespace {

const Vec3 LevelGround = SiteAnchorTable[RainHouse].position;  // the terrace of the Rain House

TEST(Plants, EveryModelHasItsSize) {
    // Returns a function that plants the same tree with only the detail changed, so the differing
    // counts below come from the detail alone.
    const auto plant = [](int detail) {
        return [=](MeshBuilder& mesh) { plantTree(mesh, LevelGround, {LevelGround, 10, 77, false, detail}); };
    };
    const auto grove = [](GroveTreeForm form) {
        return [=](MeshBuilder& mesh) {
            const auto [x, y, z] = LevelGround;
            addGroveTree(mesh, LevelGround, {x, y, z, 10, 0.5, 77, false}, form);
        };
    };
    struct Case {
        const char* name;
        // The adders are lambdas of different types, so std::function is needed to keep them in
        // one array.
        std::function<void(MeshBuilder&)> add;
        std::size_t vertices;
    };
    const Case cases[] = {
        {"low tree", plant(12), 48},
        {"low tree with limbs", plant(24), 131},
        {"full tree", plant(48), 849},
        {"rich tree", plant(60), 4012},
        {"plain grove tree", grove(GroveTreeForm::Plain), 60},
        {"ordinary grove tree", grove(GroveTreeForm::Ordinary), 120},
        {"full grove tree", grove(GroveTreeForm::Full), 774},
        {"shrub", [](auto& mesh) { addShrubCluster(mesh, {}, 1, 5); }, 88},
        {"stems", [](auto& mesh) { addStemCluster(mesh, {}, 1, 5, false); }, 12},
        {"flower", [](auto& mesh) { addFlowerCluster(mesh, {}, 5, 1, true); }, 24},
        {"tuft of 7 blades", [](auto& mesh) { addPlantTuft(mesh, {}, 1, 5, 0.5, 4, 7); }, 28},
        {"pad", [](auto& mesh) { addLeafPad(mesh, {}, 0.1, 1, false, false); }, 302},
        {"slab",
         [](auto& mesh) {
             addIrregularSlab(mesh, {}, {1, 0, 0}, {0, 0, 1}, 0, 9);
         },
         72},
    };
    for (const Case& c : cases) {
        MeshBuilder mesh;
        c.add(mesh);
        EXPECT_EQ(mesh.vertices.size(), c.vertices) << c.name;
    }
}

TEST(Plants, TrunkTubeKeepsItsBarkInStripes) {
    const TrunkStation stations[] = {{{}, 1}, {{0, 10, 0}, 1}};
    MeshBuilder mesh;
    sweepTrunkTube(mesh, stations, 6, 11, 0x808080);
    ASSERT_EQ(mesh.vertices.size(), 12u);
    // Six sides between two stations make 12 triangles, and the other 4 are as many as a six-sided
    // cap takes.
    ASSERT_EQ(mesh.indices.size(), 3u * 16);
    for (std::size_t side = 0; side < 6; ++side) {
        // Vertex side and vertex 6 + side lie above each other, and equal colours there make the
        // stripe run up the trunk. The mask leaves out the top byte, which may differ.
        EXPECT_EQ(mesh.vertices[side].colour & 0xFFFFFF, mesh.vertices[6 + side].colour & 0xFFFFFF);
        // The normals lean down at the foot, to about -0.158, and up at the top, to about 0.296,
        // although the tube itself is straight.
        EXPECT_NEAR(mesh.vertices[side].ny, -0.16 / std::hypot(1, 0.16), 1e-6);
        EXPECT_NEAR(mesh.vertices[6 + side].ny, 0.31 / std::hypot(1, 0.31), 1e-6);
    }
}

TEST(Plants, BladeCarriesItsCoordinates) {
    MeshBuilder mesh;
    addFrondBlade(mesh, {.frond = {0, 1, 0},
                         .width = {1, 0, 0},
                         .normal = {0, 0, 1},
                         .colour = 0x112233,
                         .style = 3,
                         .ramp = 0.5});
    // Each value packs two numbers of four bits. The upper ones are 0, 12, 3 and 15, the lower 4
    // or 11, so the second corner is 16 * 12 + 4 = 196.
    const std::uint32_t corners[] = {16 * 0 + 4, 16 * 12 + 4, 16 * 3 + 11, 16 * 15 + 11};
    ASSERT_EQ(mesh.vertices.size(), std::size(corners));
    for (std::size_t i = 0; i < std::size(corners); ++i) {
        EXPECT_EQ(mesh.vertices[i].colour, corners[i] << 24 | 0x112233) << i;
        EXPECT_EQ(mesh.vertices[i].material, FirstNearLeaf) << i;
    }
}

TEST(Plants, LeavesTellHowDeepTheyLie) {
    MeshBuilder mesh;
    plantTree(mesh, LevelGround, {LevelGround, 10, 77, false, 60});
    addShrubCluster(mesh, {}, 1, 5);
    VertexBounds crown;
    double deepest = 1, outermost = 0;
    // Crown leaves have normals shorter than 1: the shorter the normal, the deeper the leaf lies.
    const auto depth = [](const MeshVertex& leaf) { return vectorLength({leaf.nx, leaf.ny, leaf.nz}); };
    for (const MeshVertex& vertex : mesh.vertices) {
        const double length = depth(vertex);
        if (length > 0.9) continue;  // bark and shrub
        crown.add(vertex);
        deepest = std::min(deepest, length);
        outermost = std::max(outermost, length);
    }
    EXPECT_LT(deepest, 0.2);
    EXPECT_NEAR(outermost, 0.88, 0.003);
    for (const MeshVertex& vertex : mesh.vertices) {
        // The bounds were taken from these same vertices, so exact equality finds those at the top
        // and at the lowest x. They lie on the outside and need long normals.
        if (vertex.y == crown.high.y || vertex.x == crown.low.x) {
            EXPECT_GT(depth(vertex), 0.8);
        }
    }
}

TEST(Plants, BallsOfLeavesStandForTheCardsOfCrowns) {
    for (const int detail : {12, 60}) {
        MeshBuilder mesh;
        plantTree(mesh, LevelGround, {LevelGround, 10, 77, false, detail});
        addShrubCluster(mesh, {}, 1, 5);
        std::vector<LeafBall> balls;
        std::vector<const MeshVertex*> covered;
        VertexBounds card;
        for (const MeshVertex& vertex : mesh.vertices) {
            if (vertex.material < LeafCard) continue;
            const LeafBall ball = ballOf(vertex);
            if (isNearLeaf(vertex.material)) {
                EXPECT_EQ(ball.reach, 0) << "a plant on the ground stays a card";
                continue;
            }
            EXPECT_GT(ball.reach, 0);
            // The upper four bits of the packed corner are 0 at a card's first vertex and 15 at
            // its last, so the bounds start afresh at the one and are complete at the other.
            const std::uint32_t corner = vertex.colour >> 28;
            if (corner == 0) card = {};
            card.add(vertex);
            if (corner == 15 && ball.side > 0) {
                // The ball may sit off the centre of its card, but by less than 0.3 of its side.
                EXPECT_LT(vectorLength(ball.middle - card.centre()), 0.3 * ball.side);
                balls.push_back(ball);
            }
            // A side of 0 marks a leaf without a ball of its own. It is remembered here and
            // checked after the loop, when the balls of the whole crown are known.
            if (ball.side == 0) covered.push_back(&vertex);
        }
        EXPECT_GT(covered.size(), balls.size());
        for (const MeshVertex* leaf : covered) {
            const Vec3 middle = ballOf(*leaf).middle;
            EXPECT_TRUE(std::ranges::any_of(balls, [&](const LeafBall& ball) {
                // Some ball has to lie near enough to stand in for the leaf: one with a side of 6
                // does so within 3 of its middle.
                return vectorLength(ball.middle - middle) < 0.5 * ball.side;
            })) << "a gap in the crown";
        }
    }
}

TEST(Plants, TheLargestCardsKeepLargeBalls) {
    MeshBuilder mesh;
    addFrondBlade(mesh, {.frond = {0, 40, 0}, .width = {40, 0, 0}, .normal = {0, 0, 1}, .style = 8});
    roundCrown(mesh, 0);
    // The ball's size must survive being stored in the vertex, so a card of 40 x 40 may not be cut
    // down to 30 or less.
    EXPECT_GT(ballOf(mesh.vertices[0]).side, 30);
}

TEST(Plants, BouldersAreClosedAndConvex) {
    for (const double size : {0.57, 0.5701, 2.0}) {
        MeshBuilder mesh;
        addBoulder(mesh, {}, {size, size, size}, 4, 0x123456);
        const auto at = [&](std::size_t i) {
            const MeshVertex& vertex = mesh.vertices[mesh.indices[i]];
            return Vec3{vertex.x, vertex.y, vertex.z};
        };
        double volume = 0;
        Vec3 area;  // sums to nothing over a closed surface
        for (std::size_t i = 0; i < mesh.indices.size(); i += 3) {
            // The cross product points out of the face and is twice its area long. Its product
            // with a corner, divided by 6, is the signed volume of the tetrahedron to the origin,
            // and these add up to the volume of a closed body.
            const Vec3 face = cross(at(i + 1) - at(i), at(i + 2) - at(i));
            volume += dot(at(i), face) / 6;
            area += face;
            // No vertex may lie in front of any face, which is what makes the body convex. The
            // face vector grows with the square of the size and the distance with the size, so the
            // tolerance grows with the cube.
            for (const MeshVertex& vertex : mesh.vertices)
                EXPECT_LT(dot(Vec3{vertex.x, vertex.y, vertex.z} - at(i), face), 1e-6 * size * size * size);
        }
        EXPECT_NEAR(vectorLength(area), 0, 1e-5 * size * size);
        EXPECT_GT(volume, 2 * size * size * size);
        for (const MeshVertex& vertex : mesh.vertices) {
            EXPECT_GE(vertex.colour >> 24, 13u);
            EXPECT_LE(vertex.colour >> 24, 141u);
        }
    }
}

TEST(Plants, TreesTakeTheFormOfTheirPlace) {
    // Colour of the first leaf, and how far the top leans from the foot.
    const auto leafColour = [](const TreeCandidate& tree) {
        MeshBuilder mesh;
        plantTree(mesh, tree.foot, tree);
        for (const MeshVertex& vertex : mesh.vertices)
            if (vertex.material >= LeafCard) return vertex.colour & 0xFFFFFF;
        // A tree without leaves gives black, which fails both colour checks below.
        return 0u;
    };
    const std::uint32_t red = leafColour({LevelGround, 10, 77, false, 60, 0});
    // Compares the red byte with twice the green one. The two candidates differ only in their last
    // field.
    EXPECT_GT(red >> 16, 2 * (red >> 8 & 0xFF)) << "the tree at the ghat is red";
    const std::uint32_t green = leafColour({LevelGround, 10, 77, false, 60, 1});
    EXPECT_LT(green >> 16, 2 * (green >> 8 & 0xFF));

    const Vec3 ghatTree = startTreeAnchor(0);
    EXPECT_NEAR(ghatTree.x, 2394.6164, 1e-4);
    EXPECT_NEAR(ghatTree.z, -1419.6496, 1e-4);
    const Vec3 inStonework = ghatLocalToWorld({-5, 0, -26});
    // The point starts at a local z of -26 and must be moved at least 1.922 m to pass. With false
    // as the first argument, x stays exactly as given.
    const Vec3 pushed = snapPlantPointToGround(true, {}, inStonework, 0.5);
    EXPECT_GE(worldToGhatLocal(pushed).z, -24.078) << "its roots stay out of the ghat";
    EXPECT_EQ(snapPlantPointToGround(false, {}, inStonework, 0).x, inStonework.x);
}

TEST(Plants, FlagstonesLieOnTheirGroundOnly) {
    // A stone 0.05 above the ground is laid and one at 0.06 is left out, so the limit lies between
    // them.
    for (const auto& [above, laid] : {std::pair{0.05, true}, std::pair{0.06, false}}) {
        MeshBuilder mesh;
        TileDetailTarget tile{mesh, {-1536, 0, -512}};
        placeFlagstoneOnGround(tile, {LevelGround + above * WorldUp, 0.5, 0.4, 0x777777, 3, 1});
        EXPECT_EQ(!mesh.vertices.empty(), laid) << above;
    }
}

}  // namespace
