// F6: what draws the picture, how large and how fast.
#include "readout/readout.h"
#include "readout/wording.h"

namespace {

// Names of up to 46 characters pass whole. A longer one keeps its first 43 and gets three dots, so
// the result is at most 46 long.
std::string shortened(const std::string& name) {
    return name.size() < 47 ? name : name.substr(0, 43) + "...";
}

}  // namespace

ReadoutLines buildPerformanceOverlay(const PerformanceFigures& figures, const std::string& status) {
    const std::string scene = sizeText(figures.sceneWidth, figures.sceneHeight);
    const std::string screen = sizeText(figures.screenWidth, figures.screenHeight);
    // The figure counts tenths of a millisecond: 167 gives 167 / 10 = 16 before the point and 167
    // % 10 = 7 after it, shown as 16.7 ms.
    const std::string tenths = std::to_string(figures.p95 % 10);
    ReadoutLines lines;
    lines.title() = "Display";
    if (figures.temperature >= 1) lines.title() += "   " + std::to_string(figures.temperature) + " C";
    lines.main() = shortened(figures.adapter) + "      Scene  " + scene + "      Display  " + screen +
                   (screen == scene ? "    1 to 1" : "    Scaled");
    lines.hint() = "Clouds / river  " + sizeText(figures.mistWidth, figures.mistHeight) + "      " +
                   (status.empty() ? "F2  Balanced    Shift + F2  High    F3  QHD    F4  Native trial 12 s"
                                     "    F6  Close"
                                   : status);
    lines.upperRight() = figures.preset;
    // An interval of 0 or 1 is left unsaid.
    if (figures.syncInterval >= 2) lines.upperRight() += "   Sync " + std::to_string(figures.syncInterval);
    // The scene size stands here only until there is a p95; above 0 the speed replaces it.
    lines.lowerRight() = scene;
    if (figures.p95 > 0)
        lines.lowerRight() = std::to_string(figures.framesPerSecond) + " fps    p95 " +
                             std::to_string(figures.p95 / 10) + "." + tenths + " ms";
    return lines;
}
