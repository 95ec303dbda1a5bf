// The flying hall. Its shutters, slats, bells and needles are moved here, the same in both programs.

bool isSlat(uint mark) { return mark == DoorSlat || mark == SideSlat || mark == SternSlat; }

// Rails and slats of the shutters, by the top byte of their colour. Shut is how they are modelled.
float3 shutterPart(float3 p, uint mark) {
    const float2 window = float2(2.192, 0.98), stern = float2(2.015, 0.814);  // top, height
    const float doorTop = 2.54;
    float open = 1 - shuttersClosed();
    if (mark == SideRail || mark == SternRail) p.y += 0.8778 * open * (mark == SideRail ? window.y : stern.y);
    float top = mark == SideSlat ? window.x : mark == SternSlat ? stern.x : doorTop;
    if (isSlat(mark)) p.y = top - (top - p.y) * (1 - 0.8778 * open);
    if (mark == SpareCoil && coilStored() < 1) p = float3(0, 3, 0);  // the coil is not in its locker
    return p;
}

// Bells hang straight down however the hall leans, and trail behind when it slides.
float3 bellPart(float3 p, float pivot) {
    float3 down = -float3(model[0].y, model[1].y, model[2].y);
    down.x -= 0.35 * hallSideSpeed() + 0.03 * sin(2.6 * weatherTime() + 1.9 * floor(p.z * 0.75));
    return p + (pivot - p.y) * (down - float3(0, -1, 0));
}

// `share` 0 to 1 of the scale; the needle is modelled pointing up.
float3 needlePart(float3 p, float side, float share) {
    const float3 right = float3(1, 0, 0), up = GaugeUp;
    float angle = (saturate(share) - 0.5) * GaugeArc;
    float3 arm = p - float3(side * GaugeHub.x, GaugeHub.y + HouseLift, GaugeHub.z);
    float u = dot(arm, right), v = dot(arm, up);
    return p + (u * (cos(angle) - 1) + v * sin(angle)) * right + (v * (cos(angle) - 1) - u * sin(angle)) * up;
}

float3 bannerPart(float3 p) {
    float along = saturate((-6.36 - p.z) / 1.9), force = 0.06 + 0.08 * hallSpeed() + 0.006 * length(wind());
    p.x += force * along * sin(7 * along - 5.3 * weatherTime());
    p.y += 0.5 * force * along * sin(5 * along - 4.1 * weatherTime() + 1);
    return p;
}

float3 hallPoint(MeshPoint v) {
    uint mark = v.colour >> 24;
    if (isMaterial(v.material, HungBell))
        return bellPart(v.position, LowestBell + HouseLift + mark / BellStepsAMetre);
    if (isMaterial(v.material, HeightNeedle)) return needlePart(v.position, 1, hallHeight() / HighestOnGauge);
    if (isMaterial(v.material, SpeedNeedle))
        return needlePart(v.position, -1, hallSpeed() * 157 / FastestOnGauge);
    if (isMaterial(v.material, SternBanner)) return bannerPart(v.position);
    if (mark < SideRail) return v.position;
    // Rolled up, metal lines of slats would be finer than a pixel: from the top down they are pressed flat.
    bool metal = isSlat(mark) && isAmong(v.material, Metal, SlatEdge);
    if (metal) v.position.y = min(v.position.y, 4 * shuttersClosed());
    return shutterPart(v.position, mark);
}

SurfacePoint planking(MeshPoint v) { return surfacePoint(hallPoint(v), v.normal, v.colour, v.material); }

float4 sparDepth(MeshPoint v) : SV_Position {
    float4 p = mul(float4(hallPoint(v), 1), model);
    return mul(float4(p.xyz, 1), lightVP);
}

// The light of the hall's own lamps in rgb, in alpha the share of open sky: vimana/house_light.h tells
// what its texels hold.
float4 houseLight(float3 local, float3 normal) {
    float3 at = (local + 0.124 * normal - HouseLightCorner) / HouseLightPitch,
           texel = at / float3(HouseLightWidth, HouseLightHeight, HouseLightDepth);
    float4 stored = houseLamp.SampleLevel(repeatS, clamp(texel, 0.008, 0.992), 0);
    return stored * stored * float4(BrightestHouseLight.xxx, 1);
}

// A damaged hull is scorched: spots of soot at first, in the end all over. Under the roofs, where its pilot
// has to find the stairs, there is little: it would be too dark there.
void addScorch(inout Surface s, float3 local, float openSky) {
    float damage = 1 - hullWhole();
    if (!isOn(damage, local)) return;
    float2 at = local.zy + 0.7 * local.x;
    float whole = 0.6 * noiseAt(at / 1.3) + 0.3 * noiseAt(at / 0.35) + 0.1 * noiseAt(at / 0.08);
    float soot = smoothstep(0, 0.25, 1.1 * damage - whole) * smoothstep(0.25, 0.7, openSky);
    s.albedo = lerp(s.albedo, 0.25 * luminance(s.albedo) + 0.015, 0.8 * soot);
    s.metal *= 1 - 0.7 * soot;
    s.coat *= 1 - soot;
}

