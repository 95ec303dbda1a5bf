// What reaches the programs: constants, textures and what travels from vertex to pixel.
// The C++ side of these layouts is render/frame/frame_constants.h and render/scene.h.

cbuffer Frame : register(b0) {
    row_major float4x4 vp;          // all positions are metres from the eye, row vector times matrix
    float4 eyeTime;                 // eye; weather time, s
    float4 craft;                   // the hall; bells rung, 0 to 3
    float4 viewDir;                 // a view ray is viewDir + u side + v top, u and v from -1 to 1, v up
    float4 side;
    float4 top;
    float4 haven;                   // start: world x, z; sine and cosine of its heading
    float4 massif;                  // study light kind; world x, z of the river falls; 1 in the default world
    row_major float4x4 lightVP;     // near shadow map
    float4 rasterInfo;              // width, height, 1/width, 1/height
    float4 daylight;                // towards the light; 1 while regionalVP holds
    float4 localEye;                // eye, x and z wrapped; 1 near the origin of the world
    row_major float4x4 regionalVP;  // terrain shadow map
    float4 strata;                  // eye along the tilted layers of the rock, wrapped
    float4 phase;                   // two slow phases over the land; weight of priorVP; near shadow width / 132
    row_major float4x4 priorVP;     // terrain shadow map that is fading out
    float4 courtyard;               // nearest site; its number + 1
    float4 passage;                 // hall: speed / 157, bank, side speed / 32, height above ground, m
    float4 squall;                  // storm front; 1 shows unknown materials; pass wind; first gust
    float4 chime;                   // ringing bell; how loud
    float4 occupant;                // shutters, coil stored, hull 0 to 1, shelter of the player
    float4 watch;                   // night, deep night, ash, rain
    float4 stormInfo;               // wetness that lingers, storm, flash at the eye, ash on the hall
    float4 season;                  // wind, m/s; phase of the day, 0 to 720
    float4 lanterns;                // sine and cosine of the hall's heading; gangway open; coil bandaged
    float4 faultRay;                // seam in the sky; weight
    float4 strandAxis;              // its axis; half length
    float4 seamWindow;              // its rectangle on the screen, v down
    float4 upperSky;                // 0.13 / far; weight of the firmament; full quality; far, m
    float4 thunderhead;             // strike; flash
    float4 mill;                    // water 0 to 25.13; arrived; wheel angle; glow of the coil
    float4 optics;                  // seam held still; seam near; side scale squared; top scale squared
};

cbuffer Object : register(b1) { row_major float4x4 model; };

#ifndef KELVA_COMPUTE
cbuffer DayColours : register(b2) {  // render/frame/day_colours.h; light.hlsl gives them their names
    float4 daySun;                   // how low and red it stands
    float4 dayZenith;                // overcast
    float4 dayHorizon;               // lamps lit
    float4 dayGlow;                  // exposure
    float4 daySkyLight;              // on what looks up; 1 / the horizontal part of the way to the light
    float4 dayLandLight;             // on what looks down; how closed the clouds are
    float4 dayStrike;                // towards the lightning; size of a pixel 1 m away
    float4 dayAir;                   // how thick with dust, and how blue; sine and cosine of the hall's bank
};
#endif

// ---- What the constants say. Programs ask these, so that only this file knows what stands where.

float3 eyePlace() { return eyeTime.xyz; }
float weatherTime() { return eyeTime.w; }       // s
float3 wrappedEye() { return localEye.xyz; }    // x and z wrapped
float eyeHeight() { return localEye.y; }        // above the sea, m
float nearOrigin() { return localEye.w; }       // 1 near the origin of the world
float3 eyeInStrata() { return strata.xyz; }     // along the tilted layers of the rock, wrapped
float2 pictureSize() { return rasterInfo.xy; }  // in pixels
float2 pixelShare() { return rasterInfo.zw; }   // of the picture's width and height
float farthestDepthStored() { return upperSky.x; }  // as 0.13 / distance
float farthestDepth() { return upperSky.w; }    // m
float fullQuality() { return upperSky.z; }
float studyLight() { return massif.x; }  // kind of light of a study, 0 in play

float3 towardsLight() { return daylight.xyz; }  // the sun, or the moon
float mountainShadows() { return daylight.w; }  // 1 while regionalVP holds
float priorShadows() { return phase.z; }        // weight of priorVP
float nearShadowScale() { return phase.w; }     // width of the near shadow map / 132
float night() { return watch.x; }
float deepNight() { return watch.y; }
float ash() { return watch.z; }
float rain() { return watch.w; }
float afterRain() { return stormInfo.x; }  // wetness that lingers
float storm() { return stormInfo.y; }
float flashAtEye() { return stormInfo.z; }
float3 strikePlace() { return thunderhead.xyz; }  // where lightning strikes, from the eye
float strikeFlash() { return thunderhead.w; }
float3 wind() { return season.xyz; }  // m/s
float stormFront() { return squall.x; }
float firstGust() { return squall.w; }
float firmament() { return upperSky.y; }  // its weight

