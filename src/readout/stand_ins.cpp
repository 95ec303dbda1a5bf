// Stand-ins until the real functions land; whoever writes one deletes its line here.
#include "readout/readout.h"

ReadoutLines buildReadoutLines(ReadoutComposer&, const JourneyState&, int width, int height,
                               const std::string& status, bool, bool hidden) {
    ReadoutLines lines{{"Kelva", status}};
    lines.line[4] = std::to_string(width) + " x " + std::to_string(height);
    lines.quiet = hidden && status.empty();
    return lines;
}
ReadoutLines buildPerformanceOverlay(const PerformanceFigures& figures, const std::string& status) {
    return {{"Display", figures.adapter, status, figures.preset}};
}
