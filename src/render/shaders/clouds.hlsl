// Clouds: heaps over a net of points, the body of a storm, and the rain that hangs from both.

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

