// Everything that moves or changes its shape, built anew each frame: people, boats, animals, birds, ropes,
// instruments, rain, lamps and lightning.
#pragma once

#include <cstddef>

#include "camera/view_pose.h"
#include "foundation/mesh.h"
#include "journey/journey_state.h"

// The frame's moving meshes may not be larger.
inline constexpr std::size_t MovingVertexLimit = 0x10000, MovingIndexLimit = 0x20000;

// Fills the empty mesh; positions are metres from the camera's eye. Returns the number of indices of the
// solid things, which come first; after them come the sprites of weather and light. `pictureRows`: of pixels.
std::size_t buildMovingMeshes(MeshBuilder& mesh, const JourneyState& journey, const CameraPose& pose,
                              double weatherTime, int pictureRows = 1080);
