#include "journey/tick.h"

#include <algorithm>
#include <cmath>

#include "foundation/maths.h"
#include "foundation/seed.h"
#include "foundation/shaping.h"
#include "journey/bells.h"
#include "journey/boats.h"
#include "journey/destination.h"
#include "journey/errand.h"
#include "journey/flight.h"
#include "journey/helm_seat.h"
#include "journey/lamp.h"
#include "journey/landing.h"
#include "journey/lower_room.h"
#include "journey/rain_wheel.h"
#include "journey/shown_weights.h"
#include "journey/view_aims.h"
#include "journey/walker.h"
#include "journey/whereabouts.h"
#include "world/layout/start_anchor.h"
#include "world/weather/weather.h"

namespace {

void countDown(double& seconds, double h) { seconds = std::max(seconds - h, 0.0); }

// How strongly the hall is being steered and flown: the moving parts of the helm follow it.
void followControls(JourneyState& journey, const ControlInput& input, double turned, double h) {
    const double rate = std::clamp(std::remainder(turned, 2 * Pi) / std::max(1.68 * h, 1e-6), -1.0, 1.0);
    journey.turnRate += (rate - journey.turnRate) * (1 - expExact(-28 * h));
    journey.turnRateSlow += (journey.turnRate - journey.turnRateSlow) * (1 - expExact(-5.8 * h));

    const bool flown = journey.aboard && !journey.hold && journey.transfer.kind == 0 && !journey.glass;
    const bool active = flown && (input.thrustAxis != 0 || input.strafeAxis != 0 || input.liftAxis != 0 ||
                                  input.heldF || input.turnAxis != 0 || input.lookYaw != 0);
    journey.controlActivity += (active - journey.controlActivity) * (1 - expExact(-(active ? 13 : 6) * h));
}

void clearPresses(ControlInput& input) {
    input.pressedE = input.pressedG = input.pressedR = input.pressedJ = input.pressedT = false;
    input.pressedN = input.pressedK = input.pressedV = input.pressedI = input.pressedB = false;
}

// The glass follows a passing boat from the ground, or the ferry from the air.
bool looksThroughGlass(const JourneyState& journey, const ControlInput& input) {
    if (!input.heldL || !journey.aboard || helpless(journey) || journey.emergency) return false;
    if (journey.landed)
        return journey.ferry.mission == Errand::done && moverNearPoint(journey.shipPos, journey.watch) >= 0;
    return journey.ferry.mission == Errand::crossing && vimanaHeightAboveGround(journey) > 32;
}

// After a fall the held keys count again once they have been let go.
void latchMovement(JourneyState& journey, ControlInput& input) {
    if (!journey.moveLatch) return;
    journey.moveLatch = input.thrustAxis != 0 || input.strafeAxis != 0;
    input.thrustAxis = input.strafeAxis = 0;
}

void switchView(JourneyState& journey) {
    bool& view = journey.aboard ? journey.pilot : journey.outsideView;
    view = !view;
}

void stepErrand(JourneyState& journey, ControlInput& input, double h) {
    FerryState& ferry = journey.ferry;
    const double elapsed = std::max(journey.watch - ferry.lastWatch, h);
    ferry.lastWatch = journey.watch;
    if (ferry.messageSeconds > 0) {
        countDown(ferry.messageSeconds, h);
        if (ferry.messageSeconds == 0) ferry.message = ErrandMessage::none;
    }
    if (ferry.mission >= Errand::channelRuns) ferry.sinceWaiting += elapsed;

    if (!journey.aboard && journey.transfer.kind == 0 && journey.place == WalkZone::outside) {
        errandWalkerStep(journey, input);
    } else if (ferry.mission == Errand::pulling) {  // the rope was let go
        ferry.mission = Errand::asked;
        ferry.screenPull = 0;
        showMessage(ferry, ErrandMessage::grateSlidBack, 4);
    }
    errandWorldStep(journey, std::min(elapsed, 69.0));
}

// A rest at the daybed moves the journey's clock on.
void stepBellsAndRest(JourneyState& journey, const ControlInput& input, double h) {
    BellState& bells = journey.bellState;
    const double airTime = bells.airTime;
    const bool rested = bells.rested;
    stepBells(bells,
              {.shipPos = journey.shipPos,
               .pressedR = input.pressedR,
               .flyingFromSeat = journey.aboard && !journey.landed && !journey.hold,
               .atDaybed = walkerAtDaybed(journey),
               .bellSite = input.pressedR ? siteIndexAtPlayer(journey) : -1,
               .landedNearStart = journey.landed && vectorLength(journey.shipPos - startAnchor.ship) < 35},
              h);
    journey.watch += bells.airTime - airTime;
    if (bells.rested && !rested) ++journey.rests;
}

void lookUpOrDown(JourneyState& journey, const ControlInput& input) {
    journey.pitch = std::clamp(journey.pitch + input.lookPitch, -1.39, 1.29);
}

// G centres the view.
void lookFromSeat(JourneyState& journey, const ControlInput& input, double turn) {
    journey.orbit = input.pressedG ? 0 : std::remainder(journey.orbit + turn, 2 * Pi);
    if (input.pressedG) journey.pitch = SeatedPitch;
    lookUpOrDown(journey, input);
}

// The hall hangs still; only the view turns.
void stepHold(JourneyState& journey, const ControlInput& input, double h) {
    const double turn = 1.14 * h * std::clamp(input.turnAxis, -1.0, 1.0);
    lookFromSeat(journey, input, turn + input.seatTurn + input.lookYaw);
    if (input.pressedE) {
        countAction(journey);
        journey.noteSeconds = 0;
        leaveHelmSeat(journey);
        advanceSeatTransfer(journey, h);
    } else if ((input.liftAxis != 0 || input.thrustAxis != 0 || input.strafeAxis != 0) &&
               journey.noteSeconds < 0.65) {
        showNote(journey, Note::holdKeepsHallStill, 2);
    }
}

void assistBerthing(JourneyState& journey, ControlInput& input, double h) {
    const bool asked = journey.aboard && !journey.landed && input.heldC && input.liftAxis < 0;
    if (!asked) {
        journey.berthAssist = false;
        return;
    }
    const BerthApproach berth =
        berthApproachTarget(journey.shipPos, journey.heading, input.heldShift || journey.berthAssist);
    journey.berthAssist =
        berthApproachAssist(berth, input, journey.shipVel, journey.yaw, h) && berth.reversed;
}

double keyboardTurnRate(const JourneyState& journey, const ControlInput& input) {
    if (!journey.aboard) return 1.7;
    if (input.heldC) return 0.541;
    return 1.129 - 0.356 * ramp(horizontalLength(journey.shipVel), 48, 105);
}

void turnView(JourneyState& journey, const ControlInput& input, double h) {
    if (journey.aboard)
        lookFromSeat(journey, input, input.seatTurn);
    else
        lookUpOrDown(journey, input);
    journey.yaw +=
        h * keyboardTurnRate(journey, input) * std::clamp(input.turnAxis, -1.0, 1.0) + input.lookYaw;
    if (std::abs(journey.yaw) > 128 * Pi) journey.yaw = std::remainder(journey.yaw, 2 * Pi);
}

void sitOrStand(JourneyState& journey) {
    const bool mayTakeSeat = atHelmSeat(journey);
    if (!mayTakeSeat && !(journey.aboard && journey.landed))
        return showNote(journey, journey.aboard ? Note::cannotLeaveHelm : Note::tooFarFromSeat, 3.3);
    countAction(journey);
    journey.noteSeconds = 0;
    if (mayTakeSeat)
        takeHelmSeat(journey);
    else
        leaveHelmSeat(journey);
}

void walk(JourneyState& journey, const ControlInput& input, double h) {
    const Vec3 before = journey.playerPos;
    stepWalker(journey, input, h);
    const double distance = horizontalLength(journey.playerPos - before);
    journey.strideWeight = std::min(journey.strideWeight + 0.064 * distance, 1.0);
    journey.stepPhase = std::fmod(3.86 * distance + journey.stepPhase, 2 * Pi);
    if (journey.winding) windRainWheel(journey, before);
    if (journey.restProgress != 0 && !walkerAtDaybedNotCorner(journey))
        journey.restLength = journey.restProgress = 0;
    if (journey.bellState.waiting != 0 && !walkerAtDaybed(journey)) journey.bellState.waiting = 0;
}

}  // namespace

