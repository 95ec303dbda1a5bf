/*
 * Walks a player through a whole visit to a site by feeding control inputs to the journey's own
 * tick. The hall lands, the player leaves it, goes to the bell and back, boards, and lifts off.
 * All movement passes through walkerStep, which also checks the footing and records the largest
 * jumps. The fixture holds the journey and the findings; after a first failure the walks do
 * nothing, so the first label names the cause. At several places the journey is saved, loaded and
 * continued from the loaded copy.
 */
#include "verify/walker_fixture.h"

#include <algorithm>
#include <cmath>

#include "camera/view_pose.h"
#include "foundation/maths.h"
#include "journey/tick.h"
#include "journey/whereabouts.h"
#include "saves/save_text.h"
#include "vimana/hall.h"
#include "world/layout/sites.h"
#include "world/places/walkable.h"
#include "world/surface/water_distance.h"

namespace {

bool isBelowDeck(const JourneyState& journey) {
    return !journey.aboard && journey.place == WalkZone::lowerRoom;
}

// One walk of the site's route. Hall places are hall-local, the others lie that far from the site's anchor.
struct SiteRoute {
    // The order of these members matters: journey, bySide and foot are initialised from the ones
    // above them. The journey is a reference into the fixture, so it still shows the current state
    // after a loaded journey has been assigned there.
    WalkerFixture& fixture;
    const JourneyState& journey = fixture.journey;
    bool bySide = fixture.doorSide != 0;
    double foot = bySide ? DoorZ : -17.63;  // of the stair, along the hall

    void hall(const char* label, double x, double z) { walkFixtureToHallPoint(fixture, x, z, label); }
    void site(const char* label, double x, double z) {
        walkFixtureToPoint(fixture, fixture.anchor() + Vec3{x, 0, z}, label);
    }
    void check(bool passed, const char* label) { noteWalkerCheck(fixture, passed, label); }

    void leaveHall();
    void walkToBell();
    void walkBack();
    void board();
    void liftOff();
};

// The side route goes down through the hatch and rests at the divan before it takes the door; the
// other goes straight out at the stern.
void SiteRoute::leaveHall() {
    if (bySide) {
        hall("hatch", LowerStairX, 3.3);
        hall("to door", LowerStairX, DoorZ);
        check(isBelowDeck(journey), "below");
        hall("common room", 0.03, DoorZ);
        hall("divan", 0.03, -4.41);
        check(walkerAtDaybed(journey), "rest");
        verifySaveRestoresPose(fixture);
        hall("door recess", 0.03, DoorZ);
        hall("gate exit", 7.4 * fixture.doorSide, DoorZ);
    } else {
        hall("stern exit", 0, foot);
    }
    check(journey.aboard || journey.place == WalkZone::outside, "on ground");
    verifySaveRestoresPose(fixture);
}

void SiteRoute::walkToBell() {
    if (fixture.site == RainHouse) site("rain hall", -27.88, 0);
    if (fixture.site == WindSteps) {
        // The first leg lines up with the stair that was used, so the walk starts clear of the
        // hall.
        site(bySide ? "wind ramp" : "wind stairs", -27, foot);
        site("gallery", -27, 7.88);
    }
    if (fixture.site == FoldCamp) {
        site(bySide ? "crossing turn" : "workshop turn", -foot, 12.74);
        site("bridge toe", 0, 12.74);
        site("midstream", 0, 37.92);
        const Vec3 feet = journey.playerPos;
        // At midstream the feet must be over water and on a built surface at once, or the bridge
        // has not been tested.
        check(isOnAuthoredWalkSurface(feet) && waterSignedDistance(feet) < 0, "bridge");
        verifySaveRestoresPose(fixture);
        site("lodge", 0, 61.49);
    }
    const Vec3 bell = fixture.anchor() + SiteAnchorTable[fixture.site].bellOffset;
    check(horizontalLength(bell - journey.playerPos) < 1.66, "pull");
    verifySaveRestoresPose(fixture);
}

// The other sites need no turns here, as board finds the way from the bell.
void SiteRoute::walkBack() {
    if (fixture.site == WindSteps) {
        site("wind reveal", -27, 26.1);
        site("elbow", -27, foot);
    }
    if (fixture.site == FoldCamp) {
        site("bar", -1, 66.32);
        site("exit onto island", -1, 71.72);
        site("return from island", -1, 64.2);
        site("crossing entry", 0, 53.37);
        site("crossing return", 0, 12.74);
        site("turn toward boat", -foot, 12.74);
    }
}

// Must end at the helm seat, because the next press of E is meant to take the controls.
void SiteRoute::board() {
    if (bySide) {
        hall("apron", 7.4 * fixture.doorSide, DoorZ);
        hall("entry by side", LowerStairX, DoorZ);
        check(isBelowDeck(journey), "refuge");
        hall("up to deck", LowerStairX, 3.31);
        hall("pilot seat", 0, 3.31);
    } else {
        if (fixture.site != RainHouse) hall("stern lineup", 0, foot);
        hall("entry by stern", 0, 3.33);
    }
    check(atHelmSeat(journey), "helm return");
}

void SiteRoute::liftOff() {
    const auto high = [&] { return vimanaHeightAboveGround(journey) >= 18; };
    // Stops at 18 m, or after 4 seconds of journey time: 240 steps at 60 ticks a second.
    for (int i = 0; i < 4 / fixture.tickLength && !high(); ++i) walkerStep(fixture, {.liftAxis = 1});
    check(high() && !journey.landed && journey.contacts == 0, "climb");
}

}  // namespace

