/*
 * Steers the flying hall through one substep: controls, wind and seam add up to a target velocity,
 * and the hall's own velocity eases towards it before moveHall carries it along and deals with
 * what it meets. The turn comes first because thrust follows the new heading, and the clearance
 * measured at the start sets the limits for climb, sink, bank and wind. What lasts is kept in
 * JourneyState; FlightStep and Speeds live for one substep. A landed hall leaves early and stays
 * put until it is asked to rise.
 */
#include "journey/flight.h"

#include <algorithm>
#include <cmath>

#include "foundation/maths.h"
#include "foundation/shaping.h"
#include "journey/flight_step.h"
#include "journey/hull_contacts.h"
#include "journey/rules.h"
#include "world/weather/seam.h"
#include "world/weather/weather.h"

namespace {

// How the hall handles. Speeds in m/s, as full controls ask for them; turns in rad/s.
struct Handling {
    double ahead, aheadByBells;  // what the bells' wind adds
    double aside;
    double up, upHigh, down, downHigh;  // what high air adds
    double turn, turnLost;              // on the spot, and what a fast hall loses of it
};

// How fast it comes to the speed asked for: rates a second.
struct Response {
    double horizontal, level, rising, sinking;
};

// clang-format off
//                           ahead  + bells  aside  up  + high  down + high  turn   lost
constexpr Handling Cruising {64,    0,       23,    32,   0,    40,    0,    1.81,  0.631};
constexpr Handling Boosting {82,    75,      23,    72,   96,   73,    94,   1.81,  0.631};  // Shift
constexpr Handling Steady   {7.65,  0,       5.87,  5.2,  0,    4.63,  0,    0.683, 0};      // C

//                           horizontal  level  rising  sinking
constexpr Response Easy     {1.58,       3.15,  1.84,   2.48};
constexpr Response Firm     {3.43,       3.89,  3.89,   3.89};  // C
constexpr Response Braking  {5.21,       5.21,  5.21,   5.21};  // F
// clang-format on

constexpr double LowClimb = 6.85;       // m/s, close above the ground
constexpr double SteepestBank = 0.743;  // radians
constexpr double TopSpeed = 185;        // m/s, wind and seam included

double speedAhead(const Handling& handling, const BellState& bells) {
    return handling.ahead + handling.aheadByBells * ramp(bells.wind, 0.05, 0.54);
}

// How much of the way to its target a value goes in h seconds at a rate a second.
double approach(double rate, double h) { return 1 - expExact(-rate * h); }

Vec3 limitLength(Vec3 v, double longest) {
    const double length = vectorLength(v);
    return length > longest ? v * (longest / length) : v;
}

struct Speeds {
    // Refers to one of the constant tables above, which outlive speedLimits; a reference to a
    // local there would dangle.
    const Handling& handling;
    bool steady;         // C held
    double climb, sink;  // limits of the controls, m/s
    double fall;         // no faster, whatever the controls
};

Speeds speedLimits(const JourneyState& journey, const FlightStep& step) {
    const double c = step.clearance, altitude = journey.shipPos.y;
    const bool sound = journey.hull >= BoostHull && !journey.bandage;
    // C outranks Shift, and Shift counts only for a sound hull.
    const bool steady = step.input.heldC, boosting = sound && step.input.heldShift;
    const Handling& handling = steady ? Steady : boosting ? Boosting : Cruising;
    Speeds speeds{handling, steady};

    // Needs height above the ground as well as altitude, so a hall skimming a high plateau gains
    // nothing. Boosting in full high air climbs at 72 + 96 = 168 m/s.
    const double high = smoothStep(2400, 4440, altitude) * smoothStep(320, 1210, c);
    const double top = handling.up + handling.upHigh * high;
    speeds.climb = steady ? top : LowClimb + ramp(c, 0.25, 6.15) * (top - LowClimb);
    // Grows like the speed that a braking distance allows: about 2.9 m/s at 1 m and 12.5 at 10 m.
    // The 0.145 leaves 0.38 m/s at zero clearance; without it the limit would reach zero 6 mm up.
    speeds.fall = std::sqrt((29.7 - 22.1 * expExact(-c / 22)) * std::max(c - 0.006, 0.0) + 0.145);
    const double dive = handling.down + handling.downHigh * high;
    speeds.sink = std::min({dive, std::sqrt(20.5 * c) + 0.821, speeds.fall});
    return speeds;
}

// Turns towards the helm's aim and rolls into the turn, unless that runs the hull into a building.
void turnAndBank(JourneyState& journey, const FlightStep& step) {
    const double speed = horizontalLength(journey.shipVel), c = step.clearance, h = step.h;
    // Shift makes no difference here: a boosted hall turns by the Cruising row.
    const Handling& handling = step.input.heldC ? Steady : Cruising;
    const double rate = handling.turn - handling.turnLost * ramp(speed, 63, 94);
    // The remainder picks the shorter way round: from heading 3.0 to yaw -3.0 it gives +0.28, not
    // -6. The clamp below keeps the turn from overshooting the aim.
    const double error = std::remainder(journey.yaw - journey.heading, 2 * Pi);
    const double turn = std::clamp(error, -rate * h, rate * h);
    const double heading = std::remainder(journey.heading + turn, 2 * Pi);

    double demand = std::clamp(0.594 * turn / std::max(h, 1e-6) + 0.217 * step.input.strafeAxis,
                               -SteepestBank, SteepestBank);
    demand *= ramp(speed, 2.7, 25.3) * ramp(c, 0.31, 3.55);
    // Less room below allows less bank: 0.2 radians at 1 m, the full angle from about 3.6 m. It
    // bounds the bank already held too, so a sinking hall is levelled.
    const double limit = std::clamp((c - 0.077) / 4.72, 0.0, SteepestBank);
    const double bank = std::clamp(journey.bank + approach(4.71, h) * (demand - journey.bank), -limit, limit);

    // Heading and bank are taken or refused together, as only the pair was tested.
    if (hullCollides(journey.shipPos, heading, bank)) return;
    journey.heading = heading;
    journey.bank = bank;
}

Vec3 controlledVelocity(const JourneyState& journey, const ControlInput& input, const Speeds& speeds) {
    const Handling& handling = speeds.handling;
    const double thrust = speedAhead(handling, journey.bellState);
    const Vec3 ahead = directionFromYaw(journey.heading);
    // The axis carries the sign, so sink and climb are both positive.
    const double lift = input.liftAxis * (input.liftAxis < 0 ? speeds.sink : speeds.climb);
    return thrust * input.thrustAxis * ahead + handling.aside * input.strafeAxis * rightOf(ahead) +
           lift * WorldUp;
}

Vec3 windDrift(const JourneyState& journey, const FlightStep& step, const Speeds& speeds) {
    const double c = step.clearance;
    Vec3 wind = windAt(sampleWeatherSchedule(journey.watch), journey.shipPos);
    double exposure = (0.28 + 0.72 * ramp(c, 73, 394)) * ramp(c, 1.61, 40.39);
    if (speeds.steady) exposure *= 0.19 * ramp(c, 64, 54);
    // Caps an updraught below the sink speed, so that full down control still brings the hall
    // down.
    if (step.input.liftAxis < 0) wind.y = std::min(wind.y, 0.71 * speeds.sink);
    return exposure * wind;
}

// The seam draws the hall in and round itself.
Vec3 seamDrift(const SeamSample& seam, double watch, bool steady) {
    const double round = 13 + 3 * sinExact(0.57 * watch), along = 3.44 * sinExact(1.22 * watch);
    const Vec3 pull = seam.pull * (round * cross(seamAxis, seam.seamDirection) + 27 * seam.seamDirection +
                                   along * seamAxis);
    return steady ? 0.62 * pull : pull;
}

struct Rates {
    double horizontal, vertical;
};

Rates responseRates(const JourneyState& journey, const FlightStep& step, const Speeds& speeds) {
    const double lift = step.input.liftAxis;
    // F outranks C. Whichever row applies, a rise asked for during a fall near the ground pulls
    // the vertical rate towards 4.53, unless F is held.
    const Response& response = step.input.heldF ? Braking : speeds.steady ? Firm : Easy;
    Rates rates{response.horizontal, lift < 0   ? response.sinking
                                     : lift > 0 ? response.rising
                                                : response.level};
    if (lift > 0 && journey.shipVel.y < 0 && !step.input.heldF)  // catching a fall close above the ground
        rates.vertical += smoothStep(0, -3.4, journey.shipVel.y) * smoothStep(41, 6, step.clearance) *
                          (4.53 - rates.vertical);
    return rates;
}

void easeVelocity(JourneyState& journey, const FlightStep& step, const Speeds& speeds, Vec3 target) {
    const Rates rates = responseRates(journey, step, speeds);
    // The exponential share makes the result independent of how time is cut into substeps. At the
    // Easy rate of 1.58, a second closes about 79% of the gap.
    const double horizontal = approach(rates.horizontal, step.h);
    Vec3& v = journey.shipVel;
    v.x += (target.x - v.x) * horizontal;
    v.z += (target.z - v.z) * horizontal;
    v.y += (target.y - v.y) * approach(rates.vertical, step.h);
    // Comes after the easing, so it also holds back a fall that wind or seam has caused.
    v.y = std::max(v.y, -speeds.fall);
    v = limitLength(v, TopSpeed + 1);
    // Easing alone would never quite reach zero.
    if (vectorLength(v) < 0.003 && target == Vec3{}) v = {};
}

}  // namespace

