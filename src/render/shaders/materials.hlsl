// What the materials of the meshes look like.
#include "../../foundation/materials.h"

bool isMaterial(float material, float value) { return abs(material - value) < 0.0004; }

// For runs of the list.
bool upTo(float material, float last) { return material < last + 0.01; }
bool isAmong(float material, float first, float last) {
    return material > first - 0.01 && upTo(material, last);
}

// Leaves and petals of the family's saplings: the number runs across them.
bool isBlade(float material) {
    return min(abs(material - SaplingLeaf), abs(material - SaplingPetal)) < AcrossBlade + 0.004;
}

float withoutWeather(float material) {
    return isAmong(material, Outdoors + RoughStone, Outdoors + WheelAccent) ? material - Outdoors : material;
}

// Fur and feathers. Close by, white ones keep their shape by a light rim.
bool isFur(float material) { return isMaterial(material, Fur); }
float furTone(float3 offset, float3 normal) {
    float distance = length(offset), rim = smoothstep(0.75, 0.3, -dot(normal, offset) / distance);
    return lerp(lerp(0.62, 0.9, smoothstep(6, 25, distance)), 1, rim);
}

#define LISTED(name, number) number,
#define COUNTED(name, number) +1
static const int MaterialCount = MATERIALS(COUNTED);
static const float KnownMaterials[MaterialCount] = {MATERIALS(LISTED)};

bool isKnown(float material) {
    material = withoutWeather(material);
    float doubt = 0.0004 + 1000 * fwidth(material);  // numbers drift along the thinnest triangles
    bool found = isBlade(material);
    for (int i = 0; i < MaterialCount; ++i) found = found || abs(material - KnownMaterials[i]) < doubt;
    return found;
}

// KELVA_CHECK_MATERIALS=1 paints whatever a builder has misnamed.
float4 checkedColour(float3 light, SurfacePoint p) {
    if (!simplePicture && isOn(showsUnknownMaterials(), p.offset)) {
        if (!isKnown(p.material)) return float4(60, 0, 60, 1);
    }
    return surfaceColour(light, 1);
}

// ---- Patterns. Each fades out before it is finer than two pixels.

// Cut stone, or natural `blocks`: their finer joints fill with water in rain.
Surface stoneSurface(float3 albedo, float3 place, float3 normal, float pixel, float period, bool blocks) {
    float3 w = abs(normal);
    // Along the two axes that lie in the surface, the steeper one second.
    float2 at = w.y > max(w.x, w.z) ? place.xz : w.x > w.z ? place.zy : place.xy;
    float level = log2(1024 * pixel / period);
    float4 relief = joints.SampleLevel(repeatS, float3(at / period, blocks), level);
    if (blocks && !simplePicture) {
        float4 fine = joints.SampleLevel(repeatS, float3(at / period * 4, 1), level + 2);
        relief = lerp(fine, relief, saturate(4 * wetness()));
    }
    float dirt = noiseAt(at / 2.3) * 0.6 + noiseAt(at / 0.6) * 0.4 * drawable(0.6, pixel);
    float2 slope = relief.ba - 0.502;
    float3 bend = w.y > max(w.x, w.z) ? float3(slope.x, 0, slope.y)
                  : w.x > w.z         ? float3(0, slope.yx)
                                      : float3(slope, 0);
    Surface s = plainSurface(albedo * lerp(0.5, 1.35, relief.r) * (0.78 + 0.34 * dirt),
                             normalize(normal - (blocks ? 2.6 : 1.5) * bend));
    s.occlusion = lerp(0.7, 1.1, relief.r);
    return s;
}

// `reach` is how far a pixel reaches along x and y: a narrower joint would break into dashes.
Surface woodSurface(float3 albedo, float3 place, float3 normal, float pixel, float2 reach) {
    float3 w = abs(normal);
    float2 at = w.y > 0.7 ? place.xz : w.x > w.z ? place.yz : place.yx;  // across the boards, along them
    float board = floor(at.x / 0.19), edge = abs(frac(at.x / 0.19) - 0.5) * 0.38;
    float shown = drawable(0.19, pixel);
    float tone = lerp(1, 0.8 + 0.4 * noiseAt(float2(board * 7.3 + 0.5, 3.5)), shown);
    float grain = noiseAt(float2(at.x * 160, at.y * 2.2 + board * 17)) * 0.6 +
                  noiseAt(float2(at.x * 45, at.y * 0.9)) * 0.4;
    tone *= lerp(1, 0.8 + 0.4 * grain, drawable(0.015, pixel));
    float joint = 0.006 + (w.y > 0.7 ? reach.x : reach.y), dark = 0.55 * min(0.009 / joint, 1);
    tone *= 1 - dark * shown * smoothstep(0.19 - joint, 0.19, edge);
    Surface s = plainSurface(albedo * tone, normal);
    s.coat = 0.45;
    s.gloss = 130;
    return s;
}

