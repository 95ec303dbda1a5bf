/*
 * Builds flat slabs for paths and strews leaves and small flowers, writing them into a tile's mesh
 * relative to the tile's origin. A flagstone is first tested against the tile and the ground's
 * height, then cut to an irregular outline, and inside one rectangle of the Wind Steps it also
 * gets coloured bands on top. Leaves are tried one by one around a centre, and those that pass the
 * tests for water, lodge and slope are drawn as small folded shapes. Sizes, directions and cuts
 * are derived from seeds, so the same input gives the same mesh again.
 */
#include "world/vegetation/stones.h"

#include <array>

#include "foundation/maths.h"
#include "foundation/noise.h"
#include "world/layout/reed_bend.h"
#include "world/layout/sites.h"
#include "world/surface/surface.h"
#include "world/surface/water_distance.h"

namespace {

// Gives 0.018 to 0.03. The slab and the bands on it both take the height of the top from here,
// with the same seed; with separate formulas the bands would sink in or float.
double slabThickness(std::uint64_t seed) { return 0.018 + 0.012 * hashToUnit(seed + 66); }

// Three bands let into the stepping stones at the Wind Steps. `top` is a little above the stone.
void addWindStepsMark(MeshBuilder& mesh, Vec3 top, Vec3 inSite, const Flagstone& stone) {
    // The second direction follows the slope of a sine wave in z, with an amplitude of 0.144 /
    // 0.521 = 0.276, so bands on neighbouring stones read as one winding line. Neither vector has
    // a length of exactly 1, which is why `across` is normalised and the widths of the bands stay
    // exact.
    const Vec3 along =
        inSite.z > -17 ? Vec3{0.442, 0, 0.88} : Vec3{1, 0, -0.144 * cosExact(0.521 * (inSite.x - 2.2))};
    const Vec3 across = normalize3(rightOf(along));
    // Long stones take their measure from the width. A halfLength of 0.6 with a halfWidth of 0.3
    // gives 0.237, while a halfLength of 0.4 gives 0.328.
    const double halfLength = stone.halfLength > 0.5 ? 0.79 * stone.halfWidth : 0.82 * stone.halfLength;
    const Vec3 from = top - halfLength * along, to = top + halfLength * along;
    const auto addBand = [&](double left, double right, Finish finish) {
        addQuad(mesh, from + left * across, to + left * across, to + right * across, from + right * across,
                finish);
    };
    // The outer bands start at 0.03968 and the middle one ends at 0.038. All three lie at one
    // height, so the gap of 0.00168 keeps them from overlapping and flickering.
    addBand(-0.064, -0.03968, {0x82684D, SlabInlay});
    addBand(0.03968, 0.064, {0x82684D, SlabInlay});
    addBand(-0.038, 0.038, {stone.seed % 3 == 0 ? 0xB39478u : 0xC6A077u, PaintedInlay});
}

}  // namespace

void addIrregularSlab(MeshBuilder& mesh, Vec3 centre, Vec3 length, Vec3 width, std::uint32_t colour,
                      std::uint64_t seed) {
    // Gives 0.713 to 0.951 of a side. The salts are 21 apart, so each of the eight points gets a
    // cut of its own.
    const auto cut = [&](std::uint64_t salt) { return 1 - (0.049 + 0.238 * hashToUnit(seed + salt)); };
    // Two points on each side of the rectangle, in order around it, which keeps the outline
    // convex. The fan and the sides below wind along this order, so a mirrored `length` or `width`
    // would turn the faces over.
    const std::array<Vec3, 8> outline{-length - cut(0) * width,  -length + cut(21) * width,
                                      -cut(42) * length + width, cut(63) * length + width,
                                      length + cut(84) * width,  length - cut(105) * width,
                                      cut(126) * length - width, -cut(147) * length - width};
    const double thickness = slabThickness(seed);
    // The shoulder is 0.013 below the top. As the thickness is at least 0.018, it still lies 0.005
    // or more above `centre`.
    const Vec3 top = centre + thickness * WorldUp, shoulder = centre + (thickness - 0.013) * WorldUp;

    const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
    for (const Vec3& corner : outline)
        addVertex(mesh, top + 0.942 * corner, normalize3(WorldUp + 0.086 * corner), {colour, SlabTop});
    // Eight corners make six triangles, all from the first corner.
    for (std::uint32_t i = 1; i < 7; ++i) addTriangleIndices(mesh, first, first + i, first + i + 1);

    for (std::size_t i = 0; i < outline.size(); ++i) {
        // The remainder joins the last corner to the first and closes the ring.
        const Vec3 a = outline[i], b = outline[(i + 1) % outline.size()], foot = centre - 0.061 * WorldUp;
        addQuad(mesh, top + 0.942 * a, shoulder + a, shoulder + b, top + 0.942 * b, {colour, SlabTop});
        addQuad(mesh, shoulder + a, foot + a, foot + b, shoulder + b, {0x4D3C34, SlabSide});
    }
}

