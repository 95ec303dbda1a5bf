// What covers the ground close by: grass, earth and stones.

// A meadow at a spot: tussocks of half a metre, in clumps of 2 m, on banks of 8 m.
struct Sward {
    float height;  // 0 in its gaps, 1 on top of its tussocks, 0.5 on average
    float tone;    // how bright its blades are, 1 on average
    float3 slope;  // which way it falls
};

// How the lawn lies: from above, or on steep ground, where it would be drawn out, from the side.
struct Lawn {
    int axis;      // of the layers that looks out of it: 1 from above
    float3 view;   // from the eye, along the lawn; y into it
    float2 lean;   // of its blades, which stand upright on it
    float inside;  // 0 where it meets the lawn of another side
    float up;      // how level the ground is
};

// Swaps that axis with the upright one, and back.
float3 turned(float3 v, int axis) { return axis == 0 ? v.yxz : axis == 2 ? v.xzy : v; }

// Turns `fine` of the spot, too.
Lawn layLawn(inout Spot s, float3 normal, float3 ragged) {
    float3 facing = abs(alongLayers(normal)) + ragged, view = normalize(s.offset);
    float side = max(facing.x, facing.z);
    Lawn lawn;
    lawn.axis = facing.y > side ? 1 : facing.x > facing.z ? 0 : 2;
    lawn.view = turned(alongLayers(view), lawn.axis);
    lawn.view.y = dot(view, normal);
    lawn.lean = turned(alongLayers(normal), lawn.axis).xz;
    lawn.view.xz -= lawn.view.y * lawn.lean;
    lawn.inside = saturate(5 * (max(facing.y, side) - max(min(facing.y, side), min(facing.x, facing.z))));
    lawn.up = normal.y;
    s.fine = turned(s.fine, lawn.axis);
    return lawn;
}

// What is seen flat where the lawn is laid on is longer on a slope.
float2 alongSlope(Lawn lawn, float2 v) {
    return v + dot(v, lawn.lean) / max(1 - dot(lawn.lean, lawn.lean), 0.1) * lawn.lean;
}

static const float4 AverageLawn = float4(0.52, 0.42, 0.5, 0.5);

// What the view meets of a painted lawn that repeats after `size` m: it gets as far as `way` while it comes
// down from the tips of the grass, and ends at the first tussock in its way.
float4 lawnMet(float2 place, float2 way, float size, float level) {
    const float stride = 0.18;
    float height = any(way != 0) ? 1 : stride, above = 1e6;  // over the ground, over what it met last
    float4 met = 0;
    [loop] while (above > 0) {
        height -= stride;
        float4 next = meadow.SampleLevel(repeatS, float3((place - height * way) / size, 0), level);
        float within = max(next.r - height, 0);
        met = lerp(next, met, within / (within + above));
        above = height - next.r;
    }
    return met;
}

// One painted lawn, laid on at three sizes. Each lasts until its shapes are a few pixels wide, and shifts the
// next finer one towards the eye: what stands high hides what lies behind it.
Sward swardAt(Spot s, Lawn lawn, float high) {
    float facing = clamp(-lawn.view.y, 0.06, 1), level = log2(60 * s.pixel * rsqrt(facing));
    // Averages of many blades are raised again. Close by blades are enough, and from the side one sees no
    // hollows. In the valleys trees far away would get lost in strong ones.
    float strength = min(0.5 + 5 * s.pixel, 0.85) * lerp(clamp(1.1 - s.pixel, 0.75, 1), 1.05, high),
          open = saturate(0.2 + 3 * facing);
    // In its larger forms blades would be as long as trees.
    float4 bank = meadow.SampleLevel(repeatS, float3(s.place.xz / 256, 0), max(level - 4, 2));
    bank = (bank - AverageLawn) * strength * open * drawable(16, s.pixel);
    Sward sward;
    sward.height = 0.5 + 0.5 * bank.r;
    sward.tone = 1 + bank.g;
    sward.slope = float3(bank.b, 0, bank.a);
    if (finer(s, 1.6)) {
        float2 place = s.fine.xz - 1.5 * bank.r * lawn.view.xz;
        float2 way = lawn.up * lawn.view.xz / max(-lawn.view.y, 0.15);  // through a metre of grass
        float4 clump = lawnMet(place.yx, smoothstep(0.08, 0.2, s.pixel) * way.yx, 64, max(level - 2.5, 3));
        place -= 0.7 * (clump.r - AverageLawn.r) * lawn.view.xz;
        float tall = s.pixel < 0.35 ? 0.4 * smoothstep(0.008, 0.03, s.pixel) : 0;
        float4 tussock =
            lawnMet(place, tall * way, 16, max(level - 0.8, 2.5 * saturate(1.2 - s.pixel / 0.03)));
        float grown = 0.35 + 1.1 * clump.r;  // tussocks are tallest in the middle of a clump
        tussock = (tussock - AverageLawn) * strength * grown * drawable(0.7, s.pixel);
        clump = (clump - AverageLawn) * strength * open * lawn.inside * drawable(3.2, s.pixel);
        sward.height += tussock.r + 0.9 * clump.r;
        sward.tone += 1.7 * tussock.g + 1.2 * clump.g;
        float2 fall = 0.8 * tussock.ba + 2 * clump.ab;
        sward.slope += amongLayers(turned(float3(fall.x, 0, fall.y), lawn.axis));
    }
    sward.height = saturate(sward.height);
    return sward;
}

