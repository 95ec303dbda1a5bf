// The wheel by the Fold Camp: after the dawn rain its drum is full of wick, and who walks round it winds a
// coil.
#include <algorithm>
#include <cmath>

#include "foundation/maths.h"
#include "foundation/shaping.h"
#include "journey/rain_wheel.h"
#include "moving/cloth_and_rope.h"
#include "moving/members.h"
#include "moving/outdoor_palette.h"

namespace {

// The four-digit colour constants are shared by several parts below, so a change here recolours
// the coil, the gantry and the drum together.
constexpr std::uint32_t Wick = 0xF69A43, DeepBlue = 0x183E56;
// The axle, the gantry's upright and the falling bead all use AxleFoot, so they meet at one
// height. DrumRadius is the circle on which addWick winds its coil.
constexpr double AxleFoot = 1.667, DrumRadius = 0.343;

// One slice of the pedestal. `height` is where it starts and `thickness` how far it rises: the
// first row ends at 0.014 + 0.126 = 0.140, just above the second one's start at 0.137, so no gap
// shows between them.
struct Disc {
    double height, bottom, top, thickness;  // metres above the ground, radii
    int sides;
    Finish finish;
};
// clang-format off
constexpr Disc Pedestal[] = {
    {0.014, 0.556, 0.507, 0.126,  8, {DarkWood, BoatPaint}},
    {0.137, 0.513, 0.446, 0.127,  8, {Brass,    BoatMetal}},
    {0.244, 0.43,  0.374, 0.28,  16, {DeepBlue, BoatPaint}},
    {0.507, 0.46,  0.51,  0.104, 16, {Brass,    BoatMetal}},
    {0.613, 0.46,  0.42,  0.084, 16, {Slate,    BoatPaint}},
    {0.694, 0.304, 0.318, 0.402, 16, {0x156575, BoatMetal}},
    {1.091, 0.459, 0.43,  0.072, 16, {DarkWood, BoatPaint}},
    {1.159, 0.441, 0.456, 0.032, 16, {Brass,    BoatMetal}},
    {1.183, 0.168, 0.117, 0.211, 12, {DeepBlue, BoatMetal}},
    {1.377, 0.147, 0.054, 0.151,  8, {Brass,    BoatMetal}},
    {1.622, 0.068, 0.05,  0.107,  8, {Brass,    BoatMetal}},
    {1.735, 0.117, 0.231, 0.116, 10, {Brass,    BoatMetal}},
    {1.85,  0.213, 0.142, 0.217, 10, {0xDB6B24, BoatLamp}},
    {2.059, 0.19,  0.079, 0.159, 10, {Clay,     BoatMetal}},
};
// clang-format on

struct Wheel {
    // The fields below are initialised from top to bottom and use those above them (`colour` needs
    // `full`, `wound` needs `angle`), so their order must stay. Only a reference to the context is
    // held: it has to outlive the Wheel.
    const MovingFrameContext& context;
    MeshBuilder& mesh = context.mesh;
    const JourneyState& journey = context.journey;
    Vec3 ground = context.fromEye(RainWheelDrum);
    bool full = drumIsFull(journey), winding = journey.winding;
    // Without winding both are 0 and the spokes stand in their resting places. `wound` is the
    // share of two turns in either direction, 0.5 after one turn, and nothing here stops it at 1.
    double angle = winding ? journey.wheelAngle : 0, wound = std::abs(angle) / TwoTurns;
    // Reads the journey's own angle, not `angle`, so the colour of a finished winding does not
    // depend on `winding`. It is tested first and wins over a full drum.
    std::uint32_t colour = std::abs(journey.wheelAngle) >= TwoTurns ? 0xDA8737 : full ? 0x60B4AD : 0x4F7580;

    // Everything is placed through this: a point relative to the eye, given by height, distance
    // from the axis and yaw in radians. With the default radius it lies on the axis.
    Vec3 at(double height, double radius = 0, double direction = 0) const {
        return ground + height * WorldUp + radius * directionFromYaw(direction);
    }
    void disc(Vec3 base, double bottom, double top, double height, int sides, Finish finish) const {
        addFacetedFrustum(mesh, base, bottom, top, height, sides, finish);
    }

