// Far off, a card of a crown would look like one leaf, metres wide. There it is drawn as a ball of small
// leaves that faces the eye. C++ and shaders read this file alike.
//
// The vertices of the card carry the ball: the lower half of each of their normal's numbers holds the way to
// its middle, and the fraction of their material holds (reach + side / MostBallSide) / BallNumbers. Up to
// `reach` the card is drawn, in whole metres; plants on the ground have 0 and stay cards. Where balls cover
// each other, some have no side and are never drawn, and some are left out where only the outline of a tree
// can be made out: the reach of those that stay is greater by StaysFar, and that of conifers by Conifer.
#ifdef __cplusplus
#pragma once
#define LEAF_BALLS inline constexpr double
#define LEAF_BITS inline constexpr int
#else
#define LEAF_BALLS static const float
#define LEAF_BITS static const uint
#endif

LEAF_BALLS BallStepsAMetre = 1024;  // of the way to the middle
LEAF_BALLS MostCardReach = 42;      // and a little more
LEAF_BITS StaysFar = 64, Conifer = 128;
LEAF_BALLS MostBallSide = 32, BallNumbers = 256;
LEAF_BALLS CoarsePixel = 0.6;  // metres: where one covers more, only those are drawn

// In simple pictures balls far away are triangles. Their corners have these numbers and the next two in the
// place of a card's coordinates.
LEAF_BITS FirstBallCorner = 4;
LEAF_BALLS BallRim = 1.07;  // from the middle to the sides, in halves of the square

#undef LEAF_BALLS
#undef LEAF_BITS

#ifdef __cplusplus
#include <span>

#include "foundation/mesh.h"

struct LeafBall {
    Vec3 middle;
    double side;  // of the square that it is drawn on, metres
    int reach;
    int kind;  // the sum of StaysFar and Conifer, or of what of them holds
};
void storeBall(std::span<MeshVertex> card, const LeafBall& ball);
LeafBall ballOf(const MeshVertex& corner);

// Gives a ball to each card of one tree, whose vertices begin at `first`.
void rollLeaves(MeshBuilder& mesh, std::size_t first, bool conifer);
#endif
