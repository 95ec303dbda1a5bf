// The finished program from outside: started, seen, typed at and ended, each time in a folder of its own.
#include <gtest/gtest.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>

#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <thread>

#include "../support/png_file.h"
#include "../support/virtual_screen.h"

namespace fs = std::filesystem;

namespace {

// Reads the whole file anew at each call, so it can be polled while the program is still writing.
// A file that does not exist yet gives an empty string, which lets a wait begin before the log is
// there.
std::string textOf(const fs::path& path) {
    std::stringstream text;
    text << std::ifstream(path).rdbuf();
    return text.str();
}

constexpr std::chrono::seconds Patience{240};  // of a whole test: a busy machine is slow

// Gives each test a fresh folder with its own copy of the program. The environment is set in the
// test process and handed down through environ when start spawns a child. run is start followed by
// exitCode; a test that needs the process alive calls start itself and keeps the number in
// running, so that the destructor can end it after a failed assertion.
class Program : public testing::Test {
  protected:
    Program() {
        // A failed test leaves its folder behind, and a later process may get the same number, so
        // old logs and pictures are cleared first.
        fs::remove_all(folder);
        fs::create_directories(folder);
        fs::copy_file(KELVA_PROGRAM, folder / "kelva");  // it writes beside itself
        setenv("SDL_AUDIODRIVER", "dummy", 1);
        setenv("XDG_RUNTIME_DIR", folder.c_str(), 1);  // where the lock of its single instance lies
        unsetenv("DISPLAY");
        unsetenv("WAYLAND_DISPLAY");
    }
    ~Program() override {
        if (running > 0) {
            // Killed and then waited for, so that it no longer writes when its folder is deleted.
            kill(running, SIGKILL);
            waitpid(running, nullptr, 0);
        }
        // After a failure the logs and pictures stay for reading.
        if (!HasFailure()) fs::remove_all(folder);
    }

    pid_t start(std::vector<std::string> arguments) const {
        arguments.insert(arguments.begin(), (folder / "kelva").string());
        std::vector<char*> pointers;
        // The pointers lead into the strings of arguments, which must not change or move until the
        // spawn is done.
        for (std::string& argument : arguments) pointers.push_back(argument.data());
        // The argument list has to end with a null pointer.
        pointers.push_back(nullptr);
        posix_spawn_file_actions_t actions;
        posix_spawn_file_actions_init(&actions);
        const std::string errors = folder / "errors.txt";
        // Descriptor 2 is the error output. Each start empties the file, so errors() after a run
        // tells of that run and not of an earlier one.
        posix_spawn_file_actions_addopen(&actions, 2, errors.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0644);
        pid_t process = 0;
        posix_spawn(&process, pointers[0], &actions, nullptr, pointers.data(), environ);
        posix_spawn_file_actions_destroy(&actions);
        return process;
    }

    // Asks every 20 ms until done() holds or the deadline of the test has passed. All waits of a
    // test share that one deadline, so a slow step leaves less time for the later ones. The
    // condition is asked before the clock, so something already true counts even when time is up.
    bool inTime(const std::function<bool()>& done) const {
        while (!done()) {
            if (std::chrono::steady_clock::now() > end) return false;
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
        }
        return true;
    }

    // The exit code; -1 when the process does not end in time or ends by a signal.
    int exitCode(pid_t process) const {
        int status = 0;
        // With WNOHANG the call returns 0 while the process runs and its number once it has ended.
        // That also reaps it, so exitCode works only once for each process; a second call would
        // wait until the deadline and return -1.
        if (!inTime([&] { return waitpid(process, &status, WNOHANG) == process; })) return -1;
        return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
    }
    int run(const std::vector<std::string>& arguments) const { return exitCode(start(arguments)); }

    std::string errors() const { return textOf(folder / "errors.txt"); }

