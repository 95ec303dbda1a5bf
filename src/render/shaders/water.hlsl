// The river and its falls, and the copy of the banks that it mirrors.

// The lit picture, and in alpha the distance in metres.
float4 gather(ScreenPoint p) {
    int2 texel = int2(pictureAt(p.corner) * rasterInfo.xy);
    float depth = frontZ.Load(int3(texel, 0)).r;
    float distance = depth > 0 ? 0.13 * upperSky.w / (depth * (upperSky.w - 0.13) + 0.13) : 30000;
    return float4(sceneLight.Load(int3(texel, 0)).rgb, distance);
}
float4 gatherExact(ScreenPoint p) : SV_TARGET0 { return gather(p); }
float4 gatherBanks(ScreenPoint p) : SV_TARGET0 { return gather(p); }

float4 riverSurface(SurfacePoint p) : SV_TARGET0 {
    float3 view = normalize(p.offset);
    float3 normal = normalize(p.normal);
    float3 mirrored = reflect(view, normal);
    float fresnel = 0.03 + 0.75 * pow(1 - saturate(dot(normal, -view)), 5);
    float3 colour = lerp(float3(0.02, 0.06, 0.05), skyColour(mirrored), fresnel);
    if (p.material > 7.2) return float4(0.7, 0.72, 0.75, p.material > 7.9 ? p.colour.a : 0.75);
    return float4(lerp(colour, 0.7, p.colour.r * 0.4), 1);
}
