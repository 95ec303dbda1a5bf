// Railings, lattice screens, divans, plinths and plank spans of the outer sites.
#include <algorithm>
#include <cmath>

#include "foundation/maths.h"
#include "world/layout/sites.h"
#include "world/places/ornaments.h"
#include "world/places/palette.h"
#include "world/places/structures.h"

using namespace places;

namespace {

// The middle line of a plan along its longer side, cut into equal bays.
struct Run {
    Vec3 start, end, along;
    double halfLength;

    // `direction` has to be the axis of the longer side: halfLength is the larger half size
    // whichever axis is passed, so the wrong one would carry the run past the plan. A plan of 6 by
    // 0.4 gives 3, with the ends 3 before and 3 behind the middle.
    Run(Rect plan, Vec3 direction) : along(direction) {
        const Vec3 half = halfOf(plan);
        halfLength = std::max(half.x, half.z);
        // Both ends lie at height 0; callers add their own heights, measured from the same zero as
        // `base`.
        start = middleOf(plan, 0) - halfLength * along;
        end = middleOf(plan, 0) + halfLength * along;
    }
};

void addBoard(MeshBuilder& mesh, const Run& run, double height, double halfWidth, Finish finish,
              Ends closed = Ends::Open) {
    addTimber(mesh, run.start + height * WorldUp, run.end + height * WorldUp, halfWidth, finish, closed);
}

// Four beams from the corners `side` before and behind `middle` to those `up` over and under it.
void addDiamond(MeshBuilder& mesh, Vec3 middle, Vec3 side, Vec3 up, double halfWidth, Finish finish) {
    for (const double j : {-1.0, 1.0})
        for (const double k : {-1.0, 1.0})
            addBeam(mesh, middle + j * side, middle + k * up, halfWidth, finish);
}

void addRailingBay(MeshBuilder& mesh, Vec3 foot, Vec3 step, int site) {
    const Vec3 middle = foot + 0.5 * step + 0.57 * WorldUp;
    if (site == WindSteps)
        return addDiamond(mesh, middle, 0.467 * step, 0.304 * WorldUp, 0.031, {0x765340, Timber});
    addBeam(mesh, foot + 0.39 * WorldUp, foot + 0.39 * WorldUp + step, 0.026, AmberTrim);
    addBeam(mesh, foot + 0.719 * WorldUp, foot + 0.719 * WorldUp + step, 0.034, {0xA35C32, Timber});
    addOrientedBox(mesh, middle, {0.039, 0.276, 0.039}, {RedWood, Timber});
}

// Runs for the near detail, on top of the cushion that addDivan has laid. `side` picks an end in z
// for the bolster and an end in x for the strip and its rosettes.
void addDivanBolsters(MeshBuilder& mesh, Rect plan, double base, int site) {
    const Vec3 half = halfOf(plan);
    const double b = 0.82 * half.x;
    const std::uint32_t band = site == WindSteps ? 0x2B5361 : 0x822E20;
    // Positions along the bolster's axis, with radii. The first and last radii are 0, which closes
    // the ends, and the step from b + 0.034 out to b + 0.049 leaves them hollow. The colours
    // mirror once a ring's colour is read as that of the stretch up to the next ring: Straw from
    // -b + 0.086 to -b + 0.092 answers Straw from b - 0.092 to b - 0.086. Moving a colour at one
    // end means moving its partner by that rule.
    const LatheRing bolster[] = {
        {-b - 0.034, 0, Amber, Cloth},     {-b - 0.049, 0.026, Straw, Cloth},
        {-b - 0.024, 0.039, band, Cloth},  {-b - 0.021, 0.096, band, Cloth},
        {-b, 0.123, Straw, Cloth},         {-b + 0.013, 0.132, band, Cloth},
        {-b + 0.062, 0.131, Brass, Cloth}, {-b + 0.086, 0.129, Straw, Cloth},
        {-b + 0.092, 0.129, band, Cloth},  {0, 0.126, band, Cloth},
        {b - 0.092, 0.129, Straw, Cloth},  {b - 0.086, 0.129, Brass, Cloth},
        {b - 0.062, 0.131, band, Cloth},   {b - 0.013, 0.132, Straw, Cloth},
        {b, 0.123, band, Cloth},           {b + 0.021, 0.096, band, Cloth},
        {b + 0.024, 0.039, Straw, Cloth},  {b + 0.049, 0.026, Amber, Cloth},
        {b + 0.034, 0, Amber, Cloth},
    };
    // The cushion of addDivan ends at 0.492 + 0.042 = 0.534 above the base; 0.002 more keeps the
    // flat strips out of its surface.
    const Vec3 seat = middleOf(plan, base + 0.536);
    for (const double side : {-1.0, 1.0}) {
        const double place = side * (0.966 * half.z - 0.174);
        // The widest ring has radius 0.132, so the bolster's lowest point is at 0.519 and sinks
        // 0.015 into the cushion instead of hovering over it.
        buildLathe(mesh, middleOf(plan, base + 0.651) + Vec3{0, 0, place}, bolster, 12, {1, 0, 0}, WorldUp);
        const Vec3 edge = seat + Vec3{0.893 * side * half.x, 0, 0}, reach{0, 0, 0.85 * half.z};
        addFlatStrip(mesh, edge - reach, edge + reach, 0.014, {Straw, Cloth});
        for (int j = -3; j <= 3; ++j)
            addPetalRosette(mesh, seat + Vec3{side * (0.893 * half.x - 0.077), 0, 0.188 * j * half.z}, 0.046,
                            4, site == WindSteps ? 0x2B8D84 : 0xD27925, Straw);
    }
}

}  // namespace

