// The rock: its tilted layers, painted relief and colours.

static const float3 LayerSide = float3(0.829, 0, -0.56), LayerUp = float3(0.146, 1, -0.238),
                    LayerFront = float3(0.56, 0, 0.829);

float3 alongLayers(float3 p) { return float3(dot(p, LayerSide), dot(p, LayerUp), dot(p, LayerFront)); }

// The painted relief, laid on from three sides.
struct Relief {
    float height, stain;  // 0.5 on average
    float3 slope;
};

// The slopes point up the painted relief, in the world's axes.
Relief reliefAt(float3 place, float3 weights, float period, float pixel) {
    Relief relief = {0, 0, float3(0, 0, 0)};
    float level = log2(1024 * pixel / period);
    place /= period;
    if (weights.x > 0) {
        float4 t = joints.SampleLevel(repeatS, place.zy, level);
        relief.height += weights.x * t.r;
        relief.stain += weights.x * t.g;
        relief.slope += weights.x * ((t.b - 0.502) * LayerFront + (t.a - 0.502) * LayerUp);
    }
    if (weights.z > 0) {
        float4 t = joints.SampleLevel(repeatS, place.xy, level);
        relief.height += weights.z * t.r;
        relief.stain += weights.z * t.g;
        relief.slope += weights.z * ((t.b - 0.502) * LayerSide + (t.a - 0.502) * LayerUp);
    }
    if (weights.y > 0) {  // turned and weaker: beds seen from above would stripe the meadows
        float4 t = joints.SampleLevel(repeatS, float2(place.x - place.z, place.x + place.z) / 2, level);
        relief.height += weights.y * lerp(0.5, t.r, 0.7);
        relief.stain += weights.y * t.g;
        relief.slope += weights.y * 0.35 *
                        ((t.b - 0.502) * (LayerSide - LayerFront) + (t.a - 0.502) * (LayerSide + LayerFront));
    }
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

// Noise on the ground, 0 to 1: in it patterns of two scales meet without an edge.
float grainAt(Spot s) {
    float grains = exp2(floor(log2(s.pixel * 170) + 0.8)) / 128;  // metres, one to three pixels
    return field.SampleLevel(repeatS, s.layered.xz / (256 * grains), 0).r;
}

// How much each side counts. One must win, or cracks turn into a blur; noise makes the seam ragged.
float3 planeWeights(Spot s, float3 normal) {
    float ragged = 0.3 * (noiseAt((s.layered.xz + s.layered.y) / 4) - 0.5);
    float3 w = abs(alongLayers(normal)) + float3(ragged, 0, -ragged);
    w = max(w, 0) / max(w.x, max(w.y, w.z));
    w *= w;
    w *= w;
    w *= w;
    w *= w;
    w = w < 0.08 ? 0 : w;
    return w / (w.x + w.y + w.z);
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

float3 rockColour(Spot s, float steep, float relief, float stain) {
    float height = dot(s.place, LayerUp) + 150 * noiseAt(s.place.xz / 640) + 26 * noiseAt(s.place.xz / 170) +
                   14 * relief;
    float3 colour = lerp(float3(0.145, 0.122, 0.105), float3(0.36, 0.285, 0.19),
                         smoothstep(0.15, 0.85, noiseAt(float2(height / 150, 7.5))));
    float banded = smoothstep(0.3, 0.7, noiseAt(s.place.xz / 1100 + 31));
    colour = lerp(colour, float3(0.255, 0.155, 0.092),
                  0.65 * banded * smoothstep(0.42, 0.75, noiseAt(float2(height / 38, 21.5))));
    if (steep > 0)
        colour *=
            lerp(1, bedTone(s, height, 31) * bedTone(s, height, 7), steep * steep * (0.35 + 0.65 * banded));
    // Water stains hang down the cliffs and give them their scale.
    float across = dot(s.place, LayerSide) + dot(s.place, LayerFront);
    float stains =
        smoothstep(0.5, 0.8, noiseAt(float2(across / 21, s.place.y / 210))) +
        smoothstep(0.5, 0.8, noiseAt(float2(across / 5.5 + 90, s.place.y / 90))) * drawable(5.5, s.pixel);
    colour *= 1 - 0.28 * min(stains, 1.5) * steep;
    // Lichen and dark crusts.
    colour = lerp(colour, luminance(colour) * float3(0.92, 0.98, 0.90), 0.7 * smoothstep(0.35, 0.15, stain));
    return colour * lerp(0.55, 1.3, smoothstep(0.15, 0.75, stain));
}
