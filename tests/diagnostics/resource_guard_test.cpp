/*
 * Feeds the resource guard made-up clock, memory, disk, process and card figures, and checks which
 * limit stops the run and in what words. A test changes a field of the fixture, and the next
 * checkResourceGuard call reads it through the lambdas set in SetUp. A stop arrives as a
 * std::runtime_error, which stopOf turns into its bare reason. Temperatures come by another way,
 * from files laid out like hwmon in the test's folder, where the run log is read back too.
 */
#include "diagnostics/guard/resource_guard.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <iterator>
#include <stdexcept>

#include "foundation/run_log.h"

namespace fs = std::filesystem;

namespace {

constexpr std::uint64_t MiB = 1 << 20, GiB = 1 << 30;
// 20.25 GiB in bytes, the same figure as minFreeDiskGiB in the first log line.
constexpr std::uint64_t LeastDisk = 21743271936;

// A machine whose every figure the test sets.
class GuardTest : public testing::Test {
  protected:
    void SetUp() override {
        fs::create_directories(folder / "0000:01:00.0/hwmon/hwmon3");
        openRunLog((folder / "run.log").c_str());
        guard.processLimited = true;
        // The lambdas capture this and read the fields at the time of the call, so a test can
        // change a figure after SetUp. In the pairs below, the part before the comma fills the
        // caller's figure and the true after it reports success.
        guard.sources.clock = [this] { return now; };
        guard.sources.memory = [this](MemoryFigures& figures) { return figures = memory, true; };
        guard.sources.process = [this](ProcessFigures& figures) { return figures = process, true; };
        guard.sources.freeDisk = [this](std::uint64_t& bytes) { return bytes = disk, true; };
        guard.sources.gpuHostMemory = [] { return std::uint64_t{0}; };
    }
    void TearDown() override {
        closeGuard(guard);
        // The log lies inside the folder, so it is closed before the folder is removed.
        closeRunLog();
        fs::remove_all(folder);
    }

    // Connects the card's figures. Tests that don't call this run without a device status or video
    // memory source.
    void openCard() {
        guard.sources.gpuLostStatus = [this] { return lost; };
        guard.sources.videoMemory = [this] { return video; };
    }
    void setTemperature(int tenths) {
        // hwmon files hold thousandths of a degree, so 829 tenths are written as 82900.
        std::ofstream(folder / "0000:01:00.0/hwmon/hwmon3/temp1_input") << tenths * 100 << '\n';
    }
    void openSensor() { ASSERT_EQ(guard.sensor.open("0000:01:00.0", folder), 0); }

    // The reason of the stop, or nothing.
    template <typename Call>
    std::string stopOf(Call call) {
        try {
            call();
            return "";
        } catch (const std::runtime_error& error) {
            const std::string text = error.what(), ending = " Kelva is closing to release resources.";
            EXPECT_TRUE(text.ends_with(ending)) << text;
            // Cuts off the sentence that ends each stop message, so that tests compare the reason
            // alone.
            return text.substr(0, text.size() - ending.size());
        }
    }
    std::string strictStop() {
        // With true, the limits are tested at each call even though the test's clock stands still.
        // With false, a call may fall between two full checks.
        return stopOf([&] { checkResourceGuard(guard, true); });
    }
    std::string log() {
        std::ifstream file(folder / "run.log");
        return {std::istreambuf_iterator<char>(file), {}};
    }

