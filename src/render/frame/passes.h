// The frame, pass by pass. Overlay, journal and reports take their stage names from this list.
#pragma once

#include "render/frame/drawing.h"

struct ScenePass {
    const char* name;
    void (*draw)(Frame& frame);
};

void drawShadowPass(Frame& frame);   // the near shadow map
void drawStructures(Frame& frame);   // sites, ghat, and the hall when it is close
void prepareLeaves(Frame& frame);    // which tiles are seen; depth of the leaves around a walker
void drawLand(Frame& frame);         // ground, near to far
void lightStone(Frame& frame);       // rock that was stored before its light
void drawTrunks(Frame& frame);       // trunks, boulders
void drawCanopy(Frame& frame);       // leaves
void drawSky(Frame& frame);          //
void gatherBanks(Frame& frame);      // what the river will mirror
void drawVehicle(Frame& frame);      // the hall and what moves
void drawRiver(Frame& frame);        // water, then rain and ash
void prepareHighSky(Frame& frame);   // the firmament, high up only
void drawFirmament(Frame& frame);    //
void integrateClouds(Frame& frame);  //
void composeScene(Frame& frame);     // from light to the screen

inline constexpr ScenePass ScenePasses[] = {
    {"shadow", drawShadowPass},   {"structures", drawStructures},
    {"leaves", prepareLeaves},    {"land", drawLand},
    {"lighting", lightStone},     {"trunks", drawTrunks},
    {"canopy", drawCanopy},       {"sky", drawSky},
    {"banks", gatherBanks},       {"vehicle", drawVehicle},
    {"river", drawRiver},         {"prepare", prepareHighSky},
    {"firmament", drawFirmament}, {"cloud", integrateClouds},
    {"composite", composeScene},
};  // the 16th stage is "hud", the readout
