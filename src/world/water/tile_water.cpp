#include "world/water/tile_water.h"

void buildTileWaterMesh(MeshBuilder&, Vec3) {}
