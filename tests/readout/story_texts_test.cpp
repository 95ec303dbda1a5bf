// Every line that a player reads on the two ways of the errand. A line that no longer comes, comes too early
// or says something else shows here.
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <sstream>

#include "../support/errand_player.h"
#include "readout/readout.h"

namespace {

// Turns each run of digits into one #, so "12 m/s     431 m" becomes "# m/s     # m" and a
// changing figure does not count as a new text.
std::string withoutNumbers(const std::string& line) {
    std::string text;
    for (const char c : line)
        if (c < '0' || c > '9')
            text += c;
        else if (text.empty() || text.back() != '#')
            text += '#';
    return text;
}

struct Reader : ErrandPlayer {
    ReadoutComposer composer;
    std::vector<std::string> read;

    Reader() {
        // Samples the readout on the first tick and then on every twelfth, and keeps a text only
        // when it first comes. The callback holds this, so a Reader must not be copied or moved.
        onTick = [this, tick = 0]() mutable {
            if (tick++ % 12 != 0) return;
            const ReadoutLines shown = buildReadoutLines(composer, journey, 1920, 1080, "", false, false);
            for (const std::string& line : shown.line) {
                const std::string text = withoutNumbers(line);
                if (std::find(read.begin(), read.end(), text) == read.end()) read.push_back(text);
            }
        };
    }
    // An ASSERT that fails here leaves only this function; storyTexts goes on and still hands over
    // what was read.
    void tieAndTakeWick() {
        ASSERT_TRUE(walkTo(lampSpot, 2));
        ASSERT_TRUE(waitWhile(Errand::crossing));
        tick({.pressedI = true});
        hold({}, 9);
        tick({.pressedI = true});
        hold({}, 3);
        ASSERT_TRUE(takeHelm());
        hold({}, 1);
    }
};

std::string storyTexts() {
    Reader low, high;
    EXPECT_TRUE(low.reachRainHouse() && low.openChannel());
    low.tick({.pressedK = true});
    EXPECT_TRUE(low.leadOverLowPass() && low.goAshore());
    low.tieAndTakeWick();

    // The second way starts with the list of the first, so only texts that are new on it join the
    // end. This must happen before high plays.
    high.read = low.read;
    EXPECT_TRUE(high.reachRainHouse() && high.openChannel());
    high.tick({.pressedK = true});
    EXPECT_TRUE(high.leadOverHighPass() && high.waitWhile(Errand::crossing));
    EXPECT_TRUE(high.goAshore() && high.walkTo(haulSpot, 2));
    high.tick({.pressedK = true});
    EXPECT_TRUE(high.waitWhile(Errand::hauledIn));
    high.tieAndTakeWick();

    std::string texts;
    for (const std::string& line : high.read) texts += line + '\n';
    return texts;
}

TEST(StoryTexts, AreReadInThisOrder) {
    std::stringstream expected;
    // A missing or empty file leaves expected empty, so the comparison below fails instead of
    // passing unseen.
    expected << std::ifstream(KELVA_STORY_TEXTS).rdbuf();
    const std::string texts = storyTexts();
    EXPECT_EQ(texts, expected.str());
    // A failed step of the errand counts here as well, so the file written below may then hold an
    // incomplete list.
    if (!HasFailure()) return;
    std::ofstream("story_texts.txt") << texts;
    std::cout << "If they are meant to change: cp " << std::filesystem::absolute("story_texts.txt") << ' '
              << KELVA_STORY_TEXTS << '\n';
}

}  // namespace
