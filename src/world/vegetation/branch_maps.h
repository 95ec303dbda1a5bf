// Sprays, fronds, grass, needles and blossoms: the eleven pictures from which the shaders cut the leaves
// of all plants. The same in every world.
#pragma once

#include "foundation/painted_texture.h"

// 512 x 512 texels with all mips, rooted at the middle of the first row. R: shade, G: share of wood,
// B: share of petals, A: coverage; a texel belongs to the plant from 128 on.
PaintedTexture buildBranchMaps();
