// Views of the twin falls, the river above them and the slopes beside it. World coordinates.
#pragma once

#include "album/study_makers.h"

// clang-format off
inline constexpr StudyView ValleySides[] = {
    {"parallax-a", {-1442.7, 1318.6, -293.5}, {-135.6, 1374.2, -27.6}},       // the Fold behind the berth's terrace, first eye
    {"parallax-b", {-1442.7, 1318.6, -282.5}, {-137.3, 1374.2, -26.9}},       // the same 11 m further north
    {"exit-black", {-1560, 1230, 2550}, {-1623.1, 1230, 3694.3}, BlackForm},  // the pass out of the valley as a silhouette
    {"above", {1430, 1250, -1448}, {0, 1130, 31}},                            // over the ridge to the face
    {"on-bank", {1292, 886, -1010}, {0, 1070, -85}},                          // the face from the slope above the falls
    {"lee-early", {1234, 1041, -575}, {1514, 454, -1340}},                    // down into the lee of the ridge
    {"lee-late", {1234, 1041, -575}, {1514, 454, -1340}, 0, 0, 101},          // the same later in the day
    {"lee-reverse", {1560, 520, -1300}, {700, 880, -540}},                    // the lee views from their other end
};

inline constexpr StudyView TwinFalls[] = {
    {"fork", {700, 800, -1440}, {905.2, 670.6, -1379.3}},                     // the river forks round the island
    {"double", {1425, 461, -1476}, {1097, 522, -1366}},                       // both falls
    {"double-grey", {1425, 461, -1476}, {1097, 522, -1366}, GreyForm},        // both falls, bare form
    {"double-back", {890, 750, -1366}, {983.6, 678.7, -1366}, EastForm},      // over the island: both falls' lips from behind
    {"fall-plane", {1190, 560, -1070}, {1097.8, 503.6, -1348.4}, EastForm},   // the plane of both falls from the side
    {"ravine", {560, 830, -1410}, {739.8, 704.1, -1410}, EastForm},           // the ravine above the falls
    {"cross-bank", {712, 741.9, -1360.9}, {692.8, 717, -1435.8}, GreyForm},   // from bank to bank over the upper river
    {"gorge", {430, 905, -1440}, {640, 740, -1431}, EastForm},                // in the gorge of the upper river
    {"gorge-ribbon", {200, 1400, -1200}, {560, 800, -1420}},                  // the river as a ribbon in the gorge
    {"foot-pool", {1330, 480, -1300}, {1130.2, 360.1, -1365.9}, EastForm},    // the pool at the foot
    {"fall-flank", {1260, 560, -1500}, {1100, 520, -1480}, EastForm},         // rock flank beside the southern fall
    {"ledge-path", {1190, 525, -1050}, {1017.5, 525, -1136.3}, GreyForm},     // the road on its ledge past the falls
    {"lip-close", {1040, 655, -1290}, {1075, 640, -1310}, EastForm},          // the lip
    {"island", {1000, 800, -1230}, {982, 678.8, -1352.1}, EastForm},          // the island between both arms
    {"foundation", {1220, 400, -1366}, {1112.4, 400, -1366}, EastForm},       // the rock between the falls, at its foot
    {"stream-grey", {1645, 251.4, -1203}, {1540, 287.8, -1329.6}, EastForm},  // the stream below the pool, bed alone
    {"reach-high", {60, 1130, -1620}, {330, 950, -1520}, EastForm},           // the highest reach
    {"low-valley", {1900, 500, -900}, {2886.3, 95.6, -1639.7}, EastForm},     // the low valley
    {"spray", {1176, 375, -1252}, {1109, 376, -1310}},                        // in the spray at the foot of the northern fall
    {"pool-rock", {1330, 338, -1398}, {1240, 356, -1437}},                    // boulders on the southern shore of the pool
    {"foam-bed", {1210, 420, -1310}, {1113, 368, -1325}},                     // foam where the northern fall strikes
    {"plume-bed", {1230, 520, -1460}, {1112, 370, -1400}},                    // the plume of the southern fall
    {"falls-eaves", {1135, 575, -1490}, {1080, 634, -1408}},                  // the eaves of the southern fall
    {"over-the-lip", {1100, 655, -1240}, {1075, 638.65, -1288.08}},           // the river goes over the northern lip
    {"head-on", {1420, 520, -1366}, {1094.4, 510.1, -1366}},                  // both falls head on
    {"by-pool", {1300, 356.9, -1330}, {1110, 455, -1366}},                    // from the shore of the pool up to both falls
    {"below-curtain", {1165, 405, -1235}, {1094, 555.7, -1298.2}},            // below the curtain
};

inline constexpr StudyView BelowTheFalls[] = {
    {"stream", {1645, 251.4, -1203}, {1540, 287.8, -1329.6}},                        // the stream below the pool
    {"outlet", {1335, 385, -1360}, {1478, 304.7, -1367.4}},                          // where the pool runs out
    {"outlet-grey", {1335, 385, -1360}, {1478, 304.7, -1367.4}, GreyForm},           // the same, bare form
    {"fan-west", {-750, 1520, -1000}, {-70.5, 947.2, -572.9}, GreyForm},             // the neck's ribs spread like a fan
    {"fan-east", {750, 1520, -1000}, {62.1, 940.2, -567.6}, EastForm},               // the same from the east
    {"fan-low", {-130, 994.9, -880}, {-4.7, 1048, -320.7}},                          // from the foot of the fan
    {"delta", {3050, 260, -1500}, {3319.8, 72.2, -1709.8}},                          // the river spreads at its end
    {"runnel-high", {52, 1077.11, -1567.57}, {22.95, 1070.91, -1580.13}, GreyForm},  // the river's first runnel: its bed at the source
    {"runnel", {130, 1066.8, -1494.1}, {67.3, 1068.8, -1550.5}},                     // the runnel below the source
    {"runnel-low", {232, 1005.9, -1525.6}, {160.3, 1021.3, -1511}},                  // where it has become a brook
    {"fold", {1500, 1650, -1700}, {129.5, 1193.2, -238.2}},                          // the whole Fold
    {"ridge", {-2500, 1500, -350}, {-2040.6, 1408.1, -315.5}},                       // along the knife ridge that ends at the Rain House
};
