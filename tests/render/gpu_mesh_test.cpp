// Meshes on their way to the graphics card, on a device without a window.
#include <gtest/gtest.h>

#include "diagnostics/guard/resource_guard.h"
#include "render/renderer.h"
#include "render/scene.h"
#include "world/tiles/tile_mesh.h"

namespace {

// Every test gets a fresh guard and renderer, set up in this order before its body runs. The guard
// is declared first, so it is destroyed after the renderer that was created with it.
struct Transfer : testing::Test {
    ResourceGuard guard;
    Renderer renderer;

    Transfer() {
        createSceneRenderer(renderer, guard, true);
        initRenderer(renderer);
    }
};

// Triangles of one material each, on vertices of their own.
MeshBuilder trianglesOf(std::initializer_list<double> materials) {
    MeshBuilder mesh;
    for (const double material : materials)
        addFlatTriangle(mesh, {1, 2, 3}, {5, 2, 3}, {1, 8, 9}, {0x808080, material});
    return mesh;
}

TEST_F(Transfer, IndexWidthFollowsTheVertexCount) {
    // With 65536 vertices the highest index is 65535, which would still fit 16 bits, yet that mesh
    // is expected to be wide. The limit is the count, not the index.
    for (const auto& [vertices, wide] : {std::pair{65535, false}, {65536, true}}) {
        MeshBuilder mesh;
        mesh.vertices.resize(vertices);
        mesh.indices = {0, 1, static_cast<std::uint32_t>(vertices - 1)};
        const GpuMesh gpu = transferMesh(renderer, mesh, 0);
        EXPECT_EQ(gpu.wideIndices, wide);
        // 32 bytes a vertex plus three indices of 4 or 2 bytes: 65535 vertices make 2097120 + 6.
        EXPECT_EQ(gpu.bytes, 32u * vertices + (wide ? 12 : 6));
    }
    EXPECT_EQ(renderer.counters.narrowMeshes, 1u);
    EXPECT_EQ(renderer.counters.wideMeshes, 1u);
    // Three indices at 2 bytes less for the narrow mesh; the wide one adds nothing.
    EXPECT_EQ(renderer.counters.indexBytesSaved, 6u);
}

TEST_F(Transfer, SectionsByMaterial) {
    const GpuMesh gpu =
        transferMesh(renderer,
                     trianglesOf({TileGround, TileGround, RiverWater, StreamWater, FallingWater, FlyingFoam,
                                  Metal, LeafCard, LeafCard + 9, FirstNearLeaf, LastNearLeaf}),
                     24);
    // Three indices a triangle: two of ground, two of water, two blended, one of metal. The
    // leaves' 12 include the 6 of the near leaves.
    EXPECT_EQ(gpu.ground, 6u);
    EXPECT_EQ(gpu.water, 6u);
    EXPECT_EQ(gpu.blended, 6u);
    EXPECT_EQ(gpu.trunks(), 3u);
    EXPECT_EQ(gpu.leaves, 12u);
    EXPECT_EQ(gpu.nearLeaves, 6u);
    // The middle of the box from (1, 2, 3) to (5, 8, 9).
    EXPECT_EQ(gpu.nearLeafCentre, (Vec3{3, 5, 6}));
    EXPECT_EQ(gpu.centre, (Vec3{128, 5, 128})) << "the box holds the whole 256 m square";
}

TEST_F(Transfer, RefusesBrokenMeshes) {
    MeshBuilder mesh = trianglesOf({0});
    // The triangle has vertices 0 to 2, so 3 is the first index that must be refused.
    mesh.indices[1] = 3;
    EXPECT_THROW(transferMesh(renderer, mesh, 0), std::runtime_error) << "an index past the vertices";
    mesh = trianglesOf({9});
    mesh.indices.push_back(0);
    EXPECT_THROW(transferMesh(renderer, mesh, 24), std::runtime_error) << "a leaf section of four indices";
}

TEST_F(Transfer, MeasuresHowWellReducedTablesFit) {
    const MeshBuilder plain = buildTerrainTile({{2, 2, 1}, 48}).mesh;
    const GpuMesh tile = transferMesh(renderer, plain, 48);
    EXPECT_GT(tile.errorBy2, 0.001f);
    EXPECT_LT(tile.errorBy2, 20.0f);
    EXPECT_EQ(tile.errorBy4, 1e9f) << "for full detail only";

    // With all vertices at one height a table of fewer points loses nothing, so the error must all
    // but vanish.
    MeshBuilder flat = plain;
    for (MeshVertex& vertex : flat.vertices) vertex.y = 100;
    EXPECT_LT(transferMesh(renderer, flat, 48).errorBy2, 1e-4f);
}

}  // namespace
