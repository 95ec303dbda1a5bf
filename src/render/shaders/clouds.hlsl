// Clouds: heaps over a net of points, the body of a storm, and the rain that hangs from both. Their fields
// are in metres: how deep a place lies inside.

static const float CloudFloor = 1430, CloudCeiling = 3300;  // m; all heaps lie between

// What grows around a place.
struct Heaps {
    float radius;  // of the largest, m; their height follows it
    float base;    // height of their undersides, m
    float solid;   // small ones are mere veils
};

// A sine. Cards have one; for processors it is made of parabolas, right to a thousandth.
float2 wave(float2 x) {
    if (!simplePicture) return sin(x);
    float2 turn = x / 6.2831853, part = turn - floor(turn + 0.5), arch = part * (8 - 16 * abs(part));
    return arch * (0.775 + 0.225 * abs(arch));
}

// Wide gaps and crowds wander over the land; the map sets single heaps. Beyond the valley they stand in rows
// along the wind.
Heaps heapsAt(float2 at) {
    const float2 k = at * (6.2831853 / WorldWrap);
    float2 waves = wave(float2(37 * k.x - 2.3, 43 * k.y - 0.8) +
                        float2(1.7, 2.1) * wave(float2(23 * k.y + 0.43, 19 * k.x - 0.37)));
    float3 map = conditions.SampleLevel(repeatS, at / (WeatherGridSide * WeatherGridPitch), 0).rgb;
    float rows =
        smoothstep(7000, 14000, length(at)) * sin(149 * k.y - 62 * k.x + 1.1 * waves.x + 1.5 * waves.y);
    float cover = map.r + 0.25 * (waves.x + waves.y) + 0.24 * rows;
    float tower = smoothstep(0.56, 0.74, map.b);
    Heaps heaps;
    heaps.radius = lerp((520 + 260 * tower) * saturate(cover - 0.33 + 0.1 * afterRain()), 435 + 330 * cover,
                        cloudCover());
    heaps.base = 1775 + 40 * (waves.x - waves.y) + 160 * (map.g - 0.5) - 160 * rain();
    heaps.solid = smoothstep(120, 400, heaps.radius);
    return heaps;
}

// From the nearest point of the net, whose columns lean a little; heaps are of all sizes.
float heapAxis(float3 at) {
    float2 net = vapour.SampleLevel(repeatS, at * float3(1, 0.6, 1) * (64 / WorldWrap), 0).ga;
    return max(596 * (1.16 - net.x) + 800 * (net.y - 0.5), 0);
}

// Above 0 inside. `rise`: metres above the base.
float cloudDepth(Heaps heaps, float axis, float rise) {
    return heaps.radius - length(float2(axis, 0.6 * max(rise, 0)));
}

// Their middle sags; small ones are flat below.
float sag(float body, float radius) { return 100 * saturate(body / max(radius, 400)); }

// They move the surface of a heap, in metres. From high above, all is calmer.
float fromAbove() { return smoothstep(2900, 4200, eyeHeight()); }
// With wisps of their size, from -0.5 to 0.5.
float2 billowsAndWisps(float3 at) {
    return float2(lerp(130, 90, fromAbove()), 1) *
           (vapour.SampleLevel(repeatS, at * (200 / WorldWrap), 0).ga - 0.5);
}
float2 crumbsAndWisps(float3 at) {
    return float2(40, 1) * (vapour.SampleLevel(repeatS, at * (745 / WorldWrap), 0).ga - 0.5);
}
float billows(float3 at) { return billowsAndWisps(at).x; }
float crumbs(float3 at) { return crumbsAndWisps(at).x; }
// The finest are seen close by only.
float lumps(float3 at) { return 16 * (vapour.SampleLevel(repeatS, at * (2650 / WorldWrap), 0).g - 0.5); }
float closeBy(float distance) { return simplePicture ? 0 : smoothstep(3200, 900, distance); }

