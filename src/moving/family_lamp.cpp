// Oyla's lamp. It hangs at Wind Steps until the player takes it to the lookout; lowered over the side high
// above the weather it can be lit, and then it burns.
#include <cmath>

#include "foundation/maths.h"
#include "foundation/shaping.h"
#include "journey/lamp.h"
#include "moving/members.h"
#include "world/layout/errand_spots.h"

namespace {

constexpr std::uint32_t Gold = 0xF3AE51;
// Vessel, wick and spout all measure from this height, so they move together when it changes.
constexpr double OilHeight = 0.075;

// The lamp as it stands in one frame. buildLamp gives the first four members and the others are
// derived from them. The parts are placed from base in the lamp's own directions, so they turn
// with the spout.
struct Lamp {
    const MovingFrameContext& context;
    Vec3 base;        // from the eye
    double yaw;       // of the spout
    double sinceLit;  // seconds; below 0: it isn't
    MeshBuilder& mesh = context.mesh;
    double time = context.watch;
    // Members are set in the order they are declared, so yaw must stand before ahead, and ahead
    // before across.
    Vec3 ahead = directionFromYaw(yaw), across = rightOf(ahead);

    bool lit() const { return sinceLit >= 0; }
    Vec3 at(double height, double forward = 0, double aside = 0) const {
        return base + height * WorldUp + forward * ahead + aside * across;
    }
    // Angle 0 is the direction of the spout, whichever way the lamp is turned.
    Vec3 around(double angle, double radius, double height) const {
        return base + height * WorldUp + radius * directionFromYaw(yaw + angle);
    }

    void addTassels(Vec3 knot) const {
        for (const int side : {-1, 1}) {
            const Vec3 top = knot + 0.016 * side * across - 0.006 * WorldUp;
            const Vec3 middle = top + 0.026 * side * across - 0.034 * WorldUp - 0.014 * ahead;
            // The two tassels swing 2 radians apart and hang to different lengths, so they don't
            // look like mirror images.
            const Vec3 end = middle + (0.019 * side - 0.009 * sinExact(side + 2.79 * time)) * across -
                             (side > 0 ? 0.048 : 0.027) * WorldUp;
            const std::uint32_t colour = side > 0 ? 0xFFEAC4 : 0xDC6925;
            const Vec3 wide = 0.009 * ahead, narrow = 0.003 * ahead;
            addQuad(mesh, top - wide, top + wide, middle + wide, middle - wide, {colour, SmallFitting});
            addQuad(mesh, middle - wide, middle + wide, end + narrow, end - narrow, {colour, SmallFitting});
        }
    }

    void addVessel() const {
        const auto ring = [&](double height, double bottom, double top, double thickness,
                              std::uint32_t colour, int sides) {
            addSmoothFrustum(mesh, at(height), bottom, top, thickness, sides, {colour, SmallFitting});
        };
        // The pieces stand on one another, each starting at or slightly below the top of the last:
        // the foot ends at -0.034 and the stem begins at -0.035. The oil comes last, 0.001 above
        // the rim's top at 0.074.
        ring(-0.07, 0.048, 0.022, 0.036, Gold, 8);
        ring(-0.035, 0.024, 0.049, 0.037, 0x932E16, 8);
        ring(0, 0.056, 0.127, 0.061, 0xB65B25, 24);
        ring(0.061, 0.132, 0.128, 0.013, Gold, 32);
        ring(OilHeight, 0.116, 0.113, 0.004, lit() ? 0x73301D : 0x42252B, 32);
    }

    // On the oil: a ring along the rim, and a wick that floats.
    void addOilRings() const {
        // The oil disc ends at 0.075 + 0.004 = 0.079, and the rings lie 0.0006 above that so that
        // they don't share its surface. A step of Pi / 16 makes 32 sectors a full round.
        constexpr double Step = Pi / 16, Surface = OilHeight + 0.0046;
        const auto sector = [&](int j, double inner, double outer, Vec3 drift, std::uint32_t colour) {
            const auto corner = [&](int k, double radius) {
                return around(k * Step, radius, Surface) + drift;
            };
            addQuad(mesh, corner(j, inner), corner(j, outer), corner(j + 1, outer), corner(j + 1, inner),
                    {colour, SmallFitting});
        };
        for (int j = 0; j < 32; ++j) sector(j, 0.121, 0.126, {}, j % 4 == 0 ? 0xB2521C : 0xFFDF8A);
        // The wick drifts between 0.043 and 0.049 ahead. With its radius of 0.064 it reaches at
        // most 0.113 from the middle and stays clear of the rim ring at 0.121.
        const Vec3 drift = (0.046 + 0.003 * sinExact(3.71 * time)) * ahead;
        // Nineteen sectors, from 67.5 to 281.25 degrees, so the wick is an open arc whose gap
        // faces the spout.
        for (int j = 6; j <= 24; ++j)
            sector(j, 0.057, 0.064, drift, !lit() ? 0x825243 : j % 3 == 1 ? 0xFFB341 : 0xF47922);
    }

