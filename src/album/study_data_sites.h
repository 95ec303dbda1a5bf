// Views of the three sites, from the position of the site.
#pragma once

#include "album/study_makers.h"
#include "world/layout/sites.h"

// clang-format off
inline constexpr SiteView SiteArrivals[] = {
    {"camp-boards", FoldCamp, {-0.13, 2.332, 36.45}, {1.23, 0.743, 37.14}},  // the boards of the covered bridge
    {"camp-moor", FoldCamp, {-12.2, 1.65, -19}, {-3.2, 2.6, -2}},            // the berth, its standard in front
    {"camp-shop", FoldCamp, {-5.3, 1.65, 6.2}, {-13.61, 1.54, 13.62}},       // the open workshop
    {"wind-rim", WindSteps, {5, 2.7, 31.5}, {-45, -1.5, 45}},                // along the rim of the shelf
    {"rain-forecourt", RainHouse, {-9, 1.65, 5.2}, {-30, 2, -0.6}},          // berth, steps and hall
    {"rain-enter", RainHouse, {-20.9, 2, 0.9}, {-34, 1.9, -0.9}},            // through the posts into the hall
    {"rain-nook", RainHouse, {-36.2, 2.3, 2.6}, {-41.72, 1.7, 5.19}},        // the corner between the pierced walls
    {"rain-seat", RainHouse, {-39.8, 2.05, 1.35}, {-42.5, 1.4, -0.1}},       // a cushioned seat before a pierced wall
    {"rain-cistern", RainHouse, {-26.3, 1.5, 8.8}, {-32.45, 0.3, 9.48}},     // the long basin beside the hall
    {"rain-lotus", RainHouse, {-32.4, 0.95, 8.7}, {-32.88, 0.22, 9.42}},     // pads in the basin
    {"rain-cotton", RainHouse, {-33.5, 2.05, 4.6}, {-33, 1.34, 5.5}},        // the cloth of a cushion
    {"rain-chart", RainHouse, {-28.35, 2.5, -4.3}, {-28.35, 1.7, -5.14}},    // the map table
};

inline constexpr SiteView SiteWalks[] = {
    {"rain-dial", RainHouse, {-26.1, 2.4, 0.9}, {-28, 0.76, -1.1}},        // the dial in the floor under the bell
    {"rain-bell", RainHouse, {-30.7, 2.35, -3.2}, {-28, 2.7, -1.17}},      // the bell
    {"rain-cord", RainHouse, {-27.45, 1.95, -0.05}, {-28, 1.72, -1.17}},   // its cord and handle
    {"wind-turn", WindSteps, {1.4, 1.75, -13.4}, {-7, 0.4, -18.7}},        // the walk turns west
    {"wind-stair", WindSteps, {-13.2, 1.62, -16.9}, {-20.6, 1.3, -17.9}},  // the stair to the terrace
    {"wind-porch", WindSteps, {-8.6, 1.62, -1.1}, {-20, 1.9, -2.8}},       // the covered ramp
    {"wind-flight", WindSteps, {-16.6, 1.5, 4}, {-17.91, 1.17, -0.31}},    // the ramp from the garden
    {"wind-elbow", WindSteps, {-23.4, 2.5, -19.3}, {-28, 1.8, -9}},        // terrace and gallery meet
    {"wind-bell", WindSteps, {-25.9, 2.5, 11.3}, {-28.26, 2.7, 8.12}},     // the bell
    {"wind-map", WindSteps, {-7, 60, 1}, {-7.3, 0, 5}},                    // the whole place as on a map
};

inline constexpr SiteView SiteCorners[] = {
    {"wind-row", WindSteps, {-25.3, 2.5, 27.2}, {-27.5, 2.2, -14}},     // the row of posts
    {"camp-flight", FoldCamp, {0.9, 1.65, 12.8}, {0, 1.9, 25}},         // the ramp to the covered bridge
    {"camp-brake", FoldCamp, {12, 1.6, 15.5}, {9.5, 0.8, 23}},          // the thicket beside the bridge
    {"camp-low", FoldCamp, {8, -1.2, 44}, {2.42, 0.29, 39.04}},         // the bridge from the water
    {"camp-work", FoldCamp, {-14.9, 1.85, 15.6}, {-14.9, 1.35, 14.1}},  // the laid work table
    {"camp-toe", FoldCamp, {4.9, 0.85, 14.4}, {0.2, 0.3, 19.2}},        // the foot of the ramp
    {"camp-arch", FoldCamp, {0, 2.35, 30.2}, {0, 2.45, 50}},            // arch behind arch on the bridge
    {"camp-gap", FoldCamp, {-19, 2, 40}, {-2.4, 2.52, 38.25}},          // the gap between the two roofs
    {"camp-river", FoldCamp, {1.5, 2.35, 38}, {1.96, 2.29, 38.13}},     // the river from the gap
    {"camp-bell", FoldCamp, {3.9, 2.35, 58.4}, {1.19, 2.75, 61.33}},    // the bell
    {"camp-back", FoldCamp, {-2.5, 2, 74}, {0.5, 2.4, 56}},             // back over the island to the lodge
};

// With bells rung, the weather front and the wind of the pass.
inline constexpr SiteBellView LanternAnswers[] = {
    // slack banner and dark lantern, behind them the storm
    {{"wind-spent", WindSteps, {8.5, 1.65, 12.1}, {11.97, 3.43, 10.7}}, 1, 1, 0.05},
    // a jade lantern burns, behind it those of bell and gallery
    {{"wind-answer", WindSteps, {-28.5, 2.3, -0.9}, {-27.95, 3.25, 4.6}}, 2, 0, 1},
    // the amber lantern burns over the bell
    {{"rain-answer", RainHouse, {-26.7, 2.4, 1.2}, {-28.4, 3, -1.3}}, 1, 0.3, 1},
    // the orange lanterns burn round the bell
    {{"camp-answer", FoldCamp, {-0.9, 2.35, 51.9}, {0.7, 3.25, 61.3}}, 3, 0, 1},
};

inline constexpr SiteBellView LitChart[] = {
    {{"rain-lit-chart", RainHouse, {-29, 2.4, -6.8}, {-28.1, 1.95, -3.4}}, 1, 0.9, 1},  // the table, behind it the burning lantern
};
