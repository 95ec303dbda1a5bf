// The steps of a frame that have a file of their own, in the order in which the main loop takes them.
#pragma once

#include "app/game.h"

// function_keys.cpp: what the keys do that steer the run rather than the journey
void handleFunctionKeys(Game& game, const LoopFrame& frame);
void loadOnRequest(Game& game, LoopFrame& frame);              // F8, F9, F7
void saveOnRequest(Game& game, LoopFrame& frame);              // F5
void photographOnRequest(Game& game, const LoopFrame& frame);  // F12

// display_keys.cpp: Balanced, High, QHD and Native
void handleDisplayKeys(Game& game, const LoopFrame& frame);
void spareSlowCard(Game& game);  // draws a smaller picture, which the window enlarges
void countDisplayFrames(Game& game, const LoopFrame& frame, double wallSeconds);

// studies.cpp: the unattended modes that work through a list of studies
void showCurrentStudy(Game& game, LoopFrame& frame);
void beginStudySample(Game& game, const LoopFrame& frame);  // "profile"
void finishStudyFrame(Game& game, const LoopFrame& frame);

// frame_readout.cpp
void drawFrameReadout(Game& game, const LoopFrame& frame, const JourneyState& shown);

// presenting.cpp: shows the frame, or the loading card while the world is not there yet
void showFrame(Game& game, LoopFrame& frame);

// frame_evidence.cpp: what the frame leaves in the logs
void noteFacts(const Game& game, LoopFrame& frame);
void logOwnership(const Game& game, const LoopFrame& frame);
void noteSlowOpening(Game& game, const LoopFrame& frame);
void writeTelemetry(Game& game, const LoopFrame& frame);
void logPose(Game& game, const LoopFrame& frame);
