/*
 * Plays, saves, loads and starts again in a folder of its own, and checks what the files then
 * hold. There are two: one written when the player asks, and a wake save that follows the play.
 * The fixture joins a player with a save record, and a frame of play is a tick, an update of the
 * wake save and the collection of its write, in this order. Journeys that had to give way are
 * found in files beside the save they stood in. One test presses keys in random order and follows
 * every branch of a journey through the files.
 */
#include "saves/save_commands.h"

#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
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
    // The process number keeps test runs at the same time out of each other's folder. It must be
    // declared before the two paths that are built from it.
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
    // Returns an empty text if the file can't be opened.
    static std::string written(const std::string& path) {
        std::stringstream text;
        text << std::ifstream(path).rdbuf();
        return text.str();
    }
    // The journeys that gave way there: their seconds, 0 for what can't be read.
    std::vector<long> beside(const fs::path& save) const {
        std::vector<long> lengths;
        for (const fs::path& path : fs::directory_iterator(folder)) {
            // Copies are named after the save, a hyphen and more; the save itself has no hyphen
            // after its stem and is passed over.
            if (!path.stem().string().starts_with(save.stem().string() + "-")) continue;
            SavedJourney saved;
            loadJourneySave(path, saved);
            lengths.push_back(std::lround(saved.clock));
        }
        // A directory lists its files in no fixed order.
        std::ranges::sort(lengths);
        return lengths;
    }
    // Esc, and the game opened again.
    void startAgain() {
        // `true` marks the end of play; frames pass false. The write must be finished before the
        // record is set up anew below, as after a real start.
        updateWakeSave(record, journey, 0, true);
        EXPECT_TRUE(finishWakeSave(record));
        resetJourneyAtStart(journey);
        initSaveRecord(record, wake);
    }
    // Frames of play; returns how many wake saves they made.
    int play(const ControlInput& held, double seconds) {
        const int before = record.saved;
        // `tick` moves `played` on, and the loop relies on it to end.
        for (double end = played + seconds; played < end;) {
            tick(held);
            updateWakeSave(record, journey, 1.0 / 60, false);
            // `true` waits for the write, so that the number of saves does not depend on the speed
            // of the disk.
            collectWakeSaveWrite(record, true);
        }
        return record.saved - before;
    }
};

TEST_F(Saves, F5AndF9) {
    EXPECT_EQ(loadJourney(record, journey, manual).message, "No valid Tirun save for this valley");
    hold({.thrustAxis = 1}, 3);
    // Taken before the save, so that the file can be compared with the journey as it was.
    const std::string here = formatJourneySave(journey, journey.watch);
    EXPECT_EQ(saveJourney(record, journey, manual).message, "Journey saved");
    EXPECT_EQ(written(manual), here + '\n');

    // Changed after the save: the load must bring the journey back but leave this flag as it is.
    journey.stillSeam = true;
    hold({.thrustAxis = 1}, 1);
    SaveOutcome outcome = loadJourney(record, journey, manual);
    EXPECT_EQ(outcome.message, "Journey resumed");
    EXPECT_FALSE(outcome.movedFar);
    EXPECT_EQ(formatJourneySave(journey, journey.watch), here);
    EXPECT_TRUE(journey.stillSeam);

    // A second of walking was not far; from here the same load must report a long way.
    moorAt(RainHouse);
    EXPECT_TRUE(loadJourney(record, journey, manual).movedFar);
}

TEST_F(Saves, F5RefusesWhatCouldNotGoOn) {
    // A good file to begin with, which none of the refusals below may touch.
    saveJourney(record, journey, manual);
    const std::string before = written(manual);
    journey.drop = true;
    EXPECT_EQ(saveJourney(record, journey, manual).message,
              "Wait until your footing is steady before saving");
    journey.drop = false;
    journey.playerPos.y += 1;
    EXPECT_EQ(saveJourney(record, journey, manual).message, "Cannot save in this position");
    // Put back, so that the next two failures come from the path alone.
    journey.playerPos.y -= 1;
    EXPECT_EQ(saveJourney(record, journey, folder / "missing/tirun.sav").message, "Save failed");
    fs::create_directory(manual + ".tmp");  // nothing can be written there
    EXPECT_EQ(saveJourney(record, journey, manual).message, "Save failed");
    EXPECT_EQ(written(manual), before);
}

TEST_F(Saves, F5LeavesAnotherJourneyBesideItsOwn) {
    // A journey that this record neither saved nor loaded.
    write(manual, formatJourneySave(journey, 4000) + '\n');
    for (const double clock : {300, 400}) {
        journey.watch = clock;
        saveJourney(record, journey, manual);
        // The first save moves the other journey aside. The second replaces this journey's own
        // file and makes no further copy.
        EXPECT_EQ(beside(manual), std::vector{4000L});
    }
    // A journey loaded from the file and saved again is still the same one.
    loadJourney(record, journey, manual);
    saveJourney(record, journey, manual);
    EXPECT_EQ(beside(manual), std::vector{4000L});
    // Now a new journey meets the file, so the one of 400 seconds has to be kept as well.
    startAgain();
    saveJourney(record, journey, manual);
    EXPECT_EQ(beside(manual), (std::vector{400L, 4000L}));
}

