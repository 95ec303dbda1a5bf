// Can one place be seen from another, past the ground, the scarp and the Fold?
#pragma once

#include <limits>

#include "foundation/vector.h"

struct SightLine {
    Vec3 aim, block;  // the point aimed at, the first point that blocks the line
    double blockFraction = std::numeric_limits<double>::infinity();  // along the line, infinite while clear
    double bankGap = std::numeric_limits<double>::infinity();        // least clearance above the ground
    double facing = 1;                                               // how squarely the line meets its face
    double range = 0;                                                // metres
    int target = -1, firstRock = -1;  // triangles of the Fold: the one meant, the first one met
    bool marginOK = true;
};

// Places on the Fold's face that a traveller should see.
struct FoldFeature {
    const char* name;
    int lateral, row;  // lattice columns from the axis, lattice row
};
inline constexpr FoldFeature FoldLid[] = {
    {"brow", 69, 347}, {"lid", 73, 297}, {"malar", 82, 247}, {"angle", 108, 110}};
inline constexpr FoldFeature FoldJaw[] = {
    {"bridge", 10, 240}, {"chin", 38, 106}, {"angle", 108, 110}, {"throat", 102, 47}, {"neck", 93, 28}};

SightLine checkSightLine(Vec3 eye, Vec3 target, double margin);
// To the centre of a triangle of the Fold's face, `lateral` columns from its axis on side +1 or -1.
SightLine probeFoldFaceSight(Vec3 eye, int lateral, int row, int side);
// Does the line reach what it aims at?
bool sightLinePasses(const SightLine& line);

// True when the segment keeps `clearance` above ground and rock.
bool segmentClearOfRock(Vec3 from, Vec3 to, double clearance);
