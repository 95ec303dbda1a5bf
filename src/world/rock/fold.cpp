// The Fold: its cross-sections bent, twisted and set into the terrain, and the steps that build it.
#include <cmath>
#include <stdexcept>

#include "foundation/shaping.h"
#include "world/layout/grid.h"
#include "world/rock/forms.h"
#include "world/terrain/height_field.h"
#include "world/terrain/landforms.h"
#include "world/terrain/shape_notation.h"

namespace {

// Computes each vertex of the Fold from a cross-section per row, then works over the whole lattice
// in stages. foldVertex shapes, mirrors, bends and twists the section and blends it into the
// terrain, with the border laid directly on it. buildFold follows with smoothing and even spacing
// of the flanks, the carving of the faces, weathering, fairing of the south and the crease limit,
// each reading the points the last one left. A band along the solved rim goes to finishRockBody at
// the end.
constexpr int Axis = FoldForm.columns / 2;
constexpr int Stride = FoldForm.columns;

// The rule of latticeHeight over the unweathered terrain; weathering lifts the border to latticeHeight
// itself.
Vec3 borderPoint(int column, int row) {
    const int i = column, j = row + FoldForm.latticeJ;
    const auto height = [](int i, int j) {
        return terrainHeightWithRiver(LatticePitch * i, LatticePitch * j);
    };
    double y = height(i, j);
    // On these lines an odd point takes the mean of its two even neighbours, so it lies on the
    // straight line between them: i = 96, j = 5 averages j = 4 and 6. Testing != 0 instead of == 1
    // also catches negative odd numbers, whose remainder is -1.
    if (i % 96 == 0 && j % 2 != 0) {
        y = 0.5 * (height(i, j - 1) + height(i, j + 1));
    } else if (j % 96 == 0 && i % 2 != 0) {
        y = 0.5 * (height(i - 1, j) + height(i + 1, j));
    }
    return {LatticePitch * i, y, LatticePitch * j};
}

// Turns the south rows about the valley's bend.
void bendSouth(Vec3& p, double row) { p += fade(row, 84, 41) * (rotateAboutBendPivot(p) - p); }

// The core leans towards -z and rolls about its length; the flanks stay where they are.
void twistCore(Vec3& p, double row, double lateral) {
    const double s = fade(row, 93, 151) * fade(row, 359, 280);
    const double weight = fade(row, 26, 88) * fade(lateral, 179 + 2 * s, 126 + 12 * s) * fade(row, 441, 352);
    const double lean = 0.124 * weight, roll = 0.158 * weight;
    // A copy: p.z and p.x are overwritten before the last line still needs the old x. With weight
    // 0 the formulas return the point unchanged.
    const auto [x, y, z] = p;
    // Height over the pivot after the lean; the roll then starts from this, not from the old y.
    const double up = sinExact(lean) * (z + 35) + cosExact(lean) * (y - 1031);
    p.z = cosExact(lean) * (z + 35) - sinExact(lean) * (y - 1031) - 35 + 51 * weight;
    p.x = sinExact(roll) * up + cosExact(roll) * x;
    p.y = cosExact(roll) * up + 1031 - sinExact(roll) * x + 57 * weight;
}

void raiseTo(Vec3& p, double floor, double softness, double weight) {
    p.y += weight * (smax(p.y, floor, softness) - p.y);
}

void shapeLattice(RockLattice& lattice) {
    // Each task writes its own rows, so no locking is needed, and the section is computed once per
    // row.
    inParallel(FoldForm.rows, [&](int first, int last) {
        for (int row = first; row < last; ++row) {
            const FoldSectionRow section = foldSection(row);
            for (int column = 0; column < Stride; ++column) {
                const Vec3 point = foldVertex(column - Axis, row, section);
                const char* message = "Fold exceeded its rim";
                checkPerimeter(FoldForm, point, 0.0001, message);
                if (point.y < -500 || point.y > 2600) throw std::runtime_error(message);
                lattice.points[row * Stride + column] = point;
            }
        }
    });
}

// Smooths the outer flanks and the north end.
void relaxFoldFlanks(RockLattice& lattice) {
    for (const int radius : {6, 5, 4, 3, 3, 2, 2, 2, 1, 1, 1, 1}) {
        // Neighbours are read from this copy, so the result does not depend on the order in which
        // vertices are visited.
        const std::vector<Vec3> before = lattice.points;
        // Wide radii leave the north end alone; it is smoothed from radius 3 down.
        const double northStrength = radius <= 2 ? 0.69 : radius == 3 ? 0.65 : 0;
        forEachVertex(FoldForm, insideMargin(FoldForm, radius), [&](int row, int column, int v) {
            const double d = std::abs(column - Axis);
            const double middle = fade(row, 108, 153) * fade(row, 347, 295);
            double flank = fade(row, 375, 305) * fade(d, 140 + 10 * middle, 161 + 3 * middle);
            if (radius <= 2)
                flank = std::max(flank, fade(d, 107, 125) * (radius == 1 ? 0.64 : 0.18) * middle);
            const double north = northStrength * fade(row, 349, 408);
            if (flank + north == 0) return;
            const int up = radius * Stride;
            const Vec3 mean =
                0.25 * (before[v - radius] + before[v + radius] + before[v - up] + before[v + up]);
            // At row 408 with radius 2 the flank weight is 0 and the north weight 0.69, so the
            // vertex goes about 57 percent of the way to the mean.
            lattice.points[v] = before[v] + 0.83 * std::max(north, flank) * (mean - before[v]);
        });
    }
}

// Moves flank vertices along the surface towards an even spacing.
Vec3 evenlySpaced(const std::vector<Vec3>& points, int v, double weight) {
    const Vec3 p = points[v];
    const Vec3 edges[] = {points[v - 1] - p, points[v + 1] - p, points[v - Stride] - p,
                          points[v + Stride] - p};
    const Vec3 normal = normalize3(cross(edges[3] - edges[2], edges[1] - edges[0]));
    Vec3 pull;
    double sum = 0, shortest2 = dot(edges[0], edges[0]);
    for (const Vec3 edge : edges) {
        // Longer edges pull harder: length 10 weighs 1.3 and length 20 weighs 2.2, so the point
        // drifts towards its distant neighbours.
        const double length2 = dot(edge, edge), w = 1 + 0.003 * length2;
        pull += w * edge;
        sum += w;
        shortest2 = std::min(shortest2, length2);
    }
    pull *= 1 / sum;
    // Without its part along the normal the pull slides the point within the surface and hardly
    // changes the shape.
    const Vec3 along = pull - dot(pull, normal) * normal;
    // At most 58 percent of the pull and 17 percent of the shortest edge, so a vertex cannot
    // overrun a neighbour. With a shortest edge of 10 and a pull of 5 it moves 1.7 at full weight.
    const double step = std::min(0.17 * std::sqrt(shortest2) / (vectorLength(along) + 0.001), 0.58);
    return p + step * weight * along;
}

void evenFoldFlanks(RockLattice& lattice) {
    for (int pass = 0; pass < 48; ++pass) {
        const std::vector<Vec3> before = lattice.points;
        // Rows 1 to 379; the row weight reaches 0 at 380.
        inParallel(379, [&](int first, int last) {
            for (int row = 1 + first; row < 1 + last; ++row) {
                const double rowWeight = fade(row, 380, 297);
                for (int d = 140; d < Axis; ++d) {
                    const double weight = fade(d, 139, 161) * rowWeight * fade(d, 192, 181);
                    for (const int column : {Axis - d, Axis + d}) {
                        const int v = row * Stride + column;
                        lattice.points[v] = evenlySpaced(before, v, weight);
                    }
                }
            }
        });
    }
}

}  // namespace

