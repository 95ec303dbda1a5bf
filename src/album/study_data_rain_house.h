// Views of the Rain House and of the rock that bears it.
#pragma once

#include "album/study_makers.h"

// clang-format off
// From the position of the site.
inline constexpr StudyView RainHouseApproach[] = {
    {"berth-air", {264, 115, -279}, {-6, 1, 0}},               // on the way in
    {"berth-high", {120, 250, -150}, {-9.9, 0.2, -0.1}},       // high above
    {"berth-turn", {250, 74, 120}, {-8, 2, 0}},                // turning in
    {"berth-final", {120, 28, 0}, {0, 1, 0}},                  // last straight
    {"berth-dip", {150, -12, -75}, {55.3, -0.6, -27.6}},       // too low, just under the rim
    {"berth-track", {330, 60, 0}, {0, 1, 0}},                  // on the line of the berth
    {"berth-close", {48, 11, -14}, {0, 1, 0}},                 // over the balustrade
    {"berth-far", {470, 130, -150}, {0, 20, 0}},               // first sight
    {"berth-near", {70, 24, -44}, {0, 1, 0}},                  // near
    {"berth-astern", {-58, 14, 4}, {9.7, 0.1, 0}},             // over the house to the berth
    {"berth-west", {-140, 60, -110}, {-10.2, 0.1, -0.2}},      // from the west
    {"house-plan", {-34, 46, -8}, {-34, 5.94, -1.03}},         // the house from above
    {"house-gate", {-11, 1.7, 0}, {-24, 2.2, 0}},              // the way in from the berth
    {"house-steps", {-12, 1.7, 8}, {-19.5, 0.5, 4}},           // steps beside the ramp
    {"house-right", {-17, 2.4, 14}, {-30.19, 2.48, 6.58}},     // right side
    {"house-ramp", {-11, 1.7, 4.3}, {-20, 0.8, 4.3}},          // ramp
    {"house-entry", {-22.8, 2.35, 0}, {-40, 2, 0}},            // over the threshold
    {"house-seat", {-38.2, 2.25, 0.3}, {-41.89, 1.5, -2.88}},  // seats with cushions along the western screen
    {"house-screen", {-33, 2.2, -2.6}, {-37, 2.3, -6.2}},      // the pierced wall, the valley behind it
    {"house-garden", {-22, 3, -20}, {-30.8, 1.9, -11.93}},     // garden
    {"house-west", {-64, 5, -8}, {-43.68, 2.88, -1.23}},       // from the west
    {"berth-path", {31, 1.7, 0}, {0, 0.4, 0}},                 // path from the terrace
    {"berth-rail", {29, 2.1, -7.5}, {31.54, 0.91, -2}},        // balustrade at the edge
    {"berth-corner", {17, 2, 12}, {12.38, 2, 8.64}},           // post at the corner
    {"berth-back", {-10, 30, 40}, {-5.03, 0.18, 0.24}},        // from the cliff behind
};

// World coordinates from here on.
inline constexpr StudyView RainHouseRockEast[] = {
    {"terrace-east", {-1030.7, 1376, -548}, {-1389, 1273.6, -326.1}, GreyForm},  // the rock of the Rain House from the east
    {"col-east", {-420, 798.2, 150}, {-1170.1, 637.2, -121.1}, GreyForm},        // into the pass from the east
};

inline constexpr StudyView RainHouseRock[] = {
    {"col-south", {-1030, 1260, -1500}, {-850, 650, 0}, EastForm},                 // the pass from the south
    {"col-high", {-700, 1750, -1400}, {-950, 600, -200}, GreyForm},                // from high above
    {"col-before", {-900, 1029.2, -1100}, {-950, 800, 0}, GreyForm},               // before the pass
    {"col-out", {-980, 485.3, 150}, {-1080, 300, 1700}, GreyForm},                 // out of it
    {"terrace-west", {-2150.7, 1616, -788}, {-1487.1, 1312.7, -314}, GreyForm},    // from the west
    {"terrace-near", {-1270.7, 1336, -438}, {-1410, 1305, -321.8}, GreyForm},      // near
    {"terrace-high", {-1150.7, 1736, -688}, {-1450.5, 1316.2, -288.2}, GreyForm},  // high
    {"terrace-low", {-1870.7, 1086, -908}, {-1475, 1312.1, -324}, GreyForm},       // from below
    {"west-ledge", {-1780.7, 1376, -618}, {-1570.7, 1336, -308}, EastForm},        // the ledge west of the house
};
