/*
 * Places the two couriers and the ferry on keyed tracks as functions of time. For a courier,
 * tripAt finds the trip, stormProgress reshapes its elapsed seconds if a storm holds it, and
 * moverTimetablePosition reads the track there and has turnAlongTrack set heading and bank;
 * scheduledMoverPose adds the climb over a point to avoid. Seconds of the trip and seconds of the
 * track run opposite ways on a reversed trip, so they must not be mixed. The ferry's progress
 * comes from its caller, and its tracks are joined by time.
 */
#include "journey/boats.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "foundation/maths.h"
#include "foundation/shaping.h"
#include "journey/errand.h"
#include "journey/tracks.h"
#include "world/layout/errand_spots.h"
#include "world/layout/reed_bend.h"
#include "world/layout/sites.h"
#include "world/weather/weather.h"

namespace {

struct Departure {
    double time;  // seconds of the day
    bool reversed;
};

struct BoatLine {
    int startPlace, endPlace;
    double span;  // seconds of a trip
    double berthHeading;
    double firstHeadingTime;        // the track is too short before it to tell a heading
    double turnsFrom, turnsFreely;  // seconds along the track: from the berth's heading to its own
    // Must be in ascending order, with room for a trip before the next departure. Boat 0's trips
    // at 183 and 486 both leave the start place, which joins up only if a storm turns the first
    // one back.
    std::array<Departure, 7> departures;
};

// clang-format off
constexpr BoatLine BoatLines[] = {
    {ReedBend, RainHouse, 58, -Pi / 2, 2.74, 2.47, 5.36,
     {{{25, false}, {97, true}, {183, false}, {486, false}, {550, true}, {612, false}, {675, true}}}},
    {WindSteps, FoldCamp, 52, Pi / 2, 0.31, 0.23, 3.24,
     {{{57, true}, {134, false}, {201, true}, {479, true}, {547, false}, {622, true}, {708, false}}}},
};
// clang-format on

Vec3 overGhat(double x, double y, double z) { return ghatLocalToWorld({x, y, z}); }

std::span<const TrackKey> boatTrack(int boat) {
    static const Vec3 reedBend = mooringPoint(ReedBend), rainHouse = mooringPoint(RainHouse);
    static const Vec3 windSteps = mooringPoint(WindSteps), foldCamp = mooringPoint(FoldCamp);
    static const TrackKey first[] = {
        {0, reedBend},
        {2.6, reedBend + 6.52 * WorldUp},
        {5.8, overGhat(-39, 14.76, 10)},
        {10, overGhat(-2, 19.4, 16)},
        {13.1, overGhat(17, 42, 42)},
        {16.7, overGhat(9, 165, 158)},
        {21.4, {1794, 480, -1154}},
        {30.9, {620, 824, -842}},
        {38, {-328, 1197, -491}},
        {45.2, {-1242, 1453, -244}},
        {49, rainHouse + Vec3{46, 72, 9}},
        {53.5, rainHouse + Vec3{1.2, 13.1, 0.1}},
        {58, rainHouse},
    };
    static const TrackKey second[] = {
        {0, windSteps},
        {3.6, windSteps + Vec3{1, 19, 0.2}},
        {8.2, {-4842, 814, -1277}},
        {15, {-4349, 708, -1883}},
        {24, {-3840, 846, -2594}},
        {30, {-3435, 859, -3105}},
        {36, {-3039, 495, -3513}},
        {42, {-2719, 213, -3884}},
        {46, foldCamp + Vec3{2.4, 21.6, 1}},
        {52, foldCamp},
    };
    if (boat == 0) return first;
    return second;
}

double vesselTrackHeading(int boat, double sign, double time) {
    const BoatLine& line = BoatLines[boat];
    const double t = std::clamp(time, line.firstHeadingTime, line.span - 0.256);
    const Vec3 way = vesselTrackPoint(boat, t + 1.225) - vesselTrackPoint(boat, t - 1.225);
    return atan2Exact(sign * way.x, sign * way.z);
}

// The last trip that has begun.
struct Trip {
    double day;  // seconds; a trip of yesterday goes on past midnight
    double elapsed;
    bool reversed;
    bool storm;  // holds it up and turns it back
};

Trip tripAt(const BoatLine& line, double time) {
    double day = std::fmod(time, WeatherCycle);
    std::size_t trip = line.departures.size() - 1;
    // Before the first departure yesterday's last trip still counts, and the added day keeps
    // elapsed positive. Otherwise the search walks back from the last trip: at 560 s boat 0 skips
    // 675 and 612 and stops at 550, with elapsed 10.
    if (day < line.departures[0].time)
        day += WeatherCycle;
    else
        while (day < line.departures[trip].time) --trip;
    const auto [departed, reversed] = line.departures[trip];
    // Sampled at one fixed moment of the trip, 25 + 0.47 * 58 = 52.26 s for boat 0's first, so the
    // answer cannot change while the boat is on its way.
    const bool storm = sampleWeatherSchedule(departed + 0.47 * line.span).storm > 0.24;
    return {day, day - departed, reversed, storm};
}

constexpr double StormHold = 18.6, HoldSeconds = 10;  // how far a boat gets in a storm, and how long it waits

struct Progress {
    double seconds;  // along the track, in the direction of the trip
    TripPhase phase;
};

Progress stormProgress(double elapsed) {
    double seconds = elapsed;
    TripPhase phase = UnderWay;
    if (elapsed >= StormHold) {
        phase = HoldingInStorm;
        seconds = StormHold;
    }
    if (elapsed >= StormHold + HoldSeconds) {
        phase = TurnedBack;
        // This is 47.2 - elapsed, so the boat is back at its berth 47.2 s after it left.
        seconds = StormHold + (StormHold + HoldSeconds) - elapsed;
    }
    // The curve joins plain travel 3 s before the hold at the same speed and ends at a standstill.
    // With elapsed 17.1, w is 0.5 and seconds become 18.6 - 1.125 = 17.475. After the hold it
    // gives a gentle start in the same way.
    if (const double left = StormHold - seconds; left >= 0 && left < 3) {  // slows down to the hold
        const double w = left / 3;
        seconds = StormHold - (2 - w) * 3 * w * w;
    }
    return {std::max(seconds, 0.0), phase};
}

TripPhase finalPhase(TripPhase phase, double seconds, double span) {
    if (seconds <= 0 || seconds >= span) return Moored;
    if (phase == UnderWay) return seconds < 6.5 ? Leaving : seconds > span - 10 ? Arriving : UnderWay;
    if (phase == TurnedBack && seconds < 8) return Arriving;
    return phase;
}

// Near its ends the track is too steep to point anywhere: there the boat turns to the berth's heading.
// `free`: 0 at a berth, 1 away from it.
void turnAlongTrack(BoatPose& pose, const Trip& trip, double free) {
    const BoatLine& line = BoatLines[pose.boat];
    const double t = pose.tripTime, sign = trip.reversed ? -1 : 1;
    // The half turn runs from 20.6 to 27.6 s, within the hold from 18.6 to 28.6, so the boat
    // travels back bow first.
    const double stormTurn = trip.storm ? Pi * ramp(trip.elapsed, 20.6, 7) : 0;
    const auto headingAt = [&](double trackTime) { return vesselTrackHeading(pose.boat, sign, trackTime); };
    pose.heading = headingAt(t) + stormTurn;
    pose.bank = std::clamp(
        0.497 * std::remainder(headingAt(t + 0.4 * sign) - headingAt(t - 0.4 * sign), 2 * Pi), -0.32, 0.32);
    pose.bank *= free;
    if (free == 1) return;
    // The turn goes by way of this fixed heading, whose remainder settles to which side the boat
    // turns. One remainder taken straight to the changing heading could flip sides as that heading
    // passes the point opposite the berth's.
    const double leaving = headingAt(t < line.span / 2 ? 3.41 : line.span - 2.12) + stormTurn;
    pose.heading = line.berthHeading + free * (std::remainder(leaving - line.berthHeading, 2 * Pi) +
                                               std::remainder(pose.heading - leaving, 2 * Pi));
}

}  // namespace

