// Weathering of the Fold's own rock: sideways shifts, ribs on the flanks, a worn lip along the rim, channels.
#include <cmath>

#include "foundation/shaping.h"
#include "world/rock/forms.h"
#include "world/terrain/fold_shape.h"
#include "world/terrain/shape_notation.h"

namespace {

// Vertices are stored row after row, so v - 1 and v + 1 are neighbours across the Fold, and v -
// Stride and v + Stride are neighbours along it. With columns counted from -192 to 192 around the
// middle, Axis is 192.
constexpr int Axis = FoldForm.columns / 2, Stride = FoldForm.columns;

// A relief pattern over the coordinates of a face: a along it, b upwards.
double rockReliefTerm(double a, double b) {
    // c is the height, tilted by 0.238 per metre along the face and bent by a slow wave of up to
    // 19 m. The coordinates m and o bend it again with noise, so the beds and joints drawn from
    // them do not run straight.
    const double c = 19 * sinExact(0.0036 * a) + b - 0.238 * a, e = 0.096 * c + a;
    const double l = noise(e, 0.46 * c, 91, 241), h = noise(0.34 * e + c, e - 0.14 * c, 37, 242);
    const double m = 0.114 * e + c - 8 * l + 2.27 * h, o = e - 0.26 * c + 14 * l + 6.1 * h;
    const double u = sinExact(0.22 * cosExact(0.026 * m) + 0.027 * o);
    const double joints = fade(std::abs(sinExact(0.31 * h + 0.041 * o)), 0.39, 0.072);
    const double beds = fade(sinExact(0.6 * sinExact(0.034 * e) + 0.067 * m), -0.23, 0.44);
    const double rough = fade(l - 0.52 * h, -0.74, 0.36);
    // The square root is a rounded absolute value: 0.195 at u = 0 and 1.019 at u = 1. Its term
    // therefore runs from about +5.7 to -4.4 and has no sharp crease at u = 0.
    return 9.3 * (beds - 0.53) * (0.63 - 0.24 * l + 0.29 * rough) + 9.4 * l + 4.3 * h -
           12.3 * (std::sqrt(u * u + 0.038) - 0.66) - 6.8 * joints * rough;
}

// A shift along x that breaks up the flanks.
double weatheringLateralShift(Vec3 point, double squareness) {
    const auto [x, y, z] = point;
    const double across = std::abs(x);
    // Only the flanks take part: the weight is zero within 182 m of x = 0 and from 507 m outwards.
    // That ends just short of the box edge at 512 m, so the perimeter gets no sideways shift.
    const double weight = fade(across, 507, 381) * fade(across, 182, 292) * fade(z, -765, -548) *
                          fade(z, 511, 339) * fade(y, 1072, 821);
    if (weight == 0) return 0;
    const double o = 19 * sinExact(0.0036 * z - 0.0018 * x) + y - 0.238 * z, r = 0.091 * o + z;
    const double u = sinExact(0.23 * sinExact(0.034 * z) + 0.026 * r - 0.013 * o);
    const double w = sinExact(0.69 * cosExact(0.011 * r) + 0.033 * o + 0.006 * r);
    const double b = sinExact(0.51 * sinExact(0.018 * o) + 0.014 * r + 0.009 * o);
    const double d = std::sqrt(w * w + 0.107) - 0.736;
    const double side = x > 0 ? 1 : -1;
    // The pattern is read 11 m along and 51 m up or down, by side. The flanks are thus 22 m and
    // 102 m apart in it and do not mirror each other.
    const double relief = rockReliefTerm(z + 11 * side, y - 51 * side);
    return side * weight * (1.39 * relief * squareness + 6.4 * b - 5.8 * d + 4.2 * u);
}

// The part that the Fold shares with the ground around it, and the shift of its flanks.
Vec3 sharedWeathering(Vec3 point, double squareness) {
    const auto [x, y, z] = point;
    if (x < -1781 || x > 1784 || z < -2310 || z > 1390 || y < 179) return {};
    const double weight = weatheringWeight(point);
    if (weight <= 0) return {};
    const WeatheringOffset offset = weatheringNoiseOffset(point);
    const double up = weight * offset.vertical;
    // Sideways motion dies out before the box edges at x = ±512, z = 512 and z = -768. The
    // vertical part has no such limit here, because a change of height cannot push a vertex out of
    // the box.
    const double sideways = weight * fade(std::abs(x), 508, 363) * fade(z, 508, 346) * fade(z, -764, -539);
    // The lateral shift is read at the raised height y + up, so the vertical offset has to be
    // known first.
    return {weatheringLateralShift({x, y + up, z}, squareness) + sideways * offset.alongX, up,
            sideways * offset.alongZ};
}

// Adds stripes on the upper flanks, between 54 m and 383 m from x = 0. Each stripe is a band
// around one value of the slanted coordinates h or k, which noise and strata height bend.
Vec3 foldRibOffset(Vec3 point) {
    const auto [x, y, z] = point;
    const double side = x < 0 ? -1 : 1, a = std::abs(x);
    const double weight = fade(a, 383, 303) * fade(a, 54, 146) * fade(y, 852, 1022) * fade(y, 1328, 1203) *
                          fade(z, 142, 24) * fade(z, -531, -356);
    if (weight <= 0) return {};
    const double b = y - 1056, strata = strataHeight(point, 1161);
    const double d = noise(0.21 * b + a, z - 0.27 * b, 71, 9221);
    const double h = 0.178 * b + z + 0.289 * a + 11.8 * d + 0.163 * side * strata;
    const double k = z - 0.47 * b + 0.275 * a + 0.058 * strata;
    // The side term sets the stripes of the two flanks apart. The first rib has its middle at h =
    // -93 for positive x and at h = -149 for negative x; the negative terms cut grooves.
    const double i = 14.6 * fade(std::abs(h + 121 - 28 * side), 90, 17) -
                     26.4 * fade(std::abs(h + 182 - 14 * side), 43, 6) -
                     15.11 * fade(std::abs(k - 17 + 28 * side), 36, 4) * fade(b, 284, 171) +
                     9.1 * fade(std::abs(k + 42), 44, 9) * fade(strata, 132, 21);
    const double j = 12 * fade(std::abs(35.21 * d + strata - 7), 61, 9) * fade(std::abs(h + 11), 86, 54);
    return weight * Vec3{(j + i) * side, 0.258 * i - 0.38 * j, -0.712 * i - 0.291 * j};
}

// A raised band with a dip in it.
double lipProfile(double a, double b) {
    // b scales the width. At a = 0 the band is at full height and the dip is absent; near a =
    // -0.79 b the dip outweighs the band and the profile turns negative.
    const double r = a / b;
    return fade(r, -1.04, -0.18) * fade(r, 0.35, 0.21) - 0.43 * fade(std::abs(r + 0.79), 0.46, 0.061);
}

// Builds one signed amount v from lips and cuts, then turns it into a direction that depends on
// the place. `lateral` and `row` count lattice steps, whereas the point is in metres.
Vec3 foldRimWeathering(Vec3 point, double lateral, double row) {
    const auto [x, y, z] = point;
    const double weight = fade(z, -641, -383) * fade(z, 292, 93) * fade(row, 11, 52) *
                          fade(lateral, 165, 131) * fade(y, 954, 1116) * fade(row, 286, 219);
    if (weight == 0) return {};
    const double e = y - 1191, f = z + 137;
    const double n1 = noise(0.59 * e + x, f - 0.245 * e, 119, 921);
    const double n2 = noise(0.47 * x + f, 0.63 * e - 0.28 * x, 71, 922);
    const double n3 = noise(0.85 * x - 0.23 * e, 0.52 * f + 0.64 * e, 36, 923);
    // g is a noisy strata height, so the three lips below follow the beds. Apart from their own
    // noise they peak near g = -82, 0 and 68.
    const double g = strataHeight(point, 1276) + 0.15 * f + 9.5 * n1 + 4.75 * n2;
    const double k = 0.31 * f + x - 0.47 * e + 9 * n2 - 5.7 * n1;
    const double a = fade(f, 172, 61) * fade(std::abs(k - 0.113 * f + 165 + 27 * n1), 41, 4);
    const double lips =
        0.76 * lipProfile(g + 82 - 14 * n1, 49) + lipProfile(g, 54) + 0.63 * lipProfile(g - 68 - 14 * n2, 42);
    const double cuts = 0.83 * fade(std::abs(k + 135), 29, 5) +
                        fade(std::abs(f - 0.32 * x - 0.172 * e + 18 * n1 + 7 * n3 + 36), 39, 6) +
                        0.71 * fade(std::abs(k - 84), 23, 5) * fade(f, 216, 46);
    double v = 16.4 * lips * (1 - 0.36 * fade(x, 29, -151)) * (1 - 0.88 * a) - 18.1 * cuts + 4.3 * n2 +
               3.1 * n3 - 9.65 * a;
    // These factors quiet the middle of the top. Below row 78 the second one is about 0.96; past
    // row 132 it is 1.07 from 68 columns outwards but only 0.26 within 26 columns. Past row 196
    // the first factor cuts that middle to 0.16 of the rest.
    v *= (1 - 0.84 * fade(row, 156, 196) * fade(lateral, 53, 27)) *
         (0.81 * (fade(row, 82, 132) * fade(lateral, 26, 68) + 0.87 * fade(row, 120, 78)) + 0.26) * weight;
    return {0.93 * (2 * fade(x, -191, 248) - 1) * v, (0.4 * fade(e, -12, 107) + 0.42) * v,
            -0.87 * fade(f, 157, -65) * v};
}

// One smoothing pass over the offsets; entries that it does not write keep what `out` held.
void smoothOffsets(const RockLattice& lattice, const std::vector<double>& squareness,
                   const std::vector<Vec3>& in, std::vector<Vec3>& out, double leastWeight) {
    // The margin of 1 guarantees that all four neighbours exist and leaves the border offsets
    // untouched. `in` and `out` must be different vectors, or a vertex would average neighbours
    // that this pass has already changed.
    forEachVertex(FoldForm, insideMargin(FoldForm, 1), [&](int row, int column, int v) {
        const Vec3 p = lattice.points[v];
        // Smoothing acts near the first rows and far from the axis, and is weaker on low flanks
        // with square cells. From row 106 on, within 99 columns of the axis, it is zero unless
        // leastWeight raises it.
        double weight = (1 - 0.69 * fade(p.y, 1060, 899) * fade(std::abs(p.x), 211, 324) * squareness[v]) *
                        std::max(fade(row, 106, 48), fade(std::abs(column - Axis), 99, 129));
        weight = std::max(weight, leastWeight);
        if (weight <= 0) return;
        const Vec3 mean = 0.25 * (in[v - 1] + in[v + 1] + in[v - Stride] + in[v + Stride]);
        out[v] = in[v] + 0.8 * weight * (mean - in[v]);
    });
}

}  // namespace

