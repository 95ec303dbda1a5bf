// The files of a "profile" run: what each frame of each view cost, and what its stages drew.
#include <fstream>
#include <ostream>
#include <string_view>

#include "diagnostics/csv_line.h"
#include "diagnostics/reports.h"
#include "foundation/run_log.h"

namespace {

// Makes the header as well as the rows, so that names and values cannot get out of step; for the
// header the sample's values are mere placeholders.
std::string sampleLine(CsvLine::Kind kind, const ProfileSample& s) {
    CsvLine line(kind, 6);
    line.add("view", s.view, "frame", s.frame, "sample", s.number, "focus", s.focus);
    line.add("wall", s.wallMillis, "cpu", s.workMillis, "gpu", s.gpuMillis);
    // Stage times lie between two marks, so there is one fewer than marks: stage 1 has its time at
    // index 0.
    for (int stage = 1; stage < SceneMarks; ++stage) {
        const char* name = SceneStageNames[stage];
        // The stage called "river" gets the column name "water"; readers of the file depend on
        // that name.
        line.add(name == std::string_view("river") ? "water" : name, s.stageMillis[stage - 1]);
    }
    return line.text();
}

std::string loadLine(CsvLine::Kind kind, const StageTimer::Load& load, const PipelineStatistics& n) {
    CsvLine line(kind);
    line.add("view", load.view, "pass", SceneStageNames[load.stage], "verts", n.vertices);
    line.add("primitives", n.primitives, "vs", n.vertexRuns, "clips", n.clipInput, "out", n.clipOutput);
    line.add("ps", n.pixelRuns);
    return line.text();
}

void writeLoads(const ProfileRecord& profile, Gpu& gpu, const std::string& path) {
    std::ofstream file(path);
    file << loadLine(CsvLine::Header, {}, {});
    for (const StageTimer::Load& load : profile.timer.loads) {
        PipelineStatistics drawn;
        // A load whose statistics cannot be read gets no row, so the file may have fewer rows than
        // there are loads.
        if (gpu.readStatistics(load.query, drawn)) file << loadLine(CsvLine::Row, load, drawn);
    }
    closeReport(file, path);
}

}  // namespace

void writeProfileReport(ProfileRecord& profile, Gpu& gpu, const std::string& baseName) {
    // This must come before the samples are written: it fills in GPU times that are still
    // outstanding.
    awaitTimes(gpu, [&](int set) { return readProfilePassTimes(profile, gpu, set); });
    writeLoads(profile, gpu, baseName + "-load.csv");

    const std::string path = baseName + ".csv";
    std::ofstream file(path);
    file << sampleLine(CsvLine::Header, {});
    int missing = 0, unfocused = 0;
    for (const ProfileSample& sample : profile.samples) {
        file << sampleLine(CsvLine::Row, sample);
        // A sample that never got its GPU time still holds -1; it keeps its row and is counted
        // here.
        missing += sample.gpuMillis < 0;
        unfocused += !sample.focus;
    }
    closeReport(file, path);
    runLog() << "stationary samples=" << profile.samples.size() << " missing=" << missing
             << " unfocused=" << unfocused << std::endl;
}
