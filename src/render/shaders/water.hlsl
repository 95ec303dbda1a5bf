// The river, its falls and every other water.

// ---- What the water mirrors: the lit picture, and in alpha the distance in metres.

float4 gather(ScreenPoint p, int scale) {
    int2 texel = int2(p.position.xy) * scale;
    float depth = frontZ.Load(int3(texel, 0)).r;
    return float4(sceneLight.Load(int3(texel, 0)).rgb, depth > 0 ? viewDepth(depth) : 30000);
}
float4 gatherExact(ScreenPoint p) : SV_TARGET0 { return gather(p, 1); }
float4 gatherBanks(ScreenPoint p) : SV_TARGET0 { return gather(p, SmallClouds); }

// ---- Waves

// Water that runs. What drifts with it keeps one speed everywhere: patterns of different speeds would shear
// more with every minute.
struct Current {
    float2 place;  // metres along and across
    float2 way;    // downstream
    bool runs;
};

bool isChannel(SurfacePoint p) { return isAmong(p.material, ChannelWater, ChannelWater); }
bool isStream(SurfacePoint p) { return !upTo(p.material, ChannelWater); }  // to the falls

Current currentAt(SurfacePoint p, float2 at) {
    Current c = {at, float2(1, 0), true};
    if (isStream(p)) {
        c.place = float2(-at.y, at.x);
        c.way = float2(0, -1);
    } else if (isChannel(p)) {  // its stations are lines of one x + z
        float station = at.x + at.y + 6618, angle = (p.colour.a - 0.25) * 3.14159265;
        float4 course = riverRow(0.75 * (station + 1254), 4);
        c.place = 0.71 * float2(station, 2 * (at.y - course.y));
        c.way = float2(cos(angle), sin(angle));
    } else if (nearOrigin() > 0 && at.x > 8 && at.x < 3440 && abs(at.y + 1400) < 600) {
        float4 path = riverRow(at.x, 2);
        c.place = float2(riverRow(at.x, 1).x, (at.y - riverRow(at.x, 0).x) * path.x);
        c.way = path.xy;
    } else {
        c.runs = false;
    }
    return c;
}

float2 waveSlope(float2 place, float period, int grid, float pixel) {
    float4 slopes = waveSlopes.SampleLevel(repeatS, place / period, log2(max(256 * pixel / period, 1)));
    return grid == 0 ? slopes.xy : slopes.zw;
}

// ---- Reflections

// Left and right of the picture, its mirror image goes on: what stands there is like its neighbours.
float2 insidePicture(float2 place) { return clamp(float2(1 - abs(1 - abs(place.x)), place.y), 0.002, 0.998); }

// The sky with its clouds, as water shows it.
float3 mirroredSky(float3 from, float3 ray) {
    float3 sky = skyColour(ray);
    float way = (1850 - from.y - eyeHeight()) / max(ray.y, 0.02);
    if (way <= 0) return sky;
    float3 cloud = 0.25 * sunColour() + 0.5 * ambientLight(float3(0, 1, 0));
    return lerp(sky, cloud, cloudsAcross(from, ray) * airBetween(ray.y * way, way).g);
}

// The light of a thing that the picture shows, `way` metres along a ray.
float3 mirroredThing(float3 light, float3 ray, float way) {
    float3 clear = airBetween(ray.y * way, way);
    return light * clear + hazeColour(ray) * (1 - clear);
}

// What lies above the picture is like its uppermost rows, and higher up there is only sky.
float3 mirroredAbove(float column, float3 ray, float3 sky) {
    float4 end = mul(float4(ray, 0), vp);
    float near = end.w > 0 ? smoothstep(-0.4, 0, pictureAt(end.xy / end.w).y) : 0;
    if (near <= 0) return sky;
    float3 light = 0;
    for (int i = 0; i < 5; ++i) {
        float4 shown = volumeLight.SampleLevel(repeatS, insidePicture(float2(column, 0.01 + 0.03 * i)), 0);
        bool land = shown.a > 0 && shown.a < 20000;
        light += land ? mirroredThing(shown.rgb, ray, shown.a) : sky;
    }
    return lerp(sky, light / 5, near);
}

// Where a ray meets what the picture shows.
struct Meeting {
    float2 place;
    float way;  // m
    bool found;
    float2 covered;  // the first place where something stands before the water, else 0
};

