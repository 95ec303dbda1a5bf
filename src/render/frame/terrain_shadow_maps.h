// Drawing the large shadow maps of the terrain, a few tiles a frame.
#pragma once

#include "foundation/vector.h"

struct Renderer;

void createTerrainShadowMaps(Renderer& renderer);

// Marks where the drawn ground no longer is what the maps were drawn with. Once a frame.
void rebuildCellMask(Renderer& renderer, Vec3 eye);