TEST_F(Saves, OnlyWholeFilesOpen) {
    const std::string text = formatJourneySave(journey, 0);
    SavedJourney saved;
    write(manual, text + '\n');
    EXPECT_TRUE(loadJourneySave(manual, saved));
    // Empty, a line end alone, no line end, a line end of another system, one too many, and two
    // journeys. Exactly one text and one line end are accepted.
    for (const std::string& content :
         {std::string(), std::string("\n"), text, text + "\r\n", text + "\n\n", text + '\n' + text + '\n'}) {
        write(manual, content);
        EXPECT_FALSE(loadJourneySave(manual, saved)) << content;
    }
    fs::remove(manual);
    // Opening a pipe to read waits for a writer, so it must be refused without hanging.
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
    // One save in about half a minute: 10 in 300 seconds.
    EXPECT_EQ(play({}, 300), 10);
    EXPECT_EQ(play({.liftAxis = 1}, 3), 1) << "lifted off";

    // Noted before the end of the run, as starting again resets the journey.
    const Vec3 left = journey.shipPos;
    const double watch = journey.watch;
    startAgain();
    EXPECT_EQ(resumeJourney(record, journey).message, "Last crossing resumed");
    EXPECT_EQ(journey.shipPos, left);
    EXPECT_EQ(journey.watch, watch);

    play({}, 5);
    // The second call must find the same file as the first. Had the first one written the five
    // seconds played since, the clock would be ahead.
    resumeJourney(record, journey);
    resumeJourney(record, journey);
    EXPECT_EQ(journey.watch, watch) << "F7 leaves the file as it is";
}

TEST_F(Saves, AnotherJourneyTakesTheFileOverOnceItIsWorthIt) {
    const auto expectClocks = [&](double onDisk, const std::vector<long>& replaced, const char* when) {
        SavedJourney saved;
        loadJourneySave(wake, saved);
        // The file may lag behind the play by about a second.
        EXPECT_NEAR(saved.clock, onDisk, 1.1) << when;
        EXPECT_EQ(beside(wake), replaced) << when;
    };
    sitDown();
    saveJourney(record, journey, manual);
    play({}, 250);
    startAgain();
    resumeJourney(record, journey);
    play({}, 40);
    loadJourney(record, journey, manual);
    play({}, 5);
    startAgain();
    // 250 + 40 seconds stay on disk: five seconds of the loaded journey are too few to take the
    // file over.
    expectClocks(290, {}, "F9 by mistake");

    loadJourney(record, journey, manual);
    play({}, 30);
    startAgain();
    // After 30 seconds the loaded journey has it, and the long one has moved into a copy.
    expectClocks(30, {289}, "a loaded one after half a minute");

    sitDown();
    play({}, 25);
    startAgain();
    expectClocks(30, {289}, "a new one that is shorter");
    play({}, 60);
    sitDown();
    play({}, 5);
    startAgain();
    // 60 + 5 seconds are more than 30, so the file changes hands, but the journey of 30 seconds
    // gets no copy.
    expectClocks(65, {289}, "a new one that is longer; less than four minutes are not kept");

    // A file that can't be read is not overwritten at once. After 235 seconds it is untouched;
    // after 245 it has moved aside, where it counts as 0.
    write(wake, "of a later version\n");
    sitDown();
    play({}, 235);
    EXPECT_EQ(written(wake), "of a later version\n");
    play({}, 10);
    expectClocks(240, {0, 289}, "a new one after four minutes at the latest");
}

