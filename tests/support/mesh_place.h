// Where the corners of a mesh stand, as one number: it changes when any part moves.
#pragma once

#include "foundation/mesh.h"

inline double placeSum(const MeshBuilder& mesh) {
    double sum = 0;
    for (const MeshVertex& v : mesh.vertices) sum += v.x + 2.0 * v.y + 3.0 * v.z;
    return sum;
}
