// Sky, haze, clouds and mist. The air has no edges: every surface takes its distance from here.

static const float WorldWrap = 524288;  // localEye repeats after this many metres: periods divide it

// Owned by picture.hlsl.
float4 mistAround(int2 pixel, int scale);

float3 viewRay(float2 corner) { return viewDir.xyz + corner.x * side.xyz + corner.y * top.xyz; }
float viewDepth(float depth) { return 0.13 * farthestDepth() / (depth * (farthestDepth() - 0.13) + 0.13); }
float3 seenAt(int2 pixel) {
    float2 corner = (pixel + 0.5) * pixelShare() * 2 - 1;
    return viewRay(float2(corner.x, -corner.y)) * viewDepth(frontZ.Load(int3(pixel, 0)).r);
}

float3 skyColour(float3 direction) {
    float mu = dot(direction, towardsLight()), y = max(direction.y, 0);
    float low = 0.82 * exp(-4.2 * y) + 0.18 * exp(-18 * y);
    float lobe = lerp(0.72 + 0.12 * mu + 0.42 * mu * mu, 1, night());
    float3 colour = lerp(zenithColour(), horizonColour(), low) * lobe;
    float golden = goldenLight(), near = saturate((mu + 1) / 2), near4 = near * near * near * near;
    float near16 = near4 * near4 * near4 * near4;
    return colour +
           glowColour() * ((0.16 + 0.26 * golden) * near4 * low +
                           (0.30 + 0.25 * golden) * near16 * (0.35 + 0.65 * low) + 0.5 * pow(near, 220));
}

// ---- Haze

// How much light comes through `distance` metres of air from a point, `rise` metres higher at the far end.
float3 airBetween(float height, float rise, float distance) {
    float k = rise / 1500, thin = abs(k) < 0.001 ? 1 - 0.5 * k : (1 - exp(-k)) / k;
    float weather = 1 + 1.5 * rain() + 0.6 * storm() + 0.9 * ash() - 0.35 * afterRain() * (1 - rain());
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
    float3 clear = airBetween(eyeHeight(), offset.y, distance);
    return light * clear + hazeColour(offset / distance) * (1 - clear);
}

// ---- Clouds: heaps over a net of points. Their field is in metres: how deep a place lies in a cloud.

static const float CloudFloor = 1430, CloudCeiling = 3300;  // m; all heaps lie between

// What grows around a place.
struct Heaps {
    float radius;  // of the largest, m; their height follows it
    float base;    // height of their undersides, m
    float solid;   // small ones are mere veils
};

// Wide gaps and crowds wander over the land; the map sets single heaps.
Heaps heapsAt(float2 at) {
    const float2 k = at * (6.2831853 / WorldWrap);
    float2 waves = float2(sin(37 * k.x - 2.3 + 1.7 * sin(23 * k.y + 0.43)),
                          sin(43 * k.y - 0.8 + 2.1 * sin(19 * k.x - 0.37)));
    float3 map = conditions.SampleLevel(repeatS, at * (4 / WorldWrap), 0).rgb;
    float cover = map.r + 0.25 * (waves.x + waves.y), tower = smoothstep(0.56, 0.74, map.b);
    Heaps heaps;
    heaps.radius = lerp((520 + 260 * tower) * saturate(cover - 0.33 + 0.1 * afterRain()), 420 + 330 * cover,
                        cloudCover());
    heaps.base = 1775 + 40 * (waves.x - waves.y) + 160 * (map.g - 0.5) - 160 * rain();
    heaps.solid = smoothstep(120, 400, heaps.radius);
    return heaps;
}

// From the nearest point of the net, whose columns lean a little.
float heapAxis(float3 at) {
    return 596 * (1.16 - vapour.SampleLevel(repeatS, at * float3(1, 0.25, 1) * (64 / WorldWrap), 0).g);
}

// Above 0 inside. `rise`: metres above the base.
float cloudDepth(Heaps heaps, float axis, float rise) {
    return heaps.radius - length(float2(axis, 0.6 * max(rise, 0)));
}

