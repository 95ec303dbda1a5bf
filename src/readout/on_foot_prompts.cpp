// On foot: between the hall and the three bells.
#include <algorithm>
#include <cmath>

#include "foundation/maths.h"
#include "journey/bells.h"
#include "journey/destination.h"
#include "journey/rules.h"
#include "journey/whereabouts.h"
#include "readout/composers.h"
#include "readout/wording.h"
#include "vimana/hall.h"
#include "world/layout/low_pass.h"
#include "world/layout/sites.h"
#include "world/places/ways_up.h"

namespace {

// bells.bells counts the bells rung and so is also the index of the next one. Wind matters only at
// 1, for the second bell; with none or two rung this is false however low the wind.
bool windLow(const BellState& bells) { return bells.bells == 1 && bells.wind < PassWind; }

std::string wayToHall(const JourneyState& journey) { return walkerWayText(journey, journey.shipPos); }

// The cases go from the most pressing down: a wait under way, the wind just restored, a storm
// still to sit out, then the way to a bell. The last two write just a hint, and if none fits the
// lines stay as they were.
void composeLowerRoom(const JourneyState& journey, int place, ReadoutLines& lines) {
    const BellState& bells = journey.bellState;
    if (bells.waiting > 0) {
        lines.title() = "Shelter";
        lines.main() = "Waiting out the pass wind     " + wholeAbove(PassRest - bells.waiting) +
                       " s     Watch advances " + secondsText(RestGains);
        lines.hint() = "Stay by the daybed or walk away to interrupt";
    } else if (bells.echo == BellEcho::windRestored) {
        lines.title() = "Clear sky";
        lines.main() = "Wind restored       The jade lamps are lit at Wind Steps";
        lines.hint() = place == WindSteps
                           ? "Take the door facing the gallery, follow the ramp and turn right."
                           : "Retrace the stair to the helm.";
    } else if (passWindPending(bells)) {
        lines.main() =
            walkerAtDaybed(journey)
                ? "R    Wait out pass wind and refill reserve. Watch advances " + secondsText(RestGains)
                : "Go aft to the daybed to shelter from the storm";
        lines.hint() = windText(bells) + "         G    Align with the vimana";
    } else if (place == WindSteps && bells.bells == 1) {
        lines.hint() = "Take the door facing the jade lamps. Turn right at the gallery.";
    } else if (place == FoldCamp && bells.bells == 2) {
        lines.hint() = "Take the door facing the covered crossing. Follow the planks.";
    }
}

void composeInsideHall(const JourneyState& journey, int place, bool facingAft, ReadoutLines& lines) {
    const BellState& bells = journey.bellState;
    if (journey.place == WalkZone::lowerRoom) return composeLowerRoom(journey, place, lines);
    // The hatch lies on one side of the deck, so the keys swap with the view: D and W looking aft
    // are A and S looking forward.
    if (journey.place == WalkZone::deck && windLow(bells))
        lines.hint() = windText(bells) + "      " +
                       (beforeLowerStair(toVimanaLocal(journey)) ? "Go down to the daybed"
                        : facingAft                              ? "D to the hatch, W down to the daybed"
                                                                 : "A to the hatch, S down to the daybed");
    else if (bells.bells == place && ((place == RainHouse && facingAft) || place == WindSteps))
        lines.hint() = siteApproachHint(journey, place);
}

constexpr Vec3 MapTable{-1478.6666666666667, 0, -293.11};

// The player must stand within 1.57 of the table, with the pitch below -0.183 and the view turned
// to within about 66 degrees of yaw Pi: yaw 2.5 has a cosine of -0.80 and passes, yaw 1.9 with
// -0.32 does not.
bool looksAtMapTable(const JourneyState& journey, int place) {
    return place == RainHouse && horizontalLength(MapTable - journey.playerPos) <= 1.57 &&
           journey.pitch < -0.183 && cosExact(journey.yaw) < -0.41;
}

void composeMapTable(const JourneyState& journey, ReadoutLines& lines) {
    const std::int32_t bells = journey.bellState.bells;
    lines.guidance = true;
    lines.title() = "Rain House";
    lines.main() =
        "Blue inlay    Low pass at " + heightText(LowPass.y) + "       Broken gold    Storm over the saddle";
    // The ferry is mentioned until its channel runs; missions are compared by their order, so the
    // order of the Errand values matters here.
    lines.hint() = bells > 0 ? "Next    " + mooringPlaceName(bells) + "       G    Align with path"
                   : journey.ferry.mission >= Errand::channelRuns
                       ? "R    Optional bell by the front steps."
                       : "R    Optional bell by the front steps. The ferry waits at the dry wheel.";
}

// bells already includes the bell that has just sounded, so its place is bells - 1: after the
// first, index 0. The caller must make sure that at least one has been rung.
void composeBellRung(const JourneyState& journey, ReadoutLines& lines) {
    const std::int32_t bells = journey.bellState.bells;
    lines.title() = mooringPlaceName(bells - 1);
    lines.main() = bells == 1   ? "Wind Steps is calling. A storm is gathering over the saddle."
                   : bells == 2 ? "The river bell is within reach. Follow the red cliffs to Fold Camp."
                   : journey.spare || journey.stored
                       ? "Three bells. Wind refilled for the way home."
                       : "Three bells. Wind refilled. Wind a spare at the copper drum after rain.";
    lines.hint() = bells == 1 ? "Map table   " + walkerTargetText(journey, MapTable) +
                                    "       Take the low pass or shelter below deck."
                              : "Return to the vimana      " + wayToHall(journey);
}

// A spot below the count has been rung, one above it is not due yet, and an equal one is next.
// Just that last case reaches gains, so spot has to be 0 to 2 there.
void composeBellSpot(const JourneyState& journey, int spot, ReadoutLines& lines) {
    static constexpr const char* gains[] = {"Listen for the high pass", "Open the river route",
                                            "Refill wind for home. Spare coils come from the rain wheel"};
    const BellState& bells = journey.bellState;
    const std::string next = mooringPlaceName(bells.bells);
    lines.title() = mooringPlaceName(spot);
    if (spot < bells.bells) {
        lines.main() = "Next    " + next + "       Vimana    " + wayToHall(journey);
        lines.hint() = "Walk back to the helm       F5    Save";
    } else if (spot > bells.bells) {
        lines.main() = "The next bell is at " + next;
        lines.hint() = "Vimana    " + wayToHall(journey);
    } else if (windLow(bells)) {
        // The 46% is written by hand while windLow tests PassWind, so a change to one needs the
        // other.
        lines.main() = "The bell needs 46% wind. Shelter by the daybed below deck.";
        lines.hint() = windText(bells) + "        Back to the vimana    " + wayToHall(journey);
    } else {
        lines.main() = std::string("R    Ring the bell       ") + gains[spot];
        lines.hint() = "Bell " + std::to_string(spot + 1) + " of 3         F5    Save";
    }
}

void composeReedBend(const JourneyState& journey, ReadoutLines& lines) {
    lines.title() = mooringPlaceName(ReedBend);
    if (journey.bellState.home) {
        lines.main() = "Three bells heard. The valley is yours to explore.";
        lines.hint() = "F5    Save        F8    Start again";
    }
    const Vec3 local = toVimanaLocal(journey);
    // The stair is named to a walker in a lane behind the hall, 2.3 to each side of its middle
    // line, and only while no bell is counted. Elsewhere the hint above stands.
    if (journey.bellState.bells != 0 || local.z <= -41 || local.z >= SternStairHead ||
        std::abs(local.x) >= 2.3)
        return;
    // A cosine above 0.988 means less than 9 degrees off. Past the foot of the stair the
    // difference turns negative, and max keeps it at 0.
    lines.hint() = (cosExact(journey.yaw - journey.heading) > 0.988 ? "Board the vimana      "
                                                                    : "G    Face the stern      ") +
                   distanceText(std::max(SternStairFoot - local.z, 0.0)) +
                   " to the stair       E at the helm       F5 / F9    Save / load";
}

// What comes next lies here, ashore: the bell, or the family.
bool awaitedAshore(const JourneyState& journey, int place) {
    const Errand mission = journey.ferry.mission;
    // At ready nothing ashore holds the walker back, not even a bell that is due, so this comes
    // before the other tests.
    if (mission == Errand::ready) return false;
    if (place == RainHouse && mission < Errand::ready) return true;
    if (place == WindSteps && ((mission > Errand::ready && mission < Errand::done) || wickPending(journey)))
        return true;
    // With too little wind the bell cannot be rung yet, and the walker needs the daybed in the
    // hall.
    return journey.bellState.bells == place && !windLow(journey.bellState);
}

// The way up into the hall for a walker who comes towards one of its stairs. False when none does, or when
// the walker only passes by on the way to something else.
bool composeDoorApproach(const JourneyState& journey, int place, ReadoutLines& lines) {
    const VimanaSupport support = vimanaSupportForWalker(journey);
    const Vec3 local = toVimanaLocal(journey);
    const int side = local.x < 0 ? -1 : 1;
    const double facing = journey.yaw - journey.heading, fromSide = std::abs(local.x);
    // Adding side * Pi / 2 makes 0 the angle at which the walker looks square at the hull from
    // either side; 0.1 lets in up to about 84 degrees.
    const bool towardsSide = fromSide >= SideStairFoot && fromSide < 19 && std::abs(local.z - DoorZ) < 4.3 &&
                             cosExact(side * Pi / 2 + facing) > 0.1;
    const Vec3 sternFoot = sternStairFoot(journey), toStern = sternFoot - journey.playerPos;
    const double sternAhead = dot(toStern, directionFromYaw(journey.yaw));
    // Also from beside the stair, unless the story leads there itself.
    const bool facesStern =
        sternAhead > 0.97 * horizontalLength(toStern) && journey.ferry.mission != Errand::ready;
    // Someone looking right at the foot of the stair, within some 14 degrees, counts even from
    // beside it and up to 4 past it; others have to be short of the foot and roughly face the way
    // the hall does. The ground must also lead there.
    const bool towardsStern = (facesStern || (cosExact(facing) > 0.25 && sternAhead > 0)) &&
                              local.z > SternStairFoot - 10 &&
                              local.z <= SternStairFoot + (facesStern ? 4 : 0) && std::abs(local.x) < 14 &&
                              support.gangway && groundLeadsTo(journey.playerPos, sternFoot, true);
    const bool sideDoor = towardsSide && sideDoorOpen(support, side);
    const bool passesBy = awaitedAshore(journey, place);

    if (sideDoor || towardsStern) {
        // Would the walker, going straight on, meet the stair?
        const double angle = sideDoor ? side * Pi / 2 + facing : facing;
        const double ahead = sideDoor ? fromSide - SideStairFoot : SternStairFoot - local.z;
        const double across = sideDoor ? local.z - DoorZ : local.x;
        const double cosine = cosExact(angle);
        // The tangent gives the sideways drift over the way ahead. With angle 0.1, 10 to go and
        // across -1 at the stern, 0.1 * 10 - 1 is about 0, a straight hit. On the side of -1 a
        // turn to the right leads the other way along the hull, so the sign flips. A tiny cosine
        // makes this huge, but aligned asks for a cosine above 0.97 as well.
        const double missed = sinExact(angle) / cosine * ahead * (sideDoor ? side : 1) + across;
        const bool aligned =
            cosine > 0.97 && std::abs(missed) < (sideDoor ? DoorwayHalfWidth : GangwayHalfWidth);
        // False lets the caller go on to the prompt for what waits here. Only a walker in line and
        // at most 3 from the foot is taken to mean the stair after all.
        if (passesBy && (!aligned || ahead > 3)) return false;
        lines.guidance = true;
        if (sideDoor) {
            lines.main() = "Side door    " + walkerTargetText(journey, sideStairFoot(journey, support, side));
            lines.hint() = aligned ? "W    Up three steps into the lower room"
                                   : "Line up with the short stair to the lower room";
        } else {
            lines.main() = "Stern stair    " + walkerTargetText(journey, sternFoot);
            lines.hint() = aligned ? "W    Follow the brass to the helm"
                                   : "Line up with the brass strip at the foot of the stair";
        }
        return true;
    }
    // What remains is a walker who heads for a side without an open door; without a gangway there
    // is no stern stair to send them to.
    if (!towardsSide || !support.gangway || passesBy) return false;
    const bool moving = journey.shutters > 0 && journey.shutters < 1;
    const char* reason = !sideExitOpen(support, side) ? "No side stair here"
                         : moving                     ? "Shutters moving"
                                                      : "Shutters closed";
    lines.guidance = true;
    lines.main() = std::string(reason) + "       Stern stair    " + walkerTargetText(journey, sternFoot);
    lines.hint() = "Walk round the outside to the stern stair";
    return true;
}

const char* wayOnBoard(const JourneyState& journey) {
    const int berth = mooringPlaceWithin(journey.shipPos, 14);
    if (berth == WindSteps) return "Take the ramp to the side door, or follow the stone steps to the stern.";
    if (berth != FoldCamp) return "Follow the line of brass up the stern stair to the helm.";
    return journey.playerPos.z - SiteAnchorTable[FoldCamp].position.z > 23
               ? "Follow the bridge back to the market court."
               : "Return across the court to the side door or the stern stair.";
}

void composeBackToHall(const JourneyState& journey, int place, ReadoutLines& lines) {
    const int next = storyStage(journey);
    const bool homeward = journey.ferry.mission == Errand::done && journey.bellState.bells == 0;
    std::string then = std::string(homeward ? "Onward    " : "Next    ") + mooringPlaceName(next);
    // This needs a count of no bells and the low wind below needs one, so the two never compete.
    if (homeward && place == next) then = "B    Choose a bearing at the helm";
    if (windLow(journey.bellState)) then = "Rest by the daybed below deck";
    lines.main() = "Vimana    " + wayToHall(journey) + "         " + then;
    lines.hint() = wayOnBoard(journey);
}

void composeWayToBell(const JourneyState& journey, int place, ReadoutLines& lines) {
    static constexpr const char* ways[] = {"Climb the five steps into shade",
                                           "Follow the gallery to the jade cord",
                                           "Cross the river under the tiled roof"};
    // ways has a row for each of the three bells, and place picks from it unchecked. The caller
    // comes here only when the next bell is at place.
    lines.main() = wayToBellText(journey, place, "Bell") + "        " + ways[place];
    lines.hint() =
        place == RainHouse
            ? "WASD    Walk        Shift    Run        R    Ring when close"
            : "WASD    Walk        G    Align with path        Shift    Run        R    Ring when close";
}

}  // namespace

