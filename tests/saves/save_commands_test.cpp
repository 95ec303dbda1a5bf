#include "saves/save_commands.h"

#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <random>
#include <sstream>
#include <vector>

#include "../support/player.h"
#include "world/layout/sites.h"

namespace fs = std::filesystem;

namespace {

struct Saves : testing::Test, Player {
    const fs::path folder = fs::path(testing::TempDir()) / ("kelva-saves-" + std::to_string(getpid()));
    const std::string manual = folder / "tirun.sav", wake = folder / "wake.sav";
    SaveRecord record;

    Saves() {
        fs::remove_all(folder);
        fs::create_directories(folder);
        initSaveRecord(record, wake);
    }
    ~Saves() override { fs::remove_all(folder); }

    static void write(const std::string& path, const std::string& content) {
        std::ofstream(path, std::ios::binary) << content;
    }
    static std::string written(const std::string& path) {
        std::stringstream text;
        text << std::ifstream(path).rdbuf();
        return text.str();
    }
    void writeLength(const std::string& path, double clock) const {
        write(path, formatJourneySave(journey, clock) + '\n');
    }
    std::string besideWake(int place) const { return folder / ("wake-" + std::to_string(place) + ".sav"); }
    // Esc, and the game opened again.
    void startAgain() {
        updateWakeSave(record, journey, 0, true);
        EXPECT_TRUE(finishWakeSave(record));
        resetJourneyAtStart(journey);
        initSaveRecord(record, wake);
    }
    // Frames of play; returns how many wake saves they made.
    int play(const ControlInput& held, double seconds) {
        const int before = record.saved;
        for (double end = played + seconds; played < end;) {
            tick(held);
            updateWakeSave(record, journey, 1.0 / 60, false);
            collectWakeSaveWrite(record, true);
        }
        return record.saved - before;
    }
};

TEST_F(Saves, F5AndF9) {
    EXPECT_EQ(loadJourney(record, journey, manual).message, "No valid Tirun save for this valley");
    hold({.thrustAxis = 1}, 3);
    const std::string here = formatJourneySave(journey, journey.watch);
    EXPECT_EQ(saveJourney(journey, manual).message, "Journey saved");
    EXPECT_EQ(written(manual), here + '\n');

    journey.stillSeam = true;
    hold({.thrustAxis = 1}, 1);
    SaveOutcome outcome = loadJourney(record, journey, manual);
    EXPECT_EQ(outcome.message, "Journey resumed");
    EXPECT_FALSE(outcome.movedFar);
    EXPECT_EQ(formatJourneySave(journey, journey.watch), here);
    EXPECT_TRUE(journey.stillSeam);

    moorAt(RainHouse);
    EXPECT_TRUE(loadJourney(record, journey, manual).movedFar);
}

TEST_F(Saves, F5RefusesWhatCouldNotGoOn) {
    saveJourney(journey, manual);
    const std::string before = written(manual);
    journey.drop = true;
    EXPECT_EQ(saveJourney(journey, manual).message, "Wait until your footing is steady before saving");
    journey.drop = false;
    journey.playerPos.y += 1;
    EXPECT_EQ(saveJourney(journey, manual).message, "Cannot save in this position");
    journey.playerPos.y -= 1;
    EXPECT_EQ(saveJourney(journey, folder / "missing/tirun.sav").message, "Save failed");
    fs::create_directory(manual + ".tmp");  // nothing can be written there
    EXPECT_EQ(saveJourney(journey, manual).message, "Save failed");
    EXPECT_EQ(written(manual), before);
}

TEST_F(Saves, OnlyWholeFilesOpen) {
    const std::string text = formatJourneySave(journey, 0);
    SavedJourney saved;
    write(manual, text + '\n');
    EXPECT_TRUE(loadJourneySave(manual, saved));
    for (const std::string& content :
         {std::string(), std::string("\n"), text, text + "\r\n", text + "\n\n", text + '\n' + text + '\n'}) {
        write(manual, content);
        EXPECT_FALSE(loadJourneySave(manual, saved)) << content;
    }
    fs::remove(manual);
    ASSERT_EQ(mkfifo(manual.c_str(), 0600), 0);
    EXPECT_FALSE(loadJourneySave(manual, saved)) << "a pipe";
}

TEST_F(Saves, TheWakeSaveFollowsTheJourney) {
    EXPECT_EQ(resumeJourney(record, journey).message, "There is no recorded crossing yet");
    EXPECT_EQ(play({.thrustAxis = 0.1}, 60), 0) << "on the bank";
    startAgain();
    EXPECT_FALSE(fs::exists(wake)) << "nothing has begun";

    sitDown();
    EXPECT_EQ(play({}, 0.5), 1) << "at the helm";
    EXPECT_EQ(play({}, 300), 10);
    EXPECT_EQ(play({.liftAxis = 1}, 3), 1) << "lifted off";

    const Vec3 left = journey.shipPos;
    const double watch = journey.watch;
    startAgain();
    EXPECT_EQ(resumeJourney(record, journey).message, "Last crossing resumed");
    EXPECT_EQ(journey.shipPos, left);
    EXPECT_EQ(journey.watch, watch);

    play({}, 5);
    resumeJourney(record, journey);
    resumeJourney(record, journey);
    EXPECT_EQ(journey.watch, watch) << "F7 leaves the file as it is";
}

TEST_F(Saves, AnotherJourneyTakesTheFileOverOnceItIsWorthIt) {
    const auto expectClocks = [&](double onDisk, double beside, const char* when) {
        for (const auto& [path, clock] : {std::pair(wake, onDisk), std::pair(besideWake(1), beside)}) {
            SavedJourney saved;
            loadJourneySave(path, saved);
            EXPECT_NEAR(saved.clock, clock, 1.1) << when << ' ' << path;
        }
    };
    sitDown();
    saveJourney(journey, manual);
    play({}, 250);
    startAgain();
    resumeJourney(record, journey);
    play({}, 40);
    loadJourney(record, journey, manual);
    play({}, 5);
    startAgain();
    expectClocks(290, 0, "F9 by mistake");

    loadJourney(record, journey, manual);
    play({}, 30);
    startAgain();
    expectClocks(30, 290, "a loaded one after half a minute");

    sitDown();
    play({}, 25);
    startAgain();
    expectClocks(30, 290, "a new one that is shorter");
    play({}, 60);
    sitDown();
    play({}, 5);
    startAgain();
    expectClocks(65, 290, "a new one that is longer");
    EXPECT_FALSE(fs::exists(besideWake(2))) << "less than four minutes are not kept";

    write(wake, "of a later version\n");
    sitDown();
    play({}, 235);
    EXPECT_EQ(written(wake), "of a later version\n");
    play({}, 10);
    expectClocks(240, 290, "a new one after four minutes at the latest");
    EXPECT_EQ(written(besideWake(2)), "of a later version\n");
}

TEST_F(Saves, OfTenReplacedJourneysTheOneMostLikeAnotherMakesRoom) {
    sitDown();
    const double lengths[] = {900, 7200, 300, 4020, 4100, 4000, 2000, 600, 1500};
    for (int place = 1; place <= 9; ++place) writeLength(besideWake(place), lengths[place - 1]);
    writeLength(wake, 4010);
    saveJourney(journey, manual);
    loadJourney(record, journey, manual);
    play({}, 30);
    for (int place = 1; place <= 9; ++place) {
        SavedJourney saved;
        loadJourneySave(besideWake(place), saved);
        EXPECT_EQ(saved.clock, place == 6 ? 4010 : lengths[place - 1]);
    }
}

TEST_F(Saves, ReplacedJourneysThatCannotBeReadMakeRoomLast) {
    sitDown();
    saveJourney(journey, manual);
    fs::create_directory(besideWake(1));  // no place at all
    for (int place = 2; place <= 9; ++place) write(besideWake(place), "of a later version\n");
    writeLength(besideWake(5), 300);
    writeLength(wake, 4010);
    const std::string replaced = written(wake);
    loadJourney(record, journey, manual);
    play({}, 30);
    for (int place = 2; place <= 9; ++place)
        EXPECT_EQ(written(besideWake(place)), place == 5 ? replaced : "of a later version\n");
}

// Whoever loads leaves a journey for another branch of it. What was played of each branch must stand in a
// file, but for half a minute, four minutes of a new journey and what F5 saves over.
TEST_F(Saves, NoOrderOfKeysLosesAJourney) {
    struct Branch {
        int from;           // the one that was loaded, -1 for a new journey
        double begin, end;  // journey time
    };
    std::vector<Branch> branches;
    const auto branchOff = [&](bool loaded) {
        branches.push_back({loaded ? static_cast<int>(journey.contacts) : -1, journey.watch, journey.watch});
        journey.contacts = static_cast<std::uint32_t>(branches.size() - 1);  // a number that saves keep
    };
    const auto playOn = [&](double seconds) {
        sitDown();
        for (const double passed : {0., seconds}) {
            branches.back().end = journey.watch += passed;
            updateWakeSave(record, journey, 1, false);
            collectWakeSaveWrite(record, true);
        }
    };
    const auto isKept = [&](int branch) {
        const auto [from, begin, end] = branches[branch];
        if (end < 270 || end - begin < 30) return true;
        for (const fs::path& path : fs::directory_iterator(folder)) {
            SavedJourney saved;
            if (!loadJourneySave(path, saved)) continue;
            int on = static_cast<int>(saved.journey.contacts);
            for (double clock = saved.clock; on >= 0; clock = branches[on].begin, on = branches[on].from)
                if (on == branch && clock >= end - 30) return true;
        }
        return false;
    };

    std::mt19937 random;
    for (int order = 0; order < 12; ++order) {
        fs::remove_all(folder);
        fs::create_directories(folder);
        branches.clear();
        std::string steps;
        while (steps.size() < 16) {
            const char step = steps.empty() ? 'K' : "5789EKsPPP"[random() % 10];
            steps += step;
            JourneyState fresh;
            resetJourneyAtStart(fresh);
            if (step == '5') saveJourney(journey, manual);
            if (step == '7' && resumeJourney(record, journey).loaded) branchOff(true);
            if (step == '9' && loadJourney(record, journey, manual).loaded) branchOff(true);
            if (step == '8') installLoadedJourney(record, journey, fresh, 0);
            if (step == 'E') startAgain();
            if (step == 'K') initSaveRecord(record, wake), journey = fresh;
            if (step == '8' || step == 'E' || step == 'K') branchOff(false);
            if (step == 's') playOn(20);
            if (step == 'P') playOn(280);
            for (int i = 0; i < std::ssize(branches); ++i) {
                if (isKept(i)) continue;
                ASSERT_EQ(step, '5') << "lost after " << steps;
                branches[i].end = 0;
            }
        }
    }
}

TEST_F(Saves, AFailedWakeSaveIsTriedAgain) {
    fs::create_directory(wake + ".tmp");
    sitDown();
    EXPECT_EQ(play({}, 60), 0);
    EXPECT_EQ(record.failed, 3) << "every 28 seconds";
    EXPECT_FALSE(finishWakeSave(record));
    fs::remove(wake + ".tmp");
    EXPECT_EQ(play({}, 28), 1);

    play({}, 200);
    saveJourney(journey, manual);
    loadJourney(record, journey, manual);
    fs::create_directory(wake + ".tmp");
    EXPECT_EQ(play({}, 60), 0);
    EXPECT_TRUE(fs::exists(besideWake(1)));
    EXPECT_FALSE(fs::exists(besideWake(2))) << "one copy of what will be replaced is enough";
}

// A run that ends from within a frame leaves a journey that may be half stepped.
TEST_F(Saves, AnUnexpectedEndLosesNoMoreThanASecond) {
    sitDown();
    play({}, 20);
    const double watch = journey.watch;
    journey.playerPos.y = NAN;
    updateWakeSave(record, journey, 0, false);
    finishWakeSave(record);
    resumeJourney(record, journey);
    EXPECT_NEAR(journey.watch, watch, 1.1);
}

TEST_F(Saves, ASlowDiskHoldsNobodyUp) {
    ASSERT_EQ(mkfifo((wake + ".tmp").c_str(), 0600), 0);  // to open it is to wait for a reader
    sitDown();
    for (int frame = 0; frame < 60; ++frame) {
        tick();
        updateWakeSave(record, journey, 1.0 / 60, false);
    }
    EXPECT_FALSE(collectWakeSaveWrite(record, false));
    std::ifstream reader(wake + ".tmp");
    EXPECT_TRUE(collectWakeSaveWrite(record, true));
}

}  // namespace
