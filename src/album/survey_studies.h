// The survey: views of any world, from the hall at its berth to the outer lands.
#pragma once

#include "album/study.h"

// Three views of the Fold that return in many lights.
struct SurveyShot {
    Vec3 eye, target;
    double roll = 0;
};
inline constexpr SurveyShot BankShot{{812, 1504, -571}, {0, 1300, -45}, -0.19};
inline constexpr SurveyShot OppositeShot{{-812, 1504, -571}, {0, 1300, -45}, 0.19};
SurveyShot riverShot();  // from the lookout on the riverside road

void appendSurveyStudies(Studies& studies, const JourneyState& start);
