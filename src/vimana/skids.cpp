// What dresses the hull from outside below the deck: landing skids and painted ribbons.
#include <algorithm>
#include <array>

#include "foundation/maths.h"
#include "foundation/shaping.h"
#include "vimana/hall_builders.h"
#include "vimana/hull.h"
#include "vimana/parts.h"

namespace hall {
namespace {

constexpr double SkidX = 2.34;

struct SkidRow {
    double z, yBottom, yTop, skidHalfWidth;
};
// Rows run from stern to bow with absolute heights. Rows 2 and 3 bound one straight run on y = 0
// from z = -5.92 to 5.92. addSkid picks the bow's paint by index, from the segment that starts at
// z = 6.56, so inserting a row shifts that choice.
constexpr SkidRow SkidProfile[] = {
    {-7.540, 0.313, 0.460, 0.134}, {-6.480, 0.044, 0.266, 0.202}, {-5.920, 0.000, 0.224, 0.213},
    {5.920, 0.000, 0.232, 0.213},  {6.560, 0.073, 0.328, 0.190},  {7.090, 0.269, 0.532, 0.169},
    {7.478, 0.642, 0.842, 0.149},  {7.682, 0.947, 1.094, 0.114},  {7.731, 1.238, 1.329, 0.084},
};

// One long face, painted in three bands.
void addSkidFace(MeshBuilder& mesh, const SkidRow& a, const SkidRow& b, double x, double face, bool bow) {
    constexpr double Fractions[] = {0, 0.213, 0.631, 1};
    const Finish bands[] = {
        Slate, {0xDD9F46, Metal}, bow ? Finish{0x375A60, Paint} : Finish{0x1E2647, Timber}};
    // Turns a share of the skid's height into a point, so the bands thin and thicken with the
    // profile. At z = -5.92 the height is 0.224 and the borders between bands lie at 0.048 and
    // 0.141.
    const auto at = [&](const SkidRow& row, double fraction) {
        return Vec3{x + face * row.skidHalfWidth, row.yBottom + fraction * (row.yTop - row.yBottom), row.z};
    };
    for (int k = 0; k < 3; ++k) {
        const double low = Fractions[k], high = Fractions[k + 1];
        addFacingQuad(mesh, at(a, low), at(b, low), at(b, high), at(a, high), {face, 0, 0}, bands[k]);
    }
}

void addSkidCap(MeshBuilder& mesh, const SkidRow& row, double x, double end) {
    addFacingQuad(mesh, {x - row.skidHalfWidth, row.yBottom, row.z},
                  {x + row.skidHalfWidth, row.yBottom, row.z}, {x + row.skidHalfWidth, row.yTop, row.z},
                  {x - row.skidHalfWidth, row.yTop, row.z}, {0, 0, end}, Brass);
}

void addSkid(MeshBuilder& mesh, double x) {
    const int last = std::size(SkidProfile) - 1;
    for (int i = 1; i <= last; ++i) {
        const SkidRow &a = SkidProfile[i - 1], &b = SkidProfile[i];
        for (const double face : Sides) addSkidFace(mesh, a, b, x, face, i >= 5);
        // The member pointer picks yBottom or yTop, so one lambda makes both the underside and the
        // top.
        const auto addPlate = [&](double SkidRow::*height, Vec3 facing, Finish finish) {
            addFacingQuad(mesh, {x - a.skidHalfWidth, a.*height, a.z}, {x + a.skidHalfWidth, a.*height, a.z},
                          {x + b.skidHalfWidth, b.*height, b.z}, {x - b.skidHalfWidth, b.*height, b.z},
                          facing, finish);
        };
        addPlate(&SkidRow::yBottom, -WorldUp, Slate);
        addPlate(&SkidRow::yTop, WorldUp, DarkWood);
        if (i == 1) addSkidCap(mesh, a, x, -1);
        if (i == last) addSkidCap(mesh, b, x, 1);
    }
}

void addSkidBrackets(MeshBuilder& mesh, double side) {
    const double x = side * SkidX;
    // These stations stay within the straight run of the profile, which is why the same fixed
    // heights fit the skid at all five.
    for (const double z : {-5.6, -2.6, 0.5, 3.47, 5.61}) {
        addOrientedBox(mesh, {x, 0.297, z}, {0.224, 0.113, 0.182}, Verdigris);
        addOrientedBox(mesh, {x, 0.224, z}, {0.232, 0.147, 0.041}, Brass);
        addBeam(mesh, {x, 0.257, z}, {side * 1.921, 0.358, z}, 0.073, Wood);
    }
}

void addSkidProw(MeshBuilder& mesh, double side) {
    const double x = side * SkidX;
    // The coordinates here follow the upper end of SkidProfile: z = 7.731 is its last row, and the
    // closing beam from 1.207 to 1.37 reaches past that row's 1.238 and 1.329. Move them along
    // with the profile.
    addBeam(mesh, {x, 0.752, 7.419}, {side * 1.802, 0.343, 6.583}, 0.083, Wood);
    addBeam(mesh, {x, 0.611, 7.419}, {x, 0.786, 7.419}, 0.126, Brass);
    addBeam(mesh, {x, 0.752, 7.419}, {side * 1.661, 0.978, 7.628}, 0.081, Bronze);
    addBeam(mesh, {x, 1.268, 7.731}, {side * 1.667, 1.411, 7.571}, 0.042, Brass);
    addBeam(mesh, {x, 1.207, 7.731}, {x, 1.37, 7.731}, 0.099, {0xE2A954, Metal});
}

constexpr int RibbonColumns = 25;
using RibbonColumn = std::array<Vec3, 4>;  // from the lower edge to the upper one

// `d` is -1 for the lower and +1 for the upper ribbon.
RibbonColumn ribbonColumn(int k, double side, double d) {
    const double f = k / double(RibbonColumns - 1);
    const double start = d < 0 ? -1.229 : -1.538, z = start + (2.586 - start) * f;
    // m stays 1 until f = 0.374 and then falls to 0 at the last column. Smoothed, it draws the two
    // ribbons together, from 0.196 either side of the centre line at the start to 0.026 at the
    // end.
    const double m = clamp01((1 - f) / 0.626);
    const double wave = sinExact(2 * Pi * f);
    const double centre = 1.704 + 0.103 * sinExact(8.450884238156544 * f - 1.18) +
                          0.046 * cosExact(12.1579635693925 * f) +
                          d * (0.17 * m * m * (3 - 2 * m) + 0.026 + 0.059 * wave * wave);
    // The sine narrows the ribbon towards both ends, and the added 0.006 keeps its points apart
    // there, which the normals need. Halfway, at f = 0.5, the lower ribbon has 0.097 * 1.08 +
    // 0.006 = 0.111.
    const double halfHeight =
        (0.083 - 0.014 * d) * sinExact(Pi * f) * (0.27 * cosExact(9.42477796076938 * f) + 1.08) + 0.006;
    const double x = hullHalfWidthAt(z) - 0.041;
    return {{{side * x, centre - halfHeight, z},
             {side * (x + 0.014), centre - 0.674 * halfHeight, z},
             {side * (x + 0.019), centre + 0.728 * halfHeight, z},
             {side * x, centre + halfHeight, z}}};
}

void addRibbonStrip(MeshBuilder& mesh, const std::array<RibbonColumn, RibbonColumns>& columns, int row,
                    double side, Finish finish) {
    for (int k = 0; k < RibbonColumns; ++k) {
        const RibbonColumn& column = columns[k];
        // The direction spans the neighbours on both sides, or just one at the ends, so shading
        // runs smoothly along the ribbon.
        const Vec3 along =
            columns[std::min(k + 1, RibbonColumns - 1)][row] - columns[std::max(k - 1, 0)][row];
        const Vec3 normal = side * normalize3(cross(column[row + 1] - column[row], along));
        // A column appends two vertices, so lower - 2 and upper - 2 below are the previous
        // column's pair; add nothing else to the mesh in between. Strips don't share vertices,
        // which keeps the borders between finishes sharp.
        const std::uint32_t lower = addVertex(mesh, column[row], normal, finish);
        const std::uint32_t upper = addVertex(mesh, column[row + 1], normal, finish);
        if (k == 0) continue;
        // Mirroring reverses the winding, so the other side swaps two corners to keep its
        // triangles facing outwards.
        if (side > 0) {
            addTriangleIndices(mesh, lower - 2, upper - 2, lower);
            addTriangleIndices(mesh, lower, upper - 2, upper);
        } else {
            addTriangleIndices(mesh, lower - 2, lower, upper - 2);
            addTriangleIndices(mesh, lower, upper, upper - 2);
        }
    }
}

}  // namespace

void addHullSkids(MeshBuilder& mesh) {
    for (const double side : Sides) {
        addSkid(mesh, side * SkidX);
        addSkidBrackets(mesh, side);
        addSkidProw(mesh, side);
    }
}

void addSideRibbons(MeshBuilder& mesh) {
    for (const double side : Sides)
        for (const double d : {-1.0, 1.0}) {
            std::array<RibbonColumn, RibbonColumns> columns;
            // Fill the whole array before building strips, since the normals look one column
            // ahead.
            for (int k = 0; k < RibbonColumns; ++k) columns[k] = ribbonColumn(k, side, d);
            addRibbonStrip(mesh, columns, 0, side, Bronze);
            addRibbonStrip(mesh, columns, 1, side, {d < 0 ? 0x183D56u : 0x1E7381u, Paint});
            addRibbonStrip(mesh, columns, 2, side, {0xE3A747, Metal});
        }
}

}  // namespace hall
