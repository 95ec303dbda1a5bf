// The same seed gives the same world, whatever was built before.
#include <ostream>

#include "diagnostics/world_plan_report.h"
#include "foundation/run_log.h"
#include "verify/suites.h"
#include "world/tiles/tile_mesh.h"

void verifyWorldPlan(VerifyContext& context) {
    const std::string report = writeWorldPlanReport();
    runLog() << report;
    for (int k = 0; k <= 50; ++k) buildTerrainTile({{25 - k, k - 25, 1}, 6});
    reportCheck(context, writeWorldPlanReport() == report,
                "same seed, shuffled arrivals, geometry and anchors");
}
