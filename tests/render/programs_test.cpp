/*
 * Draws with many pairs of vertex and pixel programs while the constants change from draw to draw,
 * and checks that the process hardly grows. A table names the pairs as pointers to members of
 * Programs, and one lambda uploads new constants, draws and waits for the card. The constants run
 * on from pair to pair. Each pair is warmed up first, so that the memory is compared between two
 * states in which its programs have already been used.
 */
#include "render/programs.h"

#include <gtest/gtest.h>

#include "platform/system.h"
#include "render/frame/day_colours.h"
#include "render/scene.h"

namespace {

// A failed reading fails the test but does not end it.
std::uint64_t memoryInUse() {
    ProcessFigures figures;
    EXPECT_TRUE(readProcessFigures(figures));
    return figures.privateUsage;
}

// Software drivers compile a program anew for each value of the constants that alone decide a branch, and
// keep what they compiled: a few frames of that fill the memory.
TEST(Programs, AreNotCompiledAnewForNewConstants) {
    using P = Programs;
    const struct {
        const char* name;
        GpuProgram P::*vertex, P::*pixel;
    } pairs[] = {
        {"shade", &P::terrain, &P::shade},
        {"riverSurface", &P::terrain, &P::riverSurface},
        {"lacquer", &P::planking, &P::lacquer},
        {"bedrock", &P::geology, &P::bedrock},
        {"leafColour", &P::leaves, &P::leafColour},
        {"leafVisible", &P::leaves, &P::leafVisible},
        {"palmLight", &P::finger, &P::palmLight},
        {"lightStone", &P::screen, &P::lightStone},
        {"highStone", &P::screen, &P::highStone},
        {"clouds", &P::screen, &P::clouds},
        {"gatherExact", &P::screen, &P::gatherExact},
        {"gatherBanks", &P::screen, &P::gatherBanks},
        {"settleMist", &P::screen, &P::settleMist},
        {"integrateMist", &P::screen, &P::integrateMist},
        {"compose", &P::sunlitScreen, &P::compose},
        {"composeExact", &P::sunlitScreen, &P::composeExact},
        {"highView", &P::sunlitScreen, &P::highView},
    };
    Gpu gpu{{.validate = true, .slotKinds = slotKinds()}};
    ASSERT_EQ(gpu.open(0), 0);
    Programs programs, forSimplePictures;
    // Loading the set for simple pictures must give the same result as loading the full one.
    EXPECT_EQ(loadPrograms(gpu, programs), loadPrograms(gpu, forSimplePictures, true));
    const GpuTexture picture = gpu.createTarget(16, 16, GpuFormat::RGBA16Float);
    // No vertex data is handed over: what the triangle looks like does not matter, as the picture
    // is not read.
    const GpuBuffer vertices = gpu.createBuffer(BufferUse::Vertices, 3 * sizeof(MeshVertex));
    gpu.setTargets({&picture});
    gpu.setViewport(0, 0, 16, 16);
    gpu.setVertices(vertices);

    FrameConstants constants;  // at sunset, in the default view
    WeatherSample weather{};
    constants.watch.x = 0.3f;
    constants.vp.fill(0.5f);
    constants.rasterInfo = {16, 16, 1.0f / 16, 1.0f / 16};
    constants.viewDir = {0, 0, 1, 0};
    constants.daylight = {0.35f, 0.85f, 0.4f, 1};
    constants.upperSky = {5e-6f, 0, 0, 24576};
    constants.phase.w = 1;
    const auto draw = [&](int times) {
        for (int i = 0; i < times; ++i) {
            constants.eyeTime.w += 1;
            gpu.setConstants(0, &constants, sizeof constants);
            // Slot 1 gets the first 64 bytes of the same constants, enough for one 4 x 4 matrix of
            // floats.
            gpu.setConstants(1, &constants, 64);
            // The sum is made after slot 0 was filled, so the colours run one step ahead: the
            // first draw has 0.3 in slot 0 and colours for 0.3001.
            weather.night = constants.watch.x += 1e-4f;  // every colour of the day changes
            const DayColours colours = coloursOfDay(weather, constants);
            gpu.setConstants(2, &colours, sizeof colours);
            gpu.draw(3);
        }
        // Without the wait, work of the driver could still be going on when the memory is read.
        gpu.waitFor(gpu.submit(), 60);
    };
    for (const auto& [name, vertex, pixel] : pairs) {
        gpu.setPrograms(programs.*vertex, &(programs.*pixel));
        // These draws take the first compilation and the first buffers out of the measurement.
        draw(5);
        const std::uint64_t before = memoryInUse();
        draw(20);
        // 8 << 20 is 8 MiB for 20 draws, about 0.4 MiB a draw.
        EXPECT_LT(memoryInUse(), before + (8 << 20)) << name;
    }
}

}  // namespace
