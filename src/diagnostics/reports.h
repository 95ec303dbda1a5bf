// What frames cost: the reports of the "bench" and "profile" modes.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "diagnostics/frame_facts.h"
#include "diagnostics/gpu_timing.h"
#include "journey/journey_state.h"
#include "platform/system.h"

struct BenchSample {  // one a frame
    std::string phase;
    FrameFacts facts;
    double frameMillis = 0;  // written when the frame ends
    double workMillis = 0;
    double gpuMillis = -1;  // -1: not measured
    ProcessFigures process;
    Vec3 player;
    double surface = 0;  // height under the player
    double yaw = 0, pitch = 0, bank = 0, speed = 0;
    bool aboard = false, landed = false, pilot = false;
};
struct BenchRecord {
    std::vector<BenchSample> samples;
    FrameTimer timer;
};
void beginBenchFrame(BenchRecord& bench, Gpu& gpu);  // collects earlier times, starts this frame's
void recordBenchSample(BenchRecord& bench, Gpu& gpu, const std::string& phase, const FrameFacts& facts,
                       const JourneyState& journey, double workMillis);
bool readBenchGpuTimes(BenchRecord& bench, Gpu& gpu, int set);  // false: not there yet
void writeBenchReport(BenchRecord& bench, Gpu& gpu, const std::string& baseName);
// The values that 50, 95 and 99 of a hundred do not exceed, each after a blank.
std::string formatPercentiles(std::vector<double> values);

struct ProfileSample {  // one a drawn frame
    std::string view;
    std::uint32_t frame = 0;
    int number = 0;  // within its view
    bool focus = false;
    double wallMillis = 0, workMillis = 0;
    double gpuMillis = -1;
    std::array<double, SceneMarks - 1> stageMillis{};  // on the graphics card
};
struct ProfileRecord {
    std::vector<ProfileSample> samples;
    StageTimer timer;
};
void beginProfileSample(ProfileRecord& profile, Gpu& gpu, const std::string& view, std::uint32_t frame,
                        int number);
void markProfileStage(ProfileRecord& profile, Gpu& gpu, int mark);  // by the renderer, after each stage
void endProfileFrame(ProfileRecord& profile, Gpu& gpu, double workMillis, bool focus);
bool readProfilePassTimes(ProfileRecord& profile, Gpu& gpu, int set);  // false: not there yet
void writeProfileReport(ProfileRecord& profile, Gpu& gpu, const std::string& baseName);
