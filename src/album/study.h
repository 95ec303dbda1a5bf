// Studies: named camera shots that the study modes photograph or time.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "camera/view_pose.h"
#include "journey/journey_state.h"
#include "world/weather/light_kinds.h"

struct StudyRecord {
    std::string name;  // part of the photograph's file name
    CameraPose pose;
    std::int32_t light = AsInPlay;  // see world/weather/light_kinds.h
    double time = 0;                // journey time that lights the shot and makes its weather
    bool fixture = false;           // `state` is a prepared journey to show
    JourneyState state;
    double reach = 0;  // metres to the point that it looks at; 0 where the journey chooses
};

using Studies = std::vector<StudyRecord>;

void appendStudy(Studies& studies, std::string name, Vec3 eye, Vec3 target, std::int32_t light, double time,
                 double roll);

// All studies of this world in their fixed order, or the short list of the "blind" mode.
Studies buildStudyCatalog(const JourneyState& start, bool blind);
// "look-1" to "look-8", by which the look of the world is judged. They are not part of the catalogue.
Studies lookStudies(const JourneyState& start);

// The filters keep whole studies in their order. Names match exactly; two studies may share one.
void keepPreviewStudies(Studies& studies);
void keepCompareStudies(Studies& studies);
void keepShotStudy(Studies& studies, const std::string& runId);  // "shot-" and the name
