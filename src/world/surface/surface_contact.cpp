/*
 * Brings moving boxes and lines of sight into contact with the lattice surface. For boxes,
 * surfaceTrianglesHitBox goes through the tiles, testTile through the cells of each, and
 * testTriangle passes on the triangles whose bounds meet a box; all write to one RockContact,
 * whose overlapping flag ends the walk. For lines, sampleSegmentAtGridCrossings chooses the
 * fractions and sampleSegmentClearance records each one in the SightLine.
 */
#include "world/surface/surface_contact.h"

#include <array>

#include "foundation/seed.h"
#include "world/layout/grid.h"
#include "world/layout/river.h"
#include "world/layout/tarn.h"
#include "world/rock/rock_body.h"
#include "world/surface/surface.h"
#include "world/terrain/height_field.h"

namespace {

Vec3 computeLatticeTop(std::int64_t i, std::int64_t j) {
    Vec3 top{static_cast<double>(i) * LatticePitch, latticeHeight(i, j),
             static_cast<double>(j) * LatticePitch};
    double level = 0;
    if (riverWaterLevel(top, level)) top.y = std::max(top.y, level);
    if (tarnWaterLevel(top, level)) top.y = std::max(top.y, level);
    return top;
}

bool triangleBoundsOverlap(const MovingBox& box, Vec3 p, Vec3 q, Vec3 r) {
    // Both ends count, so a triangle that merely touches the swept bounds still goes to the full
    // test.
    const auto overlap = [](double a, double b, double c, double low, double high) {
        return std::min({a, b, c}) <= high && std::max({a, b, c}) >= low;
    };
    return overlap(p.x, q.x, r.x, box.sweepMin.x, box.sweepMax.x) &&
           overlap(p.y, q.y, r.y, box.sweepMin.y, box.sweepMax.y) &&
           overlap(p.z, q.z, r.z, box.sweepMin.z, box.sweepMax.z);
}

void testTriangle(std::span<const MovingBox> boxes, Vec3 p, Vec3 q, Vec3 r, RockContact& contact) {
    for (const MovingBox& box : boxes)
        if (triangleBoundsOverlap(box, p, q, r)) testTriangleInBodyFrame(box, p, q, r, contact);
}

// False when the walk is over, because a box overlaps the surface from the start.
bool testTile(std::int64_t tileX, std::int64_t tileZ, Vec3 boundsMin, Vec3 boundsMax,
              std::span<const MovingBox> boxes, RockContact& contact) {
    // The same step as in groundHeightAt, so boxes meet triangles of the size from which heights
    // are read.
    const std::int64_t step = isFullDetailTile(tileX, tileZ) ? 1 : 2;
    const double pitch = static_cast<double>(step) * LatticePitch;
    // Rounds outward to whole cells, then clamps to the tile, so that a neighbour with another
    // step is left to its own call. In tile 0 with step 2, bounds from 10.4 to 12.1 pitches give
    // vertices 20 to 26, which is three cells.
    const auto first = [&](std::int64_t tile, double low) {
        return std::max(96 * tile, step * static_cast<std::int64_t>(std::floor(low / pitch)));
    };
    const auto last = [&](std::int64_t tile, double high) {
        return std::min(96 * tile + 96, step * static_cast<std::int64_t>(std::ceil(high / pitch)));
    };
    const std::int64_t i0 = first(tileX, boundsMin.x), i1 = last(tileX, boundsMax.x);
    const std::int64_t j0 = first(tileZ, boundsMin.z), j1 = last(tileZ, boundsMax.z);
    for (std::int64_t j = j0; j < j1; j += step) {
        Vec3 p00 = cachedLatticeTop(i0, j), p01 = cachedLatticeTop(i0, j + step);
        for (std::int64_t i = i0; i < i1; i += step) {
            const Vec3 p10 = cachedLatticeTop(i + step, j), p11 = cachedLatticeTop(i + step, j + step);
            // The two triangles share the diagonal p01 to p10, the split that groundHeightAt uses,
            // and are wound alike, with their normals upward.
            testTriangle(boxes, p00, p01, p10, contact);
            testTriangle(boxes, p10, p01, p11, contact);
            if (contact.overlapping) return false;
            // The right edge of this cell is the left edge of the next, so each step looks up only
            // two vertices.
            p00 = p10;
            p01 = p11;
        }
    }
    return true;
}

}  // namespace

Vec3 cachedLatticeTop(std::int64_t i, std::int64_t j) {
    struct Slot {
        std::int64_t i = 0, j = 0;
        std::uint64_t seed = 0;
        Vec3 top;
        bool valid = false;
    };
    thread_local std::array<Slot, 32 * 32> slots;

    Slot& slot = slots[static_cast<std::size_t>((j & 31) * 32 + (i & 31))];
    // Vertices 32 apart share a slot, so the whole key must match. The seed is part of it because
    // the heights depend on the world.
    if (!slot.valid || slot.i != i || slot.j != j || slot.seed != WorldSeed)
        slot = {i, j, WorldSeed, computeLatticeTop(i, j), true};
    return slot.top;
}

void surfaceTrianglesHitBox(Vec3 boundsMin, Vec3 boundsMax, std::span<const MovingBox> boxes,
                            RockContact& contact) {
    for (std::int64_t tileZ = tileIndexAt(boundsMin.z); tileZ <= tileIndexAt(boundsMax.z); ++tileZ)
        for (std::int64_t tileX = tileIndexAt(boundsMin.x); tileX <= tileIndexAt(boundsMax.x); ++tileX) {
            if (insideFoldFootprint(TileKey{tileX, tileZ}.centre())) continue;  // the rock answers for itself
            // False ends the walk over all tiles, not just this one.
            if (!testTile(tileX, tileZ, boundsMin, boundsMax, boxes, contact)) return;
        }
}

void sampleSegmentClearance(const SightSegment& segment, double t, SightLine& line) {
    const Vec3 point = segment.start + t * segment.delta;
    if (insideBox(FoldForm, point)) return;  // its face is cast against the line
    // Built floors and water count as surface here. With the point at 5.0, the surface at 4.8 and
    // a margin of 0.35 the clearance is -0.15, which blocks the line.
    const double clearance = point.y - topSurfaceHeightAt(point) - segment.margin;
    line.bankGap = std::min(line.bankGap, clearance);
    // Samples do not arrive in order along the line, so t has to be compared with the block
    // already found.
    if (clearance <= 0 && t < line.blockFraction) {
        line.blockFraction = t;
        line.block = point;
    }
}

void sampleSegmentAtGridCrossings(const SightSegment& segment, double start, double change, SightLine& line) {
    // A coordinate that hardly changes would make the division below blow up.
    if (std::abs(change) < 1e-10) return;
    const auto first = static_cast<std::int64_t>(std::ceil(std::min(start, start + change) / LatticePitch));
    const auto last = static_cast<std::int64_t>(std::floor(std::max(start, start + change) / LatticePitch));
    for (std::int64_t k = first; k <= last; ++k) {
        // With a pitch of 8/3, start 1 and change 8, k runs from 1 to 3 and t is about 0.21, 0.54
        // and 0.88. A negative change works too, with t falling as k grows.
        const double t = (static_cast<double>(k) * LatticePitch - start) / change;
        if (0 < t && t < 1) sampleSegmentClearance(segment, t, line);
    }
}
