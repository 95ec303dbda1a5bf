// The green band that winds away from the tarn of a meadow.
#include <algorithm>
#include <cmath>

#include "foundation/maths.h"
#include "foundation/noise.h"
#include "world/layout/grid.h"
#include "world/layout/regions.h"
#include "world/layout/tarn.h"
#include "world/vegetation/feature_planting.h"
#include "world/vegetation/tile_planting.h"

namespace {

// Holds the region by reference, so the record must outlive the bank; plantRegionFeatureBanks
// keeps both as locals of one call.
struct MeadowBank {
    const RegionRecord& region;
    TarnSite tarn;
    std::size_t limit;  // bytes of the mesh
};

// Two plants to each side of a point of the band. False when the tile's budget is used up.
bool plantBankClump(TileDetailTarget& tile, const MeadowBank& bank, std::uint64_t key) {
    const RegionRecord& region = bank.region;
    const double u = hashToUnit(key), v = hashToUnit(key + 1), side = key % 2 != 0 ? -1 : 1;
    // Squaring u crowds the clumps towards the near end: a u of 0.5 gives 39.5, not the 67 halfway
    // between 12 and 122.
    const double along = 12 + 110 * u * u;
    const double bandMiddle = 3.84 + 1.46 * sinExact(0.119 * along + 2.66 * region.side);
    const double across = side * (1.12 + v * v * (0.25 * along + 17)) + bandMiddle;
    const Vec3 middle = region.floor + along * region.inboundAlong + across * region.inboundAcross;
    const Vec3 fromTile = middle - tile.origin - TileMiddle;
    // This and the rejections below return true, because false ends the planting of the whole
    // tile.
    if (std::abs(fromTile.x) > 131 || std::abs(fromTile.z) > 131) return true;

    const double fertile = blendedNoise3(middle);
    // The draw blurs the edge of fertile ground: below 0.264 nothing grows, from 0.454 up
    // everything passes, and in between chance decides.
    if (fertile + 0.19 * hashToUnit(key + 2) < 0.454) return true;
    const double basin = tarnBasinField(bank.tarn, region, middle);
    if (basin < -2) return true;
    const double w = hashToUnit(key + 3), size = (0.204 + 0.324 * w * w) * (fertile + 0.54);
    const bool blooms = basin < 19 || hashToUnit(key + 4) < 0.118;
    for (std::uint64_t n = 0; n < 4; ++n) {
        const std::uint64_t plantKey = splitMix64(key + 7465 * n);
        const Vec3 point = middle + (4.42 * hashToUnit(plantKey) - 2.21) * region.inboundAlong +
                           (2.18 * hashToUnit(plantKey + 1) - 1.09) * region.inboundAcross;
        // Clump keys come from the region and not from the tile, so tiles that share a region work
        // out the same clumps and keep just the plants on their own ground.
        if (!onTile(tile.origin, point)) continue;
        // The landing floor stays free, and the middle of the band.
        const Vec3 offset = point - region.floor;
        const double fromBand = std::abs(dot(offset, region.inboundAcross) - bandMiddle);
        if (std::abs(dot(offset, region.inboundAlong)) < 13 || horizontalLength(offset) < 14 ||
            fromBand < 0.96)
            continue;
        // Leaves room for 16384 bytes before a plant is added, because the builder's size is not
        // tested again until the next one.
        if (builtBytes(tile.builder) + 16384 > bank.limit) return false;
        plantAlongFeature(tile, point,
                          {.seed = plantKey,
                           .size = (0.684 + 0.67 * hashToUnit(plantKey + 2)) * size,
                           .clearance = fromBand,
                           .mayBloom = blooms && n % 2 == 0});
    }
    return true;
}

}  // namespace

void plantRegionFeatureBanks(TileDetailTarget& tile) {
    const Vec3 centre = tile.origin + TileMiddle;
    const RegionRecord region = regionRecordAt(centre.x, centre.z);
    if (region.kind != Meadow || horizontalLength(centre - region.floor) > 416) return;
    const std::size_t built = builtBytes(tile.builder);
    // At most 2 MiB on top of what the tile holds, and 6 MiB in all: a tile that has 5 MiB may
    // grow by 1 more.
    const MeadowBank bank{region, seededRegionFeature(region),
                          std::min<std::size_t>(built + 2097152, 6291456)};
    if (built >= bank.limit) return;
    // Steps of 37 make 1700 clumps, each with up to four plants.
    for (std::uint64_t k = 0; k < 62900; k += 37)
        if (!plantBankClump(tile, bank, splitMix64(region.id + 831741 + k))) return;
}
