/*
 * Advances the bells, the storm wind and the rest by one time step, and checks whether a stored
 * state obeys the same rules. After the first bell a storm gathers and wears the wind down in
 * flight; resting at the daybed restores it, which the second bell may need. A change to the step
 * therefore usually needs the matching change in the check.
 */
#include "journey/bells.h"

#include <algorithm>

#include "foundation/seed.h"
#include "foundation/shaping.h"
#include "journey/rules.h"
#include "world/layout/sites.h"
#include "world/weather/weather.h"

namespace {

void reply(BellState& bells, BellEcho echo, double seconds) {
    bells.echo = echo;
    bells.echoSeconds = seconds;
}

void ring(BellState& bells, int site) {
    // The count of bells rung is also the number of the next site: with one rung, site 0 is
    // already done, site 1 is due and site 2 is too early.
    if (site < bells.bells) return reply(bells, BellEcho::alreadyRung, 2.4);
    if (site > bells.bells) return reply(bells, BellEcho::outOfOrder, 3);
    if (site == WindSteps && bells.wind < PassWind) return reply(bells, BellEcho::windTooLow, 4);
    ++bells.bells;
    if (bells.bells == 3) bells.wind = 1;
    reply(bells, BellEcho::rung, 5.2);
}

// The storm passes while the player sleeps. Interrupted and taken up again, the rest adds only what is
// missing of its time.
void rest(BellState& bells, double h) {
    bells.waiting += h;
    // Halfway, at 2.16 seconds, progress is 0.5: half the air time is gained and the front is at
    // most 0.5.
    const double progress = smoothstep01(bells.waiting / PassRest);
    bells.airTime = std::max(bells.airTime, RestGains * progress);
    bells.front = std::min(bells.front, 1 - progress);
    if (bells.waiting < PassRest) return;
    bells.rested = true;
    // Exact values, because isValidBellState compares them with ==.
    bells.airTime = RestGains;
    bells.waiting = 0;
    bells.wind = 1;
    bells.front = 0;
    reply(bells, BellEcho::windRestored, 4.6);
}

}  // namespace

void stepBells(BellState& bells, const BellMoment& moment, double h) {
    // Asked anew each time, since ringing a bell can change the answer within the step.
    const auto stormGathers = [&] { return bells.bells == 1 && !bells.rested; };
    // Counted down before anything can reply, so a new echo keeps its full time.
    bells.echoSeconds = std::max(bells.echoSeconds - h, 0.0);
    if (bells.echoSeconds == 0) bells.echo = BellEcho::none;
    // In a full storm the wind falls from 1 to PassWind in about 4.2 seconds.
    if (stormGathers() && moment.flyingFromSeat)
        bells.wind = std::max(0.0, bells.wind - stormShelfIntensity(bells.front, moment.shipPos) * 0.128 * h);
    if (!moment.atDaybed) bells.waiting = 0;
    if (moment.pressedR && moment.bellSite >= 0) ring(bells, moment.bellSite);

    // One press starts the rest and the waiting time carries it on. The return keeps the front
    // from growing in the same step.
    if (moment.atDaybed && stormGathers() && (moment.pressedR || bells.waiting > 0)) return rest(bells, h);
    // Gathers in about 5.5 seconds and clears in about 4.
    bells.front = std::clamp(bells.front + (stormGathers() ? 0.183 : -0.246) * h, 0.0, 1.0);
    if (bells.bells == 3 && !bells.home && moment.landedNearStart) {
        bells.home = true;
        reply(bells, BellEcho::cameHome, 5.2);
    }
}

bool isValidBellState(const BellState& bells) {
    // NaN fails both comparisons and is refused.
    const auto within = [](double value, double low, double high) { return value >= low && value <= high; };
    const bool authored = isAuthoredWorld();
    if (!within(bells.bells, 0, 3) || bells.echo > BellEcho::cameHome) return false;
    if (!within(bells.wind, 0, 1) || !within(bells.front, 0, 1)) return false;
    if (!(bells.waiting >= 0 && bells.waiting < PassRest) || !within(bells.airTime, 0, RestGains))
        return false;
    // Just above the longest reply, 5.2 seconds.
    if (!within(bells.echoSeconds, 0, 5.3)) return false;

    if (bells.home && !(bells.bells == 3 && authored)) return false;
    if (bells.bells > 0 && !authored) return false;
    if (bells.bells == 0 &&
        (bells.rested || bells.front != 0 || bells.waiting != 0 || bells.airTime != 0 || bells.wind != 1))
        return false;
    if (bells.waiting > 0 && !(bells.bells == 1 && !bells.rested)) return false;
    if (bells.rested && !(bells.wind == 1 && bells.front == 0 && bells.airTime == RestGains)) return false;
    // The second bell demanded this wind, and after it nothing lowers the wind.
    return bells.bells < 2 || bells.wind >= PassWind;
}
