// The glowing coil that lifts a boat: in the ferry's wheel, in the player's hands and at the bow.
#pragma once

#include "moving/frame_context.h"

// Where a coil stands; points are given from the eye.
struct CoilFrame {
    const MovingFrameContext& context;
    Vec3 side{1, 0, 0}, forward{0, 0, 1};
};

void buildLiftCoil(const MovingFrameContext& context, Vec3 centre, double yaw);

// Open in front.
void addCoilDisc(const CoilFrame& frame, Vec3 centre, double radius, double depth, Finish finish, int count);
void addCoilWinding(const CoilFrame& frame, Vec3 centre, bool intact);
