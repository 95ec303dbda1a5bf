// Where groves stand: clusters of slender trees on the middle heights of the valley.
#include <algorithm>
#include <cmath>
#include <vector>

#include "foundation/maths.h"
#include "foundation/noise.h"
#include "foundation/shaping.h"
#include "world/layout/grid.h"
#include "world/layout/regions.h"
#include "world/layout/river.h"
#include "world/surface/surface.h"
#include "world/surface/water_distance.h"
#include "world/vegetation/groves.h"
#include "world/vegetation/tile_planting.h"

namespace {

constexpr int MostTrees = 64;  // on one tile

struct Grove {
    Vec3 centre;
    std::uint64_t key;
    double density;  // 0..1
};

// Groves thicken towards water and follow the folds of two noises.
double groveDensity(Vec3 centre) {
    const double fine = sampleValueNoise2D(centre.x, centre.z, 51, 335);
    const double broad = sampleValueNoise2D(centre.x, centre.z, 179, 331);
    // The ramp runs backwards, so the value is highest at the water and falls with distance.
    const double nearWater = ramp(waterSignedDistance(centre), 195, -183);
    return ramp(0.228 * nearWater + 0.39 * fine + 0.65 * broad, -0.219, 0.649);
}

// Trees are laid out on a golden spiral, sheared along the slope of the valley.
Vec3 grovePlace(const Grove& grove, int number, std::uint64_t key) {
    // The square root spreads trees evenly over the area instead of crowding them at the centre.
    const double reach = std::sqrt(hashToUnit(key));
    // A turn of 2.4 radians, close to the golden angle, from one number to the next keeps
    // neighbours in the count well apart. Each grove starts at its own angle.
    const Vec3 out = directionFromYaw(2 * Pi * hashToUnit(grove.key + 2) + 2.4 * number);
    // Stretches the circle to 29 along z and about 49 along x, since the shear adds 15 to the 47:
    // sqrt(47² + 15²) = 49.3.
    return grove.centre + reach * Vec3{47 * out.x + 15 * out.z, 0, 29 * out.z};
}

// `heightAt` gives the ground below a point, `plant` takes each tree that finds its place on the tile.
template <class HeightAt, class Plant>
void scatterGroves(Vec3 origin, const HeightAt& heightAt, const Plant& plant) {
    // Groves belong to the tile that holds their centre. Trees that fall past its border are
    // dropped, and the neighbour grows only groves of its own.
    const std::uint64_t tileKey = latticeKey(tileIndexAt(origin.x), tileIndexAt(origin.z));
    int planted = 0;
    for (std::uint64_t g = 0; g < 18; ++g) {
        const std::uint64_t groveKey = splitMix64(tileKey + 113 * (g + 831));
        const Vec3 centre = origin + TileSize * Vec3{hashToUnit(groveKey), 0, hashToUnit(groveKey + 1)};
        const Grove grove{centre, groveKey, groveDensity(centre)};
        if (grove.density < 0.28) continue;
        const double growth = 0.646 + 0.787 * hashToUnit(groveKey + 3);
        // A density of 0.28, the least that gets here, gives 4 tries and a density of 1 gives 12.
        // Eighteen groves could therefore ask for 216 trees, which is why MostTrees is needed.
        for (int j = 0; j < 2 + static_cast<int>(10.3 * grove.density); ++j) {
            const std::uint64_t key = splitMix64(groveKey + 31 * static_cast<std::uint64_t>(j));
            Vec3 foot = grovePlace(grove, j, key);
            if (!onTile(origin, foot)) continue;
            foot.y = heightAt(foot);
            if (foot.y < 281 || foot.y > 1327) continue;
            // Thins the trees out towards both ends of the height range, where one of the ramps
            // nears 0. A presence of 0.3 keeps about three trees in ten.
            const double presence = ramp(foot.y, 281, 293) * ramp(foot.y, 1358, -300);
            if (presence < hashToUnit(key + 9) || waterSignedDistance(foot) < 6) continue;
            if (pointInRegionFeature(foot) || inRiverReachZone(foot)) continue;
            if (1030 < foot.x && foot.x < 1153 && std::abs(foot.z - FallsZ) < 118) continue;

            const double altitude = ramp(foot.y, 618, 689);
            const auto slope = [&](double dx, double dz) {
                // Rise per metre over a step of 3.2, so the step and the divisor have to change
                // together.
                return std::abs(heightAt(foot + Vec3{dx, 0, dz}) - foot.y) / 3.2;
            };
            // The limit sinks from 0.84 to 0.623 with altitude. A rise of 2.5 over the step is
            // 0.78, which passes low in the valley and fails at the top.
            const double steepest = 0.84 - 0.217 * altitude;
            if (slope(3.2, 0) > steepest || slope(-3.2, 0) > steepest || slope(0, 3.2) > steepest ||
                slope(0, -3.2) > steepest)
                continue;

            // The base is 6.74 to 18.84, scaled by the grove's growth of 0.646 to 1.433, so trees
            // of one grove tend to match. At full altitude 0.48 of it is left.
            const double height = (1 - 0.52 * altitude) * (6.74 + 12.1 * hashToUnit(key + 5)) * growth;
            plant(GroveTree{foot.x, foot.y, foot.z, height, altitude, splitMix64(key + 7),
                            height < 8.69 || hashToUnit(key + 6) > 0.54});
            // Counts planted trees only, not failed tries. At the limit the later groves get
            // nothing.
            if (++planted == MostTrees) return;
        }
    }
}

// 49 vertices of the tile tell whether any of it lies where groves grow.
bool reachesGroveHeights(const MeshBuilder& mesh, int segments) {
    float lowest = 1e9f, highest = -1e9f;
    // Reads the ground's vertices, which have to stand first in the mesh, row by row. Below 6
    // segments the step would be 0 and the loop would not end; buildTileDetail turns away tiles
    // with fewer than 12.
    for (int row = 0; row <= segments; row += segments / 6) {
        for (int column = 0; column <= segments; column += segments / 6) {
            const float y = mesh.vertices[static_cast<std::size_t>(row * (segments + 1) + column)].y;
            lowest = std::min(lowest, y);
            highest = std::max(highest, y);
        }
    }
    // Wider than the range of 281 to 1327 in scatterGroves, because 49 samples can miss a peak or
    // a hollow between them.
    return highest >= 262 && lowest <= 1374;
}

}  // namespace

std::span<const GroveTree> windStepsTreeList() {
    // Built on first use and then kept, so the returned span stays valid. Heights come from the
    // world's ground instead of a tile's mesh, which makes the list the same at every level of
    // detail.
    static const std::vector<GroveTree> trees = [] {
        std::vector<GroveTree> list;
        scatterGroves(WindStepsTile, groundHeightAt, [&](const GroveTree& tree) { list.push_back(tree); });
        return list;
    }();
    return trees;
}

void plantTileGroves(MeshBuilder& mesh, Vec3 origin, int segments, const TileHeightSampler& heights) {
    // Comes before the test of heights, so these trees don't depend on it.
    plantFoldTrees(mesh, origin);
    if (!reachesGroveHeights(mesh, segments)) return;
    const auto emit = [&](const GroveTree& tree) { emitGroveTree(mesh, origin, segments, tree); };
    if (isWindStepsTile(origin))
        std::ranges::for_each(windStepsTreeList(), emit);
    else
        scatterGroves(
            origin, [&](Vec3 point) { return tileTriangleHeightAt(heights, point); }, emit);
}
