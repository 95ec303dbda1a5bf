// The flying hall. Its shutters, slats, bells and needles are moved here, the same in both programs.

SurfacePoint planking(MeshPoint v) { return surfacePoint(v.position, v.normal, v.colour, v.material); }

float4 sparDepth(MeshPoint v) : SV_Position {
    float4 p = mul(float4(v.position, 1), model);
    return mul(float4(p.xyz, 1), lightVP);
}

// The light of the hall's own lamps in rgb, in alpha the share of open sky.
float4 houseLight(float3 local, float3 normal) {
    float3 texel = (12.5 * (local + 0.124 * normal) + float3(56, 3, 108)) / float3(112, 148, 216);
    float4 stored = houseLamp.SampleLevel(repeatS, clamp(texel, 0.008, 0.992), 0);
    return stored * stored * float4(4, 4, 4, 1);
}

float4 lacquer(SurfacePoint p, bool front : SV_IsFrontFace) : SV_TARGET0 {
    float3 normal = normalize(p.normal);
    if (!front) normal = -normal;
    float3 local = inHallFrame(normal);
    Surface s = surfaceOf(p.material, p.colour, p.local, local, pixelSize(p.offset));
    s.normal = normal;
    float4 house = houseLight(p.local, local);
    s.occlusion *= house.a;
    s.lamps = house.rgb * max(lampsLit(), 0.25 * stormInfo.y);
    return surfaceColour(surfaceLight(s, p.offset, p.position.xy), 1);
}
