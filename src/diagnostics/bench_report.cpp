// The files of a "bench" run: what each frame of the route cost.
#include <algorithm>
#include <cmath>
#include <fstream>
#include <ostream>

#include "diagnostics/csv_line.h"
#include "diagnostics/reports.h"
#include "foundation/run_log.h"

namespace {

// This is also the order of the summaries in the run log. A sample whose phase is not listed here
// still gets its CSV row, but no summary.
constexpr const char* Phases[] = {"cold",  "trail", "lift",   "fast",   "falls",
                                  "cloud", "giant", "summit", "return", "home"};

// One list of columns serves the header and the rows. For a header only the names are written, so
// an empty sample will do.
std::string benchLine(CsvLine::Kind kind, const BenchSample& s) {
    const FrameFacts& f = s.facts;
    CsvLine line(kind, 10);
    // The height is worked out for a 16:9 picture. Multiplying comes first because these are whole
    // numbers: 1920 * 9 / 16 gives 1080, while 9 / 16 alone would be 0.
    line.add("phase", s.phase, "frame", f.frame, "width", f.width, "height", f.width * 9 / 16);
    line.add("frame_ms", s.frameMillis, "cpu_ms", s.workMillis, "gpu_ms", s.gpuMillis);
    line.add("working_bytes", s.process.workingSet, "peak_bytes", s.process.peakWorkingSet);
    line.add("tiles", f.residentTiles, "mesh_bytes", f.meshBytes, "pending", f.pendingTiles);
    line.add("missing", f.missingTiles, "uploads", f.installedTiles, "evictions", f.evictions);
    line.add("generation_ms", f.tileBuildMillis, "x", s.player.x, "z", s.player.z);
    line.add("near48", f.fullGround, "focus", f.focus, "y", s.player.y, "surface", s.surface);
    line.add("yaw", s.yaw, "pitch", s.pitch, "bank", s.bank, "speed", s.speed);
    line.add("aboard", s.aboard, "landed", s.landed, "pilot", s.pilot, "presented", f.drawn);
    line.add("uploaded_bytes", f.uploadedBytes, "last_tile_bytes", f.lastUploadBytes);
    return line.text();
}

// Needs at least one sample, because the last one is read for the final working set; the caller
// skips phases without any.
void logPhase(const std::string& phase, const std::vector<const BenchSample*>& samples) {
    std::vector<double> frame, work, gpu;
    std::uint64_t peak = 0;
    std::size_t tiles = 0, pending = 0;
    int groundLate = 0;
    for (const BenchSample* sample : samples) {
        frame.push_back(sample->frameMillis);
        work.push_back(sample->workMillis);
        // Negative GPU times stay out of the percentiles, and gpuN in the line tells how many were
        // counted.
        if (sample->gpuMillis >= 0) gpu.push_back(sample->gpuMillis);
        peak = std::max(peak, sample->process.peakWorkingSet);
        tiles = std::max<std::size_t>(tiles, sample->facts.residentTiles);
        pending = std::max(pending, sample->facts.pendingTiles);
        groundLate += !sample->facts.fullGround;
    }
    runLog() << phase << " N=" << samples.size() << " frame" << formatPercentiles(frame) << " cpu"
             << formatPercentiles(work) << " gpu" << formatPercentiles(gpu) << " gpuN=" << gpu.size()
             << " peak=" << peak << " final=" << samples.back()->process.workingSet << " max_tiles=" << tiles
             << " max_pending=" << pending << " near_late=" << groundLate << std::endl;
}

}  // namespace

// Takes its own copy because it sorts the values. The median and the 95% and 99% shares are
// measured values, not interpolated ones.
std::string formatPercentiles(std::vector<double> values) {
    if (values.empty()) return "n/a";
    std::sort(values.begin(), values.end());
    std::ostringstream text;
    text.imbue(std::locale::classic());
    for (const double share : {0.5, 0.95, 0.99}) {
        // The rank counts from 1: ten values give the ranks 5, 10 and 10, so the indices 4, 9 and
        // 9. Rounding up keeps the rank at 1 or more, even for a single value.
        const double rank = std::ceil(static_cast<double>(values.size()) * share);
        text << " " << values[static_cast<std::size_t>(rank) - 1];
    }
    return text.str();
}

void writeBenchReport(BenchRecord& bench, Gpu& gpu, const std::string& baseName) {
    awaitTimes(gpu, [&](int set) { return readBenchGpuTimes(bench, gpu, set); });
    const std::string path = baseName + ".csv";
    std::ofstream file(path);
    file << benchLine(CsvLine::Header, {});
    for (const BenchSample& sample : bench.samples) file << benchLine(CsvLine::Row, sample);
    // Throws if the file is incomplete, and then no summaries are logged.
    closeReport(file, path);
    for (const std::string phase : Phases) {
        std::vector<const BenchSample*> samples;
        for (const BenchSample& sample : bench.samples) {
            if (sample.phase == phase) samples.push_back(&sample);
        }
        if (!samples.empty()) logPhase(phase, samples);
    }
}
