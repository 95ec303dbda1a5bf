/*
 * Compares the figures of the machine and of the run with fixed limits and ends the run by an
 * exception when one is crossed. configureGuard comes first, since it sets the start from which
 * time counts. watchFrameStall judges the frame time and then calls checkResourceGuard, which
 * reads the figures at most every 0.5 s unless it is strict. The helpers update the extremes of
 * the run before they test them, so the summary includes the value that broke a limit.
 * stopForGuard does not return, so the code after a failed read can rely on its figures.
 */
#include "diagnostics/guard/resource_guard.h"

#include <algorithm>
#include <ostream>
#include <stdexcept>

#include "foundation/run_log.h"

namespace {

constexpr std::uint64_t MiB = 1 << 20, GiB = 1 << 30;
constexpr std::uint64_t MinFreeMemory = 2 * GiB;
constexpr std::uint64_t MinFreeDisk = 20 * GiB + GiB / 4;
constexpr std::uint64_t MaxProcess = 1536 * MiB;
constexpr double CheckInterval = 0.5, DiskInterval = 3, SampleAge = 1.75;
constexpr double StalledFrame = 3;
constexpr int MaxSlowFrames = 5;

struct ModeLimit {
    const char* mode;
    double seconds;
};
// A mode that is missing here leaves the time limit as it was, by default 0, which means none.
constexpr ModeLimit ModeLimits[] = {{"preview", 60}, {"blind", 60},  {"profile", 75}, {"verify", 120},
                                    {"views", 180},  {"bench", 240}, {"live", 540}};

void checkMemory(ResourceGuard& guard) {
    MemoryFigures memory;
    if (!guard.sources.memory(memory)) stopForGuard(guard, "Memory counter unavailable.");
    guard.freeMemoryMinimum = std::min(guard.freeMemoryMinimum, memory.available);
    if (guard.freeMemoryMinimum < MinFreeMemory || memory.freePageFile < MinFreeMemory) {
        stopForGuard(guard, "Low system memory.");
    }
}

void checkDisk(ResourceGuard& guard) {
    std::uint64_t free = 0;
    if (!guard.sources.freeDisk(free)) stopForGuard(guard, "Disk counter unavailable.");
    guard.freeDiskMinimum = std::min(guard.freeDiskMinimum, free);
    if (guard.freeDiskMinimum < MinFreeDisk) stopForGuard(guard, "Low disk space.");
}

// Where a processor draws, the pictures of the "card" lie in this process: they are video memory all the
// same.
void checkProcess(ResourceGuard& guard) {
    ProcessFigures process;
    if (!guard.sources.process(process)) stopForGuard(guard, "Process counters unavailable.");
    const std::uint64_t video = guard.sources.gpuHostMemory();
    guard.gpuHostPeak = std::max(guard.gpuHostPeak, video);
    const auto without = [](std::uint64_t bytes, std::uint64_t part) {
        // Takes off no more than there is, since unsigned figures would wrap: 900 MiB less 300
        // gives 600, but 200 less 300 gives 0.
        return bytes - std::min(bytes, part);
    };
    // Peak is set off against peak and present use against present use, so gpuHostPeak has to be
    // updated before this line.
    guard.processPeak = std::max(guard.processPeak, without(process.peakWorkingSet, guard.gpuHostPeak));
    guard.privatePeak = std::max(guard.privatePeak, without(process.privateUsage, video));
    if (guard.processLimited && std::max(guard.processPeak, guard.privatePeak) > MaxProcess) {
        stopForGuard(guard, "Process budget exceeded.");
    }
}

void checkHeat(ResourceGuard& guard, double now) {
    if (!guard.sensor.isOpen()) return;
    if (!sampleGpuTemperature(guard, now)) stopForGuard(guard, "Graphics temperature limit reached.");
    if (!guard.sensorValid || now - guard.lastValidSampleTime > SampleAge) {
        stopForGuard(guard, "Lost graphics temperature telemetry.");
    }
}

void checkVideoGroup(ResourceGuard& guard, std::uint64_t usage, std::uint64_t budget, std::uint64_t& peak,
                     std::uint64_t& budgetMinimum) {
    peak = std::max(peak, usage);
    budgetMinimum = std::min(budgetMinimum, budget);
    // A budget of 0 leaves only the fixed cap of 1280 MiB. Below a budget of about 1561 MiB the
    // share is the tighter limit: 1000 MiB allows 820.
    const bool overShare =
        budget != 0 && static_cast<double>(usage) > static_cast<double>(budget) * MaxVideoShare;
    if (usage > MaxVideo || overShare) stopForGuard(guard, "Video memory headroom exhausted.");
}

}  // namespace

// Runs also when the exception from stopForGuard unwinds the scope of the guard, so a stopped run
// gets its summary too.
ResourceGuard::~ResourceGuard() { closeGuard(*this); }

void configureGuard(ResourceGuard& guard, const std::string& mode, double startTime) {
    guard.startTime = guard.lastProgress = startTime;
    guard.played = mode == "play" || mode == "live";
    for (const ModeLimit& limit : ModeLimits) {
        if (mode == limit.mode) guard.timeLimit = limit.seconds;
    }
    runLog() << "guard minAvailableMiB=" << MinFreeMemory / MiB
             << " minFreeDiskGiB=" << static_cast<double>(MinFreeDisk) / GiB
             << " maxPrivateMiB=" << MaxProcess / MiB << " maxMeshMiB=" << MaxMesh / MiB
             << " maxVideoMiB=" << MaxVideo / MiB << " time_limit_s=" << guard.timeLimit << std::endl;
    checkResourceGuard(guard, true);
}

