// The main river: it runs along +x, from the high valley over the falls to its mouth.
#pragma once

#include "foundation/vector.h"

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
double riverBankHalfWidth(const RiverSection& section, int side);  // side +1 or -1 along z
double riverSideChannelCentre(const RiverSection& section,
                              int side);  // middle of the water beside the island
bool inRiverReachZone(Vec3 point);
