/*
 * Builds shrubs, stems, tufts and flowers out of a few frond blades each, fanned round one point
 * by a fixed turn from blade to blade. Lengths, widths and colours are derived from hashes of the
 * seed plus small offsets, and each finished blade goes to addFrondBlade. Nothing is kept between
 * calls, so a plant depends on its arguments alone. Apart from the tuft, whose blades are sunk a
 * little, roots start at the height of the given point, so the caller decides how deep a plant
 * sits.
 */
#include "world/vegetation/small_plants.h"

#include <algorithm>

#include "foundation/maths.h"
#include "foundation/noise.h"
#include "world/vegetation/plant_parts.h"

namespace {

// In radians, about 137.5 degrees: successive blades point well apart and no direction repeats.
constexpr double GoldenAngle = 2.399963;

}  // namespace

// One unit of the noise spans about 4.2 metres.
double tuftPatch(Vec3 point) { return periodicByteNoise2D(0.238 * point.z + 51, 0.238 * point.x + 13); }

void addShrubCluster(MeshBuilder& mesh, Vec3 point, double size, std::uint64_t seed) {
    static constexpr std::uint32_t greens[] = {0x305F44, 0x416F3B, 0x436834, 0x548045, 0x718C45};
    const double start = 2 * Pi * hashToUnit(seed);
    for (int i = 0; i < 11; ++i) {  // from low and far-reaching to upright
        // Blades use neighbouring keys, so the offsets added below lie at least 11 apart; a closer
        // one would make two blades share a hash.
        const std::uint64_t key = seed + static_cast<std::uint64_t>(i);
        const Vec3 out = directionFromYaw(start + GoldenAngle * i);
        // f runs from 0.04 for the lowest blade to 0.95 for the most upright.
        const double f = (i + 0.4) / 11, length = size * (0.67 + 0.376 * hashToUnit(key));
        // The first blade gets index 0 or 1 and the last 3 or 4, so colours go with the height in
        // the shrub.
        const auto green = static_cast<std::size_t>(1.69 * hashToUnit(key + 91) + 3.2 * f);
        // Before the hash is added, the first blade rises 0.25 of its length and reaches out 1.08;
        // the last rises 1.01 and reaches 0.36.
        addFrondBlade(mesh, {.root = point,
                             .frond = length * (0.223 + 0.837 * f + 0.094 * hashToUnit(key + 47)) * WorldUp +
                                      length * (1.11 - 0.794 * f) * out,
                             .width = (hashToUnit(key + 19) - 0.5) * 0.376 * length * WorldUp +
                                      (0.784 - 0.346 * f) * length * rightOf(out),
                             .normal = 0.47 * out + 0.68 * WorldUp,
                             .colour = greens[std::min<std::size_t>(green, 4)],
                             .style = 3,
                             .ramp = 0.392 + 0.29 * f,
                             .bow = length * ((0.266 + 0.19 * hashToUnit(key + 31)) * WorldUp - 0.103 * out),
                             .fine = true});
    }
}

void addStemCluster(MeshBuilder& mesh, Vec3 point, double size, std::uint64_t seed, bool warm) {
    static constexpr std::uint32_t colours[] = {0x9B9B3D, 0x90923D, 0x7D873D, 0xC5A744,
                                                0xAD9B47, 0x747C3E, 0x938F45};
    // One seed in 13 blossoms, and warm stems do not.
    const bool blossoms = !warm && seed % 13 == 0;
    // The palette is indexed by a fresh hash, so the colour does not follow from the remainder
    // tested above.
    const std::uint32_t colour = warm       ? 0x93964A
                                 : blossoms ? 0x77903C
                                            : colours[splitMix64(seed) % std::size(colours)];
    const double start = 2 * Pi * hashToUnit(seed);
    for (int i = 0; i < 3; ++i) {
        const std::uint64_t key = seed + static_cast<std::uint64_t>(i);
        const Vec3 out = directionFromYaw(start + 2.268 * i);
        const double height = size * (0.75 + 0.496 * hashToUnit(key + 11));
        // The constant vector at the end of the frond bends all three blades the same way,
        // whatever their direction. A blossom sits on the first blade alone.
        addFrondBlade(mesh, {.root = point + size * (0.083 + 0.172 * hashToUnit(key + 5)) * out,
                             .frond = height * WorldUp + 0.259 * size * out + size * Vec3{0.123, 0, 0.037},
                             .width = (warm ? 0.917 : 1.23) * height * rightOf(out),
                             .normal = 0.47 * out + 0.49 * WorldUp,
                             .colour = colour,
                             .style = blossoms && i == 0 ? 5
                                      : warm             ? 6
                                                         : 4,
                             .ramp = 0.76});
    }
}

