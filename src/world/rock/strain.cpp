// Takes back offsets that would tear the surface: triangle by triangle, to and fro over the lattice, until
// nothing changes any more. The order of the triangles shapes the rock, so this runs on one thread.
#include <algorithm>
#include <cmath>

#include "foundation/shaping.h"
#include "world/rock/lattice.h"

namespace {

class StrainLimiter {
  public:
    StrainLimiter(const RockLattice& lattice, std::vector<Vec3>& offsets, const StrainLimit& limit)
        : form_(lattice.form),
          points_(lattice.points),
          offsets_(offsets),
          frames_(2 * offsets.size()),
          marks_((form_.columns + 1) * (form_.rows + 1), 1) {
        forEachVertex(form_, {0, form_.rows - 2, 0, form_.columns - 2}, [&](int, int, int v) {
            const int up = v + form_.columns;
            frames_[2 * v] = frameOf(v, up, v + 1, limit);
            frames_[2 * v + 1] = frameOf(up + 1, v + 1, up, limit);
        });
    }

    void run() {
        const int lastRow = form_.rows - 2, lastColumn = form_.columns - 2;
        for (int sweep = 0; sweep < 64; ++sweep) {
            bool changed = false;
            for (int i = 0; i <= lastRow; ++i) {
                const int row = sweep % 2 == 0 ? i : lastRow - i;
                for (int k = 0; k <= lastColumn; ++k) {
                    changed |= relaxCell(row, sweep % 2 == 0 ? k : lastColumn - k);
                }
            }
            if (!changed) return;
        }
    }

  private:
    // The undisplaced triangle lies with a at the origin, b at (length, 0) and c at (along, height).
    struct Frame {
        double perLength, along, perHeight;  // 1 / length, 1 / height
        double most2;                        // the strain that it bears, squared
    };

    Frame frameOf(int a, int b, int c, const StrainLimit& limit) const {
        const Vec3 ab = points_[b] - points_[a], ac = points_[c] - points_[a];
        const double length = vectorLength(ab), along = dot(ac, ab) / length;
        const double height = std::sqrt(std::max(dot(ac, ac) - along * along, 0.0000000001));
        const double most =
            limit.most(a) - limit.lessWhenLarge * ramp(height * length, limit.area, limit.areaSpan);
        return {1 / length, along, 1 / height, most * most};
    }

    bool relaxCell(int row, int column) {
        const int markStride = form_.columns + 1;  // a frame of one cell around the lattice's cells
        char* mark = &marks_[(row + 1) * markStride + column + 1];
        if (!*mark) return false;
        *mark = 0;
        const int v = row * form_.columns + column, up = v + form_.columns;
        const bool atBorder = row == 0 || row == form_.rows - 2 || column == 0 || column == form_.columns - 2;
        const bool changed0 = relaxTriangle(v, up, v + 1, frames_[2 * v], atBorder);
        const bool changed1 = relaxTriangle(up + 1, v + 1, up, frames_[2 * v + 1], atBorder);
        if (!changed0 && !changed1) return false;
        for (const int r : {-markStride, 0, markStride}) mark[r - 1] = mark[r] = mark[r + 1] = 1;
        return true;
    }

    bool isFixed(int v) const { return borderDistance(form_, v / form_.columns, v % form_.columns) == 0; }

    // The strain is the change of the offset a metre, along a to b and across.
    bool relaxTriangle(int a, int b, int c, const Frame& frame, bool atBorder) {
        const Vec3 g1 = (offsets_[b] - offsets_[a]) * frame.perLength;
        const Vec3 g2 = (offsets_[c] - offsets_[a] - frame.along * g1) * frame.perHeight;
        const double strain2 = dot(g1, g1) + dot(g2, g2), most2 = frame.most2;
        if (most2 >= strain2) return false;

        // An edge between two fixed vertices keeps its stretch.
        const bool fixedA = atBorder && isFixed(a), fixedB = atBorder && isFixed(b);
        const bool fixedC = atBorder && isFixed(c);
        const auto stretch2 = [&](int from, int to) {
            const Vec3 change = offsets_[to] - offsets_[from], edge = points_[to] - points_[from];
            return dot(change, change) / dot(edge, edge);
        };
        double kept = 0;
        if (fixedA && fixedB) kept = dot(g1, g1);
        if (fixedA && fixedC) kept = stretch2(a, c);
        if (fixedB && fixedC) kept = stretch2(b, c);
        const double target = std::max(most2 - kept, 0.05 * most2), reducible = strain2 - kept;
        if (target >= reducible) return false;

        const Vec3 atB = (g1 - g2 * (frame.along * frame.perHeight)) * frame.perLength,
                   atC = g2 * frame.perHeight;
        const Vec3 gradientA = fixedA ? Vec3{} : -(atB + atC);
        const Vec3 gradientB = fixedB ? Vec3{} : atB, gradientC = fixedC ? Vec3{} : atC;
        const double sum = dot(gradientA, gradientA) + dot(gradientB, gradientB) + dot(gradientC, gradientC);
        if (sum < 1e-16) return false;
        const double root = std::sqrt(reducible);
        const double step = std::min((root - std::sqrt(target)) * root / sum, 2.4 / std::sqrt(sum));
        offsets_[a] -= step * gradientA;
        offsets_[b] -= step * gradientB;
        offsets_[c] -= step * gradientC;
        return true;
    }

    const RockForm& form_;
    const std::vector<Vec3>& points_;
    std::vector<Vec3>& offsets_;
    std::vector<Frame> frames_;  // of the two triangles of each cell
    std::vector<char> marks_;
};

}  // namespace

void limitStrain(const RockLattice& lattice, std::vector<Vec3>& offsets, const StrainLimit& limit) {
    StrainLimiter(lattice, offsets, limit).run();
}
