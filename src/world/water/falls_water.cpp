/*
 * Builds the moving water of the fall stream and of the river's falls as sheets, ribbons and foam,
 * with the shader's inputs packed into each vertex. addFallStreamWater lays both reaches strip by
 * strip and, on one fixed tile, adds the strands and foam between them. The river's falls come
 * from addRiverFallStrands and addFallsFoamPatches, once for each side asked for. A strand is
 * first described from its index by channelFeature or buildFallCliff, then swept row by row
 * through addRibbonRow. All randomness is hashed from indices, so a rebuild gives the same water.
 */
#include "world/water/falls_water.h"

#include <algorithm>

#include "foundation/maths.h"
#include "foundation/noise.h"
#include "foundation/shaping.h"
#include "world/layout/fall_stream.h"
#include "world/layout/grid.h"
#include "world/layout/river.h"

namespace {

constexpr int StreamColumn = 19;  // vertices across the stream

// Adds one row of vertices across the stream and returns the index of its first, from which
// addStreamReach joins two rows.
std::uint32_t emitStreamColumn(MeshBuilder& mesh, Vec3 origin, const StreamSection& section) {
    const double s = section.s;
    const auto levelAt = [&](double station) { return fallStreamAt(station, section.isLowerReach).level; };
    // A central difference over a quarter of a metre, times 4 to make it per metre: a drop of
    // 0.025 m gives -0.1. Since s is -z, this value is directly the z of the normal, which tilts
    // downstream where the level falls.
    double slope = 4 * (levelAt(s + 0.125) - levelAt(s - 0.125));
    // At the end of the reach half of that difference would lie beyond it, so a fixed slope is
    // used. The test is exact: only a column at precisely this station gets it.
    if (!section.isLowerReach && s == UpperReach.end) slope = -14.222222222222221;  // where the throw lands
    const Vec3 normal = normalize3({0, 1, slope});
    const double overFall = section.isLowerReach ? 0 : ramp(s, 380.5, 6.5);
    const double steepness = ramp(std::abs(slope), 0.106, 0.604);

    const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
    const double reach = section.halfWidth + fallStreamMargin(section);
    for (int i = 0; i < StreamColumn; ++i) {
        // 18 is StreamColumn - 1, so the last vertex lands on 1 and on the far edge. Change the
        // two together.
        const double across = i / 18.0;
        // Rounded before use, so that the distance to the shore is measured at the same x that the
        // vertex gets.
        const double x = static_cast<float>(section.centreX + (2 * across - 1) * reach);  // as it is drawn
        const double shore = ramp(streamReachDistance(section, x), -5.3, 5.77);
        addVertex(mesh, Vec3{x, section.level, -s} - origin, normal,
                  {packWater(across, shore, overFall, steepness), StreamWater});
    }
    return first;
}

void addStreamReach(MeshBuilder& mesh, Vec3 origin, bool isLowerReach) {
    const StreamReach& reach = isLowerReach ? LowerReach : UpperReach;
    // The tile covers the stations from -origin.z - TileSize to -origin.z. If the reach lies
    // outside them, the start is not below the end and nothing is added.
    const double end = std::min(-origin.z, reach.end);
    bool joined = false;  // to the column at `s`
    std::uint32_t earlier = 0;
    for (double s = std::max(-origin.z - TileSize, reach.start), next; s < end; s = next) {
        // Finer steps near the end of the upper reach: 374, 376, 376.5 and so on.
        next = s + (!isLowerReach && s >= 376 ? 0.5 : 2);
        // The centre of a strip decides which tile draws it, however far its edges hang over. The
        // upper bound is excluded, so a strip right on a border is drawn once, not twice.
        const double centre = fallStreamAt((s + next) / 2, isLowerReach).centreX;
        if (centre < origin.x || centre >= origin.x + TileSize) {  // a neighbour's
            // The stream can leave the tile and come back. Without this the next strip would be
            // joined to the column before the gap.
            joined = false;
            continue;
        }
        // Within a run each strip reuses the last column of the one before, so a new one is needed
        // only at the start of a run.
        if (!joined) earlier = emitStreamColumn(mesh, origin, fallStreamAt(s, isLowerReach));
        const std::uint32_t later = emitStreamColumn(mesh, origin, fallStreamAt(next, isLowerReach));
        for (std::uint32_t i = 1; i < StreamColumn; ++i) {
            // Two triangles for each of the 18 cells; they share the edge from earlier + i to
            // later + i - 1.
            addTriangleIndices(mesh, earlier + i - 1, earlier + i, later + i - 1);
            addTriangleIndices(mesh, later + i - 1, earlier + i, later + i);
        }
        earlier = later;
        joined = true;
    }
}

// One row of a falling ribbon: three vertices from edge to edge, the middle one bulging outwards.
struct RibbonRow {
    Vec3 centre, side;  // side: unit, along the ribbon's width
    Vec3 outwards;      // unit, across the fall
    double halfWidth, twist;
    double bulge;      // 0 at lip and landing, else 1
    double roundness;  // of the bulge
    double facing;     // how far the edges' normals lean sideways
    double phase, t;   // for the shader; t runs from 0 at the lip to 1
};

// The rows of a ribbon must come from the lip down, with nothing else added to the mesh between
// them, because each is joined to the three vertices right before it.
void addRibbonRow(MeshBuilder& mesh, Vec3 origin, const RibbonRow& row) {
    const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
    for (int j = -1; j <= 1; ++j) {
        // The middle bulges by the roundness and the edges tilt by the twist. With a half width of
        // 2, roundness 0.22, twist 0.1 and full bulge, the middle comes out 0.44 m and the edges
        // 0.2 and -0.2 m.
        const double out = ((1 - j * j) * row.roundness + j * row.twist) * row.halfWidth * row.bulge;
        const double lean = row.facing * j - row.twist;
        addVertex(mesh, row.centre + j * row.halfWidth * row.side + out * row.outwards - origin,
                  normalize3(row.outwards + lean * row.side),
                  {packRgb((j + 1) / 2.0, row.phase, row.t), FallingWater});
    }
    // The first row has no row above it to join. The test is exact, so the callers' first t must
    // be exactly 0.
    if (row.t == 0) return;
    // For first = 3 this gives the triangles 0 1 3, 3 1 4, 1 2 4 and 4 2 5.
    for (std::uint32_t k = first - 2; k < first; ++k) {
        addTriangleIndices(mesh, k - 1, k, k + 2);
        addTriangleIndices(mesh, k + 2, k, k + 3);
    }
}

// Four corners at one place; the shader spreads them along `drift` as the foam rises.
void addFoamPatch(MeshBuilder& mesh, Vec3 place, Vec3 drift, double opacity, double phase) {
    const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
    for (int corner = 0; corner < 4; ++corner) {
        // The drift travels in the place of the normal. Opacity is divided by 2.5 to fit the
        // packed range, as the callers go up to 2.49. The last two values are the corner's own
        // coordinates: 0 0, 1 0, 0 1 and 1 1.
        addVertex(
            mesh, place, drift,
            {packWater(std::clamp(opacity / 2.5, 0.0, 1.0), phase, corner % 2, corner / 2), FlyingFoam});
    }
    addTriangleIndices(mesh, first, first + 1, first + 2);
    addTriangleIndices(mesh, first + 2, first + 1, first + 3);
}

void addStreamStrand(MeshBuilder& mesh, Vec3 origin, const StreamStrand& strand) {
    constexpr int rows = 72;
    for (int r = 0; r <= rows; ++r) {
        const double t = static_cast<double>(r) / rows;
        // `steep` and the throw are the speeds in t of the parabola below, and swapping them with
        // one sign turned gives `outwards`, at right angles to the fall. At the lip it points
        // straight up.
        const double steep = 2 * StreamFall * t,
                     length = std::sqrt(strand.fallThrow * strand.fallThrow + steep * steep);
        // Stays between 0.49 and 1.29, so a ribbon never closes up. The phase makes the ripples
        // differ from strand to strand.
        const double wobble =
            0.89 + 0.21 * sinExact(67 * t + 11.1 * strand.phase) + 0.19 * cosExact(18 * t + strand.phase);
        // Narrows to 0.46 of the width below the lip and widens again to 0.87 at the landing.
        const double taper = 1 - 0.54 * ramp(t, 0.06, 0.36) + 0.41 * ramp(t, 0.61, 0.39);
        // The factor on the drift is 1 at t = 1, so the strand lands exactly `drift` to the side
        // of where it began.
        addRibbonRow(mesh, origin,
                     {.centre = {strand.lipX + strand.drift * t * (0.57 * t + 0.43),
                                 StreamLipLevel - StreamFall * t * t, -FallStreamLip - strand.fallThrow * t},
                      .side = {1, 0, 0},
                      .outwards = Vec3{0, strand.fallThrow, -steep} * (1 / std::max(length, 1e-6)),
                      .halfWidth = wobble * taper * strand.width,
                      .twist = strand.twist,
                      .bulge = smoothstep01(t / 0.07) * ramp(t, 1, -0.047),
                      .roundness = 0.22,
                      .facing = 0.42,
                      .phase = strand.phase,
                      .t = t});
    }
}

void addPlungeFoam(MeshBuilder& mesh, Vec3 origin, int index) {
    // The added constant differs from the one in channelFeature, so patch i does not repeat the
    // draws of strand i.
    const std::uint64_t key = splitMix64(latticeKey(index, 0) + 0x6A885C856386F40B);
    const auto draw = [&](std::uint64_t j) { return hashToUnit(key + j); };
    const double angle = 2 * Pi * draw(0);
    const bool strong = index % 3 == 0;
    const double spread = 2.15 + draw(1) * (strong ? 8.6 : 11.3);
    const Vec3 place{-3381 + 26.7 * (draw(2) - 0.5), StreamPoolLevel, -420 - 9.4 * draw(3)};
    // Squaring the draw keeps most patches low: a draw of 0.5 gives only a quarter of the extra
    // rise.
    const Vec3 drift{0.3 + spread * sinExact(angle), 5.2 + draw(4) * draw(4) * (strong ? 18.6 : 13.3),
                     spread * cosExact(angle) - 3.98};
    const double opacity = strong ? 1.48 * draw(5) + 0.92 : 0.446 * draw(5) * draw(5) + 0.097;
    addFoamPatch(mesh, place - origin, drift, opacity, draw(6));
}

void addFallStreamWaterfall(MeshBuilder& mesh, Vec3 origin) {
    // The count must match the 17 in channelFeature, which divides the lip into that many slots.
    for (int i = 0; i < 17; ++i) addStreamStrand(mesh, origin, channelFeature(i));
    for (int i = 0; i < 412; ++i) addPlungeFoam(mesh, origin, i);
}

void addRiverStrand(MeshBuilder& mesh, Vec3 origin, const FallStrand& strand) {
    constexpr int rows = 64;
    for (int r = 0; r <= rows; ++r) {
        const double t = static_cast<double>(r) / rows;
        // The same parabola as for the stream, but this one falls towards +x, so the ribbon's
        // width lies along z.
        const double steep = 2 * RiverFall * t, length = std::sqrt(strand.run * strand.run + steep * steep);
        const double wobble = 0.94 + 0.153 * sinExact(27 * t + 6.1 * strand.phase) +
                              0.109 * sinExact(49 * t + 2.7 * strand.phase);
        // Narrows to 0.52 of the width and ends at 0.86.
        const double taper = 1 - 0.48 * ramp(t, 0.06, 0.35) + 0.34 * ramp(t, 0.68, 0.32);
        addRibbonRow(mesh, origin,
                     {.centre = {strand.startX + strand.run * t, strand.topLevel - RiverFall * t * t,
                                 strand.startZ + strand.drift * t * (0.32 * t + 0.68)},
                      .side = {0, 0, 1},
                      .outwards = Vec3{steep, strand.run, 0} * (1 / std::max(length, 1e-6)),
                      .halfWidth = wobble * taper * strand.width,
                      .twist = strand.twist,
                      .bulge = smoothstep01(t / 0.11) * ramp(t, 1, -0.028),
                      .roundness = 0.28,
                      .facing = 0.45,
                      .phase = strand.phase,
                      .t = t});
    }
}

}  // namespace

