// The Fold's cross section, carried by the massifs of the far regions, and the two crests beside it.
#include <array>
#include <memory>

#include "foundation/curve.h"
#include "foundation/shaping.h"
#include "world/terrain/fold_shape.h"
#include "world/terrain/landforms.h"

namespace {

// Turns the Fold's half profiles into a grid of heights and lays that grid over the ground as a
// ridge. The first call of regionFoldRidge builds the grid, which then stays unchanged; a point is
// mapped to a fractional row and column, read by bilinear interpolation and given further bumps
// and troughs. twinCrestRidges stands apart with two tabulated crests, but siteFlatteningBlend
// uses it while the grid is being built, so neither of them may read the grid.
constexpr int FirstRow = 14, RowCount = 468;
constexpr int SideColumns = 163, ColumnCount = 2 * SideColumns + 1;

// Heights of the Fold by row and lateral position; the middle column is its axis.
using FoldSectionGrid = std::array<std::array<float, ColumnCount>, RowCount>;

void buildFoldSectionGrid(FoldSectionGrid& grid) {
    for (int row = FirstRow; row < RowCount; ++row) {
        const FoldSectionRow section = foldSection(row);
        for (int column = -SideColumns; column <= SideColumns; ++column) {
            const double side = column < 0 ? -1 : 1, lateral = std::abs(column);
            Vec3 point = foldRimPoint(lateral, row, side, section);
            // The groove follows the rim's own x, so x is kept before the next two calls move the
            // point.
            const double rimX = point.x;
            shapeFoldFaceBand(point, row, side);
            siteFlatteningBlend(point, row, lateral, side);

            // The same curve as foldRimRow, so the two must change together. At rimX 121 the
            // groove lies at row 284.29 for side 1 and 285.11 for side -1; 3.7 rows away its 8.8 m
            // have shrunk to 3.2 m.
            const double g = (rimX - 121) / 67;
            const double q = (row - (18.1 * (g * g) + 284.7 + 7.9 * g - 0.41 * side)) / 3.7;
            const double groove = 8.8 * gaussian(q) * ramp(std::abs(g), 1.02, -0.46);
            grid[static_cast<std::size_t>(row)][static_cast<std::size_t>(column + SideColumns)] =
                static_cast<float>(point.y - groove);
        }
    }
}

const FoldSectionGrid& foldSectionGrid() {
    // About 612 kB, hence the heap. A local static is built once even if several threads arrive
    // together, but a build that called back into this function would be undefined.
    static const std::unique_ptr<const FoldSectionGrid> grid = [] {
        auto built = std::make_unique<FoldSectionGrid>();
        buildFoldSectionGrid(*built);
        return built;
    }();
    return *grid;
}

double foldSectionHeight(double row, double column) {
    const FoldSectionGrid& grid = foldSectionGrid();
    // Row and column must not be negative. The cap leaves the last line a neighbour: row 467 reads
    // rows 466 and 467, with the whole weight on the latter.
    const double r = std::min(std::floor(row), RowCount - 2.0);
    const double c = std::min(std::floor(column), ColumnCount - 2.0);
    const auto ir = static_cast<std::size_t>(r), ic = static_cast<std::size_t>(c);
    const double near = blend(grid[ir][ic], grid[ir][ic + 1], column - c);
    const double far = blend(grid[ir + 1][ic], grid[ir + 1][ic + 1], column - c);
    return blend(near, far, row - r);
}

// The ends match rows 14 and 467. In the table below, 396 m is already the outermost column, and
// what lies beyond is clamped to it.
constexpr CurvePoint RowByAlong[] = {
    {-766, 14},  {-619, 33},  {-476, 56},  {-391, 80}, {-359, 97}, {-331, 114}, {-287, 132}, {-247, 149},
    {-205, 165}, {-162, 180}, {-123, 196}, {-95, 214}, {-67, 234}, {-46, 247},  {-22, 257},  {49, 291},
    {115, 327},  {174, 358},  {222, 380},  {292, 406}, {382, 436}, {492, 467}};
constexpr CurvePoint ColumnByAcross[] = {{0, 0},     {57, 25},   {111, 50},  {169, 76},  {224, 99},
                                         {272, 120}, {310, 137}, {349, 151}, {396, 163}, {551, 208}};

// Round knobs that tell the High massifs from the Low ones.
double ridgeKnobs(bool high, double t, double f, double a) {
    // k1 and k2 sit on the axis; the others take f and so stand on both flanks. k2 lowers either
    // kind, while the rest change sign with the kind: at t = 0, a = -53 High gains about 9 m and
    // Low loses about 8 m.
    const double k1 = gaussian(t / 57, (a + 53) / 44);
    const double k2 = gaussian(t / 123, (a + 312) / 98);
    const double k3 = gaussian((f - 118) / 113, (a - 229) / 96);
    const double k4 = gaussian((f - 198) / 73, (a + 14) / 74);
    const double k5 = gaussian((f - 85) / 77, (a + 188) / 63);
    return high ? 9 * k1 - 13 * k2 + 11 * k4 - 5 * k5 + 12 * k3
                : -8 * k1 - 20 * k2 - 8 * k4 + 9 * k5 - 13 * k3;
}

}  // namespace

