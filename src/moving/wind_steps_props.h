// The parts of the ferry's errand at Wind Steps.
#pragma once

#include "moving/frame_context.h"

void buildMooringRopeCoil(const MovingFrameContext& context);
void buildFamilyQuay(const MovingFrameContext& context);