StreamStrand channelFeature(int i) {
    const std::uint64_t key = splitMix64(latticeKey(i, 0) + 0xBBF50763BB205D10);
    const auto draw = [&](std::uint64_t j) { return hashToUnit(key + j); };
    // Each strand stays in its own seventeenth of the lip, so chance can't leave a wide gap:
    // strand 0 lies between -1 and -0.882.
    const double across = (draw(0) + i) * 2 / 17 - 1;  // -1 to 1 along the lip
    // The values go by position and must keep the order of StreamStrand's fields. Squaring draw(2)
    // makes narrow strands the more common ones: 0.5 gives 0.687, where the greatest is 1.642.
    return {13.21 * across - 3384,
            38.11 + 2.7 * draw(1) + 2.92 * ramp(std::abs(across), 0.4, 0.568),
            3 + 4.12 * (draw(3) - 0.5) + 1.5 * across,
            0.368 + 1.274 * draw(2) * draw(2),
            draw(4),
            draw(5) - 0.46};
}

// Describes one falling strand on one side of the river. `side` is -1 or 1 and mirrors the layout
// about the river's centre.
FallStrand buildFallCliff(int side, int index) {
    const std::uint64_t key = splitMix64(latticeKey(index + 317, side) + 1463689);
    const auto draw = [&](std::uint64_t j) { return hashToUnit(key + j); };
    const double across = (draw(0) + index) * 2 / 19 - 1;  // -1 to 1 along the lip
    const double outer = ramp(std::abs(across), 0.43, 0.56);
    // A negative half width counts as no island, so the channel then starts at the centre line.
    const auto islandEdge = [&](const RiverSection& section) {
        return std::max(riverIslandHalfWidth(section, side), 0.0);
    };

    const RiverSection lip = riverCourseAt(FallsLip);
    const double startZ =
        FallsZ + 70 * side + 0.453 * across * (riverBankHalfWidth(lip, side) - islandEdge(lip));
    const double run = (4.34 * draw(2) + 1.68) * outer + (5.04 * draw(1) + 1.7);
    const double width = (1 - 0.38 * outer) * (2.05 * draw(5) + 0.41);

    // It lands in the water between island and bank.
    const RiverSection pool = riverCourseAt(FallsFoot + run);
    // The strand's own width and 3.9 m more are kept clear of the island, and likewise of the bank
    // below.
    const double nearest = islandEdge(pool) + width + 3.9;
    const double farthest = riverBankHalfWidth(pool, side) - (width + 3.9);
    // Multiplied by `side`, the offset from the pool's centre counts towards the bank on either
    // side, so one pair of limits serves both.
    double offset =
        side * ((6.9 * draw(3) + 2.5) * outer * across + 6.07 * (draw(4) - 0.5) + startZ - pool.centreZ);
    // Works also where the pool is so narrow that `nearest` exceeds `farthest`, a case for which
    // std::clamp is undefined.
    if (offset > farthest) {
        offset = farthest;
    } else if (offset < nearest) {
        offset = nearest;
    }
    // The drift is the landing place less the start, so at t = 1 the strand is exactly at the
    // limited offset. It lands at FallsLip + run + 40 while the pool was measured at FallsFoot +
    // run; the two agree only while FallsFoot lies 40 m beyond FallsLip.
    return {FallsLip, RiverLipLevel,          startZ, run + 40, side * offset + pool.centreZ - startZ,
            width,    1.38 * (draw(6) - 0.5), draw(7)};
}

