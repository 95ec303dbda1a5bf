// The scarp: the cliff over which the river falls. It is the terrain itself, with the points of each row
// spread evenly along the drop, and a relief pushed out of its face.
#include <cmath>

#include "foundation/shaping.h"
#include "world/layout/river.h"
#include "world/rock/forms.h"
#include "world/terrain/fold_shape.h"
#include "world/terrain/shape_notation.h"

namespace {

// Ledges lie 70 m to either side of the falls.
double fromLedge(double z) { return std::abs(std::abs(z - FallsZ) - 70); }

// One row: terrain points, moved along the row's profile towards an even spacing.
void shapeRow(RockLattice& lattice, int row) {
    constexpr const RockForm& form = ScarpForm;
    constexpr int last = form.columns - 1;
    std::array<Vec3, form.columns> profile;
    std::array<double, form.columns> length;  // along the profile
    length[0] = 0;
    for (int column = 0; column <= last; ++column) {
        profile[column] = terrainLatticePoint(form, row, column);
        if (column > 0)
            length[column] = length[column - 1] + vectorLength(profile[column] - profile[column - 1]);
    }
    const double z = profile[0].z;
    // Fades to 0 at both ends in z, where the rows keep the terrain's own points.
    const double even = ramp(z, -1792, 135) * ramp(z, -1159, -47);
    Vec3* points = &lattice.points[row * form.columns];
    // The loop below leaves out the first and last column, so they stay exactly on the terrain.
    std::copy(profile.begin(), profile.end(), points);
    if (even == 0) return;
    int next = 1;
    for (int column = 1; column < last; ++column) {
        // Blends the point's own place with an even share of the length. For lengths 0, 1, 2, 3,
        // 12 column 2 belongs at 6 when fully even, a third of the way from 3 to 12.
        const double s =
            length[column] + even * (static_cast<double>(column) / last * length[last] - length[column]);
        while (next < last && s > length[next]) ++next;
        // s grows with the column, so next never has to go back. The search stops with s above
        // length[next - 1], so repeated terrain points cause no division by zero.
        const double u = (s - length[next - 1]) / (length[next] - length[next - 1]);
        points[column] = profile[next - 1] + u * (profile[next] - profile[next - 1]);
    }
}

// Smooths height and x of the face; the ledges and the foot of the falls are spared.
void smoothScarp(RockLattice& lattice, double weight) {
    // Reading from a copy makes the result independent of the order in which vertices are visited.
    const std::vector<Vec3> before = lattice.points;
    const int stride = ScarpForm.columns;
    forEachVertex(ScarpForm, insideMargin(ScarpForm, 1), [&](int, int, int v) {
        const auto [x, y, z] = before[v];
        // The four weights add up to 1. Neighbours in the rows beside count more than those within
        // the row.
        const Vec3 mean =
            0.21 * (before[v - 1] + before[v + 1]) + 0.29 * (before[v - stride] + before[v + stride]);
        // At the foot of the falls the smoothing may not lift a low point above 357: y = 350 with
        // a mean of 365 aims for 357, and y = 359 stays at 359.
        double meanY = mean.y;
        if (y < 361 && 1091 < x && x < 1210 && std::abs(z - FallsZ) < 112)
            meanY = std::min(meanY, std::max(y, 357.0));

        const double ledge = ramp(fromLedge(z), 34, -19) * ramp(y, 597, 30) * ramp(y, 659, -17);
        // The ramps bring the weight to 0 towards the limits in x, y and z, so the smoothed face
        // runs into untouched ground without a step.
        const double w = weight * ramp(y, 284, 71) * ramp(y, 768, -98) * ramp(z, -1792, 33) *
                         ramp(z, -1159, -47) * ramp(x, 1024, 5) * ramp(x, 1280, -49) * (1 - ledge);
        lattice.points[v].x = x + w * (mean.x - x);
        lattice.points[v].y = y + w * (meanY - y);
    });
}

void pushFace(RockLattice& lattice) {
    // Each vertex depends on its own position alone, and only x changes, so the relief stands out
    // along x.
    forEachVertex(ScarpForm, insideMargin(ScarpForm, 1), [&](int, int, int v) {
        const auto [x, y, z] = lattice.points[v];
        const double mask = ramp(x, 1024, 29) * ramp(x, 1271, -80) * ramp(z, -1792, 33) *
                            ramp(z, -1159, -47) * ramp(y, 354, 33) * ramp(y, 687, -48);
        if (mask <= 0) return;
        const double ledge = ramp(fromLedge(z), 49, -40);
        // On the ledges the push fades with height, from y = 605 upwards, which keeps them level
        // enough to stand out from the face.
        const double push = (1 - ramp(y, 605, 30) * ledge) * mask;
        lattice.points[v].x = x + scarpFacePush({x, y, z}) * push;
        lattice.runoffWeight[v] = static_cast<float>(push * ledge);
    });
}

}  // namespace

