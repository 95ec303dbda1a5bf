// Around the berth of the Rain House: balustrade, two pennant posts, planters and basins.
// Metres from the site.
#include <span>

#include "foundation/maths.h"
#include "world/layout/lamps.h"
#include "world/layout/site_beds.h"
#include "world/places/palette.h"
#include "world/places/site_meshes.h"

using namespace places;

namespace {

// Sets up the berth's surroundings from boxes, beams and lathe rings: one long balustrade with a
// short return at each end, the pennant posts, planters and basins. The balustrade is split into
// equal bays that share their posts, and side, -1 or 1, mirrors the returns and pennants across z
// = 0. From afar the lattice, pennants, basin water and small trims are left out, and the turned
// posts become plain boxes. Heights are absolute, with feet at y = 0.
constexpr Finish PaleTrim{PaleStone, RoughStone}, HoneyTrim{HoneyStone, RoughStone};
constexpr Finish WhiteTrim{Limestone, RoughStone}, DarkTrim{Basalt, Paint};

struct Bay {
    Vec3 start, step;
};

void addBalustradePost(MeshBuilder& mesh, Vec3 foot, bool near) {
    const auto addPart = [&](double height, double half, double halfHeight, Finish finish) {
        addOrientedBox(mesh, foot + height * WorldUp, {half, halfHeight, half}, finish);
    };
    addPart(0.541, 0.109, 0.45, DarkTrim);
    addPart(0.922, 0.143, 0.086, PaleTrim);
    addPart(1.033, 0.167, 0.046, WhiteTrim);
    if (!near) return;
    addPart(0.298, 0.139, 0.07, {DarkWood, RoughStone});
    addPart(0.801, 0.122, 0.047, BrassTrim);
}

// Three stone diamonds, a teal rod through the middle one, and a brass line on the handrail.
void addBayLattice(MeshBuilder& mesh, const Bay& bay) {
    // One sixth of the bay is half a diamond's width, so three fill the bay tip to tip: a bay of
    // 1.8 has centres at 0.3, 0.9 and 1.5 and a side of 0.3. They reach from 0.268 to 0.88, which
    // sinks their tips into the rails whose faces lie at 0.274 and 0.869.
    const Vec3 side = vectorLength(bay.step) / 6 * normalize3(bay.step), up = 0.306 * WorldUp;
    // The lower beams are a little thinner, so that nothing flickers where they meet the upper ones.
    constexpr Finish lower{0x89715D, RoughStone};
    for (int j = 0; j < 3; ++j) {
        const Vec3 centre = bay.start + (j + 0.5) / 3 * bay.step + 0.574 * WorldUp;
        const Vec3 bottom = centre - up, top = centre + up;
        addBeam(mesh, bottom, centre - side, 0.033, lower);
        addBeam(mesh, centre - side, top, 0.034, HoneyTrim);
        addBeam(mesh, top, centre + side, 0.034, HoneyTrim);
        addBeam(mesh, centre + side, bottom, 0.033, lower);
        if (j == 1) addBeam(mesh, bottom, top, 0.022, {Teal, Paint});
    }
    // The handrail's top is at 0.995 + 0.054 = 1.049, so the line lies 2 mm above it.
    const Vec3 rail = bay.start + 1.051 * WorldUp;
    addFlatStrip(mesh, rail, rail + bay.step, 0.019, {0x80623F, Metal});
}

void addBalustrade(MeshBuilder& mesh, Vec3 from, Vec3 to, int bays, bool near) {
    struct Rail {
        double height, halfWidth;
        Finish finish;
    };
    static constexpr Rail rails[] = {{-0.163, 0.252, PaleTrim},
                                     {0.155, 0.119, HoneyTrim},
                                     {0.995, 0.054, WhiteTrim},
                                     {0.91, 0.041, DarkTrim}};
    for (const auto& [height, halfWidth, finish] : rails)
        addBeam(mesh, from + height * WorldUp, to + height * WorldUp, halfWidth, finish);

    // Expects at least one bay. The long run of 18 in 10 bays gives a step of 1.8.
    const Vec3 step = 1.0 / bays * (to - from);
    for (int i = 0; i <= bays; ++i) {
        const Vec3 foot = from + static_cast<double>(i) * step;
        // A short run ends at the post of the long one.
        if (i < bays || bays > 7) addBalustradePost(mesh, foot, near);
        if (i < bays && near) addBayLattice(mesh, {foot, step});
    }
}

constexpr LatheRing PennantPostProfile[] = {
    {0.69, 0.322, Basalt, Paint}, {0.86, 0.288, PaleStone, Paint},  {0.911, 0.311, Brass, Metal},
    {0.963, 0.311, Soot, Paint},  {1.013, 0.223, 0x963F29, Timber}, {2.739, 0.161, Soot, Paint},
    {2.791, 0.224, Brass, Metal}, {2.852, 0.241, Basalt, Paint},    {2.948, 0.22, Teal, Paint},
    {3.512, 0.174, Brass, Metal}, {3.623, 0.248, Soot, Paint},      {3.675, 0.247, 0xFFCF75, TerraceLamp},
    {4.001, 0.179, Brass, Metal}, {4.071, 0.225, Basalt, Paint},    {4.146, 0.203, Brass, Metal},
    {4.195, 0, Brass, Metal},
};

void addPennant(MeshBuilder& mesh, Vec3 post, double side) {
    constexpr int pieces = 12;
    // The upper edge, hanging just under the bar at 3.46. It drifts 0.17 in x as the bar does,
    // with sine waves for the folds, and side mirrors the z direction alone.
    const auto top = [&](int i) {
        const double f = static_cast<double>(i) / pieces;
        return Vec3{post.x - 0.17 * f + 0.061 * sinExact(8 * f), 3.437 - 0.314 * f + 0.058 * sinExact(7 * f),
                    post.z + (0.932 * f + 0.19) * side};
    };
    // Hangs from the upper edge, so both share the same folds; the drop narrows from 0.68 at the
    // post to 0.43 at the tip.
    const auto bottom = [&](int i) {
        const double f = static_cast<double>(i) / pieces;
        return top(i) + Vec3{-0.037, -0.68 * (1 - 0.37 * f), -0.02 * side};
    };
    // Neighbouring pieces take their common edge from the same two functions, which leaves no
    // seam. Pieces 2 and 11, the second from either end, form the light stripes.
    for (int i = 1; i <= pieces; ++i)
        addQuad(mesh, top(i - 1), top(i), bottom(i), bottom(i - 1),
                {i == 2 || i == 11 ? 0xEFA953u : 0xB4412Au, Cloth});
}

void addPennantLampPost(MeshBuilder& mesh, Vec3 lamp, double side, bool near) {
    // Drops the lamp's own height; from it only x and z are used.
    const Vec3 foot{lamp.x, 0, lamp.z};
    // The three blocks stack without gaps: -0.109 + 0.28 = 0.171, then 0.587, and the last ends at
    // 0.712, above the first ring of the post at 0.69.
    addChamferedBox(mesh, {foot - 0.109 * WorldUp, 0.46, 0.46, 0.13, 0.28, -0.04, PaleTrim});
    addChamferedBox(mesh, {foot + 0.171 * WorldUp, 0.42, 0.42, 0.112, 0.416, -0.065, {Basalt, RoughStone}});
    addChamferedBox(mesh, {foot + 0.587 * WorldUp, 0.355, 0.355, 0.071, 0.125, 0.011, WhiteTrim});
    if (!near) {
        addOrientedBox(mesh, foot + 2.146 * WorldUp, {0.192, 1.47, 0.192}, {0x8E3D2C, Paint});
        addOrientedBox(mesh, foot + 3.76 * WorldUp, {0.22, 0.39, 0.22}, {0xECAA44, Polished});
        return;
    }
    buildLathe(mesh, foot, PennantPostProfile, 12);
    for (int i = 0; i < 4; ++i) {
        const Vec3 out = ringDirection(i, 4);
        addBeam(mesh, foot + 3.62 * WorldUp + 0.234 * out, foot + 4.128 * WorldUp + 0.188 * out, 0.018,
                DarkTrim);
        // The rods taper with the shaft, whose radius goes from 0.223 to 0.161, and so stay just
        // outside it.
        addBeam(mesh, foot + 1.016 * WorldUp + 0.235 * out, foot + 2.719 * WorldUp + 0.178 * out, 0.013,
                {HoneyStone, Metal});
    }
    addBeam(mesh, foot + 3.46 * WorldUp, foot + Vec3{-0.17, 3.46, 1.21 * side}, 0.029, BrassTrim);
    addPennant(mesh, foot, side);
}

// The body ends at 0.43, where the rim begins. The fill comes up to 0.501, 9 mm above the rim's
// top, and is drawn in by 0.132 on all sides.
void addPlanter(MeshBuilder& mesh, Rect bed) {
    const Vec3 half = halfOf(bed);
    addOrientedBox(mesh, middleOf(bed, 0.1845), {half.x, 0.2455, half.z}, {0x93806B, RoughStone});
    addOrientedBox(mesh, middleOf(bed, 0.461), {half.x, 0.031, half.z}, HoneyTrim);
    addOrientedBox(mesh, middleOf(bed, 0.493), {half.x - 0.132, 0.008, half.z - 0.132}, {0x44382C, Cloth});
}

void addBasin(MeshBuilder& mesh, Rect plan, bool near) {
    constexpr double inset = 0.003;  // keeps the body behind the faces of its kerb
    const Vec3 half = halfOf(plan), middle = middleOf(plan, 0.216);
    addOrientedBox(mesh, middleOf(plan, 0.029), {half.x - inset, 0.142, half.z - inset},
                   {0x685143, RoughStone});
    for (const double side : {-1.0, 1.0}) {
        addOrientedBox(mesh, middle + Vec3{0, 0, side * (half.z - 0.057)}, {half.x, 0.071, 0.057}, HoneyTrim);
        // Fits between the two long kerbs, running 1 mm into them so that the corners close
        // without overlapping outer faces.
        addOrientedBox(mesh, middle + Vec3{side * (half.x - 0.057), 0, 0}, {0.057, 0.071, half.z - 0.113},
                       HoneyTrim);
    }
    if (near)
        addOrientedBox(mesh, middleOf(plan, 0.196), {half.x - 0.114, 0.021, half.z - 0.114},
                       {0x3B7C75, BasinWater});
}

}  // namespace

void buildMooringRails(MeshBuilder& mesh, bool near) {
    constexpr double edge = 31.985, reach = 9;
    addBalustrade(mesh, {edge, 0, -reach}, {edge, 0, reach}, 10, near);
    for (const double side : {-1.0, 1.0}) {
        // Runs towards the edge, so the post it leaves out is the one the long run has already set
        // at that corner.
        addBalustrade(mesh, {26.8, 0, reach * side}, {edge, 0, reach * side}, 3, near);
        // Passes over the first lamp. The sign test gives each of the others to the side it stands
        // on and turns its pennant away from the middle; a lamp at z = 0 would get no post.
        for (const Vec3& lamp : std::span(RainHouseLamps).subspan<1>())
            if (lamp.z * side > 0) addPennantLampPost(mesh, lamp, side, near);
    }
    for (const Rect& bed : rainHouseBeds()) addPlanter(mesh, bed);
    for (const Rect& basin : rainHouseBorders()) addBasin(mesh, basin, near);
}
