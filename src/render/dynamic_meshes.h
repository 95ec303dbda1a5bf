// Meshes that change while the game runs.
#pragma once

#include "camera/view_pose.h"
#include "journey/journey_state.h"

struct Renderer;

// The hall's stairs and doors follow where it stands.
void refreshVimanaAccessMesh(Renderer& renderer, const JourneyState& journey);

// Everything that moves, built and sent anew each frame.
void uploadMovingMeshes(Renderer& renderer, const JourneyState& journey, const CameraPose& pose,
                        double weatherTime);
