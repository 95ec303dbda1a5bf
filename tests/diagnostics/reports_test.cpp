/*
 * Checks the figures a reader gets to see: percentile text, the frame rate, and a bench CSV read
 * back from disk. The frame rate test passes in fixed durations, so its result doesn't depend on a
 * clock. The bench test records three frames through a Gpu, writes them out and parses the rows.
 */
#include "diagnostics/reports.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <numeric>

#include "diagnostics/present_history.h"

namespace fs = std::filesystem;

namespace {

TEST(Percentiles, AreValuesOfTheList) {
    std::vector<double> hundred(100);
    // Filling through reverse iterators gives 100 down to 1, so the percentiles can't rely on
    // sorted input.
    std::iota(hundred.rbegin(), hundred.rend(), 1);
    EXPECT_EQ(formatPercentiles(hundred), " 50 95 99");
    EXPECT_EQ(formatPercentiles({7.25}), " 7.25 7.25 7.25");
    EXPECT_EQ(formatPercentiles({}), "n/a");
}

TEST(FrameRate, IsNewEachSecond) {
    FrameTimeStats stats;
    // 57 frames of 16.5 ms make 0.94 s, short of a second. Three more of 23.3 ms bring it to
    // 1.0104 s, and 60 / 1.0104 gives 59. Those three are the slowest 5 % of the 60, so p95 stays
    // at 16.5 ms.
    for (int frame = 0; frame < 57; ++frame) updateFrameTimeStats(stats, true, 0.0165);
    EXPECT_EQ(stats.framesPerSecond, 0);
    for (int frame = 0; frame < 3; ++frame) updateFrameTimeStats(stats, true, 0.0233);
    EXPECT_EQ(stats.framesPerSecond, 59);
    EXPECT_EQ(stats.p95Tenths, 165);
    // 256 frames of 2 ms last just 0.512 s, yet the rate is expected to be new already.
    for (int frame = 0; frame < 256; ++frame) updateFrameTimeStats(stats, true, 0.002);
    EXPECT_EQ(stats.framesPerSecond, 500);
    updateFrameTimeStats(stats, false, 0.002);
    EXPECT_EQ(stats.framesPerSecond, 0);
}

TEST(BenchReport, HoldsEachFrameOrFails) {
    Gpu gpu{{}};
    gpu.open(0);
    BenchRecord bench;
    JourneyState journey;
    resetJourneyAtStart(journey);
    for (int frame = 0; frame < 3; ++frame) {
        beginBenchFrame(bench, gpu);
        recordBenchSample(bench, gpu, "trail", {.width = 1920}, journey, 2.5);
    }
    const fs::path folder = fs::path(testing::TempDir()) / ("kelva-bench-" + std::to_string(processId()));
    fs::create_directories(folder);
    writeBenchReport(bench, gpu, folder / "bench");
    std::ifstream file(folder / "bench.csv");
    std::string line;
    std::getline(file, line);
    EXPECT_EQ(std::count(line.begin(), line.end(), ','), 31);
    int rows = 0;
    while (std::getline(file, line)) {
        // Position 0 means that the row starts with this text. 1080 is the default height, as the
        // sample sets the width alone.
        EXPECT_EQ(line.find("trail,0,1920,1080,0,2.5,"), 0u) << line;
        ++rows;
    }
    EXPECT_EQ(rows, 3);
    for (const BenchSample& sample : bench.samples) EXPECT_GE(sample.gpuMillis, 0);
    EXPECT_THROW(writeBenchReport(bench, gpu, folder / "missing" / "bench"), std::runtime_error);
    fs::remove_all(folder);
}

}  // namespace
