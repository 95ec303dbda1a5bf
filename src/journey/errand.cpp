/*
 * Carries the ferry's errand from stage to stage through ferry.mission. errandWalkerStep handles
 * what the player does on foot: asking, pulling the rope, giving or keeping the coil, and tying
 * up. errandWorldStep moves the ferry by advancing ferryTime, the seconds of its route, and sets
 * the stages that follow from that. On the high pass spray builds up in ferry.pressure until the
 * sail tears, which sends the ferry to CatchLine to be hauled in; highPassWouldDivert forecasts
 * this without changing anything. Stages are compared by order, so the order of Errand matters.
 */
#include "journey/errand.h"

#include <algorithm>
#include <cmath>

#include "foundation/seed.h"
#include "foundation/shaping.h"
#include "journey/boats.h"
#include "journey/rules.h"
#include "world/layout/low_pass.h"
#include "world/layout/sites.h"
#include "world/weather/weather.h"

namespace {

// Seconds of the ferry's route.
constexpr double HighPassBegins = 5, HighPassEnds = 26;
constexpr double HighPassSpeed = 0.821;  // route seconds a second

bool shipNear(const JourneyState& journey, int place, double radius) {
    return horizontalLength(journey.shipPos - SiteAnchorTable[place].position) <= radius;
}

// Near enough for its crew to help the ferry.
bool hallStandsBy(const JourneyState& journey, int place) {
    return journey.landed && shipNear(journey, place, place == RainHouse ? 78 : 81);
}

// For the steps the player brings about. errandWorldStep sets the mission itself, so the ferry's
// own progress is not counted as an action.
void advance(JourneyState& journey, Errand mission, ErrandMessage message, double seconds) {
    journey.ferry.mission = mission;
    showMessage(journey.ferry, message, seconds);
    countAction(journey);
}

void pullRope(JourneyState& journey, const ControlInput& input) {
    const Vec3 out = journey.playerPos - ropeSpot;
    double& pull = journey.ferry.screenPull;
    if (std::abs(out.x) > 3.44 || out.z < 0.21 || std::abs(out.y) > 1.13 || input.pressedI) {
        pull = 0;
        return advance(journey, Errand::asked, ErrandMessage::grateSlidBack, 4);
    }
    // Follows from where the walker stands and is not added up, so stepping back loosens the rope.
    // 3.73 out gives (3.73 - 1.13) / 5.2 = 0.5; 6.33 completes it.
    pull = clamp01((out.z - 1.13) / 5.2);
    if (pull >= 1) advance(journey, Errand::channelRuns, ErrandMessage::springRuns, 5.1);
}

void askForRope(JourneyState& journey) {
    // The same limit as in pullRope, which would otherwise drop the rope again at the next step.
    if (journey.playerPos.z > ropeSpot.z + 0.21)
        advance(journey, Errand::pulling, ErrandMessage::ropeTaken, 3);
    else
        showMessage(journey.ferry, ErrandMessage::grateSlidBack, 4);
}

// R gives the only spare coil, K does without it.
enum class Choice { None, Coil, NoCoil };
Choice chooseAboutCoil(JourneyState& journey, ControlInput& input, int place, ErrandMessage question) {
    FerryState& ferry = journey.ferry;
    const bool give = input.pressedR;
    // Used up here, even when no choice comes of it, so that code reading the input later does not
    // act on the same press.
    input.pressedR = false;
    if (!hallStandsBy(journey, place))
        showMessage(ferry, ErrandMessage::landNearby, 4);
    else if (give && !journey.spare)
        showMessage(ferry, ErrandMessage::noSpare, 4);
    else if (!give && !input.pressedK)
        showMessage(ferry, question, 4);
    else
        return give ? Choice::Coil : Choice::NoCoil;
    return Choice::None;
}

void decideCrossing(JourneyState& journey, ControlInput& input) {
    const Choice choice = chooseAboutCoil(journey, input, RainHouse, ErrandMessage::coilOrLowPass);
    if (choice == Choice::None) return;
    const bool donated = choice == Choice::Coil;
    journey.ferry.donated = donated;
    if (donated) journey.spare = false;
    advance(journey, Errand::ready, donated ? ErrandMessage::coilGiven : ErrandMessage::coilKept, 5.7);
}

void haulIn(JourneyState& journey, ControlInput& input) {
    const Choice choice = chooseAboutCoil(journey, input, WindSteps, ErrandMessage::caughtOnLine);
    if (choice == Choice::None) return;
    journey.ferry.coilPaid = choice == Choice::Coil;
    if (journey.ferry.coilPaid) {
        journey.spare = false;
        advance(journey, Errand::hauledIn, ErrandMessage::spareDrivesCapstan, 6);
    } else {
        journey.hull -= haulingCost(journey);
        advance(journey, Errand::hauledIn, ErrandMessage::haulingByHand, 0);  // stays until the ferry is in
    }
    journey.ferry.lastWatch = journey.watch;
}

void tieLine(JourneyState& journey) {
    if (!hallStandsBy(journey, WindSteps)) return showMessage(journey.ferry, ErrandMessage::landNearby, 4);
    journey.ferry.mooredAt = journey.watch;
    advance(journey, Errand::done, ErrandMessage::broughtHome, 8);
}

void chooseRoute(FerryState& ferry, Vec3 ship) {
    if (ferry.crossing != Crossing::undecided) return;
    // Tested first, so the low pass wins where both conditions hold. A hall above 850 does not
    // count as taking it, but can still settle the high pass.
    if (atLowPass(ship) && ship.y <= 850) {
        ferry.crossing = Crossing::lowPass;
        showMessage(ferry, ErrandMessage::takesLowPass, 3.8);
    } else if (ship.x <= HighPass) {
        ferry.crossing = Crossing::highPass;
        showMessage(ferry, ErrandMessage::takesHighPass, 3.8);
    }
}

// It follows the hall westwards, waits off Wind Steps until the hall has landed there, and comes in.
double followedRouteTime(const JourneyState& journey) {
    const FerryState& ferry = journey.ferry;
    if (hallStandsBy(journey, WindSteps)) return ferry.diverted ? CatchLine : Berthed;
    if (ferry.crossing == Crossing::undecided) return HighPassBegins;
    // With the hall at x -3189 half the way is done, which gives 5 + 15.5 = 20.5. At the western
    // end the sum would be 36, so it is held at 35.4 until the hall has landed.
    return std::min(35.4, 5 + 31 * clamp01((-journey.shipPos.x - 1528) / 3322));
}

// Spray that the sail takes in `seconds` at a point of the high route.
double sprayGathered(double routeTime, double watch, double seconds) {
    const double weight = passExposureWeight(ferryRoutePoint(routeTime, false, false));
    return weight == 0 ? 0 : (1 + 1.8 * sampleWeatherSchedule(watch).storm) * seconds * weight;
}

void crossHighPass(FerryState& ferry, double watch, double before, double elapsed) {
    // Eight samples a second, at least one, each at the middle of its part, so the result depends
    // little on the length of a step. An elapsed time of 0.5 s makes 4 parts of 0.125 s.
    const int samples = std::max(static_cast<int>(std::ceil(8 * elapsed)), 1);
    const double strength = sailStrength(ferry.donated);
    for (int i = 0; i < samples && !ferry.diverted; ++i) {
        const double w = (i + 0.5) * elapsed / samples;
        const double old = ferry.pressure;
        // The ferry may have reached its target within the step, hence the limit. `watch` stands
        // for the end of the step, so the weather is read by counting back from it. Spray gathers
        // even while the ferry waits.
        const double routeTime = std::min(before + w * HighPassSpeed, ferry.ferryTime);
        ferry.pressure = std::min(
            strength, old + sprayGathered(routeTime, std::max(watch - elapsed + w, 0.0), elapsed / samples));
        if (ferry.pressure >= strength) {
            ferry.diverted = true;
            showMessage(ferry, ErrandMessage::sailTorn, 6.2);
        } else if (old < 0.46 * strength && ferry.pressure >= 0.46 * strength) {
            showMessage(ferry, ErrandMessage::sailStrains, 3.5);
        }
    }
    if (ferry.diverted) ferry.ferryTime = std::min(ferry.ferryTime, CatchLine);
}

}  // namespace

