/*
 * Writes flight logs and frame journals into a folder of its own and reads them back as CSV,
 * comparing single columns and the lines left in the run log. The fixture opens the run log first,
 * since the flight log reports there, and ends both before the folder is removed. Rows of the
 * flight log come at set times, which sample waits for; the journal collects every frame and
 * reaches the disk with writeFrameJournal.
 */
#include "diagnostics/flight_log.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/resource.h>

#include <filesystem>
#include <fstream>
#include <sstream>

#include "diagnostics/guard/resource_guard.h"
#include "foundation/run_log.h"
#include "world/layout/grid.h"

namespace fs = std::filesystem;

namespace {

using Rows = std::vector<std::map<std::string, std::string>>;

std::vector<std::string> fields(const std::string& line) {
    std::vector<std::string> result;
    std::istringstream stream(line);
    // Empty fields between commas are kept, but a comma at the end of the line adds no field.
    for (std::string field; std::getline(stream, field, ',');) result.push_back(field);
    return result;
}

// Each row by the names of its columns.
Rows readCsv(const std::string& path) {
    std::ifstream file(path);
    std::string line;
    std::getline(file, line);
    const std::vector<std::string> names = fields(line);
    Rows rows;
    while (std::getline(file, line)) {
        const std::vector<std::string> values = fields(line);
        // A row of the wrong length fails the test, yet is read as far as it goes. A column
        // missing from it makes at() throw later.
        EXPECT_EQ(values.size(), names.size());
        rows.emplace_back();
        for (std::size_t i = 0; i < std::min(names.size(), values.size()); ++i)
            rows.back()[names[i]] = values[i];
    }
    return rows;
}

class FlightLogTest : public testing::Test {
  protected:
    FlightLogTest() {
        fs::create_directories(folder);
        openRunLog((folder / "run.log").c_str());
        resetJourneyAtStart(journey);
    }
    ~FlightLogTest() override {
        // Ending the flight log writes its closing line to the run log, so it has to come before
        // closeRunLog. A test may have ended it already.
        endFlightLog(recorder);
        closeRunLog();
        fs::remove_all(folder);
    }

    // A frame at the next moment at which a row is due.
    bool sample() {
        // Waits for the due time, because a call before it gives no row.
        pauseSeconds(recorder.nextRow - nowSeconds());
        ++facts.frame;
        // The detail is read from ground at the time of the call, so a test steers it by setting
        // that member between samples.
        return recordFlightSample(
            recorder, guard, facts,
            {.journey = journey, .pose = {}, .groundDetail = [&](const TileKey&) { return ground; }});
    }
    std::string file(const std::string& kind, const std::string& ending = "") const {
        return base + "-" + kind + "-" + std::to_string(processId()) + ending + ".csv";
    }
    std::string log() const {
        std::ostringstream text;
        text << std::ifstream(folder / "run.log").rdbuf();
        return text.str();
    }

