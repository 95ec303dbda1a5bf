// What clouds, mist and the light on the land are drawn from: two textures that tile, painted once.
#pragma once

#include "foundation/painted_texture.h"

// 96^3 voxels of vapour. R: density, G: billows, B: light that comes through from the noon sun,
// A: fine wisps.
PaintedTexture seedWeatherVoxels();

// 1024 x 1024 texels of 64 m. R: cloud cover, G: its height, B: its texture, A: relief towards the light.
PaintedTexture fillWeatherGrid();