double boostThrust(const BellState& bells) { return speedAhead(Boosting, bells); }

void stepFlight(JourneyState& journey, const ControlInput& input, double h) {
    // Tested before the plain landed case, because here the player does ask to rise.
    if (journey.landed && journey.emergency && input.liftAxis > 0)
        return showNote(journey, Note::repairBeforeFlight, 4);
    if (journey.landed && input.liftAxis <= 0) {
        journey.shipVel = {};
        journey.bank = 0;
        return;
    }
    // Never negative, since speedLimits takes a square root of it.
    const double clearance = std::max(vimanaHeightAboveGround(journey), 0.0);
    // Keeps the pose from before the turn, so that moveHall can go back to it when the turned hull
    // does not fit.
    const FlightStep step{input, h, clearance, journey.heading, journey.bank};
    journey.landed = false;
    // Nearer the ground the support is kept, because moveHall still uses it to settle the hall and
    // pose its hull.
    if (clearance > 1.52) journey.support = {};
    turnAndBank(journey, step);

    const Speeds speeds = speedLimits(journey, step);
    Vec3 target = controlledVelocity(journey, input, speeds) + windDrift(journey, step, speeds);
    if (const SeamSample seam = sampleSeamProximity(journey.shipPos); seam.pull > 0) {
        target += seamDrift(seam, journey.watch, speeds.steady);
        if (seam.tear > 0.037) {
            hardContact(journey, 0.057 * vectorLength(journey.shipVel) + 16 * seam.tear + 9,
                        Note::seamTearsHull);
            if (journey.emergencyTimer > 0) return;
        }
    }
    // F replaces the whole target, wind and seam drift included, so braking holds the hall against
    // both.
    target = input.heldF ? Vec3{} : limitLength(target, TopSpeed);
    easeVelocity(journey, step, speeds, target);
    moveHall(journey, step);
}
