// The stair that every flight of the hall shares, and the one from the hold to the main deck.
#include <algorithm>

#include "foundation/maths.h"
#include "vimana/hall_builders.h"
#include "vimana/hull.h"
#include "vimana/parts.h"

namespace hall {
namespace {

// Builds stairs from boxes, beams, strips and lathed shapes appended to one mesh. addStairFlight
// turns two centre-line points into a Flight, whose derived directions place the treads, then the
// edge beams, shoes and handrails of both sides. The tread count and the inner flag decide which
// ornaments a flight gets. addInnerStair uses the same routine for the flight up from the hold,
// then adds the well, partitions and deck inlay from fixed hall coordinates.
struct Flight {
    Vec3 foot, top;
    double halfWidth;
    int treads;
    bool inner;

    // From here on the fields are worked out from foot and top in the order they stand: run, then
    // length, forward and across. Moving one above what it reads would use it before it is set.
    Vec3 run = Vec3{top.x - foot.x, 0, top.z - foot.z};
    double length = vectorLength(run), rise = top.y - foot.y;
    // The floor of 1e-6 avoids a division by zero when foot and top share x and z; forward is then
    // zero.
    Vec3 forward = run * (1 / std::max(length, 1e-6));
    Vec3 across = rightOf(forward);
    double yaw = atan2Exact(forward.x, forward.z);

