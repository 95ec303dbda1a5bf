// Two boats sail between the four berths by timetable. One that passes the player's burning lamp answers it.
#include <cmath>

#include "foundation/maths.h"
#include "journey/boats.h"
#include "journey/lamp.h"
#include "moving/cloth_and_rope.h"
#include "moving/hall_parts.h"
#include "moving/lofted_hull.h"
#include "moving/members.h"
#include "moving/mooring_stage.h"
#include "moving/outdoor_palette.h"
#include "world/layout/sites.h"

namespace {

// Puts two boats and the dressing of their berths into the frame's mesh; nothing is kept from one
// frame to the next. The entry function asks for each boat's pose, dresses both of its berths,
// then passes the pose on together with the weight of its lamp answer. The hull is appended first,
// then the signal mast and the near parts if the eye is close enough. The tilt comes last, because
// it rewrites the vertices that this boat has appended.
struct Vessel {
    int berths[2];
    std::uint32_t colour;
    double scale;
};
// The index is the boat number, both in the call to `scheduledMoverPose` and in `pose.boat`, so
// the order here ties colour, scale and berths to a timetable.
constexpr Vessel Vessels[] = {{{ReedBend, RainHouse}, RedPaint, 0.853},
                              {{WindSteps, FoldCamp}, BluePaint, 0.741}};

// A mast with two streamers and two lanterns rises while the lamp is near; they beat after the answer.
void addSignalMast(const HullFrame& frame, double time, double reply, double weight) {
    MeshBuilder& mesh = frame.mesh;
    // A `replyTime` of 0 means that no answer has been given, and the mast then stands without a
    // beat.
    const double beat = reply != 0 ? doublePulse(time - reply - 0.57) : 0;
    // At full weight the mast is 0.82 * 3.11 = 2.55 tall at rest; a beat of 1 brings it to 3.11.
    const double raised = (0.82 + 0.18 * beat) * weight;
    const Vec3 foot = frame.origin + 5.031 * frame.up(), top = foot + 3.11 * raised * WorldUp;
    addBeam(mesh, foot, top, 0.074, {Brass, BoatMetal});
    addBeam(mesh, top + 1.53 * frame.side, top - 1.53 * frame.side, 0.044, {DarkWood, BoatPaint});
    for (const int side : {-1, 1}) {
        const Vec3 end = top + 1.42 * side * frame.side;
        // `height` from the streamer's middle line, as a share of its width
        const auto at = [&](int n, double height) {
            // `a` runs from 0 at the yard to 1 at the free end and multiplies the wave, so the
            // streamer stays fastened while its tip swings. The term `-7 * a` sends the wave
            // outwards, and 0.51 keeps the two sides out of step.
            const double a = n / 7.0, wave = sinExact(3.2 * time - 7 * a + 0.51 * side);
            return end - 6.1 * a * raised * frame.forward +
                   side * (1.52 * a + 0.306 * wave * a) * frame.side +
                   ((0.547 * wave - 0.55 + beat) * a + height * (1 - 0.38 * a)) * WorldUp;
        };
        for (int n = 0; n < 7; ++n) {
            addQuad(mesh, at(n, 0.34), at(n + 1, 0.34), at(n + 1, -0.63), at(n, -0.63),
                    {n == 2 ? Brass : Cream, Canvas});
            // Shares the edge at 0.34 with the quad before it, so the lit stripe meets the cloth
            // without a gap.
            addQuad(mesh, at(n, 0.34), at(n + 1, 0.34), at(n + 1, 0.71), at(n, 0.71), {0x38C6C3, BoatLamp});
        }
        const double size = (0.287 + 0.186 * beat) * raised;
        addSmoothFrustum(mesh, end - size * WorldUp, size, 0.6 * size, 2.34 * size, 7,
                         {beat > 0.42 ? 0xFFF3A2u : 0xFF8E28u, BoatLamp});
    }
}

// Each side's line runs to the nearest corner post of the stage.
void addMooringLine(const HullFrame& frame, int side) {
    const Vec3 start = 1.166 * side * frame.side + 1.64 * frame.up() + 3.296 * side * frame.forward;
    // The posts are placed along the world's axes, so the signs of the already turned `start` pick
    // the corner: x = -2 and z = 3 give (-4.89, 2.256). This works at any heading.
    const Vec3 post{std::copysign(4.89, start.x), 0.46, std::copysign(2.256, start.z)};
    addSaggingRope(frame.mesh, frame.origin + start, frame.origin + post, 1.04 / 4, 0.042, Brass, 4);
}

void addNearParts(const HullFrame& frame, const BoatPose& pose, double distance) {
    MeshBuilder& mesh = frame.mesh;
    for (const int side : {-1, 1}) {
        const Vec3 fore = frame.toWorld({1.681 * side, 3.049, 2.493});
        const Vec3 aft = frame.toWorld({1.673 * side, 3.073, -2.481});
        addSaggingRope(mesh, fore, aft, 0.984 / 4, 0.049, Cream, 5);
        if (pose.tripPhase == Moored) addMooringLine(frame, side);
        if (pose.boat == 1)
            addHullFrameBox(frame, {1.586 * side, 1.924, 0.02}, {0.171, 0.21, 1.342}, {0x914F32, BoatPaint});
        else if (distance < 99)
            addFacetedFrustum(mesh, frame.toWorld({1.618 * side, 1.54, 0.46}), 0.262, 0.18, 0.639, 7,
                              {Clay, Matte});
    }
}

// Into the turn.
void lean(const HullFrame& frame, std::size_t first, double bank) {
    if (std::abs(bank) < 1e-4) return;
    // The minus sign makes this a turn by `-bank` about the heading. `turn` is Rodrigues' formula,
    // which needs an axis of length 1.
    const double c = cosExact(bank), s = -sinExact(bank);
    const Vec3 axis = directionFromYaw(frame.heading);
    const auto turn = [&](Vec3 p) { return c * p + s * cross(axis, p) + (1 - c) * dot(axis, p) * axis; };
    const auto f = [](double value) { return static_cast<float>(value); };
    // Vertices before `first` belong to things drawn earlier, such as the berths, and must keep
    // their place.
    for (std::size_t i = first; i < frame.mesh.vertices.size(); ++i) {
        MeshVertex& vertex = frame.mesh.vertices[i];
        // Mesh positions count from the eye, so the boat's origin is taken off and put back to
        // turn about the boat. Normals are directions and need the turn alone.
        const Vec3 p = frame.origin + turn(Vec3{vertex.x, vertex.y, vertex.z} - frame.origin);
        const Vec3 n = turn({vertex.nx, vertex.ny, vertex.nz});
        vertex = {f(p.x), f(p.y), f(p.z), f(n.x), f(n.y), f(n.z), vertex.colour, vertex.material};
    }
}

void buildVessel(const MovingFrameContext& context, const BoatPose& pose, double lampWeight) {
    const Vessel& vessel = Vessels[pose.boat];
    const Vec3 origin = context.fromEye(pose.position);
    const double distance = vectorLength(origin);
    // The smaller boat vanishes sooner: at 2557 against 2944.
    if (distance > 3451 * vessel.scale) return;
    // Must be read before the hull is added, or `lean` would leave part of the boat upright.
    const std::size_t first = context.mesh.vertices.size();
    const HullFrame frame(context.mesh, origin, pose.heading, vessel.scale);
    buildLoftedHull(frame, context.watch, {.colour = vessel.colour, .powered = pose.tripPhase != Moored});
    if (lampWeight > 0.01 && distance < 295)
        addSignalMast(frame, context.watch, context.journey.replyTime, lampWeight);
    if (distance < 207) addNearParts(frame, pose, distance);
    lean(frame, first, pose.bank);
}

}  // namespace

void buildScheduledVessels(const MovingFrameContext& context) {
    const JourneyState& journey = context.journey;
    for (const int boat : {0, 1}) {
        const Vessel& vessel = Vessels[boat];
        const BoatPose pose = scheduledMoverPose(boat, context.watch, journey.shipPos);
        for (const int place : vessel.berths) {
            const Vec3 berth = mooringPoint(place);
            // Both points are in world space here; the eye is subtracted only for drawing.
            const bool expected = vectorLength(pose.position - berth) < 59;
            buildMooringDressing(context.mesh, context.fromEye(berth), vessel.colour, context.watch,
                                 expected);
        }
        buildVessel(context, pose, lampReplyWeight(pose, journey.shipPos, journey.playerPos, journey.lamp));
    }
}