    const fs::path folder = fs::path(testing::TempDir()) / ("kelva-program-" + std::to_string(getpid()));
    // Set when the fixture is built, so copying the program counts towards the time too.
    const std::chrono::steady_clock::time_point end = std::chrono::steady_clock::now() + Patience;
    // Zero stands for no process, and the destructor then has nothing to kill.
    pid_t running = 0;
};

TEST_F(Program, RefusesWithASentence) {
    EXPECT_EQ(run({"sing"}), 1);
    EXPECT_EQ(errors(),
              "Unknown mode.\n"
              "The first word is one of play, preview, views, blind, verify, bench, profile and live.\n");
    // The constructor took both display variables away, so play finds no screen.
    EXPECT_EQ(run({"play"}), 1);
    EXPECT_EQ(errors(),
              "Cannot open a window: there is no screen here.\n"
              "Without a screen the mode preview photographs the world.\n");

    fs::create_directories(folder / "evidence-dq/preview-740831.log");  // a log that cannot be written
    EXPECT_EQ(run({"preview"}), 1);
    EXPECT_TRUE(errors().starts_with("Cannot write the run log evidence-dq/preview-740831.log.\n"));
}

TEST_F(Program, FindsItsWorldSound) {
    EXPECT_EQ(run({"verify"}), 0) << errors();
    const auto linesWith = [&](const std::string& words) {
        std::vector<std::string> found;
        std::ifstream log(folder / "evidence-dq/verify-740831.log");
        for (std::string line; std::getline(log, line);)
            if (line.find(words) != std::string::npos) found.push_back(line);
        return found;
    };
    // Compared with an empty list instead of a count, so that a failure prints the lines in
    // question.
    EXPECT_EQ(linesWith(" FAIL"), std::vector<std::string>{});
    // An exact number also catches a check that is no longer made, which the search for FAIL would
    // not notice.
    EXPECT_EQ(linesWith(" PASS").size(), 121);
    EXPECT_EQ(linesWith("landmark x=").size(), 15);
}

TEST_F(Program, PhotographsWithoutAScreen) {
    EXPECT_EQ(run({"preview", "740831", "test", "nowhere"}), 1);  // without a picture the ID stays free
    EXPECT_EQ(run({"preview", "740831", "test", "look-1"}), 0) << errors();
    const Picture picture = readPng(folder / "evidence-dq/test/preview-740831-look-1.png");
    EXPECT_EQ(picture.width, 1280);
    EXPECT_EQ(picture.height, 720);

    const fs::path log = folder / "evidence-dq/test/preview-740831.log";
    const std::string before = textOf(log);
    // Position 0 means that the log begins with this line.
    EXPECT_EQ(before.find("Tirun seed 740831 mode=preview tag=test\n"), 0u);
    EXPECT_EQ(run({"preview", "740831", "test", "look-1"}), 1);
    EXPECT_TRUE(errors().starts_with("Choose an unused run ID.\n"));
    // The refused run must not have emptied or extended the log of the first.
    EXPECT_EQ(textOf(log), before);
}

TEST_F(Program, SaysHowFarItCameWhenInterrupted) {
    const fs::path pictures = folder / "evidence-dq/test";
    // Waits for a word in the log before it sends the signal, so the interruption falls into a
    // known phase on a fast or a slow machine. The log of an earlier run would satisfy that wait
    // at once, so it matters that an interrupted run without a result leaves none behind. Four
    // views are asked for, so that work remains after the first picture.
    const auto interruptAfter = [&](const std::string& words, const std::string& mode) {
        const pid_t process = start({mode, "740831", "test", "look-1,look-2,look-3,look-4"});
        const fs::path log = pictures / (mode + "-740831.log");
        EXPECT_TRUE(inTime([&] { return textOf(log).find(words) != std::string::npos; }));
        kill(process, SIGINT);
        EXPECT_EQ(exitCode(process), 1);
    };
    interruptAfter("guard ", "verify");
    EXPECT_EQ(errors(), "Interrupted before the last check.\n");
    EXPECT_FALSE(fs::exists(pictures / "verify-740831.log")) << "the ID stays free";
    interruptAfter("guard ", "preview");
    EXPECT_TRUE(errors().ends_with("Interrupted before the first picture.\n")) << errors();
    interruptAfter("Captured ", "preview");  // with the same ID
    EXPECT_NE(errors().find("Interrupted after "), std::string::npos) << errors();
    EXPECT_NE(errors().find(" of 4 pictures. The pictures are in "), std::string::npos) << errors();
    for (const auto& file : fs::directory_iterator(pictures)) {
        if (file.path().extension() == ".png") {
            // Whatever picture files the interruption left must be readable, not cut off halfway.
            EXPECT_FALSE(readPng(file.path()).pixels.empty());
        }
    }
}

// A mesh with a mistyped material number shows magenta.
TEST_F(Program, KnowsAllMaterials) {
    // The child inherits the variable. It is taken back below so that programs started later in
    // this process do not see it.
    setenv("KELVA_CHECK_MATERIALS", "1", 1);
    EXPECT_EQ(run({"preview", "740831", "test", "look-1,look-3,look-4,look-6"}), 0) << errors();
    unsetenv("KELVA_CHECK_MATERIALS");
    for (const char* view : {"look-1", "look-3", "look-4", "look-6"}) {
        const Picture picture =
            readPng(folder / ("evidence-dq/test/preview-740831-" + std::string(view) + ".png"));
        // Without pixels the loop would count nothing and the test would pass.
        ASSERT_FALSE(picture.pixels.empty());
        int magenta = 0;
        // Each pixel takes four bytes, of which the first three are looked at.
        for (std::size_t i = 0; i < picture.pixels.size(); i += 4) {
            const std::uint8_t* pixel = &picture.pixels[i];
            // Strong red and blue with little green: 255, 0, 255 counts, while white with 255,
            // 255, 255 does not.
            magenta += pixel[0] > 230 && pixel[1] < 60 && pixel[2] > 230;
        }
        EXPECT_EQ(magenta, 0) << view;
    }
}

TEST_F(Program, PlaysInAWindowUntilTheSecondEscape) {
    VirtualScreen screen;
    ASSERT_TRUE(screen.ready());
    const auto press = [](const std::string& what) {
        ASSERT_EQ(std::system(("xdotool " + what).c_str()), 0);
    };
    const fs::path log = folder / "evidence-dq/play-740831.log";
    // Returns an assertion result instead of a bool, so that a failure names the words that never
    // came.
    const auto logged = [&](const std::string& words) {
        if (inTime([&] { return textOf(log).find(words) != std::string::npos; }))
            return testing::AssertionSuccess();
        return testing::AssertionFailure() << "The log still lacks " << words << '\n';
    };
    running = start({});
    ASSERT_TRUE(logged("first_present_ms=")) << "No picture was drawn.\n" << errors();
    // The log tells that a picture was drawn; this asks whether it also reached the screen.
    ASSERT_TRUE(inTime([&] { return screen.showsSomething(); })) << "No picture was shown.";
    // The keys below are sent to whichever window has the focus, so the game must have it first.
    press("search --sync --onlyvisible --name Kelva windowfocus --sync");
    press("key u");
    EXPECT_TRUE(logged("still_seam=1"));

    // The first program still runs and holds the lock. Its own error output went to the same file,
    // which this start empties, so the exact comparison below sees the sentence of the second one.
    const pid_t second = start({"play"});
    EXPECT_EQ(exitCode(second), 1);
    EXPECT_EQ(errors(), "Another Kelva session is open. Close it first.\n");

    // F5 and F9, within one frame on a slow machine. By their names Alt may come with them.
    press("key 71 75");
    EXPECT_TRUE(logged("saved tirun-740831.sav"));
    EXPECT_TRUE(logged("loaded KELVA-TIRUN.7 740831 "));
    // Puts a readable save under the wake name, so that F7 has something to recover.
    fs::copy_file(folder / "tirun-740831.sav", folder / "tirun-wake-740831.sav");
    press("key F7");
    EXPECT_TRUE(logged("recovered KELVA-TIRUN.7 740831 "));

    // The click captures the mouse, so the next Escape only releases it and the one after that
    // ends the program.
    press("click 1");
    press("key Escape");  // gives the mouse back
    // Read back at the end as mute=1.
    press("key m");
    press("key u");
    EXPECT_TRUE(logged("still_seam=0"));
    press("key Escape");
    EXPECT_EQ(exitCode(running), 0);
    // Already reaped; the system may give the number to another process, which the destructor must
    // not kill.
    running = 0;
    EXPECT_TRUE(logged("workers=2"));
    EXPECT_TRUE(logged("audio=1"));
    EXPECT_TRUE(logged("mute=1"));
    EXPECT_TRUE(logged("wake saved=1 deferred=0 failed=0"));
    const std::string text = textOf(log);
    const std::size_t first = text.find("still_seam="), last = text.rfind("still_seam=");
    // The entry after the first must be the last one, so there are exactly two for the two presses
    // of u. A key that repeated would add more.
    EXPECT_EQ(text.find("still_seam=", first + 1), last) << "one press, one turn";
    // Skips the six characters of world= behind the last entry and reads the number that follows.
    EXPECT_GT(std::stod(text.substr(text.find("world=", last) + 6)), 0) << "time passes";
}

}  // namespace
