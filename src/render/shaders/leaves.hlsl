// Crowns, shrubs and grass: cards cut out by leafMap. The same points in every pass.
#include "../../world/vegetation/leaf_balls.h"

// Tips give way to the wind, each tree in its own time; a breath of air is always there.
float3 sway(float3 offset, float along) {
    float3 place = wrappedEye() + offset;
    float speed = 0.8 + length(wind()), own = dot(place, float3(0.31, 0.17, 0.23));
    float slow = sin(0.9 * weatherTime() + 0.05 * (place.x + place.z)),
          quick = sin(3 * weatherTime() + 6.28 * own);
    float3 way = wind() / speed + float3(0.4, 0, 0.2);
    return 0.012 * speed * along * (way * (0.6 + slow) + 0.5 * quick * float3(0.6, 0.4, -0.7));
}

// The length of a normal says how deep a leaf lies: 0 in the middle of a crown, 0.88 at its skin. Those of
// plants on the ground have length 1.
bool inCrown(float3 normal) { return dot(normal, normal) < 0.86; }

// Far off a ball of small leaves takes a card's place, and faces the eye or the light. Both are small for a
// moment while they change.
void rollUp(inout LeafPoint o, MeshPoint v, bool fromLight) {
    float ball = BallNumbers * frac(v.material), side = MostBallSide * frac(ball);
    uint numbers = ball, reach = numbers % StaysFar;
    if (reach == 0) return;
    float3 way = (int3(asuint(v.normal) << 16) >> 16) / BallStepsAMetre, middle = o.offset + way;
    float past = (length(middle) - reach) / 1.2, size = saturate(abs(past));
    if (past < 0) {
        o.offset = lerp(middle, o.offset, size);
        o.leaf.w = numbers & Conifer ? -1 : 0;
        return;
    }
    float own = frac((v.colour & 0xFFFF) * 0.618034), pixel = pixelSize(middle) / CoarsePixel;
    size *= numbers & StaysFar ? 1 + 0.3 * saturate(4 * pixel - 3) : saturate(10 - 10 * pixel - 2 * own);
    float3 towards = fromLight ? towardsLight() : -normalize(middle);
    float3 right = normalize(cross(float3(0.01, 1, 0), towards)), up = cross(towards, right);
    float2 at = o.leaf.xy - 0.5, turn = float2(cos(6.28 * own), sin(6.28 * own));
    if (numbers & Conifer)
        up *= sqrt(0.2 + 0.8 * towards.y * towards.y);  // flat boughs
    else
        at = at.x * turn + at.y * float2(-turn.y, turn.x);
    float3 aside = at.x * right + at.y * up;
    // From the middle its shadow would cut the ball in half.
    o.offset = middle + size * side * (aside + (fromLight ? -0.22 : 0.1) * towards);
    // The corners have moved inside the crown.
    o.normal += 0.7 * (aside + way / max(side, 0.1));
    o.normal *= min(0.88 * rsqrt(dot(o.normal, o.normal)), 1);
    o.leaf.z = o.leaf.z == 7 ? 7 : 1;  // with blossoms, or without
    o.leaf.w = 0.1 + own;
}

LeafPoint leafPoint(MeshPoint v, bool fromLight) {
    LeafPoint o;
    uint place = v.colour >> 28;  // row + 12 x right edge
    o.leaf = float4(place >= 12 ? 1 : 0, (place % 12) / 3.0, clamp(floor(v.material) - LeafCard, 0, 10), 0);
    float corner = place - 1.0 - FirstBallCorner;
    if (abs(corner) < 1.5) o.leaf.xy = 0.5 + BallRim / 2 * float2(1.732 * corner, 2 - 3 * abs(corner));
    o.offset = mul(float4(v.position, 1), model).xyz;
    o.normal = mul(float4(v.normal, 0), model).xyz;
    rollUp(o, v, fromLight);
    o.offset += sway(o.offset, o.leaf.y);
    o.position = mul(float4(o.offset, 1), fromLight ? lightVP : vp);
    o.colour = float4(unpackColour(v.colour).rgb, (v.colour >> 24 & 15) / 15.0);
    return o;
}

LeafPoint leaves(MeshPoint v) { return leafPoint(v, false); }
LeafPoint leafDepth(MeshPoint v) { return leafPoint(v, true); }

