/*
 * Turns a shaped lattice of points into a finished rock body. A builder fills the points with
 * shapeAuthoredForm and may relax them with smoothSides; finishRockBody then derives a normal and
 * a cavity value for each vertex and sorts the triangles into a grid of cells in plan. Border
 * vertices take their position and normal from the terrain, so that the rock meets the ground
 * without a seam. Points that leave the form's box or are not finite raise an exception.
 */
#include "world/rock/lattice.h"

#include <cmath>
#include <stdexcept>

#include "foundation/seed.h"
#include "foundation/shaping.h"
#include "world/layout/grid.h"
#include "world/rock/rock_index.h"
#include "world/terrain/height_field.h"

namespace {

// The slope of the terrain over four lattice steps.
Vec3 terrainNormal(Vec3 point) {
    constexpr double step = 2 * LatticePitch;
    const auto [x, y, z] = point;
    return normalize3({terrainHeightWeathered(x - step, z) - terrainHeightWeathered(x + step, z), 2 * step,
                       terrainHeightWeathered(x, z - step) - terrainHeightWeathered(x, z + step)});
}

// How much higher rock stands around a vertex, looking along the eight directions of the lattice.
double cavityAt(const RockLattice& lattice, int row, int column, Vec3 normal) {
    struct Direction {
        int columns, rows;
    };
    // All eight lattice directions are searched, at growing steps, so nearby rock is sampled
    // densely and distant rock still counts.
    constexpr Direction directions[] = {{1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}, {-1, -1}, {0, -1}, {1, -1}};
    constexpr int steps[] = {2, 5, 9, 15, 24, 39, 59};

    const RockForm& form = lattice.form;
    const Vec3 point = lattice.points[row * form.columns + column];
    double sum = 0;
    for (const Direction direction : directions) {
        double steepest = 0;
        for (const int step : steps) {
            const int r = row + direction.rows * step, c = column + direction.columns * step;
            // Later steps in this direction lie even further out, so the search can stop here.
            if (r < 0 || r >= form.rows || c < 0 || c >= form.columns) break;
            const Vec3 d = lattice.points[r * form.columns + c] - point;
            const double above = dot(normal, d);
            if (above <= 0) continue;
            const double distance2 = dot(d, d);
            // The first quotient is the squared sine of the angle above the tangent plane, 0.5 for
            // 45 degrees. Distance halves it at about 162 m, and 0.004 keeps the divisor above
            // zero for coinciding points.
            steepest = std::max(steepest, above * above / (distance2 * (1 + 0.000038 * distance2) + 0.004));
        }
        sum += steepest;
    }
    // The cavity fades in over six steps from the border, where vertices get none; three steps
    // inside, half of it counts.
    return smoothstep01(borderDistance(form, row, column) / 6.0) * clamp01(0.269 * sum);
}

LatticeVertex finishVertex(const RockLattice& lattice, int row, int column, const DarkBand& darkBand) {
    const int stride = lattice.form.columns, v = row * stride + column;
    const auto& points = lattice.points;
    LatticeVertex vertex{.position = points[v], .normal = {}, .runoffWeight = lattice.runoffWeight[v]};
    // A border vertex lacks neighbours on one side, so the differences below would read outside
    // its row or the lattice.
    if (borderDistance(lattice.form, row, column) == 0) {
        vertex.normal = terrainNormal(vertex.position);
        return vertex;
    }
    // The order of the factors matters: along z crossed with along x points up.
    vertex.normal = normalize3(cross(points[v + stride] - points[v - stride], points[v + 1] - points[v - 1]));
    const double cavity = cavityAt(lattice, row, column, vertex.normal);
    vertex.cavity = static_cast<float>(clamp01(cavity + darkBand(row, column)));
    return vertex;
}

// Calls visit(cell, id) for every index cell that the bounding box of a triangle touches, ids ascending.
template <class Visit>
void forEachCellOfTriangles(const FoldBody& body, const Visit& visit) {
    const RockForm& form = *body.form;
    for (int row = 0; row < form.rows - 1; ++row) {
        for (int column = 0; column < form.columns - 1; ++column) {
            for (int side = 0; side < 2; ++side) {
                const std::uint32_t id = latticeTriangleId(form, row, column, side);
                const auto [a, b, c] = latticeTriangle(body, id);
                const IndexRange cells =
                    indexRange(form, std::min({a.x, b.x, c.x}), std::max({a.x, b.x, c.x}),
                               std::min({a.z, b.z, c.z}), std::max({a.z, b.z, c.z}));
                for (int z = cells.z0; z <= cells.z1; ++z) {
                    for (int x = cells.x0; x <= cells.x1; ++x) visit(z * form.cellsX + x, id);
                }
            }
        }
    }
}

// Sorts by counting: one pass counts the entries of each cell, a second places them. Triangles are
// read through the body, so its vertices have to be final before this runs.
void indexTriangles(FoldBody& body) {
    const int cells = body.form->cellsX * body.form->cellsZ;
    body.cellStarts.assign(cells + 1, 0);
    // Counts go one slot further on, so the running sum turns them into starts: counts of 2, 0 and
    // 3 become 0, 2, 2, 5. A cell's entries end where the next cell's begin, and an empty cell has
    // equal bounds.
    forEachCellOfTriangles(body, [&](int cell, std::uint32_t) { ++body.cellStarts[cell + 1]; });
    for (int cell = 0; cell < cells; ++cell) body.cellStarts[cell + 1] += body.cellStarts[cell];
    if (body.cellStarts[cells] > 4'000'000) throw std::runtime_error("Rock index budget exceeded");

    body.triangleIds.resize(body.cellStarts[cells]);
    // The write positions advance in a copy, because cellStarts must keep the beginnings.
    std::vector<std::uint32_t> next = body.cellStarts;
    forEachCellOfTriangles(body, [&](int cell, std::uint32_t id) { body.triangleIds[next[cell]++] = id; });
}

}  // namespace

