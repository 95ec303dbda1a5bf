// What a picture may cost. Its size decides (render/display.cpp), and the passes read only this.
#pragma once

#include <cstdint>

struct PictureLimits {
    // Tiles that near ground may hide are tested before they are drawn.
    bool testsNearTiles = false;      // else those beyond a kilometre
    std::uint32_t worthATest = 6144;  // indices
    bool coarseGround = false;        // it may err by three pixels wherever it lies, and far blocks, too
    bool keepsShadows = false;        // the near map serves several pictures
};

// Where a processor or a slow card draws a window, every vertex counts.
inline constexpr PictureLimits SmallPicture{
    .testsNearTiles = true, .worthATest = 2400, .coarseGround = true, .keepsShadows = true};
