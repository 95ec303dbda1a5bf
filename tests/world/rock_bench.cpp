/*
 * Times the building of four whole rock forms and a single column query on the finished Fold.
 */
#include <benchmark/benchmark.h>

#include "world/rock/forms.h"
#include "world/rock/rock_column.h"

namespace {

void buildForm(benchmark::State& state, FoldBody (*build)()) {
    for (auto _ : state) benchmark::DoNotOptimize(build());
}
BENCHMARK_CAPTURE(buildForm, Fold, buildFold)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(buildForm, Scarp, buildScarp)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(buildForm, FanTable, buildFanTable)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(buildForm, LongFold, buildLongFold)->Unit(benchmark::kMillisecond)->UseRealTime();

void column(benchmark::State& state) {
    // Fetched before the loop, so that building it is not timed.
    const FoldBody& fold = getFold();
    double x = -500;
    for (auto _ : state) {
        benchmark::DoNotOptimize(queryRockColumn(fold, {x, 1000, -100}));
        // Queries run from x -500 to 502.7 in steps of 3.7, then start again after 272 of them.
        x = x > 500 ? -500 : x + 3.7;
    }
}
BENCHMARK(column);

}  // namespace
