// Built things, trunks, boulders and everything that moves.

SurfacePoint terrain(MeshPoint v) { return surfacePoint(v.position, v.normal, v.colour, v.material); }

// ---- Patterns. Each fades out before it is finer than two pixels.

// The two axes that lie in a surface, the steeper one second.
void surfaceAxes(float3 place, float3 normal, out float2 at) {
    float3 w = abs(normal);
    at = w.y > max(w.x, w.z) ? place.xz : w.x > w.z ? place.zy : place.xy;
}

// Dark joints of a running bond, 1 in the open.
float masonry(float2 at, float2 size, float pixel) {
    at /= size;
    at.x += 0.5 * frac(floor(at.y) * 0.5) * 2;
    float2 edge = 0.5 - abs(frac(at) - 0.5);
    float joint = min(edge.x * size.x, edge.y * size.y);
    return lerp(1, smoothstep(0.004, 0.018 + pixel, joint) * 0.5 + 0.5, drawable(size.y, pixel));
}

Surface stoneSurface(float3 albedo, float3 place, float3 normal, float pixel, float period) {
    float2 at;
    surfaceAxes(place, normal, at);
    float level = log2(1024 * pixel / period);
    float4 relief = joints.SampleLevel(repeatS, at / period, level);
    float dirt = noiseAt(at / 2.3) * 0.6 + noiseAt(at / 0.6) * 0.4 * drawable(0.6, pixel);
    Surface s = plainSurface(albedo * lerp(0.62, 1.22, relief.r) * (0.78 + 0.34 * dirt), normal);
    s.occlusion = lerp(0.7, 1.1, relief.r);
    return s;
}

Surface woodSurface(float3 albedo, float3 place, float3 normal, float pixel) {
    float3 w = abs(normal);
    float2 at = w.y > 0.7 ? place.xz : w.x > w.z ? place.yz : place.yx;  // across the boards, along them
    float board = floor(at.x / 0.19), edge = abs(frac(at.x / 0.19) - 0.5) * 0.38;
    float shown = drawable(0.19, pixel);
    float tone = lerp(1, 0.8 + 0.4 * noiseAt(float2(board * 7.3 + 0.5, 3.5)), shown);
    float grain = noiseAt(float2(at.x * 160, at.y * 2.2 + board * 17)) * 0.6 + noiseAt(float2(at.x * 45, at.y * 0.9)) * 0.4;
    tone *= lerp(1, 0.8 + 0.4 * grain, drawable(0.015, pixel));
    tone *= lerp(1, lerp(0.45, 1, smoothstep(0.19, 0.184 - pixel, edge)), shown);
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

Surface barkSurface(float4 colour, float3 albedo, float3 place, float3 normal, float pixel) {
    float angle = atan2(normal.x, normal.z);
    float furrows = noiseAt(float2(angle * 5 + 30, place.y * 1.7)) * 0.65 + noiseAt(float2(angle * 14 + 60, place.y * 5)) * 0.35;
    albedo *= lerp(1, 0.45 + 1.1 * furrows, drawable(0.12, pixel));
    albedo *= lerp(1, 0.4, colour.a);
    float moss = smoothstep(0.35, 0.9, dot(normal, normalize(float3(-0.5, 0.45, -0.7)))) * smoothstep(0.35, 0.65, furrows);
    return plainSurface(lerp(albedo, float3(0.07, 0.09, 0.03), 0.6 * moss), normal);
}

Surface boulderSurface(float4 colour, float3 albedo, float3 place, float3 normal, float pixel) {
    Surface s = stoneSurface(albedo, place, normal, pixel, 4);
    float moss = smoothstep(0.45, 0.85, normal.y + 0.5 * (noiseAt(place.xz * 1.7) - 0.5));
    s.albedo = lerp(s.albedo, float3(0.065, 0.085, 0.028) * (0.6 + 0.8 * noiseAt(place.xz * 22)), 0.75 * moss);
    s.occlusion *= 1 - 0.5 * colour.a;
    return s;
}

// ---- What each material is made of

Surface surfaceOf(float material, float4 colour, float3 place, float3 normal, float pixel) {
    float3 albedo = linearColour(colour.rgb);
    if (material > 12.5 && material < 14.6) material -= 12;  // stands outdoors
    if (material < 1.13) return stoneSurface(albedo, place, normal, pixel, 2);
    if (material < 1.25) {
        Surface s = plainSurface(albedo, normal);
        bool slab = material > 1.17 && material < 1.179;
        if (slab) s = stoneSurface(0.8 * albedo, place, normal, pixel, 2);
        s.coat = slab ? 0.1 : 0.6;
        s.gloss = 90;
        return s;
    }
    if (material < 1.3) return woodSurface(albedo, place, normal, pixel);
    if (material < 1.37) return plainSurface(albedo, normal);  // cloth
    if (material < 1.46) {                                     // water of basins and runnels
        Surface s = plainSurface(0.35 * albedo, normal);
        s.coat = 1;
        s.gloss = 400;
        return s;
    }
    if (material < 1.55) return stoneSurface(0.8 * albedo, place, normal, pixel, 2);
    if (material < 2) return plainSurface(albedo, normal);
    if (material < 2.15) return metalSurface(albedo, normal, 90);
    if (material < 2.4) return metalSurface(albedo, normal, 260);
    if (material < 3.5) {  // lamps, flames, jewels
        Surface s = plainSurface(albedo, normal);
        s.glow = albedo * lerp(0.25, 1, lampsLit()) * float3(6.5, 4.6, 3.2);
        return s;
    }
    if (material < 3.9) return plainSurface(albedo, normal);
    if (material < 4.5) return barkSurface(colour, albedo, place, normal, pixel);
    if (material < 5.5) return plainSurface(albedo, normal);
    if (material < 6.5) return boulderSurface(colour, albedo, place, normal, pixel);
    return plainSurface(albedo, normal);
}

// Rain soaks and polishes what stands outdoors; ash settles on it.
void addWeather(inout Surface s) {
    float rain = max(watch.w, 0.85 * stormInfo.x) * smoothstep(-0.2, 0.5, s.normal.y);
    if (any(s.metal > 0)) return;
    s.albedo *= lerp(1, 0.62, rain);
    s.coat = max(s.coat, 0.5 * rain);
    s.gloss = max(s.gloss, 150 * rain);
    float ash = 0.62 * watch.z * (1 - 0.8 * watch.w) * smoothstep(0.35, 0.85, s.normal.y);
    s.albedo = lerp(s.albedo, float3(0.235, 0.215, 0.20), ash);
}

float4 shade(SurfacePoint p) : SV_TARGET0 {
    float3 normal = normalize(p.normal);
    if (dot(normal, p.offset) > 0) normal = -normal;
    if (p.material >= 8.9 && p.material < 12) return float4(linearColour(p.colour.rgb), p.colour.a);
    float3 place = 64 * frac(localEye.xyz / 64) + p.offset;
    Surface s = surfaceOf(p.material, p.colour, place, normal, pixelSize(p.offset));
    addWeather(s);
    s.lamps = lampLight(p.offset, normal);
    return surfaceColour(surfaceLight(s, p.offset, p.position.xy), 1);
}