// Layers of noise feed one another: the first three bend the coordinates u, v and h, in which the
// later ones are read. The results become shelves, clefts and roughness, scaled by place and
// pushed along one outward direction.
Vec3 foldWeatheringOffset(Vec3 point, double lateral, double row, double squareness) {
    const auto [x, y, z] = point;
    const double gate = fade(row, 469, 398) * fade(row, 6, 39) * fade(lateral, 182, 145) *
                        fade(std::abs(x), 467, 347) * fade(z, 489, 367);
    if (gate <= 0) return {};
    // a and b are x and z turned by about 34 degrees, so the pattern does not line up with the
    // lattice.
    const double g = strataHeight(point, 1077), a = 0.829 * x - 0.56 * z, b = 0.56 * x + 0.829 * z;
    const double n1 = noise(0.146 * g + a, b - 0.19 * g, 174, 276);
    const double n2 = noise(0.143 * b + g, a - 0.29 * b, 75, 277);
    const double n3 = noise(0.71 * a + b, g - 0.247 * a, 32, 278);
    const double u = 0.872 * a + 0.432 * b - 0.23 * g + 17 * n1 + 5.41 * n2;
    const double v = 0.946 * b - 0.37 * a + 0.172 * g + 9.4 * n1 - 3.7 * n3;
    const double h = 0.125 * a + g + 0.0625 * b + 12 * n1 + 4.1 * n2;
    const double n4 = noise(0.15 * v + u, g - 0.53 * v, 56, 280);
    const double n5 = noise(v + 0.23 * g, 0.57 * g + 0.19 * u, 141, 281);
    const double n6 = noise(u - 0.491 * g, v, 27, 282);
    const double k = 4.2 * n6 + 0.291 * v + u + 13 * n2;
    const double n7 = noise(0.63 * k + v, 0.142 * u + 0.453 * g, 43, 284);
    // An absolute noise value is near zero only along thin winding lines; c1 turns those lines
    // into clefts.
    const double n8 = std::abs(noise(k - 0.28 * h, 0.41 * v - 0.09 * g, 77, 283));
    const double n9 = noise(0.239 * n4 + h, 0.289 * v - 0.111 * u, 38, 285);
    const double n10 = std::abs(noise(0.766 * u - 0.46 * g, 0.381 * g + v, 26, 286));
    const double n11 = std::abs(noise(0.178 * v + u, 0.181 * u + g, 17, 287));

    const double c1 = fade(n8, 0.163, 0.018), c2 = fade(std::abs(n7 - 0.14 * n3), 0.329, 0);
    const double c3 = fade(0.387 * n3 + n1 - 0.39 * n5, -0.72, 0.65);
    const double c5 = fade(n4 - 0.26 * n1 + 0.37 * n7, -0.53, 0.28);
    const double shelf = fade(n9, -0.217, 0.144) - 0.472, cleft = (0.749 * c3 + 0.327) * c1;
    const double rough =
        7.437 * (0.367 - n10) + 14.61 * (0.366 - n8) - 10.6 * c5 * c2 + 4.93 * squareness * (0.35 - n11);

    const double outer =
        0.287 * (fade(row, 376, 297) * fade(lateral, 125, 156) + fade(row, 332, 412)) + 0.842;
    // The middle of the top stays quiet. At row 200 and 20 columns from the axis only 0.128
    // remains, times an outer factor of 0.842, which gives about 0.108; detail then sits at its
    // least, 0.17.
    const double place =
        outer * (0.34 * fade(row, 304, 246) * fade(lateral, 32, 104) + 0.128 +
                 0.828 * std::max({fade(lateral, 76, 112), fade(row, 346, 398), fade(row, 135, 50)}));
    const double amplitude =
        (1 - fade(row, 100, 49) * fade(lateral, 123, 147)) * std::min(place, 1.097) * gate;
    const double detail = 0.83 * fade(place, 0.16, 0.61) + 0.17;

    // Outward on each side, upward, and towards -z at the south end.
    const Vec3 direction =
        normalize3({2 * fade(x - 0.139 * (y - 1015), -254, 254) - 1, 0.713 * fade(y, 950, 1391) + 0.394,
                    0.249 * fade(z, 85, 427) - 0.623 * fade(z, 41, -273)});
    const double push = amplitude * (10.41 * n1 + 5.32 * n2 + 8.8 * n4 + 11.27 * n5 + 4.22 * squareness * n3 +
                                     detail * ((0.863 * c5 + 0.17) * 8.16 * shelf - 14.8 * cleft + rough));
    // push already contains the amplitude, so only the first vector is multiplied by it here.
    return amplitude *
               Vec3{2.27 * n2 - 2.61 * cleft * detail, 3.5 * shelf * detail, 2.31 * n1 - 1.91 * c2 * detail} +
           push * direction;
}

