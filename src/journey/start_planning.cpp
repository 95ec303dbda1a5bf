#include "journey/start_planning.h"

#include <algorithm>
#include <cmath>
#include <ostream>

#include "foundation/maths.h"
#include "foundation/noise.h"
#include "foundation/parallel.h"
#include "foundation/run_log.h"
#include "journey/landing.h"
#include "world/layout/reed_bend.h"
#include "world/layout/river.h"
#include "world/layout/start_anchor.h"
#include "world/rock/rock_casts.h"
#include "world/surface/sight_line.h"
#include "world/surface/surface.h"
#include "world/surface/water_distance.h"

namespace {

constexpr double StartHeading = GhatYaw;
constexpr Vec3 NorthPool{1319, 401, -1154}, SouthPool{1127, 401, -1366}, FarSky{0, 1490, -70};

std::vector<StartPlan> plans;

struct SurveyPoint {
    const char* name;
    Vec3 point;
};
constexpr SurveyPoint SurveyPoints[] = {{"C1-pool", NorthPool}, {"C1-far", FarSky}, {"pool", SouthPool}};
static_assert(std::size(SurveyPoints) + std::size(FoldJaw) == std::tuple_size_v<ViewSurvey>);

Vec3 onGround(double x, double z) { return {x, groundHeightAt({x, 0, z}), z}; }

// Down the middle and both edges of the way from the player to the hall. Returns its rise.
double checkWalk(StartPlan& plan, Vec3 ahead) {
    double rise = 0;
    for (int k = 0; k < 70; ++k)
        for (const double side : {-0.75, 0.0, 0.75}) {
            const Vec3 along = plan.start + 0.5 * k * ahead + side * rightOf(ahead);
            const Vec3 point = onGround(along.x, along.z);
            plan.dry =
                plan.dry && waterSignedDistance(point) > 2.5 && point.y > riverCourseAt(point.x).level + 0.68;
            plan.path = plan.path && std::abs(groundHeightAt(point + 0.5 * ahead) - point.y) < 0.21;
            rise = std::max(rise, std::abs(point.y - plan.start.y));
        }
    return rise;
}

// Level, dry ground round the hall, and a free way up from it.
bool canLiftOff(Vec3 ship, Vec3 ahead) {
    for (int k = 0; k < 16; ++k) {
        const Vec3 point = ship + 5 * directionFromYaw(k * Pi / 8);
        if (waterSignedDistance(point) <= 3 || std::abs(groundHeightAt(point) - ship.y) >= 0.6) return false;
    }
    for (int k = 0; k <= 80; ++k) {
        const Vec3 point = ship + 14 * k * ahead + (12 + 7.2 * k) * WorldUp;
        if (point.y <= topSurfaceHeightAt(point) + 5) return false;
    }
    return true;
}

// A wide wedge of open sky over the hall.
bool skyIsOpen(Vec3 eye) {
    for (int j = -5; j <= 5; ++j) {
        const Vec3 ahead = directionFromYaw(StartHeading + j * Pi / 60);
        if (!segmentClearOfRock(eye, eye + 2970 * ahead + 2238 * WorldUp, 1)) return false;
    }
    return true;
}

}  // namespace

ViewSurvey surveyViewsFrom(Vec3 eye) {
    ViewSurvey survey;
    auto line = survey.begin();
    for (const SurveyPoint& aim : SurveyPoints) *line++ = checkSightLine(eye, aim.point, 0.35);
    for (const FoldFeature& aim : FoldJaw) *line++ = probeFoldFaceSight(eye, aim.lateral, aim.row, 1);
    return survey;
}

bool viewSurveyClear(const ViewSurvey& survey) { return std::ranges::all_of(survey, sightLinePasses); }

