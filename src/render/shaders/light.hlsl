// Sun, sky light, haze and shadow, shared by every surface.

#include "../../world/layout/lamps.h"
#include "../../world/weather/light_kinds.h"

// Owned by errand.hlsl.
float stageLamps(float3 place, float3 normal);
float3 channelLamps(float3 place, float3 normal);

// Owned by air.hlsl, and the shadow of the clouds by clouds.hlsl.
float3 skyColour(float3 direction);  // light that arrives from there, without clouds and sun disc
float cloudShadow(float3 offset);    // 1 in the open
float viewDepth(float depth);
float3 seenAt(int2 pixel);  // where the thing is that the picture shows there

// ---- The colours of the day. Everything that is lit, mirrored or hazed takes them from here.
// They are worked out once a frame, in render/frame/day_colours.cpp.

float goldenLight() { return daySun.w; }  // how low and red the sun stands
float overcast() { return dayZenith.w; }
float cloudCover() { return dayLandLight.w; }  // follows `overcast` slowly
float lampsLit() { return dayHorizon.w; }
float exposure() { return dayGlow.w; }

float3 zenithColour() { return dayZenith.rgb; }
float3 horizonColour() { return dayHorizon.rgb; }
float3 glowColour() { return dayGlow.rgb; }  // the brightness around the sun, or the moon
float3 sunColour() { return daySun.rgb; }    // on a white surface that faces the sun, or the moon

// Lightning, thrown back by the clouds from all sides.
float3 flashLight() { return flashAtEye() * float3(0.045, 0.057, 0.09); }

// Light from the whole sky and the ground, on a surface that lies open.
float3 ambientLight(float3 normal) {
    float side = dot(normal.xz, towardsLight().xz) * daySkyLight.w,
          struck = max(dot(normal, dayStrike.xyz), 0);
    return lerp(dayLandLight.rgb, daySkyLight.rgb, normal.y * 0.5 + 0.5) +
           horizonColour() * 0.22 * max(side, 0) + 18 * struck * flashLight();
}
// What lights the shade on the ground: the sky, and the sunlit land around.
float3 shadeLight(float3 normal) { return ambientLight(normal) + 0.12 * towardsLight().y * sunColour(); }

// ---- Shadows: 1 where the sun, or the moon, shines

// How much the near map counts at a place of its own.
float nearWeight(float3 place, float distance) {
    float2 edge = abs(place.xy - 0.5) * 2;
    return saturate((1 - max(edge.x, edge.y)) / 0.12) * saturate((130 - distance) / 18);
}

// On a slope the map's depth changes from tap to tap: `rise`.
float sunThrough(Texture2D map, float3 place, float2 rise, float2 pixel) {
    bool fine = isOn(fullQuality(), place);
    int taps = simplePicture ? 1 : fine ? 12 : 4;
    float turn = fine ? 6.2832 * ditherAt(pixel) : 0.4, open = 0;
    for (int i = 0; i < taps; ++i) {
        float angle = turn + (fine ? 2.39996 : 1.5708) * i,
              reach = simplePicture ? 0 : (fine ? 1.9 * sqrt((i + 0.5) / taps) : 1) / NearShadowPixels;
        float2 way = reach * float2(cos(angle), sin(angle));
        open += map.SampleCmpLevelZero(shadeS, place.xy + way, place.z + dot(way, rise));
    }
    return open / taps;
}

// What stands close to the eye casts sharp shadows. Where their map is kept, the next one fades in.
float nearShade(float3 offset, float3 normal, float2 pixel) {
    if (fromAfar) return 1;
    // As wide as NearShadowPixels of its texels are. A simple picture may have fewer, but needs no `rise`.
    float width = NearShadowWidth * nearShadowScale(), steep = length(cross(normal, towardsLight()));
    float3 above = offset + (0.3 + 1.1 * steep) * width / NearShadowPixels * normal,
           place = inShadowMap(above, lightVP);
    float weight = nearWeight(place, length(offset));
    if (weight <= 0) return 1;
    float3 across = mul(float4(normal, 0), lightVP).xyz;
    float2 rise = float2(across.x, -across.y) / max(-across.z, 0.0002) *
                  (width * width / (2 * NearShadowDepth * NearShadowDepth));
    float open = sunThrough(shadowMap, place, rise, pixel);
    if (isOn(priorNearShadows(), place)) {
        float3 prior = inShadowMap(above, priorLightVP);
        open = lerp(open, sunThrough(priorShadowMap, prior, rise, pixel),
                    priorNearShadows() * nearWeight(prior, 0));
    }
    return lerp(1, open, weight);
}

