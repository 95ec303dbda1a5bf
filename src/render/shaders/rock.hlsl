// The rock: its tilted layers, painted relief and colours.

float3 alongLayers(float3 p) { return float3(dot(p, LayerSide), dot(p, LayerUp), dot(p, LayerFront)); }

// A side from which the painted relief is laid on: its axes among the layers, and how much it counts.
struct Side {
    float3 across, up;
    float weight, strength;
    bool level;
};

struct Relief {
    float height, stain;  // 0.5 on average
    float3 slope;         // up the painted relief, in the world's axes
};

float4 jointsAt(Side side, float3 place, float layer, float level) {
    return joints.SampleLevel(repeatS, float3(dot(place, side.across), dot(place, side.up), layer), level);
}

// Up to pixels of 0.6 m it is read softer, and what is left raised: shapes of several pixels keep their
// contrast and don't flicker.
void addRelief(inout Relief relief, Side side, float3 place, bool blocks, float level, float pixel) {
    const float4 average = float4(0.5, 0.5, 0.502, 0.502);
    float raised =
        simplePicture ? 0 : 0.35 * saturate(2 - pixel / 0.3);  // with one side only, seams would show
    float4 t = jointsAt(side, place, blocks && !side.level, level + raised) - average;
    t *= side.weight * (1 + raised * clamp(level, 0, 2));
    relief.height += 0.5 * side.weight + side.strength * t.r;
    relief.stain += 0.5 * side.weight + t.g;
    relief.slope += side.strength * (t.b * side.across + t.a * side.up);
}

float3 amongLayers(float3 v) { return v.x * LayerSide + v.y * LayerUp + v.z * LayerFront; }

// Where the stone is steep, `blocks` are its shapes from close by.
Relief reliefAt(float3 place, Side sides[2], float period, float pixel, bool blocks) {
    Relief relief = {0, 0, float3(0, 0, 0)};
    float level = log2(1024 * pixel / period) - 0.3 * blocks;
    addRelief(relief, sides[0], place / period, blocks, level, pixel);
    if (!simplePicture) addRelief(relief, sides[1], place / period, blocks, level, pixel);
    relief.slope = amongLayers(relief.slope);
    return relief;
}

// What is fine needs no second side: no seam shows in it.
Relief fineRelief(float3 place, Side side, float period, float pixel, bool blocks) {
    Relief relief = {0, 0, float3(0, 0, 0)};
    side.weight = 1;
    addRelief(relief, side, place / period, blocks, log2(1024 * pixel / period) - 0.3 * blocks, pixel);
    relief.slope = amongLayers(relief.slope);
    return relief;
}

// A point as the patterns need it.
struct Spot {
    float3 offset, place;  // from the eye; in the world
    float3 layered;        // along the tilted layers, wrapped
    float3 fine;           // the same with a period of 256 m, exact to a fraction of a millimetre
    float pixel;           // metres
};

Spot spotAt(float3 offset) {
    Spot s;
    float3 along = alongLayers(offset);
    s.offset = offset;
    s.place = wrappedEye() + offset;
    s.layered = eyeInStrata() + along;
    s.fine = 256 * frac(eyeInStrata() / 256) + along;
    s.pixel = pixelSize(offset);
    return s;
}

// Whether a pixel covers less than so many metres, which are FinestFromAfar at most.
bool finer(Spot s, float size) { return !fromAfar && s.pixel < size; }

// Noise on the ground, 0 to 1: in it patterns of two scales meet without an edge.
float grainAt(Spot s) {
    float grains = exp2(floor(log2(s.pixel * 170) + 0.8)) / 128;  // metres, one to three pixels
    return field.SampleLevel(repeatS, s.layered.xz / (256 * grains), 0).r;
}

