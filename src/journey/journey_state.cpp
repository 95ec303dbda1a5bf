#include "journey/journey_state.h"

#include "world/places/start_anchor.h"

void initJourneyState(JourneyState& journey) { journey = JourneyState{}; }

void resetJourneyAtStart(JourneyState& journey) {
    journey = JourneyState{};
    journey.playerPos = startAnchor.player;
    journey.shipPos = startAnchor.ship;
    journey.heading = journey.yaw = startAnchor.heading;
    journey.pitch = 0.21;
}

double viewYaw(const JourneyState& journey) {
    return journey.aboard ? journey.yaw + journey.orbit : journey.yaw;
}
