#include <string>

#include "album/study.h"

namespace {

struct LookView {
    Vec3 eye, dir;
    double time;
};

// From the landing at noon to the hand in the sky.
constexpr LookView LookViews[] = {
    {{2413, 125, -1416}, {-1, 0.07, -0.2}, 100},        // the start
    {{1810, 248.6, -1156}, {-0.95, 0.13, -0.27}, 612},  // the lookout after rain
    {{1750, 900, -1500}, {-0.9, -0.1, 0.55}, 598},      // over the falls
    {{}, {}, 172},                                      // dusk at the hall
    {{1900, 285, -1130}, {-1, 0.09, -0.1}, 232},        // storm
    {{}, {}, 300},                                      // night at the hall
    {{3200, 2900, -2600}, {-0.85, -0.3, 0.5}, 172},     // above the clouds
    {{7200, 9800, -9300}, {-0.7, -0.72, 0.66}, 66},     // the hand
};

// The hall hovers over the river's bank, with the falls behind it.
void showHoveringHall(StudyRecord& study, const JourneyState& base) {
    study.fixture = true;
    study.state = base;
    study.state.landed = false;
    study.state.hold = true;
    study.state.watch = study.time;
    study.state.shipPos = {2322, 127, -1406};
    study.state.heading = -2.5;
    study.pose = aimStudyCamera({2348, 126, -1415}, {2318, 129.5, -1407.5});
}

}  // namespace

Studies lookStudies(const JourneyState& start) {
    Studies studies;
    for (const LookView& view : LookViews) {
        const std::string name = "look-" + std::to_string(&view - LookViews + 1);
        appendStudy(studies, name, view.eye, view.eye + view.dir, 0, view.time, 0);
        if (view.dir == Vec3{}) showHoveringHall(studies.back(), start);
    }
    return studies;
}
