// A texture painted on the CPU: its layout and bytes, ready for upload.
#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

struct PaintedTexture {
    enum class Shape { Plane, Array, Volume };
    enum class Format { Rgba8, Rgba8Signed, Rgba32Float };

    Shape shape = Shape::Plane;
    Format format = Format::Rgba8;
    int width = 0, height = 0;
    int slices = 1;  // layers of an array, depth of a volume
    int levels = 1;  // each half as wide and high as the one before
    // Slice after slice, each from its first level to its last, row after row without gaps.
    std::vector<std::uint8_t> bytes;
};

inline std::uint8_t unitToByte(double value) {
    return static_cast<std::uint8_t>(std::clamp(value, 0.0, 1.0) * 255 + 0.5);
}