// The rate must be above zero, as the tick length is its inverse. Below 55 ticks a second the
// fixture counts as coarse, which widens the tolerance and lets it hold shift on long stretches.
WalkerFixture makeWalkerFixture(int site, double ticksPerSecond, bool sideDoor) {
    WalkerFixture fixture;
    fixture.tickLength = 1 / ticksPerSecond;
    fixture.site = site;
    if (sideDoor) fixture.doorSide = site == WindSteps ? -1 : 1;
    fixture.coarse = ticksPerSecond < 55;
    return fixture;
}

void noteWalkerCheck(WalkerFixture& fixture, bool passed, const std::string& label) {
    // The counter is only touched on a failure, and the label is kept only while it was still
    // zero.
    if (!passed && fixture.failedChecks++ == 0) fixture.firstFault = label;
}

// Advances the journey by one tick and judges the move. Steps that begin or end in the pilot's
// seat are not measured, since the flight and the change of seat are no walking.
void walkerStep(WalkerFixture& fixture, ControlInput input) {
    JourneyState& journey = fixture.journey;
    const bool wasSeated = journey.aboard;
    const Vec3 from = journey.playerPos, eye = computeViewPose(journey).eye;
    tickJourney(journey, input, fixture.tickLength);
    ++fixture.stepCount;
    if (journey.aboard || wasSeated) return;

    const Vec3 feet = journey.playerPos;
    fixture.maxCameraMove = std::max(fixture.maxCameraMove, vectorLength(computeViewPose(journey).eye - eye));
    fixture.maxStepRise = std::max(fixture.maxStepRise, std::abs(feet.y - from.y));
    // During a transfer the feet may be off the floor, but the jump of camera and feet above has
    // already been recorded.
    if (journey.transfer.kind != 0) return;
    noteWalkerCheck(fixture, std::abs(feet.y - supportHeightUnderPlayer(journey, feet)) < 0.01, "support");
    if (journey.place != WalkZone::outside) return;
    noteWalkerCheck(fixture, isWalkable(feet), "solid");
    // Over water only a built surface may carry the feet; such steps are counted.
    if (waterSignedDistance(feet) >= 0) return;
    noteWalkerCheck(fixture, isOnAuthoredWalkSurface(feet), "river contact");
    ++fixture.wetSteps;
}

void walkerPause(WalkerFixture& fixture, double seconds) {
    // A part of a tick is rounded up: 1.3 seconds at 24 ticks a second are 31.2, so 32 steps.
    for (int i = 0; i < seconds / fixture.tickLength; ++i) walkerStep(fixture, {});
}

void actAndSettle(WalkerFixture& fixture) {
    // The key is held for one step only, and the pause then gives the transfer time to finish.
    walkerStep(fixture, {.pressedE = true});
    walkerPause(fixture, 1.3);
}

