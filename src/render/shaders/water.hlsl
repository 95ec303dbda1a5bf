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

// 7.03125: the channel; 7.0625: the fall stream; 7: the river, or a tarn.
Current currentAt(SurfacePoint p, float2 at) {
    Current c;
    c.way = float2(1, 0);
    c.speed = 0;
    if (p.material > 7.05) {
        c.way = normalize(p.normal.xz + 1e-4);
        c.speed = 1.5 + 5 * p.colour.b;
    } else if (p.material > 7.01) {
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

// Light from the picture along a ray, or from the sky where the picture does not show it.
float3 mirroredLight(float3 from, float3 ray, float pixel) {
    float distance = length(from), stride = 0.8 + 0.02 * distance, way = 0, before = 0;
    float2 place = 0;
    bool found = false;
    for (int i = 0; i < 12 && !found; ++i) {
        before = way;
        way += stride;
        stride *= 1.75;
        float4 at = mul(float4(from + ray * way, 1), vp);
        place = pictureAt(at.xy / at.w);
        if (at.w <= 0 || any(place != saturate(place))) break;
        float behind = at.w - volumeLight.SampleLevel(repeatS, place, 0).a;
        found = behind > 0 && behind < 2 * (way - before) + 1;
    }
    float3 sky = skyColour(ray);
    if (!found) return sky;
    for (int j = 0; j < 4; ++j) {
        float middle = (before + way) / 2;
        float4 at = mul(float4(from + ray * middle, 1), vp);
        place = pictureAt(at.xy / at.w);
        if (at.w > volumeLight.SampleLevel(repeatS, place, 0).a)
            way = middle;
        else
            before = middle;
    }
    float3 light = volumeLight.SampleLevel(repeatS, place, 0).rgb;
    float3 clear = airBetween(localEye.y, ray.y * way, way);
    light = light * clear + hazeColour(ray) * (1 - clear);
    float2 edge = abs(place - 0.5) * 2;
    return lerp(light, sky, smoothstep(0.9, 1, max(edge.x, edge.y)));
}

// ---- Surfaces

float4 fallingWater(SurfacePoint p) { return float4(0.7, 0.72, 0.75, 0.75); }

float4 riverSurface(SurfacePoint p) : SV_TARGET0 {
    if (p.material > 7.2) return fallingWater(p);
    float distance = length(p.offset), pixel = pixelSize(p.offset);
    float3 view = p.offset / distance, flat = normalize(p.normal);
    float2 at = p.offset.xz + localEye.xz;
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
    float thickness = max(below.a - centre.w, 0) * distance / centre.w;
    float3 clear = exp(-thickness * float3(0.62, 0.27, 0.33) * (1 + 2.5 * watch.w));
    float open = sunlight(p.offset, flat, p.position.xy);
    float3 sun = sunColour() * open, sky = ambientLight(float3(0, 1, 0));
    float3 depths = lerp(float3(0.012, 0.034, 0.027), float3(0.05, 0.042, 0.028), watch.w * 0.7) *
                    (sun * daylight.y + sky);
    float3 body = below.rgb * clear + depths * (1 - clear);

    float3 calm = normalize(lerp(flat, normal, lerp(0.55, 0.16, saturate(distance / 400))));
    float3 ray = reflect(view, calm);
    ray.y = max(ray.y, 0.01);
    float fresnel = min(0.02 + 0.98 * pow(1 - saturate(dot(calm, -view)), 5), 0.8);
    float3 light = lerp(body, pastHall(mirroredLight(p.offset, normalize(ray), pixel), p.offset, normalize(ray)), fresnel);

    float glint =
        pow(saturate(dot(reflect(view, normal), daylight.xyz)), lerp(420, 120, saturate(distance / 600)));
    light += sun * glint * 5 * fresnel;

    float lace =
        vapour.SampleLevel(repeatS, float3(current.place * float2(0.5, 1) / 11, eyeTime.w * 0.01), 0).g;
    float foam = smoothstep(0.5, 0.74, lace + 0.3 * p.colour.b) * p.colour.b;
    float3 white = 0.7 * (sun * (0.16 + 0.42 * saturate(dot(normal, daylight.xyz))) + sky);
    return float4(lerp(light, white, foam), 1);
}
