// Distant tiles: drawn with fewer triangles, and only when the card sees them past the near ground.
#pragma once

#include <array>
#include <cstdint>

#include "render/frame/drawing.h"

// An entry of the RangeTable constants.
struct RangeBox {
    std::uint32_t left, top, right, bottom;  // in blocks of 16 x 16 pixels, all inclusive
    float nearest;                           // reversed depth
    std::uint32_t ground, trunkStart, trunks;
};
static_assert(sizeof(RangeBox) == 32);

struct RangeTable {
    std::array<RangeBox, 384> ranges{};
    int count = 0;
};

constexpr double SmallestTrunk = 2.2;  // pixels, in small pictures

// Sets mesh.sharedTable for this frame.
void chooseReduction(Frame& frame, GpuMesh& mesh, Vec3 offset);

// False when the tile is too small for a test, too near or the table is full: draw it untested.
bool addRangeTableEntry(const Frame& frame, RangeTable& table, GpuMesh& mesh, Vec3 offset);

// Call it without targets: it reads the scene's depth.
void dispatchDepthTests(Frame& frame, const RangeTable& table);
