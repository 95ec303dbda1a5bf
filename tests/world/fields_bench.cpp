// Start-up paints all of these; together they may take 0.6 s on 8 cores.
#include <benchmark/benchmark.h>

#include "world/rock/rock_relief.h"
#include "world/vegetation/branch_maps.h"
#include "world/vegetation/garden_map.h"
#include "world/vegetation/meadow_maps.h"
#include "world/water/water_fields.h"
#include "world/weather/weather_fields.h"

namespace {

// Painting happens inside the timed loop, and so does freeing the texture, a temporary.
void painting(benchmark::State& state, PaintedTexture (*paint)()) {
    for (auto _ : state) benchmark::DoNotOptimize(paint().bytes.data());
    state.SetLabel("wall time");
}

// Unwraps the texture from the chart, so that the function fits the pointer type painting takes.
PaintedTexture riverChart() { return paintRiverChart().texture; }

// The name is passed twice, as the label and as the function. Real time is measured, because CPU
// time of the calling thread would miss work on others.
#define PAINTING(paint) \
    BENCHMARK_CAPTURE(painting, paint, paint)->Unit(benchmark::kMillisecond)->UseRealTime()
PAINTING(seedWeatherVoxels);
PAINTING(fillWeatherGrid);
PAINTING(computeWatershedMap);
PAINTING(paintWaveGrids);
PAINTING(riverChart);
PAINTING(buildRockReliefTexture);
PAINTING(buildBranchMaps);
PAINTING(buildGardenMap);
PAINTING(paintMeadowMaps);

// Paints the textures one after another within a single iteration, so its time is the one to hold
// against the limit above.
void all(benchmark::State& state) {
    for (auto _ : state)
        for (const auto paint :
             {seedWeatherVoxels, fillWeatherGrid, computeWatershedMap, paintWaveGrids, riverChart,
              buildRockReliefTexture, buildBranchMaps, buildGardenMap, paintMeadowMaps})
            benchmark::DoNotOptimize(paint().bytes.data());
}
BENCHMARK(all)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
