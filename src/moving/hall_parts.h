// The parts of the hall that change with the journey. All but the veil are built in the hall's own frame.
#pragma once

#include "moving/frame_context.h"

double doublePulse(double time);  // 0..1: two beats in 3.6 seconds, by which lamps answer one another

void buildHelmDial(MeshBuilder& mesh, const JourneyState& journey);      // shows the way
void buildReserveGauge(MeshBuilder& mesh, int hull);                     // percent
void buildReplyLanterns(MeshBuilder& mesh, double watch, double reply);  // after a boat has answered the lamp
void buildBindingCoil(MeshBuilder& mesh, const JourneyState& journey);   // breaks as the hull suffers

// Once the ferry is home. `since`: seconds.
void buildGuestDressing(MeshBuilder& mesh, const FerryState& ferry, double since);
double sternBlindDrop(double since);  // metres; 0 while it is rolled up
void buildSternBlind(MeshBuilder& mesh, double drop);
void buildSternVeil(const MovingFrameContext& context, double drop, double since);