Vec3 vesselTrackPoint(int boat, double time) { return trackPoint(boatTrack(boat), time); }

BoatPose moverTimetablePosition(int boat, double time) {
    const BoatLine& line = BoatLines[boat];
    const Trip trip = tripAt(line, time);
    const Progress progress = trip.storm ? stormProgress(trip.elapsed) : Progress{trip.elapsed, UnderWay};
    const double seconds = std::clamp(progress.seconds, 0.0, line.span);

    BoatPose pose;
    pose.boat = boat;
    pose.tripPhase = finalPhase(progress.phase, seconds, line.span);
    pose.tripTime = trip.reversed ? line.span - seconds : seconds;
    pose.position = vesselTrackPoint(boat, pose.tripTime);
    pose.fromPlace = line.startPlace;
    pose.toPlace = line.endPlace;
    // The two reasons to swap cancel out: a reversed trip that is turned back heads for the end
    // place again. The change comes halfway through the hold, at 23.6 s.
    if (trip.reversed != (trip.storm && trip.elapsed >= StormHold + HoldSeconds / 2))
        std::swap(pose.fromPlace, pose.toPlace);

    // Uses track time, so an end of the track behaves alike for boats leaving and arriving. It
    // also fades out the wind and the bobbing, so the boat meets its berth exactly.
    const double free = ramp(pose.tripTime, line.turnsFrom, line.turnsFreely - line.turnsFrom) *
                        ramp(pose.tripTime, line.span - 0.38, -3.14);
    turnAlongTrack(pose, trip, free);
    if (trip.storm) pose.bank *= ramp(seconds, StormHold, -3);
    if (pose.tripPhase != Moored) {
        const Vec3 wind = windAt(sampleWeatherSchedule(trip.day), pose.position);
        // trip.day runs on past midnight, so the bobbing does not jump there.
        pose.position += free * (0.374 * wind + 0.21 * sinExact(2.4 * trip.day) * WorldUp);
    }
    return pose;
}