// Undersides are smoother than tops.
float billowHeight(float rise) { return lerp(0.25, 1, smoothstep(0, 280, rise)); }

// They move the surface of a heap; no detail is higher than half its width, or flakes would come loose.
float billows(float3 at) { return 130 * (vapour.SampleLevel(repeatS, at * (200 / WorldWrap), 0).g - 0.5); }
float crumbs(float3 at) { return 40 * (vapour.SampleLevel(repeatS, at * (745 / WorldWrap), 0).g - 0.5); }

// Soft below, crisp above.
float cloudDensity(Heaps heaps, float depth, float rise) {
    return 0.03 * heaps.solid * saturate(depth / lerp(170, 35, heaps.solid)) * smoothstep(0, 120, rise);
}

float3 cloudPlace(float3 offset) {
    float3 at = offset + wrappedEye();
    at.xz -= weatherTime() * float2(6, 2.5);
    return at;
}

// How closed the clouds are where a way from a point meets them.
float cloudsAcross(float3 offset, float3 way) {
    float3 at = cloudPlace(offset + way * ((1850 - offset.y - eyeHeight()) / max(way.y, 0.02)));
    Heaps heaps = heapsAt(at.xz);
    at.y = heaps.base + 120;
    return heaps.solid * smoothstep(0, 130, cloudDepth(heaps, heapAxis(at), 120));
}

float cloudShadow(float3 offset) {
    float3 way = float3(towardsLight().x, max(towardsLight().y, 0.1), towardsLight().z);
    return 1 - 0.75 * cloudsAcross(offset, way) * smoothstep(2450, 1750, offset.y + eyeHeight());
}

// How much cloud lies between a point and the light. The farther a probe, the less sharply it sees.
float cloudTowardsLight(float3 at, Heaps heaps) {
    const float2 taps[3] = {float2(45, 90), float2(140, 150),
                            float2(360, 260)};  // m: where, and for how much
    float sum = 0;
    [unroll] for (int i = 0; i < 3; ++i) {
        float3 tap = at + towardsLight() * taps[i].x;
        float rise = tap.y - heaps.base, depth = cloudDepth(heaps, heapAxis(tap), rise);
        if (i == 0) depth += billowHeight(rise) * billows(tap);
        sum += taps[i].y * saturate(0.4 + depth / taps[i].x) * smoothstep(0, 120, rise);
    }
    return 0.03 * heaps.solid * sum;
}

// Clouds glow from within where lightning leaves them, and others throw its light on.
float3 flashInClouds(float3 direction) {
    float3 from = float3(strikePlace().x, 2000 - eyeHeight(), strikePlace().z);
    float3 miss = from - max(dot(from, direction), 0) * direction;
    float spread = 1 / (1 + dot(miss, miss) / (1100.0 * 1100));
    return strikeFlash() * spread * (0.3 + 0.7 * spread) * float3(0.75, 0.88, 1.30);
}

