// A rock form under construction: its points, and the steps that the builders share.
#pragma once

#include <algorithm>
#include <functional>
#include <vector>

#include "foundation/parallel.h"
#include "world/rock/rock_body.h"

struct RockLattice {
    const RockForm& form;
    std::vector<Vec3> points;         // row by row, in the world
    std::vector<float> runoffWeight;  // becomes that of the LatticeVertex
    RunoffBudget runoff;

    explicit RockLattice(const RockForm& rockForm)
        : form(rockForm), points(form.columns * form.rows), runoffWeight(points.size()) {}
};

// Rows and columns of a lattice; the last ones are included.
struct LatticeRange {
    int firstRow, lastRow, firstColumn, lastColumn;
};
// All vertices but the outer `margin` rows and columns.
constexpr LatticeRange insideMargin(const RockForm& form, int margin) {
    return {margin, form.rows - 1 - margin, margin, form.columns - 1 - margin};
}

constexpr int borderDistance(const RockForm& form, int row, int column) {  // lattice steps
    return std::min({column, form.columns - 1 - column, row, form.rows - 1 - row});
}

// Calls work(row, column, vertex) all over the range; the rows are shared out among all cores.
template <class Work>
void forEachVertex(const RockForm& form, const LatticeRange& range, const Work& work) {
    inParallel(range.lastRow - range.firstRow + 1, [&](int first, int last) {
        for (int row = range.firstRow + first; row < range.firstRow + last; ++row) {
            for (int column = range.firstColumn; column <= range.lastColumn; ++column) {
                work(row, column, row * form.columns + column);
            }
        }
    });
}

// The vertex of the terrain lattice that a border vertex shares, so that tiles meet without cracks.
Vec3 terrainLatticePoint(const RockForm& form, int row, int column);

// Throws `message` when a point is not finite or lies more than `tolerance` outside the form's box.
void checkPerimeter(const RockForm& form, Vec3 point, double tolerance, const char* message);

// Shapes a form of the default world: its border lies on the terrain, shape(row, column) gives the rest.
using VertexShape = std::function<Vec3(int row, int column)>;
void shapeAuthoredForm(RockLattice& lattice, const VertexShape& shape);
// ... and smooths its outer flanks with weight(row, column).
using VertexWeight = std::function<double(int row, int column)>;
void smoothSides(RockLattice& lattice, const VertexWeight& weight);

// A pass that breaks or weathers the rock sums up one offset a vertex, and moves the points at its end.
// On the way rain cuts its channels into the offsets, and the limiter takes back what would tear the surface.
void routeRunoff(RockLattice& lattice, std::vector<Vec3>& offsets, const std::function<double(Vec3)>& weight);
struct StrainLimit {
    std::function<double(int vertex)> most;  // change of the offset a metre that a small triangle bears
    double lessWhenLarge;                    // taken off for large triangles ...
    double area, areaSpan;                   // ... from this twofold area on, m2
};
void limitStrain(const RockLattice& lattice, std::vector<Vec3>& offsets, const StrainLimit& limit);

// How square the lattice cells around a vertex are: 1 on even ground, towards 0 where they are sheared,
// stretched or folded.
double latticeSquareness(const RockLattice& lattice, int vertex);

// Opens every hinge between two triangles that are folded too sharply against each other.
struct CreaseLimit {
    int passes;
    double gain;
    bool keepZ;  // corrections leave z alone
};
inline constexpr CreaseLimit CommonCreases{96, 0.483, false};
inline constexpr CreaseLimit ScarpCreases{17, 0.86, true};
void limitCreases(RockLattice& lattice, const CreaseLimit& limit);

// The last steps: normals, cavities and the triangle index. `darkBand` is added to the cavity of an interior
// vertex: the shade under a form's lid or rim line.
using DarkBand = std::function<double(int row, int column)>;
FoldBody finishRockBody(RockLattice&& lattice, const DarkBand& darkBand);
