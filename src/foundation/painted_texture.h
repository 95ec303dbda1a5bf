// A texture painted on the CPU, ready for Gpu::createTexture(shape, bytes.data()).
#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "platform/gpu.h"

struct PaintedTexture {
    TextureShape shape;
    std::vector<std::uint8_t> bytes;  // layer by layer, each with all its mips, rows without gaps
};

// A square picture of bytes with all its mips, down to one texel.
PaintedTexture withMips(TextureShape shape, std::vector<std::uint8_t> picture);

inline std::uint8_t unitToByte(double value) {
    return static_cast<std::uint8_t>(std::clamp(value, 0.0, 1.0) * 255 + 0.5);
}