float defaultWorld() { return massif.w; }       // 1 there, else 0
float2 startPlace() { return haven.xy; }        // world x, z
float2 startHeading() { return haven.zw; }      // sine, cosine
float3 nearestSite() { return courtyard.xyz; }  // from the eye
float siteNumber() { return courtyard.w; }      // 1 to 3, 0 for none
float3 ringingBell() { return chime.xyz; }      // from the eye
float ringing() { return chime.w; }             // how loud
float channelWater() { return mill.x; }         // how far it has come, 0 to 25.13
float showsUnknownMaterials() { return squall.y; }

float3 hallPlace() { return craft.xyz; }      // from the eye
float bellsRung() { return craft.w; }         // 0 to 3
float2 hallHeading() { return lanterns.xy; }  // sine, cosine
float hallSpeed() { return passage.x; }       // / 157
float hallSideSpeed() { return passage.z; }  // / 32
float hallHeight() { return passage.w; }     // above ground, m
float shuttersClosed() { return occupant.x; }
float coilStored() { return occupant.y; }
float hullWhole() { return occupant.z; }  // 0 to 1
float ashOnHall() { return stormInfo.w; }

float3 seamCentre() { return faultRay.xyz; }  // from the eye
float seamWeight() { return faultRay.w; }
float3 seamAxis() { return strandAxis.xyz; }
float seamHalfLength() { return strandAxis.w; }
float seamHeldStill() { return optics.x; }
float sideSquared() { return optics.z; }  // length of `side`, squared
float topSquared() { return optics.w; }
float arrivalProgress() { return phase.w; }  // of the card that is shown while a world is made

SamplerState repeatS : register(s0);
SamplerComparisonState shadeS : register(s1);

Texture2D field : register(t0);      // white noise; in `lettering` the readout band
Texture2D shadowMap : register(t1);  // compared with shadeS only
Texture3D vapour : register(t2);
Texture2D frontZ : register(t3);  // reversed depth
Texture2D volumeLight : register(t4);
Texture2D sceneLight : register(t5);
Texture2D terrainDepth : register(t6);       // compared with shadeS ...
Texture2D terrainDepthLoad : register(t6);   // ... or loaded: the same picture
Texture2D joints : register(t7);
Texture2D previousDepth : register(t8);
Texture2D previousDepthLoad : register(t8);
Texture2D conditions : register(t9);
Texture2D riverChart : register(t10);
Texture2DArray leafMap : register(t11);
Texture2DArray garden : register(t12);
Texture2D waveSlopes : register(t13);
Texture3D houseLamp : register(t14);
Texture2D watershed : register(t15);
Texture2D receiverDelta : register(t16);
Texture2D valleyFloor : register(t17);  // of each 128 m: its height / 2040, how deep it lies
Texture2D stoneMap : register(t18);
Texture2D slopeMap : register(t19);
Texture2D crowns : register(t20);  // 256 m of trees from above: height, rank, slope
Texture2D woods : register(t21);   // how dense they stand, of 32768 m around the origin

struct MeshPoint {
    float3 position : POSITION0;
    float3 normal : NORMAL0;
    uint colour : COLOR0;  // 0xAARRGGBB
    float material : TEXCOORD0;
};

// Vertex programs write and pixel programs read the same record: they are joined by its order.
struct SurfacePoint {
    float4 position : SV_Position;
    float3 offset : TEXCOORD0;  // from the eye
    float3 normal : NORMAL0;
    float material : TEXCOORD2;
    float4 colour : COLOR0;
    float3 local : TEXCOORD3;  // in the mesh's own frame
};

struct GroundPoint {
    float4 position : SV_Position;
    float3 offset : TEXCOORD0;
    float3 normal : NORMAL0;
    float4 colour : COLOR0;
};

struct LeafPoint {
    float4 position : SV_Position;
    float3 offset : TEXCOORD0;
    float3 leaf : TEXCOORD2;  // u, v and layer of leafMap
    float3 normal : NORMAL0;
    float4 colour : COLOR0;
};

struct PalmPoint {
    float4 position : SV_Position;
    float3 offset : TEXCOORD0;
    float3 local : TEXCOORD2;
    float3 normal : NORMAL0;
    float4 colour : TEXCOORD1;
};

struct ScreenPoint {
    float4 position : SV_Position;
    float2 corner : TEXCOORD0;  // -1 to 1, up positive
};

float4 unpackColour(uint colour) {
    return float4(colour >> 16 & 255, colour >> 8 & 255, colour & 255, colour >> 24) / 255.0;
}

// A constant that switches something on, asked at a place: where constants alone decide a
// branch, software drivers compile the program anew whenever a constant changes.
bool isOn(float constant, float3 place) { return constant > 0 && place.x < 1e30; }

// `a ? b : c` computes b and c, so texture reads stand behind an `if`. For software drivers see WHERE in
// patterns.hlsl.

// Small pictures, which a processor draws, are content with less.
#ifdef SMALL_PICTURE
static const bool smallPicture = true;
static const int SmallClouds = 4;  // times smaller than the picture, as render/display.cpp has them
#else
static const bool smallPicture = false;
static const int SmallClouds = 2;
#endif

float2 pictureAt(float2 corner) { return float2(0.5 + 0.5 * corner.x, 0.5 - 0.5 * corner.y); }

float3 inShadowMap(float3 offset) {
    float4 p = mul(float4(offset, 1), lightVP);
    return float3(pictureAt(p.xy), p.z);
}
