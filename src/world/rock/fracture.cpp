// The broken surface of the Long Fold and the Fan Table.
#include <algorithm>
#include <cmath>

#include "foundation/noise.h"
#include "foundation/shaping.h"
#include "world/rock/forms.h"
#include "world/terrain/landforms.h"
#include "world/terrain/shape_notation.h"

namespace {

// Cracks along the borders of a staggered, jittered pattern of cells, highest at the cells' middles.
double cellCrackProfile(double x, double z, double cell, std::uint64_t salt) {
    const double u = x / cell, v = z / cell;
    const auto column = static_cast<std::int64_t>(std::floor(u)),
               row = static_cast<std::int64_t>(std::floor(v));
    // Squared distances are in cell units. The point's own cell always has its middle nearer than
    // 9, so both start values act as "none yet".
    double nearest = 9, second = 9;  // squared distances
    for (std::int64_t j = row - 1; j <= row + 1; ++j) {
        for (std::int64_t i = column - 1; i <= column + 1; ++i) {
            // The hash depends only on the cell and the salt, so every point near a cell finds the
            // same jittered middle. Its two lowest groups of 16 bits give the two jitters, each
            // from -0.5 to 0.5.
            const std::uint64_t h = splitMix64(latticeKey(i, j) + 113 * salt);
            const double jitterX = static_cast<double>(h % 65536) / 65535 - 0.5;
            const double jitterZ = static_cast<double>((h >> 16) % 65536) / 65535 - 0.5;
            // Odd rows are staggered by 0.26 of a cell; j & 1 is 1 for negative odd rows too.
            const double dx = u - (i + 0.27 + 0.26 * (j & 1) + 0.296 * jitterX);
            const double dz = v - (j + 0.46 + 0.39 * jitterZ);
            const double distance = dx * dx + dz * dz;
            // second must be updated before nearest. With 0.2 and 0.5 held, a distance of 0.1
            // moves 0.2 into second and then becomes nearest; in the other order both would end at
            // 0.1 and a false border would appear.
            second = std::min(second, std::max(nearest, distance));
            nearest = std::min(nearest, distance);
        }
    }
    const double fromBorder = std::sqrt(second) - std::sqrt(nearest);
    // fromBorder is zero where two middles are equally near. There the profile is -0.763 less the
    // nearest term; at the middle of a cell it reaches 0.533 if the next middle is far enough
    // away.
    return 0.237 + 0.296 * ramp(fromBorder, 0.079, 0.359) - 0.429 * nearest - ramp(fromBorder, 0.255, -0.234);
}

// How far the height lies from its terrace: steps of `rise` metres with treads 0.86 flat.
double terraceOffset(double height, double rise, double start, double span) {
    // With rise 73, start 0.306 and span 0.388, a quarter of the way up a step gives -15.7 m,
    // halfway gives 0 and three quarters gives +15.7 m. The offset is zero at both ends of a step,
    // so steps join without a jump, and floor keeps this true below zero.
    const double step = std::floor(height / rise), part = height / rise - step;
    return (step + part + 0.86 * (ramp(part, start, span) - part)) * rise - height;
}

// Scales the fracture by lattice position. edge brings it to zero at rows 0 and 480 and 192
// columns from the middle, so the perimeter holds. At row 247 on the axis only smooth2 acts, with
// 0.72, and the mask is about 0.597 * 0.312 = 0.186.
double longFoldFractureMask(double across, double row) {
    const double t = std::abs(across);
    const double smooth1 = ramp(std::abs(row - 202), 23, -15) * ramp(t, 65, -19);
    const double smooth2 = 0.72 * ramp(t, 47, -19) * ramp(std::abs(row - 247), 42, -24);
    const double smooth3 = ramp(t, 102, -23) * ramp(t, 15, 18) * ramp(std::abs(row - 286), 24, -16);
    // The strength grows from 0.312 to 0.743 away from the axis or towards either end of the form.
    const double h = std::max({ramp(t, 65, 52), ramp(row, 331, 66), ramp(row, 164, -77)});
    const double g = gaussian((t - 121) / 22, (row - 285) / 47);
    const double edge = ramp(row, 0, 33) * ramp(t, 192, -29) * ramp(row, 480, -46);
    return (1 - 0.44 * g) * (1 - 0.56 * std::max({smooth1, smooth2, smooth3})) * (0.431 * h + 0.312) * edge;
}

// Built like the Long Fold's mask, but along stations 0 to 576 and up to 240 rows from the middle.
// At station 209 on the axis smooth1 is full, which leaves about 0.43 * 0.227 = 0.098.
double fanTableFractureMask(double across, double station) {
    const double t = std::abs(across), e = station;
    const double smooth1 = ramp(t, 75, -26) * ramp(std::abs(e - 209), 28, -18);
    const double smooth2 = 0.69 * ramp(t, 51, -24) * ramp(std::abs(e - 278), 59, -25);
    const double smooth3 = ramp(t, 117, -23) * ramp(t, 17, 16) * ramp(std::abs(e - 368), 34, -15);
    const double h = std::max({ramp(t, 73, 60), ramp(e, 472, 69), ramp(e, 169, -92)});
    const double g = gaussian((t - 144) / 33, (e - 318) / 62);
    const double edge = ramp(e, 0, 34) * ramp(t, 240, -38) * ramp(e, 576, -49);
    return (1 - 0.48 * g) * (1 - 0.57 * std::max({smooth1, smooth2, smooth3})) * (0.541 * h + 0.227) * edge;
}

// `offset(row, column, point)` is what the rock of the form would move by at a vertex.
template <class Offset>
void fracture(RockLattice& lattice, double channelWeight, const Offset& offset) {
    const RockForm& form = lattice.form;
    // Perimeter vertices are left out throughout, so their offsets stay zero and the rim keeps its
    // place.
    const LatticeRange interior = insideMargin(form, 1);
    std::vector<Vec3> offsets(lattice.points.size());
    std::vector<float> regularity(lattice.points.size());
    forEachVertex(form, interior, [&](int row, int column, int v) {
        regularity[v] = static_cast<float>(ramp(latticeSquareness(lattice, v), 0.193, 0.419));
        offsets[v] = offset(row, column, lattice.points[v]);
    });

    for (int pass = 0; pass < 3; ++pass) {
        // The copy lets each vertex average neighbours from the same pass; without it the result
        // would depend on the order of the visit.
        const std::vector<Vec3> before = offsets;
        forEachVertex(form, interior, [&](int, int, int v) {
            const Vec3 mean =
                0.25 * (before[v - 1] + before[v + 1] + before[v - form.columns] + before[v + form.columns]);
            // Stretched cells move 0.76 of the way to the mean of their neighbours and regular
            // ones only 0.13, so detail survives where the lattice can carry it.
            offsets[v] = before[v] + (mean - before[v]) * (0.76 - 0.63 * regularity[v]);
        });
    }
    routeRunoff(lattice, offsets, [channelWeight](Vec3) { return channelWeight; });
    limitStrain(lattice, offsets,
                {.most = [&](int v) { return 0.339 + 0.221 * regularity[v]; },
                 .lessWhenLarge = 0.196,
                 .area = 67,
                 .areaSpan = 97});

    // Points move only after the limit has been applied, since the regularity and the offsets were
    // both taken from the unmoved surface.
    for (std::size_t v = 0; v < offsets.size(); ++v) {
        lattice.points[v] += offsets[v];
        checkPerimeter(form, lattice.points[v], 0.0005, "Fractured surface exceeded the retained perimeter");
    }
}

}  // namespace

