// Stand-ins until the real functions land; whoever writes one deletes its line here.
#include "moving/moving_meshes.h"

std::size_t buildMovingMeshes(MeshBuilder&, const JourneyState&, const CameraPose&, double) { return 0; }
