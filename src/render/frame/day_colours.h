// The colours of the day: what sun and sky give at this hour, in this weather. And what else is the same for
// every pixel and is therefore worked out once.
#pragma once

#include "render/frame/frame_constants.h"

// The DayColours buffer of shaders/interface.hlsl.
struct DayColours {
    Float4 sun;        // on a white surface that faces it, or the moon; w: how low and red it stands
    Float4 zenith;     // w: overcast
    Float4 horizon;    // w: lamps lit
    Float4 glow;       // the brightness around the sun; w: exposure
    Float4 skyLight;   // on a surface that lies open and looks up; w: 1 / the light's horizontal part ...
    Float4 landLight;  // ... or down; w: how closed the clouds are
    Float4 strike;     // towards the lightning; w: size of a pixel 1 m away
    Float4 air;        // how thick with dust, how blue; sine and cosine of the hall's bank
};

DayColours coloursOfDay(const FrameConstants& frame);
