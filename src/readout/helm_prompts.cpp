// At the helm: the way to the next place, down onto its berth, and what to do there.
#include <algorithm>
#include <cmath>

#include "journey/bells.h"
#include "journey/destination.h"
#include "journey/errand.h"
#include "journey/flight.h"
#include "readout/composers.h"
#include "readout/wording.h"
#include "world/layout/low_pass.h"
#include "world/layout/sites.h"
#include "world/surface/surface.h"
#include "world/weather/seam.h"
#include "world/weather/weather.h"

namespace {

// Depends on the order of Errand: each value between unmet and done counts as active, including
// one added there later.
bool errandActive(const JourneyState& journey) {
    return journey.ferry.mission > Errand::unmet && journey.ferry.mission < Errand::done;
}
// All bells rung and back home: no place calls any more.
bool journeyComplete(const JourneyState& journey) {
    // A stage override of 0 or more, or an errand under way, keeps the journey open even when the
    // bells are home.
    return journey.bellState.home && journey.stageOverride < 0 && !errandActive(journey);
}

// Wind lifts and lowers a hovering hall, too.
bool rises(const JourneyState& journey) { return journey.shipVel.y > 1; }

// The lamps that mark a place's berth, and how to moor there.
const char* bellCourseWords(int place) {
    // The default serves Reed Bend, and would serve any place added without a case of its own.
    switch (place) {
        case RainHouse:
            return "amber lamps     Bow east";
        case WindSteps:
            return "jade lamps     Bow north";
        case FoldCamp:
            return "copper lamps     Bow west";
        default:
            return "river path     Bow north-west";
    }
}

// Expects the hall to be moored at its destination. A bell is offered only where the place's
// number equals the count of bells rung and that count is below three: after one bell, at place 1.
// Anywhere else the general keys are shown.
void composeAtDestination(const JourneyState& journey, int place, ReadoutLines& lines) {
    const BellState& bells = journey.bellState;
    if (place != bells.bells || bells.bells >= 3) {
        lines.main() = "Space    Lift      E    Stand on deck      B    Choose a bearing";
        lines.hint() = "V    View       F5    Save       F9    Load";
    } else if (bells.bells == 1 && bells.wind < PassWind) {
        // The second bell has to wait while the wind is below PassWind, so resting is offered
        // before the bell.
        lines.main() = windText(bells) + "       E    Leave the helm and rest below deck";
        lines.hint() = "From the helm, step right to the stair. Go down to the daybed.";
    } else {
        lines.main() = "E    Stand on deck and find the bell under the eaves";
        lines.hint() = siteApproachHint(journey, place);
    }
}

// The title and the flight keys are laid down first as defaults, and the cases below replace what
// they know better. The finished journey is tested before the destination, so that Reed Bend shows
// the ending.
void composeMoored(const JourneyState& journey, int place, int destination, ReadoutLines& lines) {
    lines.title() = mooringPlaceName(place);  // the main line tells the keys of any moored hall
    lines.hint() =
        "W / S    Thrust       A / D    Bank       Shift    Boost       F    Brake       Ctrl    Land";
    if (journeyComplete(journey) && place == ReedBend) {
        lines.main() = "Three bells heard. You are back at the river.";
        lines.hint() = "E    Stand on deck        Space    Fly on        F5    Save        F8    Start again";
        return;
    }
    if (place == destination) return composeAtDestination(journey, place, lines);
    lines.main() = "Space   Lift     E   Stand     B   Bearing       " + mooringPlaceName(destination) +
                   "    " + helmTargetText(journey, mooringPlacePosition(destination));
    // The Fold Camp test that follows is separate and would replace this hint if both held.
    if (passWindPending(journey.bellState))
        lines.hint() = "High cloud drains wind. Take the low pass to the south or rest below deck.";
    if (destination == FoldCamp)
        lines.hint() = "Follow the sandstone fold down to the river. Look for the covered crossing.";
}

// Used within 13.5 m of the berth and below 6 m/s. The berth is worked out twice, once with the
// player's present assist and once with it on; comparing the two shows what holding Shift would
// add.
std::string settlingHint(const JourneyState& journey) {
    const BerthApproach berth = berthApproachTarget(journey.shipPos, journey.heading, journey.berthAssist);
    const BerthApproach eitherWay = berthApproachTarget(journey.shipPos, journey.heading, true);
    if (!berth.inWindow) {
        // The present setting finds no way to settle, but the assist does, so the keys for it are
        // named before any advice to descend or line up again.
        if (eitherWay.inWindow) return "Hold Shift + C + Ctrl    Settle this way       Space    Abort";
        if (berth.heightAbove > FineAlignmentBelow)
            return "Over the berth       Ctrl    Descend below " + heightText(FineAlignmentBelow) +
                   " for fine alignment";
        return "Rise above 7 m with Space to line up       C    Fine control       Z / X    Slide";
    }
    // Tested before the turns, because an aligned hall needs no fine control to land.
    if (berth.aligned) return "Aligned       Ctrl    Land       Space    Abort and rise";
    const std::string turn = turnText(berth.headingError);
    if (berth.reversed) return "Short turn   " + turn + "       C + Ctrl    Land       Space    Abort";
    // Both turns are possible here, so both angles are shown and the player picks one by adding
    // Shift or leaving it.
    if (eitherWay.reversed)
        return "Hold C + Ctrl    " + turn + " and land       Add Shift    " +
               turnText(eitherWay.headingError) + "       Space    Abort";
    return "Hold C + Ctrl    " + turn + " and land       Release to steer       Space    Abort";
}

// True when the ground comes near in the next 12 s of the straight way, or the hall is below `least`. Says
// how high the next 40 s ask for, and how soon the ground comes.
bool warnsOfGround(const JourneyState& journey, Vec3 target, double least, const std::string& text,
                   ReadoutLines& lines) {
    // The way is flat, so the distance is horizontal and the height of the target plays no part;
    // callers pass what they need above it in `least`.
    const Vec3 ship = journey.shipPos, way{target.x - ship.x, 0, target.z - ship.z};
    const double distance = vectorLength(way), speed = horizontalLength(journey.shipVel);
    // Zero in `first` means that no ground was found, as the samples begin at least 20 m ahead.
    // With 1,010 m to go they lie 30, 70, 110 m ahead; at 985 m the first lies 45 m ahead, which
    // is the same spot as the earlier 70. A distance of 0 gives no samples, so the loop never
    // divides by it.
    double first = 0, clear = least;
    // Every 40 m, counted from the target: the same rocks are seen until the hall has passed them.
    for (double gone = 20 + std::fmod(distance, 40);
         gone < std::min(distance, (ship.y < clear ? 40 : 12) * std::max(speed, 60.0)); gone += 40) {
        // Keeps 15 m above the top surface. Looking ahead covers 12 s, or 40 s once the hall is
        // below `clear`, at no less than 60 m/s: 720 m or 2,400 m. As `clear` grows in the loop,
        // rising ground can itself lengthen the search.
        const double height = topSurfaceHeightAt(ship + gone / distance * way) + 15;
        if (first == 0 && height > ship.y) first = gone;
        clear = std::max(clear, height);
    }
    if (ship.y >= clear) return false;
    // Rounded up to tens, so 843 m is shown as 850 m and the number stays steady while flying.
    lines.warn("Space    Rise above " + heightText(10 * std::ceil(clear / 10)) + "       " + text);
    // Only the speed along the way counts. Ground 300 m ahead at 50 m/s is 6 s off and takes the
    // main line; at 20 m/s it is 15 s off and leaves only the advice to rise. Flying away or
    // standing still fails the test below, so nothing is divided by zero.
    const double closing = dot(journey.shipVel, way) / distance;
    if (first > 0 && first < 12 * closing)
        lines.main() = "Ground in " + wholeAbove(first / closing) + " s!          Altitude   " +
                       fixedText(journey.playerPos.y, 0) + " m          Space    Rise          F    Brake";
    // The caller must then leave the hint alone, or it would write over the warning.
    return true;
}

// Low flight towards a berth ends in the rock that carries it, or in trees: there rising comes first.
void layWayToBerth(const JourneyState& journey, Vec3 berth, const std::string& way, const char* brake,
                   ReadoutLines& lines) {
    // Metres above the berth: over all that stands on the way, and close by over the roofs.
    const double free = horizontalLength(berth - journey.shipPos) > 30 ? 30 : 7;
    // For a berth at 400 m this asks for 430 m from afar and 407 m within 30 m. The way is handed
    // to the warning too, so the bearing stays visible; the brake text is added only when no climb
    // is needed.
    if (!warnsOfGround(journey, berth, berth.y + free, way, lines)) lines.hint() = way + brake;
}

std::string berthText(const JourneyState& journey, int place) {
    const Vec3 berth = mooringPlacePosition(place);
    return "Berth   " + helmTargetText(journey, berth) + " at " + heightText(berth.y) + "     " +
           bellCourseWords(place);
}

// The tests run from the berth outwards, and their order matters: over the circle, too much speed
// is dealt with before settling, and farther out braking comes before steering.
void composeBerthApproach(const JourneyState& journey, int place, ReadoutLines& lines) {
    const Vec3 berth = mooringPlacePosition(place), way = berth - journey.shipPos;
    // The distance for braking grows with speed, 14 + 0.27 * speed: at 30 m/s the warning starts
    // 22.1 m out, at 10 m/s 16.7 m out.
    const double speed = horizontalLength(journey.shipVel), distance = horizontalLength(way);
    lines.title() = mooringPlaceName(place);
    if (distance <= 13.5 && speed >= 6)
        lines.warn("F    Brake below 6 m/s          Space    Abort and rise");
    else if (distance <= 13.5)
        lines.hint() = settlingHint(journey);
    else if (speed > 3 && distance < 14 + 0.27 * speed)
        lines.warn("F    Brake now        C    Fine control        Space    Climb for another pass");
    else if (distance < 60 && speed < 18)
        layWayToBerth(journey, berth,
                      "Centre     " + nearTargetCue(way, journey.heading) + "       C    Fine control",
                      "       F    Brake", lines);
    else
        layWayToBerth(journey, berth, berthText(journey, place), "     F    Brake over the circle", lines);
}

// After the first bell a storm hangs over the way to the second, and costs wind.
std::string passWindHint(const JourneyState& journey, const std::string& way) {
    // The most pressing case comes first: leaving the cloud, then a reserve too low for the
    // passage, then the choice of route.
    const Vec3 ship = journey.shipPos;
    const std::string wind = windText(journey.bellState) + "       ";
    if (stormShelfIntensity(journey.bellState.front, ship) > 0.09)
        return wind + "In cloud       Ctrl    Descend below 850 m where clear       Wind Steps  " + way;
    if (journey.bellState.wind < PassWind) return wind + "Land at Wind Steps and rest below deck      " + way;
    // The low pass is offered only before it is reached, on the side where x is greater than
    // LowPass.x. composeRoute uses the other side to tell when rising would lead into the storm.
    if (ship.x > LowPass.x && ship.z > -1355)
        return wind + "Low pass    " + helmTargetText(journey, LowPass) + " at " + heightText(LowPass.y) +
               "      Direct    " + way;
    return wind + "Wind Steps    " + way + "       Keep below the storm shelf";
}

// Completes the bearing in composeRoute when no ground warning has been given. The stormy leg to
// Wind Steps gets passWindHint instead.
std::string legAdvice(const JourneyState& journey, int destination) {
    const Vec3 ship = journey.shipPos, way = mooringPlacePosition(destination) - ship;
    switch (destination) {
        case RainHouse: {
            // Tests a level course at 1,480 m, the height advised for the ridge, not at the hall's
            // present one: climbing only that far must not lead into the seam.
            const bool throughSeam =
                segmentNearSeamAxis({ship.x, 1480, ship.z}, {way.x, 0, way.z}, horizontalLength(way));
            // The seam outranks the ridge: at 1,200 m with the seam across the way, the advice is
            // ClearOfSeam and not 1,480 m.
            std::string advice = "       Look past the twin falls to the amber court";
            if (ship.y < ClearOfSeam && throughSeam)
                advice =
                    "       Space + Shift    Rise above " + heightText(ClearOfSeam) + " to clear the seam";
            else if (ship.y < 1430)
                advice = "       Space + Shift    Climb to 1,480 m before the ridge";
            return advice + "       V    View";
        }
        case FoldCamp:
            return "       Follow the river to the covered bridge       Shift    Boost";
        case ReedBend:
            return "       Keep above the ridges, then follow the river home       Shift    Boost";
        default:
            return "       Head for the jade lamps       Shift    Boost";
    }
}

// Says nothing while the hall hovers below 38 m, slower than 6 m/s and not rising, since it hasn't
// set out yet.
void composeRoute(const JourneyState& journey, int destination, double clearance, ReadoutLines& lines) {
    if (clearance < 38 && horizontalLength(journey.shipVel) < 6 && !rises(journey)) return;
    const Vec3 ship = journey.shipPos, target = mooringPlacePosition(destination);
    const std::string way = helmTargetText(journey, target);
    lines.title() = mooringPlaceName(destination);
    // Nobody is told to rise into the storm.
    const bool belowStorm = destination == WindSteps && passWindPending(journey.bellState);
    // Beyond the pass and above its height, the ground check is skipped altogether, because it
    // would ask for a climb. Elsewhere on this leg ground warnings still come before the wind
    // hint.
    const bool intoStorm = belowStorm && ship.x < LowPass.x && ship.y > LowPass.y;
    if (belowStorm && journey.bellState.wind < PassWind) lines.title() = "Low reserve";
    // On the stormy leg the berth isn't laid out even within 520 m, so that the wind stays in the
    // hint. Farther out the ground check gets 0 as its least height, so only the terrain on the
    // way can ask for a climb.
    if (!belowStorm && horizontalLength(target - ship) <= 520)
        layWayToBerth(journey, target, berthText(journey, destination), "       F    Brake", lines);
    else if (intoStorm || !warnsOfGround(journey, target, 0, way, lines))
        lines.hint() = belowStorm ? passWindHint(journey, way) : way + legAdvice(journey, destination);
}

}  // namespace

