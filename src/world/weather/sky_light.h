// The one key light of the sky: the sun by day, the moon by night.
#pragma once

#include "foundation/vector.h"
#include "world/weather/light_kinds.h"
#include "world/weather/weather.h"

// Unit direction towards the light. Stepped, it moves in three jumps from key to key,
// so that shadows are redrawn only when the light has visibly moved.
Vec3 sunDirectionAt(const WeatherSample& weather, bool stepped);

inline constexpr Vec3 NoonLight{-0.106, 0.652, 0.75};  // towards it; not of unit length

struct SkyLight {  // both directions of one frame
    Vec3 steppedSkyLight, smoothSkyLight;
    int studyKind = AsInPlay;
};

// The direction that the study prescribes, otherwise the sky's.
Vec3 keyLightDirection(const SkyLight& sky, bool smooth);
