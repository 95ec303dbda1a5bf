// Earth, grass and rock: lit at once (bedrock), or stored (stoneField) and lit on the screen.
#include "../../world/rock/form_boxes.h"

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

// ---- What the ground is made of

struct Ground {
    float3 albedo, normal;
    float occlusion;  // share of the sky that it sees
    float shade;      // share of the sun that stones beside it take
    float plants;     // 0 bare, 1 overgrown
    float glow;       // share of a low sun behind it that shines through its blades
    float wet;
};

#include "woods.hlsl"

// How far the trodden ground reaches here: the road along the river, and the worn earth at the landing, whose
// walk and platform are measured from where the journey begins.
float troddenAt(Spot s, float ragged) {
    float2 away = s.place.xz - startPlace();
    float ahead = dot(away, startHeading()), side = away.x * startHeading().y - away.y * startHeading().x;
    if (abs(ahead) > 60 || abs(side) > 30) return 0;
    float2 walk = abs(float2(side, ahead - 12)) - float2(1.3, 12);
    float2 platform = abs(float2(side + 4.5, ahead - 8)) - float2(3.1, 1.9);
    float edge = min(length(max(walk, 0)), length(max(platform, 0)));
    float trail = abs(side + 0.5 * sin(0.21 * ahead) + 0.0022 * ahead * ahead) + 20 * saturate(ahead) +
                  0.05 * max(-ahead - 30, 0);
    float worn = defaultWorld() * smoothstep(0.9, 0.2, edge + 2.6 * ragged);
    return max(worn, smoothstep(1.05, 0.45, trail + 2.2 * ragged));
}

// Rows of riverChart: course, length, road, path, and the channel below Fold Camp.
float4 riverRow(float x, int row) {
    float2 texel = float2(x / RiverChartStep, row) + 0.5;
    return riverChart.SampleLevel(repeatS, texel / float2(RiverChartSamples, RiverChartRows), 0);
}

// Metres from the middle of the road that follows the great river; it has one all along riverChart.
float roadDistance(Spot s) {
    if (nearOrigin() <= 0 || abs(s.place.x - 2045) > 2045 || !finer(s, 2)) return 1e6;
    return abs(s.place.z - riverRow(s.place.x, 2).z) * riverRow(s.place.x, 3).x;
}

bool isInBox(float2 place, float4 box) { return all(place == clamp(place, box.xz, box.yw)); }

// On these rock forms the green channel tells how much rain runs down, elsewhere how near water is.
bool isOnFold(float2 place) {
    bool ofDefaultWorld = isInBox(place, FanTableBox) || isInBox(place, LongFoldBox);
    return nearOrigin() > 0 && (isInBox(place, FoldBox) || (defaultWorld() > 0 && ofDefaultWorld));
}

