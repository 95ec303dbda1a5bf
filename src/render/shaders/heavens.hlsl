// The sky behind everything: ice clouds, stars, the moon and the sun.

// Thin ice clouds, far above the others, combed by the wind. Towards the horizon they don't crowd into lines.
float iceClouds(float3 direction) {
    float rise = smoothstep(0.03, 0.25, direction.y) * smoothstep(7000, 5000, eyeHeight());
    if (rise <= 0) return 0;
    float2 at =
        (wrappedEye().xz + direction.xz * (8500 / (max(direction.y, 0) + 0.06)) + 14 * weatherTime()) / 32768;
    float combed = vapour.SampleLevel(repeatS, float3(at.x * 2, at.y * 0.5, 0.3), 0).r;
    float threads = vapour.SampleLevel(repeatS, float3(at.x * 9 + combed, at.y * 2, 0.7), 0).a;
    return rise * smoothstep(0.42, 0.85, combed) * (0.35 + 0.65 * threads);
}

// One star in some cells of a grid laid over the sky: round, smaller than a pixel, few of them bright.
float3 starGrid(float3 direction, float cells, float rare) {
    float2 at = direction.xz / (1 + max(direction.y, 0)) * cells, cell = floor(at);
    float chance = field.SampleLevel(repeatS, (cell + 0.5) / 256, 0).r;
    float size = field.SampleLevel(repeatS, (cell.yx + float2(31, 77) + 0.5) / 256, 0).r;
    float2 middle = cell + 0.3 + 0.4 * frac(float2(chance, size) * 37);
    float away = length(at - middle) / (cells * length(top.xyz) * pixelShare().y),
          size4 = size * size * size * size;
    float shine =
        exp(-1.6 * away * away) * step(rare, chance) * (0.1 + 0.3 * size + 1.6 * size4 * size4 * size4);
    return shine * lerp(float3(1, 0.82, 0.62), float3(0.68, 0.82, 1), frac(size * 13));
}
float3 stars(float3 direction) {
    return starGrid(direction, 90, 0.93) + 0.45 * starGrid(direction, 210, 0.90);
}

// A river of stars too faint to be told apart, with dark banks in it.
float3 starRiver(float3 direction) {
    float across = dot(direction, float3(0.62, 0.35, 0.70)) + 0.12;
    float veil = vapour.SampleLevel(repeatS, direction * 0.45, 0).r,
          dark = vapour.SampleLevel(repeatS, direction * 1.1, 0).r;
    return exp(-18 * across * across) * (0.4 + veil) * smoothstep(0.75, 0.35, dark) *
           float3(0.020, 0.022, 0.030);
}

// A disc with dark plains, and a halo around it.
float3 moon(float3 direction) {
    float3 east = normalize(cross(float3(0, 1, 0), towardsLight()));
    float2 at = float2(dot(direction, east), dot(direction, cross(towardsLight(), east))) / 0.0165;
    float away = length(at);
    float plains = smoothstep(0.42, 0.62, vapour.SampleLevel(repeatS, float3(0.11 * at + 0.37, 0.6), 0).r);
    float disc = smoothstep(1, 0.93, away) * lerp(0.36, 0.12, plains);
    return (disc + 0.10 * exp(-0.6 * away) + 0.025 * exp(-0.16 * away)) * float3(0.8, 0.86, 1);
}

float4 clouds(ScreenPoint p) : SV_TARGET0 {
    float3 direction = normalize(viewRay(p.corner));
    float towards = dot(direction, towardsLight()), open = 1 - overcast();
    float3 colour = skyColour(direction);
    if (isOn(deepNight(), direction))
        colour += deepNight() * open * smoothstep(0.02, 0.35, direction.y) *
                  (0.35 * stars(direction) + starRiver(direction));
    colour += 14 * smoothstep(0.999904, 0.999955, towards) * smoothstep(0.9, 0.5, night());
    if (towards > 0.9) colour += moon(direction) * smoothstep(0.9, 1, night());
    float3 ice = 0.3 * sunColour() * (0.6 + 0.8 * pow(saturate(towards), 6)) + 0.5 * horizonColour();
    colour = lerp(colour, ice, 0.55 * open * iceClouds(direction));
    return float4(colour * (1 + 0.03 * (ditherAt(p.position.xy) - 0.5)), 1);
}
