// The files of a "profile" run: what each frame of each view cost, and what its stages drew.
#include <fstream>
#include <ostream>

#include "diagnostics/reports.h"
#include "foundation/run_log.h"
#include "platform/system.h"

namespace {

constexpr double Patience = 0.43;  // seconds for the last times to arrive

void writeLoads(ProfileRecord& profile, Gpu& gpu, const std::string& path) {
    std::ofstream file(path);
    file << "view,pass,verts,primitives,vs,clips,out,ps\n";
    for (const StageTimer::Load& load : profile.timer.loads) {
        PipelineStatistics n;
        if (!gpu.readStatistics(load.query, n)) continue;
        file << load.view << "," << SceneStageNames[load.stage] << "," << n.vertices << "," << n.primitives
             << "," << n.vertexRuns << "," << n.clipInput << "," << n.clipOutput << "," << n.pixelRuns
             << "\n";
    }
}

}  // namespace

void writeProfileReport(ProfileRecord& profile, Gpu& gpu, const std::string& baseName) {
    gpu.submit();
    const double deadline = nowSeconds() + Patience;
    for (int set = 0; set < TimingSets; ++set) {
        while (!readProfilePassTimes(profile, gpu, set) && nowSeconds() < deadline) pauseSeconds(0.001);
    }
    writeLoads(profile, gpu, baseName + "-load.csv");

    std::ofstream file(baseName + ".csv");
    file << "view,frame,sample,focus,wall,cpu,gpu,shadow,structures,leaves,land,lighting,trunks,canopy,sky,"
            "banks,vehicle,water,prepare,firmament,cloud,composite,hud\n";
    int missing = 0, unfocused = 0;
    for (const ProfileSample& sample : profile.samples) {
        file << sample.view << "," << sample.frame << "," << sample.number << "," << sample.focus << ","
             << sample.wallMillis << "," << sample.workMillis << "," << sample.gpuMillis;
        for (const double millis : sample.stageMillis) file << "," << millis;
        file << "\n";
        missing += sample.gpuMillis < 0;
        unfocused += !sample.focus;
    }
    runLog() << "stationary samples=" << profile.samples.size() << " missing=" << missing
             << " unfocused=" << unfocused << std::endl;
}
