// What the hull can run into.
#pragma once

#include <cstdint>

#include "foundation/mesh.h"
#include "journey/journey_state.h"
#include "world/rock/rock_contacts.h"

// Buildings, stages, moored boats and solid trees.
bool hullCollides(Vec3 position, double heading, double bank);
bool hullHitsGreatTrees(Vec3 position, double heading, double bank);
bool hullHitsWindStepsGrove(Vec3 position, double heading, double bank);
bool hullHitsHallStructures(Vec3 position, double heading, double bank);  // the Rain House
bool hullHitsBoats(Vec3 position, double heading, double bank, double watch);
bool hullInFalls(Vec3 position, double heading);  // water stands higher than the roof beside it

// In plan: a rectangle along the axes and one turned about `centre`, with half sizes along its own axes.
struct TurnedRectangle {
    Vec3 centre, along, across;
    double halfLength, halfWidth;
};
bool boxesOverlap(const Rect& rect, const TurnedRectangle& turned);

// The first contact of the moving hull with rock and, near the ground, with the terrain. The keel of a hall
// `pinned` to its landing spot may touch both.
RockContact sweepHullAgainstRock(Vec3 origin, Vec3 motion, const VimanaPoseFrame& frame, bool nearGround,
                                 bool pinned);
bool hullOverlapsRock(Vec3 position, const VimanaPoseFrame& frame);

// What an impact of that many m/s costs; `note` tells the player. A hard one wrecks the hall.
void hardContact(JourneyState& journey, double impact, Note note);
