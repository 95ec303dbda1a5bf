// Meshes on their way to the card: sections, index width, and how well a tile can be drawn with less.
#include "render/gpu_mesh.h"

#include <gtest/gtest.h>

#include <stdexcept>

#include "diagnostics/guard/resource_guard.h"
#include "render/renderer.h"
#include "render/scene.h"

namespace {

struct GpuMeshTest : testing::Test {
    GpuMeshTest() {
        createSceneRenderer(renderer, guard, true);
        GpuOptions options;
        options.validate = true;
        renderer.gpu = std::make_unique<Gpu>(options);
        renderer.gpu->open(0);
    }
    // One triangle for each material, in order.
    static MeshBuilder triangles(std::initializer_list<double> materials) {
        MeshBuilder mesh;
        for (const double material : materials)
            addFlatTriangle(mesh, {0, 0, 0}, {0, 0, 1}, {1, 0, 0}, 0, material);
        return mesh;
    }
    // The grid of a tile with height(column, row).
    template <typename Height>
    static MeshBuilder grid(int segments, Height height) {
        MeshBuilder mesh;
        const double pitch = 256.0 / segments;
        for (int row = 0; row <= segments; ++row) {
            for (int column = 0; column <= segments; ++column) {
                addVertex(mesh, {column * pitch, height(column, row), row * pitch}, WorldUp, 0, 0);
            }
        }
        for (int row = 0; row < segments; ++row) {
            for (int column = 0; column < segments; ++column) {
                const auto a = static_cast<std::uint32_t>(row * (segments + 1) + column);
                const auto b = a + static_cast<std::uint32_t>(segments) + 1;
                addTriangleIndices(mesh, a, b, a + 1);
                addTriangleIndices(mesh, a + 1, b, b + 1);
            }
        }
        return mesh;
    }

    ResourceGuard guard;
    Renderer renderer;
};

TEST_F(GpuMeshTest, FindsTheSectionsOfAWorldMesh) {
    const GpuMesh mesh =
        transferMesh(renderer, triangles({0, 0, 7, 7.0625, 7.25, 8, 4, 6, 8.25, 9, 17, 12, 15}), 1);
    EXPECT_EQ(mesh.ground, 6u);
    EXPECT_EQ(mesh.water, 6u);
    EXPECT_EQ(mesh.blended, 6u);
    EXPECT_EQ(mesh.trunks(), 9u);
    EXPECT_EQ(mesh.leaves, 12u);
    EXPECT_EQ(mesh.nearLeaves, 6u);
    EXPECT_NEAR(mesh.nearLeafRadius, 1 + std::sqrt(0.5), 1e-6);
}

TEST_F(GpuMeshTest, RefusesBrokenMeshes) {
    MeshBuilder beyond = triangles({0});
    beyond.indices[2] = 3;
    EXPECT_THROW(transferMesh(renderer, beyond, 0), std::runtime_error);
    MeshBuilder partial = triangles({0, 9});
    partial.indices.push_back(5);
    EXPECT_THROW(transferMesh(renderer, partial, 1), std::runtime_error);
}

TEST_F(GpuMeshTest, NarrowsIndicesUpTo65535Vertices) {
    MeshBuilder mesh = triangles({0});
    mesh.vertices.resize(65535);
    EXPECT_EQ(transferMesh(renderer, mesh, 0).bytes, 65535 * 32 + 3 * 2u);
    mesh.vertices.resize(65536);
    EXPECT_EQ(transferMesh(renderer, mesh, 0).bytes, 65536 * 32 + 3 * 4u);
    EXPECT_EQ(renderer.counters.indexBytesSaved, 6u);
}

TEST_F(GpuMeshTest, MeasuresWhatReducedTablesWouldMiss) {
    const GpuMesh slope = transferMesh(renderer, grid(96, [](int c, int r) { return 2.0 * c + r; }), 96);
    EXPECT_LT(slope.errorBy2, 1e-3);
    EXPECT_LT(slope.errorBy4, 1e-3);
    // One vertex that only the table by 4 leaves out, and one that both do.
    const auto spike = [](int column, int row) {
        return grid(96, [=](int c, int r) { return c == column && r == row ? 5.0 : 0.0; });
    };
    const GpuMesh kept = transferMesh(renderer, spike(50, 50), 96),
                  lost = transferMesh(renderer, spike(51, 51), 96);
    EXPECT_NEAR(kept.errorBy4, 5, 1e-5);
    EXPECT_NEAR(lost.errorBy2, 5, 1e-5);
    EXPECT_EQ(transferMesh(renderer, grid(48, [](int, int) { return 0.0; }), 48).errorBy4, 1e9f);
}

}  // namespace
