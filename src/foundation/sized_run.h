// Triangles of about the same size that stand together in a mesh.
#pragma once

#include <cstdint>

#include "foundation/vector.h"

struct SizedRun {
    std::uint32_t first, count;  // positions in `indices`
    double size;                 // metres; no edge is longer
    Vec3 centre;
    double radius;
};
