// The shape of the Fold as pure functions; the heights around it need them before the body stands.
#pragma once

#include <array>

#include "foundation/vector.h"

using FoldSection = std::array<Vec3, 8>;  // across one row of the Fold

Vec3 foldSectionPoint(double row, int index);  // index 0..7
Vec3 foldRimPoint(double lateral, double row, double side, const FoldSection& section);
void shapeFoldFaceBand(Vec3& point, double row, double side);
void addFoldFaceRelief(Vec3& point, double parameter, double side);
double weatheringWeight(Vec3 point);
Vec3 weatheringNoiseOffset(Vec3 point);
