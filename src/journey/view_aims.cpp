#include "journey/view_aims.h"

#include <algorithm>
#include <cmath>

#include "foundation/maths.h"
#include "foundation/shaping.h"
#include "journey/errand.h"
#include "journey/shown_weights.h"
#include "journey/whereabouts.h"
#include "vimana/hall.h"
#include "world/layout/errand_spots.h"
#include "world/layout/sites.h"

namespace {

double yawTowards(Vec3 way) { return atan2Exact(way.x, way.z); }

// From the head down to a thing that stands near.
void lookDownAt(JourneyState& journey, Vec3 target, double nearest, double lowest, double highest) {
    const Vec3 way = target - playerHeadPosition(journey);
    journey.yaw = yawTowards(way);
    journey.pitch = std::clamp(atan2Exact(way.y, std::max(horizontalLength(way), nearest)), lowest, highest);
}

void lookAtFamily(JourneyState& journey) {
    const Errand mission = journey.ferry.mission;
    const bool atGrate = mission == Errand::asked || mission == Errand::pulling;
    Vec3 way = (atGrate ? ropeSpot : familySpot) - journey.playerPos;
    const double distance = horizontalLength(way);
    if (atGrate) {
        journey.yaw = mission == Errand::pulling ? Pi : yawTowards(way);
        journey.pitch = -0.155 - 0.28 * ramp(distance, 7, -6);
        return;
    }
    way.z += 1.795 * ramp(distance, 4.04, -2.18);  // from near by, into the window
    journey.yaw = yawTowards(way);
    journey.pitch = 0.027;
}

void lookAtPost(JourneyState& journey) {
    if (journey.ferry.mission == Errand::done &&
        timeSinceFerryMoored(journey.ferry, journey.watch) >= FamilyAshore)
        return lookDownAt(journey, lampSpot + 0.976 * WorldUp, 0.3, -1.12, -0.12);
    const Vec3 way = StageAnchors[1] + Vec3{-3.678, 0, 0} - journey.playerPos;
    journey.yaw = yawTowards(way);
    journey.pitch = std::clamp(atan2Exact(1.05, std::max(horizontalLength(way), 1.0)), 0.14, 0.38);
}

// With the ferry ready to follow, the way leads back aboard. False at the foot of the stair.
bool lookAtSternStair(JourneyState& journey) {
    const Vec3 foot = journey.shipPos + SternStairFoot * directionFromYaw(journey.heading);
    const Vec3 way = foot - journey.playerPos;
    if (journey.ferry.mission != Errand::ready || horizontalLength(way) < 1.5) return false;
    journey.yaw = yawTowards(way);
    journey.pitch = -0.136;
    return true;
}

void lookAlongHall(JourneyState& journey) {
    const Vec3 local = toVimanaLocal(journey);
    const WalkZone zone = journey.place;
    bool astern = cosExact(journey.yaw - journey.heading) < 0;
    if (zone == WalkZone::outside) astern = local.z > 0;
    if (zone == WalkZone::lowerRoom || (zone == WalkZone::lookout && local.x < -2.12)) astern = true;
    journey.yaw = journey.heading + (astern ? Pi : 0);
    journey.pitch = isStair(zone) ? -0.358 : -0.136;
}

}  // namespace

void aimView(JourneyState& journey, const ControlInput& input) {
    if (!input.pressedG || journey.aboard || journey.transfer.kind != 0) return;
    if (journey.place == WalkZone::outside) {
        const Vec3 feet = journey.playerPos;
        const Errand mission = journey.ferry.mission;
        const bool atCapstan = mission == Errand::adrift || mission == Errand::hauledIn;
        if (atFerryFamilySpot(journey.ferry, feet)) return lookAtFamily(journey);
        if (atCapstan && isNear(feet, haulSpot, 3.22))
            return lookDownAt(journey, CapstanCrank, 0.47, -0.941, -0.13);
        if (mission >= Errand::crossing && isAt(lampSpot, feet)) return lookAtPost(journey);
        if (siteRectangleAt(feet, 0.4) != -1) {  // its walls run along the axes
            journey.yaw = Pi / 2 * std::round(journey.yaw / (Pi / 2));
            journey.pitch = -0.092;
            return;
        }
        if (lookAtSternStair(journey)) return;
        if (horizontalLength(journey.shipPos - feet) >= 41) return;
    }
    lookAlongHall(journey);
}
