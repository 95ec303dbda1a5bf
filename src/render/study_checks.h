// Evidence of what a study shows: how much of the Fold's face and of the falls is visible in the picture.
#pragma once

#include <string>

#include "camera/view_pose.h"
#include "render/renderer.h"

// Call it after the scene was rendered, while the depth picture still holds the frame.
void checkStudyCoverage(Renderer& renderer, const std::string& study, const CameraPose& pose);