    fs::path folder = fs::path(testing::TempDir()) / ("kelva-guard-" + std::to_string(processId()));
    double now = 1000;
    MemoryFigures memory{8 * GiB, 8 * GiB};
    ProcessFigures process{300 * MiB, 200 * MiB};
    std::uint64_t disk = 100 * GiB;
    int lost = 0;
    VideoMemory video{300 * MiB, 4096 * MiB, 10 * MiB, 8192 * MiB};
    ResourceGuard guard;
};

TEST_F(GuardTest, TheFirstLineTellsTheLimits) {
    configureGuard(guard, "live", now);
    EXPECT_EQ(
        log(),
        "guard minAvailableMiB=2048 minFreeDiskGiB=20.25 maxPrivateMiB=1536 maxMeshMiB=256 maxVideoMiB=1280 "
        "time_limit_s=540\n");
    // Exactly 540 s is still allowed; the stop comes once the time is beyond it.
    now += 540;
    EXPECT_EQ(stopOf([&] { checkResourceGuard(guard, false); }), "");
    now += 0.1;  // between two full checks: the time limit counts at each call
    EXPECT_EQ(stopOf([&] { checkResourceGuard(guard, false); }), "Diagnostic time limit reached.");
    EXPECT_TRUE(log().ends_with("GUARD_STOP Diagnostic time limit reached.\n"));
}

TEST_F(GuardTest, EachLimitHasItsReason) {
    openCard();
    // Each case crosses one limit by the smallest step and then returns to the last value allowed,
    // or well inside. The disk and process cases also reset the extreme that the guard remembers,
    // freeDiskMinimum or privatePeak, since a past low or peak would otherwise go on counting.
    const struct {
        const char* reason;
        std::function<void()> cross, restore;
    } cases[] = {
        {"Low system memory.", [&] { memory.freePageFile = 2 * GiB - 1; },
         [&] { memory.freePageFile = 8 * GiB; }},
        {"Low disk space.", [&] { disk = LeastDisk - 1; }, [&] { disk = guard.freeDiskMinimum = LeastDisk; }},
        {"Process budget exceeded.", [&] { process.privateUsage = 1536 * MiB + 1; },
         [&] { process.privateUsage = guard.privatePeak = 1536 * MiB; }},
        {"The graphics device stopped responding.", [&] { lost = -4; }, [&] { lost = 0; }},
        {"Video memory headroom exhausted.", [&] { video.localUsage = 1280 * MiB + 1; },
         [&] { video.localUsage = 1280 * MiB; }},
        {"Video memory headroom exhausted.",
         [&] {
             // These figures are far below 1280 MiB, so here the share counts: 83 of 100 stops the
             // run and 82 of 100 doesn't.
             video = {83, 100, 0, 0};
         },
         [&] {
             video = {82, 100, 0, 0};
         }},
    };
    EXPECT_EQ(strictStop(), "");
    for (const auto& [reason, cross, restore] : cases) {
        cross();
        EXPECT_EQ(strictStop(), reason);
        restore();
        EXPECT_EQ(strictStop(), "") << reason;
    }
    // The status -4 is logged as its 32 bits in hexadecimal.
    EXPECT_NE(log().find("device_error=0xfffffffc\n"), std::string::npos);
}

TEST_F(GuardTest, PicturesOfASoftwareCardAreNotTheProcess) {
    guard.sources.gpuHostMemory = [] { return 900 * MiB; };
    // The 900 MiB of pictures are taken off both figures: 2000 becomes 1100, the peak expected
    // below, and 1900 becomes 1000, which is under the limit of 1536.
    process = {2000 * MiB, 1900 * MiB};
    EXPECT_EQ(strictStop(), "");
    EXPECT_EQ(guard.processPeak, 1100 * MiB);
}

TEST_F(GuardTest, FiveSlowFramesInARowStopTheRun) {
    const auto frames = [&](int count, double seconds) {
        return stopOf([&] {
            for (int i = 0; i < count; ++i) watchFrameStall(guard, seconds);
        });
    };
    EXPECT_EQ(frames(4, 0.13), "");
    // A frame of 0.12 s also sets the count back to zero. The next four slow ones therefore pass,
    // and the fifth after them stops the run.
    EXPECT_EQ(frames(1, 0.12), "");  // not slow
    EXPECT_EQ(frames(4, 0.13), "");
    EXPECT_EQ(frames(1, 0.13), "Sustained frame stall.");
    EXPECT_EQ(frames(1, 0.1), "");
    // One frame beyond 3 s is enough by itself, without four slow ones before it.
    EXPECT_EQ(frames(1, 3.01), "Sustained frame stall.");
    guard.played = true;  // a player's machine may freeze for a moment
    EXPECT_EQ(frames(1, 4), "");
    EXPECT_EQ(frames(1, 0.1), "");
    EXPECT_EQ(frames(4, 4), "");
    guard.sparesSlowCard = true;  // a smaller picture comes first
    // This is the fifth slow frame in a row. It is answered with false instead of an exception.
    EXPECT_FALSE(watchFrameStall(guard, 4));
    guard.sparesSlowCard = false;
    // Sets the count by hand, so that one more slow frame is the fifth. The run stops although
    // played is still true, because that flag excuses a single long frame but not a row of them.
    guard.slowFrames = 4;
    EXPECT_EQ(frames(1, 0.13), "Sustained frame stall.");
    guard.softwareAdapter = true;
    EXPECT_EQ(frames(20, 3.5), "");
    // On a software adapter a deadline of 2 s is stretched to 20 s.
    EXPECT_EQ(gpuDeadline(guard, 2), 20);
}

TEST_F(GuardTest, HeatStopsTheRun) {
    std::ofstream(folder / "0000:01:00.0/hwmon/hwmon3/temp1_crit") << "95000\n";
    openCard();
    // The file has to exist before the sensor is opened. 82.9 degrees is the last value that
    // passes, and 83.0 stops the run.
    setTemperature(829);
    openSensor();
    EXPECT_EQ(strictStop(), "");
    EXPECT_TRUE(guard.sensorValid);
    EXPECT_EQ(guard.temperature, 829u);
    setTemperature(830);
    // Even a strict check keeps the old 829 until the sensor is due again, somewhere between 0.95
    // s and 0.97 s after the last reading.
    now += 0.95;  // the next reading is not due yet
    EXPECT_EQ(strictStop(), "");
    now += 0.02;
    EXPECT_EQ(strictStop(), "Graphics temperature limit reached.");
    // 0.9 and 140.1 degrees count as a lost sensor, not as cold or heat. A believable reading
    // afterwards lets the run go on.
    for (const int impossible : {9, 1401}) {
        setTemperature(impossible);
        now += 1;
        EXPECT_EQ(strictStop(), "Lost graphics temperature telemetry.");
    }
    setTemperature(500);
    now += 1;
    EXPECT_EQ(strictStop(), "");
}

TEST_F(GuardTest, WithoutASensorNothingStopsForHeat) {
    openCard();
    // There is no folder for this card address, so opening fails and the guard works on without a
    // temperature.
    EXPECT_NE(guard.sensor.open("0000:02:00.0", folder), 0);
    EXPECT_EQ(strictStop(), "");
    now += 100;
    EXPECT_EQ(strictStop(), "");
    logGpuThermal(guard);
    EXPECT_EQ(log(), "");
}

TEST_F(GuardTest, TheSummaryIsWrittenOnce) {
    // Set by hand because configureGuard isn't called here; elapsed_s is counted from it.
    guard.startTime = now;
    now += 2.5;
    logHealthSummary(guard);
    logHealthSummary(guard);
    // With no samples taken, the minima still hold 2^64 - 1, the largest 64-bit value, so that a
    // first sample would always be lower or equal.
    EXPECT_EQ(
        log(),
        "health samples=0 process_peak_bytes=0 commit_peak_bytes=0 private_peak_bytes=0 "
        "free_ram_min_bytes=18446744073709551615 free_disk_min_bytes=18446744073709551615 mesh_peak_bytes=0 "
        "local_peak_bytes=0 nonlocal_peak_bytes=0 local_min_budget=0 nonlocal_min_budget=0 "
        "longest_frame_s=0 consecutive_slow=0 device_errors=0 guard_alarms=0 elapsed_s=2.5\n");
}

}  // namespace
