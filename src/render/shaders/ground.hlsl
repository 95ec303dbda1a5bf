// Earth, grass and rock: lit at once (bedrock), or stored (stoneField) and lit on the screen.

SurfacePoint surfacePoint(float3 position, float3 normal, uint colour, float material) {
    SurfacePoint o;
    float4 p = mul(float4(position, 1), model);
    o.offset = p.xyz;
    o.position = mul(float4(o.offset, 1), vp);
    o.normal = mul(float4(normal, 0), model).xyz;
    o.material = material;
    o.colour = unpackColour(colour);
    o.local = position;
    return o;
}

GroundPoint geology(float3 position : POSITION0, float3 normal : NORMAL0, uint colour : COLOR0) {
    GroundPoint o;
    o.offset = mul(float4(position, 1), model).xyz;
    o.position = mul(float4(o.offset, 1), vp);
    o.normal = normal;  // tiles are only ever moved
    o.colour = unpackColour(colour);
    return o;
}

float4 shadowVS(float3 position : POSITION0) : SV_Position {
    float4 p = mul(float4(position, 1), model);
    return mul(float4(p.xyz, 1), lightVP);
}

// ---- The painted relief of the rock, laid on from three sides along its tilted layers

static const float3 LayerSide = float3(0.829, 0, -0.56), LayerUp = float3(0.146, 1, -0.238),
                    LayerFront = float3(0.56, 0, 0.829);

float3 alongLayers(float3 p) { return float3(dot(p, LayerSide), dot(p, LayerUp), dot(p, LayerFront)); }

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
        relief.height += weights.y * lerp(0.5, t.r, 0.5);
        relief.stain += weights.y * t.g;
        relief.slope += weights.y * 0.25 *
                        ((t.b - 0.502) * (LayerSide - LayerFront) + (t.a - 0.502) * (LayerSide + LayerFront));
    }
    return relief;
}

float3 planeWeights(float3 normal) {
    float3 w = abs(alongLayers(normal));
    w *= w;
    w *= w;
    w /= w.x + w.y + w.z;
    w = w < 0.08 ? 0 : w;
    return w / (w.x + w.y + w.z);
}

// ---- What the ground is made of

struct Ground {
    float3 albedo, normal;
    float occlusion;  // share of the sky that it sees
    float plants;     // 0 bare, 1 overgrown
    float wet;
};

// A point as the patterns need it.
struct Spot {
    float3 offset, place;  // from the eye; in the world
    float3 layered;        // along the tilted layers, wrapped
    float2 fine;           // the same seen from above, exact to a fraction of a millimetre, period 64 m
    float pixel;           // metres
};

Spot spotAt(float3 offset) {
    Spot s;
    float3 along = alongLayers(offset);
    s.offset = offset;
    s.place = localEye.xyz + offset;
    s.layered = strata.xyz + along;
    s.fine = 64 * frac(strata.xz / 64) + along.xz;
    s.pixel = pixelSize(offset);
    return s;
}

float3 rockColour(Spot s, float steep, float relief, float stain) {
    float height = dot(s.place, LayerUp) + 150 * noiseAt(s.place.xz / 640) + 26 * noiseAt(s.place.xz / 170) +
                   18 * relief;
    float3 colour = lerp(float3(0.145, 0.122, 0.105), float3(0.335, 0.255, 0.165),
                         smoothstep(0.15, 0.85, noiseAt(float2(height / 150, 7.5))));
    float banded = smoothstep(0.3, 0.7, noiseAt(s.place.xz / 1100 + 31));
    colour = lerp(colour, float3(0.255, 0.155, 0.092),
                  0.65 * banded * smoothstep(0.42, 0.75, noiseAt(float2(height / 38, 21.5))));
    float seam = smoothstep(0.5, 0.72, noiseAt(float2(height / 8.5, 43.5)));
    colour *= 1 - 0.42 * seam * (0.35 + 0.65 * banded) * drawable(8.5, s.pixel);
    // Water stains hang down the cliffs and give them their scale.
    float across = dot(s.place, LayerSide) + dot(s.place, LayerFront);
    float stains = smoothstep(0.5, 0.8, noiseAt(float2(across / 21, s.place.y / 210))) +
                   smoothstep(0.5, 0.8, noiseAt(float2(across / 5.5 + 90, s.place.y / 90))) * drawable(5.5, s.pixel);
    colour *= 1 - 0.28 * min(stains, 1.5) * steep;
    // Lichen and dark crusts.
    colour = lerp(colour, luminance(colour) * float3(0.92, 0.98, 0.90), 0.7 * smoothstep(0.35, 0.15, stain));
    return colour * lerp(0.55, 1.3, smoothstep(0.15, 0.75, stain));
}

