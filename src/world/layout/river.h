// The main river: it runs along +x, from the high valley over the falls to its mouth.
#pragma once

#include "foundation/vector.h"
#include "world/layout/shared_numbers.h"

// World x: the river holds water from source to mouth. Its falls stand in shared_numbers.h.
inline constexpr double RiverSource = 8, RiverMouth = 3440;

struct RiverSection {
    double centreZ;          // world z of the centre line
    double level;            // of the water on the centre line, metres
    double islandHalfWidth;  // zero or less where there is no island
    double halfWidth;        // of the water between the banks
    double shiftA;           // moves the island by +shiftA, both banks by -shiftA
    double shiftB;           // moves island and banks together
    double crossSlope;       // rise of the surface a metre towards +z
};

RiverSection riverCourseAt(double x);
double riverSurfaceHeight(const RiverSection& section, double z);
// Metres across the stream from the nearest edge at z; negative in water, positive on banks and island.
double riverEdgeDistance(const RiverSection& section, double z);
double riverWaterMargin(double x);  // the drawn water reaches so far beyond its edges

// On one side of the centre line: +1 or -1 along z.
double riverBankHalfWidth(const RiverSection& section, int side);
double riverIslandHalfWidth(const RiverSection& section, int side);    // zero or less without an island
double riverSideChannelCentre(const RiverSection& section, int side);  // z of the water's middle

// The surface where the point lies in the river or a few metres beside it.
bool riverWaterLevel(Vec3 point, double& level);
// The margins of the middle reach, which trees and stones leave free.
bool inRiverReachZone(Vec3 point);