bool isNear(Vec3 point, Vec3 spot, double reach) {
    return std::abs(point.y - spot.y) < 1.13 && horizontalLength(point - spot) <= reach;
}

bool atLowPass(Vec3 hall) { return hall.x < -1740 && hall.z < -1040; }

Vec3 tealForkTarget(Vec3 hall, Crossing crossing) {
    // A hall this far west but still on the z > -1040 side is led straight across first: the
    // target keeps its x, and its z and height meet the conditions for the low pass in
    // chooseRoute.
    if (hall.x < -2075 && hall.z > -1040) return {hall.x, 765, -1380};
    if (crossing == Crossing::lowPass || hall.x < LowPass.x || hall.z < LowPass.z) return LastTealPair;
    return horizontalLength(LowPass - hall) < 105 ? LastTealPair : LowPass;
}

bool followsStreamers(const JourneyState& journey) {
    return journey.ferry.crossing == Crossing::lowPass && journey.shipPos.x > -3810;
}

bool atFerryFamilySpot(const FerryState& ferry, Vec3 point) {
    if (!isAuthoredWorld() || ferry.mission > Errand::channelRuns) return false;
    if ((ferry.mission == Errand::unmet || ferry.mission == Errand::channelRuns) && isAt(familySpot, point))
        return true;
    // The lane has the same half-width and height limits as the one in pullRope; they need to
    // change together.
    return std::abs(point.x - ropeSpot.x) < 3.44 && std::abs(point.y - ropeSpot.y) < 1.13 &&
           point.z > ropeSpot.z + 0.16 && point.z < familySpot.z + 0.17;
}

