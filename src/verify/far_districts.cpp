// Far from the valley places keep their precision, and the hall lands east and west of it.
#include <algorithm>
#include <cmath>
#include <ostream>

#include "diagnostics/world_plan_report.h"
#include "foundation/run_log.h"
#include "verify/scripted_walks.h"
#include "verify/suites.h"
#include "world/layout/grid.h"
#include "world/layout/regions.h"
#include "world/surface/surface.h"

namespace {

// What is lost of a place when it is kept in its district's frame, and as a vertex of its tile.
double roundTripError(const RegionRecord& region) {
    // The rebuilt place keeps two offsets along the district's axes and takes its height straight
    // from the floor, so it matches when the axes are level, of unit length and at right angles,
    // and the centre lies at height zero.
    const Vec3 floor = region.floor, fromCentre = floor - region.centre;
    const Vec3 rebuilt = region.centre + dot(fromCentre, region.axisAcross) * region.axisAcross +
                         dot(fromCentre, region.axisAlong) * region.axisAlong + floor.y * WorldUp;
    // The tile's origin comes off in double before the cut to float. Near a million metres a float
    // moves in steps of 0.0625 m, far above the 2.5e-4 m that verifyDistance allows, while an
    // offset below 512 m has steps of about 3e-5 m or finer.
    const Vec3 origin = tileKeyAt(floor).origin();
    const auto stored = [](double metres) { return double{static_cast<float>(metres)}; };
    const Vec3 vertex{origin.x + stored(floor.x - origin.x), stored(floor.y),
                      origin.z + stored(floor.z - origin.z)};
    return std::max(vectorLength(floor - rebuilt), vectorLength(floor - vertex));
}

void verifyDistance(VerifyContext& context) {
    int sites = 0;
    double error = 0;
    bool sound = true;
    // Five neighbours at each of five distant places make 25 candidates: 2057 gives 2055 to 2059
    // on one axis and -6171 on the other. Kinds below Meadow are passed over, so the report also
    // asks for at least seven sites.
    for (const std::int64_t far : {-65533, 2057, -317, 1953, 118201})
        for (int k = 0; k <= 4; ++k) {
            const RegionRecord region = computeRegionRecord(far - 2 + k, -3 * far);
            if (region.kind < Meadow) continue;
            ++sites;
            error = std::max(error, roundTripError(region));
            sound &= regionRecordAt(region.floor.x, region.floor.z).id == region.id &&
                     std::abs(groundHeightAt(region.floor) - region.floor.y) < 0.01;
        }
    runLog() << "far sites=" << sites << " largest local round-trip m=" << error << std::endl;
    reportCheck(context, sound && error < 2.5e-4 && sites > 6,
                "signed districts and tile origin across distant regions");
}

// Down from the air, ashore, a few steps there and back, and aboard again.
bool visitDistrict(int side) {
    const RegionRecord region = nearestRegionOfKind(side, Opening);
    writeRegionLine(runLog(), region, side > 0 ? "east" : "west");
    if (region.kind < Meadow) return false;

    JourneyState journey;
    hoverAt(journey, region.floor + 39 * WorldUp, region.inbound);
    const auto run = [&](const ControlInput& held, int ticks) { holdControls(journey, held, ticks); };
    run({.liftAxis = -1}, 410);
    const bool landed =
        journey.landed && journey.aboard && vectorLength(journey.shipPos - region.floor) < 0.03;
    const bool out = leaveHall(journey, 0);

    // Taken after stepping out, so that walked and error count from the same spot; equal ticks
    // each way must cancel to within 4 cm.
    const Vec3 from = journey.playerPos;
    run({.thrustAxis = 1}, 168);
    const double walked = horizontalLength(journey.playerPos - from);
    run({.thrustAxis = -1}, 168);
    const double error = horizontalLength(journey.playerPos - from);
    // Boarding stands on the left because the landed flag has to be read from the state it leaves
    // behind.
    const bool reboard = boardHall(journey, 0) && journey.landed;

    runLog() << "site control id=" << region.id << " landed=" << landed << " out=" << out
             << " walk=" << walked << " error=" << error << " reboard=" << reboard << std::endl;
    return landed && out && reboard && walked > 12 && error < 0.04;
}

}  // namespace

void verifyFarDistricts(VerifyContext& context) {
    verifyDistance(context);
    // Both visits finish before their results are joined, so a failure in the east does not keep
    // the west from running and being logged.
    const bool east = visitDistrict(1), west = visitDistrict(-1);
    reportCheck(context, east && west, "both signed destinations touchdown, walk and board");
}