// Chooses between mooring, route and berth. `place` is the one within 250 m, or negative, while
// `destination` is where the story leads; the two may differ.
void composeHelmPrompts(const JourneyState& journey, ReadoutLines& lines) {
    const Vec3 ship = journey.shipPos;
    const int destination = storyStage(journey), place = mooringPlaceWithin(ship, 250);
    // Quiet just after a contact, and more than 14,800 m from the destination.
    if (journey.contactCooldown > 0 || horizontalLength(mooringPlacePosition(destination) - ship) > 14800)
        return;
    if (journey.landed) {
        if (place >= 0) composeMoored(journey, place, destination, lines);
        return;
    }

    // With no place near, the huge distance makes the tests below treat the hall as far from any
    // berth.
    const double fromPlace = place < 0 ? 1e9 : horizontalLength(mooringPlacePosition(place) - ship);
    // After the journey's end the helm speaks only within 13.5 m of a berth, to help with landing.
    if (journeyComplete(journey) && fromPlace > 13.5) return;
    const double clearance = vimanaHeightAboveGround(journey);
    if (place < 0) return composeRoute(journey, destination, clearance, lines);
    if (place != destination) {  // leaving it, unless the hall hovers low over its berth or sinks towards it
        const double speed = horizontalLength(journey.shipVel), climb = journey.shipVel.y;
        const Vec3 berth = mooringPlacePosition(place) - ship;
        // `berth` points from the hall to the berth, so a negative product means flying away from
        // it.
        const bool departs = speed >= 6 && dot(journey.shipVel, berth) < 0;
        // Height with hardly any sinking counts as climbing: 40 m up and sinking at 1 m/s still
        // leaves, while at 3 m/s the hall is taken to be coming down.
        const bool climbing = rises(journey) || (climb > -2 && clearance > 26);
        if (fromPlace > 25 || departs || climbing || clearance > 103)
            return composeRoute(journey, destination, clearance, lines);
        // A slow hall that is barely sinking and couldn't settle even with the assist gets no
        // prompt, as neither route nor landing is clearly meant.
        if (speed < 6 && climb > -1 && !berthApproachTarget(ship, journey.heading, true).inWindow) return;
    }
    // Reached near the destination, or near another berth that the hall is settling onto.
    composeBerthApproach(journey, place, lines);
}