// They bulge sideways, too: no cloud has an upright wall.
float3 bulging(float3 at, float billow) {
    at.xz -= 110 * wave(at.y / 130 + at.zx * (6.2831853 * 185 / WorldWrap)) - float2(0.5, -0.5) * billow;
    return at;
}
float billowHeight(float rise) { return lerp(0.8, 1.1, smoothstep(0, 280, rise)); }

// How much light a metre of solid cloud holds back.
float solidDensity(float close) { return lerp(0.055, 0.14, close); }

// Soft veils, crisp heaps; close by all are crisper, until one is so near that their edges are vapour.
float cloudDensity(Heaps heaps, float depth, float rise, float close, float near) {
    float inside = saturate(depth / lerp(lerp(170, 70, close), lerp(35, 120, near), heaps.solid));
    return solidDensity(close) * heaps.solid * lerp(inside, inside * inside, near) * smoothstep(0, 45, rise);
}

// Clouds lean with the wind that carries them.
float3 cloudPlace(float3 offset) {
    float3 at = offset + wrappedEye();
    at.xz -= weatherTime() * float2(6, 2.5) + (at.y - 2800) * float2(0.28, 0.12);
    return at;
}

// How closed the clouds are where a way from a point meets them; their edges are `edge` metres wide.
float cloudsAcross(float3 offset, float3 way, float edge) {
    float3 at = cloudPlace(offset + way * ((1850 - offset.y - eyeHeight()) / max(way.y, 0.02)));
    Heaps heaps = heapsAt(at.xz);
    at.y = heaps.base + 120;
    return heaps.solid * smoothstep(0, edge, cloudDepth(heaps, heapAxis(at), 120));
}

float cloudShadow(float3 offset) {
    float3 way = float3(towardsLight().x, max(towardsLight().y, 0.1), towardsLight().z);
    return 1 - 0.75 * cloudsAcross(offset, way, 130) * smoothstep(2450, 1750, offset.y + eyeHeight());
}

// Clouds glow from within where lightning leaves them, and others throw its light on.
float3 flashInClouds(float3 direction) {
    float3 from = float3(strikePlace().x, 2000 - eyeHeight(), strikePlace().z);
    float3 miss = from - max(dot(from, direction), 0) * direction;
    float spread = 1 / (1 + dot(miss, miss) / (1100.0 * 1100));
    return strikeFlash() * spread * (0.3 + 0.7 * spread) * float3(0.75, 0.88, 1.30);
}

// How clouds are lit along one ray.
struct CloudLight {
    float3 sun, deepSun, sky, ground, flash;
    float ahead, around;  // shares of the sun that are thrown on, and to all sides
    float down;           // 1 where one looks down, less in golden light
};

CloudLight cloudLight(float3 direction) {
    float near = saturate((dot(direction, towardsLight()) + 1) / 2);
    CloudLight light;
    light.sun = sunColour();
    // What wandered through is white; a low sun makes them glow.
    light.deepSun =
        (0.3 + 0.25 * goldenLight()) * lerp(light.sun, luminance(light.sun), 0.6 - 0.5 * goldenLight());
    light.sky = (1 - 0.15 * goldenLight()) * ambientLight(float3(0, 1, 0));
    float3 ground = ambientLight(float3(0, -1, 0));
    light.ground = 0.35 * lerp(ground, luminance(ground), 0.6);
    light.flash = flashInClouds(direction);
    light.ahead = 0.22 + 0.9 * pow(near, 24);
    light.around = 0.20 + 0.12 * near;
    light.down = saturate(-4 * direction.y) * (1 - 0.6 * goldenLight());
    return light;
}

// `shade`: how thick the cloud is towards the sun. `above`: metres of it overhead. What bulges out by
// `relief` catches the sun; on top it sees more of the sky, but hanging from the underside less.
float3 glowOfCloud(CloudLight light, float shade, float above, float relief, float rise) {
    float deep = exp(-above / 450), open = deep * deep * deep, top = smoothstep(0, 300, rise);
    float sideways = exp(-0.25 * shade), ahead = sideways * sideways * sideways * sideways;
    relief *= lerp(lerp(1, 1.6, night()), 0.35, fromAbove());  // moonlight is weak
    float facing = max(0.68 + relief / 110, 0.25), free = max(0.76 + relief * lerp(-0.8, 1, top) / 130, 0.25);
    return facing * light.sun * (light.ahead * ahead + light.around * 0.8 * sideways) +
           free * (light.deepSun * light.around * deep / (1 + 0.045 * shade) +
                   light.sky * (0.78 * open + 0.2 * deep) + light.ground) +
           light.flash * (0.1 + deep * deep) * (1 + relief / 200);
}

