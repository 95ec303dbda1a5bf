#include "world/terrain/height_field.h"

#include <array>

#include "foundation/noise.h"
#include "foundation/shaping.h"
#include "foundation/vector.h"
#include "world/layout/grid.h"
#include "world/terrain/fold_shape.h"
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

// What the seed makes of the land, and the valleys around the home river that every world has.
double generatedHeight(ReliefSample ground) {
    ground.height = centralRidgesTerm(ground);
    ground.height = outerMassifsTerm(ground);
    ground.height = bentValleyHeight(ground);
    ground.height = rainHouseMassifHeight(ground);
    ground.height = easternValleyCarve(ground);
    return regionShapedHeight(ground);
}

// The west of the default world, where the Wind Steps and Fold Camp lie.
double authoredWestHeight(ReliefSample ground) {
    const double steps = windStepsCover(ground.x, ground.z), camp = foldCampCover(ground.x, ground.z);
    if (camp < 1) {  // ground that is covered entirely need not be known
        if (steps < 1) ground.height = generatedHeight(ground);
        if (steps > 0) ground.height = windStepsRegionLayer(ground, steps);
    }
    if (camp > 0) ground.height = foldCampRegionLayer(ground, camp);
    ground.height = descendingChannelCarve(ground);
    return fallStreamCarve(ground);
}

}  // namespace

double addLobes(double height, std::span<const Lobe> lobes) {
    std::array<double, 24> values{};  // those that reach the point; exponentials come cheaper together
    std::array<const Lobe*, 24> near;
    std::size_t count = 0;
    for (const Lobe& lobe : lobes) {
        const double square = lobe.u * lobe.u + lobe.v * lobe.v;
        if (lobe.window <= 0 || square > LobeEnd) continue;
        values[count] = -square;
        near[count++] = &lobe;
    }
    expExact(values.data(), values.data(), count);
    for (std::size_t i = 0; i < count; ++i) height += near[i]->amplitude * values[i] * near[i]->window;
    return height;
}

double terrainRelief(double x, double z) {
    ReliefSample ground = sampleRelief(x, z);
    const bool authoredWest = isAuthoredWorld() && x >= -11120 && x <= -1190;
    ground.height = authoredWest ? authoredWestHeight(ground) : generatedHeight(ground);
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
