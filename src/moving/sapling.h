// The ferry family's saplings: they grow day by day, sway in the wind and open their blossoms after rain.
#pragma once

#include "moving/frame_context.h"

// `growth` 0..1; a `detailed` one carries blossoms. `root` is given from the eye.
void addSapling(const MovingFrameContext& context, Vec3 root, int pot, double growth, bool detailed);
