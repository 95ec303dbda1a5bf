// Built things, trunks, boulders and everything that moves.

// Owned by water.hlsl.
SurfacePoint foamPoint(SurfacePoint p, float3 drift);
// Owned by hall.hlsl.
float4 houseLight(float3 local, float3 normal);
void lightRoom(inout Surface s, float3 local, float3 normal, float4 house);

// Lines laid on a floor sink into it where they are hardly a pixel wide: they would break into dashes.
bool isLostLine(SurfacePoint p) {
    bool flat = p.normal.y > 0.99 && (isMaterial(p.material, Metal) || isMaterial(p.material, Paint));
    return flat && p.colour.a > 0 && 0.255 * p.colour.a < 1.3 * pixelSize(p.offset);
}

SurfacePoint terrain(MeshPoint v) {
    SurfacePoint p = surfacePoint(v.position, v.normal, v.colour, v.material);
    if (v.material == FlyingFoam) return foamPoint(p, v.normal);
    if (isLostLine(p)) return surfacePoint(v.position - float3(0, 0.03, 0), v.normal, v.colour, v.material);
    return p;
}

void addAsh(inout Surface s, float amount) {
    s.albedo = lerp(s.albedo, AshColour, amount * smoothstep(0.35, 0.85, s.normal.y));
}

bool isWater(float material) {
    return isAmong(material, RunnelWater, FountainJet) || isRunningWater(material);
}

// Rain soaks what stands outdoors and polishes all but bark; ash settles on it.
void addWeather(inout Surface s, float material) {
    float rain = wetness() * smoothstep(-0.2, 0.5, s.normal.y);
    if (any(s.metal > 0) || isWater(material)) return;
    s.albedo *= lerp(1, 0.62, rain);
    if (!isMaterial(material, Bark)) {
        s.coat = max(s.coat, 0.5 * rain);
        s.gloss = max(s.gloss, 150 * rain);
    }
    addAsh(s, fallenAsh());
}

// Waves of light run over the brass around a bell for as long as it sounds.
void addChime(inout Surface s, float3 offset) {
    float distance = length(offset - ringingBell()), near = ringing() * saturate(1 - distance / 7);
    if (near > 0) s.metal *= 1 + near * (1 + 1.6 * sin(31 * distance - 23 * weatherTime()));
}

// On the side of the drawn triangle that is seen. At a rim a smoothed normal may still point past the eye: it
// is bent back.
float3 towardsEye(SurfacePoint p) {
    float3 normal = normalize(p.normal), view = normalize(p.offset);
    if (dot(normal, triangleNormal(p.offset)) < 0) normal = -normal;
    return normalize(normal - max(dot(normal, view), 0) * view);
}

// The way that bark grows: its tint changes around a trunk, not along it.
float3 barkGrain(SurfacePoint p) {
    float tint = dot(p.colour.rgb, float3(1, 1.7, 2.3));
    return ddx(tint) * ddy(p.offset) - ddy(tint) * ddx(p.offset);
}
Surface barkAt(SurfacePoint p, float3 normal, float pixel, float3 grain) {
    return barkSurface(p.colour, linearColour(p.colour.rgb), 1024 * frac(wrappedEye() / 1024) + p.offset,
                       normal, pixel, grain);
}

// Counted from the mesh's own origin, so that patterns stay as the eye moves. What moves has none.
float3 patternPlace(SurfacePoint p) {
    float3 origin = model[3].xyz;
    return p.offset - origin + step(dot(origin, origin), 0) * 64 * frac(wrappedEye() / 64);
}

void lightByLamps(inout Surface s, SurfacePoint p, float3 normal) {
    s.lamps = lampLight(p.offset, normal);
    // A lamp is a glint in brass and in water, not a coat of light.
    s.lamps *= any(s.metal > 0) ? 0.45 : isWater(p.material) ? 0.2 : 1;
}

float4 shade(SurfacePoint p) : SV_TARGET0 {
    float3 normal = towardsEye(p), grain = barkGrain(p);
    if (isAmong(p.material, Weave, WovenStripe))  // the flat faces of a cloth join into soft folds
        normal = normalize(lerp(normal, -normalize(p.offset), 0.33));
    float pixel = pixelSize(p.offset);
    float2 reach = fwidth(p.offset.xy);
    bool paper = isPaperWindow(p.material);
    Surface s;
    if (paper)
        s = paperWindow(p);
    else if (isRunningWater(p.material))
        s = runningWater(p, normal, pixel);
    else if (isBlade(p.material))
        s = bladeSurface(p, normal, pixel);
    else if (isMaterial(p.material, Bark))
        s = barkAt(p, normal, pixel, grain);
    else
        s = surfaceOf(p.material, p.colour, patternPlace(p), normal, pixel, reach);
    if (isFur(p.material)) s.albedo *= furTone(p.offset, normal);
    if (isMaterial(p.material, SoftFlame)) {  // a flame reddens towards its rim
        float rim = 1 + dot(normal, normalize(p.offset));
        s.glow *= lerp(float3(1.2, 0.86, 0.4), float3(1, 0.34, 0.06), smoothstep(0.15, 0.75, rim));
    }
    float3 local = inHallFrame(p.offset - hallPlace());
    // Around its rooms; the paving that it stands on lies outside.
    bool inHall = all(abs(local - float3(0, 5.75, 0)) < float3(4.4, 5.55, 8.5));
    if (inHall && !paper) {
        float3 turned = inHallFrame(normal);
        float4 house = houseLight(local, turned);
        if (house.a >= 0.5) addWeather(s, p.material);
        lightRoom(s, local, turned, house);
    } else if (!paper) {
        addWeather(s, p.material);
        addChime(s, p.offset);
        lightByLamps(s, p, normal);
    }
    return checkedColour(surfaceLight(s, p.offset, p.position.xy), p);
}

// Trunks, boulders and what else comes and leaves with its land. A program that leaves out pixels lets cards
// write depth late, and much is lit in vain: all other things have their own.
float4 shadeGrown(SurfacePoint p) : SV_TARGET0 {
    float3 normal = towardsEye(p), grain = barkGrain(p), albedo = linearColour(p.colour.rgb);
    if (isMaterial(p.material, BoulderStone))  // blocks with flat faces, hardly rounded
        normal = normalize(lerp(triangleNormal(p.offset), normal, 0.25));
    float pixel = pixelSize(p.offset);
    Surface s;
    if (isMaterial(p.material, Bark))
        s = barkAt(p, normal, pixel, grain);
    else if (isStone(p.material))
        s = stoneOf(p.material, p.colour, albedo, patternPlace(p), normal, pixel);
    else
        s = plainOf(p.material, p.colour, albedo, normal);
    addWeather(s, p.material);
    lightByLamps(s, p, normal);
    float4 light = checkedColour(surfaceLight(s, p.offset, p.position.xy), p);
    if (beyondLand(p.offset, p.position.xy) || insideHall(p.offset)) discard;
    keepShare(p.position.xy);
    return light;
}