float mountainShade(Texture2D map, float4x4 view, float3 offset, float doubt) {
    float4 p = mul(float4(offset, 1), view);
    float2 place = pictureAt(p.xy);
    float left = smoothstep(0.998, 0.88, max(abs(p.x), abs(p.y)));  // towards the map's edge shade fades out
    if (left <= 0) return 1;
    float depth = p.z - 0.00022 * (1 + 6 * doubt), open = 0;
    const int taps = simplePicture ? 1 : 4;
    for (int i = 0; i < taps; ++i) {
        float2 corner = float2(i & 1 ? 0.9 : -0.5, i & 2 ? 0.9 : -0.5) / MountainShadowPixels;
        open += map.SampleCmpLevelZero(shadeS, simplePicture ? place : place + corner, depth);
    }
    return lerp(1, open / taps, left);
}

// Mountains, on maps that are redrawn as the light moves and fade over.
float farShade(float3 offset, float3 normal) {
    if (!isOn(mountainShadows(), offset)) return 1;
    float2 tile = (floor((wrappedEye().xz + offset.xz) / 256) + 0.5) / 64;
    float2 doubt = receiverDelta.SampleLevel(repeatS, tile, 0).rg;
    float3 place = offset + 3.5 * normal + 2 * towardsLight();
    float open = mountainShade(terrainDepth, regionalVP, place, doubt.r);
    if (isOn(priorShadows(), offset))
        open = lerp(open, mountainShade(previousDepth, priorVP, place, doubt.g), priorShadows());
    return open;
}

// Trees beyond the near map cast theirs on the finished picture: something stands between a point and the
// sun when the way there passes behind it. Gives what remains of the point's light.
float3 treeShade(float3 offset, int2 pixel) {
    if (simplePicture) return 1;
    float3 face = triangleNormal(offset);
    float4 way = mul(float4(offset, 1), vp);
    float depth = way.w, distance = length(offset);
    float weight = (1 - nearWeight(inShadowMap(offset, lightVP), distance)) *
                   saturate((TreeShadeReach - distance) / 400);
    if (weight <= 0) return 1;
    // Ground that turns away from the sun is dark already. Crowns have all directions.
    bool ground = isGround(slopeMap.Load(int3(pixel, 0)));
    if (ground) weight *= saturate(4 * dot(face, towardsLight()));
    const int steps = 7;
    float hidden = 0;
    float4 stride = mul(float4(13.0 / steps * towardsLight(), 0), vp);
    way += 0.65 * stride;
    float2 from = pictureAt(way.xy / way.w), pace = pictureAt((way + stride).xy / (way + stride).w) - from;
    float2 inside = (pace > 0 ? 1 - from : from) / max(abs(pace), 1e-6);  // steps, up to the picture's edge
    [loop] for (int i = 0; i < steps; ++i, way += stride) {
        int2 texel = int2(floor(pictureAt(way.xy / way.w) * pictureSize())),
             beyond = texel - clamp(texel, 0, int2(pictureSize()) - 1);
        // Beyond the edge crowns go on as if mirrored in it. On the ground that would draw stripes.
        float seen = ground ? saturate(0.5 * (min(inside.x, inside.y) - i)) : 1;
        float behind = way.w - viewDepth(frontZ.Load(int3(texel - 3 * beyond / 2, 0)).r);
        hidden += seen * 0.35 * smoothstep(0.4 + 0.002 * depth, 1 + 0.003 * depth, behind) *
                  smoothstep(9, 6, behind);
    }
    if (hidden <= 0) return 1;
    float3 sky = ambientLight(float3(0, 1, 0)), sun = sunColour() * max(towardsLight().y, 0.15);
    float open = farShade(offset, float3(0, 1, 0)) * cloudShadow(offset);
    return lerp(1, (sky + 0.15 * sun) / (sky + sun), weight * saturate(hidden) * open);
}

// Along a plane the stored depth changes evenly.
float bendOfDepth(int2 pixel, int2 aside) {
    float near = frontZ.Load(int3(pixel + aside, 0)).r, far = frontZ.Load(int3(pixel + 2 * aside, 0)).r;
    return abs(frontZ.Load(int3(pixel, 0)).r + far - 2 * near);
}
// To the point beside a pixel that lies on the same surface: at an edge there is one on one side only.
float3 wayAside(int2 pixel, int2 aside) {
    bool ahead = bendOfDepth(pixel, aside) < bendOfDepth(pixel, -aside);
    return seenAt(pixel + (ahead ? aside : -aside)) - seenAt(pixel);
}