// How a pixel sees a leaf card.
struct LeafSurface {
    float2 at;
    float layer;   // of leafMap
    float size;    // of the card, pixels
    float wide;    // across the stem, pixels
    float facing;  // 1 seen from the front, 0 from its edge
    float fine;    // 1 where painted leaves, as large as hands, give way to a whole spray of small ones
    float closed;  // 1 deep in a crown, where gaps between leaves would only show more leaves; not at the eye
    float mip, fineMip;  // whole numbers, but for tufts: one picture to read in place of two
    float ball;          // 1 in the middle of a ball of leaves, 0 at its rim; -9 on a card
};

// Blotches from 0 to 1, cheaper than noise; one or two a unit.
float blotch(float2 at) {
    float2 wave = abs(frac(float2(at.x + 0.4 * at.y, at.y - 0.3 * at.x)) - 0.5);
    return wave.x + wave.y;
}

bool isTuft(LeafSurface card) { return card.layer > 3.5 && card.layer < 6.5; }

// `soft`: how many mips coarser than the pixels. Outlines are read so: finer gaps before the sky would
// sparkle with every step.
LeafSurface leafCard(LeafPoint p, float soft) {
    LeafSurface card;
    card.at = clamp(p.leaf.xy, 0.014, 0.986);  // at the very edge the stem would show at the tip
    card.layer = round(p.leaf.z);
    // The pixel covers an ellipse of the card, and a long one where it sees the card from its edge.
    float2 right = ddx(p.leaf.xy), down = ddy(p.leaf.xy);
    float area = abs(right.x * down.y - right.y * down.x) + 1e-12;
    float mean2 = 0.5 * (dot(right, right) + dot(down, down));
    float longer2 = mean2 + sqrt(max(mean2 * mean2 - area * area, 0)) + 1e-12;
    card.size = rsqrt(area);
    card.wide = rsqrt(right.x * right.x + down.x * down.x + 1e-12);
    card.facing = area / longer2;
    float from = p.leaf.w < 0 ? 200 : 40;  // conifers later: their twigs before the sky would get thin
    card.fine = !simplePicture && p.leaf.w <= 0 && (card.layer < 1.5 || card.layer > 6.5)
                    ? saturate((card.size - from) / (from + 20))
                    : 0;
    card.closed =
        inCrown(p.normal) ? saturate(1.9 - 2 * length(p.normal)) * saturate(2 - card.size / 130) : 0;
    card.mip = 9 + 0.5 * (soft + log2(longer2));
    if (!isTuft(card)) card.mip = round(card.mip);  // tufts, before one's feet, would change shape in steps
    card.fineMip = round(10.9 + 2 * soft + 0.25 * log2(area * longer2));
    card.ball = -9;
    if (p.leaf.w > 0) {  // each ball shows a part of its own of a spray
        float2 aside = 2 * p.leaf.xy - 1;
        card.ball = 1 - dot(aside, aside);
        card.at = 2.9 * p.leaf.xy + p.leaf.w * float2(7.1, 3.7);
        card.mip = round(9.9 + soft - log2(card.size));
    }
    return card;
}

// A spray of small leaves. Of its wood, which would be planks close by, only the lighter middle stays: that of
// the stem, at u = 0.5, is painted lighter than that of limbs. Where wood goes, the leaf beside it shows.
float4 smallSpray(float2 at, float mip) {
    float4 texel = leafMap.SampleLevel(repeatS, float3(at, 1), mip);
    float least = lerp(0.48, 0.4, smoothstep(0.05, 0.07, abs(frac(at.x) - 0.5)));
    float gone = texel.g * (1 - smoothstep(least, least + 0.03, texel.r));
    if (gone > 0) {
        float4 beside = leafMap.SampleLevel(repeatS, float3(at + float2(0.045, 0.05), 1), mip);
        beside.a *= 1 - beside.g;
        texel = lerp(texel, beside, gone);
    }
    return texel;
}