// Rivers lie in beds of earth and pebbles, and a road follows the great one.
void addBanks(inout Ground ground, Spot s, float3 normal, float4 channels) {
    float ragged = 0.45 * (noiseAt(s.place.xz / 9.3) - 0.5) + 0.14 * (noiseAt(s.place.xz / 1.9) - 0.5) +
                   0.10 * (noiseAt(s.fine.xz * 4) - 0.5) * drawable(0.25, s.pixel);
    if (isOnFold(s.place.xz)) {
        ground.albedo *= 1 - 0.4 * smoothstep(0.3, 0.9, channels.g + 0.5 * ragged);
        return;
    }
    float near = channels.g * smoothstep(0.3, 0.55, normal.y), shore = near + ragged * drawable(2, s.pixel);
    float bare = smoothstep(0.84, 0.91, shore), pebbles = smoothstep(0.93, 0.99, shore);
    float road = 0, rut = 0, middle = 1, bed = 0;  // bed: under water
    if (nearOrigin() > 0 && s.place.x > 0 && s.place.x < 4090 && finer(s, 2)) {
        float4 course = riverRow(s.place.x, 0);
        middle = roadDistance(s);
        road = smoothstep(1.9, 0.8, middle + 2.5 * ragged);  // grass creeps in from its rims
        rut = road * smoothstep(0.3, 0.05, abs(middle - 0.62 + 0.5 * ragged));
        float level = course.y + riverRow(s.place.x, 1).y * (s.place.z - course.x);  // it leans in bends
        float above = s.place.y - level, river = smoothstep(0.5, 0.8, channels.g);
        ground.wet = max(ground.wet, smoothstep(0.75, 0.3, above + ragged) * river);
        bare *= smoothstep(3.2, 1.4, above + 6 * ragged);
        bed = smoothstep(0.16, 0.08, above) * river * smoothstep(0.3, 0.55, normal.y);
    } else {
        ground.wet = max(ground.wet, smoothstep(0.68, 0.82, near + 0.3 * ragged));
        bed = smoothstep(0.82, 0.88, near + 0.1 * ragged);
    }
    ground.wet *= 1 - 0.6 * bed;  // the water darkens it already
    road = max(road, troddenAt(s, ragged));
    // Tufts and stones alike stand in front of what is behind them: no half of each.
    float tufts = 0.5 * noiseAt(s.fine.xz * 8) + 0.5 * noiseAt(s.fine.xz * 24) - 0.5;
    float earth = smoothstep(0.35, 0.65, max(bare, road) + 0.8 * tufts * drawable(0.1, s.pixel));
    earth = max(earth, bed);
    if (earth > 0) {
        // On roads they lie in drifts, and feet and wheels push them out of the middle.
        float drift = smoothstep(-0.14, 0.16, ragged) * smoothstep(-0.2, 1, middle) * (1 - rut),
              stones = max(max(pebbles, 0.6 * bed), lerp(-0.08, 0.5, drift) * road);
        float3 laid = normal;
        float3 soil = earthColour(s, stones, bare > road ? 1 : 0.125, laid) * lerp(1, 0.66, rut);
        ground.albedo = lerp(ground.albedo, soil, earth);
        ground.normal = normalize(lerp(ground.normal, laid, earth));
        ground.plants *= 1 - earth;
    }
}

// The gardens of the sites: trodden ground, beds of dark soil and low leaves, and shade at the foot of walls.
// Where each lies around its site: the least x and z, and the size.
static const float4 GardenBounds[3] = {float4(-56, -32, 96, 60), float4(-66, -78, 138, 126),
                                       float4(-56, -42, 112, 154)};

float2 gardenPlace(Spot s) {
    float4 bounds = GardenBounds[clamp(int(siteNumber()) - 1, 0, 2)];
    return (s.offset.xz - nearestSite().xz - bounds.xy) / bounds.zw;
}
bool inGarden(Spot s) {
    float2 at = gardenPlace(s);
    return siteNumber() > 0 && all(at == saturate(at)) && abs(s.offset.y - nearestSite().y) < 12;
}

void addGarden(inout Ground ground, Spot s, float3 normal, float up) {
    float2 at = gardenPlace(s);
    int site = int(siteNumber()) - 1;
    float4 cell = garden.SampleLevel(repeatS, float3(site == 2 ? at.yx : at, site), 0);
    float planting = cell.r, soil = cell.g, bed = cell.b, contact = cell.a;
    float level = smoothstep(0.88, 0.96, up) * smoothstep(0.03, 0.2, soil);
    float tufts =
        0.5 * noiseAt(s.fine.xz * 2) + 0.3 * noiseAt(s.fine.xz * 8) + 0.2 * noiseAt(s.fine.xz * 24) - 0.5;
    float trodden = level * smoothstep(0.42, 0.28, planting + 0.7 * tufts);
    float3 laid = normal, earth = earthColour(s, 0.2, 0.125, laid) * lerp(0.8, 1.25, soil);
    float3 grass = ground.albedo;
    ground.albedo = lerp(ground.albedo, earth, trodden);
    float dug = level * smoothstep(0.4, 0.6, bed + 0.3 * tufts), leaf = smoothstep(-0.02, 0.06, tufts);
    ground.albedo = lerp(ground.albedo, lerp(0.6 * earth, grass, leaf), dug);
    ground.normal = normalize(lerp(ground.normal, laid, max(trodden, dug * (1 - leaf))));
    ground.plants *= 1 - max(trodden, dug);
    ground.occlusion *= 1 - 0.4 * contact * level;
}