Surface metalSurface(float3 colour, float3 normal, float gloss) {
    Surface s = plainSurface(0.25 * colour, normal);
    s.metal = 1.25 * colour;
    s.coat = 1;
    s.gloss = gloss;
    return s;
}

// Cold colours of metal are enamel and slate; lying flat, wet ground.
Surface enamelSurface(float3 colour, float3 normal) {
    bool wetGround = normal.y > 0.99;
    Surface s = plainSurface(wetGround ? 0.5 * luminance(colour) * float3(1.2, 1, 0.8) : colour, normal);
    s.coat = wetGround ? 0.6 : 0.8;
    s.gloss = wetGround ? 260 : 110;
    return s;
}

// Lamps and lit paper. They speak by their colour: as bright to the eye by night as by day, they keep it.
Surface glowingSurface(float3 colour, float3 normal, float strength) {
    Surface s = plainSurface(0.5 * colour, normal);
    s.glow = (pow(colour, 1.7) + 0.06 * luminance(colour)) * strength / exposure();
    return s;
}

// Courses of glazed tiles, each laid over the one below.
Surface roofSurface(float3 albedo, float3 place, float3 normal, float pixel) {
    bool facesX = abs(normal.x) > abs(normal.z);
    float course = floor(place.y / 0.1), up = frac(place.y / 0.1);
    float across = (facesX ? place.z : place.x) / 0.25 + 0.5 * (course - 2 * floor(course / 2));
    float shown = drawable(0.25, pixel), side = frac(across) - 0.5;
    float tone = 0.82 + 0.36 * noiseAt(float2(floor(across) + 0.5, course + 0.5));
    tone *= lerp(1, 0.42, smoothstep(0.78, 1, up) + smoothstep(0.42, 0.5, abs(side)) * (1 - up));
    // From afar the glaze catches the light: a pilot finds the place by its roofs.
    tone = lerp(1 + smoothstep(0.6, 4, pixel), tone, shown);
    Surface s = plainSurface(albedo * tone, normal);
    s.normal = normalize(normal + 0.5 * shown * side * (facesX ? float3(0, 0, 1) : float3(1, 0, 0)));
    s.coat = 0.35;
    s.gloss = 60;
    return s;
}

// The player's cloth, and the family's: thin, with a thread of gold. The colour's A byte is the light of the
// flame that the player carries.
Surface drapedSurface(float4 colour, float3 albedo, float3 normal, float material) {
    Surface s = plainSurface(1.2 * albedo, normal);
    s.through = 0.55;
    s.coat = isMaterial(material, GoldThread) ? 0.5 : 0.12;
    s.gloss = 24;
    s.glow = albedo * (float3(3, 1.7, 0.7) * colour.a + 0.19 * lampsLit()) / exposure();
    return s;
}

// The painted joints, drawn out along trunk, limb or root, are its plates; between them run furrows. `grain`
// is the way it grows, `place` repeats after 1024 m.
Surface barkSurface(float4 colour, float3 albedo, float3 place, float3 normal, float pixel, float3 grain) {
    float3 w = abs(normal), along = abs(grain);
    float2 at = float2(w.x > w.z ? place.z : place.x, place.y);
    if (along.x > max(along.y, along.z)) at = float2(w.y > w.z ? place.z : place.y, place.x);
    if (along.z > max(along.x, along.y)) at = float2(w.x > w.y ? place.y : place.x, place.z);
    float4 plates = joints.SampleLevel(repeatS, float3(at / 1024 * float2(931, 244), 0), log2(931 * pixel));
    float ridge = abs(noiseAt(float2(15 * at.x + plates.r, 1.25 * at.y)) - 0.5);
    float furrows = lerp(0.5, plates.r * lerp(0.45, 1, smoothstep(0, 0.15, ridge)), drawable(0.12, pixel));
    albedo = lerp(luminance(albedo), albedo, 0.7) * lerp(0.3, 2.1, furrows) * lerp(1, 0.4, colour.a);
    float moss = smoothstep(0.3, 0.9, dot(normal, normalize(float3(-0.5, 0.45, -0.7)))) *
                 smoothstep(0.3, 0.6, 0.5 * furrows + 0.5 * noiseAt(place.xy * 3 + place.z));
    Surface s = plainSurface(lerp(albedo, float3(0.07, 0.09, 0.03), 0.65 * moss), normal);
    s.occlusion = lerp(0.5, 1.1, furrows);
    return s;
}

