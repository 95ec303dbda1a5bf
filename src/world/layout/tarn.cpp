/*
 * Derives a meadow's lake from its region record, so no lake is stored and the same record gives
 * the same one. seededRegionFeature sets size and centre, tarnBasinField turns them into a field
 * that is low over the water, and tarnWaterLevel joins both to answer for a world point. The noise
 * is seeded from the region's id too.
 */
#include "world/layout/tarn.h"

#include <algorithm>
#include <cmath>

#include "foundation/maths.h"
#include "foundation/noise.h"
#include "foundation/shaping.h"

TarnSite seededRegionFeature(const RegionRecord& region) {
    const double halfWidth = 88 + 47 * hashToUnit(region.id + 126);
    const double halfLength = 137 + 81 * hashToUnit(region.id + 132);
    // Adding halfLength keeps the near end about 115 m ahead of the landing floor, however long
    // the lake is.
    const Vec3 position = region.floor + (halfLength + 115) * region.inboundAlong +
                          29 * region.side * region.inboundAcross - 5.1 * WorldUp;
    return {position, halfWidth, halfLength, region.side, region.id};
}

double tarnBasinField(const TarnSite& tarn, const RegionRecord& region, Vec3 point) {
    const Vec3 fromTarn = point - tarn.position;
    const double across = dot(fromTarn, region.inboundAcross), along = dot(fromTarn, region.inboundAlong);
    // Far outside, the noise is skipped: the value exceeds 396 - 233 = 163, well above the 3.5
    // that bounds the water.
    if (std::abs(across) > 396 || std::abs(along) > 436)
        return std::max(std::abs(across), std::abs(along)) - 233;

    const double bent = (0.14 * along - 19 * sinExact(0.017 * along)) * tarn.side + across;
    const double noise42 = sampleValueNoise2D(0.56 * along + across, along, 42, tarn.id + 95);
    const double noise16 = sampleValueNoise2D(across, along, 16, tarn.id + 99);
    const double noise94 = sampleValueNoise2D(across, along, 94, tarn.id + 81);

    const double u = bent / tarn.halfWidth, v = (0.22 * across + along) / tarn.halfLength;
    const double rho = std::sqrt(u * u + v * v);
    const double shoulder = gaussian((108 * tarn.side + bent) / 57, (along - 30) / 71);
    // rho is 1 on the ellipse, so the second term is roughly metres from the shore: with halfWidth
    // 100 and rho 0.5 it is -50.
    const double bowl =
        16 * noise94 + (rho - 1) * tarn.halfWidth + 8 * noise42 + 2.6 * noise16 + 21 * shoulder;
    // Dry up to 88 m ahead of the landing floor.
    const double shelf = 88 - dot(point - region.floor, region.inboundAlong);
    // At 50 m ahead of the floor the shelf is 38, which keeps the ground dry even where the bowl
    // is deep.
    return smax(shelf, bowl, 24);
}

// On false, `level` is left untouched.
bool tarnWaterLevel(Vec3 point, double& level) {
    if (std::abs(point.x) <= HomeHalfSize && std::abs(point.z) <= HomeHalfSize) return false;
    const RegionRecord& region = regionRecordAt(point.x, point.z);
    if (region.kind != Meadow) return false;
    const TarnSite tarn = seededRegionFeature(region);
    if (tarnBasinField(tarn, region, point) >= 3.5) return false;
    level = tarn.position.y;
    return true;
}