void errandWalkerStep(JourneyState& journey, ControlInput& input) {
    FerryState& ferry = journey.ferry;
    const auto at = [&](const ErrandSpot& spot) { return isAt(spot, journey.playerPos); };
    switch (ferry.mission) {
        case Errand::pulling:
            return pullRope(journey, input);
        case Errand::hauledIn:
            return;
        case Errand::channelRuns:
            if ((input.pressedI || input.pressedR || input.pressedK) && at(familySpot))
                return decideCrossing(journey, input);
            break;
        case Errand::adrift:
            if ((input.pressedI || input.pressedR || input.pressedK) && at(haulSpot))
                return haulIn(journey, input);
            break;
        default:
            break;
    }
    if (!input.pressedI) return;
    if (ferry.mission == Errand::unmet && at(familySpot))
        return advance(journey, Errand::asked, ErrandMessage::familyCalls, 6.3);
    if (ferry.mission == Errand::asked && at(ropeSpot)) return askForRope(journey);
    if (ferry.mission == Errand::asked && at(familySpot))
        return showMessage(ferry, ErrandMessage::emptySeat, 4);
    if (ferry.mission == Errand::arrived && at(lampSpot)) return tieLine(journey);
    const bool atLanding = at(haulSpot) || at(lampSpot);
    if (ferry.mission == Errand::adrift && at(lampSpot))
        showMessage(ferry, ErrandMessage::caughtOnLine, 4);
    else if (at(familySpot) || at(ropeSpot) || (atLanding && ferry.mission != Errand::crossing))
        showMessage(ferry, ErrandMessage::nothingToDo, 2.64);
}