void addFallStreamWater(MeshBuilder& mesh, Vec3 origin) {
    for (const bool isLowerReach : {false, true}) addStreamReach(mesh, origin, isLowerReach);
    // The fall belongs whole to this one tile, even where strands or foam reach over its edge, so
    // it is not built twice.
    if (origin.x == -3584 && origin.z == -512) addFallStreamWaterfall(mesh, origin);
}

// Adds to whatever tile it is given, as addFallsFoamPatches does, so the caller must call it for
// one tile only. 19 must match the slots in buildFallCliff.
void addRiverFallStrands(MeshBuilder& mesh, Vec3 origin, int side) {
    for (int i = 0; i < 19; ++i) addRiverStrand(mesh, origin, buildFallCliff(side, i));
}

void addFallsFoamPatches(MeshBuilder& mesh, Vec3 origin, int side) {
    for (int i = 0; i < 628; ++i) {
        const std::uint64_t key = splitMix64(latticeKey(i + 118, side) + 4358523);
        const auto draw = [&](std::uint64_t j) { return hashToUnit(key + j); };
        const double angle = 2 * Pi * draw(0);
        // Three patches in four are faint, with an opacity of 0.083 to 0.516. The rest run from
        // 0.88 to 2.49, just under the 2.5 that addFoamPatch divides by.
        const bool faint = i % 4 != 0;
        const double spread = 1.46 + draw(2) * (faint ? 12 : 8);
        // The foam is spread over 39 m of z on the side of -1 and over 27 m on the other.
        const Vec3 place{FallsFoot + 9.1 * draw(4), RiverPoolLevel,
                         FallsZ + 70 * side + (draw(5) - 0.5) * (side <= 0 ? 39 : 27)};
        const Vec3 drift{4 + spread * sinExact(angle), 4.9 + draw(1) * draw(1) * (faint ? 15.1 : 18.4),
                         0.51 + spread * cosExact(angle)};
        const double opacity = faint ? 0.433 * draw(6) * draw(6) + 0.083 : 1.61 * draw(6) + 0.88;
        addFoamPatch(mesh, place - origin, drift, opacity, draw(7));
    }
}