// What stands there, R shade, G wood, B petals, A coverage, where so much of the leaves around is `covered`.
float4 leafPaint(LeafSurface card, float covered) {
    float4 texel = leafMap.SampleLevel(repeatS, float3(card.at, card.layer), card.mip);
    if (card.ball > -5) {  // round and ragged; behind the leaves are others in the shade
        float4 behind = leafMap.SampleLevel(repeatS, float3(card.at.yx + 0.45, card.layer), card.mip);
        behind.r *= 0.7;
        float rim = 1.1 * card.ball - 0.675, front = saturate(4 * rim + 6 * texel.a - 1.5);
        texel.a = rim + 1.5 * texel.a, behind.a = rim + 1.5 * behind.a;
        texel = lerp(behind, texel, front);
        return float4(1.3 * texel.r - 0.1, 0, texel.b, texel.a);
    }
    texel.b *= smoothstep(0.25, 0.55, card.facing);  // from the edge blossoms would be sticks
    // Close by, stems would be planks: they get thinner than painted, and of limbs only the middle stays.
    float thinner = card.fine * (1 - card.at.y) * clamp(0.038 - 6 / card.wide, 0, 0.028);
    if (texel.g > 0 && thinner > 0) {
        float3 beside = float3(card.at.x + thinner, card.at.y, card.layer);
        texel.g = min(texel.g, leafMap.SampleLevel(repeatS, beside, card.mip).g);
    }
    texel.g *= lerp(1, smoothstep(0.38, 0.42, texel.r), card.fine);
    float fine = card.fine * (1 - max(texel.g, texel.b));
    if (fine > 0) {
        float4 small = 0;
        if (covered > 0.3) {
            float2 turned = 2.9 * mul(float2x2(0.8, -0.6, 0.6, 0.8), card.at);
            small = smallSpray(turned, card.fineMip);
            float open = saturate((card.size - 70) / 130);  // near the eye there are gaps between the leaves
            small.a += max(0.42 * (1 - open), card.closed);
            if (small.a < 0.6) {  // a second spray behind the first
                float4 behind = smallSpray(turned.yx + 0.45, card.fineMip);
                behind.r *= 0.75;
                behind.a *= lerp(1, smoothstep(0.6, 0.9, covered), open);
                small = lerp(behind, small, saturate(4 * small.a - 1.5));
            }
            small.a *= smoothstep(0.3, 0.5, covered);
        }
        texel = lerp(texel, float4(small.rg, 0, small.a), fine);
    }
    return texel;
}

// What remains of a conifer's bough: side branches that slant towards its tip.
float combed(LeafSurface card) {
    float side = card.at.x - 0.5, aside = abs(side);
    float branch = 10 * (card.at.y - 0.6 * aside) + 0.9 * noiseAt(5 * card.at) + (side > 0 ? 0.4 : 0);
    return 0.5 + 4 * (0.85 - 2 * abs(frac(branch) - 0.5) - 0.9 * aside);
}

// What remains of a tuft's coverage. Its foot goes unevenly into the ground; and farther off, where its
// blades would run together into a cup, nine wide ones stand for them.
float tuftShape(LeafSurface card, float petals) {
    float2 teeth = abs(frac(card.at.x * float2(7, 11)) - 0.5);
    float foot = smoothstep(-0.01, 0.01, card.at.y - 0.1 * (teeth.x + teeth.y));
    float far = saturate((165 - card.size) / 55) * saturate((card.size - 9) / 12) * saturate(1 - 4 * petals);
    float fan = 9 * (card.at.x - 0.5) / (0.35 + 0.65 * card.at.y) + 4.5;
    float tip = 0.5 + 0.5 * frac(sin(13.7 * floor(fan)) * 43758.5) - 0.03 * abs(fan - 4.5);
    float blade = min(0.65 * (tip - card.at.y) - abs(frac(fan) - 0.5), 4.5 - abs(fan - 4.5));
    return foot * smoothstep(-0.1, 0.1, lerp(0.1, blade, far));  // their gaps open slowly
}

