// From light to the screen: haze, mist, exposure, curve.

ScreenPoint screen(uint vertex : SV_VertexID) {
    ScreenPoint o;
    o.corner = float2(vertex == 1 ? 3 : -1, vertex == 2 ? 3 : -1);
    o.position = float4(o.corner, 0, 1);
    return o;
}

// ---- The sun dazzles. Its glare spills over whatever stands before it.

struct PicturePoint {
    float4 position : SV_Position;
    float2 corner : TEXCOORD0;
    float sun : TEXCOORD1;  // how much of its disc is free
};

// Asks points all over the disc and a little around it, or leaves that sway before it would make the whole
// picture flicker. Beside the picture its edge answers, and the sun fades slowly.
float sunShown() {
    const int points = 48;
    float3 sun = towardsLight(), across = normalize(cross(sun, float3(0, 1, 0))), up = cross(across, sun);
    float shown = 0;
    for (int i = 0; i < points; ++i) {
        float angle = 2.39996 * i, reach = 0.022 * sqrt((i + 0.5) / points);
        float2 corner = cornerTowards(sun + reach * (cos(angle) * across + sin(angle) * up));
        float2 inside = clamp(corner, -0.99, 0.99), beside = abs(corner - inside), at = pictureAt(inside);
        float open = frontZ.Load(int3(at * pictureSize(), 0)).r > 0 ? 0 : 1;
        shown += open * volumeLight.SampleLevel(repeatS, at, 0).a * saturate(1 - 2 * max(beside.x, beside.y));
    }
    return dot(sun, viewDir.xyz) > 0.1 ? shown / points * smoothstep(0.9, 0.5, night()) : 0;
}

PicturePoint sunlitScreen(uint vertex : SV_VertexID) {
    ScreenPoint plain = screen(vertex);
    PicturePoint o = {plain.position, plain.corner, sunShown()};
    return o;
}

float3 glare(PicturePoint p) {
    float3 miss = normalize(viewRay(p.corner)) - towardsLight();
    float away2 = dot(miss, miss), core = 1 / (1 + 1100 * away2), veil = 1 / (1 + 35 * away2);
    return p.sun * sunColour() * (1.6 * core * core + 0.12 * veil * veil);
}

// Mist is drawn `scale` times smaller. Around each pixel: that of those near it whose depth is like its own.
// What stands alone before far things, like a rope, finds none of its kind: there the air is clear.
float4 mistAround(int2 pixel, int scale) {
    // Depth is stored as 1 / distance, less that of the farthest point.
    float least = farthestDepthStored(), own = least + frontZ.Load(int3(pixel, 0)).r;
    int2 middle = pixel / scale, last = int2(pictureSize()) / scale - 1;
    float4 sum = 0;
    float nearness = 1 / own, weights = 0;
    nearness *= max(1, NearPlane * nearness / 200);  // beyond 200 m stand mountains, not ropes
    [unroll] for (int y = -1; y <= 1; ++y)[unroll] for (int x = -1; x <= 1; ++x) {
        int2 texel = clamp(middle + int2(x, y), 0, last);
        float2 near = saturate(1.5 - abs(middle + int2(x, y) + 0.5 - (pixel + 0.5) / scale));
        float other = least + frontZ.Load(int3(texel * scale, 0)).r, farther = min(own, other);
        float weight = near.x * near.y * farther / (0.08 * farther + abs(other - own));
        sum += weight * lerp(float4(0, 0, 0, 1), volumeLight.Load(int3(texel, 0)), min(other * nearness, 1));
        weights += weight;
    }
    return sum / weights;
}

// In the dusk eyes see more of what is dim, and by night they see it blue; lamps stay as they are.
float3 asEyesSee(float3 light) {
    float grey = luminance(light), dim = 1 / (1 + 5 * grey), dark = smoothstep(0.75, 1, night());
    light = lerp(light, grey * float3(0.68, 0.98, 1.55), 0.6 * dark * dim * dim);
    return light * (1 + dim * max(dark, 0.6 * goldenLight()));
}

float3 developed(float3 light, ScreenPoint p) {
    light = asEyesSee(light * exposure()) * (1 - 0.275 * dot(p.corner, p.corner) * 0.5);
    float grey = luminance(light);
    return screenColour(max(lerp(grey, light, 1.06), 0)) + (ditherAt(p.position.xy) - 0.5) / 255;
}

// ---- Smooth edges. All places are in pixels.

// Haze and clouds are not yet in the light of the scene: before far land and the sky it is the outline that
// tells an edge, not light. It runs where depth, as it is stored, is this; 0: ask the light.
float outlineAt(int2 pixel) {
    float near = frontZ.Load(int3(pixel, 0)).r, far = near, least = farthestDepthStored();
    const int2 beside[4] = {int2(0, -1), int2(0, 1), int2(-1, 0), int2(1, 0)};
    [unroll] for (int i = 0; i < 4; ++i) {
        float other = frontZ.Load(int3(pixel + beside[i], 0)).r;
        near = max(near, other);
        far = min(far, other);
    }
    return least + far < min(0.6 * (least + near), NearPlane / 200) ? (near + far) / 2 : 0;
}

float isNearer(float2 at, float outline) { return frontZ.Load(int3(at, 0)).r > outline ? 1 : 0; }