BoatPose scheduledMoverPose(int boat, double time, Vec3 avoid) {
    BoatPose pose = moverTimetablePosition(boat, time);
    if (pose.tripPhase == Moored) return pose;
    const double away = smoothstep01(pose.tripTime / 3.4);
    const double toGo = ramp(pose.tripTime, BoatLines[boat].span, -4);
    // Measured before the climb is added. The climb is full within 17 m and gone beyond 68, and
    // `away` and `toGo` bring it to nothing at both berths.
    const double distance = vectorLength(pose.position - avoid - 3.6 * WorldUp);
    pose.position.y += 17.6 * away * toGo * ramp(distance, 68, -51);
    return pose;
}

int moverNearPoint(Vec3 point, double time) {
    for (int boat = 0; boat < 2; ++boat) {
        const BoatPose pose = scheduledMoverPose(boat, time, point);
        const Vec3 d = pose.position - point;
        if (pose.tripPhase != Moored && dot(d, d) < 264 * 264) return boat;
    }
    return -1;
}

double courierScheduleWindow(int place, double time) {
    const double now = std::fmod(time, WeatherCycle);
    double nearest = WeatherCycle;
    for (const BoatLine& line : BoatLines)
        for (const Departure& call : line.departures) {
            // A departure counts at the place it leaves, which is the end place when reversed;
            // arrivals do not count. At 100 s Reed Bend's next one is at 183, a wait of 83. A
            // place that no boat leaves gives WeatherCycle.
            if ((call.reversed ? line.endPlace : line.startPlace) != place) continue;
            const double wait = call.time - now;
            nearest = std::min(nearest, wait < 0 ? wait + WeatherCycle : wait);
        }
    return nearest;
}

Vec3 ferryRoutePoint(double time, bool lowPass, bool stuck) {
    static constexpr Vec3 stranded = StageAnchors[0], mooring = StageAnchors[1];
    static constexpr TrackKey liftOff[] = {
        {0, stranded}, {2.2, stranded + Vec3{2, 74, 3}}, {5, {-1528, 1463, -371}}};
    // Both passes begin where the lift-off ends, at 5 s, and meet again at 32 s and CatchLine,
    // where the landing begins. Changing one copy of a shared point would make the ferry jump
    // between tracks.
    static constexpr TrackKey low[] = {{5, {-1528, 1463, -371}},   {12, {-2168, 783, -1430}},
                                       {19, {-3127, 761, -1397}},  {26, {-3988, 830, -1325}},
                                       {32, {-4705, 1009, -1017}}, {CatchLine, stageSpotB5}};
    static constexpr TrackKey high[] = {{5, {-1528, 1463, -371}},   {12, {-2308, 1327, -541}},
                                        {19, {-3260, 1168, -714}},  {26, {-4037, 1118, -667}},
                                        {32, {-4705, 1009, -1017}}, {CatchLine, stageSpotB5}};
    static constexpr TrackKey landing[] = {{CatchLine, stageSpotB5},
                                           {39, mooring + Vec3{18, 31, -19}},
                                           {41, mooring + Vec3{1.3, 17, 0.4}},
                                           {Berthed, mooring}};
    if (time <= 5) return trackPoint(liftOff, time);
    if (time > CatchLine && !stuck) return trackPoint(landing, time);
    return lowPass ? trackPoint(low, time) : trackPoint(high, time);
}

namespace {

// Along its track while under way; at rest, and where it rises straight up, the bow points to -x.
double trackHeading(double time, bool lowPass) {
    const Vec3 way =
        ferryRoutePoint(time + 0.21, lowPass, false) - ferryRoutePoint(time - 0.21, lowPass, false);
    double underWay = ramp(time, 2, 2.48) * ramp(time, 41, -2.8);
    // The bow points to -x from 4.88 to 5.04 s, where one track gives way to the next. So a ferry
    // waiting at 5 s has the same heading whichever pass is chosen.
    if (time < 5.92) underWay *= ramp(time, 4.88, -0.76) + ramp(time, 5.04, 0.88);
    return underWay * (atan2Exact(way.x, way.z) + Pi / 2) - Pi / 2;
}

}  // namespace

double ferryHeading(const FerryState& ferry) {
    const double time = ferry.ferryTime;
    const bool lowPass = ferry.crossing == Crossing::lowPass;
    // It halts between two tracks that point apart: there it turns from one to the other.
    if (time <= 34.8 || time >= 37.7) return trackHeading(time, lowPass);
    // Stopping one side at 35.7 and the other at 36.3 keeps their samples, 0.21 either way, apart:
    // up to 35.91 and from 36.09.
    const double before = trackHeading(std::min(time, 35.7), lowPass);
    const double after = trackHeading(std::max(time, 36.3), lowPass);
    return before + ramp(time, 34.8, 2.9) * std::remainder(after - before, 2 * Pi);
}