    void addPetals() const {
        // Each petal runs from the bowl at 0.067 out to a point at 0.14, and is widest between
        // them. The two colours alternate, which closes evenly because the count is even.
        for (int i = 0; i < 12; ++i) {
            const double angle = i * Pi / 6;
            const Vec3 aside = 0.023 * rightOf(directionFromYaw(yaw + angle)),
                       wide = around(angle, 0.112, 0.038);
            addQuad(mesh, around(angle, 0.067, 0), wide + aside, around(angle, 0.14, 0.063), wide - aside,
                    {i % 2 ? Gold : 0xFFDF8Au, SmallFitting});
        }
    }

    // Spout and flame both take this point, so the flame stays on the spout if it is moved.
    Vec3 spoutTip() const { return at(0.102, 0.171); }

    void addSpout() const {
        const Vec3 tip = spoutTip();
        for (const int side : {-1, 1})
            addQuad(mesh, at(OilHeight, 0.071, 0.046 * side), at(OilHeight, 0.065), tip,
                    tip + 0.017 * side * across + 0.012 * WorldUp, {Gold, SmallFitting});
        addBeam(mesh, at(0.081, 0.056), tip + 0.021 * WorldUp, 0.008, {0xE9C390, SmallFitting});
    }

    // Sparks use this as well, to start where the flame does.
    Vec3 flameFoot() const { return spoutTip() + 0.026 * WorldUp; }

    // Each band's upper corners take the next one's colour.
    void addFlame() const {
        constexpr int Sectors = 14;
        constexpr std::uint32_t Red = 0xE9520B, Amber = 0xFFB337, White = 0xFFEDA3;
        // Two sines of different speed keep the flicker from looking regular. It stays within 1.51
        // either way, so the flame's height of 0.162 varies by about 0.021 at most.
        const double t = time, flicker = 0.51 * sinExact(13.17 * t) + sinExact(9 * t);
        const Vec3 foot = flameFoot(), middle = foot + 0.064 * WorldUp + 0.006 * flicker * ahead;
        const Vec3 tip = foot + (0.162 + 0.014 * flicker) * WorldUp + 0.017 * sinExact(5.48 * t) * across +
                         0.019 * flicker * ahead;
        const Vec3 upper = middle + 0.51 * (tip - middle) + 0.004 * sinExact(11.6 * t) * across;
        const auto corner = [&](Vec3 centre, double radius, Vec3 out, std::uint32_t colour) {
            return addVertex(mesh, centre + radius * out, out, {colour, SmallLamp});
        };
        for (int j = 0; j < Sectors; ++j) {
            const Vec3 a = ringDirection(j, Sectors), b = ringDirection(j + 1, Sectors);
            // Each band has four vertices of its own, so colours blend from its lower to its upper
            // edge. Centre, radius and colour must match those of the next band, or a seam shows.
            const auto band = [&](Vec3 low, double lowRadius, std::uint32_t lowColour, Vec3 high,
                                  double highRadius, std::uint32_t highColour) {
                const std::uint32_t first = corner(low, lowRadius, a, lowColour);
                corner(low, lowRadius, b, lowColour);
                corner(high, highRadius, b, highColour);
                corner(high, highRadius, a, highColour);
                addTriangleIndices(mesh, first, first + 1, first + 2);
                addTriangleIndices(mesh, first, first + 2, first + 3);
            };
            band(foot, 0.012, Red, middle, 0.032, Amber);
            band(middle, 0.032, Amber, upper, 0.016, White);
            // The radius at the tip is 0, so a single triangle closes each sector.
            const std::uint32_t first = corner(upper, 0.016, a, White);
            corner(upper, 0.016, b, White);
            corner(tip, 0, a, White);
            addTriangleIndices(mesh, first, first + 1, first + 2);
        }
    }

