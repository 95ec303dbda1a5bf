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
        float tuft = 0.75 * field.SampleLevel(repeatS, at * (0.75 / size), 0).r +
                     0.25 * field.SampleLevel(repeatS, at * (0.1875 / size), 0).r;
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
    float scale = log2(s.pixel * 170) + 0.6 * grainAt(s);
    Blade blade = {0, 0};
    if (scale < 3) blade = bladeAt(s, way, exp2(max(floor(scale), 0)));
    if (scale >= 3) blade = tuftAt(s, way, exp2(min(floor(scale + 1.2), 9)));
    return blade;
}

// Blossoms stand in drifts, at most one in each cell: round from close by, one pixel farther off.
float3 withBlossoms(float3 colour, Spot s, float3 normal, float drift) {
    const float cells = 12;  // a metre
    float2 at = s.fine.xz * cells, cell = floor(at);
    float4 own = field.Load(int3(int2(cell) & 255, 0));
    if (own.r < 0.12 * drift) {
        float lot = own.r, turn = frac(own.r * 57);
        float2 away = at - cell - 0.5 - 0.4 * (frac(float2(lot * 131, lot * 313)) - 0.5);
        // Turned towards the eye: on the ground it is drawn out along the view.
        float3 view = normalize(s.offset);
        float2 along = normalize(alongLayers(view).xz + 1e-5);
        float far = dot(away, along), facing = max(-dot(view, normal), 0.4);
        float distance = sqrt(max(dot(away, away) - far * far * (1 - facing * facing), 0)) / cells;
        float radius = lerp(0.007, 0.015, turn), shown = saturate((0.06 - s.pixel) / 0.03);
        float soft = max(0.7 * s.pixel, 0.002);
        float flower = saturate((max(radius, 0.6 * s.pixel) - distance) / soft + 0.5) * shown;
        float kind = 0.75 * noiseAt(s.place.xz / 11 + 70) + 0.5 * turn - 0.12;
        float3 petal = kind < 0.42   ? float3(0.62, 0.44, 0.07)
                       : kind < 0.68 ? float3(0.66, 0.64, 0.58)
                                     : float3(0.36, 0.28, 0.52);
        // A yellow eye in the middle.
        petal = lerp(float3(0.55, 0.36, 0.05), petal, smoothstep(0.25, 0.45, distance / radius));
        colour = lerp(colour, petal, flower);
    }
    return colour;
}

// A meadow: how dry it is decides its colour, and dark herbs and straw stand in it with ragged borders.
float3 grassColour(Spot s, float3 normal, float4 channels, float high) {
    float wide = noiseAt(s.place.xz / 41), middle = noiseAt(s.place.xz / 13),
          small = lerp(0.5, noiseAt(s.place.xz / 3.1), drawable(3.1, s.pixel));
    float drifts = 0.4 * wide + 0.35 * middle + 0.25 * small;
    float dry = 0.5 * channels.r + 0.35 * channels.b + lerp(2.4, 1, saturate(s.pixel)) * (drifts - 0.5);
    if (isOn(nearOrigin(), s.offset)) {
        float4 basin = watershed.SampleLevel(repeatS, s.place.xz / 32768 + 0.5, 0);
        dry += 0.25 * basin.g - 0.12 * smoothstep(0.6, 0.2, basin.r);
    }
    dry = saturate(dry + 0.15 * high);
    float3 colour = lerp(float3(0.058, 0.076, 0.024), float3(0.100, 0.104, 0.037), smoothstep(0.1, 0.5, dry));
    colour = lerp(colour, float3(0.185, 0.150, 0.074), smoothstep(0.5, 1, dry));
    colour = lerp(colour, float3(0.13, 0.115, 0.055), 0.4 * high);

    float mixed = 0.4 * small + 0.3;
    if (s.pixel < 0.5) {
        mixed += 0.35 * drawable(1, s.pixel) * (noiseAt(s.place.xz / 1.03 + 9) - 0.5) +
                 0.25 * drawable(0.25, s.pixel) * (noiseAt(s.fine.xz * 4) - 0.5);
    }
    float herbs = smoothstep(0.52, 0.62, mixed) * (1 - dry),
          straw = smoothstep(0.47, 0.37, mixed) * smoothstep(0.3, 0.7, dry);
    colour = lerp(colour, float3(0.042, 0.064, 0.021), 0.7 * herbs);
    colour = lerp(colour, float3(0.200, 0.165, 0.085), 0.6 * straw);
    colour = lerp(colour, float3(0.038, 0.062, 0.019), 0.7 * channels.a);

    // Blades stand on the level: on steep ground their rows would be drawn out.
    float near = saturate((0.9 - s.pixel) / 0.6) * smoothstep(0.5, 0.8, normal.y);
    if (near > 0) {
        Blade blade = {noiseAt(s.fine.xz * 8), 0.5};
        if (!smallPicture) blade = grassAt(s, normal);
        float tall = smoothstep(0.35, 0.65, 0.5 * middle + 0.5 * small);
        float strength = near * lerp(0.5, 1, tall) * lerp(1, 0.75, saturate(8 * s.pixel));
        colour *= lerp(1, (0.32 + 1.5 * blade.up) * (0.6 + 0.8 * blade.tone), strength);
    }
    if (s.pixel < 0.06) {
        float drift = smoothstep(0.42, 0.6, 0.6 * noiseAt(s.place.xz / 8.7 + 20) + 0.4 * small);
        colour = withBlossoms(colour, s, normal, drift);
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
    float rough = 0.7 * (noiseAt(at * 2) - 0.5);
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

// Trodden earth with small stones, or a shore of pebbles; `largest` is the size of its stones, m.
float3 earthColour(Spot s, float pebbles, float largest, inout float3 normal) {
    float soil = 0.5 * noiseAt(s.place.xz / 1.7) + 0.3 * noiseAt(s.fine.xz * 4) +
                 0.2 * lerp(0.5, noiseAt(s.fine.xz * 32), drawable(0.03, s.pixel));
    float3 colour =
        lerp(float3(0.075, 0.054, 0.034), float3(0.175, 0.135, 0.088), smoothstep(0.25, 0.75, soil));
    colour = lerp(colour, float3(0.15, 0.135, 0.115) * (0.5 + soil), 0.7 * pebbles);
    // Of stones of all sizes, those that can be drawn.
    float size = min(exp2(clamp(ceil(log2(s.pixel * 6) + 0.4 * grainAt(s)), -4, -1)), largest),
          finest = min(0.2, largest / 4), shown = saturate((finest - s.pixel) / (0.6 * finest));
    if (smallPicture) shown = 0;
    if (shown > 0) {
        Pebble small = pebbleAt(s.fine.xz, size, 0.1 + 0.6 * pebbles),
               large = pebbleAt(s.fine.zx, min(4 * size, largest), 0.25 * pebbles);
        if (large.rise > 0) small = large;
        float3 stone = lerp(float3(0.11, 0.102, 0.095), float3(0.235, 0.205, 0.16), small.own) *
                       lerp(0.45, 1.05, saturate(2.5 * small.rise));
        float lies = small.rise > 0 ? shown : 0;
        normal = normalize(normal + 0.7 * lies * (small.slope.x * LayerSide + small.slope.y * LayerFront));
        colour = lerp(colour * lerp(1, 0.7, pebbles * (shown - lies)), stone, lies);
    }
    return colour;
}
