// Stand-ins until the real functions land; whoever writes one deletes its line here.
#include "journey/story.h"

void chooseDestination(JourneyState&, const ControlInput&) {}
void useLamp(JourneyState&, ControlInput&) {}
void useRainWheel(JourneyState&, ControlInput&) {}
void windRainWheel(JourneyState&, Vec3) {}
void aimView(JourneyState&, const ControlInput&) {}
void errandWalkerStep(JourneyState&, ControlInput&, bool) {}
void errandWorldStep(JourneyState&, bool, double) {}
void stepBells(BellState&, const BellMoment&, double) {}
