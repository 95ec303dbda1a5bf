// Tiles a second by kind and segment count, on one thread, over all tiles of the plan at the origin.
#include <benchmark/benchmark.h>

#include <string>
#include <vector>

#include "world/rock/rock_body.h"
#include "world/tiles/tile_mesh.h"

namespace {

void buildTiles(benchmark::State& state, int level, int segments) {
    buildRockForms();
    std::vector<TileRequest> requests;
    for (const auto& [key, planned] : planTileRequests({}, {})) {
        if (key.level == level && planned == segments) requests.push_back({key, planned});
    }
    std::size_t i = 0;
    for (auto _ : state) benchmark::DoNotOptimize(buildTerrainTile(requests[i++ % requests.size()]));
    state.SetItemsProcessed(state.iterations());
}

// The most richly planted tile of all.
void buildStartTile(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(buildTerrainTile({{9, -6, 1}, 96}));
}
BENCHMARK(buildStartTile)->Unit(benchmark::kMillisecond);

const bool registered = [] {
    const std::pair<int, int> kinds[] = {{0, 6}, {1, 12}, {1, 24}, {1, 48}, {1, 96}, {8, 48}};
    for (const auto& [level, segments] : kinds) {
        const std::string name =
            "level " + std::to_string(level) + ", " + std::to_string(segments) + " segments";
        benchmark::RegisterBenchmark(name.c_str(), [level = level,
                                                    segments = segments](benchmark::State& state) {
            buildTiles(state, level, segments);
        })->MinTime(0.3);
    }
    return true;
}();

}  // namespace
