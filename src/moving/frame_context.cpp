/*
 * Turns the journey, the watch and the camera into one context. The facing, the feet in the hall's
 * frame, the figure's plain position and the gesture's cue come first, because the later steps
 * read or adjust them. The ferry's joy, the wind and the shifts of the figure follow, and the
 * hand's target is chosen from a list of rules by priority. Aboard, the work stops after the cue.
 * Distances that rules test are in world or hall coordinates, while the points they hand on are
 * measured from the eye.
 */
#include "moving/frame_context.h"

#include <algorithm>
#include <cmath>

#include "foundation/maths.h"
#include "foundation/seed.h"
#include "foundation/shaping.h"
#include "journey/errand.h"
#include "journey/lamp.h"
#include "journey/mooring_rope.h"
#include "journey/shown_weights.h"
#include "journey/whereabouts.h"
#include "world/layout/errand_spots.h"

namespace {

// A flat cylinder round the spot: up to 1.13 above or below, and within reach horizontally.
// Standing right over a spot but 1.2 higher does not count.
bool standsNear(const JourneyState& journey, Vec3 spot, double reach) {
    const Vec3 d = journey.playerPos - spot;
    return std::abs(d.y) <= 1.13 && horizontalLength(d) <= reach;
}

// The ferry is home.
void addJoy(MovingFrameContext& context) {
    const FerryState& ferry = context.journey.ferry;
    if (ferry.mission != Errand::done) return;
    // A ferry that is home without a mooring time counts as moored 12 ago. That is past both ramps
    // below, so the joy is full and the pulse is over.
    const double since = ferry.mooredAt > 0 ? context.watch - ferry.mooredAt : 12;
    context.moored = ramp(since, 1.195, 1.915);
    // The pulse rises with the joy from 1.195 to 3.11, holds until 4.2 and is gone at 8.7, while
    // the joy itself stays.
    context.mooredPulse = context.moored * ramp(since, 8.7, -4.5);
    if (context.journey.place != WalkZone::lowerRoom) return;
    // Three conditions multiply: the feet pass from z -1.46 to -2.81 in the hall, the ferry is
    // home, and the player looks against the hall's forward direction. Turning away or walking
    // back undoes the lean gradually.
    context.lean = ramp(context.hallFeet.z, -1.46, -1.35) * context.moored *
                   ramp(-dot(context.hall.forward, context.facing), 0.41, 0.53);
}

// Below deck the strength keeps its default of 0. Elsewhere it reaches 1 at a wind of about 10.4,
// since 1 / 0.096 = 10.4, and stronger wind changes nothing more.
void addWind(MovingFrameContext& context) {
    if (context.journey.place == WalkZone::lowerRoom) return;
    const Vec3 wind = windAt(context.weather, context.journey.playerPos);
    context.windStrength = clamp01(0.096 * vectorLength(wind));
    context.windDirection = context.windStrength * normalize3(wind);
}

// Beside the ferry's wheel at Rain House the figure makes room for what the player looks at.
void stepAside(MovingFrameContext& context) {
    // The windows below are tied to a fixed spot, so they apply only outside and in the authored
    // world.
    if (context.journey.place != WalkZone::outside || !isAuthoredWorld()) return;
    const Vec3 d = context.journey.playerPos - stageSpotA1;
    // One factor at zero cancels the step. Along z it is full from -1.93 to -0.67 and gone at
    // -4.82 and 0.15; sideways it is full within 0.537 and gone at 1.238. The player must also
    // face towards positive z.
    const double weight = ramp(d.z, -4.82, 2.89) * ramp(d.z, 0.15, -0.82) *
                          ramp(std::abs(d.x), 1.238, -0.701) * ramp(context.facing.z, 0.326, 0.584);
    // The figure moves towards negative x by at least 0.382 and at most 1.139 at full weight:
    // 0.783 when d.x is 0, and the upper limit from about 0.52 on. The player's position itself is
    // untouched.
    context.figure.x -= weight * std::clamp(0.68 * d.x + 0.783, 0.382, 1.139);
    context.figure.z -= 0.143 * weight;
}

void leanFigureOut(MovingFrameContext& context) {
    const JourneyState& journey = context.journey;
    if (journey.brace <= 0 || !walkerAtDoorBrace(journey)) return;
    const Vec3 head = worldToHall(journey, context.hall, playerHeadPosition(journey));
    // The head's horizontal offset from the feet is known in the hall's frame, so it goes back out
    // along the hall's own axes. Its height is left out, as that is the body's height and no
    // shift; leaning lowers the figure separately.
    context.figure += (head.x - context.hallFeet.x) * context.hall.right +
                      (head.z - context.hallFeet.z) * context.hall.forward -
                      0.267 * leanOut(journey) * WorldUp;
}

// ---- What the hand reaches for; weight 0 when a rule doesn't apply

ReachTarget heldBeforeTheFace(const MovingFrameContext& context) {
    const JourneyState& journey = context.journey;
    const bool pulling = journey.ferry.mission == Errand::pulling;
    if (!journey.winding && !pulling) return {};
    // Weight is 1 at once here, and only the grip varies. Pulling wins when winding is also set.
    const double hold = pulling ? 0.61 + 0.39 * journey.ferry.screenPull : 0.67 + 0.33 * journey.strideWeight;
    return {context.fromEye(handHoldPoint(journey)), 1, hold};
}

ReachTarget ropeOfTheMooredFerry(const MovingFrameContext& context) {
    const FerryState& ferry = context.journey.ferry;
    if (ferry.mission != Errand::done || context.journey.lamp != LampStage::atPost) return {};
    const double time = ropeWindingTime(ferry);
    // The window drives both the reach and the grip, so the hand comes and goes with each take-up
    // of the rope.
    const double window = actionWindow(time);
    if (window <= 0 || !standsNear(context.journey, stageSpotB2, 3.04)) return {};
    return {context.fromEye(coilTakeUpPoint(time)), window, 0.64 * window};
}

ReachTarget coilBeingFitted(const MovingFrameContext& context) {
    const FerryState& ferry = context.journey.ferry;
    if (coilHandoverWeight(ferry) >= 1) return {};
    // The place to stand changes once the coil is paid, from stageSpotA1 to stageSpotB1. A cue of
    // 0 gives weight 0, which lets the next rule have its turn.
    if (!standsNear(context.journey, ferry.coilPaid ? stageSpotB1 : stageSpotA1, 3.62)) return {};
    return {context.fromEye(carriedCoilPosition(context.journey)), context.cue, 0.38 * context.cue, true};
}

ReachTarget crankOfTheCapstan(const MovingFrameContext& context) {
    const FerryState& ferry = context.journey.ferry;
    if (ferry.mission != Errand::hauledIn || ferry.coilPaid) return {};
    if (ferry.message != ErrandMessage::haulingByHand || !standsNear(context.journey, stageSpotB1, 3.22))
        return {};
    const double hauled = hauledByHand(ferry.ferryTime);
    // Eases in over the first 0.029 of the hauling and out over the last 0.022, so the hand
    // neither snaps to the crank nor leaves it abruptly.
    const double weight = smoothstep01(hauled / 0.029) * ramp(hauled, 1, -0.022);
    // The grip swings between 0.56 and 0.98 with the same turn that moves capstanGrip, and is
    // firmest with the crank at its top.
    return {context.fromEye(capstanGrip(ferry)), weight,
            (0.77 + 0.21 * cosExact(ferryMooringTurn(ferry))) * weight};
}

// The hand shows what the last message was about.
ReachTarget thingOfTheMessage(const MovingFrameContext& context) {
    const JourneyState& journey = context.journey;
    // Points are in the hall's frame. The limit of 2.32 is measured from chest height, not from
    // the feet, so high and low things are judged by how far an arm must go.
    const auto inRoom = [&](Vec3 local) -> ReachTarget {
        const Vec3 chest = context.hallFeet + 1.31 * WorldUp;
        if (journey.place != WalkZone::lowerRoom || vectorLength(local - chest) > 2.32) return {};
        return {context.hallPoint(local), context.cue};
    };
    switch (journey.note) {
        case Note::shuttersRaised:
        case Note::shuttersFastened:
            // The sign of the player's x picks the shutter on their own side. Its handle lies at
            // 1.261 when shutters is 1 and at 2.121 when it is 0.
            return inRoom(
                {std::copysign(3.146, context.hallFeet.x), 1.261 + 0.86028 * (1 - journey.shutters), -5.135});
        case Note::coilStowed:
        case Note::coilTaken:
            return inRoom({-2.479, 0.788, -4.544});
        case Note::coilFitted:
        case Note::hullBound:
            return inRoom({2.558, 1.413, -4.361});
        case Note::lampTaken:
            // No test of place or distance here or for the burning lamp; buildReachingArms drops
            // targets that are too far or behind the view.
            return {context.fromEye(LampAtPost + 0.159 * WorldUp), context.cue};
        case Note::lampBurns:
            return {context.fromEye(braceAnchorPoint(journey) + 0.13 * WorldUp), context.cue};
        default:
            return {};
    }
}

ReachTarget frameReachTarget(const MovingFrameContext& context) {
    // The order is the priority: the first rule with a positive weight takes the hand, and nothing
    // is blended. The message is a last resort.
    for (const auto rule : {heldBeforeTheFace, ropeOfTheMooredFerry, coilBeingFitted, crankOfTheCapstan}) {
        const ReachTarget target = rule(context);
        if (target.weight > 0) return target;
    }
    return context.cue > 0 ? thingOfTheMessage(context) : ReachTarget{};
}

}  // namespace

