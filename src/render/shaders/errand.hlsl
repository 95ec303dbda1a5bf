// What the errand with the white ferry shows: paper windows with a shadow play, running water, young leaves.

// ---- Shadows on paper, in metres along and above the sill; the family walks to the left

float oval(float2 at, float2 centre, float2 radii) {
    float2 from = (at - centre) / radii;
    float reach = length(from);
    return reach * (reach - 1) / max(length(from / radii), 0.001);
}
float stroke(float2 at, float2 a, float2 b, float widthA, float widthB) {
    float2 way = b - a, from = at - a;
    float along = saturate(dot(from, way) / dot(way, way));
    return length(from - along * way) - lerp(widthA, widthB, along);
}
// Both, with a smooth bend of width `soft` where they meet.
float joined(float a, float b, float soft) {
    float near = max(soft - abs(a - b), 0) / soft;
    return min(a, b) - near * near * soft / 4;
}

static const float2 HeldHands = float2(-0.045, 0.235);  // when they walk

// Kneeling, with a hand on her child's shoulder; then she rises and turns to go. 0.66 m high.
float motherShape(float2 at, float going) {
    float shape = oval(at, float2(lerp(0.28, 0.235, going), 0.02), float2(lerp(0.225, 0.15, going), 0.16));
    shape = joined(shape, stroke(at, float2(0.255, 0.14), float2(0.22, 0.37), 0.1, 0.072), 0.1);
    shape = joined(shape, oval(at, float2(0.215, 0.41), float2(0.1, 0.056)), 0.06);
    shape = joined(shape, stroke(at, float2(0.205, 0.43), float2(0.19, 0.53), 0.036, 0.032), 0.05);
    shape = joined(shape, oval(at, float2(0.18, 0.572), float2(0.058, 0.068)), 0.02);
    shape = joined(shape, oval(at, float2(0.123, 0.562), float2(0.016, 0.012)), 0.02);  // nose
    shape = joined(shape, oval(at, float2(0.248, 0.606), float2(0.04, 0.037)), 0.016);  // knot of hair
    float2 hand = lerp(float2(-0.085, 0.276), HeldHands, going);
    float2 elbow = lerp(float2(0.06, 0.262), float2(0.085, 0.28), going);
    shape = joined(shape, stroke(at, float2(0.155, 0.4), elbow, 0.042, 0.032), 0.05);
    return joined(shape, stroke(at, elbow, hand, 0.032, 0.023), 0.03);
}

float2 childsHand(float lifted, float going) {
    return lerp(float2(-0.25, 0.15), float2(-0.3, 0.42), lifted) + float2(-0.02, 0) * going;
}

// 0.44 m high.
float childShape(float2 at, float lifted, float going) {
    float shape = oval(at, float2(-0.16, 0.01), float2(0.12, 0.13));
    shape = joined(shape, stroke(at, float2(-0.155, 0.08), float2(-0.152, 0.235), 0.075, 0.052), 0.08);
    shape = joined(shape, stroke(at, float2(-0.152, 0.25), float2(-0.155, 0.32), 0.03, 0.026), 0.04);
    shape = joined(shape, oval(at, float2(-0.16, 0.357), float2(0.055, 0.058)), 0.016);
    shape = joined(shape, oval(at, float2(-0.125, 0.412), float2(0.025, 0.023)), 0.016);  // its plait
    float2 hand = childsHand(lifted, going), elbow = float2(-0.25, lerp(0.17, 0.25, lifted));
    shape = joined(shape, stroke(at, float2(-0.185, 0.245), elbow, 0.03, 0.024), 0.04);
    shape = joined(shape, stroke(at, elbow, hand, 0.024, 0.018), 0.02);
    float2 other = lerp(float2(-0.1, 0.16), HeldHands, going);
    return joined(shape, stroke(at, float2(-0.12, 0.245), other, 0.028, 0.019), 0.03);
}

// A young tree in its pot, in the middle of a window.
float saplingShape(float2 at, float height) {
    float shape = stroke(at, float2(0, 0.02), float2(0, 0.1), 0.06, 0.075);
    float sway = 0.012 * sin(1.3 * weatherTime() + 20 * height) * at.y;
    at.x = at.x + sway - 0.05 * at.y * at.y;
    shape = min(shape, stroke(at, float2(0, 0.1), float2(0, height), 0.008, 0.004));
    for (int i = 0; i < 4; ++i) {
        float rise = height * (0.42 + 0.17 * i), reach = 0.105 - 0.017 * i;
        float2 folded = float2(abs(at.x), at.y - rise - (at.x > 0 ? 0.025 : 0));
        shape =
            min(shape, oval(mul(folded - float2(0.62 * reach, 0.35 * reach), float2x2(0.87, -0.5, 0.5, 0.87)),
                            0, float2(0.6 * reach, 0.2 * reach)));
    }
    return shape;
}