    // The process id keeps test processes that run side by side out of each other's folder.
    const fs::path folder = fs::path(testing::TempDir()) / ("kelva-flight-" + std::to_string(processId()));
    const std::string base = folder / "live-740831";
    FlightLogRecorder recorder;
    ResourceGuard guard;
    JourneyState journey;
    FrameFacts facts{.ready = true};
    int ground = 96;
};

TEST_F(FlightLogTest, RowsFollowTheFlight) {
    // The plain name of the frames file is taken, so the run has to turn to another: its rows are
    // read below from the flight file ending in -1.
    std::ofstream(file("frames")) << "of another run";
    ASSERT_TRUE(openFlightLog(recorder, base));
    EXPECT_FALSE(openFlightLog(recorder, base)) << "once a run";

    sample();
    recordFlightSample(recorder, guard, facts, {.journey = journey, .pose = {}});  // too soon for another row
    ground = -1;  // the player's ground leaves the card, and returns
    sample();
    ground = 24;
    sample();
    ground = 48;
    sample();
    endFlightLog(recorder);

    const Rows rows = readCsv(file("flight", "-1"));
    ASSERT_EQ(rows.size(), 4u);
    EXPECT_EQ(rows[0].size(), 121u);
    EXPECT_EQ(rows[3].at("sequence"), "3");
    // The call that came too soon used frame 1 again and left no row, so the fourth row belongs to
    // frame 4.
    EXPECT_EQ(rows[3].at("frame"), "4");
    EXPECT_EQ(std::stod(rows[0].at("x")), std::stod("2409.784377"));
    EXPECT_EQ(rows[0].at("landed"), "1");
    EXPECT_EQ(rows[0].at("atBell"), "-1");
    // Ground that is gone (-1) shows as detail 0 and retired 1. With 24 it has detail again but
    // does not count as back; that takes the 48 of the last row, which is also the one reported as
    // tile_return.
    EXPECT_EQ(rows[1].at("detail") + rows[1].at("retired") + rows[1].at("back"), "010");
    EXPECT_EQ(rows[2].at("detail") + rows[2].at("back"), "240");
    EXPECT_EQ(rows[3].at("revisited") + rows[3].at("back"), "11");
    EXPECT_NE(log().find("tile_return 9 -6 frame=4 detail=48"), std::string::npos) << log();
    EXPECT_NE(log().find("flight_log_end rows=4 io=1 emitted=4"), std::string::npos) << log();
}

TEST_F(FlightLogTest, TheJournalHoldsEachFrame) {
    ASSERT_TRUE(openFlightLog(recorder, base));
    FrameStageTimes times;
    times.stage[StageSim] = 1.5f;
    // These moments are exact in binary, so the differences print without rounding: 10 to 10.5 is
    // 500 ms of waiting, then 250 ms each for work and presenting.
    facts.start = 10;
    facts.waitEnd = 10.5;
    facts.workEnd = 10.75;
    facts.presentEnd = 11;
    facts.drawn = true;
    for (facts.frame = 7; facts.frame < 10; ++facts.frame)
        appendFrameJournalRecord(recorder.journal, guard, facts, journey, times);
    writeFrameJournal(recorder.journal);
    writeFrameJournal(recorder.journal);  // writes nothing more

    const Rows rows = readCsv(file("frames"));
    // The second write found nothing new, so frames 7, 8 and 9 appear once each.
    ASSERT_EQ(rows.size(), 3u);
    EXPECT_EQ(rows[0].size(), 59u);
    EXPECT_EQ(rows[2].at("frame"), "9");
    EXPECT_EQ(rows[0].at("wait_ms") + " " + rows[0].at("cpu_ms") + " " + rows[0].at("present_ms"),
              "500 250 250");
    EXPECT_EQ(rows[0].at("sim_ms"), "1.5");
    EXPECT_EQ(rows[0].at("sync"), "1");
    EXPECT_NE(log().find(" rows=3 full=0 io=1\n"), std::string::npos) << log();
}

TEST_F(FlightLogTest, AFullDiskEndsTheLog) {
    ASSERT_TRUE(openFlightLog(recorder, base));
    signal(SIGXFSZ, SIG_IGN);
    const rlimit before = [] {
        rlimit limit;
        getrlimit(RLIMIT_FSIZE, &limit);
        return limit;
    }();
    // The limit holds for each file the process writes. With 121 columns a row has 120 commas
    // alone, so 50 rows need over 6000 bytes and must run into the 4096.
    const rlimit small{4096, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &small);
    bool written = true;
    for (int i = 0; i < 50 && written; ++i) written = sample();
    // Lifted before the checks, so that a failing one leaves no small limit behind.
    setrlimit(RLIMIT_FSIZE, &before);
    EXPECT_FALSE(written);
    EXPECT_FALSE(recorder.active);
    EXPECT_NE(log().find(" io=0 "), std::string::npos) << log();

    FlightLogRecorder other;
    EXPECT_FALSE(openFlightLog(other, folder / "missing/live"));
}

}  // namespace
