/*
 * Works out the pose of one goose from the time and weather it is given; no pose is kept between
 * calls, so moments can be asked for in any order. flightOf turns the time of day into seconds
 * along the flock's way, counted backwards on the return, and flockRoutePoint turns these into a
 * point. flockBirdPose adds the place in the formation, the wind and the water level near both
 * ends, and takes the heading from restingHeading while the bird rests.
 */
#include "journey/birds.h"

#include <algorithm>
#include <cmath>

#include "foundation/maths.h"
#include "foundation/shaping.h"
#include "journey/tracks.h"
#include "world/layout/channel.h"
#include "world/layout/fall_stream.h"
#include "world/layout/reed_bend.h"
#include "world/layout/river.h"

namespace {

struct Flock {
    double span;         // seconds of a flight
    double out, back;    // seconds of the day when the leader sets off
    double restHeading;  // at either end
};

constexpr Flock Flocks[FlockCount] = {{130, 2.3, 560, -1.32}, {189, 7.3, 493, 1.4451326206513049}};

constexpr double Afloat = 0.081;

double riverSurfaceAt(Vec3 point) { return riverSurfaceHeight(riverCourseAt(point.x), point.z); }

// From the ghat at Reed Bend up the river and over its falls.
std::span<const TrackKey> riverWay() {
    // The height comes from the water at this x and z, so y is filled in last. These statics are
    // worked out on the first call, and the returned span points at them.
    static const auto atLanding = [] {
        Vec3 point = ghatLocalToWorld({-23.6, 0, -24.8});
        point.y = riverSurfaceAt(point) + Afloat;
        return point;
    };
    static const RiverSection upper = riverCourseAt(738);
    static const TrackKey way[] = {
        {0, atLanding()},
        {1.9, ghatLocalToWorld({-22.4, -2.43, -18.8})},
        {4.18, ghatLocalToWorld({-16.7, 2.73, 1})},
        {7.34, ghatLocalToWorld({-18.4, 9.8, 44})},
        {12, {2267, 158, -1397}},
        {17, {2192, 172, -1363}},
        {25, {2050, 218, -1362}},
        {32, {1954, 247, -1283}},
        {43, {1788, 284, -1167}},
        {54, {1613, 327, -1262}},
        {62, {1518, 392, -1361}},
        {74, {1353, 502, -1439}},
        {88, {1180, 629, -1438}},
        {96, {1053, 697, -1434}},
        {105, {916, 726, -1414}},
        {116, {800, 714, -1398}},
        {126, {748, 707, -1402}},
        {130, {738, upper.level + Afloat, upper.centreZ}},
    };
    return way;
}

// From the fall stream's upper reach down to the channel at the Fold Camp.
std::span<const TrackKey> streamWay() {
    static constexpr TrackKey way[] = {
        {0, {-3383, 496.081, -467}}, {3.2, {-3380, 498.8, -484}},  {10, {-3312, 541, -587}},
        {28, {-3243, 632, -907}},    {50, {-3114, 704, -1268}},    {71, {-2708, 733, -1449}},
        {91, {-2334, 777, -1585}},   {112, {-2282, 648, -1983}},   {132, {-2380, 631, -2409}},
        {144, {-2487, 490, -2736}},  {163, {-2563, 305, -3296}},   {179, {-2611, 171, -3742}},
        {184, {-2625, 132, -3866}},  {187, {-2638, 111.3, -3922}}, {189, {-2645, 104.12, -3930}},
    };
    return way;
}

Vec3 flockRoutePoint(int flock, double time) {
    return trackPoint(flock == 0 ? riverWay() : streamWay(), time);
}

double waterBelow(int flock, bool secondHalf, Vec3 point) {
    if (flock == 0) return riverSurfaceAt(point);
    // A starting value that stands if the lookup leaves it alone: 104.04 on the half that ends in
    // the channel, the bird's own height on the other.
    double level = secondHalf ? 104.04 : point.y;
    secondHalf ? channelBandWaterLevel(point, level) : fallStreamWaterLevel(point, level);
    return level;
}

// Where a bird is on its way. Each row of the flock lives a little later.
struct Flight {
    double own;     // the bird's seconds of the day
    bool outbound;  // the next or last flight leads out
    double flown;   // beyond 0 and the flock's span it rests
};

// Before `out` flown is negative; from `back` on it counts down. For flock 0's leader at 600 s it
// is 130 - (600 - 560) = 90: 90 s along the way, flying home.
Flight flightOf(const Flock& flock, int bird, int row, double day) {
    const double own = day - (0.046 * sinExact(7.3 * bird) + 0.181 * row);
    const bool outbound = own < flock.back;
    return {own, outbound, outbound ? own - flock.out : flock.span - (own - flock.back)};
}

// After a flight birds turn to their resting heading, and look about.
double restingHeading(const Flock& flock, const Flight& flight, int bird, double time, double courseHeading,
                      Vec3 way) {
    const auto [own, outbound, flown] = flight;
    const double sinceMidnight = outbound ? own : own - WeatherCycle;
    // Seconds since the landing or until the next start, whichever is less, so the turn to rest is
    // undone again before take-off.
    const double rested = flown > flock.span ? std::min(flown - flock.span, flock.back - own)
                                             : std::min(flock.out - sinceMidnight, std::abs(flown));
    // The base can change here unseen: 3 s before midnight flock 0 still has 5.3 s to go, more
    // than 2.18, so the resting heading has full weight.
    const bool nearMidnight = !outbound && sinceMidnight > -3;  // the next flight leads out again
    const double base = nearMidnight ? atan2Exact(way.x, way.z) : courseHeading;
    const double wobble =
        0.51 * sinExact(1.91 * bird + 0.317 * time) + 0.26 * sinExact(0.66 * bird + 0.113 * time);
    return base + (std::remainder(flock.restHeading - base, 2 * Pi) + wobble) * smoothstep01(rested / 2.18);
}

}  // namespace