// Of the three sides the two that face the ground most. One must win, or cracks turn into a blur, with a
// ragged seam.
void chooseSides(float3 normal, float ragged, out Side sides[2]) {
    float3 facing = abs(alongLayers(normal)) + float3(ragged, 0, -ragged);
    bool front = facing.x > facing.z;
    float upright = max(facing.x, facing.z), other = min(facing.x, facing.z);
    facing.y *= smoothstep(0.62, 0.78, facing.y);  // on steep rock it would smear
    bool level = facing.y > other;
    sides[0].level = false;
    sides[1].level = level;
    sides[0].across = front ? float3(0, 0, 1) : float3(1, 0, 0);
    sides[0].up = float3(0, 1, 0);
    sides[0].strength = 1;
    // From above it is turned and weaker: beds would stripe the meadows.
    sides[1].across = level ? float3(0.5, 0, -0.5) : front ? float3(1, 0, 0) : float3(0, 0, 1);
    sides[1].up = level ? float3(0.5, 0, 0.5) : float3(0, 1, 0);
    sides[1].strength = level ? 0.7 : 1;
    float share = max(level ? facing.y : other, 0.01) / max(upright, 0.01);
    share = share * share * share * share;
    share = share * share * share * share;
    sides[1].weight = smoothstep(0.08, 0.92, share / (1 + share));
    sides[0].weight = 1 - sides[1].weight;
    if (!simplePicture) return;
    if (sides[1].weight > 0.5) sides[0] = sides[1];  // one is enough
    sides[0].weight = 1;
}

// How the surface lies that the relief is laid on: where the drawn triangle turns away from the smoothed
// normal, the triangle's own, or the relief would be drawn out. On cliffs that takes more, or thin triangles
// would stand out like flakes.
float3 bedrockPlane(float3 normal, float3 face, float up) {
    float3 plane = float3(normalize(normal.xz + 1e-5) * sqrt(saturate(1 - up * up)), up).xzy;
    float cliff = smoothstep(0.6, 0.4, normal.y);
    return lerp(plane, face, smoothstep(0.92, 0.755, dot(normal, face) + 0.13 * cliff));
}

// What the relief of all sizes says about a spot; 0.5 is the average.
struct Stone {
    float3 slope;
    float height, stain;
    float cavity;  // low in joints, high on edges
    float blocks;  // height of the largest shapes
    float joints;  // height of the smaller ones, around 0
    float shade;   // how much higher blocks towards the sun shade it
};

// `across` a pixel on the surface are as many metres.
Stone stoneAt(Spot s, float across, Side sides[2], float flatness) {
    // Where blocks are drawn, the broadest shapes are soft: they have joints of their own.
    Relief broad = reliefAt(s.layered, sides, 512, max(across, 1.5 * (1 - flatness)), false);
    // Far off, towers, joints and ledges take the place of what is too fine.
    bool far = s.pixel > 2.3;
    Relief middle = reliefAt(s.layered, sides, far ? 2048 : 64, across, !far);
    float weight = saturate(far ? s.pixel - 2.3 : 2.3 - s.pixel);
    Stone stone;
    stone.shade = 0;
    Side side = sides[0];
    if (sides[1].weight > 0.5) side = sides[1];
    if (!simplePicture && finer(s, 0.6) && flatness < 1) {
        float3 way = alongLayers(towardsLight());
        float higher =
            jointsAt(side, (s.layered + way) / 64, !side.level, log2(16 * across)).r - middle.height;
        stone.shade = (1 - flatness) * saturate((0.6 - s.pixel) / 0.4) * smoothstep(0.02, 0.28, higher);
    }
    stone.blocks = broad.height;
    stone.joints = weight * (middle.height - 0.5);
    stone.slope = 0.9 * broad.slope + lerp(1.4, 1.1, flatness) * weight * middle.slope;
    stone.height = 0.25 + 0.5 * (broad.height + stone.joints);
    stone.stain = 0.25 + 0.5 * (broad.stain + weight * (middle.stain - 0.5));
    stone.cavity = 0.5 + 1.5 * (stone.height - 0.5) + 0.3 * (1 - flatness) * stone.joints;
    if (finer(s, 0.3)) {
        // Its joints lean, or they would stand in rows. Massive faces lie beside shattered ones.
        Relief fine = fineRelief(s.layered + float3(0.25, 0, 0.25) * s.layered.y, side, 8, across, true);
        weight = saturate((0.3 - s.pixel) / 0.2) *
                 lerp(0.4 + 0.6 * smoothstep(0.35, 0.6, broad.stain), 1, flatness);
        stone.slope += 0.9 * weight * fine.slope;
        stone.cavity += 0.6 * weight * (fine.height - 0.5);
        stone.stain += 0.4 * weight * (fine.stain - 0.5);
    }
    if (finer(s, 0.07) && flatness < 1) {
        Relief grit = fineRelief(s.fine, side, 1, across, false);
        weight = lerp(0.3 * saturate((0.07 - s.pixel) / 0.03), 1, saturate((0.025 - s.pixel) / 0.015));
        stone.slope += 0.6 * weight * grit.slope;
        stone.cavity += 0.5 * weight * (grit.height - 0.5);
        stone.stain += 0.5 * weight * (grit.stain - 0.5);
    }
    stone.cavity = max(stone.cavity, 0);
    return stone;
}