// Collects the offsets of all vertices from the unmoved points, smooths and limits them, and moves
// the points only at the end. Moving a point earlier would change what its neighbours measure.
void weatherFold(RockLattice& lattice) {
    std::vector<Vec3>& points = lattice.points;
    std::vector<Vec3> offsets(points.size());
    std::vector<double> squareness(points.size());
    forEachVertex(FoldForm, insideMargin(FoldForm, 0), [&](int row, int column, int v) {
        const Vec3 p = points[v];
        if (borderDistance(FoldForm, row, column) == 0) {
            // A border vertex moves only in height, exactly onto the terrain lattice. It must
            // leave before latticeSquareness, which reads neighbours on all four sides.
            offsets[v].y = terrainLatticePoint(FoldForm, row, column).y - p.y;
            return;
        }
        const double lateral = std::abs(column - Axis);
        squareness[v] = fade(latticeSquareness(lattice, v), 0.133, 0.578);
        offsets[v] = sharedWeathering(p, squareness[v]) +
                     foldWeatheringOffset(p, lateral, row, squareness[v]) + foldRibOffset(p) +
                     foldRimWeathering(p, lateral, row);
    });

    // Every vertex is smoothed at least a little once.
    std::vector<Vec3> smoothed = offsets;
    smoothOffsets(lattice, squareness, offsets, smoothed, 0.27);
    smoothOffsets(lattice, squareness, smoothed, offsets, 0);
    // Where the weight is zero, this pass writes nothing and `smoothed` keeps the result of the
    // first pass.
    smoothOffsets(lattice, squareness, offsets, smoothed, 0);

    routeRunoff(lattice, smoothed, weatheringWeight);
    limitStrain(lattice, smoothed,
                {.most =
                     [&](int v) {
                         const Vec3 p = points[v];
                         // The limit is 0.406 and rises to 0.479 for square cells at least 309 m
                         // from x = 0 and no higher than 892 m.
                         return 0.406 +
                                0.073 * ramp(std::abs(p.x), 167, 142) * ramp(p.y, 1045, -153) * squareness[v];
                     },
                 .lessWhenLarge = 0.265,
                 .area = 62,
                 .areaSpan = 98});
    for (std::size_t v = 0; v < points.size(); ++v) {
        points[v] += smoothed[v];
        checkPerimeter(FoldForm, points[v], 0.0001, "Weathering exceeded the shared rim");
    }
}
