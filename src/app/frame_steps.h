// The steps of a frame that have a file of their own, in the order in which the main loop takes them.
#pragma once

#include "app/game.h"

// function_keys.cpp: what the keys do that steer the run rather than the journey
void handleFunctionKeys(Game& game, Frame& frame);
void loadOnRequest(Game& game, Frame& frame);        // F8, F9, F7
void saveOnRequest(Game& game, Frame& frame);        // F5
void photographOnRequest(Game& game, Frame& frame);  // F12

// display_keys.cpp: Balanced, High, QHD and Native
void handleDisplayKeys(Game& game, Frame& frame);
void countDisplayFrames(Game& game, const Frame& frame, double wallSeconds);

// studies.cpp: the unattended modes that work through a list of studies
void showCurrentStudy(Game& game, Frame& frame);
void beginStudySample(Game& game, const Frame& frame);  // "profile"
void finishStudyFrame(Game& game, Frame& frame);

// frame_readout.cpp
void drawFrameReadout(Game& game, const Frame& frame, const JourneyState& shown);

// presenting.cpp: shows the frame, or the loading card while the world is not there yet
void showFrame(Game& game, Frame& frame);
