// Sky, haze, clouds and mist. The air has no edges: every surface takes its distance from here.

static const float WorldWrap = 524288;  // localEye repeats after this many metres: periods divide it

float3 viewRay(float2 corner) { return viewDir.xyz + corner.x * side.xyz + corner.y * top.xyz; }
float viewDepth(float depth) { return 0.13 * upperSky.w / (depth * (upperSky.w - 0.13) + 0.13); }
float3 seenAt(int2 pixel) {
    float2 corner = (pixel + 0.5) * rasterInfo.zw * 2 - 1;
    return viewRay(float2(corner.x, -corner.y)) * viewDepth(frontZ.Load(int3(pixel, 0)).r);
}

float3 skyColour(float3 direction) {
    float mu = dot(direction, daylight.xyz), y = max(direction.y, 0);
    float low = 0.82 * exp(-4.2 * y) + 0.18 * exp(-18 * y);
    float lobe = lerp(0.72 + 0.12 * mu + 0.42 * mu * mu, 1, watch.x);
    float3 colour = lerp(zenithColour(), horizonColour(), low) * lobe;
    float golden = goldenLight(), near = (mu + 1) / 2, near4 = near * near * near * near;
    float near16 = near4 * near4 * near4 * near4;
    return colour +
           glowColour() * ((0.16 + 0.26 * golden) * near4 * low +
                           (0.30 + 0.25 * golden) * near16 * (0.35 + 0.65 * low) + 0.5 * pow(near, 220));
}

// ---- Haze

// How much light comes through `distance` metres of air from a point, `rise` metres higher at the far end.
float3 airBetween(float height, float rise, float distance) {
    float k = rise / 1500, thin = abs(k) < 0.001 ? 1 - 0.5 * k : (1 - exp(-k)) / k;
    float weather =
        1 + 1.5 * watch.w + 0.6 * stormInfo.y + 0.9 * watch.z - 0.35 * stormInfo.x * (1 - watch.w);
    float dust = 5.5e-5 * exp((70 - height) / 1500) * thin * weather;
    float blue = 1e-5 * lerp(1, 0.25, smoothstep(3000, 8000, height));
    return exp(-distance * (dust + blue) * float3(0.72, 1, 1.42));
}

float3 hazeColour(float3 direction) {
    return skyColour(normalize(float3(direction.x, 0.035 + 0.4 * direction.y, direction.z)));
}

// The light of a thing at `offset` from the eye, as it arrives.
float3 throughAir(float3 light, float3 offset) {
    float distance = length(offset);
    float3 clear = airBetween(localEye.y, offset.y, distance);
    return light * clear + hazeColour(offset / distance) * (1 - clear);
}

// ---- Clouds: one broken deck of cumulus

static const float CloudBase = 1750, CloudHeight = 1150;  // m

// How much a heap may grow at a place. Wide gaps and crowds wander over the land; the map sets single heaps.
float cloudGrowth(float2 at) {
    const float2 k = at * (6.2831853 / WorldWrap);
    float crowds =
        sin(37 * k.x - 2.3 + 1.7 * sin(23 * k.y + 0.43)) + sin(43 * k.y - 0.8 + 2.1 * sin(19 * k.x - 0.37));
    float cover = lerp(0.26 + 0.07 * crowds + 0.05 * stormInfo.x, 1, max(stormInfo.y, 0.8 * watch.w));
    return 0.38 * conditions.SampleLevel(repeatS, at * (4 / WorldWrap), 0).r - lerp(0.92, 0.20, cover);
}

// The heaps as a whole, above 0 inside. `up`: 0 at the base, 1 at the top of the deck.
float cloudHeap(float3 at, float up, float growth) {
    float4 body = vapour.SampleLevel(repeatS, at * float3(1, 0.4, 1) * (64 / WorldWrap), 0);
    return 0.36 * body.r + 0.26 * body.g + growth - 0.34 * up * up;
}

// Their billows; only close to the surface of a heap, where they decide. `relief`: how far they stand out.
float cloudBillows(float3 at, float up, out float relief) {
    relief = vapour.SampleLevel(repeatS, at * (220 / WorldWrap), 0).g;
    float4 fine = vapour.SampleLevel(repeatS, at * (1000 / WorldWrap), 0);
    return 0.28 * (relief - 0.5) * smoothstep(-0.15, 0.3, up) +
           lerp(0.14 * (fine.a - 0.55), 0.16 * (fine.g - 0.55), smoothstep(0, 0.2, up));
}

