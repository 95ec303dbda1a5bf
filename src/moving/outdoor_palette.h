// Colours of what moves outdoors: boats, kites, landing stages, and the things of the errand.
#pragma once

#include <cstdint>

constexpr std::uint32_t Brass = 0xE39F41, Cream = 0xFFECD1, Clay = 0xB05433, DarkWood = 0x552A23,
                        WarmWood = 0x56291E, Slate = 0x233139, Teal = 0x145254, Red = 0xB73825;
constexpr std::uint32_t RedPaint = 0xBB4930, BluePaint = 0x204869;  // of the two scheduled boats
