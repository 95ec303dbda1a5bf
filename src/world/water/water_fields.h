// What the water, the ground and the mist are drawn from: where rivers, roads and basins lie, and waves.
#pragma once

#include "foundation/painted_texture.h"

// The river along x, with road and footpath, and the descending channel in the last row.
struct RiverChart {
    PaintedTexture texture;
    double length, travelTime;  // metres and seconds from x = 0 with the current
};
RiverChart paintRiverChart();

// 512 x 512 texels of 64 m around the origin. R: half the distance from the nearest basin's middle, in
// basin radii. The others in the default world only, G: Wind Steps' valley, B: Fold Camp's valley,
// A: the storm shelf.
PaintedTexture computeWatershedMap();

// Slopes of two choppy water surfaces that tile, (x, z) each; the same in every world.
PaintedTexture paintWaveGrids();
