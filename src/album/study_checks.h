// Evidence of what a study shows: how much of the Fold's face and of the falls is visible in the picture.
#pragma once

#include <string>

struct CameraPose;  // camera/view_pose.h
struct Renderer;

// Call it after the scene was rendered, while the depth picture still holds the frame.
void checkStudyCoverage(Renderer& renderer, const std::string& study, const CameraPose& pose);

// Does it count pixels of the Fold? Then the frame must draw the Fold in full: set Renderer::wholeFold.
bool measuresFold(const std::string& study);
