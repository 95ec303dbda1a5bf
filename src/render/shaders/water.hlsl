// The river, its falls and every other water.

// ---- What the water mirrors: the lit picture, and in alpha the distance in metres.

float4 gather(ScreenPoint p, int scale) {
    int2 texel = int2(p.position.xy) * scale;
    float depth = frontZ.Load(int3(texel, 0)).r;
    // Between pixels, which gives the mean of four: fine stones would sparkle below the water.
    float3 light = sceneLight.SampleLevel(repeatS, (texel + 0.5 * scale) * pixelShare(), 0).rgb;
    return float4(light, depth > 0 ? viewDepth(depth) : 30000);
}
float4 gatherExact(ScreenPoint p) : SV_TARGET0 { return gather(p, 1); }
float4 gatherBanks(ScreenPoint p) : SV_TARGET0 { return gather(p, SmallClouds); }

// ---- Waves

// Water that runs. What drifts with it keeps one speed everywhere: patterns of different speeds would shear
// more with every minute.
struct Current {
    float2 place;  // metres along and across
    float2 way;    // downstream
    float bend;    // -1 at the outer bank of a bend, 1 at the inner one
    float foam;    // drifts down from rapids: as much as water of this `force` has
    bool runs;
};

bool isChannel(SurfacePoint p) { return isAmong(p.material, ChannelWater, ChannelWater); }
bool isStream(SurfacePoint p) { return !upTo(p.material, ChannelWater); }  // to the falls

