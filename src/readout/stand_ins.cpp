// Stand-ins until the real functions land; whoever writes one deletes its line here.
#include "readout/composers.h"

ReadoutLines buildPerformanceOverlay(const PerformanceFigures& figures, const std::string& status) {
    return {{"Display", figures.adapter, status, figures.preset}};
}

void composeHelmPrompts(const JourneyState&, ReadoutLines&) {}
void composeOnFootPrompts(const JourneyState&, ReadoutLines&) {}
void composeStoryPrompts(const JourneyState&, ReadoutLines&) {}
void composeStatusPrompts(const JourneyState&, ReadoutLines&) {}
