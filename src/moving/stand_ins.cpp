// Stand-ins until the real functions land; whoever writes one deletes its line here.
#include "moving/members.h"

void buildBracingArms(const MovingFrameContext&) {}
void buildPlayerBody(const MovingFrameContext&) {}
void buildFirstPersonHands(const MovingFrameContext&) {}

void buildVimanaNearParts(const MovingFrameContext&) {}
void buildLamp(const MovingFrameContext&) {}

void buildWickWheel(const MovingFrameContext&) {}
void buildScheduledVessels(const MovingFrameContext&) {}

void buildWeatherParticles(const MovingFrameContext&, double) {}