void errandWorldStep(JourneyState& journey, double elapsed) {
    FerryState& ferry = journey.ferry;
    if (ferry.mission == Errand::ready && !journey.landed &&
        (journey.shipPos.y > 1329 || !shipNear(journey, RainHouse, 87)))
        ferry.mission = Errand::crossing;
    const bool hauled = ferry.mission == Errand::hauledIn;
    if (!hauled && ferry.mission != Errand::crossing) return;
    if (!hauled) chooseRoute(ferry, journey.shipPos);

    const double before = ferry.ferryTime;
    const double target = hauled ? Berthed : followedRouteTime(journey);
    const double speed = hauled ? 0.76 : ferry.crossing == Crossing::lowPass ? 0.555 : HighPassSpeed;
    // Moves forwards only: if the hall turns back east the target falls behind, and the ferry
    // waits where it is.
    if (target > before) ferry.ferryTime = std::min(before + speed * elapsed, target);

    if (!hauled && ferry.crossing == Crossing::highPass && !ferry.diverted &&
        ferry.ferryTime > HighPassBegins && before < HighPassEnds)
        crossHighPass(ferry, journey.watch, before, elapsed);
    // The shares add up to HaulingTime between CatchLine and Berthed, however long the steps are.
    // The message is part of the condition, so replacing it during the haul would stop the watch
    // from being moved on.
    if (hauled && !ferry.coilPaid && ferry.message == ErrandMessage::haulingByHand) {
        journey.watch += HaulingTime * (hauledByHand(ferry.ferryTime) - hauledByHand(before));
        ferry.lastWatch = journey.watch;
    }
    if (!hauled && ferry.diverted && ferry.ferryTime >= CatchLine) {
        ferry.mission = Errand::adrift;
        showMessage(ferry, ErrandMessage::caughtOnLine, 5.1);
    }
    if (ferry.ferryTime >= Berthed) {
        ferry.mission = Errand::arrived;
        showMessage(ferry, ErrandMessage::touchedDown, 5);
    }
}

double hauledByHand(double ferryTime) { return clamp01((ferryTime - CatchLine) / (Berthed - CatchLine)); }

// While the crossing is undecided this reads the high track, which makes no difference: the ferry
// waits at 5 s, where both tracks begin.
Vec3 ferryPosition(const FerryState& ferry) {
    return ferryRoutePoint(ferry.ferryTime, ferry.crossing == Crossing::lowPass,
                           ferry.mission == Errand::adrift);
}

double passExposureWeight(Vec3 point) {
    // Zero at x -2130 and -3830 and at y 855; full between x -2507 and -3460 from y 954 up, where
    // the high track passes at about 1168.
    return ramp(point.x, -2130, -377) * ramp(point.x, -3830, 370) * ramp(point.y, 855, 99);
}

// At full weight in calm weather spray grows by 1 a second, so the sail lasts 17.2 s with the coil
// and 1.61 s without.
double sailStrength(bool withCoil) { return withCoil ? 17.2 : 1.61; }

bool highPassWouldDivert(const FerryState& ferry, double watch, Vec3 shipPos, bool assumeDonated) {
    constexpr int parts = 20;
    double pressure = ferry.pressure;
    const double from = std::max(ferry.ferryTime, HighPassBegins);
    if (ferry.crossing != Crossing::lowPass && from < HighPassEnds) {
        const double length = (HighPassEnds - from) / parts;
        // Seconds until the hall reaches HighPass at 152 a second. An undecided ferry waits that
        // long, so the forecast reads the weather that much later.
        const double lead =
            ferry.crossing == Crossing::undecided ? std::max(shipPos.x - HighPass, 0.0) / 152 : 0;
        for (int i = 0; i < parts; ++i) {
            const double ahead = (i + 0.5) * length;
            pressure +=
                sprayGathered(from + ahead, watch + lead + ahead / HighPassSpeed, length / HighPassSpeed);
        }
    }
    // The margin of 0.12 counts a close case as torn: 17.08 is enough with the coil, 1.49 without.
    return pressure >= sailStrength(assumeDonated || ferry.donated) - 0.12;
}

// Hauling does not take the hull below 23: a hull of 40 pays 17, one of 51 or more pays 28, and
// one of 23 or less pays nothing.
int haulingCost(const JourneyState& journey) { return std::clamp(journey.hull - 23, 0, 28); }
