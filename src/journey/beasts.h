// Eight pale, long-tailed beasts (default world) that live at four of the great trees: by day they walk about
// below, feed on a limb for a while and watch who comes near; at night they sleep up there.
#pragma once

#include "foundation/vector.h"

int placeAnimalCount();            // none where there are no great trees
Vec3 placeAnimalHome(int animal);  // the foot of its tree

struct PlaceAnimalPose {
    Vec3 position;  // between its feet
    double heading = 0, pitch = 0;
    double gait = 0, gaitPhase = 0;  // 0..1 how briskly it moves; radians
    double climb = 0, perch = 0;     // 0..1: on the trunk; on the limb
    double sleep = 0, nibble = 0;    // 0..1
    double alert = 0;                // 0..1: it looks at the player
    double scale = 1;
    double phase = 0;  // seconds by which its clock is ahead
};
PlaceAnimalPose placeAnimalPose(int animal, double time, Vec3 playerFeet);
