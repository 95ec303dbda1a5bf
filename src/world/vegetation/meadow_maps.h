// Grass as the shaders read it, from above and from the side. The same in every world.
#pragma once

#include "foundation/painted_texture.h"

// Two pictures of 1024 x 1024 texels that tile.
// 0: a lawn of 32 x 32 tussocks from above. R: height; G: brightness; B and A: which way it falls, in x and
// z, 0.5 where level. 1: eight stands of grass from the side, one above the other, rooted at their first row.
// R: brightness; G: how dry the blade is; A: coverage.
PaintedTexture paintMeadowMaps();
