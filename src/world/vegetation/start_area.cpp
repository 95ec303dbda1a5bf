// The trees and stones among which the journey starts.
#include <algorithm>

#include "foundation/noise.h"
#include "world/layout/reed_bend.h"
#include "world/layout/road.h"
#include "world/layout/start_anchor.h"
#include "world/surface/surface.h"
#include "world/surface/water_distance.h"
#include "world/vegetation/stones.h"
#include "world/vegetation/tile_planting.h"
#include "world/vegetation/trees.h"

namespace {

// A point `ahead` and `aside` of the player's first look.
Vec3 startPoint(double ahead, double aside) {
    // Negative values of `ahead` lie behind the player, and negative values of `aside` on the
    // other side of the line of sight.
    const Vec3 forward = directionFromYaw(startAnchor.heading);
    return startAnchor.player + ahead * forward + aside * rightOf(forward);
}

// A negative fromWater also admits points that far into the water.
bool isFreeGround(const TileDetailTarget& tile, Vec3 point, double fromWater) {
    return onTile(tile.origin, point) && !insideLodgeFootprint(point) &&
           waterSignedDistance(point) >= fromWater;
}

// On the ground, in the mesh.
Vec3 groundPoint(const TileDetailTarget& tile, Vec3 point) {
    // The ground is looked up at the world position, so this has to come before the origin is
    // taken off.
    point.y = groundHeightAt(point);
    return point - tile.origin;
}

void plantStartTrees(TileDetailTarget& tile, std::uint64_t tileKey) {
    for (int i = 0; i < 7; ++i) {
        Vec3 foot = startTreeAnchor(i);
        if (!onTile(tile.origin, foot) || waterSignedDistance(foot) < 1 || placementClearance(foot) < 4.49)
            continue;
        const auto number = static_cast<std::uint64_t>(i);
        // The second tree is 0.663 times as tall as it is far from the player: 9.9 at 15 metres,
        // and the cap of 11.4 from about 17 metres on. The trees after it are 8 to 13 tall.
        const double height = i == 0   ? 11.9
                              : i == 1 ? std::min(0.663 * horizontalLength(foot - startAnchor.player), 11.4)
                                       : 5 * hashToUnit(tileKey + number) + 8;
        foot.y = groundHeightAt(foot);
        plantTree(tile.builder, tile.origin,
                  {foot, height, tileKey + 53 * number, false, i < 3 ? 60 : 48, i});
    }
}

// Two groups of boulders by the way.
void addStartBoulders(TileDetailTarget& tile, std::uint64_t tileKey) {
    struct Boulder {
        double ahead, aside;
        Vec3 size;
        // Added to the ground height; a negative lift sinks the boulder.
        double lift;
    };
    // The first five stand together on one side of the way, the last two a little further on
    // across it. Being relative to the first look, they move along with the start anchor.
    static constexpr Boulder boulders[] = {
        {5.42, 2.31, {1.218, 0.587, 0.873}, 0.083},  {5.12, 2.75, {0.726, 0.382, 0.497}, -0.008},
        {4.97, 1.98, {0.581, 0.362, 0.565}, 0.018},  {4.84, 2.69, {0.556, 0.263, 0.399}, -0.02},
        {4.43, 1.67, {0.346, 0.217, 0.372}, -0.016}, {6.8, -2.61, {0.852, 0.439, 0.49}, 0.022},
        {6.3, -2.38, {0.407, 0.277, 0.431}, 0}};
    for (std::uint64_t j = 0; j < std::size(boulders); ++j) {
        const Boulder& boulder = boulders[j];
        const Vec3 point = startPoint(boulder.ahead, boulder.aside);
        if (!isFreeGround(tile, point, 0.25)) continue;
        addBoulder(tile.builder, groundPoint(tile, point) + boulder.lift * WorldUp, boulder.size,
                   tileKey + 518 * j, j % 3 != 0 ? 0x847969 : 0x9F8976);
    }
}

// Pebbles line both edges of the path, as far as it is not trodden wide.
void addPathPebbles(TileDetailTarget& tile) {
    // The keys hold no tile, so all tiles compute the same pebbles and keep those on their own
    // ground.
    for (int j = 0; j < 1260; ++j) {
        const std::uint64_t key = splitMix64(latticeKey(j, 0) + 0x0DF2F0EB06B47578);
        const double u = hashToUnit(key + 1), ahead = 44 * hashToUnit(key) - 7.2;
        // u squared crowds the pebbles towards the path, from 0.41 to 1.68 metres off its middle.
        // The wobble is subtracted after the side is chosen, so it shifts both rows the same way.
        const double aside = (1.27 * u * u + 0.41) * (j % 2 != 0 ? 1 : -1) - stripWobble(ahead);
        // Beyond 25.4 metres the limit of 3.92 exceeds the 1.68 a pebble can reach by itself, so
        // one is left there only where the wobble carries it far enough.
        if (18.6 < ahead && ahead < 43.1 && std::abs(aside) < (ahead < 25.4 ? 1.03 : 3.92)) continue;
        const Vec3 point = startPoint(ahead, aside);
        if (!isFreeGround(tile, point, 0.28)) continue;
        // Squared below, so small pebbles prevail: 0.5 gives 0.04, and the largest are 0.11.
        const double size = hashToUnit(key + 2);
        addSmallRock(tile.builder, groundPoint(tile, point), 0.094 * size * size + 0.017, key,
                     j % 4 != 0 ? 0x8B7563 : 0xA99578);
    }
}

// The vimana's berth and the lane in which it comes and goes.
bool inBerth(Vec3 point) {
    const Vec3 fromBerth = point - startAnchor.ship;
    const double distance = horizontalLength(fromBerth);
    const double aside = dot(rightOf(directionFromYaw(startAnchor.heading)), fromBerth);
    // A circle of 9.7 metres round the ship, and a lane 2.5 metres wide along the player's heading
    // that extends to 16 metres both before and behind it.
    return distance < 9.7 || (distance < 16 && std::abs(aside) < 1.25);
}

void scatterStartStones(TileDetailTarget& tile) {
    for (std::uint64_t k = 0; k < 100; ++k) {
        const std::uint64_t key = splitMix64(WorldSeed + 17 * k + 1022);
        const double ahead = 72 * hashToUnit(key) - 11;
        // Starts at 0.93 metres on either side, which leaves a strip along the line of sight free
        // of stones.
        const double aside = (15 * hashToUnit(key + 1) + 0.93) * (k % 2 != 0 ? 1 : -1);
        const Vec3 point = startPoint(ahead, aside);
        // The -0.3 lets stones lie slightly in the water, unlike the boulders and pebbles.
        if (!isFreeGround(tile, point, -0.3) || inBerth(point) || placementClearance(point) <= 1.547)
            continue;
        const double size = hashToUnit(key + 2) + 0.26;
        addBoulder(tile.builder, groundPoint(tile, point), size * Vec3{0.378, 0.214, 0.295}, key, 0x8E7B61);
    }
}

}  // namespace

void dressStartArea(TileDetailTarget& tile) {
    // Goes into the seeds of the trees and the boulder groups; pebbles and scattered stones have
    // keys that do not depend on the tile.
    const std::uint64_t tileKey = tileDetailKey(tile.origin);
    plantStartTrees(tile, tileKey);
    addStartBoulders(tile, tileKey);
    addPathPebbles(tile);
    scatterStartStones(tile);
}
