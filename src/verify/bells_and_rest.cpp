// The three bells, from the first at the Rain House until the hall comes home.
#include <ostream>

#include "foundation/maths.h"
#include "foundation/run_log.h"
#include "foundation/shaping.h"
#include "journey/bells.h"
#include "journey/errand.h"
#include "journey/flight.h"
#include "journey/tick.h"
#include "journey/whereabouts.h"
#include "saves/save_text.h"
#include "verify/suites.h"
#include "verify/walker_fixture.h"
#include "vimana/hall.h"
#include "world/layout/low_pass.h"
#include "world/layout/sites.h"

namespace {

constexpr double TicksPerSecond = 38;

// A walker with a bell at hand.
struct Ringer {
    WalkerFixture fixture;
    JourneyState& journey = fixture.journey;
    BellState& bells = fixture.journey.bellState;

    Ringer(int site, bool sideDoor) : fixture(makeWalkerFixture(site, TicksPerSecond, sideDoor)) {
        landAtSite(fixture);
    }
    // journey and bells refer into this object's own fixture; in a copy they would still refer to
    // the first one's.
    Ringer(const Ringer&) = delete;

    void hall(const char* label, double x, double z) { walkFixtureToHallPoint(fixture, x, z, label); }
    void site(const char* label, double x, double z) {
        // Site points are offsets from the site's anchor, along the world's axes.
        walkFixtureToPoint(fixture, fixture.anchor() + Vec3{x, 0, z}, label);
    }
    void ring() { walkerStep(fixture, {.pressedR = true}); }
    void save() { verifySaveRestoresPose(fixture); }
    bool sound() const { return fixture.failedChecks == 0; }
};

// How the wind fared on a crossing to the west.
struct Crossings {
    // Stays false after one failed crossing, whichever flight it was.
    bool sound = true;

