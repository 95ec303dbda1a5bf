// All programs of the game, one file a topic. Each entry is compiled on its own.
#include "interface.hlsl"

#ifdef KELVA_COMPUTE
#include "distance.hlsl"
#else
#include "patterns.hlsl"
#include "light.hlsl"
#include "air.hlsl"
#include "clouds.hlsl"
#include "mist.hlsl"
#include "heavens.hlsl"
#include "palm.hlsl"
#include "rock.hlsl"
#include "cover.hlsl"
#include "ground.hlsl"
#include "materials.hlsl"
#include "errand.hlsl"
#include "timber.hlsl"
#include "hall.hlsl"
#include "leaves.hlsl"
#include "water.hlsl"
#include "seam.hlsl"
#include "picture.hlsl"
#include "sprites.hlsl"
#include "cards.hlsl"
#endif