// Where things meet or stand on the ground, less of the sky looks in. Asks points on a spiral, of which four
// neighbouring pixels take every fourth each: the filter that widens the mist joins them. Close by they lie
// closer together, or what is small would seem to float.
float contactShade(int2 pixel, float jitter) {
    if (simplePicture) return 1;
    const int points = 12;
    pixel = clamp(pixel, 2, int2(pictureSize()) - 3);
    float3 offset = seenAt(pixel);
    float distance = length(offset), reach = min(0.45 + 0.015 * distance, 0.2 * distance), hidden = 0;
    if (distance > 140) return 1;
    float3 normal = facingEye(cross(wayAside(pixel, int2(1, 0)), wayAside(pixel, int2(0, 1))), offset);
    [loop] for (int i = 0; i < points; ++i) {
        float turn = i + jitter, angle = 9.6 * turn, radius = reach * (turn + 0.5) / points;
        int2 way = radius / pixelSize(offset) * float2(cos(angle), sin(angle));
        float3 there = seenAt(clamp(pixel + way, 0, int2(pictureSize()) - 1)) - offset;
        float away2 = dot(there, there) + 1e-5, rise = dot(there, normal) * rsqrt(away2);
        hidden += saturate(1.2 * rise - 0.15) * saturate(1.5 - away2 / (reach * reach)) / points;
    }
    hidden = min(2 * hidden, 1);
    return 1 - saturate((140 - distance) / 50) * 0.7 * hidden * (2 - hidden);
}

float sunlight(float3 offset, float3 normal, float2 pixel) {
    float open = farShade(offset, normal);
    if (open > 0) open *= nearShade(offset, normal, pixel) * cloudShadow(offset);
    return open;
}

// ---- Lamps

// All that shines out of the hall's house, as one lamp in its frame.
static const float3 HallWindows = float3(0, 2, -1);
static const float3 LampColour = float3(1, 0.5, 0.17);

float lampAt(float3 way, float3 normal) {
    float distance2 = dot(way, way);
    return max(0.3 + 0.7 * dot(way, normal) * rsqrt(distance2), 0) / (0.3 + distance2);
}

float3 inHallFrame(float3 v) {
    float aside = v.x * hallHeading().y - v.z * hallHeading().x, bank = dayAir.z, level = dayAir.w;
    return float3(level * aside - bank * v.y, bank * aside + level * v.y,
                  v.x * hallHeading().x + v.z * hallHeading().y);
}

// Plants are not drawn there, wherever the hall comes down.
bool insideHall(float3 offset) {
    float3 at = inHallFrame(offset - hallPlace());
    float bow = saturate((at.z - 3.4) / 4.77);
    return abs(at.x) < 3.5 - 1.48 * bow * bow && abs(at.y - 5.2) < 6 && abs(at.z) < 7.9;
}

// A lantern lights a pool of a few metres, and doesn't dazzle on what it hangs from.
float lanternAt(float3 way, float3 normal) {
    float left = saturate(1 - dot(way, way) / 64);
    return left * left * min(lampAt(way, normal), 0.17);
}

// At a point in the frame of the nearest mooring site.
float siteLamps(float3 at, float3 normal) {
    float sum = 0;
    if (isOn(siteNumber() - 2.5, at)) {
        for (int i = 0; i < FoldCampLampCount; ++i) sum += lanternAt(FoldCampLamps[i] - at, normal);
    } else if (isOn(siteNumber() - 1.5, at)) {
        for (int j = 0; j < WindStepsLampCount; ++j) sum += lanternAt(WindStepsLamps[j] - at, normal);
    } else {
        for (int k = 0; k < RainHouseLampCount; ++k)
            sum += (k > 0 ? 1 : 1.8 * defaultWorld()) * lanternAt(RainHouseLamps[k] - at, normal);
    }
    return sum;
}

