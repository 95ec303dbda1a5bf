// The graphics header on whatever card there is, under the validation layer, without a screen.
#include "platform/gpu.h"

#include <gtest/gtest.h>

#include "foundation/mesh.h"
#include "render/programs.h"

namespace {

// The card is opened and the programs are loaded before each test. `options` is static because it
// runs while `gpu`, the first member, is still being built.
struct GpuTest : testing::Test {
    GpuTest() : gpu(options()) {
        gpu.open(0);
        loadPrograms(gpu, programs);
    }
    static GpuOptions options() {
        GpuOptions options;
        options.validate = true;
        options.slotKinds[1] = TextureKind::Depth;
        return options;
    }
    // The bytes go into a vector of its own, so that a test can compare them after the copy is
    // gone.
    std::vector<std::uint8_t> read(const GpuTexture& texture) {
        const GpuCopy copy = gpu.startCopy(texture);
        const auto pixels = gpu.pixels(copy);
        return {pixels.begin(), pixels.end()};
    }

    Gpu gpu;
    Programs programs;
};

TEST_F(GpuTest, TexturesTravelThereAndBack) {
    std::vector<std::uint8_t> picture(64 * 16 * 4);
    // Neighbouring bytes differ, so swapped channels would show: the first pixel holds 0, 7, 14,
    // 21, and byte 37 wraps from 259 to 3.
    for (std::size_t i = 0; i < picture.size(); ++i) picture[i] = static_cast<std::uint8_t>(i * 7);
    const GpuTexture target = gpu.createTarget(64, 16, GpuFormat::BGRA8);
    gpu.updateTexture(target, picture.data());
    EXPECT_EQ(read(target), picture);
}

TEST_F(GpuTest, ClearsCountWithoutADraw) {
    const GpuTexture a = gpu.createTarget(8, 8, GpuFormat::BGRA8),
                     b = gpu.createTarget(8, 8, GpuFormat::BGRA8);
    // The target changes straight after the clear, with no draw between. The clear of the first
    // texture must be carried out all the same.
    gpu.setTargets({&a});
    gpu.clearColour(1, 0, 0, 1);
    gpu.setTargets({&b});
    gpu.clearColour(0, 1, 0, 1);
    // In BGRA order byte 1 is green and byte 2 is red.
    EXPECT_EQ(read(b)[1], 255);
    EXPECT_EQ(read(a)[2], 255);
}

TEST_F(GpuTest, MeshesStandUprightAndHideWhatLiesBehind) {
    // Two squares, the far one higher: up is up, and the near one wins in reversed depth.
    MeshBuilder mesh;
    addQuad(mesh, {-1, -1, 0.75}, {-1, 0.5, 0.75}, {1, 0.5, 0.75}, {1, -1, 0.75}, {0xFF0000, 0});
    addQuad(mesh, {-1, -1, 0.25}, {-1, 1, 0.25}, {1, 1, 0.25}, {1, -1, 0.25}, {0x0000FF, 0});
    const GpuBuffer vertices =
        gpu.createBuffer(BufferUse::Vertices, mesh.vertices.size() * 32, mesh.vertices.data());
    const GpuBuffer indices =
        gpu.createBuffer(BufferUse::Indices, mesh.indices.size() * 4, mesh.indices.data());
    const GpuTexture depth = gpu.createTarget(16, 16, GpuFormat::Depth32);
    gpu.setTargets({}, &depth);
    // In reversed depth 0 is the farthest value, so the first square passes GreaterEqual wherever
    // it lies.
    gpu.clearDepth(0);
    gpu.setViewport(0, 0, 16, 16);
    std::array<float, 176> frame{};
    // Sets elements 44, 49, 54 and 59, the diagonal of a 4 x 4 matrix. With the identity as model
    // matrix too, the corners above are already clip positions.
    for (int i = 0; i < 4; ++i) frame[44 + 5 * i] = 1;  // lightVP
    const std::array<float, 16> model{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};
    gpu.setConstants(0, frame.data(), sizeof frame);
    gpu.setConstants(1, model.data(), sizeof model);
    gpu.setPrograms(programs.shadowVS, nullptr);
    gpu.setDepth(DepthMode::GreaterEqual);
    gpu.setCull(CullMode::Back);
    gpu.setVertices(vertices);
    // `true` matches the 4 bytes an index that the buffer was filled with.
    gpu.setIndices(indices, true);
    gpu.drawIndexed(0, 12);
    const std::vector<std::uint8_t> bytes = read(depth);
    const auto* depths = reinterpret_cast<const float*>(bytes.data());
    // The middle of row 1 lies at y = 1 - 2 * 1.5 / 16 = 0.81, above the near square's edge at
    // 0.5, so the far one shows.
    EXPECT_EQ(depths[1 * 16 + 8], 0.25f);
    // Row 12 lies at y = -0.56, where both squares are. The far one is drawn second and must fail,
    // as 0.25 is less than 0.75.
    EXPECT_EQ(depths[12 * 16 + 8], 0.75f);
}

}  // namespace