// Slides in the hall's frame from (-3.596, 6.223, -4.714) to (-5.483, 5.234, -4.196) as the brace
// grows, then goes out to the world.
Vec3 braceAnchorPoint(const JourneyState& journey) {
    const double brace = smoothstep01(journey.brace);
    return hallToWorld(journey, vimanaPoseFrame(journey),
                       {-3.596 - 1.887 * brace, 6.223 - 0.989 * brace, -4.714 + 0.518 * brace});
}

// Six full turns over the whole haul: half hauled gives 6 * Pi, three turns. In any other state of
// the errand the capstan rests at 0.
double ferryMooringTurn(const FerryState& ferry) {
    return ferry.mission == Errand::hauledIn ? 12 * Pi * hauledByHand(ferry.ferryTime) : 0;
}

// A circle of radius 0.369 in the plane across x. Turn 0 is its top, at 0.851 + 0.369 = 1.22 above
// the spot.
Vec3 capstanGrip(const FerryState& ferry) {
    const double turn = ferryMooringTurn(ferry);
    return stageSpotB1 + Vec3{-1.196, 0.851 + 0.369 * cosExact(turn), -0.369 * sinExact(turn)};
}

MovingFrameContext buildMovingFrameContext(MeshBuilder& mesh, const JourneyState& journey,
                                           const CameraPose& camera) {
    // These six values fill the struct in the order of its members, so a new member must not go in
    // front of or between them.
    MovingFrameContext context{
        journey, camera, mesh, journey.watch, sampleWeatherSchedule(journey.watch), vimanaPoseFrame(journey)};
    context.facing = directionFromYaw(journey.yaw);
    context.right = rightOf(context.facing);
    context.hallFeet = worldToHall(journey, context.hall, journey.playerPos);
    context.figure = context.fromEye(journey.playerPos);
    // Rises over the cue's first 0.223 and falls to 0 over the last 0.22 before ActionCueTime, so
    // a gesture fades at both ends.
    context.cue = smoothstep01(journey.actionCue / 0.223) * ramp(journey.actionCue, ActionCueTime, -0.22);
    if (journey.aboard) return context;

    if (journey.drop) context.drop = smoothstep01(journey.fallValueA / 0.52);
    addJoy(context);
    addWind(context);
    // Lifts the figure by 0.026 to 0.042, in a slow swing of about 3.9 per period.
    context.figure += (0.034 + 0.008 * sinExact(1.61 * journey.watch)) * WorldUp;
    stepAside(context);
    leanFigureOut(context);
    context.reach = frameReachTarget(context);
    return context;
}