// What the view meets in grass close by: how high on its blade, 0 to 1, how bright and how dry that blade is.
struct Blade {
    float up, tone, dry;
};

// Painted stands grow in rows along two directions, and the view ends at the first blade in its way, or after
// so many rows.
Blade bladeAt(Spot s, float2 way, float size, int rows) {
    float row = size / 16;
    way = way * 0.14 * sqrt(size) / row + 1e-4;
    // Straight rows would show as a weave.
    float2 at = s.fine.xz / row, stride = 1 / abs(way);
    float2 bend = s.layered.xz * (0.375 / row);  // `fine` would repeat amid its noise
    at += 1.3 * (float2(noiseAt(bend), noiseAt(bend.yx + 80)) - 0.5);
    float level = max(round(log2(700 * s.pixel / size)), 0);
    // The next rows: 0 at the tips, 1 at the roots.
    float2 next = (way > 0 ? 1 - frac(at) : frac(at)) * stride;
    Blade blade = {0.1, 0.4, 0.3};
    [loop] for (int i = 0; i < rows && min(next.x, next.y) < 1; ++i) {
        bool across = next.x < next.y;
        blade.up = 1 - min(next.x, next.y);
        float2 hit = at + (1 - blade.up) * way;
        float rank = round(across ? hit.x : hit.y), along = across ? hit.y : hit.x;
        float own = field.Load(int3(int(rank) & 255, across ? 3 : 8, 0)).r;
        float stand = floor(8 * own) + clamp(blade.up, 0.02, 0.95);
        float4 grass = meadow.SampleLevel(repeatS, float3(along / 16 + 37 * own, stand / 8, 1), level);
        if (grass.a > 0.02) {
            blade.tone = grass.r / grass.a;
            blade.dry = grass.g / grass.a;
        }
        if (grass.a > 0.4) break;
        next += across ? float2(stride.x, 0) : float2(0, stride.y);
    }
    return blade;
}

Blade grassAt(Spot s, Lawn lawn) {
    float facing = -lawn.view.y, scale = log2(s.pixel * 240) + 0.6 * grainAt(s);
    float size = exp2(clamp(floor(scale), 0, 5));
    // From above one looks into tufts, and large rows would look like a ploughed field. Laid on from the side
    // they would lie.
    float above = smoothstep(0, 0.25, facing - lerp(0.55, 0.15, saturate(s.pixel / 0.012 - 0.5)));
    if (lawn.axis != 1) above = 1;
    Blade blade = bladeAt(s, alongSlope(lawn, lawn.view.xz) / max(facing, 0.25), size, above < 1 ? 5 : 0);
    if (above > 0) {
        float tile = max(size, 1.4);
        float4 tuft = meadow.SampleLevel(repeatS, float3(s.fine.xz / tile, 0), log2(800 * s.pixel / tile));
        blade.up = lerp(blade.up, 0.3 + 0.5 * tuft.r, above);
        blade.tone = lerp(blade.tone, 1.3 * tuft.g, above);
    }
    return blade;
}

