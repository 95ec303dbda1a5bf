// The lookout at the riverside road: where it stands, what one sees of the river, and the way there and back.
#include <algorithm>
#include <cmath>
#include <ostream>

#include "foundation/run_log.h"
#include "journey/whereabouts.h"
#include "verify/scripted_walks.h"
#include "verify/suites.h"
#include "vimana/hall.h"
#include "world/layout/river.h"
#include "world/layout/road.h"
#include "world/layout/start_anchor.h"
#include "world/surface/surface.h"
#include "world/surface/water_distance.h"

namespace {

// Checks the lookout at x = 1810 on the road. The standing eye there is compared with a fixed
// point, then used to measure how much river shows along one line of sight, and finally serves as
// the goal of a walk from the start. The same walker then returns and boards, so distances and
// extremes run on over both ways. The road's slopes are only logged.
constexpr double Lookout = 1810;

void verifyDatum(VerifyContext& context, Vec3 eye) {
    const double drift =
        vectorLength(eye - EyeHeight * WorldUp - Vec3{1810, 246.3892108535773, -1156.0270485736805});
    // The precision stays set on the stream, so it is put back to 10 before other checks write to
    // it.
    runLog().precision(16);
    runLog() << "surveyed river station=" << eye.x << ',' << eye.y << ',' << eye.z
             << " ground_drift=" << drift;
    runLog().precision(10);
    runLog() << std::endl;
    reportCheck(context, drift < 1e-6, "river eye preserves original standing datum");
}

// Water shows where no nearer ground stands higher in the view.
void verifyVisibleWater(VerifyContext& context, Vec3 eye) {
    // A level direction from the eye towards x = 0, z = -702; the height is left out so that w is
    // a horizontal distance.
    const Vec3 ahead = normalize3({-eye.x, 0, -702 - eye.z});
    double visible = 0, steepest = -1e8;
    for (double w = 0.5; w <= 228; w += 0.5) {
        const Vec3 p = eye + w * ahead;
        const double top = topSurfaceHeightAt(p), slope = (top - eye.y) / w;
        // A sample shows only if its slope from the eye exceeds all nearer ones. Seen from height
        // 10, ground at 4 in 20 m gives -0.3; water at 0 is then hidden at 30 m (-0.333) and shows
        // at 40 m (-0.25).
        if (slope <= steepest) continue;
        steepest = slope;
        // The top surface must also be at the river's own level, so that something standing over
        // the water is not counted as water.
        if (waterSignedDistance(p) < -0.01 && std::abs(riverCourseAt(p.x).level - top) < 0.001)
            visible += 0.5;
    }
    runLog() << "river visible water samples along centre azimuth, metres=" << visible << std::endl;
    reportCheck(context, visible > 61, "river bend visible at standing eye level");
}

void logRoadGrade() {
    double crossfall = 0, at = 0, steepest = 0;
    for (double x = 697; x <= 1449; ++x) {
        const Vec3 middle = roadPointAt(x), behind = roadPointAt(x - 3), ahead = roadPointAt(x + 3);
        // The road's direction is taken from the points 3 m before and behind in x, and the
        // sideways step is level and square to it. The two sides are 3 m apart, hence the division
        // by 3.
        const Vec3 aside = 1.5 * cross(WorldUp, normalize3({6, 0, ahead.z - behind.z}));
        const double fall = std::abs(groundHeightAt(middle + aside) - groundHeightAt(middle - aside)) / 3;
        if (fall > crossfall) {
            crossfall = fall;
            at = x;
        }
        steepest = std::max(steepest, std::abs(groundHeightAt(behind) - groundHeightAt(ahead)) /
                                          std::hypot(6, ahead.z - behind.z));
    }
    runLog() << "headwater max crossfall in 3 m=" << crossfall << " at=" << at << " along grade=" << steepest
             << std::endl;
}

// Between the end of the path from the start and the lookout.
bool walkRoadLeg(RiverWalk& walk, bool outbound) {
    const double pathEnd = startAnchor.ship.x - 24;
    const double from = outbound ? pathEnd : Lookout, to = outbound ? Lookout : pathEnd;
    // Rounding up keeps the targets at most 1 m apart in x, and the last one falls on the end of
    // the leg.
    const int steps = static_cast<int>(std::ceil(std::abs(Lookout - pathEnd)));
    for (int i = 1; i <= steps; ++i)
        if (!walkToPoint(walk, roadPointAt(from + static_cast<double>(i) / steps * (to - from))))
            return false;
    return true;
}

bool walkOut(RiverWalk& walk) {
    for (int j = 0; j <= 64; ++j)
        if (!walkToPoint(walk, startRiverPathPoint(j / 64.0))) return false;
    return walkRoadLeg(walk, true);
}

bool walkBackAboard(RiverWalk& walk) {
    if (!walkRoadLeg(walk, false)) return false;
    // Starts at 63 because the road leg has already brought the walker to the end of the path.
    for (int j = 63; j >= 0; --j)
        if (!walkToPoint(walk, startRiverPathPoint(j / 64.0))) return false;
    const Vec3 ahead = directionFromYaw(startAnchor.heading);
    for (int j = 12; j <= 26; ++j)
        if (!walkToPoint(walk, startAnchor.player + j * ahead)) return false;
    JourneyState& journey = walk.journey;
    // Steering and boarding get only the journey, so this last stretch adds nothing to the metres
    // and ticks of the walk. The walker has to be outside before it and in the seat before use is
    // pressed.
    return journey.landed && !journey.aboard && steerPlayerToPoint(journey, 0, BehindSeat) &&
           atHelmSeat(journey) && pressUseAndSettle(journey) && journey.aboard;
}

void verifyWalk(VerifyContext& context, Vec3 eye) {
    RiverWalk walk;
    resetJourneyAtStart(walk.journey);
    const bool there = walkOut(walk);
    // Copied now, since the walk back moves the same journey on.
    const Vec3 feet = walk.journey.playerPos;
    const double eyeError = vectorLength(feet + EyeHeight * WorldUp - eye);
    runLog() << "river walk out, metres=" << walk.metres << " min_dry=" << walk.minDry
             << " max_step=" << walk.maxStep << " eye_error=" << eyeError << " at=" << feet.x << ',' << feet.y
             << ',' << feet.z << std::endl;
    reportCheck(context, there && eyeError < 0.01 && walk.minDry > 0,
                "walk from selected start to river eye");

    // After a failed way out the return is not tried, and its check fails too.
    const bool boarded = there && walkBackAboard(walk);
    runLog() << "river walk round trip, metres=" << walk.metres << " ticks=" << walk.ticks
             << " min_dry=" << walk.minDry << " max_step=" << walk.maxStep
             << " craft_gap=" << vectorLength(walk.journey.shipPos - walk.journey.playerPos) << std::endl;
    reportCheck(context, boarded && walk.minDry > 0, "return from river on foot and board");
}

}  // namespace

void verifyRiverStation(VerifyContext& context) {
    const Vec3 eye = roadReferenceEye();
    verifyDatum(context, eye);
    verifyVisibleWater(context, eye);
    logRoadGrade();
    verifyWalk(context, eye);
}
