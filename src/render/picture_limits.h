// What kind of picture is drawn, and what it may cost. The renderer has one of the three below: whoever draws
// asks only that.
#pragma once

#include <cstdint>

#include "render/shaders/interface.h"

struct PictureLimits {
    bool enlarged = false;    // drawn in a small size, which the window enlarges
    bool simplified = false;  // the whole run has simpler programs and meshes
    int cloudScale = CloudScale;
    // Tiles that near ground may hide are tested before they are drawn.
    bool testsNearTiles = false;      // else those beyond a kilometre
    std::uint32_t worthATest = 6144;  // indices
    bool coarseGround = false;        // it may err by three pixels wherever it lies, and far blocks, too
    bool keepsShadows = false;        // the near map serves several pictures
};

inline constexpr PictureLimits WholePicture;
// Where a slow card draws a window, every vertex counts ...
inline constexpr PictureLimits SmallPicture{
    .enlarged = true, .testsNearTiles = true, .worthATest = 2400, .coarseGround = true, .keepsShadows = true};
// ... and where a processor does, every pixel, too.
inline constexpr PictureLimits SimplePicture = [] {
    PictureLimits limits = SmallPicture;
    limits.simplified = true;
    limits.cloudScale = SimplePictureCloudScale;
    return limits;
}();
