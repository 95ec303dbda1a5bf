// What C++ and shaders agree on: both read this file alike. Lengths are in metres.
#ifdef __cplusplus
#pragma once
#include <cstdint>

#include "render/matrix.h"

struct Float4 {
    float x = 0, y = 0, z = 0, w = 0;
};
#define Uint std::uint32_t
#define COUNT inline constexpr int
#define NUMBER inline constexpr double
#define VECTOR(name, x, y, z) inline constexpr Vec3 name = {x, y, z}
#define CONSTANTS(name, slot) struct name
#define MATRIX(name) GpuMatrix name = {}
#else
#define Uint uint
#define COUNT static const int
#define NUMBER static const float
#define VECTOR(name, x, y, z) static const float3 name = float3(x, y, z)
#define Float4 float4
#define CONSTANTS(name, slot) cbuffer name : register(slot)
#define MATRIX(name) row_major float4x4 name
#endif

// ---- The eye

NUMBER NearPlane = 0.13;
NUMBER WorldWrap = 524288;  // its x and z repeat after this way: periods divide it

// The rock's layers are tilted. Along them its place repeats, too.
VECTOR(LayerSide, 0.829, 0, -0.56);
VECTOR(LayerUp, 0.146, 1, -0.238);
VECTOR(LayerFront, 0.56, 0, 0.829);

// Clouds, mist and what the river mirrors are drawn so many times smaller than the picture, unless in full
// quality.
COUNT CloudScale = 2, SimplePictureCloudScale = 4;

// Land has a cheaper program where all of it is so far away that a pixel covers as many metres or more.
NUMBER FinestFromAfar = 2;

// ---- Shadow maps

COUNT NearShadowPixels = 2048, MountainShadowPixels = 3072;  // of each side
NUMBER NearShadowWidth = 132, NearShadowDepth = 490;         // at moorings it is narrower

NUMBER TreeShadeReach = 1300;  // beyond the near map trees shade each other as far as this from the eye

// ---- Textures by their slots: none is free. A slot that is both compared and loaded has two names.

// clang-format off
#define TEXTURES(ROW)                                                                                       \
    ROW( 0, Flat,   field)              /* white noise; in `lettering` the readout band */                  \
    ROW( 1, Depth,  shadowMap)          /* compared with shadeS only */                                     \
    ROW( 2, Volume, vapour)                                                                                 \
    ROW( 3, Flat,   frontZ)             /* reversed depth */                                                \
    ROW( 4, Flat,   volumeLight)                                                                            \
    ROW( 5, Flat,   sceneLight)                                                                             \
    ROW( 6, Depth,  terrainDepth)       ROW( 6, Depth, terrainDepthLoad)                                    \
    ROW( 7, Array,  joints)             /* far and level stone; rock from close by */                       \
    ROW( 8, Depth,  previousDepth)      ROW( 8, Depth, previousDepthLoad)                                   \
    ROW( 9, Flat,   conditions)                                                                             \
    ROW(10, Flat,   riverChart)                                                                             \
    ROW(11, Array,  leafMap)                                                                                \
    ROW(12, Array,  garden)                                                                                 \
    ROW(13, Flat,   waveSlopes)                                                                             \
    ROW(14, Volume, houseLamp)                                                                              \
    ROW(15, Flat,   watershed)                                                                              \
    ROW(16, Flat,   receiverDelta)                                                                          \
    ROW(17, Flat,   valleyFloor)        /* its height, how deep it lies */                                  \
    ROW(17, Flat,   ridgeZ)             /* where tiles are tested: farthest depth of 16 x 16 pixels each */ \
    ROW(18, Flat,   stoneMap)                                                                               \
    ROW(19, Flat,   slopeMap)                                                                               \
    ROW(20, Flat,   crowns)             /* 256 m of trees from above: height, rank, slope */                \
    ROW(21, Flat,   woods)              /* how dense they stand: see onLandMap */                           \
    ROW(22, Array,  meadow)             /* a lawn from above; stands of grass from the side */              \
    ROW(23, Depth,  priorShadowMap)     /* as shadowMap, which takes its place */
// clang-format on

#ifndef __cplusplus
#define FlatTexture Texture2D
#define DepthTexture Texture2D
#define ArrayTexture Texture2DArray
#define VolumeTexture Texture3D
#define DECLARE(slot, kind, name) kind##Texture name : register(t##slot);
TEXTURES(DECLARE)
#undef DECLARE
#endif

