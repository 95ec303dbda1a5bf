// Wind Steps and Fold Camp can be reached: landing, the walk to the bell and back, and lift-off.
#include <ostream>

#include "foundation/run_log.h"
#include "verify/suites.h"
#include "verify/walker_fixture.h"
#include "world/layout/sites.h"

void verifySiteLandings(VerifyContext& context) {
    // Four runs, two sites by two ways out, each with a fresh fixture so that no walk inherits the
    // faults or counts of another.
    for (const int site : {WindSteps, FoldCamp})
        for (const bool sideDoor : {false, true}) {
            WalkerFixture walker = makeWalkerFixture(site, 30, sideDoor);
            walkSiteRoute(walker);
            const std::string name = SiteAnchorTable[site].name;
            runLog() << name << " steps=" << walker.stepCount << " wet deck=" << walker.wetSteps
                     << " restores=" << walker.restores << " max camera=" << walker.maxCameraMove
                     << " fault=" << walker.firstFault << std::endl;
            // A route without faults isn't enough: at least three restores must have taken place,
            // or that part of the walk would pass untested.
            reportCheck(context, walker.failedChecks == 0 && walker.restores >= 3,
                        name + (sideDoor ? " side door with shelter" : " stern stairs") +
                            " landing to bell and back");
        }
}
