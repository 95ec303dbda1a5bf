/*
 * Appends the smaller mips to a square picture, each averaged from the one before it in the same
 * growing vector.
 */
#include "foundation/painted_texture.h"

#include <bit>

PaintedTexture withMips(TextureShape shape, std::vector<std::uint8_t> picture) {
    // A width of 256 gives 9 mips, 256 down to 1. The width must be a power of two, since each
    // larger row is taken to be twice `side` texels long.
    shape.mips = std::bit_width(static_cast<unsigned>(shape.width));
    const std::size_t channels = bytesPerTexel(shape.format);
    std::size_t above = 0;  // where the larger mip begins
    for (std::size_t side = static_cast<std::size_t>(shape.width) / 2; side > 0; side /= 2) {
        const std::size_t pitch = 2 * side * channels;  // bytes of its rows
        std::size_t from = above;
        above = picture.size();
        picture.reserve(picture.size() + side * side * channels);
        // The inner loops move `from` along one whole source row; adding the pitch skips the
        // second row of the pair, already averaged in. The 2 added before the shift rounds to
        // nearest: 1, 2, 2, 2 gives 2.
        for (std::size_t y = 0; y < side; ++y, from += pitch)
            for (std::size_t x = 0; x < side; ++x, from += channels)
                for (std::size_t k = 0; k < channels; ++k, ++from)
                    picture.push_back(static_cast<std::uint8_t>((picture[from] + picture[from + channels] +
                                                                 picture[from + pitch] +
                                                                 picture[from + pitch + channels] + 2) >>
                                                                2));
    }
    return {shape, std::move(picture)};
}