    // The wick has caught: sparks rise a little, then fall towards the clouds.
    void addSparks() const {
        constexpr Vec3 Lowered{-5.483, 5.234, -4.196};  // where the lamp hangs then, in the hall's frame
        // flameFoot() less base is only the flame's offset from its lamp. The sparks therefore
        // start from a fixed place in the hall and don't follow the lamp if it is moved while they
        // fly.
        const Vec3 source = context.hallPoint(Lowered) + flameFoot() - base;
        for (int c = 0; c <= 42; ++c) {
            // Spark c starts 0.144 * c seconds after the lighting and lasts 6.47. The last one, c
            // = 42, starts at 6.048 and is gone at 12.518. Nothing is stored; each place is worked
            // out from the age.
            const double age = sinceLit - 0.144 * c;
            if (age < 0 || age > 6.47) continue;
            const double turn = (2.9 + 0.7 * sinExact(0.49 * c)) * age + 1.71 * c;
            const double outwards = (1.24 + 0.88 * sinExact(0.734 * c)) * age + 0.13 * sinExact(2 * age);
            const double aside =
                0.361 * age * sinExact(0.418 * c) + (0.07 + 0.54 * std::sqrt(age)) * sinExact(turn);
            // The height peaks about 0.065 above the flame at an age of 0.245, is back at the
            // start at 0.49, and is nearly 42 below it at the end.
            const Vec3 spark =
                source + outwards * ahead + (0.531 * age - 1.082 * age * age) * WorldUp + aside * across;
            const double size = ramp(age, 6.47, -1.644) * (0.015 + 0.01 * age);
            const Vec3 along = 1.84 * size * ahead;
            // Width and fold are at right angles to each other and to ahead. Both halves of a
            // spark share the fold and differ in the sign of the width, which makes a V that
            // tumbles with turn.
            const Vec3 wide = size * (cosExact(turn) * across + sinExact(turn) * WorldUp);
            const Vec3 fold = 0.479 * size * (cosExact(turn) * WorldUp - sinExact(turn) * across);
            for (const int side : {-1, 1})
                addQuad(mesh, spark - along, spark + along, spark + along + side * wide + fold,
                        spark - along + side * wide + fold, {side > 0 ? 0xFA7117u : 0xFFB23Au, SmallLamp});
        }
    }
};

}  // namespace

// Chooses the lamp's place, hangs it up, and lets Lamp draw the rest. Nothing is drawn until the
// errand is done, or when the lamp is more than 64 away.
void buildLamp(const MovingFrameContext& context) {
    const JourneyState& journey = context.journey;
    if (journey.ferry.mission != Errand::done) return;
    const bool onHall = journey.lamp != LampStage::atPost, kindled = journey.lamp == LampStage::burning;
    const Vec3 base = context.fromEye(onHall ? braceAnchorPoint(journey) : LampAtPost);
    if (vectorLength(base) > 64) return;
    // On the hall the spout turns with the heading; at the post its direction is fixed. The -1 is
    // what lit() takes as unlit, and the time of kindling must be on the same clock as
    // context.watch.
    const Lamp lamp{context, base, onHall ? journey.heading - Pi / 2 : -0.595,
                    kindled ? context.watch - journey.kindled : -1};
    MeshBuilder& mesh = context.mesh;
    const Vec3 knot = lamp.at(0.316);
    if (onHall) {
        // The beam's upper end is fixed in the hall's frame while the hook follows the lamp, so
        // the beam stretches and tilts as the lamp moves.
        const Vec3 top = context.hallPoint({-3.202, 6.942, -5.292});
        // The hook stands 0.421 above the knot, and up to 0.984 as the brace goes from 0 to 1.
        const Vec3 hook = knot + (0.421 + 0.563 * smoothstep01(journey.brace)) * WorldUp;
        addBeam(mesh, top, hook, 0.016, {0xAD5723, SmallFitting});
        addBeam(mesh, top - 0.173 * WorldUp, top + 0.575 * (hook - top), 0.012, {Gold, SmallFitting});
        addBeam(mesh, hook, knot, 0.006, {0xFFCC81, SmallFitting});
    } else {
        addBeam(mesh, context.fromEye(stageSpotB2 + 1.168 * WorldUp), knot, 0.016, {Gold, SmallFitting});
    }
    addSmoothFrustum(mesh, knot - 0.023 * WorldUp, 0.025, 0.017, 0.04, 9, {0x53CDBC, SmallLamp});
    lamp.addTassels(knot);
    // Three cords at 60, 180 and 300 degrees from the spout end on the rim and leave the spout's
    // own direction free for the flame.
    for (const int i : {1, 3, 5})
        addBeam(mesh, knot, lamp.around(i * Pi / 3, 0.125, 0.067), 0.0046, {Gold, SmallFitting});
    lamp.addVessel();
    lamp.addOilRings();
    lamp.addPetals();
    lamp.addSpout();
    if (!lamp.lit()) return;
    lamp.addFlame();
    // The limit of 13 seconds must cover the last spark's end at 12.518; with more or longer-lived
    // sparks it would cut them off in the air.
    if (lamp.sinceLit <= 13 && journey.shipPos.y >= 13000 && journey.hold) lamp.addSparks();
}
