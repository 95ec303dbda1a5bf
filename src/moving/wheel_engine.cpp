// The ferry's engine at Rain House: water turns a paddle wheel, the paddle wheel a fan that cools the lift
// coil. The coil has burnt and broken for want of water; the player's spare coil takes its place.
#include "foundation/maths.h"
#include "journey/shown_weights.h"
#include "moving/lift_coil.h"
#include "moving/outdoor_palette.h"
#include "moving/rain_house_props.h"
#include "world/layout/errand_spots.h"

namespace {

// Assembles the engine anew in each frame from simple solids, reading the errand's state and
// changing none of it. The constructor fixes the place relative to the eye, the level of detail
// and the wheel angle; `add` then appends frame, gauge, paddle wheel, fan and hub, and close up
// the bolts and the coil. One angle drives both wheels, so they can't drift apart. An instance is
// meant for a single `add` within the frame, as it holds references into the context.
class WheelEngine {
  public:
    // `angle_` is computed through `ferry_`, so `ferry_` has to stay declared before it; the order
    // of declaration decides, not the order in this list. `place` counts from the eye, which makes
    // its length the viewing distance.
    WheelEngine(const MovingFrameContext& context, Vec3 place)
        : context_(context),
          mesh_(context.mesh),
          ferry_(context.journey.ferry),
          frame_{context},
          place_(place),
          near_(vectorLength(place) <= 36),
          angle_(millWheelAngle(ferry_.sinceWaiting)) {}

    void add() {
        for (const double b : {-1.0, 1.0}) addLeg(b);
        box({0, 1.925, 0}, {1.097, 0.074, 0.35}, {Teal, BoatPaint});
        box({0, 2.018, 0}, {1.128, 0.028, 0.388}, {0xE8AA5B, BoatMetal});
        // Nine slats 0.128 wide at steps of 0.151 leave gaps of 0.023. For negative odd `i` the
        // remainder is -1, which still counts as true, so the colours alternate across the middle.
        for (int i = -4; i <= 4; ++i)
            box({0.151 * i, 1.154, 0.361}, {0.064, 0.67, 0.043}, {i % 2 ? 0x183839u : 0x244948u, BoatPaint});
        addGauge();
        addPaddleWheel();
        for (int m = 0; m < 8; ++m) addFanBlade(m);
        addHub();
        if (near_) addBoltsAndCoil();
    }

  private:
    Vec3 at(double x, double y, double z) const { return place_ + Vec3{x, y, z}; }
    // `half` holds half extents: 0.074 for the height makes a beam 0.148 thick.
    void box(Vec3 centre, Vec3 half, Finish finish) { addOrientedBox(mesh_, place_ + centre, half, finish); }

    // `b` is -1 or 1 and mirrors the leg. Sideways offsets must carry it as well: `x - 0.279 * b`
    // points to the middle on both sides, `x + 0.51 * b` away from it.
    void addLeg(double b) {
        const double x = 0.818 * b;
        box({x, 0.955, 0}, {0.109, 0.997, 0.27}, {0x762D1C, BoatPaint});
        box({x, 0.172, 0}, {0.185, 0.229, 0.326}, {0x574754, Matte});
        box({x, 0.429, 0}, {0.176, 0.04, 0.31}, {0xAD733F, BoatMetal});
        box({x, 1.762, 0}, {0.18, 0.087, 0.305}, {Teal, BoatPaint});
        box({x, 1.858, 0}, {0.201, 0.031, 0.329}, {Brass, BoatMetal});
        if (!near_) return;
        box({x - 0.279 * b, 0.117, 0}, {0.136, 0.168, 0.418}, {0x37404A, Matte});
        box({x - 0.286 * b, 0.308, 0}, {0.15, 0.026, 0.421}, {Brass, BoatMetal});
        addBeam(mesh_, at(x, 0.467, -0.286), at(x, 1.691, -0.286), 0.018, {Brass, BoatMetal});
        // The knobs sit at heights 1.701 and 0.477. Multiplying the drop by `h` brings the inner
        // ends of the pipes to 1.443 and 0.735, so both bend towards the middle of the leg.
        for (const double h : {-1.0, 1.0}) {
            const Vec3 knob = at(x, 1.089 + 0.612 * h, -0.301);
            addBeam(mesh_, knob - Vec3{0.04 * b, 0, 0}, knob - Vec3{0.269 * b, 0.258 * h, 0}, 0.024,
                    {0xC5752C, BoatMetal});
            addCoilDisc(frame_, knob, 0.046, 0.034, {0xFAB452, Enamel}, 8);
        }
        const Vec3 grip = at(x + 0.51 * b, 2.161, 0.774);
        addBeam(mesh_, grip, at(x, 1.831, 0), 0.039, {DarkWood, BoatPaint});
        // This piece ends 0.1 above the grip with a radius of 0.058, where the cap after it begins
        // with the same radius.
        addSmoothFrustum(mesh_, grip - 0.1 * WorldUp, 0.041, 0.058, 0.2, 8, {Brass, BoatMetal});
        addSmoothFrustum(mesh_, grip + 0.1 * WorldUp, 0.058, 0.012, 0.04, 8, {Brass, BoatMetal});
    }