// ---- Constants. By name programs read only the matrices, the view ray, `seamWindow` and the day's colours.
// For the others they ask the functions of interface.hlsl.

// No program reads massif.yz, phase.xy, passage.y, squall.z, occupant.w, season.w, lanterns.zw, mill.yzw and
// optics.y: they are for whoever looks into a captured frame, and passage.y for the day's colours.
CONSTANTS(FrameConstants, b0) {
    MATRIX(vp);      // all positions are metres from the eye, row vector times matrix
    Float4 eyeTime;  // eye; weather time, s
    Float4 craft;    // the hall; bells rung, 0 to 3
    Float4 viewDir;  // a view ray is viewDir + u side + v top, u and v from -1 to 1, v up
    Float4 side;
    Float4 top;
    Float4 haven;        // start: world x, z; sine and cosine of its heading
    Float4 massif;       // study light kind; x, z of the river falls; 1 in the default world
    MATRIX(lightVP);     // near shadow map
    Float4 rasterInfo;   // width, height, 1/width, 1/height
    Float4 daylight;     // towards the light; 1 while regionalVP holds
    Float4 localEye;     // eye, x and z wrapped; 1 near the origin of the world
    MATRIX(regionalVP);  // terrain shadow map
    Float4 strata;       // eye along the tilted layers of the rock, wrapped; weight of priorLightVP
    Float4 phase;     // two slow phases over the land; weight of priorVP; size of near shadow texels
    MATRIX(priorVP);  // terrain shadow map that is fading out
    Float4 courtyard;    // nearest site; its number + 1
    Float4 passage;      // hall: speed / 157, bank, side speed / 32, height above ground, m
    Float4 squall;       // storm front; 1 shows unknown materials; pass wind; first gust
    Float4 chime;        // ringing bell; how loud
    Float4 occupant;     // shutters, coil stored, hull 0 to 1, shelter of the player
    Float4 watch;        // night, deep night, ash, rain
    Float4 stormInfo;    // wetness that lingers, storm, flash at the eye, ash on the hall
    Float4 season;       // wind, m/s; phase of the day, 0 to 720
    Float4 lanterns;     // sine and cosine of the hall's heading; gangway open; coil bandaged
    Float4 faultRay;     // seam in the sky; weight
    Float4 strandAxis;   // its axis; half length
    Float4 seamWindow;   // its rectangle on the screen, v down
    Float4 upperSky;     // NearPlane / far; weight of the firmament; full quality; far, m
    Float4 thunderhead;  // strike; flash
    Float4 mill;         // water 0 to 25.13; arrived; wheel angle; glow of the coil
    Float4 optics;       // seam held still; seam near; side scale squared; top scale squared
    MATRIX(priorLightVP);  // near shadow map that is fading out
};

#ifndef KELVA_COMPUTE
CONSTANTS(DayColours, b2) {  // worked out in render/frame/day_colours.cpp
    Float4 daySun;           // on a white surface that faces it, or the moon; how low and red it stands
    Float4 dayZenith;        // overcast
    Float4 dayHorizon;       // lamps lit
    Float4 dayGlow;          // the brightness around the sun; exposure
    Float4 daySkyLight;      // on what looks up; 1 / the horizontal part of the way to the light
    Float4 dayLandLight;     // on what looks down; how closed the clouds are
    Float4 dayStrike;        // towards the lightning; size of a pixel 1 m away
    Float4 dayAir;           // how thick with dust, and how blue; sine and cosine of the hall's bank
};
#endif

// ---- Tests of distant tiles against the depth of the near ones

COUNT MostTestedTiles = 384, DepthBlock = 16;  // pixels a side

struct TestedTile {
    Uint left, top, right, bottom;    // of its box on the screen, in depth blocks, all inclusive
    float nearest;                    // reversed depth of its nearest point
    Uint ground, trunkStart, trunks;  // indices
};

// The answer are two draws a tile, of its ground and of its trunks.
COUNT DrawBytes = 20, TileDrawBytes = 2 * DrawBytes;

#undef Uint
#undef COUNT
#undef NUMBER
#undef VECTOR
#undef CONSTANTS
#undef MATRIX
