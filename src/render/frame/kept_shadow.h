// Where a processor or a slow card draws, the near shadow map is kept for some pictures, and each draws a
// piece of the next one.
#pragma once

#include "render/frame/drawing.h"

// Not in flight, where everything near moves.
bool keepsShadow(const Renderer& renderer, const JourneyState& journey, const FrameView& view);
void drawKeptShadow(Frame& frame);

// The things that cast near shadows fall into so many pieces; draws one of them.
void drawCasters(Frame& frame, const GpuTexture& map, int piece, int pieces);