Vec3 terrainLatticePoint(const RockForm& form, int row, int column) {
    const int i = form.latticeI + column, j = form.latticeJ + row;
    return {i * LatticePitch, latticeHeight(i, j), j * LatticePitch};
}

void checkPerimeter(const RockForm& form, Vec3 point, double tolerance, const char* message) {
    const bool inside = point.x >= form.x0 - tolerance && point.x <= form.x1 + tolerance &&
                        point.z >= form.z0 - tolerance && point.z <= form.z1 + tolerance;
    // A NaN in x or z fails the comparisons above and so counts as outside; y needs its own test.
    if (!inside || !std::isfinite(point.y)) throw std::runtime_error(message);
}

// Gives 1 for a square cell and nears 0 as it is stretched or sheared: right-angled sides of 2 and
// 1 give 2 * 2 / 5 = 0.8. The vertex must not lie on the border. The small constant covers cells
// without any extent.
double latticeSquareness(const RockLattice& lattice, int vertex) {
    const auto& p = lattice.points;
    const int stride = lattice.form.columns;
    const Vec3 across = p[vertex + 1] - p[vertex - 1], along = p[vertex + stride] - p[vertex - stride];
    return 2 * vectorLength(cross(across, along)) / (dot(along, along) + dot(across, across) + 0.0000001);
}

void shapeAuthoredForm(RockLattice& lattice, const VertexShape& shape) {
    const RockForm& form = lattice.form;
    forEachVertex(form, insideMargin(form, 0), [&](int row, int column, int v) {
        const bool border = borderDistance(form, row, column) == 0;
        // Border positions come from the terrain lattice and `shape` is not called for them.
        const Vec3 point = border ? terrainLatticePoint(form, row, column) : shape(row, column);
        const char* message = "New folded surface exceeded its retained perimeter";
        checkPerimeter(form, point, 0.000001, message);
        if (point.y < -251 || point.y > 1980) throw std::runtime_error(message);
        lattice.points[v] = point;
    });
}

void smoothSides(RockLattice& lattice, const VertexWeight& weight) {
    const RockForm& form = lattice.form;
    // Wide passes come first to level broad bumps, and narrow ones then remove what those leave
    // between vertices.
    for (const int radius : {4, 3, 2, 2, 1, 1}) {
        const std::vector<Vec3> before = lattice.points;
        // The margin grows with the radius, so that v - radius and v + radius stay in the same
        // row.
        forEachVertex(form, insideMargin(form, radius), [&](int row, int column, int v) {
            const double w = weight(row, column);
            if (w == 0) return;
            const int up = radius * form.columns;
            const Vec3 sum = before[v - radius] + before[v + radius] + before[v - up] + before[v + up];
            lattice.points[v] = before[v] + w * (0.25 * sum - before[v]);
        });
    }
}

FoldBody finishRockBody(RockLattice&& lattice, const DarkBand& darkBand) {
    FoldBody body{.form = &lattice.form,
                  .seedStamp = WorldSeed,
                  .vertices = std::vector<LatticeVertex>(lattice.points.size()),
                  .runoff = lattice.runoff,
                  .cellStarts = {},
                  .triangleIds = {}};
    forEachVertex(lattice.form, insideMargin(lattice.form, 0), [&](int row, int column, int v) {
        body.vertices[v] = finishVertex(lattice, row, column, darkBand);
    });
    // Indexing has to come last, when all vertices are in the body.
    indexTriangles(body);
    return body;
}
