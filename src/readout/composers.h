// The composers of the readout. Each finds the lines that the situation and the composers before it have
// laid down, and may overwrite any: the order of calls is part of the result.
#pragma once

#include "readout/readout.h"
#include "world/weather/weather.h"

inline constexpr std::size_t FullHint = 106;  // characters: so long a hint has no room for another remark

// The story's, in the default world: one of the first two, then the third.
void composeHelmPrompts(const JourneyState& journey, ReadoutLines& lines);
void composeOnFootPrompts(const JourneyState& journey, ReadoutLines& lines);
void composeStoryPrompts(const JourneyState& journey, ReadoutLines& lines);
void composeStoryScenes(const JourneyState& journey, ReadoutLines& lines);  // its part on foot

// Last, and in every world: hull, stores and what can be done on board; then its later parts, in order.
void composeStatusPrompts(const JourneyState& journey, ReadoutLines& lines);
void composeFlightHazards(const JourneyState& journey, const WeatherSample& weather, ReadoutLines& lines);
void composeGroundHazards(const JourneyState& journey, ReadoutLines& lines);
void composeRainWheelPrompts(const JourneyState& journey, ReadoutLines& lines);
void composeLampPrompts(const JourneyState& journey, ReadoutLines& lines);
void composeCourier(const JourneyState& journey, ReadoutLines& lines);
void composeNote(const JourneyState& journey, ReadoutLines& lines);
void composeGentlerGround(const JourneyState& journey, ReadoutLines& lines);  // after a slide
void composeFallOrTow(const JourneyState& journey, ReadoutLines& lines);
