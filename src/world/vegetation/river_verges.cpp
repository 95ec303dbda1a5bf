// Along the river: groups of boulders in its banks, and what grows on both verges of the riverside road.
#include <algorithm>

#include "foundation/noise.h"
#include "foundation/shaping.h"
#include "world/layout/grid.h"
#include "world/layout/river.h"
#include "world/layout/road.h"
#include "world/layout/start_anchor.h"
#include "world/surface/surface.h"
#include "world/surface/water_distance.h"
#include "world/vegetation/feature_planting.h"
#include "world/vegetation/stones.h"
#include "world/vegetation/tile_planting.h"

namespace {

double riverLevel(double x) { return riverCourseAt(x).level; }
double roadLine(double x) { return roadZAt(x, riverCourseAt(x)); }

double fromStart(Vec3 point) { return horizontalLength(point - startAnchor.player); }

// Stones that lie together on one side of the river.
struct StoneGroup {
    int metre, side;
    double beyond;  // metres from the bank line, negative in water
    // Multiplied into the size of every stone of the group.
    double size;
};

void addBankStone(TileDetailTarget& tile, const StoneGroup& group, std::uint64_t key) {
    // The same offset moves a stone along the river and away from it, so a group strings out on a
    // slant: offset 1 is 6.47 metres further in x and 3.4 further from the water, offset -1 the
    // reverse. The last term adds up to 1.55 metres either way.
    const double offset = 2 * hashToUnit(key) - 1, x = group.metre + 6.47 * offset;
    const double beyond = 3.4 * offset + group.beyond + 3.1 * (hashToUnit(key + 2) - 0.5);
    // Read again at the stone's own x, so that the group follows the bends and the width of the
    // river.
    const RiverSection river = riverCourseAt(x);
    Vec3 point{x, 0, river.centreZ + group.side * (riverBankHalfWidth(river, group.side) + beyond)};
    if (!onTile(tile.origin, point) || placementClearance(point) < 5.27 ||
        horizontalLength(point - RoadLookout) < 16.4)
        return;
    point.y = groundHeightAt(point);
    // Positive where the water stands above the ground, negative on dry land.
    const double depth = riverSurfaceHeight(river, point.z) - point.y, u = hashToUnit(key + 3);
    // Squaring u favours small stones: u = 0.5 gives 0.37 of the group's size, u = 1 gives 1.06.
    const double size = (0.143 + 0.921 * u * u) * group.size;
    // Drops stones under water deeper than about three quarters of their size, and those more than
    // 4.5 metres above the river.
    if (depth > 0.739 * size || depth < -4.5) return;
    addBoulder(tile.builder, point - tile.origin - 0.124 * size * WorldUp,
               {size, (0.541 + 0.358 * hashToUnit(key + 4)) * size, 0.773 * size}, key,
               beyond < 2 ? 0x524B47 : 0x766A5D);
}

// More and larger ones where the water falls steeply.
void buildRiverbankStones(TileDetailTarget& tile) {
    // Stones stray up to 6.47 metres in x from their group's metre, so groups up to 11 metres
    // outside the tile are tried as well. Their keys depend on the metre alone, so neighbouring
    // tiles compute the same group and addBankStone keeps the stones that fall on this one.
    const int first = std::max(static_cast<int>(tile.origin.x) - 11, 51);
    const int end = std::min(static_cast<int>(tile.origin.x + TileSize) + 11, 2260);
    for (int metre = first; metre < end; ++metre) {
        if (789 <= metre && metre <= 1249) continue;  // the falls have their own
        const std::uint64_t key = splitMix64(latticeKey(metre, 0) + 0xE9BA87A5B7EDDB93);
        const double chance = hashToUnit(key + 1);
        // The highest chance the test below can allow when steep is at most 1. It dismisses most
        // metres before the river is sampled.
        if (chance > 0.042 + 0.136) continue;
        const double drop = riverLevel(metre - 0.5) - riverLevel(metre + 0.5);
        const double steep = ramp(drop, 0.118, 0.156);
        // With steep at 0 about 4 metres in 100 start a group, with steep at 1 about 18.
        if (chance > 0.042 + 0.136 * steep) continue;

        const int side = key % 2 != 0 ? 1 : -1;
        const RiverSection river = riverCourseAt(metre);
        const double bank = river.centreZ + side * riverBankHalfWidth(river, side) - tile.origin.z;
        // A stone ends up between 10.4 metres inside the bank line and 7.9 beyond it; the rest of
        // the 19 metres leaves room for the river's bend.
        if (bank < -19 || bank > TileSize + 19) continue;
        const double u = hashToUnit(key + 3);
        const StoneGroup group{metre, side, 8.37 * hashToUnit(key + 2) - 5.42,
                               (0.961 + 2.117 * u * u) * (0.773 + 0.58 * steep)};
        // Four stones and up to about six more; a hash of 0.5 gives seven.
        const int count = 4 + static_cast<int>(6 * hashToUnit(key + 4));
        for (int j = 0; j < count; ++j)
            addBankStone(tile, group, splitMix64(key + 3711 * static_cast<std::uint64_t>(j)));
    }
}

// A place beside the road with its own directions.
struct VergePlace {
    Vec3 point;  // y 0
    Vec3 along, away;
    // The noise value at the place sets how many plants its clump has; the size scales each of
    // them.
    double fertile, size;
};

void addVergeBoulder(TileDetailTarget& tile, Vec3 point, std::uint64_t key) {
    if (!onTile(tile.origin, point) || placementClearance(point) <= 3.66 || fromStart(point) <= 65 ||
        waterSignedDistance(point) <= 1)
        return;
    point.y = groundHeightAt(point);
    const double u = hashToUnit(key + 43), size = 0.32 + 0.92 * u * u;
    addBoulder(tile.builder, point - tile.origin - 0.067 * WorldUp, size * Vec3{1, 0.614, 0.761}, key,
               0x736456);
}

void plantVergeClump(TileDetailTarget& tile, const VergePlace& verge, std::uint64_t key) {
    // A fertility of 0.5 gives seven plants, spread over about 2.3 metres along the road and 1.5
    // across it.
    for (int j = 0; j < static_cast<int>(6 * verge.fertile + 4); ++j) {
        const std::uint64_t plantKey = splitMix64(key + 91 * static_cast<std::uint64_t>(j));
        const Vec3 point = verge.point + (2.31 * hashToUnit(plantKey) - 1.16) * verge.along +
                           (1.5 * hashToUnit(plantKey + 1) - 0.75) * verge.away;
        // Tested for each plant, since a clump can straddle the edge of a tile.
        if (!onTile(tile.origin, point) || fromStart(point) < 41) continue;
        // Blooming is decided by the clump's key, not the plant's, so all plants of about one
        // clump in seven may bloom.
        plantAlongFeature(tile, point,
                          {.seed = plantKey,
                           .size = (0.513 + 0.632 * hashToUnit(plantKey + 2)) * verge.size,
                           .clearance = placementClearance(point),
                           .mayBloom = key % 7 == 0});
    }
}

// Each metre of the road has four places, two to each side.
void dressVerge(TileDetailTarget& tile, int metre, int lane) {
    const std::uint64_t key = splitMix64(latticeKey(metre, lane + 41) + 9867725);
    const double x = metre + 0.96 * hashToUnit(key), z = roadLine(x);
    // A place lies at most 9.12 metres from the road line and its plants little more than a metre
    // further, so 13 metres miss nothing that reaches into the tile.
    if (z < tile.origin.z - 13 || z > tile.origin.z + TileSize + 13) return;
    const double fertile = blendedNoise3({x, 0, z});
    // At a fertility of 0.5 about 72 places in 100 are planted; from about 0.84 on, all are.
    if (hashToUnit(key + 1) > 0.839 * fertile + 0.299) return;

    const Vec3 along = normalize3({1, 0, roadLine(metre + 0.5) - roadLine(metre - 0.5)});
    // Lanes 0 and 2 share one side and 1 and 3 the other, and the sides swap with every metre. So
    // each side has one near place, up to 3.85 metres out, and one far place, up to 9.12; u
    // squared crowds both towards the road.
    const Vec3 away = ((metre + lane) % 2 != 0 ? 1 : -1) * rightOf(along);
    const double u = hashToUnit(key + 2), v = hashToUnit(key + 3);
    const VergePlace verge{Vec3{x, 0, z} + (1.12 + u * u * (lane < 2 ? 2.73 : 8)) * away, along, away,
                           fertile, 0.298 + 0.739 * v * v};
    // The boulder comes in addition to the clump, not in its place.
    if (hashToUnit(key + 71) < 0.074) addVergeBoulder(tile, verge.point, key);
    plantVergeClump(tile, verge, key);
}

}  // namespace

void plantRiverRoadVerges(TileDetailTarget& tile) {
    const auto [x, y, z] = tile.origin;
    // This test also bounds the riverbank stones, since they are built after it.
    if (x + TileSize < 32 || x > 3328 || z > -811 || z + TileSize < -2024) return;
    buildRiverbankStones(tile);
    // Metres just outside the tile are visited too, because their clumps can reach into it; the
    // keys hold metre and lane, so both tiles agree on them.
    const int first = std::max(static_cast<int>(x) - 10, 32);
    const int end = std::min(static_cast<int>(x + TileSize) + 10, 3328);
    for (int metre = first; metre < end; ++metre)
        for (int lane = 0; lane < 4; ++lane) dressVerge(tile, metre, lane);
}
