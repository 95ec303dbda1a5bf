// The Rain House: the shapes that its meshes, floors and colliders share. Metres from the site's position.
#pragma once

#include <array>
#include <cstdint>

#include "foundation/mesh.h"

struct PlanPoint {
    double x, z;
};

inline constexpr double RaisedWalkTop = 0.75;
// The ways down from the platform.
inline constexpr Rect EastSteps{-22.25, -20.075, -1.74, 1.74}, SouthSteps{-38.62, -35.38, -9.675, -7.5},
    WalkRamp{-23.5, -14.5, 3.36, 5.34};
// The path to the ferry's landing stage, and the cooling channel in it, run along z.
inline constexpr double StagePathX = -18.26;

// A post of the hall stands wherever a column (x) meets a row (z).
inline constexpr double HallPostColumns[] = {-43, -39, -35, -31, -25};
inline constexpr double HallPostRows[] = {-6, -2, 2, 6};

struct RampKerb {
    Rect plan;
    double top;
};

struct RainHouseTree {
    double x, z;  // in a planter: elsewhere it floats
    double height;
    double yaw;   // of the lean
    double lean;  // share of the height
    std::uint32_t crownColour;
    bool variant;
};

// clang-format off
// The platform of the hall, walked round once.
inline constexpr std::array<PlanPoint, 28> RaisedWalkOutline{{
    {-45,    -7.5 }, {-42.6,  -7.5 }, {-42,    -8.1 }, {-40,    -8.1 }, {-39.4,  -7.5 }, {-32.5,  -7.5 },
    {-31.85, -8.15}, {-30.1,  -8.15}, {-29.45, -7.5 }, {-23.5,  -7.5 }, {-23.5,  -2.82}, {-22.25, -1.74},
    {-22.25,  1.74}, {-23.5,   2.82}, {-23.5,   7.5 }, {-26,     7.5 }, {-26.6,   8.1 }, {-28.3,   8.1 },
    {-28.9,   7.5 }, {-34.9,   7.5 }, {-35.7,   8.3 }, {-38.3,   8.3 }, {-39.1,   7.5 }, {-45,     7.5 },
    {-45,     2.3 }, {-45.7,   1.6 }, {-45.7,  -1.6 }, {-45,    -2.3 },
}};

// Two steps along each side of the ramp.
inline constexpr std::array<RampKerb, 4> RampKerbs{{
    {{-20.51, -16.03, 2.47, 2.92}, 0.158},
    {{-20.51, -16.03, 2.92, 3.36}, 0.316},
    {{-20.51, -16.03, 5.34, 5.78}, 0.316},
    {{-20.51, -16.03, 5.78, 6.23}, 0.158},
}};

inline constexpr std::array<RainHouseTree, 6> RainHouseTrees{{
    {-42,    -10.75, 6.9,  -1.77,  0.197, 0x506E32, false},
    {-31.25, -10.91, 4.82, -1.97,  0.212, 0x658131, true},
    {-38.31,  11.31, 6.33, -0.84,  0.216, 0x96372B, true},
    {-17.77, -11.74, 6.16, -1.94,  0.248, 0x7F2D23, true},
    { 21.4,   -7.72, 4.26, -2.55,  0.261, 0x476F36, false},
    { 23.47,   7.07, 3.91,  0.817, 0.236, 0x6A7E2E, true},
}};
// clang-format on

bool insideDeckPolygon(double x, double z);  // on the platform
