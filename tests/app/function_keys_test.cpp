/*
 * Puts pressed keys straight into a LoopFrame and calls the key handlers on a Game built inside
 * the test, without a window or a main loop. What comes out is read from the status text, the
 * movie take and the files in a temporary folder. Failures are provoked through the file system: a
 * folder that does not exist, or a directory where a file has to be written.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "app/frame_steps.h"
#include "platform/system.h"
#include "render/scene.h"

namespace fs = std::filesystem;

namespace {

TEST(FunctionKeys, F10RecordsOrSaysThatItCannot) {
    // The process ID keeps test processes that run side by side out of each other's folder.
    const fs::path folder = fs::path(testing::TempDir()) / ("kelva-keys-" + std::to_string(processId()));
    fs::create_directories(folder);
    struct Case {
        const char *baseName, *text;
        bool records;
        int height = 1080;
    };
    // Only folder itself is created, so missing/run has nowhere to go. The other two cases differ
    // in height alone: 1200 records nothing and 1080 records, both without a status text.
    for (const Case& c : {Case{"missing/run", "Cannot open the capture folder", false},
                          {"run", "", false, 1200},
                          {"run", "", true}}) {
        Game game({.live = true, .baseName = folder / c.baseName}, 0);
        game.loop.ready = game.keys.windowFocus = true;
        Renderer& renderer = game.renderer;
        renderer.gpu = std::make_unique<Gpu>(GpuOptions{});
        renderer.gpu->open(0);
        renderer.scene = std::make_unique<Scene>();
        renderer.width = 1920;
        renderer.height = c.height;
        renderer.scene->backBuffers.push_back(renderer.gpu->createTarget(1920, 1080, GpuFormat::BGRA8));
        LoopFrame frame;
        frame.keys.pressed.set(Key::F10);
        handleFunctionKeys(game, frame);
        EXPECT_EQ(game.loop.statusText, c.text);
        EXPECT_EQ(game.take.recording, c.records) << c.baseName;
        // The take ends before the next game starts and before its folder is deleted.
        closeMovieTake(game.take);
    }
    fs::remove_all(folder);
}

TEST(FunctionKeys, F7ToF9KeepAJourneyThatCannotBeSaved) {
    const fs::path folder = fs::path(testing::TempDir()) / ("kelva-keys-" + std::to_string(processId()));
    const fs::path wake = folder / "wake.sav", inTheWay = folder / "wake.sav.tmp";
    // A directory under the name of the temporary file keeps the save from being written, whatever
    // rights the test runs with.
    fs::create_directories(inTheWay);
    Game game({.play = true, .live = true, .baseName = folder / "run"}, 0);
    resetJourneyAtStart(game.journey);
    std::ofstream(folder / "run.sav") << formatJourneySave(game.journey, 0) << '\n';
    initSaveRecord(game.saves, wake);
    // Nine characters and a line end: the 10 bytes expected in wake.sav below.
    game.saves.draft = "a journey\n";
    const auto leaveWith = [&](int key) {
        LoopFrame frame;
        frame.keys.pressed.set(key);
        loadOnRequest(game, frame);
        return frame.newJourney;
    };
    for (const int key : {Key::F7, Key::F8, Key::F9}) {
        EXPECT_FALSE(leaveWith(key));
        EXPECT_EQ(game.loop.statusText, "This journey cannot be saved. Check free space");
        EXPECT_EQ(game.loop.failedSaves, game.saves.failed) << "or another text takes its place";
    }
    fs::remove(inTheWay);
    // With the way free the same key first writes the draft and then leaves, so both the new
    // journey and the file are checked.
    EXPECT_TRUE(leaveWith(Key::F8));
    EXPECT_EQ(game.loop.statusText, "Back at the river");
    EXPECT_EQ(fs::file_size(wake), 10u);
    fs::remove_all(folder);
}

}  // namespace
