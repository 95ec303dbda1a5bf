// The Fan Table: a table of rock that rises along x, with a lid line across it and sculpted reliefs.
#include <cmath>

#include "foundation/curve.h"
#include "foundation/keyed_curve.h"
#include "foundation/shaping.h"
#include "world/layout/grid.h"
#include "world/rock/forms.h"
#include "world/terrain/height_field.h"

namespace {

// Shapes the rock in a frame of its own: x outward from the axis, y up, z along the stations.
// Lattice columns are stations and rows count the distance across. For each station a spine of
// section points is interpolated from keys; fanTableVertex reads a point off it, adds the reliefs,
// mirrors it, leans it and blends it into flat lattice and terrain. buildFanTable maps the result
// to world axes, then smooths, fractures and limits creases, and finally marks a band along the
// lid, found by the same curve that addLid sculpts around.
constexpr std::array<double, 7> SectionKeys{0, 34, 66, 98, 128, 147, 166};  // rows from the axis

// Station first, then lift: 128 at station 292 before the profile scales it. Both brow tables end
// in 0 at stations 243 and 395, the same bounds that addFanTableRelief tests, so they have to
// change together.
constexpr CurvePoint BrowRise[] = {{243, 0},   {252, 2},   {259, 13},  {264, 29},  {269, 58},
                                   {277, 102}, {285, 119}, {292, 128}, {298, 123}, {318, 98},
                                   {337, 73},  {355, 49},  {371, 23},  {381, 7},   {395, 0}};
constexpr CurvePoint BrowShift[] = {{243, 0},   {257, 6},   {263, 6},  {272, -3}, {281, -12}, {290, -17},
                                    {298, -15}, {317, -12}, {341, -6}, {366, -1}, {395, 0}};

// Station of the lid line at a given x. At x = 152 it is 365.42 on the positive side and 362.78 on
// the other; the square term bends the line towards higher stations on either side of that middle.
double fanTableLidCurve(double x, double side) {
    const double c = (x - 152) / 78;
    return 364.1 - 1.74 * c + 11.9 * c * c + 1.11 * sinExact(2.9 * c) + 1.32 * side;
}

// The reliefs read the x that the point had before any of them; `n` is the station.

void addBrow(Vec3& point, double x, double n) {
    const double width = 38 + 19 * gaussian((n - 290) / 26) + 8 * gaussian((n - 259) / 9);
    const double e1 = gaussian(x / width);
    const double square = x / (0.946 * width) * (x / (0.946 * width));
    // A gaussian of a square has a flatter top and steeper sides than e1. Up to 45 percent of it
    // is mixed in around station 289, which makes the brow blunter there.
    const double e2 = gaussian(square);
    const double profile = e1 + 0.45 * (e2 - e1) * gaussian((n - 289) / 32);
    const double g1 = gaussian((x - 65) / 27, (n - 273) / 13.1);
    const double g2 = gaussian((x - 41 - 0.541 * (n - 271)) / 14, (0.11 * (x - 41) + n - 271) / 5.3);
    const double g3 = gaussian((x - 84 - 0.24 * (n - 279)) / 11.7, (n - 277) / 14);
    const double g4 = gaussian((x - 46) / 23, (n - 272) / 9);
    const double edge = ramp(n, 242, 9) * ramp(n, 395, -10) * ramp(x, 148, -11);
    point.y += edge * (interpMonotone(n, BrowRise) * profile + 54 * g1 - 9 * g3 + 10 * g4 - 26 * g2);
    point.z += edge * (interpMonotone(n, BrowShift) * profile + 12 * g2 - 12 * g1);
}

// `d` counts stations from the lid line and `u` runs along it. Broad swells and hollows are summed
// in `m` first, then narrow rolls that follow the line, and last a groove almost on the line
// itself. The sum pushes the point mostly up, partly outward and slightly back in z.
void addLid(Vec3& point, double x, double n, double side) {
    const double u = (x - 152) / 78, d = n - fanTableLidCurve(x, side);
    const double t = ramp(std::abs(u), 1.12, -0.542);
    const double fold = ramp(std::abs(u), 1.104, -0.403);
    const double edge = ramp(x, 19, 40) * ramp(x, 296, -47) * ramp(n, 292, 34) * ramp(n, 452, -26);
    double m = 34 * gaussian(u / 1.042, (d - 5.2 + 6 * u * u) / 23.2) -
               16 * gaussian(u / 1.17, (n - 375) / 25) + 19 * gaussian(u / 1.24, (4 * u + n - 403) / 10.6) -
               9 * gaussian((x - 68) / 29, (n - 378) / 18) - 15 * gaussian((x - 261) / 58, (n - 365) / 26);
    m += t * (5.63 * gaussian((d + 5.9) / 7.97) + 19.4 * gaussian((d - 6.7) / 11.37) -
              3.86 * gaussian((d - 19.4 + 6.81 * u * u) / 5.64) - 4.85 * gaussian((d + 18) / 8.4));
    m = edge * (m - 7.83 * fold * gaussian((d + 0.12) / 3.25));
    point.x = x + (0.239 + 0.14 * u) * m;
    point.y += 0.937 * m;
    point.z -= 1.81 * edge * t * gaussian((d - 5) / 6) + 0.233 * m;
}

// Works like the lid around a second line near station 212: a roll on either side, at d of about 7
// and -8, with a narrow groove between them. The k terms are local and leave the line alone.
void addJaw(Vec3& point, double x, double n, double side) {
    const double u = x / 149;
    const double d = n - (211.7 - 2.91 * u * u + 0.69 * gaussian(x / 21) - 1.63 * gaussian((x - 42) / 21) +
                          0.43 * side * u);
    const double edge = ramp(n, 151, 10) * ramp(n, 279, -20) * ramp(x, 214, -38);
    const double m =
        ramp(u, 1.087, -0.603) * (16.5 * gaussian((d - 6.81 - 1.1 * gaussian((x - 27) / 23)) / 6.13) +
                                  17.4 * gaussian((d + 7.74) / 6.69) - 5.9 * gaussian(d / 2.11));
    const double k1 = gaussian((x - 139) / 25, (d + 2.1) / 7.8);
    const double k2 = gaussian(x / 128, (n - 158) / 14);
    const double k3 = gaussian(x / 93, (d + 23) / 7.8);
    const double k4 = gaussian((x - 123 - 0.89 * (242 - n)) / 19, (n - 238) / 29);
    const double k5 = gaussian(x / 15, (n - 235) / 10.27);
    const double k6 = gaussian(x / 62, (n - 184) / 8.1);
    point.y += edge * (m - 9 * k3 - 6 * k1 + 8 * k2 - 5 * k4 - 4.2 * k5);
    point.z -= edge * (0.27 * m + 2.1 * k2 - 2 * k1 - 8.3 * 0.16 * k6);
}

void addLowEnd(Vec3& point, double x, double n) {
    // A ridge that runs aslant: its middle lies at x = 136 on station 75 and at about 183 on
    // station 0. The second term hollows the strip 64 further in.
    const double q = x - (136 + 0.63 * (75 - n));
    point.y += ramp(n, 27, 46) * ramp(n, 156, -66) *
               (18 * gaussian(q / 42) - 6.5 * gaussian((q + 64) / 49) -
                7.5 * gaussian((0.089 * (x - 125) + n - 91) / 27) * ramp(x, 17, 108) * ramp(x, 294, -101));
    // Reads the z that the jaw may already have moved. The next line draws far negative z back
    // towards 0, by about 3.3 percent where both ramps are full.
    const double z = point.z;
    point.z += 0.071 * 0.466 * std::max(-z, 0.0) * ramp(-z, 250, 2170) * ramp(n, 105, -105);
}

void addFlanks(Vec3& point, double x, double n) {
    const double a1 = gaussian((x - 215) / 70, (0.071 * (x - 215) + n - 307) / 17);
    const double a2 = gaussian((x - 188) / 56, (n - 243) / 33);
    const double a3 = gaussian((x - 195) / 111, (n - 146) / 46);
    const double a4 = gaussian((x - 162) / 105, (n - 121 - 0.19 * (x - 153)) / 24);
    const double a5 = gaussian((x - 142) / 87, (n - 87 - 0.146 * (x - 132)) / 26);
    const double a6 = gaussian((x - 152 - 0.416 * (n - 71)) / 45, (n - 59) / 42);
    const double f = ramp(n, 10, 27) * ramp(n, 218, -33) * smoothstep01(x / 61);
    const double r = ramp(n, 503, -99) * ramp(n, 39, 103) * ramp(x, 388, -132) * ramp(x, 124, 169);
    point.x += f * (3.7 * a4 - 5.6 * a5) - 6.4 * a3;  // starts from what the lid has left
    point.z += f * (7.4 * a5 - 5.9 * a4 + 4.71 * a6) + 4.1 * a3;
    point.y += f * (9 * a4 - 8.7 * a5 + 12.6 * a6) + 14 * a1 - 8 * a2 - 1.8 * a3 - 16.1 * r +
               4.6 * gaussian(x / 97, (n - 216) / 29) - 11 * gaussian((x - 233) / 54, (n - 349) / 16);
}

// Several reliefs may meet in one point: station 300 with x = 100 gets brow, lid and flanks. The
// order counts, because addLid assigns point.x instead of adding to it, so whatever moves x has to
// follow it, as addFlanks does.
void addFanTableRelief(Vec3& point, double n, double side) {
    const double x = point.x;
    if (x < 149 && 243 <= n && n <= 395) addBrow(point, x, n);
    if (293 <= n && n <= 451 && 19 < x && x < 299) addLid(point, x, n, side);
    if (153 <= n && n <= 280 && x < 218) addJaw(point, x, n, side);
    if (n < 180) addLowEnd(point, x, n);
    addFlanks(point, x, n);
}

// A knot of rock on the flank, `d` rows from the axis.
double knotPush(Vec3 point, double n, double d) {
    // `w` and `a` are height and z measured from the knot's middle, and `b` is a skewed distance
    // from it. Gaussians of `b` therefore make rings: raised at 0.54 and 0.891, sunk at 1.21. The
    // ramps beside the two raised ones leave part of each ring open.
    const double w = (point.y - 751) / 61, a = (point.z - 123 + 17 * w) / 95;
    const double b =
        std::sqrt((0.14 * a + w) * (0.14 * a + w) + (0.062 * w + a) * (0.062 * w + a)) + 0.05 * w * a;
    double knot = 19.7 * gaussian((b - 0.891) / 0.199) * ramp(a - 0.941 * w, -1.29, 0.75);
    knot += 14 * gaussian((b - 0.54) / 0.135) * ramp(a - 0.64 * w, -0.49, 0.7);
    knot += 20 * gaussian((a + 0.76) / 0.47, (w + 0.663) / 0.421);
    knot -= 12 * gaussian((a + 0.18) / 0.32, (w + 0.11) / 0.51);
    knot += 12 * gaussian((a + 0.54 - 0.34 * w) / 0.149, (w - 0.21) / 0.38);
    knot -= 5.1 * gaussian((b - 1.21) / 0.178);
    return ramp(d, 118, 25) * ramp(d, 182, -19) * ramp(n, 211, 60) * ramp(n, 445, -57) * knot;
}

}  // namespace

