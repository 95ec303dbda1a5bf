// What the authored places are built of: colours that many parts share.
#pragma once

#include <array>
#include <cstdint>

#include "foundation/mesh.h"

namespace places {

// Of lamps, lit in the colour of a mooring place.
constexpr double siteGlass(int site) {
    constexpr std::array glass{RainHouseGlass, WindStepsGlass, FoldCampGlass};
    return glass[static_cast<std::size_t>(site)];
}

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

inline constexpr Finish BrassTrim{Brass, Metal}, BronzeTrim{Bronze, Metal}, AmberTrim{Amber, Metal};

}  // namespace places