// The picture is read `aside` of the ray.
Meeting meetPicture(float3 from, float3 ray, float water, float aside) {
    float stride = 0.8 + 0.02 * length(from), before = 0;
    Meeting m = {float2(0, 0), 0, false, float2(0, 0)};
    for (int i = 0; i < 12 && !m.found && m.place.y >= 0; ++i) {  // one that leaves the top won't come back
        before = m.way;
        m.way += stride;
        stride *= 1.75;
        float4 at = mul(float4(from + ray * m.way, 1), vp);
        m.place = at.w > 0 ? pictureAt(at.xy / at.w) + float2(aside, 0) : float2(m.place.x, -1);
        if (abs(m.place.x - 0.5) > 1.4) break;
        float depth = volumeLight.SampleLevel(repeatS, insidePicture(m.place), 0).a, behind = at.w - depth;
        bool passes = behind > 0 && depth <= water;
        if (passes && m.covered.y == 0) m.covered = m.place;
        m.found = behind > 0 && behind < 2 * (m.way - before) + 1 && !passes;
    }
    for (int j = 0; j < 4 && m.found; ++j) {
        float middle = (before + m.way) / 2;
        float4 at = mul(float4(from + ray * middle, 1), vp);
        m.place = pictureAt(at.xy / at.w) + float2(aside, 0);
        if (at.w > volumeLight.SampleLevel(repeatS, insidePicture(m.place), 0).a)
            m.way = middle;
        else
            before = middle;
    }
    return m;
}

// How far beside a place the picture shows what lies behind the water, as a share of its width.
float pastWhatCovers(float2 place, float water) {
    float aside = 0.01;
    for (int i = 0; i < 12; ++i) {
        if (volumeLight.SampleLevel(repeatS, insidePicture(place + float2(aside, 0)), 0).a > water) break;
        aside *= aside > 0 ? -1 : -1.6;
    }
    return 1.3 * aside;
}

// Light from the picture along a ray, or from the sky where nothing stands in its way.
float3 mirroredLight(float3 from, float3 ray, float3 sky) {
    float water = mul(float4(from, 1), vp).w;
    Meeting m = meetPicture(from, ray, water, 0);
    // A trunk close by hides the bank: beside it stands more of the same.
    float aside = 0;
    [loop] for (int i = 0; i < 4 && !m.found && m.covered.y > 0; ++i) {
        aside += pastWhatCovers(m.covered, water);
        m = meetPicture(from, ray, water, aside);
    }
    float inside = smoothstep(0, 0.12, m.place.y);
    float3 light = sky;
    if (m.found)
        light = mirroredThing(volumeLight.SampleLevel(repeatS, insidePicture(m.place), 0).rgb, ray, m.way);
    if (inside < 1) light = lerp(mirroredAbove(m.place.x, ray, sky), light, inside);
    return light;
}

// ---- White water

float3 foamLight(float3 sun, float3 sky, float3 normal) {
    return 0.7 * (sun * (0.16 + 0.42 * saturate(dot(normal, towardsLight()))) + sky);
}

// A net of thin threads, as foam lies on water: 1 on a thread.
float foamNet(float2 at, float pixel) {
    const float periods[4] = {2.9, 1.1, 0.4, 0.15}, shares[4] = {0.40, 0.30, 0.18, 0.12};
    float net = 0;
    [unroll] for (int i = 0; i < 4; ++i) {
        float thread = 1 - abs(2 * noiseAt(at / periods[i] + 0.7 * net + 31 * i) - 1);
        net += shares[i] * lerp(0.66, thread, drawable(periods[i], pixel));
    }
    return net;
}

// What foam covers of a steep current, and the milky water between.
struct Foam {
    float white, milk;
};

// Waves stand over the bed and break; behind them the foam drifts away. Much stays dark.
Foam rapids(Current current, float steepness, float pixel) {
    float2 at = current.place;
    float fine = drawable(2.9, pixel);  // too far for threads: shades of grey
    float wave = noiseAt(at / float2(3, 5) + 0.15 * sin(1.7 * weatherTime() + at.y));
    float reach = noiseAt(at / float2(17, 9) + 40);
    float breaking = 0.85 * steepness + 1.1 * (wave - 0.5) * fine + lerp(0.5, 1.6, fine) * (reach - 0.5);
    float net = foamNet(at - float2(4 * weatherTime(), 0), pixel);
    float blur = 0.25 * (1 - fine);
    float seen = smoothstep(0, 0.15, steepness), limit = lerp(0.98, 0.62, saturate(breaking));
    Foam foam = {seen * smoothstep(limit - 0.02 - blur, limit + 0.12 + blur, net),
                 seen * smoothstep(0.2, 1.1, breaking) * smoothstep(0.4, 0.8, net)};
    return foam;
}

// A broken line of foam lies where the water is 5 to 15 cm deep, and moves with small waves.
float shoreFoam(float2 at, float depth, float pixel) {
    float lap = depth + 0.035 * sin(1.1 * weatherTime() + 7 * noiseAt(at / 3.7));
    float along = smoothstep(0.05, 0.08, lap) * smoothstep(0.15, 0.08, lap);
    if (along <= 0) return 0;
    float limit = lerp(0.95, 0.64, along * smoothstep(0.2, 0.6, noiseAt(at / 1.9 + 0.05 * weatherTime())));
    return along * smoothstep(limit, limit + 0.12, foamNet(at * 2, pixel * 2));
}