float3 cloudPlace(float3 offset) {
    float3 at = offset + localEye.xyz;
    at.xz -= eyeTime.w * float2(6, 2.5);
    return at;
}

float cloudShadow(float3 offset) {
    float3 way = daylight.xyz * ((CloudBase + 200 - offset.y - localEye.y) / max(daylight.y, 0.1));
    float3 at = cloudPlace(offset + way);
    float shade = smoothstep(0, 0.12, cloudHeap(at, 0.2, cloudGrowth(at.xz)));
    return 1 - 0.75 * shade * smoothstep(CloudBase + 700, CloudBase, offset.y + localEye.y);
}

// How much cloud lies between a point and the light.
float cloudAbove(float3 at, float growth) {
    float sum = 0;
    const float2 taps[3] = {float2(50, 80), float2(150, 140), float2(370, 300)};
    [unroll] for (int i = 0; i < 3; ++i) {
        float3 tap = at + daylight.xyz * taps[i].x;
        float up = (tap.y - CloudBase) / CloudHeight;
        if (up > 0 && up < 1) sum += taps[i].y * saturate(8 * cloudHeap(tap, up, growth));
    }
    return sum;
}

// Clouds glow from within where lightning leaves them.
float3 flashInClouds(float3 direction) {
    float3 from = float3(thunderhead.x, CloudBase + 250 - localEye.y, thunderhead.z);
    float3 miss = from - max(dot(from, direction), 0) * direction;
    return thunderhead.w * exp(-dot(miss, miss) / (900.0 * 900)) * float3(0.37, 0.43, 0.62);
}

// Light in rgb, in alpha how much comes through.
float4 cloudDeck(float3 direction, float reach, float jitter) {
    float2 walls = (float2(CloudBase, CloudBase + CloudHeight) - localEye.y) /
                   (abs(direction.y) < 1e-4 ? 1e-4 : direction.y);
    float distance = max(min(walls.x, walls.y), 0);
    float end = min(min(max(walls.x, walls.y), reach), distance + 16000);
    if (end <= distance) return float4(0, 0, 0, 1);

    float mu = dot(direction, daylight.xyz), near = (mu + 1) / 2;
    float3 sun = sunColour(), sky = ambientLight(float3(0, 1, 0)), ground = ambientLight(float3(0, -1, 0));
    ground += flashInClouds(direction);
    float ahead = 0.22 + 0.9 * pow(near, 24), around = 0.20 + 0.12 * near;
    float through = 1, depth = 0;
    float3 light = 0;
    float fine = 16 + 0.004 * distance;
    distance += fine * jitter;
    for (int i = 0; i < 64 && distance < end && through > 0.02; ++i) {
        float3 at = cloudPlace(direction * distance);
        float up = (at.y - CloudBase) / CloudHeight;
        float growth = cloudGrowth(at.xz), shape = cloudHeap(at, up, growth), relief = 0.5;
        fine = 16 + 0.004 * distance;
        if (shape > -0.15) shape += cloudBillows(at, up, relief);
        if (shape <= 0) {
            distance += max(-500 * shape, fine);
            continue;
        }
        float density = saturate(9 * shape) * smoothstep(0, 0.05, up) * 0.03;
        float shade = cloudAbove(at, growth) * 0.03;
        float3 glow =
            sun * (ahead * exp(-shade) + around * (0.8 * exp(-0.25 * shade) + 0.2 * exp(-0.04 * shade))) +
            lerp(ground, sky, 0.4 + 0.6 * up) * lerp(0.65, 1, relief) *
                lerp(1.15, 0.6, saturate(1.6 * shape));
        float passed = exp(-density * fine);
        light += through * (1 - passed) * glow;
        depth += through * (1 - passed) * distance;
        through *= passed;
        distance += fine;
    }
    if (through > 0.999) return float4(0, 0, 0, 1);
    through = through < 0.03 ? 0 : through;
    float3 middle = direction * depth / (1 - through);
    float3 clear = airBetween(localEye.y, middle.y, length(middle));
    return float4(light * clear + hazeColour(direction) * (1 - clear) * (1 - through), through);
}

