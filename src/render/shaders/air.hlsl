// The light of the sky, and haze. The air has no edges: every surface takes its distance from here.

float3 viewRay(float2 corner) { return viewDir.xyz + corner.x * side.xyz + corner.y * top.xyz; }
// The inverse, for what lies ahead.
float2 cornerTowards(float3 way) {
    return float2(dot(way, side.xyz) / sideSquared(), dot(way, top.xyz) / topSquared()) /
           dot(way, viewDir.xyz);
}
float viewDepth(float depth) {
    return NearPlane * farthestDepth() / (depth * (farthestDepth() - NearPlane) + NearPlane);
}
float3 seenAt(int2 pixel) {
    float2 corner = (pixel + 0.5) * pixelShare() * 2 - 1;
    return viewRay(float2(corner.x, -corner.y)) * viewDepth(frontZ.Load(int3(pixel, 0)).r);
}

float3 skyColour(float3 direction) {
    float mu = dot(direction, towardsLight()), y = max(direction.y, 0);
    float low = 0.82 * exp(-4.2 * y) + 0.18 * exp(-18 * y);
    float lobe = lerp(0.72 + 0.12 * mu + 0.42 * mu * mu, 1, night());
    float3 colour = lerp(zenithColour(), horizonColour(), low) * lobe;
    float golden = goldenLight(), near = saturate((mu + 1) / 2), near4 = near * near * near * near;
    float near16 = near4 * near4 * near4 * near4;
    return colour +
           glowColour() * ((0.16 + 0.26 * golden) * near4 * low +
                           (0.30 + 0.25 * golden) * near16 * (0.35 + 0.65 * low) + 0.5 * pow(near, 220));
}

// ---- Haze

// How much light comes through `distance` metres of air to the eye from `rise` metres above it.
float3 airBetween(float rise, float distance) {
    float k = max(rise / 1500, -80), thin = abs(k) < 0.001 ? 1 - 0.5 * k : (1 - exp(-k)) / k;
    return exp(-distance * (dayAir.x * thin + dayAir.y) * float3(0.72, 1, 1.42));
}

float3 hazeColour(float3 direction) {
    return skyColour(normalize(float3(direction.x, 0.035 + 0.4 * direction.y, direction.z)));
}

// The light of a thing at `offset` from the eye, as it arrives.
float3 throughAir(float3 light, float3 offset) {
    float distance = length(offset);
    float3 clear = airBetween(offset.y, distance);
    return light * clear + hazeColour(offset / distance) * (1 - clear);
}
