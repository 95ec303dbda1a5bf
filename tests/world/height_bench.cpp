// Heights a second: scattered single points, and the 99 x 99 grid that a tile of full detail takes.
#include <benchmark/benchmark.h>

#include <string>
#include <vector>

#include "foundation/noise.h"
#include "world/layout/grid.h"
#include "world/terrain/height_field.h"

namespace {

struct Ground {
    const char* name;
    std::int64_t tileX, tileZ;
};

constexpr Ground Grounds[] = {{"river at the ghat", 9, -6}, {"falls", 4, -6},        {"Rain House", -6, -2},
                              {"home valley", 1, -9},       {"Wind Steps", -20, -5}, {"Fold Camp", -11, -16},
                              {"eastern valley", 16, -6},   {"far ranges", 60, 40},  {"meadow", -2, -31}};

void singlePoints(benchmark::State& state, const Ground& ground) {
    std::vector<double> x(1024), z(1024);
    for (std::size_t i = 0; i < x.size(); ++i) {
        // Places each point at a fraction of the way through the tile. Hashing i for x and its
        // complement for z keeps the two from following each other.
        x[i] = (static_cast<double>(ground.tileX) + hashToUnit(i)) * TileSize;
        z[i] = (static_cast<double>(ground.tileZ) + hashToUnit(~i)) * TileSize;
    }
    std::size_t i = 0;
    for (auto _ : state) {
        // The points are made beforehand and reused in turn, so hashing stays out of the timing.
        benchmark::DoNotOptimize(terrainHeightWeathered(x[i % 1024], z[i % 1024]));
        ++i;
    }
    state.SetItemsProcessed(state.iterations());
}

void tileGrid(benchmark::State& state, const Ground& ground) {
    std::vector<double> heights(99 * 99);
    for (auto _ : state) {
        // Rows and columns start one lattice step before the tile: 97 points bound its 96 cells,
        // and one more lies on either side. Tile 9 takes columns 863 to 961.
        for (std::int64_t row = 0; row < 99; ++row)
            for (std::int64_t column = 0; column < 99; ++column)
                heights[static_cast<std::size_t>(99 * row + column)] =
                    latticeHeight(96 * ground.tileX + column - 1, 96 * ground.tileZ + row - 1);
        benchmark::DoNotOptimize(heights.data());
    }
    state.SetItemsProcessed(state.iterations() * 99 * 99);
}

void add(const Ground& ground, const char* what, void (*run)(benchmark::State&, const Ground&)) {
    const std::string name = std::string(ground.name) + ", " + what;
    // Capturing by value copies the ground and the function pointer, which the benchmark needs
    // after add has returned.
    benchmark::RegisterBenchmark(name.c_str(), [=](benchmark::State& state) {
        run(state, ground);
    })->MinTime(0.1);
}

// The constant exists for its initialiser, which registers the benchmarks during start-up, before
// main runs them.
const bool registered = [] {
    for (const Ground& ground : Grounds) {
        add(ground, "single points", singlePoints);
        add(ground, "tile grid", tileGrid);
    }
    return true;
}();

}  // namespace
