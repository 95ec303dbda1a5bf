// The face of the stone: jointed, cracked and banded, as a texture that tiles.
#pragma once

#include "foundation/painted_texture.h"

// 1024 x 1024 texels with all mips. R: height, G: a second mixture of the same fields for the colour,
// B and A: the height's slope along columns and rows.
PaintedTexture buildRockReliefTexture();
