// How far the story's events have come, as pictures and sounds follow them: weights from 0 to 1 and the
// swing of the bells.
#pragma once

#include "journey/journey_state.h"

double errandPhaseWeight(const FerryState& ferry);   // storm and water once the errand's channel runs
double errandFadeFactor(const FerryState& ferry);    // the donated coil's glow
double coilHandoverWeight(const FerryState& ferry);  // from the player's hand to where the coil is needed
double timeSinceFerryMoored(const FerryState& ferry, double watch);  // seconds; 120 while it isn't
// ... By then who tied the line has looked up to the window; the family stirs, and leaves it.
inline constexpr double FamilyStirs = 4, FamilyAshore = 8.5;
double ropeWindingTime(const FerryState& ferry);    // seconds since a hand took the mooring rope
double channelProgress(const FerryState& ferry);    // 0..1: how far the water has come down the channel
double millWheelAngle(double sinceWaiting);         // of the wheel that the channel drives, radians
double shelterFactor(const JourneyState& journey);  // of the walker below deck

// From the site's position. All still unless this site's bell was the last one rung.
struct BellSwing {
    Vec3 hangPoint, restCentre, swungCentre;
    double clapper = 0, rope = 0;  // turns about the z axis, radians
    double ring = 0;               // how loud
};
BellSwing bellSwingPose(int site, const BellState& bells);
