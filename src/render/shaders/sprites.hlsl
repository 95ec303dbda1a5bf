// Rain, ash, lightning and the halos of lamps: drawn last, over the finished picture. Their corners stand in
// place of normals, from -1 to 1: x across, y along.

struct SpriteLook {
    float3 light;
    float alpha;
};

// Streaks that fade at both ends. By day one sees them only just; lamps and lightning show them.
SpriteLook rainLook(SurfacePoint p, float2 at) {
    float3 air = 0.55 * zenithColour() + 0.75 * horizonColour();
    float3 lamps = 0.9 * lampLight(p.offset, 0), flash = 14 * flashLight();
    float shown = lerp(0.3, 0.62, night()) + 4 * luminance(lamps) + 9 * flashAtEye();
    float across = 1 - at.x * at.x, along = saturate(1 - at.y * at.y);
    SpriteLook look = {air * lerp(1.25, 2.2, night()) + lamps + flash,
                       across * along * sqrt(along) * min(shown, 1)};
    return look;
}

// Soft flakes of irregular shape, lit as the land is, only more. Embers glow in a dark rim.
SpriteLook ashLook(SurfacePoint p, float2 at) {
    float angle = atan2(at.y, at.x), turn = 40 * p.colour.a;
    float reach = length(at) * (1.15 + 0.16 * sin(3 * angle + turn) + 0.1 * sin(5 * angle - 2 * turn));
    float3 albedo = linearColour(p.colour.rgb);
    bool ember = p.colour.r > 0.95;
    float3 light =
        albedo * (2.6 * ambientLight(float3(0, 1, 0)) + 0.8 * sunColour() + 3 * lampLight(p.offset, 0));
    if (ember)
        light = lerp(float3(2.6, 0.75, 0.08), float3(0.05, 0.012, 0.005), smoothstep(0.35, 0.8, reach)) /
                exposure();
    SpriteLook look = {light, smoothstep(1, ember ? 0.75 : 0.35, reach)};
    return look;
}

// A white core in a narrow blue rim.
SpriteLook boltLook(float2 at) {
    float core = smoothstep(0.55, 0.2, abs(at.x)), rim = saturate(1 - abs(at.x));
    SpriteLook look = {lerp(float3(0.35, 0.6, 1.6), float3(7, 7.5, 8), core) / exposure(),
                       max(core, rim * rim)};
    return look;
}

// Small and round in clear air; rain carries the light farther out.
SpriteLook haloLook(float2 at) {
    float open = saturate(1 - dot(at, at)), wet = rain();
    float glow = pow(open, lerp(6, 3, wet)), heart = pow(open, 24);
    SpriteLook look = {lerp(float3(1.5, 0.2, 0.004), float3(3.2, 1.5, 0.3), heart) / exposure(),
                       saturate(2.1 * glow)};
    return look;
}

SpriteLook spriteLook(SurfacePoint p) {
    float2 at = p.normal.xy;
    if (upTo(p.material, RainDrop)) return rainLook(p, at);
    if (upTo(p.material, AshFlake)) return ashLook(p, at);
    if (upTo(p.material, LightningBolt)) return boltLook(at);
    return haloLook(at);
}

// What stands before a sprite hides it; what it touches cuts no edge into it.
float4 sprite(SurfacePoint p) : SV_TARGET0 {
    float behind = viewDepth(frontZ.Load(int3(p.position.xy, 0)).r) - dot(p.offset, viewDir.xyz);
    if (behind <= 0) discard;
    SpriteLook look = spriteLook(p);
    float soft = upTo(p.material, LightningBolt) ? 0.05 : 0.25;
    float2 corner = p.position.xy * pixelShare() * 2 - 1;
    ScreenPoint seen = {p.position, float2(corner.x, -corner.y)};
    return float4(developed(throughAir(look.light, p.offset), seen),
                  look.alpha * p.colour.a * saturate(behind / soft));
}
