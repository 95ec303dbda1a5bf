// The flying hall. Its shutters, slats, bells and needles are moved here, the same in both programs.

SurfacePoint planking(MeshPoint v) { return surfacePoint(v.position, v.normal, v.colour, v.material); }

float4 sparDepth(MeshPoint v) : SV_Position {
    float4 p = mul(float4(v.position, 1), model);
    return mul(float4(p.xyz, 1), lightVP);
}

float4 lacquer(SurfacePoint p, bool front : SV_IsFrontFace) : SV_TARGET0 {
    float3 normal = normalize(p.normal);
    if (!front) normal = -normal;
    return surfaceColour(lit(linearColour(p.colour.rgb), normal, sunlight(p.offset, normal, p.position.xy)), 1);
}
