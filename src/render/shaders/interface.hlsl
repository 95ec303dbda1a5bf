// What reaches the programs: constants, textures and what travels from vertex to pixel.

#include "../../world/layout/shared_numbers.h"
#include "interface.h"

cbuffer Object : register(b1) { row_major float4x4 model; };

// ---- What the constants say. Programs ask these, so that only this file knows what stands where.

float3 eyePlace() { return eyeTime.xyz; }
float weatherTime() { return eyeTime.w; }           // s
float3 wrappedEye() { return localEye.xyz; }        // x and z wrapped
float eyeHeight() { return localEye.y; }            // above the sea, m
float nearOrigin() { return localEye.w; }           // 1 near the origin of the world
float3 eyeInStrata() { return strata.xyz; }         // along the tilted layers of the rock, wrapped
float2 pictureSize() { return rasterInfo.xy; }      // in pixels
float2 pixelShare() { return rasterInfo.zw; }       // of the picture's width and height
float farthestDepthStored() { return upperSky.x; }  // as NearPlane / distance
float farthestDepth() { return upperSky.w; }        // m
float fullQuality() { return upperSky.z; }
float studyLight() { return massif.x; }  // kind of light of a study, 0 in play

float3 towardsLight() { return daylight.xyz; }  // the sun, or the moon
float mountainShadows() { return daylight.w; }  // 1 while regionalVP holds
float priorShadows() { return phase.z; }        // weight of priorVP
float priorNearShadows() { return strata.w; }   // weight of priorLightVP
float nearShadowScale() { return phase.w; }     // size of its texels: 1 on a whole map of NearShadowWidth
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
float hallSideSpeed() { return passage.z; }   // / 32
float hallHeight() { return passage.w; }      // above ground, m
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
float zoom() { return tan(PlainFov / 2) / sqrt(topSquared()); }  // of the glass, else 1
float arrivalProgress() { return phase.w; }  // of the card that is shown while a world is made

SamplerState repeatS : register(s0);
SamplerComparisonState shadeS : register(s1);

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
    // u, v and layer of leafMap; w: 0 on cards, -1 on those of conifers, above 0 in balls, each its own
    float4 leaf : TEXCOORD2;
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

// Simple pictures, which a processor draws, are content with less.
#ifdef SIMPLE_PICTURE
static const bool simplePicture = true;
static const int SmallClouds = SimplePictureCloudScale;
#else
static const bool simplePicture = false;
static const int SmallClouds = CloudScale;
#endif

// The program for land that lies far below: there no pixel shows less than FinestFromAfar.
#ifdef PROGRAM_highStone
static const bool fromAfar = true;
#else
static const bool fromAfar = false;
#endif

// Where `woods` and `watershed` show a place: both are maps of 32768 m around the origin.
float2 onLandMap(float2 place) { return place / 32768 + 0.5; }

float2 pictureAt(float2 corner) { return float2(0.5 + 0.5 * corner.x, 0.5 - 0.5 * corner.y); }

float3 inShadowMap(float3 offset, float4x4 view) {
    float4 p = mul(float4(offset, 1), view);
    return float3(pictureAt(p.xy), p.z);
}
