// The relief of the Fold's faces: the band below the crest, the lip of the rim, the south spur, and the
// figure high on both flanks.
#include <algorithm>
#include <cmath>
#include <span>

#include "foundation/keyed_curve.h"
#include "foundation/shaping.h"
#include "world/terrain/fold_shape.h"
#include "world/terrain/shape_notation.h"

namespace {

// Pushes points of a surface about to carve its relief, given each point's row and side.
// shapeFoldFaceBand reads x once and hands it to three local steps, a band near the axis, a lip
// along the rim and a spur, each of which adds its shift to the point within its own window of x
// and row. addFoldFaceRelief runs last, because it reads the moved position and not the row and x
// alone. The windows are closed by fades, so limits and fades have to change together.
struct FoldFaceBand {  // metres
    double row;
    Vec3 offset;  // amplitude of the shift
    // width sets how far the shift spreads from x = 0; rise scales a separate swelling centred on
    // x = 54.
    double width, rise;
};

// clang-format off
constexpr std::array<FoldFaceBand, 14> FaceBandTable{{
    {179, {0,  0,   0}, 26,  0},
    {195, {0,  3,   0}, 22,  0},
    {204, {0,  9,   0}, 23,  5},
    {212, {0, 22,  -5}, 25, 15},
    {222, {0, 48, -20}, 31, 34},
    {233, {0, 72, -33}, 38, 43},
    {242, {0, 83, -36}, 40, 36},
    {250, {0, 82, -32}, 41, 25},
    {265, {0, 67, -21}, 39,  8},
    {283, {0, 49, -14}, 36,  0},
    {302, {0, 33, -10}, 32,  0},
    {318, {0, 16,  -6}, 32,  0},
    {336, {0,  5,  -4}, 38,  0},
    {357, {0,  0,   0}, 49,  0},
}};
// clang-format on

template <class Member>
auto faceBandAt(double row, Member member) {
    // The rows act as keys and stand in rising order in the table. Its first and last entries have
    // no offset and no rise, so the shift starts and ends at nothing. The member pointer lets one
    // function serve both Vec3 and double columns.
    return keyedHermite(
        row, FaceBandTable.size(), [](std::size_t i) { return FaceBandTable[i].row; },
        [member](std::size_t i) { return FaceBandTable[i].*member; });
}

// Near the axis, rows 179 to 357. `x` is the profile's x before any band; so it is below.
void addFaceBand(Vec3& point, double x, double row) {
    const Vec3 offset = faceBandAt(row, &FoldFaceBand::offset);
    const double width = faceBandAt(row, &FoldFaceBand::width);
    const double rise = faceBandAt(row, &FoldFaceBand::rise);

    // On the axis f is 1, so at row 242 the table's shift alone lifts the point by 83 m and moves
    // it by -36 in z.
    const double f = gaussian(x / width);
    const double g = 0.86 * rise * gaussian((x - 54) / 22) + 7 * gaussian((x - 35) / 17, (row - 245) / 23);
    const double h = gaussian((x - 76) / 11, (row - 229) / 16);
    const double l = row - 222;
    // A narrow slanting crease near x = 35, row 223: its centre moves in x with the row, and it
    // lowers y while it pushes x and z outwards.
    const double m = gaussian((x - 34 - 0.82 * l) / 16, (l - 0.15 * (x - 29)) / 5.8);
    const double dent = gaussian((x - 14) / 17, (row - 242) / 12);
    // Full up to x = 91 and gone at 115, where the caller stops calling.
    const double t = fade(x, 115, 91);
    point.x += t * (f * offset.x + 1.4 * m);
    point.y += t * (g - 5 * h - 11 * m + 2 * dent + f * offset.y);
    point.z += t * (3 * h - 0.36 * g + 13 * m + f * offset.z);
}

// The lip that follows the rim line.
void addRimLip(Vec3& point, double x, double row, double side) {
    const double f = (x - 121) / 67;
    // Rows from the rim at this x and side. Terms in h follow the rim when it moves, while those
    // in row stay where they are.
    const double h = row - foldRimRow(x, side);
    // In metres, g is full within 34 m of x = 121 and zero from about 74 m on.
    const double g = fade(std::abs(f), 1.1, 0.51), q = fade(std::abs(f), 1.08, 0.69);
    double a = (6.1 * gaussian((h + 7.6) / 12.7) + 19.9 * gaussian((h - 9.2) / 15.7) -
                4.6 * gaussian((h - 23 + 11 * f * f) / 7.2)) *
               g;
    a += 32 * gaussian(f / 1.02, (h - 10 + 11 * f * f) / 27.2);
    a -= 6.87 * gaussian((h + 0.24) / 4.31) * q;
    a -= 3.5 * gaussian((x - 59) / 12, (h + 1) / 4);
    a += 21 * gaussian((f + 0.14) / 1.24, (row - 336 - 3.9 * f + 12 * f * f) / 14.7);
    a += 3.5 * gaussian((x - 207) / 64, (row - 253) / 23);
    a -= 10.2 * gaussian((x - 172) / 61, (row - 270) / 14);

    const double m = (a - 3.1 * gaussian((x - 186) / 23, (row - 309 - 9 * f) / 4)) * fade(row, 371, 351) *
                     fade(row, 250, 272) * fade(x, 25, 60) * fade(x, 255, 212);
    // Neither k nor the i term gets the row fades applied to m. They rely on dying out by
    // themselves, so the rim has to stay well inside rows 250 to 371.
    const double k = gaussian((x - 167) / 45, (row - 298) / 19), i = gaussian((h - 5) / 6.3);
    point.x += (0.25 * f + 0.19) * m + 4 * k + i * g;
    point.y += 0.91 * m + 3 * k + 0.6 * i * g;
    point.z -= 0.363 * m + 6 * k + 2.05 * i * g;
}

void addSouthSpur(Vec3& point, double x, double row, double side) {
    const double q = x / 99;
    // Zero on the spur's crest, which bends to higher rows outwards: about row 169.5 at x = 99.
    // The part that depends on side fades to zero at x = 0, so it causes no split between the two
    // sides on the axis.
    const double u =
        (row - 165.6) - 1.1 * gaussian((x - 23) / 13) - 3.9 * q * q - 0.26 * side * fade(x, 0, 19);
    // Two swellings, one on each side of the crest; the narrow term taken off next cuts a groove
    // between them.
    const double v =
        (13.1 + 2.7 * gaussian((x - 21) / 12)) * gaussian((u - 5.2) / 6.5) + 15.3 * gaussian((u + 5.9) / 7.7);
    const double a = (v - 6.6 * gaussian(u / 2.6) - 4.4 * gaussian((u + 17) / 6.7)) * fade(q, 1.11, 0.5) -
                     4.6 * gaussian((x - 97) / 17, (u + 0.8) / 6.3) +
                     2.1 * gaussian((x - 17) / 9, (row - 187) / 8.7);
    const double b = (a - 3.4 * gaussian((0.65 * (row - 188) + x - 81) / 12, (row - 186) / 28)) *
                     fade(row, 212, 200) * fade(row, 124, 138) * fade(x, 188, 151);
    // The whole spur moves points in one direction, mainly up, with a lean in x that grows
    // outwards.
    point += Vec3{0.24 * q, 0.94, -0.36} * b;
}

// A corner of a bent tube; radius changes evenly from one corner to the next.
struct TubePoint {
    double u, v, radius;
};

constexpr TubePoint reliefSpurTube[] = {
    {15, -14, 10}, {37, -19, 10}, {53, -17, 10}, {68, -8, 11}, {74, 4, 10}};
constexpr TubePoint reliefLedgeTube[] = {{-54, -12, 11}, {-43, -22, 11}, {-21, -26, 11}, {1, -22, 10},
                                         {21, -11, 11},  {33, 1, 12},    {42, 16, 11},   {46, 26, 10}};
constexpr TubePoint reliefRingTube[] = {{-2, 24, 11},   {11, 37, 13},   {24, 51, 14},   {48, 59, 14},
                                        {69, 57, 15},   {89, 47, 15},   {100, 27, 15},  {101, 9, 15},
                                        {94, -15, 16},  {78, -34, 16},  {55, -49, 16},  {29, -57, 16},
                                        {7, -60, 16},   {-25, -57, 16}, {-60, -49, 16}, {-78, -40, 17},
                                        {-88, -28, 18}, {-91, -8, 18},  {-84, 6, 17}};

// 1 on the tube's centre line, 0 beyond five radii.
double tubeMembership(std::span<const TubePoint> tube, double u, double v) {
    // Squared distance in radii, so this start value means nine radii. A tube with fewer than two
    // points never enters the loop and gives 0.
    double nearest = 81;
    for (std::size_t i = 0; i + 1 < tube.size(); ++i) {
        const auto &from = tube[i], &to = tube[i + 1];
        const double du = to.u - from.u, dv = to.v - from.v;
        // Clamping t gives the tube round ends. Neighbouring points must differ, or this divides
        // by zero.
        const double t = clamp01(((u - from.u) * du + (v - from.v) * dv) / (du * du + dv * dv));
        const double radius = from.radius + t * (to.radius - from.radius);
        const double offU = u - from.u - t * du, offV = v - from.v - t * dv;
        nearest = std::min(nearest, (offU * offU + offV * offV) / (radius * radius));
    }
    // One radius out gives about 0.37. At the cut of five radii the value is near 1e-11, so its
    // edge cannot be seen.
    return nearest < 25 ? expExact(-nearest) : 0;
}

}  // namespace