Vec3 longFoldFractureNoise(Vec3 point) {
    // The coordinates start at the centre of the form's box, x = -3584 and z = -3200, and south
    // grows as z falls. Taking valleyProfileTerm off b lets the pattern bend with the form.
    const double south = -3200 - point.z;
    const double b = point.x + 3584 - valleyProfileTerm(south);
    const double f = ridgeLineTerm(b, point.y, south);
    const double g = south - 0.27 * b, l = b + 0.37 * south;
    const double a1 = noise(l, g, 143, 7817);
    const double a2 = noise(g - 0.236 * f, l + 0.11 * f, 88, 7818);
    const double a3 = noise(0.63 * g + 0.24 * l, f, 36, 7819);
    const double w = 0.22 * south + b + 19.3 * a1 + 9 * a2 - 0.31 * f;
    // bed is the height-like coordinate f, bent by three noises; the layers, joints and ledges
    // below all follow it.
    const double bed = 10 * a1 + f + 6 * a2 + 3.5 * a3;
    const double a4 = noise(g, w + 0.43 * f, 57, 7821);
    const double a5 = noise(0.55 * g + 0.43 * w, 1.5 * bed, 29, 7822);
    const double a6 = noise(l - 0.39 * g, g + 0.52 * f, 15, 7823);
    const double a7 = noise(bed + 0.37 * south, w - 0.22 * g, 8.4, 7824);
    const double a8 = noise(w, south - 0.427 * f, 51, 7830);

    const double phase = 0.057 * bed - 0.92 * sinExact(0.0087 * l) + 0.79 * a4 + 1.62 * a2;
    const double m = ramp(a2 - 0.54 * a3 + 0.361 * a4, -0.62, 1.29);
    const double layer = 0.93 * sinExact(0.021 * bed + 0.012 * south) + 0.154 * bed + 0.68 * a3 + 1.85 * a4;
    const double o = ramp(sinExact(layer), -0.42, 0.83);
    const double q = ramp(a1, 0.78, -1.2);
    const double cleft = smoothstep01(a4 - 0.48 * a2 + 0.5) * ramp(std::abs(a8), 0.36, -0.343);
    const double joint = 0.58 * sinExact(0.03 * bed + 0.023 * g) + 0.273 * bed + 0.56 * a5;
    const double z = ramp(std::abs(sinExact(joint)), 0.39, -0.373);

    // Taking 0.38 of the double frequency from the sine makes the wave lopsided: its slope against
    // phase is 0.24 at phase 0 and -1.76 at half a period. It rises gently and drops steeply, like
    // ledges.
    const double push = 2.5 * (sinExact(phase) - 0.38 * sinExact(2 * phase)) * (0.72 * q + 0.3) +
                        2.7 * (o - 0.5) * (0.57 * m + 0.48) + 1.49 * a5 - 1.57 * z * m;
    const double swell = 6.1 * a2 + 10.6 * a1 + 4.5 * a3 + 2.3 * a6 + 3.67 * a4;
    // side passes smoothly from -1 to 1 between b = -69 and b = 69. A hard sign would tear the
    // surface open along the axis.
    const double side = 2 * ramp(b, -69, 138) - 1;
    return {(0.65 * push - 4.33 * cleft + 1.17 * a7) * side + 2.49 * a2 + 0.38 * swell,
            0.79 * push + swell - 5.91 * cleft + 1.23 * a7 + 0.82 * a5,
            2.18 * a6 + 3.95 * a4 - 2.51 * a2 - 0.52 * push + 1.43 * a5};
}

