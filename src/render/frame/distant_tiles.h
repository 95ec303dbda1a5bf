// Distant tiles: drawn with fewer triangles, and only when the card sees them past the near ground.
#pragma once

#include <array>
#include <cstdint>

#include "render/frame/drawing.h"

struct RangeTable {
    std::array<TestedTile, MostTestedTiles> ranges{};
    int count = 0;
};

constexpr double SmallestTrunk = 2.2;  // pixels, in simple pictures

// Sets tile.sharedTable.
void chooseReduction(Frame& frame, VisibleTile& tile, Vec3 offset);

// False when the tile is too small for a test, too near or the table is full: draw it untested.
bool addRangeTableEntry(const Frame& frame, RangeTable& table, VisibleTile& tile, Vec3 offset);

// Call it without targets: it reads the scene's depth.
void dispatchDepthTests(Frame& frame, const RangeTable& table);