// Blossoms stand in drifts, at most one in each cell: round from close by, a faint pixel farther off.
float3 withBlossoms(float3 colour, Spot s, Lawn lawn, float drift) {
    const float cells = 12;  // a metre
    float2 at = s.fine.xz * cells, cell = floor(at);
    float4 own = field.Load(int3(int2(cell) & 255, 0));
    if (own.r < 0.12 * drift) {
        float lot = own.r, turn = frac(own.r * 57);
        float2 away = at - cell - 0.5 - 0.4 * (frac(float2(lot * 131, lot * 313)) - 0.5);
        // Turned towards the eye: on the ground it is drawn out along the view.
        float2 onSlope = alongSlope(lawn, away), along = lawn.view.xz + 1e-5;
        float far = dot(onSlope, along), facing = max(-lawn.view.y, 0.4);
        float turning = (1 - facing * facing) / dot(alongSlope(lawn, along), along);
        float distance = sqrt(max(dot(onSlope, away) - far * far * turning, 0)) / cells;
        float radius = lerp(0.007, 0.015, turn), drawn = max(radius, 0.6 * s.pixel);
        float flower = saturate((drawn - distance) / max(0.7 * s.pixel, 0.002) + 0.5) * (radius * radius) /
                       (drawn * drawn) * saturate((0.045 - s.pixel) / 0.035);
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
float3 grassColour(Spot s, Lawn lawn, float4 channels, float high, Sward sward) {
    float wide = noiseAt(s.place.xz / 41), middle = noiseAt(s.place.xz / 13),
          small = lerp(0.5, noiseAt(s.place.xz / 3.1), drawable(3.1, s.pixel));
    float drifts = 0.4 * wide + 0.35 * middle + 0.25 * small;
    float dry = 0.5 * channels.r + 0.35 * channels.b + lerp(2.4, 1, saturate(s.pixel)) * (drifts - 0.5);
    if (isOn(nearOrigin(), s.offset)) {
        float4 basin = watershed.SampleLevel(repeatS, onLandMap(s.place.xz), 0);
        dry += 0.25 * basin.g - 0.12 * smoothstep(0.6, 0.2, basin.r);
    }
    dry = saturate(dry - 0.05 + 0.15 * high + (simplePicture ? 0.2 : 0.5) * (sward.height - 0.5));
    float3 colour =
        lerp(float3(0.061, 0.081, 0.026), float3(0.101, 0.108, 0.036), smoothstep(0.15, 0.43, dry));
    colour = lerp(colour, float3(0.165, 0.137, 0.062), 0.85 * smoothstep(0.57, 0.92, dry));
    colour = lerp(colour, float3(0.13, 0.115, 0.055), 0.4 * high);

    float mixed = 0.4 * small + 0.3 - 0.12 * (sward.height - 0.5);
    if (finer(s, 0.5)) {
        mixed += 0.35 * drawable(1, s.pixel) * (noiseAt(s.fine.xz + 9) - 0.5) +
                 0.25 * drawable(0.25, s.pixel) * (noiseAt(s.fine.xz * 4) - 0.5);
    }
    float herbs = smoothstep(0.52, 0.62, mixed) * (1 - dry),
          straw = smoothstep(0.47, 0.37, mixed) * smoothstep(0.3, 0.7, dry);
    colour = lerp(colour, float3(0.042, 0.064, 0.021), 0.7 * herbs);
    colour = lerp(colour, float3(0.175, 0.145, 0.066), 0.5 * straw);
    colour = lerp(colour, float3(0.038, 0.062, 0.019), 0.7 * channels.a);

    float stature = (0.5 + sward.height) * sward.tone;
    float near = saturate((0.07 - s.pixel) / 0.03);
    WHERE(finer(s, 0.07) && near > 0) {
        Blade blade = {0.2 + 0.8 * noiseAt(s.fine.xz * 8), 0.65, 0};
        if (!simplePicture) blade = grassAt(s, lawn);
        colour = lerp(colour, float3(0.185, 0.150, 0.074), 0.5 * near * smoothstep(0.6, 1, blade.dry));
        stature *= lerp(1, (0.2 + 1.4 * blade.up) * (0.15 + 1.3 * blade.tone), near);
    }
    colour *= stature;
    if (finer(s, 0.045) && lawn.up > 0.68) {  // no flowers in steep moss
        float drift = smoothstep(0.42, 0.6, 0.6 * noiseAt(s.place.xz / 8.7 + 20) + 0.4 * small) *
                      smoothstep(0.68, 0.78, lawn.up);
        colour = withBlossoms(colour, s, lawn, drift);
    }
    return colour;
}

// A stone: how high it rises here, 0 beside it; which way its side falls; a number of its own.
struct Pebble {
    float rise;
    float2 slope;
    float own;
};

// At most one lies in each cell of a grid, in `share` of all cells. Loose ones are small, and sunk into
// earth.
Pebble pebbleAt(float2 place, float2 lean, float size, float share, float loose) {
    float2 at = place / size, corner = floor(at - 0.5);
    float rough = 0.7 * (noiseAt(at * 2) - 0.5);
    Pebble top = {0, float2(0, 0), 0};
    [loop] for (int i = 0; i < 4; ++i) {
        float2 cell = corner + float2(i & 1, i >> 1);
        float own = field.Load(int3(int2(cell) & 255, 0)).r;
        float2 away = at - cell - 0.5 - 0.5 * (frac(float2(own * 7, own * 31)) - 0.5);
        float room = 0.75 - length(away);  // farther off its cell is not asked
        away -= dot(away, lean) * lean;
        away *= float2(1.5, 2.4) - frac(own * 3) * float2(-0.9, 0.9);
        away *= 1 + 1.2 * loose * sqrt(frac(own * 17));
        // Between disc and block.
        float2 turned = float2(away.x + away.y, away.x - away.y),
               side = abs(own > 0.5 * share ? away : 0.7 * turned);
        float edge = max(side.x, side.y), round = lerp(dot(away, away), 1.2 * edge * edge, frac(own * 5));
        float rise = min(0.9 + rough - 0.5 * loose * frac(own * 29) - round, 4 * room) * step(own, share);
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
                 0.2 * (simplePicture ? lerp(0.5, noiseAt(s.fine.xz * 32), drawable(0.03, s.pixel)) : 0.5);
    float3 colour =
        lerp(float3(0.075, 0.054, 0.034), float3(0.175, 0.135, 0.088), smoothstep(0.25, 0.75, soil));
    colour = lerp(colour, float3(0.15, 0.135, 0.115) * (0.5 + soil), 0.7 * max(pebbles, 0));
    if (!simplePicture && !fromAfar) {
        // Clods: a lawn without its blades.
        float4 clods =
            meadow.SampleLevel(repeatS, float3(s.fine.xz / 2, 0), max(log2(512 * s.pixel), 2)) - AverageLawn;
        colour *= 1 + 0.8 * (clods.r + clods.g);
        normal = normalize(normal + 0.8 * (clods.b * LayerSide + clods.a * LayerFront));
    }
    // Of stones of all sizes, those that can be drawn.
    float size = min(exp2(clamp(ceil(log2(s.pixel * 6) + 0.4 * grainAt(s)), -4, -1)), largest),
          finest = min(0.2, largest / 4), shown = saturate((finest - s.pixel) / (0.6 * finest));
    if (simplePicture || fromAfar) shown = 0;
    if (shown > 0) {
        float loose = saturate(1.5 - 2 * pebbles);
        float3 view = normalize(s.offset);
        float2 lean = sqrt(0.4 * saturate(1 + view.y)) * normalize(alongLayers(view).xz + 1e-5);
        Pebble small = pebbleAt(s.fine.xz, lean, size, 0.1 + (0.6 + 0.5 * loose) * pebbles, loose),
               large = pebbleAt(s.fine.zx, lean.yx, min(4 * size, largest), 0.25 * pebbles, loose);
        if (large.rise > 0) small = large;
        float3 stone = lerp(float3(0.11, 0.102, 0.095), float3(0.235, 0.205, 0.16), small.own) *
                       lerp(0.45, 1.05, saturate(2.5 * small.rise));
        float lies = small.rise > 0 ? shown : 0;
        normal = normalize(normal + 0.7 * lies * (small.slope.x * LayerSide + small.slope.y * LayerFront));
        colour = lerp(colour * lerp(1, 0.7, pebbles * (shown - lies)), stone, lies);
    }
    return colour;
}
