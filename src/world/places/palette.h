// What the authored places are built of: colours that many parts share, and the material codes that the
// shaders read.
#pragma once

#include <cstdint>

namespace places {

// Materials
inline constexpr double RoughStone = 1.09, Paint = 1.18, Timber = 1.26, Cloth = 1.33;
inline constexpr double StillWater = 1.42, FallingWater = 1.442;
inline constexpr double Paving = 1.49, RoofTiles = 1.61;
inline constexpr double Metal = 2.08, Polished = 2.2;
constexpr double siteGlass(int site) { return 3.125 + 0.125 * site; }  // of lamps, lit in the site's colour

// Stone
inline constexpr std::uint32_t Slate = 0x3A3F48, Basalt = 0x444249, PaleStone = 0x948B80, Umber = 0x473B35;
inline constexpr std::uint32_t HoneyStone = 0xBA9E78, Limestone = 0xD5C7AC;
// Wood
inline constexpr std::uint32_t DarkWood = 0x53403A, RedWood = 0x783B27;
// Metals
inline constexpr std::uint32_t Brass = 0xC1984D, Gold = 0xC9994B, Copper = 0xA65024;
inline constexpr std::uint32_t Bronze = 0xA35E35, Amber = 0xD7953E;
// Paints
inline constexpr std::uint32_t Indigo = 0x233B53, Teal = 0x21616A, Sand = 0xD2B88A, Cream = 0xE3D8B7;
inline constexpr std::uint32_t Crimson = 0x903427, Marigold = 0xE78919;
inline constexpr std::uint32_t Soot = 0x2D292D, Jade = 0x367676, Straw = 0xF5DB9C;

struct Finish {
    std::uint32_t colour;
    double material;
};
inline constexpr Finish BrassTrim{Brass, Metal}, BronzeTrim{Bronze, Metal}, AmberTrim{Amber, Metal};

}  // namespace places
