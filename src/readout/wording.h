// How the readout words distances, directions and states.
#pragma once

#include <string>

#include "journey/journey_state.h"

std::string distanceText(double metres);  // "35 m", "120 m", "1.2 km"

// Where an offset lies as seen along a heading: "ahead", "right 35 deg", or coarsely "right".
std::string relativeDirectionWords(Vec3 offset, double heading, bool coarse);
// The distance, then the direction.
std::string bearingDistanceText(Vec3 offset, double heading, bool coarse);

std::string turnText(double angle);  // "straight in", "12 deg left"
std::string sizeText(int a, int b);  // "1920 x 1080"
std::string hullText(const JourneyState& journey);
std::string windText(const BellState& bells);

std::string fixedText(double value, int decimals);
