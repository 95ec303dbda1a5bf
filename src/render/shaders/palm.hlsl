// The firmament: a vast open hand that holds the valley.

#include "../../world/layout/great_hand.h"

// How far a place lies outside the opening for the land, metres in plan.
float besidePalm(float3 offset) {
    float2 p = wrappedEye().xz + offset.xz + float2(0, HandNorth);
    float2 turned = float2(HandCosine * p.x + HandSine * p.y, HandCosine * p.y - HandSine * p.x);
    float middle = clamp(turned.x, HollowMiddle - HollowHalfLength, HollowMiddle + HollowHalfLength);
    return length(float2(turned.x - middle, turned.y));
}

float palmNear() { return saturate(3 * firmament()); }

// Where the land ends, metres from the middle of the palm; `ragged`: 0 to 1. Whoever rises sees it draw back
// into the palm, and the fingers come forth. From far away to the side there is no hand, and it has no end.
float landEdge(float ragged) {
    float below = saturate((LandEndsFrom - eyeHeight()) / (LandEndsFrom - HandShowsFrom));
    float open = max(below, 1 - palmNear());
    return 5230 + 24770 * pow(open, 2.5) / clamp(8 * (1 - open), 0.001, 1) * (0.99 + 0.02 * ragged);
}

bool beyondLand(float3 offset, float2 pixel) {
    if (eyeHeight() < HandShowsFrom || !isOn(firmament(), offset)) return false;
    return besidePalm(offset) > landEdge(ditherAt(pixel));
}

// How far the land has faded into the sky before its end. In the hand it ends openly; where there is none,
// with the last tiles around the eye. The hall doesn't fade.
float landFaded(float3 offset) {
    float edge = landEdge(1), beside = besidePalm(offset);
    float hand = beside < edge ? smoothstep(0.92, 0.99, beside / edge) * smoothstep(8000, 14000, edge) : 0;
    float tiles = (1 - palmNear()) * smoothstep(11000, 17000, length(offset.xz));
    return max(hand * smoothstep(100, 1000, length(offset)),
               tiles * smoothstep(HandShowsFrom, 5000, eyeHeight()));
}

// Skin under the land lies too deep to show. It stays whole: through a gap one would see the sky.
float sunkUnderLand(float beside) {
    float edge = landEdge(0);
    return beside > 5400 ? smoothstep(edge, 0.85 * edge, beside) : 0;
}

// From the hand's own axes to those of the land.
float3 turnedPalm(float3 v) {
    return float3(HandCosine * v.x - HandSine * v.z, v.y, HandSine * v.x + HandCosine * v.z);
}

// Vertices past the far plane come nearer along their ray, and keep their order.
PalmPoint finger(MeshPoint v) {
    PalmPoint o;
    o.local = v.position;
    float3 world = 1000 * turnedPalm(v.position);
    o.offset = world - float3(0, 0, HandNorth) - wrappedEye();
    o.offset.y -= world.y * sunkUnderLand(besidePalm(o.offset));
    float distance = length(o.offset), near = 0.8 * farthestDepth(), room = 0.18 * farthestDepth();
    float beyond = max(distance - near, 0);
    float drawn = distance - beyond + room * (1 - exp(-beyond / room));
    o.position = mul(float4(o.offset * (drawn / distance), 1), vp);
    o.normal = turnedPalm(v.normal);
    o.colour = unpackColour(v.colour);
    return o;
}

// Skin in the light of the day: light goes a little way into it and comes out warm. No shadow map reaches
// here; how open the sky is stands for it.
float4 palmLight(PalmPoint p) : SV_TARGET0 {
    float3 view = normalize(p.offset), normal = normalize(p.normal);
    float open = p.colour.a, fold = p.colour.r, pixel = pixelSize(p.offset) / 1000;

    // Fine lines of the skin, and its flush.
    float3 at = p.local;
    float lines = (vapour.SampleLevel(repeatS, at * float3(1.1, 1.1, 0.45), 0).g - 0.5) *
                  saturate(0.02 / max(pixel, 0.0005));
    float pores = (vapour.SampleLevel(repeatS, at * 4.3, 0).g - 0.5) * saturate(0.005 / max(pixel, 0.0005));
    float flush = vapour.SampleLevel(repeatS, at * 0.09, 0).g - 0.5;
    float3 skin = lerp(float3(0.41, 0.315, 0.24), float3(0.42, 0.27, 0.195), saturate(0.5 + 1.6 * flush));
    skin *= 1 + 0.34 * lines + 0.3 * pores;
    skin = lerp(skin, skin * float3(0.62, 0.42, 0.36), fold);

    float facing = dot(normal, towardsLight()), shade = smoothstep(0.25, 0.8, open);
    float clear = cloudShadow(p.offset) * lerp(shade, 1, saturate(towardsLight().y * 1.4));
    float3 lit = saturate((facing + float3(0.27, 0.17, 0.12)) / float3(1.27, 1.17, 1.12));
    float3 light = skin * (sunColour() * lit * lit * clear +
                           shadeLight(normal) * (0.25 + 0.75 * open) * (1 - 0.5 * fold));
    float rim = pow(1 - saturate(-dot(view, normal)), 4);
    light += 0.12 * rim * open * (horizonColour() + 0.5 * sunColour() * saturate(facing + 0.4) * clear);
    return surfaceColour(lerp(hazeColour(view), light, palmNear()), 1);  // from afar it fades into the haze
}