// The far detail keeps the two boards and the posts, which give the outline; caps, bay fillings
// and the closed ends of the lower board come with the near one. A square plan runs along x.
void addRailing(MeshBuilder& mesh, Rect plan, double base, int site, bool near) {
    const Vec3 half = halfOf(plan);
    const Run run(plan, half.z > half.x ? Vec3{0, 0, 1} : Vec3{1, 0, 0});
    addBoard(mesh, run, base + 0.151, 0.102, {Basalt, Paint}, near ? Ends::Both : Ends::Open);
    addBoard(mesh, run, base + 0.977, 0.071, {site == WindSteps ? Brass : RedWood, Timber});
    // Rounded up, so that a bay is at most 1.88 long: a railing of 5 gives 2.66, hence 3 bays of
    // 1.667 and four posts. The minimum of 1 keeps the division below valid for a plan without
    // length.
    const int bays = std::max(1, static_cast<int>(std::ceil(2 * run.halfLength / 1.88)));
    const Vec3 step = 2 * run.halfLength / bays * run.along;
    for (int i = 0; i <= bays; ++i) {
        const Vec3 foot = run.start + static_cast<double>(i) * step + base * WorldUp;
        addOrientedBox(mesh, foot + 0.537 * WorldUp, {0.083, 0.491, 0.083}, {DarkWood, Timber});
        if (!near) continue;
        addOrientedBox(mesh, foot + 0.834 * WorldUp, {0.124, 0.049, 0.124}, BrassTrim);
        // There is one post more than there are bays, so the last post has nothing after it.
        if (i < bays) addRailingBay(mesh, foot, step, site);
    }
}

// `top` has to lie more than 1.223 above `base`: the lattice fills the space from base + 1 to top
// - 0.223, and its rows would otherwise have no height or a negative one.
void addLatticeScreen(MeshBuilder& mesh, Rect plan, double base, double top, int site, bool near) {
    const Vec3 half = halfOf(plan);
    // A square plan runs along z here, while addRailing takes x for it.
    const Run run(plan, half.x > half.z ? Vec3{1, 0, 0} : Vec3{0, 0, 1});
    for (const double height : {base + 0.324, base + 1, top - 0.223}) {
        addBoard(mesh, run, height, 0.103, {0x592C22, Timber});
        // Lower and a little thicker than the board, so it shows as a metal edge along the bottom.
        addBoard(mesh, run, height - 0.047, 0.109, {0xB5763D, Metal});
    }
    // 3.5 bays for a unit of half length, at least 3: a half length of 2 gives 7 bays of 0.571.
    // The far detail has fewer and taller rows over the same height, so the screen covers the same
    // area in both.
    const int bays = std::max(3, static_cast<int>(std::ceil(3.5 * run.halfLength))), rows = near ? 3 : 2;
    const double width = 2 * run.halfLength / bays, height = (top - 0.223 - (base + 1)) / rows;
    for (int i = 0; i <= bays; ++i) {
        const Vec3 post = run.start + i * width * run.along;
        addBeam(mesh, post + base * WorldUp, post + top * WorldUp, 0.054, {DarkWood, Timber});
        // The closing post has been added; no bay follows it.
        if (i == bays) break;
        for (int row = 0; row < rows; ++row) {
            const Vec3 middle = post + width / 2 * run.along + (base + 1 + (row + 0.5) * height) * WorldUp;
            // Neighbours meet in their corners: the brass ones stand out a little, so that nothing flickers.
            const bool brass = (i + row) % 2 != 0;
            addDiamond(mesh, middle, width / 2 * run.along, height / 2 * WorldUp, brass ? 0.026 : 0.025,
                       {brass ? Brass : Jade, Metal});
            // The studs run in diagonals: bays 0, 3 and 6 in the lowest row, then 2 and 5 in the
            // one above.
            if (!near || (i + row) % 3 != 0) continue;
            addOrientedBox(mesh, middle, {0.081, 0.081, 0.081}, {site == FoldCamp ? RedWood : Teal, Paint},
                           Pi / 4);
            addBeam(mesh, middle - 0.43 * height * WorldUp, middle + 0.43 * height * WorldUp, 0.016,
                    BrassTrim);
        }
    }
}

