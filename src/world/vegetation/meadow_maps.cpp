#include "world/vegetation/meadow_maps.h"

#include <cmath>

#include "foundation/noise.h"
#include "foundation/parallel.h"
#include "foundation/periodic_noise.h"
#include "foundation/shaping.h"

namespace {

constexpr int Side = 1024, Tussocks = 32, Stands = 8;
constexpr int Cell = Side / Tussocks, StandHeight = Side / Stands;

// Random numbers of one tussock or stand.
struct Lots {
    std::uint64_t next;

    double unit() { return hashToUnit(next++); }
    double between(double from, double to) { return from + (to - from) * unit(); }
};
Lots lotsOf(int index) { return {0x6EAD0000 + (static_cast<std::uint64_t>(index) << 12)}; }

std::size_t texelAt(int column, int row) {
    return static_cast<std::size_t>(wrapIndex(row, Side) * Side + wrapIndex(column, Side));
}

// ---- The lawn from above

struct LawnTexel {
    float height = 0, tone = 0;
};

// A blade from above: where it leaves the others, which way it goes there and how far it turns until its tip.
struct FallenBlade {
    double x, z, way, bend, length, tone;
};

// Lays a blade over those that are lower. Paints the rows from `first` to before `end`.
void layBlade(std::vector<LawnTexel>& lawn, FallenBlade blade, int first, int end, auto heightAt) {
    const int steps = static_cast<int>(blade.length);
    for (int k = 0; k < steps; ++k) {
        const double along = static_cast<double>(k) / steps, way = blade.way + blade.bend * along;
        const double u = std::cos(way), v = std::sin(way);
        blade.x += u;
        blade.z += v;
        const auto height = static_cast<float>(heightAt(blade.x, blade.z));
        const auto tone = static_cast<float>(blade.tone * (0.6 + 0.4 * along));
        for (int side = 0; side < (along < 0.75 ? 2 : 1); ++side) {
            const int row = static_cast<int>(std::floor(blade.z + side * u));
            if (row < first || row >= end) continue;
            LawnTexel& texel = lawn[texelAt(static_cast<int>(std::floor(blade.x - side * v)), row)];
            if (height > texel.height) texel = {height, tone};
        }
    }
}

// Blades lean out of a tussock, most of them to one side; it is high in its middle and low at its rim. Around
// it grows short grass.
void paintTussock(std::vector<LawnTexel>& lawn, int column, int row, int first, int end) {
    Lots lots = lotsOf(wrapIndex(row, Tussocks) * Tussocks + column);
    for (int i = 0; i < 90; ++i) {
        FallenBlade blade{};
        blade.x = Cell * (column + lots.unit());
        blade.z = Cell * (row + lots.unit());
        blade.way = lots.between(0, 2 * Pi);
        blade.bend = lots.between(-1, 1);
        blade.length = lots.between(5, 11);
        blade.tone = lots.between(0.3, 0.75);
        const double height = lots.between(0.04, 0.26);
        layBlade(lawn, blade, first, end, [&](double, double) { return height; });
    }
    const double x = Cell * (column + lots.between(0.05, 0.95)), z = Cell * (row + lots.between(0.05, 0.95));
    const double size = lots.unit(), radius = Cell * (0.5 + 0.6 * size), high = 0.5 + 0.5 * size;
    const double own = lots.between(0.7, 1.1), leanWay = lots.between(0, 2 * Pi), lean = 0.35 * radius;
    const int blades = 50 + static_cast<int>(130 * size);
    for (int i = 0; i < blades; ++i) {
        const double angle = lots.between(0, 2 * Pi), from = radius * 0.75 * lots.unit();
        FallenBlade blade{};
        blade.x = x + from * std::cos(angle) - lean * std::cos(leanWay);
        blade.z = z + from * std::sin(angle) - lean * std::sin(leanWay);
        blade.way =
            std::atan2(std::sin(angle) + 0.9 * std::sin(leanWay), std::cos(angle) + 0.9 * std::cos(leanWay)) +
            lots.between(-0.5, 0.5);
        blade.bend = lots.between(-0.9, 0.9);
        blade.length = radius * lots.between(0.35, 0.75);
        blade.tone = own * lots.between(0.45, 1);
        const double lift = lots.between(-0.12, 0.12);
        layBlade(lawn, blade, first, end, [&](double u, double v) {
            const double away2 = ((u - x) * (u - x) + (v - z) * (v - z)) / (radius * radius);
            return high * (1 - 0.7 * away2) + lift;
        });
    }
}

std::vector<std::uint8_t> paintLawn() {
    std::vector<LawnTexel> lawn(Side * Side);
    inParallel(Tussocks, [&](int firstRow, int lastRow) {
        for (int row = firstRow - 2; row <= lastRow + 1; ++row)
            for (int column = 0; column < Tussocks; ++column)
                paintTussock(lawn, column, row, firstRow * Cell, lastRow * Cell);
    });
    std::vector<std::uint8_t> picture(4 * Side * Side);
    inParallel(Side, [&](int first, int last) {
        constexpr int Reach = 5;  // texels to each side whose heights make the slope
        for (int row = first; row < last; ++row)
            for (int column = 0; column < Side; ++column) {
                double acrossX = 0, acrossZ = 0;
                for (int i = -Reach; i <= Reach; ++i)
                    for (int k = 1; k <= Reach; k += 2) {
                        acrossX += lawn[texelAt(column - k, row + i)].height -
                                   lawn[texelAt(column + k, row + i)].height;
                        acrossZ += lawn[texelAt(column + i, row - k)].height -
                                   lawn[texelAt(column + i, row + k)].height;
                    }
                const LawnTexel& texel = lawn[texelAt(column, row)];
                std::uint8_t* bytes = &picture[4 * texelAt(column, row)];
                bytes[0] = unitToByte(texel.height);
                bytes[1] = unitToByte(texel.tone);
                bytes[2] = unitToByte(0.5 + acrossX / 60);
                bytes[3] = unitToByte(0.5 + acrossZ / 60);
            }
    });
    return picture;
}

// ---- Stands from the side

// Blades in tufts, from the hindmost to the foremost: those in front are lighter.
void paintStand(std::vector<std::uint8_t>& picture, int stand) {
    Lots lots = lotsOf(Tussocks * Tussocks + stand);
    constexpr int Tufts = 44, Blades = 9;
    for (int tuft = 0; tuft < Tufts; ++tuft) {
        const double middle = Side * std::fmod(0.618034 * tuft + 0.04 * lots.unit(), 1),
                     spread = lots.between(8, 30), own = lots.between(0.55, 1);
        const double front = static_cast<double>(tuft) / Tufts, dryTuft = lots.unit();
        for (int i = 0; i < Blades; ++i) {
            const double aside = lots.between(-1, 1), height = StandHeight * own * lots.between(0.45, 0.97);
            const double lean = 0.5 * aside + lots.between(-0.35, 0.35), wide = lots.between(1.6, 3.2);
            const double tone = (0.55 + 0.45 * front) * lots.between(0.6, 1);
            const double dry = clamp01(0.6 * dryTuft + 0.6 * lots.unit() - 0.1);
            for (int row = 0; row < static_cast<int>(height); ++row) {
                const double up = row / height;
                const double x = middle + spread * aside + lean * height * up * up;
                const double half = wide * (1 - up * up) + 0.4;
                for (int column = static_cast<int>(std::floor(x - half)); column <= x + half; ++column) {
                    const double across = (column + 0.5 - x) / half;
                    if (std::abs(across) > 1) continue;
                    std::uint8_t* texel = &picture[4 * texelAt(column, stand * StandHeight + row)];
                    texel[0] = unitToByte(tone * (0.82 + 0.18 * across) * (0.75 + 0.25 * up));
                    texel[1] = unitToByte(dry);
                    texel[3] = 255;
                }
            }
        }
    }
}

std::vector<std::uint8_t> paintStands() {
    std::vector<std::uint8_t> picture(4 * Side * Side);
    inParallel(Stands, [&](int first, int last) {
        for (int stand = first; stand < last; ++stand) paintStand(picture, stand);
    });
    return picture;
}

}  // namespace

PaintedTexture paintMeadowMaps() {
    const TextureShape shape{.width = Side, .height = Side};
    PaintedTexture maps = withMips(shape, paintLawn());
    const PaintedTexture stands = withMips(shape, paintStands());
    maps.bytes.insert(maps.bytes.end(), stands.bytes.begin(), stands.bytes.end());
    maps.shape.layers = 2;
    maps.shape.kind = TextureKind::Array;
    return maps;
}
