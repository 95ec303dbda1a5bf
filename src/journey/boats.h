// The boats of the default world: two couriers on the timetable of the day, and the white ferry's crossing.
#pragma once

#include "foundation/vector.h"
#include "journey/journey_state.h"

enum TripPhase { Moored, Leaving, UnderWay, Arriving, HoldingInStorm, TurnedBack };

struct BoatPose {
    int boat = 0;                    // 0 or 1
    int fromPlace = 0, toPlace = 0;  // a storm that turns the boat back swaps them
    TripPhase tripPhase = Moored;
    double tripTime = 0;           // seconds along the track
    double heading = 0, bank = 0;  // radians
    Vec3 position;
};

Vec3 vesselTrackPoint(int boat, double time);  // seconds along its track, without wind and schedule

// Boat 0 sails between Reed Bend and Rain House, boat 1 between Wind Steps and Fold Camp.
BoatPose moverTimetablePosition(int boat, double time);
BoatPose scheduledMoverPose(int boat, double time, Vec3 avoid);  // climbs over the hall at `avoid`
int moverNearPoint(Vec3 point, double time);                     // the first within 264 m, or -1

// Seconds until a boat calls at the mooring place.
double courierScheduleWindow(int place, double time);

// The white ferry, in seconds of its route: over the low pass or the high one; `stuck` ends it short of
// the mooring.
Vec3 ferryRoutePoint(double time, bool lowPass, bool stuck);
double ferryHeading(const FerryState& ferry);
