// What stands in the valley and moves: the parts of `buildWorldObjects`, in their order.
#pragma once

#include "moving/frame_context.h"

void buildKites(const MovingFrameContext& context);
void buildLandingStages(const MovingFrameContext& context);  // beside Rain House and Wind Steps
void buildRainHouseErrandProps(const MovingFrameContext& context);
void buildWindStepsErrandProps(const MovingFrameContext& context);
void buildWhiteFerry(const MovingFrameContext& context);
