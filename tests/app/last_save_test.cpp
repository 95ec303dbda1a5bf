// The last wake save of a run that nobody ended in order.
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

#include "app/game.h"
#include "platform/system.h"

namespace fs = std::filesystem;

namespace {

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
    {
        Game game({}, 0);
        play(game, failed);
    }
    EXPECT_EQ(fs::file_size(failed), 10u);

    // As Xlib does when the screen goes.
    const auto leave = [&] {
        std::atexit([] { std::_Exit(4); });  // the world's tables would go, under threads that read them
        Game game({}, 0);
        play(game, left);
        std::exit(3);
    };
    EXPECT_EXIT(leave(), testing::ExitedWithCode(3), "");
    EXPECT_EQ(fs::file_size(left), 10u);
    fs::create_directory(left + ".tmp");  // nothing can be written there
    EXPECT_EXIT(leave(), testing::ExitedWithCode(3), "The end of this journey could not be saved.");
    fs::remove_all(folder);
}

}  // namespace
