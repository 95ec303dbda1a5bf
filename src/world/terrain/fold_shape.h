// The shape of the Fold as pure functions; the heights around it need them before the body stands.
//
// A row (0 to 480, growing with z) is cut across the Fold. Its points are half profiles: x is the distance
// from the axis, y the height, z the world's z. `side` (-1 or +1) mirrors a finished profile into the world.
#pragma once

#include <array>

#include "foundation/vector.h"

using FoldSectionRow = std::array<Vec3, 8>;  // the points of one row, from the axis down the flank

Vec3 foldSectionPoint(double row, int index);  // index 0..7
FoldSectionRow foldSection(double row);        // all eight

// The profile `lateral` lattice columns from the axis; `section` is that of the row.
Vec3 foldRimPoint(double lateral, double row, double side, const FoldSectionRow& section);
// The relief of the faces, always laid over a rim point; it ends with addFoldFaceRelief.
void shapeFoldFaceBand(Vec3& point, double row, double side);
void addFoldFaceRelief(Vec3& point, double row, double side);

// The row of the rim line at a profile's x, and the one in which it crosses the columns at `lateral`.
double foldRimRow(double x, double side);
double solveFoldRimLevel(int lateral, int side);

// Weathering of a point of the world, rock or ground; ground takes the vertical part only.
struct WeatheringOffset {
    double vertical, alongX, alongZ;  // metres
};
double weatheringWeight(Vec3 point);  // 0..1; 0 near moorings, river and road
WeatheringOffset weatheringNoiseOffset(Vec3 point);

// Heights measured along tilted, waved strata, from the one called `middle`.
double strataHeight(Vec3 point, double middle);
