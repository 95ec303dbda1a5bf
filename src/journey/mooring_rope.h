// The ferry's rope at the mooring post of Wind Steps: a hand takes its end and winds it round the post.
#pragma once

#include "foundation/vector.h"

double actionWindow(double time);        // 0..1: the hand is there; seconds since it took the rope
double coilWound(double time);           // 0..1: how much of it lies round the post
double coilHelixAngle(double progress);  // 0..1 along the wound rope, from the top
Vec3 coilHelixPoint(double progress);
Vec3 coilTakeUpPoint(double time);  // the rope's free end
