// How high is it here? The questions that walking, flying, planting and the camera ask.
#pragma once

#include <cstdint>

#include "foundation/vector.h"

// y matters only inside a rock form, where it chooses between floor and roof.
double groundHeightAt(Vec3 point);      // the drawn ground
double walkableHeightAt(Vec3 point);    // ... or the floor, stair or rock a walker stands on
double topSurfaceHeightAt(Vec3 point);  // ... or the water, whichever is higher
double waterSurfaceAt(Vec3 point);      // the water alone, -infinity where there is none

inline constexpr double EyeHeight = 1.6;  // metres above the feet of somebody who stands
Vec3 roadReferenceEye();                  // of a walker at the lookout on the riverside road

// 256 m tiles that are always drawn on the full 8/3 m lattice.
bool isFullDetailTile(std::int64_t tileX, std::int64_t tileZ);
// Segments along the side of a tile that a High or Low region asks for: 96, 48, or 0 for none.
int tileDetailByRegion(std::int64_t tileX, std::int64_t tileZ);
