// The parts of the ferry's errand at Rain House.
#pragma once

#include "moving/frame_context.h"

void buildWheelEngine(const MovingFrameContext& context);  // beside the stranded ferry
void buildRainHouseChannel(const MovingFrameContext& context);
