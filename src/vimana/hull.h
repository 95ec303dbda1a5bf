// Measures of the hull that the parts of the hall share.
#pragma once

#include "vimana/hall.h"

namespace hall {

inline constexpr double Sides[] = {-1, 1};  // port, starboard

// Where the posts of the house stand along the deck edges.
inline constexpr double ribStations[] = {-7.847, -5.55, -3.381, -1.38, 0.82, 3.27, 5.26, 7.21};

// The doorways in the hull's sides, around DoorX and DoorZ.
inline constexpr double DoorHalfWidth = 0.78, DoorHeight = 2.08, DoorTop = 2.54;

inline constexpr Vec3 SideWheelAxle{3.814, 2.275, 4.555};  // centre of the starboard wheel
inline constexpr double SideWheelRadius = 1.729;

double hullBottomAt(double z);  // the skin's lower edge

// The deck's edge, where walls and posts stand.
inline double deckEdgeAt(double z) { return hullHalfWidthAt(z) - 0.151; }

}  // namespace hall
