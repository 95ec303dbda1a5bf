// The Long Fold: a sandstone fold with a lid line across its crest and sculpted reliefs near its axis.
#include <cmath>

#include "foundation/curve.h"
#include "foundation/keyed_curve.h"
#include "foundation/shaping.h"
#include "world/layout/grid.h"
#include "world/rock/forms.h"
#include "world/terrain/height_field.h"

namespace {

// Column 192 and row 240 of LongFoldForm are terrain indices -1536 + 192 = -1344 and -1440 + 240 =
// -1200; at a pitch of 1024 m / 384 = 8/3 m they lie at x -3584 and z -3200. y is 0, so heights
// below are already those of the world.
constexpr Vec3 Centre{-3584, 0, -3200};

// `point` is no place in the world: longFoldProfile unpacks it as the half width, the crest height
// and the z of the axis, that z being relative to Centre.
struct SpineKey {
    double row;
    Vec3 point;
};

// clang-format off
constexpr std::array<SpineKey, 25> SpineTable{{
    {  0, {169, 340, -640}},
    { 23, {158, 337, -538}},
    { 46, {139, 343, -422}},
    { 65, {132, 362, -336}},
    { 80, {128, 391, -293}},
    { 89, {134, 414, -286}},
    {103, {143, 449, -312}},
    {119, {154, 480, -332}},
    {131, {172, 507, -346}},
    {144, {195, 532, -334}},
    {161, {210, 543, -286}},
    {176, {223, 538, -247}},
    {193, {226, 546, -214}},
    {209, {231, 554, -181}},
    {225, {235, 565, -141}},
    {244, {244, 574, -103}},
    {258, {245, 585,  -67}},
    {279, {251, 594,  -13}},
    {303, {257, 620,   58}},
    {331, {265, 642,  145}},
    {363, {292, 661,  226}},
    {392, {336, 672,  321}},
    {427, {394, 628,  437}},
    {454, {461, 528,  541}},
    {480, {529, 432,  640}},
}};
// clang-format on

// The z that the outer parts of the cross-section follow instead of the spine's.
constexpr CurvePoint OuterPath[] = {
    {0, -640},   {23, -541},  {46, -442},  {65, -385}, {80, -349}, {103, -294}, {119, -249}, {131, -213},
    {144, -177}, {161, -145}, {183, -102}, {209, -61}, {225, -36}, {244, 5},    {258, 36},   {279, 79},
    {303, 123},  {331, 184},  {363, 256},  {392, 341}, {427, 441}, {454, 540},  {480, 640}};

// The reliefs read the x that the point had before any of them; `g` is the row.

void addBrow(Vec3& point, double x, double g) {
    // The window brings the brow to nothing by the bounds at which addLongFoldRelief stops calling
    // it, so no step shows there.
    const double edge = ramp(g, 211, 10) * ramp(g, 309, -14) * ramp(x, 131, -37);
    const double g1 = gaussian(x / 31.1, (g - 246) / 11.3);
    const double g2 = gaussian(x / 32.5, (g - 259) / 19.8);
    const double g3 = gaussian((x - 42) / 18, (g - 237) / 9.1);
    const double g4 = gaussian((x - 32) / 8.6, (0.19 * (x - 32) + g - 235) / 3.32);
    const double g5 = gaussian(x / 27, (g - 269) / 17.1);
    const double g6 = gaussian((x - 57) / 8.3, (g - 239) / 8.1);
    point.y += edge * (42.2 * g1 + 37.1 * g2 + 31 * g3 - 11 * g4 + 18.3 * g5 - 5.1 * g6);
    point.z += edge * (6.4 * g4 - 4.5 * g1 - 4.9 * g2 - 2.6 * g3);
}

// Works in `d`, the rows between the point and the lid line, so that lip and groove follow the
// curve of longFoldLidRow. Lift and outward lean share one sum `n`; the lean grows with `u`.
void addLid(Vec3& point, double x, double g, double side) {
    const double u = (x - 109) / 64, d = g - longFoldLidRow(x, side);
    // 1.138 * 64 = 72.8, so the lip spans x 36 to 182 around 109 and has its full weight from
    // about 73 to 145.
    const double t = ramp(std::abs(u), 1.138, -0.577);
    const double fold = ramp(std::abs(u), 1.127, -0.517);
    const double edge = ramp(x, 7, 35) * ramp(x, 240, -36) * ramp(g, 224, 28) * ramp(g, 362, -24);
    double n = 28 * gaussian(u / 0.943, (g - 287) / 15.9) - 21 * gaussian(u / 1.144, (g - 294) / 18.8) +
               13.4 * gaussian((u - 0.14) / 1.186, (3.861 * u + g - 313) / 12) -
               9 * gaussian((x - 196) / 29, (g - 289) / 21);
    n += t * (4.67 * gaussian((d + 3.2) / 7.7) + 14.7 * gaussian((d - 6.2) / 9.38) -
              3.5 * gaussian((4.21 * u * u + d - 16.2) / 4.61));
    n = edge * (n - 6.68 * fold * gaussian((d - 0.24) / 2.91));
    point.y += 0.941 * n;
    point.x += (0.231 + 0.114 * u) * n;
    point.z -= 1.6 * edge * t * gaussian((d - 3.8) / 7.1) + 0.211 * n;
}

// Two ridges run on either side of a curved line, at `d` near 5 and -6.7, with a narrow cut
// between them. The line falls to smaller rows away from the axis: at x = 103 its square term
// takes off 9.49 rows.
void addJaw(Vec3& point, double x, double g, double side) {
    const double u = x / 103;
    const double d = g - (202.8 - 9.49 * u * u - 0.83 * gaussian((x - 34) / 16) + 0.441 * side * u);
    const double edge = ramp(g, 142, 23) * ramp(g, 244, -17) * ramp(x, 151, -27);
    const double m =
        ramp(u, 1.099, -0.669) * (12.9 * gaussian((d - 5.04 - 1.65 * gaussian((x - 28) / 19)) / 4.83) +
                                  10.7 * gaussian((d + 6.7) / 6.83) - 3.7 * gaussian(d / 1.98));
    const double n = m - 6.2 * gaussian((x - 97) / 19.8, (d - 1) / 5.46) -
                     4.8 * gaussian(x / 47, (g - 179) / 8.4) - 3.5 * gaussian(x / 9, (g - 218) / 6);
    // Only the ridges and their cut push z; the pits that `n` adds to them change the height
    // alone.
    point.y += edge * n;
    point.z -= 0.297 * edge * m;
}

void addLongFoldRelief(Vec3& point, double g, double side) {
    const double x = point.x;
    // These bounds go with the ramps inside each relief: widening a ramp there needs a wider bound
    // here, or the relief is cut off. The reliefs only add to the point and read none of its
    // changes, so their order is free.
    if (211 < g && g < 309 && x < 135) addBrow(point, x, g);
    if (224 < g && g < 362 && 7 < x && x < 242) addLid(point, x, g, side);
    if (142 < g && g < 245 && x < 151) addJaw(point, x, g, side);
}

// A knot of rock on the flank, `e` columns from the axis.
void addKnot(Vec3& point, double g, double e) {
    // `h` and `i` are measured from the point as the reliefs left it, not from row and column, so
    // the knot must come after them.
    const double h = (point.y - 477 - 0.51 * (point.x - 219)) / 56;
    const double i = (0.11 * (point.y - 466) + point.z - 91) / 81;
    const double round = 0.17 * h + i;
    const double b = std::sqrt(round * round + h * h) - 0.14 * i * h;
    // `b` acts as a slightly skewed radius: a rim near 0.882, an inner ring near 0.461, and
    // between them a pit and a bump off centre.
    double knot = gaussian((b - 0.882) / 0.223) * ramp(i - 0.61 * h, -1.15, 0.69);
    knot -= 0.68 * gaussian((i + 0.112) / 0.461, (h - 0.135) / 0.526);
    knot += 0.879 * gaussian((i + 0.627) / 0.384, (h + 0.632) / 0.51);
    knot += 0.65 * gaussian((b - 0.461) / 0.176) * ramp(0.29 * h + i, -0.47, 0.6);
    knot *= ramp(e, 89, 16) * ramp(e, 152, -20) * ramp(g, 171, 73) * ramp(g, 361, -29);
    point.y += 9.1 * knot;
    point.x += 10.6 * knot;
}

// A cross-section before it is twisted: x is the distance from the axis. `e` counts columns from there,
// `h` metres along the profile.
Vec3 longFoldProfile(const LongFoldRow& row, double e, double h, double side) {
    const double g = row.row;
    const auto [halfWidth, crest, axisZ] = row.spine;
    const double f = h / halfWidth;
    // `wa` is full from row 112 to 152 and `wb` from 245 to 325; they hand the flank from one
    // shape to the next along the fold.
    const double wa = ramp(g, 56, 56) * ramp(g, 227, -75);
    const double wb = ramp(g, 178, 67) * ramp(g, 406, -81);

    const double d = gaussian((h - 155) / 61, (g - 121 - 0.192 * (h - 154)) / 27);
    // At f = 1 the middle term is 76 m plus 11.5 to 37 m, depending on the shoulder weight. Past
    // that it climbs with the fourth power: in the outermost column of row 0, f is 2.58 and the
    // drop about 1980 m, hence the cap of 281 below.
    const double drop = (6.7 * gaussian((h - 98) / 51) + 16.6 * ramp(h, 53, 83)) * wa +
                        (0.29 * f * f * f * f + 0.71 * f * f) * (76 + 37 * (1 - 0.689 * row.shoulderWeight)) +
                        (10.2 + 16.8 * gaussian((g - 294) / 47)) * ramp(h, 71, 144) * wb;
    Vec3 p{h - 3.2 * d, crest - std::min(281.0, drop), 0};
    p.y += 14.3 * gaussian((f - 0.78) / 0.219, (g - 68) / 28);
    p.y += 9.47 * gaussian((f - 0.95) / 0.238, (g - 153) / 24);
    p.y += 18.9 * gaussian((h - 159) / 52, (g - 251) / 17);
    p.y -= 13.4 * gaussian((h - 132) / 63, (g - 218) / 22);
    p.y += 4.7 * d;
    p.y -= 6.7 * gaussian((h - 137) / 69, (g - 93 - 0.19 * (h - 143)) / 23);
    // Near the axis z is the spine's, and from h = 216 on the outer path's; at row 258 that leads
    // from -67 to 36 before the other terms, so a row bends in plan.
    p.z = axisZ + (interpMonotone(g, OuterPath) - axisZ) * ramp(h, 18, 198) +
          (18 * ramp(h, 21, 106) - 8 * ramp(h, 131, 112)) * wa -
          41 * wb * smoothstep01(h / 43) * gaussian((h - 142) / 112, (g - 271) / 82) + 3.8 * d;
    addLongFoldRelief(p, g, side);
    if (76 < e && e < 167 && 146 <= g && g <= 361) addKnot(p, g, e);
    return p;
}

}  // namespace

