// The way of Oyla's lamp from the mooring post up into still air.
#include <algorithm>
#include <cmath>

#include "foundation/maths.h"
#include "journey/destination.h"
#include "journey/flight.h"
#include "journey/lamp.h"
#include "journey/rules.h"
#include "journey/whereabouts.h"
#include "readout/composers.h"
#include "readout/wording.h"
#include "world/layout/sites.h"
#include "world/weather/seam.h"

namespace {

// Only the first thing still lacking is advised: height, then speed, then the hold. Above StillAir
// at 4 m/s the line says brake, at 3 m/s it says set hold.
void composeClimb(const JourneyState& journey, ReadoutLines& lines) {
    const std::string advice = journey.shipPos.y < StillAir
                                   ? "Shift + Space    Rise to " + heightText(StillAir)
                               : vectorLength(journey.shipVel) >= 3.2 ? "F    Brake for still air"
                                                                      : "J    Set hold";
    lines.title() = "Oyla's lamp";
    lines.main() = "Height   " + wholeText(journey.shipPos.y) + " m      Vertical   " +
                   wholeText(journey.shipVel.y) + " m/s      " + advice;
    lines.hint() = "F    Brake      V    View      B    Other crossings      Ctrl    Descend";
}

// Does the pilot seem to be on the way up to still air?
bool climbsWithLamp(const JourneyState& journey) {
    // Sideways speed may reach 12 m/s, or 0.42 of the climb once that is more: a climb of 20 gives
    // 8.4, so 12 counts, and a climb of 40 allows 16.8. Sinking by up to 1 m/s still passes.
    const double climb = journey.shipVel.y, speed = horizontalLength(journey.shipVel);
    return journey.stageOverride < 0 && journey.hull >= BoostHull && climb >= -1 &&
           speed <= std::max(0.42 * climb, 12.0);
}

void composeLampAtHelm(const JourneyState& journey, ReadoutLines& lines) {
    if (!journey.hold && !climbsWithLamp(journey)) return;
    if (journey.landed) {
        const int place = mooringPlaceWithin(journey.shipPos, 250);
        const bool allTold = journey.bellState.home && journey.bellState.echo == BellEcho::none;
        const std::string purpose =
            "Oyla's lamp      Shift + Space    Rise to " + heightText(StillAir) + " to light the wick";
        // At the place the story points to, the lamp gives way and leaves the main line alone; at
        // Reed Bend before the homecoming it takes just the hint.
        if (place == storyStage(journey) && !allTold) {  // first the bell ashore, or the homecoming
            if (place == ReedBend && !journey.bellState.home) lines.hint() = purpose;  // which stays for good
            return;
        }
        lines.main() = purpose;
        if (place != FoldCamp || journey.spare || journey.stored)  // else the rain wheel is named
            lines.hint() =
                "F    Brake at height      J    Hold      B    Other crossings      E    Leave helm";
        return;
    }
    // Low and hardly climbing, the flight may be going anywhere, so nothing is said. Either is
    // enough to go on: 1000 m with a climb of 5 m/s, or a hover at 2700 m.
    if (!journey.hold && journey.shipPos.y < 2600 && journey.shipVel.y < 3) return;
    if (seamInView(journey) || sampleSeamProximity(journey.shipPos).seamDistance < SeamSensed) return;
    // With a hold set this ends either way, silent below StillAir, so composeClimb runs without a
    // hold and its advice to set one fits.
    if (journey.hold) {
        if (journey.shipPos.y >= StillAir)
            lines.main() = wholeText(journey.shipPos.y) +
                           " m      E    Leave the helm. Take the left stair up to the red posts.";
        return;
    }
    composeClimb(journey, lines);
}

std::string reachForWick(const JourneyState& journey) {
    if (bracedLookingDownFromDoor(journey)) return "I    Light the wick";
    // remainder folds the angle into -Pi to Pi, which gives the shorter way round. With heading 0
    // and yaw 3 the raw -4.57 becomes 1.71, so the arrow is Right and not Left.
    const double turn = std::remainder(journey.heading - Pi / 2 - journey.yaw, 2 * Pi);
    if (std::abs(turn) < 0.621) return "Down arrow    Follow the wick below the ledge";
    return std::string(turn > 0 ? "Right" : "Left") + " arrow    Turn out towards the lamp";
}

void composeLampOnLookout(const JourneyState& journey, ReadoutLines& lines) {
    const Vec3 local = toVimanaLocal(journey);
    if (!journey.hold || journey.shipPos.y < StillAir) {
        lines.main() =
            "Oyla's wick needs still air. Set hold above " + heightText(StillAir) + " before lighting it.";
    } else if (journey.brace > 0.01) {
        lines.title() = "Oyla's lamp";
        lines.main() = reachForWick(journey);
        lines.hint() = "Keep C held to brace       Release C to stand back";
    } else if (inActionBand(local)) {
        lines.main() = "Her lamp hangs by the gap. Hold C to catch the red posts.";
    } else if (local.z > ActionBandBow && cosExact(journey.yaw - journey.heading) < -0.71) {
        lines.main() = "W    Step past the top of the stair to line up with the gap.";
    } else {
        const bool toBow = local.z <= ActionBandStern;
        const double turn = journey.heading + (toBow ? 0 : Pi) - journey.yaw;
        // Quarter turns to the right of the view pick the key, and & 3 wraps negative ones. To
        // reach the bow while looking a quarter turn right of it, -1 becomes 3, so A.
        const char key = "WDSA"[std::lround(turn / (Pi / 2)) & 3];
        lines.main() = std::string(1, key) + "    Step towards the " + (toBow ? "bow" : "stern") +
                       " to line up with the gap.";
    }
}

}  // namespace

// Lines that no branch writes keep what they held, so each early return leaves earlier prompts
// standing.
void composeLampPrompts(const JourneyState& journey, ReadoutLines& lines) {
    if (journey.lamp != LampStage::onLookout || helpless(journey) || journey.transfer.kind != 0 ||
        journey.emergency || journey.contactCooldown > 0)
        return;
    if (journey.aboard)
        composeLampAtHelm(journey, lines);
    else if (journey.place == WalkZone::lookout)
        composeLampOnLookout(journey, lines);
}
