// The loading card and the texts over the picture. Both write what the screen shows.

// ---- The loading card: a morning in the valley. The ridge is traced in light as the world is prepared.

float cardHash(float n) { return frac(sin(n * 12.9898) * 43758.5453); }
float cardNoise(float x) {
    float cell = floor(x), way = x - cell;
    return lerp(cardHash(cell), cardHash(cell + 1), way * way * (3 - 2 * way));
}

// A mountain outline: broad shapes, then crags.
float ridge(float x, float seed) {
    return 0.62 * cardNoise(x * 1.1 + seed) + 0.25 * cardNoise(x * 3.1 + seed * 2) +
           0.09 * cardNoise(x * 8.3 + seed * 3) + 0.04 * cardNoise(x * 21 + seed * 5);
}

static const int CardLayers = 4;

// Height of the land's edge, back to front; the valley opens a little right of the middle.
float cardOutline(int layer, float x) {
    float away = x - 0.35, slope = away * away / (0.35 + abs(away));
    if (layer == 0) return -0.05 + 0.62 * ridge(x * 0.8, 3.1);
    if (layer == 1) return -0.22 + 0.5 * ridge(x, 17.4) + 0.14 * slope;
    if (layer == 2) return -0.46 + 0.4 * ridge(x * 1.2, 41.7) + 0.36 * slope;
    return -0.72 + 0.26 * ridge(x * 1.5, 77.2) + 0.5 * slope;
}

float3 cardSky(float2 at, float2 sun) {
    float height = saturate((at.y + 0.1) / 1.1);
    float3 colour = lerp(float3(0.97, 0.73, 0.55), float3(0.66, 0.60, 0.68), smoothstep(0, 0.45, height));
    colour = lerp(colour, float3(0.24, 0.34, 0.52), smoothstep(0.3, 1, height));
    float distance = length(at - sun);
    float streaks = cardNoise(at.y * 19 + 1.5 * cardNoise(at.x * 1.3)) * cardNoise(at.x * 1.7 + at.y * 6 + 9);
    colour = lerp(colour, float3(1, 0.82, 0.70),
                  0.5 * smoothstep(0.35, 0.8, streaks) * smoothstep(0.1, 0.4, height));
    return colour + float3(0.42, 0.24, 0.08) * exp(-3.2 * distance) +
           float3(0.5, 0.42, 0.30) * smoothstep(0.054, 0.044, distance);
}

// The river winds between the nearest banks towards the viewer: how much of the point is water.
float cardRiver(float2 at) {
    float down = max(-0.6 - at.y, 0);
    float middle = 0.36 - 0.30 * sin(down * 8) * smoothstep(0, 0.3, down) - 0.7 * down;
    float halfWidth = 0.16 * down + 1.9 * down * down + 0.012 * cardNoise(at.y * 31);
    float banks = smoothstep(halfWidth, halfWidth * 0.95 - 0.002, abs(at.x - middle));
    return banks * smoothstep(0.004, 0.03, cardOutline(CardLayers - 1, at.x) - at.y);
}

// A soft box: 1 inside, half a pixel of transition.
float cardBox(float2 p, float halfWidth, float low, float high, float soft) {
    return saturate((halfWidth - abs(p.x)) / soft) * saturate((p.y - low) / soft) *
           saturate((high - p.y) / soft);
}

// The hall from afar: hull, two decks, their swung roofs and lit windows.
float3 cardHall(float2 at, float soft, float3 behind) {
    float2 p = at / 0.058;
    soft /= 0.058;
    float swing = 0.2 * p.x * p.x;
    float hull = cardBox(p, 1.3 - 0.55 * p.y * p.y, -0.72, -0.12, soft);
    float decks = max(cardBox(p, 0.98, -0.12, 0.5, soft), cardBox(p, 0.6, 0.5, 1.1, soft));
    float roofs = max(cardBox(p, 1.5 - 1.9 * max(p.y - 0.34 - swing, 0), 0.34 + 0.6 * swing, 0.75, soft),
                      cardBox(p, 1.1 - 1.7 * max(p.y - 0.98 - swing, 0), 0.98 + 0.6 * swing, 1.6, soft));
    float lamps = cardBox(p, 0.86, 0, 0.26, soft) * step(0.35, frac(p.x * 3.2 + 0.15));
    float3 colour = lerp(behind, float3(0.52, 0.19, 0.10), hull);
    colour = lerp(colour, float3(0.34, 0.08, 0.06), decks);
    colour = lerp(colour, float3(1, 0.76, 0.38), lamps);
    colour = lerp(colour, float3(0.17, 0.25, 0.42), roofs);
    return colour + float3(0.5, 0.25, 0.07) * exp(-1.6 * length(p - float2(0, 0.1))) * (1 - max(hull, roofs));
}

