// The riverside road and the footpath that leads to it from the start.
#pragma once

#include "foundation/vector.h"
#include "world/layout/river.h"

double roadZAt(double x, const RiverSection& section);  // section = riverCourseAt(x)
double roadDetourWeight(double x);
Vec3 roadPointAt(double x);  // y 0

// A widening of the road above the river's bend.
inline constexpr Vec3 RoadLookout{1810, 246.3892108535773, -1156.0270485736805};

struct StartRiverPath {  // a cubic Bezier in plan, from the start to the road, towards lower x
    Vec3 p0, p1, p2, p3;
};
StartRiverPath startRiverPathControls();
Vec3 startRiverPathPoint(double t);

struct RoadAndFootpathSample {
    double roadCos, footpathZ, footpathCos, footpathWindow;
};
RoadAndFootpathSample roadAndFootpathAt(double x);

// Metres between a point and the nearest of road, footpath and start strip.
double placementClearance(Vec3 point);
