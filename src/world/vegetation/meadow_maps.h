// Grass as the shaders read it, from above and from the side. The same in every world.
#pragma once

#include "foundation/painted_texture.h"

// Two pictures of 1024 x 1024 texels that tile.
//
// The first is a lawn from above, 32 x 32 tussocks. R: height, 0.52 on average; G: brightness, 0.42 on
// average; B and A: which way it falls, in x and z, 0.5 where level.
//
// The second holds eight stands of grass from the side, one above the other, each rooted at its first row.
// R: brightness; G: how dry the blade is; A: coverage.
PaintedTexture paintMeadowMaps();
