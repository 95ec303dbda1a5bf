// Stand-ins until the real functions land; whoever writes one deletes its line here.
#include "journey/journey_state.h"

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
