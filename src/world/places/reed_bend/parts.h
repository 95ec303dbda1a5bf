// The ghat of Reed Bend, part by part. All points are in the ghat's frame; `near` builds what is seen from
// close by.
#pragma once

#include "foundation/mesh.h"
#include "world/places/palette.h"

namespace ghat {

inline constexpr Vec3 Medallion{-4.532, 0.07356, -26.433};  // in the paving

void buildGhatPlatform(MeshBuilder& mesh, bool near);  // boardwalk, paving and steps
void buildWaterRunnel(MeshBuilder& mesh, bool near);   // from the fountain down beside the steps
void buildFountain(MeshBuilder& mesh, bool near);
void buildLampStand(MeshBuilder& mesh, int box, bool near);  // on a row of LodgeBoxTable, 2 to 6
void buildLampPots(MeshBuilder& mesh, bool near);
void scatterFallenPetals(MeshBuilder& mesh);

// A block of stone whose top lies a few millimetres below `top`, as its seed wants it.
struct SeededBlock {
    double x, z, top;
    double sizeX, sizeZ, height;
    std::uint32_t colour;
    std::uint64_t seed;
    bool fine = false;  // with narrower bevels
};
void addSeededBlock(MeshBuilder& mesh, const SeededBlock& block, bool near);

void addOilLamp(MeshBuilder& mesh, Vec3 point, double flameScale);
void addFlowerHead(MeshBuilder& mesh, Vec3 centre, double size, std::uint32_t colour, int petals);

// Water that falls towards -x from the middle of a lip down to the height `bottom`.
void addWaterSpill(MeshBuilder& mesh, Vec3 lip, double reach, double bottom, double width, int threads);

}  // namespace ghat