float4 arrival(ScreenPoint p) : SV_TARGET0 {
    float progress = arrivalProgress();
    float aspect = abs(ddy(p.corner.y) / ddx(p.corner.x)), pixel = abs(ddy(p.corner.y));
    float2 at = float2(p.corner.x * aspect, p.corner.y);
    float2 sun = float2(0.62, 0.2 + 0.3 * progress);
    float3 colour = cardSky(at, sun);

    float skyline = -1;
    for (int layer = 0; layer < CardLayers; ++layer) {
        float edge = cardOutline(layer, at.x), closeness = (layer + 1) / float(CardLayers);
        skyline = max(skyline, edge);
        float3 ground =
            lerp(float3(0.60, 0.54, 0.62), float3(0.09, 0.13, 0.12), closeness * (0.35 + 0.65 * closeness));
        // Mist lies at the foot of each range, behind the next.
        float foot = cardOutline(layer, 0.35) - 0.1;
        float mist = smoothstep(foot + 0.2, foot - 0.25, at.y) * (1 - closeness * closeness);
        ground = lerp(ground, float3(0.93, 0.75, 0.64), 0.85 * mist);
        if (layer == 1) {
            // The double fall, brightest of all.
            float2 fall = abs(at.x - float2(0.245, 0.30)) / float2(0.010, 0.007);
            float water = saturate(1.5 - fall.x) + saturate(1.5 - fall.y);
            water *= 0.75 + 0.25 * cardNoise(at.x * 900 + 3 * cardNoise(at.y * 40));
            ground =
                lerp(ground, float3(1, 0.98, 0.95), saturate(water) * smoothstep(0.015, 0.04, edge - at.y));
        }
        colour = lerp(colour, ground, smoothstep(-pixel, pixel, edge - at.y));
    }

    float3 water = cardSky(float2(at.x, -0.9 - 1.4 * at.y), sun) * 0.86;
    water *= 0.86 + 0.22 * cardNoise(at.y * 130 + 4 * cardNoise(at.x * 5 + at.y * 9));
    colour = lerp(colour, water, cardRiver(at));

    // As the world is prepared, a light runs along the ridge.
    float offset = abs(skyline - at.y), reached = (2 * progress - 1) * aspect - at.x;
    float glow = exp(-pow(offset / (1.8 * pixel), 2)) + 0.28 * exp(-offset * 60);
    colour += float3(1.0, 0.62, 0.25) * glow * smoothstep(0, 0.03, reached);
    colour = cardHall(at - float2(-0.5, 0.12), 1.5 * pixel, colour);
    return float4(colour * (1 - 0.12 * dot(p.corner, p.corner)), 1);
}

// ---- The readout: red carries the headline, green the title, blue the hint

static const float3 HeadlineInk = float3(1, 0.98, 0.94), HintInk = float3(0.80, 0.87, 0.93);
static const float3 TitleInk = float3(0.86, 0.80, 0.66), RungTitleInk = float3(1, 0.78, 0.40);

float inkAt(float2 place) {
    float3 ink = field.SampleLevel(repeatS, place, 0).rgb;
    return max(ink.r, max(ink.g, ink.b));
}

float4 lettering(ScreenPoint p) : SV_TARGET0 {
    float width, height;
    field.GetDimensions(width, height);
    float2 texel = 1 / float2(width, height), place = pictureAt(p.corner);
    // Four white points in the corner say that the band is quiet: texts only, no ground behind them.
    bool quiet = dot(field.Load(int3(1, 0, 0)).rgb, 1) > 2.9;
    if (quiet && place.x < 6 * texel.x && place.y < 3 * texel.y) return 0;

    float3 ink = field.SampleLevel(repeatS, place, 0).rgb;
    float3 title = lerp(TitleInk, RungTitleInk, bellsRung() / 3);  // warmer with each bell
    float3 colour = ink.r * HeadlineInk + ink.g * title + ink.b * HintInk;
    float text = saturate(ink.r + ink.g + ink.b);

    // A soft shadow keeps the texts readable over snow and sky.
    float2 reach = texel * height / 86;
    float shadow = 0;
    for (int i = 0; i < 8; ++i) {
        float2 way = float2(cos(i * 0.785398), sin(i * 0.785398));
        shadow += inkAt(place + 1.4 * way * reach) + 0.6 * inkAt(place + 3.2 * way * reach);
    }
    shadow = saturate(shadow * 0.16) * 0.72;
    float ground = quiet ? 0 : 0.52 * smoothstep(0, 0.6, place.y);
    float behind = 1 - (1 - shadow) * (1 - ground);
    float alpha = text + (1 - text) * behind;
    return float4(colour / max(alpha, 0.001), alpha);
}
