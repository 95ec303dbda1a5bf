// Round the rain wheel of Fold Camp, where a spare coil is wound after the dawn rain.
#include <cmath>

#include "foundation/seed.h"
#include "journey/rain_wheel.h"
#include "journey/whereabouts.h"
#include "readout/composers.h"
#include "readout/wording.h"
#include "world/layout/sites.h"

namespace {

void composeWinding(const JourneyState& journey, ReadoutLines& lines) {
    // The angle's sign is the direction walked, and either direction counts: minus half of
    // TwoTurns reads 50%, just as plus half does.
    const double wound = std::abs(journey.wheelAngle);
    lines.title() = "The rain wheel";
    if (wound >= TwoTurns) {
        lines.main() = "Both turns are fast.       I    Tie off and take the spare coil";
        lines.hint() = "Stay close until the knot is tied.";
    } else {
        // The cast cuts the fraction off, so 99.6 reads 99%. From TwoTurns on, the branch above
        // speaks instead.
        lines.main() = "Copper   " + std::to_string(static_cast<int>(wound * 100 / TwoTurns)) +
                       "%      C + D    Walk two turns about the drum";
        lines.hint() = "Either way around. Reversing unwinds the wire.       I    Let go       V    View";
    }
}

void composeAtDrum(const JourneyState& journey, ReadoutLines& lines) {
    lines.title() = "The rain wheel";
    // A coil in store or in hand comes before the state of the drum, so a full drum offers no
    // second one. If both flags are set, the stored coil is the one named.
    if (journey.stored || journey.spare) {
        lines.main() = journey.stored ? "Your spare coil is already in the red locker."
                                      : "A spare coil is already tucked in the silk.";
        lines.hint() =
            "Blue bench for repairs       Back to the hall    " + walkerTargetText(journey, journey.shipPos);
    } else if (drumIsFull(journey)) {
        lines.main() = "I    Take the copper wire. Walk twice around the drum to wind a spare.";
        lines.hint() = "A fresh coil will fit the blue bench below your helm.";
    } else {
        lines.main() = "The empty drum fills when the first morning rain runs off the roof.";
        lines.hint() = "Rest at the bed below deck until dawn or come back after the rain.";
    }
    // This comes last and replaces the hint of whichever branch ran; the headline stays. The bell
    // count doubles as the index of the site in SiteAnchorTable.
    if (journey.bellState.bells == FoldCamp) {
        const SiteAnchor& site = SiteAnchorTable[FoldCamp];
        lines.hint() = "Bell    " + walkerTargetText(journey, site.position + site.bellOffset) +
                       "       R    Ring when close";
    }
}

void composeWayToDrum(const JourneyState& journey, ReadoutLines& lines) {
    if (journey.aboard) {
        // Aboard at another home place, the lines stay as they came in.
        if (journey.homePlace == FoldCamp)
            lines.hint() = "E    Leave by the stern. Cross the bridge to wind a spare coil after dawn rain.";
        return;
    }
    // With the count at 2 an empty drum does not end the matter here, and the way to the wheel is
    // told all the same.
    if (journey.bellState.bells != 2 && !drumIsFull(journey)) {
        lines.hint() = "Dawn rain feeds the wheel in the lodge. Wait in the hall or return after dawn.";
        return;
    }
    const double distance = horizontalLength(RainWheelDrum - journey.playerPos);
    // The distance only picks the opening words: 8 gives the lodge, 20 the copper, 50 the bridge.
    // Whether the ground leads there then decides between pointing straight at the wheel and
    // giving the way to the bell.
    lines.hint() = (distance < 10   ? "In the lodge    "
                    : distance < 36 ? "Follow the copper    "
                                    : "Across the covered bridge    ") +
                   (groundLeadsTo(journey.playerPos, RainWheelDrum)
                        ? "Rain wheel   " + walkerTargetText(journey, RainWheelDrum)
                        : wayToBellText(journey, FoldCamp, "Lodge")) +  // it hangs beside the wheel
                   "       I    Inspect";
    // Having passed the test above with a count other than 2, the drum must be full, so the wire
    // is ready. While an echo sounds, the headline already laid is kept.
    if (journey.bellState.echoSeconds <= 0 && journey.bellState.bells != 2)
        lines.main() = "The copper wire is ready. Look for the drum inside the lodge.";
}

}  // namespace

void composeRainWheelPrompts(const JourneyState& journey, ReadoutLines& lines) {
    // Each early return leaves the lines as earlier composers wrote them.
    if (!isAuthoredWorld() || journey.transfer.kind != 0 || helpless(journey)) return;
    if (!(journey.aboard || journey.place == WalkZone::outside) || !journey.landed ||
        horizontalLength(RainWheelDrum - journey.playerPos) > 97)
        return;
    // Winding is handled before the site and guidance tests, so its progress shows even while
    // guidance is being given.
    if (journey.winding) return composeWinding(journey, lines);
    const bool atDrum = withinRainWheelReach(journey.playerPos, RainWheelReach);
    // Guidance silences only the way to the drum; within reach of it the prompts still come.
    if (siteIndexAtPlayer(journey) == FoldCamp || (lines.guidance && !atDrum)) return;
    // Someone aboard but within reach gets the way to the drum, not the prompts at it. The way is
    // dropped once a spare is carried or stored, or while stageOverride is 0 or more.
    if (atDrum && !journey.aboard)
        composeAtDrum(journey, lines);
    else if (!journey.spare && !journey.stored && journey.stageOverride < 0)
        composeWayToDrum(journey, lines);
}
