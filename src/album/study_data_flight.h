// Moments in flight, above the clouds and in the hall. Positions in the world.
#pragma once

#include "album/journey_studies.h"

// clang-format off
inline constexpr RigView FlightRigs[] = {
    // up to the twin falls
    {"falls", {1673.0752588, 371.2593982, -1215.2010429}, {-152.852763, 68.9255666, -23.5393434}, -1.7964049, 0.1959282, -1.7964049, -0.0050583, 0, 0, 1, 0, 0, 18.0907101},
    // towards the crown of the Fold
    {"crown", {668.7, 1590, -47.8}, {-117.8, 4, 50}, -1.169, -0.342, -1.169, 0.02, 0, 0, 1, 0, 0, 600},
    // first sight of the Rain House on its ledge
    {"pavilion", {-1152.9, 1442, -246.2}, {-83.8, -6, -5.9}, -1.641, -0.44, -1.641, -0.05, 0, 0, 1, 0, 0, 625},
    // the last metres over the apron of the Rain House
    {"apron", {-1367.9, 1352, -310}, {-20.3, -4, 8.6}, -1.169, -0.424, -1.169, 0, 0, 0, 1, 0, 0, 655},
    // through the dawn rain to the Rain House
    {"rain", {-1343.9, 1394, -394.1}, {-36.4, -4, 50.2}, -0.628, -0.511, -0.628, 0.1, 0, 0, 1, 0, 0, 522},
    // out over the saddle, the Fan Table ahead
    {"saddle", {-2230, 1240, -640}, {-113.1, 0, 40}, -1.231, -0.07, -1.231, 0.03, 0, 1, 1, 0, 0, 610},
    // thrown on its side by the storm on the high pass
    {"gust", {-2250, 900, -900}, {-136, 8, -63.4}, -2.007, -0.03, -2.007, 0.42, 0.25, 1, 0.62, 1, 0, 229},
    // the Fan Table's face ahead
    {"fan", {-3106.6, 1130, -89.7}, {-105.1, 0, 53.6}, -1.1, -0.165, -1.1, -0.08, 0, 1, 1, 0, 0, 596},
    // low over the top of the Fan Table
    {"table", {-3420, 1330, 420}, {-95.6, 0, -9}, -1.664, -0.13, -1.664, 0, 0, 1, 1, 0, 0, 600},
    // the Wind Steps on their hill
    {"steps", {-4832.3, 774, -1093.9}, {-56.3, -6, -14}, -1.815, -0.368, -1.815, -0.06, 0, 1, 1, 0, 0, 640},
    // the Long Fold, whole
    {"fold", {-2815.2, 720, -3480}, {-101.6, 0, 71.1}, -0.96, -0.155, -0.96, 0.1, 0, 2, 1, 0, 0, 590},
    // low over the water to the ford before Fold Camp
    {"ford", {-2760, 134, -3790}, {19.2, -2, -37.4}, 2.667, -0.16, 2.667, 0, 0, 2, 1, 0, 0, 640},
    // down to Fold Camp between its channels
    {"camp", {-2436.9, 183, -3872.7}, {-71.1, -7, -11.3}, -1.728, -0.354, -1.728, 0.05, 0, 2, 1, 0, 0, 625},
    // eastward from the camp into the dawn
    {"east", {-1500, 760, -3300}, {121.5, 3, 46.3}, 1.207, -0.03, 1.207, 0, 0, 3, 1, 0, 0, 500},
    // dusk, Reed Bend ahead and the twin falls behind it
    {"home", {2540.8, 156, -1423.1}, {-59.3, -3, 18.1}, -1.274, -0.049, -1.274, 0.05, 0, 3, 1, 0, 0, 164},
    // just off the berth at Reed Bend
    {"lift", {2366, 140, -1399}, {-5.6, 9, 2.2}, -1.195, 0.02, -1.195, 0, 0, 0, 1, 0, 0, 17},
    // the Rain House from above
    {"over-rain", {-1431.9, 1425, -355.6}, {-3.4, 0, 21.7}, -0.157, -0.802, -0.157, 0, 0, 0, 1, 0, 0, 600},
    // westward into the dusk
    {"west", {-700, 1260, -900}, {-137.9, 0, -24}, -1.743, 0.02, -1.743, 0, 0, 0, 1, 0, 0, 176},
    // towards the veil of the outer fall
    {"veil", {-3330, 640, -1010}, {-6.1, 0, 69.7}, -0.087, 0.04, -0.087, -0.05, 0, 1, 1, 0, 0, 620},
    // below the storm shelf, which hangs ahead
    {"shelf", {-2060, 830, -1000}, {-103.3, 0, 37.8}, -1.22, 0.1, -1.22, 0, 0, 1, 1, 1, 0, 229},
    // inside the shelf, its wind spent
    {"pressure", {-2870, 1080, -1050}, {-1.8, 0, 120}, -0.015, 0, -0.015, -0.22, 0, 1, 0.1, 1, 0, 241.79},
    // over the last ridge before the Wind Steps
    {"crest", {-4280, 830, -640}, {-90.9, 12, -65.4}, -2.194, -0.05, -2.194, 0.06, 0, 1, 1, 0, 0, 600},
    // a steep turn round the Fan Table
    {"table-turn", {-4750, 1040, -420}, {71.8, 0, 57.5}, 0.896, -0.08, 0.896, 0.49, -0.6, 1, 1, 0, 0, 684},
    // up from Fold Camp, the Long Fold ahead
    {"camp-rise", {-2640, 170, -3930}, {-8.1, 12, 28.9}, -0.273, 0.16, -0.273, 0, 0, 3, 1, 0, 0, 640},
    // away from Reed Bend, up the river to the twin falls
    {"outbound", {2235, 172, -1350}, {-70, 7, -1}, -1.585, 0.08, -1.585, 0, 0, 0, 1, 0, 0, 640},
    // nose down to the river
    {"dive", {1560, 640, -1200}, {135.9, -70, -33.8}, 1.814, -0.62, 1.814, 0, 0, 0, 1, 0, 0, 104},
    // skimming the bank below the rapid
    {"bank-near", {1880, 233.6, -1255}, {-59.9, 0, 3.2}, -1.517, 0.03, -1.517, -0.3, 0.3, 0, 1, 0, 0, 655},
};