BirdPose flockBirdPose(int flock, int bird, double time, const WeatherSample& weather) {
    const double span = Flocks[flock].span, day = std::fmod(time, WeatherCycle);
    // Birds 1 and 2 make row 1, 3 and 4 row 2, 5 and 6 row 3; the odd ones get side -1.
    const int row = (bird + 1) / 2, side = bird == 0 ? 0 : bird % 2 ? -1 : 1;
    const Flight flight = flightOf(Flocks[flock], bird, row, day);
    const double t = std::clamp(flight.flown, 0.0, span);

    BirdPose pose;
    // Lift starts at 0.42 s, flight only at 1.42; at the far end flight is gone at span - 1.92,
    // lift at span - 0.268. `run` fills the gap between them.
    pose.flight = ramp(t, 1.42, 2.67) * ramp(t, span - 1.92, -3.99);
    pose.lift = ramp(t, 0.42, 1.47) * ramp(t, span - 0.268, -2.242);
    pose.rest = (1 - pose.flight) * weather.night;
    pose.run = (1 - pose.flight) * pose.lift;

    const Vec3 onWay = flockRoutePoint(flock, t);
    // Keeps both samples, 0.41 either side, within the way, so there is a direction even when t is
    // held at 0 or at the span.
    const double middle = std::clamp(t, 0.52, span - 0.52);
    const Vec3 way = flockRoutePoint(flock, middle + 0.41) - flockRoutePoint(flock, middle - 0.41);
    const Vec3 ahead = Vec3{way.x, 0, way.z} * (1 / std::max(horizontalLength(way), 1e-6));
    const double sway = 0.23 * sinExact(0.988 * time + 7.07 * bird) + 2.31 * row * side;
    const double along = (1.13 * sinExact(0.321 * time + 17.02 * bird) - 0.63 * row) * (1 - pose.flight);
    pose.position = onWay + sway * (0.23 * pose.flight + 0.77) * rightOf(ahead) + along * ahead;

    const Vec3 wind = windAt(weather, onWay);
    // Five seconds after landing the course flips to the way home. By then the resting heading has
    // full weight, so the flip does not show.
    const bool restsFarAway = flight.outbound && span + Flocks[flock].out + 5 < flight.own;
    const Vec3 course = (flight.outbound && !restsFarAway ? 1 : -1) * way - 0.691 * pose.flight * wind;
    pose.heading = atan2Exact(course.x, course.z);
    if (flight.flown < 0 || flight.flown > span)
        pose.heading = restingHeading(Flocks[flock], flight, bird, time, pose.heading, way);
    pose.pitch = std::clamp(atan2Exact(course.y, horizontalLength(course)), -0.447, 0.519) * pose.flight;

    double& height = pose.position.y;
    // Brings the bird down to the water at both ends and stops it dipping below. The first ramp is
    // complete at 2.67 s, before flight reaches 1 at 4.09 s, so leaving this branch makes no jump.
    if (pose.flight < 1) {
        const double floating =
            waterBelow(flock, t >= span / 2, pose.position) + 0.084 + 0.014 * sinExact(4.21 * time + bird);
        height = floating +
                 (std::max(height, floating) - floating) * ramp(t, 0.63, 2.04) * ramp(t, span - 0.41, -0.8);
    }
    height += (0.27 * sinExact(0.92 * bird + 1.77 * day) + 0.213 * sway + 0.051 * wind.y) * pose.flight;

    pose.wingPhase = 2 * Pi * (3.676 + 0.023 * sinExact(2.11 * bird)) * time + 0.479 * bird;
    const double gliding =
        ramp(pose.pitch, 0.132, -0.244) * ramp(sinExact(0.264 * bird + 0.598 * day), 0.29, 0.53);
    pose.flap = (0.761 + 0.24 * ramp(pose.pitch, -0.113, 0.543)) * (1 - 0.9 * gliding);
    return pose;
}
