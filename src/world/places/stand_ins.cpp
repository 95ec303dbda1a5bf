// Stand-ins until the real functions land; whoever writes one deletes its line here.
#include "world/places/site_meshes.h"

void buildSiteBellFrame(MeshBuilder&, int, bool, BellMeshes*) {}
void addMapTable(MeshBuilder&) {}
void buildRaisedWalkMesh(MeshBuilder&, bool) {}
void buildMooringBerthFloor(MeshBuilder&, bool) {}
void buildMooringPostGrid(MeshBuilder&, bool) {}
void addRainHouseHallFurnishings(MeshBuilder&, bool) {}
void buildMooringRails(MeshBuilder&, bool) {}
void plantRainHouseGarden(MeshBuilder&, bool) {}
void buildWindStepsSite(MeshBuilder&, bool) {}
void buildFoldCampSite(MeshBuilder&, bool) {}
void placeSitePlants(MeshBuilder&, int, bool) {}