// How light a place is, or how much of it lies within the outline: there and one step `away`, half of each.
float lightness(float2 at, float2 away, float outline) {
    if (outline > 0) return (isNearer(at, outline) + isNearer(at + away, outline)) / 2;
    return luminance(sceneLight.SampleLevel(repeatS, (at + away / 2) * pixelShare(), 0).rgb) * exposure();
}
float seemsLight(float2 at, float outline) {
    float light = lightness(at, 0, outline);
    return light / (light + 0.4);
}

// How far the picture must move at this pixel, in pixels, so that the stair of an edge becomes a slope.
float2 edgeShift(float2 at) {
    float outline = outlineAt(int2(at));
    float middle = seemsLight(at, outline);
    float north = seemsLight(at + float2(0, -1), outline), south = seemsLight(at + float2(0, 1), outline);
    float west = seemsLight(at + float2(-1, 0), outline), east = seemsLight(at + float2(1, 0), outline);
    float high = max(middle, max(max(north, south), max(west, east)));
    float low = min(middle, min(min(north, south), min(west, east)));
    if (high - low < max(0.03, 0.12 * high)) return 0;

    float nw = seemsLight(at + float2(-1, -1), outline), ne = seemsLight(at + float2(1, -1), outline);
    float sw = seemsLight(at + float2(-1, 1), outline), se = seemsLight(at + float2(1, 1), outline);
    float across = abs(nw + sw - 2 * west) + 2 * abs(north + south - 2 * middle) + abs(ne + se - 2 * east);
    float down = abs(nw + ne - 2 * north) + 2 * abs(west + east - 2 * middle) + abs(sw + se - 2 * south);
    bool level = across >= down;  // the edge runs from left to right

    float before = level ? north : west, after = level ? south : east;
    float side = abs(before - middle) >= abs(after - middle) ? -1 : 1;
    float2 away = level ? float2(0, side) : float2(side, 0), along = level ? float2(1, 0) : float2(0, 1);
    float own = lightness(at, 0, outline), other = lightness(at + away, 0, outline);
    float edge = (own + other) / 2, step = abs(other - own) / 3;

    // Where does the edge end on both sides?
    const float reaches[6] = {1, 2, 3.5, 5.5, 8.5, 13};
    float2 ends = 13, change = 0;
    [unroll] for (int i = 5; i >= 0; --i) {  // the nearest comes last and counts
        float reach = outline > 0 ? floor(reaches[i]) : reaches[i];
        float2 way = along * reach;
        float2 difference =
            float2(lightness(at - way, away, outline), lightness(at + way, away, outline)) - edge;
        bool2 ended = abs(difference) >= step || i == 5;
        ends = ended ? reach : ends;
        change = ended ? difference : change;
    }
    float nearest = min(ends.x, ends.y), turn = ends.x < ends.y ? change.x : change.y;
    float slope = (turn < 0) != (own < edge) ? 0.5 - nearest / (ends.x + ends.y) : 0;

    float mean = (2 * (north + south + west + east) + nw + ne + sw + se) / 12;
    float speck = smoothstep(0, 1, saturate(abs(mean - middle) / (high - low)));
    return away * max(slope, 0.6 * speck * speck);
}

float3 lightAt(int2 pixel, float3 shade, float4 mist) {
    float3 light = sceneLight.Load(int3(pixel, 0)).rgb;
    if (frontZ.Load(int3(pixel, 0)).r > 0) {
        float3 offset = seenAt(pixel);
        float faded = landFaded(offset);
        light = throughAir(light * shade, offset);
        if (faded > 0) light = lerp(light, skyColour(normalize(offset)), faded);
    }
    return light * mist.a + mist.rgb;
}

float3 pictureLight(ScreenPoint p, int mistScale) {
    int2 pixel = int2(p.position.xy);
    float3 shade = treeShade(seenAt(pixel), pixel);  // its neighbour's, too
    float4 mist = mistAround(pixel, mistScale);
    float3 light = lightAt(pixel, shade, mist);
    float2 shift = edgeShift(p.position.xy);
    if (any(shift != 0)) {
        int2 neighbour = clamp(pixel + int2(sign(shift)), 0, int2(pictureSize()) - 1);
        // Before the edge other mist may lie than far behind it, or no cloud.
        float least = farthestDepthStored(), own = least + frontZ.Load(int3(pixel, 0)).r;
        float other = least + frontZ.Load(int3(neighbour, 0)).r;
        if (abs(own - other) > 0.8 * max(own, other)) mist = mistAround(neighbour, mistScale);
        light = lerp(light, lightAt(neighbour, shade, mist), max(abs(shift.x), abs(shift.y)));
    }
    return light;
}

ScreenPoint plainPoint(PicturePoint p) {
    ScreenPoint plain = {p.position, p.corner};
    return plain;
}

float4 compose(PicturePoint p) : SV_TARGET0 {
    ScreenPoint at = plainPoint(p);
    return float4(developed(pictureLight(at, SmallClouds) + glare(p), at), 1);
}

// With the seam in the sky.
float4 composeSeam(PicturePoint p, int mistScale) {
    ScreenPoint at = plainPoint(p);
    SeamView seam = pastSeam(at);
    float3 light = pictureLight(seam.seen, mistScale);
    return float4(developed(light * seam.through + seam.light + glare(p), at), 1);
}
float4 composeExact(PicturePoint p) : SV_TARGET0 { return composeSeam(p, 1); }
float4 highView(PicturePoint p) : SV_TARGET0 { return composeSeam(p, SmallClouds); }