// Floors and fields below send light up under the roofs; rooms pass on what their windows let in.
void lightRoom(inout Surface s, float3 local, float3 normal, float4 house) {
    float room = smoothstep(0.25, 0.05, house.a) * smoothstep(3, 2.7, local.y);
    float passed = (0.22 + 1.1 * sqrt(house.a)) * (1 - 0.4 * shuttersClosed());
    s.occlusion *= lerp(lerp(house.a, 1.3 * sqrt(house.a) + 0.2, saturate(0.5 - normal.y)), passed, room);
    s.lamps = house.rgb * max(lampsLit(), max(0.25 * storm(), 0.6 * room));
}

// Joins the two tones of the deck: see DeckTones.
float4 deckColour(SurfacePoint p) {
    float3 one = unpackColour(DeckTones[0]).rgb, other = unpackColour(DeckTones[1]).rgb;
    float3 even = (one + other) / 2, away = abs(p.colour.rgb - even);
    bool deck = isMaterial(p.material, Timber) && abs(p.local.y - 2.7) < 0.05 &&
                all(away < 0.51 * abs(one - other) + 0.002);
    return deck ? float4(even, p.colour.a) : p.colour;
}

float4 lacquer(SurfacePoint p, bool front : SV_IsFrontFace) : SV_TARGET0 {
    float3 normal = normalize(p.normal);
    if (!front) normal = -normal;
    float3 local = inHallFrame(normal);
    Surface s = surfaceOf(p.material, deckColour(p), p.local, local, pixelSize(p.offset), fwidth(p.local.xy));
    s.normal = normal;
    float4 house = houseLight(p.local, local);
    addScorch(s, p.local, house.a);
    addAsh(s, 0.8 * ashOnHall() * smoothstep(0.1, 0.6, house.a));
    lightRoom(s, p.local, local, house);
    return checkedColour(surfaceLight(s, p.offset, p.position.xy), p);
}

// Its storeys as water shows them, from the top: half the width, lower and upper end, how solid.
static const float4 HallStoreys[5] = {float4(3.7, 7.4, 8.2, 1), float4(3.2, 5.9, 7.4, 0.3),
                                      float4(3.9, 5.1, 5.9, 1), float4(3.3, 3.5, 5.1, 0.3),
                                      float4(3.5, 0.3, 3.5, 1)};

// The hall as calm water shows it: its storeys and its lamps along a mirrored ray.
float3 pastHall(float3 light, float3 from, float3 ray) {
    float3 start = inHallFrame(from - hallPlace()), way = inHallFrame(ray);
    float closest = -dot(start, way);
    float3 beside = start + max(closest, 0) * way - float3(0, 4, 0);
    if (closest < 0 || dot(beside, beside) > 14 * 14) return light;
    float lit = lampsLit();
    float3 shine = ambientLight(float3(0, 0, 0)) + 0.25 * sunColour();
    for (int i = 0; i < 5; ++i) {
        float4 storey = HallStoreys[i];
        float2 ends = i < 2 ? float2(-6.5, 1.7) : float2(-8, 8);
        float3 a = (float3(-storey.x, storey.y, ends.x) - start) / way;
        float3 b = (float3(storey.x, storey.z, ends.y) - start) / way, near = min(a, b), far = max(a, b);
        float enters = max(max(near.x, near.y), near.z), inside = min(min(far.x, far.y), far.z) - enters;
        float height = start.y + enters * way.y;
        float bands = smoothstep(0.25, 0.15, abs(height - 1.1)) + smoothstep(0.2, 0.1, abs(height - 2.7));
        float blue = i < 4 ? 0.6 : bands;
        float3 paint = lerp(float3(0.20, 0.06, 0.03), float3(0.03, 0.03, 0.07), blue);
        if (enters == near.y) paint = float3(0.07, 0.05, 0.045);  // seen from below
        float3 shown = paint * shine + LampColour * 0.25 * lit * (storey.w < 1);
        light = lerp(light, shown, storey.w * smoothstep(0, 0.4, inside));
    }
    for (int j = 0; j < 4; ++j) {
        float3 lamp = DeckLanterns[j] - start, miss = lamp - dot(lamp, way) * way;
        light += LampColour * lit * 2.5 * exp(-dot(miss, miss) * 14);
    }
    return light;
}