StartPlan buildStartPlan(int slot) {
    constexpr double bands[] = {-22, -5, 3};  // metres from ghatFrontZ
    const std::uint64_t key = splitMix64(latticeKey(slot, 0) + 13221);
    const double x = slot < 0 ? 2400 : 2376 + 62 * hashToUnit(key);
    const double offset = slot < 0 ? 0 : bands[slot % 3] + 5 * hashToUnit(key + 1);
    const Vec3 ahead = directionFromYaw(StartHeading);

    StartPlan plan;
    plan.slot = slot;
    plan.heading = StartHeading;
    plan.start = onGround(x, ghatFrontZ(x) + offset);
    const Vec3 berth = plan.start + 34.4 * ahead;
    plan.ship = onGround(berth.x, berth.z);
    plan.dry = plan.path = true;
    const double rise = checkWalk(plan, ahead);

    const Vec3 eye = plan.start + EyeHeight * WorldUp;
    const VimanaSupport support = hallGroundSupport(plan.ship, StartHeading).support;
    plan.board = segmentClearOfRock(eye, plan.ship + 1.4 * WorldUp, 0.16) &&
                 segmentClearOfRock(plan.ship + WorldUp, plan.ship - 5 * ahead + 1.65 * WorldUp, 0.1) &&
                 support.found && support.gangway;
    plan.lift = support.found && std::abs(support.tiltX) + std::abs(support.tiltZ) < 0.022 &&
                canLiftOff(plan.ship, ahead);
    plan.wedge30 = skyIsOpen(eye);
    plan.clue = segmentClearOfRock(eye, {1072, 644, -1296}, 0.5) &&
                segmentClearOfRock(eye, {1072, 644, -1436}, 0.5) &&
                segmentClearOfRock(eye, {161, 1682, 491}, 0.4);
    plan.survey = surveyViewsFrom(eye);
    plan.depth = segmentClearOfRock(eye, SouthPool, 0.35) && segmentClearOfRock(eye, FarSky, 0.35) &&
                 segmentClearOfRock(eye, NorthPool, 0.35) && viewSurveyClear(plan.survey);
    plan.score = 12 - 0.42 * std::abs(offset) - rise + 2 * hashToUnit(key + 2);
    return plan;
}

void planJourneyStart() {
    plans.assign(6, {});
    inParallel(6, [](int first, int last) {
        for (int slot = first; slot < last; ++slot) plans[slot] = buildStartPlan(slot);
    });
    std::ranges::stable_sort(plans, std::greater{}, &StartPlan::score);
    const auto best = std::ranges::find_if(plans, &StartPlan::passes);
    if (best != plans.end()) {
        startRecord = *best;
    } else {
        plans.push_back(buildStartPlan(-1));
        startRecord = plans.back();
    }
    startAnchor = {startRecord.start, startRecord.ship, startRecord.heading};
}

const std::vector<StartPlan>& startPlans() { return plans; }

void logStartCandidates() {
    std::ostream& log = runLog();
    log.precision(10);
    for (const StartPlan& plan : plans)
        log << "candidate " << plan.slot << " x=" << plan.start.x << " y=" << plan.start.y
            << " z=" << plan.start.z << " dry=" << plan.dry << " path=" << plan.path
            << " board=" << plan.board << " wedge30=" << plan.wedge30 << " lift=" << plan.lift
            << " clue=" << plan.clue << " depth=" << plan.depth << " score=" << plan.score
            << " valid=" << plan.passes() << " chosen=" << (plan.slot == startRecord.slot) << '\n';
    for (const StartPlan& plan : plans) logSlotSightLines("slot" + std::to_string(plan.slot), plan.survey);
    const Vec3 start = startRecord.start, ship = startRecord.ship;
    log << "start " << start.x << ' ' << start.y << ' ' << start.z << " craft " << ship.x << ' ' << ship.y
        << ' ' << ship.z << " yaw=" << startRecord.heading << " fallback=" << (startRecord.slot < 0)
        << std::endl;
}

void logSlotSightLines(const std::string& prefix, const ViewSurvey& survey) {
    auto line = survey.begin();
    for (const SurveyPoint& aim : SurveyPoints) logSightLine(prefix, aim.name, *line++);
    for (const FoldFeature& aim : FoldJaw) logSightLine(prefix, aim.name, *line++);
}

void logSightLine(const std::string& prefix, const std::string& name, const SightLine& line) {
    std::ostream& log = runLog();
    log << "sight " << prefix << ' ' << name << " pass=" << sightLinePasses(line) << " target=" << line.target
        << " firstRock=" << line.firstRock << " facing=" << line.facing << " marginOK=" << line.marginOK
        << " bankGap=" << line.bankGap << " range=" << line.range << " aim=" << line.aim.x << ','
        << line.aim.y << ',' << line.aim.z;
    if (std::isfinite(line.blockFraction))
        log << " block=" << line.block.x << ',' << line.block.y << ',' << line.block.z
            << " beforeEnd=" << (1 - line.blockFraction) * line.range;
    log << std::endl;
}