void checkResourceGuard(ResourceGuard& guard, bool strict) {
    const double now = guard.sources.clock();
    // Stands before the interval test, so the time limit holds on every call, even when no other
    // figure is read.
    if (guard.timeLimit > 0 && now - guard.lastProgress > guard.timeLimit) {
        stopForGuard(guard, "Diagnostic time limit reached.");
    }
    if (!strict && now < guard.nextCheckTime) return;
    guard.nextCheckTime = now + CheckInterval;
    ++guard.checks;

    checkMemory(guard);
    if (strict || now - guard.lastDiskCheckTime > DiskInterval) {
        guard.lastDiskCheckTime = now;
        checkDisk(guard);
    }
    checkProcess(guard);
    if (deviceLost(guard)) stopForGuard(guard, "The graphics device stopped responding.");
    // There is no source before openGpuSensor or after releaseGpu; the checks of heat and video
    // memory are then left out.
    if (!guard.sources.videoMemory) return;
    checkHeat(guard, now);
    const VideoMemory video = guard.sources.videoMemory();
    checkVideoGroup(guard, video.localUsage, video.localBudget, guard.localPeak, guard.localBudgetMinimum);
    checkVideoGroup(guard, video.sharedUsage, video.sharedBudget, guard.sharedPeak,
                    guard.sharedBudgetMinimum);
}

bool deviceLost(ResourceGuard& guard) {
    // Without a source the status counts as 0, which is healthy; only negative values mean a loss.
    const int status = guard.sources.gpuLostStatus ? guard.sources.gpuLostStatus() : 0;
    if (status >= 0) return false;
    ++guard.deviceErrors;
    runLog() << "device_error=0x" << std::hex << static_cast<unsigned>(status) << std::dec << std::endl;
    return true;
}

bool watchFrameStall(ResourceGuard& guard, double frameSeconds) {
    guard.longestFrame = std::max(guard.longestFrame, frameSeconds);
    // A single frame at or under slowFrame ends the row. With the default of 0.12 s, five frames
    // of 0.15 s in a row reach the limit.
    guard.slowFrames = frameSeconds > guard.slowFrame ? guard.slowFrames + 1 : 0;
    guard.mostSlowFrames = std::max(guard.mostSlowFrames, guard.slowFrames);
    const bool stalled = frameSeconds > StalledFrame && !guard.played;  // measures nothing any more
    // The row is tested for equality, so a longer one triggers this once, at its fifth frame, and
    // a slow software adapter does not fill the log.
    if (guard.slowFrames == MaxSlowFrames || stalled) {
        runLog() << "slow_frames consecutive=" << guard.slowFrames << " last_s=" << frameSeconds << std::endl;
        // Comes before the adapter test and the throw: the caller gets false and can try a smaller
        // picture. The resource check is skipped for this frame.
        if (guard.sparesSlowCard) return false;
        if (!guard.softwareAdapter) stopForGuard(guard, "Sustained frame stall.");
    }
    checkResourceGuard(guard, false);
    return true;
}

void stopForGuard(ResourceGuard& guard, const char* reason) {
    // Set before the throw, so that the summary written later shows the alarm.
    guard.alarmed = true;
    runLog() << "GUARD_STOP " << reason << std::endl;
    throw std::runtime_error(std::string(reason) + " Kelva is closing to release resources.");
}

double gpuDeadline(const ResourceGuard& guard, double seconds) {
    return guard.softwareAdapter ? seconds * 10 : seconds;
}

void logHealthSummary(ResourceGuard& guard) {
    if (guard.summaryWritten) return;
    guard.summaryWritten = true;
    // Asks the device once more unless a loss is already counted, so a late failure still shows in
    // device_errors.
    if (guard.deviceErrors == 0) deviceLost(guard);
    logGpuThermal(guard);
    // Without a card the minima are still Never, a huge number; 0 is logged instead.
    const auto budget = [&](std::uint64_t minimum) { return guard.gpuSeen ? minimum : 0; };
    runLog() << "health samples=" << guard.checks << " process_peak_bytes=" << guard.processPeak
             << " commit_peak_bytes=" << guard.privatePeak << " private_peak_bytes=" << guard.privatePeak
             << " free_ram_min_bytes=" << guard.freeMemoryMinimum
             << " free_disk_min_bytes=" << guard.freeDiskMinimum << " mesh_peak_bytes=" << guard.meshPeak
             << " local_peak_bytes=" << guard.localPeak << " nonlocal_peak_bytes=" << guard.sharedPeak
             << " local_min_budget=" << budget(guard.localBudgetMinimum)
             << " nonlocal_min_budget=" << budget(guard.sharedBudgetMinimum)
             << " longest_frame_s=" << guard.longestFrame << " consecutive_slow=" << guard.mostSlowFrames
             << " device_errors=" << guard.deviceErrors << " guard_alarms=" << guard.alarmed
             << " elapsed_s=" << guard.sources.clock() - guard.startTime << std::endl;
}

void closeGuard(ResourceGuard& guard) {
    // A start time of 0 marks a guard that was not configured and has nothing to sum up. The
    // summary goes first because it asks the device through the source that releaseGpu clears.
    if (guard.startTime != 0) logHealthSummary(guard);
    releaseGpu(guard);
    guard.sensor.close();
}