FanTableSpine fanTableSpineSamples(int station) {
    FanTableSpine spine{station, {}};
    for (std::size_t k = 0; k < spine.points.size(); ++k) {
        spine.points[k] = keyedPath(
            station, FanTableKeys.size(), [](std::size_t i) { return FanTableKeys[i].station; },
            [k](std::size_t i) { return FanTableKeys[i].points[k]; });
    }
    return spine;
}

// `across` is a distance, so callers drop its sign first. The spine needs a point for each of the
// seven SectionKeys.
Vec3 fanTableSpinePoint(double across, const FanTableSpine& spine) {
    return keyedPath(
        across, SectionKeys.size(), [](std::size_t i) { return SectionKeys[i]; },
        [&](std::size_t i) { return spine.points[i]; });
}

// The lid's station depends on x, and x on the station, so the two are solved in turn from a start
// near the line. The spine's x is also what addLid receives, since the reliefs read x as it was
// before them. Stations are rounded for the spine alone; the result keeps its fraction.
double fanTableLidColumn(int across) {
    const double side = across < 0 ? -1 : 1;
    double station = 366;
    for (int round = 0; round < 4; ++round) {
        const FanTableSpine spine = fanTableSpineSamples(static_cast<int>(std::round(station)));
        station = fanTableLidCurve(fanTableSpinePoint(std::abs(across), spine).x, side);
    }
    return station;
}

