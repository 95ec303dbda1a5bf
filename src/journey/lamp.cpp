/*
 * Carries the lamp from its post to the lookout and into flame, one key press at a time, and notes
 * when a scheduled boat first answers the light. useLamp handles the press and then, pressed or
 * not, looks for a reply. The lamp stage in the journey decides what a press can do, and the
 * journey's clock stamps both the kindling and the reply.
 */
#include "journey/lamp.h"

#include <algorithm>
#include <cmath>

#include "foundation/maths.h"
#include "foundation/seed.h"
#include "foundation/shaping.h"
#include "journey/errand.h"
#include "journey/whereabouts.h"

namespace {

void takeLamp(JourneyState& journey) {
    if (journey.lamp != LampStage::atPost)
        return showNote(journey, journey.lamp == LampStage::onLookout ? Note::lampTaken : Note::lampBurns,
                        3.3);
    journey.lamp = LampStage::onLookout;
    countAction(journey);
    showNote(journey, Note::lampTaken, 5);
}

void kindleLamp(JourneyState& journey, const ControlInput& input) {
    if (journey.lamp == LampStage::burning) return showNote(journey, Note::lampBurns, 3.3);
    // The hall must hang still at 14000 or higher. A refusal leaves the stage as it was, so the
    // player can simply try again.
    if (!journey.hold || journey.shipPos.y < StillAir) return showNote(journey, Note::wickNeedsStillAir, 3.3);
    if (!input.heldC || !bracedLookingDownFromDoor(journey))
        return showNote(journey, Note::leanOutToWick, 1.42);
    journey.lamp = LampStage::burning;
    journey.kindled = journey.watch;
    countAction(journey);
    showNote(journey, Note::lampBurns, 3.7);
}

void awaitReply(JourneyState& journey) {
    // A replyTime of 0 doubles as "no reply yet", so just the first one is recorded. The ship must
    // also have come down below 2760, at least 11240 lower than where the wick takes fire.
    if (journey.lamp != LampStage::burning || journey.replyTime != 0 || journey.shipPos.y >= 2760 ||
        !isAuthoredWorld())
        return;
    const Vec3 viewer = journey.aboard ? journey.shipPos : journey.playerPos;
    for (const int boat : {0, 1}) {
        const BoatPose pose = scheduledMoverPose(boat, journey.watch, journey.shipPos);
        if (lampReplyWeight(pose, journey.shipPos, viewer, journey.lamp) <= LampIsSeen) continue;
        journey.replyTime = journey.watch;
        return countAction(journey);
    }
}

}  // namespace

void useLamp(JourneyState& journey, ControlInput& input) {
    if (input.pressedI && journey.ferry.mission == Errand::done && !journey.aboard &&
        journey.transfer.kind == 0) {
        // Both places are judged before either action runs, so taking the lamp cannot also kindle
        // it. Even a refused try uses up the press.
        const bool atPost = journey.place == WalkZone::outside && isAt(lampSpot, journey.playerPos);
        const bool onLookout = journey.place == WalkZone::lookout && journey.lamp != LampStage::atPost;
        if (atPost) takeLamp(journey);
        if (onLookout) kindleLamp(journey, input);
        if (atPost || onLookout) input.pressedI = false;
    }
    awaitReply(journey);
}

bool bracedLookingDownFromDoor(const JourneyState& journey) {
    // The remainder brings the difference into -Pi..Pi, so angles a full turn apart count as
    // equal: heading 0 with yaw 3 Pi / 2 gives 0. The walker may look up to 0.621 radians, about
    // 36 degrees, to either side of that direction.
    const double turned = std::remainder(journey.heading - Pi / 2 - journey.yaw, 2 * Pi);
    return walkerAtDoorBrace(journey) && journey.brace > 0.84 && std::abs(turned) < 0.621 &&
           journey.pitch < -1.136;
}

double lampReplyWeight(const BoatPose& boat, Vec3 ship, Vec3 player, LampStage lamp) {
    if (lamp != LampStage::burning || boat.tripPhase == Moored) return 0;
    // The nearer of ship and player counts, so a boat can also answer a walker who is away from
    // the hall.
    const double distance =
        std::min(vectorLength(boat.position - ship), vectorLength(boat.position - player));
    return ramp(distance, 186, -100);
}
