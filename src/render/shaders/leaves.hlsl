// Crowns, shrubs and grass: cards cut out by leafMap. The same points in every pass.

LeafPoint leafPoint(MeshPoint v) {
    LeafPoint o;
    float4 p = mul(float4(v.position, 1), model);
    o.offset = p.xyz;
    o.position = mul(float4(o.offset, 1), vp);
    uint place = v.colour >> 28;  // row + 12 x right edge
    o.leaf = float3(place >= 12 ? 1 : 0, (place % 12) / 3.0, clamp(v.material - 9, 0, 10));
    o.normal = mul(float4(v.normal, 0), model).xyz;
    o.colour = unpackColour(v.colour);
    return o;
}

LeafPoint leaves(MeshPoint v) { return leafPoint(v); }

LeafPoint leafDepth(MeshPoint v) {
    LeafPoint o = leafPoint(v);
    o.position = mul(float4(o.offset, 1), lightVP);
    return o;
}

float4 leafTexel(LeafPoint p) {
    return leafMap.Sample(repeatS, float3(clamp(p.leaf.xy, 0.014, 0.986), round(p.leaf.z)));
}

void leafMask(LeafPoint p) {
    if (leafTexel(p).a < 0.5) discard;
}

float4 leafLight(LeafPoint p) {
    float3 normal = normalize(p.normal);
    if (dot(normal, p.offset) > 0) normal = -normal;
    return float4(lit(linearColour(p.colour.rgb) * (0.3 + 1.15 * leafTexel(p).r), normal, sunlight(p.offset, normal, p.position.xy)),
                  1);
}

float4 leafColour(LeafPoint p) : SV_TARGET0 {
    if (leafTexel(p).a < 0.5) discard;
    return leafLight(p);
}

// After a depth pass: only what is visible comes here.
float4 leafVisible(LeafPoint p) : SV_TARGET0 { return leafLight(p); }
