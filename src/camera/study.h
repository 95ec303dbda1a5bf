// Studies: named camera shots that the study modes photograph or time.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "camera/view_pose.h"
#include "journey/journey_state.h"
#include "world/weather/sky_light.h"

struct StudyRecord {
    std::string name;  // part of the photograph's file name
    CameraPose pose;
    std::int32_t light = 0;  // light kind: 0 ordinary; the others in world/weather/sky_light.h
    double time = 0;         // journey time that lights the shot and makes its weather
    bool fixture = false;    // `state` is a prepared journey to show
    JourneyState state;
};

void appendStudy(std::vector<StudyRecord>& studies, std::string name, Vec3 eye, Vec3 target,
                 std::int32_t light, double time, double roll);

// All studies of this world in their fixed order, or the short list of the "blind" mode.
void buildStudyCatalog(std::vector<StudyRecord>& studies, JourneyState base, bool blind);

// The filters keep whole studies in their order. Names match exactly; two studies may share one.
void keepPreviewStudies(std::vector<StudyRecord>& studies);
void keepCompareStudies(std::vector<StudyRecord>& studies);
void keepShotStudy(std::vector<StudyRecord>& studies, const std::string& runId);  // "shot-" and the name

// Some kinds of light show bare form, without haze, clouds and mist.
inline bool atmosphereOff() {
    return studyLightKind == 1 || studyLightKind == 2 || studyLightKind == 8 || studyLightKind == 10;
}
