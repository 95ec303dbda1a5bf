/*
 * Turns the state of the errand, the walker and the bells into weights, angles and times for
 * display. The functions only read what they are given and store nothing, so they can be called in
 * any order and as often as needed.
 */
#include "journey/shown_weights.h"

#include <algorithm>
#include <cmath>

#include "foundation/maths.h"
#include "foundation/shaping.h"
#include "journey/errand.h"
#include "journey/hall_zones.h"
#include "world/layout/sites.h"

double errandPhaseWeight(const FerryState& ferry) {
    // Relies on the order of the Errand values: the stages from channelRuns to adrift must stay
    // together.
    const bool shown = ferry.mission >= Errand::channelRuns && ferry.mission <= Errand::adrift;
    return shown ? smoothstep01(ferry.sinceWaiting / 5) : 0;
}

double errandFadeFactor(const FerryState& ferry) {
    if (!ferry.donated || ferry.mission != Errand::ready || ferry.message != ErrandMessage::coilGiven ||
        ferry.messageSeconds <= 4.91)
        return 1;
    // The ramp is at 1 up to 5.01 and reaches 0 at 5.7, so it joins the early return above without
    // a jump.
    return ramp(ferry.messageSeconds, 5.7, -0.69);
}

double millWheelAngle(double sinceWaiting) {
    const double t = std::max(sinceWaiting - 5.69, 0.0);  // since the water reached it
    // The wheel speeds up for half a second and then turns evenly; at 0.5 both formulas give 0.25
    // with the same speed. Wrapping at 16 is invisible, as 16 * 3 Pi / 8 is exactly three turns.
    return std::fmod(t < 0.5 ? t * t : t - 0.25, 16) * 3 * Pi / 8;
}

double coilHandoverWeight(const FerryState& ferry) {
    if (ferry.mission == Errand::hauledIn && ferry.coilPaid) return ramp(ferry.ferryTime, CatchLine, 0.527);
    return errandFadeFactor(ferry);
}

double timeSinceFerryMoored(const FerryState& ferry, double watch) {
    // A large stand-by value makes everything that follows the mooring look long finished.
    if (ferry.mission != Errand::done || ferry.mooredAt <= 0) return 120;
    return std::max(watch - ferry.mooredAt, 0.0);
}

double ropeWindingTime(const FerryState& ferry) {
    // Without a mooring time, 2 lies past the end of both coilWound and actionWindow: the rope is
    // fully wound and the hand gone.
    return ferry.mooredAt > 0 ? ferry.lastWatch - ferry.mooredAt : 2;
}

double channelProgress(const FerryState& ferry) { return clamp01(ferry.sinceWaiting / 5.83); }

double shelterFactor(const JourneyState& journey) {
    const bool inRoom = journey.place == WalkZone::lowerRoom;
    if (journey.aboard || (!inRoom && journey.place != WalkZone::lowerStair)) return 0;
    const double room = 0.42 + 0.58 * journey.shutters;
    // On the stair the shelter grows on the way down, from 0 at height 2.7 to the room's full
    // value at 0.46.
    return inRoom ? room : ramp(toVimanaLocal(journey).y, 2.7, -2.24) * room;
}

BellSwing bellSwingPose(int site, const BellState& bells) {
    BellSwing pose;
    pose.hangPoint = SiteAnchorTable[site].bellOffset + BellHook * WorldUp;
    pose.restCentre = pose.swungCentre = pose.hangPoint - BellRope * WorldUp;
    // Bells are numbered from 1 and sites from 0. Any other bell keeps the resting pose set above.
    if (bells.bells != site + 1 || bells.echo != BellEcho::rung) return pose;
    // echoSeconds runs down from 5.2, so this turns it into time since the ring. The fade brings
    // swing and sound to 0 by its end, and the bell meets its resting pose without a jerk.
    const double t = std::clamp(5.2 - bells.echoSeconds, 0.0, 5.2);  // since the ring
    const double fade = ramp(t, 5.2, -1.34), u = std::max(t - 0.094, 0.0);
    const double swing = expExact(-0.84 * u) * smoothstep01(t / 0.073) * fade;
    pose.clapper = 0.46796 * swing * cosExact(4.36 * u);
    pose.rope = 0.136 * swing * (cosExact(3.04 * u) - 0.514 * sinExact(5.09 * u));
    pose.ring = fade * expExact(-1.12 * t) * (0.814 + 0.186 * cosExact(11.61 * t));
    const double c = cosExact(pose.clapper), s = sinExact(pose.clapper);
    const Vec3 arm = pose.restCentre - pose.hangPoint;
    // Turns the hanging arm about the z axis through the hook; a positive angle swings it towards
    // positive x.
    pose.swungCentre = pose.hangPoint + Vec3{arm.x * c - arm.y * s, arm.y * c + arm.x * s, arm.z};
    return pose;
}
