// The shader programs, one member an entry of shaders/programs.hlsl.
#pragma once

#include "platform/gpu.h"

struct Programs {
    GpuProgram terrain, geology, shadowVS, planking, sparDepth, leaves, leafDepth, finger, screen,
        sunlitScreen;
    GpuProgram shade, shadeGrown, clouds, lettering, arrival;
    GpuProgram farDepth, testRange;
    GpuProgram bedrock, stoneField, lightStone, highStone, lacquer, palmLight, highView;
    GpuProgram leafColour, leafMask, leafShadow, leafVisible, distantMask, distantVisible, settleMist,
        integrateMist, compose;
    GpuProgram composeExact, gatherExact, gatherBanks, riverSurface, sprite;
};

// Pixel programs have a cheaper form for simple pictures, which a processor draws.
// Returns how many were loaded. Throws "Missing a compiled shader resource.".
int loadPrograms(Gpu& gpu, Programs& programs, bool forSimplePictures = false);
