#include "world/vegetation/far_woods.h"

#include <cmath>

#include "foundation/noise.h"
#include "foundation/parallel.h"
#include "foundation/periodic_noise.h"
#include "foundation/shaping.h"

namespace {

constexpr int CrownSide = 512, Cells = 30;  // texels; one crown a cell
constexpr double Beside = 1.8;              // radii around a crown that know of it
constexpr int WoodSide = 2048;
constexpr double WoodPitch = 16;  // metres

// A random number of its own for each lattice point; not the world's, crowns are the same everywhere.
double lot(int i, int k, std::uint64_t salt) {
    return hashToUnit(0x5EED0C20 + (static_cast<std::uint64_t>(1024 * k + i) << 4) + salt);
}

struct Crown {
    double x, z, radius, rank;  // cells

    Crown(int i, int k) {
        const int u = wrapIndex(i, Cells), v = wrapIndex(k, Cells);
        x = i + 0.19 + 0.62 * lot(u, v, 1);
        z = k + 0.19 + 0.62 * lot(u, v, 2);
        rank = lot(u, v, 3);
        radius = 0.36 + 0.18 * (1 - rank) + 0.12 * lot(u, v, 4);  // the first to stand are the largest
    }
};

// What covers a point of the picture: of all crowns above it the one that is the first to stand, or else the
// nearest beside it.
struct Cover {
    double away = Beside;  // radii from the middle of the crown
    double x = 0, z = 0;   // the way from there, radii
    double radius = 0, rank = 1;
};

Cover coverAt(double x, double z) {
    Cover cover;
    const int column = static_cast<int>(std::floor(x)), row = static_cast<int>(std::floor(z));
    for (int k = row - 1; k <= row + 1; ++k)
        for (int i = column - 1; i <= column + 1; ++i) {
            const Crown crown(i, k);
            const double dx = (x - crown.x) / crown.radius, dz = (z - crown.z) / crown.radius;
            const double away = std::hypot(dx, dz);
            const bool above = away < 1, covered = cover.away < 1;
            if (above != covered ? above : above ? crown.rank < cover.rank : away < cover.away)
                cover = {away, dx, dz, crown.radius, crown.rank};
        }
    return cover;
}

}  // namespace

PaintedTexture paintCrowns() {
    const PeriodicNoise2D lumpsX(4 * Cells, [](int i, int k) { return lot(i, k, 5) - 0.5; }),
        lumpsZ(4 * Cells, [](int i, int k) { return lot(i, k, 6) - 0.5; }),
        boughs(8 * Cells, [](int i, int k) { return lot(i, k, 7) - 0.5; });
    std::vector<std::uint8_t> picture(4 * CrownSide * CrownSide);
    inParallel(CrownSide, [&](int first, int last) {
        std::uint8_t* texel = &picture[static_cast<std::size_t>(4 * CrownSide * first)];
        for (int row = first; row < last; ++row)
            for (int column = 0; column < CrownSide; ++column, texel += 4) {
                const double u = (column + 0.5) / CrownSide, v = (row + 0.5) / CrownSide;
                const Cover c = coverAt(Cells * u + 0.3 * lumpsX(u, v), Cells * v + 0.3 * lumpsZ(u, v));
                const double height = c.away < 1 ? std::sqrt(1 - c.away * c.away) : 0;
                const double steep = c.away < 1 ? 1 : (Beside - c.away) / (Beside - 1) / c.away;
                texel[0] = unitToByte(height * (0.35 + c.radius) * (1 + 0.5 * boughs(u, v)));
                texel[1] = unitToByte(c.rank);
                texel[2] = unitToByte(0.5 + 0.5 * steep * c.x);
                texel[3] = unitToByte(0.5 + 0.5 * steep * c.z);
            }
    });
    return withMips({.width = CrownSide, .height = CrownSide}, std::move(picture));
}

PaintedTexture paintWoodMap() {
    const auto density = [](double x, double z) {
        return 0.5 + 0.17 * sampleValueNoise2D(x, z, 66, 26) + 0.10 * sampleValueNoise2D(x, z, 51, 335) +
               0.23 * sampleValueNoise2D(x, z, 179, 331);
    };
    std::vector<std::uint8_t> picture(WoodSide * WoodSide);
    inParallel(WoodSide, [&](int first, int last) {
        std::uint8_t* texel = &picture[static_cast<std::size_t>(WoodSide * first)];
        for (int row = first; row < last; ++row)
            for (int column = 0; column < WoodSide; ++column, ++texel)
                *texel = unitToByte(density(WoodPitch * (column + 0.5 - WoodSide / 2),
                                            WoodPitch * (row + 0.5 - WoodSide / 2)));
    });
    return withMips({.width = WoodSide, .height = WoodSide, .format = GpuFormat::R8}, std::move(picture));
}
