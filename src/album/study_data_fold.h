// Views of the Fold: its face, its back and the summit. World coordinates.
#pragma once

#include "album/study_makers.h"

// clang-format off
inline constexpr StudyView FacePortraits[] = {
    {"orbit-east", {230, 1640, -110}, {130, 1428, 62}, GreyForm},              // socket of the eastern eye
    {"orbit-west", {-230, 1640, -110}, {-131.6, 1431.3, 59.3}, GreyForm},      // socket of the western eye
    {"brow-east", {260, 1530, -190}, {141.1, 1465.6, 146.8}, EastForm},        // eastern brow over its closed eye
    {"brow-west", {-260, 1530, -190}, {-140, 1465, 150}, EastForm},            // western brow over its closed eye
    {"portrait", {300, 2130, -900}, {31.7, 1289.3, -256}, GreyForm},           // portrait: head and neck, a little from the east
    {"portrait-west", {-300, 2130, -900}, {-32.1, 1290.6, -257.1}, EastForm},  // the same from the west
};

// Each is shown lit and as bare form.
inline constexpr StudyView FacePlates[] = {
    {"plate-front", {-60, 1960, -1130}, {-6.3, 1315.5, -199}},            // plate: the Fold from the front
    {"plate-side", {790, 1500, 190}, {117.3, 1404.5, -9.3}},              // plate: profile of the lying face
    {"plate-spur", {-60, 1800, 330}, {-6, 1434.2, -2.6}},                 // plate: from the summit spur down on the face
    {"plate-south", {-60, 1185, -1000}, {-10.4, 1189.1, -297.2}},         // plate: from the plateau in the south, chin above
    {"plate-pass", {350, 1650, -720}, {52.2, 1360.7, -150}, 0, -0.124},   // plate: flying past in a bank
    {"plate-west", {-980, 1600, -420}, {-106, 1332.4, -63.3}, 0, 0.114},  // plate: from the west
};

inline constexpr StudyView HeadAndSummit[] = {
    {"ear-east", {670, 1190, 190}, {307.2, 1139.5, 144.1}, GreyForm},          // eastern ear on the side of the head
    {"ear-west", {-670, 1190, 190}, {-289, 1137, 132.1}, GreyForm},            // western ear on the side of the head
    {"east-wall", {300, 1470, 560}, {416.5, 1449.4, 642.3}, GreyForm},         // eastern wall of the cleft between the peaks
    {"west-wall", {420, 1500, 560}, {226, 1500, 507.1}, EastForm},             // western wall of the cleft
    {"cleft", {430, 1560, 1080}, {300, 1420, 560}, GreyForm},                  // the cleft between both peaks, from the north
    {"across-scree", {-330, 1320, 640}, {-3.9, 1440.5, 554.9}, GreyForm},      // across the scree to the summit
    {"flank-grey", {760, 1250, -560}, {190, 1090, -120}, GreyForm},            // eastern flank of head and neck
    {"flank-reverse-grey", {-900, 1450, -650}, {-150, 1060, -300}, GreyForm},  // western flank
    {"face-grey", {0, 2150, -280}, {0, 1444.9, -26.9}, GreyForm},              // the face alone, from above
};