// Towards the light, clouds are probed so many metres away, each time for so many. The farther a probe, the
// less sharply it sees.
static const float2 LightProbes[2] = {float2(50, 110), float2(240, 390)};

// `ahead`: billows at the first.
float heapsTowardsLight(float3 at, Heaps heaps, float ahead) {
    float thick = 0;
    [unroll] for (int i = 0; i < 2; ++i) {
        float3 probe = at + towardsLight() * LightProbes[i].x;
        float relief = i == 0 ? ahead : 0;
        float rise = probe.y - heaps.base, depth = cloudDepth(heaps, heapAxis(bulging(probe, relief)), rise);
        if (i == 0) {
            depth += billowHeight(rise) * relief;
            rise += 0.7 * relief;
        }
        thick += LightProbes[i].y * saturate(0.4 + depth / LightProbes[i].x) * smoothstep(0, 60, rise);
    }
    // A low sun doesn't reach the undersides through rain.
    return 0.03 * heaps.solid * thick + 5 * rain() * smoothstep(250, 0, at.y - heaps.base);
}

// A way through clear air, towards clouds and back to the surface of what it met.
struct Approach {
    float distance, stride, gap;  // from the eye; of the last step; how far the clouds were before it, m
};
// `outside`: how far they are now, below 0 inside. True while nothing is there to be lit.
bool inClearAir(inout Approach way, float outside, int steps) {
    float close = closeBy(way.distance);
    float least = (lerp(10, 5, close) + 0.005 * way.distance) * (1 + 0.1 * max(steps - 50, 0));
    bool arrived = way.stride <= 0;
    if (outside > (arrived ? 0.5 * least : 0)) {
        way.gap = outside;
        way.stride = max(lerp(0.64, 0.5, close) * outside, least);
        way.distance += way.stride;
        return true;
    }
    float back = arrived ? 0 : way.stride * outside / (way.gap - outside);
    way.stride = 0;
    way.distance += back;
    return -back > 0.15 * least;
}

// What clouds add to the light of a ray.
struct Gathered {
    float3 light;
    float through, distance;  // what comes through; distance, weighed by what doesn't
};
void gather(inout Gathered seen, float3 glow, float thick, float distance) {
    float kept = seen.through * (1 - exp(-thick));
    seen.light += kept * glow;
    seen.distance += kept * distance;
    seen.through -= kept;
}
// Rays end where next to nothing comes through.
static const float Opaque = 0.06;
float meanDistance(Gathered seen) { return seen.distance / max(1 - seen.through, 0.001); }
// Light in rgb, in alpha how much comes through.
float4 behindAir(Gathered seen, float3 direction) {
    float hidden = 1 - seen.through, through = saturate((seen.through - Opaque) / (1 - Opaque));
    if (hidden < 0.001) return float4(0, 0, 0, 1);
    float distance = meanDistance(seen);
    float3 clear = airBetween(direction.y * distance, distance);
    return float4((seen.light / hidden * clear + hazeColour(direction) * (1 - clear)) * (1 - through),
                  through);
}

// Around the eye clouds have holes: whoever flies into one sees shapes go by, and the cabin stays clear.
float wholeAt(float distance, float relief) {
    return saturate((relief + 0.26 * distance - 22) / 24) * smoothstep(8, 120, distance);
}

// Lumps are seen close by only. What they and crumbs add to light and shade: what falls off towards the sun
// is lit.
float addLumps(float3 at, float close, float crumb, inout float relief, inout float depth) {
    if (simplePicture) return 0;
    float lump = close * lumps(at), slope = crumb - crumbs(at + 16 * towardsLight());
    relief += lump;
    depth *= 1 + 0.1 * lump;
    return 2.5 * close * slope + 3 * lump;
}