    BellState flyCrossingProbe(bool valley, const BellState* front);
};

// Flies west at full thrust with boost, from LowPass or the saddle, until x is beyond end, and
// returns the bell state it arrives with. A null front keeps the bell state of a fresh start.
BellState Crossings::flyCrossingProbe(bool valley, const BellState* front) {
    constexpr Vec3 saddle{-2192, 1181, -491};
    constexpr double saved = -3070, end = -3880;  // x
    JourneyState journey;
    resetJourneyAtStart(journey);
    if (front) journey.bellState = *front;
    hoverAt(journey, valley ? LowPass : saddle, -Pi / 2 - (valley ? 0 : 0.24));

    bool restored = false;
    // At most 950 ticks; a ship held up well short of end then fails the test on shipPos.x below.
    for (int i = 0; i < 25 * TicksPerSecond && journey.shipPos.x > end; ++i) {
        ControlInput ahead{.thrustAxis = 1, .heldShift = true};
        tickJourney(journey, ahead, 1 / TicksPerSecond);
        // Once, on the first tick beyond saved, the journey is replaced by its own save. The rest
        // is flown from that copy, so a value the text loses can show in the result.
        if (restored || journey.shipPos.x >= saved) continue;
        const std::string text = formatJourneySave(journey, 21);
        SavedJourney copy;
        restored = parseJourneySave(text, copy) && formatJourneySave(copy.journey, copy.clock) == text;
        if (!restored) break;
        journey = copy.journey;
    }
    sound = sound && restored && journey.contacts == 0 && !journey.landed && journey.shipPos.x < end + 1 &&
            isValidBellState(journey.bellState);
    runLog() << (valley ? "valley " : "saddle ") << (front ? "front " : "fair ")
             << "wind=" << journey.bellState.wind << " boost=" << boostThrust(journey.bellState)
             << " speed=" << horizontalLength(journey.shipVel) << " contacts=" << journey.contacts
             << std::endl;
    return journey.bellState;
}

// Rings three times: on the ramp, where nothing may change, then at the bell, and there again,
// where the count must stay at 1.
BellState ringFirstBell(VerifyContext& context) {
    Ringer rain(RainHouse, false);
    const BellState& bells = rain.bells;
    actAndSettle(rain.fixture);
    rain.hall("ramp", 0, -17.47);
    rain.ring();
    const bool quiet = bells.bells == 0 && bells.wind == 1;

    rain.site("Rain House", -27.89, 0);
    rain.save();
    const bool atBell = siteIndexAtPlayer(rain.journey) == RainHouse;
    rain.ring();
    rain.save();
    const bool answered = bells.echo == BellEcho::rung;
    rain.ring();
    walkerPause(rain.fixture, 6);
    reportCheck(context,
                rain.sound() && quiet && atBell && answered && bells.bells == 1 && !bells.rested &&
                    smoothstep01(bells.front) > 0.999,
                "first bell on foot only, no repeat, safe opening");
    // Returned as a copy: bells refers into rain, which ends here.
    return bells;
}

struct CrossedWinds {
    BellState low, spent;  // past the storm, and through it
};

// Flies three times, so that a loss of wind can be put down to one cause: over the saddle without
// a front, through the valley with it, and over the saddle with it. The first two must arrive with
// full wind, the last with less than PassWind.
CrossedWinds crossTheStorm(VerifyContext& context, const BellState& rung) {
    Crossings crossings;
    const BellState fair = crossings.flyCrossingProbe(false, nullptr);
    const BellState low = crossings.flyCrossingProbe(true, &rung);
    const BellState spent = crossings.flyCrossingProbe(false, &rung);
    const double thrust = boostThrust(spent);
    reportCheck(context,
                crossings.sound && fair.wind == 1 && low.wind == 1 && spent.bells == 1 &&
                    spent.wind < PassWind && thrust >= 64 && thrust < 110,
                "only the active cloud drains reserve, low bypass and normal thrust retained");
    return {low, spent};
}

// In the hall at Wind Steps.
BellState restBelowDeck(VerifyContext& context, Ringer& wind, const BellState& spent) {
    const JourneyState& journey = wind.journey;
    BellState& bells = wind.bells;
    actAndSettle(wind.fixture);
    wind.hall("stair", LowerStairX, 3.31);
    wind.hall("door", LowerStairX, DoorZ);
    wind.hall("room", 0.02, DoorZ);
    wind.hall("daybed", 0.02, -4.45);
    // Put in after the walk, so that the rest starts from exactly the wind that the crossing left.
    bells = spent;
    wind.save();
    wind.ring();
    walkerPause(wind.fixture, 0.94);
    wind.save();
    const bool resting = walkerAtDaybed(journey) && bells.waiting > 0.89 && bells.airTime > 6;

    wind.hall("interrupt", 0.02, DoorZ);
    wind.save();
    // Walking away must drop the wait to 0 and restore nothing, so the rest below has to run its
    // full length again.
    const bool interrupted = !walkerAtDaybed(journey) && bells.waiting == 0 && bells.bells == 1 &&
                             bells.wind < PassWind && !bells.rested;
    // Away from the daybed the same key must not start a rest.
    wind.ring();
    const bool stays = bells.waiting == 0;

    wind.hall("resume", 0.02, -4.4);
    wind.ring();
    walkerPause(wind.fixture, 4.46);
    wind.save();
    reportCheck(context,
                wind.sound() && resting && interrupted && stays && bells.wind == 1 && bells.rested &&
                    bells.front == 0 && bells.airTime == 96 && bells.echo == BellEcho::windRestored,
                "interruptible shelter rest, cold restore mid-rest and full wind");
    return bells;
}

// Takes the walker from the daybed, where restBelowDeck left it, out to the bell. Failed checks
// from that rest still count in wind.sound().
void ringSecondBell(VerifyContext& context, Ringer& wind, const CrossedWinds& crossed,
                    const BellState& rested) {
    BellState& bells = wind.bells;
    wind.hall("threshold", 0.02, DoorZ);
    wind.hall("gate", -7.4, DoorZ);
    wind.site("walkway", -27, DoorZ);
    wind.site("Wind Steps", -27, 7.9);
    bool answers = siteIndexAtPlayer(wind.journey) == WindSteps;
    // Sets the bell state before each ring, so the four cases do not depend on one another.
    const auto ringWith = [&](const BellState& before, BellEcho echo, int rung) {
        bells = before;
        wind.ring();
        wind.save();
        answers = answers && bells.echo == echo && bells.bells == rung;
    };
    ringWith({}, BellEcho::outOfOrder, 0);
    ringWith(crossed.spent, BellEcho::windTooLow, 1);
    ringWith(rested, BellEcho::rung, 2);
    // Stays last: verifyBellsAndRest hands the two bells that it leaves in wind to ringThirdBell.
    ringWith(crossed.low, BellEcho::rung, 2);
    reportCheck(context, wind.sound() && answers,
                "Wind Steps answers low or rested crossings, refuses out-of-order and spent calls");
}

void ringThirdBell(VerifyContext& context, const BellState& two) {
    Ringer camp(FoldCamp, false);
    BellState& bells = camp.bells;
    bells = two;
    actAndSettle(camp.fixture);
    camp.hall("stern", 0, -17.63);
    camp.site("turn", 17.63, 12.74);
    camp.site("ford", 0, 12.74);
    camp.site("crossing", 0, 37.92);
    camp.save();
    camp.site("island", 0, 61.49);
    camp.ring();
    camp.save();
    // Not home yet at the camp: that takes a journey at the start, built below with the same
    // bells, and a single tick.
    const bool third = bells.bells == 3 && bells.echo == BellEcho::rung && !bells.home;

    JourneyState home;
    resetJourneyAtStart(home);
    home.bellState = bells;
    ControlInput none;
    tickJourney(home, none, 1 / TicksPerSecond);
    reportCheck(context,
                camp.sound() && third && home.bellState.home && home.bellState.echo == BellEcho::cameHome,
                "third answer from beyond the braid, followed by home arrival");
}

}  // namespace

void verifyBellsAndRest(VerifyContext& context) {
    // Each part hands its bell state on: the first bell's goes into the crossings, the spent wind
    // into the rest, and both winds with the rested state to the second bell.
    const CrossedWinds crossed = crossTheStorm(context, ringFirstBell(context));
    Ringer wind(WindSteps, true);
    const BellState rested = restBelowDeck(context, wind, crossed.spent);
    ringSecondBell(context, wind, crossed, rested);
    ringThirdBell(context, wind.bells);
}