void composeOnFootPrompts(const JourneyState& journey, ReadoutLines& lines) {
    if (journey.transfer.kind != 0) return;
    const int place = mooringPlaceWithin(journey.playerPos, 122), spot = siteIndexAtPlayer(journey);
    const BellState& bells = journey.bellState;
    // In the air place becomes -1, which matches no site, so hints about the ground below stay
    // away.
    if (journey.place != WalkZone::outside)
        return composeInsideHall(journey, journey.landed ? place : -1,
                                 cosExact(journey.yaw - journey.heading) < 0, lines);
    if (place < 0) return;
    if (looksAtMapTable(journey, place)) return composeMapTable(journey, lines);
    // Comes before the bell spot, since the player may still stand there and would be told to walk
    // back at once.
    if (bells.echo == BellEcho::rung && bells.bells > 0) return composeBellRung(journey, lines);
    if (spot >= 0) return composeBellSpot(journey, spot, lines);
    if (place == ReedBend) return composeReedBend(journey, lines);
    // composeDoorApproach writes no title, so it is set before.
    lines.title() = mooringPlaceName(place);
    if (composeDoorApproach(journey, place, lines)) return;
    if (bells.bells != place || windLow(bells))
        composeBackToHall(journey, place, lines);
    else
        composeWayToBell(journey, place, lines);
}
