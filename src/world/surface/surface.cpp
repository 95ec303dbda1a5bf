/*
 * Answers height queries in layers, each built on the one before: the ground, then what a walker
 * stands on, then the water if it is higher. Inside the Fold's footprint the rock column replaces
 * the lattice. Elsewhere the ground is interpolated over lattice triangles, whose size follows the
 * detail of the tile, and the vertex heights come from a cache that each thread keeps for itself.
 */
#include "world/surface/surface.h"

#include <algorithm>
#include <array>
#include <limits>

#include "foundation/seed.h"
#include "world/layout/channel.h"
#include "world/layout/fall_stream.h"
#include "world/layout/grid.h"
#include "world/layout/regions.h"
#include "world/layout/river.h"
#include "world/layout/road.h"
#include "world/layout/tarn.h"
#include "world/rock/rock_body.h"
#include "world/rock/rock_column.h"
#include "world/surface/footing.h"
#include "world/terrain/height_field.h"

bool isFullDetailTile(std::int64_t tileX, std::int64_t tileZ) {
    struct Tile {
        int x, z;
        bool authored;  // in the default world only
    };
    static constexpr Tile tiles[] = {
        {-6, -2, false},   // Rain House
        {3, -6, false},    // beside the scarp
        {3, -5, false},    //
        {-20, -5, true},   // Wind Steps
        {-11, -16, true},  // Fold Camp
        {-14, -2, true},   // the fall stream's cliff
    };
    for (const Tile& tile : tiles)
        if (tile.x == tileX && tile.z == tileZ && (!tile.authored || isAuthoredWorld())) return true;
    // Only a region's answer of 96 makes a tile full; 48 leaves it on the doubled step in
    // groundHeightAt.
    return insideFoldFootprint(TileKey{tileX, tileZ}.centre()) || tileDetailByRegion(tileX, tileZ) == 96;
}

int tileDetailByRegion(std::int64_t tileX, std::int64_t tileZ) {
    const Vec3 centre = TileKey{tileX, tileZ}.centre();
    if (std::abs(centre.x) < HomeHalfSize && std::abs(centre.z) < HomeHalfSize) return 0;
    const RegionRecord& region = regionRecordAt(centre.x, centre.z);
    if (region.kind != High && region.kind != Low) return 0;
    const Vec3 d = centre - region.centre;
    const double across = dot(d, region.axisAcross) / region.acrossScale;
    // This is zero where the projection on the axis falls 43 scales short of the region's reach,
    // so the rings below are centred there. A scaled distance of 300 gives 96 segments, 500 gives
    // 48 and 740 gives none.
    const double along = (dot(d, region.axisAlong) - region.reach) / region.alongScale + 43;
    const double distanceSquared = across * across + along * along;
    if (distanceSquared < 379 * 379) return 96;
    return distanceSquared < 740 * 740 ? 48 : 0;
}

namespace {

// latticeHeight from this thread's memory: plants, feet and the camera ask again and again around one place.
double vertexHeight(std::int64_t i, std::int64_t j) {
    struct Slot {
        std::int64_t i, j;
        std::uint64_t seed;
        double height;
        bool known;
    };
    static thread_local std::array<Slot, 64 * 64> slots;
    // The low six bits choose the slot, for negative indices too: -1 goes to 63. Vertices 64 apart
    // share a slot and displace each other, so the full indices are compared below.
    Slot& slot = slots[static_cast<std::size_t>((i & 63) + 64 * (j & 63))];
    // Comparing the seed drops heights of another world without clearing the cache, and `known`
    // keeps an unused, zeroed slot from passing for vertex (0, 0).
    if (!slot.known || slot.i != i || slot.j != j || slot.seed != WorldSeed)
        slot = {i, j, WorldSeed, latticeHeight(i, j), true};
    return slot.height;
}

}  // namespace

double groundHeightAt(Vec3 point) {
    if (insideFoldFootprint(point)) return rockColumnAt(point).top;

    const std::int64_t step = isFullDetailTile(tileIndexAt(point.x), tileIndexAt(point.z)) ? 1 : 2;
    const double pitch = static_cast<double>(step) * LatticePitch;
    const double fx = point.x / pitch, fz = point.z / pitch;
    // floor rather than a bare cast, which rounds toward zero: fx = -0.5 belongs to cell -1 with u
    // = 0.5, not to cell 0.
    const double cellX = std::floor(fx), cellZ = std::floor(fz);
    const double u = fx - cellX, w = fz - cellZ;
    const std::int64_t i0 = step * static_cast<std::int64_t>(cellX), i1 = i0 + step;
    const std::int64_t j0 = step * static_cast<std::int64_t>(cellZ), j1 = j0 + step;

    // Cells are split on the diagonal from (i1, j0) to (i0, j1).
    if (u + w <= 1)
        return (1 - u - w) * vertexHeight(i0, j0) + u * vertexHeight(i1, j0) + w * vertexHeight(i0, j1);
    // The three weights add up to 1: u = 0.75 and w = 0.5 give 0.25, 0.25 and 0.5. On the diagonal
    // the first is zero and both formulas agree, so the ground has no step there.
    return (u + w - 1) * vertexHeight(i1, j1) + (1 - u) * vertexHeight(i0, j1) +
           (1 - w) * vertexHeight(i1, j0);
}

double walkableHeightAt(Vec3 point) {
    if (insideFoldFootprint(point)) return rockColumnFloor(rockColumnAt(point));
    return footingHeightAt(point, groundHeightAt(point));
}

double waterSurfaceAt(Vec3 point) {
    double height = -std::numeric_limits<double>::infinity(), level = 0;
    // The fall stream is asked only if the channel has no water here; the tarn and the river then
    // compete by height.
    if (isAuthoredWorld() && (channelBandWaterLevel(point, level) || fallStreamWaterLevel(point, level)))
        height = level;
    if (tarnWaterLevel(point, level)) height = std::max(height, level);
    if (riverWaterLevel(point, level)) height = std::max(height, level);
    return height;
}

double topSurfaceHeightAt(Vec3 point) { return std::max(walkableHeightAt(point), waterSurfaceAt(point)); }

Vec3 roadReferenceEye() {
    const Vec3 road = roadPointAt(1810);
    return {road.x, groundHeightAt(road) + EyeHeight, road.z};
}
