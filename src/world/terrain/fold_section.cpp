// The Fold's cross-sections: keyed rows, the profile between them and its sculpted relief.
#include <algorithm>
#include <cmath>

#include "foundation/curve.h"
#include "foundation/keyed_curve.h"
#include "foundation/shaping.h"
#include "world/terrain/fold_data.h"
#include "world/terrain/fold_shape.h"
#include "world/terrain/shape_notation.h"

namespace {

// Finds points of the Fold's surface from a table of keyed rows. foldSection interpolates the
// eight points of one section along the rows; foldRimPoint interpolates between those across the
// columns, extends them past the last key and adds the sculpted relief. The section handed to
// foldRimPoint must belong to the row handed with it, since the profile comes from the one and the
// relief from the other. solveFoldRimLevel repeats this chain to find where the rim line crosses a
// column.
constexpr std::array<double, 9> ProfileKeys{-25, 0, 25, 50, 76, 99, 121, 139, 154};  // lattice columns

// Draws the columns outward over the middle rows, where the face is steepest.
constexpr CurvePoint ProfileRemap[] = {{52, 52},     {72, 72},   {89, 95},     {107, 123}, {117, 131},
                                       {129, 136.5}, {144, 142}, {151, 147.5}, {154, 154}, {176, 176}};

// The point at column distance `lateral`; the section is mirrored once so that it crosses the axis level.
Vec3 foldProfilePoint(double lateral, const FoldSectionRow& section) {
    // Index 0 is section[1] mirrored to column -25, so each later key takes the point one place
    // before it: key 154 at index 8 takes section[7].
    const auto point = [&](std::size_t i) {
        return i == 0 ? Vec3{-section[1].x, section[1].y, section[1].z} : section[i - 1];
    };
    return keyedHermite(
        lateral, ProfileKeys.size(), [](std::size_t i) { return ProfileKeys[i]; }, point);
}

void sculptFoldProfile(Vec3& point, double row, double side) {
    const auto [x, y, z] = point;
    const double r = std::sqrt(x * x + 324);  // the distance from the axis, softened by 18 m

    // fade grows from zero at its second argument to one at its third, so a is full over rows 99
    // to 118 up to r = 241, and gone from row 228 or r = 305.
    const double a = fade(row, 228, 118) * fade(row, 47, 99) * fade(r, 305, 241);
    const double b = fade(row, 443, 358) * fade(row, 53, 121) * fade(r, 353, 215);
    const double c = fade(r, 79, 247) * fade(r, 325, 268) * fade(row, 258, 111) * fade(row, 29, 103);
    const double d = fade(row, 82, 121) * fade(row, 300, 197) * fade(r, 303, 179);

    const double g1 = gaussian((r - 231) / 58, (row - 114) / 34);
    const double g2 = gaussian(r / 94, (row - 109) / 49);
    const double g3 = gaussian((r - 145) / 97, (0.18 * (r - 155) + row - 108) / 26);
    const double g4 = gaussian((r - 176) / 66, (row - 187 - 0.29 * (r - 166)) / 41);
    const double g5 = gaussian((r - 193) / 66, (row - 250 - 0.29 * (r - 187)) / 26);
    const double g6 = gaussian((r - 109) / 45, (0.41 * (r - 123) + row - 221) / 53);
    const double g7 = gaussian((r - 241) / 43, (row - 323) / 43);
    const double g8 = gaussian((r - 148) / 71, (row - 128 - 0.12 * (r - 131)) / 33);
    const double g9 = gaussian((r - 212) / 33, (row - 172 - 0.34 * (r - 191)) / 53);
    const double g10 = gaussian((r - 64) / 52, (row - 110) / 21);
    const double g11 = gaussian((r - 138) / 83, (0.106 * (r - 145) + row - 81) / 22);
    const double g12 = gaussian((r - 142) / 82, (row - 294) / 32);
    const double g13 = gaussian(r / 18, (row - 120) / 19);
    const double g14 = gaussian(r / 89, (row - 110) / 34);
    const double g15 = gaussian((r - 153) / 112, (row - 128) / 65);
    const double e1 = gaussian((row - 141) / 11), e2 = gaussian(r / 65);
    const double e3 = gaussian((row - 300) / 41), e4 = gaussian((row - 140) / 33);

    const double x1 = x - (0.026 * d + 0.087 * a) * x + 3 * g1 - 12.7 * c + 2 * g3;
    // These lobes act only where x1 is positive and reach full strength at 85 m. Each step reads
    // the x that the step before has moved.
    const double x2 = x1 + (7 * g5 - 9 * g4 + 4 * g6 - 9 * g7 + 17 * g8 + 9 * g9) * smoothstep01(x1 / 85);
    point.x = x2 + 4 * g10 * smoothstep01(x2 / 52);

    // r is at least 18, so g13 is at most exp(-1) and its dip stays just under 1 m.
    point.y = y + 36.5 * c - 6.3 * g2 + 7.1 * g3 - 4.3 * g11 + (21 - 2.8 * e1) * b + 3 * e2 * a - 16 * g1 +
              (7 * g5 - 14 * g4 + 8 * g6 - 15 * g7) - 17 * g12 + 6 * g8 + 4 * g9 + 3 * g10 - 2.7 * g13;

    point.z = z + (7 * g14 + 46 * g15) * fade(r, 316, 245) - 5 * g1 + 37 * c - 5 * g2 +
              fade(r, 111, 56) * fade(row, 68, 102) * fade(row, 155, 111) * (12 - 5 * g10) +
              (2.7 * e3 - 1.4 * e4) * fade(r, 4, 95) * side * b;
}

}  // namespace

Vec3 foldSectionPoint(double row, int index) {
    return keyedHermite(
        row, FoldSectionTable.size(), [](std::size_t i) { return FoldSectionTable[i].row; },
        [index](std::size_t i) { return FoldSectionTable[i].points[static_cast<std::size_t>(index)]; });
}

FoldSectionRow foldSection(double row) {
    FoldSectionRow section;
    for (int k = 0; k < 8; ++k) section[static_cast<std::size_t>(k)] = foldSectionPoint(row, k);
    return section;
}

Vec3 foldRimPoint(double lateral, double row, double side, const FoldSectionRow& section) {
    // Zero up to row 81 and from row 351 on. ProfileRemap leaves columns 72 and 154 in place, so
    // the limits below make no step; at row 200, column 107 reads 123.
    const double remapWeight = fade(row, 81, 134) * fade(row, 351, 288);
    double remapped = lateral;
    if (72 < lateral && lateral < 154 && remapWeight > 0) {
        remapped = lateral + remapWeight * (interpMonotone(lateral, ProfileRemap) - lateral);
    }
    Vec3 point = foldProfilePoint(std::min(remapped, 154.0), section);
    // The keys end at 154. Beyond, the last segment is carried on in a straight line, so column
    // 163 adds 9/19 of it before the relief is laid on.
    if (lateral > 154) point += (section[7] - section[6]) * ((lateral - 154) / 19);
    sculptFoldProfile(point, row, side);
    return point;
}

double foldRimRow(double x, double side) {
    const double f = (x - 121) / 67;
    return 18.1 * f * f + 284.7 + 7.9 * f - 0.41 * side;
}

double solveFoldRimLevel(int lateral, int side) {
    double level = 293;
    // A fixed-point iteration: the row gives the rim point's x, and that x gives the next row. The
    // result is the fifth estimate.
    for (int round = 0; round < 5; ++round) {
        level = foldRimRow(foldRimPoint(lateral, level, side, foldSection(level)).x, side);
    }
    return level;
}
