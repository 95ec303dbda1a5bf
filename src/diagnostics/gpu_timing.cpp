/*
 * Measures how long the graphics card works on a frame by writing timestamps into a ring of query
 * sets and reading a set only when the ring comes back to it. Both timers follow one pattern: the
 * begin function moves to the next set, collects its old times into the sample they belong to and
 * marks the start of the frame, and a later call marks its end. A set whose times have not arrived
 * is left alone, so the new frame goes unmeasured. awaitTimes gives the last sets time to arrive.
 */
#include "diagnostics/gpu_timing.h"

#include "diagnostics/reports.h"
#include "world/surface/surface.h"

namespace {

constexpr int CountedSample = 23;  // of each view
constexpr double Patience = 0.43;  // seconds for the last times to arrive

}  // namespace

void awaitTimes(Gpu& gpu, const std::function<bool(int set)>& read) {
    gpu.submit();
    // One deadline covers all sets, 0.43 s or 4.3 s with a software adapter; once it has passed,
    // the remaining sets are still read once each.
    const double deadline = nowSeconds() + (gpu.adapter().software ? 10 : 1) * Patience;
    for (int set = 0; set < TimingSets; ++set) {
        while (!read(set) && nowSeconds() < deadline) pauseSeconds(0.001);
    }
}

// Bench

bool readBenchGpuTimes(BenchRecord& bench, Gpu& gpu, int set) {
    FrameTimer::Set& slot = bench.timer.sets[set];
    if (slot.sample < 0) return true;
    double begin = 0, end = 0;
    if (!gpu.readTimestamp(slot.begin, begin) || !gpu.readTimestamp(slot.end, end)) return false;
    bench.samples[slot.sample].gpuMillis = end - begin;
    slot.sample = -1;
    return true;
}

void beginBenchFrame(BenchRecord& bench, Gpu& gpu) {
    FrameTimer& timer = bench.timer;
    timer.current = (timer.current + 1) % TimingSets;
    FrameTimer::Set& slot = timer.sets[timer.current];
    // The set still waits for the times of an older frame, and new marks would overwrite them.
    if (!readBenchGpuTimes(bench, gpu, timer.current)) return;
    if (!slot.begin) {
        slot.begin = gpu.createTimestamp();
        slot.end = gpu.createTimestamp();
    }
    gpu.writeTimestamp(slot.begin);
}

void recordBenchSample(BenchRecord& bench, Gpu& gpu, const std::string& phase, const FrameFacts& facts,
                       const JourneyState& journey, double workMillis) {
    // A free set here means that beginBenchFrame wrote its begin mark. The index is that of the
    // sample pushed below: with 40 stored, it is 40.
    if (FrameTimer::Set& slot = bench.timer.sets[bench.timer.current]; slot.sample < 0) {
        gpu.writeTimestamp(slot.end);
        slot.sample = static_cast<int>(bench.samples.size());
    }
    BenchSample sample{phase, facts};
    sample.workMillis = workMillis;
    readProcessFigures(sample.process);
    sample.player = journey.playerPos;
    sample.surface = topSurfaceHeightAt(journey.playerPos);
    sample.yaw = journey.yaw;
    sample.pitch = journey.pitch;
    sample.bank = journey.bank;
    sample.speed = horizontalLength(journey.shipVel);
    sample.aboard = journey.aboard;
    sample.landed = journey.landed;
    sample.pilot = journey.pilot;
    bench.samples.push_back(sample);
}

// Profile

bool readProfilePassTimes(ProfileRecord& profile, Gpu& gpu, int set) {
    StageTimer::Set& slot = profile.timer.sets[set];
    if (slot.sample < 0) return true;
    std::array<double, SceneMarks> times;
    for (int mark = 0; mark < SceneMarks; ++mark) {
        if (!gpu.readTimestamp(slot.marks[mark], times[mark])) return false;
    }
    ProfileSample& sample = profile.samples[slot.sample];
    // Marks at 2.0, 2.5 and 4.0 ms give 0.5 and 1.5 for the first two stages; the total spans the
    // first mark to the last.
    sample.gpuMillis = times.back() - times.front();
    for (int stage = 1; stage < SceneMarks; ++stage) {
        sample.stageMillis[stage - 1] = times[stage] - times[stage - 1];
    }
    slot.sample = -1;
    return true;
}

void markProfileStage(ProfileRecord& profile, Gpu& gpu, int mark) {
    StageTimer& timer = profile.timer;
    if (timer.counted) {
        // Each mark closes the statistics of the stage before it and opens those of the next: mark
        // 0 only opens stage 1, the last mark only closes. So loads.back() is the query that is
        // open.
        if (mark > 0) gpu.endStatistics(timer.loads.back().query);
        if (mark < SceneMarks - 1) {
            timer.loads.push_back({gpu.createStatistics(), profile.samples.back().view, mark + 1});
            gpu.beginStatistics(timer.loads.back().query);
        }
    }
    if (timer.timed) gpu.writeTimestamp(timer.sets[timer.current].marks[mark]);
}

void beginProfileSample(ProfileRecord& profile, Gpu& gpu, const std::string& view, std::uint32_t frame,
                        int number) {
    StageTimer& timer = profile.timer;
    timer.current = (timer.current + 1) % TimingSets;
    timer.timed = readProfilePassTimes(profile, gpu, timer.current);
    StageTimer::Set& slot = timer.sets[timer.current];
    if (timer.timed) slot.sample = static_cast<int>(profile.samples.size());
    profile.samples.push_back({view, frame, number});
    // The chosen sample of a view is counted only if its set was free; otherwise that sample gets
    // no loads.
    timer.counted = timer.timed && number == CountedSample;
    if (!timer.timed) return;
    for (GpuQuery& mark : slot.marks) {
        if (!mark) mark = gpu.createTimestamp();
    }
    markProfileStage(profile, gpu, 0);
}

void endProfileFrame(ProfileRecord& profile, Gpu& gpu, double workMillis, bool focus) {
    StageTimer& timer = profile.timer;
    markProfileStage(profile, gpu, SceneMarks - 1);
    // Marks made after this do nothing until beginProfileSample sets the flags again.
    timer.timed = timer.counted = false;
    profile.samples.back().workMillis = workMillis;
    profile.samples.back().focus = focus;
}
