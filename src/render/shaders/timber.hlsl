// Built things, trunks, boulders and everything that moves.

SurfacePoint terrain(MeshPoint v) { return surfacePoint(v.position, v.normal, v.colour, v.material); }

float4 shade(SurfacePoint p) : SV_TARGET0 {
    float3 normal = normalize(p.normal);
    if (dot(normal, p.offset) > 0) normal = -normal;
    return surfaceColour(lit(linearColour(p.colour.rgb), normal, sunlight(p.offset, normal, p.position.xy)),
                         p.material >= 9 && p.material < 12 ? p.colour.a : 1);
}
