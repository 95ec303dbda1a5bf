// The studies of what only the default world holds.
#pragma once

#include "album/study.h"

// The errand, the hall in its moments, birds, beasts, boats and great trees.
void appendStoryStudies(Studies& studies, const JourneyState& start);
// The ghat, the three sites, the passes between them and the rock behind.
void appendPlaceStudies(Studies& studies, const JourneyState& start);