    void addGauge() {
        // The gauge changes colour only when the channel is practically full; it has no steps
        // between.
        const bool cooled = channelProgress(ferry_) > 0.991;
        addSmoothFrustum(mesh_, at(0, 2.05, -0.193), 0.11, 0.173, 0.064, 9, {0xA05D2E, BoatMetal});
        addSmoothFrustum(mesh_, at(0, 2.115, -0.193), 0.104, 0.079, 0.198, 9,
                         {cooled ? 0x68E0CAu : 0xFF7118u, BoatLamp});
        addSmoothFrustum(mesh_, at(0, 2.311, -0.193), 0.19, 0.049, 0.092, 10, {Brass, BoatMetal});
    }

    void addPaddleWheel() {
        const Vec3 axle = at(0, 0.279, -0.018), forward = frame_.forward;
        const auto aside = [](double x) { return Vec3{x, 0, 0}; };
        addBeam(mesh_, axle + aside(0.742), axle - aside(0.742), 0.063, {0xBF6939, BoatMetal});
        for (int m = 0; m < 8; ++m) {
            // The paddle wheel turns twice as fast as the fan. At a turn of 0 the paddle hangs
            // straight down, and a growing turn carries it forward first.
            const double turn = m * Pi / 4 + 2 * angle_, sine = sinExact(turn), cosine = cosExact(turn);
            const Vec3 radial = sine * forward - cosine * WorldUp,
                       tangent = sine * WorldUp + cosine * forward;
            // `tangent` is the direction in which the paddle moves as the turn grows, so taking
            // some of it off sets the outer edge back and rakes the paddle.
            const Vec3 inner = axle + 0.064 * radial, outer = axle + 0.263 * radial - 0.047 * tangent;
            addQuad(mesh_, inner - aside(0.365), inner + aside(0.365), outer + aside(0.365),
                    outer - aside(0.365), {m % 2 ? Teal : 0x345753u, BoatMetal});
            addBeam(mesh_, outer - aside(0.365), outer + aside(0.365), 0.016, {Brass, Enamel});
        }
        for (const double j : {-1.0, 1.0})
            addTorus(mesh_, axle + aside(0.304 * j), forward, WorldUp, 0.212, 0.018, 0.019, 16, 4,
                     {Clay, BoatMetal});
    }

    Vec3 hub() const { return at(0, 1.126, 0); }

    void addFanBlade(int m) {
        const double turn = m * Pi / 4 + angle_;
        // An angle of 0 points up and grows towards +x. `back` counts against `forward`, here as
        // in `ring` and `disc`, so a larger value lies further out on that face.
        const auto onBlade = [&](double radius, double angle, double back) {
            return hub() + radius * Vec3{sinExact(turn + angle), cosExact(turn + angle), 0} -
                   back * frame_.forward;
        };
        // The first three points lie further back than the last three, which pitches the blade.
        // Both quads use `p2` and `p5`, so they join without a seam.
        const Vec3 p1 = onBlade(0.157, -0.18, 0.089), p2 = onBlade(0.388, 0.14, 0.11),
                   p3 = onBlade(0.577, 0.05, 0.106), p4 = onBlade(0.172, -0.01, 0.019),
                   p5 = onBlade(0.381, 0.287, 0.052), p6 = onBlade(0.578, 0.227, 0.053);
        addQuad(mesh_, p1, p2, p5, p4, {0x159184, BoatMetal});
        addQuad(mesh_, p2, p3, p6, p5, {m % 2 ? 0xA45936u : 0x337E75u, BoatMetal});
        addBeam(mesh_, p1, p2, 0.021, {0xFFB44D, Enamel});
        addBeam(mesh_, p2, p3, 0.024, {0xCE6D28, Enamel});
        if (near_) addCoilDisc(frame_, onBlade(0.552, 0.05, 0.123), 0.026, 0.032, {Brass, Enamel}, 6);
    }

