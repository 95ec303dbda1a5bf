// Sun, sky light, haze and shadow, shared by every surface.

static const float3 SunColour = float3(3.3, 3.02, 2.55);

float3 skyColour(float3 direction) {
    float height = max(direction.y, 0);
    float3 colour = lerp(float3(0.085, 0.215, 0.56), float3(0.5, 0.7, 0.92), exp(-4.2 * height));
    return colour * lerp(1, 0.03, watch.x);
}

float sunShadow(float3 shadow) {
    float2 edge = abs(shadow.xy - 0.5);
    if (max(edge.x, edge.y) > 0.495 || shadow.z > 1) return 1;
    return shadowMap.SampleCmpLevelZero(shadeS, shadow.xy, shadow.z - 0.001);
}

float3 lit(float3 albedo, float3 normal, float shadow) {
    float3 sun = SunColour * lerp(1, 0.04, watch.x) * max(dot(normal, daylight.xyz), 0) * shadow;
    float3 sky = lerp(float3(0.3, 0.27, 0.2), float3(0.36, 0.56, 0.92), normal.y * 0.5 + 0.5);
    return albedo * (sun + sky * lerp(1, 0.04, watch.x));
}

float3 linearColour(float3 colour) { return pow(colour, 2.2); }

// A frame without atmosphere goes straight to the screen.
bool isPlain() { return massif.x == 1 || massif.x == 2 || massif.x == 8 || massif.x == 10; }
float3 screenColour(float3 light) {
    float3 x = pow(max(light, 0), 1.38);
    return pow(x / (x + 0.46), 1 / 2.2);
}
float4 surfaceColour(float3 light, float alpha) {
    return float4(isPlain() ? screenColour(light) : light, alpha);
}
