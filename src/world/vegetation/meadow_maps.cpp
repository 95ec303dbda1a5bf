/*
 * Paints two tiling pictures of grass and joins them as the layers of one array texture. For the
 * lawn, blades are laid into a buffer of heights where the highest wins, and a second pass turns
 * that buffer into bytes and slopes. The stands are painted straight into bytes, from back to
 * front, so there the last blade wins. Random numbers come from the index of a tussock or stand,
 * so they don't depend on how the work is split between cores. Parallel parts write to separate
 * rows and need no locks.
 */
#include "world/vegetation/meadow_maps.h"

#include <cmath>

#include "foundation/noise.h"
#include "foundation/parallel.h"
#include "foundation/periodic_noise.h"
#include "foundation/shaping.h"

namespace {

constexpr int Side = 1024, Tussocks = 32, Stands = 8;
// A tussock's cell is 32 texels wide and a stand 128 rows high. Both divisions must come out even,
// or the pictures no longer tile.
constexpr int Cell = Side / Tussocks, StandHeight = Side / Stands;

// Random numbers of one tussock or stand.
struct Lots {
    // Counts up with each draw, so one draw more or less changes all that follow for the same
    // tussock or stand.
    std::uint64_t next;

    double unit() { return hashToUnit(next++); }
    double between(double from, double to) { return from + (to - from) * unit(); }
};
// Leaves 4096 numbers to each index. A tussock draws fewer than 1300 and a stand 2552, so
// neighbours share none.
Lots lotsOf(int index) { return {0x6EAD0000 + (static_cast<std::uint64_t>(index) << 12)}; }

// Wrapping both ways is what makes blades, and the slopes measured later, run on across the
// picture's edges.
std::size_t texelAt(int column, int row) {
    return static_cast<std::size_t>(wrapIndex(row, Side) * Side + wrapIndex(column, Side));
}

// ---- The lawn from above

struct LawnTexel {
    // A blade shows only where it is higher than this ground.
    float height = 0.15f, tone = 0.35f;  // of the ground between the blades
};

// A blade from above: its foot, the way it falls, how far it turns until its tip, and how high it arches.
struct FallenBlade {
    double x, z, way, bend, length, height, tone;
};

// Lays a blade over those that are lower. Paints the rows from `first` to before `end`.
void layBlade(std::vector<LawnTexel>& lawn, const FallenBlade& blade, int first, int end) {
    // Counts whole texel steps. Both callers pass lengths of at least 6, so there is no division
    // by zero.
    const double steps = std::floor(blade.length), turn = blade.bend / steps;
    const double reach = 1.1 * steps + 2;  // blades that turn grow, and they are two texels wide
    if (blade.z + reach < first || blade.z - reach >= end) return;
    double x = blade.x, z = blade.z, u = std::cos(blade.way), v = std::sin(blade.way);
    for (double along = 0; along < 1; along += 1 / steps) {
        x += u;
        z += v;
        // Both components need the old direction, so the new u waits in `ahead` until v is done.
        const double ahead = u - turn * v;  // small turns need no sine
        v += turn * u;
        u = ahead;
        // The height is 0.71 of the blade's own at the foot, full at 0.375 of the way and 0.2 at
        // the tip.
        const double arch = 1.6 * along - 0.6, height = blade.height * (1 - 0.8 * arch * arch);
        const LawnTexel painted{static_cast<float>(height),
                                static_cast<float>(blade.tone * (0.55 + 0.45 * along))};
        for (int side = 0; side < (along < 0.7 ? 2 : 1); ++side) {
            const int row = static_cast<int>(std::floor(z + side * u));
            // Rows outside the band belong to another core and are dropped, not wrapped; paintLawn
            // repeats tussocks beyond the edge instead.
            if (row < first || row >= end) continue;
            LawnTexel& texel = lawn[texelAt(static_cast<int>(std::floor(x - side * v)), row)];
            if (height > texel.height) texel = painted;
        }
    }
}

// The wind has combed the grass: which way it lies, in turns.
double lieOf(double x, double z) {
    // Several cores may arrive here at once; the language sees to it that a local static is set up
    // just once.
    static const PeriodicNoise2D turns(6, [](int i, int k) { return hashToUnit(0x6EADF10 + 8 * k + i); });
    return 3 * turns(x / Side, z / Side);
}

// Blades fall out of a tussock in locks, like hair. Around it grows short grass.
void paintTussock(std::vector<LawnTexel>& lawn, int column, int row, int first, int end) {
    // The wrapped row gives tussock row -1 the lots of row 31, so both paint the same grass on
    // opposite edges.
    Lots lots = lotsOf(wrapIndex(row, Tussocks) * Tussocks + column);
    const auto blade = [&](double x, double z, double way, double length, double height, double tone) {
        layBlade(lawn, {x, z, way, lots.between(-0.8, 0.8), length, height, tone}, first, end);
    };
    for (int i = 0; i < 60; ++i) {
        // Lots go into named values before the call, since C++ leaves the order in which arguments
        // are evaluated open, and that order decides the picture.
        const double x = Cell * (column + lots.unit()), z = Cell * (row + lots.unit());
        const double way = lots.between(0, 2 * Pi), length = lots.between(6, 12);
        const double height = lots.between(0.2, 0.5), tone = lots.between(0.3, 0.9);
        blade(x, z, way, length, height, tone);
    }
    const double x = Cell * (column + lots.unit()), z = Cell * (row + lots.unit());
    // Squaring the lot keeps most tussocks small: a lot of 0.5 gives a size of 18.4 texels and 11
    // locks, while the range of sizes goes up to 40.
    const double lot = lots.unit(), size = Cell * (0.35 + 0.9 * lot * lot), high = 0.45 + 0.45 * lot;
    const double own = lots.between(0.55, 1.15), lie = 2 * Pi * lieOf(x, z) + lots.between(-0.5, 0.5);
    const int locks = 7 + static_cast<int>(16 * lot * lot);
    for (int i = 0; i < locks; ++i) {
        const double aside = lots.between(-1, 1), back = lots.between(-0.6, 0.4);
        const double way = lie + 1.3 * aside + lots.between(-0.3, 0.3);
        // The foot moves along the lie by `back` and across it by `aside`. As `aside` also turns
        // the lock, the locks fan out.
        const double footX = x + size * (back * std::cos(lie) - 0.5 * aside * std::sin(lie));
        const double footZ = z + size * (back * std::sin(lie) + 0.5 * aside * std::cos(lie));
        const double length = size * lots.between(0.7, 1.3), height = high * lots.between(0.6, 1.1);
        const double tone = own * lots.between(0.4, 1);
        for (int k = 0; k < 6; ++k) {
            const double spread = lots.between(-2.5, 2.5), turn = way + lots.between(-0.12, 0.12);
            // This `own` is the blade's height and hides the outer one, the brightness of the
            // tussock.
            const double bright = tone * lots.between(0.85, 1.15), own = height * lots.between(0.95, 1.05);
            blade(footX - spread * std::sin(way), footZ + spread * std::cos(way), turn, length, own, bright);
        }
    }
}

std::vector<std::uint8_t> paintLawn() {
    std::vector<LawnTexel> lawn(Side * Side);
    // Three rows are 96 texels. The largest tussock sets a foot about 34 from its middle and its
    // blade reaches 59 further, about 93 in all. Larger tussocks need a larger Reach, or blades
    // are cut off at the bands' edges.
    constexpr int Band = 4, Reach = 3;  // rows of tussocks that one core paints; how far their blades reach
    inParallel(Tussocks / Band, [&](int first, int last) {
        for (int row = Band * first - Reach; row < Band * last + Reach; ++row)
            for (int column = 0; column < Tussocks; ++column)
                paintTussock(lawn, column, row, Band * first * Cell, Band * last * Cell);
    });
    std::vector<std::uint8_t> picture(4 * Side * Side);
    // A second pass, because the slopes read up to five rows above and below, which another core
    // may have painted.
    inParallel(Side, [&](int first, int last) {
        for (int row = first; row < last; ++row)
            for (int column = 0; column < Side; ++column) {
                double acrossX = 0, acrossZ = 0;
                // Sums 33 differences of height, left minus right and upper minus lower. Ground
                // that falls by 0.01 per texel towards +x sums to 1.98 and is stored as 0.533.
                for (int i = -5; i <= 5; ++i)
                    for (int k = 1; k <= 5; k += 2) {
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
    // Starts after the indices of the 1024 tussocks, so no lots are shared with the lawn.
    Lots lots = lotsOf(Tussocks * Tussocks + stand);
    constexpr int Tufts = 44, Blades = 9;
    for (int tuft = 0; tuft < Tufts; ++tuft) {
        // Steps of the golden ratio spread the tufts evenly however many there are: without the
        // jitter the second stands at texel 632 and the third at 241.
        const double middle = Side * std::fmod(0.618034 * tuft + 0.04 * lots.unit(), 1),
                     spread = lots.between(8, 30), own = lots.between(0.55, 1);
        const double front = static_cast<double>(tuft) / Tufts, dryTuft = lots.unit();
        for (int i = 0; i < Blades; ++i) {
            // At most 0.97 of 128 rows. A higher blade would grow into the next stand, whose rows
            // another core may be painting.
            const double aside = lots.between(-1, 1), height = StandHeight * own * lots.between(0.45, 0.97);
            const double lean = 0.5 * aside + lots.between(-0.35, 0.35), wide = lots.between(1.8, 4.2);
            const double tone = (0.55 + 0.45 * front) * lots.between(0.6, 1);
            const double dry = clamp01(0.6 * dryTuft + 0.6 * lots.unit() - 0.1);
            for (int row = 0; row < static_cast<int>(height); ++row) {
                const double up = row / height;
                // The square keeps the blade straight at its root and bends it towards the tip.
                const double x = middle + spread * aside + lean * height * up * up;
                const double half = wide * (1 - up * up) + 0.4;
                for (int column = static_cast<int>(std::floor(x - half)); column <= x + half; ++column) {
                    const double across = (column + 0.5 - x) / half;
                    // Only texels whose centre lies within the blade are painted.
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
    // Starts as zeros, so coverage is 0 wherever no blade is painted.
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
    // The second picture follows the whole of the first. Both are made from the same shape, so the
    // layers are equally long.
    maps.bytes.insert(maps.bytes.end(), stands.bytes.begin(), stands.bytes.end());
    maps.shape.layers = 2;
    maps.shape.kind = TextureKind::Array;
    return maps;
}
