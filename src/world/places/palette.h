// What the authored places are built of: colours that many parts share, and the material codes that the
// shaders read.
#pragma once

#include <cstdint>

namespace places {

// Materials
inline constexpr double RoughStone = 1.09, Paint = 1.18, Timber = 1.26, Cloth = 1.33;
inline constexpr double StillWater = 1.42, FallingWater = 1.442;
inline constexpr double Metal = 2.08, Polished = 2.2;

// Stone
inline constexpr std::uint32_t Slate = 0x3A3F48, Basalt = 0x444249, PaleStone = 0x948B80, Umber = 0x473B35;
// Metals
inline constexpr std::uint32_t Brass = 0xC1984D, Gold = 0xC9994B, Copper = 0xA65024;
// Paints
inline constexpr std::uint32_t Indigo = 0x233B53, Teal = 0x21616A, Sand = 0xD2B88A, Cream = 0xE3D8B7;
inline constexpr std::uint32_t Crimson = 0x903427, Marigold = 0xE78919;

}  // namespace places
