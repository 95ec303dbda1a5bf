/*
 * Paints the stone texture in two passes over the texels and joins it with a second layer of
 * blocks. For each texel, periodic noise bends the coordinates, and the bent coordinates then
 * place joints, cracks and bedding layers, which are mixed into a height and a tint. The slopes
 * are differences of finished heights, so their pass has to wait until the first one has filled
 * the whole picture. The picture repeats without a seam because the coordinates enter each field
 * with whole-number factors and neighbouring texels are looked up around the border.
 */
#include "world/rock/rock_relief.h"

#include <cmath>

#include "foundation/noise.h"
#include "foundation/parallel.h"
#include "foundation/periodic_noise.h"
#include "foundation/shaping.h"
#include "world/rock/block_relief.h"

namespace {

// Has to be a power of two, because texelAt wraps with a bit mask.
constexpr int Side = 1024;

// The values are centred on zero, so a field can be added to a sum without lifting it as a whole.
// The salt keeps fields apart that share lattice points.
PeriodicNoise2D stoneNoise(int period, std::uint64_t salt) {
    return {period, [=](int i, int k) { return hashToUnit(latticeKey(i, k) + 113 * salt) - 0.5; }};
}

// Blocks: each point of the picture belongs to the nearest of n x n jittered centres.
class BlockPattern {
  public:
    BlockPattern(int side, std::uint64_t salt) : side_(side) {
        for (int j = 0; j < side + 2; ++j)
            for (int i = 0; i < side + 2; ++i) {
                // The remainder makes the two extra columns and rows repeat the first ones, so a 3
                // x 3 block of cells can be read without wrapping each of them.
                const std::uint64_t key = splitMix64(latticeKey(i % side, j % side) + salt);
                centres_.push_back(
                    {0.12 + 0.76 * hashToUnit(key), 0.06 + 0.88 * hashToUnit(key + 1), hashToUnit(key + 2)});
            }
    }

    struct Nearest {
        double first, second;  // distances of the two nearest centres
        double value;          // 0..1, the block's own
    };
    Nearest operator()(double x, double y) const {
        const int column = static_cast<int>(std::floor(x)) - 1, row = static_cast<int>(std::floor(y)) - 1;
        // Only the corner is wrapped; the distances below use the unwrapped column and row. With 9
        // cells and x = 0.4 the column is -1, the corner falls on cell 8, and the cells read are
        // 8, 9 and 10, where 9 and 10 repeat 0 and 1.
        const Centre* corner = &centres_[index(wrapIndex(column, side_), wrapIndex(row, side_))];
        // The start value lies above anything found: a centre in the 3 x 3 cells is less than 2
        // away in either direction, which makes less than 8 squared.
        double first = 10, second = 10, value = 0;  // squared distances
        for (int j = 0; j < 3; ++j)
            for (int i = 0; i < 3; ++i) {
                const Centre& centre = corner[index(i, j)];
                const double dx = column + i + centre.x - x, dy = row + j + centre.y - y;
                const double distance = dx * dx + dy * dy;
                // The old nearest centre becomes the second. The two distances are equal on the
                // border between blocks, which is how the caller finds the joints.
                if (distance < first) {
                    second = first;
                    first = distance;
                    value = centre.value;
                } else {
                    second = std::min(second, distance);
                }
            }
        return {std::sqrt(first), std::sqrt(second), value};
    }

  private:
    struct Centre {
        double x, y, value;
    };

    std::size_t index(int column, int row) const {
        return static_cast<std::size_t>(row * (side_ + 2) + column);
    }

    int side_;
    std::vector<Centre> centres_;  // two more columns and rows than cells: the first ones again
};

class RockRelief {
  public:
    struct Sample {
        double height, tint;
    };