    // An outer flight is told apart by its number of treads alone, so SternStairSteps and
    // SideStairSteps have to differ; with another count it is neither kind.
    bool isGangway() const { return !inner && treads == SternStairSteps; }
    bool isSideStair() const { return !inner && treads == SideStairSteps; }
    Vec3 at(double along, double height, double side) const {
        return foot + along * forward + height * WorldUp + side * across;
    }
};

void addTread(MeshBuilder& mesh, const Flight& flight, int k) {
    const double w = flight.halfWidth, n = flight.treads;
    const double thickness = k == 0 && !flight.inner ? 0.022 : 0.052;
    // Plates reach half a step either way and are clipped at the ends. With 10 treads over 5
    // metres, plate 0 covers 0 to 0.25, plate 1 covers 0.25 to 0.75 and plate 10 covers 4.75 to 5.
    const double start = std::max((k - 0.5) / n, 0.0) * flight.length;
    const double end = std::min((k + 0.5) / n, 1.0) * flight.length;
    const double y = k / n * flight.rise;
    const auto addBar = [&](double along, double height, Vec3 half, Finish finish) {
        addOrientedBox(mesh, flight.at(along, height, 0), half, finish, flight.yaw);
    };

    addBar((start + end) / 2, y - thickness / 2, {w, thickness / 2, (end - start) / 2},
           {k % 3 == 0 ? 0x82472Cu : 0x985735u, StairTread});
    if (k > 0) {
        // Half the riser's height. For a step of 0.2 the bar runs from y - 0.203 to y - 0.021, so
        // it enters the plates below and above. The lower bound keeps the bar's half height
        // positive on a nearly level flight.
        const double riser = std::max(flight.rise / n, thickness) / 2;
        addBar(start + 0.037, y - riser - 0.012, {w - 0.034, riser - 0.009, 0.021},
               {k % 4 == 0 ? 0x293648u : 0x5D3127u, StairRiser});
        // The nosing's top is 0.00055 above the tread and the inlays lie at 0.00082, so neither
        // shares a plane with the wood or with the other.
        addBar(start + 0.017, y - 0.02045, {w + 0.003, 0.021, 0.016}, Brass);
        if (k % 3 == 0 || k == flight.treads)
            addBar(start + 0.015, y - 0.065, {w - 0.041, 0.009, 0.005}, Bronze);
    }

    const auto addInlay = [&](double side, double width, Finish finish) {
        addStrip(mesh, flight.at(start, y + 0.00082, side), flight.at(end, y + 0.00082, side), width, finish,
                 WorldUp);
    };
    for (const double side : Sides) {
        addInlay(side * (w - 0.155), 0.025, Brass);
        addInlay(side * (w - 0.206), 0.046, Indigo);
        if (!flight.isSideStair()) addInlay(side * (w - 0.24), 0.012, BrightBrass);
    }
}

// The heavy beam and shoe under each edge of the stern stair.
void addGangwayShoe(MeshBuilder& mesh, const Flight& flight, Vec3 foot, Vec3 top, double side) {
    // 0.087 is a share of the whole climb, while the 0.113 below is a distance, because forward
    // has unit length.
    const Vec3 heel = foot + 0.087 * (flight.top - flight.foot) - 0.144 * WorldUp;
    const Vec3 shoe = foot + 0.113 * flight.forward;
    const Vec3 outward = 0.08 * side * flight.across;
    addBeam(mesh, heel, top - 0.128 * WorldUp, 0.081, {0x5F3425, HeavyTimber});
    addBeam(mesh, heel + 0.031 * WorldUp + outward, top - 0.094 * WorldUp + outward, 0.014, Verdigris);
    addOrientedBox(mesh, shoe + 0.023 * WorldUp, {0.097, 0.041, 0.149}, {0x53403A, Metal}, flight.yaw);
    addOrientedBox(mesh, shoe + 0.057 * WorldUp, {0.102, 0.021, 0.127}, Brass, flight.yaw);
    addBeam(mesh, shoe + 0.037 * WorldUp, heel, 0.057, {0x714032, HeavyTimber});
}

void addLantern(MeshBuilder& mesh, const Flight& flight, Vec3 postTop, bool first) {
    if (flight.isGangway()) {
        const double head = first ? 0.326 : 0.152;
        const LatheRing lantern[] = {
            {0.051, 0.064, Brass},       {0.078, 0.097, {0xFFB349, Glow}},   {head, 0.081, Brass},
            {head + 0.014, 0.104, Wood}, {head + 0.028, 0.067, BrightBrass}, {head + 0.041, 0, Brass},
        };
        buildLathe(mesh, postTop, lantern, 7);
    } else if (first) {
        constexpr LatheRing Lantern[] = {
            {0.070, 0.064, Bronze},  {0.106, 0.077, {0xFFAD43, StepLantern}},
            {0.269, 0.076, Brass},   {0.285, 0.079, Verdigris},
            {0.360, 0, BrightBrass},
        };
        buildLathe(mesh, postTop, Lantern, 8);
    }
}

void addHandrail(MeshBuilder& mesh, const Flight& flight, Vec3 foot, double side) {
    const bool low = flight.isSideStair();
    const double height = low ? 0.716 : 0.854;
    const Vec3 slope = flight.top - flight.foot;
    // The rails cover part of the climb, so the end posts stand in from foot and top: a side
    // stair's begin at 12.4 percent and stop at 92.7.
    const Vec3 start = foot + (low ? 0.124 : 0.032) * slope, end = foot + (low ? 0.927 : 0.978) * slope;
    const auto addRail = [&](double y, double width, Finish finish) {
        addBeam(mesh, start + y * WorldUp, end + y * WorldUp, width, finish);
    };
    addRail(height, 0.042, {0x714032, side < 0 ? LeftHandrail : RightHandrail});
    addRail(height + 0.043, 0.014, Brass);
    addRail(0.41, 0.02, Verdigris);

    // Counts the gaps, not the posts: the loop includes both ends, giving 2, 5 or 6 posts. It must
    // stay above zero, as the post position divides by it.
    const int posts = low ? 1 : flight.inner ? 4 : 5;
    for (int i = 0; i <= posts; ++i) {
        const Vec3 post = start + double(i) / posts * (end - start), head = post + height * WorldUp;
        addOrientedBox(mesh, post + height / 2 * WorldUp, {0.031, height / 2, 0.031}, Wood);
        for (const double collar : {0.141, height - 0.069})
            addOrientedBox(mesh, post + collar * WorldUp, {0.045, 0.023, 0.045}, Brass);
        if (i != 0 && i != posts) continue;
        addOrientedBox(mesh, head, {0.049, 0.053, 0.049}, Bronze);
        addChamferedBox(mesh, {head + 0.053 * WorldUp, 0.049, 0.049, 0.016, 0.042, -0.032, BrightBrass});
        if (!flight.inner) addLantern(mesh, flight, head, i == 0);
    }
}

}  // namespace

void addStairFlight(MeshBuilder& mesh, Vec3 foot, Vec3 top, double halfWidth, int treads, bool inner) {
    const Flight flight{foot, top, halfWidth, treads, inner};
    // One plate more than treads: plate 0 lies at the foot and the last is level with top.
    for (int k = 0; k <= treads; ++k) addTread(mesh, flight, k);
    for (const double side : Sides) {
        const Vec3 offset = side * (halfWidth - 0.046) * flight.across;
        const Vec3 lower = foot + offset, upper = top + offset;
        addBeam(mesh, lower + 0.026 * flight.forward + 0.033 * WorldUp, upper + 0.033 * WorldUp, 0.048,
                DarkWood);
        addBeam(mesh, lower + 0.02 * flight.forward + 0.091 * WorldUp, upper + 0.091 * WorldUp, 0.013,
                Bronze);
        if (flight.isGangway()) addGangwayShoe(mesh, flight, lower, upper, side);
        addHandrail(mesh, flight, lower, side);
    }
}

namespace {

// One long side of the stair's well, seen from above: the x of each of its lines.
struct WellFlank {
    double wall, beam, bead, rail;
};
// The rows mirror each other about x = -1.9; both walls, for example, lie 0.838 from it. A change
// in one row needs its opposite in the other.
constexpr WellFlank WellFlanks[] = {
    {-2.738, -2.701, -2.698, -2.711},
    {-1.062, -1.099, -1.102, -1.089},
};

void addWellFlank(MeshBuilder& mesh, const WellFlank& x) {
    addOrientedBox(mesh, {x.wall, 1.5, 0.48}, {0.057, 1.04, 2.08}, {0x7C412B, Timber});
    addOrientedBox(mesh, {x.beam, 2.62, 0.27}, {0.056, 0.08, 2.29}, {0x612E1E, Timber});
    addOrientedBox(mesh, {x.beam, 2.731, 0.27}, {0.061, 0.031, 2.29}, Brass);
    addOrientedBox(mesh, {x.bead, 2.555, 0.27}, {0.023, 0.014, 2.29}, Bronze);

    for (int i = 0; i < 5; ++i) {
        // Five posts, from -2.02 to 2.57. The rails below run between the same two ends and the
        // knob stands on the last post, so these numbers change together.
        const double z = -2.02 + 1.1475 * i;
        addOrientedBox(mesh, {x.rail, 3.137, z}, {0.042, 0.437, 0.042}, Wood);
        for (const double y : {2.777, 3.448, 3.552})
            addOrientedBox(mesh, {x.rail, y, z}, {0.054, 0.031, 0.054}, Brass);
    }
    constexpr LatheRing Knob[] = {
        {0, 0.08, Wood},       {0.072, 0.078, Bronze}, {0.094, 0.067, BrightBrass},
        {0.153, 0.041, Brass}, {0.169, 0, Brass},
    };
    buildLathe(mesh, {x.rail, 3.561, 2.57}, Knob, 10);

    const struct {
        double y, halfWidth;
        Finish finish;
    } rails[] = {{2.960, 0.019, Verdigris},
                 {3.266, 0.019, Verdigris},
                 {3.576, 0.042, Wood},
                 {3.619, 0.009, BrightBrass}};
    for (const auto& rail : rails)
        addBeam(mesh, {x.rail, rail.y, -2.02}, {x.rail, rail.y, 2.57}, rail.halfWidth, rail.finish);
}

void addWellEnds(MeshBuilder& mesh) {
    addOrientedBox(mesh, {LowerStairX, 1.5796, 2.609}, {0.78, 1.12, 0.048}, Wood);
    addOrientedBox(mesh, {LowerStairX, 2.62, -2.06}, {0.78, 0.08, 0.04}, Wood);
    // The upper two, with the wooden one below, meet the rails of addWellFlank at equal heights.
    // The other end has just a panel that stops at 2.6996, which leaves the way off the stair
    // open.
    for (const double y : {2.713, 2.96, 3.266})
        addOrientedBox(mesh, {LowerStairX, y, -2.02}, {0.78, 0.029, 0.035}, Bronze);
    addOrientedBox(mesh, {LowerStairX, 3.576, -2.02}, {0.78, 0.029, 0.035}, Wood);
}

// The wall that closes the hold beside the foot of the stair.
void addHoldPartition(MeshBuilder& mesh, double x, double z, double halfWidth) {
    addOrientedBox(mesh, {x, 1.5, z}, {halfWidth, 1.04, 0.069}, {0x7C412B, Timber});
    for (const double y : {0.576, 2.401}) {
        addOrientedBox(mesh, {x, y, -1.627}, {halfWidth, 0.079, 0.027}, Indigo);
        for (const double edge : {-0.069, 0.069})
            addOrientedBox(mesh, {x, y + edge, -1.656}, {halfWidth, 0.011, 0.009}, Brass);
    }
}

// Inlaid on the deck in front of the stair's head.
void addDeckChevrons(MeshBuilder& mesh) {
    for (const double side : Sides)
        for (int j = 0; j < 3; ++j) {
            // Both arms start on the centre line at z and spread away from the stair, so each
            // chevron points at it; the tips are at 2.893, 3.072 and 3.251.
            const double z = 2.893 + 0.179 * j;
            addStrip(mesh, {LowerStairX, 2.70082, z}, {LowerStairX + 0.319 * side, 2.70082, z + 0.21}, 0.047,
                     {j == 1 ? 0x375A60u : 0xC1984Du, Polished}, WorldUp);
        }
}

}  // namespace

void addInnerStair(MeshBuilder& mesh) {
    // 0.78 is also the half width of the pieces in addWellEnds, so the two change together.
    addStairFlight(mesh, {LowerStairX, HoldFloor, LowerStairFoot}, {LowerStairX, MainDeck, InnerStairsZ},
                   0.78, LowerStairSteps, true);
    for (const WellFlank& flank : WellFlanks) addWellFlank(mesh, flank);
    addWellEnds(mesh);
    addHoldPartition(mesh, -3.04, -1.531, 0.36);
    addHoldPartition(mesh, 1.14, -1.469, 2.26);
    addDeckChevrons(mesh);
}

}  // namespace hall
