// The fall stream (default world): it runs towards -z in two reaches, with a cliff between them.
#pragma once

#include "foundation/vector.h"

struct StreamSection {
    double s;  // station, -z
    double centreX, level, halfWidth;
    bool isLowerReach;
};

StreamSection fallStreamUpperAt(double s);
StreamSection fallStreamLowerAt(double s);
StreamSection fallStreamSpanAt(double s, bool isLowerReach);  // as the water is drawn
double fallStreamMargin(const StreamSection& section);
bool fallStreamWaterLevel(Vec3 point, double& level);
double fallStreamSignedDistance(Vec3 point);  // negative in water
