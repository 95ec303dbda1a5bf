// Views over the western passes, the rock forms behind them and the Fold Camp. World coordinates.
#pragma once

#include "album/study_makers.h"

// clang-format off
// Shown in fair weather and in front of the storm, each with its wind.
inline constexpr PassView PassViews[] = {
    {"saddle", {-1725, 1576, -393}, {-3375, 939, -765}, 1, 1},       // over the saddle to the Fan Table
    {"choice", {-1760, 1235, -590}, {-2700, 1010, -980}, 1, 1},      // orange kite over the saddle, blue kites at the low pass
    {"pass", {-1860, 842, -1198}, {-2700, 790, -1560}, 1, 1},        // between the two blue kites into the low pass
    {"high", {-2380, 1640, -330}, {-3080, 1225, -440}, 0.65, 0.65},  // high over the saddle and its orange kite
    {"porch", {-4905, 752, -1085}, {-5003, 722, -1152}, 1, 0.026},   // arriving at the Wind Steps
};

inline constexpr StudyView WindStepsRim[] = {
    {"wind-knee", {-5027.9, 720.9, -1137.8}, {-5033.58, 720.46, -1141.93}},  // the great tree's knees behind the gallery
    {"wind-west", {-5017.6, 721.5, -1128.4}, {-5047, 722.4, -1138}},         // west over a divan
};

inline constexpr StudyView CampAndFallStream[] = {
    // the roofs of Fold Camp under the Long Fold
    {"camp-fold", {-2622, 121, -4008}, {-3400, 330, -3460}},
    // the divan in the pavilion over the water
    {"camp-seat", {-2688.8, 108.95, -3907.6}, {-2692.9, 107.75, -3903.6}},
    // the saddle under the chin of the Long Fold, seen from the camp
    {"camp-saddle", {-3042, 219.1, -3894.6}, {-3421.5, 311, -3766.5}},
    // the stream trails down the wall from the pool
    {"spill-trail", {-3050, 620, -1250}, {-3270, 420, -760}},
    // rapids above the fall
    {"spill-run", {-3330, 960, -260}, {-3388.9, 912.9, -157.9}},
    // the fall from the south
    {"spill-south", {-3370, 600, -900}, {-3383.3, 619, -410.4}},
    // the fall from the side
    {"spill-angle", {-3180, 700, -560}, {-3374, 642.9, -407.8}},
    // the lip, where the stream tips over
    {"spill-lip", {-3338, 766, -428}, {-3381, 748.2, -388.8}},
    // the plunge pool in its bowl
    {"spill-bowl", {-3315, 640, -620}, {-3381, 520, -430}},
    // the white vein of the upper stream
    {"spill-vein", {-3200, 1050, -420}, {-3398.9, 936.3, -145.3}},
    // from the pool back up to the lip
    {"spill-return", {-3395, 515, -505}, {-3385.9, 668.2, -404.8}},
    // down the fall into the cloud of spray
    {"spill-cloud", {-3350, 700, -455}, {-3381, 500, -428}},
};

inline constexpr StudyView FanTable[] = {
    {"fan-dock", {-5127.3, 737.8, 673.4}, {-4906.1, 785, 463}},                // under the chin, the sheltered bay below it
    {"fan-rail", {-5047.4, 1554.5, 507.1}, {-4531.9, 1051.6, 391.1}},          // the whole face from above and in front
    {"fan-moor", {-4829.6, 1100.8, 709.9}, {-4600.2, 960, 393.5}},             // beside the mouth, lips and nose in profile
    {"fan-bank", {-4875.7, 1439, 925.1}, {-4535.6, 1018.7, 441.4}, 0, -0.19},  // the face from a banked turn
    {"fan-side", {-4600, 1000, 1290}, {-4560, 1035, 444.8}},                   // the head in profile
    {"fan-rear", {-3927.6, 1868, 365.4}, {-4419.4, 1089.8, 373.3}},            // the face upside down, over the crown
    {"fan-brow", {-4652.3, 1315.2, 451.3}, {-4361.9, 1064.5, 385.6}},          // forehead and brows from close by
    {"fan-front", {-5461.9, 1109, 390}, {-4752.4, 911, 378.6}},                // the head from in front of the chin
    {"fan-eye", {-4510.3, 1175, 559.5}, {-4352.9, 1010.1, 534.1}},             // one closed eye
    {"fan-leap", {-4868, 912, 381}, {-5250, 770, 384}},                        // from the edge of the chin into the deep
    {"fan-cap", {-3900, 1420, -250}, {-3759.6, 1251.5, 343.3}},                // the flat cap behind the forehead
    {"fan-glide", {-5032.2, 1034.8, 424.3}, {-4552.8, 999.5, 381.4}},          // low over the chin towards the nose
    {"fan-above", {-4496.7, 2107.2, 374.5}, {-4411.9, 1088.2, 373.1}},         // the face from straight above
};

