// What is carved into the built Fold: grooves and pleats of the flanks, and the faired south.
#include <array>
#include <cmath>

#include "foundation/shaping.h"
#include "world/rock/forms.h"
#include "world/terrain/shape_notation.h"

namespace {

// A band across v with a narrow crest on a lower shoulder; it is full within `core` of its half width.
double bandProfile(double v, double middle, double halfWidth, double core) {
    // Runs from -1 in the middle to 0 at the edges. In the middle both factors are 1; from the
    // edges outward both quotients are 0 or less and the band is gone.
    const double q = std::abs((v - middle) / halfWidth) - 1;
    return (0.23 * smoothstep01(q / -0.954) + 0.77) * smoothstep01(q / (core - 1));
}

}  // namespace

Vec3 deformFoldFace(Vec3 point) {
    const auto [x, y, z] = point;
    const double side = x < 0 ? -1 : 1;
    // The box is wider than the masks below: the bands, for example, live between y = 504 and
    // 1493. Points outside leave early without a visible step.
    if (!(154 < std::abs(x) && std::abs(x) < 512 && 495 <= y && y <= 1668 && -542 <= z && z <= 501))
        return point;

    // Slanted, waved bands push the face outward.
    const double m = y - 934;
    // Bands follow lines of constant `o`: for each unit of height they shift by about 0.72 in z,
    // with two waves on top. The terms in `side` keep the two flanks from mirroring each other.
    const double o = 14 * sinExact(0.0123 * m - 1.954 * side) + 8.4 * sinExact(1.53 * side + 0.035 * m) + z -
                     0.666 * m - (17.4 * side + 187 + 0.053 * m);
    const double width = 1.57 - 0.65 * fade(y, 712, 1154);
    const double bands = 0.223 * bandProfile(o, 97, 84 * width, 0.21) * fade(y, 775, 1088) +
                         0.334 * bandProfile(o, 0, 117 * width, 0.072) +
                         0.103 * bandProfile(o, -132, 69 * width, 0.11) * fade(y, 1181, 946) +
                         0.164 * bandProfile(o, -212, 107 * width, 0.139) * fade(y, 1076, 787);
    const double weight = fade(std::abs(x), 182, 339) * fade(y, 504, 791) * fade(y, 1493, 1254) *
                          fade(z, -318, -142) * fade(z, 501, 403);
    // What is left of the distance to |x| = 512, so the face approaches that plane and cannot pass
    // it. With weight 1, bands 0.334 and |x| = 312, `kept` is about 0.716 and the push about 57.
    const double kept = expExact(-weight * bands);
    point.x = x + (1 - kept) * (512 - std::abs(x)) * side;

    // Taken after the push, so the shelf follows the face where it now stands.
    const double across = std::abs(point.x);
    // Adding 59 under the root rounds the shelf's crest; plain |a| would leave a kink along the
    // line a = 0.
    const double a = across - (0.337 * (z - 245) + 26 * side + 223), r = std::sqrt(a * a + 59);
    const double shelf = fade(y, 1668, 1450) * fade(y, 550, 935) * fade(z, 490, 371) * fade(z, 151, 269) *
                         fade(across, 157, 226);
    point.y = y + shelf * (51 * fade(across, 495, 386) * fade(across, 155, 282) + 38 * fade(r, 122, 4) +
                           27 * fade(r, 182, 5));
    return point;
}

Vec3 pleatFoldFace(Vec3 point) {
    const auto [x, y, z] = point;
    const double side = x > 0 ? 1 : -1, across = std::abs(x);
    if (!(45 < across && across < 430 && -525 <= z && z <= 245 && 708 <= y && y <= 1360)) return point;

    // `u` and `a` run up the face on a slant, `b` across them. Pleats are written in `a`, and `b`
    // places the cuts through them.
    const double u = 0.381 * (z + 223) + (y - 1080) + 31.3 * side;
    const double v = 0.018 * z - 0.003 * u - 1.268 * side;
    const double a = 9.6 * sinExact(v) + 6 * sinExact(0.685 * side + 0.043 * z) + u;
    const double b = z - 0.57 * (y - 923) + 0.213 * u;
    // Full for `a` from -49 to -11. Near the line b = 34 * side - 173 the height drops from 36.2 *
    // 1.12 to 36.2 * 0.73, about 40.5 to 26.4.
    double pleat = 36.2 * fade(a, 74, -11) * fade(a, -93, -49) *
                   (0.39 * fade(std::abs(b + 173 - 34 * side), 5, 58) + 0.73);
    pleat += 19.4 * fade(a, -59, -94) * fade(a, -177, -102);
    pleat -= 17.6 * fade(std::abs(a - 34), 57, 10);
    pleat -= 17.2 * fade(std::abs(b + 139 + 19 * side), 89, 6) * fade(a, 75, -56);
    // A positive pleat pushes outward on either side. These fades reach 0 exactly at the limits of
    // the box tested above, so a change to one needs the other.
    point.x = x + side * pleat * fade(across, 45, 168) * fade(across, 430, 276) * fade(z, 245, 82) *
                      fade(z, -525, -318) * fade(y, 708, 864) * fade(y, 1360, 1195);
    return point;
}

