// The screen gate above the cooling channel at Rain House: ash clogs its grate until the player pulls it up.
#include "moving/rain_house_props.h"

#include <algorithm>

#include "foundation/maths.h"
#include "foundation/noise.h"
#include "moving/cloth_and_rope.h"
#include "moving/outdoor_palette.h"
#include "moving/world_objects.h"
#include "world/layout/errand_spots.h"

namespace {

// Draws the gate for one frame from the state of the errand. Positions are metres from the eye;
// place_ is the fixed foot of the gate, while grate_ rises with the pull and takes the bars, the
// ash and the lower end of the rope with it.
class ScreenGate {
  public:
    // The grate's centre goes from 0.481 to 1.443 m above place_ as screenPull goes from 0 to 1.
    // The `<` relies on Errand listing its steps in the order they happen.
    ScreenGate(const MovingFrameContext& context, Vec3 place)
        : context_(context),
          mesh_(context.mesh),
          ferry_(context.journey.ferry),
          place_(place),
          grate_(place + (0.481 + 0.962 * ferry_.screenPull) * WorldUp),
          clogged_(ferry_.mission < Errand::channelRuns),
          pulling_(ferry_.mission == Errand::pulling) {}

    void add() {
        for (const double s : {-1.0, 1.0}) addPost(1.02 * s);
        box({0, 2.104, 0}, {1.36, 0.138, 0.408}, {WarmWood, BoatPaint});
        box({0, 2.222, 0}, {1.39, 0.046, 0.456}, {Brass, BoatMetal});
        addGrate();
        if (clogged_)
            for (int l = 0; l < 24; ++l) addAshLump(l);
        // Must come before addGrips, which reads the toggle_ and half_ that are set here.
        addPullRope();
        if (clogged_ && vectorLength(place_) <= 68) {
            addStreamers(at(-0.84, 2.16, 0.458), 0.77, 1.7);
            addStreamers(context_.fromEye(stageSpotA1) + Vec3{0.84, 1.82, -0.349}, 0.57, 3.1);
            // The grips mark the toggle only while it hangs free; once the player pulls, it is in
            // the hand.
            if (!pulling_) addGrips();
        }
        addOutflow();
    }

  private:
    Vec3 at(double x, double y, double z) const { return place_ + Vec3{x, y, z}; }
    void box(Vec3 centre, Vec3 half, Finish finish) { addOrientedBox(mesh_, place_ + centre, half, finish); }

    void addPost(double x) {
        box({x, 0.956, 0}, {0.161, 1.11, 0.285}, {Teal, BoatPaint});
        box({x, 0.185, 0}, {0.275, 0.361, 0.346}, {0x777168, Matte});
        box({x, 1.89, 0}, {0.24, 0.12, 0.319}, {Brass, BoatMetal});
        // The lamp is stacked on this point: holder, glass, cap and hanger. Each part overlaps the
        // one below by about 1 cm, so no gap shows between them.
        const Vec3 lamp = at(x, 1.625, 0.369);
        addSmoothFrustum(mesh_, lamp - 0.062 * WorldUp, 0.086, 0.147, 0.073, 8, {Brass, BoatMetal});
        addSmoothFrustum(mesh_, lamp, 0.081, 0.073, 0.193, 8, {0xFFB141, BoatLamp});
        addSmoothFrustum(mesh_, lamp + 0.184 * WorldUp, 0.151, 0.063, 0.093, 8, {Brass, BoatMetal});
        addBeam(mesh_, lamp + 0.269 * WorldUp, lamp + 0.421 * WorldUp, 0.016, {Brass, BoatMetal});
    }

    void addGrate() {
        // Thirteen bars, 0.134 m apart, reach 0.804 m to either side and so stay within the 0.89 m
        // of the two cross timbers.
        for (int j = -6; j <= 6; ++j) {
            const Vec3 bar = grate_ + Vec3{0.134 * j, 0, 0.117};
            addBeam(mesh_, bar - 0.44 * WorldUp, bar + 0.534 * WorldUp, 0.022, {Brass, BoatMetal});
        }
        for (const double y : {-0.414, 0.503})
            addOrientedBox(mesh_, grate_ + Vec3{0, y, 0.12}, {0.89, 0.064, 0.118}, {DarkWood, BoatPaint});
    }

    void addAshLump(int l) {
        // Measured from grate_, so the ash goes up with the bars. The hashes depend on the lump's
        // number alone, which keeps each lump in its place on the grate.
        const Vec3 centre =
            grate_ + Vec3{-0.76 + 1.532 * hashToUnit(9 + 5 * l), -0.339 + 0.672 * hashToUnit(17 + 74 * l),
                          0.064 + 0.097 * hashToUnit(71 + l)};
        addOrientedBox(mesh_, centre, {0.153, 0.11, 0.105}, {l % 3 ? 0x423937u : 0x706454u, Matte}, 2.7 * l);
        // Every fourth lump, six of the 24, has a stick in it.
        if (l % 4 == 0)
            addBeam(mesh_, centre, centre + Vec3{0.266, 0.26, 0.079}, 0.043, {DarkWood, BoatPaint});
    }

