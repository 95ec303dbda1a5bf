/*
 * Packs three values for a point of ground into one colour: a tint and a grain, each mixed from
 * two noises, with the nearness of water between them.
 */
#include <cmath>

#include "foundation/mesh.h"
#include "foundation/noise.h"
#include "foundation/shaping.h"
#include "world/layout/channel.h"
#include "world/layout/fall_stream.h"
#include "world/layout/regions.h"
#include "world/layout/tarn.h"
#include "world/surface/water_distance.h"
#include "world/tiles/tile_mesh.h"

namespace {

// 1 at the water's edge, 0 where the ground no longer shows it.
double waterNearness(double x, double z) {
    const Vec3 point{x, 0, z};
    // The first test that fits decides, so their order matters: this box wins over the channel and
    // the stream, and the home square gives 0 before any region is looked up. Beyond it only a
    // Meadow is measured against its tarn.
    if (-8 < x && x < 3368 && -2110 < z && z < -680) return ramp(waterSignedDistance(point), 31, -30);
    if (isAuthoredWorld() && (insideChannelBox(x, z) || insideFallStreamBox(x, z)))
        return ramp(waterSignedDistance(point), 10, -11.75);
    if (std::abs(x) <= HomeHalfSize && std::abs(z) <= HomeHalfSize) return 0;
    const RegionRecord& region = regionRecordAt(x, z);
    if (region.kind != Meadow) return 0;
    return ramp(tarnBasinField(seededRegionFeature(region), region, point), 28, -27);
}

}  // namespace

std::uint32_t terrainSurfaceChannels(double x, double z) {
    const double tint =
        0.49 + 0.26 * sampleValueNoise2D(x, z, 317, 167) + 0.245 * sampleValueNoise2D(x, z, 110, 168);
    const double grain =
        0.47 + 0.38 * sampleValueNoise2D(x, z, 78, 26) + 0.143 * sampleValueNoise2D(x, z, 31, 27);
    return packRgb(tint, waterNearness(x, z), grain);
}
