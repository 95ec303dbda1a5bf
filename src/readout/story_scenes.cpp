// The two scenes of the errand on foot: the stalled ferry at Rain House and its landing at Wind Steps.
#include <algorithm>
#include <cmath>

#include "foundation/shaping.h"
#include "journey/errand.h"
#include "journey/lamp.h"
#include "journey/rules.h"
#include "journey/shown_weights.h"
#include "journey/whereabouts.h"
#include "readout/composers.h"
#include "readout/message_texts.h"
#include "readout/wording.h"
#include "vimana/hall.h"
#include "world/layout/errand_spots.h"
#include "world/layout/low_pass.h"
#include "world/layout/sites.h"
#include "world/weather/weather.h"

namespace {

// What the story scenes need to know of the player's position, worked out once. It holds a
// reference to the state and not a copy, so it must not outlive it, and the four flags don't
// follow a player who moves later; composeStoryScenes builds a new one at each call.
struct Scene {
    const JourneyState& journey;
    bool atWheel, atGrate, atCapstan, atPost;

    explicit Scene(const JourneyState& state)
        : journey(state),
          atWheel(isAt(familySpot, state.playerPos)),
          atGrate(isAt(ropeSpot, state.playerPos)),
          atCapstan(isAt(haulSpot, state.playerPos)),
          atPost(isAt(lampSpot, state.playerPos)) {}
    std::string wayTo(Vec3 target) const { return walkerWayText(journey, target); }
};

// Wind Steps

void composeAdrift(const Scene& scene, ReadoutLines& lines) {
    // Away from the capstan there is nothing to choose yet, so the lines just lead there. The
    // choice between coil and crank appears within reach of it.
    if (!scene.atCapstan) {
        lines.main() = "They are on the catch line.       Brass capstan   " + scene.wayTo(haulSpot);
        lines.hint() = "The low line caught their torn sail. They cannot reach the pier unaided.";
        return;
    }
    // True asks for the choice at the capstan; composeBurntCoil passes false for the one at the
    // ferry's engine.
    lines.main() = composeChoicePrompt(scene.journey, true);
    lines.hint() = scene.journey.stored
                       ? "G    Face the crank       Fetch the coil from the red locker or use the hand crank."
                       : "G    Face the crank       The catch line is holding. Bring them in.";
}

void composeArrived(const Scene& scene, ReadoutLines& lines) {
    if (scene.atPost) {
        lines.main() = "I    Tie the ferry to the brass post";
        lines.hint() = "G    Face the lit bow window       I    Take the line";
    } else {
        lines.main() = "Mooring post   " + scene.wayTo(lampSpot) + "       Take the bow rope";
        lines.hint() = "Their last rope is loose. Stay by the white flags.";
    }
}

std::string approachText(const Scene& scene) {
    const FerryState& ferry = scene.journey.ferry;
    const double cranked = hauledByHand(ferry.ferryTime);
    // Until the ferry is being hauled in, the text counts its distance from the landing.
    // Afterwards the progress of the crank is shown, but only for a haul by hand; with the coil in
    // the capstan there is nothing to count.
    if (ferry.mission != Errand::hauledIn)
        return "Ferry    " + distanceText(vectorLength(ferryPosition(ferry) - StageAnchors[1])) + " out" +
               (scene.atPost ? "       Wait for the bow rope" : "       Meet them at the brass post");
    // The share done times HaulingTime gives seconds, and the cast drops the fraction. If the haul
    // took 30 s, a share of 0.55 would be 16.5 and show as 16, so the full time appears only when
    // it is reached.
    if (!ferry.coilPaid && ferry.message == ErrandMessage::haulingByHand)
        return "Hand crank    " + std::to_string(static_cast<int>(cranked * HaulingTime)) + " / " +
               secondsText(HaulingTime) + "       The skids take the load";
    return "The catch line is drawing them in. Watch the white flags.";
}

void composeApproach(const Scene& scene, ReadoutLines& lines) {
    lines.main() = approachText(scene);
    // Tested before the post, so whoever turns the crank is told where to go next. Before the haul
    // the capstan has no use, and the player there is shown the way to the post.
    if (scene.journey.ferry.mission == Errand::hauledIn && scene.atCapstan)
        lines.hint() = "G    Face the crank       Then take the line between the two white flags.";
    else if (scene.atPost)
        lines.hint() = "Look between the two flags. The line will come within reach when they land.";
    else
        lines.hint() = "Mooring post   " + scene.wayTo(lampSpot) + "       Look up along the approach";
}

std::string wickHint(const JourneyState& journey) {
    // The two parts of the hint run on separate clocks. G turns to the family until FamilyAshore
    // and to the knot after that, while the last sentence changes at 12 s and at 101 s: 50 s after
    // mooring, Oyla and her mother are resting.
    const double moored = timeSinceFerryMoored(journey.ferry, journey.watch);
    return std::string(moored < FamilyAshore ? "G    Face the family    " : "G    See the knot    ") +
           "I    Take Oyla's wick    " +
           (moored < 12    ? "They can rest in the lower room."
            : moored < 101 ? "Oyla and her mother are resting below deck."
                           : "They left two cups by the bed.");
}

void composeFamilyHome(const Scene& scene, ReadoutLines& lines) {
    const JourneyState& journey = scene.journey;
    const FerryState& ferry = journey.ferry;
    // Away from post and capstan, with nobody talking, just the hint is written. The wick is
    // mentioned even when lines.guidance is set; the news from the couriers gives way to it.
    if (!scene.atPost && !scene.atCapstan && !familyTalks(journey)) {
        if (wickPending(journey))
            lines.hint() = "Oyla saved a wick for you. White flags   " + scene.wayTo(lampSpot) +
                           "       I    Take it at the post";
        else if (!lines.guidance)
            lines.hint() = courierCountdownText(WindSteps, journey.watch) +
                           "    See what the family left below deck.    G    Align";
        return;
    }
    lines.main() = ferry.diverted ? "Two people home. The nursery is empty."
                   : sampleWeatherSchedule(journey.watch).rain > 0.15
                       ? "The family is home. Their saplings are drinking the rain."
                       : "The family is home. Their saplings stand on the quay.";
    // A donated coil is tested before one spent in the capstan, and the last text is left for the
    // haul by hand. These words stay on the line only away from the post and with the lamp at the
    // post; the branches below replace them otherwise.
    lines.hint() = ferry.donated
                       ? "The spare coil turns in their engine. This time I stopped.       F5    Save"
                   : ferry.coilPaid
                       ? "The coil turns in the capstan. This time I stopped.       F5    Save"
                       : "I crossed this bank with an empty seat once. This time I stopped.       F5    Save";
    if (!scene.atPost) {
        if (journey.lamp != LampStage::atPost)
            lines.hint() =
                "The family rested in your lower room.     " + courierCountdownText(WindSteps, journey.watch);
    } else if (wickPending(journey)) {
        lines.hint() = wickHint(journey);
    } else {
        // At the post with no wick waiting, the hint depends on where the lamp is. On the lookout
        // it still needs height to catch starlight, so the text names StillAir.
        lines.hint() = journey.lamp == LampStage::onLookout
                           ? "The wick takes starlight above " + heightText(StillAir) +
                                 ".        Return to your helm when ready."
                           : "The lamp on your hall guides the night boats.        F5    Save";
    }
}

void composeWindSteps(const Scene& scene, ReadoutLines& lines) {
    const FerryState& ferry = scene.journey.ferry;
    lines.title() = "Wind Steps";
    // The default covers the ferry still crossing and the one being hauled in; composeStoryScenes
    // lets no earlier stage through to here.
    switch (ferry.mission) {
        case Errand::adrift:
            composeAdrift(scene, lines);
            break;
        case Errand::arrived:
            composeArrived(scene, lines);
            break;
        case Errand::done:
            composeFamilyHome(scene, lines);
            break;
        default:
            composeApproach(scene, lines);
    }
    // Dialogue takes over the main line, so it has to come after the switch. It is held back in
    // two places where that line carries a key the player needs: the choice at the capstan and the
    // rope at the post.
    const bool shownAlready = (scene.atCapstan && ferry.message == ErrandMessage::caughtOnLine) ||
                              (scene.atPost && ferry.message == ErrandMessage::touchedDown);
    if (familyTalks(scene.journey) && !shownAlready) lines.main() = composeErrandDialogue(scene.journey);
}

// Rain House

void composeStalledWheel(const Scene& scene, ReadoutLines& lines) {
    const Vec3 fromFamily = scene.journey.playerPos - familySpot;
    if (!scene.atWheel) {
        lines.main() =
            "Stranded ferry       " + scene.wayTo(familySpot) + "       Find the silent water wheel";
        lines.hint() = std::string("I    Listen at the white ferry       ") +
                       (scene.journey.bellState.bells == 0 ? "R    Optional bell at the hall       " : "") +
                       "Return to the helm to fly on";
        return;
    }
    // From inside the hall's view, both windows can be seen only from far enough back and nearly
    // in line. At z -3 and 0.2 aside the view is clear; at z -2, or 0.5 aside, the hint suggests V
    // or a step back. The outside view needs neither.
    const bool hidesWindow =
        !scene.journey.outsideView && (fromFamily.z > -2.73 || std::abs(fromFamily.x) > 0.38);
    lines.main() = "I    Listen at the stalled wheel";
    lines.hint() = hidesWindow ? "G    Face the wheel     V    View both windows, or step back with S"
                               : "G    Face the wheel. Two shadows are calling through the lit screen.";
}

void composeBlockedGrate(const Scene& scene, ReadoutLines& lines) {
    const JourneyState& journey = scene.journey;
    if (!scene.atGrate) {
        lines.main() = journey.ferry.message == ErrandMessage::none
                           ? "I turned a family away here once. I had room in my hall."
                           : "The cooling channel is blocked.";
        lines.hint() =
            (atFerryFamilySpot(journey.ferry, journey.playerPos) ? "G    Face the grate     " : "") +
            ("Follow the dry channel   " + scene.wayTo(ropeSpot)) + "       I    Take rope";
    } else if (journey.playerPos.z <= ropeSpot.z + 0.21) {
        // Near the rope but on the wrong side of the grate. The player must be more than 0.21
        // beyond ropeSpot in z before the key to take it is offered, so 0.1 beyond still gets this
        // text.
        lines.main() = "The pull rope is on the ferry side of the grate.";
        lines.hint() = "Step around to the dry channel to reach it.";
    } else {
        lines.main() = "I    Take the rope on the ash-choked screen";
        lines.hint() = "The ash is packed against the bars. Pull from the channel side.";
    }
}

void composePulling(const Scene& scene, ReadoutLines& lines) {
    // Cut off, not rounded: 0.997 shows as 99, and 100 appears when the pull is complete.
    const int percent = static_cast<int>(scene.journey.ferry.screenPull * 100);
    lines.main() = "Pull the rope       " + std::to_string(percent) +
                   "%        Walk along the channel towards the ferry";
    lines.hint() = "G    Face the grate, then S to pull       Water wheel   " + scene.wayTo(familySpot) +
                   "       I    Let go";
}

const char* coilHint(const JourneyState& journey) {
    // The outlook for the high pass is given to a player who carries the coil, as it bears on
    // whether to part with it. A coil in the locker must be fetched first, and without any the low
    // crossing is what remains.
    if (journey.spare)
        return highPassWouldDivert(journey.ferry, journey.watch, journey.shipPos, true)
                   ? "I had room and turned them away. Even with power, high winds could tear their sail."
                   : "I had room and turned them away. With my coil they can fly high in clear air.";
    return journey.stored ? "To give the coil, fetch it from the red locker in the lower room."
                          : "Their sail can still make the sheltered crossing below 850 m.";
}

void composeBurntCoil(const Scene& scene, ReadoutLines& lines) {
    // The choice about the coil is offered at the wheel alone. From elsewhere the lines lead back
    // to it.
    if (scene.atWheel) {
        lines.main() = composeChoicePrompt(scene.journey, false);
        lines.hint() = coilHint(scene.journey);
    } else {
        lines.main() = "Follow the water to the ferry       " + scene.wayTo(familySpot);
        lines.hint() = "Oyla needs a lift coil. I remember leaving this bank with an empty seat.";
    }
}

Vec3 astern(const JourneyState& journey) {  // a pace from the stern stair
    // Worked out from the ship's present position and heading, so the target turns and moves with
    // the hall. Both texts that send the player back to the stair use it.
    return journey.shipPos + (SternStairFoot - 1) * directionFromYaw(journey.heading);
}

void composeReadyToLeave(const Scene& scene, ReadoutLines& lines) {
    lines.main() = "Return to your stern stair       " + scene.wayTo(astern(scene.journey)) +
                   "       Lead them to Wind Steps";
    // Follows whether the coil was given: with power the high pass is worth checking, without it
    // the streamers show the sheltered way.
    lines.hint() = scene.journey.ferry.donated
                       ? "Your coil is in their engine. Check the high wind at your seat."
                       : "Without power they need shelter. Follow the forked streamers at " +
                             heightText(LowPass.y) + ".";
}

// From here the family can be seen: G turns to it.
void composeFamilyInSight(const Scene& scene, ReadoutLines& lines) {
    // Runs after the scene's own composer and replaces its hint. At the grate and at the wheel it
    // holds back, because the hint there explains how to stand or what to choose; while pulling it
    // always takes over.
    switch (scene.journey.ferry.mission) {
        case Errand::asked:
            if (!scene.atGrate)
                lines.hint() = "Upstream grate   " + scene.wayTo(ropeSpot) + "        G    Face grate";
            break;
        case Errand::pulling:
            lines.hint() = "G    Face grate       S    Step back to pull        I    Let go";
            break;
        default:
            if (!scene.atWheel)
                lines.hint() = "Water wheel   " + scene.wayTo(familySpot) + "        G    Face ferry";
    }
}

void composeTalk(const Scene& scene, ReadoutLines& lines) {
    const FerryState& ferry = scene.journey.ferry;
    // True if the ferry's current message is one of those listed.
    const auto says = [&](std::initializer_list<ErrandMessage> messages) {
        return std::find(messages.begin(), messages.end(), ferry.message) != messages.end();
    };
    const bool decided = says({ErrandMessage::coilGiven, ErrandMessage::coilKept});
    // Answers to the player are shown even at the wheel, over the prompt. The family's call is not
    // shown at the grate, where it would hide which side the rope is on.
    const bool answers =
        says({ErrandMessage::noSpare, ErrandMessage::coilOrLowPass, ErrandMessage::landNearby}) ||
        (says({ErrandMessage::familyCalls}) && !scene.atGrate);
    // Other talk takes the main line only when the player is at neither working spot and holds no
    // rope, so that it doesn't cover a key in use.
    const bool undisturbed = !scene.atGrate && !scene.atWheel && ferry.mission != Errand::pulling;
    if (decided || undisturbed || answers) lines.main() = composeErrandDialogue(scene.journey);
    if (decided) lines.hint() = "Return to the stern stair       " + scene.wayTo(astern(scene.journey));
}

void composeRainHouse(const Scene& scene, ReadoutLines& lines) {
    const JourneyState& journey = scene.journey;
    lines.title() = "The Empty Seat";
    // The default takes the stages ready and crossing, the last ones composeStoryScenes admits at
    // Rain House.
    switch (journey.ferry.mission) {
        case Errand::unmet:
            composeStalledWheel(scene, lines);
            break;
        case Errand::asked:
            composeBlockedGrate(scene, lines);
            break;
        case Errand::pulling:
            composePulling(scene, lines);
            break;
        case Errand::channelRuns:
            composeBurntCoil(scene, lines);
            break;
        default:
            composeReadyToLeave(scene, lines);
    }
    // The order matters: the hint for facing the family replaces the scene's, and the talk comes
    // last, so that after a decision about the coil the way back to the stair is what stays.
    if (atFerryFamilySpot(journey.ferry, journey.playerPos)) composeFamilyInSight(scene, lines);
    if (familyTalks(journey)) composeTalk(scene, lines);
}

// From the helm seat to the foot of the stern stair, and on.
void composeWayAshore(const JourneyState& journey, int place, ReadoutLines& lines) {
    const Errand mission = journey.ferry.mission;
    // Speaks to a player at the helm seat of a landed hall. Further along the deck or below, the
    // prompts for the room itself are left alone.
    if (journey.place != WalkZone::deck || !atHelmSeat(journey) || !journey.landed) return;
    if (place == RainHouse && mission < Errand::ready)
        lines.hint() = "Down the stern stair. From the foot, white ferry   " +
                       fromSternFootText(journey, familySpot) + "       I    Inspect";
    // Starts at crossing, later than errandUnderWay in the helm prompts, because before that
    // nobody is on the way to Wind Steps. The distance leads to the capstan for a ferry adrift and
    // otherwise to the post, where a pending wick lies too.
    const bool awaited = mission >= Errand::crossing && mission <= Errand::arrived;
    if (place == WindSteps && (awaited || wickPending(journey)))
        lines.hint() = "Down the stern stair. From the foot, white flags   " +
                       fromSternFootText(journey, mission == Errand::adrift ? haulSpot : lampSpot);
}

}  // namespace