void addPlantTuft(MeshBuilder& mesh, Vec3 point, double size, std::uint64_t seed, double tone, int firstStyle,
                  int count) {
    static constexpr std::uint32_t greens[] = {0x687534, 0x5B7A38, 0x536A35, 0x75813C, 0x486438};
    static constexpr std::uint32_t warms[] = {0xB79743, 0xA08A41, 0xB69647, 0xC5A143, 0x927F3D};
    const auto& colours = tone < 0.497 ? warms : greens;
    const std::uint32_t colour = colours[splitMix64(seed + 21) % std::size(colours)];
    const double start = 2 * Pi * hashToUnit(seed);
    // Drawn once for the whole tuft, so its blades share one spread and breadth.
    const double spread = 0.22 + 0.327 * hashToUnit(seed + 33),
                 breadth = 1.441 + 0.592 * hashToUnit(seed + 7);
    for (int i = 0; i < count; ++i) {
        const std::uint64_t key = seed + 4 + static_cast<std::uint64_t>(i);
        const Vec3 out = directionFromYaw(start + 2.285 * i);
        double length = size * (0.758 + 0.511 * hashToUnit(key + 9)), slimness = 1;
        // Roots go 0.142 of the length into the ground, at most 0.076. This is worked out before
        // the blossom is stretched, so that its stem is not sunk deeper.
        const Vec3 root = point + 0.177 * size * out - std::min(0.142 * length, 0.076) * WorldUp;
        // 1.31 times as long but, with the slimness, only 0.72 times as wide as it would otherwise
        // be.
        if (i == 0 && firstStyle == 5) {  // the blossom stands above the rest
            length *= 1.31;
            slimness = 0.548;
        }
        addFrondBlade(mesh, {.root = root,
                             .frond = length * (spread * out + WorldUp + Vec3{0.239, 0, 0.062}),
                             .width = breadth * length * slimness * rightOf(out),
                             .normal = 0.763 * WorldUp + 0.443 * out,
                             .colour = scaleColourRGB(colour, 0.834 + 0.39 * hashToUnit(key), 0),
                             .style = i == 0 ? firstStyle : 4,
                             .ramp = 0.744});
    }
}

void addFlowerCluster(MeshBuilder& mesh, Vec3 point, std::uint64_t seed, double size, bool red) {
    const double start = 2 * Pi * hashToUnit(seed);
    for (int i = 0; i < 4; ++i) {
        const Vec3 out = directionFromYaw(start + 2.39996 * i);
        const double length = size * (0.73 + 0.351 * hashToUnit(seed + 44 + static_cast<std::uint64_t>(i)));
        // Set up as a blossom; blades 1 and 3 are turned into leaves below and keep its normal,
        // ramp and bow.
        FrondBlade blade{.root = point,
                         .frond = 0.231 * length * out + length * WorldUp,
                         .width = 1.01 * length * rightOf(out),
                         .normal = 0.68 * out + 0.43 * WorldUp,
                         .colour = red ? 0x914438u : 0x72913Eu,
                         .style = red ? 7 : 5,
                         .ramp = 0.714,
                         .bow = 0.183 * length * WorldUp};
        if (i % 2 != 0) {  // a leaf
            // Leans out 0.784 of its length where a blossom leans 0.231.
            blade.frond = 0.784 * length * out + length * WorldUp;
            blade.width = 0.712 * length * rightOf(out);
            blade.colour = 0x547036;
            blade.style = 3;
            blade.fine = true;
        }
        addFrondBlade(mesh, blade);
    }
}
