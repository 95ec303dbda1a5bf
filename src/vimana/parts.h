// Pieces that several rooms of the hall share.
#pragma once

#include "foundation/mesh.h"
#include "vimana/palette.h"

namespace hall {

// The corners in order, or the other way round when that faces away from `facing`.
void addFacingQuad(MeshBuilder& mesh, Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3, Vec3 facing, Finish finish);
void addOrientedTriangle(MeshBuilder& mesh, Vec3 p0, Vec3 p1, Vec3 p2, Vec3 facing, Finish finish);

// The two broad faces of a thin board, across x or across z; its edges stay open.
void addBoardFaces(MeshBuilder& mesh, Vec3 centre, Vec3 half, bool acrossX, Finish finish);

// `treads` steps from `foot` up to `top`, with stringers and handrails. Inner flights are plainer.
void addStairFlight(MeshBuilder& mesh, Vec3 foot, Vec3 top, double halfWidth, int treads, bool inner);

void addBolster(MeshBuilder& mesh, Vec3 end, double length, Vec3 axis, std::uint32_t colour);

}  // namespace hall
