// How the readout words distances, directions and states.
#pragma once

#include <string>

#include "journey/journey_state.h"
#include "world/places/ways_up.h"

std::string distanceText(double metres);  // "35 m", "120 m", "1.2 km"
std::string heightText(double metres);    // "765 m", "14,000 m"
std::string secondsText(int seconds);     // "83 s"
std::string percentText(int percent);     // "58%"

// Where an offset lies as seen along a heading: "ahead", "right 35 deg", or coarsely "right".
std::string relativeDirectionWords(Vec3 offset, double heading, bool coarse);
// The distance, then the direction.
std::string bearingDistanceText(Vec3 offset, double heading, bool coarse);

std::string turnText(double angle);  // "straight in", "12 deg left"
std::string sizeText(int a, int b);  // "1920 x 1080"
std::string hullText(const JourneyState& journey);
std::string windText(const BellState& bells);

std::string fixedText(double value, int decimals);
std::string wholeText(double value);   // the nearest whole number
std::string wholeAbove(double value);  // the next one upwards

// Places: where a target lies from the helm, from the walker, and from the foot of the stern stair for
// somebody who comes down it.
std::string mooringPlaceName(int place);
std::string helmTargetText(const JourneyState& journey, Vec3 target);
std::string walkerTargetText(const JourneyState& journey, Vec3 target);
std::string fromSternFootText(const JourneyState& journey, Vec3 target);
// Where to walk next: to the target, or first down from a raised floor, "over the ramp   10 m right".
std::string walkerWayText(const JourneyState& journey, Vec3 target);
std::string nearTargetCue(Vec3 offset, double heading);  // the keys that lead over it: "W  12 m    X  3 m"
std::string siteApproachHint(const JourneyState& journey, int place);  // from the moored hall to the bell
std::string courierCountdownText(int place, double watch);

// The hall's stairs.
Vec3 sternStairFoot(const JourneyState& journey);
Vec3 sideStairFoot(const JourneyState& journey, const VimanaSupport& support, int side);  // -1 port
std::string wayUpText(const JourneyState& journey, const WayUp& way);  // ashore, "Ramp    12 m left"
// Where to walk next: to the bell, or first to the ramp or steps that lead up to it.
std::string wayToBellText(const JourneyState& journey, int place, const char* name);
bool beforeLookoutStair(Vec3 local);  // on deck, where going aft leads up it
bool beforeLowerStair(Vec3 local);    // ... and down the other

// How the story stands.
bool passWindPending(const BellState& bells);   // the rest after the first bell is still to come
bool wickPending(const JourneyState& journey);  // Oyla's lamp waits at the mooring post
bool familyTalks(const JourneyState& journey);  // the errand's message is to be read
