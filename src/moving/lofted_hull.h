// The valley's boats: one vessel, lofted from a single section, with a deck house under an awning.
#pragma once

#include "foundation/mesh.h"

// A boat's pose. Its own coordinates are lateral, vertical and longitudinal metres.
struct HullFrame {
    MeshBuilder& mesh;
    Vec3 origin;         // from the eye
    Vec3 side, forward;  // as long as the scale
    double scale;
    double heading;

    HullFrame(MeshBuilder& mesh, Vec3 origin, double heading, double scale);
    Vec3 up() const { return scale * WorldUp; }
    Vec3 toWorld(Vec3 local) const { return origin + local.x * side + local.y * up() + local.z * forward; }
};

void addHullFrameBox(const HullFrame& frame, Vec3 centre, Vec3 half, Finish finish);

struct HullLook {
    std::uint32_t colour;
    bool torn = false;      // awning, fins and flag
    bool powered = false;   // bright windows, a glowing strip under the hull
    bool potted = false;    // plants on the side decks
    bool ferryBow = false;  // a low bow with a gateway, and a window to port
    double zoom = 1;        // above 1 through the glass: details show from farther away
};
void buildLoftedHull(const HullFrame& frame, double time, const HullLook& look);
