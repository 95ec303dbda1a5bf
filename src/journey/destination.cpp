/*
 * Tells which of four mooring places the journey points to: the story's own choice, worked out
 * afresh from the errand and the bells, unless stepping on by hand has set an override.
 */
#include "journey/destination.h"

#include "foundation/seed.h"
#include "world/layout/sites.h"

namespace {

int storyDestination(const JourneyState& journey) {
    const Errand mission = journey.ferry.mission;
    const int bells = journey.bellState.bells;
    if (mission > Errand::unmet && mission < Errand::done)
        return mission >= Errand::ready ? WindSteps : RainHouse;
    if (mission == Errand::done && bells == 0) return journey.homePlace == WindSteps ? FoldCamp : ReedBend;
    return bells;  // the next bell's place, then home
}

}  // namespace

int storyStage(const JourneyState& journey) {
    return journey.stageOverride >= 0 ? journey.stageOverride : storyDestination(journey);
}

void chooseDestination(JourneyState& journey, const ControlInput& input) {
    if (!input.pressedB || !journey.aboard || journey.transfer.kind != 0 || journey.hold ||
        !isAuthoredWorld())
        return;
    const int own = storyDestination(journey);
    int next = (storyStage(journey) + 1) % 4;
    if (journey.landed && next != own && mooringPlaceWithin(journey.shipPos, 14) == next)
        next = (next + 1) % 4;  // the hall is there already
    // -1 hands the choice back to the story. With own 2, presses give 3, 0, 1 and then -1, less a
    // place where the hall has already landed.
    journey.stageOverride = next == own ? -1 : next;
}
