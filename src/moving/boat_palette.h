// Paints and materials of boats, their stages and the things that go with them.
#pragma once

#include <cstdint>

constexpr std::uint32_t Brass = 0xE39F41, Cream = 0xFFECD1, Clay = 0xB05433, DarkWood = 0x552A23,
                        WarmWood = 0x56291E, Slate = 0x233139, RedPaint = 0xBB4930,
                        BluePaint = 0x204869;  // of the two scheduled boats

// Material codes. What `buildWorldObjects` adds stands outdoors: 12 more.
constexpr double Matte = 1.167, Paint = 1.264, Cloth = 1.334, Metal = 2.12, Enamel = 2.241, Glow = 2.73,
                 Leaf = 4.78;