void shapeFoldFaceBand(Vec3& point, double row, double side) {
    // Kept from before any shift, so the three steps below do not feed into one another.
    const double x = point.x;
    if (179 < row && row < 357 && x < 115) addFaceBand(point, x, row);
    if (250 < row && row < 371 && 25 < x && x < 255) addRimLip(point, x, row, side);
    if (124 < row && row < 212 && x < 188) addSouthSpur(point, x, row, side);
    addFoldFaceRelief(point, row, side);
}

void addFoldFaceRelief(Vec3& point, double row, double side) {
    const auto [x, y, z] = point;
    if (x < 231 || row < 74 || row > 384) return;
    const double e = y - 1017 - 2 * side, k = z - 106 - 3 * side;
    // Turns y and z by about 14 degrees round the centre of the figure. l lies mostly along z and
    // h mostly along y, and they serve as u and v of the tubes.
    const double h = 0.938 * e - 0.238 * k, l = 0.946 * k + 0.251 * e;
    const double spur = tubeMembership(reliefSpurTube, l, h), ledge = tubeMembership(reliefLedgeTube, l, h);

    double relief = gaussian((l + 4) / 117, (h + 11) / 74) * (0.166 * l + 15.1 - 0.077 * h);
    relief += 7.5 * gaussian((l - 16) / 94, (h + 37) / 55);
    relief += 8.1 * gaussian((l - 72) / 40, (h - 26) / 39);
    relief += 26.1 * tubeMembership(reliefRingTube, l, h);
    // Where both tubes are 0, a quadratic smooth maximum of width 0.11 still returns a quarter of
    // that width, 0.0275. Taking it off keeps the ground beside them at its level.
    relief += 17.4 * (smax(spur, ledge, 0.11) - 0.0275);
    relief += 13.1 * gaussian((l + 26) / 14, (h - 31) / 16);
    relief += 21 * gaussian((l + 82) / 26, (h + 10) / 29);
    relief -= 7.3 * gaussian((l + 6) / 34, (h - 4) / 27);
    relief -= 7.1 * gaussian((l - 12) / 79, (h + 4) / 46);
    relief -= 3.4 * gaussian((l + 45) / 14, (h - 19) / 14);
    relief -= 8.5 * gaussian((l - 27) / 58, (h + 81) / 21);
    // Relief moves the point in x alone. The fades are zero at x = 231 and at rows 74 and 384, the
    // same limits as the early return.
    point.x = x + relief * fade(row, 74, 134) * fade(x, 231, 273) * fade(row, 384, 319);
}
