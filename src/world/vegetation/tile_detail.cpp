/*
 * Finishes the planted part of a tile's mesh and answers how high the drawn ground is at a point.
 * New triangles are split into three runs by material, and the last two are cut into ranges with
 * bounding spheres; the indices that were there before stay where they are. The height sampler
 * keeps a reference to the mesh and finds a cell's triangles by position, so the ground's indices
 * have to come first in it, row by row. Where the mesh cannot answer, the height comes from the
 * world's ground function.
 */
#include "world/vegetation/tile_detail.h"

#include <algorithm>
#include <array>

#include "world/layout/grid.h"
#include "world/rock/rock_body.h"
#include "world/surface/surface.h"

namespace {

constexpr int SharedSegments = 48;             // coarser tiles divide their border as if they had these
constexpr std::size_t BucketedIndices = 1950;  // smaller runs stay whole

// `count` is in indices, not triangles. `start` first marks where the bucket's range begins and
// then moves along as the write position during sorting.
struct Bucket {
    std::uint32_t count = 0, start = 0;
    VertexBounds bounds;
};

// The 32 m square of the tile in which the triangle's first vertex stands.
std::size_t bucketOf(const MeshVertex& vertex) {
    // Multiplying by 0.03125 divides by 32. A vertex at x 70 and z 40 falls in column 2, row 1,
    // which is bucket 10. The clamp takes in vertices that hang over the tile's border.
    const auto square = [](float metres) { return std::clamp(static_cast<int>(metres * 0.03125f), 0, 7); };
    return static_cast<std::size_t>(square(vertex.x) + 8 * square(vertex.z));
}

// Describes the indices [first, end); longer runs are sorted by bucket first.
void bucketTileBounds(MeshBuilder& mesh, std::size_t first, std::size_t end, std::uint8_t group) {
    // Shorter runs go into bucket 0 as a whole and so make one range; an empty run makes none.
    const bool bucketed = end - first >= BucketedIndices;
    const auto bucketAt = [&](std::size_t i) {
        return bucketed ? bucketOf(mesh.vertices[mesh.indices[i]]) : 0;
    };
    std::array<Bucket, 64> buckets;
    for (std::size_t i = first; i < end; i += 3) {
        Bucket& bucket = buckets[bucketAt(i)];
        bucket.count += 3;
        // All three corners count, since a triangle is filed by its first corner but may reach
        // into the next square.
        for (std::size_t corner = i; corner < i + 3; ++corner)
            bucket.bounds.add(mesh.vertices[mesh.indices[corner]]);
    }

    auto start = static_cast<std::uint32_t>(first);
    for (Bucket& bucket : buckets) {
        if (bucket.count == 0) continue;
        bucket.start = start;
        // The radius is half the diagonal of the box, so the sphere covers its corners, plus a
        // margin of 0.44.
        mesh.ranges.push_back({start, bucket.count, bucket.bounds.centre(),
                               vectorLength(bucket.bounds.halfExtents()) + 0.44, group});
        start += bucket.count;
    }
    if (!bucketed) return;

    // A copy is needed because writing in place would overwrite indices that have not been read
    // yet. Order within a bucket is kept.
    const std::vector<std::uint32_t> unsorted(mesh.indices.begin() + static_cast<std::ptrdiff_t>(first),
                                              mesh.indices.begin() + static_cast<std::ptrdiff_t>(end));
    for (std::size_t i = 0; i < unsorted.size(); i += 3) {
        std::uint32_t& next = buckets[bucketOf(mesh.vertices[unsorted[i]])].start;
        for (std::size_t corner = 0; corner < 3; ++corner) mesh.indices[next++] = unsorted[i + corner];
    }
}

}  // namespace

void addTileDetailGroups(MeshBuilder& mesh, Vec3 origin, int segments) {
    const std::size_t first = mesh.indices.size();
    buildTileDetail(mesh, origin, segments);
    // The second split starts at `upper` so that it leaves the first run alone. Ranges store index
    // positions, so they are made only after both splits.
    const std::size_t upper = partitionLowMaterialsFirst(mesh, first);
    const std::size_t near = partitionMaterials12to15Last(mesh, upper);
    bucketTileBounds(mesh, upper, near, 0);
    bucketTileBounds(mesh, near, mesh.indices.size(), 1);
}

TileHeightSampler initTileHeightSampler(const MeshBuilder& mesh, Vec3 origin, int segments) {
    TileHeightSampler sampler{mesh, origin, segments, insideFoldFootprint(origin + TileMiddle), {}};
    if (segments >= SharedSegments) return sampler;

    // A cell on the tile's border is a fan whose outer sides are divided.
    const int pieces = SharedSegments / segments;
    // The leading 0 lets cell c span the entries c and c + 1, so there is one entry more than
    // there are cells.
    std::int32_t end = 0;
    sampler.cellIndexEnds.push_back(end);
    for (int row = 0; row < segments; ++row) {
        for (int column = 0; column < segments; ++column) {
            const int borders = (row == 0) + (row == segments - 1) + (column == 0) + (column == segments - 1);
            // Each outer side contributes `pieces` triangles and each inner side one. With 24
            // segments `pieces` is 2, which gives 15 indices for a cell on an edge and 18 for one
            // in a corner.
            end += borders == 0 ? 6 : 3 * ((pieces - 1) * borders + 4);
            sampler.cellIndexEnds.push_back(end);
        }
    }
    return sampler;
}

double tileTriangleHeightAt(const TileHeightSampler& sampler, Vec3 point) {
    const double x = point.x - sampler.origin.x, z = point.z - sampler.origin.z;
    // Points on the upper edges are turned away too, as their column or row would lie past the
    // last cell.
    if (sampler.rockForm || x < 0 || z < 0 || x >= TileSize || z >= TileSize) return groundHeightAt(point);

    const int segments = sampler.segments;
    // With 48 segments, a point halfway along x and a quarter along z is in column 24, row 12:
    // cell 600, whose indices start at 3600.
    const auto cell = static_cast<std::size_t>(static_cast<int>(segments * x / TileSize) +
                                               segments * static_cast<int>(segments * z / TileSize));
    const bool plain = sampler.cellIndexEnds.empty();
    const std::size_t first = plain ? 6 * cell : static_cast<std::size_t>(sampler.cellIndexEnds[cell]);
    const std::size_t end = plain ? first + 6 : static_cast<std::size_t>(sampler.cellIndexEnds[cell + 1]);

    const MeshBuilder& mesh = sampler.mesh;
    const auto corner = [&](std::size_t i) {
        const MeshVertex& vertex = mesh.vertices[mesh.indices[i]];
        return Vec3{vertex.x, vertex.y, vertex.z};
    };
    for (std::size_t i = first; i < end; i += 3) {
        const Vec3 a = corner(i), b = corner(i + 1) - a, c = corner(i + 2) - a;
        // The area has a sign and both weights are divided by it, so either winding works.
        const double area = c.x * b.z - c.z * b.x;
        const double weightB = (c.x * (z - a.z) - c.z * (x - a.x)) / area;
        const double weightC = ((x - a.x) * b.z - (z - a.z) * b.x) / area;
        // The small tolerance catches points on a shared edge, which rounding could otherwise
        // place outside both triangles.
        if (weightB >= -2e-5 && weightC >= -2e-5 && weightB + weightC <= 1.00002) {
            return a.y + weightB * b.y + weightC * c.y;
        }
    }
    return groundHeightAt(point);
}
