// The frame, pass by pass.
#pragma once

#include <iterator>

#include "diagnostics/frame_stages.h"
#include "render/frame/drawing.h"

void drawShadowPass(Frame& frame);   // the near shadow map
void drawStructures(Frame& frame);   // sites, ghat, and the hall when it is close
void prepareLeaves(Frame& frame);    // which tiles are seen; depth of the leaves near the eye
void drawLand(Frame& frame);         // ground, near to far
void lightStone(Frame& frame);       // rock that was stored before its light
void drawTrunks(Frame& frame);       // trunks, boulders
void drawCanopy(Frame& frame);       // leaves
void drawSky(Frame& frame);          // sun, moon and clouds, behind everything
void gatherBanks(Frame& frame);      // what the river will mirror
void drawVehicle(Frame& frame);      // the hall and what moves
void drawRiver(Frame& frame);        // water
void prepareHighSky(Frame& frame);   // high up only
void drawFirmament(Frame& frame);    // the great hand round the valley
void integrateClouds(Frame& frame);  // clouds and mist along each ray
void composeScene(Frame& frame);     // from light to the screen, then rain and ash

// In the order of SceneStageNames, whose last stage, "hud", is the readout.
inline constexpr void (*ScenePasses[])(Frame&) = {
    drawShadowPass, drawStructures, prepareLeaves, drawLand,        lightStone,
    drawTrunks,     drawCanopy,     drawSky,       gatherBanks,     drawVehicle,
    drawRiver,      prepareHighSky, drawFirmament, integrateClouds, composeScene};
static_assert(std::size(ScenePasses) == SceneMarks - 2);
