/*
 * Follows a terrain tile from the plan around a viewer, through the choice of what is drawn and
 * the building of ground, leaves and water, to the threads that do the work. Many expected sizes
 * are exact, so a deliberate change to planning or meshes has to change the tables here too. Tests
 * that change WorldSeed put DefaultSeed back, since others build tiles of the default world. The
 * worker tests fill the queue before they start the threads, which keeps the outcome certain.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <future>

#include "foundation/seed.h"
#include "platform/system.h"
#include "world/layout/grid.h"
#include "world/rock/rock_body.h"
#include "world/tiles/tile_indices.h"
#include "world/tiles/tile_mesh.h"
#include "world/tiles/tile_workers.h"
#include "world/vegetation/tile_detail.h"
#include "world/water/tile_water.h"

namespace {

MeshBuilder buildTile(const TileKey& key, int segments) { return buildTerrainTile({key, segments}).mesh; }

TEST(TilePlan, EntriesAroundAViewerAtRest) {
    struct Case {
        const char* name;
        Vec3 viewer;
        std::uint64_t seed;
        std::size_t all;
        std::array<long, 6> counts;  // ring, 12, 24, 48 and 96 segments, blocks; or zeros
    };
    // The six counts of the first case add up to its 698 entries, so the plan holds no other kind.
    // Cases with zeros check the total alone.
    for (const Case& c : {
             Case{"origin", {}, DefaultSeed, 698, {125, 96, 96, 48, 77, 256}},
             Case{"Fold Camp", {-2688, 0, -3968}, DefaultSeed, 764, {}},
             Case{"fall stream", {-3381, 0, -420}, DefaultSeed, 724, {}},
             Case{"far out", {20000, 0, 20000}, DefaultSeed, 507, {}},
             Case{"another world", {}, 1, 530, {}},
         }) {
        WorldSeed = c.seed;
        const TilePlan plan = planTileRequests(c.viewer, {});
        EXPECT_EQ(plan.size(), c.all) << c.name;
        const TileRequest kinds[] = {{{0, 0, 0}, 6},  {{0, 0, 1}, 12}, {{0, 0, 1}, 24},
                                     {{0, 0, 1}, 48}, {{0, 0, 1}, 96}, {{0, 0, 8}, 48}};
        for (std::size_t kind = 0; kind < 6 && c.counts[0] != 0; ++kind) {
            const auto matches = [&](const auto& entry) {
                return entry.first.level == kinds[kind].key.level && entry.second == kinds[kind].segments;
            };
            EXPECT_EQ(std::count_if(plan.begin(), plan.end(), matches), c.counts[kind])
                << c.name << ", kind " << kind;
        }
    }
    WorldSeed = DefaultSeed;
}

TEST(TileDrawSet, RingAndBlocksAroundALoneTile) {
    const TilePlan plan{{{0, 0, 1}, 12}, {{1, 0, 0}, 6}, {{0, 1, 0}, 6}, {{-1, 0, 0}, 6}, {{0, -1, 0}, 6}};
    const TileDrawSet draw = buildTileDrawSet(plan);
    // The mask names the side where a ring piece touches the full tile: 1 for +x, 2 for +z, 4 for
    // -x, 8 for -z. The piece at x = 1 has the tile on its -x side, hence 4.
    EXPECT_EQ(draw.at({1, 0, 0}).joinMask, 4);
    EXPECT_EQ(draw.at({0, 1, 0}).joinMask, 8);
    EXPECT_EQ(draw.at({-1, 0, 0}).joinMask, 1);
    EXPECT_EQ(draw.at({0, -1, 0}).joinMask, 2);
    // A block spans 8 x 8 tiles, and the tile in column x and row z of it is bit 8 * z + x. Here
    // (0, 0), (1, 0) and (0, 1) set bits 0, 1 and 8; a tile at x = -1 falls into block -1 as
    // column 7.
    EXPECT_EQ(draw.at({0, 0, 8}).coverage, 0b100000011u);
    EXPECT_EQ(draw.at({-1, 0, 8}).coverage, std::uint64_t{1} << 7);
    EXPECT_EQ(draw.at({0, -1, 8}).coverage, std::uint64_t{1} << 56);
    EXPECT_TRUE(draw.at({0, 0, 8}).drawn);

    TilePlan whole;
    for (int square = 0; square < 64; ++square) whole[{square % 8, square / 8, 1}] = 12;
    EXPECT_FALSE(buildTileDrawSet(whole).at({0, 0, 8}).drawn) << "nothing is left of the block";
}

TEST(TileMesh, SizesOfEachKind) {
    struct Case {
        const char* name;
        TileRequest request;
        std::size_t vertices, groundIndices;
    };
    // A plain grid of n segments has (n + 1) * (n + 1) vertices and 6 * n * n indices: 97 * 97 =
    // 9409 and 6 * 96 * 96 = 55296. With 12 segments the 44 border cells get a centre each and the
    // 48 border edges three more points each: 200 inner triangles, 4 * 44 around the centres and 3
    // * 48 for the divided edges make 520, so 1560 indices.
    for (const Case& c : {
             Case{"open ground, 96", {{3, -6, 1}, 96}, 9409, 55296},
             Case{"open ground, 48", {{2, 2, 1}, 48}, 2401, 13824},
             Case{"open ground, 12: fans with divided borders", {{2, 2, 1}, 12}, 169 + 44 + 4 * 12 * 3, 1560},
             Case{"the Fold, always whole", {{0, 0, 1}, 24}, 9409, 55296},
             Case{"ring", {{2, 2, 0}, 6}, 253, 8544},
             Case{"block", {{1, 1, 8}, 48}, 2401, 13824},
         }) {
        const TileMeshResult tile = buildTerrainTile(c.request);
        const auto isGround = [](const MeshVertex& vertex) { return vertex.material == TileGround; };
        const auto& [vertices, indices, ranges] = tile.mesh;
        EXPECT_EQ(std::count_if(vertices.begin(), vertices.end(), isGround), c.vertices) << c.name;
        const auto ground = std::count_if(indices.begin(), indices.end(), [&](std::uint32_t index) {
            return isGround(tile.mesh.vertices[index]);
        });
        EXPECT_EQ(ground, c.groundIndices) << c.name;
    }
    // The result's request tells what was built, not what was asked for.
    EXPECT_EQ(buildTerrainTile({{0, 0, 1}, 24}).request.segments, 96);
}

TEST(TileMesh, SameBytesOnEveryThread) {
    for (const TileRequest& request : {TileRequest{{4, -6, 1}, 96}, {{9, -6, 1}, 48}, {{-14, 0, 1}, 12}}) {
        const auto build = [&] { return buildTerrainTile(request).mesh; };
        // std::launch::async forces a second thread, and get() comes after the local build, so
        // both can run at once. That wait also ends the use of request, which the lambda holds by
        // reference.
        auto elsewhere = std::async(std::launch::async, build);
        const MeshBuilder here = build(), there = elsewhere.get();
        EXPECT_EQ(here.vertices, there.vertices);
        EXPECT_EQ(here.indices, there.indices);
    }
}

// A tile's surface as it is drawn, also when the neighbour beyond its border has other segments.
TEST(TileMesh, NeighboursOfAnyDetailMeet) {
    constexpr int fine = 96;
    const Vec3 origin = TileKey{3, -8, 1}.origin();
    const auto borderHeights = [&](const TileKey& key, int segments) {
        const MeshBuilder mesh = buildTile(key, segments);
        const TileHeightSampler sampler = initTileHeightSampler(mesh, key.origin(), segments);
        std::vector<double> heights;
        for (int k = 0; k < 2 * fine; ++k) {  // just inside the tile, on vertices and between them
            // The border is the low x side of tile 3 and the high x side of tile 2, so the tiny
            // step points the opposite way for each, to stay inside the sampled tile.
            const double inside = key.x == 3 ? 1e-9 : -1e-9;
            heights.push_back(
                tileTriangleHeightAt(sampler, origin + Vec3{inside, 0, (k + 0.25) * LatticePitch / 2}));
        }
        return heights;
    };
    const std::vector<double> expected = borderHeights({3, -8, 1}, fine);
    for (const int segments : {12, 24, 48, 96}) {
        const std::vector<double> beyond = borderHeights({2, -8, 1}, segments);
        for (std::size_t k = 0; k < expected.size(); ++k) {
            ASSERT_NEAR(beyond[k], expected[k], 0.00026) << segments << " segments, at " << k;
        }
    }
}

TEST(TileDetail, RangesCoverAndBoundTheLeaves) {
    const MeshBuilder mesh = buildTile({9, -6, 1}, 48);
    // This has to be an ASSERT, since an empty list would make the reads of ranges[0] below
    // invalid.
    ASSERT_GT(mesh.ranges.size(), 16u) << "the start's tile has many leaves all over";
    std::size_t next = mesh.ranges[0].first;
    for (const DetailRange& range : mesh.ranges) {
        // Each range starts where the one before it ended, and the last must end with the index
        // list, so the ranges fill its tail without a gap.
        ASSERT_EQ(range.first, next);
        next += range.count;
        for (std::size_t i = range.first; i < next; ++i) {
            const MeshVertex& vertex = mesh.vertices[mesh.indices[i]];
            const bool near = FirstNearLeaf <= vertex.material && vertex.material <= LastNearLeaf;
            ASSERT_TRUE(vertex.material >= LeafCard && near == (range.group == 1)) << vertex.material;
            ASSERT_LT(vectorLength(Vec3{vertex.x, vertex.y, vertex.z} - range.centre), range.radius);
        }
    }
    EXPECT_EQ(next, mesh.indices.size());
    EXPECT_LT(mesh.vertices[mesh.indices[mesh.ranges[0].first - 1]].material, LeafCard);
}

TEST(TileIndices, DistantTablesKeepTheBorder) {
    struct Case {
        int segments, stride;
        std::size_t triangles;
    };
    // For 96 segments at stride 2 the 5176 triangles fit 48 x 48 cells: 2 in each of the 46 x 46
    // inner ones, 5 in each of 184 along the sides and 6 in each corner. The extra ones come from
    // border edges that keep their fine division.
    for (const Case& c :
         {Case{96, 2, 5176}, Case{96, 4, 1624}, Case{96, 8, 712}, Case{48, 2, 1432}, Case{48, 4, 520}}) {
        const DistantPatchIndices table = buildDistantPatchIndices(c.segments, c.stride);
        EXPECT_EQ(table.indices.size(), 3 * c.triangles);
        const int side = c.segments + 1;
        for (const PatchInterpolation& left : table.interpolations) {
            // Vertices are numbered row by row: with a side of 97, vertex 98 is row 1, column 1.
            // An interpolated vertex on the border could leave a gap to the neighbour.
            const int row = left.vertex / side, column = left.vertex % side;
            ASSERT_TRUE(0 < row && row < c.segments && 0 < column && column < c.segments);
        }
    }
}

TEST(TileWater, PiecesByMaterial) {
    struct Case {
        const char* name;
        TileKey tile;
        double material;
        long vertices;
    };
    for (const Case& c : {
             Case{"river, 224 pieces", {4, -6, 1}, RiverWater, 9856},
             Case{"2 x 19 ribbons of the falls", {4, -6, 1}, FallingWater, 7410},
             Case{"2 x 628 patches of foam", {4, -6, 1}, FlyingFoam, 5024},
             Case{"17 ribbons of the fall stream", {-14, -2, 1}, FallingWater, 17 * 73 * 3},
             Case{"412 patches of foam", {-14, -2, 1}, FlyingFoam, 412 * 4},
             Case{"no river beside its centre line's tile", {4, -8, 1}, RiverWater, 0},
         }) {
        MeshBuilder mesh;
        buildTileWaterMesh(mesh, c.tile.origin());
        EXPECT_EQ(std::count_if(mesh.vertices.begin(), mesh.vertices.end(),
                                [&](const MeshVertex& vertex) { return vertex.material == c.material; }),
                  c.vertices)
            << c.name;
    }
}

// The river's surface seen from above, square metres.
double riverArea(const MeshBuilder& mesh) {
    double area = 0;
    for (std::size_t i = 0; i < mesh.indices.size(); i += 3) {
        const MeshVertex &a = mesh.vertices[mesh.indices[i]], &b = mesh.vertices[mesh.indices[i + 1]],
                         &c = mesh.vertices[mesh.indices[i + 2]];
        // Half the cross product of two edges in the x-z plane, without its sign, so winding does
        // not matter. The first vertex's material decides for the whole triangle.
        if (a.material == RiverWater)
            area += std::abs((b.z - a.z) * (c.x - a.x) - (b.x - a.x) * (c.z - a.z)) / 2;
    }
    return area;
}

TEST(TileWater, JoinedStripsCoverTheSameRiver) {
    for (const TileKey& tile : {TileKey{4, -6, 1}, TileKey{9, -6, 1}}) {  // at the falls; by the ghat
        MeshBuilder mesh;
        buildTileWaterMesh(mesh, tile.origin());
        // Both measures are taken first because joinRiverStrips changes the mesh in place.
        const double area = riverArea(mesh);
        const std::size_t indices = mesh.indices.size();
        joinRiverStrips(mesh, tile.origin());
        EXPECT_GT(area, 1000);
        EXPECT_NEAR(riverArea(mesh) / area, 1, 0.01);
        EXPECT_LT(mesh.indices.size(), indices);
    }
}

template <class Condition>
bool waitFor(const Condition& condition) {
    // Gives up after 60 s, so a stuck worker fails the test instead of hanging it. An exception
    // from the condition passes through to the caller, which the last test needs.
    for (const double start = nowSeconds(); nowSeconds() - start < 60; pauseSeconds(0.001)) {
        if (condition()) return true;
    }
    return false;
}

TEST(TileWorkers, PauseWhileResultsWaitAndDropWhatIsNoLongerWanted) {
    TileWorkerPool pool;
    std::vector<TileRequest> requests;
    for (int x = 0; x < 60; ++x) requests.push_back({{x, 40, 0}, 6});
    purgeStreamingQueue(pool, requests);
    EXPECT_EQ(pendingStreamJobs(pool), MostTilesInFlight);

    startTileWorkers(pool);
    const auto waiting = [&] {
        const std::lock_guard lock(pool.lock);
        return pool.results.size();
    };
    ASSERT_TRUE(waitFor([&] { return waiting() >= 12; }));
    // Gives the workers time to overrun the limit. One result more than 12 is allowed, because
    // another tile may be under way when the twelfth arrives.
    pauseSeconds(0.05);
    EXPECT_LE(waiting(), 13u);

    purgeStreamingQueue(pool, {});
    EXPECT_TRUE(waitFor([&] { return pendingStreamJobs(pool) == waiting(); }))
        << "only finished tiles stay in flight";
    const TileRequest oldest = pool.results.front().request;  // of either worker
    // A limit below the tile's size returns nothing and leaves the tile at the front, as the next
    // take shows.
    EXPECT_FALSE(takeFinishedTile(pool, 100)) << "the first one is larger";
    EXPECT_EQ(takeFinishedTile(pool, 1'500'000)->request, oldest);
}

TEST(TileWorkers, FailureReachesTheMainThread) {
    getFold();
    TileWorkerPool pool;
    purgeStreamingQueue(pool, std::vector<TileRequest>{{{0, 0, 1}, 96}});
    // The job was queued under the default seed but is built under seed 1, and that build fails.
    // The seed has to change before the threads start, and the error must come out of
    // takeFinishedTile on this thread.
    WorldSeed = 1;
    startTileWorkers(pool);
    EXPECT_THROW(waitFor([&] { return takeFinishedTile(pool, 1'500'000).has_value(); }), std::runtime_error);
    WorldSeed = DefaultSeed;
}

}  // namespace