// The divan is a stack of boxes scaled from the plan by `share`, and the far detail ends with it.
// Heights inside are measured from `base`.
void addDivan(MeshBuilder& mesh, Rect plan, double base, int site, bool near) {
    const Vec3 half = halfOf(plan);
    const auto addLayer = [&](double height, double share, double halfHeight, Finish finish) {
        addOrientedBox(mesh, middleOf(plan, base + height), {share * half.x, halfHeight, share * half.z},
                       finish);
    };
    // Each layer starts a little below the top of the one before, so no gap opens: they span 0.004
    // to 0.222, 0.21 to 0.374, 0.349 to 0.457 and 0.45 to 0.534. A change to one height has to
    // keep these overlaps, and the trimmings at 0.536 and 0.538 rest on the last figure.
    addLayer(0.113, 1, 0.109, {Basalt, Paint});
    addLayer(0.292, 0.913, 0.082, {DarkWood, Timber});
    addLayer(0.403, 1, 0.054, {0xAE8254, Timber});
    addLayer(0.492, 0.974, 0.042, {site == WindSteps ? 0x35545Cu : 0x944330u, Cloth});
    if (!near) return;
    addDivanBolsters(mesh, plan, base, site);
    for (const double side : {-1.0, 1.0}) {
        // A trace above the strips that it crosses.
        const Vec3 hem = middleOf(plan, base + 0.538) + Vec3{0, 0, 0.816 * side * half.z};
        const Vec3 reach{0.951 * half.x, 0, 0};
        addFlatStrip(mesh, hem - reach, hem + reach, 0.049, {Brass, Cloth});
    }
}

void addPlinth(MeshBuilder& mesh, Rect plan, double top, bool near, std::uint32_t slabColour) {
    const Vec3 half = halfOf(plan);
    const double body = top - 0.312;
    addOrientedBox(mesh, middleOf(plan, body - 1.6), {0.978 * half.x, 1.6, 0.978 * half.z},
                   {0x6A5244, RoughStone});
    addChamferedBox(
        mesh,
        {middleOf(plan, body - 0.04), half.x - 0.13, half.z - 0.13, 0.135, 0.123, 0.062, {Basalt, Paint}});
    addOrientedBox(mesh, middleOf(plan, body + 0.12), {half.x, 0.047, half.z}, {0x9D7D59, RoughStone});
    addTrimmedRectSlab(mesh, plan, top, 0.145, slabColour, near);
    // Sits within the height of the stone course above, 0.094 against 0.12 from the body, and
    // stands out 0.041 past it.
    if (near)
        addOrientedBox(mesh, middleOf(plan, body + 0.094), {half.x + 0.041, 0.016, half.z + 0.041},
                       BrassTrim);
}

// `from` and `to` are the middles of the two ends at the height of the upper face, and the
// thickness goes down from there. They must differ, since the direction between them is normalised
// below.
void addPlankSpan(MeshBuilder& mesh, const PlankSpan& span, bool near) {
    const auto& [from, to, half, thickness, colour] = span;
    // The top faces up whichever way the half width points.
    const Vec3 side = cross(half, to - from).y < 0 ? -half : half;
    const Vec3 a0 = from - side, a1 = from + side, b1 = to + side, b0 = to - side;
    const Vec3 down = -thickness * WorldUp;
    constexpr Finish end{PaleStone, RoughStone}, flank{Basalt, Paint};
    addQuad(mesh, a0, a1, b1, b0, {colour, Paving});
    addQuad(mesh, a0 + down, b0 + down, b1 + down, a1 + down, {Soot, RoughStone});
    addQuad(mesh, a0, a0 + down, a1 + down, a1, end);
    addQuad(mesh, b1, b1 + down, b0 + down, b0, end);
    addQuad(mesh, a1, a1 + down, b1 + down, b1, flank);
    addQuad(mesh, b0, b0 + down, a0 + down, a0, flank);
    const Vec3 head = to - 0.25 * normalize3(to - from);  // before the posts that may stand there
    // Both signs are visited, so the edges can use `half` as given, without the correction made
    // for `side`.
    for (const double edge : {-1.0, 1.0}) {
        addTimber(mesh, from + edge * half, head + edge * half, 0.049, BronzeTrim,
                  near ? Ends::Both : Ends::Open);
        if (near) addBeam(mesh, from + 0.839 * edge * half, head + 0.839 * edge * half, 0.016, BrassTrim);
    }
    if (!near) return;
    for (int cleat = 1; cleat <= 11; ++cleat) {
        // The cleats stand at twelfths of the span with none on the ends: a span of 12 has them at
        // 1 to 11. The divisor has to stay a double, as whole-number division would put them all
        // at `from`.
        const Vec3 at = from + cleat / 12.0 * (to - from) + 0.003 * WorldUp;
        addBeam(mesh, at - 0.964 * half, at + 0.964 * half, 0.011, {Basalt, Paint});
    }
}
