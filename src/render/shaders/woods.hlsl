// Woods where no tree stands as a mesh any more, and the shrubs below those that do.

// How densely trees stand: they follow hollows and slopes, and leave the heights and the steep rock.
float woodDensity(Spot s, float up, float4 channels, float high, float plants) {
    // Only the tiles around the eye know their hollows: none must change its woods when it comes.
    float hollow = channels.a * saturate((1900 - length(s.offset)) / 600);
    float density = 0.34 + 3.2 * (woods.SampleLevel(repeatS, onLandMap(s.place.xz), 0).r - 0.5) +
                    0.5 * hollow + 0.2 * smoothstep(0.98, 0.85, up);
    return density * (1 - high) * lerp(0.7 * smoothstep(0.55, 0.8, up), 1, plants);
}

// The plants of one size, half of it for young trees and a quarter for shrubs: read where the view passes 6 m
// above the ground and 1 m above it, so they stand upright.
void addPlants(inout Ground ground, Spot s, float scale, float density, float2 towardsEye, float boughs) {
    float2 place = s.place.xz / scale;
    float level = log2(2 * s.pixel / scale), sharp = 4 + 12 / (1 + s.pixel / scale);
    float4 upper = crowns.SampleLevel(repeatS, (place + 6 * towardsEye) / 256, level),
           lower = crowns.SampleLevel(repeatS, (place + towardsEye) / 256, level);
    float2 stands = saturate(0.5 + sharp * (density - float2(upper.g, lower.g)));
    float2 reached = saturate(8 * float2(upper.r, lower.r) - float2(4, 0.7)) * stands;
    float4 crown = lerp(lower, upper, reached.x);
    float covered = max(reached.x, reached.y);
    if (scale == 1 && boughs > 0) {  // smaller crowns
        float2 within = (place + lerp(1, 6, reached.x) * towardsEye) * 5 / 256;
        float4 bough = crowns.SampleLevel(repeatS, within, level + 2.3);
        crown.r *= lerp(1, 0.4 + 1.3 * bough.r, boughs);
        crown.ba += 0.6 * boughs * (bough.ba - 0.5);
    }
    float2 side = 2 * crown.ba - 1;
    float3 leaves =
        lerp(float3(0.030, 0.050, 0.022), float3(0.100, 0.120, 0.037), crown.g) * lerp(0.4, 1.1, crown.r);
    if (scale < 1) {  // young trees are half shrubs
        float3 shrub = lerp(float3(0.050, 0.074, 0.024), float3(0.125, 0.155, 0.040), crown.g);
        leaves = lerp(leaves, shrub * lerp(0.4, 1.1, crown.r), scale < 0.5 ? 1 : 0.5);
        leaves = lerp(ground.albedo, leaves, scale < 0.5 ? 0.75 : 0.9);
    }
    // The foot on the side away from the sun lies in shade.
    float shade = stands.y * saturate(dot(side, -towardsLight().xz)) * (1 - covered);
    ground.albedo = lerp(ground.albedo * (1 - 0.6 * shade), leaves, covered);
    ground.plants = max(ground.plants, covered);
    ground.normal = normalize(ground.normal + 1.2 * covered * float3(side.x, 0, side.y));
}

// Painted shrubs stand up to 480 m away, trees from 300 m on, young ones from 180 to 760 m: or woods would
// turn into meadows before the eye. All come and go plant by plant.
// Seen flat, or grey with ash, trees would be dashes and scales: there they end at 480 m.
void addWoods(inout Ground ground, Spot s, float3 normal, float density) {
    float away = length(s.offset), facing = -dot(s.offset, normal) / away;
    float2 towardsEye = -s.offset.xz / (away * max(facing, 0.2));
    if (away < 480) {
        float shrubs =
            saturate((480 - away) / 90) * saturate((away - 130) / 50) * smoothstep(0.15, 0.35, facing);
        addPlants(ground, s, 0.25, lerp(-0.2, min(1.5 * density - 0.35, 0.45), shrubs), towardsEye, 0);
    }
    float treelike = smoothstep(0.35, 0.65, facing) * (1 - fallenAsh());
    float young = saturate((760 - away) / 160) * saturate((away - 180) / 260) * treelike;
    if (young > 0) addPlants(ground, s, 0.5, lerp(-0.2, min(1.3 * density - 0.2, 0.7), young), towardsEye, 0);
    float from = lerp(480, 300, treelike);
    if (away > from) {
        // From afar groups stand for trees: not all from one line on, which would travel with the eye.
        density = lerp(-0.2, density, smoothstep(from, 850, away));
        addPlants(ground, s, s.pixel < 6 + 4 * density ? 1 : 2, density, towardsEye,
                  smoothstep(1100, 700, away / zoom()));
    }
}
