// Views from far away, over the whole valley and the lands around it. World coordinates.
#pragma once

#include "album/study_makers.h"

// clang-format off
inline constexpr StudyView ValleyFromAfar[] = {
    {"valley-return", {3500, 900, -1900}, {600, 800, -900}, GreyForm},         // back up the valley
    {"west-exit", {-2500, 1150, 1900}, {-6694.5, 272.1, 2387.7}, GreyForm},    // the way out to the west
    {"north-exit", {-1450, 1750, 1500}, {-1616, 1225.9, 3683.9}, GreyForm},    // to the north
    {"east-exit", {2400, 1250, 1300}, {5000, 300, 3200}, GreyForm},            // to the east
    {"south-exit", {-2300, 720, -2450}, {-2164.3, 122.8, -6114.6}, GreyForm},  // to the south, past the camp
    {"cloud-pass", {1800, 2300, 3400}, {-2600, 1500, 4600}, GreyForm},         // pass between the northern massifs
    {"bellows", {-1150, 1450, 1350}, {-1384, 756.8, 2216.5}, GreyForm},        // ribs like bellows
    {"heights", {-900, 2300, 2300}, {-209.8, 2146.6, 4370.5}, GreyForm},       // the highest summits
    {"heights-light", {-900, 2300, 2300}, {-209.8, 2146.6, 4370.5}},           // the same in light
    {"wide-west", {-4200, 2600, -2600}, {-170.9, 969.2, -489.5}, EastForm},    // wide, from the west
    {"wide-east", {4200, 2600, -3200}, {136.9, 955.4, -491.3}, EastForm},      // wide, from the east
    {"far-south", {0, 3200, -9000}, {0, 1016.7, -1722.5}, GreyForm},           // from far in the south
    {"far-north", {0, 4200, 9500}, {0, 2652.6, 4857.6}, GreyForm},             // from far in the north
    {"cloud-top", {2300, 3600, -3800}, {0, 2000, 1500}},                       // above the clouds
    {"storm-wall", {-700, 1700, -2600}, {-3200, 1720, -900}},                  // the wall of cloud over the valley of the Wind Steps
};

inline constexpr StudyView OuterLands[] = {
    {"south-sun", {300, 1100, -1700}, {180, 1665, -300}},                      // from the south against the sun
    {"outer-nw", {-9000, 2600, 7000}, {-15000, 900, 13000}, GreyForm},         // outer lands north-west
    {"outer-se", {8000, 2400, -8000}, {14000, 900, -14000}, GreyForm},         // outer lands south-east
    {"outer-vista", {12000, 3200, -3000}, {239.8, 946, -60}, EastForm},        // the middle from the outer lands
    {"outer-saddle", {-27771, 2840, 21851}, {-25457, 1280, 17264}, GreyForm},  // a saddle of the outer lands
    {"trail-pan", {2350, 124.3, -1390}, {1100, 700, -1100}, GreyForm},         // from the start along the trail
    {"look-north", {0, 1900, 300}, {0, 1582.2, 4034.5}, GreyForm},             // north from the summit
    {"look-south", {0, 1950, -300}, {-300, 900, -5000}, GreyForm},             // south from the face
    {"distant-clay", {0, 2950, -1250}, {0, 1372.2, -109.4}, GreyForm},         // the face from afar
    {"filter-west", {-932, 1420, -189}, {-2270, 762, -2431}, BlackForm},       // the western shoulder against the light
    {"filter-east", {1200, 1300, -1404}, {890, 930, 2106}, BlackForm},         // the eastern slope against the light
};
