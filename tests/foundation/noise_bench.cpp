#include <benchmark/benchmark.h>

#include <vector>

#include "foundation/noise.h"

namespace {

constexpr double Octaves[5] = {382, 138, 53, 19, 7};

struct Row {
    std::vector<double> x, z, sum, out;
    Row() : x(99), z(99, 300), sum(99), out(99) {
        for (std::size_t i = 0; i < x.size(); ++i) x[i] = 8.0 / 3 * static_cast<double>(i);
    }
};

void singleSamples(benchmark::State& state) {
    Row row;
    for (auto _ : state) {
        for (std::size_t i = 0; i < row.x.size(); ++i)
            for (const double cell : Octaves) row.sum[i] += sampleValueNoise2D(row.x[i], row.z[i], cell, 3);
        benchmark::DoNotOptimize(row.sum.data());
    }
    state.SetItemsProcessed(state.iterations() * static_cast<std::int64_t>(row.x.size()));
}
BENCHMARK(singleSamples)->Name("five octaves a point, single");

void rows(benchmark::State& state) {
    Row row;
    for (auto _ : state) {
        for (const double cell : Octaves) {
            sampleValueNoise2D(row.x.data(), row.z.data(), row.x.size(), cell, 3, row.out.data());
            for (std::size_t i = 0; i < row.x.size(); ++i) row.sum[i] += row.out[i];
        }
        benchmark::DoNotOptimize(row.sum.data());
    }
    state.SetItemsProcessed(state.iterations() * static_cast<std::int64_t>(row.x.size()));
}
BENCHMARK(rows)->Name("five octaves a point, in rows");

}  // namespace
