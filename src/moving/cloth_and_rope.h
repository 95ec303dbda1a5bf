// Flags and ropes, as boats, stages and quays carry them.
#pragma once

#include "foundation/mesh.h"

// A flag of two bands that flies from `anchor` along `direction`; `time` in seconds moves it.
void addWavingFlag(MeshBuilder& mesh, Vec3 anchor, Vec3 direction, double time, double length, double drop,
                   std::uint32_t colour, bool torn);

// `count` beams from p to q that hang down by `sag` in the middle.
void addSaggingRope(MeshBuilder& mesh, Vec3 p, Vec3 q, double sag, double halfWidth, std::uint32_t colour,
                    int count);
