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

namespace {

struct TileStreaming : testing::Test {
    ResourceGuard guard;
    Renderer renderer;

    TileStreaming() {
        createSceneRenderer(renderer, guard, true);
        initRenderer(renderer);
        buildRockForms();
        startTileWorkers(renderer);
    }

    // Returns the seconds that the frame took of the main thread.
    double streamFrame(Vec3 position, Vec3 velocity) {
        const double start = nowSeconds();
        streamTerrainTiles(renderer, position, velocity);
        const double taken = nowSeconds() - start;
        renderer.gpu->submit();
        return taken;
    }

    bool complete() const { return renderer.missingTiles == 0 && pendingStreamJobs(renderer) == 0; }
};

TEST_F(TileStreaming, KeepsTheGroundUnderAFastViewer) {
    const Vec3 start{1400, 400, -1200}, velocity{-157, 0, 0};
    const double loading = nowSeconds();
    double longest = 0;
    do {
        longest = std::max(longest, streamFrame(start, {}));
        pauseSeconds(0.002);
    } while (!complete() && nowSeconds() - loading < 60);
    std::printf("world around the start complete after %.2f s, longest frame share %.2f ms\n",
                nowSeconds() - loading, longest * 1000);
    ASSERT_TRUE(complete());
    EXPECT_EQ(renderer.residentTiles, renderer.plannedTiles);

    const double departure = nowSeconds();
    longest = 0;
    int frames = 0, missing = 0;
    for (double travelled = 0; travelled < 3000; travelled = 157 * (nowSeconds() - departure)) {
        const Vec3 position = start + velocity * (travelled / 157);
        longest = std::max(longest, streamFrame(position, velocity));
        if (groundDetail(renderer, tileKeyAt(position)) < 48) ++missing;
        ++frames;
        pauseSeconds(1.0 / 60);
    }
    std::printf("%d frames, longest share %.2f ms, %u evictions\n", frames, longest * 1000,
                renderer.counters.evictions);
    EXPECT_EQ(missing, 0);
    EXPECT_GT(renderer.counters.evictions, 0u);
    EXPECT_GT(renderer.counters.plans, 1u);
}

}  // namespace
