// The painted textures, by their means and a few texels. A byte may round either way.
#include <gtest/gtest.h>

#include <array>
#include <cmath>
#include <span>
#include <string>
#include <vector>

#include "foundation/painted_texture.h"
#include "foundation/seed.h"
#include "world/rock/rock_relief.h"
#include "world/vegetation/branch_maps.h"
#include "world/vegetation/branch_sketch.h"
#include "world/vegetation/far_woods.h"
#include "world/vegetation/garden_map.h"
#include "world/vegetation/groves.h"
#include "world/vegetation/meadow_maps.h"
#include "world/water/water_fields.h"
#include "world/weather/weather_fields.h"

namespace {

using Rgba = std::array<double, 4>;

// Width and height halve with each mip while depth stays whole. A 512 x 512 x 1 shape at mip 1
// takes 256 * 256 * 4 = 262144 bytes.
std::size_t mipBytes(const TextureShape& shape, int mip) {
    const std::size_t width = std::size_t(shape.width) >> mip, height = std::size_t(shape.height) >> mip;
    return width * height * std::size_t(shape.depth) * 4;
}

// The first mip of one layer.
std::span<const std::uint8_t> layerOf(const PaintedTexture& texture, int layer = 0) {
    // Layers follow one another, each with its own mips, so the step between them is the total
    // size divided by the layer count. Only the first mip is handed out; the smaller ones lie
    // behind the end of the span.
    const std::size_t layerBytes = texture.bytes.size() / std::size_t(texture.shape.layers);
    return std::span(texture.bytes).subspan(std::size_t(layer) * layerBytes, mipBytes(texture.shape, 0));
}

void expectMean(std::span<const std::uint8_t> bytes, const Rgba& expected) {
    Rgba sum{};
    // Channels are interleaved, so the remainder by 4 names the channel.
    for (std::size_t i = 0; i < bytes.size(); ++i) sum[i % 4] += bytes[i];
    // There are size / 4 texels, hence the factor of 4. Over 512 x 512 texels a tolerance of 0.006
    // lets a channel's sum drift by about 1573.
    for (std::size_t k = 0; k < 4; ++k)
        EXPECT_NEAR(sum[k] * 4 / double(bytes.size()), expected[k], 0.006) << "channel " << k;
}

struct TexelCase {
    int x, y, z;
    Rgba rgba;
};

void expectTexel(const PaintedTexture& texture, const TexelCase& expected) {
    const TextureShape& shape = texture.shape;
    // No layer or mip offset is added, so this reaches texels of the first mip of layer 0 only. x
    // runs fastest, then y, then z.
    const std::size_t at =
        4 * std::size_t(expected.x + shape.width * (expected.y + shape.height * expected.z));
    for (std::size_t k = 0; k < 4; ++k)
        EXPECT_NEAR(texture.bytes[at + k], expected.rgba[k], 1)
            << "channel " << k << " at " << expected.x << " " << expected.y << " " << expected.z;
}

TEST(Fields, WeatherVoxels) {
    const PaintedTexture voxels = seedWeatherVoxels();
    // As many bytes as 96 x 96 x 96 texels of four bytes take.
    EXPECT_EQ(voxels.bytes.size(), 3538944u);
    expectMean(layerOf(voxels), {123.31, 131.81, 127.56, 126.99});
    for (const TexelCase& c : {TexelCase{0, 0, 0, {67, 92, 18, 59}}, TexelCase{0, 0, 1, {85, 128, 37, 63}},
                               TexelCase{50, 50, 50, {124, 64, 117, 140}}})
        expectTexel(voxels, c);
}

TEST(Fields, WeatherGrid) {
    const PaintedTexture grid = fillWeatherGrid();
    expectMean(layerOf(grid), {174.69, 121.59, 128.93, 127.50});
    for (const TexelCase& c :
         {TexelCase{0, 0, 0, {206, 100, 113, 132}}, TexelCase{512, 512, 0, {163, 110, 103, 128}}})
        expectTexel(grid, c);
}

TEST(Fields, Watersheds) {
    const PaintedTexture map = computeWatershedMap();
    expectTexel(map, {256, 256, 0, {73, 0, 0, 0}});
    const double texels = 512 * 512;
    // The means are written as whole sums over the texel count, the first being about 247.24.
    expectMean(layerOf(map), {64811730 / texels, 1678992 / texels, 1169626 / texels, 119677 / texels});
}

TEST(Fields, WaveGrids) {
    const PaintedTexture waves = paintWaveGrids();
    // 349524 is four bytes for each texel of a full mip chain from 256 x 256 down to 1 x 1.
    EXPECT_EQ(waves.bytes.size(), 349524u);
    // The bytes hold signed values, so a stored 233 reads as -23.
    const auto slope = [&](std::size_t i) { return static_cast<std::int8_t>(waves.bytes[i]); };
    const int first[] = {6, 41, -23, 28};
    double squares[2] = {};
    for (std::size_t i = 0; i < 4; ++i) EXPECT_NEAR(slope(i), first[i], 1);
    // Channels 0 and 1 add up in squares[0], 2 and 3 in squares[1], so each sum holds squared
    // lengths of a pair of components. Dividing by 127 squared brings full scale to 1. The bound
    // ends the loop with the first mip.
    for (std::size_t i = 0; i < 4 * 256 * 256; ++i) squares[i % 4 / 2] += slope(i) * slope(i) / (127.0 * 127);
    for (const double sum : squares) EXPECT_NEAR(std::sqrt(sum / (256 * 256)), 0.352, 0.002);
}

TEST(Fields, RiverChart) {
    const RiverChart chart = paintRiverChart();
    EXPECT_EQ(chart.texture.bytes.size(), 655360u);
    EXPECT_NEAR(chart.length, 5004.76, 0.005);
    EXPECT_NEAR(chart.travelTime, 2477.9, 0.05);
}

TEST(Fields, RockRelief) {
    const PaintedTexture relief = buildRockReliefTexture();
    EXPECT_EQ(relief.bytes.size(), 2 * 5592404u);
    expectMean(layerOf(relief), {130.278, 129.557, 127.5, 127.5});
    expectTexel(relief, {0, 0, 0, {147, 169, 146, 119}});
    // Each half of the bytes is one layer and ends with its smallest mip, so the four bytes before
    // each end are the last texel of that mip.
    for (const std::size_t end :
         {relief.bytes.size() / 2, relief.bytes.size()})  // both lie around the middle
        for (std::size_t k = 1; k <= 4; ++k) EXPECT_NEAR(relief.bytes[end - k], 128, 8);
}

TEST(Fields, BranchMaps) {
    struct Case {
        std::uint64_t draws;
        double covered;  // texels
    };
    const Case cases[] = {{3001, 50300},   {8656, 90059}, {1272, 33508}, {691, 58217},
                          {828, 35944},    {448, 47832},  {618, 39033},  {3961, 52480},
                          {11830, 115373}, {6796, 80217}, {9790, 97466}};
    const PaintedTexture maps = buildBranchMaps();
    EXPECT_EQ(maps.bytes.size(), 15379100u);
    for (int layer = 0; layer < BranchMapLayers; ++layer) {
        SCOPED_TRACE(layer);
        const Case& expected = cases[layer];
        // How far the generator's state has moved on from the layer's seed. The comparison is
        // exact, so a sketch that moves it by one more or less fails.
        EXPECT_EQ(growBranchSketch(layer).state - branchSketchSeed(layer), expected.draws);
        const std::span<const std::uint8_t> picture = layerOf(maps, layer);
        // Counts texels whose alpha is at least 128, from a texel offset within the layer. It
        // reads through data() because the smaller mips lie beyond the span that layerOf returns.
        const auto covered = [&](std::size_t from, std::size_t texels) {
            double count = 0;
            for (std::size_t i = 0; i < texels; ++i) count += picture.data()[4 * (from + i) + 3] >= 128;
            return count;
        };
        EXPECT_NEAR(covered(0, 512 * 512), expected.covered, 0.001 * expected.covered);
        // Seen from afar a plant covers as much as from near.
        const std::size_t thirdMip = 512 * 512 + 256 * 256 + 128 * 128;
        // The offset skips the three larger mips, 344064 texels in all. Each texel here stands for
        // 8 x 8 of the first mip, hence the factor of 64: for 50300 covered texels about 786 are
        // expected. Such coarse steps need the wider tolerance of a tenth.
        EXPECT_NEAR(covered(thirdMip, 64 * 64) * 64, expected.covered, 0.1 * expected.covered);
    }
}

// From afar woods are painted where near the eye the trees of the tiles stand.
TEST(Fields, WoodsAreDenseWhereTreesStand) {
    const PaintedTexture woods = paintWoodMap();
    // This map is read as one byte for each texel, unlike the four-channel ones above.
    const std::span picture = std::span(woods.bytes).first(2048 * 2048);
    // Texels are 16 m wide and the world's origin falls on texel 1024, so -4992 m gives -312 +
    // 1024 = 712.
    const auto texel = [](double metres) { return static_cast<std::size_t>(metres / 16 + 1024); };
    double atTrees = 0, everywhere = 0;
    const std::span<const GroveTree> trees = windStepsTreeList();
    for (const GroveTree& tree : trees) atTrees += picture[2048 * texel(tree.z) + texel(tree.x)];
    for (const std::uint8_t density : picture) everywhere += density;
    // The mean under the trees must beat the overall mean by more than 10 of the 255 levels.
    EXPECT_GT(atTrees / double(trees.size()), 10 + everywhere / double(picture.size()));
}

// The shaders count on the average height and brightness of the lawn, and lay it on without a seam.
TEST(Fields, MeadowMaps) {
    const PaintedTexture maps = paintMeadowMaps();
    constexpr std::size_t Side = 1024;
    const std::span lawn = layerOf(maps), stands = layerOf(maps, 1);
    double height = 0, tone = 0, covered = 0, seam = 0, inside = 0;
    // One index walks both layers, which works because their first mips have the same size.
    for (std::size_t i = 0; i < lawn.size(); i += 4) {
        height += lawn[i];
        tone += lawn[i + 1];
        covered += stands[i + 3];
    }
    const double texels = Side * Side;
    EXPECT_NEAR(height / texels, 0.52 * 255, 2);
    EXPECT_NEAR(tone / texels, 0.42 * 255, 2);
    EXPECT_NEAR(covered / texels, 0.45 * 255, 5);
    for (std::size_t i = 0; i < 4 * Side; i += 4) {
        // The first and last rows become neighbours when the texture repeats, so their difference
        // is measured against that of rows 500 and 501, which are true neighbours. Only the first
        // channel is compared.
        seam += std::abs(lawn[i] - lawn[4 * Side * (Side - 1) + i]);
        inside += std::abs(lawn[4 * Side * 500 + i] - lawn[4 * Side * 501 + i]);
    }
    EXPECT_LT(seam, 1.4 * inside);
}

TEST(Fields, GardenMap) {
    const PaintedTexture garden = buildGardenMap();
    const Rgba means[] = {
        {78.18, 103.98, 16.36, 31.20}, {31.54, 46.48, 12.14, 16.54}, {53.33, 45.27, 29.64, 9.00}};
    for (int site = 0; site < 3; ++site) {
        SCOPED_TRACE(site);
        expectMean(layerOf(garden, site), means[site]);
    }
    // The seed is a global that buildGardenMap reads, so it must be put back for the tests that
    // follow. EXPECT_EQ lets the test run on to that line even when it fails.
    WorldSeed = 1;
    EXPECT_EQ(buildGardenMap().shape.layers, 1);
    WorldSeed = DefaultSeed;
}

}  // namespace