// Clouds around a place: how deep it lies inside, above 0, and how high above their undersides.
struct CloudSpot {
    float3 at;
    Heaps heaps;
    float axis, billow, crumb, close, depth, rise;
    float body;  // how thick the heap is there: 0 at its rim, m
    float near;  // 0 from 1600 m on, 1 up to 800 m
};

CloudSpot cloudSpot(float3 offset, float distance) {
    CloudSpot spot;
    spot.close = closeBy(distance);
    spot.at = cloudPlace(offset);
    float2 billow = billowsAndWisps(spot.at), crumb = crumbsAndWisps(spot.at);
    spot.billow = billow.x;
    spot.near = smoothstep(1600, 800, distance);
    float3 root = bulging(spot.at, spot.billow);
    // Near the eye long walls bulge once more.
    root.xz -= 44 * spot.near * wave(spot.at.y / 31 + spot.at.zx * (6.2831853 * 1310 / WorldWrap));
    spot.heaps = heapsAt(root.xz);
    spot.axis = heapAxis(root);
    spot.body = spot.heaps.radius - spot.axis;
    spot.heaps.base -= sag(spot.body, spot.heaps.radius);
    // Close by only the smallest are veils.
    spot.heaps.solid = lerp(spot.heaps.solid, smoothstep(160, 300, spot.heaps.radius), spot.close);
    spot.rise = spot.at.y - spot.heaps.base;
    // Rims, undersides and small clouds are frayed.
    float frayed = max(smoothstep(300, 40, spot.body), smoothstep(320, 0, spot.rise));
    float fray = frayed * (380 * billow.y - 35);
    spot.depth = cloudDepth(spot.heaps, spot.axis, spot.rise) + fray;
    spot.body += 1.5 * min(fray, 0);  // light comes through holes
    // Billows and crumbs outside would be loose balls and scraps.
    spot.billow *= smoothstep(-90, 0, spot.depth);
    float bulge = spot.depth + billowHeight(spot.rise) * spot.billow;
    crumb *= saturate(1 + bulge / 100);
    // Far away they are finer than the pixels of small clouds, and would flicker in flight; wisps soon are.
    if (simplePicture) crumb *= float2(1, 0.6) * smoothstep(7000, 2000, distance);
    spot.crumb = crumb.x;
    float relief = spot.billow + spot.crumb;
    spot.depth = bulge + billowHeight(spot.rise) * spot.crumb + lerp(680, 200, spot.near) * frayed * crumb.y;
    spot.rise += lerp(0.7, 0.3, saturate(spot.rise / 200)) * relief;
    return spot;
}

// Adds what a step inside of a cloud shows, and returns its length.
float gatherCloud(inout Gathered seen, CloudLight lamp, CloudSpot spot, float distance) {
    float close = spot.close, relief = spot.billow + spot.crumb;
    float bulge = addLumps(spot.at, close, spot.crumb, relief, spot.depth);
    float whole = wholeAt(distance, relief);
    // Edges as soft as the pixels of small clouds are wide.
    if (simplePicture) whole *= saturate(spot.depth / (0.012 * distance));
    float stride = (lerp(10, 5, close) + 0.004 * distance) * (2 - seen.through) * (2 - whole);
    // Thin ones let the sky through. Steps that followed this would flicker.
    whole *= lerp(1, 0.4 * saturate(spot.depth / 120), smoothstep(200, 40, spot.body));
    float ahead = billows(spot.at + LightProbes[0].x * towardsLight());
    float shade = heapsTowardsLight(spot.at, spot.heaps, ahead), radius = spot.heaps.radius;
    // Seen from above, through a frayed rim, dark undersides would be scraps that hang in the air.
    float hole = lamp.down * smoothstep(300, 0, spot.rise) * smoothstep(100, 600, distance);
    float above = max(1.4 * spot.body + 2.5 * relief - spot.rise, 0) +
                  0.4 * smoothstep(0, 300, spot.rise) * max(1.5 * radius - spot.rise, 0);
    bulge += close * (0.9 * (spot.billow - ahead) + spot.crumb * smoothstep(300, 0, spot.rise));
    gather(seen,
           glowOfCloud(lamp, shade, above * (1 - 0.7 * hole), relief + bulge, max(spot.rise, 300 * hole)),
           whole * cloudDensity(spot.heaps, spot.depth, spot.rise, close, spot.near) * stride, distance);
    return stride;
}

