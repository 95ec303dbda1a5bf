// The day, the hull and the stores at the right, and what can be done where the player is on board. Composed
// last and in every world: it replaces what the story has said.
#include <algorithm>
#include <cmath>

#include "foundation/maths.h"
#include "foundation/seed.h"
#include "foundation/shaping.h"
#include "journey/destination.h"
#include "journey/lower_room.h"
#include "journey/rules.h"
#include "journey/whereabouts.h"
#include "readout/composers.h"
#include "readout/wording.h"
#include "vimana/hall.h"
#include "world/layout/sites.h"
#include "world/weather/weather.h"

namespace {

// Picks the name for the phase of the cycle. The bounds are half open and tested in rising order,
// so each test relies on the ones before it: 139.9 is Day, 140 is Dusk, 536 is Rain, and 599 or
// more falls through to Morning. daybedText uses the same table for the hour of waking, so a
// changed bound moves both texts.
const char* dayPartName(const WeatherSample& weather) {
    const double phase = weather.phase;
    return phase < 140   ? "Day"
           : phase < 206 ? "Dusk"
           : phase < 465 ? "Night"
           : phase < 536 ? "Dawn"
           : phase < 599 ? "Rain"
                         : "Morning";
}

// The first match wins. A set hold hides what is known of the coils, and a coil in the locker is
// named before one that is carried. Bound skids show up here when there is neither a hold nor a
// coil.
const char* storesText(const JourneyState& journey) {
    return journey.hold      ? "Hold set"
           : journey.stored  ? "Coil in locker"
           : journey.spare   ? "1 spare coil"
           : journey.bandage ? "Bound skids"
                             : "No spare coil";
}

void composeStatus(const JourneyState& journey, const WeatherSample& weather, ReadoutLines& lines) {
    const double below = belowWeather(journey.playerPos.y);
    // Whoever stands above the weather sees no rain, so phases 536 up to 599 read Morning there.
    // The window repeats the Rain row of dayPartName and has to move with it, or Rain would show
    // above the clouds.
    const bool aboveRain = below < 0.01 && weather.phase >= 536 && weather.phase < 599;
    lines.upperRight() = std::string(aboveRain ? "Morning" : dayPartName(weather)) + "  " + hullText(journey);
    lines.lowerRight() = storesText(journey);
    // Ash takes the place of the stores line, except in the lower room and in a hold. Whether it
    // still falls is a product, so rain, thin ash or height can each end the warning. With ash 0.8
    // and below at 1, rain 0.5 gives 0.4 and sends the player below deck; rain 0.6 gives 0.32 and
    // reads as clearing.
    if (journey.ashLoad > 0.66 && (journey.aboard || journey.place != WalkZone::lowerRoom) && !journey.hold)
        lines.lowerRight() =
            (1 - weather.rain) * weather.ash * below > 0.34 ? "Ash   Go below deck" : "Ash clearing";
    // Measured at the ship's height, not the player's. The limit of 0.62 is the same one
    // composeHold passes to holdHint, so that the line at the right and the hint speak of high
    // wind together; change both at once.
    if (journey.hold && highWindWeight(weather, journey.shipPos.y) > 0.62)
        lines.lowerRight() = "Hold   High wind";
}

// At the helm

const char* holdHint(const JourneyState& journey, bool highWind) {
    // On a weakened hull high wind outranks the binding, because holding steady is then the more
    // urgent advice. Both weak cases without wind offer J as a way out of the hold, and the bound
    // one also says that there is no boost.
    if (journey.hull < BoostHull)
        return highWind
                   ? "High wind on weakened stays. Hold steady.      E    Check below      J    Fly clear"
               : journey.bandage
                   ? "Bound skids. No boost.      E    Check below      J    Resume flight"
                   : "Hold set on a weakened frame.       E    Check below       J    Descend for repairs";
    return highWind ? "Gusts strain the stays. Hold remains set.       J    Fly clear       E    Check below"
                    : "E    Leave the helm       J    Resume flight       Q    Pan       G    Centre";
}

void composeHold(const JourneyState& journey, const WeatherSample& weather, ReadoutLines& lines) {
    lines.title() = "Sky hold";
    lines.main() = "Heading locked      " + wholeText(journey.shipPos.y) + " m      Clearance   " +
                   wholeText(vimanaHeightAboveGround(journey)) + " m";
    lines.hint() = holdHint(journey, highWindWeight(weather, journey.shipPos.y) > 0.62);
}

void composeTornSkids(const JourneyState& journey, ReadoutLines& lines) {
    lines.title() = "Skids torn";
    lines.main() = "E    Stand up, take the right stair down and cross to the blue repair bench";
    // A std::string, so that the hint below can join it to plain literals with +. Two of the three
    // cases name this time, since binding needs no coil; a coil in the locker is named first
    // because it must be fetched before it can be fitted.
    const std::string binding = secondsText(BindingTime) + " binding the skids";
    lines.hint() = journey.stored  ? "Red locker    Take the coil first, or leave it and bind the skids"
                   : journey.spare ? "I    Fit the coil       K    Keep it and spend " + binding
                                   : "I    Spend " + binding + ". No coil needed.";
}

void composeHighAir(const JourneyState& journey, ReadoutLines& lines) {
    const double climb = journey.shipVel.y;
    const int place = storyStage(journey);
    const Vec3 way = mooringPlacePosition(place) - journey.shipPos;
    // Rounds to whole degrees before taking the remainder, so 359.6 becomes 0 and never 360. The
    // added 720 keeps the result from going negative for headings down to two full turns below
    // zero: -0.5 rad is -29 degrees, then 691, then 331.
    const auto bearing = (std::llround(journey.heading * 180 / Pi) + 720) % 360;
    // Between -2 and 2 m/s, both included, the title stays High air, so that slight bobbing
    // doesn't flip it between Ascent and Descent.
    lines.title() = climb > 2 ? "Ascent" : climb < -2 ? "Descent" : "High air";
    lines.main() = "Altitude   " + wholeText(journey.shipPos.y) + " m       Vertical   " + wholeText(climb) +
                   " m/s       Bearing   " + std::to_string(bearing) + "       " + mooringPlaceName(place) +
                   "    " +
                   (horizontalLength(way) < 551 ? nearTargetCue(way, journey.heading)
                                                : bearingDistanceText(way, journey.heading, false));
    // Below BoostHull the hint leaves out both Shift combinations. With a sound enough hull it
    // offers the climb up to 6490 m and the fast descent from there on.
    if (journey.hull < BoostHull)
        lines.hint() =
            "V    View      Arrows    Look      H    Hide dial      Ctrl    Descend      F    Brake";
    else if (journey.shipPos.y < 6490)
        lines.hint() = "Shift + Space    Climb       Ctrl    Descend       F    Brake       V    View";
    else
        lines.hint() = "V    View     Arrows    Look     Shift + Ctrl    Fast descent     F    Brake";
}

void composeFlying(const JourneyState& journey, const WeatherSample& weather, ReadoutLines& lines) {
    const double clearance = vimanaHeightAboveGround(journey), speed = horizontalLength(journey.shipVel);
    const Errand mission = journey.ferry.mission;
    // Both ends count, and the test rests on the order in which Errand declares its values. A new
    // stage put between ready and arrived would count as part of the errand.
    const bool errand = mission >= Errand::ready && mission <= Errand::arrived;
    // During the errand the high-air text stays away, so what the story composer wrote about the
    // crossing remains on the lines. A recent contact also suppresses it until the cooldown is
    // back at exactly 0.
    if (journey.shipPos.y > 2720 && clearance > 516 && journey.contactCooldown == 0 && !errand)
        composeHighAir(journey, lines);
    // The hold is offered to a hall that is nearly still and high enough above the ground. Below
    // 2720 m it must also be clear of the moorings: a negative index means that none lies within
    // 65 m. This has to come after composeHighAir, which assigns the hint and would wipe out what
    // is inserted here.
    if (clearance >= HoldClearance && vectorLength(journey.shipVel) < 3.2 &&
        (journey.shipPos.y > 2720 || mooringPlaceWithin(journey.shipPos, 65) < 0)) {
        // The key goes in front whatever the length of the hint. The notice about repairs is less
        // pressing and is dropped when the hint already has FullHint characters or more.
        if (journey.hull >= HoldHull)
            lines.hint().insert(0, "J    Hold      ");
        else if (lines.hint().size() < FullHint)
            lines.hint().insert(0, "Repair before holding      ");
    }
    // Needs a storm, little clearance, sideways speed and a real descent all at once. A clearance
    // under 121 m excludes the high-air text, which wants more than 516 m, so the two never meet.
    if (weather.storm > 0.48 && clearance < 121 && speed > 13 && journey.shipVel.y < -2)
        lines.warn("Crosswind       F    Brake      C    Trim against gusts       Come down slowly");
    // Comes last so that it replaces whatever title stands there, even Ascent or Descent.
    if (journey.hull < BoostHull && clearance > 60 && speed > 36) lines.title() = "Boost lost";
}

// On foot in the hall

void composeDeck(const JourneyState& journey, Vec3 local, bool facingAft, ReadoutLines& lines) {
    // On a stretch of deck that matches none of the cases below, the title is all that changes,
    // and the other lines keep what earlier composers wrote.
    lines.title() = journey.hold ? "Hall in hold" : "Helm deck";
    if (atHelmSeat(journey)) {
        lines.main() = std::string(journey.hold ? "E    Return to helm" : "E    Take the helm") +
                       (facingAft ? "       A then W    Up to lookout       D then W    Down to shelter"
                                  : "       D then S    Up to lookout       A then S    Down to shelter");
        // Torn skids come before the hold, since the way to the bench matters more than the walk
        // about the deck. With neither, the hint is left alone.
        if (journey.emergency)
            lines.hint() = journey.stored ? "Repair below. Cross from the red locker to the blue bench."
                                          : "Repair below, at the blue bench.";
        else if (journey.hold)
            lines.hint() = "The ship is stationary. Walk either stair. Return to the seat to fly.";
    } else if (beforeLookoutStair(local)) {
        lines.main() = facingAft ? "W    Up to the lookout       D    Back to the helm"
                                 : "S    Up to the lookout       A    Back to the helm";
    } else if (journey.hold && local.z < 2.422) {
        lines.main() = "Stern locked in flight. Return between the stair rails to the helm.";
    }
}

// The stair rises towards the stern. Facing aft the player climbs with W; facing the bow, S climbs
// backwards, so the two keys change places.
void composeLookoutStair(bool facingAft, ReadoutLines& lines) {
    lines.title() = "Lookout stair";
    lines.main() = facingAft ? "W    Up to the lookout      S    Down to the helm"
                             : "S    Up to the lookout      W    Down to the helm";
    lines.hint() = "G    Square up on the stair       V    View";
}

void composeLookout(const JourneyState& journey, Vec3 local, bool facingAft, ReadoutLines& lines) {
    // While the player is braced at the posts, the keys for walking about the lookout don't apply,
    // so this returns before any of them is offered.
    if (journey.brace > 0) {
        lines.title() = "Red posts";
        lines.main() = "The silk holds fast.      Release C to stand back.";
        lines.hint() = "Arrows    Look over the ledge       G    Face aft, then A to cross back";
        return;
    }
    lines.title() = "Sky lookout";
    lines.main() = local.x < -1.5 ? "Open ledge between red posts. A fall costs you time."
                                  : "There's a gap in the rail beyond the compass rose.";
    // The order follows the steps of the task: brace if already at the posts, else square up, else
    // turn aft, else sidestep. The absolute cosine accepts facing the bow as well as the stern,
    // within about 8 degrees. D facing aft and A facing forward both lead to the ship's left,
    // where the red posts are.
    if (inActionBand(local) && journey.lamp != LampStage::burning)
        lines.hint() =
            walkerAtDoorBrace(journey) ? "Hold C    Brace       G    Face aft, then A to cross back"
            : std::abs(cosExact(journey.yaw - journey.heading)) < 0.99
                ? "G    Square up       Then hold C and sidestep to the red posts"
            : local.x < -2.12 && !facingAft ? "G    Face aft       Hold C + D to catch the red posts"
                                            : std::string("Hold C + ") + (facingAft ? "D" : "A") +
                                                  "    Catch the posts before the edge       G    Square up";
    else if (onLookoutStairLine(local))
        lines.hint() = facingAft ? "S    Down to the helm" : "W    Down to the helm";
    else if (inActionBand(local) && local.x < -2.12)  // the lamp is lit
        lines.hint() = "G    Face aft, then A to the stair";
    else
        lines.hint() = "Follow the brass arrows to the open stair      G    Square up      V    View";
}

std::string benchText(const JourneyState& journey) {
    if (journey.hull == 100) return "Blue bench        Frame sound";
    // Binding lifts the hull to BoundHull and no further, so it is offered below that value alone.
    // At or above it, a coil is the one remaining way to mend the frame, and without a coil the
    // bench has a pointer to Fold Camp in the authored world.
    const bool weak = journey.hull < BoundHull;
    const std::string bound = percentText(BoundHull), time = secondsText(BindingTime);
    if (journey.stored)
        return weak ? "Coil in red locker       K    Bind to " + bound + " in " + time
                    : "Blue bench        Bring the coil from the red locker";
    if (journey.spare)
        return weak ? "I    Fit coil to 100%       K    Keep coil and bind to " + bound + " in " + time
                    : "Blue bench        I    Fit spare coil and restore the frame";
    return weak                ? "Blue bench        I    Spend " + time + " binding the skids to " + bound
           : isAuthoredWorld() ? "Blue bench        Wind a coil at Fold Camp after dawn rain"
                               : "Blue bench";
}

std::string daybedText(const JourneyState& journey, const WeatherSample& weather) {
    // Each line names the next thing that stands in the way of sleep. journey.shut says that the
    // shutters were told to close, journey.shutters how far they have come; N is offered once the
    // latter reaches 1.
    if (journey.hold) return "Daybed     Land before sleeping";
    if (!journey.shut) return "Daybed     T    Close the shutters to sleep";
    if (journey.shutters < 1) return "Daybed     Fastening the blinds";
    // The text below samples the weather 0.1 s past the mark. Right on a bound of dayPartName, a
    // rounding error could still give the name of the part that is ending.
    const double seconds = timeToNextWakeMark(weather.phase);
    return std::string("N    Sleep until ") +
           dayPartName(sampleWeatherSchedule(journey.watch + seconds + 0.1)) + "      Watch advances " +
           wholeAbove(seconds) + " s";
}

std::string spotText(const JourneyState& journey, const WeatherSample& weather) {
    // The spots are tested in a fixed order, so where two overlap the locker wins over the bench
    // and the bench over the bed. With torn skids a carried coil is sent to the bench, not offered
    // for storing.
    if (walkerAtCoilLocker(journey))
        return journey.stored                       ? "Red locker        I    Take spare coil"
               : journey.spare && journey.emergency ? "Red locker        Your coil fits the blue bench"
               : journey.spare                      ? "Red locker        I    Store the spare coil"
                                                    : "Red locker        Empty";
    if (walkerAtRepairCorner(journey)) return benchText(journey);
    if (walkerAtDaybedNotCorner(journey)) return daybedText(journey, weather);
    return "Aft by the bed       Red locker   /   Blue repair bench";
}

// The keys that lead from here to the stair up to the helm.
std::string stairHint(const JourneyState& journey, Vec3 local) {
    const double facing = cosExact(journey.yaw - journey.heading);
    // More than about 31 degrees off the ship's axis counts as turned. The keys are then worked
    // out as if the player already faced aft, because the hint tells them to press G first.
    const bool turned = std::abs(facing) < 0.86, aft = turned || facing < 0;
    // The stair lies towards the bow, so whoever faces aft backs up to it with S. Facing aft with
    // x below LowerStairX gives A; facing forward from the same place gives D. From behind the
    // bed, at z -5 and facing aft, the text becomes "S past bed, A to stair, S up".
    const std::string ahead = aft ? "S" : "W", aside = (local.x < LowerStairX) == aft ? "A" : "D";
    std::string way = ahead + "    Climb to the helm";
    if (!onLowerStairLine(local))
        way = (local.z < -4.78 ? ahead + " past bed, " : "") + aside + " to stair, " + ahead + " up";
    return turned ? "G    Face aft, then " + way : way + "       G    Face aft";
}

void composeLowerRoom(const JourneyState& journey, const WeatherSample& weather, Vec3 local,
                      ReadoutLines& lines) {
    const BellState& bells = journey.bellState;
    // While the bells have something to say, even the title stays as the earlier composers left
    // it.
    if (bells.waiting != 0 || bells.echo == BellEcho::windRestored) return;
    lines.title() = journey.shut && journey.shutters >= 1 ? "Shelter" : "Lower room";
    if (journey.restProgress > 0) {
        // A rest takes 4 s; at a progress of 1.5 there are 2.5 left to show. The early return
        // keeps the keys of bench, locker and shutters off the lines meanwhile.
        lines.main() = "Resting through the watch       " + wholeAbove(4 - journey.restProgress) + " s";
        lines.hint() = "Walk away to interrupt";
        return;
    }
    lines.main() = spotText(journey, weather);
    // Appended, so it must follow the assignment from spotText. The lower limit of 0 keeps the
    // gain from turning negative once airTime exceeds RestGains.
    if (walkerAtDaybed(journey) && passWindPending(bells))
        lines.main() += "     R    Wait out pass wind  +" +
                        wholeAbove(std::max(0.0, RestGains - bells.airTime)) + " s, refill wind";
    lines.hint() = (journey.shut ? "T    Open shutters" : "T    Close shutters") + std::string(7, ' ') +
                   stairHint(journey, local);
}

void composeOnBoard(const JourneyState& journey, const WeatherSample& weather, ReadoutLines& lines) {
    const Vec3 local = toVimanaLocal(journey);
    // A player who looks exactly sideways counts as facing forward, since the cosine must be below
    // 0.
    const bool facingAft = cosExact(journey.yaw - journey.heading) < 0;
    switch (journey.place) {
        case WalkZone::deck:
            return composeDeck(journey, local, facingAft, lines);
        case WalkZone::lookoutStair:
            return composeLookoutStair(facingAft, lines);
        case WalkZone::lookout:
            return composeLookout(journey, local, facingAft, lines);
        case WalkZone::lowerRoom:
            return composeLowerRoom(journey, weather, local, lines);
        default:
            return;
    }
}

void composeSituation(const JourneyState& journey, const WeatherSample& weather, ReadoutLines& lines) {
    // One branch at most applies, and the order is the priority: stepping between seat and deck,
    // on foot, hold, torn skids, flight. Landed at the helm matches none, which leaves the story's
    // text in place.
    if (journey.transfer.kind != 0) {
        if (journey.transfer.kind < 0)
            lines.hint() = "Facing aft, the left stair rises and the right stair descends";
    } else if (!journey.aboard) {
        if (!helpless(journey)) composeOnBoard(journey, weather, lines);
    } else if (journey.hold) {
        composeHold(journey, weather, lines);
    } else if (journey.emergency) {
        composeTornSkids(journey, lines);
    } else if (!journey.landed) {
        composeFlying(journey, weather, lines);
    }
}

}  // namespace

void composeStatusPrompts(const JourneyState& journey, ReadoutLines& lines) {
    // Sampled once, so that the status, the situation and the flight hazards all speak of the same
    // moment. Below, each composer gets the lines as the previous ones left them and may overwrite
    // them; moving a call changes which message wins.
    const WeatherSample weather = sampleWeatherSchedule(journey.watch);
    composeStatus(journey, weather, lines);
    composeSituation(journey, weather, lines);
    composeFlightHazards(journey, weather, lines);
    composeGroundHazards(journey, lines);
    composeRainWheelPrompts(journey, lines);
    composeLampPrompts(journey, lines);
    composeCourier(journey, lines);
    composeNote(journey, lines);
    composeGentlerGround(journey, lines);
    composeFallOrTow(journey, lines);
}