void walkFixtureToPoint(WalkerFixture& fixture, Vec3 target, const std::string& label) {
    if (fixture.failedChecks > 0) return;
    const JourneyState& journey = fixture.journey;
    const double tolerance = fixture.coarse ? 0.187 : 0.094;
    const auto distance = [&] { return horizontalLength(target - journey.playerPos); };
    // Allows 0.58 seconds per metre and 2.1 more. For 10 m that is 7.9 seconds, or 474 steps at 60
    // ticks a second; a walker who circles the target thus ends as a failure.
    const int steps = static_cast<int>((distance() * 0.58 + 2.1) / fixture.tickLength);
    for (int i = 0; i < steps && distance() > tolerance; ++i) {
        const Vec3 from = journey.playerPos, way = target - from;
        const bool far = distance() >= 0.4;
        // Close to the target the thrust shrinks with the distance left, against overshooting. At
        // 20 ticks a second it drops below 1 within 0.24 m, and at 0.2 m it is 0.83. The yaw is a
        // difference, taken the shorter way round.
        walkerStep(fixture, {.thrustAxis = far ? 1 : std::min(distance() / (4.8 * fixture.tickLength), 1.0),
                             .lookYaw = std::remainder(atan2Exact(way.x, way.z) - journey.yaw, 2 * Pi),
                             .heldShift = far && fixture.coarse});
        // Hardly any movement means that something blocks the way, so the remaining steps are
        // saved and the distance decides.
        if (horizontalLength(journey.playerPos - from) < 1e-4) break;
    }
    noteWalkerCheck(fixture, distance() <= tolerance, label);
}

// The target is turned into a world place once, before the walk, so the hall must stand still
// meanwhile.
void walkFixtureToHallPoint(WalkerFixture& fixture, double x, double z, const std::string& label) {
    const JourneyState& journey = fixture.journey;
    walkFixtureToPoint(fixture, hallToWorld(journey, vimanaPoseFrame(journey), {x, 0, z}), label);
}

// The loaded journey replaces the running one, so whatever a save loses can still show up later in
// the walk. The text must parse before the other terms read the result.
void verifySaveRestoresPose(WalkerFixture& fixture) {
    constexpr double clock = 134.21;
    const JourneyState& journey = fixture.journey;
    SavedJourney saved;
    const bool restored = parseJourneySave(formatJourneySave(journey, clock), saved) &&
                          std::abs(saved.clock - clock) < 1e-6 &&
                          vectorLength(saved.journey.playerPos - journey.playerPos) < 1e-4 &&
                          saved.journey.place == journey.place && saved.journey.aboard == journey.aboard;
    noteWalkerCheck(fixture, restored, "save");
    // With a failure on record the running journey is kept, and no restore is counted.
    if (fixture.failedChecks > 0) return;
    fixture.journey = saved.journey;
    ++fixture.restores;
}

void landAtSite(WalkerFixture& fixture) {
    JourneyState& journey = fixture.journey;
    resetJourneyAtStart(journey);
    // Hovering comes after the reset, which would otherwise put the hall back at the start.
    hoverAt(journey, fixture.anchor() + 5 * WorldUp, SiteAnchorTable[fixture.site].yaw);
    journey.pilot = true;
    journey.pitch = -0.087;
    for (int i = 0; i < 12 / fixture.tickLength && !journey.landed; ++i)
        walkerStep(fixture, {.liftAxis = -1});

    const VimanaSupport& support = journey.support;
    noteWalkerCheck(fixture, journey.landed && support.found && journey.contacts == 0, "landing");
    // All doors must be usable at every site, including those that this route does not take.
    noteWalkerCheck(fixture, support.gangway && support.starboard && support.port, "doors");
}

// The order is fixed: land, leave the seat, walk out and back, take the seat, lift off. The
// returns keep a failed walk from acting on a place it never reached.
void walkSiteRoute(WalkerFixture& fixture) {
    const JourneyState& journey = fixture.journey;
    SiteRoute route{fixture};
    const auto failed = [&] { return fixture.failedChecks > 0; };

    landAtSite(fixture);
    if (failed()) return;
    actAndSettle(fixture);
    route.check(journey.place == WalkZone::deck, "helm");
    route.leaveHall();
    route.walkToBell();
    if (failed()) return;
    route.walkBack();
    route.board();
    if (failed()) return;

    actAndSettle(fixture);
    route.check(journey.aboard && journey.landed, "reboard");
    verifySaveRestoresPose(fixture);
    route.liftOff();
    // The maxima cover every measured step of the visit, so they are judged last.
    route.check(fixture.maxStepRise < 0.427 && fixture.maxCameraMove < 0.58, "continuous steps");
}