Gathered cloudDeck(float3 direction, float reach, float jitter) {
    float2 walls =
        (float2(CloudFloor, CloudCeiling) - eyeHeight()) / (abs(direction.y) < 1e-4 ? 1e-4 : direction.y);
    float from = max(min(walls.x, walls.y), 0);
    float end = min(min(max(walls.x, walls.y), reach), from + 16000);
    Gathered seen = {float3(0, 0, 0), 1, 0};
    if (end <= from) return seen;

    CloudLight lamp = cloudLight(direction);
    Approach way = {max(from, 16) + (12 + 0.005 * from) * jitter, 0, 0};
    // At each step software drivers compute all that stands in the loop: clear air has one of its own.
    int steps = 0;
    const int most = simplePicture ? 80 : 120;  // too few end in thin clouds: dots remain of those behind
    [loop] while (steps < most && way.distance < end && seen.through > Opaque) {
        CloudSpot spot;
        bool clear = true;
        [loop] while (clear && steps < most && way.distance < end) {
            spot = cloudSpot(direction * way.distance, way.distance);
            clear = inClearAir(way, max(-spot.depth, -spot.rise), steps);
            ++steps;
        }
        if (!clear) way.distance += gatherCloud(seen, lamp, spot, way.distance);
    }
    return seen;
}

// ---- The storm: a dark ledge of cloud with rain under it, over one region while a front is up

static const float3 ShelfLow = float3(-4200, 300, -2300), ShelfHigh = float3(-1600, 1650, 960);

float shelfWeight(float2 at) { return stormFront() * watershed.SampleLevel(repeatS, onLandMap(at), 0).a; }

// Metres inside it, at a height above 900 m: a ledge that leans out over the valley in steps.
float shelfDepth(float weight, float height) {
    float rim = 850 * (weight - 0.18) - 0.3 * height + 45 * sin(0.021 * height);
    float under = height - 110 * (1 - weight) * (1 - weight), top = 0.8 * (230 + 330 * weight - height);
    return min(rim, min(under, top));
}

float shelfTowardsLight(float3 at, float ahead) {
    float thick = 0;
    [unroll] for (int i = 0; i < 2; ++i) {
        float3 probe = at + towardsLight() * LightProbes[i].x;
        float depth = shelfDepth(shelfWeight(probe.xz), probe.y - 900);
        if (i == 0) depth += 1.3 * ahead;
        thick += LightProbes[i].y * saturate(0.4 + depth / LightProbes[i].x);
    }
    return 0.03 * thick;
}

// The rain under it, a metre.
float shelfRain(float3 at, float weight) {
    float3 fall = at + float3(0.25 * at.y, 60 * weatherTime(), 0.1 * at.y);
    float curtain = vapour.SampleLevel(repeatS, fall * float3(1, 0.06, 1) * (260 / WorldWrap), 0).r;
    return 0.0022 * smoothstep(0.1, 0.6, weight) * smoothstep(0.35, 0.7, curtain) *
           smoothstep(300, 700, at.y) * smoothstep(1000, 900, at.y);
}

