/*
 * Decides whether one proposed spot beside a path, road or brook gets a shrub, a tuft or nothing.
 * Fertility and patch noise together with the clearance choose the kind and size, then places that
 * must stay free are ruled out, and only then is the plant set on the ground. The counts in the
 * tile's target are shared by all calls for that tile and cap both kinds.
 */
#include "world/vegetation/feature_planting.h"

#include <cmath>

#include "foundation/noise.h"
#include "foundation/shaping.h"
#include "world/layout/reed_bend.h"
#include "world/layout/start_anchor.h"
#include "world/surface/surface.h"
#include "world/surface/water_distance.h"
#include "world/vegetation/keep_clear.h"
#include "world/vegetation/small_plants.h"

namespace {

constexpr int MostTufts = 7800, MostShrubs = 34;  // on one tile

// Where the hall stands at the start, and the way behind it.
bool inStartBerth(Vec3 point) {
    const Vec3 offset = point - startAnchor.ship, ahead = directionFromYaw(startAnchor.heading);
    // The circle must enclose both boxes below, whose furthest corner is about 16.03 away.
    if (horizontalLength(offset) >= 17.1) return false;
    const double aside = std::abs(dot(rightOf(ahead), offset)), along = dot(ahead, offset);
    return (aside < 4.68 && std::abs(along) < 8.91) || (aside < 1.31 && -15.98 <= along && along < 0);
}

}  // namespace

void plantAlongFeature(TileDetailTarget& tile, Vec3 point, const FeaturePlant& plant) {
    const auto [seed, size, clearance, mayBloom, lush] = plant;
    if (!onTile(tile.origin, point) || clearance < 0.72) return;

    const double fertile = blendedNoise3(point), patch = tuftPatch(point);
    // Once the shrubs are used up, the spot can still get a tuft.
    const bool shrub = fertile > 0.738 && patch < 0.433 && clearance > 1.55 && tile.shrubCount < MostShrubs &&
                       hashToUnit(seed + 8) > 0.889;
    const double tuftSize = ramp(clearance, 0.513, 0.867) * (0.586 + 0.682 * fertile) * size;
    if (!shrub && (tile.tuftCount >= MostTufts || tuftSize < 0.095)) return;
    if (insideLodgeFootprint(point) || inStartBerth(point) || waterSignedDistance(point) < 0.141) return;

    point.y = groundHeightAt(point);
    const Vec3 root = point - tile.origin;
    // Must be taken before the plant is added: clearGhatStructures gets it to tell the new
    // geometry from the old.
    const MeshMark before(tile.builder);
    if (shrub) {
        ++tile.shrubCount;
        addShrubCluster(tile.builder, root - 0.063 * WorldUp, 1.84 * size, seed);
    } else {
        ++tile.tuftCount;
        const bool bloom = mayBloom && fertile > 0.43 && clearance > 1.03;
        addPlantTuft(tile.builder, root, tuftSize, seed, 0.34 * (1 - patch) + 0.66 * fertile,
                     bloom          ? 5
                     : patch > 0.81 ? 6
                                    : 4,
                     lush || bloom ? 3 : 2);
    }
    clearGhatStructures(tile, point, before);
}