Vec3 fanTableVertex(const FanTableSpine& spine, int across) {
    const double n = spine.station, d = std::abs(across), side = across < 0 ? -1 : 1;
    const double edge = ramp(n, 0, 19) * ramp(n, 576, -32) * ramp(d, 240, -26);
    const double outer = std::max((d - 166) / 74, 0.0);  // beyond the section's last point
    Vec3 p = fanTableSpinePoint(d, spine);
    if (d > 166) {
        p.x += (640 - p.x) * outer;
    } else {
        if (d < 34) {
            // Zero at rows 0 and 34 and at most 4/27 between, near row 11. The section points
            // themselves stay put, while the slope changes at the axis, where the mirrored halves
            // meet.
            const double v = (1 - d / 34) * (1 - d / 34) * d / 34;
            p.y += (spine.points[0].y - spine.points[1].y) * v;
            p.z += (spine.points[0].z - spine.points[1].z) * v;
        }
        addFanTableRelief(p, n, side);
    }
    // Stands after the branch because the knot's rows lie on both sides of 166, and before the
    // mirroring, so that it pushes outward on both sides.
    if (113 < d && d < 183 && 206 <= n && n <= 445) p.x += knotPush(p, n, d);
    p.x *= side;

    const double flatX = LatticePitch * across, flatZ = LatticePitch * (n - 288);
    const double shaped = (1 - 0.47 * outer) * edge;
    // Where `shaped` is 0 the vertex sits on the regular lattice. At full `edge` the outermost
    // rows keep 53 percent of their shape.
    p.z = flatZ + shaped * (p.z - flatZ);
    p.x = flatX + shaped * (p.x - flatX);

    // The table leans.
    const double lean = ramp(n, 35, 132) * ramp(n, 508, -73) * ramp(d, 203, -49);
    const double y = p.y;
    p.x += 0.063 * lean * (y - 729);
    // Needs the x just shifted and the y from before. With lean 1, x = z = 0 and y = 829, x
    // becomes 6.3 and y about 864.8; taking off 0.031 * 100 leaves about half of the shift to
    // count here.
    p.y = y + lean * (36 + 0.036 * p.z - 0.063 * (p.x - 0.031 * (y - 729)));
    p.z += 0.041 * lean * p.x;

    double rock = ramp(n, 0, 37) * ramp(n, 576, -99) * ramp(d, 207, -53);
    if (rock < 1) {
        // Looks up the ground under the final x and z, mapped to world axes exactly as in
        // buildFanTable. Another mapping there would tear the rim off the terrain.
        const double ground = terrainHeightWeathered(p.z - 4352, 384 - p.x);
        if (n > 409) rock *= 1 - ramp(ground, p.y, 84) * ramp(n, 399, 154);
        p.y = ground + rock * (p.y - ground);
    }
    return p;
}

