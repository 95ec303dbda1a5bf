/*
 * Connects the guard to the graphics card and follows the card's temperature. openGpuSensor opens
 * the sensor for cards with memory of their own, may lower the ceiling, and installs the sources
 * that make later checks cover the card; releaseGpu removes them. sampleGpuTemperature keeps the
 * latest reading in the guard and answers from it until the next sample is due.
 */
#include <algorithm>
#include <cerrno>
#include <ostream>

#include "diagnostics/guard/resource_guard.h"
#include "foundation/run_log.h"

namespace {

// Readings that a working sensor can give, in tenths of a degree Celsius.
constexpr std::uint32_t CoolestReading = 10, HottestReading = 1400;
constexpr std::uint32_t LowestWarning = 550, HighestWarning = 1200, WarningMargin = 20;
constexpr double SampleInterval = 0.96, PressedSampleInterval = 0.47, HeatLogInterval = 4.98;

// The card's own warning level can only lower the ceiling.
void readCeiling(ResourceGuard& guard) {
    std::uint32_t warning = 0;
    const int status = guard.sensor.readCritical(warning);
    if (status == 0 && warning >= LowestWarning && warning <= HighestWarning) {
        // A warning of 800 gives a ceiling of 780; one of 900 gives 880, so the preset 830 stays.
        // The lower bound of 550 also keeps the unsigned subtraction from wrapping.
        guard.ceiling = std::min(guard.ceiling, warning - WarningMargin);
    }
    runLog() << "gpu_sensor=hwmon units=deci_C caps_status=" << status << " raw_warning=" << warning
             << " ceiling=" << guard.ceiling << std::endl;
}

}  // namespace

void openGpuSensor(ResourceGuard& guard, const Gpu& gpu) {
    const GpuAdapter& adapter = gpu.adapter();
    // The sensor beside an integrated chip is the whole processor's, which may be hotter than a card.
    const int status = adapter.dedicatedBytes > 0 ? guard.sensor.open(adapter.pciAddress) : -ENODEV;
    if (status == 0) {
        readCeiling(guard);
    } else {
        runLog() << "gpu_sensor=unavailable open_status=" << status << std::endl;
    }
    runLog() << "adapter vendor=0x" << std::hex << adapter.vendor << " device=0x" << adapter.device
             << std::dec << " dedicatedMiB=" << (adapter.dedicatedBytes >> 20)
             << " sharedMiB=" << (adapter.sharedBytes >> 20) << std::endl;
    // The flag is set only after this test, so opening a software adapter again does not multiply
    // the limit twice. A limit of 0, meaning none, stays 0.
    if (adapter.software && !guard.softwareAdapter) guard.timeLimit *= 10;
    guard.softwareAdapter = adapter.software;
    guard.gpuSeen = true;
    // The lambdas keep a reference to gpu, not a copy. They are set before the strict check below,
    // which therefore already covers the card.
    guard.sources.gpuLostStatus = [&gpu] { return gpu.lostStatus(); };
    guard.sources.videoMemory = [&gpu] { return gpu.videoMemory(); };
    checkResourceGuard(guard, true);
}

void releaseGpu(ResourceGuard& guard) {
    if (guard.deviceErrors == 0) deviceLost(guard);  // the summary comes later
    guard.sources.gpuLostStatus = nullptr;
    guard.sources.videoMemory = nullptr;
}

bool sampleGpuTemperature(ResourceGuard& guard, double now) {
    if (guard.sensor.isOpen() && now >= guard.nextSampleTime) {
        guard.nextSampleTime = now + (guard.thermalPressure ? PressedSampleInterval : SampleInterval);
        std::uint32_t reading = 0;
        const int status = guard.sensor.read(reading);
        // A failed or implausible reading makes the function return true, as for a cool card;
        // checkHeat tests sensorValid itself and ends the run.
        guard.sensorValid = status == 0 && reading >= CoolestReading && reading <= HottestReading;
        if (guard.sensorValid) {
            guard.lastValidSampleTime = now;
            guard.temperature = reading;
            guard.temperaturePeak = std::max(guard.temperaturePeak, reading);
            ++guard.readings;
            if (now >= guard.nextHeatLogTime || reading >= guard.ceiling || guard.thermalPressure) {
                runLog() << "gpu_heat elapsed_s=" << now - guard.startTime << " temperature_dC=" << reading
                         << '\n';
                guard.nextHeatLogTime = now + HeatLogInterval;
            }
        } else if (++guard.unavailable == 1) {
            // Only the first failure is logged, the others are just counted.
            runLog() << "gpu_heat elapsed_s=" << now - guard.startTime << " unavailable=" << status
                     << " raw=" << reading << std::endl;
        }
    }
    return !(guard.sensorValid && guard.temperature >= guard.ceiling);
}

void logGpuThermal(const ResourceGuard& guard) {
    if (!guard.sensor.isOpen() && guard.readings == 0) return;
    runLog() << "gpu_thermal readings=" << guard.readings << " unavailable=" << guard.unavailable
             << " peak_dC=";
    // The sensor opened but gave no valid reading, so a peak of 0 would be misleading.
    if (guard.readings == 0) {
        runLog() << "unknown";
    } else {
        runLog() << guard.temperaturePeak;
    }
    runLog() << " ceiling_dC=" << guard.ceiling << std::endl;
}
