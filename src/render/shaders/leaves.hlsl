// Crowns, shrubs and grass: cards cut out by leafMap. The same points in every pass.

// Tips give way to the wind, each tree in its own time; a breath of air is always there.
float3 sway(float3 offset, float along) {
    float3 place = wrappedEye() + offset;
    float speed = 0.8 + length(wind()), own = dot(place, float3(0.31, 0.17, 0.23));
    float slow = sin(0.9 * weatherTime() + 0.05 * (place.x + place.z)),
          quick = sin(3 * weatherTime() + 6.28 * own);
    float3 way = wind() / speed + float3(0.4, 0, 0.2);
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

// Of a leaf card, what a pixel sees. R shade, G wood, B petals, A coverage.
//
// Painted leaves are as large as hands. Where they would look it, their outline is filled with a whole spray
// of small ones; and a card seen from its edge, where leaves turn into spears, is not there.
float4 leafTexel(LeafPoint p) {
    float layer = round(p.leaf.z);
    float2 at = clamp(p.leaf.xy, 0.014, 0.986);  // at the very edge the stem would show at the tip
    float4 texel = leafMap.Sample(repeatS, float3(at, layer));

    float2 right = ddx(p.leaf.xy), down = ddy(p.leaf.xy);
    float longer2 = max(dot(right, right), dot(down, down)) + 1e-12;
    float area = abs(right.x * down.y - right.y * down.x) + 1e-12, size = rsqrt(area);  // of the card, pixels
    bool spray = layer < 1.5 || abs(layer - 7) < 0.5 || layer > 9.5, tuft = layer > 3.5 && layer < 6.5;
    float close = spray ? saturate((size - 80) / 90) : 0;
    WHERE(close > 0) {
        float outline = smoothstep(0.3, 0.5, leafMap.SampleLevel(repeatS, float3(at, layer), 3).a);
        float4 small = float4(texel.rgb, 0);
        WHERE(outline > 0) {
            float2 turned = 2.9 * float2(0.8 * p.leaf.x - 0.6 * p.leaf.y, 0.6 * p.leaf.x + 0.8 * p.leaf.y);
            float level = round(log2(512 * 2.9 * sqrt(sqrt(area * longer2))) - 0.6);
            small = leafMap.SampleLevel(repeatS, float3(turned, 1), level);
            WHERE(small.a < 0.6) {
                float4 behind = leafMap.SampleLevel(repeatS, float3(turned.yx + 0.45, 1), level);
                behind.r *= 0.7;
                small = lerp(behind, small, saturate(4 * small.a - 1.5));
            }
        }
        small.a *= outline;
        small.b = texel.b * texel.a;
        texel = lerp(texel, small, close * (1 - texel.g));
    }
    // Farther off, the blades of a tuft would run together into a cup: nine wide ones stand for them.
    float far = tuft ? saturate((200 - size) / 90) * saturate((size - 9) / 12) : 0;
    WHERE(far > 0) {
        float fan = 9 * (p.leaf.x - 0.5) / (0.35 + 0.65 * p.leaf.y) + 4.5;
        float tip = 0.5 + 0.5 * frac(sin(13.7 * floor(fan)) * 43758.5) - 0.03 * abs(fan - 4.5);
        float blade = min(0.65 * (tip - p.leaf.y) - abs(frac(fan) - 0.5), 4.5 - abs(fan - 4.5));
        texel.a = min(texel.a, lerp(1, smoothstep(-0.1, 0.1, blade), far * saturate(1 - 4 * texel.b)));
    }
    float edgeOn = saturate((area / longer2 - 0.05) / 0.11);
    WHERE(edgeOn < 1) { texel.a *= smoothstep(-0.1, 0.1, edgeOn - noiseAt(64 * p.leaf.xy)); }
    return texel;
}

// Crowns far away would thin out.
void cutOut(LeafPoint p, float4 texel) {
    if (beyondLand(p.offset, p.position.xy)) discard;
    keepShare(p.position.xy);
    if (texel.a < lerp(0.5, 0.25, saturate(length(p.offset) / 500))) discard;
}

void leafMask(LeafPoint p) { cutOut(p, leafTexel(p)); }

// In the shadow map painted outlines are enough.
void leafShadow(LeafPoint p) {
    if (leafMap.Sample(repeatS, float3(clamp(p.leaf.xy, 0.014, 0.986), round(p.leaf.z))).a < 0.5) discard;
}

float4 leafLight(LeafPoint p, float4 texel) {
    float3 view = normalize(p.offset), normal = normalize(p.normal), light = towardsLight();
    if (dot(normal, view) > 0) normal = -normal;
    float depth = p.colour.a;  // into the crown 0, at its skin 1

    float3 leaf = linearColour(p.colour.rgb);
    if (leaf.g > leaf.r)
        leaf = float3(max(leaf.r, 0.52 * leaf.g), leaf.g, min(leaf.b, 0.42 * leaf.g));  // olive
    leaf = lerp(luminance(leaf), leaf, 0.84) * (0.16 + 1.44 * texel.r);
    leaf *= lerp(1, float3(1.16, 1.04, 0.8), saturate(2 * depth - 1));
    // No two boughs have quite the same colour.
    float3 place = wrappedEye() + p.offset;
    float bough = noiseAt(place.xz / 1.3 + 0.7 * place.y) - 0.5;
    leaf *= 1 + bough * float3(0.3, 0.5, 0.1);
    leaf.g += 0.03 * leaf.r * saturate(3 * bough);
    // The first gust runs through the crowns and turns up the pale undersides.
    float gust = firstGust() * smoothstep(0.45, 0.7, noiseAt(place.xz / 17 - 0.8 * weatherTime()));
    leaf = lerp(leaf, 1.5 * luminance(leaf) + 0.5 * leaf + 0.02, 0.6 * gust);
    float3 albedo = lerp(lerp(leaf, float3(0.10, 0.075, 0.055), texel.g), float3(0.78, 0.52, 0.50), texel.b);
    albedo *= 1 - 0.3 * wetness();
    albedo = lerp(albedo, AshColour, 0.5 * fallenAsh() * smoothstep(0.2, 0.8, abs(normal.y)));

    float facing = dot(normal, light), wrapped = saturate((facing + 0.35) / 1.35);
    float open = sunlight(p.offset + 0.08 * light, light, p.position.xy);
    float towards = saturate(dot(view, light));
    float through = 0.85 * towards * towards * towards + 0.18 * max(-facing, 0);
    float3 sun = sunColour() * open;
    float occlusion = lerp(0.14, 1, depth);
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
    cutOut(p, texel);
    return leafLight(p, texel);
}

// After a depth pass: only what is visible comes here.
float4 leafVisible(LeafPoint p) : SV_TARGET0 { return leafLight(p, leafTexel(p)); }
