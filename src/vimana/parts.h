// The mesh kit in the hall's finishes, and the pieces that several rooms share.
#pragma once

#include <span>

#include "foundation/mesh.h"
#include "vimana/palette.h"
#include "world/places/parts.h"

namespace hall {

using places::addBlock, places::Block, places::Caps;
using places::addQuad, places::addBeam, places::addBox;
void addStrip(MeshBuilder& mesh, Vec3 from, Vec3 to, double width, Finish finish, Vec3 facing);

// The corners in order, or the other way round when that faces away from `facing`.
void addFacingQuad(MeshBuilder& mesh, Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3, Vec3 facing, Finish finish);
void addOrientedTriangle(MeshBuilder& mesh, Vec3 p0, Vec3 p1, Vec3 p2, Vec3 facing, Finish finish);

// The two broad faces of a thin board, across x or across z; its edges stay open.
void addBoardFaces(MeshBuilder& mesh, Vec3 centre, Vec3 half, bool acrossX, Finish finish);

// A turned piece; a ring's finish belongs to the band that starts there.
struct Ring {
    double height, radius;
    Finish finish;
};
void addTurned(MeshBuilder& mesh, Vec3 origin, std::span<const Ring> rings, int count, Vec3 axis = WorldUp,
               Vec3 radial = {0, 0, 1});

// `treads` steps from `foot` up to `top`, with stringers and handrails. Inner flights are plainer.
void addStairFlight(MeshBuilder& mesh, Vec3 foot, Vec3 top, double halfWidth, int treads, bool inner);

void addBolster(MeshBuilder& mesh, Vec3 end, double length, Vec3 axis, std::uint32_t colour);

}  // namespace hall