Vec3 longFoldSpinePoint(double row) {
    return keyedPath(
        row, SpineTable.size(), [](std::size_t i) { return SpineTable[i].row; },
        [](std::size_t i) { return SpineTable[i].point; });
}

// Holds what depends on the row alone, so that buildLongFold works it out once and not for every
// column. The values are given by position and must keep the order of LongFoldRow's fields.
LongFoldRow longFoldRow(int row) {
    const double g = row;
    return {row, longFoldSpinePoint(g), ramp(g, 0, 71) * ramp(g, 417, -198),
            ramp(g, 23, 48) * ramp(g, 183, -90)};
}

// Gives a fractional row, which bows to greater rows on both sides: 283.2 at x = 109 but 296.7 at
// x = 173, before the side term and the dip. The relief and the dark band both use it, which keeps
// the shade on the lid.
double longFoldLidRow(double x, double side) {
    const double c = (x - 109) / 64;
    return 283.2 + 3.21 * c + 10.28 * c * c + 0.59 * side - 1.6 * gaussian((c - 0.46) / 0.29);
}

// `column` counts from the axis and is negative on one side; the result is relative to Centre. The
// profile is made for the distance from the axis, mirrored by `side`, twisted, and then eased into
// the flat lattice and the ground towards the border.
Vec3 longFoldVertex(const LongFoldRow& row, int column) {
    const double g = row.row, a = column, e = std::abs(a), side = column < 0 ? -1 : 1;
    // Columns past 125 are 3.041 m apart instead of 1.857 m, so the outermost, 192, reaches h =
    // 435.9.
    const double h = 1.857 * e + 1.184 * std::max(e - 125, 0.0);
    const double edge = ramp(g, 0, 52) * ramp(g, 480, -71) * ramp(e, 192, -46);
    const double wc = ramp(g, 62, 98) * ramp(g, 387, -74);
    const Vec3 p = longFoldProfile(row, e, h, side);

    // The section twists about a pivot at height 418.
    const double twist = 0.194 * ramp(g, 56, 130) * ramp(g, 442, -111);
    const double sine = sinExact(twist), cosine = cosExact(twist);
    const double dy = p.y - 418, across = side * p.x;
    // `side` must be applied before the turn: mirrored afterwards, both flanks would tilt alike
    // instead of one sinking while the other rises.
    const double turnedX = sine * dy + cosine * across;
    const double z = p.z + 3 * side * wc * smoothstep01(h / 197) - 0.121 * row.startWeight * turnedX;

    // The shoulder follows a slanted line, row 142 at h = 112 and row 151.3 at h = 162, with a
    // trough 25.5 rows before its ridge.
    const double q = g - 142 - 0.186 * (h - 112);
    const double shoulder = (12.9 * gaussian(q / 19) - 14.57 * gaussian((q + 25.5) / 21)) * ramp(h, 37, 59) *
                            ramp(h, 234, -36) * ramp(g, 65, 36) * ramp(g, 214, -52);
    const double start = ramp(g, 9, 29) * ramp(g, 99, -38) * smoothstep01(h / 41);
    const double k = gaussian((h - 96 - 0.59 * (g - 41)) / 38, (g - 52) / 41);

    const double flatX = LatticePitch * a, flatZ = LatticePitch * (g - 240);
    // Where `edge` is 0, x and z fall back to the even lattice. `start` and `shoulder` stand
    // outside that blend and fade by ramps of their own.
    Vec3 point{flatX + edge * (12 * wc + turnedX - flatX) + 4.61 * side * start * k + 0.85 * side * shoulder,
               418 + cosine * dy - sine * across + (31 + 0.032 * z) * wc * edge +
                   start * (12.1 * k - 6.7 * gaussian((h - 66) / 31, (g - 57) / 26)) + 0.251 * shoulder,
               flatZ + edge * (z - flatZ) - 0.641 * shoulder};

    // At row 89, where the half width is 134 m, the rock stands in full up to h = 139 m and has
    // given way to the ground at 212 m.
    const double rock =
        ramp(g, 0, 42) * ramp(g, 480, -78) * ramp(h / row.spine.x, 1.58, -0.54) * ramp(e, 176, -52);
    if (rock < 1) {
        // The ground is read at the shifted x and z, so this has to follow every sideways move of
        // the point.
        const double ground = terrainHeightWeathered(point.x + Centre.x, point.z + Centre.z);
        point.y = ground + rock * (point.y - ground);
    }
    return point;
}

