// Stand-ins until the real functions land; whoever writes one deletes its line here.
#include <algorithm>

#include "journey/journey_state.h"
#include "journey/start_planning.h"
#include "journey/tick.h"
#include "world/places/start_anchor.h"
#include "world/terrain/surface.h"

VimanaPoseFrame orientationFrame(const VimanaSupport&, double heading, double, double) {
    const Vec3 forward = directionFromYaw(heading);
    return {{forward.z, 0, -forward.x}, WorldUp, forward, {}};
}

VimanaPoseFrame vimanaPoseFrame(const JourneyState& journey) {
    return orientationFrame(journey.support, journey.heading, journey.bank, 0);
}

Vec3 toVimanaLocal(const JourneyState& journey) {
    const VimanaPoseFrame frame = vimanaPoseFrame(journey);
    const Vec3 d = journey.playerPos - journey.shipPos - frame.offset;
    return {dot(d, frame.right), dot(d, frame.up), dot(d, frame.forward)};
}

double vimanaHeightAboveGround(const JourneyState&) { return 0; }

// Looking round and walking on the ground: enough to see the world.
void stepJourney(JourneyState& journey, ControlInput input, double h) {
    journey.watch += h;
    journey.yaw += 1.7 * h * input.turnAxis + input.lookYaw;
    journey.pitch = std::clamp(journey.pitch + input.lookPitch, -1.39, 1.29);
    const Vec3 ahead = directionFromYaw(journey.yaw), right{ahead.z, 0, -ahead.x};
    const Vec3 walk = input.thrustAxis * ahead + input.strafeAxis * right;
    journey.playerPos += (input.heldShift ? 6.0 : 2.4) * h * walk;
    if (walk != Vec3{}) journey.playerPos.y = walkableHeightAt(journey.playerPos);
}

void tickJourney(JourneyState& journey, ControlInput& input, double dt) { stepJourney(journey, input, dt); }

void planJourneyStart() { startAnchor = {}; }
void logStartCandidates() {}
std::string writeWorldPlanReport() { return {}; }
