// The last wake save of a run that nobody ended in order.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <memory>
#include <optional>

#include "../support/virtual_screen.h"
#include "app/game.h"
#include "platform/system.h"

namespace fs = std::filesystem;

namespace {

// Leaves the game with a journey under way and a draft of 10 bytes that nobody has written yet.
// Only the end of the run can bring it to the file.
void play(Game& game, const std::string& path) {
    resetJourneyAtStart(game.journey);
    initSaveRecord(game.saves, path);
    keepCrossing(game.saves);
    game.saves.draft = "a journey\n";
}

TEST(LastSave, IsMadeHoweverTheRunEnds) {
    const fs::path folder = fs::path(testing::TempDir()) / ("kelva-last-" + std::to_string(processId()));
    fs::create_directories(folder);
    const std::string failed = folder / "failed.sav", left = folder / "left.sav";
    RunOptions options;
    options.runId = "test";
    options.baseName = folder / "live";
    {
        // The game is destroyed at the end of this block, and that alone has to write the draft.
        Game game({}, 0);
        play(game, failed);
    }
    EXPECT_EQ(fs::file_size(failed), 10u);

    // Runs in the child process of a death test. The screen vanishes while the window is open and
    // a draft is waiting.
    const auto loseScreen = [&] {
        std::optional<VirtualScreen> screen(std::in_place);
        Game game(options, 0);
        endWithScreen(game);
        game.window = std::make_unique<Window>("Kelva", 640, 360);
        play(game, left);
        screen.reset();
        // Has no way out of its own: the loss of the screen must end the process from within
        // nextEvent.
        for (WindowEvent event;;) game.window->nextEvent(event);
    };
    std::ofstream(options.runLogPath()) << "Tirun\n";
    EXPECT_EXIT(loseScreen(), testing::ExitedWithCode(1), "The screen is gone.");
    // The child has ended, but its files remain for the parent to check.
    EXPECT_EQ(fs::file_size(left), 10u);
    EXPECT_FALSE(fs::exists(options.runLogPath())) << "without a result its ID stays free";
    fs::create_directory(left + ".tmp");  // nothing can be written there
    EXPECT_EXIT(loseScreen(), testing::ExitedWithCode(1), "The end of this journey could not be saved.");
    fs::remove_all(folder);
}

}  // namespace