// `rows` is complete before the shaping starts, which only reads it. Everything that moves points
// comes before finishRockBody, since the normals and cavities are taken from the final surface.
FoldBody buildLongFold() {
    constexpr int axis = LongFoldForm.columns / 2;
    std::vector<LongFoldRow> rows;
    for (int row = 0; row < LongFoldForm.rows; ++row) rows.push_back(longFoldRow(row));

    RockLattice lattice(LongFoldForm);
    shapeAuthoredForm(lattice,
                      [&](int row, int column) { return longFoldVertex(rows[row], column - axis) + Centre; });
    // Up to 109 columns from the axis the weight is 0, which spares the sculpted middle.
    smoothSides(lattice, [](int, int column) { return 0.789 * ramp(std::abs(column - axis), 109, 43); });
    fractureLongFold(lattice);
    limitCreases(lattice, CommonCreases);

    return finishRockBody(std::move(lattice), [](int row, int column) {
        const int e = std::abs(column - axis);
        // These cutoffs lie outside the ramps below and only save work. Each return is a double
        // because the lambda's return type is deduced and must agree.
        if (e < 18 || e > 117) return 0.0;
        // Up to column 125, 1.857 * e is the `h` of longFoldVertex, so the band meets the lid that
        // addLid raised.
        const double offset = row - longFoldLidRow(1.857 * e, column < axis ? -1 : 1);
        if (std::abs(offset) >= 9) return 0.0;
        return 0.219 * gaussian((offset + 0.18) / 1.46) * ramp(e, 21, 18) * ramp(e, 98, -21);
    });
}
