// Views of the ghat at Reed Bend, in the ghat's frame.
#pragma once

#include "album/study_makers.h"

// clang-format off
inline constexpr StudyView GhatViews[] = {
    {"ghat-way", {0, 1.6, -34.4}, {0, 1.31, -15}},                 // the way to the hall
    {"ghat-entry", {2.4, 1.5, -35.2}, {-0.6, 0.8, -29.4}},         // the way in: boardwalk between the two tall lamp stands
    {"ghat-pool", {1.5, 1.75, -17.9}, {3.4, 0.75, -19.85}},        // the fountain basin
    {"ghat-fall", {1.3, 0.62, -19.3}, {2.5, 0.4, -19.82}},         // the basin's overflow into the runnel
    {"ghat-jet", {3, 1.35, -18.45}, {3.35, 1.08, -19.82}},         // the jet from the brass spout
    {"ghat-lotus", {3.05, 1.38, -18.95}, {3.42, 0.69, -19.66}},    // the lotus on the basin
    {"ghat-trough", {2.6, 0.95, -20.9}, {2.21, 0.12, -23.61}},     // the runnel along the boardwalk
    {"ghat-lamp", {5.6, 1.25, -32.5}, {3.85, 0.95, -30.67}},       // one lamp stand, whole
    {"ghat-wick", {3.25, 2.07, -31.25}, {3.85, 1.78, -30.67}},     // burning wicks in the dish
    {"ghat-bank", {-8.4, 0.3, -34.2}, {-12.8, -2.1, -28.4}},       // bank and stones where the steps enter the water
    {"ghat-root", {-7, 1.35, -24.2}, {-9.6, -0.7, -21.7}},         // the red tree's foot on the bank
    {"ghat-source", {1.55, 0.8, -24.4}, {3, 0.85, -19.8}},         // up the runnel to the fountain, source of all the water
    {"ghat-channel", {-1.2, 1.35, -28.3}, {-5.6, 0.11, -28.9}},    // the cross channel towards the river
    {"ghat-rose", {-1.7, 1.8, -27.9}, {-4.53, 0, -26.3}},          // the rosette in the paving
    {"ghat-step", {-13.2, -0.75, -25.6}, {-8.5, -0.5, -26.7}},     // the steps, from the water up
    {"ghat-look", {-11.4, 0.05, -26.6}, {-20.5, 1.8, -9}},         // the look-out from the steps to the far falls
    {"ghat-lip", {-9.75, 0.4, -27.95}, {-8.1, -0.2, -28.96}},      // lip after lip: the channel falls beside the steps
    {"ghat-down", {-6.85, 1.85, -25.1}, {-10.42, -1.12, -26.75}},  // down the steps into the water
    {"ghat-wing", {-21, 1.5, -37}, {-8.74, -0.48, -26.63}},        // the whole flank from the river
    {"ghat-over", {-9, 12, -40}, {-2, 0, -25}},                    // the whole place from above
};
