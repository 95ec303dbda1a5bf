// The fall stream (default world): it runs towards -z in two reaches, with a cliff between them.
#pragma once

#include "foundation/vector.h"
#include "world/layout/shared_numbers.h"

inline constexpr double FallStreamLip = 384;  // the station where the upper reach leaves its cliff

constexpr bool insideFallStreamBox(double x, double z) {
    return -3584 < x && x < -2816 && -1536 < z && z < 384;
}

struct StreamReach {
    double start, end;  // stations
};
inline constexpr StreamReach UpperReach{-176, 420}, LowerReach{396, 1408};
constexpr const StreamReach& streamReach(bool isLowerReach) { return isLowerReach ? LowerReach : UpperReach; }

struct StreamSection {
    double s;  // station, -z
    double centreX, level, halfWidth;
    bool isLowerReach;
};

StreamSection fallStreamUpperAt(double s);
StreamSection fallStreamLowerAt(double s);
inline StreamSection fallStreamAt(double s, bool isLowerReach) {
    return isLowerReach ? fallStreamLowerAt(s) : fallStreamUpperAt(s);
}
StreamSection fallStreamSpanAt(double s, bool isLowerReach);  // as the water is drawn
double fallStreamMargin(const StreamSection& section);  // how far the water surface passes the half width
double streamReachDistance(const StreamSection& section, double x);  // metres in plan, negative in water
bool inDrawnWater(const StreamSection& section, double x);           // of a section as drawn
bool fallStreamWaterLevel(Vec3 point, double& level);
