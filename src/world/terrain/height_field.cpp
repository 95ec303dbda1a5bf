#include "world/terrain/height_field.h"

#include "foundation/vector.h"
#include "world/rock/fold_shape.h"
#include "world/terrain/landforms.h"

namespace {

constexpr std::int64_t TileCells = 96;

ReliefSample sampleRelief(double x, double z) {
    const double broad = sampleValueNoise2D(x, z, 382, 2);
    const double mid = sampleValueNoise2D(x, z, 138, 3);
    const double detail = 6.8 * sampleValueNoise2D(x, z, 19, 5) + 1.97 * sampleValueNoise2D(x, z, 7, 6) +
                          25 * sampleValueNoise2D(x, z, 53, 4);
    const double base = 0.78 * detail + 61 * mid + 36 * broad;
    return {x, z, base, broad, mid, base, detail};
}

// The west of the default world, where the Wind Steps and Fold Camp lie.
double authoredWestHeight(ReliefSample ground) {
    const double x = ground.x, z = ground.z;
    if (WorldSeed != DefaultSeed || x < -11120 || x > -1190) return ground.height;
    if (z > -2230 && z < 5440) ground.height = windStepsRegionLayer(ground);
    if (z > -9020 && z < -1510 && x > -6040) ground.height = foldCampRegionLayer(ground);
    if (x > -3222 && x < -1836 && z > -5032 && z < -3401) ground.height = descendingChannelCarve(ground);
    if (x > -3584 && x < -2816 && z > -1536 && z < 384) ground.height = fallStreamCarve(ground);
    return ground.height;
}

}  // namespace

double terrainRelief(double x, double z) {
    ReliefSample ground = sampleRelief(x, z);
    ground.height = centralRidgesTerm(ground);
    ground.height = outerMassifsTerm(ground);
    ground.height = bentValleyHeight(ground);
    ground.height = rainHouseMassifHeight(ground);
    ground.height = easternValleyCarve(ground);
    ground.height = regionShapedHeight(ground);
    ground.height = authoredWestHeight(ground);
    return summitHeight(ground);
}

double terrainHeightWithRiver(double x, double z) { return riverCorridorHeight(x, z, terrainRelief(x, z)); }

double terrainHeightWeathered(double x, double z) {
    const double height = terrainHeightWithRiver(x, z);
    if (x < -1781 || x > 1784 || z < -2310 || z > 1390 || height < 179) return height;
    const Vec3 point{x, height, z};
    const double weight = weatheringWeight(point);
    return weight <= 0 ? height : height + weight * weatheringNoiseOffset(point).vertical;
}

double latticeHeight(std::int64_t i, std::int64_t j) {
    const auto at = [](std::int64_t column, std::int64_t row) {
        return terrainHeightWeathered(static_cast<double>(column) * LatticePitch,
                                      static_cast<double>(row) * LatticePitch);
    };
    // Odd vertices of a tile border lie on the line between their neighbours, so that a tile of half the
    // detail fits beside it without a crack.
    if (i % TileCells == 0 && j % 2 != 0) return (at(i, j - 1) + at(i, j + 1)) / 2;
    if (j % TileCells == 0 && i % 2 != 0) return (at(i - 1, j) + at(i + 1, j)) / 2;
    return at(i, j);
}