double regionFoldRidge(const RegionRecord& region, double across, double along, double height) {
    const bool high = region.kind == High;
    const double t = across, a = along, side = t < 0 ? -1 : 1;
    // Narrowing enlarges f, so the shapes read by f draw closer to the axis: at a = -250, where
    // the kind is not High, 100 m counts as 114.4 m.
    const double narrowing = (high ? 0.027 : 0.126) * (ramp(a, -555, 222) * ramp(a, 30, -211));
    const double f = std::abs(t) / (1 - narrowing);

    // The flanks read earlier rows than the axis, which bends the sections: at a = -250 the axis
    // looks up -250, but f = 379 looks up -508.
    const double shifted = a - (96 * ramp(f, 229, 150) * ramp(a, -617, 307) * ramp(a, 472, -415) +
                                162 * ramp(a, -722, 446) * ramp(a, 309, -511) * ramp(f, 18, 306));
    const double row = std::clamp(interpMonotone(shifted, RowByAlong), FirstRow + 0.0, RowCount - 1.0);
    const double column =
        std::clamp(SideColumns + side * interpMonotone(f, ColumnByAcross), 0.0, ColumnCount - 1.0);
    double section = foldSectionHeight(row, column);

    // addFoldFaceRelief moves a point; here it gets an imagined one, and its push along x is
    // turned into height. The box repeats the zero ends of the four ramps, so change them together
    // or a step appears.
    if (f > 233 && f < 390 && a > -181 && a < 297) {
        constexpr double FaceX = 282, FaceParameter = 229;
        Vec3 face{FaceX, 1004 - 2.1 * (f - 307) + 0.14 * (a - 69), 1.02 * (a - 69) + 116};
        addFoldFaceRelief(face, FaceParameter, side);
        section += 1.43 * (face.x - FaceX) * ramp(f, 233, 24) * ramp(f, 390, -26) * ramp(a, -181, 56) *
                   ramp(a, 297, -65);
    }

    const double b1 = a + 329 - 0.00198 * (f * f);
    section += (14 * gaussian((b1 - 43) / 55) - 29 * gaussian((b1 + 53) / 61)) * ramp(f, 381, -107) *
               ramp(f, 44, 178) * ramp(a, -28, -89);
    const double s = f - ((a + 212) * 0.24 + 229);
    section += (27 * gaussian(s / 53) - 54 * gaussian((s - 93) / 65)) * ramp(a, 113, -152) *
               ramp(a, -480, 110) * ramp(f, 441, -137);

    const double tilt = ((0.72 * region.skew - 0.081 * region.side) * t + (high ? 0.077 : 0.064) * a + 33) *
                        ramp(f, 427, -175) * ramp(a, -744, 340) * ramp(a, 481, -266);
    // The last term sets in at f = 374, shortly before the columns run out at 396 m, and lets the
    // flank fall on where the grid alone would stay level.
    const double ridge = (32 * gaussian((f - 156) / 83) - 37 * gaussian((f - 273) / 76)) *
                             ramp(a, -217, -114) * ramp(a, -777, 263) +
                         tilt + section + ridgeKnobs(high, t, f, a) - 1.73 * std::max(f - 374, 0.0);
    return blend(height, ridge, ramp(a, -766, 198) * ramp(f, 574, -243) * ramp(a, 492, -210));
}