// Falling water tears into threads. They keep to their drops: `time` is the share of the fall that is past.
float fallingThreads(float across, float time, float pixel) {
    float down = time - weatherTime() / 7.5;
    float broad = noiseAt(float2(across / 1.9, down * 17)), thin = noiseAt(float2(across / 0.6, down * 43));
    return 0.5 + 0.6 * (broad - 0.5) + 0.6 * drawable(0.6, pixel) * (thin - 0.5);
}

// A strand in front of the fall. Red: across it; green: its own number; blue: time.
float4 fallingStrand(SurfacePoint p) {
    float3 normal = normalize(p.normal);
    float3 sun = sunColour() * sunlight(p.offset, normal, p.position.xy);
    float edge = 2 * p.colour.r - 1;
    float threads = fallingThreads(p.colour.r * 3 + 57 * p.colour.g, p.colour.b, pixelSize(p.offset));
    float alpha = (1 - edge * edge) * smoothstep(0.2, 0.7, threads) * smoothstep(0, 0.1, p.colour.b);
    return float4(foamLight(sun, ambientLight(float3(0, 1, 0)), normal), 0.8 * alpha);
}

// Foam thrown up at the foot: it rises, opens and fades. Four corners start at one place.
SurfacePoint foamPoint(SurfacePoint p, float3 drift) {
    float life = frac(weatherTime() / 1.8 + p.colour.r);
    float2 corner = 2 * p.colour.gb - 1;
    float size = lerp(1.2, 5.8, life);
    p.offset +=
        drift * life * (1.6 - life) + size * (corner.x * normalize(side.xyz) + corner.y * normalize(top.xyz));
    p.position = mul(float4(p.offset, 1), vp);
    p.normal = float3(corner, life);
    return p;
}

float4 thrownFoam(SurfacePoint p) {
    float life = p.normal.z, round = saturate(1 - dot(p.normal.xy, p.normal.xy));
    float3 sun = sunColour() * cloudShadow(p.offset) * farShade(p.offset, float3(0, 1, 0));
    float3 light = foamLight(sun, ambientLight(float3(0, 1, 0)), float3(0, 1, 0));
    return float4(light, min(2.5 * p.colour.a, 1) * round * round * 2.4 * life * (1 - life));
}

// ---- Surfaces

// A point of the surface.
struct WaterPoint {
    float3 offset, view;  // from the eye; its direction
    float3 flat, normal;  // without waves; with them
    float distance, pixel, grazing;
    float2 at, wave;
    float rough;
    Current current;
    float3 sun, sky;  // light on it
};

WaterPoint waterPoint(SurfacePoint p) {
    WaterPoint w;
    w.offset = p.offset;
    w.distance = length(p.offset);
    w.pixel = pixelSize(p.offset);
    w.view = p.offset / w.distance;
    w.flat = normalize(p.normal);
    w.grazing = max(dot(w.flat, -w.view), 0.02);
    w.at = p.offset.xz + wrappedEye().xz;
    w.current = currentAt(p, w.at);

    float footprint = w.pixel / sqrt(w.grazing);
    float2 drift = float2(w.current.runs ? 1.5 * weatherTime() : 0, 0), riding = w.current.place - drift;
    float2 wave = waveSlope(riding, 13, 0, footprint) + 0.6 * waveSlope(riding.yx + 3, 5.2, 1, footprint) +
                  0.5 * waveSlope(w.at + weatherTime() * 0.4, 61, 1, footprint);
    w.wave = wave.x * w.current.way + wave.y * float2(-w.current.way.y, w.current.way.x);
    w.rough = 0.10 + 0.4 * p.colour.b;
    w.normal = normalize(w.flat + float3(-w.wave.x, 0, -w.wave.y) * w.rough);

    w.sun = sunColour() * sunlight(p.offset, w.flat, p.position.xy);
    w.sky = ambientLight(float3(0, 1, 0));
    return w;
}

// What lies below.
struct Bed {
    float3 light;
    float depth;     // m
    float gathered;  // 0 far away, where nothing is gathered: the bed is wet rock, 5 m down
    float3 body;     // its light as it comes out of the water, tinted by the way there and back
};

