// The land around a viewer on the move, on a device without a window.
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdio>

#include "diagnostics/guard/resource_guard.h"
#include "platform/system.h"
#include "render/renderer.h"
#include "render/scene.h"
#include "world/layout/grid.h"
#include "world/rock/rock_body.h"
#include "world/tiles/tile_workers.h"

namespace {

constexpr double Frame = 1.0 / 60;

// Processor time of the whole process, with its threads added up, as std::clock counts it on POSIX
// systems.
double processorSeconds() { return static_cast<double>(std::clock()) / CLOCKS_PER_SEC; }

struct TileStreaming : testing::Test {
    ResourceGuard guard;
    Renderer renderer;

    // The workers start last, when the renderer and the rock forms are there.
    TileStreaming() {
        createSceneRenderer(renderer, guard, true);
        initRenderer(renderer);
        buildRockForms();
        startTileWorkers(renderer);
    }

    // Returns the seconds that the frame took of the main thread.
    double streamFrame(Vec3 position, Vec3 velocity, double dt = AtOnce) {
        // The clock stops before the submit, so only the streaming itself is measured.
        const double start = nowSeconds();
        streamTerrainTiles(renderer, position, velocity, dt);
        const double taken = nowSeconds() - start;
        renderer.gpu->submit();
        return taken;
    }

    // How often each 256 m square around a point is drawn: 1, also while tiles fade over.
    std::pair<double, double> leastAndMostDrawn(Vec3 position) const {
        // 12 squares to each side of the middle one, 25 x 25 in all.
        constexpr int reach = 12;
        const TileKey middle = tileKeyAt(position);
        // A bit set in `coverage` takes that square out of the tile's drawing.
        const auto drawn = [](const GpuMesh& mesh, const TileDrawState& draw, std::uint64_t square) {
            return draw.drawn && mesh.bytes > 0 && !(draw.coverage & square);
        };
        double least = 9, most = 0;
        for (std::int64_t z = middle.z - reach; z <= middle.z + reach; ++z)
            for (std::int64_t x = middle.x - reach; x <= middle.x + reach; ++x) {
                // The bit of a square within its group of 8 x 8. It holds for negative places too:
                // x = -3 and z = 2 give 5 + 8 * 2 = 21, and -3 >> 3 gives group -1.
                const std::uint64_t square = std::uint64_t{1} << ((x & 7) + 8 * (z & 7));
                double sum = 0;
                // A square can be drawn by two kinds of tile of its own size and by one that spans
                // 8 x 8 squares. Their shares are added up.
                for (const TileKey& key : {TileKey{x, z, 1}, TileKey{x, z, 0}, TileKey{x >> 3, z >> 3, 8}}) {
                    const StreamTables& stream = renderer.scene->stream;
                    if (const auto found = stream.resident.find(key); found != stream.resident.end()) {
                        const GpuMesh& mesh = found->second;
                        // While a tile changes what it draws, its new state counts by `share` and
                        // the old one by the rest. At 0.25 a square drawn in both gets 0.25 + 0.75
                        // = 1.
                        sum += mesh.share * drawn(mesh, mesh.draw, square) +
                               (1 - mesh.share) * drawn(mesh, mesh.before, square);
                    }
                    // A tile on its way out counts by what is left: 0.7 at a share of 0.3.
                    if (const auto found = stream.leaving.find(key); found != stream.leaving.end())
                        sum += (1 - found->second.share) * drawn(found->second, found->second.draw, square);
                }
                least = std::min(least, sum);
                most = std::max(most, sum);
            }
        return {least, most};
    }

    // As much as both can do in the time of a frame, however busy the machine is.
    void letWorkersWork() const {
        TileWorkerPool& pool = renderer.scene->stream.pool;
        const auto working = [&] {  // they rest while 12 tiles wait to be collected
            const std::lock_guard lock(pool.lock);
            // With 30 tiles in flight they work until 12 are ready, with 3 in flight until 3 are.
            // The lock is needed because the workers use the same pool.
            return pool.results.size() < std::min<std::size_t>(pool.inFlight.size(), 12);
        };
        // One frame of processor time for each worker; the pauses in the loop add next to nothing
        // to it.
        const double end = processorSeconds() + TileWorkerCount * Frame;
        while (working() && processorSeconds() < end) pauseSeconds(0.001);
    }

    bool complete() const { return renderer.missingTiles == 0 && pendingStreamJobs(renderer) == 0; }
};

TEST_F(TileStreaming, KeepsTheGroundUnderAFastViewer) {
    const Vec3 start{1400, 400, -1200}, velocity{-157, 0, 0};
    const double loading = nowSeconds();
    double longest = 0;
    // Standing still, the viewer calls for the tiles around the start until none is missing or
    // pending, for 60 seconds at most. The flight must not begin with holes.
    do {
        longest = std::max(longest, streamFrame(start, {}));
        pauseSeconds(0.002);
    } while (!complete() && nowSeconds() - loading < 60);
    std::printf("world around the start complete after %.2f s, longest frame share %.2f ms\n",
                nowSeconds() - loading, longest * 1000);
    ASSERT_TRUE(complete());
    EXPECT_EQ(renderer.residentTiles, renderer.plannedTiles);

    longest = 0;
    int frames = 0, missing = 0;
    double least = 1, most = 1;
    // 157 / 60 is 2.6 m a frame, so 3000 m take about 1147 frames.
    for (Vec3 position = start; position.x > start.x - 3000; position += Frame * velocity) {
        if (frames % 8 == 0) renderer.lastPlanCheck = -1;  // as often as in a game
        longest = std::max(longest, streamFrame(position, velocity, Frame));
        const auto [leastNow, mostNow] = leastAndMostDrawn(position);
        least = std::min(least, leastNow);
        most = std::max(most, mostNow);
        // Ground under the viewer with less than the full 48 counts as missing.
        if (groundDetail(renderer, tileKeyAt(position)) < 48) ++missing;
        ++frames;
        letWorkersWork();
    }
    std::printf("%d frames, longest share %.2f ms, %u evictions\n", frames, longest * 1000,
                renderer.counters.evictions);
    EXPECT_EQ(missing, 0);
    // A least share below 1 would be a hole and a most above 1 land drawn twice, in any frame of
    // the flight.
    EXPECT_NEAR(least, 1, 1e-6);
    EXPECT_NEAR(most, 1, 1e-6);
    // Proves that tiles were thrown out and plans renewed on the way; otherwise the flight would
    // have tested little.
    EXPECT_GT(renderer.counters.evictions, 0u);
    EXPECT_GT(renderer.counters.plans, 1u);
}

}  // namespace
