// The player's own arms, seen through its eyes: at the helm, reaching for things, and holding on at the
// lookout's open side.
#include <cmath>

#include "foundation/maths.h"
#include "foundation/shaping.h"
#include "journey/whereabouts.h"
#include "moving/draped_cloth.h"
#include "moving/members.h"

namespace {

Drape sleeveOf(int side) { return side < 0 ? Drape::Sash : Drape::Wrap; }

// ---- Seated: both sleeves reach for the grips as soon as the player steers

void buildHelmArm(const MovingFrameContext& context, int side, double reach) {
    const Vec3 shoulder{0.329 * side, 3.494, 4.604}, grip{0.503 * side, 3.576, 5.258};
    // Skips an arm whose grip is behind the view or less than 0.186 in front of it.
    if (dot(context.camera.dir, context.hallPoint(grip)) < 0.186) return;
    sweepCloth(context, sleeveOf(side), 10, [&](double u) {
        // The arm grows along its path instead of stretching: at reach 0.5 it ends halfway to the
        // grip, at the top of its bow.
        const double e = u * reach;
        const Vec3 middle = shoulder + e * (grip - shoulder) + 0.284 * sinExact(Pi * e) * WorldUp;
        // Copies the row's values, since this function is used after the locals here are gone.
        return [=, &context](double v) {
            return context.hallPoint(middle +
                                     Vec3{0.064 * v, 0.014 * cosExact(6.11 * v + 2.67 * u), 0.021 * v});
        };
    });
}

// ---- On foot

struct ReachingArm {
    const MovingFrameContext& context;
    int side;
    // Built in this order because each axis needs the one before it; a reordering would read unset
    // values.
    Vec3 ahead = context.camera.dir, right = normalize3(cross(WorldUp, ahead)), up = cross(ahead, right);