void addMoss(inout Surface s, float4 colour, float3 place) {
    float moss = smoothstep(
        0.6, 0.95, s.normal.y + 0.6 * (noiseAt(place.xz * 1.7) - 0.5) + 0.5 * (noiseAt(place.xz * 11) - 0.5));
    s.albedo =
        lerp(s.albedo, float3(0.065, 0.085, 0.028) * (0.6 + 0.8 * noiseAt(place.xz * 22)), 0.75 * moss);
    s.occlusion *= 1 - 0.5 * colour.a;
}

// Water of basins, runnels and jets; `flow` is how lively it is. Where it falls it tears into threads, and
// `across` runs over the sheet.
Surface basinSurface(float3 albedo, float across, float3 place, float3 normal, float pixel, float flow) {
    bool still = normal.y > 0.7;
    float2 at = still ? place.xz / 2 - 0.11 * flow * weatherTime()
                      : float2(across, 0.13 * (place.y + 1.4 * weatherTime()));
    float level = log2(max((still ? 128 : 700) * pixel, 1));
    float2 ripples = flow * waveSlopes.SampleLevel(repeatS, at, level).xy;
    float threads = smoothstep(-0.3, 0.5, ripples.x);
    Surface s = plainSurface(albedo * (still ? 0.07 + 0.5 * dot(ripples, ripples) : lerp(0.35, 1.3, threads)),
                             normal);
    if (still) s.normal = normalize(normal + 0.5 * float3(ripples.x, 0, ripples.y));
    s.coat = 1;
    s.gloss = 400;
    return s;
}

// ---- What each material is made of. Software drivers compute every call, whatever the material is: so each
// kind of surface is called in one place only.

bool isSlab(float material) { return isMaterial(material, SlabTop) || isMaterial(material, SlabInlay); }
bool isStone(float material) {
    return upTo(material, SlabSide) || isSlab(material) || isAmong(material, Paving, Paving) ||
           isAmong(material, BoulderStone, BoulderStone);
}

Surface stoneOf(float material, float4 colour, float3 albedo, float3 place, float3 normal, float pixel) {
    bool boulder = isAmong(material, BoulderStone, BoulderStone);
    if (!boulder && !upTo(material, SlabSide)) albedo *= 0.8;
    Surface s = stoneSurface(albedo, place, normal, pixel, boulder ? 5 : 2, boulder);
    if (isSlab(material)) {
        s.coat = 0.1;
        s.gloss = 90;
    }
    if (boulder) addMoss(s, colour, place);
    return s;
}

// What has no pattern.
Surface plainOf(float material, float4 colour, float3 albedo, float3 normal) {
    Surface s = plainSurface(albedo, normal);
    if (isMaterial(material, Matte)) {
        s.albedo *= 0.8;
    } else if (upTo(material, PaintedInlay)) {
        s.coat = 0.6;
        s.gloss = 90;
    } else if (isMaterial(material, BoatPaint)) {  // on timber whose grain would stay behind
        s.coat = 0.3;
        s.gloss = 28;
    } else if (upTo(material, SternBanner)) {  // cloth; white awnings would burn out at noon
        if (isMaterial(material, Canvas)) s.albedo *= 0.72;
        s.through = 0.55;
    } else if (isAmong(material, GreenLeaf, Litter)) {
        s.through = 0.65;
    }
    return s;
}

Surface surfaceOf(float material, float4 colour, float3 place, float3 normal, float pixel, float2 reach) {
    float3 albedo = linearColour(colour.rgb);
    material = withoutWeather(material);
    if (isStone(material)) return stoneOf(material, colour, albedo, place, normal, pixel);
    if (isAmong(material, Timber, HeavyTimber) && !isMaterial(material, BoatPaint))
        return woodSurface(albedo, place, normal, pixel, reach);
    if (isAmong(material, RunnelWater, FountainJet))
        return basinSurface(albedo, colour.a, place, normal, pixel,
                            isMaterial(material, BasinWater) ? 0.2 : 1);
    if (isAmong(material, RoofTiles, RoofTiles)) return roofSurface(albedo, place, normal, pixel);
    if (isAmong(material, Metal, BoatMetal) && albedo.b > albedo.r) return enamelSurface(albedo, normal);
    if (isAmong(material, Metal, WheelAccent))
        return metalSurface(albedo, normal, upTo(material, BoatMetal) ? 90 : 260);
    if (isAmong(material, Weave, WovenStripe)) return drapedSurface(colour, albedo, normal, material);
    bool lamp = isAmong(material, FirstJewel, FoldCampGlass);
    float glow = isMaterial(material, SoftFlame)   ? 1.2
                 : isMaterial(material, SmallLamp) ? 1.5
                 : isMaterial(material, AlarmLamp) ? 2.6
                                                   : 0;
    if (lamp || glow > 0) return glowingSurface(albedo, normal, lamp ? lerp(0.45, 1.35, lampsLit()) : glow);
    return plainOf(material, colour, albedo, normal);
}
