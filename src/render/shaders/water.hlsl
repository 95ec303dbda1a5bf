// The river, its falls and every other water.

// ---- What the water mirrors: the lit picture, and in alpha the distance in metres.

float4 gather(ScreenPoint p, int scale) {
    int2 texel = int2(p.position.xy) * scale;
    float depth = frontZ.Load(int3(texel, 0)).r;
    return float4(sceneLight.Load(int3(texel, 0)).rgb, depth > 0 ? viewDepth(depth) : 30000);
}
float4 gatherExact(ScreenPoint p) : SV_TARGET0 { return gather(p, 1); }
float4 gatherBanks(ScreenPoint p) : SV_TARGET0 { return gather(p, 2); }

// ---- Waves

// Water that moves: `place` rides with it, so that what is painted there flows.
struct Current {
    float2 place;  // metres along and across; along is drawn out where the water runs faster
    float2 way;    // downstream
    float speed;   // m/s
};

float4 riverRow(float x, int row) {
    return riverChart.SampleLevel(repeatS, float2((x * 2 + 0.5) / 8192, (row + 0.5) / 5), 0);
}

// 7 is the river, or a tarn.
bool isChannel(SurfacePoint p) { return p.material > 7.01 && p.material < 7.05; }  // 7.03125
bool isStream(SurfacePoint p) { return p.material > 7.05; }                        // 7.0625, to the falls

Current currentAt(SurfacePoint p, float2 at) {
    Current c;
    c.way = float2(1, 0);
    c.speed = 0;
    if (isStream(p)) {
        c.way = normalize(p.normal.xz + 1e-4);
        c.speed = 1.5 + 5 * p.colour.b;
    } else if (isChannel(p)) {
        float angle = (p.colour.a - 0.25) * 3.14159265;
        c.way = float2(cos(angle), sin(angle));
        c.speed = 2;
    } else if (localEye.w > 0 && at.x > 8 && at.x < 3440 && abs(at.y + 1400) < 600) {
        float4 path = riverRow(at.x, 2);
        c.way = path.xy;
        c.speed = 1.33 + 3.67 * p.colour.b;
        c.place = float2((path.w - eyeTime.w) * 1.5, (at.y - riverRow(at.x, 0).x) * path.x);
        return c;
    }
    c.place = float2(dot(at, c.way) - c.speed * eyeTime.w, dot(at, float2(-c.way.y, c.way.x)));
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
    float way = (CloudBase + 150 - from.y - localEye.y) / max(ray.y, 0.02);
    if (way <= 0) return sky;
    float3 at = cloudPlace(from + ray * way);
    float shape = smoothstep(0, 0.1, cloudHeap(at, 0.15, cloudGrowth(at.xz)));
    float3 cloud = 0.25 * sunColour() + 0.5 * ambientLight(float3(0, 1, 0));
    return lerp(sky, cloud, shape * airBetween(localEye.y, at.y, way).g);
}

