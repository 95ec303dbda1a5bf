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

// Light from the picture along a ray, or from the sky where nothing stands in its way.
float3 mirroredLight(float3 from, float3 ray, float3 sky) {
    float water = mul(float4(from, 1), vp).w;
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
        found = behind > 0 && behind < 2 * (way - before) + 1 && depth > water;  // nothing before the water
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
    float3 light = sky;
    if (found) light = mirroredThing(volumeLight.SampleLevel(repeatS, insidePicture(place), 0).rgb, ray, way);
    if (inside < 1) light = lerp(mirroredAbove(place.x, ray, sky), light, inside);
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

float4 riverSurface(SurfacePoint p) : SV_TARGET0 {
    if (beyondLand(p.offset, p.position.xy)) discard;
    if (!upTo(p.material, FallingWater)) return thrownFoam(p);
    if (!upTo(p.material, StreamWater)) return fallingStrand(p);
    float distance = length(p.offset), pixel = pixelSize(p.offset);
    float3 view = p.offset / distance, flat = normalize(p.normal);
    float2 at = p.offset.xz + wrappedEye().xz;
    if (isChannel(p)) {  // its colour holds other things, and it has no falls
        p.colour.gb = float2(0, smoothstep(0.12, 0.61, length(flat.xz) / flat.y));
    }
    // Nobody dives: only falls are seen from behind, and at their lip the river's end would hang in the air.
    if (dot(flat, view) > 0.03 && p.colour.g < 0.6) discard;
    Current current = currentAt(p, at);

    float grazing = max(dot(flat, -view), 0.02);
    float footprint = pixel / sqrt(grazing);
    float2 drift = float2(current.runs ? 1.5 * weatherTime() : 0, 0), riding = current.place - drift;
    float2 wave = waveSlope(riding, 13, 0, footprint) + 0.6 * waveSlope(riding.yx + 3, 5.2, 1, footprint) +
                  0.5 * waveSlope(at + weatherTime() * 0.4, 61, 1, footprint);
    wave = wave.x * current.way + wave.y * float2(-current.way.y, current.way.x);
    float rough = 0.10 + 0.4 * p.colour.b;
    float3 normal = normalize(flat + float3(-wave.x, 0, -wave.y) * rough);

    // Into the water: what lies below, tinted by the way there and back.
    float4 centre = mul(float4(p.offset, 1), vp);
    float2 here = pictureAt(centre.xy / centre.w);
    float2 bent = clamp(here + wave * rough * 0.05 * saturate(8 / distance), 0.002, 0.998);
    float4 below = volumeLight.SampleLevel(repeatS, bent, 0);
    if (below.a < centre.w) below = volumeLight.SampleLevel(repeatS, here, 0);
    float open = sunlight(p.offset, flat, p.position.xy);
    float3 sun = sunColour() * open, sky = ambientLight(float3(0, 1, 0));
    // Far away nothing is gathered: the bed is wet rock, 5 m down.
    float gathered = below.a > 0 ? model[3].w : 0;
    below = lerp(float4(float3(0.09, 0.08, 0.065) * (sun * towardsLight().y + sky), centre.w + 5), below,
                 gathered);
    float thickness = max(below.a - centre.w, 0) * distance / centre.w, depth = -view.y * thickness;
    below.rgb *= lerp(float3(1.12, 0.98, 0.74), 1, saturate(depth / 1.5));  // shallows are golden
    float3 clear = exp(-thickness * float3(0.62, 0.27, 0.33) * (1 + 2.5 * rain()));
    float3 depths = lerp(float3(0.012, 0.034, 0.027), float3(0.05, 0.042, 0.028), rain() * 0.7) *
                    (sun * towardsLight().y + sky);
    float3 body = below.rgb * clear + depths * (1 - clear);

    float3 calm = normalize(lerp(flat, normal, lerp(0.55, 0.16, saturate(distance / 400))));
    float3 ray = reflect(view, calm);
    // Ripples too fine to draw tilt the mirror a little.
    ray = normalize(float3(ray.x, max(ray.y, 0.01) + 0.05 * saturate(distance / 150 - 1), ray.z));
    float fresnel = min(0.02 + 0.98 * pow(1 - saturate(dot(calm, -view)), 5), 0.8);
    // Far away only hillsides and sky are mirrored.
    float3 hills = float3(0.085, 0.100, 0.055) * (0.5 * sun + sky);
    float3 above = mirroredSky(p.offset, ray), mirrored = lerp(hills, above, smoothstep(0.05, 0.7, ray.y));
    WHERE(gathered > 0) { mirrored = lerp(mirrored, mirroredLight(p.offset, ray, above), gathered); }
    float3 light = lerp(body, pastHall(mirrored, p.offset, ray), fresnel);

    float glint =
        pow(saturate(dot(reflect(view, normal), towardsLight())), lerp(420, 120, saturate(distance / 600)));
    light += sun * glint * 3 * fresnel;

    float3 white = foamLight(sun, sky, normal);
    Foam foam = {0, 0};
    WHERE(p.colour.b > 0) { foam = rapids(current, p.colour.b, pixel); }
    light = lerp(light, white * float3(0.30, 0.44, 0.40), 0.6 * foam.milk);
    // At grazing angles the shore's would be a white line on the horizon.
    float shore = depth < 0.2 ? gathered * smoothstep(0.04, 0.16, grazing) : 0;
    WHERE(shore > 0) { shore *= shoreFoam(at, depth, pixel); }
    light = lerp(light, white, max(foam.white, 0.85 * shore));
    if (p.colour.g <= 0) return float4(light, 1);

    // Over the edge: threads before wet rock.
    float2 fall = isStream(p) ? float2(752, 256) : float2(640, 280);  // height of its lip, metres down
    float past = sqrt(saturate((fall.x - p.offset.y - eyeHeight()) / fall.y));
    // It ends in the foam, in strands: the water below would cast a line of shade on it.
    float across = isStream(p) ? at.x : at.y;
    if (past > lerp(0.993, 0.998, noiseAt(float2(1.3 * across, 2 * weatherTime())))) discard;
    float threads = fallingThreads(across, past, pixel);
    float veil = lerp(0.35, 1, smoothstep(0.3, 0.75, threads)) * smoothstep(1, 0.8, p.colour.r);
    return float4(lerp(light, lerp(below.rgb, white, veil), p.colour.g), 1);
}
