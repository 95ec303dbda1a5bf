// How the landed hall stands, and which of its exits can open.
#pragma once

#include "foundation/vector.h"

struct VimanaSupport {
    double tiltX = 0, tiltZ = 0;  // rise a metre towards starboard and towards the bow
    double height = 0;            // how far the highest ground under the footprint stands above that plane
    bool found = false;           // at least one exit can open
    bool gangway = false, port = false, starboard = false;
    // Hall-local heights of the ground at the foot of each stair.
    double sternFoot = 0.028, portFoot = 0.028, starboardFoot = 0.028;
    bool shuttered = false;  // the side doorways are closed

    friend bool operator==(const VimanaSupport&, const VimanaSupport&) = default;
};

// The exit on that side (-1 port, 1 starboard) has a stair; and nothing closes its door.
inline bool sideExitOpen(const VimanaSupport& support, double side) {
    return side < 0 ? support.port : support.starboard;
}
inline bool sideDoorOpen(const VimanaSupport& support, double side) {
    return !support.shuttered && sideExitOpen(support, side);
}
// Whether somebody ashore gets in: shutters are opened from inside.
inline bool canBoard(const VimanaSupport& support) {
    return support.gangway || sideDoorOpen(support, -1) || sideDoorOpen(support, 1);
}

// The main deck with the raised helm dais, in the hall's frame.
double vimanaDeckFloorHeight(double x, double z);