inline constexpr StudyView ThroatAndCrags[] = {
    {"jaw-plain", {620, 1120, -420}, {211.6, 1129.3, -132.3}, GreyForm},         // eastern jaw line
    {"jaw-plain-west", {-620, 1120, -420}, {-185.4, 1129.9, -113.8}, GreyForm},  // western jaw line
    {"throat-front", {0, 1120, -800}, {0, 1092.8, -300.6}, GreyForm},            // throat from the front, chin above
    {"throat-back", {0, 1190, -380}, {0, 953.7, -871.4}, EastForm},              // from under the chin down over the throat
    {"throat-side", {560, 1090, -640}, {40, 1010, -330}, GreyForm},              // throat from the east
    {"throat-west", {-560, 1090, -640}, {-52, 1011.9, -337.2}, EastForm},        // throat from the west
    {"shoulder-fork", {0, 1700, -880}, {0, 940.9, -633.3}, GreyForm},            // the neck's ribs fork towards the shoulders, from above
    {"from-water", {2040, 175.5, -1356.6}, {171.1, 1085.6, -215.6}, GreyForm},   // the Fold from the river
    {"summit-south", {130, 1560, 120}, {143.7, 1596.6, 468}, GreyForm},          // south wall of the summit
    {"crags-near", {700, 1650, 500}, {440, 1540, 650}},                          // eastern crag, near
    {"crags-plain", {-250, 1750, 1150}, {300, 1480, 580}, GreyForm},             // both crags from the north-west
    {"crags-above", {330, 1890, 250}, {330, 1420, 600}},                         // both crags from above
    {"crags-approach", {1500, 1500, 1300}, {483.3, 1500, 679.7}},                // the crags on the way in from the north-east
    {"crags-back", {420, 1600, 1500}, {300, 1420, 600}},                         // their back
    {"crags-bed", {-120, 1520, 330}, {78.7, 1501.1, 438.8}},                     // bed of rock from which they rise
    {"crags-feet", {900, 1150, 1200}, {572.7, 1252.3, 818.1}},                   // their feet over the north wall
    {"clay", {0, 2060, -694}, {0, 1300, -45}, GreyForm},                         // the whole face
    {"mouth", {0, 1520, -330}, {0, 1348.7, -175}, GreyForm},                     // the closed mouth
    {"lid", {106, 1445, -46}, {116, 1316, 48}, GreyForm},                        // the eastern eyelid
    {"lid-sun", {106, 1445, -46}, {116, 1316, 48}, 7},                           // the same in the sun
    {"crown", {-380, 1900, -150}, {134.3, 1587.8, 465.3}},                       // the crags as a crown over the forehead
    {"shoulder", {-1500, 1350, -2300}, {-820.8, 951, -1620.8}},                  // the western shoulder
    {"root", {-1150, 106.4, 1350}, {-628.4, 482.7, 1041.8}},                     // the foot of the mountain in the northern valley
    {"body", {1500, 1750, -3400}, {-25.1, 1009.2, -1744.1}},                     // the body lying south of the head
    {"body-clay", {3470, 2510, -2380}, {0, 693, -2302}, GreyForm},               // the body from the east, bare form
};

inline constexpr StudyView RiverPortraits[] = {
    {"upstream", {1010, 770, -1375}, {540, 800, -1425}, GreyForm},                  // up the river from above the island
    {"three-quarters", {430, 1930, -420}, {65.9, 1435.9, -81.9}, GreyForm},         // the face in three-quarter view
    {"three-quarters-west", {-430, 1930, -420}, {-35.5, 1394.6, -53.7}, GreyForm},  // from the west
};

inline constexpr StudyView FaceDetails[] = {
    {"trough", {520, 1640, 230}, {67.4, 1431.1, 290.9}, EastForm},  // the trough between brow and crown
    {"shelf", {310, 1290, -440}, {89, 1241.4, -280.9}, EastForm},   // the chin juts out as a shelf
    {"inner", {70, 1560, -70}, {83.7, 1436.5, 44.3}, EastForm},     // inner corner of the eye beside the nose
    {"sill", {150, 1520, -90}, {140.8, 1423.4, 57.3}, EastForm},    // the lower lid as a sill
};

inline constexpr StudyView FromTheTerraces[] = {
    {"summit-view", {165, 1700, 480}, {2600, 350, -1400}, GreyForm},     // from the summit over the valley
    {"terrace-view", {0, 1650, 330}, {0, 1443.6, -21.6}, GreyForm},      // from the terrace under the summit over the face
    {"terrace-light", {0, 1650, 330}, {0, 1443.6, -21.6}},               // the same in light
    {"terrace-back", {-40, 1530, 110}, {129.3, 1597.7, 468}, EastForm},  // back to the terrace and the summit
    {"terrace-eye", {150, 1640, 240}, {130, 1430, 58}, GreyForm},        // from the terrace down to the eye
};
