// Crowns, shrubs and grass: cards cut out by leafMap. The same points in every pass.

// Tips give way to the wind, each tree in its own time; a breath of air is always there.
float3 sway(float3 offset, float along) {
    float3 place = localEye.xyz + offset;
    float speed = 0.8 + length(season.xyz), own = dot(place, float3(0.31, 0.17, 0.23));
    float slow = sin(0.9 * eyeTime.w + 0.05 * (place.x + place.z)), quick = sin(3 * eyeTime.w + 6.28 * own);
    float3 way = season.xyz / speed + float3(0.4, 0, 0.2);
    return 0.012 * speed * along * (way * (0.6 + slow) + 0.5 * quick * float3(0.6, 0.4, -0.7));
}

LeafPoint leafPoint(MeshPoint v) {
    LeafPoint o;
    uint place = v.colour >> 28;  // row + 12 x right edge
    o.leaf = float3(place >= 12 ? 1 : 0, (place % 12) / 3.0, clamp(v.material - 9, 0, 10));
    o.offset = mul(float4(v.position, 1), model).xyz;
    o.offset += sway(o.offset, o.leaf.y);
    o.position = mul(float4(o.offset, 1), vp);
    o.normal = mul(float4(v.normal, 0), model).xyz;
    o.colour = float4(unpackColour(v.colour).rgb, (v.colour >> 24 & 15) / 15.0);
    return o;
}

LeafPoint leaves(MeshPoint v) { return leafPoint(v); }

LeafPoint leafDepth(MeshPoint v) {
    LeafPoint o = leafPoint(v);
    o.position = mul(float4(o.offset, 1), lightVP);
    return o;
}

// R shade, G wood, B petals, A coverage. At the very edge the stem would show at the tip.
float4 leafTexel(LeafPoint p) {
    float bias = upperSky.z > 0 ? -0.5 : -1.1;
    return leafMap.SampleBias(repeatS, float3(clamp(p.leaf.xy, 0.014, 0.986), round(p.leaf.z)), bias);
}

void leafMask(LeafPoint p) {
    if (leafTexel(p).a < 0.5) discard;
}

float4 leafLight(LeafPoint p, float4 texel) {
    float3 view = normalize(p.offset), normal = normalize(p.normal), light = daylight.xyz;
    if (dot(normal, view) > 0) normal = -normal;
    float depth = p.colour.a;  // into the crown 0, at its skin 1

    float3 leaf = linearColour(p.colour.rgb);
    if (leaf.g > leaf.r)
        leaf = float3(max(leaf.r, 0.52 * leaf.g), leaf.g, min(leaf.b, 0.42 * leaf.g));  // olive
    leaf = lerp(luminance(leaf), leaf, 0.84) * (0.30 + 1.15 * texel.r);
    leaf *= lerp(1, float3(1.16, 1.04, 0.8), saturate(2 * depth - 1));
    float3 albedo = lerp(lerp(leaf, float3(0.10, 0.075, 0.055), texel.g), float3(0.78, 0.52, 0.50), texel.b);
    float wet = max(watch.w, 0.85 * stormInfo.x);
    albedo *= 1 - 0.3 * wet;
    albedo = lerp(albedo, float3(0.235, 0.215, 0.20),
                  0.31 * watch.z * (1 - 0.8 * watch.w) * smoothstep(0.2, 0.8, abs(normal.y)));

    float facing = dot(normal, light), wrapped = saturate((facing + 0.35) / 1.35);
    float open = sunlight(p.offset + 0.08 * light, light, p.position.xy);
    float towards = saturate(dot(view, light));
    float through = 0.85 * towards * towards * towards + 0.18 * max(-facing, 0);
    float3 sun = sunColour() * open;
    float occlusion = lerp(0.35, 1, depth);
    float3 colour =
        albedo * (sun * wrapped * wrapped + shadeLight(normal) * occlusion + lampLight(p.offset, normal));
    // Leaves glow with the light behind them, be it the sun's or the bright sky's around it.
    float near = 0.5 + 0.5 * dot(view, light), near2 = near * near;
    float3 sky = 0.17 * horizonColour() + 0.35 * glowColour() * near2 * near2;
    colour +=
        leaf * (1 - texel.g) * float3(1.05, 0.95, 0.35) * (0.62 * sun * through + lerp(0.25, 1, depth) * sky);
    return float4(colour, 1);
}

float4 leafColour(LeafPoint p) : SV_TARGET0 {
    float4 texel = leafTexel(p);
    // Crowns far away would thin out.
    if (texel.a < lerp(0.5, 0.28, saturate(length(p.offset) / 500))) discard;
    return leafLight(p, texel);
}

// After a depth pass: only what is visible comes here.
float4 leafVisible(LeafPoint p) : SV_TARGET0 { return leafLight(p, leafTexel(p)); }
