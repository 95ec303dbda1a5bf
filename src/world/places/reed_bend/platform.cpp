// The walking surfaces of Reed Bend: boardwalk, paving with its medallion, and the steps to the water.
#include <algorithm>

#include "foundation/noise.h"
#include "world/layout/reed_bend.h"
#include "world/places/ornaments.h"
#include "world/places/reed_bend/parts.h"

using namespace places;

namespace ghat {

namespace {

constexpr double PlatformMiddle = -26.4405;  // z

// The choice depends on the salt alone, so a stone has the same colour near and far and in every
// build. The lowest salt from the boardwalk is 9 - 431 = -422, which the 1163 lifts to 741 before
// the cast.
std::uint32_t stoneColour(int salt) {
    static constexpr std::uint32_t stones[] = {0xB8A083, 0xC5AF90, 0xB9A17D, 0xACA099,
                                               0x958C7A, 0xD8BB96, 0xC8AC92};
    return stones[splitMix64(static_cast<std::uint64_t>(1163 + salt)) % std::size(stones)];
}

void addKerbInlay(MeshBuilder& mesh, double side, double middle, double top, double length, bool diamond) {
    // The inlay stops 0.046 short of each end of the plank, so the strip breaks at the joints. It
    // is raised by a fraction of a millimetre to keep it from flickering against the kerb.
    const double reach = length / 2 - 0.046, y = top + 0.00066;
    addFlatStrip(mesh, {1.128 * side, y, middle - reach}, {1.128 * side, y, middle + reach}, 0.025,
                 {Sand, Paint});
    if (!diamond) return;
    const double centre = 1.199 * side;
    for (const double e : {-1.0, 1.0})
        for (const double f : {-1.0, 1.0})
            addFlatStrip(mesh, {centre + 0.043 * e, y, middle}, {centre, y, middle + 0.095 * f}, 0.009,
                         {Gold, Metal});
}

// One level stretch of the boardwalk along z: two boards a plank, whose joints wander, between kerbs.
void buildPlankRun(MeshBuilder& mesh, const BoardwalkRun& run, int planks, int salt, bool near) {
    const auto [from, to, top] = run;
    addOrientedBox(mesh, {0, top - 0.018 - 0.00082, (from + to) / 2}, {1.272, 0.018, (to - from) / 2 - 0.004},
                   {Slate, RoughStone});
    const double length = (to - from) / planks;
    for (int plank = 0; plank < planks; ++plank) {
        const double middle = from + (plank + 0.5) * length;
        const std::uint64_t seed = splitMix64(static_cast<std::uint64_t>(411 * salt + plank));
        // The joint alternates between the two sides and wanders by up to 0.039 around 0.253, so
        // joints of neighbouring planks never line up.
        const double seam = (hashToUnit(seed) - 0.5) * 0.078 + (plank % 2 != 0 ? 0.253 : -0.253);
        for (const int side : {-1, 1}) {
            // Each board reaches from the joint to 1.073 on its own side. With the joint at 0.253
            // the right board is 0.82 wide around 0.663, and the left one 1.326 wide around -0.41.
            // The kerbs begin at 1.076.
            const double width = 1.073 - side * seam;
            addSeededBlock(mesh,
                           {.x = side * (width / 2 + side * seam),
                            .z = middle,
                            .top = top,
                            .sizeX = width,
                            .sizeZ = length,
                            .height = 0.074,
                            .colour = stoneColour(9 * salt + 431 * side + plank),
                            .seed = seed,
                            .fine = true},
                           near);
            // Both kerbs of a plank share one seed, set off by 7 from that of the boards so that
            // their edges differ from the boards' edges.
            addSeededBlock(mesh,
                           {.x = 1.182 * side,
                            .z = middle,
                            .top = top,
                            .sizeX = 0.212,
                            .sizeZ = length,
                            .height = 0.114,
                            .colour = plank % 3 == 0 ? Indigo : Basalt,
                            .seed = seed + 7,
                            .fine = true},
                           near);
            if (near) addKerbInlay(mesh, side, middle, top, length, plank % 2 != 0);
        }
    }
}

void addPaving(MeshBuilder& mesh, bool near) {
    addOrientedBox(mesh, {-4.415, -0.25082, PlatformMiddle}, {3.119, 0.323, 1.8925}, {Slate, RoughStone});
    constexpr double length = 1.25, width = GhatPavingWidth / 4;
    for (int column = 0; column < 5; ++column) {
        for (int row = 0; row < 4; ++row) {
            // A row number stays below 4 and columns are 978 apart, so no two slabs get the same
            // seed.
            const std::uint64_t seed = splitMix64(static_cast<std::uint64_t>(329 + 978 * column + row));
            addSeededBlock(mesh,
                           {.x = GhatStair.x1 + length * (column + 0.5),
                            .z = GhatStair.z0 + width * (row + 0.5),
                            .top = GhatPavingTop - 0.00029 * hashToUnit(seed),
                            .sizeX = length,
                            .sizeZ = width,
                            .height = 1.14,
                            .colour = stoneColour(216 * column + row),
                            .seed = seed,
                            .fine = true},
                           near);
        }
    }
}

// The outermost ring stays inside the radius of 1.337 that isSwept() keeps free of petals; a
// larger medallion needs a larger radius there.
void addMedallion(MeshBuilder& mesh) {
    addAnnulus(mesh, Medallion, 1.224, 0.064, 52, {Indigo, Paint});
    addAnnulus(mesh, Medallion, 1.303, 0.018, 56, {Brass, Metal});
    addAnnulus(mesh, Medallion, 1.163, 0.035, 56, {Cream, Paint});
    addPetalRosette(mesh, Medallion, 1.14, 16, Indigo, 0x375B65);
    addAnnulus(mesh, Medallion, 0.398, 0.028, 42, {Indigo, Paint});
    addPetalRosette(mesh, Medallion, 0.361, 8, Crimson, Brass);
}

void addStep(MeshBuilder& mesh, int step, bool near) {
    // Steps are counted from the platform's edge at GhatStair.x1 and go down towards -x.
    const double x = GhatStair.x1 - GhatTreadDepth * (step + 0.5), top = ghatTreadTop(step);
    addOrientedBox(mesh, {x, top - 0.598 - 0.00082, PlatformMiddle}, {0.182, 0.598, 1.8915},
                   {Slate, RoughStone});
    // Three blocks alternate with four, so the joints of one step do not continue in the next.
    const int blocks = step % 2 != 0 ? 3 : 4;
    const double width = GhatPavingWidth / blocks;
    const bool dark = step % 4 == 3;  // with a pale line near the edge
    for (int i = 0; i < blocks; ++i) {
        const double z = GhatStair.z0 + width * (i + 0.5);
        addSeededBlock(mesh,
                       {.x = x,
                        .z = z,
                        .top = top,
                        .sizeX = GhatTreadDepth,
                        .sizeZ = width,
                        .height = 0.278,
                        .colour = dark ? 0x837B73 : stoneColour(step + 56 * i),
                        .seed = splitMix64(static_cast<std::uint64_t>(77 + 37 * step + i)),
                        .fine = true},
                       near);
        if (!near || !dark) continue;
        // The line lies towards -x from the tread's middle, on the side of the next lower step.
        const double reach = width / 2 - 0.036, line = x - 0.118, y = top + 0.00057;
        addFlatStrip(mesh, {line, y, z - reach}, {line, y, z + reach}, 0.017, {Cream, Paint});
    }
}

}  // namespace

void addSeededBlock(MeshBuilder& mesh, const SeededBlock& block, bool near) {
    // The names are bound by position, in the order SeededBlock declares its fields. Most are
    // doubles, so reordering the struct would still compile and silently mix up the sizes.
    const auto [x, z, wantedTop, sizeX, sizeZ, height, colour, seed, fine] = block;
    const double top = wantedTop - 0.007 - 0.006 * hashToUnit(seed);
    // The far version is a plain box of fixed thickness: `height` and `fine` have no effect on it.
    if (!near) {
        addOrientedBox(mesh, {x, top - 0.1, z}, {sizeX / 2, 0.104, sizeZ / 2}, {colour, DressedStone});
        return;
    }
    const double a = hashToUnit(seed + 3), b = hashToUnit(seed + 5);
    const double bevel = fine ? 0.0031 + 0.0039 * a : 0.011 + 0.016 * a;
    const double cut = fine ? 0.009 + 0.015 * b : 0.021 + 0.039 * b;
    // Each block is drawn smaller than its place, which leaves joints of 0.004 along x and 0.006
    // along z.
    const double halfX = sizeX / 2 - 0.002, halfZ = sizeZ / 2 - 0.003;
    // The cut must leave some edge once the bevel has narrowed the top. A block 0.123 deep with a
    // bevel near 0.027 allows about 0.024, although the coarse cut can come close to 0.06.
    const double corner = std::min((std::min(halfX, halfZ) - bevel) * 0.772, cut);
    const Finish stone{colour, DressedStone};
    addChamferedBox(mesh, {{x, top - height, z}, halfX, halfZ, corner, height, 0, stone}, Caps::Bottom);
    // The bevelled part fills the distance from `top` up to the wanted top, so the seed moves the
    // start of the bevel and not the walking surface.
    addChamferedBox(mesh, {{x, top, z}, halfX, halfZ, corner, wantedTop - top, -bevel, stone});
}

void buildGhatPlatform(MeshBuilder& mesh, bool near) {
    // One count for each of the first five BoardwalkRuns, matched by index; a change to the runs
    // needs the same change here.
    constexpr int planks[] = {3, 1, 2, 1, 16};
    for (int i = 0; i < 5; ++i) buildPlankRun(mesh, BoardwalkRuns[i], planks[i], i + 1, near);
    addPaving(mesh, near);
    if (near) {
        addMedallion(mesh);
        // Spans the channel that water.cpp leads under the boardwalk at the same z, ChannelZ; the
        // two have to move together.
        addOrientedBox(mesh, {0, 0.133, -28.961}, {1.29, 0.023, 0.48}, {Indigo, Paint});
    }
    for (int step = 0; step < GhatTreads; ++step) addStep(mesh, step, near);
}

}  // namespace ghat
