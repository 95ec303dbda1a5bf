// Where the white ferry is drawn in at Wind Steps: the capstan on its bench, the mooring post and their
// lines.
#include "moving/wind_steps_props.h"

#include "foundation/maths.h"
#include "journey/boats.h"
#include "journey/errand.h"
#include "moving/cloth_and_rope.h"
#include "moving/lift_coil.h"
#include "moving/outdoor_palette.h"
#include "moving/world_objects.h"
#include "world/layout/errand_spots.h"

namespace {

// Teal: done; amber: the ferry comes; red: not yet.
void addErrandLamp(MeshBuilder& mesh, Vec3 base, bool done, bool coming) {
    const auto at = [&](double height) { return base + height * WorldUp; };
    addSmoothFrustum(mesh, base, 0.158, 0.141, 0.051, 8, {Brass, BoatMetal});
    // `done` is tested before `coming`, so a lamp for which both hold shows teal.
    addSmoothFrustum(mesh, at(0.047), 0.103, 0.098, 0.182, 8,
                     {done     ? 0x37C5BAu
                      : coming ? 0xFFB138u
                               : 0xBC5923u,
                      BoatLamp});
    addSmoothFrustum(mesh, at(0.225), 0.192, 0.103, 0.082, 8, {Slate, Matte});
    // Positions are relative to the eye, so the length of `base` is the distance from the viewer.
    // Far lamps keep their light and lose only the top cone and the six bars.
    if (vectorLength(base) > 41) return;
    addSmoothFrustum(mesh, at(0.298), 0.109, 0.024, 0.077, 8, {Brass, BoatMetal});
    for (int k = 0; k < 6; ++k) {
        const Vec3 d = directionFromYaw((k + 0.5) * Pi / 3);
        addBeam(mesh, at(0.041) + 0.132 * d, at(0.246) + 0.119 * d, 0.012, {DarkWood, BoatPaint});
    }
}

// Turns about the x axis.
void addCapstanWheel(MeshBuilder& mesh, Vec3 centre, double radius, double turn, int count) {
    // Points lie in the plane across the x axis, the first straight up when `turn` is 0. An index
    // equal to `count` falls on point 0 again, so the rim closes without wrapping i + 1.
    const auto at = [&](double r, int i) {
        const double angle = 2 * Pi * i / count + turn;
        return centre + r * Vec3{0, cosExact(angle), -sinExact(angle)};
    };
    for (int i = 0; i < count; ++i) {
        addBeam(mesh, at(radius, i), at(radius, i + 1), 0.064, {Brass, Enamel});
        addBeam(mesh, at(0.798 * radius, i), at(0.798 * radius, i + 1), 0.027, {Clay, BoatMetal});
        addBeam(mesh, centre, at(0.936 * radius, i), 0.029, {i % 2 ? Brass : DarkWood, BoatMetal});
        // Only even spokes get a paddle, six of twelve. `count` should be even: with an odd one
        // the last and the first spoke would both carry one, side by side.
        if (i % 2) continue;
        // For the radius of 0.497 used below, a paddle reaches from about 0.424 to 0.581, beyond
        // the rim.
        const Vec3 inner = at(0.853 * radius, i), outer = at(1.17 * radius, i), half{0.225, 0, 0};
        addQuad(mesh, inner - half, inner + half, outer + half, outer - half, {Clay, BoatPaint});
    }
    addTimber(mesh, centre - Vec3{0.27, 0, 0}, centre + Vec3{0.37, 0, 0}, 0.106, {Brass, BoatMetal},
              Ends::Both);
}

void addCapstanBench(const MovingFrameContext& context, Vec3 bench) {
    MeshBuilder& mesh = context.mesh;
    const FerryState& ferry = context.journey.ferry;
    // The wheel's turn and the grip further down are both worked out from the same ferry state,
    // which keeps handle and wheel in step.
    const double turn = ferryMooringTurn(ferry);
    addOrientedBox(mesh, bench + 0.098 * WorldUp, {1.16, 0.213, 0.656}, {0x726657, Matte});
    for (const double s : {-1.0, 1.0})
        addOrientedBox(mesh, bench + Vec3{0.461 * s, 0.741, 0}, {0.083, 0.61, 0.27}, {WarmWood, BoatPaint});
    for (const double s : {-1.0, 1.0})
        addBeam(mesh, bench + Vec3{0.46 * s, 0.71, 0}, bench + Vec3{0.974 * s, 0.28, 0}, 0.078,
                {DarkWood, BoatPaint});
    addOrientedBox(mesh, bench + 1.412 * WorldUp, {0.62, 0.12, 0.327}, {Brass, BoatMetal});
    // These are exact comparisons: in every mission other than hauledIn and adrift this lamp is
    // red, also in later ones.
    addErrandLamp(mesh, bench + Vec3{0.289, 1.517, 0.135}, ferry.mission == Errand::hauledIn,
                  ferry.mission == Errand::adrift);
    addCapstanWheel(mesh, bench + Vec3{-0.774, 0.851, 0}, 0.497, turn, 12);

    // capstanGrip gives a place in the world; it must go through fromEye like the rest. The rod,
    // the handle and its end are then laid along x from that point, the first two overlapping by
    // 0.008.
    const Vec3 grip = context.fromEye(capstanGrip(ferry));
    const auto along = [&](double x) { return grip + Vec3{x, 0, 0}; };
    addBeam(mesh, along(0.426), along(0.123), 0.031, {Brass, BoatMetal});
    addTimber(mesh, along(0.131), along(-0.077), 0.053, {WarmWood, BoatPaint}, Ends::Both);
    addTimber(mesh, along(-0.077), along(-0.112), 0.064, {DarkWood, BoatMetal}, Ends::Both);
}

void addCapstanRope(MeshBuilder& mesh, Vec3 bench, Vec3 post) {
    const Vec3 from = post + Vec3{-0.199, 0.325, 0.127}, to = bench + Vec3{-0.85, 0.463, -0.56};
    // A straight line less a parabola that is 0 at both ends and deepest in the middle: 0.88 * 0.5
    // * 0.5 = 0.22 below the line.
    const auto at = [&](double w) { return from + w * (to - from) - 0.88 * w * (1 - w) * WorldUp; };
    for (int i = 0; i < 12; ++i) {
        // Segments 1, 5 and 9 are thicker and paler, so the pattern stays clear of both ends.
        const bool marked = i % 4 == 1;
        addBeam(mesh, at(i / 12.0), at((i + 1) / 12.0), marked ? 0.043 : 0.037,
                {marked ? 0xC59351u : 0x533528u, BoatPaint});
    }
}

void addMooringPost(const MovingFrameContext& context, Vec3 post) {
    MeshBuilder& mesh = context.mesh;
    const Errand mission = context.journey.ferry.mission;
    const auto at = [&](double height) { return post + height * WorldUp; };
    // The foot starts 0.223 below the spot and ends at 0.385, above the post's own start at 0.334,
    // so no gap opens at the ground or between the two.
    addSmoothFrustum(mesh, at(-0.223), 0.396, 0.261, 0.608, 10, {Slate, Matte});
    addSmoothFrustum(mesh, at(0.334), 0.179, 0.188, 0.792, 10, {DarkWood, BoatPaint});
    addSmoothFrustum(mesh, at(0.39), 0.273, 0.195, 0.065, 10, {Brass, BoatMetal});
    addSmoothFrustum(mesh, at(1.1), 0.278, 0.218, 0.118, 10, {Brass, BoatMetal});
    // Ordered comparisons keep the lamp's colour in later missions, so they depend on the order of
    // the values in Errand.
    addErrandLamp(mesh, at(1.209), mission >= Errand::arrived, mission >= Errand::crossing);
}

// From the capstan to the ferry's bow, with floats: slack while it drifts, tight while it is hauled in.
void addHaulingLine(const MovingFrameContext& context, Vec3 bench) {
    MeshBuilder& mesh = context.mesh;
    const FerryState& ferry = context.journey.ferry;
    const Vec3 hook = bench + Vec3{0, 1.577, -0.178};
    addBeam(mesh, hook + 0.036 * WorldUp, hook - 0.16 * WorldUp, 0.056, {Slate, BoatMetal});

    const bool slack = ferry.mission == Errand::adrift;
    // The line is tied ahead of the ferry's middle along its heading, so its end swings as the
    // ferry turns.
    const Vec3 bow = context.fromEye(ferryPosition(ferry)) + 0.587 * WorldUp +
                     0.85 * directionFromYaw(ferryHeading(ferry));
    const double sag = slack ? 1.21 : 0.468;
    addSaggingRope(mesh, hook, bow, sag, 0.042, 0xFFB554, 17);

    const Vec3 way = bow - hook;
    const double length = vectorLength(way);
    // Floats are counted back from the bow, which keeps the nearest one 2.77 away while the line
    // shortens. A length of 20 gives 17.23, 11.42 and 5.61; at 2.77 or less there is none, so
    // `length` is not 0 in the division.
    for (double k = length - 2.77; k > 0; k -= 5.81) {
        const double w = k / length;
        // The factor 4 makes the middle hang exactly `sag` below the straight line. This curve has
        // to agree with the one that addSaggingRope draws, or the floats leave the rope.
        const Vec3 point = hook + w * way - 4 * sag * w * (1 - w) * WorldUp;
        // The slope of that curve at `w`, so each float lies along the rope: parallel to `way` in
        // the middle, tilted towards the ends.
        const Vec3 along = normalize3(way - 4 * sag * (1 - 2 * w) * WorldUp);
        addBeam(mesh, point - 0.168 * along, point + 0.168 * along, 0.078, {Red, Canvas});
    }
}

}  // namespace

void buildWindStepsErrandProps(const MovingFrameContext& context) {
    const Vec3 bench = context.fromEye(stageSpotB1), post = context.fromEye(stageSpotB2);
    // Either limit ends everything here, including the rope coil and the family quay at the
    // bottom.
    if (vectorLength(context.fromEye(StageAnchors[1])) > 271 || vectorLength(bench) > 263) return;
    const FerryState& ferry = context.journey.ferry;
    addCapstanBench(context, bench);
    addCapstanRope(context.mesh, bench, post);
    if (ferry.coilPaid) buildLiftCoil(context, context.fromEye(carriedCoilPosition(context.journey)), Pi / 2);
    addMooringPost(context, post);
    if (ferry.mission == Errand::adrift || ferry.mission == Errand::hauledIn) addHaulingLine(context, bench);
    buildMooringRopeCoil(context);
    buildFamilyQuay(context);
}