// Grass: the view enters a field of blades and ends at the first one in its way. Farther away tufts stand
// for blades, then bushes. Gives how high on its blade, 0 to 1, and how bright that blade is.
float2 bladeAt(Spot s, float3 normal, float2 pixel) {
    float grain = field.Load(int3(int2(pixel) & 255, 0)).r;  // the scales meet without an edge
    float size = exp2(clamp(floor(log2(s.pixel * 450) + grain), 0, 9));
    int steps = size > 32 ? 5 : 9;
    float3 view = normalize(s.offset);
    float sinks = max(-dot(view, normal), 0.16), depth = 0.075 * sqrt(size);
    float2 stride = alongLayers(view).xz * (depth / (sinks * steps)), at = size > 32 ? s.layered.xz : s.fine;
    float above = 0, height = 1;
    for (int i = 0; i <= steps; ++i) {
        float blade = 0.75 * field.SampleLevel(repeatS, at * (0.5 / size), 0).r +
                      0.25 * field.SampleLevel(repeatS, at * (0.125 / size), 0).r;
        if (blade > height) {  // between the last step and this one
            float back = (blade - height) / (blade - height + above);
            at -= back * stride;
            height += back / steps;
            break;
        }
        above = height - blade;
        at += stride;
        height -= 1.0 / steps;
    }
    return float2(saturate(height), field.SampleLevel(repeatS, at * (0.25 / size) + 0.3, 0).r);
}

