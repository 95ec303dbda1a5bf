// The round parts that animals are made of.
#pragma once

#include <cstdint>

#include "foundation/mesh.h"

// The half axes may be turned and of any length; `pole` is where its rings close. `fine` parts keep more of
// their roundness, and all of them do in `detailed` animals close to the eye.
void addEllipsoid(MeshBuilder& mesh, bool detailed, Vec3 centre, Vec3 a, Vec3 pole, Vec3 b,
                  std::uint32_t colour, bool fine);