// From the centre of the sky seam.
inline constexpr SeamView SeamViews[] = {
    {"fault-creek", {1537, -808, -11}, {0, -140, 0}, 39, true, true},     // from the helm, far below it
    {"fault-east", {1050, 40, 260}, {0, 0, 0}, 100, false, false},        // the seam from the east
    {"fault-west", {-900, -60, -160}, {0, 0, 0}, 100, false, false},      // the seam from the west
    {"fault-north", {120, 80, 860}, {0, 0, 0}, 100, false, false},        // the seam from the north
    {"fault-lean", {-300, -330, 30}, {50, 20, -40}, 100, false, false},   // from below: how far it leans
    {"fault-rain", {430, -230, 300}, {0, -60, 0}, 552, false, false},     // the seam in the morning rain
    {"fault-tear", {64, -20, 24}, {-8, 80, -30}, 100, false, false},      // close by: the torn edge
    {"fault-cross", {-30, -190, 96}, {40, 200, -70}, 100, false, false},  // along the seam from its foot, crossing under it
    {"fault-top", {190, 640, 160}, {30, 120, -60}, 100, false, false},    // from above its upper end, the land below
    {"fault-turn", {330, -330, -470}, {0, -40, 0}, 160, false, false},    // from the south-east at dusk: the twist
};

inline constexpr HeldHallView HighAbove[] = {
    {"shroud", {2368, 3222, -1427}, -1.717, 0.36, 51, false},         // the shroud of cloud over the valley
    {"upper-white", {1900, 2720, -1700}, -1.45, -0.07, 66, false},    // the hall just above white cloud tops
    {"rift", {600, 3300, -1500}, -1.35, -0.85, 66, false},            // through a rift in the cloud: the valley below
    {"east-tip", {1200, 7700, -1500}, 1.5, -0.5, 66, false},          // the eastern end: the land stops at the wrist
    {"beyond", {-6500, 7700, -2000}, -1.72, -0.36, 66, false},        // beyond the land's edge: four fingers
    {"inside-beyond", {13500, 7900, -3400}, -1.42, -0.12, 66, true},  // from the helm: fingertips rise above the clouds
    {"fold-back", {-12500, 7700, -4200}, 1.35, -0.4, 66, false},      // back from the fingers' folds to the land in the palm
    {"palm-side", {-2400, 8200, -15500}, 0, -0.44, 66, false},        // the hand from its side, the valley on it
    {"palm-pass", {-25500, 7000, -1000}, 1.5, -0.36, 66, false},      // the way in between two fingers, towards the palm
    {"palm-descent", {-1500, 11000, -1500}, -1.45, -1.2, 66, false},  // down towards the palm: only land and rim
    {"palm-court", {1800, 7700, 5200}, -2.35, -0.72, 66, false},      // the land like a court within the palm's rim
    {"cupped", {13500, 7900, -3400}, -1.42, -0.32, 66, false},        // from the wrist: the hand is cupped
    {"wide-open", {6500, 20314, -15500}, -0.62, -0.88, 66, false},    // the whole open hand from 20,314 m
    {"over-ember", {6000, 9000, -10500}, -0.75, -0.6, 172, false},    // the hand at dusk, glowing like embers
    {"among", {-17000, 6600, 8800}, -2.3, -0.42, 66, false},          // among the fingers
    {"blue", {7200, 9800, 9300}, -2.35, -0.62, 100, false},           // over thumb and palm into the blue
};

inline constexpr HeldHallView PalmRim[] = {
    {"palm-rim", {-1500, 7700, -8700}, 0.1, -0.72, 66, false},  // the rim of the palm, where the land ends
};

