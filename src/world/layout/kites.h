// Kites that mark the way past the seam in the sky.
#pragma once

#include "foundation/vector.h"

inline constexpr Vec3 LampKite{-502, 1610, -1291}, NorthShelf{614, 1580, -377};
