#include "saves/save_commands.h"

#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <sstream>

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
        initSaveRecord(record, wake, journey);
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
    // Esc, and the game opened again.
    void startAgain() {
        updateWakeSave(record, journey, 0, true);
        EXPECT_TRUE(finishWakeSave(record));
        resetJourneyAtStart(journey);
        initSaveRecord(record, wake, journey);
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

TEST_F(Saves, TheJourneyOnDiskIsTheOneThatWasPlayed) {
    const std::string earlier = folder / "wake-earlier.sav";
    const auto expectClocks = [&](double onDisk, double beside, const char* when) {
        SavedJourney saved;
        ASSERT_TRUE(loadJourneySave(wake, saved)) << when;
        EXPECT_NEAR(saved.clock, onDisk, 1.1) << when;
        ASSERT_TRUE(loadJourneySave(earlier, saved)) << when;
        EXPECT_NEAR(saved.clock, beside, 1.1) << when;
    };
    write(wake, "of a later version\n");
    startAgain();
    sitDown();
    saveJourney(journey, manual);
    loadJourney(record, journey, manual);
    play({}, 50);
    EXPECT_EQ(written(earlier), "of a later version\n");

    for (int press = 0; press < 2; ++press) {
        loadJourney(record, journey, manual);
        play({}, 5);
    }
    resumeJourney(record, journey);
    EXPECT_NEAR(journey.watch, 50, 1.1) << "F9 by mistake";

    loadJourney(record, journey, manual);
    play({}, 20);
    startAgain();
    expectClocks(20, 50, "F9 is followed at once");

    resumeJourney(record, journey);
    play({}, 10);
    JourneyState fresh;
    resetJourneyAtStart(fresh);
    installLoadedJourney(record, journey, fresh, 0);
    play({}, 60);
    sitDown();
    play({}, 230);
    startAgain();
    expectClocks(30, 50, "after F8 the file waits for four minutes from the first helm");

    journey.bellState.bells = 1;
    sitDown();
    play({}, 5);
    startAgain();
    expectClocks(5, 50, "... or for a bell; the longer journey stays beside");

    moorAt(RainHouse);
    ASSERT_TRUE(land(RainHouse) && changeSeat());
    play({}, 240);
    const double ashore = journey.watch;
    startAgain();
    expectClocks(ashore, 50, "nobody was at the helm since");

    write(wake, "damaged\n");
    startAgain();
    sitDown();
    play({}, 5);
    expectClocks(0, 50, "what can't be read never replaces what can");
}

TEST_F(Saves, AFailedWakeSaveIsTriedAgain) {
    write(wake, "damaged\n");
    fs::create_directory(wake + ".tmp");
    sitDown();
    EXPECT_EQ(play({}, 60), 0);
    EXPECT_EQ(record.failed, 3) << "every 28 seconds";
    EXPECT_FALSE(finishWakeSave(record));
    fs::remove(wake + ".tmp");
    EXPECT_EQ(play({}, 28), 1);
    EXPECT_EQ(written(folder / "wake-earlier.sav"), "damaged\n");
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
