/*
 * Paints two repeating textures from seeded noise: a volume of vapour and a square grid of cloud
 * conditions. Each is made in two passes, where the first fills the channels that hold matter and
 * the second reads them at offset places to derive light or relief. The second pass may start only
 * when the first is complete, since it looks across the whole texture. All noise depends on
 * WorldSeed, which must therefore be set before painting.
 */
#include "world/weather/weather_fields.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "foundation/noise.h"
#include "foundation/parallel.h"
#include "foundation/periodic_noise.h"
#include "foundation/shaping.h"
#include "foundation/vector.h"
#include "world/layout/shared_numbers.h"
#include "world/weather/sky_light.h"

namespace {

double latticeValue(std::uint64_t salt, int index) {
    // The seed is added after the first mixing, so one salt gives other values in another world.
    return hashToUnit(splitMix64(salt + static_cast<std::uint64_t>(index)) + WorldSeed);
}

// Voxels

constexpr int VoxelSide = 96;

// Four bytes a voxel, with x running fastest. Called with z = VoxelSide it gives the size of the
// whole volume.
constexpr std::size_t voxelOffset(int x, int y, int z) {
    return 4 * static_cast<std::size_t>(x + VoxelSide * (y + VoxelSide * z));
}

// Value noise over the volume. The voxels lie on a grid, so each axis has only 96 different steps.
class VoxelNoise {
  public:
    VoxelNoise(int period, std::uint64_t salt) : period_(period) {
        for (int i = 0; i < VoxelSide; ++i) steps_.emplace_back(period * (i / double(VoxelSide)), period);
        for (int i = 0; i < period * period * period; ++i) values_.push_back(latticeValue(salt, i));
    }

    // Blends the eight surrounding lattice values: along x first, then y, then z.
    double operator()(int x, int y, int z) const {
        const LatticeStep &sy = steps_[std::size_t(y)], &sz = steps_[std::size_t(z)];
        return blend(
            blend(along(x, sy.line, sz.line), along(x, next(sy.line), sz.line), sy.weight),
            blend(along(x, sy.line, next(sz.line)), along(x, next(sy.line), next(sz.line)), sy.weight),
            sz.weight);
    }

  private:
    std::size_t next(std::size_t line) const { return line + 1 == period_ ? 0 : line + 1; }

    double along(int x, std::size_t j, std::size_t k) const {
        const LatticeStep& s = steps_[std::size_t(x)];
        // Values lie with x fastest, then y, then z, so one row holds all neighbours along x.
        const double* row = &values_[(k * period_ + j) * period_];
        return blend(row[s.line], row[next(s.line)], s.weight);
    }

    std::size_t period_;
    std::vector<LatticeStep> steps_;
    std::vector<double> values_;
};

// Billows: round swellings about one point in each of 11 x 11 x 11 cells.
class Billows {
  public:
    static constexpr int Cells = 11;

    Billows() {
        for (int z = 0; z < Side; ++z)
            for (int y = 0; y < Side; ++y)
                for (int x = 0; x < Side; ++x) {
                    // The array begins one cell before the volume. The key comes from the wrapped
                    // cell but the place from the unwrapped one, so border cells hold exact copies
                    // of the points 11 cells away.
                    const int cx = x - 1, cy = y - 1, cz = z - 1;
                    const int cell = wrapIndex(cx, Cells) + Cells * wrapIndex(cy, Cells) +
                                     Cells * Cells * wrapIndex(cz, Cells);
                    const std::uint64_t key =
                        splitMix64(WorldSeed + 74431 + static_cast<std::uint64_t>(cell));
                    // Keeps the point between 0.06 and 0.94 of its cell, so that two points never
                    // coincide.
                    points_.push_back({cx + (0.06 + 0.88 * hashToUnit(key)),
                                       cy + (0.06 + 0.88 * hashToUnit(key + 1)),
                                       cz + (0.06 + 0.88 * hashToUnit(key + 2))});
                }
    }