    // u, v: 0..1
    Sample operator()(double u, double v) const {
        // Feeding in u - v and u + v turns a field by 45 degrees, so the fields do not line up,
        // and it still repeats.
        const double p1 = noise5(u, v), p2 = noise8(u - v, u + v), p3 = noise23(u, v);
        const double p4 = noise83(u + v, u - v), p5 = noise167(u, v), p6 = noise392(u, v);

        // The bent coordinates serve blocks, chips, layers and noise17 alike, so these features
        // bend together.
        const double wu = u + 0.067 * p1 + 0.008 * p3 + 0.0018 * p4;
        const double wv = v + 0.033 * p2 + 0.0047 * p3 + 0.0021 * p4 - 0.00071 * p6;
        const double p7 = noise17(wu, wv);

        // Joints between large blocks, cracks between small ones that lie across them.
        const auto [f1, f2, blockValue] = blocks(9 * wu, 9 * wv);
        const auto [g1, g2, chipValue] = chips(31 * (wv + wu), 31 * (wu - wv));
        const double s1 = smoothStep(-0.52, 0.26, 0.6 * p2 + p3);
        // The edges are given in falling order: 1 where the two distances are nearly equal, 0 once
        // they differ by 0.079 or more, before the noise shifts it. s1 lets the joints fade out in
        // places.
        const double joint = smoothStep(0.079, 0.002, 0.023 * p5 + (f2 - f1)) * s1;
        const double tone = (0.18 * s1 + 0.82) * (blockValue - 0.5);
        const double crack = smoothStep(0.115, 0.014, (g2 - g1) + 0.057 * p5);
        const double s4 = smoothStep(0.083, 0.36, 0.24 * p5 + g1);
        // Highest where the mixed noise passes through zero and falling to both sides, which draws
        // sharp crests.
        const double ridge = 1 - 2 * std::abs(0.51 * p4 + 0.36 * p5 + 0.13 * p6);

        // Bedding: 33 layers that rise slowly and end sharply.
        const double layers = 1.62 * p1 + 33 * wv + 0.61 * p2 + 2.1 * p7 + 0.16 * p4 + 0.12 * p5;
        const double f = layers - std::floor(layers);
        // b1 takes the height back at the end of a layer: f - b1 is 0.5 at f = 0.5 and 0.81 at f =
        // 0.81, but 0 at f = 1, where the next layer starts from 0. The other two enclose a narrow
        // band just before that edge, for the tint.
        const double b1 = smoothStep(0.81, 1, f), b2 = smoothStep(0.77, 0.991, f),
                     b3 = smoothStep(0.975, 1, f);
        const double s5 = smoothStep(-0.4, 0.25, 0.33 * p1 + p7 - 0.27 * p2);
        const double vein = smoothStep(0.39, 0.01, std::abs(p7 - 0.23 * p3));

        const double height = (f - b1 - 0.39) * 0.173 * s5 +
                              (0.141 * p1 + 0.48 + 0.177 * p2 + 0.113 * p3 + 0.244 * tone) - 0.21 * joint +
                              0.079 * p7 + 0.094 * p4 + 0.067 * p5 + 0.054 * p6 + 0.042 * ridge +
                              (0.136 * (chipValue - 0.5) - 0.102 * s4 * crack);
        const double tint = 0.16 * p4 + 0.39 + 0.31 * p5 + 0.29 * p7 + 0.36 * p6 - 0.264 * f1 + 0.144 * vein +
                            0.12 * tone + 0.172 * (1 - b3) * b2 - 0.264 * joint + 0.21 * ridge - 0.17 * crack;
        return {clamp01(height), tint};
    }

  private:
    PeriodicNoise2D noise5 = stoneNoise(5, 391), noise8 = stoneNoise(8, 392), noise17 = stoneNoise(17, 397),
                    noise23 = stoneNoise(23, 393), noise83 = stoneNoise(83, 394),
                    noise167 = stoneNoise(167, 395), noise392 = stoneNoise(392, 396);
    // The sides must equal the factors 9 and 31 that scale the coordinates, or the blocks would
    // not meet at the texture's border.
    BlockPattern blocks{9, 359453}, chips{31, 13221};
};

// The mask also wraps -1 to 1023, so slopes at the border read the opposite side.
constexpr std::size_t texelAt(int column, int row) {
    return static_cast<std::size_t>((row & (Side - 1)) * Side + (column & (Side - 1)));
}

void paintStone(std::vector<std::uint8_t>& bytes) {
    const RockRelief relief;
    std::vector<float> heights(Side * Side);
    inParallel(Side, [&](int first, int last) {
        for (int row = first; row < last; ++row)
            for (int column = 0; column < Side; ++column) {
                const auto [height, tint] = relief((column + 0.5) / Side, (row + 0.5) / Side);
                const std::size_t texel = texelAt(column, row);
                heights[texel] = static_cast<float>(height);
                bytes[4 * texel] = unitToByte(height);
                bytes[4 * texel + 1] = unitToByte(tint);
            }
    });
    // Level stone is stored as 0.5. Heights of 0.4 before and 0.5 after give 0.5 + 1.35 * 0.1 =
    // 0.635.
    const auto slope = [&](std::size_t before, std::size_t after) {
        return unitToByte(0.5 + 1.35 * (heights[after] - heights[before]));
    };
    inParallel(Side, [&](int first, int last) {
        for (int row = first; row < last; ++row)
            for (int column = 0; column < Side; ++column) {
                std::uint8_t* texel = &bytes[4 * texelAt(column, row)];
                texel[2] = slope(texelAt(column - 1, row), texelAt(column + 1, row));
                texel[3] = slope(texelAt(column, row - 1), texelAt(column, row + 1));
            }
    });
}

}  // namespace

PaintedTexture buildRockReliefTexture() {
    std::vector<std::uint8_t> stone(4 * Side * Side);
    paintStone(stone);
    PaintedTexture relief = withMips({.width = Side, .height = Side}, std::move(stone));
    const PaintedTexture blocks = withMips({.width = Side, .height = Side}, paintBlocks(Side));
    // The second layer follows the first one's complete mip chain. Both are made with the same
    // size, so that they can share one shape.
    relief.bytes.insert(relief.bytes.end(), blocks.bytes.begin(), blocks.bytes.end());
    relief.shape.layers = 2;
    relief.shape.kind = TextureKind::Array;
    return relief;
}
