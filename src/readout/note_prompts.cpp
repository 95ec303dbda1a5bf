// The journey's messages, worded for the place where the player reads them, and the passing courier.
#include <cmath>

#include "foundation/seed.h"
#include "journey/boats.h"
#include "journey/lamp.h"
#include "journey/whereabouts.h"
#include "readout/composers.h"
#include "readout/message_texts.h"
#include "readout/wording.h"
#include "vimana/hall.h"
#include "world/layout/reed_bend.h"
#include "world/layout/sites.h"
#include "world/places/ways_up.h"

namespace {

// The shutters are worked from below deck: how to get there.
std::string wayToShutters(const JourneyState& journey) {
    const Vec3 local = toVimanaLocal(journey);
    const bool inRoom = !journey.aboard && journey.place == WalkZone::lowerRoom;
    // In the room and between its walls there is nothing to explain, and the empty text makes
    // composeNote leave the main line as it is.
    if (inRoom && std::abs(local.x) <= LowerRoomHalfWidth) return "";
    if (inRoom || journey.place == WalkZone::portStair || journey.place == WalkZone::starboardStair)
        return "Clear the threshold. Step fully into the room before pulling T.";
    if (!journey.landed || !(journey.aboard || journey.place == WalkZone::outside))
        return "Pull the blinds from inside the lower room. Take the stair beside the helm.";

    // From here on the hall is landed and the player is at the helm or outside, so a stair can be
    // pointed out.
    const VimanaSupport support = vimanaSupportForWalker(journey);
    const int side = local.x < 0 ? -1 : 1;
    const auto bySideStair = [&](int stair) {
        return "Side stair   " + walkerTargetText(journey, sideStairFoot(journey, support, stair)) +
               "     Step into the room before pulling T.";
    };
    // The near side door wins over the stern stair, but just for someone within 6 m of it along
    // the hull; further off the gangway is named first.
    if (sideDoorOpen(support, side) && std::abs(local.z - DoorZ) < 6) return bySideStair(side);
    if (support.gangway)
        return "Enter by the stern stair   " + walkerTargetText(journey, sternStairFoot(journey)) +
               "     T works inside the lower room.";
    if (!sideDoorOpen(support, side) && !sideDoorOpen(support, -side))
        return "No open stair here. T works inside the lower room.";
    return bySideStair(-side);
}

// Names the first obstacle to sleep, in the order they are to be cleared: landing, pass storm,
// bed, shutters. It looks at the journey as it is now, so the text moves on while the note shows.
// Once nothing is in the way it offers N instead.
const char* whyNoSleep(const JourneyState& journey) {
    if (journey.hold || !journey.landed) return "Land before sleeping. Hold keeps the hall in the air.";
    if (journey.bellState.waiting > 0) return "Wait for the pass storm to clear first.";
    if (!walkerAtDaybedNotCorner(journey)) return noteText(Note::tooFarFromBed);
    if (!journey.shut) return "T    Close the shutters first       N    Sleep";
    // shut is the wish and shutters the progress: with shut set and shutters at 0.6 the latch is
    // still to come.
    return journey.shutters < 1 ? "Wait for the latch before sleeping." : "N    Sleep until the next watch";
}

// On the grounds of the places it is no slope that stops a walker, but the edge of a built floor.
std::string steepText(const JourneyState& journey) {
    const Vec3 feet = journey.playerPos;
    // The rain house has a test of its own, asked before the general one. A negative site means no
    // built place, where the slope itself can be the cause.
    const int site = insideRainHouseRectangle(feet) ? int{RainHouse} : siteRectangleAt(feet, 0.4);
    if (site < 0)
        return insideLodgeFootprint(feet) ? "This step is too high. Walk along it to find a way up."
                                          : noteText(Note::tooSteep);
    // A way without a name means none was found. The way down that suits the ship is asked first,
    // the nearest way up only when there is none.
    WayUp way = shortestWayDown(site, feet, journey.shipPos);
    if (!way.name) way = nearestWayUp(site, feet);
    return "This step is too high.       " + wayUpText(journey, way);
}

std::string wordedNote(const JourneyState& journey) {
    // A case that breaks uses the table's sentence; a case returns its own where that sentence
    // would be untrue or too vague just now.
    switch (journey.note) {
        case Note::shuttersFastened:
            // With shutters at 0.4 the table would already call the room dry.
            if (journey.shutters < 1) return "Drawing the blinds. The seal is still open.";
            break;
        case Note::shuttersRaised:
            if (journey.shutters > 0) return "Raising the blinds. Wait for the latch.";
            break;
        case Note::shuttersOutOfReach:
            return wayToShutters(journey);
        case Note::tooFarFromBed:
            return whyNoSleep(journey);
        case Note::ropeMendsNoFurther:
            // A carried coil comes before a stored one, because it need not be fetched first.
            if (journey.spare) return "Binding cannot help further. I    Fit the spare coil";
            if (journey.stored) return "Only a coil can help now. Take it from the red locker.";
            if (!isAuthoredWorld()) return "Rope cannot mend more.";  // coils are wound at Fold Camp
            break;
        case Note::noCoil:
            if (!isAuthoredWorld()) return "Empty.";
            break;
        case Note::tooSteep:
            return steepText(journey);
        default:
            break;
    }
    return noteText(journey.note);
}

}  // namespace

void composeNote(const JourneyState& journey, ReadoutLines& lines) {
    if (journey.noteSeconds <= 0 || journey.transfer.kind != 0) return;
    // Replaces the main line only; title and hint stay as other composers left them.
    if (const std::string text = wordedNote(journey); !text.empty()) lines.main() = text;
}

void composeCourier(const JourneyState& journey, ReadoutLines& lines) {
    if (!journey.aboard || !journey.landed || journey.ferry.mission != Errand::done || helpless(journey) ||
        journey.transfer.kind != 0 || journey.emergency || journey.contactCooldown > 0)
        return;
    const Vec3 ship = journey.shipPos;
    const int index = moverNearPoint(ship, journey.watch);
    if (index < 0) return;
    const BoatPose boat = scheduledMoverPose(index, journey.watch, ship);
    const bool answered = lampReplyWeight(boat, ship, ship, journey.lamp) > LampIsSeen;
    if (journey.glass) {
        lines.title() = "Courier";
        lines.main() = mooringPlaceName(boat.fromPlace) + " to " + mooringPlaceName(boat.toPlace) + "     " +
                       bearingDistanceText(boat.position - ship, journey.heading, true);
        lines.hint() = std::string(answered ? "They answer Oyla's light with two white ribbons."
                                            : "Watch the roof of the passing boat.") +
                       "     Release L    Return to the helm";
    } else if (journey.stageOverride < 0) {
        // Without the glass just the hint changes, so the main line stays free for other messages.
        lines.hint() = std::string("Hold L    ") +
                       (answered ? "See who answered the wick" : "Watch the passing courier") +
                       "       E    Leave the helm       Space    Lift";
    }
}