// ---- Windows. A vertex carries no normal and no colour there, but the play.

struct ShadowPlay {
    float2 at;    // metres from the middle of the family, above the sill
    float here;   // share of the family behind this window
    float faces;  // how close they are to the paper: their edges grow sharp
    float going, coil, lamp;
};

bool isPaperWindow(float material) { return isAmong(material, SaplingWindow, PaperWindow); }

ShadowPlay shadowPlay(SurfacePoint p) {
    ShadowPlay play = {
        float2(-p.normal.x, p.normal.y), p.normal.z, p.colour.r, p.colour.g, p.colour.b, p.colour.a};
    return play;
}

// 1 where the family darkens the paper.
float familyShadow(ShadowPlay play, float pixel) {
    if (abs(play.at.x) > 0.6 || play.here <= 0) return 0;
    float2 at = play.at;
    at.y -= 0.012 * smoothstep(0.6, 0.8, play.going) * abs(sin(4.6 * weatherTime()));  // their steps
    float shape = min(motherShape(at, play.going), childShape(at, play.lamp, play.going));
    float soft = max(lerp(0.034, 0.007, play.faces), 0.7 * pixel);
    return smoothstep(soft, -0.5 * soft, shape) * play.here;
}

float saplingShadow(float2 at, float pixel) {
    float window = round(at.x / 1.256);  // from pillar to pillar
    if (abs(window) < 1 || abs(window) > 2) return 0;
    float shape = saplingShape(float2(at.x - 1.25 * window, at.y), 0.42 + 0.07 * sin(5 * window));
    float soft = max(0.016, 0.7 * pixel);
    return 0.75 * smoothstep(soft, -soft, shape);
}

Surface paperWindow(SurfacePoint p) {
    float3 normal = normalize(cross(ddx(p.offset), ddy(p.offset)));
    if (dot(normal, p.offset) > 0) normal = -normal;
    ShadowPlay play = shadowPlay(p);
    float pixel = pixelSize(p.offset), family = familyShadow(play, pixel), shadow = family;
    if (isMaterial(p.material, SaplingWindow))
        shadow = max(shadow, saplingShadow(play.at, pixel) * (1 - play.going));

    // Fibres, and light that is strongest in the middle of the room.
    float fibres = noiseAt(play.at * float2(9, 60)) * 0.6 + noiseAt(play.at * float2(70, 14)) * 0.4;
    float paper = lerp(1, 0.82 + 0.36 * fibres, drawable(0.03, pixel)) * (1.1 - 0.5 * abs(play.at.y - 0.35));
    Surface s = plainSurface(float3(0.44, 0.31, 0.165) * paper * (1 - 0.78 * shadow), normal);
    float3 light = float3(1, 0.34, 0.07) * lerp(0.3, 1.55, lampsLit()) * paper * (1 - 0.96 * shadow);

    // The lamp that the child lifts, and the coil's light from below.
    float2 fromLamp = play.at - childsHand(play.lamp, play.going) - float2(-0.004, 0.03);
    float lamp2 = dot(fromLamp, fromLamp), lit = play.lamp * play.here * lerp(0.6, 1, lampsLit());
    light += lit * (float3(2.6, 2.2, 1.5) * smoothstep(0.0009, 0.0003, lamp2) +
                    float3(1.1, 0.5, 0.12) * (1 - 0.6 * family) * exp(-lamp2 / 0.012));
    light += 0.16 * play.coil * float3(0.1, 0.8, 0.7) * (1 - shadow) * saturate(1 - 1.6 * play.at.y);

    // Far away only the band of lit windows remains, as on the other boats. The glass brings the play back.
    float distance = length(p.offset) * length(top.xyz) / 0.5763;
    float far = smoothstep(75, 98, distance);
    Surface band =
        surfaceOf(BoatLamp, play.coil > 0.9 ? float4(1, 0.706, 0.322, 0) : float4(0.796, 0.42, 0.208, 0),
                  p.offset, normal, pixel, 0);
    float remains = 1 - 0.8 * family * smoothstep(110, 98, distance);
    s.albedo = lerp(s.albedo, band.albedo * remains, far);
    s.glow = lerp(light / exposure(), band.glow * remains, far);
    return s;
}

