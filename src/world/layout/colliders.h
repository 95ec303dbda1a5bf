// The boxes that what people built puts in the way.
#pragma once

#include <array>

#include "foundation/mesh.h"
#include "foundation/vector.h"

// An upright box: a reference point, half extents and the height of its top above the point.
struct AuthoredObstacleBox {
    Vec3 point;
    double halfX, halfZ, top;
};
const std::array<AuthoredObstacleBox, 12>& authoredColliderBoxes();  // stages, their things, moored boats

struct ColliderBox {  // upright, in the frame of its place
    double x0, x1, z0, z1, y0, y1;
};
constexpr Rect planOf(const ColliderBox& box) { return {box.x0, box.x1, box.z0, box.z1}; }