    void addPedestal() const {
        for (const Disc& d : Pedestal) disc(at(d.height), d.bottom, d.top, d.thickness, d.sides, d.finish);
        addBeam(mesh, at(AxleFoot), at(4.531), 0.042, {DarkWood, BoatMetal});
        // Six ribs, 60 degrees apart, lean inwards from 0.215 to 0.159 and so follow the narrowing
        // lamp disc that starts at 1.85.
        for (int i = 0; i < 6; ++i) {
            const double a = i * Pi / 3;
            addBeam(mesh, at(1.83, 0.215, a), at(2.108, 0.159, a), 0.016, {DarkWood, BoatMetal});
        }
    }

    void addWickOnDrum() const {
        for (int j = 0; j < 6; ++j) {
            // Six layers, 0.037 apart, from 0.266 up to 0.451. An empty drum keeps only layers 0
            // and 3, as thin plain bands.
            const double height = 0.266 + 0.037 * j;
            if (full)
                disc(at(height), 0.451 - 0.012 * j, 0.443 - 0.012 * j, 0.027, 18,
                     {j % 2 ? Wick : 0xC65C25, BoatMetal});
            else if (j % 3 == 0)
                disc(at(height), 0.428 - 0.007 * j, 0.428 - 0.007 * j, 0.032, 12, {0x836954, BoatMetal});
        }
    }

    void addSpokes() const {
        for (int k = 0; k < 12; ++k) {
            // `a` turns with the wheel and carries spokes, cups and vanes; `fixed` carries the
            // posts further down, which must not turn.
            const double fixed = k * Pi / 6, a = fixed + angle;
            const Vec3 cup = at(1.203, 0.383, a);
            addBeam(mesh, at(1.193, 0.132, a), cup, 0.022, {k % 2 ? Clay : Brass, BoatMetal});
            disc(cup, 0.047, 0.032, 0.028, 7, {Brass, BoatMetal});
            // Cups light one after another: at a quarter of the way 12 * 0.25 = 3, so cups 0, 1
            // and 2 are lit. All twelve are lit once `wound` reaches 1.
            const bool lit = winding && 12 * wound >= k + 1;
            disc(cup + 0.027 * WorldUp, 0.031, 0.014, 0.023, 7,
                 {lit ? 0xC37A2Du : colour, lit    ? BoatLamp
                                            : full ? Enamel
                                                   : BoatMetal});
            // Each vane covers 15 of the 30 degrees between two spokes and leaves the rest open.
            const double next = a + Pi / 12;
            addQuad(mesh, at(1.189, 0.17, a), at(1.194, 0.327, next), at(1.19, 0.44, next),
                    at(1.197, 0.303, a), {DeepBlue, BoatMetal});
            addBeam(mesh, at(0.624, 0.389, fixed), at(0.671, 0.45, fixed), 0.024, {Clay, BoatMetal});
            addBeam(mesh, at(0.68, 0.259, fixed), at(1.087, 0.281, fixed), 0.022, {DarkWood, BoatPaint});
        }
        disc(at(1.39), 0.074, 0.072, 0.051, 9, {colour, full ? BoatLamp : BoatMetal});
    }

    void addDrops() const {
        for (int k = 0; k < 3; ++k) {
            // Three drops a third of a cycle apart. Taking off the whole part keeps the fall
            // between 0 and 1: from 1.612 down to 1.452, which is inside the disc that ends at
            // 1.528, so the jump back up is hidden.
            const double way = k / 3.0 + 2.9 * context.watch;
            const double height = 1.612 - 0.16 * (way - std::floor(way));
            // Two cones, base to base at height - 0.016, make a drop that is pointed at both ends.
            disc(at(height - 0.024), 0, 0.007, 0.008, 6, {0x458885, BoatLamp});
            disc(at(height - 0.016), 0.007, 0, 0.014, 6, {0x386567, BoatLamp});
        }
    }

