// The tarns of the meadows have real shores, and so has the river's far end.
#include <algorithm>
#include <cmath>
#include <ostream>

#include "foundation/maths.h"
#include "foundation/run_log.h"
#include "verify/suites.h"
#include "world/layout/river.h"
#include "world/layout/tarn.h"
#include "world/surface/surface.h"
#include "world/surface/water_distance.h"
#include "world/tiles/tile_mesh.h"

namespace {

// One instance gathers the findings of all tarns. The flags start true and can only fall, and the
// two measures keep their largest value, so a single bad point anywhere decides the result.
struct ShoreFindings {
    int tarns = 0, points = 0;
    double depth = 0;         // of the deepest tarn
    double deviation = 0;     // of the ground at the shore from the water's level
    bool wet = true;          // water where the ground lies below its level ...
    bool shallowEdge = true;  // ... and none above it; the shore lies near that level

    void check(const RegionRecord& region) {
        const TarnSite tarn = seededRegionFeature(region);
        const Vec3 centre = tarn.position;
        const double middle = centre.y - groundHeightAt(centre);
        ++tarns;
        depth = std::max(depth, middle);
        // The tarn's position lies at the water's level, not on its bed, so the middle must be
        // over 7 m deep, well inside the water, and topped by a surface at that same level.
        wet &= middle > 7 && waterSignedDistance(centre) < -6 &&
               std::abs(topSurfaceHeightAt(centre) - centre.y) < 0.001;
        // Fourteen steps of Pi / 7 make one full turn.
        for (int k = 0; k < 14; ++k) checkShore(region, tarn, directionFromYaw(k * Pi / 7));
    }

  private:
    // Finds the shore along one ray by bisection. The inner radius stays in the basin and the
    // outer one beyond it, starting from 0 and 381 m. The first trial is at 190.5 m, and 16
    // halvings leave a bracket of 381 / 65536, about 6 mm.
    void checkShore(const RegionRecord& region, const TarnSite& tarn, Vec3 outwards) {
        double inside = 0, outside = 381;
        for (int step = 0; step < 16; ++step) {
            const double radius = (inside + outside) / 2;
            const bool inBasin = tarnBasinField(tarn, region, tarn.position + radius * outwards) < 0;
            (inBasin ? inside : outside) = radius;
        }
        const Vec3 shore = tarn.position + outside * outwards;
        const double level = tarn.position.y, edge = std::abs(groundHeightAt(shore) - level);
        deviation = std::max(deviation, edge);
        shallowEdge &= edge < 0.52;
        // Negative offsets lie towards the middle. Seven points on each of 14 rays make 98 tests
        // per tarn.
        for (const double offset : {-7, -3, -1, 0, 1, 3, 7}) {
            const Vec3 point = shore + offset * outwards;
            const double rise = groundHeightAt(point) - level;
            ++points;
            // Ground from 0.06 below the level to 0.61 above it is judged neither wet nor dry,
            // which leaves room for the shallow edge.
            if (rise < -0.06)
                wet &= waterSignedDistance(point) < 0 && topSurfaceHeightAt(point) >= level - 0.01;
            if (rise > 0.61) shallowEdge &= waterSignedDistance(point) >= 0;
        }
    }
};

void verifyShores(VerifyContext& context) {
    // Cells from -4 to 4 both ways give 81 regions to search.
    constexpr int reach = 4;  // cells
    ShoreFindings found;
    for (int z = -reach; z <= reach; ++z)
        for (int x = -reach; x <= reach; ++x) {
            const RegionRecord region = computeRegionRecord(x, z);
            if (region.kind == Meadow) found.check(region);
        }

    constexpr double outletX = 3390;
    const RiverSection river = riverCourseAt(outletX);
    const auto toWater = [&](double z) { return waterSignedDistance({outletX, 0, z}); };
    const double outlet = toWater(river.centreZ);
    runLog() << "tarns=" << found.tarns << " shoreline tests=" << found.points << " depth=" << found.depth
             << " edge deviation=" << found.deviation << " outlet edge=" << outlet << std::endl;
    // The flags would also hold if no meadow were found, so more than four tarns are required as
    // well.
    reportCheck(context, found.wet && found.shallowEdge && found.tarns > 4 && outlet < -27,
                "actual shoreline, shallows and far outlet");

    constexpr double mostInside = -50;  // the distance is not followed any deeper into water
    bool merged = std::abs(outlet - mostInside) < 0.001;
    for (const int side : {-1, 1}) {
        // A point 2 m past the bank must read a distance of 2, so the distance has to run from the
        // bank of the merged water and not from one channel alone.
        const double beyondBank = river.centreZ + side * (riverBankHalfWidth(river, side) + 2);
        merged &=
            toWater(riverSideChannelCentre(river, side)) < -27 && std::abs(toWater(beyondBank) - 2) < 0.001;
    }
    reportCheck(context, merged, "merged river distances to both banks and downstream cap");
}

// Who approaches a tarn sees level water in it, not the bowl below.
void verifyTarnMesh(VerifyContext& context) {
    const RegionRecord meadow = nearestRegionOfKind(0, Meadow);
    const Vec3 centre = seededRegionFeature(meadow).position;
    const TileKey tile = tileKeyAt(centre);
    // The viewer stands still, 2923 lengths of the inbound vector short of the tarn, and the
    // tarn's tile must already be among the requests.
    const bool planned = planTileRequests(centre - 2923 * meadow.inboundAlong, {}).contains(tile);

    const MeshBuilder mesh = buildTerrainTile({tile, 48}).mesh;
    int triangles = 0;
    bool level = true;
    for (std::size_t i = 0; i < mesh.indices.size(); i += 3) {
        const MeshVertex &a = mesh.vertices[mesh.indices[i]], &b = mesh.vertices[mesh.indices[i + 1]],
                         &c = mesh.vertices[mesh.indices[i + 2]];
        // The first corner decides whether a triangle counts as water; the other two must then be
        // water too, at exactly the same height.
        if (a.material != RiverWater) continue;
        ++triangles;
        // The last term is twice the signed area in plan, positive when the triangle faces up:
        // corners at (0, 0), (0, 1) and (1, 0) in x and z give 1.
        level &= b.material == RiverWater && c.material == RiverWater && std::abs(a.y - centre.y) < 0.001 &&
                 b.y == a.y && c.y == a.y && (c.x - a.x) * (b.z - a.z) - (b.x - a.x) * (c.z - a.z) > 0;
    }
    runLog() << "tarn tile=" << tile.x << "," << tile.z << " water triangles=" << triangles << std::endl;
    reportCheck(context, planned && level && triangles > 5,
                "lake in the approach plan and in the actual surface mesh");
}

}  // namespace

void verifyTarns(VerifyContext& context) {
    verifyShores(context);
    verifyTarnMesh(context);
}