float3 grassColour(Spot s, float3 normal, float4 channels, float high, float2 pixel) {
    float patches = 0.55 * noiseAt(s.place.xz / 13) + 0.45 * noiseAt(s.place.xz / 3.1);
    float dry = saturate(0.5 * channels.r + 0.35 * channels.b + 0.9 * (patches - 0.5));
    float3 colour = lerp(float3(0.040, 0.064, 0.017), float3(0.125, 0.112, 0.040), dry);
    colour = lerp(colour, float3(0.16, 0.125, 0.060), 0.8 * high);
    colour = lerp(colour, float3(0.030, 0.048, 0.015), 0.8 * channels.a);
    float near = saturate((0.9 - s.pixel) / 0.6);
    if (near > 0) {
        float2 blade = bladeAt(s, normal, pixel);
        colour *= lerp(1, (0.25 + 1.45 * blade.x) * (0.6 + 0.8 * blade.y), near);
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

// Trodden earth with small stones, or a shore of pebbles.
float3 earthColour(Spot s, float pebbles) {
    float fine = drawable(0.03, s.pixel);
    float soil = 0.5 * noiseAt(s.place.xz / 1.7) + 0.3 * noiseAt(s.fine * 4) +
                 0.2 * lerp(0.5, noiseAt(s.fine * 32), fine);
    float3 colour = lerp(float3(0.075, 0.054, 0.034), float3(0.175, 0.135, 0.088), smoothstep(0.25, 0.75, soil));
    // The painted joints, small: each field between them is a stone.
    float4 stones = joints.SampleLevel(repeatS, s.fine / 3.2, log2(1024 * s.pixel / 3.2));
    float4 grit = joints.SampleLevel(repeatS, s.fine.yx / 0.8, log2(1024 * s.pixel / 0.8));
    float lying = smoothstep(0.62, 0.72, stones.r) * 0.5 + smoothstep(0.66, 0.76, grit.r) * 0.5;
    float3 stone = lerp(float3(0.105, 0.10, 0.095), float3(0.27, 0.235, 0.18), noiseAt(s.fine * 4 + 50));
    float shape = lerp(0.3, 1.45, stones.r) * lerp(0.55, 1.4, grit.r);
    return lerp(colour * lerp(0.75, 1.2, grit.r), stone * shape, max(pebbles, 0.7 * lying));
}

// Rivers lie in beds of earth and pebbles, and a road follows the great one.
void addBanks(inout Ground ground, Spot s, float4 channels, float up) {
    float ragged = 0.16 * (noiseAt(s.place.xz / 5.3) - 0.5) + 0.10 * (noiseAt(s.place.xz / 1.3) - 0.5) +
                   0.10 * (noiseAt(s.fine * 4) - 0.5) * drawable(0.25, s.pixel);
    float shore = channels.g * smoothstep(0.3, 0.55, up) + ragged * drawable(2, s.pixel);
    float bare = smoothstep(0.84, 0.91, shore), pebbles = smoothstep(0.93, 0.99, shore);
    float road = 0;
    if (localEye.w > 0 && s.place.x > 0 && s.place.x < 4090 && s.pixel < 2) {
        float2 column = float2((s.place.x * 2 + 0.5) / 8192, 0.5 / 5);
        float4 course = riverChart.SampleLevel(repeatS, column, 0);
        float beside = abs(s.place.z - riverChart.SampleLevel(repeatS, column + float2(0, 0.4), 0).z) *
                       riverChart.SampleLevel(repeatS, column + float2(0, 0.6), 0).x;
        road = smoothstep(1.7, 1.1, beside + 2.5 * ragged);
        float above = s.place.y - course.y;  // above the water
        ground.wet = max(ground.wet, smoothstep(0.55, 0.15, above + ragged) * smoothstep(0.5, 0.8, channels.g));
        bare *= smoothstep(3.2, 1.4, above + 6 * ragged);
    }
    float earth = max(bare, road);
    if (earth <= 0) return;
    ground.albedo = lerp(ground.albedo, earthColour(s, max(pebbles, 0.35 * road)), earth);
    ground.plants *= 1 - earth;
}

// Rain darkens and polishes, ash greys, snow lies on the far rim.
void addWeather(inout Ground ground, Spot s, float3 normal, float relief) {
    float rain = max(watch.w, 0.85 * stormInfo.x);
    ground.wet = max(ground.wet, rain);
    float3 soaked = ground.albedo * lerp(0.52, 0.70, ground.plants);
    soaked = lerp(luminance(soaked), soaked, 1.18);
    ground.albedo = lerp(ground.albedo, soaked, ground.wet);
    float ash = 0.62 * watch.z * (1 - 0.8 * watch.w) * smoothstep(0.35, 0.85, normal.y);
    ground.albedo = lerp(ground.albedo, float3(0.235, 0.215, 0.20) * saturate(0.45 + 7 * luminance(ground.albedo)), ash);
    float snow = smoothstep(2150, 2400, s.place.y + 500 * (relief - 0.5)) * smoothstep(0.62, 0.8, normal.y);
    ground.albedo = lerp(ground.albedo, 0.8, snow);
}

Ground groundAt(Spot s, float3 normal, float4 channels, float2 pixel) {
    float3 weights = planeWeights(normal);
    float flatness = smoothstep(0.55, 0.85, normal.y), strength = 1 - 0.67 * flatness;

    Relief broad = reliefAt(s.layered, weights, 512, s.pixel);
    Relief middle = reliefAt(s.layered, weights, 64, s.pixel);
    float middleWeight = saturate((3 - s.pixel) / 2.5);
    float3 slope = 0.9 * broad.slope + 1.1 * middleWeight * middle.slope;
    float relief = 0.5 * broad.height + 0.5 * lerp(0.5, middle.height, middleWeight);
    float stain = 0.5 * broad.stain + 0.5 * lerp(0.5, middle.stain, middleWeight);
    float cavity = 0.5 + 1.5 * (relief - 0.5);
    if (s.pixel < 0.3) {
        Relief fine = reliefAt(s.layered, weights, 8, s.pixel);
        float weight = saturate((0.3 - s.pixel) / 0.2);
        slope += 0.9 * weight * fine.slope;
        cavity += 0.6 * weight * (fine.height - 0.5);
        stain += 0.4 * weight * (fine.stain - 0.5);
    }
    Ground ground;
    ground.wet = 0;
    ground.normal = normalize(normal - 3 * strength * slope);

    float3 rock = rockColour(s, 1 - flatness, relief, stain) * lerp(0.35, 1.65, cavity);

    // Plants take every ledge where earth can lie.
    float earth = 0.55 * normal.y + 0.45 * ground.normal.y + 0.2 * (channels.b - 0.5) + 0.12 * channels.a +
                  0.26 * (broad.height - 0.5) - 0.3 * (middle.height - 0.5) * middleWeight;
    float high = smoothstep(720, 1350, s.place.y + 290 * (channels.r + channels.b - 1));
    float edge = lerp(0.56, 0.74, high);
    float plants = smoothstep(edge, edge + 0.14, earth) * smoothstep(1950, 1350, s.place.y);
    ground.albedo = plants > 0 ? lerp(rock, grassColour(s, normal, channels, high, pixel), plants) : rock;
    ground.plants = plants;
    if (channels.g > 0.3) addBanks(ground, s, channels, normal.y);
    addWeather(ground, s, normal, relief);
    ground.normal = normalize(lerp(ground.normal, normal, 0.5 * ground.plants));
    ground.occlusion = (1 - 0.72 * channels.a) * lerp(lerp(0.55, 1.2, cavity), 1, 0.7 * ground.plants);
    return ground;
}

float3 groundLight(float3 offset, float3 normal, float4 channels, float2 pixel) {
    Spot s = spotAt(offset);
    Ground ground = groundAt(s, normal, channels, pixel);
    float facing = max(dot(ground.normal, daylight.xyz), 0) * saturate(8 * dot(normal, daylight.xyz));
    float open = facing > 0 ? sunlight(offset, normal, pixel) : 0;
    float3 light = ground.albedo * (sunColour() * facing * open + ambientLight(ground.normal) * ground.occlusion +
                                    lampLight(offset, ground.normal));
    if (ground.wet > 0) {
        float3 view = normalize(offset);
        float film = ground.wet * lerp(0.16, 0.05, ground.plants) * ground.occlusion;
        light += film * mirrorShare(view, ground.normal, 0.03, 0.6) * surroundings(reflect(view, ground.normal));
    }
    return light;
}

float4 bedrock(GroundPoint p) : SV_TARGET0 {
    return surfaceColour(groundLight(p.offset, normalize(p.normal), p.colour, p.position.xy), 1);
}

struct StoneRecord {
    float4 stone : SV_Target0;
    float4 slope : SV_Target1;  // w -1: no stone here
};
StoneRecord stoneField(GroundPoint p) {
    StoneRecord o;
    o.stone = p.colour;
    o.slope = float4(normalize(p.normal), 1);
    return o;
}

float4 storedStoneLight(ScreenPoint p) {
    int3 texel = int3(p.position.xy, 0);
    float4 slope = slopeMap.Load(texel);
    if (slope.w < 0) discard;
    float3 offset = viewRay(p.corner) * viewDepth(frontZ.Load(texel).r);
    return float4(groundLight(offset, normalize(slope.xyz), stoneMap.Load(texel), p.position.xy), 1);
}

float4 lightStone(ScreenPoint p) : SV_Target0 { return storedStoneLight(p); }
float4 highStone(ScreenPoint p) : SV_Target0 { return storedStoneLight(p); }
