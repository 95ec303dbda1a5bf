/*
 * Runs the suites of a fixed table one after the other and counts their failed checks. One context
 * goes through all of them and carries the resource guard and the count. Suites report through
 * reportCheck, which logs the result and adds to the count, so a failure does not stop the run. At
 * the end the ground heights at some landmarks are logged, without being judged.
 */
#include "verify/verify_suites.h"

#include <ostream>
#include <stdexcept>

#include "diagnostics/guard/resource_guard.h"
#include "foundation/run_log.h"
#include "foundation/seed.h"
#include "platform/system.h"
#include "verify/suites.h"
#include "world/surface/surface.h"

namespace {

enum class Worlds { Every, Default };

// A row that names no worlds runs in every world.
struct Suite {
    void (*run)(VerifyContext& context);
    Worlds worlds = Worlds::Every;
};

constexpr Suite Suites[] = {
    {verifyStart},
    {verifyFanTable, Worlds::Default},
    {verifyLongFold, Worlds::Default},
    {verifyFoldCampChannels, Worlds::Default},
    {verifyOuterFall, Worlds::Default},
    {verifyBellsAndRest, Worlds::Default},
    {verifySiteLandings, Worlds::Default},
    {verifyStartCandidates},
    {verifySightLines},
    {verifyWestBerth},
    {verifyRainHouseHall},
    {verifyVimanaAccess},
    {verifyJourneyRecords},
    {verifyTileJoins},
    {verifyDistricts},
    {verifyTarns},
    {verifyFarDistricts},
    {verifyWorldPlan},
    {verifyTileEdges},
    {verifyFoldDrainage},
    {verifyCliffAndFalls},
    {verifyRiverStation},
    {verifyGhatView, Worlds::Default},
    {verifyRiverSteps, Worlds::Default},
    {verifyOpenViews},
    {verifyRiverWater},
    {verifyScriptedJourney},
};

constexpr Vec3 Landmarks[] = {{-245, 0, -5480}, {215, 0, -3900},  {0, 0, -1660},   {-528, 0, -1250},
                              {528, 0, -1360},  {0, 0, -665},     {0, 0, -293},    {0, 0, -197},
                              {0, 0, -183},     {0, 0, -172},     {0, 0, -70},     {118, 0, 55},
                              {118, 0, 71},     {468, 1576, 656}, {136, 1680, 512}};

void writeLandmarks() {
    for (const Vec3 place : Landmarks) {
        runLog() << "landmark x=" << place.x << " z=" << place.z << " h=" << groundHeightAt(place)
                 << std::endl;
    }
}

}  // namespace

// Each report is also the point where a run can be stopped: a request to end throws before the
// result is written, and the guard is consulted. Between two reports a suite is not interrupted
// from here.
void reportCheck(VerifyContext& context, bool passed, const std::string& title) {
    if (endAsked()) throw std::runtime_error("Interrupted before the last check.");
    checkResourceGuard(context.guard, false);
    runLog() << title << (passed ? " PASS" : " FAIL") << std::endl;
    if (!passed) ++context.failures;
}

int runVerifySuites(ResourceGuard& guard) {
    VerifyContext context{guard};
    for (const Suite& suite : Suites) {
        // Suites marked Default are skipped, without a line in the log, unless the world is the
        // authored one.
        if (suite.worlds == Worlds::Every || isAuthoredWorld()) suite.run(context);
    }
    writeLandmarks();
    return context.failures;
}
