// The painted textures, by their means and a few texels. A byte may round either way.
#include <gtest/gtest.h>

#include <array>

#include "foundation/noise.h"
#include "foundation/painted_texture.h"
#include "world/weather/weather_fields.h"

namespace {

using Rgba = std::array<double, 4>;

Rgba meanOf(const PaintedTexture& texture, int slice = 0) {
    const bool isArray = texture.shape == PaintedTexture::Shape::Array;
    const std::size_t texels = texture.bytes.size() / 4 / (isArray ? std::size_t(texture.slices) : 1);
    Rgba mean{};
    for (std::size_t i = 0; i < texels * 4; ++i)
        mean[i % 4] += texture.bytes[std::size_t(slice) * texels * 4 + i] / double(texels);
    return mean;
}

struct TexelCase {
    int x, y, z;
    Rgba rgba;
};

void expectTexel(const PaintedTexture& texture, const TexelCase& expected) {
    const std::size_t at =
        4 * (std::size_t(expected.x) +
             std::size_t(texture.width) *
                 (std::size_t(expected.y) + std::size_t(texture.height) * std::size_t(expected.z)));
    for (std::size_t k = 0; k < 4; ++k)
        EXPECT_NEAR(texture.bytes[at + k], expected.rgba[k], 1)
            << "channel " << k << " at " << expected.x << " " << expected.y << " " << expected.z;
}

void expectMean(const PaintedTexture& texture, const Rgba& expected, int slice = 0) {
    const Rgba mean = meanOf(texture, slice);
    for (std::size_t k = 0; k < 4; ++k) EXPECT_NEAR(mean[k], expected[k], 0.006) << "channel " << k;
}

TEST(Fields, WeatherVoxels) {
    const PaintedTexture voxels = seedWeatherVoxels();
    EXPECT_EQ(voxels.bytes.size(), 3538944u);
    expectMean(voxels, {123.31, 131.81, 127.56, 126.99});
    for (const TexelCase& c : {TexelCase{0, 0, 0, {67, 92, 18, 59}}, TexelCase{0, 0, 1, {85, 128, 37, 63}},
                               TexelCase{50, 50, 50, {124, 64, 117, 140}}})
        expectTexel(voxels, c);
}

TEST(Fields, WeatherGrid) {
    const PaintedTexture grid = fillWeatherGrid();
    expectMean(grid, {174.69, 121.59, 128.93, 127.50});
    for (const TexelCase& c :
         {TexelCase{0, 0, 0, {206, 100, 113, 132}}, TexelCase{512, 512, 0, {163, 110, 103, 128}}})
        expectTexel(grid, c);
}

}  // namespace