inline constexpr StudyView GlidesAndDocks[] = {
    {"fold-glide", {-3594.7, 640, -3631.2}, {-3545.5, 617.5, -3328.8}},  // low over the chin towards the nose
    {"fold-above", {-3541.3, 1400, -3265}, {-3536.8, 667.3, -3213}},     // the face from straight above
    {"fan-east", {-2900, 1500, 384}, {-3493.2, 1240.5, 384}},            // the rock from the east
    {"fold-dock", {-3749.3, 460, -3677.8}, {-3599.6, 491.4, -3541.4}},   // under the chin, the sheltered bay below it
};

inline constexpr StudyView BarAndBraid[] = {
    {"bar-turn", {-2835, 150, -3835}, {-2750.9, 104.5, -3841.9}},      // where the water turns round the head of the bar
    {"bar-north", {-2700, 115, -3782}, {-2704.43, 105.25, -3822.78}},  // the bar from the north bank
    {"bar-south", {-2712, 123, -3876}, {-2708.26, 105.24, -3827.4}},   // the bar from the south bank
    {"bar-heel", {-2655, 112, -3812}, {-2704.15, 105.12, -3825.76}},   // the downstream end of the bar
    {"bar-watch", {-2692, 153, -3893}, {-2728.3, 105.5, -3830.4}},     // the bar from above the camp
    {"bar-low", {-2752, 105.2, -3808}, {-2715.6, 105.48, -3821.3}},    // the bar from just above the water, the camp behind it
    {"braid-toe", {-2387, 142, -3897}, {-2466.9, 102, -3876.8}},       // the downstream end of the island
    {"braid-bound", {-2560, 330, -3700}, {-2599.4, 107.2, -3877.5}},   // two arms bind the island
    {"braid-mouth", {-1900, 310, -3990}, {-2090, 73, -3800}},          // the mouth in the lake
    {"braid-high", {-2560, 640, -4080}, {-2569.9, 106.6, -3872.6}},    // the whole braid from high above
    {"braid-south", {-2480, 200, -4080}, {-2556.8, 105.9, -3907.2}},   // the braid from the south
    {"braid-sill", {-2836, 127, -4120}, {-2826.3, 127.8, -4205.1}},    // the last step above the braid
    {"braid-north", {-2480, 200, -3660}, {-2558.9, 103.4, -3847.3}},   // the braid from the north
    {"braid-head", {-2838, 158, -3962}, {-2760.2, 106.3, -3915.6}},    // where the stream parts
};

inline constexpr StudyView LongFold[] = {
    // the whole face from above and in front
    {"fold-rail", {-3645.3, 955, -3636.8}, {-3550, 640.7, -3320.7}},
    // beside the mouth, lips and nose in profile
    {"fold-moor", {-3758.5, 680, -3496.3}, {-3546.1, 590, -3364.4}},
    // the face from a banked turn
    {"fold-bank", {-3890.6, 885, -3514.8}, {-3583.2, 630.1, -3330.1}, 0, -0.19},
    // the head in profile
    {"fold-side", {-4090, 600, -3330}, {-3543.9, 640, -3339.5}},
    // the face upside down, over the crown
    {"fold-rear", {-3515, 1330, -3040}, {-3538, 650, -3330}},
    // forehead and brows from close by
    {"fold-brow", {-3594.5, 810, -3400.3}, {-3539.1, 649.2, -3217.6}},
    // the head from in front of the chin
    {"fold-front", {-3592.5, 685, -3892.4}, {-3554.9, 565, -3464}},
    // one closed eye
    {"fold-eye", {-3653.8, 725, -3309.8}, {-3633.9, 635.9, -3226}},
    // the grassy ridge that reaches out to the rock like an arm
    {"fold-arm", {-3250, 480, -4250}, {-3347.8, 429.3, -4105.1}},
    // the rock from the valley floor
    {"fold-low", {-3990, 108.5, -3535}, {-3819.2, 250.8, -3488.6}},
    // the whole length from the west
    {"fold-long", {-4700, 540, -3200}, {-3847.5, 446.2, -3200}},
};
