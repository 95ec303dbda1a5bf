// Where the great hand holds the valley, in metres. C++ and shaders read this file alike.
#ifdef __cplusplus
#pragma once
#define HAND inline constexpr double
#else
#define HAND static const float
#endif

// Its own axes are turned in plan, around a place north of the world's origin.
HAND HandCosine = 0.989068, HandSine = 0.14746, HandNorth = 1460;

// The opening for the land: all that lies so near to a line along the hand.
HAND HollowMiddle = -1462, HollowHalfLength = 4109, HollowRadius = 5280;

// Eyes above the one height see it, and from the other on the land ends inside.
HAND HandShowsFrom = 3718, LandEndsFrom = 7640;

#undef HAND