double twinCrestRidges(double across, double along, double height) {
    if (along < -1350 || along > 157 || across < 40 || across > 949) return height;

    static constexpr CurvePoint lineA[] = {{-1342, 28}, {-1030, 72}, {-815, 129}, {-606, 194}, {-435, 222},
                                           {-284, 240}, {-121, 268}, {46, 293},   {157, 307}};
    static constexpr CurvePoint crestA[] = {{-1342, 957}, {-1089, 973}, {-892, 962}, {-736, 927}, {-564, 896},
                                            {-419, 886},  {-210, 896},  {-86, 907},  {108, 930}};
    static constexpr CurvePoint lineB[] = {{-1342, 647}, {-1051, 536}, {-832, 426}, {-602, 371}, {-397, 326},
                                           {-184, 292},  {-54, 303},   {70, 335},   {157, 349}};
    static constexpr CurvePoint crestB[] = {{-1342, 837}, {-1014, 843}, {-819, 802}, {-627, 733},
                                            {-421, 719},  {-122, 748},  {81, 791},   {159, 831}};

    // A crest that is rounded within `roundness` metres of its line and falls evenly beyond.
    const auto ridge = [&](std::span<const CurvePoint> line, std::span<const CurvePoint> crest, double fall,
                           double roundness) {
        // The drop is zero on the line itself: with fall 0.91 and roundness 68, a point 68 m away
        // lies 25.6 m lower, where an even slope would give 61.9 m.
        const double distance = across - interpMonotone(along, line);
        return interpMonotone(along, crest) -
               fall * (std::sqrt(distance * distance + roundness * roundness) - roundness);
    };
    const double ridges = smax(ridge(lineB, crestB, 0.91, 68), ridge(lineA, crestA, 1.39, 41), 46);
    return blend(
        height, smax(height, ridges, 71),
        ramp(along, 153, -239) * ramp(along, -1346, 306) * ramp(across, 40, 84) * ramp(across, 948, -275));
}

void siteFlatteningBlend(Vec3& point, double row, double lateral, double side) {
    if (row > 155 || row < 11) return;
    const auto [x, y, z] = point;
    point.y =
        blend(y, twinCrestRidges(x, z, y), ramp(x, 42, 73) * ramp(row, 155, -94) * ramp(lateral, 175, -41));
    if (row >= 88 || lateral >= 159) return;

    // A notch that swings outwards with the rows.
    static constexpr CurvePoint notchByRow[] = {{9, 35},  {18, 43},  {27, 52},  {36, 64},  {44, 75},
                                                {52, 89}, {60, 102}, {70, 122}, {82, 135}, {92, 141}};
    // Counted in columns from the axis. The two sides drift up to 3.8 columns apart: row 70 gives
    // 123.9 and 120.1.
    const double notch = interpMonotone(row, notchByRow) + 1.9 * side * ramp(row, 26, 38);
    const double g = (lateral - notch) / (3 * ramp(row, 38, -16) + 3.1 * side + 21);
    const double middle = gaussian(g), inner = gaussian((g + 1.48) / 0.93),
                 outer = gaussian((g - 1.43) / 1.31);
    const double rim = gaussian((g - 0.81) / 0.55);

    // offAxis is zero on the axis, so the terms that differ by side vanish there and the two
    // halves meet.
    const double offAxis = smoothstep01(lateral / 23), deep = ramp(row, 28, 45);
    const double weight = ramp(row, 88, -28) * ramp(row, 11, 21) * ramp(lateral, 159, -27);
    // Before weighting, the middle band is raised by 42 m up to row 28 and by 25 m from row 73 on,
    // between two shallower troughs.
    const double lift =
        26 * gaussian(x / 52, (z + 445) / 177) +
        offAxis * (10 * rim * ramp(row, 58, -34) + (42 - 17 * deep) * middle - 9 * inner - 10 * outer);
    point.y += (lift - 7 * gaussian((lateral - 37) / 18, (row - 51) / 20)) * weight;
    point.x += ((7.8 * deep + 3.8) * middle - 3.6 * inner + 2.4 * outer) * offAxis * weight;
    point.z -= offAxis * weight * (2.9 * deep + 3.2) * middle;
}
