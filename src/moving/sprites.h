// Sprites are drawn last, over the finished picture, and fade into it.
#pragma once

#include "moving/frame_context.h"

struct Sprite {  // material codes
    static constexpr double Rain = 9, Ash = 10, Bolt = 11, Halo = 11.5;
};

void buildLampHalos(const MovingFrameContext& context, const WeatherSample& weather);
void buildLightningBolt(const MovingFrameContext& context, const WeatherSample& weather);