Vec3 fanTableFractureNoise(Vec3 point) {
    // b and c are measured from the centre of the form's box, x = -4352 and z = 384; c grows as z
    // falls.
    const double c = 384 - point.z, b = point.x + 4352;
    const double d = point.y + 0.034 * c - 0.073 * b;
    // e and f are plan axes turned by about 46 degrees, with a little height mixed in so that the
    // pattern leans on steep faces.
    const double e = 0.69 * b - 0.715 * c + 0.108 * point.y;
    const double f = 0.715 * b + 0.69 * c - 0.062 * point.y;
    const double h = noise(f, e, 161, 8413);
    const double l = noise(f + 0.24 * d, e - 0.21 * d, 121, 8341);
    const double m = noise(e, d, 44, 8414);
    const double o = noise(f + 0.32 * e, d, 51, 8415);
    const double r = 6 * h + d + 9 * l + 2.6 * m;
    const double k = noise(f + 0.116 * e, r + 0.17 * b, 24, 8416);
    const double w = 17 * l + f + 5 * o + 0.07 * d, a = 9 * h + e + 3 * m - 0.025 * d;

    const double u = ramp(l - 0.23 * h + 0.29 * m + 0.279 * o, -0.27, 0.83);
    const double fineCracks = cellCrackProfile(w - 3 * m, a - 0.05 * r, 17.5, 8422);
    const double wave = std::abs(sinExact(0.34 * l + 0.026 * a + 0.0197 * w + 0.013 * r));
    const double ribs = ramp(wave, 0.34, 0.58);
    const double j = noise(w, a + 0.17 * r, 8, 8423);
    const double cleft1 = ramp(std::abs(noise(f + 0.33 * e, e - 0.114 * r, 38, 8424)), 0.36, -0.32);
    const double cleft2 = ramp(std::abs(noise(e, 0.641 * d, 59, 8425)), 0.31, -0.23);
    // Large terraces of 73 m carry smaller ones of 22 m; r is a tilted, noisy height, so the
    // treads are neither level nor straight.
    const double terraces = terraceOffset(r, 73, 0.306, 0.388) * (0.164 * u + 0.022) +
                            terraceOffset(r - 4.4 * k, 22, 0.237, 0.526) * (0.17 * m + 0.15);
    const double cracks =
        cellCrackProfile(w, a, 44, 8421) * (3.83 * u + 1.43) + (0.94 * ribs + 1.3) * fineCracks;
    const double side = 2 * ramp(c, -71, 142) - 1;
    return {4.82 * l + 3.19 * o - 1.57 * m + 2.84 * h + 2.8 * cleft1 + 0.97 * fineCracks,
            8 * l + 13 * h + 4.6 * m + 3.3 * o + 1.63 * k + terraces + cracks - 5.92 * cleft1 - 4.8 * cleft2 +
                1.42 * j,
            3.4 * l - 1.63 * m -
                (0.67 * (2.86 * m + 7.7 * o - 6.4 * cleft1 + 2.6 * k + 3.1 * ribs - 6 * cleft2) +
                 0.57 * cracks + 0.43 * terraces + 0.86 * j) *
                    side};
}

void fractureLongFold(RockLattice& lattice) {
    fracture(lattice, 1, [](int row, int column, Vec3 point) {
        // The mask counts columns from the middle, so 0 to 384 becomes -192 to 192.
        return longFoldFractureMask(column - LongFoldForm.columns / 2, row) * longFoldFractureNoise(point);
    });
}

void fractureFanTable(RockLattice& lattice) {
    fracture(lattice, 0.851, [](int row, int column, Vec3 point) {
        // This form runs along x: the column is the station, and the rows count down from 240 to
        // -240.
        return fanTableFractureMask(FanTableForm.rows / 2 - row, column) * fanTableFractureNoise(point);
    });
}