Gathered stormShelf(float3 direction, float reach, float jitter) {
    Gathered seen = {float3(0, 0, 0), 1, 0};
    if (!isOn(stormFront() * nearOrigin(), direction)) return seen;
    float3 a = (ShelfLow - wrappedEye()) / direction, b = (ShelfHigh - wrappedEye()) / direction;
    float3 nearWalls = min(a, b), farWalls = max(a, b);
    float from = max(max(nearWalls.x, nearWalls.y), max(nearWalls.z, 0));
    float end = min(min(farWalls.x, farWalls.y), min(farWalls.z, reach));
    if (end <= from) return seen;

    CloudLight lamp = cloudLight(direction);
    lamp.ground *= lerp(0.4, 1.5, night());
    float open = 1 - 0.75 * cloudCover();
    lamp.sun *= 0.32 * open;
    lamp.deepSun *= open;
    lamp.sky *= 0.62 * (0.4 + 0.6 * open);
    float3 inRain = lerp(0.36, 0.5, night()) * hazeColour(direction) + 0.3 * lamp.flash;
    Approach way = {from + 60 * jitter, 0, 0};
    int steps = 0;
    const int most = simplePicture ? 48 : 96;  // rays that skim the ledge need many
    [loop] while (steps < most && way.distance < end && seen.through > Opaque) {
        float3 at, root, drift;
        float weight, height, depth, billow, crumb, relief;
        bool clear = true;
        [loop] while (clear && steps < most && way.distance < end) {
            float distance = way.distance;
            at = wrappedEye() + direction * distance, drift = at - weatherTime() * float3(5, 0, 2);
            billow = billows(drift), crumb = crumbs(drift);
            relief = billow + crumb + billows(0.37 * drift);
            // Sides bulge, too, each axis in its own way; far out they would be loose scraps.
            root = at;
            root.xz += float2(billow, relief - billow);
            weight = shelfWeight(root.xz), height = at.y - 900, depth = shelfDepth(weight, height);
            if (depth > -200) depth += 1.3 * relief * smoothstep(0.03, 0.18, weight);
            clear = inClearAir(way, min(-depth, 150), steps);
            if (clear && height < 100)
                gather(seen, inRain, shelfRain(at, weight) * max(min(way.distance, end) - distance, 0),
                       distance);
            ++steps;
        }
        if (clear) break;
        float distance = way.distance, close = closeBy(distance);
        float bulge = addLumps(drift, close, crumb, relief, depth), whole = wholeAt(distance, relief);
        float stride = (lerp(12, 6, close) + 0.004 * distance) * (2 - seen.through) * (2 - whole);
        float ahead = billows(drift + LightProbes[0].x * towardsLight());
        float shade = shelfTowardsLight(root, ahead);
        float above = 1.8 * max(230 + 330 * weight - height + 1.6 * relief, 0) + max(80 - 2 * relief, 0);
        bulge += 0.9 * close * (billow - ahead);
        gather(seen, glowOfCloud(lamp, shade, above, 1.1 * relief + bulge, height),
               whole * solidDensity(close) * saturate(depth / lerp(35, 20, close)) * stride, distance);
        way.distance += stride;
    }
    return seen;
}

// Curtains of rain hang from heavy clouds, in four rows one behind the other.
float4 rainCurtains(float3 direction, float reach, float amount) {
    float4 seen = float4(0, 0, 0, 1);
    if (!isOn(amount, direction)) return seen;
    float3 colour = 0.5 * ambientLight(float3(0, 1, 0)) + 0.25 * hazeColour(direction);
    [loop] for (int i = 0; i < 4; ++i) {
        float distance = 1300 * exp(0.6 * i), free = saturate((reach - distance) / 500);
        if (free <= 0) break;
        float3 at = cloudPlace(direction * distance);
        Heaps heaps = heapsAt(at.xz);
        float3 fall = at + float3(0.58 * at.y, 70 * weatherTime(), 0.24 * at.y);  // the wind leans on it
        float streaks = vapour.SampleLevel(repeatS, fall * float3(1, 0.05, 1) * (230 / WorldWrap), 0).r;
        float dense = amount * free * smoothstep(450, 720, heaps.radius) * smoothstep(0.42, 0.75, streaks) *
                      smoothstep(heaps.base + 80, heaps.base - 200, at.y);
        seen.rgb += seen.a * 0.4 * dense * colour;
        seen.a *= 1 - 0.4 * dense;
    }
    return seen;
}
