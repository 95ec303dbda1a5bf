// The rules of play that several files keep to. Texts print their numbers from here.
#pragma once

// What the hull must still have, in percent.
inline constexpr int BoostHull = 70;  // a weaker frame would break
inline constexpr int HoldHull = 35;   // ... and below this the stays would tear it
inline constexpr int BoundHull = 58;  // as far as rope mends it: flight, but no boost

// What costs the player time, in seconds of the journey's clock.
inline constexpr int BindingTime = 83;  // mending the skids with rope
inline constexpr int HaulingTime = 64;  // bringing the ferry in by hand
inline constexpr int RestGains = 96;    // resting through the pass wind after the first bell
inline constexpr int TowTime = 118;
inline constexpr int FallTime = 74;  // until one wakes on deck
inline constexpr int SlideTime = 6;

inline constexpr int HoldClearance = 22;  // metres of air that a hold needs below the hall