    void ring(double back, double radius, double radial, double axial, int count, int sides, Finish finish) {
        addTorus(mesh_, hub() - back * frame_.forward, frame_.side, WorldUp, radius, radial, axial, count,
                 sides, finish);
    }
    void disc(double back, double radius, double depth, std::uint32_t colour) {
        addCoilDisc(frame_, hub() - back * frame_.forward, radius, depth, {colour, BoatMetal}, 24);
    }

    void addHub() {
        // From afar the large rings get half the segments. Their number doesn't follow the wheel
        // angle, as a plain ring looks the same at any turn.
        const int count = near_ ? 36 : 18;
        ring(0.062, 0.594, 0.052, 0.067, count, 6, {0xB56A37, BoatMetal});
        ring(0.126, 0.599, 0.014, 0.014, count, 4, {Brass, Enamel});
        ring(0.123, 0.464, 0.013, 0.015, count, 4, {0xC98939, BoatMetal});
        disc(-0.042, 0.224, 0.265, DarkWood);
        disc(0.218, 0.215, 0.046, 0x125457);
        ring(0.254, 0.205, 0.016, 0.016, 24, 5, {Brass, Enamel});
        disc(0.26, 0.129, 0.071, 0x82432A);
        disc(0.323, 0.095, 0.067, Teal);
        // The lamp burns from the time the given coil has faded in until the ferry leaves. Colour
        // and material switch on the same flag, so a dark lamp never gets the material of a lit
        // one.
        const bool lit = ferry_.donated && ferry_.ferryTime <= 0 && errandFadeFactor(ferry_) > 0.91;
        addCoilDisc(frame_, hub() - 0.389 * frame_.forward, 0.073, 0.035,
                    {lit ? 0x44DAC8u : 0x431913u, lit ? SmallLamp : SmallFitting}, 16);
    }

    void addBoltsAndCoil() {
        for (int k = 0; k < 3; ++k) {
            const Vec3 d = ringDirection(k, 3);
            // `ringDirection` lies flat in x and z; z is used as height here because the hub's
            // face stands upright. The three bolts are 120 degrees apart.
            addCoilDisc(frame_, hub() + 0.165 * Vec3{d.x, d.z, 0} - 0.258 * frame_.forward, 0.037, 0.079,
                        {0xF2BB7D, Matte}, 8);
        }
        // Before the gift the old winding sits at the hub. After it the new one is drawn at its
        // carried position while `ferryTime` is 0 or less; once it is above 0, `buildWhiteFerry`
        // draws the coil. The two conditions must stay complementary, or the coil would show twice
        // or not at all.
        if (!ferry_.donated)
            addCoilWinding(frame_, hub() - 0.351 * frame_.forward, false);
        else if (ferry_.ferryTime <= 0)  // afterwards the ferry carries it
            addCoilWinding(frame_, context_.fromEye(carriedCoilPosition(context_.journey)), true);
    }

    const MovingFrameContext& context_;
    MeshBuilder& mesh_;
    const FerryState& ferry_;
    CoilFrame frame_;
    Vec3 place_;
    bool near_;
    double angle_;  // of the fan wheel
};

}  // namespace

void buildWheelEngine(const MovingFrameContext& context) {
    const Vec3 place = context.fromEye(stageSpotA1);
    // Beyond 143 nothing is built, not even the wheel angle is worked out.
    if (vectorLength(place) <= 143) WheelEngine(context, place).add();
}