    // From the ring to the player's hand; otherwise it hangs with its toggle.
    void addPullRope() {
        const Vec3 ring = at(0, 1.927, 0.357);
        addTorus(mesh_, ring, {0, 0, 1}, WorldUp, 0.122, 0.031, 0.048, 12, 4, {0xCD6D2E, BoatMetal});
        addBeam(mesh_, ring - Vec3{0.153, 0, 0}, ring + Vec3{0.153, 0, 0}, 0.039, {Brass, BoatMetal});
        // This piece joins the fixed ring to the moving grate, so it grows shorter as the grate
        // rises.
        addBeam(mesh_, ring, grate_ + Vec3{0, 0.523, 0.118}, 0.029, {Brass, Canvas});

        const JourneyState& journey = context_.journey;
        // While pulling, the rope's end follows the hand and its cross piece lies square to the
        // player's view; otherwise both have a fixed place before the gate.
        toggle_ = pulling_ ? context_.fromEye(handHoldPoint(journey)) : at(0, 1.12, 0.51);
        half_ = pulling_ ? 0.134 * rightOf(directionFromYaw(journey.yaw)) : Vec3{0.242, 0, 0};
        addSaggingRope(mesh_, ring, toggle_, 0.074, 0.027, 0xEAA64A, 7);
        addTimber(mesh_, toggle_ - half_, toggle_ + half_, pulling_ ? 0.028 : 0.054, {0xF3AC4B, BoatMetal},
                  Ends::Both);
    }

    void addGrips() {
        // Each grip covers the part from 0.46 to 0.89 of one half of the cross piece, and a cream
        // band wraps both of its ends. The measures are shares of half_, so they follow its length
        // and direction.
        for (const double s : {-1.0, 1.0}) {
            addBeam(mesh_, toggle_ + 0.46 * s * half_, toggle_ + 0.89 * s * half_, 0.058, {0xA33821, Canvas});
            for (const double m : {0.46, 0.89})
                addBeam(mesh_, toggle_ + (m + 0.03) * s * half_, toggle_ + (m - 0.03) * s * half_, 0.062,
                        {Cream, Canvas});
        }
    }

    void addStreamers(Vec3 top, double drop, double phase) {
        for (const double s : {-1.0, 1.0}) {
            // Every offset is multiplied by h, so a streamer is fixed at its top, h 0, and swings
            // widest at its foot, h 1. `phase` keeps the two pairs from swinging in step.
            const auto middle = [&](double h) {
                return top + Vec3{0.092 * s * h, -drop * h,
                                  0.073 * h + 0.041 * h * sinExact(3.87 * context_.watch + phase - 5.6 * h)};
            };
            for (int k = 0; k < 5; ++k) {
                // The lower middle of one piece is the upper middle of the next, so the five
                // pieces hang together.
                const Vec3 upper = middle(0.2 * k), lower = middle(0.2 * k + 0.2);
                addQuad(mesh_, upper - Vec3{0.032, 0, 0}, upper + Vec3{0.032, 0, 0},
                        lower + Vec3{0.026, 0, 0}, lower - Vec3{0.026, 0, 0},
                        {k == 3 ? Cream : 0xE34C25u, Canvas});
            }
        }
    }

    // The sheet of water that spills from below the raised grate.
    void addOutflow() {
        const double since = ferry_.sinceWaiting, time = context_.watch;
        if (since <= 0) return;
        // The sheet grows out of the gate and has its full length once sinceWaiting reaches 1/6.
        const double reach = std::min(6 * since, 1.0);
        const auto first = static_cast<std::uint32_t>(mesh_.vertices.size());
        for (int e = 0; e <= 8; ++e)
            for (int c = -4; c <= 4; ++c) {
                // The nine rows are spread over the length reached so far: with `reach` at 0.6 the
                // last lies at g 0.6. The sheet thus lengthens without gaining vertices.
                const double g = e * reach / 8, u = c / 4.0;
                // The square gives the curve of a fall: the water leaves at 0.338 and is down to
                // 0.032 at g 1, 0.575 m further out, apart from the small wave.
                const double height =
                    0.338 - 0.306 * g * g + 0.012 * sinExact(8 * time - 7.28 * g + 5.43 * u);
                addVertex(mesh_, at(u * (0.345 + 0.049 * g), height, 0.214 + 0.575 * g),
                          normalize3({0.024 * cosExact(4.27 * u + time), 1, 0.622 * g / 0.575}),
                          {0x77DACC, WaterSheet});
            }
        joinRows(mesh_, first, 9, 9, false, true);
    }

    const MovingFrameContext& context_;
    MeshBuilder& mesh_;
    const FerryState& ferry_;
    Vec3 place_, grate_;
    bool clogged_, pulling_;
    Vec3 toggle_, half_;  // the rope's end, and half of its cross piece
};

}  // namespace

// Distance decides in two steps. Beyond 189 m from the first anchor nothing is built; within it
// the wheel engine is, and the gate and the channel follow only if the gate is within 142 m. The
// channel has no such test of its own here.
void buildRainHouseErrandProps(const MovingFrameContext& context) {
    if (vectorLength(context.fromEye(StageAnchors[0])) > 189) return;
    buildWheelEngine(context);
    const Vec3 gate = context.fromEye(stageSpotA2);
    if (vectorLength(gate) > 142) return;
    ScreenGate(context, gate).add();
    buildRainHouseChannel(context);
}
