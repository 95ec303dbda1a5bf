// Keeps one run from exhausting the machine: memory, disk, video memory, heat, time and stalled frames.
// A limit that is crossed ends the run with a sentence. One guard a run, on the main thread.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "platform/gpu.h"
#include "platform/system.h"

// The most that a run may take on the graphics card.
inline constexpr std::uint64_t MaxMesh = 256 << 20, MaxVideo = 1280 << 20;  // bytes
inline constexpr double MaxVideoShare = 0.82;  // of the budget that the driver grants

// Where the guard reads its figures.
struct GuardSources {
    std::function<double()> clock = nowSeconds;
    std::function<bool(MemoryFigures&)> memory = readMemoryFigures;
    std::function<bool(ProcessFigures&)> process = readProcessFigures;
    std::function<bool(std::uint64_t&)> freeDisk = [](std::uint64_t& bytes) {
        return readFreeDisk(".", bytes);
    };
    std::function<std::uint64_t()> gpuHostMemory = ::gpuHostMemory;
    std::function<int()> gpuLostStatus;        // set by openGpuSensor
    std::function<VideoMemory()> videoMemory;  // set by openGpuSensor
};

struct ResourceGuard {
    static constexpr std::uint64_t Never = ~std::uint64_t{0};  // a minimum that was never sampled

    ResourceGuard() = default;
    ~ResourceGuard();  // as closeGuard
    ResourceGuard(const ResourceGuard&) = delete;
    ResourceGuard& operator=(const ResourceGuard&) = delete;

    // Heat, in tenths of a degree Celsius; without a sensor nothing stops for heat.
    GpuSensor sensor;
    bool sensorValid = false;  // the latest reading was a good one
    std::uint32_t temperature = 0, temperaturePeak = 0;
    std::uint32_t ceiling = 830;   // the run ends here
    bool thermalPressure = false;  // set by every display preset: heavy ones are watched more closely
    std::uint32_t readings = 0, unavailable = 0;
    double lastValidSampleTime = -100, nextSampleTime = 0, nextHeatLogTime = 0;

    // Kept by tile streaming
    std::uint64_t meshPeak = 0;       // bytes of all meshes in GPU buffers
    std::uint64_t streamingPeak = 0;  // requested tiles

    // Extremes of the run, in bytes
    std::uint64_t freeMemoryMinimum = Never, freeDiskMinimum = Never;
    std::uint64_t processPeak = 0, privatePeak = 0, gpuHostPeak = 0;
    std::uint64_t localPeak = 0, sharedPeak = 0;  // video memory
    std::uint64_t localBudgetMinimum = Never, sharedBudgetMinimum = Never;

    // Sanitizers need several times the memory: their builds log the figures and go on.
#ifdef KELVA_SANITIZED
    bool processLimited = false;
#else
    bool processLimited = true;
#endif

    double startTime = 0, timeLimit = 0;  // seconds; limit 0: none
    double lastProgress = 0;              // the limit counts from here: the start, or a finished picture
    double nextCheckTime = 0, lastDiskCheckTime = 0;
    double longestFrame = 0;
    double slowFrame = 0.12;                 // seconds
    int slowFrames = 0, mostSlowFrames = 0;  // in a row
    std::uint32_t deviceErrors = 0, checks = 0;
    bool softwareAdapter = false;  // no graphics card: slowness is no failure
    bool played = false;           // somebody plays: one frozen picture is forgiven
    bool sparesSlowCard = false;   // a smaller picture is still to be tried before slowness ends the run
    bool gpuSeen = false;          // openGpuSensor was called
    bool alarmed = false, summaryWritten = false;

    GuardSources sources;
};

void configureGuard(ResourceGuard& guard, const std::string& mode, double startTime);

// Strict checks stand at the borders between phases; the others cost a clock read most of the time.
void checkResourceGuard(ResourceGuard& guard, bool strict);

// Once a frame, with the seconds of its work: waiting for the screen is none. False when the card is too slow
// for the picture and can still be given a smaller one.
bool watchFrameStall(ResourceGuard& guard, double frameSeconds);

// Ends the run: throws std::runtime_error with the reason and " Kelva is closing to release resources.".
[[noreturn]] void stopForGuard(ResourceGuard& guard, const char* reason);

// The deadline of a wait for the graphics card: ten times as long where a processor draws.
double gpuDeadline(const ResourceGuard& guard, double seconds);

void logHealthSummary(ResourceGuard& guard);  // once
void closeGuard(ResourceGuard& guard);

// The graphics card. From openGpuSensor on, checks include heat, video memory and the device's health;
// the guard must let go of the card before it is destroyed.
void openGpuSensor(ResourceGuard& guard, const Gpu& gpu);
void releaseGpu(ResourceGuard& guard);
bool deviceLost(ResourceGuard& guard);  // it has stopped answering: counted and logged
// False when a valid temperature at or above the ceiling is held.
bool sampleGpuTemperature(ResourceGuard& guard, double now);
void logGpuThermal(const ResourceGuard& guard);
