// How much one sees, where water falls, how the painted maps lie, where the errand plays, and the hall's own
// light, deck and moving parts. C++ and shaders read this file alike, so that what is drawn follows what is
// built. Lengths are in metres.
#ifdef __cplusplus
#pragma once
#include "foundation/vector.h"
#define COUNT inline constexpr int
#define NUMBER inline constexpr double
#define VECTOR(name, x, y, z) inline constexpr Vec3 name = {x, y, z}
#else
#define COUNT static const int
#define NUMBER static const float
#define VECTOR(name, x, y, z) static const float3 name = float3(x, y, z)
#endif

// How high the picture is without the glass, in radians.
NUMBER PlainFov = 1.045;

// The river falls between these x; at z lies its middle.
NUMBER FallsLip = 1072, FallsFoot = 1112, FallsZ = -1366;
// Levels of the water at the lip and at the foot.
NUMBER RiverLipLevel = 640, RiverPoolLevel = 360, RiverFall = RiverLipLevel - RiverPoolLevel;
NUMBER StreamLipLevel = 752, StreamPoolLevel = 496, StreamFall = StreamLipLevel - StreamPoolLevel;

// Clouds: a square of so many texels, which repeats.
COUNT WeatherGridSide = 1024;
NUMBER WeatherGridPitch = 128;

// Around the origin; heights are stored as shares of the highest.
COUNT ValleyFloorSide = 192;
NUMBER ValleyFloorPitch = 128, HighestValleyFloor = 2040;

// Rows of samples along x, from 0.
COUNT RiverChartSamples = 8192, RiverChartRows = 5;
NUMBER RiverChartStep = 0.5;

// The middles of the landing stages beside Rain House and Wind Steps.
VECTOR(RainHouseStage, -1468.9266666666667, 1316.041, -268.82);
VECTOR(WindStepsStage, -4973, 719.08, -1170);

// The hall's own light: texels in its frame, from the corner that lies farthest to port, below and astern.
COUNT HouseLightWidth = 112, HouseLightHeight = 148, HouseLightDepth = 216;
NUMBER HouseLightPitch = 0.08, BrightestHouseLight = 4;
VECTOR(HouseLightCorner, -4.48, -0.24, -8.64);

// The main deck is built in bands of two tones in turn. The picture shows the mean: its planks run through.
COUNT DeckTones[2] = {0xA26C49, 0x905536};

// The house on the main deck is built so far below its place.
NUMBER HouseLift = 2.1f;

// The gauges at the helm, before the lift: the hub of the one for the height above ground, whose twin for the
// speed lies to port; how far their scales reach, in metres and metres a second, and how far round.
VECTOR(GaugeHub, 0.378, 1.416, 5.881);
VECTOR(GaugeUp, 0, 0.939692620785908, 0.342020143325669);
COUNT HighestOnGauge = 32, FastestOnGauge = 160;
NUMBER GaugeArc = 4.64;

// The top byte of a colour tells what moves as the hall is closed up: rails and slats of its shutters, the
// slats of its doors, and the coil in its locker.
COUNT SideRail = 0xF7, SternRail = 0xF8, DoorSlat = 0xF9, SideSlat = 0xFA, SternSlat = 0xFB, SpareCoil = 0xFC;
// That of a bell holds how high it hangs above the lowest, before the lift.
NUMBER LowestBell = 2.91, BellStepsAMetre = 300;

#undef COUNT
#undef NUMBER
#undef VECTOR
