// The face of the stone: jointed, cracked and banded, as a texture that tiles.
#pragma once

#include "foundation/painted_texture.h"

// Two layers of 1024 x 1024 texels with all mips: for far and level stone, and for rock from close by
// (block_relief.h). R: height, G: a second mixture of the same fields for the colour, B and A: the slope
// along columns and rows.
PaintedTexture buildRockReliefTexture();
