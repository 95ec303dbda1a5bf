// The colours of the day: what sun and sky give at this hour, in this weather. And what else is the same for
// every pixel and is therefore worked out once.
#pragma once

#include "render/frame/frame_constants.h"
#include "world/weather/weather.h"

DayColours coloursOfDay(const WeatherSample& weather, const FrameConstants& frame);