Bed bedBelow(WaterPoint w) {
    float4 centre = mul(float4(w.offset, 1), vp);
    float2 here = pictureAt(centre.xy / centre.w);
    float2 bent = clamp(here + w.wave * w.rough * 0.05 * saturate(8 / w.distance), 0.002, 0.998);
    float4 below = volumeLight.SampleLevel(repeatS, bent, 0);
    if (below.a < centre.w) below = volumeLight.SampleLevel(repeatS, here, 0);
    Bed bed;
    bed.gathered = below.a > 0 ? model[3].w : 0;
    float3 daylight = w.sun * towardsLight().y + w.sky;
    below = lerp(float4(float3(0.09, 0.08, 0.065) * daylight, centre.w + 5), below, bed.gathered);
    float thickness = max(below.a - centre.w, 0) * w.distance / centre.w;
    bed.depth = -w.view.y * thickness;
    bed.light = below.rgb * lerp(float3(1.12, 0.98, 0.74), 1, saturate(bed.depth / 1.5));  // golden shallows

    float3 clear = exp(-thickness * float3(0.62, 0.27, 0.33) * (1 + 2.5 * rain()));
    float3 depths = lerp(float3(0.012, 0.034, 0.027), float3(0.05, 0.042, 0.028), rain() * 0.7) * daylight;
    bed.body = bed.light * clear + depths * (1 - clear);
    return bed;
}

// The surface between its bed and what it mirrors.
float3 mirroringWater(WaterPoint w, Bed bed) {
    float3 calm = normalize(lerp(w.flat, w.normal, lerp(0.55, 0.16, saturate(w.distance / 400))));
    float3 ray = reflect(w.view, calm);
    // Ripples too fine to draw tilt the mirror a little.
    ray = normalize(float3(ray.x, max(ray.y, 0.01) + 0.05 * saturate(w.distance / 150 - 1), ray.z));
    float fresnel = min(0.02 + 0.98 * pow(1 - saturate(dot(calm, -w.view)), 5), 0.8);
    // Far away only hillsides and sky are mirrored.
    float3 hills = float3(0.085, 0.100, 0.055) * (0.5 * w.sun + w.sky);
    float3 above = mirroredSky(w.offset, ray), mirrored = lerp(hills, above, smoothstep(0.05, 0.7, ray.y));
    if (bed.gathered > 0) mirrored = lerp(mirrored, mirroredLight(w.offset, ray, above), bed.gathered);
    float3 light = lerp(bed.body, pastHall(mirrored, w.offset, ray), fresnel);

    float glint = pow(saturate(dot(reflect(w.view, w.normal), towardsLight())),
                      lerp(420, 120, saturate(w.distance / 600)));
    return light + w.sun * glint * 3 * fresnel;
}

float3 underFoam(float3 light, float3 white, WaterPoint w, Bed bed, float steepness) {
    Foam foam = {0, 0};
    if (steepness > 0) foam = rapids(w.current, steepness, w.pixel);
    light = lerp(light, white * float3(0.30, 0.44, 0.40), 0.6 * foam.milk);
    // At grazing angles the shore's would be a white line on the horizon.
    float shore = bed.depth < 0.2 ? bed.gathered * smoothstep(0.04, 0.16, w.grazing) : 0;
    if (shore > 0) shore *= shoreFoam(w.at, bed.depth, w.pixel);
    return lerp(light, white, max(foam.white, 0.85 * shore));
}

// Over the edge: threads before wet rock.
float3 fallingWater(SurfacePoint p, WaterPoint w, float3 white, float3 rock) {
    float2 fall = isStream(p) ? float2(752, 256) : float2(640, 280);  // height of its lip, metres down
    float past = sqrt(saturate((fall.x - p.offset.y - eyeHeight()) / fall.y));
    // It ends in the foam, in strands: the water below would cast a line of shade on it.
    float across = isStream(p) ? w.at.x : w.at.y;
    if (past > lerp(0.993, 0.998, noiseAt(float2(1.3 * across, 2 * weatherTime())))) discard;
    float threads = fallingThreads(across, past, w.pixel);
    return lerp(rock, white, lerp(0.35, 1, smoothstep(0.3, 0.75, threads)) * smoothstep(1, 0.8, p.colour.r));
}

float4 riverSurface(SurfacePoint p) : SV_TARGET0 {
    if (beyondLand(p.offset, p.position.xy)) discard;
    if (!upTo(p.material, FallingWater)) return thrownFoam(p);
    if (!upTo(p.material, StreamWater)) return fallingStrand(p);
    if (isChannel(p)) {  // its colour holds other things, and it has no falls
        float3 flat = normalize(p.normal);
        p.colour.gb = float2(0, smoothstep(0.12, 0.61, length(flat.xz) / flat.y));
    }
    // Nobody dives: only falls are seen from behind, and at their lip the river's end would hang in the air.
    float share = p.colour.g;  // of falling water
    if (dot(normalize(p.normal), normalize(p.offset)) > 0.03 && share < 0.6) discard;

    WaterPoint w = waterPoint(p);
    Bed bed = bedBelow(w);
    float3 white = foamLight(w.sun, w.sky, w.normal);
    float3 light = underFoam(mirroringWater(w, bed), white, w, bed, p.colour.b);
    if (share > 0) light = lerp(light, fallingWater(p, w, white, bed.light), share);
    return float4(light, 1);
}
