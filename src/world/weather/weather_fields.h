// What clouds, mist and the light on the land are drawn from: textures painted once.
#pragma once

#include "foundation/painted_texture.h"

// 96^3 voxels of vapour. R: density, G: billows, B: light that comes through from the noon sun,
// A: fine wisps.
PaintedTexture seedWeatherVoxels();

// 1024 x 1024 texels of 64 m. R: cloud cover, G: its height, B: its texture, A: relief towards the light.
PaintedTexture fillWeatherGrid();

// 192 x 192 texels of 128 m around the origin. R: the floor of the valleys, in steps of 8 m; G: how deep the
// land lies below what surrounds it. Mist gathers there.
PaintedTexture paintValleyFloor();
