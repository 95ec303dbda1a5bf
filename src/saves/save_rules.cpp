/*
 * Decides whether a journey read from a save may go on, by testing its numbers, its story and its
 * places against each other and against the ground. canResume runs the tests in a fixed order and
 * stops at the first that fails; the later ones count on ranges that the earlier ones have
 * established. Only the walker's test, which comes last, changes the journey: it can open the hall
 * or move the walker to a free spot. Whatever it changes matters only if the whole journey passes.
 */
#include "saves/save_rules.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <initializer_list>

#include "journey/bells.h"
#include "journey/errand.h"
#include "journey/hull_contacts.h"
#include "journey/lamp.h"
#include "journey/landing.h"
#include "journey/rain_wheel.h"
#include "journey/rules.h"
#include "journey/walker.h"
#include "journey/whereabouts.h"
#include "vimana/hall.h"
#include "world/layout/sites.h"
#include "world/places/walkable.h"
#include "world/weather/weather.h"

namespace {

constexpr double HalfTurn = 3.15, SteepestView = 1.4;  // radians, with some play

// Both are false for what is not a number.
bool within(double value, double low, double high) { return low <= value && value <= high; }
bool withinBoth(double value, double limit) { return std::abs(value) <= limit; }

// Comes before the tests of place, which measure from these positions. A component that is
// infinite or not a number gives a length that within refuses.
bool validateVectors(const JourneyState& journey) {
    for (const Vec3 v : {journey.playerPos, journey.shipPos, journey.shipVel})
        if (!within(vectorLength(v), 0, 1e13)) return false;
    return true;
}

bool validateSaveNumbers(const JourneyState& j) {
    constexpr double most = 1'000'000'000;
    // These counts are unsigned, so only the upper end needs a test.
    for (const std::uint32_t count : {j.rests, j.falls, j.tows, j.repairs})
        if (count > most) return false;
    // Each range is written as what must hold, so a value that is not a number fails it. The
    // reader turns any number into a Note, and the last comparison refuses those beyond tooSteep.
    return within(j.watch, 0, LatestClock) && within(j.hull, 0, 100) && within(j.homePlace, 0, 3) &&
           within(j.actionCount, 0, most) && within(j.stepPhase, 0, 7) && within(j.strideWeight, 0, 1.001) &&
           within(j.actionCue, 0, 1) && within(j.shake, 0, 3) && withinBoth(j.savedPitch, SteepestView) &&
           withinBoth(j.savedOrbit, HalfTurn) && j.restProgress >= 0 && j.restProgress < 4.01 &&
           within(j.restLength, 0, WeatherCycle) && within(j.ashLoad, 0, 1) && within(j.shutters, 0, 1) &&
           within(j.outsideViewFade, 0, 1) && within(j.damageCooldown, 0, 5) && within(j.fallValueA, 0, 5) &&
           vectorLength(j.fallVelocity) < 10 && std::abs(j.fallValueB) < 100 &&
           within(j.emergencyTimer, 0, 4) && within(j.heldTime, 0, 1e9) &&
           std::abs(j.fallStartHeight) < 1e9 && within(j.noteSeconds, 0, 20) && j.note <= Note::tooSteep;
}

bool validatePose(const JourneyState& j) {
    const VimanaSupport& support = j.support;
    for (const double foot : {support.sternFoot, support.portFoot, support.starboardFoot})
        if (!withinBoth(foot, 1)) return false;
    // The yaw may have gathered up to 64.5 turns either way, while heading and orbit must lie
    // within half a turn. The found flag has to agree with the three supports: it is set exactly
    // when at least one of them is.
    return withinBoth(j.yaw, 129 * Pi) && withinBoth(j.pitch, SteepestView) && withinBoth(j.bank, 0.75) &&
           withinBoth(j.heading, HalfTurn) && withinBoth(j.orbit, HalfTurn) &&
           withinBoth(support.tiltX, 0.16) && withinBoth(support.tiltZ, 0.16) &&
           withinBoth(support.height, 0.28) && within(j.contactCooldown, 0, 0.54) &&
           support.found == (support.gangway || support.port || support.starboard);
}

// The stages of the errand are compared by their order, so a value put in between others changes
// what these tests cover.
bool validateSavedFerry(const JourneyState& journey) {
    const FerryState& ferry = journey.ferry;
    const Errand mission = ferry.mission;
    const double strength = sailStrength(ferry.donated);
    if (mission < Errand::unmet || mission > Errand::done || ferry.crossing > Crossing::highPass ||
        ferry.message > ErrandMessage::haulingByHand)
        return false;
    // The sail's strength, which depends on donated, is the ceiling for the pressure. lastWatch
    // may run ahead of the journey's clock by 0.001, mooredAt not at all.
    if (!(ferry.messageSeconds >= 0 && ferry.messageSeconds < 10) || !within(ferry.sinceWaiting, 0, 1e12) ||
        !within(ferry.screenPull, 0, 1) || !within(ferry.pressure, 0, strength) ||
        !within(ferry.ferryTime, 0, Berthed) || !within(ferry.lastWatch, 0, journey.watch + 0.001) ||
        !within(ferry.mooredAt, 0, journey.watch))
        return false;

    if (mission <= Errand::channelRuns && (ferry.donated || ferry.diverted)) return false;
    if (mission <= Errand::ready &&
        (ferry.crossing != Crossing::undecided || ferry.pressure != 0 || ferry.ferryTime != 0))
        return false;
    if (mission <= Errand::pulling && ferry.sinceWaiting != 0) return false;
    // Exact comparison works here because a number is saved with enough digits to come back with
    // the same bits.
    if (mission >= Errand::channelRuns && ferry.screenPull != 1) return false;

    const bool woundCoil = journey.coilDay >= 0;
    // What was given away or paid cannot also be carried or stored, unless coilDay tells of a
    // newly wound coil. In the same way, donated and coilPaid together are refused with coilDay -1
    // and allowed with coilDay 3, if the rest fits.
    if ((ferry.donated || ferry.coilPaid) && !woundCoil && (journey.spare || journey.stored)) return false;
    if (ferry.coilPaid && (!ferry.diverted || (ferry.donated && !woundCoil) || mission < Errand::hauledIn))
        return false;

    // Both sides must agree: a mooring time above 0 belongs to a finished errand and to no other
    // stage.
    if ((ferry.mooredAt > 0) != (mission == Errand::done)) return false;
    // Together with the ceiling above, this means that a diverted ferry has a pressure of exactly
    // strength.
    if (ferry.diverted && (ferry.pressure < strength || mission < Errand::crossing)) return false;
    if ((mission == Errand::adrift || mission == Errand::hauledIn) &&
        (!ferry.diverted || ferry.ferryTime < CatchLine))
        return false;
    return (ferry.ferryTime == Berthed) == (mission >= Errand::arrived);
}

// Oyla's lamp waits for the ferry; kindled, it may have been answered.
bool validateLamp(const JourneyState& j) {
    if (j.lamp > LampStage::burning || (j.lamp != LampStage::atPost && j.ferry.mission != Errand::done))
        return false;
    // An unlit lamp has neither time. For a burning one the times must follow each other: moored
    // at 500 with the clock at 900, a lamp kindled at 600 passes and one at 450 does not. A
    // replyTime of 0 stands for no reply.
    if (j.lamp != LampStage::burning) return j.kindled == 0 && j.replyTime == 0;
    return j.kindled > 0 && within(j.kindled, j.ferry.mooredAt, j.watch) &&
           (j.replyTime == 0 || within(j.replyTime, j.kindled, j.watch));
}

// A coilDay of -1 means that none was wound; a day later than the journey's own clock is refused.
// The wheel may be turned away from 0 only while winding.
bool validateRainWheel(const JourneyState& j) {
    if (!within(j.coilDay, -1, coilDayAt(j.watch)) || !withinBoth(j.wheelAngle, TwoTurns)) return false;
    if (!j.winding) return j.wheelAngle == 0;
    return !j.aboard && j.place == WalkZone::outside && withinRainWheelReach(j.playerPos, WireReach) &&
           drumIsFull(j) && !j.spare && !j.stored;
}

// What goes on at one place only has its player there.
bool validateActions(const JourneyState& j) {
    if (!within(j.brace, 0, 1) || (j.brace > 0 && !walkerAtDoorBrace(j))) return false;
    if (j.ferry.mission == Errand::pulling &&
        (j.aboard || j.place != WalkZone::outside || !isNear(j.playerPos, ropeSpot, 8)))
        return false;
    if (j.restProgress > 0 && !(j.shut && walkerAtDaybedNotCorner(j))) return false;
    return j.bellState.waiting == 0 || walkerAtDaybed(j);
}

// The hall stands on the ground as the ground is now: exits, tilt and all.
bool standsAsSaved(const JourneyState& journey) {
    // Works out the support anew from position and heading and compares it with the saved one. The
    // limit holds for the sum of three differences, so three of 0.000004 already fail. This is why
    // changed ground under a landed hall makes its save unreadable.
    const VimanaSupport &saved = journey.support,
                        now = hallGroundSupport(journey.shipPos, journey.heading).support;
    const auto apart = [](double a, double b) { return std::abs(a - b); };
    return within(vimanaHeightAboveGround(journey), -0.008, 0.008) && now.found && saved.found &&
           saved.gangway == now.gangway && saved.port == now.port && saved.starboard == now.starboard &&
           apart(saved.sternFoot, now.sternFoot) + apart(saved.portFoot, now.portFoot) +
                   apart(saved.starboardFoot, now.starboardFoot) <=
               1e-5 &&
           apart(saved.tiltX, now.tiltX) + apart(saved.tiltZ, now.tiltZ) + apart(saved.height, now.height) <=
               1e-5 &&
           !hullCollides(journey.shipPos, journey.heading, 0);
}

bool validateHall(const JourneyState& j) {
    const double speed = vectorLength(j.shipVel);
    // This and the next tests name what is wrong, which a value that is not a number would slip
    // past; validateVectors and validatePose have refused those before.
    if (speed > 190 || vimanaHeightAboveGround(j) < -0.006) return false;
    if (j.emergency && (!j.landed || j.hull >= HoldHull || j.hold)) return false;
    // A hold in the air means standing still and level, without support and at the clearance
    // height, with 0.001 of play.
    if (j.hold && (speed > 1e-5 || j.landed || std::abs(j.bank) > 1e-5 || j.support.found ||
                   vimanaHeightAboveGround(j) < HoldClearance - 0.001 || !canHoldHere(j)))
        return false;
    if (j.landed && (speed > 0.001 || !standsAsSaved(j))) return false;
    // Aboard, the player's position has to be that of the ship.
    if (j.aboard) return vectorLength(j.playerPos - j.shipPos) <= 0.002;
    return j.landed || (j.hold && j.place != WalkZone::outside);  // nobody is left behind
}

bool stepClear(JourneyState& journey, bool& stepped) {
    // Winding and pulling tie the walker to a place, so no spot is looked for then. The same
    // answer goes to the caller's test and, through stepped, to the message shown after loading.
    stepped = !journey.winding && journey.ferry.mission != Errand::pulling && findFreeStandingSpot(journey);
    return stepped;
}

// In older versions neither the wheels nor closed side stairs were in a walker's way.
bool standsWhereWheelsOrStairsAre(const JourneyState& journey) {
    const Vec3 local = toVimanaLocal(journey);
    VimanaSupport support = vimanaSupportForWalker(journey);
    // Clears the side stairs in this copy only: the last test then asks whether the spot would be
    // free if they were not there.
    if (support.shuttered) support.port = support.starboard = false;
    if (insideVimanaFootprint(local)) return false;
    return pointInWheelCylinder(local, 0.28, 1.87) ||
           (support.shuttered && inHullWalkRegion(WalkZone::outside, local, support));
}

// The wheel engine and the grate of the Rain House could be walked into at first.
bool standsInChannelWorks(Vec3 feet) {
    return std::ranges::any_of(std::array{stageSpotA1, stageSpotA2}, [&](Vec3 place) {
        // A box around each spot, 3.4 by 1 by 1.4 in size: feet 1.6 away in x and 0.6 in z are
        // inside, with 0.8 in z they are not.
        const Vec3 away = feet - place;
        return std::abs(away.x) < 1.7 && std::abs(away.y) < 0.5 && std::abs(away.z) < 0.7;
    });
}

bool validateWalker(JourneyState& journey, int version, bool& stepped) {
    const bool outside = journey.place == WalkZone::outside;
    const Vec3 local = toVimanaLocal(journey);
    const bool inSideDoorway =
        journey.place == WalkZone::portStair || journey.place == WalkZone::starboardStair ||
        (journey.place == WalkZone::lowerRoom && std::abs(local.x) > LowerRoomHalfWidth);
    // This and the next mend come before the region tests below, which work out the support from
    // the journey as it is by then.
    if (version < WithSolidHall && !journey.shut && inSideDoorway) journey.shutters = 0;
    if (outside && !canBoard(vimanaSupportForWalker(journey))) {  // older falls could end before closed doors
        journey.shut = false;
        journey.shutters = 0;
    }

    const Vec3 feet = journey.playerPos;
    if (!within(feet.y - supportHeightUnderPlayer(journey, feet), -0.008, 0.008)) return false;
    // Off walkable ground the only way on is out of the channel works, and only if a free spot is
    // found. This holds for saves of every version.
    if (outside && !isWalkable(feet, version < WithHeadroom))
        return stepped = standsInChannelWorks(feet) && findFreeStandingSpot(journey);
    if (outside && inWater(feet)) return false;

    const bool nearHall = !outside || horizontalLength(feet - journey.shipPos) < 20;
    if (nearHall && !inHullWalkRegion(journey.place, local, vimanaSupportForWalker(journey))) {
        // Only a walker outside, in a save from before WithSolidHall, may be moved away from the
        // wheels or stairs; all others are refused.
        if (version >= WithSolidHall || !outside || !standsWhereWheelsOrStairsAre(journey)) return false;
        if (!stepClear(journey, stepped)) return false;
    }
    // Asks for playerPos again and not for feet, since the step above may have moved the walker.
    return version >= WithHeadroom || !outside || headClearance(journey.playerPos) ||
           stepClear(journey, stepped);
}

}  // namespace

bool canResume(JourneyState& journey, int version, bool& stepped) {
    // Set first, so that an early refusal does not leave an old value behind.
    stepped = false;
    if (helpless(journey) || (journey.spare && journey.stored)) return false;
    if (journey.place > WalkZone::lookout || (journey.aboard && journey.place != WalkZone::outside))
        return false;
    if (!validateVectors(journey) || !validateSaveNumbers(journey) || !validatePose(journey)) return false;
    if (!within(journey.stageOverride, -1, ReedBend) || !isValidBellState(journey.bellState)) return false;
    if (!validateSavedFerry(journey) || !validateLamp(journey) || !validateRainWheel(journey)) return false;
    if (!validateActions(journey) || !validateHall(journey)) return false;
    // Someone aboard has no footing to test; validateHall has already tied their position to the
    // ship.
    return journey.aboard || validateWalker(journey, version, stepped);
}
