/*
 * Builds a coil from a brass ring, two discs and a wire of three turns, appending to the frame's
 * mesh at points given from the eye. buildLiftCoil makes a CoilFrame from the yaw and draws the
 * whole, unbroken coil. The disc and the winding can also be drawn alone with a caller's own
 * frame, and the winding can be shown burst, with small discs glowing at its loose ends. Both
 * count on new vertices being numbered in the order they are added.
 */
#include "moving/lift_coil.h"

#include <cmath>

#include "foundation/maths.h"
#include "foundation/shaping.h"
#include "moving/outdoor_palette.h"
#include "world/layout/errand_spots.h"

namespace {

constexpr int Turns = 3;
constexpr double BreakAt = 1.263;  // turns

struct WindingRing {
    Vec3 centre, radial;
    double turn, bend;  // bend 0..1: how far the burst has pushed it aside
    bool missing;
};

// The stronger bend is tested first, since it passes the weaker test too. Where the wire is sound,
// the middle turn is darker, so the turns can be told apart.
std::uint32_t windingColour(const WindingRing& ring) {
    if (ring.bend > 0.53) return 0x371A18;
    if (ring.bend > 0.15) return 0x723317;
    return 1 <= ring.turn && ring.turn < 2 ? 0xC95219 : 0xFF9634;
}

}  // namespace

void buildLiftCoil(const MovingFrameContext& context, Vec3 centre, double yaw) {
    if (vectorLength(centre) > 32) return;
    const Vec3 forward = directionFromYaw(yaw);
    const CoilFrame frame{context, rightOf(forward), forward};
    addTorus(context.mesh, centre, frame.side, WorldUp, 0.202, 0.016, 0.017, 24, 5, {Brass, Enamel});
    addCoilDisc(frame, centre + 0.057 * forward, 0.163, 0.061, {0x17414A, BoatMetal}, 18);
    addCoilDisc(frame, centre, 0.069, 0.077, {0x50D4BF, SmallLamp}, 14);
    addCoilWinding(frame, centre - 0.019 * forward, true);
}

void addCoilDisc(const CoilFrame& frame, Vec3 centre, double radius, double depth, Finish finish, int count) {
    MeshBuilder& mesh = frame.context.mesh;
    const Vec3 back = -frame.forward, behind = centre + depth * back;
    const std::uint32_t middle = addVertex(mesh, behind, back, finish);
    for (int k = 0; k < count; ++k) {
        // Three vertices a step: the front rim, the back rim for the wall, and the back rim again
        // with a normal straight back, so the flat face keeps a crisp edge. The index sums below
        // rely on this order; with 6 steps the last one, k = 5, joins middle + 16 to middle + 1.
        const Vec3 ring = ringDirection(k, count), radial = ring.z * WorldUp + ring.x * frame.side;
        const Vec3 rim = behind + 0.91 * radius * radial;
        addVertex(mesh, centre + radius * radial, radial, finish);
        addVertex(mesh, rim, normalize3(radial + 0.43 * back), finish);
        addVertex(mesh, rim, back, finish);
    }
    for (int k = 0; k < count; ++k) {
        const std::uint32_t here = middle + 1 + 3 * k, next = middle + 1 + 3 * ((k + 1) % count);
        addTriangleIndices(mesh, middle, here + 2, next + 2);
        addTriangleIndices(mesh, here, next, here + 1);
        addTriangleIndices(mesh, here + 1, next, next + 1);
    }
}

void addCoilWinding(const CoilFrame& frame, Vec3 centre, bool intact) {
    MeshBuilder& mesh = frame.context.mesh;
    const int perTurn = vectorLength(frame.context.fromEye(stageSpotA1)) <= 10 ? 24 : 14;
    const auto ringAt = [&](int i) {
        WindingRing ring;
        ring.turn = static_cast<double>(i) / perTurn;
        const double toBreak = std::abs(ring.turn - BreakAt);
        ring.missing = !intact && toBreak < 0.115;
        // Full within 0.147 turns of the break and nil from 0.563, so the rings beside the gap are
        // bent the most. The radius then goes from 0.163 to 0.24 before the break and to 0.085
        // after it, which parts the two ends.
        ring.bend = intact ? 0 : ramp(toBreak, 0.563, -0.416);
        const double angle = 2 * Pi * ring.turn;
        ring.radial = sinExact(angle) * frame.side + cosExact(angle) * WorldUp;
        const double radius = 0.163 + ring.bend * (ring.turn < 1.26 ? 0.077 : -0.078);
        ring.centre = centre + radius * ring.radial - (0.057 * ring.bend + 0.021 * ring.turn) * frame.forward;
        return ring;
    };

    Vec3 ends[2];  // of the wire, on both sides of the break
    bool found[2] = {};
    bool joined = false;
    for (int i = 0; i <= Turns * perTurn; ++i) {
        const WindingRing ring = ringAt(i);
        if (ring.missing) {
            joined = false;
            continue;
        }
        if (ring.bend > 0.91 && std::abs(ring.turn - BreakAt) < 0.19) {
            const int side = ring.turn > BreakAt;
            // Before the break later rings overwrite, after it the first one stays, so both ends
            // lie next to the gap. At 14 rings a turn, 17 to 19 are missing and the ends are rings
            // 16 and 20.
            if (side == 0 || !found[side]) ends[side] = ring.centre;
            found[side] = true;
        }
        const std::uint32_t colour = windingColour(ring);
        const Vec3 around[4] = {ring.radial, frame.forward, -ring.radial, -frame.forward};
        const auto base = static_cast<std::uint32_t>(mesh.vertices.size());
        for (const Vec3& normal : around)
            addVertex(mesh, ring.centre + 0.0113 * normal, normal, {colour, SmallFitting});
        // base - 4 is the ring before this one, so nothing else may add vertices inside the loop.
        // After a gap joined is false, and no wire spans it.
        if (joined) joinRows(mesh, base - 4, 2, 4, true, true);
        joined = true;
    }
    for (int side = 0; side < 2; ++side)
        if (found[side]) addCoilDisc(frame, ends[side], 0.019, 0.019, {0xFF3712, AlarmLamp}, 6);
}