// `column` counts from the axis and may be negative, and `section` has to belong to `row`. The
// face is shaped with x outward and mirrored afterwards; bend and twist come later because they
// act on true coordinates and are not symmetric.
Vec3 foldVertex(int column, int row, const FoldSectionRow& section) {
    const double d = std::abs(column), side = column < 0 ? -1 : 1;
    if (d == Axis || row == 0 || row == FoldForm.rows - 1) return borderPoint(column, row);

    const double latticeX = LatticePitch * column, latticeZ = LatticePitch * (row + FoldForm.latticeJ);
    const double edge = fade(row, 7, 42) * fade(row, 477, 419) * fade(d, 189, 154);
    if (edge <= 0) return {latticeX, terrainHeightWithRiver(latticeX, latticeZ), latticeZ};

    Vec3 p = foldRimPoint(d, row, side, section);
    shapeFoldFaceBand(p, row, side);
    siteFlatteningBlend(p, row, d, side);
    p.x *= side;
    if (row < 84) bendSouth(p, row);
    twistCore(p, row, d);
    if (row > 290 && p.z > 133) {
        raiseTo(p, terrainHeightWithRiver(p.x, p.z), 27, fade(p.z, 133, 291) * fade(row, 290, 408));
    }
    if (edge < 1) {
        const Vec3 ground{latticeX, terrainHeightWithRiver(latticeX, latticeZ), latticeZ};
        p = ground + edge * (p - ground);
    }
    // Comes after the blend because it needs the final x and z for the ground below. It lifts
    // sunken points softly towards 14 below that ground.
    if (row < 194 && d > 141) {
        const double skirt = fade(d, 141, 173) * fade(d, 193, 189) * fade(row, 194, 131) * fade(row, 0, 21);
        raiseTo(p, terrainHeightWithRiver(p.x, p.z) - 14, 29, skirt);
    }
    return p;
}

FoldBody buildFold() {
    RockLattice lattice(FoldForm);
    shapeLattice(lattice);
    relaxFoldFlanks(lattice);
    evenFoldFlanks(lattice);
    // Each vertex reads and writes itself alone, so this can work in place without a copy.
    forEachVertex(FoldForm, insideMargin(FoldForm, 1), [&](int, int, int v) {
        lattice.points[v] = pleatFoldFace(deformFoldFace(lattice.points[v]));
    });
    weatherFold(lattice);
    fairFoldSouth(lattice);
    limitCreases(lattice, CommonCreases);

    std::array<double, Stride> rim{};
    for (int column = 0; column < Stride; ++column) {
        const int d = std::abs(column - Axis);
        if (18 <= d && d <= 93) rim[column] = solveFoldRimLevel(d, column < Axis ? -1 : 1);
    }
    return finishRockBody(std::move(lattice), [&](int row, int column) {
        // Columns without a solved rim hold 0, which would put the band on the first rows; the
        // ramps in `d` keep it away.
        const double offset = row - rim[column], d = std::abs(column - Axis);
        if (std::abs(offset) >= 9) return 0.0;
        return 0.359 * gaussian((offset + 0.37) / 1.63) * ramp(d, 21, 21) * ramp(d, 91, -22);
    });
}
