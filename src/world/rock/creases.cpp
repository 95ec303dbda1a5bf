// Opens hinges between neighbouring triangles that are folded too sharply, by moving their four corners
// along the gradient of the angle, and follows the disturbance until nothing moves any more.
#include <algorithm>

#include "world/rock/lattice.h"

namespace {

// Loosens sharp folds in passes. Each pass tests the hinges of a list of cells while the positions
// stay still, adds up a correction per vertex, then moves the flagged vertices together. Their
// surroundings become the cells of the next pass, so the first pass covers the whole lattice and
// later ones a part of it. The run ends when a pass flags nothing or limit_.passes is used up. As
// angles, folds beyond about 76 degrees are opened towards about 71.
constexpr double SharpestCosine = 0.247;  // between two faces' normals; below it a hinge is opened ...
constexpr double OpenedCosine = 0.326;    // ... towards this

class CreaseLimiter {
  public:
    CreaseLimiter(RockLattice& lattice, const CreaseLimit& limit)
        : form_(lattice.form), points_(lattice.points), limit_(limit), corrections_(points_.size()) {}

    void run() {
        std::vector<int> cells;  // by their first vertex
        for (int row = 0; row < form_.rows - 1; ++row) {
            for (int column = 0; column < form_.columns - 1; ++column)
                cells.push_back(row * stride() + column);
        }
        for (int pass = 0; pass < limit_.passes; ++pass) {
            flagged_.clear();
            for (const int cell : cells) checkCell(cell);
            if (flagged_.empty()) return;
            cells = applyCorrections();
        }
    }

  private:
    int stride() const { return form_.columns; }
    bool onBorder(int v) const { return borderDistance(form_, v / stride(), v % stride()) == 0; }

    // The three hinges that a cell owns: its diagonal, and its left and lower edges.
    void checkCell(int v) {
        const auto& p = points_;
        const int right = v + 1, up = v + stride(), across = up + 1;
        const Vec3 normal = normalize3(cross(p[up] - p[v], p[right] - p[v]));
        // The cross products wind the same way, so a flat lattice gives cosine 1. Right and upper
        // edges are left to the neighbouring cells, for which they are left and lower edges; no
        // hinge counts twice.
        checkHinge(normal, cross(p[up] - p[right], p[across] - p[right]), {right, up, v, across});
        if (v % stride() > 0) {
            const int wing = up - 1;
            checkHinge(normal, cross(p[wing] - p[v], p[up] - p[v]), {v, up, right, wing});
        }
        if (v >= stride()) {
            const int wing = right - stride();
            checkHinge(normal, cross(p[right] - p[v], p[wing] - p[v]), {v, right, up, wing});
        }
    }

    struct Hinge {
        int edge0, edge1, wing0, wing1;
    };

    void checkHinge(Vec3 normal0, Vec3 areaNormal1, const Hinge& hinge) {
        const double cosine = dot(normal0, normalize3(areaNormal1));
        if (cosine >= SharpestCosine) return;
        const Vec3 origin = points_[hinge.edge0], edge = points_[hinge.edge1] - origin;
        const double edge2 = dot(edge, edge);
        if (edge2 < 1e-10) return;

        const Vec3 wing0 = points_[hinge.wing0] - origin, wing1 = points_[hinge.wing1] - origin;
        // How far along the edge each wing's foot lies: 0 at edge0, 1 at edge1. This later splits
        // the counter-movement between the edge's ends, equally for a foot at 0.5.
        const double s0 = dot(wing0, edge) / edge2, s1 = dot(wing1, edge) / edge2;
        const Vec3 height0 = wing0 - s0 * edge, height1 = wing1 - s1 * edge;
        const double length0 = vectorLength(height0), length1 = vectorLength(height1);
        if (std::min(length0, length1) < 1e-8) return;
        const Vec3 n0 = height0 * (1 / length0), n1 = height1 * (1 / length1);

        // The gradients of the cosine with respect to the four corners; they sum to zero.
        Vec3 atWing0 = (cosine * n0 + n1) * (-1 / length0);
        Vec3 atWing1 = (cosine * n1 + n0) * (-1 / length1);
        if (limit_.keepZ) atWing0.z = atWing1.z = 0;
        struct {
            int vertex;
            Vec3 gradient;
        } corners[] = {{hinge.edge0, (s0 - 1) * atWing0 + (s1 - 1) * atWing1},
                       {hinge.edge1, -s0 * atWing0 - s1 * atWing1},
                       {hinge.wing0, atWing0},
                       {hinge.wing1, atWing1}};
        double sum = 0;
        for (auto& [vertex, gradient] : corners) {
            // Border corners drop out before the sum, so the others take over their share. A hinge
            // with four border corners flags nothing and cannot keep the run going.
            if (onBorder(vertex)) gradient = {};
            sum += dot(gradient, gradient);
        }
        // Moving the corners by step * gradient changes the cosine by about step * sum, that is by
        // `gain` times what is missing. The floor bounds the step where the gradients almost
        // vanish.
        const double step = (OpenedCosine - cosine) * limit_.gain / std::max(sum, 0.0001);
        for (const auto& [vertex, gradient] : corners) {
            if (dot(gradient, gradient) < 1e-13) continue;
            flagged_.push_back(vertex);
            corrections_[vertex] += step * gradient;
        }
    }

    // Moves the flagged vertices; returns the cells around them in ascending order.
    std::vector<int> applyCorrections() {
        std::vector<int> cells;
        for (const int vertex : flagged_) {
            const Vec3 correction = corrections_[vertex];
            if (correction == Vec3{}) continue;  // flagged twice, moved already
            // A correction of 0.3 moves by 0.279; one of 2 is held just under 0.56, however many
            // hinges have added to it.
            points_[vertex] += correction * std::min(0.56 / (vectorLength(correction) + 0.001), 0.93);
            corrections_[vertex] = {};
            const int row = vertex / stride(), column = vertex % stride();
            // The cells that own a hinge with this vertex, as edge or wing, lie in this 3 x 3
            // block.
            for (int r = std::max(row - 1, 0); r <= std::min(row + 1, form_.rows - 2); ++r) {
                for (int c = std::max(column - 1, 0); c <= std::min(column + 1, form_.columns - 2); ++c) {
                    cells.push_back(r * stride() + c);
                }
            }
        }
        // Blocks of nearby vertices overlap, and a cell listed twice would add its corrections
        // twice.
        std::sort(cells.begin(), cells.end());
        cells.erase(std::unique(cells.begin(), cells.end()), cells.end());
        return cells;
    }

    const RockForm& form_;
    std::vector<Vec3>& points_;
    CreaseLimit limit_;
    std::vector<Vec3> corrections_;
    std::vector<int> flagged_;
};

}  // namespace

void limitCreases(RockLattice& lattice, const CreaseLimit& limit) { CreaseLimiter(lattice, limit).run(); }