// ---- Running water: the channel at Rain House, what spills into it, and its drops

static const float3 WaterAhead = float3(1, 0.36, 0.06), WaterHere = float3(0.16, 0.85, 0.75);

// Metres behind the first water.
float behindTongue(float3 place) { return channelWater() - 9.19 - (place.z + 288); }

// The four lamp posts of each landing stage.
float stageLamps(float3 place, float3 normal) {
    float sum = 0;
    float3 local = place - (place.x > -3000 ? RainHouseStage : WindStepsStage);
    if (defaultWorld() <= 0 || dot(local, local) > 14 * 14) return sum;
    for (int i = 0; i < 4; ++i) sum += lanternAt(StageLamps[i] - local, normal);
    return sum;
}

// Four pairs of lanterns beside the channel.
float3 channelLamps(float3 place, float3 normal) {
    float3 local = place - float3(-1468.9267, 1316, -288);
    float3 light = 0;
    if (defaultWorld() <= 0 || abs(local.x) > 4 || abs(local.y) > 4 || abs(local.z - 3.5) > 14) return light;
    for (int i = 0; i < 8; ++i) {
        float3 way = ChannelLamps[i] - local;
        float share = dot(way, way);
        light += (channelWater() - 9.19 > ChannelLamps[i].z ? WaterHere : WaterAhead) *
                 max(0.35 + 0.65 * dot(way, normal) * rsqrt(share), 0) / (0.08 + 4 * share * (1 + share));
    }
    return light * lerp(0.12, 0.5, lampsLit()) / exposure();
}

bool isRunningWater(float material) { return isAmong(material, RunningWater, WaterSpray); }

Surface runningWater(SurfacePoint p, float3 normal, float pixel) {
    float3 place = eyePlace() + p.offset;
    if (isMaterial(p.material, WaterSpray)) return plainSurface(float3(0.75, 0.82, 0.82), normal);
    bool sheet = isMaterial(p.material, WaterSheet);
    float2 at = float2(place.x, (place.z - 1.1 * weatherTime()) / 2.6);
    float2 ripples = waveSlopes.SampleLevel(repeatS, at / 0.9, log2(max(256 * pixel / 0.9, 1))).xy +
                     waveSlopes.SampleLevel(repeatS, at.yx / 0.37 + 0.3, log2(max(256 * pixel / 0.37, 1))).zw;
    float foam = smoothstep(0.4, 0.12, behindTongue(place) + 0.12 * (noiseAt(place.xz * 23) - 0.5));
    if (sheet) foam = 0.25 + 0.6 * noiseAt(float2(place.x * 31, 5 * (place.y + 1.3 * weatherTime())));
    Surface s = plainSurface(lerp(float3(0.022, 0.05, 0.052), 0.75, foam),
                             normalize(normal + 0.2 * (1 - foam) * float3(ripples.x, 0, ripples.y)));
    s.glow = 0.25 * (1 - foam) * channelLamps(place, float3(0, 1, 0));  // the water glows with them
    s.coat = 1 - foam;
    s.gloss = 260;
    return s;
}

// ---- Leaves and petals of the family's saplings. The colour's A byte runs along them.

Surface bladeSurface(SurfacePoint p, float3 normal, float pixel) {
    bool petal = !upTo(p.material, SaplingLeaf + AcrossBlade);
    float across = abs(p.material - (petal ? SaplingPetal : SaplingLeaf)) / AcrossBlade, along = p.colour.a;
    float3 albedo = linearColour(p.colour.rgb);
    float near = drawable(0.012, pixel);
    float rib = smoothstep(0.16, 0.05, across), vein = abs(frac(7 * along - 1.6 * across) - 0.5);
    if (petal)
        albedo = lerp(albedo, albedo * float3(1, 0.72, 0.45), smoothstep(0.35, 0, along));
    else
        albedo *= 1 + near * (0.5 * rib - 0.25 * smoothstep(0.2, 0.05, vein) * (1 - rib)) - 0.2 * across;
    Surface s = plainSurface(albedo, normal);
    s.through = petal ? 0.5 : 0.65;
    s.coat = petal ? 0 : 0.35;
    s.gloss = 40;
    return s;
}
