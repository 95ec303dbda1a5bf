// The parts of the river's corridor, which riverCorridorHeight lays over one another.
#pragma once

#include "world/layout/river.h"

// All that depends on x only, kept for the columns of a tile.
struct RiverColumn {
    RiverSection river;
    double roadZ, roadLevel;
    double detourWeight;           // 0..1, where the road keeps away from the falls
    double roadTurn, roadIncline;  // of the detour: metres of z and of height a metre of x
};
const RiverColumn& riverColumnAt(double x);

struct CorridorPoint {
    double x, z;
    const RiverColumn& column;
    const RiverSection& river;
    double offset;        // z from the centre line
    double bankDistance;  // metres from the water's edge, negative in water
    double noise33;       // 33 m cells, -1..1
    double noise10;       // 10 m cells, -1..1
    double grain;         // metres, a small roughness that most parts share
};

// Each returns the new height of the ground, and the height it was given outside its own box.
double northBenchCarve(const CorridorPoint& point, double height);   // caps the high ground behind the road
double fallsLandform(const CorridorPoint& point, double height);     // cliffs, pool and flanks of the falls
double roadShoulderFill(const CorridorPoint& point, double height);  // carries the road past the falls
double roadBankRamp(const CorridorPoint& point, double height);      // from the upper bank to the road