// ---- Mist: it gathers where the land lies deep, and where the falls land

float mapReaches(Texture2D map, float4x4 view, float3 offset) {
    float4 place = mul(float4(offset, 1), view);
    float2 at = pictureAt(place.xy);
    if (any(at != saturate(at))) return 1;
    return map.Load(int3(at * 3072, 0)).r > place.z - 0.002 ? 1 : 0;
}
// 1 where the land leaves the sun free.
float sunReaches(float3 offset) {
    if (!isOn(daylight.w, offset)) return 1;
    float open = mapReaches(terrainDepthLoad, regionalVP, offset);
    if (isOn(phase.z, offset)) open = lerp(open, mapReaches(previousDepthLoad, priorVP, offset), phase.z);
    return open;
}

// The mean of e^-h on a way from h0 to h1.
float meanFall(float h0, float h1) {
    h0 = max(h0, 0), h1 = max(h1, 0);
    float rise = h1 - h0;
    return abs(rise) < 0.01 ? exp(-h0) : (exp(-h0) - exp(-h1)) / rise;
}

// Spray hangs around the feet of the falls, dense inside, thin far around.
static const float3 FallFeet[3] = {float3(1128, 372, -1296), float3(1128, 372, -1436),
                                   float3(-3381, 505, -410)};

// All spray along a ray, as one sheet: how dense, and how far away.
float2 sprayAlong(float3 direction, float reach) {
    float level = max(length(direction.xz), 0.2), sum = 0, mean = 0;
    for (int i = 0; i < 3; ++i) {
        float3 way = FallFeet[i] - localEye.xyz;
        float nearest = clamp(dot(way.xz, direction.xz) / (level * level), 0, 0.99 * reach);
        float2 miss = way.xz - direction.xz * nearest;
        float above = max(direction.y * nearest - way.y, 0), miss2 = dot(miss, miss);
        float dense = 0.73 * exp(-miss2 / 2000 - above / 40) + 0.65 * exp(-miss2 / 14400 - above / 90);
        dense *= saturate(0.5 + (reach - nearest) * level / 160) / level;
        sum += dense;
        mean += dense * nearest;
    }
    return float2(sum, mean / max(sum, 1e-6));
}

// The share of the sun in spray 150 m deep.
float sprayOpen(float3 direction, float distance, float jitter) {
    float open = 0;
    [loop] for (int i = 0; i < 8; ++i) {
        open += sunReaches(direction * max(distance + 150 * ((i + jitter) / 8 - 0.5), 0));
    }
    return open / 8;
}

float4 valleyMist(float3 direction, float reach, float jitter) {
    float golden = goldenLight(),
          amount = 0.10 + 0.75 * stormInfo.x * (1 - 0.4 * watch.w) + 0.5 * golden + 0.28 * watch.w;
    float mu = dot(direction, daylight.xyz), near = (mu + 1) / 2;
    float3 sun = sunColour() * (0.16 + 0.3 * near * near + 0.9 * pow(near, 12)),
           sky = ambientLight(float3(0, 1, 0)) * 0.75;
    float end = min(reach, 8000), from = 0, through = 1;
    float3 light = 0;
    float2 spray = 0;
    float sprayLit = 0;
    if (isOn(localEye.w, direction)) spray = sprayAlong(direction, end);
    if (spray.x > 0.004) sprayLit = sprayOpen(direction, spray.y, jitter);
    for (int i = 1; i <= 14; ++i) {
        float to = end * (i / 14.0) * (i / 14.0);
        float3 offset = direction * lerp(from, to, jitter), at = offset + localEye.xyz;
        float inMap = localEye.w * smoothstep(12000, 11000, max(abs(at.x), abs(at.z)));
        float2 land = valleyFloor.SampleLevel(repeatS, at.xz / 24576 + 0.5, 0).rg;
        float floor = land.r * 2040 + 14, deep = land.g * inMap;
        float2 heights = (localEye.y + direction.y * float2(from, to) - floor) / 40;
        float3 drift = float3(at.x - 1.4 * eyeTime.w, at.y * 2.6, at.z - 0.6 * eyeTime.w);
        float banks = smoothstep(0.36, 0.74, vapour.SampleLevel(repeatS, drift * (350 / WorldWrap), 0).r);
        float thick = 0.0042 * amount * deep * banks * meanFall(heights.x, heights.y) * (to - from);
        if (thick > 1e-4) {
            float passed = exp(-thick);
            light += through * (1 - passed) * (sun * sunReaches(offset) + sky);
            through *= passed;
        }
        if (spray.x > 0.004 && from <= spray.y && spray.y < to) {
            float passed = exp(-spray.x);
            light += through * (1 - passed) * (sun * sprayLit + sky);
            through *= passed;
        }
        from = to;
    }
    return float4(light, through);
}

