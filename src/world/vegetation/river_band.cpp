// Plants and stones by the river: palms and shrubs round its island and falls, and whatever likes wet feet.
#include "foundation/noise.h"
#include "world/layout/grid.h"
#include "world/layout/regions.h"
#include "world/layout/river.h"
#include "world/surface/surface.h"
#include "world/surface/water_distance.h"
#include "world/vegetation/small_plants.h"
#include "world/vegetation/stones.h"
#include "world/vegetation/tile_planting.h"
#include "world/vegetation/trees.h"

namespace {

struct BankPlace {
    Vec3 point;  // y 0
    RiverSection section;
};

// `beyond` metres from the water at x, on alternating banks.
BankPlace bankPlace(int number, double x, double beyond) {
    // Odd numbers give +1 and even ones -1, so a loop index spreads its places evenly over both
    // banks. The distance is added along z at a fixed x, starting from the half width of the
    // chosen side.
    const int side = number % 2 != 0 ? 1 : -1;
    const RiverSection section = riverCourseAt(x);
    return {{x, 0, section.centreZ + side * (riverBankHalfWidth(section, side) + beyond)}, section};
}

// The keys hold no tile, so all tiles run through the same 64 places and onTile picks those to
// build here. x lies between 848 and 1020, 11 to 55 metres from the bank line.
void plantPalms(TileDetailTarget& tile) {
    for (int i = 0; i < 64; ++i) {
        const std::uint64_t key = splitMix64(latticeKey(i, 0) + 104751);
        Vec3 foot = bankPlace(i, 172 * hashToUnit(key) + 848, 11 + 44 * hashToUnit(key + 1)).point;
        if (!onTile(tile.origin, foot) || pointInRegionFeature(foot)) continue;
        const double ground = groundHeightAt(foot);
        // A rise or fall of 1.75 metres over 2 metres of x is too steep for a palm; the slope
        // along z is not tested.
        if (std::abs(groundHeightAt(foot + Vec3{2, 0, 0}) - ground) >= 1.75) continue;
        foot.y = ground;
        plantTree(tile.builder, tile.origin, {foot, 6 * hashToUnit(key + 2) + 4, key, true, 48});
    }
}

void plantShrubsBelowFalls(TileDetailTarget& tile) {
    for (int k = 0; k < 104; ++k) {
        const std::uint64_t key = splitMix64(latticeKey(k, 0) + 104864);
        auto [point, section] = bankPlace(k, 75 * hashToUnit(key) + 1132, 3.8 + 7.2 * hashToUnit(key + 1));
        if (!onTile(tile.origin, point) || pointInRegionFeature(point)) continue;
        point.y = groundHeightAt(point);
        // The section was taken at the shrub's own x, so this compares with the water beside it:
        // from river level up to 8 metres above.
        if (point.y < section.level || point.y > section.level + 8) continue;
        addShrubCluster(tile.builder, point - tile.origin - 0.08 * WorldUp, 1.34 * hashToUnit(key + 2) + 0.72,
                        key);
    }
}

bool aroundFalls(Vec3 origin) { return origin.x + TileSize > 1038 && origin.x < 1288; }

}  // namespace

void plantIslandReach(TileDetailTarget& tile) {
    // The palms reach from x 848 to 1020 and the shrubs from 1132 to 1207, both inside these
    // bounds. Moving either range outwards means widening this test too.
    if (tile.origin.x >= 1258 || tile.origin.x + TileSize <= 818) return;
    plantPalms(tile);
    plantShrubsBelowFalls(tile);
}

// Here the keys come from the tile, so each tile scatters its own candidates over its square and
// needs no onTile test.
void plantWaterside(TileDetailTarget& tile) {
    const bool lush = aroundFalls(tile.origin);
    const std::uint64_t tileKey = tileDetailKey(tile.origin), candidates = lush ? 475 : 125;
    for (std::uint64_t c = 0; c < candidates; ++c) {
        const std::uint64_t key = splitMix64(tileKey + 67 + c);
        Vec3 point = tile.origin + TileSize * Vec3{hashToUnit(key), 0, hashToUnit(key + 1)};
        const double fromWater = waterSignedDistance(point);
        if (fromWater < 1 || fromWater > (lush ? 39 : 14) || pointInRegionFeature(point)) continue;
        point.y = groundHeightAt(point);
        // Limits the slope to 1 metre up or down per metre, measured one step along x and one
        // along z.
        if (point.y > 917 || std::abs(groundHeightAt(point + Vec3{1, 0, 0}) - point.y) > 1 ||
            std::abs(groundHeightAt(point + Vec3{0, 0, 1}) - point.y) > 1)
            continue;

        const double size = hashToUnit(key + 2);
        const Vec3 foot = point - tile.origin;
        // In a lush tile below 404, c = 8 gives a shrub, c = 9 fails the first test but gives
        // stems, and c = 12 gives a boulder. Elsewhere three in four candidates are stems and the
        // fourth is a boulder.
        if (lush && point.y < 404 && c % 3 != 0) {
            addShrubCluster(tile.builder, foot - 0.06 * WorldUp, 1.3 * size + 1.2, key);
        } else if (c % 4 != 0) {
            addStemCluster(tile.builder, foot - 0.11 * WorldUp, 1.43 * size + 0.48, key, true);
        } else {
            addBoulder(tile.builder, foot, (2.43 * size + 0.64) * Vec3{1, 0.68, 0.88}, key, 0x716958);
        }
    }
}