    auto row(double u) const {
        const ReachTarget& reach = context.reach;
        const double e = u * reach.weight, bow = sinExact(Pi * e);
        // Both shoulders lie on the same side of the view, at -0.247 along right; side only puts
        // one 0.215 above the line of sight and the other as far below.
        const Vec3 shoulder = 0.185 * ahead - 0.247 * right + 0.215 * side * up;
        // With both hands the targets part by 0.126 to each side of the point, along the player's
        // right and not the camera's.
        const Vec3 target = reach.point + (reach.bothHands ? 0.126 * side : 0) * context.right;
        // A firmer hold flattens the bow, from 0.094 sideways at hold 0 to 0.015 at hold 1. The
        // bow is zero at the shoulder and at full reach, so it does not shift the target.
        const Vec3 middle = shoulder + e * (target - shoulder) + (0.094 - 0.079 * reach.hold) * bow * right -
                            0.037 * bow * up;
        return [=, this](double v) {
            return middle + (0.013 * sinExact(6.13 * v) + (0.067 - 0.031 * e) * v) * right +
                   (0.069 - 0.019 * e) * v * up;
        };
    }
};

Vec3 armReachPoint(const ReachingArm& arm, double u, double v) { return arm.row(u)(v); }

// Around the hand that has just done something.
void addCueRing(const MovingFrameContext& context, const ReachingArm& arm) {
    // Just short of the arm's end, so the ring sits round the hand and travels with the reach.
    const Vec3 centre = armReachPoint(arm, 0.937, 0);
    const auto at = [&](int k) {
        const double angle = k * Pi / 7;
        return centre + 0.043 * context.cue * (cosExact(angle) * arm.right + sinExact(angle) * arm.up);
    };
    // Fourteen steps of Pi / 7 close the circle. Its radius and thickness both follow the cue, so
    // it shrinks away with the gesture.
    for (int k = 0; k < 14; ++k)
        addBeam(context.mesh, at(k), at(k + 1), 0.004 * context.cue,
                {k % 3 == 0 ? 0xE86817u : 0xFFE09Au, GoldThread});
}

void buildReachingArms(const MovingFrameContext& context) {
    const ReachTarget& reach = context.reach;
    // Drops a reach that has hardly begun, a target less than 0.151 in front of the eye, and one
    // more than 3.71 away. This is the range check for rules that have none of their own.
    if (reach.weight < 0.018 || dot(context.camera.dir, reach.point) < 0.151 ||
        vectorLength(reach.point) > 3.71)
        return;
    const JourneyState& journey = context.journey;
    const bool handled = journey.note == Note::coilStowed || journey.note == Note::coilTaken ||
                         journey.note == Note::coilFitted;
    for (const int side : {-1, 1}) {
        // Relies on side -1 coming first: that arm is drawn for every accepted target, the other
        // only when both hands are needed.
        if (side > 0 && !reach.bothHands) break;
        const ReachingArm arm{context, side};
        sweepCloth(context, sleeveOf(side), 15, [&](double u) { return arm.row(u); });
        if (side < 0 && journey.actionCue > 0 && handled) addCueRing(context, arm);
    }
}

// ---- Leaning out of the lookout, the hands close round the rail

// From shoulder to wrist at u from 0 to 1, round the elbow, which lies at `ElbowAt`.
constexpr double ElbowAt = 0.192, Forearm = 0.479;
Vec3 alongArm(Vec3 shoulder, Vec3 elbow, Vec3 wrist, double u) {
    constexpr double bend = 0.15;
    const auto straight = [&](double at) {
        return at < ElbowAt ? shoulder + at / ElbowAt * (elbow - shoulder)
                            : elbow + clamp01((at - ElbowAt) / Forearm) * (wrist - elbow);
    };
    // Within 0.15 of the elbow, from 0.042 to 0.342, a quadratic curve replaces the corner. Its
    // control point is the elbow, so it joins both straight parts in their own directions. The
    // bend must stay smaller than ElbowAt, or the curve would start behind the shoulder.
    if (std::abs(u - ElbowAt) >= bend) return straight(u);
    const double t = (u - ElbowAt + bend) / (2 * bend);
    const Vec3 before = straight(ElbowAt - bend), after = straight(ElbowAt + bend);
    return (1 - t) * (1 - t) * before + 2 * t * (1 - t) * elbow + t * t * after;
}

void buildBracingArm(const MovingFrameContext& context, int side, Vec3 head) {
    const Vec3 shoulder = head + Vec3{0.25, -0.75, 0.22 * side};  // out of its own sight
    const Vec3 elbow = head + Vec3{-0.64, -0.13, 0.51 * side};
    const double post = side < 0 ? -5.292 : -2.755;
    const Vec3 wrist{-3.383, 6.589, post + 0.021 * side}, rail{-3.202, 6.648, post};
    // The arm is out by a brace of 0.235, while its tightening takes the whole brace.
    const double grown = smoothstep01(context.journey.brace / 0.235);
    const double braced = smoothstep01(context.journey.brace);
    sweepCloth(context, sleeveOf(side), 32, [&](double u) {
        const double c = clamp01((u - ElbowAt) / Forearm);
        // The sine of c is zero at elbow and wrist, so only the forearm moves. It hangs 0.315 low
        // at first and is pulled straight as the brace grows, and its trembling shrinks from 0.022
        // to 0.010.
        const double sway =
            sinExact(Pi * c) *
            (sinExact(7 * u + 2.47 * context.watch) * (0.022 - 0.012 * braced) - 0.315 * (1 - braced));
        Vec3 centre = alongArm(shoulder, elbow, wrist, u) + sway * WorldUp;
        // From the wrist to the end of the sleeve this runs to 17.94 * 0.329 = 5.9 radians, almost
        // one turn. At 0 it gives x -3.389, y 6.589 and the wrist's own z, so the turn joins the
        // forearm nearly without a step. It climbs 0.021 with each radian, which keeps the cloth
        // from lying on itself.
        const double round = 17.94 * (u - 0.671);
        if (round > 0)
            centre = {rail.x - 0.187 * cosExact(round), rail.y + 0.021 * round - 0.059,
                      rail.z + side * (0.192 * sinExact(round) + 0.021)};
        // The sleeve turns its breadth to the eye and lies upright where the hand closes round the rail.
        const Vec3 way =
            alongArm(shoulder, elbow, wrist, u + 0.02) - alongArm(shoulder, elbow, wrist, u - 0.02);
        const Vec3 broad = 0.052 * side * normalize3(cross(centre - head, way));
        const Vec3 across = broad + ramp(u, 0.42, 0.2) * (0.04 * WorldUp - broad);
        return [=, &context](double v) {
            // Scales the whole arm out from the shoulder; at 0 it is a single point.
            return context.hallPoint(shoulder + grown * (centre + v * across - shoulder));
        };
    });
}

}  // namespace

void buildFirstPersonHands(const MovingFrameContext& context) {
    if (!context.journey.aboard) return buildReachingArms(context);
    const double activity = context.journey.controlActivity;
    // The ramp starts at this same 0.015, so the arms begin at no length instead of popping in,
    // and reach the grips at 0.838.
    if (activity < 0.015) return;
    for (const int side : {-1, 1}) buildHelmArm(context, side, ramp(activity, 0.015, 0.823));
}

void buildBracingArms(const MovingFrameContext& context) {
    // The head is taken into the hall's frame once, as both arms and the rail's posts are given
    // there.
    const Vec3 head = worldToHall(context.journey, context.hall, playerHeadPosition(context.journey));
    for (const int side : {-1, 1}) buildBracingArm(context, side, head);
}
