// Draws the painted textures, to look at them: each channel becomes a grey picture, R G B A from left to
// right; slices and layers follow downwards.
//
//     texture_sheets FOLDER
#include <cstdio>
#include <exception>
#include <string>
#include <vector>

#include "foundation/painted_texture.h"
#include "platform/picture.h"
#include "world/rock/rock_relief.h"
#include "world/vegetation/branch_maps.h"
#include "world/vegetation/garden_map.h"
#include "world/vegetation/meadow_maps.h"
#include "world/water/water_fields.h"
#include "world/weather/weather_fields.h"

namespace {

// Lays a texture of four bytes a texel out as one picture, four times as wide, and main does this
// for each painted texture in turn. Rows are built and written one at a time, through all slices
// of a layer before the next layer.
void writeChannels(const std::string& path, const PaintedTexture& texture) {
    const TextureShape& shape = texture.shape;
    const auto width = std::size_t(shape.width),
               height = std::size_t(shape.height) * std::size_t(shape.depth);
    // The stride comes from the total size, so bytes a layer holds beyond its first 4 * width *
    // height are stepped over.
    const std::size_t layerBytes = texture.bytes.size() / std::size_t(shape.layers);
    PngWriter png(path, 4 * shape.width, int(height) * shape.layers);
    std::vector<std::uint32_t> row(4 * width);
    for (std::size_t layer = 0; layer < std::size_t(shape.layers); ++layer)
        for (std::size_t y = 0; y < height; ++y) {
            for (std::size_t i = 0; i < 4 * width; ++i) {
                std::uint32_t grey = texture.bytes[layer * layerBytes + 4 * y * width + i];
                // Flipping the top bit moves signed values into grey order: -128 becomes 0, 0
                // becomes 128 and 127 becomes 255.
                if (shape.format == GpuFormat::RGBA8Signed) grey ^= 128;
                // The channel picks the panel and the texel the column: with width 8, byte 13 is
                // channel 1 of texel 3 and lands at 1 * 8 + 3 = 11. The multiplication repeats the
                // grey in three colour bytes under full alpha, so 0x80 gives 0xFF808080.
                row[i % 4 * width + i / 4] = 0xFF000000 | grey * 0x010101;
            }
            png.writeRows(row.data(), 0, 1);
        }
    png.finish();
    std::printf("%s\n", path.c_str());
}

}  // namespace

// The try block spans the whole body, so an exception from any texture ends the run with status 1
// and the later ones are not drawn.
int main(int count, char** words) try {
    if (count != 2) {
        std::fprintf(stderr, "texture_sheets FOLDER\n");
        return 1;
    }
    const std::string folder = std::string(words[1]) + "/";
    writeChannels(folder + "vapour.png", seedWeatherVoxels());
    writeChannels(folder + "conditions.png", fillWeatherGrid());
    writeChannels(folder + "watersheds.png", computeWatershedMap());
    writeChannels(folder + "waves.png", paintWaveGrids());
    writeChannels(folder + "branches.png", buildBranchMaps());
    writeChannels(folder + "stone.png", buildRockReliefTexture());
    writeChannels(folder + "gardens.png", buildGardenMap());
    writeChannels(folder + "meadow.png", paintMeadowMaps());
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