// Rain darkens and polishes, ash greys, snow lies on the far rim.
void addWeather(inout Ground ground, Spot s, float3 normal, float relief) {
    ground.wet = max(ground.wet, wetness());
    float3 soaked = ground.albedo * lerp(0.52, 0.70, ground.plants);
    soaked = lerp(luminance(soaked), soaked, 1.18);
    ground.albedo = lerp(ground.albedo, soaked, ground.wet);
    float ash = fallenAsh() * smoothstep(0.35, 0.85, normal.y);
    ground.albedo = lerp(ground.albedo, AshColour * saturate(0.45 + 7 * luminance(ground.albedo)), ash);
    float snow = smoothstep(2150, 2400, s.place.y + 500 * (relief - 0.5)) * smoothstep(0.62, 0.8, normal.y);
    ground.albedo = lerp(ground.albedo, 0.8, snow);
}

// How deep the earth lies, above 0 where it carries plants: they take every ledge.
float earthAt(Spot s, float up, float flatness, float ledge, Stone stone, float4 channels, float high) {
    // Close by, joints are full of it, and plates of rock stand out of the grass.
    float filled = lerp(0.3, 0.7, saturate((0.1 - s.pixel) / 0.08));
    return 0.55 * up + 0.45 * lerp(ledge, up, saturate(1.4 * flatness)) + 0.2 * (channels.b - 0.5) +
           0.12 * channels.a + 0.26 * (stone.blocks - 0.5) - filled * stone.joints - lerp(0.56, 0.74, high);
}

// `face` is the normal of the drawn triangle: at the rim of cliffs the normals are smoothed, and patterns
// take the steeper one.
Ground groundAt(Spot s, float3 normal, float3 face, float4 channels) {
    // Where the two hardly differ, edges of triangles would show; close by they show sooner.
    float close = saturate((0.026 - s.pixel) / 0.02);
    float up = min(abs(face.y) + 0.12 + 0.25 * close * smoothstep(0.35, 0.6, abs(face.y)), normal.y);
    float flatness = smoothstep(0.55, 0.85, up);
    Side sides[2];
    float ragged = 0.3 * (noiseAt((s.layered.xz + s.layered.y) / 4) - 0.5);
    chooseSides(bedrockPlane(normal, face, up), ragged, sides);
    // Seen along a cliff, its relief is narrower than from straight ahead, and would turn into hatching.
    // Close by it is read sharper.
    float facing = lerp(clamp(-dot(normalize(s.offset), normal), 0.06, 1), 1, flatness);
    float near = saturate(2 - 5 * s.pixel);
    Stone stone =
        stoneAt(s, s.pixel * rsqrt((1 + (2 - flatness) * near) * max(facing, 0.25 * near)), sides, flatness);

    Ground ground;
    ground.wet = 0;
    ground.occlusion = 1;
    ground.glow = 0;
    ground.shade = stone.shade;
    ground.albedo = 0;
    ground.normal = normalize(normal - (3 - 2 * flatness) * stone.slope);
    float high = smoothstep(720, 1350, s.place.y + 290 * (channels.r + channels.b - 1));
    float earth = earthAt(s, up, flatness, ground.normal.y, stone, channels, high);
    // Close by it is moss that grows on steep rock, and the relief shows through.
    float moss = (1 - flatness) * saturate((0.1 - s.pixel) / 0.08);
    ground.plants = smoothstep(0, lerp(0.03, 0.14, saturate(5 * s.pixel)) + 0.12 * moss, earth) *
                    smoothstep(1950, 1350, s.place.y);
    if (ground.plants < 1) {
        // Beside plants rock is dark with soil and lichen.
        float3 stained = lerp(float3(0.36, 0.38, 0.33), 0.72, saturate(2 * s.pixel));
        ground.albedo = rockColour(s, 1 - flatness, stone) * lerp(0.35, 1.65, stone.cavity) *
                        lerp(stained, 1, saturate(-8 * earth));
    }
    if (ground.plants > 0) {
        Sward sward = {saturate(stone.cavity), 1 + 1.8 * (stone.stain - 0.5), float3(0, 0, 0)};
        Spot laid = s;
        Lawn lawn = layLawn(laid, normal, float3(ragged, 0.5 * (stone.cavity - 0.5), -ragged));
        if (!simplePicture) {
            sward = swardAt(laid, lawn, high);
            ground.occlusion = lerp(1, 0.5 + sward.height, ground.plants);
        }
        float3 grass =
            grassColour(laid, lawn, channels, high, sward) * lerp(1, lerp(0.3, 1.5, stone.cavity), moss);
        ground.albedo = lerp(ground.albedo, grass, ground.plants);
        ground.normal =
            normalize(lerp(ground.normal, normal + 1.2 * sward.slope, ground.plants * (1 - 0.7 * moss)));
        ground.glow = ground.plants * sward.height;
    }
    ground.shade *= 1 - ground.plants;
    addWoods(ground, s, normal, woodDensity(s, up, channels, high, ground.plants));
    if (channels.g > 0.3 || roadDistance(s) < 6) addBanks(ground, s, normal, channels);
    if (inGarden(s)) addGarden(ground, s, normal, up);
    addWeather(ground, s, normal, stone.height);
    ground.occlusion *= (1 - 0.55 * channels.a) * lerp(lerp(0.55, 1.2, stone.cavity), 1, ground.plants);
    return ground;
}