void placeFlagstoneOnGround(TileDetailTarget& tile, const Flagstone& stone) {
    if (!onTile(tile.origin, stone.position)) return;
    const double ground = groundHeightAt(stone.position);
    // A stone planned for 100 is laid on ground at 100.05, at the ground's height, but left out at
    // 100.06.
    if (std::abs(ground - stone.position.y) > 0.056) return;

    const Vec3 ahead = directionFromYaw(stone.yaw);
    const Vec3 centre = Vec3{stone.position.x, ground, stone.position.z} - tile.origin;
    addIrregularSlab(tile.builder, centre, stone.halfLength * rightOf(ahead), stone.halfWidth * ahead,
                     stone.colour, stone.seed);

    constexpr Rect marked{2.2, 12.34, -19, -13.47};
    const Vec3 inSite = stone.position - SiteAnchorTable[WindSteps].position;
    // The bands lie 0.0012 above the stone, or the two surfaces would fight for the same depth.
    if (contains(marked, inSite.x, inSite.z))
        addWindStepsMark(tile.builder, centre + (slabThickness(stone.seed) + 0.0012) * WorldUp, inSite,
                         stone);
}

void scatterDecoration(MeshBuilder& mesh, Vec3 point, std::uint64_t seed, double size, std::uint32_t colour) {
    const Vec3 ahead = directionFromYaw(6.2831 * hashToUnit(seed)), across = rightOf(ahead);
    const Vec3 leaf[] = {{},
                         0.37 * ahead - 0.214 * across + 0.047 * WorldUp,
                         0.37 * ahead + 0.176 * WorldUp,  // the raised middle
                         ahead + 0.057 * WorldUp,
                         0.58 * ahead + 0.293 * across + 0.051 * WorldUp};
    const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
    // Normals lean away from the raised middle, whose own normal points straight up, so the leaf
    // looks domed.
    for (const Vec3& corner : leaf)
        addVertex(mesh, point + size * corner, normalize3(WorldUp + 0.4 * (corner - leaf[2])),
                  {colour, Litter});
    // The four triangles share the raised middle, corner 2, and together go once around the rim:
    // 0, 1, 3, 4.
    addTriangleIndices(mesh, first, first + 1, first + 2);
    addTriangleIndices(mesh, first + 1, first + 3, first + 2);
    addTriangleIndices(mesh, first + 2, first + 3, first + 4);
    addTriangleIndices(mesh, first + 4, first, first + 2);
}

void scatterDecorations(MeshBuilder& mesh, Vec3 tileOrigin, Vec3 centre, double radius, std::uint64_t seed,
                        int count, bool red) {
    static constexpr std::uint32_t leaves[] = {0x9C6339, 0x825133, 0xC57E36, 0xAA8A36,
                                               0x56362A, 0x7F4933, 0x624134};
    for (int i = 0; i < count; ++i) {
        const std::uint64_t key = splitMix64(seed + 117 * static_cast<std::uint64_t>(i));
        // Keeps the innermost 0.143 of the radius free. With a radius of 2, leaves begin at 0.286
        // from the centre.
        const Vec3 place = centre + (0.143 + 0.857 * hashToUnit(key + 1)) * radius *
                                        directionFromYaw(6.2831 * hashToUnit(key));
        if (!onTile(tileOrigin, place) || waterSignedDistance(place) < 0.029 || insideLodgeFootprint(place))
            continue;
        const double ground = groundHeightAt(place), size = 0.074 + 0.188 * hashToUnit(key + 4);
        // Uses the same seed, key + 5, as the single leaf drawn below, so this is where its tip
        // really comes to lie. If one of the two changes, the slope is tested in the wrong
        // direction.
        const Vec3 tip = place + size * directionFromYaw(6.2831 * hashToUnit(key + 5));
        if (std::abs(groundHeightAt(tip) - ground) > 0.068) continue;  // it would stick out of a slope

        const Vec3 root = Vec3{place.x, ground + 0.007, place.z} - tileOrigin;
        if (!red && i % 7 == 0) {
            // The petals all start at one root and turn by their own seeds, so they are spaced
            // unevenly.
            for (std::uint64_t petal = 0; petal < 6; ++petal)
                scatterDecoration(mesh, root, key + 17 * petal, 0.426 * size, 0xFFDDAC);
            scatterDecoration(mesh, root + 0.009 * WorldUp, key + 51, 0.26 * size, 0xED871F);
        } else {
            // About two in three leaves are red when `red` is set. The others pick one of the
            // seven colours, so the 7 has to match the length of the table.
            scatterDecoration(mesh, root, key + 5, size, red && key % 3 != 0 ? 0xC84624 : leaves[key % 7]);
        }
    }
}