void tickJourney(JourneyState& journey, ControlInput& input, double dt) {
    const int steps = std::clamp(static_cast<int>(std::ceil(60 * dt - 1e-8)), 1, 5);
    const double h = dt / steps;
    input.lookYaw /= steps;
    input.lookPitch /= steps;
    input.seatTurn /= steps;
    for (int i = 0; i < steps; ++i) {
        const double yaw = journey.yaw;
        stepJourney(journey, input, h);
        followControls(journey, input, journey.yaw - yaw, h);
        clearPresses(input);
    }
}

void stepJourney(JourneyState& journey, ControlInput input, double h) {
    countDown(journey.blockedStepTimer, h);
    countDown(journey.contactCooldown, h);
    advanceWorldClock(journey, h);
    journey.glass = looksThroughGlass(journey, input);
    if (journey.emergencyTimer > 0) {
        countDown(journey.emergencyTimer, h);
        if (journey.emergencyTimer == 0) towHome(journey);
        return;
    }
    if (journey.drop) return stepWalkerFall(journey, h);

    const auto changingSeat = [&] { return journey.transfer.kind != 0; };
    latchMovement(journey, input);
    if (input.pressedV && !changingSeat()) switchView(journey);
    chooseDestination(journey, input);
    if (input.pressedJ) holdCommand(journey);
    if (!changingSeat()) lowerRoomActions(journey, input, h);
    useLamp(journey, input);
    useRainWheel(journey, input);
    if (isAuthoredWorld()) {
        stepErrand(journey, input, h);
        stepBellsAndRest(journey, input, h);
    }
    if (!changingSeat()) {
        aimView(journey, input);
        if (journey.aboard && journey.hold) return stepHold(journey, input, h);
        assistBerthing(journey, input, h);
        turnView(journey, input, h);
        if (input.pressedE) sitOrStand(journey);
        if (!changingSeat()) return journey.aboard ? stepFlight(journey, input, h) : walk(journey, input, h);
    }
    advanceSeatTransfer(journey, h);
}

void advanceWorldClock(JourneyState& journey, double h) {
    journey.watch += h;
    const WeatherSample weather = sampleWeatherSchedule(journey.watch);
    const double shelter = shelterFactor(journey), ash = weather.ash, rain = weather.rain;
    const double below = belowWeather(journey.playerPos.y);
    countDown(journey.actionCue, h);
    countDown(journey.shake, h);
    countDown(journey.noteSeconds, h);
    const double settling = 0.012 * (1 - rain) * ash * (1 - shelter) * below - 0.044 * shelter -
                            0.048 * rain * below - 0.008 * (1 - below * ash);
    journey.ashLoad = std::clamp(journey.ashLoad + h * settling, 0.0, 1.0);
    countDown(journey.damageCooldown, h);

    const bool outsideView = journey.outsideView && journey.transfer.kind == 0 && !journey.aboard;
    journey.shutters = std::clamp(journey.shutters + (journey.shut ? 1.48 : -1.48) * h, 0.0, 1.0);
    journey.outsideViewFade = std::clamp(journey.outsideViewFade + (outsideView ? 3.3 : -3.3) * h, 0.0, 1.0);
    journey.strideWeight *= expExact(-7 * h);
    if (journey.hold) journey.heldTime += h;
}
