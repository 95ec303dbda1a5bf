// The flying hall. Its shutters, slats, bells and needles are moved here, the same in both programs.

// Rails and slats of the shutters, by the top byte of their colour. Shut is how they are modelled.
float3 shutterPart(float3 p, uint mark) {
    const float2 window = float2(4.292, 0.98), stern = float2(4.115, 0.814);  // top, height
    const float doorTop = 2.54;
    float open = 1 - occupant.x;
    if (mark == 0xF7 || mark == 0xF8) p.y += 0.8778 * open * (mark == 0xF7 ? window.y : stern.y);
    float top = mark == 0xFA ? window.x : mark == 0xFB ? stern.x : doorTop;
    if (mark >= 0xF9 && mark <= 0xFB) p.y = top - (top - p.y) * (1 - 0.8778 * open);
    if (mark == 0xFC && occupant.y < 1) p = float3(0, 3, 0);  // the coil is not in its locker
    return p;
}

// Bells hang straight down however the hall leans, and trail behind when it slides.
float3 bellPart(float3 p, float pivot) {
    float3 down = -float3(model[0].y, model[1].y, model[2].y);
    down.x -= 0.35 * passage.z + 0.03 * sin(2.6 * eyeTime.w + 1.9 * floor(p.z * 0.75));
    return p + (pivot - p.y) * (down - float3(0, -1, 0));
}

// `share` 0 to 1 of the scale; the needle is modelled pointing up.
float3 needlePart(float3 p, float hub, float share) {
    const float3 right = float3(1, 0, 0), up = float3(0, 0.93969, 0.34202);
    float angle = (saturate(share) - 0.5) * 4.64;
    float3 arm = p - float3(hub, 3.516, 5.881);
    float u = dot(arm, right), v = dot(arm, up);
    return p + (u * (cos(angle) - 1) + v * sin(angle)) * right + (v * (cos(angle) - 1) - u * sin(angle)) * up;
}

float3 bannerPart(float3 p) {
    float along = saturate((-6.36 - p.z) / 1.9), force = 0.06 + 0.08 * passage.x + 0.006 * length(season.xyz);
    p.x += force * along * sin(7 * along - 5.3 * eyeTime.w);
    p.y += 0.5 * force * along * sin(5 * along - 4.1 * eyeTime.w + 1);
    return p;
}

float3 hallPoint(MeshPoint v) {
    uint mark = v.colour >> 24;
    if (isMaterial(v.material, 2.246)) return bellPart(v.position, 5.01 + mark / 300.0);
    if (isMaterial(v.material, 2.319)) return needlePart(v.position, 0.378, passage.w / 32);
    if (isMaterial(v.material, 2.289)) return needlePart(v.position, -0.378, passage.x * 157 / 160);
    if (isMaterial(v.material, 1.353)) return bannerPart(v.position);
    return mark >= 0xF7 ? shutterPart(v.position, mark) : v.position;
}

SurfacePoint planking(MeshPoint v) { return surfacePoint(hallPoint(v), v.normal, v.colour, v.material); }

float4 sparDepth(MeshPoint v) : SV_Position {
    float4 p = mul(float4(hallPoint(v), 1), model);
    return mul(float4(p.xyz, 1), lightVP);
}

// The light of the hall's own lamps in rgb, in alpha the share of open sky.
float4 houseLight(float3 local, float3 normal) {
    float3 texel = (12.5 * (local + 0.124 * normal) + float3(56, 3, 108)) / float3(112, 148, 216);
    float4 stored = houseLamp.SampleLevel(repeatS, clamp(texel, 0.008, 0.992), 0);
    return stored * stored * float4(4, 4, 4, 1);
}

// A damaged hull is scorched: spots of soot at first, in the end all over.
void addScorch(inout Surface s, float3 local) {
    float damage = 1 - occupant.z;
    if (!isOn(damage, local)) return;
    float2 at = local.zy + 0.7 * local.x;
    float whole = 0.6 * noiseAt(at / 1.3) + 0.3 * noiseAt(at / 0.35) + 0.1 * noiseAt(at / 0.08);
    float soot = smoothstep(0, 0.25, 1.1 * damage - whole);
    s.albedo = lerp(s.albedo, 0.25 * luminance(s.albedo) + 0.015, 0.8 * soot);
    s.metal *= 1 - 0.7 * soot;
    s.coat *= 1 - soot;
}

float4 lacquer(SurfacePoint p, bool front : SV_IsFrontFace) : SV_TARGET0 {
    float3 normal = normalize(p.normal);
    if (!front) normal = -normal;
    float3 local = inHallFrame(normal);
    Surface s = surfaceOf(p.material, p.colour, p.local, local, pixelSize(p.offset));
    s.normal = normal;
    float4 house = houseLight(p.local, local);
    if (house.a > 0.1) addScorch(s, p.local);
    addAsh(s, 0.8 * stormInfo.w * smoothstep(0.1, 0.6, house.a));
    // Floors and fields below send light up under the roofs; rooms pass on what their windows let in.
    float room = smoothstep(0.25, 0.05, house.a) * smoothstep(3, 2.7, p.local.y);
    float passed = (0.22 + 1.1 * sqrt(house.a)) * (1 - 0.4 * occupant.x);
    s.occlusion *= lerp(lerp(house.a, sqrt(house.a) * 0.8 + 0.12, saturate(0.5 - local.y)), passed, room);
    s.lamps = house.rgb * max(lampsLit(), max(0.25 * stormInfo.y, 0.6 * room));
    return checkedColour(surfaceLight(s, p.offset, p.position.xy), p);
}

// The hall as calm water shows it: its body, its lit decks and its lamps along a mirrored ray.
float3 pastHall(float3 light, float3 from, float3 ray) {
    const float3 low = float3(-3.5, 0.3, -8), high = float3(3.5, 7.6, 8);
    float3 start = inHallFrame(from - craft.xyz), way = inHallFrame(ray);
    float closest = -dot(start, way);
    float3 beside = start + max(closest, 0) * way - float3(0, 4, 0);
    if (closest < 0 || dot(beside, beside) > 14 * 14) return light;
    float3 a = (low - start) / way, b = (high - start) / way, near = min(a, b), far = max(a, b);
    float enters = max(max(near.x, near.y), near.z), leaves = min(min(far.x, far.y), far.z);
    float lit = lampsLit();
    if (leaves > enters) {
        float height = start.y + enters * way.y;
        float3 body = float3(0.16, 0.055, 0.03) * (ambientLight(float3(0, 0, 0)) + 0.2 * sunColour());
        float decks = smoothstep(2.9, 3.3, height) * smoothstep(5.2, 4.8, height) +
                      smoothstep(5.9, 6.2, height) * smoothstep(7.4, 6.9, height);
        light = lerp(light, body + LampColour * 0.12 * lit * decks,
                     smoothstep(0, 1.5, leaves - enters) * (1 - 0.6 * decks));
    }
    for (int i = 0; i < 4; ++i) {
        float3 lamp = HallLamps[i] - start, miss = lamp - dot(lamp, way) * way;
        light += LampColour * lit * 2.5 * exp(-dot(miss, miss) * 14);
    }
    return light;
}
