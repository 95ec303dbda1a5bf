// The chosen start and its rivals.
#include <ostream>

#include "foundation/run_log.h"
#include "journey/start_planning.h"
#include "verify/suites.h"

void verifyStart(VerifyContext& context) {
    reportCheck(context, startRecord.passes(), "opening");
    reportCheck(context, startRecord.slot >= 0, "no fallback start");
}

void verifyStartCandidates(VerifyContext& context) {
    constexpr int landingPool = 2;  // its place in the survey
    long seesPool = 0, viable = 0;
    for (const StartPlan& plan : startPlans()) {
        // A negative slot marks a fallback, as verifyStart reads it, so such a plan counts neither
        // towards the pool's total nor as viable.
        if (plan.slot < 0) continue;
        seesPool += sightLinePasses(plan.survey[landingPool]);
        viable += plan.passes();
    }
    runLog() << "landing pool visible from " << seesPool << "/6 viable starts=" << viable << std::endl;
    // With a single passing plan the chosen start would have no rival, hence two.
    reportCheck(context, viable >= 2, "at least two independent usable starts");
}