float3 groundLight(float3 offset, float3 normal, float3 face, float4 channels, float2 pixel) {
    Spot s = spotAt(offset);
    Ground ground = groundAt(s, normal, face, channels);
    // Some light of the smoothed normal stays, or a low sun would leave black patches.
    float whole = dot(normal, towardsLight()), facing = max(dot(ground.normal, towardsLight()), 0);
    facing =
        lerp(facing * (1 - ground.shade), max(whole, 0), 0.25 * (1 - ground.plants)) * saturate(8 * whole);
    float open = facing > 0 ? sunlight(offset, normal, pixel) : 0;
    float into = saturate(dot(normalize(offset), towardsLight()));
    float3 light =
        ground.albedo * (sunColour() * (facing + 0.4 * into * into * ground.glow) * open +
                         shadeLight(ground.normal) * ground.occlusion + lampLight(offset, ground.normal));
    if (ground.wet > 0) {
        // Single blocks would mirror the sky like scraps of paper: the film lies smoother than the relief.
        float3 view = normalize(offset), film = normalize(ground.normal + 2 * normal);
        light += ground.wet * lerp(0.25, 0.05, ground.plants) * ground.occlusion *
                 mirrorShare(view, film, 0.06, 0.5) * surroundings(reflect(view, film));
    }
    return light;
}

float4 bedrock(GroundPoint p) : SV_TARGET0 {
    float3 face = triangleNormal(p.offset);
    return surfaceColour(groundLight(p.offset, normalize(p.normal), face, p.colour, p.position.xy), 1);
}

struct StoneRecord {
    float4 stone : SV_Target0;
    float4 slope : SV_Target1;  // packedSlope
};
StoneRecord stoneField(GroundPoint p) {
    StoneRecord o;
    o.stone = p.colour;
    o.slope = packedSlope(p.normal, triangleNormal(p.offset));
    if (beyondLand(p.offset, p.position.xy)) discard;
    keepShare(p.position.xy);
    return o;
}

float4 storedStoneLight(ScreenPoint p) {
    int3 texel = int3(p.position.xy, 0);
    float4 slope = slopeMap.Load(texel);
    if (!isGround(slope)) discard;
    float3 offset = viewRay(p.corner) * viewDepth(frontZ.Load(texel).r);
    return float4(
        groundLight(offset, smoothNormal(slope), faceNormal(slope), stoneMap.Load(texel), p.position.xy), 1);
}

float4 lightStone(ScreenPoint p) : SV_Target0 { return storedStoneLight(p); }
float4 highStone(ScreenPoint p) : SV_Target0 { return storedStoneLight(p); }