// The hall hangs above the Wind Steps.
inline constexpr HallPoseView LookoutMoments[] = {
    {"brace", -3.05, 14630, -1.39, -1.571, 62, false, -2},       // held fast at the open side, the land far below
    {"brace-high", -3.05, 6200, -0.5, -1.571, 640, false, -2},   // high above the clouds, looking out
    {"brace-lean", -3.05, 1500, -0.22, -1.9, 640, true, -2},     // leaning far out, seen from behind
    {"brace-turn", -3.05, 1180, -0.34, -0.15, 620, false, -2},   // turned forward, along the hull
    {"brace-rail", -2, 1180, -0.3, -1.05, 620, false, -2},       // the rail beside the open landing
    {"brace-over", -3.05, 820, -1.3, -1.571, 655, false, -2},    // the Wind Steps straight below
    {"brace-cold", -3.05, 14630, 0.02, -0.45, 344, false, -2},   // stars and the sea of cloud
    {"brace-low", -3.05, 735, -0.35, -1.571, 690, false, -2},    // just above the roofs of the Wind Steps
    {"lamp-set", -2.75, 745, -0.48, -2.38, 196, false, -0.5},    // the lamp hung on its arm, unlit, at dusk
    {"lamp-hang", -3.05, 900, -1.05, -2.2, 196, false, -0.5},    // the lamp lowered over the side, unlit
    {"lamp-light", -3.05, 900, -1.15, -2.2, 300, false, 299.7},  // its wick catches fire
    {"lamp-petals", -3.05, 14630, -1.1, -2, 300, false, 295},    // its flame sheds petals of fire
    {"lamp-side", -1.2, 745, -0.15, -2.45, 300, true, 250},      // the player beside the burning lamp
    {"lamp-ash", -2.3, 745, -0.35, -2.2, 400, false, 250},       // burning in the ash fall
    {"lamp-rain", -1.7, 745, -0.25, -2.1, 530, false, 250},      // burning in the dawn rain
    {"lamp-tied", 0.2, 745, -0.1, -1.86, 612, false, 250},       // safe between the red posts in the clear morning
};

inline constexpr HallInteriorView Rooms[] = {
    // the open stair from the deck
    {"open-stair", WalkZone::deck, {1.91, 0, 3.41}, Pi, 0.257, false, false, 13.27},
    // the upper deck and the world beyond its rail
    {"lookout", WalkZone::lookout, {-0.9, 0, -4.2}, -0.5, -0.08, false, false, 640},
    // the open landing on the port side
    {"ledge", WalkZone::lookout, {-2.4, 0, -3.8}, -1.571, -0.35, false, false, 610},
    // the daybed under the open stern window
    {"bed-open", WalkZone::lowerRoom, {0.1, 0, -2.7}, Pi, -0.3, false, false, 640},
    // the same, its shutters fastened
    {"bed-closed", WalkZone::lowerRoom, {0.1, 0, -2.7}, Pi, -0.3, false, true, 640},
    // the repair bench
    {"bench", WalkZone::lowerRoom, {0.9, 0, -4.3}, 1.75, -0.42, false, false, 640},
    // dial and tools on the bench, from its end
    {"tool-side", WalkZone::lowerRoom, {1.75, 0, -3.4}, 2.75, -0.62, false, false, 640},
    // the coil locker, empty
    {"locker-side", WalkZone::lowerRoom, {-1, 0, -3.4}, -2.2, -0.4, false, false, 640},
    // aft through the stern opening
    {"look-tow", WalkZone::deck, {0, 0, -5.2}, Pi, -0.05, false, false, 630},
};

inline constexpr HallInteriorView RoomsInWeather[] = {
    // the coil in its locker, shutters fastened
    {"stowed", WalkZone::lowerRoom, {-1, 0, -3.4}, -2.2, -0.4, false, true, 640},
    // out over the starboard rail to the peaks
    {"outlook", WalkZone::lookout, {2, 0, -4.2}, 1.571, -0.15, false, false, 640},
    // the dawn rain washes the ash off roofs and rails
    {"wash", WalkZone::lookout, {2.3, 0, -4.6}, 0.15, -0.12, false, false, 498},
    // the lookout by lamplight
    {"look-night", WalkZone::lookout, {-0.9, 0, -4.2}, -0.5, 0.05, false, false, 330},
};

inline constexpr HallInteriorView BedInStorm[] = {
    {"bed-storm", WalkZone::lowerRoom, {-1.6, 0, -2.4}, 2.6, -0.25, false, false, 378.45},  // lightning fills the cabin
    {"bed-wet", WalkZone::lowerRoom, {1.5, 0, -2.4}, -2.7, -0.25, false, false, 515},       // rain behind the lattice windows
};

inline constexpr HoverDeckView HoverDeck[] = {
    {"cut-stair", -2.274, 2.833, 0.181, 134.262},  // before the cut in the sky, behind a post
    {"cut-rail", -3.051, 2.606, 0.264, 141.849},   // the cut in the sky, from beside the rail
};