// Beds of one thickness: each has its own tone and, here and there, a dark joint below it. 1 on average.
float bedTone(Spot s, float height, float thickness) {
    float at = height / thickness + 1.8 * noiseAt(float2(height / (2.7 * thickness), 43.5)), up = frac(at);
    float own = field.Load(int3(int(floor(at)) & 255, 11, 0)).r;
    float open =
        smoothstep(0.35, 0.7, noiseAt(float2(dot(s.place.xz, 1) / (4 * thickness), floor(at) * 5.5)));
    float joint = 1 - open * smoothstep(0.2, 0.04, abs(up - 0.2));
    return lerp(1, (0.74 + 0.6 * own) * (0.55 + 0.5 * joint), drawable(thickness, s.pixel));
}

float3 rockColour(Spot s, float steep, Stone stone) {
    float height = dot(s.place, LayerUp) + 150 * noiseAt(s.place.xz / 640) + 26 * noiseAt(s.place.xz / 170) +
                   6 * stone.height + 45 * stone.blocks;  // beds break at the joints
    float3 colour = lerp(float3(0.145, 0.122, 0.105), float3(0.36, 0.285, 0.19),
                         smoothstep(0.15, 0.85, noiseAt(float2(height / 150, 7.5))));
    float banded = smoothstep(0.3, 0.7, noiseAt(s.place.xz / 1100 + 31));
    colour = lerp(colour, float3(0.255, 0.155, 0.092),
                  0.65 * banded * smoothstep(0.42, 0.75, noiseAt(float2(height / 38, 21.5))));
    if (steep > 0)
        colour *=
            lerp(1, bedTone(s, height, 31) * bedTone(s, height, 7), steep * steep * (0.35 + 0.65 * banded));
    // Water stains hang down the cliffs and give them their scale. The relief leads them astray.
    float across = dot(s.place, LayerSide) + dot(s.place, LayerFront) + 40 * stone.blocks;
    float stains =
        smoothstep(0.5, 0.8, noiseAt(float2(across / 21, s.place.y / 210))) +
        smoothstep(0.5, 0.8, noiseAt(float2(across / 5.5 + 90, s.place.y / 90))) * drawable(5.5, s.pixel);
    colour *= 1 - 0.28 * min(stains, 1.5) * steep;
    // Moss, where they meet hollows.
    float moss = smoothstep(0.3, 1.1, stains) * smoothstep(0.5, 0.3, stone.cavity);
    colour = lerp(colour, float3(0.085, 0.1, 0.035), 0.35 * moss);
    // Lichen and dark crusts.
    colour =
        lerp(colour, luminance(colour) * float3(0.92, 0.98, 0.90), 0.7 * smoothstep(0.35, 0.15, stone.stain));
    return colour * lerp(0.55, 1.3, smoothstep(0.15, 0.75, stone.stain));
}