// Light in rgb, in alpha how much comes through.
float4 cloudDeck(float3 direction, float reach, float jitter) {
    float2 walls =
        (float2(CloudFloor, CloudCeiling) - eyeHeight()) / (abs(direction.y) < 1e-4 ? 1e-4 : direction.y);
    float distance = max(min(walls.x, walls.y), 0);
    float end = min(min(max(walls.x, walls.y), reach), distance + 16000);
    if (end <= distance) return float4(0, 0, 0, 1);

    float near = saturate((dot(direction, towardsLight()) + 1) / 2);
    float3 sun = sunColour(), sky = ambientLight(float3(0, 1, 0)), flash = flashInClouds(direction),
           ground = ambientLight(float3(0, -1, 0));
    ground = 0.35 * lerp(ground, luminance(ground), 0.6);
    float3 deepSun = 0.3 * lerp(sun, luminance(sun), 0.6);  // what wandered through a cloud is white
    float ahead = 0.22 + 0.9 * pow(near, 24), around = 0.20 + 0.12 * near;
    float pace = 0.7 + 0.5 * jitter;  // or all rays would enter a cloud in step, and rings would show
    float through = 1, middle = 0, shade = 0;
    bool fresh = true;
    float3 light = 0;
    distance += (12 + 0.005 * distance) * jitter;
    for (int i = 0; i < 64 && distance < end && through > 0.02; ++i) {
        float3 at = cloudPlace(direction * distance);
        Heaps heaps = heapsAt(at.xz);
        float axis = heapAxis(at);
        heaps.base -= 60 * saturate(1 - axis / max(heaps.radius, 1));  // the middle of a heap sags
        float rise = at.y - heaps.base, depth = cloudDepth(heaps, axis, rise), relief = 0;
        if (depth > -85 && rise > -40) {
            relief = billows(at);
            depth += billowHeight(rise) * (relief + crumbs(at));
            rise += 0.3 * relief;
        }
        // Close to the eye clouds are thin and torn: whoever flies into one sees shapes go by.
        float thick = lerp(max(0.15 + relief / 300, 0), 1, smoothstep(0, 700, distance));
        float outside = max(-depth, -rise);
        float stride =
            pace * (12 + 0.005 * distance) * (2 - through) * (2 - thick) * lerp(2, 1, saturate(rise / 120));
        if (outside > 0) {
            distance += max(0.75 * pace * outside, stride);
            fresh = true;
            continue;
        }
        if (fresh) shade = cloudTowardsLight(at, heaps);  // it changes slowly: every second step will do
        fresh = !fresh;
        float above = max(sqrt(max(heaps.radius * heaps.radius - axis * axis, 0)) / 0.6 - rise, 0);
        float open = exp(-above / 200), deep = exp(-above / 600);
        float3 glow = sun * (ahead * exp(-shade) + around * 0.8 * exp(-0.25 * shade)) +
                      deepSun * around * exp(-0.04 * shade) * deep +
                      sky * (0.78 * open + 0.2 * deep) * (0.95 + relief / 230) +
                      flash * (0.1 + exp(-above / 260)) * (1 + relief / 200) + ground * (1 + relief / 300);
        float passed = exp(-thick * cloudDensity(heaps, depth, rise) * stride);
        light += through * (1 - passed) * glow;
        middle += through * (1 - passed) * distance;
        through *= passed;
        distance += stride;
    }
    if (through > 0.999) return float4(0, 0, 0, 1);
    through = through < 0.03 ? 0 : through;
    float3 offset = direction * middle / (1 - through);
    float3 clear = airBetween(eyeHeight(), offset.y, length(offset));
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
    if (!isOn(mountainShadows(), offset)) return 1;
    float open = mapReaches(terrainDepthLoad, regionalVP, offset);
    if (isOn(priorShadows(), offset))
        open = lerp(open, mapReaches(previousDepthLoad, priorVP, offset), priorShadows());
    return open;
}

// The mean of e^-h on a way from h0 to h1.
float meanFall(float h0, float h1) {
    h0 = max(h0, 0), h1 = max(h1, 0);
    float rise = h1 - h0;
    return abs(rise) < 0.01 ? exp(-h0) : (exp(-h0) - exp(-h1)) / rise;
}

// The share of that way below which lies this share of its mist.
float denseAt(float h0, float h1, float share) {
    float a = exp(-max(h0, 0)), b = exp(-max(h1, 0));
    return abs(h1 - h0) < 0.01 ? share : saturate((-log(lerp(a, b, share)) - h0) / (h1 - h0));
}

// Spray hangs around the feet of the falls, dense inside, thin far around.
static const float3 FallFeet[3] = {float3(1128, 372, -1296), float3(1128, 372, -1436),
                                   float3(-3381, 505, -410)};

