// What clouds, mist and the light on the land are drawn from: textures painted once.
#pragma once

#include "foundation/painted_texture.h"

// world/layout/shared_numbers.h tells how they lie.

// 96^3 voxels of vapour. R: density, G: billows, B: light that comes through from the noon sun,
// A: fine wisps.
PaintedTexture seedWeatherVoxels();

// A square of the land that repeats. R: cloud cover, G: its height, B: its texture, A: relief towards the
// light.
PaintedTexture fillWeatherGrid();

// The land around the origin. R: the floor of the valleys; G: how deep the land lies below what surrounds it.
// Mist gathers there.
PaintedTexture paintValleyFloor();
