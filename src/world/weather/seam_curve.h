// How the sky seam winds around its axis, in metres: bow * sin(turn * way along the axis) on each of the
// world's axes. C++ and shaders read this file alike.
#ifdef __cplusplus
#pragma once
#include "foundation/vector.h"
#define SEAM_CURVE(name, x, y, z) inline constexpr Vec3 name = {x, y, z}
#else
#define SEAM_CURVE(name, x, y, z) static const float3 name = float3(x, y, z)
#endif

SEAM_CURVE(SeamBows, 16.2, 3.1, 21);
SEAM_CURVE(SeamTurns, 0.0151, 0.031, 0.0173);

#undef SEAM_CURVE
