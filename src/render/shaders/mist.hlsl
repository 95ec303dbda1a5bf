// Mist gathers where the land lies deep, and spray where the falls land. Then all that hangs in the air
// before the picture, clouds too.

// Owned by picture.hlsl.
float4 mistAround(int2 pixel, int scale);

float mapReaches(Texture2D map, float4x4 view, float3 offset) {
    float4 place = mul(float4(offset, 1), view);
    float2 at = pictureAt(place.xy);
    if (any(at != saturate(at))) return 1;
    return map.Load(int3(at * MountainShadowPixels, 0)).r > place.z - 0.002 ? 1 : 0;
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
static const float3 FallFeet[3] = {float3(FallsFoot + 16, RiverPoolLevel + 12, FallsZ + 70),
                                   float3(FallsFoot + 16, RiverPoolLevel + 12, FallsZ - 70),
                                   float3(-3381, StreamPoolLevel + 9, -410)};

// The share of a bank of spray, `width` metres across, that lies before a place `past` its middle.
float sprayBefore(float past, float width) { return 1 / (1 + exp(-3.4 * past / width)); }

// All spray between a point and what is seen from there, as one sheet: how dense, and how far away.
float2 sprayAlong(float3 from, float3 direction, float reach) {
    float level = max(length(direction.xz), 0.2), sum = 0, mean = 0;
    for (int i = 0; i < 3; ++i) {
        float3 way = FallFeet[i] - wrappedEye() - from;
        float nearest = dot(way.xz, direction.xz) / (level * level), inside = clamp(nearest, 0, 0.99 * reach);
        float2 miss = way.xz - direction.xz * nearest;
        float above = max(direction.y * inside - way.y, 0), miss2 = dot(miss, miss);
        float start = -nearest * level, end = start + reach * level;
        float dense =
            0.73 * exp(-miss2 / 2000 - above / 40) * (sprayBefore(end, 63) - sprayBefore(start, 63)) +
            0.65 * exp(-miss2 / 14400 - above / 90) * (sprayBefore(end, 170) - sprayBefore(start, 170));
        sum += dense / level;
        mean += dense / level * inside;
    }
    return float2(sum, mean / max(sum, 1e-6));
}

// The share of the sun in spray 150 m deep. It reaches behind the eye, or all of it would change at once when
// the eye comes into a mountain's shadow.
float sprayOpen(float3 direction, float distance, float jitter) {
    float open = 0;
    [loop] for (int i = 0; i < 24; ++i) {
        open += sunReaches(direction * (distance + 150 * ((i + jitter) / 24 - 0.5)));
    }
    return open / 24;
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
    if (isOn(nearOrigin(), direction)) spray = sprayAlong(float3(0, 0, 0), direction, end);
    if (spray.x > 0.004) sprayLit = sprayOpen(direction, spray.y, jitter);
    for (int i = 1; i <= 14; ++i) {
        float to = end * (i / 14.0) * (i / 14.0);
        float3 at = direction * lerp(from, to, jitter) + wrappedEye();
        float inMap = nearOrigin() * smoothstep(12000, 11000, max(abs(at.x), abs(at.z)));
        float2 land =
            valleyFloor.SampleLevel(repeatS, at.xz / (ValleyFloorSide * ValleyFloorPitch) + 0.5, 0).rg;
        float floor = land.r * HighestValleyFloor + 14, deep = land.g * inMap;
        float2 heights = (eyeHeight() + direction.y * float2(from, to) - floor) / 40;
        float thick = 0.0042 * amount * deep * meanFall(heights.x, heights.y) * (to - from);
        if (thick > 1e-4) {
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

// ---- Mist and clouds in front of the picture

float4 behind(float4 front, float4 back) { return float4(front.rgb + front.a * back.rgb, front.a * back.a); }

// In full quality clouds are drawn as large as the picture, else half as wide and high or less, and what lies
// in the valley at half of that. Each pixel takes the depth of one that it covers.
int cloudScale() { return fullQuality() > 0 ? 1 : SmallClouds; }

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
    float jitter = ditherAt(p.position.xy), open = contactShade(pixel, quarterAt(p.position.xy));
    Gathered storm = stormShelf(air.direction, air.reach, jitter);
    float4 low = mistAround(pixel, 2 * cloudScale()), shelf = behindAir(storm, air.direction);
    // No cloud is seen through the storm's dark, but some hang before its top.
    float top = eyeHeight() + max(air.direction.y, 0) * meanDistance(storm);
    Gathered clouds = cloudDeck(air.direction, shelf.a < 0.02 && top < CloudFloor ? 0 : air.reach, jitter);
    float4 high = behindAir(clouds, air.direction);
    // Who comes up to the clouds leaves the rain below.
    float above = smoothstep(-50, 0, eyeHeight() - heapsAt(cloudPlace(float3(0, 0, 0)).xz).base);
    float4 curtains = rainCurtains(air.direction, air.reach, rain() * (1 - above));

    // Clouds come last, before the curtains or first: that changes the light, never how much comes through.
    float down = smoothstep(0.02, 0, air.direction.y);
    float dark = smoothstep(0.6, 0.2, shelf.a) * smoothstep(800, 400, meanDistance(storm));
    float4 land =
        lerp(behind(low, shelf), behind(shelf, low), down * max(smoothstep(800, 900, eyeHeight()), dark));
    float4 last = behind(behind(land, curtains), high), middle = behind(land, behind(high, curtains));
    float4 first = behind(high, behind(land, curtains));
    float near = max(above, smoothstep(2200, 1000, meanDistance(clouds)));
    float nearest = max(down, smoothstep(-100, 100, meanDistance(storm) - meanDistance(clouds)));
    float4 seen = lerp(last, lerp(middle, first, nearest), near);
    return float4(seen.rgb, seen.a * open);
}