FoldBody buildFanTable() {
    constexpr int axis = FanTableForm.rows / 2;
    std::vector<FanTableSpine> spines;
    for (int station = 0; station < FanTableForm.columns; ++station) {
        spines.push_back(fanTableSpineSamples(station));
    }
    RockLattice lattice(FanTableForm);
    shapeAuthoredForm(lattice, [&](int row, int column) {
        const Vec3 p = fanTableVertex(spines[column], axis - row);
        return Vec3{p.z - 4352, p.y, 384 - p.x};
    });
    // Smoothing comes before the fracture so that it cannot soften the breaks, and creases are
    // limited after both have moved the points.
    smoothSides(lattice, [](int row, int) { return 0.789 * ramp(std::abs(row - axis), 143, 23); });
    fractureFanTable(lattice);
    limitCreases(lattice, CommonCreases);

    std::vector<double> lid(FanTableForm.rows);
    for (int row = 0; row < FanTableForm.rows; ++row) {
        const int across = axis - row;
        if (18 <= std::abs(across) && std::abs(across) <= 117) lid[row] = fanTableLidColumn(across);
    }
    return finishRockBody(std::move(lattice), [&](int row, int column) {
        const double offset = column - lid[row], d = std::abs(axis - row);
        // Nine columns are over six widths from the line, where the gaussian is practically nil.
        // Rows without a solved lid hold 0 and rely on the ramps in `d` to stay unmarked.
        if (std::abs(offset) >= 9) return 0.0;
        return 0.378 * gaussian((offset + 0.18) / 1.46) * ramp(d, 106, -18) * ramp(d, 23, 30);
    });
}