double scarpFacePush(Vec3 point) {
    const auto [x, y, z] = point;
    // Coordinates in the face, measured from the falls; q leans with s, so the pattern is tilted.
    const double s = z - FallsZ, q = y - 493 - 0.19 * s;
    const double broad = noise(0.14 * q + s, q - 0.16 * s, 39, 518);
    const double mid = noise(0.41 * q + s, q - 0.44 * s, 19, 519);
    const double fine = noise(s - 0.12 * q, 0.28 * s + q, 9, 520);
    const double strata = strataHeight(point, 0) + 3 * mid + 2 * fine;
    // The sine within the argument of a later sine makes the beds uneven in thickness.
    const double bed = 0.58 * sinExact(0.029 * strata) + 0.42 * broad + 0.081 * strata;
    const double beds = ramp(sinExact(bed), 0.62, -0.8) - 0.49;
    const double crack = noise(0.31 * q + s + 4 * broad + 2 * mid, 0.36 * q - 0.18 * s, 23, 521);
    // Cracks follow the lines where the noise passes through zero.
    const double cracks = ramp(std::abs(crack), 0.32, -0.275);
    // Where g is high the beds come out strongly and the flutes recede, so the two do not compete
    // in one place.
    const double g = ramp(broad + 0.41 * mid, 0.03, 0.34), strength = 0.69 * g + 0.31;
    const double shelves = ramp(sinExact(0.37 * broad + 0.129 * strata + 0.64 * mid), -0.25, 0.54);
    const double flute = 0.076 * (7.2 * mid + 0.303 * q + 0.41 * s + 5.2 * broad) + 0.36 * fine;
    const double flutes = ramp(std::abs(sinExact(flute)), 0.841, -0.651);

    const double low = 2.6 * mid + 4.3 * broad + 1.06 * fine - 1.9 * cracks + 4.6 * beds * strength;
    const double full = 6.4 * (shelves - 0.53) + 8.1 * beds * strength + 4.4 * mid + 11.3 * broad +
                        1.37 * fine - 3.91 * cracks - 9.7 * flutes * (1 - 0.61 * g);
    // Selects between the shallow and the full relief. Close to a ledge at most 0.119 of the full
    // one is mixed in.
    const double face = ramp(y, 652, -67) * ramp(y, 366, 74) * ramp(std::abs(s), 309, -101) *
                        ramp(x, 1033, 37) * ramp(x, 1257, -42) * (0.119 + 0.881 * ramp(fromLedge(z), 19, 43));
    return low + face * (full - low);
}

FoldBody buildScarp() {
    RockLattice lattice(ScarpForm);
    inParallel(ScarpForm.rows, [&](int first, int last) {
        for (int row = first; row < last; ++row) shapeRow(lattice, row);
    });
    // The terrain is smoothed before the relief is added, so these four passes cannot wear the
    // relief down. The single pass after the push is weaker and only softens it.
    for (int pass = 0; pass < 4; ++pass) smoothScarp(lattice, 0.83);
    pushFace(lattice);
    smoothScarp(lattice, 0.44);
    // Comes after the last step that moves points, since any later move could bring back creases.
    limitCreases(lattice, ScarpCreases);
    return finishRockBody(std::move(lattice), [](int, int) { return 0.0; });
}
