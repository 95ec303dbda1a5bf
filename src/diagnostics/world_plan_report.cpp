/*
 * Writes a text that pins down the generated world, so that two runs can be compared line by line.
 * It lists ground heights at fixed points, the start plans, a river line and four regions, and
 * collects the tiles that the points and regions lie in. Those tiles are then built in parallel
 * and reduced to one hash each. Everything is written in a fixed order, because a change of order
 * would look like a change of the world.
 */
#include "diagnostics/world_plan_report.h"

#include <array>
#include <set>
#include <span>
#include <sstream>
#include <utility>
#include <vector>

#include "foundation/parallel.h"
#include "journey/start_planning.h"
#include "world/layout/grid.h"
#include "world/layout/river.h"
#include "world/surface/surface.h"
#include "world/tiles/tile_mesh.h"

namespace {

std::array<Vec3, 17> reportedAnchors() {
    // These points follow the river: only x is fixed, and z comes from its course, so they move
    // when the course does.
    const auto inRiver = [](double x) { return Vec3{x, 0, riverCourseAt(x).centreZ}; };
    return {{startRecord.start,
             startRecord.ship,
             {468, 0, 656},
             {136, 0, 512},
             {-1450.6666666666667, 0, -288},
             {-1418.6666666666667, 0, -288},
             {0, 0, -70},
             {-114, 0, 36},
             {368, 0, -1104},
             {1030, 0, -1168},
             {1264, 0, -1224},
             {1304, 0, -1084},
             {3327, 0, -1704},
             inRiver(32),
             inRiver(853),
             {1072, 0, -1436},
             {1112, 0, -1296}}};
}

// Each byte is mixed in before the multiplication, so the order of the bytes counts. The product
// wraps at 64 bits, which is well defined for unsigned numbers. The hash passed in lets one call
// carry on from another.
std::uint64_t hashBytes(std::uint64_t hash, std::span<const std::byte> bytes) {
    for (const std::byte byte : bytes) hash = (hash ^ static_cast<std::uint64_t>(byte)) * 1099511628211;
    return hash;
}

std::uint64_t tileHash(TileKey key) {
    const bool fine = isFullDetailTile(key.x, key.z);
    // The raw bytes are hashed, so the last bit of a coordinate counts, and so does a change to
    // the vertex layout. The hash of the vertices is the start for that of the indices.
    const MeshBuilder mesh = buildTerrainTile({key, fine ? 96 : 48}).mesh;
    return hashBytes(hashBytes(0, std::as_bytes(std::span(mesh.vertices))),
                     std::as_bytes(std::span(mesh.indices)));
}

void writePlan(std::ostream& report, const StartPlan& plan) {
    // The seven flags stand side by side without separators; their order here is the only key to
    // them.
    report << "plan " << plan.slot << " start=" << plan.start.x << ',' << plan.start.y << ',' << plan.start.z
           << " ship=" << plan.ship.x << ',' << plan.ship.y << ',' << plan.ship.z << " flags=" << plan.dry
           << plan.path << plan.board << plan.wedge30 << plan.lift << plan.clue << plan.depth
           << " score=" << plan.score << " yaw=" << plan.heading
           << " choice=" << (plan.slot == startRecord.slot) << '\n';
}

}  // namespace

void writeRegionLine(std::ostream& stream, const RegionRecord& region, const char* name) {
    stream << "site " << name << " id=" << region.id << " owner=" << region.cellX << "," << region.cellZ
           << " type=" << regionKindName(region.kind) << " floor=" << region.floor.x << "," << region.floor.y
           << "," << region.floor.z << " inbound=" << region.inbound << " frame=" << region.frameAngle << ","
           << region.acrossScale << "," << region.alongScale << "," << region.heightScale << ","
           << region.side << "," << region.skew;
    // Only these two kinds get a profile point, with the ground height in place of the point's own
    // y.
    if (region.kind == High || region.kind == Low) {
        const Vec3 profile = profilePoint(region);
        stream << " profile=" << profile.x << "," << groundHeightAt(profile) << "," << profile.z;
    }
    stream << "\n";
}

std::string writeWorldPlanReport() {
    std::ostringstream report;
    report.precision(14);
    // Several points may share a tile; the set keeps it once, and its sorting fixes the order of
    // the geometry lines.
    std::set<TileKey> tiles;
    for (const Vec3 anchor : reportedAnchors()) {
        report << "anchor " << anchor.x << ' ' << anchor.z << " h=" << groundHeightAt(anchor) << '\n';
        tiles.insert(tileKeyAt(anchor));
    }
    for (const StartPlan& plan : startPlans()) writePlan(report, plan);
    const Vec3 eye = roadReferenceEye();
    report << "river " << eye.x << ',' << eye.y << ',' << eye.z << " pool=" << FallsFoot << ','
           << RiverPoolLevel << ",-1296\n";

    for (const auto& [name, side] : {std::pair{"east", 1}, {"west", -1}}) {
        const RegionRecord region = nearestRegionOfKind(side, Opening);
        writeRegionLine(report, region, name);
        tiles.insert(tileKeyAt(region.floor));
    }
    for (const RegionKind kind : {High, Low}) {
        const RegionRecord region = nearestRegionOfKind(0, kind);
        writeRegionLine(report, region, regionKindName(kind));
        // Here the tile under the profile point is taken, not the one under the floor as for the
        // openings above.
        tiles.insert(tileKeyAt(profilePoint(region)));
    }

    const std::vector<TileKey> keys(tiles.begin(), tiles.end());
    // Sized beforehand, so that each tile's hash goes to its own element and the threads need no
    // lock. The text follows afterwards, in key order, whichever thread was done first.
    std::vector<std::uint64_t> hashes(keys.size());
    inParallel(static_cast<int>(keys.size()), [&](int first, int last) {
        for (int i = first; i < last; ++i) hashes[i] = tileHash(keys[i]);
    });
    for (std::size_t i = 0; i < keys.size(); ++i)
        report << "geometry " << keys[i].x << ' ' << keys[i].z << ' ' << hashes[i] << '\n';
    return report.str();
}