// Gives what stands there, and draws nothing where nothing does.
float4 cutOut(LeafPoint p, bool distant) {
    LeafSurface card = leafCard(p, 0.6);  // compares pixels, of which none may be gone yet
    if (beyondLand(p.offset, p.position.xy) || insideHall(p.offset)) discard;
    keepShare(p.position.xy);
    if (distant) card.fine = 0;
    float covered = 1;
    if (card.fine > 0) covered = leafMap.SampleLevel(repeatS, float3(card.at, card.layer), 3).a;
    float4 texel = 0;
    if (covered > 0.01) {  // half of most cards is empty
        texel = leafPaint(card, covered);
        if (!distant && isTuft(card) && texel.a > 0.2) texel.a = min(texel.a, tuftShape(card, texel.b));
        if (!distant && p.leaf.w < 0) texel.a = min(texel.a, combed(card));
        // From its edge, where leaves turn into spears, a card goes in blotches.
        float2 gone =
            isTuft(card) ? float2(0.04, 0.1) : lerp(float2(0.08, 0.25), float2(0.15, 0.4), card.fine);
        float left = saturate((card.facing - gone.x) / gone.y);
        if (left < 1) texel.a *= smoothstep(-0.1, 0.1, left - noiseAt(9 * card.at));
    }
    // Crowns far away would thin out.
    if (texel.a < lerp(0.5, 0.25, saturate(length(p.offset) / 500))) discard;
    return texel;
}

void leafMask(LeafPoint p) { cutOut(p, false); }
void distantMask(LeafPoint p) { cutOut(p, true); }

// In the shadow map painted outlines are enough.
void leafShadow(LeafPoint p) {
    LeafSurface card = leafCard(p, 0);
    float covered = leafMap.SampleLevel(repeatS, float3(card.at, card.layer), card.mip).a;
    if (card.ball > -5) covered = 1.1 * card.ball + 1.5 * (covered - 0.25);
    if (covered < 0.5) discard;
}

// ---- Light

// What arrives at a leaf.
struct LeafRays {
    float3 sun;   // past mountains and clouds
    float past;   // the share of it that comes past them
    float open;   // the share that nothing close by holds back
    float into;   // how much one looks into it
    float3 glow;  // the bright sky around it
    float3 shade;
};

struct LeafLight {
    float3 on, through;
};

// How much crown lies between a leaf and the open air, in half its width.
float crownAlong(float3 leaf, float3 way) {
    float along = dot(leaf, way);
    return sqrt(along * along + max(0.78 - dot(leaf, leaf), 0)) - along;
}

LeafLight crownLight(LeafRays rays, float3 leaf, float3 normal, float3 view) {
    float sunWay = crownAlong(leaf, towardsLight()), skyWay = crownAlong(leaf, view);
    float sunShare = 1 / (1 + sunWay * (1.3 + 1.6 * sunWay));
    float skyShare = 0.28 + 0.72 / (1 + skyWay * (1.2 + 1.4 * skyWay));  // the rim is light, the middle dark
    float wrapped = saturate((dot(normal, towardsLight()) + 0.4) / 1.4);
    // Less shines through under closed clouds and in a mountain's shade, unless the sky is golden.
    float clear = (1 - overcast()) * lerp(0.4, 1, max(rays.past, goldenLight()));
    LeafLight light;
    light.on = rays.sun * rays.open * (0.12 + 0.88 * sunShare) * wrapped * wrapped +
               rays.shade * lerp(float3(0.5, 0.6, 0.36), 1.1, dot(leaf, leaf));  // green with other leaves
    light.through = rays.sun * sunShare * (0.3 * (1 - wrapped) + 2.2 * rays.into) * (0.5 + 0.5 * rays.open) +
                    skyShare * (0.52 * horizonColour() + 0.6 * rays.glow);
    light.through *= lerp(0.4, 1, clear);
    return light;
}

// `depth` is 0 at the foot of a plant, 1 at its tips.
LeafLight plantLight(LeafRays rays, float depth, float3 normal) {
    float facing = dot(normal, towardsLight()), wrapped = saturate((facing + 0.35) / 1.35);
    LeafLight light;
    light.on = rays.sun * rays.open * wrapped * wrapped + rays.shade * lerp(0.14, 1, depth);
    light.through = 0.62 * rays.sun * rays.open * (0.85 * rays.into + 0.18 * max(-facing, 0)) +
                    lerp(0.25, 1, depth) * (0.17 * horizonColour() + 0.35 * rays.glow);
    return light;
}