namespace {

constexpr int Axis = FoldForm.columns / 2, Stride = FoldForm.columns;
// Leaves out the border, so v - 1, v + 1 and the rows above and below exist. The row weight in
// fairingStep is 0 from 192 on.
constexpr LatticeRange SouthPart{1, 191, 1, FoldForm.columns - 2};

// A step along the normal, towards the mean of the opposite neighbours.
Vec3 fairingStep(const std::vector<Vec3>& points, int row, int column, int v) {
    const Vec3 p = points[v];
    const double weight = fade(p.z, 61, -66) * smoothstep01(std::min(column, 2 * Axis - column) / 6.0) *
                          fade(row, 0, 8) * fade(p.y, 1010, 797) * fade(row, 192, 122) *
                          fade(std::abs(column - Axis), 141, 165);
    if (weight <= 0) return {};
    const Vec3 left = points[v - 1] - p, right = points[v + 1] - p;
    const Vec3 up = points[v - Stride] - p, down = points[v + Stride] - p;
    const Vec3 normal = normalize3(cross(down - up, right - left));
    // How far the line between two opposite neighbours passes above the point along the normal,
    // weighted so that the nearer one counts more. Two neighbours both 2 above give about 2.
    const auto offLine = [&](Vec3 a, Vec3 b) {
        const double lengthA = vectorLength(a), lengthB = vectorLength(b);
        return dot(lengthA * b + lengthB * a, normal) / (lengthA + lengthB + 0.00001);
    };
    const double step = 0.399 * (offLine(left, right) + offLine(up, down));
    // Neighbours 2 above in both directions ask for about 1.6 and get 0.51 per pass.
    return weight * std::clamp(step, -0.51, 0.51) * normal;
}

// Would the six triangles around v keep their direction and size on the reference surface?
bool keepsTriangles(const std::vector<Vec3>& points, const std::vector<Vec3>& reference, int v, Vec3 moved) {
    // Goes round the neighbours along the lattice's diagonals; the first is repeated to close the
    // ring.
    constexpr std::array ring{1, 1 - Stride, -Stride, -1, Stride - 1, Stride, 1};
    for (std::size_t k = 0; k + 1 < ring.size(); ++k) {
        const int a = v + ring[k], b = v + ring[k + 1];
        const Vec3 before = cross(reference[a] - reference[v], reference[b] - reference[v]);
        const Vec3 after = cross(points[a] - moved, points[b] - moved);
        const double both = dot(before, after), before2 = dot(before, before);
        // The new area, seen along the old normal, has to stay within 35 percent of the reference.
        // This also rules out a flipped triangle, so the squared test below needs no sign.
        if (!(0.65 * before2 <= both && both <= 1.35 * before2)) return false;
        // A squared cosine of 0.72 allows a turn of about 32 degrees.
        if (!(both * both >= 0.72 * before2 * dot(after, after))) return false;
    }
    return true;
}

}  // namespace

void fairFoldSouth(RockLattice& lattice) {
    std::vector<Vec3>& points = lattice.points;
    // The surface before the first pass. Measuring against it, not against the last pass, keeps
    // small changes from adding up over the 13 passes.
    const std::vector<Vec3> reference = points;
    std::vector<Vec3> steps(points.size());
    for (int pass = 0; pass < 13; ++pass) {
        // Steps are all taken from unmoved points. The moves then run one by one, because
        // keepsTriangles has to see neighbours where they really are; a refused vertex stays and
        // may move in a later pass.
        forEachVertex(FoldForm, SouthPart,
                      [&](int row, int column, int v) { steps[v] = fairingStep(points, row, column, v); });
        // Each move sees those before it.
        for (int row = SouthPart.firstRow; row <= SouthPart.lastRow; ++row) {
            for (int column = SouthPart.firstColumn; column <= SouthPart.lastColumn; ++column) {
                const int v = row * Stride + column;
                if (dot(steps[v], steps[v]) < 1e-12) continue;
                const Vec3 moved = points[v] + steps[v];
                if (keepsTriangles(points, reference, v, moved)) points[v] = moved;
            }
        }
    }
}
