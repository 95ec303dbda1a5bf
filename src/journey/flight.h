// The hall in the air: it turns to the helm's aim and eases towards the speed that the controls ask for.
#pragma once

#include "journey/control_input.h"
#include "journey/journey_state.h"

// One substep at the helm, from the turn to the touchdown.
void stepFlight(JourneyState& journey, const ControlInput& input, double h);

double boostThrust(const BellState& bells);  // m/s at full thrust

inline constexpr double FineAlignmentBelow = 97;  // metres above a berth

// The mooring berth below the hall.
struct BerthApproach {
    int berthPlace = -1;      // mooring place, -1 when none is near
    Vec3 berthOffset;         // from the hall
    double headingError = 0;  // radians
    double heightAbove = 0;
    double berthHeading = 0;
    bool aligned = false;   // right above it
    bool inWindow = false;  // near enough to be led down
    bool reversed = false;  // stern first
};
BerthApproach berthApproachTarget(Vec3 position, double heading, bool allowReverse);
// Flies the last metres onto the berth; false when it leaves the controls alone.
bool berthApproachAssist(const BerthApproach& approach, ControlInput& input, Vec3 velocity, double yaw,
                         double h);

bool seamInView(const JourneyState& journey);  // ahead of the bow or of the way
