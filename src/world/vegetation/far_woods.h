// Woods from afar, where no tree stands as a mesh any more: crowns seen from above, and where they stand.
#pragma once

#include "foundation/painted_texture.h"

// 256 m of crowns that tile. R: how high the crown is here, G: its rank, 0 to 1; B and A: which way its side
// falls, in x and z, 0.5 where level. The ground beside a crown falls away from it, too. A crown stands where
// the wood is denser than its rank. The same in every world.
PaintedTexture paintCrowns();

// How dense woods are around the origin, every 16 m; it repeats after 32768 m. Follows the noises by which
// the trees of the tiles are planted.
PaintedTexture paintWoodMap();
