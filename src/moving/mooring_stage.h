// The floating stages at which the scheduled boats moor.
#pragma once

#include "foundation/mesh.h"

// `near`: a boat is at the stage; lamps and signal board answer it. `point` is in metres from the eye.
void buildMooringDressing(MeshBuilder& mesh, Vec3 point, std::uint32_t colour, double time, bool near);