// The warm pools of light around the hall and the landing.
float3 lampLight(float3 offset, float3 normal) {
    float3 light = 0;
    WHERE(isOn(lampsLit(), offset)) {
        float sum = 0;
        float3 fromHall = inHallFrame(offset - hallPlace()), turned = inHallFrame(normal);
        WHERE(dot(fromHall, fromHall) < 90 * 90) {
            for (int i = 0; i < 4; ++i) sum += lampAt(DeckLanterns[i] - fromHall, turned);
            sum += lampAt(HallWindows - fromHall, turned);
        }
        float3 place = eyePlace() + offset, fromGhat = place - GhatLamps[0];
        WHERE(defaultWorld() > 0 && dot(fromGhat, fromGhat) < 50 * 50) {
            for (int j = 0; j < 5; ++j) sum += 0.35 * lampAt(GhatLamps[j] - place, normal);
        }
        float3 fromSite = offset - nearestSite();
        WHERE(siteNumber() > 0 && dot(fromSite, fromSite) < 100 * 100) {
            sum += 0.5 * siteLamps(fromSite, normal);
        }
        light = 4 * LampColour * lampsLit() * (sum + 0.35 * stageLamps(place, normal)) +
                channelLamps(place, normal);
    }
    return light;
}

// ---- Weather that stays on what stands outdoors

float wetness() { return max(rain(), 0.85 * afterRain()); }
float fallenAsh() { return 0.62 * ash() * (1 - 0.8 * rain()); }
static const float3 AshColour = float3(0.235, 0.215, 0.20);

// ---- Surfaces

struct Surface {
    float3 albedo, normal;
    float occlusion;     // share of the sky that it sees
    float coat;          // weight of the smooth layer on top, 0 for none
    float gloss;         // how small its highlights are
    float3 metal;        // colour of what a metal mirrors; black for anything else
    float3 glow, lamps;  // own light; lamps that shine on it
    float through;       // share of the sunlight from behind that shines through
};

Surface plainSurface(float3 albedo, float3 normal) {
    Surface s = {albedo, normal, 1, 0, 30, float3(0, 0, 0), float3(0, 0, 0), float3(0, 0, 0), 0};
    return s;
}

// What lies around in a direction: the sky, or the ground below.
float3 surroundings(float3 direction) {
    return lerp(skyColour(direction), 0.16 * ambientLight(float3(0, 1, 0)) + 0.05 * sunColour(),
                smoothstep(0.06, -0.25, direction.y));
}

// `base` straight on, and `rise` more at the edge.
float mirrorShare(float3 view, float3 normal, float base, float rise) {
    float edge = 1 - saturate(-dot(view, normal)), edge2 = edge * edge;
    return base + rise * edge2 * edge2 * edge;
}

float3 surfaceLight(Surface s, float3 offset, float2 pixel) {
    // Near lamps all colours would burn out to one yellow.
    bool metal = any(s.metal > 0);
    s.lamps /= 1 + (metal ? 2.2 : 1.5) * max(s.lamps.r - (metal ? 0.3 : 0.4), 0);
    float facing = dot(s.normal, towardsLight());
    float3 litSide = facing < 0 ? -s.normal : s.normal, sun = 0;
    facing = max(facing, -s.through * facing);
    if (facing > 0) sun = sunColour() * sunlight(offset, litSide, pixel);
    float3 light = s.albedo * (sun * facing + shadeLight(s.normal) * s.occlusion + s.lamps) + s.glow;
    if (s.coat <= 0) return light;
    float3 view = normalize(offset), mirror = reflect(view, s.normal);
    float highlight = pow(saturate(dot(mirror, towardsLight())), s.gloss) * (0.3 + 0.02 * s.gloss);
    float3 shown = (surroundings(mirror) + 1.5 * s.lamps) * s.occlusion + sun * highlight;
    // Seen edge-on, lacquer would turn white: only water mirrors as much.
    float share = min(mirrorShare(view, s.normal, 0.04, 0.8), s.gloss < 200 ? 0.32 : 1);
    return light + shown * (metal ? s.metal : s.coat * share);
}

// What comes from the corners of a triangle may lie a trace below 0, and cards know no powers of that.
float3 linearColour(float3 colour) { return pow(max(colour, 0), 2.2); }

// A frame without atmosphere goes straight to the screen.
bool isPlain() { return isBareForm((int)studyLight()); }
float3 screenColour(float3 light) {
    float3 x = pow(max(light, 0), 1.38);
    return pow(x / (x + 0.46), 1 / 2.2);
}
float4 surfaceColour(float3 light, float alpha) {
    if (isPlain()) light = screenColour(light);
    return float4(light, alpha);
}
