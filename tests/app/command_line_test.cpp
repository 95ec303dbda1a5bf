/*
 * Feeds word lists to parseCommandLine and checks the options it returns, the log path they lead
 * to and the text of its refusals. The seed goes into the global WorldSeed instead of the result,
 * so the tests read it there right after the call and the fixture puts the default back. Refusals
 * pass through a helper that turns an exception into its message and success into an empty string.
 */
#include "app/command_line.h"

#include <gtest/gtest.h>

#include "foundation/seed.h"

namespace {

class CommandLine : public testing::Test {
  protected:
    // WorldSeed outlives a test, so a seed such as 42 would otherwise reach the next test in the
    // same process.
    ~CommandLine() override { WorldSeed = DefaultSeed; }

    static std::string failure(std::vector<std::string> arguments) {
        arguments.insert(arguments.begin(), "kelva");
        try {
            parseCommandLine(arguments);
        } catch (const std::exception& error) {
            return error.what();
        }
        return "";
    }
};

TEST_F(CommandLine, NamesTheFilesOfARun) {
    const RunOptions plain = parseCommandLine({"kelva"});
    EXPECT_TRUE(plain.play);
    EXPECT_EQ(plain.runLogPath(), "evidence-dq/play-740831.log");

    const RunOptions views = parseCommandLine({"kelva", "views", "42", "evening-3", "trail,top"});
    EXPECT_EQ(views.runLogPath(), "evidence-dq/evening-3/views-42.log");
    EXPECT_EQ(WorldSeed, 42u);
    EXPECT_TRUE(views.study);
    EXPECT_FALSE(views.preview);
    EXPECT_EQ(views.selection, "trail,top");

    const RunOptions lab = parseCommandLine({"kelva", "profile", "1", "lab-forward-2"});
    // The same mode with the ID lab gives no preview, as the next check shows, so here preview
    // comes from the ID.
    EXPECT_TRUE(lab.lab && lab.preview && lab.study && lab.profile && lab.rockLitAtOnce);
    EXPECT_FALSE(parseCommandLine({"kelva", "profile", "1", "lab"}).preview);
    // Large pictures need both the hd ID and the mode preview; views with the same ID stays small.
    EXPECT_TRUE(parseCommandLine({"kelva", "preview", "1", "hd-2"}).largePictures);
    EXPECT_FALSE(parseCommandLine({"kelva", "views", "1", "hd-2"}).largePictures);
}

TEST_F(CommandLine, SeedsAreReadUpToTheFirstLetter) {
    // The leading space is skipped and reading stops at the a, which leaves 12.
    parseCommandLine({"kelva", "play", " 12ab"});
    EXPECT_EQ(WorldSeed, 12u);
    // The largest 64-bit value still fits; one more is refused as out of range in the next test.
    parseCommandLine({"kelva", "play", "18446744073709551615"});
    EXPECT_EQ(WorldSeed, ~0ull);
}

TEST_F(CommandLine, RefusesWhatItDoesNotUnderstand) {
    EXPECT_EQ(failure({"Play"}), "Unknown mode.");
    EXPECT_EQ(failure({"play", "x1"}), "invalid stoull argument");
    EXPECT_EQ(failure({"play", "18446744073709551616"}), "stoull argument out of range");
    EXPECT_EQ(failure({"nonsense", "x1"}), "invalid stoull argument") << "the seed is read first";
    EXPECT_EQ(failure({"play", "1", "../up"}), "Invalid run ID");
    EXPECT_EQ(failure({"play", "1", "a b"}), "Invalid run ID");
    // Each letter is permitted, so the length alone is refused here.
    EXPECT_EQ(failure({"play", "1", std::string(300, 'a')}), "Invalid run ID");
    EXPECT_EQ(failure({"play", "1", "Az09-_"}), "");
}

}  // namespace