Current currentAt(SurfacePoint p, float2 at) {
    Current c = {at, float2(1, 0), 0, 0, true};
    if (isStream(p)) {
        c.place = float2(-at.y, at.x);
        c.way = float2(0, -1);
    } else if (isChannel(p)) {  // its stations are lines of one x + z
        float station = at.x + at.y + 6618, angle = (p.colour.a - 0.25) * 3.14159265;
        float4 course = riverRow(0.75 * (station + 1254), 4);
        c.place = 0.71 * float2(station, 2 * (at.y - course.y));
        c.way = float2(cos(angle), sin(angle));
    } else if (nearOrigin() > 0 && at.x > 8 && at.x < 3440 && abs(at.y + 1400) < 600) {
        float4 path = riverRow(at.x, 2), course = riverRow(at.x, 0);
        float4 earlier = riverRow(max(at.x - 60, 0), 0), before = riverRow(max(at.x - 25, 0), 0),
               after = riverRow(at.x + 25, 0);
        float aside = at.y - course.x;
        c.place = float2(riverRow(at.x, 1).x, aside * path.x);
        c.way = path.xy;
        c.bend = clamp(((before.x + after.x) / 2 - course.x) / 4, -1, 1) * clamp(aside / course.w, -1, 1);
        float2 steep = float2(before.y - course.y, earlier.y - before.y) / float2(25, 35);
        steep = smoothstep(0.15, 0.45, steep);
        c.foam = max(0.48 * steep.x, 0.24 * steep.y);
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

float3 rayThrough(float2 place) { return viewRay(float2(2 * place.x - 1, 1 - 2 * place.y)); }

// The sky with its clouds, as water shows it.
float3 mirroredSky(float3 from, float3 ray) {
    float3 sky = skyColour(ray);
    float way = (1850 - from.y - eyeHeight()) / max(ray.y, 0.02);
    if (way <= 0) return sky;
    float3 cloud = 0.25 * sunColour() + 0.5 * ambientLight(float3(0, 1, 0));
    return lerp(sky, cloud, cloudsAcross(from, ray, 300) * airBetween(ray.y * way, way).g);
}

// The light of a thing that the picture shows, `way` metres along a ray.
float3 mirroredThing(float3 light, float3 ray, float way) {
    float3 clear = airBetween(ray.y * way, way);
    return light * clear + hazeColour(ray) * (1 - clear);
}

// The light of what the picture shows at a place, `way` metres along a ray; 0: as far away as in the picture.
// The hall's walls, which one sees from within, give way to what lies `beyond` them: pastHall draws the hall.
float3 mirroredAt(float2 place, float3 ray, float way, float3 sky, float3 beyond) {
    place = insidePicture(place);
    float4 shown = volumeLight.SampleLevel(repeatS, place, 0);
    if (shown.a >= 20000) return sky;
    float4 around = volumeLight.GatherAlpha(repeatS, place);  // at its edge a wall is mixed with the land
    float nearest = min(min(around.x, around.y), min(around.z, around.w));
    float3 local = inHallFrame(nearest * rayThrough(place) - hallPlace());
    if (all(abs(local - float3(0, 5, 0)) < float3(4.5, 7, 9))) return beyond;
    return mirroredThing(shown.rgb, ray, way > 0 ? way : shown.a);
}

// What lies above the picture is like its uppermost rows, and higher up there is only sky.
float3 mirroredAbove(float column, float3 ray, float3 sky, float3 beyond) {
    float4 end = mul(float4(ray, 0), vp);
    float near = end.w > 0 ? smoothstep(-0.4, 0, pictureAt(end.xy / end.w).y) : 0;
    if (near <= 0) return sky;
    float3 light = 0;
    for (int i = 0; i < 5; ++i) light += mirroredAt(float2(column, 0.01 + 0.03 * i), ray, 0, sky, beyond);
    return lerp(sky, light / 5, near);
}

// How far from the eye a thing of the picture stands, as one measures on the map.
float standsAt(float2 place, float depth) { return depth * length(rayThrough(place).xz); }

// Where a ray meets what the picture shows.
struct Meeting {
    float2 place;
    float way;  // m
    bool found;
    float2 covered;  // the first place where something stands before the water, else 0
};

// The picture is read `aside` of the ray.
Meeting meetPicture(float3 from, float3 ray, float water, float aside) {
    float stride = 0.25 + 0.02 * length(from), before = 0, depth = 0;
    Meeting m = {float2(0, 0), 0, false, float2(0, 0)};
    for (int i = 0; i < 12 && !m.found && m.place.y >= 0; ++i) {  // one that leaves the top won't come back
        before = m.way;
        m.way += stride;
        stride *= 1.75;
        float4 at = mul(float4(from + ray * m.way, 1), vp);
        m.place = at.w > 0 ? pictureAt(at.xy / at.w) + float2(aside, 0) : float2(m.place.x, -1);
        if (abs(m.place.x - 0.5) > 1.4) break;
        depth = volumeLight.SampleLevel(repeatS, insidePicture(m.place), 0).a;
        float behind = at.w - depth, thick = 2 * (m.way - before) + 1 + 4 * max(depth - 60, 0);  // hills are
        bool passes = behind > 0 && standsAt(m.place, depth) <= water;
        if (passes && m.covered.y == 0) m.covered = m.place;
        m.found = behind > 0 && behind < thick && !passes;
    }
    if (!m.found && m.place.y >= 0 && m.covered.y == 0 && depth > 0 && depth < 20000) {
        m.found = true;  // mountains, beyond the last step
        before = m.way = depth;
    }
    for (int j = 0; j < (simplePicture ? 2 : 4) && m.found && m.way > before; ++j) {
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
        float2 beside = place + float2(aside, 0);
        if (standsAt(beside, volumeLight.SampleLevel(repeatS, insidePicture(beside), 0).a) > water) break;
        aside *= aside > 0 ? -1 : -1.6;
    }
    return 1.3 * aside;
}

// Light from the picture along a ray, or from the sky where nothing stands in its way; and how far that is.
float4 mirroredLight(float3 from, float3 ray, float3 sky, float3 beyond, float lean) {
    float water = length(from.xz);
    Meeting m = meetPicture(from, ray, water, 0);
    // A trunk close by hides the bank: beside it stands more of the same.
    float aside = 0;
    [loop] for (int i = 0; i < 4 && !m.found && m.covered.y > 0; ++i) {
        aside += pastWhatCovers(m.covered, water);
        m = meetPicture(from, ray, water, aside);
    }
    float inside = smoothstep(0, 0.12, m.place.y);
    float3 light = sky;
    if (m.found) {
        light = 0;
        for (int j = -1; j <= 1; ++j)  // waves draw it out upright
            light += mirroredAt(m.place + float2(0, 0.008 * j), ray, m.way, sky, beyond);
        light /= 3;
        // Ripples that lean towards the eye look over far hills, and a sky that glows outshines these.
        float bright = smoothstep(1.5, 4, luminance(sky) / max(luminance(light), 1e-4));
        bright *= smoothstep(0.95, 1.3, sky.r / max(sky.b, 1e-4));
        light = lerp(light, sky, bright * smoothstep(100, 400, m.way) * smoothstep(-0.1, 0.2, lean));
    }
    if (inside < 1) light = lerp(mirroredAbove(m.place.x, ray, sky, beyond), light, inside);
    return float4(light, m.found ? m.way : 8000);
}

// ---- White water

float3 foamLight(float3 sun, float3 sky, float3 normal) {
    return 0.7 * (sun * (0.16 + 0.42 * saturate(dot(normal, towardsLight()))) + sky);
}

// Bubbles gather into a net, as cells of vapour leave gaps; it changes while it drifts.
float foamNet(float2 at, float cell, float pixel) {
    float net = 1 - vapour.SampleLevel(repeatS, float3(at / (11 * cell), weatherTime() / 40), 0).g;
    return lerp(0.45, net, drawable(cell, pixel));
}

// What covers running water: crests that break, the lace they leave behind, and bubbles below the surface.
struct Foam {
    float crest, lace, milk;
};

// Waves stand over the bed and break; what they throw up streams away. `force` is 0 on a pool, 1 on rapids.
Foam foamOn(Current current, float force, float pixel) {
    float2 at = current.place, drifting = at - float2(4 * weatherTime(), 0);
    float reach = noiseAt(at / float2(23, 11) + 40);
    float wave = noiseAt(at / float2(4.3, 3.7) + 2 * reach);
    float streak = noiseAt(drifting / float2(11, 1.9));
    float wide = foamNet(drifting * float2(0.45, 1), 0.9, pixel);
    // Grids of one direction would look woven.
    float2 turned = float2(0.92 * drifting.x + 0.39 * drifting.y, 0.92 * drifting.y - 0.39 * drifting.x);
    float fine = foamNet(turned * float2(0.55, 1) + 0.4 * wide, 0.26, pixel);
    fine += 0.5 * drawable(0.06, pixel) * (noiseAt(turned * float2(9, 18) + 3 * fine) - 0.5);  // bubbles

    float torn = smoothstep(0.3, 0.8, force), seen = smoothstep(0.02, 0.4, force);
    float broken = 0.9 * (reach - 0.5) + lerp(0.6, 1, torn) * (wave - 0.5) + (streak - 0.5);
    float cover = 0.66 * force - 0.38 + 0.18 * torn + lerp(0.45, 0.8, force) * broken;
    float air = cover + lerp(1.4, 1.2, torn) * (0.65 * wide + 0.35 * fine - 0.5);
    // One tone passes into the next: hard edges would flicker as they move.
    float soft = 0.3 * lerp(0.4, 1, saturate(50 * pixel)) + 0.2 * (1 - drawable(0.9, pixel));
    Foam foam;
    foam.crest = seen * smoothstep(0.75 - soft, 0.95 + soft, air);
    foam.lace = seen * smoothstep(0.45 - soft, 0.45 + soft, air);
    foam.milk = seen * smoothstep(-0.1, 0.7, cover + 0.5 * (wide - 0.45));
    return foam;
}

// Falling water tears into veils, threads and drops. They keep to their speed: `past` is the share of the
// fall that is over. Gives how much of it hangs in the air here.
float fallingThreads(float across, float past, float pixel) {
    float born = past - weatherTime() / 7.5;
    float veil = noiseAt(float2(across / 2.3, born * 13));
    float thread = noiseAt(float2(across / 0.8 + 1.3 * veil, born * 37 + 1.5 * veil));
    float drop = noiseAt(float2(across / 0.27 + thread, born * 101 + 2 * thread));
    return 0.5 + 0.9 * (veil - 0.5) + 0.6 * drawable(0.8, pixel) * (thread - 0.5) +
           0.35 * drawable(0.3, pixel) * saturate(4 * past) * (drop - 0.5);
}

// A strand in front of the fall. Red: across it; green: its own number; blue: the share that is past.
float4 fallingStrand(SurfacePoint p, float3 white, float threads, float width, float shown) {
    float edge = 2 * p.colour.r - 1;
    float alpha = (1 - edge * edge) * smoothstep(0.35, 0.75, threads) * smoothstep(0, 0.1, p.colour.b);
    return float4(white, 0.8 * alpha * shown * smoothstep(1.25, 7, width));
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

float4 thrownFoam(SurfacePoint p, float3 white) {
    float life = p.normal.z, round = saturate(1 - dot(p.normal.xy, p.normal.xy));
    float above = p.offset.y - model[3].y - p.local.y;  // the water, which would cut it off
    return float4(
        white, min(2.5 * p.colour.a, 1) * round * round * 2.4 * life * (1 - life) * smoothstep(0, 2, above));
}

// Metres to where the nearest of the falls lands, less along an axis whose `scale` is small.
float toFalls(float3 offset, float3 scale) {
    float nearest = 1e6;
    for (int i = 0; i < 3; ++i) nearest = min(nearest, length(scale * (FallFeet[i] - wrappedEye() - offset)));
    return nearest;
}

// How much the falls that land close by stir up the water. A stream carries it on.
float churning(float3 offset, bool stream) {
    return smoothstep(62, 14, toFalls(offset, float3(1, 1, stream ? 0.45 : 1)));
}

// ---- Surfaces

// A point of the surface.
struct WaterPoint {
    float3 offset, view;  // from the eye; its direction
    float3 flat, normal;  // without waves; with them
    float distance, pixel, grazing;
    float2 at, wave;
    float rough;
    float shore;  // 0 off the bank, 1 on it
    float run;    // 0 a pool, 1 a current
    float force;  // 0 up to there, 1 rapids
    Current current;
    float3 sun, sky;  // light on it
};

WaterPoint waterPoint(SurfacePoint p, float3 flat, float3 sun) {
    WaterPoint w;
    w.offset = p.offset;
    w.distance = length(p.offset);
    w.pixel = pixelSize(p.offset);
    w.view = p.offset / w.distance;
    w.flat = flat;
    w.grazing = max(dot(flat, -w.view), 0.02);
    w.at = p.offset.xz + wrappedEye().xz;
    w.current = currentAt(p, w.at);
    float slope = length(flat.xz) / max(flat.y, 0.01);
    w.shore = p.colour.r;
    w.run = smoothstep(0.02, 0.14, slope);
    w.force = max(0.2 * w.run + 0.8 * smoothstep(0.15, 0.65, slope), 0.8 * churning(p.offset, isStream(p)));
    w.force = max(w.force, w.current.foam);
    w.force *= smoothstep(1, 0.6, w.shore);

    // Ripples, on a current drawn out along it.
    float footprint = w.pixel / sqrt(w.grazing);
    float2 drift = float2(w.current.runs ? 1.5 * weatherTime() : 0, 0), riding = w.current.place - drift;
    float2 ripple = 0.6 * waveSlope(riding.yx + 3, 5.2, 1, footprint);
    float2 drawn = waveSlope(riding * float2(0.3, 1), 6.1, 0, footprint) * float2(0.3, 1);
    float2 wave = waveSlope(riding, 13, 0, footprint) + lerp(ripple, drawn, w.run) +
                  0.5 * waveSlope(w.at + weatherTime() * 0.4, 61, 1, footprint);
    w.wave = wave.x * w.current.way + wave.y * float2(-w.current.way.y, w.current.way.x);
    w.rough = 0.10 + 0.4 * w.force;
    w.normal = normalize(flat + float3(-w.wave.x, 0, -w.wave.y) * w.rough);

    w.sun = sun;
    w.sky = ambientLight(float3(0, 1, 0));
    return w;
}

// What lies below.
struct Bed {
    float4 shown;    // the picture there, with its distance
    float depth;     // m
    float gathered;  // 0 far away, where nothing is gathered: the bed is wet rock, 5 m down
    float3 body;     // its light as it comes out of the water, tinted by the way there and back
};

// Waves gather sunlight into a net of bright lines that wanders over the bed.
float sunNet(float2 at, float pixel) {
    float2 one = waveSlope(at + 0.35 * weatherTime(), 3.1, 0, pixel),
           other = waveSlope(at.yx - 0.3 * weatherTime(), 2.3, 1, pixel);
    float bright = 1 - saturate(2.2 * abs(one.x + other.y));
    return bright * bright * bright;
}

Bed bedBelow(WaterPoint w) {
    float4 centre = mul(float4(w.offset, 1), vp);
    float2 here = pictureAt(centre.xy / centre.w);
    float2 bent = clamp(here + w.wave * 0.006 * saturate(8 / w.distance), 0.002, 0.998);
    float4 below = volumeLight.SampleLevel(repeatS, bent, 0);
    if (below.a < centre.w) below = volumeLight.SampleLevel(repeatS, here, 0);
    Bed bed;
    bed.gathered = below.a > 0 ? model[3].w : 0;
    float3 daylight = w.sun * towardsLight().y + w.sky;
    // Gravel lies along the banks, above all in bends.
    float shoal = smoothstep(
        0.3, 0.95,
        0.7 * w.shore + 0.9 * w.current.bend + 0.8 * noiseAt(w.current.place / float2(83, 17)) - 0.1);
    float3 stones = lerp(float3(0.09, 0.08, 0.065), float3(0.17, 0.15, 0.12), shoal) * daylight;
    below = lerp(float4(stones, centre.w + lerp(5, 0.5, shoal)), below, bed.gathered);
    bed.shown = below;
    float thickness = max(below.a - centre.w, 0) * w.distance / centre.w * lerp(1, 0.6, shoal);
    bed.depth = max(-w.view.y, 0) * thickness;
    float3 light =
        below.rgb * lerp(float3(1.12, 0.98, 0.74), 1, saturate(bed.depth / 1.5));  // golden shallows
    float2 lit = w.at + w.view.xz * thickness + towardsLight().xz / max(towardsLight().y, 0.3) * bed.depth;
    float net = sunNet(lit, w.pixel) * smoothstep(0.05, 0.5, bed.depth) * saturate(1 - 2 * w.force);
    light *= 1 + (1.3 * net - 0.2) * luminance(w.sun) / luminance(daylight) * exp(-0.5 * bed.depth);

    float murk = 1 + 2.5 * rain() + 4 * w.force;  // mud, and bubbles
    float3 clear = exp(-thickness * float3(0.52, 0.17, 0.20) * murk);
    float3 depths = lerp(float3(0.012, 0.034, 0.027), float3(0.05, 0.042, 0.028), rain() * 0.7) * daylight;
    bed.body = light * clear + depths * (1 - clear);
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
    float3 above = mirroredSky(w.offset, ray);
    float4 mirrored = float4(lerp(hills, above, smoothstep(0.05, 0.7, ray.y)), 8000);
    if (bed.gathered > 0) {
        float lean = dot(w.wave, normalize(w.view.xz + 1e-5));
        mirrored = lerp(mirrored, mirroredLight(w.offset, ray, above, mirrored.rgb, lean), bed.gathered);
    }
    // Spray hangs before the cliff under the falls.
    float near = smoothstep(600, 300, toFalls(w.offset, 1));
    WHERE(near > 0) {
        float3 spray = 0.25 * w.sun + 0.75 * w.sky;
        float hidden = 1 - exp(-near * sprayAlong(w.offset, ray, mirrored.a).x);
        mirrored.rgb = lerp(mirrored.rgb, spray, 0.8 * hidden);  // or foam would be lost in it
    }
    float3 light = lerp(bed.body, pastHall(mirrored.rgb, w.offset, ray), fresnel);

    float glint = pow(saturate(dot(reflect(w.view, w.normal), towardsLight())),
                      lerp(420, 120, saturate(w.distance / 600)));
    return light + w.sun * glint * 3 * fresnel;
}

float3 underFoam(float3 light, WaterPoint w) {
    if (w.force <= 0) return light;
    Foam foam = foamOn(w.current, w.force, w.pixel);
    float3 white = foamLight(w.sun, w.sky, w.normal);
    light = lerp(light, white * float3(0.36, 0.54, 0.50), foam.milk * (0.45 + 0.4 * foam.milk));
    light = lerp(light, white * float3(0.72, 0.82, 0.80), 0.8 * foam.lace);
    return lerp(light, white, foam.crest);
}

// Over the edge: the river bends down whole, then tears into veils before the rock.
float3 fallingWater(float3 river, float3 white, Bed bed, float threads, float past, float shore) {
    threads += smoothstep(0.97, 1, past);  // it ends in its own foam
    float veil = lerp(0.2, 1, smoothstep(0.2, 0.85, threads)) * smoothstep(0.05, 0.35, past + 0.2 * threads);
    float3 behind = lerp(river, bed.shown.rgb, smoothstep(0.08, 0.25, past));
    return lerp(behind, white, veil * smoothstep(1, 0.8, shore));
}

float4 riverSurface(SurfacePoint p) : SV_TARGET0 {
    float width = 1 / max(fwidth(p.colour.r), 1e-6);  // pixels across a strand
    if (beyondLand(p.offset, p.position.xy)) discard;
    bool thrown = !upTo(p.material, FallingWater), strand = !thrown && !upTo(p.material, StreamWater);
    if (isChannel(p)) p.colour.g = 0;                 // its colour holds other things, and it has no falls
    float share = thrown || strand ? 1 : p.colour.g;  // of falling water
    float3 flat = thrown ? float3(0, 1, 0) : normalize(p.normal);
    // Nobody dives: only falls are seen from behind, and at their lip the river's end would hang in the air.
    bool fromBehind = dot(flat, normalize(p.offset)) > 0.03;
    if (fromBehind && share < 0.6) discard;
    if (fromBehind) share = 1;

    // Falling water passes light on, and never lies in full shade.
    float3 sun = sunColour() * lerp(sunlight(p.offset, flat, p.position.xy), 1, 0.55 * share);
    float3 white = foamLight(sun, ambientLight(float3(0, 1, 0)), flat);
    if (thrown) return thrownFoam(p, white);

    float lip = isStream(p) ? StreamLipLevel : RiverLipLevel, fall = isStream(p) ? StreamFall : RiverFall;
    float2 at = p.offset.xz + wrappedEye().xz;
    float across = isStream(p) ? at.x : at.y, past = sqrt(saturate((lip - p.offset.y - eyeHeight()) / fall));
    if (strand) {
        across = p.colour.r * 3 + 57 * p.colour.g;
        past = p.colour.b;
    }
    float threads = fallingThreads(across, past, pixelSize(p.offset));
    // Before the sky there are threads alone, and none at the lip: it would be a pane of glass in the air.
    float4 centre = mul(float4(p.offset, 1), vp);
    bool sky = volumeLight.SampleLevel(repeatS, pictureAt(centre.xy / centre.w), 0).a > 20000;
    float torn = strand ? 0.35 : 0.2, shown = sky ? smoothstep(torn, torn + 0.2, past) : 1;
    if (strand) return fallingStrand(p, white, threads, width, shown);
    if (share > 0 && sky) {
        if (threads < lerp(2, 0.5, shown)) discard;
        return float4(white, 1);
    }

    WaterPoint w = waterPoint(p, flat, sun);
    w.force *= 1 - share;  // its foam is that of the fall
    Bed bed = bedBelow(w);
    float3 light = underFoam(mirroringWater(w, bed), w);
    // Where the bank doesn't hide its edge, it thins out.
    light = lerp(light, bed.shown.rgb, bed.gathered * smoothstep(0.9, 1, p.colour.r));
    if (share > 0) light = lerp(light, fallingWater(light, white, bed, threads, past, p.colour.r), share);
    return float4(light, 1);
}
