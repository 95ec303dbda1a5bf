// Where the journey starts: chosen once by the start planning, read by everything near it.
#pragma once

#include "foundation/vector.h"
#include "world/layout/reed_bend.h"

struct StartAnchor {
    Vec3 player{2409.784377, 122.57, -1415.063314};  // the player's feet
    Vec3 ship = GhatOrigin;                          // the vimana's berth, 34.4 m ahead of the player
    double heading = GhatYaw;                        // radians
};

// Written by start planning before the world is built or walked; read-only afterwards.
inline StartAnchor startAnchor;

// The strip kept clear ahead of the start wavers by this many metres, `ahead` metres from the player.
double stripWobble(double ahead);

// The trees of the start area, 0 to 6.
Vec3 startTreeAnchor(int tree);
