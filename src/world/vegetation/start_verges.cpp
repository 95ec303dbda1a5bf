// The green around the start: garden strips along the ghat's walls and the verges of the path.
#include <cmath>

#include "foundation/maths.h"
#include "foundation/noise.h"
#include "foundation/shaping.h"
#include "world/layout/grid.h"
#include "world/layout/reed_bend.h"
#include "world/layout/road.h"
#include "world/layout/start_anchor.h"
#include "world/surface/surface.h"
#include "world/surface/water_distance.h"
#include "world/vegetation/feature_planting.h"
#include "world/vegetation/keep_clear.h"
#include "world/vegetation/small_plants.h"
#include "world/vegetation/tile_planting.h"

namespace {

// A strip of the ghat's garden, in its frame: a corner, a long side and a short one.
struct GardenStrip {
    // One past the last plant of this strip, counted through all strips, so the numbers have to
    // rise from row to row. The second strip holds plants 141 to 248, and the last end, 421, has
    // to equal the count of the loop in buildStartAreaGarden.
    int end;  // of the plants' numbers
    Vec3 corner, along, across;
};
constexpr GardenStrip GardenStrips[] = {
    {141, {2.627, 0, -28.76}, {0, 0, 28.76 - 19.33}, {0.553, 0, 0}},
    {249, {-7.57, 0, -29.421}, {2.306 + 7.57, 0, 0}, {0, 0, -0.666}},
    {366, {-11.57, 0, -24.38}, {10.06, 0, 0}, {0, 0, 1.34}},
    {421, {-6.933, 0, -30.172}, {2.49, 0, 0}, {0, 0, -1}},
};

// Clumps to both sides of the path, as far as it is looked down.
void plantClumps(TileDetailTarget& tile) {
    // Wider than the tile because a clump whose middle lies beyond the border can still put plants
    // on this side. A plant stands at most 0.241 + 0.692 = 0.933 from its middle, so 2.6 leaves
    // room to spare.
    constexpr Rect reach{-2.6, TileSize + 2.6, -2.6, TileSize + 2.6};
    const Vec3 ahead = directionFromYaw(startAnchor.heading);
    for (int i = 0; i < 2496; ++i) {
        // The key comes from the number alone, not from the tile. Each tile walks through the same
        // clumps and keeps its own plants, so a clump on a border is completed by the neighbour.
        const std::uint64_t key = splitMix64(latticeKey(i, 0) + 0x02CA302F017E4AC6);
        const double away = hashToUnit(key + 1), side = i % 2 != 0 ? 1 : -1;
        // Runs from 16 behind the start to 70 ahead of it, with odd numbers on the right and even
        // ones on the left. Squaring `away` crowds the clumps towards the path: half of them lie
        // within 0.541 + 21 * 0.25 = 5.8 of its line.
        const Vec3 middle = startAnchor.player + (86 * hashToUnit(key) - 16) * ahead +
                            side * (0.541 + 21 * away * away) * rightOf(ahead);
        if (!contains(reach, middle.x - tile.origin.x, middle.z - tile.origin.z)) continue;
        const double fertile = blendedNoise3(middle);
        // Poor ground stays bare only where the clearance is above 2.4; closer in, clumps stand
        // whatever the noise says.
        if (fertile < 0.269 && placementClearance(middle) > 2.4) continue;

        const double size = 0.242 + 0.521 * hashToUnit(key + 3), u = hashToUnit(key + 2);
        const double spread = 0.241 + 0.692 * u * u;
        const bool blooms = tuftPatch(middle) > 0.469 && hashToUnit(key + 4) > 0.756;
        // Two plants on the poorest ground and up to six on the best, as 4.38 + 2 is cut to 6.
        const int count = static_cast<int>(4.38 * ramp(fertile, 0.235, 0.516) + 2);
        for (int j = 0; j < count; ++j) {
            const std::uint64_t plantKey = splitMix64(key + 101 * static_cast<std::uint64_t>(j));
            // The square root spreads the plants evenly over the disc; without it they would crowd
            // at its middle.
            const Vec3 point = middle + spread * std::sqrt(hashToUnit(plantKey + 1)) *
                                            directionFromYaw(2 * Pi * hashToUnit(plantKey));
            if (!onTile(tile.origin, point)) continue;
            plantAlongFeature(tile, point,
                              {.seed = plantKey,
                               .size = (0.621 + 0.559 * hashToUnit(plantKey + 2)) * size,
                               .clearance = placementClearance(point),
                               .mayBloom = blooms && j % 2 == 0});
        }
    }
}

// Dense low tufts right at the path's edges.
void plantPathEdges(TileDetailTarget& tile) {
    const Vec3 ahead = directionFromYaw(startAnchor.heading);
    for (int i = 0; i < 1935; ++i) {
        const std::uint64_t key = splitMix64(latticeKey(i, 0) + 0xD1B54A32D1DD427A);
        const double along = 46 * hashToUnit(key) - 9, away = hashToUnit(key + 1), side = i % 2 != 0 ? 1 : -1;
        // The wobble is subtracted outside the factor `side`, so both edges shift the same way and
        // the space between them keeps its width. The tufts begin 0.928 from that line and end at
        // 2.348.
        const Vec3 point = startAnchor.player + along * ahead +
                           (side * (0.928 + 1.42 * away * away) - stripWobble(along)) * rightOf(ahead);
        if (!onTile(tile.origin, point)) continue;
        plantAlongFeature(tile, point,
                          {.seed = key,
                           .size = 0.147 + 0.265 * hashToUnit(key + 2),
                           .clearance = placementClearance(point),
                           .mayBloom = hashToUnit(key + 3) > 0.897,
                           .lush = true});
    }
}

}  // namespace

void buildStartAreaGarden(TileDetailTarget& tile) {
    if (!isAuthoredWorld()) return;
    const GardenStrip* strip = GardenStrips;
    for (int i = 0; i < 421; ++i) {
        // Relies on each strip having at least one plant, since it moves on by a single strip when
        // a number reaches the end.
        if (i == strip->end) ++strip;
        const std::uint64_t key = splitMix64(latticeKey(i, 0) + 0x21FEA67B6B52045E);
        const double along = hashToUnit(key), across = hashToUnit(key + 1);
        Vec3 point = ghatLocalToWorld(strip->corner + along * strip->along + across * strip->across);
        if (!onTile(tile.origin, point) || insideLodgeFootprint(point) || waterSignedDistance(point) < 0.181)
            continue;
        // The strips are flat with y at 0, so the real height is set only here, after the tests
        // have thrown out unusable places.
        point.y = groundHeightAt(point);
        const Vec3 root = point - tile.origin - 0.037 * WorldUp;
        const double size = 0.176 + 0.314 * hashToUnit(key + 7);
        // Has to be taken before the plant is added, because clearGhatStructures gets it
        // afterwards to tell this plant from what the builder held already.
        const MeshMark before(tile.builder);
        // Numbers 0, 33, 66 and so on up to 396 become shrubs, 13 at most. The last strip has just
        // one of them, number 396.
        if (i % 33 != 0)
            addPlantTuft(tile.builder, root, size, key, 0.64 + 0.261 * across, i % 5 != 0 ? 4 : 5, 3);
        else
            addShrubCluster(tile.builder, root, 1.28 * size, key);
        clearGhatStructures(tile, point, before);
    }
}

// Clumps go first and both passes write to the same tile, so they come first in whatever is
// counted there.
void plantStartPathVerges(TileDetailTarget& tile) {
    plantClumps(tile);
    plantPathEdges(tile);
}