float3 leafAlbedo(LeafPoint p) {
    float3 leaf = linearColour(p.colour.rgb), place = wrappedEye() + p.offset;
    if (leaf.g > leaf.r) {
        leaf = float3(max(leaf.r, 0.57 * leaf.g), leaf.g, min(leaf.b, 0.42 * leaf.g));  // olive
        leaf *= lerp(float3(0.88, 0.92, 0.95), float3(1.28, 1.1, 0.9),
                     blotch(place.xz / 60));  // each tree its own
        leaf = lerp(luminance(leaf), leaf, 0.84);
    } else if (!inCrown(p.normal)) {  // straw, green at its foot
        leaf =
            lerp(float3(0.10, 0.12, 0.04), lerp(luminance(leaf), leaf, 0.76), smoothstep(0, 0.6, p.colour.a));
    }
    leaf *= lerp(1, float3(1.16, 1.04, 0.8), saturate(2 * p.colour.a - 1));
    // No two boughs have quite the same colour.
    float bough = noiseAt(place.xz / 1.3 + 0.7 * place.y) - 0.5;
    leaf *= 1 + bough * float3(0.3, 0.5, 0.1);
    leaf.g += 0.03 * leaf.r * saturate(3 * bough);
    // The first gust runs through the crowns and turns up the pale undersides.
    if (isOn(firstGust(), place)) {
        float gust = firstGust() * smoothstep(0.45, 0.7, noiseAt(place.xz / 17 - 0.8 * weatherTime()));
        leaf = lerp(leaf, 1.5 * luminance(leaf) + 0.5 * leaf + 0.02, 0.6 * gust);
    }
    return leaf;
}

float4 leafLight(LeafPoint p, float4 texel) {
    float3 view = normalize(p.offset), normal = normalize(p.normal), sunwards = towardsLight();
    bool crown = inCrown(p.normal);
    if (!crown) normal *= clamp(0.5 - 6 * dot(normal, view), -1, 1);  // gently: one walks past them

    float3 leaf = leafAlbedo(p), petal = float3(0.78, 0.52, 0.50) * (0.4 + 0.6 * texel.r);
    float3 front = (0.22 + 1.34 * texel.r) * leaf;
    float3 albedo = lerp(lerp(front, float3(0.07, 0.054, 0.041), texel.g), petal, texel.b);
    albedo *= 1 - 0.3 * wetness();
    float ashen = fallenAsh() * smoothstep(-0.7, 0.5, normal.y) * (0.4 + texel.r);
    albedo = lerp(albedo, AshColour * (0.15 + 0.85 * texel.r), ashen);
    float3 back = (0.82 + 0.32 * texel.r) * float3(0.92, 0.95, 0.38) * leaf;  // more even than the front
    float3 glow = lerp(back, 0.5 * petal, texel.b) * (1 - texel.g) * saturate(1 - 1.5 * ashen);

    // A crown shades itself by its depth; the sharp shadow is that of other things and of its own boughs.
    float towards = saturate(dot(view, sunwards)), near2 = 0.5 + 0.5 * dot(view, sunwards);
    near2 *= near2;
    LeafRays rays;
    rays.past = farShade(p.offset, sunwards) * cloudShadow(p.offset);
    rays.sun = sunColour() * rays.past;
    rays.open = nearShade(p.offset + (crown ? 0.7 : 0.08) * sunwards, sunwards, p.position.xy);
    rays.into = towards * towards * towards;
    rays.glow = glowColour() * near2 * near2;
    rays.shade = shadeLight(normal);
    LeafLight light = plantLight(rays, p.colour.a, normal);
    if (crown) light = crownLight(rays, p.normal, normal, view);
    return float4(albedo * (light.on + lampLight(p.offset, normal)) + glow * light.through, 1);
}

// Far away, where no depth pass comes first.
float4 leafColour(LeafPoint p) : SV_TARGET0 { return leafLight(p, cutOut(p, true)); }

// After a depth pass: only what is visible comes here, and it is covered.
float4 leafVisible(LeafPoint p) : SV_TARGET0 { return leafLight(p, leafPaint(leafCard(p, 0), 1)); }
float4 distantVisible(LeafPoint p) : SV_TARGET0 {
    LeafSurface card = leafCard(p, 0);
    card.fine = 0;
    return leafLight(p, leafPaint(card, 1));
}
