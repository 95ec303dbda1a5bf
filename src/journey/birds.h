// Two flocks of white geese (default world): in the morning each flies out along its way, in the evening
// back.
#pragma once

#include "foundation/vector.h"
#include "world/weather/weather.h"

inline constexpr int FlockCount = 2, FlockSize = 7;  // bird 0 leads; the others follow in pairs

struct BirdPose {
    Vec3 position;  // middle of the body, before the wings' strokes lift it
    double heading = 0, pitch = 0;
    double flight = 0;     // 0..1: cruising
    double lift = 0;       // 0..1: in the air at all; 0 on the water
    double wingPhase = 0;  // radians
    double flap = 0;       // strength of the strokes, about 0.08 (gliding) to 1
    double rest = 0;       // 0..1: asleep on the water
    double run = 0;        // 0..1: running over the water, before the flight and after it
};

// `weather` is that of the same time.
BirdPose flockBirdPose(int flock, int bird, double time, const WeatherSample& weather);
