// Where the errand of Oyla's family plays: two landing stages and what stands beside them.
#pragma once

#include <array>

#include "foundation/vector.h"
#include "world/layout/shared_numbers.h"

inline constexpr std::array<Vec3, 2> StageAnchors{RainHouseStage, WindStepsStage};

// At Rain House
inline constexpr Vec3 stageSpotA1 = StageAnchors[0] + Vec3{0, 0, -3.24};   // the wheel engine
inline constexpr Vec3 stageSpotA2{-1468.9266666666667, 1316.01, -297.19};  // the grate above the channel
// At Wind Steps
inline constexpr Vec3 stageSpotB1 = StageAnchors[1] + Vec3{-5.41, 0, 3.82};  // the capstan
inline constexpr Vec3 CapstanCrank = stageSpotB1 + Vec3{-1.144, 0.865, 0};
inline constexpr Vec3 stageSpotB2 = StageAnchors[1] + Vec3{-6.29, 0, 0.02};  // the mooring post with the lamp
inline constexpr Vec3 stageSpotB3 = StageAnchors[1] + Vec3{0.51, 0, 3.54};   // the family's table
inline constexpr Vec3 stageSpotB4 = StageAnchors[1] + Vec3{4, 0.04, 3.36};   // the gate
inline constexpr Vec3 stageSpotB5 = StageAnchors[1] + Vec3{47, 34, -53};     // in the air, on the ferry's way
