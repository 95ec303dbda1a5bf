/*
 * Gives the height of built floors, stairs and ramps, or of the ground where that is higher.
 * footingHeightAt finds the place that holds the point, moves the point into that place's frame
 * and asks its floor function, whose answer is relative to the place's origin. The origin's height
 * is added before the comparison with the ground. Where plans overlap, the floor functions settle
 * it by the order of their tests or by the greatest height.
 */
#include "world/surface/footing.h"

#include <algorithm>
#include <cmath>

#include "world/layout/rain_house.h"
#include "world/layout/reed_bend.h"
#include "world/layout/site_beds.h"
#include "world/layout/sites.h"

namespace {

// Low enough to lose against the ground even after an origin's height is added, so a miss needs no
// separate test.
constexpr double NoFloor = -1e6;

// The tread that `distance` along a flight of `treads` reaches, from 0.
double treadAt(double distance, double depth, int treads) {
    // The clamp keeps points past either end on an end tread: with depth 0.45 and 6 treads, 1.0
    // gives tread 2, while 2.8 gives 6 and is held at 5.
    return std::clamp(std::floor(distance / depth), 0.0, treads - 1.0);
}

// Heights above the origin of the place.
double ghatFloor(double x, double z) {
    struct Floor {
        Rect plan;
        double height;
    };
    // Later rows lie on top of earlier ones.
    static constexpr Floor floors[] = {
        {Boardwalk, BoardwalkRuns[0].top},
        {{Boardwalk.x0, Boardwalk.x1, BoardwalkRuns[1].from, BoardwalkRuns[3].to}, BoardwalkRuns[1].top},
        {GhatPaving, GhatPavingTop},
        {PavingKerb, 0.107},
        {RunnelKerb, 0.107},
        {{-1.31, 1.31, BoardwalkRuns[2].from, BoardwalkRuns[2].to}, BoardwalkRuns[2].top},
    };
    if (contains(GhatStair, x, z)) return ghatTreadHeight(x);
    double height = NoFloor;
    for (const Floor& floor : floors)
        if (contains(floor.plan, x, z)) height = std::max(height, floor.height);
    return height;
}

double windStepsFloor(double x, double z) {
    // These are positions in siteKeepClear's list, so their order must follow that list.
    enum { Berth, SouthWalk, WestWalk, Landing, Terrace, Gallery, Stair, Ramp };
    const auto on = [&, plans = siteKeepClear(WindSteps)](int floor) { return contains(plans[floor], x, z); };
    if (on(Terrace) || on(Gallery)) return WindStepsDeck;
    if (on(Ramp)) return SitePaving + 0.9 * std::clamp((-12.7 - x) / 10.8, 0.0, 1.0);
    // The first tread already stands 0.15 above the paving and the sixth 0.9; x = -19.2 is 1.0
    // along, on tread 2, and gives 0.45.
    if (on(Stair)) return SitePaving + 0.15 * (treadAt(-x - 18.2, 0.45, 6) + 1);
    if (on(Berth) || on(SouthWalk) || on(WestWalk) || on(Landing)) return SitePaving;
    return NoFloor;
}

double foldCampFloor(double x, double z) {
    enum { Berth, EastWalk, NorthWalk, WorkshopFloor, BridgeToe, Bridge, Lodge, IslandSteps, Ramp };
    const auto on = [&, plans = siteKeepClear(FoldCamp)](int floor) { return contains(plans[floor], x, z); };
    if (on(Bridge) || on(Lodge)) return FoldCampDeck;
    if (on(IslandSteps)) return FoldCampDeck - (treadAt(z - 68, 0.45, 4) + 1) * 0.144;
    if (on(Ramp)) return SitePaving + 0.72 * std::clamp((z - 17) / 6, 0.0, 1.0);
    if (on(Berth) || on(EastWalk) || on(NorthWalk) || on(WorkshopFloor) || on(BridgeToe)) return SitePaving;
    return NoFloor;
}

double rainHouseFloor(double x, double z) {
    // Tread 0 is level with the walk, so nothing is added to the tread number here; the fifth
    // tread lies 0.6 below.
    if (contains(EastSteps, x, z)) return RaisedWalkTop - 0.15 * treadAt(x - EastSteps.x0, 0.435, 5);
    if (contains(SouthSteps, x, z)) return RaisedWalkTop - 0.15 * treadAt(SouthSteps.z1 - z, 0.435, 5);
    if (contains(WalkRamp, x, z)) return 0.008 + 0.742 * std::clamp((WalkRamp.x1 - x) / 9, 0.0, 1.0);
    if (insideDeckPolygon(x, z)) return RaisedWalkTop;

    double height = NoFloor;
    for (const RampKerb& kerb : RampKerbs)
        if (contains(kerb.plan, x, z)) height = kerb.top;
    if (height != NoFloor) return height;
    for (const Rect& slab : siteKeepClear(RainHouse).first(4))
        if (contains(slab, x, z)) return 0.008;
    return NoFloor;
}

}  // namespace

double ghatTreadHeight(double x) {
    return ghatTreadTop(static_cast<int>(treadAt(GhatStair.x1 - x, GhatTreadDepth, GhatTreads)));
}

double footingHeightAt(Vec3 point, double ground) {
    if (isNearGhat(point)) {
        const Vec3 local = worldToGhatLocal(point);
        return std::max(GhatOrigin.y + ghatFloor(local.x, local.z), ground);
    }
    const int site = siteRectangleAt(point, 0);
    if (site < 0) {
        if (!insideRainHouseRectangle(point)) return ground;
        const Vec3 local = point - SiteAnchorTable[RainHouse].position;
        return std::max(ground, SiteAnchorTable[RainHouse].position.y + rainHouseFloor(local.x, local.z));
    }
    const Vec3 anchor = SiteAnchorTable[site].position, local = point - anchor;
    // Every site other than WindSteps gets the floors of FoldCamp, so a further site needs its own
    // branch.
    const double floor =
        site == WindSteps ? windStepsFloor(local.x, local.z) : foldCampFloor(local.x, local.z);
    return std::max(ground, anchor.y + floor);
}