// Whoever loads leaves a journey for another branch of it. What stood in a file must stay in one, and what
// was played must come to stand there, but for half a minute and four minutes of a new journey.
TEST_F(Saves, NoOrderOfKeysLosesAJourney) {
    struct Branch {
        int from;           // the one that was loaded, -1 for a new journey
        double begin, due;  // journey time; up to `due` it must be kept
    };
    std::vector<Branch> branches;
    // The number of the branch travels in `contacts`, through the files as well. After a load it
    // still names the branch that was saved, which becomes the parent; then the journey gets a
    // number of its own.
    const auto branchOff = [&](bool loaded) {
        branches.push_back({loaded ? static_cast<int>(journey.contacts) : -1, journey.watch, 0});
        journey.contacts = static_cast<std::uint32_t>(branches.size() - 1);  // a number that saves keep
    };
    const auto playOn = [&](double seconds) {
        sitDown();
        // Updates once before and once after the jump of the clock, which stands for minutes of
        // play without ticking through them.
        for (const double passed : {0., seconds}) {
            journey.watch += passed;
            updateWakeSave(record, journey, 1, false);
            collectWakeSaveWrite(record, true);
        }
        Branch& branch = branches.back();
        // Half a minute must have passed on this branch and four and a half in all; then all but
        // the last 30 seconds are due. A new journey at 280 owes 250.
        if (journey.watch >= 270 && journey.watch - branch.begin >= 30) branch.due = journey.watch - 30;
    };
    const auto allKept = [&] {
        std::vector<double> kept(branches.size());
        for (const fs::path& path : fs::directory_iterator(folder)) {
            fs::last_write_time(path, {});  // the clock stands still, so that names meet
            SavedJourney saved;
            if (!loadJourneySave(path, saved)) continue;
            int on = static_cast<int>(saved.journey.contacts);
            // A save also holds the way that led to it, so each parent counts as kept up to where
            // its child began. If branch 2 left branch 0 at 250 and is saved at 300, then 300 is
            // kept of the one and at least 250 of the other.
            for (double clock = saved.clock; on >= 0; clock = branches[on].begin, on = branches[on].from)
                kept[on] = std::max(kept[on], clock);
        }
        bool all = true;
        for (std::size_t i = 0; i < kept.size(); ++i) {
            all = all && kept[i] >= branches[i].due;
            // What has once stood in a file with four minutes or more is due from now on. This
            // comes after the check, so it binds the later steps.
            if (kept[i] >= 240) branches[i].due = kept[i];
        }
        return all;
    };

    // Without a seed the generator gives the same numbers in every run, so a failing order can be
    // repeated.
    std::mt19937 random;
    for (int order = 0; order < 12; ++order) {
        fs::remove_all(folder);
        fs::create_directories(folder);
        branches.clear();
        std::string steps;
        while (steps.size() < 30) {
            // K comes first and sets up the record and the journey, so that nothing is left of the
            // previous order. P stands three times among the ten and is drawn more often.
            const char step = steps.empty() ? 'K' : "5789EKsPPP"[random() % 10];
            steps += step;
            JourneyState fresh;
            resetJourneyAtStart(fresh);
            if (step == '5') saveJourney(record, journey, manual);
            // A load that finds nothing leaves the journey on its branch.
            if (step == '7' && resumeJourney(record, journey).loaded) branchOff(true);
            if (step == '9' && loadJourney(record, journey, manual).loaded) branchOff(true);
            if (step == '8') installLoadedJourney(record, journey, fresh, 0);
            if (step == 'E') startAgain();
            if (step == 'K') initSaveRecord(record, wake), journey = fresh;
            if (step == '8' || step == 'E' || step == 'K') branchOff(false);
            if (step == 's') playOn(20);
            if (step == 'P') playOn(280);
            // Checked after each key, so the steps printed end with the one that lost a journey.
            ASSERT_TRUE(allKept()) << "lost after " << steps;
        }
    }
}

TEST_F(Saves, AFailedWakeSaveIsTriedAgain) {
    // A directory in the place of the temporary file makes each write fail.
    fs::create_directory(wake + ".tmp");
    sitDown();
    EXPECT_EQ(play({}, 60), 0);
    // Tries at about 0, 28 and 56 seconds.
    EXPECT_EQ(record.failed, 3) << "every 28 seconds";
    EXPECT_FALSE(finishWakeSave(record));
    fs::remove(wake + ".tmp");
    EXPECT_EQ(play({}, 28), 1);

    play({}, 200);
    saveJourney(record, journey, manual);
    loadJourney(record, journey, manual);
    // The loaded journey is now to take over a file of more than four minutes, but each write
    // fails. Repeated tries must not make a copy each time.
    fs::create_directory(wake + ".tmp");
    EXPECT_EQ(play({}, 60), 0);
    EXPECT_EQ(beside(wake).size(), 1u) << "one copy of what will be replaced is enough";
}

// A run that ends from within a frame leaves a journey that may be half stepped.
TEST_F(Saves, AnUnexpectedEndLosesNoMoreThanASecond) {
    sitDown();
    play({}, 20);
    const double watch = journey.watch;
    // A position that is not a number can't be saved, so the state of a moment ago has to be
    // written instead. It must have been kept, at most about a second old.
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
    // Asked not to wait, the call reports that the write is still under way. The 60 frames before
    // it have run through all the same.
    EXPECT_FALSE(collectWakeSaveWrite(record, false));
    // Opening the pipe to read lets the writer go on, so that the waiting call below can return.
    std::ifstream reader(wake + ".tmp");
    EXPECT_TRUE(collectWakeSaveWrite(record, true));
}

}  // namespace
