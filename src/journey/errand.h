// The errand with the white ferry: a family is stranded at Rain House and wants to get home to Wind Steps.
#pragma once

#include "journey/control_input.h"
#include "journey/journey_state.h"
#include "world/layout/errand_spots.h"

// Where the player can do something for the ferry.
struct ErrandSpot : Vec3 {
    double reach;
};
inline constexpr ErrandSpot familySpot{stageSpotA1, 3.23};  // at the still water wheel of Rain House
inline constexpr ErrandSpot ropeSpot{stageSpotA2, 2.86};    // at the grate of its channel
inline constexpr ErrandSpot haulSpot{stageSpotB1, 3.02};    // the capstan of Wind Steps
inline constexpr ErrandSpot lampSpot{stageSpotB2, 2.83};    // the mooring post there

// The two ways west. Past the line of the high pass a ferry that has not gone low can't turn back.
inline constexpr double HighPass = -3000;            // x
bool atLowPass(Vec3 hall);                           // near enough to go down into it
Vec3 tealForkTarget(Vec3 hall, Crossing crossing);   // the streamers of the low way that come next
bool followsStreamers(const JourneyState& journey);  // the ferry went low, and they still lead on

// FerryState::ferryTime where a torn sail leaves it hanging, and at its mooring.
inline constexpr double CatchLine = 36, Berthed = 44;
double hauledByHand(double ferryTime);  // 0..1: its way from there, at the capstan

bool isNear(Vec3 point, Vec3 spot, double reach);  // on the same floor
inline bool isAt(const ErrandSpot& spot, Vec3 point) { return isNear(point, spot, spot.reach); }
bool atFerryFamilySpot(const FerryState& ferry, Vec3 point);  // where the family can be seen and heard

// What the player does ashore, which takes R out of `input` where it answers it; and how the ferry gets on.
void errandWalkerStep(JourneyState& journey, ControlInput& input);
void errandWorldStep(JourneyState& journey, double elapsed);

Vec3 ferryPosition(const FerryState& ferry);
double passExposureWeight(Vec3 point);  // of the high pass, 0..1
double sailStrength(bool withCoil);     // spray that tears the ferry's sail: FerryState::pressure
// Will the wind of the high pass tear the ferry's sail? `assumeDonated`: as if it had the player's coil.
bool highPassWouldDivert(const FerryState& ferry, double watch, Vec3 shipPos, bool assumeDonated);
int haulingCost(const JourneyState& journey);  // hull that the hand crank takes