    // p in cells, from 0 to just above 11
    double operator()(Vec3 p) const {
        // Stored index x stands for cell x - 1, so the loops from x to x + 2 cover the cell of p
        // and its neighbours. Each coordinate must be at least 0 and below 12, or the index leaves
        // the array.
        const int x = static_cast<int>(p.x), y = static_cast<int>(p.y), z = static_cast<int>(p.z);
        double nearest = 1.52;  // squared
        for (int k = z; k < z + 3; ++k)
            for (int j = y; j < y + 3; ++j)
                for (int i = x; i < x + 3; ++i) {
                    const Vec3 away = points_[std::size_t(i + Side * (j + Side * k))] - p;
                    nearest = std::min(nearest, dot(away, away));
                }
        // A billow is full up to 0.128 cells from its point and gone from 0.928 on. Points outside
        // the 27 cells searched are at least 1 cell away, so none that matters is missed. The
        // starting value of 1.52 also ends at 0.
        return clamp01(1.16 - 1.25 * std::sqrt(nearest));
    }

  private:
    static constexpr int Side = Cells + 3;  // repeats one cell below and two above
    std::vector<Vec3> points_;
};

void paintVapour(PaintedTexture& voxels) {
    const VoxelNoise fives(5, 2187), tens(10, 5447), twenties(20, 77831), forties(40, 78018);
    const Billows billows;
    // Tasks share the noises read-only and each writes its own slices of z.
    inParallel(VoxelSide, [&](int first, int last) {
        for (int z = first; z < last; ++z)
            for (int y = 0; y < VoxelSide; ++y)
                for (int x = 0; x < VoxelSide; ++x) {
                    const double u = x / double(VoxelSide), v = y / double(VoxelSide),
                                 w = z / double(VoxelSide);
                    const double five = fives(x, y, z), ten = tens(x, y, z);
                    const double twenty = twenties(x, y, z), forty = forties(x, y, z);
                    // Noise bends the place where billows are looked up. The shifts are never
                    // negative and at most 0.061 of the side, so coordinates stay below 11.6,
                    // within what Billows accepts.
                    const double billow = billows(
                        Billows::Cells * Vec3{u + 0.056 * ten, v + 0.061 * twenty, w + 0.057 * forty});
                    const double density =
                        0.208 * ten + 0.53 * five + 0.139 * twenty + 0.072 * forty + 0.31 * billow - 0.135;
                    std::uint8_t* texel = &voxels.bytes[voxelOffset(x, y, z)];
                    // Stretches the contrast around the middle: 0.5 stays, 0.7 becomes 0.766.
                    texel[0] = unitToByte((density - 0.5) * 1.33 + 0.5);
                    texel[1] = unitToByte(billow);
                    // The weights add up to 1. Channel 2 is left for shadeVapour().
                    texel[3] = unitToByte(0.46 * ten + 0.35 * twenty + 0.19 * forty);
                }
    });
}

// Vapour that lies towards the light of noon takes light away. Clouds find their light themselves: this is
// for whoever looks at the voxels.
void shadeVapour(PaintedTexture& voxels) {
    const Vec3 light = normalize3(NoonLight);
    struct Probe {
        int x, y, z;
        double weight;
    } probes[3];
    // Distances are in voxels. Rounded to whole voxels, the probes lie at (0, 2, 2), (-1, 4, 5)
    // and (-1, 7, 8).
    const double distances[] = {2.6, 6.3, 10.5}, weights[] = {0.57, 0.28, 0.15};
    for (int i = 0; i < 3; ++i) {
        const Vec3 step = distances[i] * light;
        probes[i] = {int(std::lround(step.x)), int(std::lround(step.y)), int(std::lround(step.z)),
                     weights[i]};
    }
    // Reads only channel 0 and writes only channel 2, so tasks may probe each other's slices.
    inParallel(VoxelSide, [&](int first, int last) {
        for (int z = first; z < last; ++z)
            for (int y = 0; y < VoxelSide; ++y)
                for (int x = 0; x < VoxelSide; ++x) {
                    std::uint8_t* texel = &voxels.bytes[voxelOffset(x, y, z)];
                    // The probe weights add up to 1, so even vapour leaves 0 and is stored as 0.5.
                    // Denser vapour towards the light makes it darker.
                    double lit = texel[0] / 255.0;
                    for (const Probe& probe : probes)
                        lit -= probe.weight * (voxels.bytes[voxelOffset(wrapIndex(x + probe.x, VoxelSide),
                                                                        wrapIndex(y + probe.y, VoxelSide),
                                                                        wrapIndex(z + probe.z, VoxelSide))] /
                                               255.0);
                    texel[2] = unitToByte(lit * 1.7 + 0.5);
                }
    });
}

// Grid

constexpr int GridSide = WeatherGridSide;

// The mask wraps indices on both sides, -1 becoming the last column. It works only while GridSide
// is a power of two.
constexpr std::size_t gridOffset(int column, int row) {
    return 4 * static_cast<std::size_t>((column & (GridSide - 1)) + GridSide * (row & (GridSide - 1)));
}

PeriodicNoise2D gridNoise(int period, std::uint64_t salt) {
    return {period, [=](int i, int k) { return latticeValue(salt, i + period * k); }};
}

void paintConditions(PaintedTexture& grid) {
    const PeriodicNoise2D fronts = gridNoise(32, 7118), banks = gridNoise(61, 7119),
                          clouds = gridNoise(125, 7120), puffs = gridNoise(207, 7121);
    inParallel(GridSide, [&](int first, int last) {
        for (int row = first; row < last; ++row)
            for (int column = 0; column < GridSide; ++column) {
                // Each octave bends the next; the third is turned, the fourth runs across.
                const double a = (column + 0.5) / GridSide, b = (row + 0.5) / GridSide;
                const double c = fronts(a, b) - 0.5;
                const double d = banks(a - 0.001 * c, b + 0.004 * c) - 0.5;
                const double e = clouds(b + 0.005 * d, a + 0.008 * c) - 0.5;
                // a + b and a - b change by whole sides when column or row goes once around, so
                // this octave still closes at the borders.
                const double f = puffs(a + b + 0.003 * e, a - b + 0.003 * d) - 0.5;
                // The weights add up to 1, which keeps `g` within half a unit of 0.
                const double g = 0.44 * d + 0.26 * c + 0.219 * e + 0.081 * f;
                std::uint8_t* texel = &grid.bytes[gridOffset(column, row)];
                // No cover up to -0.263, full cover from 0.125 on.
                texel[0] = unitToByte(ramp(g, -0.263, 0.388));
                // A height around 811, stored as its share of the way from 544 to 1112. With all
                // octaves at 0 it is 267 / 568 = 0.47.
                texel[1] = unitToByte((235 * c + 811 + 211 * d + 114 * e + 48 * f - 544) / 568);
                texel[2] = unitToByte(0.91 * g + 0.5 + 0.32 * e - 0.54 * f);
            }
    });
}

void shadeConditions(PaintedTexture& grid) {
    // How much a place stands out: mostly the height of its clouds, partly their cover, scaled to
    // 0..1.
    const auto weight = [&](int column, int row) {
        const std::uint8_t* texel = &grid.bytes[gridOffset(column, row)];
        return (0.63 * texel[1] + 0.37 * texel[0]) / 255;
    };
    // Compares each place with three further along the rows. Their weights add up to 1, so level
    // conditions give 0.5, and higher or thicker cloud there gives less. Only channel 3 is
    // written, which weight() never reads.
    inParallel(GridSide, [&](int first, int last) {
        for (int row = first; row < last; ++row)
            for (int column = 0; column < GridSide; ++column)
                grid.bytes[gridOffset(column, row) + 3] = unitToByte(
                    weight(column, row) - 0.41 * weight(column, row + 3) -
                    0.38 * weight(column - 1, row + 6) - 0.21 * weight(column - 1, row + 11) + 0.5);
    });
}

}  // namespace

PaintedTexture seedWeatherVoxels() {
    PaintedTexture voxels{
        {.width = VoxelSide, .height = VoxelSide, .depth = VoxelSide, .kind = TextureKind::Volume},
        std::vector<std::uint8_t>(voxelOffset(0, 0, VoxelSide))};
    // Shading needs the finished density of every voxel, so it comes second.
    paintVapour(voxels);
    shadeVapour(voxels);
    return voxels;
}

PaintedTexture fillWeatherGrid() {
    PaintedTexture grid{{.width = GridSide, .height = GridSide},
                        std::vector<std::uint8_t>(4u * GridSide * GridSide)};
    // Fills the three channels, two of which shadeConditions() then compares.
    paintConditions(grid);
    shadeConditions(grid);
    return grid;
}
