// One short journey, played by a script: aboard, up, down, ashore and back, over the valley and onto a
// summit.
#include <cmath>
#include <ostream>

#include "foundation/run_log.h"
#include "journey/whereabouts.h"
#include "verify/scripted_walks.h"
#include "verify/suites.h"
#include "vimana/hall.h"
#include "world/layout/start_anchor.h"

namespace {

constexpr ControlInput Rise{.liftAxis = 1}, Sink{.liftAxis = -1};

// The stages share one journey and each begins where the one before left it, so their order
// matters: liftAndLand needs the player already seated by walkAboard, and each later stage needs
// the pilot back aboard.
struct ScriptedJourney {
    VerifyContext& context;
    JourneyState journey{};
    int sunk = 0;  // ticks after which the player was below a surface

    // Adds to one count over the whole script. Only ticks run through here are watched; walks by
    // leaveHall and boardHall keep to their own limits.
    void run(const ControlInput& held, int ticks) { runScriptedTicks(journey, held, ticks, sunk); }
    void check(bool passed, const char* title) { reportCheck(context, passed, title); }

    void walkAboard();
    void liftAndLand();
    void flyLow();
    void landOnSummit();
};

void ScriptedJourney::walkAboard() {
    // Holding forward for 745 ticks, about 12.4 seconds, must carry the player from the shore to
    // the seat with no steering.
    run({.thrustAxis = 1}, 745);
    const Vec3 local = toVimanaLocal(journey);
    const double walked = horizontalLength(journey.playerPos - startAnchor.player);
    const bool gangway = journey.landed && journey.support.gangway;
    runLog() << "gangway " << gangway << " station=" << local.z << " cross=" << local.x << " rise=" << local.y
             << " walked=" << walked << std::endl;
    // Standing on the dais means feet 0.102 above the main deck, within 5 mm, and at most 3 cm off
    // the middle.
    const bool onDais = std::abs(local.y - MainDeck - 0.102) < 0.005 && std::abs(local.x) < 0.03;
    check(gangway && atHelmSeat(journey) && onDais && walked > 36,
          "continuous walk up the stern stair to the raised helm");
    check(pressUseAndSettle(journey) && journey.aboard, "walk from shore and take the helm");
}

// Breaks off a descent after 40 ticks and climbs again, then sinks long enough to land. The way
// out and back uses the stern stair, side 0.
void ScriptedJourney::liftAndLand() {
    run(Rise, 64);
    run(Sink, 40);
    run(Rise, 112);
    check(!journey.landed && vimanaHeightAboveGround(journey) > 34, "abort");
    run(Sink, 380);
    check(journey.landed, "retry");
    check(leaveHall(journey, 0), "step out and walk down to the bank");
    check(boardHall(journey, 0), "reboard from shore");
}

void ScriptedJourney::flyLow() {
    run(Rise, 13);
    run({.thrustAxis = 1, .heldShift = true}, 485);
    run(Rise, 240);
    check(vimanaHeightAboveGround(journey) > 40, "low pass and climb");
}

void ScriptedJourney::landOnSummit() {
    constexpr Vec3 topRock{136, 1680, 512};
    // Puts the hall 31 m above the rock, which leaves 330 ticks, or 5.5 seconds, to come down.
    hoverAt(journey, topRock + 31 * WorldUp, journey.heading);
    run(Sink, 330);
    check(journey.landed && std::abs(journey.shipPos.y - topRock.y) < 0.001, "top rock touchdown");

    // The way out depends on how the hall came to rest: the stern stair if it has ground,
    // otherwise the port door (-1) or the opposite one (1).
    const int side = journey.support.gangway ? 0 : journey.support.port ? -1 : 1;
    check(leaveHall(journey, side), "walk on summit");
    check(boardHall(journey, side), "reboard at summit");
}

}  // namespace

void verifyScriptedJourney(VerifyContext& context) {
    ScriptedJourney script{context};
    resetJourneyAtStart(script.journey);
    script.walkAboard();
    script.liftAndLand();
    script.flyLow();
    script.landOnSummit();
    // Comes last because the count covers every stage.
    script.check(script.sunk == 0, "zero collision failures");
}
