/*
 * Times value noise at 1000 points with five octaves each, once at a pitch below the smallest cell
 * and once at one beyond the largest, so that every step enters new cells.
 */
#include <benchmark/benchmark.h>

#include "foundation/noise.h"

namespace {

constexpr double Octaves[5] = {382, 138, 53, 19, 7};

void sampling(benchmark::State& state, double pitch) {
    for (auto _ : state) {
        double sum = 0;
        for (int i = 0; i < 1000; ++i)
            for (const double cell : Octaves) sum += sampleValueNoise2D(pitch * i, 300, cell, 3);
        benchmark::DoNotOptimize(sum);
    }
    // One item is a point with its five octaves.
    state.SetItemsProcessed(state.iterations() * 1000);
}
BENCHMARK_CAPTURE(sampling, pitch, 8.0 / 3)->Name("five octaves a point, along a lattice row");
BENCHMARK_CAPTURE(sampling, pitch, 1e4 / 3)->Name("five octaves a point, scattered");

}  // namespace
