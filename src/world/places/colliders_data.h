// The boxes of the mooring sites. Metres from the site's position, heights too.
#pragma once

#include <span>

#include "world/layout/colliders.h"
#include "world/layout/lamps.h"
#include "world/layout/rain_house.h"

// clang-format off
//     x0       x1      z0      z1     y0     y1
inline constexpr ColliderBox rainHouseBuilding[] = {
    {-43.22, -42.29,  -5.95,   5.95,  0.75,  3.83 },  // counters with racks
    {-42.51, -31,      5.24,   6.14,  0.75,  3.83 },
    {-43,    -39,     -6.12,  -5.26,  0.75,  3.83 },
    {-35,    -31,     -6.12,  -5.26,  0.75,  3.83 },
    {-29.5,  -26.5,   -5.59,  -4.63,  0.75,  1.857},  // map table
    {-43.92, -24.08,  -6.92,   6.92,  3.93,  5.46 },  // roof
    { 11.04,  11.96,  -8.63,  -7.71,  0,     4.22 },  // mooring posts
    { 11.04,  11.96,   7.71,   8.63,  0,     4.22 },
    { 31.843, 32.127, -9,      9,     0,     1.044},  // balustrade
    { 26.8,   31.985, -9.124, -8.876, 0,     1.044},
    { 26.8,   31.985,  8.876,  9.124, 0,     1.044},
};

// The named spans below cut this table by index, so the order of rows matters. The main roofs meet
// edge to edge at z = -13.36, 6.25 and 11.34. The inner rail breaks off from z = -4.19 to -1.01,
// which leaves 3.18 m open where the ramp comes in under the fifth roof.
inline constexpr ColliderBox windStepsBuilding[] = {
    {-31.62, -20.39, -21.6,  -13.36, 4.19,  7.65 },  // roofs
    {-31.31, -22.69, -13.36,   6.25, 4.087, 6.19 },
    {-31.67, -22.33,   6.25,  11.34, 4.38,  8.36 },
    {-31.31, -22.69,  11.34,  29.43, 4.087, 6.19 },
    {-22.69, -13.31,  -4.94,  -0.26, 3.74,  4.81 },
    {-30.46, -30.29, -20.26,  28.32, 0.912, 1.982},  // rails
    {-23.68, -23.51, -14,     -4.19, 0.912, 1.982},
    {-23.68, -23.51,  -1.01,  28.32, 0.912, 1.982},
    {-30.46, -23.51,  28.21,  28.43, 0.912, 1.982},
    {-30.46, -20.91, -20.41, -20.23, 0.912, 1.982},
    {-23.51, -20.91, -14.2,  -14.01, 0.912, 1.982},
    {-30.11, -29.9,  -13.91,  -9.66, 0.912, 4.12 },  // screens
    {-24.1,  -23.88,   0.21,   3.83, 0.912, 4.12 },
    {-30.17, -29.97,   9.53,  15.12, 0.912, 4.12 },
    {-30.32, -29.27, -10.1,   -6.9,  0.912, 1.702},  // divans
    {-30.32, -29.27,   1.1,    5.1,  0.912, 1.702},
    {-24.68, -23.73,  11.9,   14.91, 0.912, 1.702},
    {-30.32, -29.27,  18.5,   21.8,  0.912, 1.702},
};
// Cut by index as well. The rails at z = 53 leave x = -2.37 to 2.37 open for the bridge, and those
// near z = 68 leave -2.69 to 0.64, a way of 3.33 m. The lodge's rails reach 5.244, the underside
// of its roof, so they act as walls.
inline constexpr ColliderBox foldCampBuilding[] = {
    {-23.99,  -8.43,  10.86,  21.94,  3.32,  6.02 },  // roofs
    { -3.04,   3.04,  21.76,  35.5,   3.79,  5.63 },
    { -3.04,   3.04,  40.5,   54.16,  3.79,  5.63 },
    { -7.13,   7.13,  52.1,   68.96,  5.244, 8.49 },
    {-22.23, -18.58,  17.87,  19.44,  0.732, 1.802},  // two tables, two divans
    {-16.13, -13.64,  12.62,  14,     0.732, 1.802},
    { -5.64,  -4.19,  62.41,  65.86,  0.732, 1.802},
    {  4.46,   5.54,  62.48,  65.96,  0.732, 1.802},
    { -2.32,  -2.13,  23,     53,     0,     3.57 },  // rails
    {  2.13,   2.32,  23,     53,     0,     3.57 },
    { -6.18,  -2.37,  53,     53.19,  0.732, 5.244},
    {  2.37,   6.18,  53,     53.19,  0.732, 5.244},
    { -6.18,  -5.99,  53.17,  67.86,  0.732, 5.244},
    {  5.99,   6.18,  53.17,  67.86,  0.732, 5.244},
    { -6.18,  -2.69,  67.81,  68,     0.732, 5.244},
    {  0.64,   6.18,  67.81,  68,     0.732, 5.244},
    { -5.78,  -5.54,  62.35,  66.07,  0.732, 1.53 },  // screens
    {  5.54,   5.78,  61.24,  66.1,   0.732, 1.53 },
    {-22.82, -22.57,  12.09,  19.18,  0,     1.57 },
    { -3.468, -2.352, 57.732, 58.848, 0.732, 2.272},
};

