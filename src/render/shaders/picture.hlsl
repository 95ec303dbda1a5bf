// From light to the screen: haze, mist, exposure, curve.

ScreenPoint screen(uint vertex : SV_VertexID) {
    ScreenPoint o;
    o.corner = float2(vertex == 1 ? 3 : -1, vertex == 2 ? 3 : -1);
    o.position = float4(o.corner, 0, 1);
    return o;
}

float exposure() {
    float night = smoothstep(0.68, 1, watch.x);
    return lerp(1, 5, night) * (1 + 0.6 * goldenLight()) * (1 + 0.25 * overcast() * (1 - watch.x));
}

// Mist is drawn half as wide and high. Around each pixel: the mist of those whose depth is like its own.
float4 mistAround(int2 pixel, float depth) {
    float own = viewDepth(depth);
    int2 middle = pixel / 2, last = int2(rasterInfo.xy) / 2 - 1;
    float4 sum = 0;
    float weights = 0;
    [unroll] for (int y = -1; y <= 1; ++y)[unroll] for (int x = -1; x <= 1; ++x) {
        int2 texel = clamp(middle + int2(x, y), 0, last);
        float other = viewDepth(frontZ.Load(int3(texel * 2, 0)).r);
        float weight = 1 / (0.015 + abs(other - own) / min(own, other));
        sum += weight * volumeLight.Load(int3(texel, 0));
        weights += weight;
    }
    return sum / weights;
}

float3 developed(float3 light, ScreenPoint p) {
    light *= exposure() * (1 - 0.275 * dot(p.corner, p.corner) * 0.5);
    float grey = luminance(light);
    return screenColour(max(lerp(grey, light, 1.06), 0)) + (ditherAt(p.position.xy) - 0.5) / 255;
}

float3 pictureLight(ScreenPoint p, float depth, float4 air) {
    float3 light = sceneLight.Load(int3(p.position.xy, 0)).rgb;
    if (depth > 0) {
        float distance = viewDepth(depth);
        float3 offset = viewRay(p.corner) * distance;
        light = throughAir(light * treeShade(offset, distance, p.position.xy), offset);
    }
    return light * air.a + air.rgb;
}

float4 compose(ScreenPoint p) : SV_TARGET0 {
    float depth = frontZ.Load(int3(p.position.xy, 0)).r;
    return float4(developed(pictureLight(p, depth, mistAround(int2(p.position.xy), depth)), p), 1);
}
float4 composeExact(ScreenPoint p) : SV_TARGET0 {
    float depth = frontZ.Load(int3(p.position.xy, 0)).r;
    return float4(developed(pictureLight(p, depth, mist(p, depth)), p), 1);
}

float4 highView(ScreenPoint p) : SV_TARGET0 {
    float depth = frontZ.Load(int3(p.position.xy, 0)).r;
    float3 land = developed(pictureLight(p, depth, mistAround(int2(p.position.xy), depth)), p);
    float4 palm = stoneMap.Load(int3(p.position.xy, 0));
    return float4(lerp(land, screenColour(palm.rgb), palm.a), 1);
}
