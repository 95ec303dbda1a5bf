// How far can an arm from a pivot reach towards the camera before the world gets in its way?
//
// All answers are fractions of the way from `from` to `to`; 1 is the whole of it.
#pragma once

#include <span>

#include "world/layout/colliders.h"

// Rock, buildings and trees; near the ground also the terrain. Keeps a little distance.
double probeCameraArm(Vec3 from, Vec3 to, bool nearGround);

// The authored things alone, and each kind of them.
double cameraClearance(Vec3 from, Vec3 to);
double armHitsPlaceItems(Vec3 from, Vec3 to);  // the great trees
double armHitsGroveTrees(Vec3 from, Vec3 to);  // round the Wind Steps
double armHitsMoorings(Vec3 from, Vec3 to);    // landing stages and moored boats
double armHitsRainHouseHall(Vec3 from, Vec3 to);
double armHitsLodgeBoxes(Vec3 from, Vec3 to);  // at Reed Bend

// An arm in the frame of a place; `clear` shrinks with every box that it meets.
struct PlaceArm {
    double clear = 1;
    Vec3 start, delta;
};
void segmentHitsBoxes(PlaceArm& arm, std::span<const ColliderBox> boxes);

// The part of start + t delta that lies between `low` and `high`, grown by a margin; false when none is left.
struct ArmWindow {
    double enter = 0, leave = 1;
};
bool clipSegmentToSlab(ArmWindow& window, double start, double delta, double low, double high);
