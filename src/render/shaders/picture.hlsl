// From light to the screen: haze, mist, exposure, curve.

ScreenPoint screen(uint vertex : SV_VertexID) {
    ScreenPoint o;
    o.corner = float2(vertex == 1 ? 3 : -1, vertex == 2 ? 3 : -1);
    o.position = float4(o.corner, 0, 1);
    return o;
}

float3 hazed(ScreenPoint p, float3 light) {
    float depth = frontZ.Load(int3(p.position.xy, 0)).r;
    if (depth <= 0) return light;
    float distance = 0.13 * upperSky.w / (depth * (upperSky.w - 0.13) + 0.13);
    float3 ray = viewDir.xyz + p.corner.x * side.xyz + p.corner.y * top.xyz;
    float3 through = exp(-distance * length(ray) * 0.00005 * float3(0.72, 1, 1.42));
    ray = normalize(ray);
    return light * through + skyColour(float3(ray.x, 0.035 + 0.4 * ray.y, ray.z)) * (1 - through);
}

float4 composed(ScreenPoint p, float4 mistLight) {
    float3 light = hazed(p, sceneLight.Load(int3(p.position.xy, 0)).rgb) * mistLight.a + mistLight.rgb;
    return float4(screenColour(light * lerp(1, 5, watch.x)), 1);
}

float4 compose(ScreenPoint p) : SV_TARGET0 {
    return composed(p, volumeLight.SampleLevel(repeatS, pictureAt(p.corner), 0));
}
float4 composeExact(ScreenPoint p) : SV_TARGET0 { return composed(p, mist(p)); }

float4 highView(ScreenPoint p) : SV_TARGET0 {
    float4 palm = stoneMap.Load(int3(p.position.xy, 0));
    float4 land = composed(p, volumeLight.SampleLevel(repeatS, pictureAt(p.corner), 0));
    return float4(lerp(land.rgb, screenColour(palm.rgb), palm.a), 1);
}
