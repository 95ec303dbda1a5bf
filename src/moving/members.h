// The moving things of a frame, in the order in which they are built. Each adds its part to context.mesh and
// leaves out what is too far away to be seen.
#pragma once

#include "moving/frame_context.h"

// The player
void buildBracingArms(const MovingFrameContext& context);  // at the lookout's open side
void buildPlayerBody(const MovingFrameContext& context);   // seen from outside
void buildFirstPersonHands(const MovingFrameContext& context);

// The hall
void buildVimanaNearParts(const MovingFrameContext& context);  // instruments, binding coil, stern blind
void buildLamp(const MovingFrameContext& context);             // of Oyla's family

// Only in the default world
void buildWorldObjects(const MovingFrameContext& context);  // kites, ferry, landing stages and their props
void buildWickWheel(const MovingFrameContext& context);     // by the Fold Camp
void buildScheduledVessels(const MovingFrameContext& context);  // two boats and the stages of their berths
void buildPlaceAnimals(const MovingFrameContext& context);
void buildFlocks(const MovingFrameContext& context);

// Sprites: halos of lamps, lightning, rain and ash.
void buildWeatherParticles(const MovingFrameContext& context, double weatherTime);
