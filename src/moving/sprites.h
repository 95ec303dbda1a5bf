// Sprites are drawn last, over the finished picture, and fade into it.
#pragma once

#include "moving/frame_context.h"

void buildLampHalos(const MovingFrameContext& context, const WeatherSample& weather);
void buildLightningBolt(const MovingFrameContext& context, const WeatherSample& weather);