// Posts that carry roofs, and the standards beside the berths.
inline constexpr PlanPoint windStepsGalleryPosts[] = {
    {-29.88, -19.41}, {-29.88, -14.54}, {-29.88, -9.18}, {-29.88, -4.83}, {-29.88, -0.37}, {-29.88, 4.27},
    {-29.88,   9   }, {-29.88,  15.54}, {-29.88, 21.2 }, {-29.88, 25.19},
    {-24.12, -14.54}, {-24.12,  -9.18}, {-24.12, -4.83}, {-24.12, -0.37}, {-24.12,  4.27}, {-24.12, 9   },
    {-24.12,  15.54}, {-24.12,  21.2 }, {-24.12, 27.59},
};
// Three pairs, one post on each side of the ramp. buildWindSteps ends them at 3.91, inside the
// roof that begins at 3.74.
inline constexpr PlanPoint windStepsRampPosts[] = {
    {-21.87, -4.542}, {-21.87, -0.658}, {-17.87, -4.542}, {-17.87, -0.658}, {-14.21, -4.542}, {-14.21, -0.658},
};
// Taken from the lamp table, so the boxes move with the lamps; its rows 4 and 5 must remain the
// standards.
inline constexpr PlanPoint windStepsStandards[] = {
    {WindStepsLamps[4].x, WindStepsLamps[4].z}, {WindStepsLamps[5].x, WindStepsLamps[5].z},
};

// The z of the bridge posts, 6 m apart along the rails. buildFoldCamp sets two in each row, at x =
// -2.21 and 2.21, which makes 12.
inline constexpr double foldCampBridgeRows[] = {23, 29, 35, 41, 47, 53};
// The middle posts differ in z, 61.776 and 60.44, so one side cannot be mirrored from the other.
inline constexpr PlanPoint foldCampLodgePosts[] = {
    {-5.52, 54.14}, {-5.52, 61.776}, {-5.52, 66.77}, {5.52, 54.14}, {5.52, 60.44}, {5.52, 66.77},
};
// Two rows of three under the first roof. They end at 3.63, which is 0.31 m inside a roof that
// begins at 3.32.
inline constexpr PlanPoint foldCampWorkshopPosts[] = {
    {-22.53, 11.97}, {-22.53, 19.97}, {-16.57, 11.97}, {-16.57, 19.97}, {-10.05, 11.97}, {-10.05, 19.97},
};
inline constexpr PlanPoint foldCampStandards[] = {
    {FoldCampLamps[9].x, FoldCampLamps[9].z}, {FoldCampLamps[10].x, FoldCampLamps[10].z},
};
// clang-format on

// The rows above by kind, for those who build them.
inline constexpr std::span rainHouseCounters = std::span(rainHouseBuilding).first<4>();
// The tables have a fixed extent, so a span past the end fails to compile, but a row inserted or
// moved shifts the kinds unnoticed. Here 5 roofs, 6 rails, 3 screens and 4 divans start at 0, 5,
// 11 and 14 and fill the 18 rows.
inline constexpr std::span windStepsRoofs = std::span(windStepsBuilding).first<5>();
inline constexpr std::span windStepsRails = std::span(windStepsBuilding).subspan<5, 6>();
inline constexpr std::span windStepsScreens = std::span(windStepsBuilding).subspan<11, 3>();
inline constexpr std::span windStepsDivans = std::span(windStepsBuilding).subspan<14, 4>();
inline constexpr std::span foldCampRoofs = std::span(foldCampBuilding).first<4>();
inline constexpr std::span foldCampTablesAndDivans = std::span(foldCampBuilding).subspan<4, 4>();
// Two kinds share this span: the first two rows flank the bridge and start at 0, the other six
// enclose the lodge and start at 0.732.
inline constexpr std::span foldCampRails = std::span(foldCampBuilding).subspan<8, 8>();
// Rows 16 to 18. Row 19, about 1.12 m square, belongs to no span, though buildFoldCamp still makes
// it solid with the whole table.
inline constexpr std::span foldCampScreens = std::span(foldCampBuilding).subspan<16, 3>();
