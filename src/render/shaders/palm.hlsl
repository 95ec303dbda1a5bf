// The firmament: a vast open hand that holds the valley.

PalmPoint finger(MeshPoint v) {
    PalmPoint o;
    o.local = v.position;
    o.offset = v.position * 600 + float3(-2400, 0, -1350) - eyeTime.xyz;
    o.position = mul(float4(o.offset, 1), vp);
    o.normal = v.normal;
    o.colour = unpackColour(v.colour);
    return o;
}

float4 palmLight(PalmPoint p) : SV_TARGET0 {
    float3 normal = normalize(p.normal);
    float3 light = sunColour() * max(dot(normal, daylight.xyz), 0) + ambientLight(normal);
    return float4(float3(0.42, 0.32, 0.24) * light, upperSky.y);
}
