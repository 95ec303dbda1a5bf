// Water in the air: the falls of the river and of the fall stream, as ribbons that follow the water's
// parabola, with foam at their feet.
#pragma once

#include <cstdint>

#include "foundation/mesh.h"

// Four values from 0 to 1 for the water shader, in the place of a colour. Of river and stream it reads r and
// g: how far across (a) and how steep (b) the water is, they tell whoever looks at the mesh.
inline std::uint32_t packWater(double a, double r, double g, double b) {
    return static_cast<std::uint32_t>(a * 255 + 0.5) << 24 | packRgb(r, g, b);
}

// One of the 17 ribbons of the fall stream's waterfall.
struct StreamStrand {
    double lipX, fallThrow, drift, width, phase, twist;  // drift: sideways on the way down
};

StreamStrand channelFeature(int index);

// One of the 19 ribbons on each side of the river's falls.
struct FallStrand {
    double startX, topLevel, startZ;
    double run, drift;  // along x and z, down to the landing
    double width, twist, phase;
};

FallStrand buildFallCliff(int side, int index);

// Each appends what belongs to the tile at `origin`.
void addFallStreamWater(MeshBuilder& mesh, Vec3 origin);
void addRiverFallStrands(MeshBuilder& mesh, Vec3 origin, int side);  // side -1 or +1 of the island
void addFallsFoamPatches(MeshBuilder& mesh, Vec3 origin, int side);
