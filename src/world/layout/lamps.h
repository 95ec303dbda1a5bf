// Where lamps hang: the middle of the glass, in metres. C++ and shaders read this file alike, so the meshes,
// the light on things around and the halos of a lamp all find it here. Only the height of lamps that stand on
// something, or are part of a post, is that of their meshes.
// clang-format off
#ifdef __cplusplus
#pragma once
#include "foundation/vector.h"
#define COUNT inline constexpr int
#define LAMPS inline constexpr Vec3
#define LAMP(x, y, z) Vec3{x, y, z}
#else
#define COUNT static const int
#define LAMPS static const float3
#define LAMP(x, y, z) float3(x, y, z)
#endif

// In the hall's frame.
LAMPS DeckLanterns[4] = {  // the canopy's corners
    LAMP(-3.55, 7.17, -5.292), LAMP(3.55, 7.17, -5.292),
    LAMP(-3.55, 7.17,  0.52),  LAMP(3.55, 7.17,  0.52),
};
LAMPS LookoutLamp = LAMP(-3.075, 6.77, -1.17);  // on its post
LAMPS CabinLamps[2] = {LAMP(2.56, 1.56, -5.933), LAMP(-2.768, 1.415, -4.29)};

// In the world: on the five stands of the ghat at Reed Bend, which LodgeBoxTable places.
LAMPS GhatLamps[5] = {
    LAMP(2400.0419, 124.051, -1414.0838),
    LAMP(2401.5651, 123.727, -1418.7101), LAMP(2398.6778, 123.727, -1417.6404),
    LAMP(2407.6187, 124.367, -1410.1606), LAMP(2405.4431, 124.367, -1416.0331),
};

// In the frame of the ghat: oil lamps in pots beside the boardwalk.
LAMPS GhatPots[4] = {
    LAMP(-1.174, 0.197, -22.23), LAMP(-1.174, 0.197, -17.97),
    LAMP( 1.174, 0.197, -22.23), LAMP( 1.174, 0.197, -17.97),
};

// From the origins of the mooring sites. The lantern beside the bell comes first.
COUNT RainHouseLampCount = 3, WindStepsLampCount = 6, FoldCampLampCount = 11;
LAMPS RainHouseLamps[RainHouseLampCount] = {
    LAMP(-29.09, 3.37, -1.17),
    LAMP( 11.5,  3.84, -8.17), LAMP(11.5, 3.84, 8.17),  // on the pennant posts
};
LAMPS WindStepsLamps[WindStepsLampCount] = {
    LAMP(-29.35, 3.84,   8.12),
    LAMP(-27.42, 3.5,  -18.12), LAMP(-27.42, 3.5,   1.26), LAMP(-27.42, 3.5, 22.58),  // in the gallery
    LAMP(-12.67, 4.27,  10.46), LAMP( 12.67, 4.27, 10.46),                            // on the standards
};
LAMPS FoldCampLamps[FoldCampLampCount] = {
    LAMP( 2.32, 4.569, 61.33),
    LAMP(-3.61, 3.56,  57.1),  LAMP( 3.61, 3.56,  57.1),                             // before the lodge
    LAMP( 0.81, 3.16,  25.62), LAMP( 0.81, 3.16,  50.81),                            // over the jetty
    LAMP(-2.21, 2.35,  35),    LAMP( 2.21, 2.35,  35),
    LAMP(-2.21, 2.35,  41),    LAMP( 2.21, 2.35,  41),                               // on the bridge's posts
    LAMP(-6.41, 4.27, -11.92), LAMP(-6.41, 4.27,  11.92),                            // on the standards
};

// From the middle of each landing stage: its four posts.
LAMPS StageLamps[4] = {
    LAMP(-5.36, 2.7, -2.51), LAMP(5.36, 2.7, -2.51),
    LAMP(-5.36, 2.7,  2.51), LAMP(5.36, 2.7,  2.51),
};

// Along the channel at Rain House, in pairs.
LAMPS ChannelLamps[8] = {
    LAMP(-0.672, 0.18, -4.86), LAMP(0.672, 0.18, -4.86),
    LAMP(-0.672, 0.18, -0.68), LAMP(0.672, 0.18, -0.68),
    LAMP(-0.672, 0.18,  7.68), LAMP(0.672, 0.18,  7.68),
    LAMP(-0.672, 0.18, 11.86), LAMP(0.672, 0.18, 11.86),
};

#undef COUNT
#undef LAMPS
#undef LAMP
