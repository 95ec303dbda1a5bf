// A finial with a banner over the stern wheel, and bells along the roof's edges.
#include <algorithm>
#include <cmath>

#include "foundation/maths.h"
#include "vimana/hall_builders.h"
#include "vimana/hull.h"
#include "vimana/parts.h"
#include "vimana/roof.h"

namespace hall {
namespace {

// Adds the ornaments at the stern and along the eaves to one mesh. addSternDressing places the
// finial and its banner once on the middle line, then hangs the bells for each side. The banner
// starts on the finial's pole, at the same z of -6.36, so the two have to move together. Both rows
// of bells go through addBell, which stores the pivot's height in the colour.
void addFinial(MeshBuilder& mesh) {
    constexpr LatheRing Finial[] = {
        {0, 0.084, DarkWood},   {0.116, 0.123, Brass},       {0.132, 0.123, DarkWood},
        {0.197, 0.06, Brass},   {0.215, 0.032, Brass},       {0.829, 0.021, Brass},
        {0.852, 0.064, Bronze}, {0.907, 0.053, BrightBrass}, {0.946, 0, Brass}};
    buildLathe(mesh, {0, 6.758, -6.36}, Finial, 12);
}

// `u` runs aft from the pole, `o` down across the stripes; the tip is cut like a swallow's tail.
Vec3 bannerPoint(double u, double o) {
    // At u = 0 the terms in u vanish, leaving a straight edge along the pole. At u = 1 the middle
    // reaches z = -7.941 and the corners -8.26; the fourth power keeps the notch near the tip.
    return {0.05 * u * o + 0.053 * sinExact(5.4 * u) * sinExact(Pi * u) + (0.36 - 0.23 * u) * u,
            7.576 - 0.434 * o - 0.046 * u - 0.223 * (0.5 - o) * u * u,
            -6.36 - 1.9 * u + 0.319 * u * u * u * u * std::max(1 - 2 * std::abs(o - 0.5), 0.0)};
}

void addBanner(MeshBuilder& mesh) {
    constexpr double Edges[] = {0, 0.052, 0.092, 0.516, 0.908, 0.948, 1};
    constexpr std::uint32_t Stripes[] = {0x772B14, 0xE0A044, 0xC45616, 0xC45616, 0xE0A044, 0x772B14};
    for (int i = 0; i < 17; ++i)
        for (int j = 0; j < 6; ++j) {
            const double u0 = i / 17.0, u1 = (i + 1) / 17.0;
            addFacingQuad(mesh, bannerPoint(u0, Edges[j]), bannerPoint(u1, Edges[j]),
                          bannerPoint(u1, Edges[j + 1]), bannerPoint(u0, Edges[j + 1]), {1, 0, 0},
                          {Stripes[j], SternBanner});
        }
}

// The shaders swing a bell about its pivot, whose height they read from the colour's top byte.
void addBell(MeshBuilder& mesh, Vec3 pivot, double length) {
    constexpr std::uint32_t Dark = 0x53403A, Iron = 0x303440, Bright = 0xC1984D, Dull = 0x99582A;
    // The rounded step has to fit in 0 to 255, as eight bits remain above the 24 of the colour.
    // Every ring carries the same mark, so the whole bell shares one pivot height.
    const auto mark = static_cast<std::uint32_t>(std::lround((pivot.y - LowestBell) * BellStepsAMetre)) << 24;
    const auto metal = [&](std::uint32_t colour) { return Finish{mark | colour, HungBell}; };
    // Rings near the mouth follow length while the last three stay by the pivot, so a longer bell
    // just gets a longer neck. length must exceed 0.217 to keep them in order.
    const double mouth = -length;
    const LatheRing BellProfile[] = {
        {mouth, 0, metal(Dark)},
        {0.012 + mouth, 0.034, metal(Bright)},
        {0.051 + mouth, 0.028, metal(Iron)},
        {0.063 + mouth, 0.038, metal(Dull)},
        {0.049 + mouth, 0.089, metal(Bright)},
        {0.061 + mouth, 0.093, metal(Bright)},
        {0.089 + mouth, 0.071, metal(Dull)},
        {0.157 + mouth, 0.042, metal(Bright)},
        {0.178 + mouth, 0.017, metal(Bright)},
        {-0.039, 0.012, metal(Iron)},
        {-0.023, 0.031, metal(Bright)},
        {0.002, 0.013, metal(Bright)},
    };
    buildLathe(mesh, pivot, BellProfile, 6);
}

void addEaveBells(MeshBuilder& mesh, double side) {
    for (int k = 0; k <= 12; ++k) {
        const Vec3 eave = roofPoint(k / 12.0 * 15.89 - 7.93, side, 7);
        const Vec3 pivot{eave.x - 0.119 * side, eave.y - 0.111, eave.z};
        addOrientedBox(mesh, pivot, {0.069, 0.035, 0.069}, Bronze);
        addBell(mesh, pivot, k % 3 ? 0.261 : 0.312);
    }
}

void addSternBells(MeshBuilder& mesh, double side) {
    constexpr double z = -8.251;
    for (int k = 1; k <= 4; ++k) {
        // The bells hang at 0.165, 0.415, 0.665 and 0.915 of the half width, so the two sides
        // never meet in the middle.
        const double x = side * (k - 0.34) * 0.25 * roofHalfWidthAt(z);
        const Vec3 pivot{x, 0.032 * std::abs(x) + 3.136, z};
        addBeam(mesh, {x, roofHeightAt(z, x) - 0.12, z}, pivot, 0.012, Bronze);
        addBell(mesh, pivot, k == 1 ? 0.318 : 0.263);
    }
}

}  // namespace

void addSternDressing(MeshBuilder& mesh) {
    addFinial(mesh);
    addBanner(mesh);
    for (const double side : Sides) {
        addEaveBells(mesh, side);
        addSternBells(mesh, side);
    }
}

}  // namespace hall
