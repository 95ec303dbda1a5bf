// Sky, clouds and mist.

float3 skyColour(float3 direction) {
    float mu = dot(direction, daylight.xyz), y = max(direction.y, 0);
    float low = 0.82 * exp(-4.2 * y) + 0.18 * exp(-18 * y);
    float lobe = lerp(0.72 + 0.12 * mu + 0.42 * mu * mu, 1, watch.x);
    float3 colour = lerp(zenithColour(), horizonColour(), low) * lobe;
    float golden = goldenLight(), near = (mu + 1) / 2, near4 = near * near * near * near;
    float near16 = near4 * near4 * near4 * near4;
    return colour + glowColour() * ((0.16 + 0.26 * golden) * near4 * low +
                                    (0.30 + 0.25 * golden) * near16 * (0.35 + 0.65 * low) + 0.5 * pow(near, 220));
}

float cloudShadow(float3 offset) { return 1; }

float4 clouds(ScreenPoint p) : SV_TARGET0 {
    float3 direction = normalize(viewDir.xyz + p.corner.x * side.xyz + p.corner.y * top.xyz);
    return float4(skyColour(direction) + 14 * smoothstep(0.99985, 0.99993, dot(direction, daylight.xyz)) * (1 - watch.x), 1);
}

// Light in rgb, in alpha how much of the picture behind comes through.
float4 mist(ScreenPoint p) { return float4(0, 0, 0, 1); }
float4 integrateMist(ScreenPoint p) : SV_TARGET0 { return mist(p); }
