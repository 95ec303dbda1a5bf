// Walkers and pilots that follow a script through the real journey tick, as a player would.
#pragma once

#include "journey/control_input.h"
#include "journey/journey_state.h"

inline constexpr double ScriptTick = 1.0 / 60;  // seconds

// Ticks the same controls `count` times and counts the ticks after which the player is below a surface.
void runScriptedTicks(JourneyState& journey, const ControlInput& held, int count, int& sunk);

void holdControls(JourneyState& journey, const ControlInput& held, int ticks);

// A walk on foot and what it met.
struct RiverWalk {
    JourneyState journey;
    int ticks = 0;
    double maxStep = 0, metres = 0, minDry = 1e8;  // minDry: the least distance from water
};
// Straight to a place, slower over the last steps. False when the walker is stuck or not there in time.
bool walkToPoint(RiverWalk& walk, Vec3 target, double within = 0.005, int ticks = 160);

// E, until the player sits or stands. False when nothing came of it.
bool pressUseAndSettle(JourneyState& journey);

// On foot to a hall-local place; false at the first step that is blocked, too high or wet.
bool steerPlayerToPoint(JourneyState& journey, double x, double z);

// Between the helm and the ground: by the stern stair (side 0) or through the lower room and a side door.
bool walkDeckRoute(JourneyState& journey, int side, bool toHelm);

// The same ways for a pilot who leaves the seat of the landed hall, or takes it. False at the first
// hindrance.
bool leaveHall(JourneyState& journey, int side);
bool boardHall(JourneyState& journey, int side);
