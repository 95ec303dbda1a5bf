// How one gets onto the raised floors of the authored places.
#pragma once

#include "foundation/vector.h"

struct WayUp {
    const char* name;
    const char* floor;  // where one has to go to its top before turning to the bell, else null
    Vec3 foot, top;     // straight behind each other; once up, the way to the bell is free
};

WayUp nearestWayUp(int site, Vec3 from);
// Its foot is where to go next: at first the top. Without a name when none can be reached.
WayUp shortestWayDown(int site, Vec3 from, Vec3 to);
// The one that somebody is climbing and has to follow to its top; without a floor when there is none.
WayUp wayBeingClimbed(int site, Vec3 from);

// Can one walk there straight on, as far as floors and water are concerned? Walls and trunks are seen,
// and only asked for with `pastWalls`.
bool groundLeadsTo(Vec3 from, Vec3 to, bool pastWalls = false);