    void addGantry(bool running) const {
        const Vec3 top = at(4.302), corner = top + Vec3{-3.56, 0.24, 0}, foot = at(AxleFoot);
        addBeam(mesh, top, corner, 0.064, {Wick, BoatMetal});
        addBeam(mesh, corner, top + Vec3{-3.56, 0.327, -5.47}, 0.068, {Wick, BoatMetal});
        addBeam(mesh, foot, top, 0.052, {Wick, BoatMetal});
        // Seven bands, as both ends of the arm get one.
        for (int k = 0; k <= 6; ++k) {
            const Vec3 middle = top + k / 6.0 * (corner - top), half{0.043, 0, 0};
            addBeam(mesh, middle - half, middle + half, 0.084, {Brass, Enamel});
        }
        for (int k = 0; k < 6; ++k) disc(at(2.19 + 0.37 * k), 0.074, 0.074, 0.039, 8, {Wick, Enamel});
        if (!running) return;
        const double turn = 0.52 * context.watch, c = turn - std::floor(turn);
        // The bead takes 0.51 of the cycle from the corner to the top and 0.49 down to the foot.
        // Each leg is scaled to run from 0 to 1, so c = 0.255 is halfway along the arm, c = 0.755
        // halfway down, and there is no jump at the top.
        const Vec3 bead =
            c < 0.51 ? corner + c / 0.51 * (top - corner) : top + (c - 0.51) / 0.49 * (foot - top);
        disc(bead, 0.093, 0.088, 0.075, 7, {Wick, BoatLamp});
    }

    // From the drum to the hand that winds it, or to the crank that waits.
    void addWick() const {
        const Vec3 hand = winding ? context.fromEye(handHoldPoint(journey)) : at(1.026, 0.467, -0.76);
        const double yaw = winding ? journey.yaw : -0.76, sense = journey.wheelAngle < 0 ? -1 : 1;
        const Vec3 way = hand - ground;
        // The yaw at which a straight line to the hand touches the drum. Seen from the axis, hand
        // and touching point are acos(radius / distance) apart: 60 degrees at twice the radius.
        // `sense` picks the side. The lower limit avoids a division by zero, and clamp01 keeps
        // acos valid for a hand inside the drum.
        const double leaves = atan2Exact(way.x, way.z) -
                              sense * std::acos(clamp01(DrumRadius / std::max(horizontalLength(way), 0.01)));

        // The 0.217 leaves a short coil before any winding: 1 + floor(12.152) = 13 rings, and 69
        // when `wound` is 1. `rings` is therefore never 0 in the division below.
        const double height = wound + 0.217;
        const int rings = 1 + static_cast<int>(std::floor(56 * height));
        constexpr int Sides = 7;
        // Has to be read before the loop adds vertices: joinRows finds the rows of `Sides`
        // vertices from here.
        const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
        Vec3 end;
        for (int k = 0; k <= rings; ++k) {
            const double share = static_cast<double>(k) / rings;
            // The last ring always lies at `leaves`, where the line to the hand begins; more
            // winding lengthens the coil backwards from there.
            const double b = (share - 1) * sense * TwoTurns * height + leaves;
            const Vec3 outwards = directionFromYaw(b);
            end = at(0.724 + 0.269 * height * share) + DrumRadius * outwards;
            for (int m = 0; m < Sides; ++m) {
                const double turn = 2 * Pi * m / Sides;
                // `outwards` is level and so at right angles to WorldUp, which makes this a unit
                // vector and each ring a true circle.
                const Vec3 normal = cosExact(turn) * outwards + sinExact(turn) * WorldUp;
                addVertex(mesh, end + 0.022 * normal, normal, {m == 2 ? 0xFFDD82u : Wick, BoatMetal});
            }
        }
        joinRows(mesh, first, rings + 1, Sides, true);
        // `end` still holds the centre of the last ring, so the rope continues the coil without a
        // gap.
        addSaggingRope(mesh, end, hand, winding ? 0.074 : 0.009, 0.015, Wick, 8);
        addOrientedBox(mesh, hand, {0.11, 0.016, 0.016}, {DarkWood, BoatPaint}, yaw);
        for (const double side : {-0.101, 0.101})
            disc(hand + side * rightOf(directionFromYaw(yaw)) - 0.022 * WorldUp, 0.024, 0.026, 0.044, 8,
                 {Brass, BoatMetal});
    }
};

}  // namespace

// Detail falls with distance: nothing beyond 142, the pedestal alone beyond 38. The coil needs a
// full drum, while the gantry's bead also runs in rain.
void buildWickWheel(const MovingFrameContext& context) {
    const double distance = vectorLength(context.fromEye(RainWheelDrum));
    if (distance > 142) return;
    const Wheel wheel{context};
    wheel.addPedestal();
    if (distance > 38) return;
    const bool wet = context.weather.rain > 0.124;
    wheel.addWickOnDrum();
    wheel.addSpokes();
    if (wet) wheel.addDrops();
    wheel.addGantry(wheel.full || wet);
    if (wheel.full) wheel.addWick();
}
