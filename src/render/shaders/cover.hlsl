// What covers the ground close by: grass, earth and stones.

// How high on its blade, 0 to 1, the view meets the grass, and how bright that blade is.
struct Blade {
    float up, tone;
};

// Grass close by: blades stand in rows along two directions, and the view ends at the first one in its way.
Blade bladeAt(Spot s, float2 way, float size) {
    float row = size / 32;
    way = way * 0.12 * sqrt(size) / row + 1e-4;
    float2 at = s.fine.xz / row, stride = 1 / abs(way);
    // The next rows: 0 at the tips, 1 at the roots.
    float2 next = (way > 0 ? 1 - frac(at) : frac(at)) * stride;
    for (int i = 0; i < 8 && min(next.x, next.y) < 1; ++i) {
        bool across = next.x < next.y;
        float up = 1 - min(next.x, next.y);
        float2 hit = at + (1 - up) * way;
        float rank = round(across ? hit.x : hit.y), along = 2 * (across ? hit.y : hit.x) + 0.5 * rank;
        float own = field.Load(int3(int2(floor(along), across ? rank : rank + 97) & 255, 0)).r;
        float lean = (frac(own * 7) - 0.5) * up * up, width = 0.45 * (1 - up / (0.4 + 0.6 * own));
        Blade blade = {up, frac(own * 23)};
        if (abs(frac(along) - 0.5 - 0.7 * lean) < width) return blade;
        next += across ? float2(stride.x, 0) : float2(0, stride.y);
    }
    Blade deep = {0.5 * saturate(1 - min(next.x, next.y)), 0.5};
    return deep;
}

// Farther away tufts stand for blades, then bushes.
Blade tuftAt(Spot s, float2 way, float size) {
    const int steps = 5;
    float2 at = s.layered.xz, stride = way * 0.075 * sqrt(size) / steps;
    float above = 0, height = 1;
    [loop] for (int i = 0; i <= steps; ++i) {
        float tuft = 0.75 * field.SampleLevel(repeatS, at * (0.5 / size), 0).r +
                     0.25 * field.SampleLevel(repeatS, at * (0.125 / size), 0).r;
        if (tuft > height) {  // between the last step and this one
            float back = (tuft - height) / (tuft - height + above);
            at -= back * stride;
            height += back / steps;
            break;
        }
        above = height - tuft;
        at += stride;
        height -= 1.0 / steps;
    }
    Blade tuft = {saturate(height), field.SampleLevel(repeatS, at * (0.25 / size) + 0.3, 0).r};
    return tuft;
}

Blade grassAt(Spot s, float3 normal) {
    float3 view = normalize(s.offset);
    float2 way = alongLayers(view).xz / max(-dot(view, normal), 0.25);
    float scale = log2(s.pixel * 170) + 0.6 * s.grain;
    if (scale < 3) return bladeAt(s, way, exp2(max(floor(scale), 0)));
    return tuftAt(s, way, exp2(min(floor(scale + 1.2), 9)));
}

float3 grassColour(Spot s, float3 normal, float4 channels, float high) {
    float patches = 0.55 * noiseAt(s.place.xz / 13) + 0.45 * noiseAt(s.place.xz / 3.1);
    float dry = saturate(0.5 * channels.r + 0.35 * channels.b + 0.9 * (patches - 0.5));
    float3 colour = lerp(float3(0.045, 0.071, 0.020), float3(0.125, 0.112, 0.040), dry);
    colour = lerp(colour, float3(0.16, 0.125, 0.060), 0.8 * high);
    colour = lerp(colour, float3(0.038, 0.062, 0.019), 0.7 * channels.a);
    float near = saturate((0.9 - s.pixel) / 0.6);
    if (near > 0) {
        Blade blade = grassAt(s, normal);
        colour *= lerp(1, (0.32 + 1.5 * blade.up) * (0.6 + 0.8 * blade.tone), near);
        float flowers =
            step(0.97, blade.tone) * smoothstep(0.4, 0.6, blade.up) * smoothstep(0.5, 0.6, patches);
        colour =
            lerp(colour, lerp(float3(0.62, 0.58, 0.50), float3(0.55, 0.36, 0.06), step(0.99, blade.tone)),
                 flowers);
    }
    // Where no real trees are drawn any more, their crowns are painted on.
    float far = smoothstep(900, 2600, length(s.offset)) * (1 - high);
    if (far > 0) {
        float clumps = smoothstep(0.47, 0.6, 0.4 * noiseAt(s.place.xz / 21) + 0.6 * noiseAt(s.place.xz / 66));
        float crowns = lerp(0.5, noiseAt(s.place.xz / 9.5), drawable(9.5, s.pixel));
        colour = lerp(colour, float3(0.034, 0.052, 0.022) * (0.5 + crowns), far * clumps);
    }
    return colour;
}

// A stone: how high it rises here, 0 beside it; which way its side falls; a number of its own.
struct Pebble {
    float rise;
    float2 slope;
    float own;
};

// At most one lies in each cell of a grid, in `share` of all cells.
Pebble pebbleAt(float2 place, float size, float share) {
    float2 at = place / size, corner = floor(at - 0.5);
    float rough = 0.7 * (noiseAt(at * 2.3) - 0.5);
    Pebble top = {0, float2(0, 0), 0};
    [loop] for (int i = 0; i < 4; ++i) {
        float2 cell = corner + float2(i & 1, i >> 1);
        float own = field.Load(int3(int2(cell) & 255, 0)).r;
        float2 away = at - cell - 0.5 - 0.5 * (frac(float2(own * 7, own * 31)) - 0.5);
        away *= float2(1.5, 2.4) - frac(own * 3) * float2(-0.9, 0.9);
        float rise = (0.9 + rough - dot(away, away)) * step(own, share);
        if (rise <= top.rise) continue;
        top.rise = rise;
        top.slope = away;
        top.own = frac(own * 13);
    }
    return top;
}

// Trodden earth with small stones, or a shore of pebbles.
float3 earthColour(Spot s, float pebbles, inout float3 normal) {
    float soil = 0.5 * noiseAt(s.place.xz / 1.7) + 0.3 * noiseAt(s.fine.xz * 4) +
                 0.2 * lerp(0.5, noiseAt(s.fine.xz * 32), drawable(0.03, s.pixel));
    float3 colour =
        lerp(float3(0.075, 0.054, 0.034), float3(0.175, 0.135, 0.088), smoothstep(0.25, 0.75, soil));
    colour = lerp(colour, float3(0.15, 0.135, 0.115) * (0.5 + soil), 0.7 * pebbles);
    // Of stones of all sizes, those that can be drawn.
    float size = exp2(clamp(ceil(log2(s.pixel * 6) + 0.4 * s.grain), -4, -1)),
          shown = saturate((0.2 - s.pixel) / 0.12);
    Pebble small = pebbleAt(s.fine.xz, size, 0.1 + 0.6 * pebbles),
           large = pebbleAt(s.fine.zx, min(4 * size, 1), 0.25 * pebbles);
    if (large.rise > 0) small = large;
    if (small.rise <= 0) return colour * lerp(1, 0.7, pebbles * shown);
    normal = normalize(normal + 0.7 * shown * (small.slope.x * LayerSide + small.slope.y * LayerFront));
    float3 stone = lerp(float3(0.11, 0.102, 0.095), float3(0.235, 0.205, 0.16), small.own);
    return lerp(colour, stone * lerp(0.45, 1.05, saturate(2.5 * small.rise)), shown);
}
