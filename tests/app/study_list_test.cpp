/*
 * Builds lists of studies from command lines and checks names, times and refusals, then tries the
 * filters on a list made by hand. Selections go through parseCommandLine first, so the tests use
 * the same words a user would type. Items such as key-300 replay a route file found by its bare
 * name, which is why the fixture changes the working folder and has to change it back.
 */
#include "app/study_list.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "platform/system.h"

namespace {

// Key replays read "split-route.txt" in the working folder.
class StudyList : public testing::Test {
  protected:
    StudyList() : before_(std::filesystem::current_path()) {
        std::filesystem::create_directories(folder_);
        std::filesystem::current_path(folder_);
        // Together 700 frames, so key-701 below asks for one more than the route has.
        std::ofstream("split-route.txt") << "trail 300 W\nturn 400 W>\n";
        resetJourneyAtStart(start_);
    }
    ~StudyList() override {
        // Leaves the folder before deleting it, so that the process is not left in a working
        // folder that no longer exists.
        std::filesystem::current_path(before_);
        std::filesystem::remove_all(folder_);
    }

    Studies list(const char* mode, const char* id, const std::string& selection) {
        return buildStudyList(parseCommandLine({"kelva", mode, "740831", id, selection}), start_);
    }
    // Gives the message of the refusal, or an empty string when the list was built.
    std::string failure(const char* mode, const char* id, const std::string& selection) {
        try {
            list(mode, id, selection);
        } catch (const std::exception& error) {
            return error.what();
        }
        return "";
    }

    JourneyState start_;

  private:
    const std::filesystem::path before_, folder_ = std::filesystem::path(testing::TempDir()) /
                                                   ("kelva-studies-" + std::to_string(processId()));
};

TEST_F(StudyList, KeyItemsContinueOneReplay) {
    const auto studies = list("preview", "", "key-300,look-1,key-600");
    ASSERT_EQ(studies.size(), 3u);
    EXPECT_EQ(studies[0].name, "key-300");
    EXPECT_EQ(studies[1].name, "look-1");
    // The number counts frames of 1/60 second: 300 make 5 seconds and 600 make 10.
    EXPECT_DOUBLE_EQ(studies[0].time, 5);
    EXPECT_DOUBLE_EQ(studies[2].time, 10);
    // The replay goes on from frame 300 to 600 although look-1 stands between them, so the clocks
    // of the two states lie 5 seconds apart.
    EXPECT_NEAR(studies[2].state.watch - studies[0].state.watch, 5, 1e-9);
    EXPECT_NE(studies[0].state.playerPos, start_.playerPos);
}

TEST_F(StudyList, RefusesSelections) {
    struct Case {
        const char *mode, *id;
        std::string selection, message;
    };
    std::string many = "trail";
    // One name and sixteen more make 17, one above the limit.
    for (int i = 0; i < 16; ++i) many += ",trail";
    // Going back in a replay is impossible, so times must rise. For key-3/../../x a bare stoi
    // would read the 3 and stop at the slash; the whole rest of the name has to be a number.
    const Case cases[] = {
        {"preview", "", "key-300,key-120", "Expected increasing input times."},
        {"preview", "", "key-12001", "Expected increasing input times."},
        {"preview", "", "key-701", "End of timed key input"},
        {"preview", "", "key-", "invalid stoi argument"},
        {"preview", "", "key-3/../../x", "invalid stoi argument"},
        {"preview", "", "key-99999999999", "stoi argument out of range"},
        {"preview", "", "nowhere", "Unknown study nowhere"},
        {"views", "shot-nowhere", "trail", "Unknown study"},
        {"profile", "", many, "Select 1-16 lit studies."},
    };
    for (const Case& c : cases) EXPECT_EQ(failure(c.mode, c.id, c.selection), c.message) << c.selection;
}

TEST_F(StudyList, PreviewsThreeViewsUnlessAsked) {
    const Studies studies = buildStudyList(parseCommandLine({"kelva", "preview"}), start_);
    ASSERT_EQ(studies.size(), 3u);
    EXPECT_EQ(studies[0].name, "river-grey");
}

TEST_F(StudyList, FiltersKeepWholeNamesInTheirOrder) {
    Studies studies;
    for (const char* name :
         {"bank", "river-grey", "bank-grey", "trail", "opposite-grey", "trail-walk", "trail"})
        appendStudy(studies, name, {}, {0, 0, 1}, 1, 47, 0);
    const auto kept = [&](auto filter) {
        // The filters change the list they are given, so each works on a copy of the full one.
        Studies copy = studies;
        filter(copy);
        std::string names;
        for (const StudyRecord& study : copy) names += study.name + " ";
        return names;
    };
    EXPECT_EQ(kept(keepPreviewStudies), "river-grey bank-grey opposite-grey ");
    // The plain bank is kept and bank-grey is not, so a common beginning is not enough.
    EXPECT_EQ(kept(keepCompareStudies), "bank river-grey ");
    // Both studies named trail stay, while trail-walk goes.
    EXPECT_EQ(kept([](auto& list) { keepShotStudy(list, "shot-trail"); }), "trail trail ");
    // An ID with nothing behind shot- keeps no study at all.
    EXPECT_EQ(kept([](auto& list) { keepShotStudy(list, "shot-"); }), "");
}

}  // namespace
