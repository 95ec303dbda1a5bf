// The low and sheltered way to Wind Steps. Pairs of teal streamers mark its two ends.
#pragma once

#include "foundation/vector.h"

inline constexpr Vec3 LowPass{-2150, 765, -1410}, LastTealPair{-3866, 781, -1305};