void composeStoryScenes(const JourneyState& journey, ReadoutLines& lines) {
    const int place = mooringPlaceWithin(journey.playerPos, 104);
    const Errand mission = journey.ferry.mission;
    // On board there is no scene to play, so this leaves before the Scene is built.
    if (journey.place != WalkZone::outside) return composeWayAshore(journey, place, lines);
    const Scene scene(journey);
    // At a bell the hint may still mention a waiting wick, but nothing else of the story is
    // written over the bell's text.
    if (siteIndexAtPlayer(journey) != -1) {  // the bell speaks
        if (wickPending(journey) && place == WindSteps)
            lines.hint() =
                "Oyla left a wick at the post   " + scene.wayTo(lampSpot) + "       I    Take it there";
        return;
    }
    // Pulling counts as near wherever the player stands, since the rope is walked away from the
    // grate; otherwise other guidance would hide the progress after a few steps.
    const bool near =
        scene.atWheel || scene.atGrate || scene.atCapstan || scene.atPost || mission == Errand::pulling;
    if (lines.guidance && !near) return;
    // While the echo lasts, a player away from the working spots sees no scene. The stranded ferry
    // is the exception and gets a hint, so that the errand can still be found.
    if (journey.bellState.echoSeconds > 0 && !near) {
        if (place == RainHouse && mission == Errand::unmet)
            lines.hint() =
                "A white ferry is stranded   " + scene.wayTo(familySpot) + "       I    Listen at the wheel";
        return;
    }
    // Both ranges include crossing, but the place keeps them apart: a player who stayed at Rain
    // House still sees that scene, one already at Wind Steps the approach.
    if (place == WindSteps && mission >= Errand::crossing) composeWindSteps(scene, lines);
    if (place == RainHouse && mission <= Errand::crossing) composeRainHouse(scene, lines);
}
