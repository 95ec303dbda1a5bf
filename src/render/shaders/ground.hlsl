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

// ---- What the ground is made of at a point

struct Ground {
    float3 albedo, normal;
    float occlusion;  // share of the sky that it sees
    float plants;     // 0 bare, 1 overgrown
};

float3 rockColour(float3 place, float steep, float relief, float pixel) {
    float height = dot(place, LayerUp) + 150 * noiseAt(place.xz / 640) + 26 * noiseAt(place.xz / 170) + 18 * relief;
    float3 colour = lerp(float3(0.19, 0.168, 0.15), float3(0.395, 0.318, 0.222), noiseAt(float2(height / 150, 7.5)));
    float banded = smoothstep(0.3, 0.7, noiseAt(place.xz / 1100 + 31));
    colour = lerp(colour, float3(0.30, 0.205, 0.135),
                  0.55 * banded * smoothstep(0.45, 0.75, noiseAt(float2(height / 38, 21.5))));
    float seam = smoothstep(0.55, 0.75, noiseAt(float2(height / 8.5, 43.5)));
    colour *= 1 - 0.42 * seam * (0.3 + 0.7 * banded) * drawable(8.5, pixel);
    // Water stains hang down the cliffs and give them their scale.
    float across = dot(place, LayerSide) + dot(place, LayerFront);
    float stains = smoothstep(0.5, 0.8, noiseAt(float2(across / 21, place.y / 210))) +
                   smoothstep(0.5, 0.8, noiseAt(float2(across / 5.5 + 90, place.y / 90))) * drawable(5.5, pixel);
    return colour * (1 - 0.25 * min(stains, 1.6) * steep);
}

Ground groundAt(float3 offset, float3 normal, float4 channels, float pixel) {
    float3 place = localEye.xyz + offset, layered = strata.xyz + alongLayers(offset);
    float3 weights = planeWeights(normal);
    float flatness = smoothstep(0.55, 0.85, normal.y), strength = 1 - 0.67 * flatness;

    Relief broad = reliefAt(layered, weights, 512, pixel);
    Relief middle = reliefAt(layered, weights, 64, pixel);
    float middleWeight = saturate((3 - pixel) / 2.5);
    float3 slope = 0.9 * broad.slope + 1.1 * middleWeight * middle.slope;
    float relief = 0.5 * broad.height + 0.5 * lerp(0.5, middle.height, middleWeight);
    float cavity = relief;
    if (pixel < 0.12) {
        Relief fine = reliefAt(layered, weights, 8, pixel);
        float weight = saturate((0.12 - pixel) / 0.08);
        slope += 0.9 * weight * fine.slope;
        cavity += 0.5 * weight * (fine.height - 0.5);
    }
    Ground ground;
    ground.normal = normalize(normal - 2 * strength * slope);

    float3 rock = rockColour(place, 1 - flatness, relief, pixel) * lerp(0.5, 1.5, cavity);

    // Plants take every ledge where earth can lie.
    float earth = 0.55 * normal.y + 0.45 * ground.normal.y + 0.2 * (channels.b - 0.5) + 0.26 * (relief - 0.5) +
                  0.12 * channels.a;
    float high = smoothstep(720, 1350, place.y + 290 * (channels.r + channels.b - 1));
    float edge = lerp(0.56, 0.74, high);
    float plants = smoothstep(edge, edge + 0.14, earth) * smoothstep(1950, 1350, place.y);
    float dry = saturate(0.45 * channels.r + 0.3 * channels.b + 0.4 * (noiseAt(place.xz / 13) - 0.5) +
                         0.3 * (noiseAt(place.xz / 3) - 0.5) * drawable(3, pixel));
    float3 grass = lerp(float3(0.068, 0.09, 0.03), float3(0.15, 0.148, 0.058), dry);
    grass = lerp(grass, float3(0.19, 0.155, 0.078), 0.8 * high);
    grass = lerp(grass, float3(0.04, 0.062, 0.02), 0.8 * channels.a);

    ground.albedo = lerp(rock, grass, plants);
    ground.plants = plants;
    ground.occlusion = (1 - 0.72 * channels.a) * lerp(lerp(0.6, 1.15, cavity), 1, 0.7 * plants);
    return ground;
}

float3 groundLight(float3 offset, float3 normal, float4 channels, float2 pixel) {
    Ground ground = groundAt(offset, normal, channels, pixelSize(offset));
    float facing = max(dot(ground.normal, daylight.xyz), 0) * saturate(8 * dot(normal, daylight.xyz));
    float open = facing > 0 ? sunlight(offset, normal, pixel) : 0;
    return ground.albedo * (sunColour() * facing * open + ambientLight(ground.normal) * ground.occlusion);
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

float3 offsetAt(ScreenPoint p) {
    float depth = frontZ.Load(int3(p.position.xy, 0)).r;
    float distance = 0.13 * upperSky.w / (depth * (upperSky.w - 0.13) + 0.13);
    return (viewDir.xyz + p.corner.x * side.xyz + p.corner.y * top.xyz) * distance;
}

float4 storedStoneLight(ScreenPoint p) {
    int3 texel = int3(p.position.xy, 0);
    float4 slope = slopeMap.Load(texel);
    if (slope.w < 0) discard;
    return float4(groundLight(offsetAt(p), normalize(slope.xyz), stoneMap.Load(texel), p.position.xy), 1);
}

float4 lightStone(ScreenPoint p) : SV_Target0 { return storedStoneLight(p); }
float4 highStone(ScreenPoint p) : SV_Target0 { return storedStoneLight(p); }