// ---- The sky behind everything

// Thin ice clouds, far above the others, combed by the wind.
float iceClouds(float3 direction) {
    float rise = smoothstep(0.03, 0.25, direction.y) * smoothstep(7000, 5000, localEye.y);
    if (rise <= 0) return 0;
    float2 at = (localEye.xz + direction.xz * (8000 / max(direction.y, 0.02)) + 14 * eyeTime.w) / 32768;
    float combed = vapour.SampleLevel(repeatS, float3(at.x * 2, at.y * 0.5, 0.3), 0).r;
    float threads = vapour.SampleLevel(repeatS, float3(at.x * 9 + combed, at.y * 2, 0.7), 0).a;
    return rise * smoothstep(0.42, 0.85, combed) * (0.35 + 0.65 * threads);
}

// One star in some cells of a grid laid over the sky.
float3 stars(float3 direction) {
    float2 at = direction.xz / (1 + max(direction.y, 0)) * 110, cell = floor(at);
    float chance = field.SampleLevel(repeatS, (cell + 0.5) / 256, 0).r;
    float size = field.SampleLevel(repeatS, (cell.yx + float2(31, 77) + 0.5) / 256, 0).r;
    float2 middle = cell + 0.3 + 0.4 * frac(float2(chance, size) * 37);
    float pixel = 110 * length(top.xyz) * rasterInfo.w * 1.3;
    float shine =
        saturate(1.4 - length(at - middle) / pixel) * step(0.93, chance) * (0.15 + size * size * size);
    return shine * lerp(float3(1, 0.82, 0.62), float3(0.68, 0.82, 1), frac(size * 13));
}

float4 clouds(ScreenPoint p) : SV_TARGET0 {
    float3 direction = normalize(viewRay(p.corner));
    float towards = dot(direction, daylight.xyz), open = 1 - overcast();
    float3 colour = skyColour(direction);
    if (isOn(watch.y, direction))
        colour += 0.35 * watch.y * open * smoothstep(0.02, 0.35, direction.y) * stars(direction);
    colour += 14 * smoothstep(0.99985, 0.99993, towards) * smoothstep(0.9, 0.5, watch.x);
    colour += float3(0.8, 0.86, 1) * smoothstep(0.99984, 0.99990, towards) * smoothstep(0.9, 1, watch.x);
    float3 ice = 0.3 * sunColour() * (0.6 + 0.8 * pow(saturate(towards), 6)) + 0.5 * horizonColour();
    colour = lerp(colour, ice, 0.55 * open * iceClouds(direction));
    return float4(colour * (1 + 0.03 * (ditherAt(p.position.xy) - 0.5)), 1);
}

// ---- Mist and clouds in front of the picture

float4 mist(ScreenPoint p, int2 pixel) {
    float depth = frontZ.Load(int3(pixel, 0)).r;
    float3 ray = viewRay(p.corner);
    float stretch = length(ray);
    float reach = depth > 0 ? viewDepth(depth) * stretch : 1e6;
    ray /= stretch;
    float jitter = ditherAt(p.position.xy);
    float4 low = valleyMist(ray, reach, jitter), high = cloudDeck(ray, reach, jitter);
    bool below = localEye.y < CloudBase + 200;
    float4 front = below ? low : high, behind = below ? high : low;
    float through = front.a * behind.a * contactShade(pixel, jitter);
    return float4(front.rgb + front.a * behind.rgb, through);
}

// Half as wide and high as the picture: each takes the depth of one of its four pixels.
float4 integrateMist(ScreenPoint p) : SV_TARGET0 { return mist(p, int2(p.position.xy) * 2); }