// The light of a thing that the picture shows, `way` metres along a ray.
float3 mirroredThing(float3 light, float3 ray, float way) {
    float3 clear = airBetween(localEye.y, ray.y * way, way);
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

// Light from the picture along a ray, or from the sky where nothing stands in its way.
float3 mirroredLight(float3 from, float3 ray) {
    float stride = 0.8 + 0.02 * length(from), way = 0, before = 0;
    float2 place = 0;
    bool found = false;
    for (int i = 0; i < 12 && !found && place.y >= 0; ++i) {  // a ray that leaves the top does not come back
        before = way;
        way += stride;
        stride *= 1.75;
        float4 at = mul(float4(from + ray * way, 1), vp);
        place = at.w > 0 ? pictureAt(at.xy / at.w) : float2(place.x, -1);
        if (abs(place.x - 0.5) > 1.4) break;
        float depth = volumeLight.SampleLevel(repeatS, insidePicture(place), 0).a, behind = at.w - depth;
        found = behind > 0 && behind < 2 * (way - before) + 1;
    }
    for (int j = 0; j < 4 && found; ++j) {
        float middle = (before + way) / 2;
        float4 at = mul(float4(from + ray * middle, 1), vp);
        place = pictureAt(at.xy / at.w);
        if (at.w > volumeLight.SampleLevel(repeatS, insidePicture(place), 0).a)
            way = middle;
        else
            before = middle;
    }
    float inside = smoothstep(0, 0.12, place.y);
    float3 sky = 0;
    if (!found || inside < 1) sky = mirroredSky(from, ray);
    float3 light = sky;
    if (found) light = mirroredThing(volumeLight.SampleLevel(repeatS, insidePicture(place), 0).rgb, ray, way);
    if (inside < 1) light = lerp(mirroredAbove(place.x, ray, sky), light, inside);
    return light;
}

// ---- White water

float3 foamLight(float3 sun, float3 sky, float3 normal) {
    return 0.7 * (sun * (0.16 + 0.42 * saturate(dot(normal, daylight.xyz))) + sky);
}

// How white a current is, from its steepness: foam drawn out along it, finer threads where they can be seen.
float rapids(Current current, float steepness, float pixel) {
    if (steepness <= 0) return 0;
    float2 at = current.place * float2(0.6, 1);
    const float periods[4] = {21, 7, 2.3, 0.8}, shares[4] = {0.5, 0.7, 0.6, 0.5};
    float lace = 0.5;
    [unroll] for (int i = 0; i < 4; ++i) {
        lace += shares[i] * drawable(periods[i], pixel) * (noiseAt(at / periods[i] + 0.6 * lace) - 0.5);
    }
    return smoothstep(0, 0.7, lace + steepness - 1) * smoothstep(0, 0.2, steepness);
}

// Falling water tears into threads. They keep to their drops: `time` is the share of the fall that is past.
float fallingThreads(float across, float time, float pixel) {
    float down = time - eyeTime.w / 7.5;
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
    float life = frac(eyeTime.w / 1.8 + p.colour.r);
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

float4 riverSurface(SurfacePoint p) : SV_TARGET0 {
    if (p.material > 7.9) return thrownFoam(p);
    if (p.material > 7.2) return fallingStrand(p);
    float distance = length(p.offset), pixel = pixelSize(p.offset);
    float3 view = p.offset / distance, flat = normalize(p.normal);
    float2 at = p.offset.xz + localEye.xz;
    if (isChannel(p)) {  // its colour holds other things, and it has no falls
        p.colour.gb = float2(0, smoothstep(0.12, 0.61, length(flat.xz) / flat.y));
    }
    Current current = currentAt(p, at);

    float grazing = max(dot(flat, -view), 0.02);
    float footprint = pixel / sqrt(grazing);
    float2 wave = waveSlope(current.place, 13, 0, footprint) +
                  0.6 * waveSlope(current.place.yx + 3, 5.2, 1, footprint) +
                  0.5 * waveSlope(at + eyeTime.w * 0.4, 61, 1, footprint);
    wave = wave.x * current.way + wave.y * float2(-current.way.y, current.way.x);
    float rough = 0.10 + 0.4 * p.colour.b;
    float3 normal = normalize(flat + float3(-wave.x, 0, -wave.y) * rough);

    // Into the water: what lies below, tinted by the way there and back.
    float4 centre = mul(float4(p.offset, 1), vp);
    float2 here = pictureAt(centre.xy / centre.w);
    float2 bent = here + wave * rough * 0.05 * saturate(8 / distance);
    float4 below = volumeLight.SampleLevel(repeatS, bent, 0);
    if (below.a < centre.w) below = volumeLight.SampleLevel(repeatS, here, 0);
    float open = sunlight(p.offset, flat, p.position.xy);
    float3 sun = sunColour() * open, sky = ambientLight(float3(0, 1, 0));
    // Far away nothing was gathered: the bed is wet rock, 5 m down.
    if (below.a <= 0) below = float4(float3(0.09, 0.08, 0.065) * (sun * daylight.y + sky), centre.w + 5);
    float thickness = max(below.a - centre.w, 0) * distance / centre.w;
    float3 clear = exp(-thickness * float3(0.62, 0.27, 0.33) * (1 + 2.5 * watch.w));
    float3 depths = lerp(float3(0.012, 0.034, 0.027), float3(0.05, 0.042, 0.028), watch.w * 0.7) *
                    (sun * daylight.y + sky);
    float3 body = below.rgb * clear + depths * (1 - clear);

    float3 calm = normalize(lerp(flat, normal, lerp(0.55, 0.16, saturate(distance / 400))));
    float3 ray = reflect(view, calm);
    ray = normalize(float3(ray.x, max(ray.y, 0.01), ray.z));
    float fresnel = min(0.02 + 0.98 * pow(1 - saturate(dot(calm, -view)), 5), 0.8);
    float3 light = lerp(body, pastHall(mirroredLight(p.offset, ray), p.offset, ray), fresnel);

    float glint =
        pow(saturate(dot(reflect(view, normal), daylight.xyz)), lerp(420, 120, saturate(distance / 600)));
    light += sun * glint * 3 * fresnel;

    float3 white = foamLight(sun, sky, normal);
    light = lerp(light, white, rapids(current, p.colour.b, pixel));
    if (p.colour.g <= 0) return float4(light, 1);

    // Over the edge: threads before wet rock.
    float2 fall = isStream(p) ? float2(752, 256) : float2(640, 280);  // height of its lip, metres down
    float past = sqrt(saturate((fall.x - p.offset.y - localEye.y) / fall.y));
    float threads = fallingThreads(isStream(p) ? at.x : at.y, past, pixel);
    float veil = lerp(0.35, 1, smoothstep(0.3, 0.75, threads)) * smoothstep(1, 0.8, p.colour.r);
    return float4(lerp(light, lerp(below.rgb, white, veil), p.colour.g), 1);
}
