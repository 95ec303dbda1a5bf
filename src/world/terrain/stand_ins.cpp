// Stand-ins until the real functions land; whoever writes one deletes its line here.
#include "world/terrain/tile_detail.h"

void buildTileDetail(MeshBuilder&, Vec3, int) {}