// All spray along a ray, as one sheet: how dense, and how far away.
float2 sprayAlong(float3 direction, float reach) {
    float level = max(length(direction.xz), 0.2), sum = 0, mean = 0;
    for (int i = 0; i < 3; ++i) {
        float3 way = FallFeet[i] - wrappedEye();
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
          amount = 0.10 + 0.75 * afterRain() * (1 - 0.4 * rain()) + 0.5 * golden + 0.28 * rain();
    float near = saturate((dot(direction, towardsLight()) + 1) / 2);
    float3 sun = sunColour() * (0.16 + 0.3 * near * near + 0.9 * pow(near, 12)),
           sky = ambientLight(float3(0, 1, 0)) * 0.75;
    float end = min(reach, 8000), from = 0, through = 1;
    float3 light = 0;
    float2 spray = 0;
    float sprayLit = 0;
    if (isOn(nearOrigin(), direction)) spray = sprayAlong(direction, end);
    if (spray.x > 0.004) sprayLit = sprayOpen(direction, spray.y, jitter);
    for (int i = 1; i <= 14; ++i) {
        float to = end * (i / 14.0) * (i / 14.0);
        float3 at = direction * lerp(from, to, jitter) + wrappedEye();
        float inMap = nearOrigin() * smoothstep(12000, 11000, max(abs(at.x), abs(at.z)));
        float2 land = valleyFloor.SampleLevel(repeatS, at.xz / 24576 + 0.5, 0).rg;
        float floor = land.r * 2040 + 14, deep = land.g * inMap;
        float2 heights = (eyeHeight() + direction.y * float2(from, to) - floor) / 40;
        float thick = 0.0042 * amount * deep * meanFall(heights.x, heights.y) * (to - from);
        WHERE(thick > 1e-4) {
            float3 drift = float3(at.x - 1.4 * weatherTime(), at.y * 2.6, at.z - 0.6 * weatherTime());
            thick *= smoothstep(0.36, 0.74, vapour.SampleLevel(repeatS, drift * (350 / WorldWrap), 0).r);
            float passed = exp(-thick);
            float middle = lerp(from, to, denseAt(heights.x, heights.y, jitter));
            light += through * (1 - passed) * (sun * sunReaches(direction * middle) + sky);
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
    float rise = smoothstep(0.03, 0.25, direction.y) * smoothstep(7000, 5000, eyeHeight());
    if (rise <= 0) return 0;
    float2 at =
        (wrappedEye().xz + direction.xz * (8000 / max(direction.y, 0.02)) + 14 * weatherTime()) / 32768;
    float combed = vapour.SampleLevel(repeatS, float3(at.x * 2, at.y * 0.5, 0.3), 0).r;
    float threads = vapour.SampleLevel(repeatS, float3(at.x * 9 + combed, at.y * 2, 0.7), 0).a;
    return rise * smoothstep(0.42, 0.85, combed) * (0.35 + 0.65 * threads);
}

// One star in some cells of a grid laid over the sky: round, smaller than a pixel, few of them bright.
float3 starGrid(float3 direction, float cells, float rare) {
    float2 at = direction.xz / (1 + max(direction.y, 0)) * cells, cell = floor(at);
    float chance = field.SampleLevel(repeatS, (cell + 0.5) / 256, 0).r;
    float size = field.SampleLevel(repeatS, (cell.yx + float2(31, 77) + 0.5) / 256, 0).r;
    float2 middle = cell + 0.3 + 0.4 * frac(float2(chance, size) * 37);
    float away = length(at - middle) / (cells * length(top.xyz) * pixelShare().y),
          size4 = size * size * size * size;
    float shine =
        exp(-1.6 * away * away) * step(rare, chance) * (0.1 + 0.3 * size + 1.6 * size4 * size4 * size4);
    return shine * lerp(float3(1, 0.82, 0.62), float3(0.68, 0.82, 1), frac(size * 13));
}
float3 stars(float3 direction) {
    return starGrid(direction, 90, 0.93) + 0.45 * starGrid(direction, 210, 0.90);
}

// A river of stars too faint to be told apart, with dark banks in it.
float3 starRiver(float3 direction) {
    float across = dot(direction, float3(0.62, 0.35, 0.70)) + 0.12;
    float veil = vapour.SampleLevel(repeatS, direction * 0.45, 0).r,
          dark = vapour.SampleLevel(repeatS, direction * 1.1, 0).r;
    return exp(-18 * across * across) * (0.4 + veil) * smoothstep(0.75, 0.35, dark) *
           float3(0.020, 0.022, 0.030);
}

// A disc with dark plains, and a halo around it.
float3 moon(float3 direction) {
    float3 east = normalize(cross(float3(0, 1, 0), towardsLight()));
    float2 at = float2(dot(direction, east), dot(direction, cross(towardsLight(), east))) / 0.0165;
    float away = length(at);
    float plains = smoothstep(0.42, 0.62, vapour.SampleLevel(repeatS, float3(0.11 * at + 0.37, 0.6), 0).r);
    float disc = smoothstep(1, 0.93, away) * lerp(0.36, 0.12, plains);
    return (disc + 0.10 * exp(-0.6 * away) + 0.025 * exp(-0.16 * away)) * float3(0.8, 0.86, 1);
}

float4 clouds(ScreenPoint p) : SV_TARGET0 {
    float3 direction = normalize(viewRay(p.corner));
    float towards = dot(direction, towardsLight()), open = 1 - overcast();
    float3 colour = skyColour(direction);
    if (isOn(deepNight(), direction))
        colour += deepNight() * open * smoothstep(0.02, 0.35, direction.y) *
                  (0.35 * stars(direction) + starRiver(direction));
    colour += 14 * smoothstep(0.99985, 0.99993, towards) * smoothstep(0.9, 0.5, night());
    if (towards > 0.9) colour += moon(direction) * smoothstep(0.9, 1, night());
    float3 ice = 0.3 * sunColour() * (0.6 + 0.8 * pow(saturate(towards), 6)) + 0.5 * horizonColour();
    colour = lerp(colour, ice, 0.55 * open * iceClouds(direction));
    return float4(colour * (1 + 0.03 * (ditherAt(p.position.xy) - 0.5)), 1);
}

// ---- The storm shelf: a dark ledge of cloud with rain under it, over one region while a front is up

static const float3 ShelfLow = float3(-4200, 300, -2300), ShelfHigh = float3(-1600, 1500, 960);

float shelfWeight(float2 at) { return stormFront() * watershed.SampleLevel(repeatS, at / 32768 + 0.5, 0).a; }

float4 stormShelf(float3 direction, float reach, float jitter) {
    if (!isOn(stormFront() * nearOrigin(), direction)) return float4(0, 0, 0, 1);
    float3 a = (ShelfLow - wrappedEye()) / direction, b = (ShelfHigh - wrappedEye()) / direction;
    float3 nearWalls = min(a, b), farWalls = max(a, b);
    float from = max(max(nearWalls.x, nearWalls.y), max(nearWalls.z, 0));
    float to = min(min(farWalls.x, farWalls.y), min(farWalls.z, reach));
    if (to <= from) return float4(0, 0, 0, 1);

    float3 sky = ambientLight(float3(0, 1, 0)) + 0.15 * sunColour(), flash = flashInClouds(direction),
           light = 0;
    float through = 1, stride = (to - from) / 32;
    [loop] for (int i = 0; i < 32 && through > 0.02; ++i) {
        float3 at = wrappedEye() + direction * (from + stride * (i + jitter));
        float weight = shelfWeight(at.xz);
        if (weight <= 0) continue;
        float3 drift = at - weatherTime() * float3(5, 0, 2);
        float relief = billows(drift) + billows(0.45 * drift);  // m
        // It leans out over the valley: a flat underside, and a top that falls off towards the rim.
        float inside =
            min(700 * (weight - 0.25) + relief, min(at.y - 890 - 0.3 * relief, 1400 - at.y + relief));
        float3 fall = at + float3(0.25 * at.y, 60 * weatherTime(), 0.1 * at.y);
        float curtain = vapour.SampleLevel(repeatS, fall * float3(1, 0.06, 1) * (260 / WorldWrap), 0).r;
        float rain = smoothstep(0.1, 0.6, weight) * smoothstep(0.35, 0.7, curtain) *
                     smoothstep(300, 700, at.y) * smoothstep(1000, 900, at.y);
        float passed = exp(-(0.02 * saturate(inside / 60) + 0.005 * rain) * stride);
        light += through * (1 - passed) *
                 (sky * lerp(0.10, 0.42, smoothstep(1000, 1450, at.y + relief)) + 0.3 * flash);
        through *= passed;
    }
    float distance = (from + to) / 2;
    float3 clear = airBetween(eyeHeight(), direction.y * distance, distance);
    return float4(light * clear + hazeColour(direction) * (1 - clear) * (1 - through), through);
}

// ---- Mist and clouds in front of the picture

// Curtains of rain hang from heavy clouds, in four rows one behind the other.
float4 rainCurtains(float3 direction, float reach) {
    float4 seen = float4(0, 0, 0, 1);
    if (!isOn(rain(), direction)) return seen;
    float3 colour = 0.5 * ambientLight(float3(0, 1, 0)) + 0.25 * hazeColour(direction);
    [loop] for (int i = 0; i < 4; ++i) {
        float distance = 1300 * exp(0.6 * i), free = saturate((reach - distance) / 500);
        if (free <= 0) break;
        float3 at = cloudPlace(direction * distance);
        Heaps heaps = heapsAt(at.xz);
        float3 fall = at + float3(0.3 * at.y, 70 * weatherTime(), 0.12 * at.y);  // the wind leans on it
        float streaks = vapour.SampleLevel(repeatS, fall * float3(1, 0.05, 1) * (230 / WorldWrap), 0).r;
        float dense = rain() * free * smoothstep(450, 720, heaps.radius) * smoothstep(0.42, 0.75, streaks) *
                      smoothstep(heaps.base + 80, heaps.base - 200, at.y);
        seen.rgb += seen.a * 0.4 * dense * colour;
        seen.a *= 1 - 0.4 * dense;
    }
    return seen;
}

float4 behind(float4 front, float4 back) { return float4(front.rgb + front.a * back.rgb, front.a * back.a); }

// In full quality clouds are drawn as large as the picture, else half as wide and high, and what lies in the
// valley at half of that. Each pixel takes the depth of one that it covers.
int cloudScale() { return fullQuality() > 0 ? 1 : 2; }

struct AirRay {
    float3 direction;
    float reach;  // metres to what the picture shows there
};
AirRay airRay(ScreenPoint p, int2 pixel) {
    float depth = frontZ.Load(int3(pixel, 0)).r;
    float3 ray = viewRay(p.corner);
    float stretch = length(ray);
    AirRay air = {ray / stretch, depth > 0 ? viewDepth(depth) * stretch : 1e6};
    return air;
}

float4 settleMist(ScreenPoint p) : SV_TARGET0 {
    AirRay air = airRay(p, int2(p.position.xy) * 2 * cloudScale());
    return valleyMist(air.direction, air.reach, ditherAt(p.position.xy));
}

float4 integrateMist(ScreenPoint p) : SV_TARGET0 {
    int2 pixel = int2(p.position.xy) * cloudScale();
    AirRay air = airRay(p, pixel);
    float jitter = ditherAt(p.position.xy), open = contactShade(pixel, jitter);
    float4 low = mistAround(pixel, 2 * cloudScale()), high = cloudDeck(air.direction, air.reach, jitter);
    float4 shelf = stormShelf(air.direction, air.reach, jitter);
    bool below = eyeHeight() < heapsAt(cloudPlace(float3(0, 0, 0)).xz).base;
    float4 seen = below ? behind(behind(behind(low, shelf), rainCurtains(air.direction, air.reach)), high)
                        : behind(high, behind(shelf, low));
    return float4(seen.rgb, seen.a * open);
}
