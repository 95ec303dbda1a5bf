// What the story asks for next, seen from the helm: the call from Rain House, the ferry's crossing with its
// low and its high pass, and home.
#include <algorithm>

#include "foundation/seed.h"
#include "journey/destination.h"
#include "journey/errand.h"
#include "readout/composers.h"
#include "readout/message_texts.h"
#include "readout/wording.h"
#include "world/layout/low_pass.h"
#include "world/layout/sites.h"
#include "world/surface/surface.h"

namespace {

// Unmet and done fall outside, as do the scenes at Rain House before the ferry is ready. The
// comparison depends on the order of the values in Errand.
bool errandUnderWay(const JourneyState& journey) {
    return journey.ferry.mission >= Errand::ready && journey.ferry.mission <= Errand::arrived;
}

// Metres left in which the hall can still turn to the low pass.
double beforeHighPass(const JourneyState& journey) {
    // The pass is approached towards lower x, so the distance is what remains of x, less 0.27 s of
    // travel at the present speed and 3 m to spare. At 500 m from the pass and 40 m/s towards it,
    // that is 500 - 10.8 - 3 = 486.2. Flying away adds nothing, since the speed is cut off at 0.
    // Zero or less means that the turn is no longer possible.
    return journey.shipPos.x - HighPass - 0.27 * std::max(-journey.shipVel.x, 0.0) - 3;
}

// Asked anew for the present watch and the ship's present place, so the answer can change during
// the flight, and the advice with it.
bool highPassTears(const JourneyState& journey) {
    return highPassWouldDivert(journey.ferry, journey.watch, journey.shipPos, false);
}

void composeHomecoming(const JourneyState& journey, ReadoutLines& lines) {
    const FerryState& ferry = journey.ferry;
    // A diverted ferry comes first: even if the coil was given, the story then ends with the
    // cracked pots and not with all five trees.
    const char* outcome = ferry.diverted  ? "Two seats filled. Only the cracked pots made it across."
                          : ferry.donated ? "Two seats filled. Your coil brought all five trees home."
                                          : "Two seats filled. You led five trees safely through the spray.";
    lines.title() = "Reed Bend";
    const std::string left = journey.replyTime != 0 ? "The couriers tied two white knots for Oyla's light."
                                                    : "E    See what the family left by the bed.";
    lines.main() = std::string(journey.bellState.home ? "Three bells.   " : "Home.   ") + outcome;
    lines.hint() = left + "    " + courierCountdownText(ReedBend, journey.watch) + "    B    Fly on";
}

void composeWickAtPost(const JourneyState& journey, ReadoutLines& lines) {
    // When the next stage is Wind Steps itself there is nowhere further to name, so the line
    // offers the bell instead of a flight. composeLanded has already checked that the wick is
    // pending and that this is Wind Steps.
    const int next = storyStage(journey);
    lines.main() = "E    Wick at the post   " + fromSternFootText(journey, lampSpot) + " from the stair" +
                   (next == WindSteps ? std::string("       R    Ring the bell on shore")
                                      : "       Space    Fly to " + mooringPlaceName(next));
    lines.hint() = "I    Take the wick on shore       Space    Fly on       B    Bearing";
}

void composeElsewhere(const JourneyState& journey, int place, ReadoutLines& lines) {
    const Errand mission = journey.ferry.mission;
    // Speaks in two cases, the ferry not yet met and the finished errand at Wind Steps with no
    // bell rung. In others the lines stay as they are.
    if (mission == Errand::unmet) {
        lines.hint() = "Rain House   " + helmTargetText(journey, mooringPlacePosition(RainHouse)) +
                       "       The white ferry still needs help.       B    Bearing";
    } else if (mission == Errand::done && place == WindSteps && journey.bellState.bells == 0) {
        lines.main() = "Moored together        Space    Fly on to Fold Camp       " +
                       helmTargetText(journey, mooringPlacePosition(FoldCamp));
        lines.hint() = journey.spare || journey.stored
                           ? "E    Step ashore       N    Rest by the shuttered bed       F5    Save"
                           : "A new coil can be wound at Fold Camp after the dawn rain.       F5    Save";
    }
}

const char* departureAdvice(const JourneyState& journey) {
    // The state of the high pass matters only once the coil was given. Without it the sail tears
    // up there in either case, so the spare coil changes the wording but not the advice to go low.
    if (journey.ferry.donated)
        return highPassTears(journey) ? "Storm ahead. Even with your coil, high risks a tear."
                                      : "Your coil powers them. High looks clear if you cross now.";
    return journey.spare ? "Your spare aboard. High tears their sail. Guide them low."
                         : "Their engine is cold. High tears their sail. Guide them low.";
}

void composeDeparture(const JourneyState& journey, ReadoutLines& lines) {
    lines.title() = "Wind Steps";
    lines.main() = "Space    Lift     Low   " + helmTargetText(journey, LowPass) + " at " +
                   heightText(LowPass.y) + "     High   " +
                   helmTargetText(journey, mooringPlacePosition(WindSteps));
    lines.hint() =
        std::string(departureAdvice(journey)) + "    " + courierCountdownText(WindSteps, journey.watch);
}

void composeArrival(const JourneyState& journey, ReadoutLines& lines) {
    // A ferry adrift must be pulled in, so the way leads to the capstan. At the other stages that
    // get here the line is taken at the post, and distance and hint point there.
    if (journey.ferry.mission == Errand::adrift) {
        lines.main() = "E    Down the stern stair. Brass capstan   " + fromSternFootText(journey, haulSpot);
        lines.hint() = "The ferry is caught. Use the capstan by the flags.";
    } else {
        lines.main() = "E    Down the stern stair. White flags   " + fromSternFootText(journey, lampSpot);
        lines.hint() = "Meet the bow at the brass post. I    Tie the line when it reaches you.";
    }
}

void composeLanded(const JourneyState& journey, ReadoutLines& lines) {
    const Errand mission = journey.ferry.mission;
    // Looks around the player, not the ship, within 104 m. The branches below run from the
    // particular to the general: the pending wick must come before the test for an errand not
    // under way, or composeElsewhere would take over at Wind Steps once the errand is done.
    const int place = mooringPlaceWithin(journey.playerPos, 104);
    if (place == ReedBend && mission == Errand::done) {
        composeHomecoming(journey, lines);
    } else if (place == ReedBend && mission == Errand::unmet && !journey.bellState.home) {
        lines.main() = "A distress call from Rain House       " +
                       helmTargetText(journey, mooringPlacePosition(RainHouse)) + "       Space    Lift";
        lines.hint() =
            "V   View      W   Thrust      A / D   Turn      Shift   Boost      F   Brake     "
            "J   Hold     B   Bearing";
    } else if (place == RainHouse && mission < Errand::ready) {
        lines.title() = "Rain House";
        lines.main() =
            "E    Walk down the stern stair. White ferry   " + fromSternFootText(journey, familySpot);
        lines.hint() = "I    Listen at the still wheel       Space    Fly on       B    Bearing";
        // Added to the hint just assigned, and only until a first bell has been rung.
        if (journey.bellState.bells == 0) lines.hint() += "       R    Optional bell on shore";
    } else if (wickPending(journey) && place == WindSteps) {
        composeWickAtPost(journey, lines);
    } else if (!errandUnderWay(journey)) {
        composeElsewhere(journey, place, lines);
    } else if (place == WindSteps) {
        composeArrival(journey, lines);
    } else if (journey.ferry.crossing == Crossing::undecided) {
        composeDeparture(journey, lines);
    }
}

// Not yet committed to one of the passes.
std::string chooseWayHint(const JourneyState& journey, const std::string& high, const std::string& teal) {
    const Vec3 ship = journey.shipPos;
    // Without the coil the high pass counts as tearing whatever the weather; with it, the storm
    // decides. The rest of the method uses this one flag, so warning and closing words agree.
    const bool donated = journey.ferry.donated, tears = !donated || highPassTears(journey);
    const bool nearFork = atLowPass(ship);
    const double left = beforeHighPass(journey);
    // Has to come first: every later text still offers the low pass, which can't be reached any
    // more from here.
    if (left <= 0) return "High pass committed. Watch their sail.       Hold L    See the ferry";
    // Within the last 1070 m the warning displaces the comparison of the two ways, but only if the
    // sail would tear. At 800 m with a clear pass the code goes on to the ordinary hints.
    if (tears && left < 1070)
        return "High tears sail. Last " + distanceText(left) + " to brake.     F    " +
               (nearFork ? "Brake, then descend" : "Brake and turn to teal") + "     Low   " + teal + "   " +
               heightText(LowPass.y);
    if (nearFork)
        return "F    Brake here     Cross low at " + heightText(LowPass.y) + "     Teal fork   " + teal +
               "       Hold L    See the ferry";
    // Over the plateau the low pass isn't to be reached by going down.
    const bool onPlateau = topSurfaceHeightAt(ship) > 900;
    return "Teal   " + teal + (onPlateau ? "  past the edge, then down" : "  at " + heightText(LowPass.y)) +
           "    High   " + high +
           (!tears    ? "    Clear now    Shift   Boost"
            : donated ? "    Storm tears sail    F    Brake"
                      : "    Tears sail    F    Brake") +
           "    Hold L   Ferry";
}

std::string escortHint(const JourneyState& journey) {
    const FerryState& ferry = journey.ferry;
    const Vec3 ship = journey.shipPos;
    const std::string high = helmTargetText(journey, mooringPlacePosition(WindSteps));
    const std::string teal = helmTargetText(journey, tealForkTarget(ship, ferry.crossing));
    // The cases are tested from the settled to the open: a diverted ferry, then one that follows
    // the streamers, then a chosen pass, and last the choice itself. Moving the last one up would
    // offer a choice that has been made.
    if (ferry.diverted)
        return "Land at Wind Steps   " + high + "       Capstan needed       Hold L    See the ferry";
    // x falls along the crossing, so a value above -3338 is the earlier stretch, with the fork
    // still as the target. Beyond it the last pair of streamers is named, together with the climb
    // that follows.
    if (followsStreamers(journey))
        return ship.x > -3338
                   ? "Ferry sheltered       Teal fork   " + teal + "       Low pass " +
                         heightText(LowPass.y) + "       Hold L    See the ferry"
                   : "Last teal pair   " + teal +
                         "       Then climb to 1,020 m for the ridge       Hold L    See the ferry";
    // Holds up to x -3840. Past that the high line is flown, and the ferry gets the same
    // directions to Wind Steps as one that came through the low pass.
    if (ferry.crossing == Crossing::highPass && ship.x > -3840)
        return (highPassTears(journey) ? "High line set. Expect a tear.   "
                                       : "High line set. Keep moving.   ") +
               ("Wind Steps   " + high) + "       Hold L    See the ferry";
    // The limit is the height the text itself names: at 1019 m it asks for the climb, at 1020 m
    // for the brake over the landing circle.
    if (ferry.crossing != Crossing::undecided)
        return "Wind Steps   " + high +
               (ship.y < 1020 ? "       Climb to 1,020 m for the last ridge       Hold L    See the ferry"
                              : "       F    Brake over the landing circle       Hold L    See the ferry");
    return chooseWayHint(journey, high, teal);
}

void composeAtHelm(const JourneyState& journey, ReadoutLines& lines) {
    const FerryState& ferry = journey.ferry;
    const bool escorting = !journey.landed && ferry.mission == Errand::crossing;
    // Who flies elsewhere by choice is told only of the last chance to spare the sail.
    if (journey.stageOverride >= 0 && !(escorting && ferry.crossing == Crossing::undecided &&
                                        journey.shipVel.x < 0 && beforeHighPass(journey) <= 1070))
        return;
    // With a stage override the code gets this far only during an undecided crossing close to the
    // high pass. Whoever has landed after choosing another course therefore sees none of the
    // landed texts.
    if (journey.landed) composeLanded(journey, lines);
    // Ends 260 m from Wind Steps, and 33 m or less above the ground, where landing matters more
    // than the way.
    if (escorting && horizontalLength(journey.shipPos - mooringPlacePosition(WindSteps)) > 260 &&
        vimanaHeightAboveGround(journey) > 33) {
        if (ferry.crossing == Crossing::undecided && atLowPass(journey.shipPos))
            lines.warn(escortHint(journey));  // here the ways part
        else
            lines.hint() = escortHint(journey);
    }
    // The family's words replace the main line last. At the ready stage they are held back,
    // because that line then carries the distances and bearings for the departure.
    if (familyTalks(journey) && ferry.mission != Errand::ready) lines.main() = composeErrandDialogue(journey);
}

}  // namespace

void composeStoryPrompts(const JourneyState& journey, ReadoutLines& lines) {
    // Each of these states has its own text from another composer or leaves the player nothing to
    // decide, so the story keeps silent and doesn't touch the lines.
    if (!isAuthoredWorld() || journey.transfer.kind != 0 || helpless(journey) || journey.emergency ||
        journey.hold || journey.contactCooldown > 0)
        return;
    if (journey.aboard)
        composeAtHelm(journey, lines);
    else
        composeStoryScenes(journey, lines);
}
