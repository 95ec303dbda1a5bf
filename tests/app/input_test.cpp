/*
 * Follows input from window events and script files to the control values of one frame. Events
 * change a KeyState, which keeps held keys apart from those pressed since the last frame; whoever
 * runs the frame clears the pressed ones, and here the tests do that themselves. buildControlInput
 * turns such flags into axes and looks that depend on whether the player walks or steers. The
 * pilot script is polled by time and may change while the program runs, whereas a route is read
 * entry by entry and counted in frames.
 */
#include <gtest/gtest.h>
#include <sys/stat.h>

#include <filesystem>
#include <fstream>

#include "app/control_input.h"
#include "app/game.h"
#include "app/scripted_input.h"

namespace {

KeyFlags flags(std::initializer_list<int> codes) {
    KeyFlags result;
    for (const int code : codes) result.set(code);
    return result;
}

void type(KeyState& keys, WindowEventKind kind, int key = 0) { handleWindowEvent(keys, {kind, key}, true); }

TEST(Keys, APressLastsOneFrameHoweverOftenItRepeats) {
    KeyState keys;
    type(keys, WindowEventKind::KeyDown, 'W');
    EXPECT_TRUE(keys.physical.pressed['W']);
    keys.physical.pressed.reset();
    // A second KeyDown without a KeyUp is what the keyboard sends while a key stays down. It must
    // not count as a new press.
    type(keys, WindowEventKind::KeyDown, 'W');
    EXPECT_FALSE(keys.physical.pressed['W']);
    EXPECT_TRUE(keys.physical.held['W']);
    type(keys, WindowEventKind::KeyUp, 'W');
    EXPECT_FALSE(keys.physical.held['W']);
}

TEST(Keys, ATapWithinOneSlowFrameCounts) {
    KeyState keys;
    type(keys, WindowEventKind::KeyDown, 'W');
    type(keys, WindowEventKind::KeyUp, 'W');
    // The key is already up again, yet the frame sees it held because it was pressed. Once pressed
    // is cleared, nothing remains.
    EXPECT_TRUE(keysOfFrame(keys).held['W']);
    keys.physical.pressed.reset();
    EXPECT_TRUE(keysOfFrame(keys).held.none());
}

TEST(Keys, MotionSteersOnlyWhileCapturedAndFocusLossForgetsEverything) {
    KeyState keys;
    const WindowEvent move{WindowEventKind::MouseMove, 0, 5, -3};
    type(keys, WindowEventKind::FocusGained);
    // Focus alone does not capture the mouse, so this movement is dropped; after RightDown it
    // counts.
    handleWindowEvent(keys, move, true);
    EXPECT_EQ(keys.mouseDxSum, 0);
    type(keys, WindowEventKind::RightDown);
    handleWindowEvent(keys, move, true);
    handleWindowEvent(keys, move, true);
    // Two movements of 5 and -3 add up to 10 and -6.
    EXPECT_EQ(keys.mouseDxSum, 10);
    EXPECT_EQ(keys.mouseDySum, -6);
    EXPECT_TRUE(keys.physical.held[Key::RightButton]);

    type(keys, WindowEventKind::KeyDown, 'W');
    type(keys, WindowEventKind::CloseRequested);
    type(keys, WindowEventKind::FocusLost);
    EXPECT_TRUE((keys.physical.held | keys.physical.pressed).none());
    EXPECT_FALSE(keys.mouseCaptured || keys.windowFocus);
    EXPECT_EQ(keys.mouseDxSum, 0);
    // Losing the focus clears keys and mouse but must not swallow the wish to close.
    EXPECT_TRUE(keys.quitRequested);
}

TEST(Keys, TypingHidesTheCursorUntilTheMouseMoves) {
    KeyState keys;
    type(keys, WindowEventKind::FocusGained);
    type(keys, WindowEventKind::KeyDown, Key::Esc);
    EXPECT_FALSE(keys.cursorHiddenByTyping);
    type(keys, WindowEventKind::KeyDown, 'W');
    EXPECT_TRUE(keys.cursorHiddenByTyping);
    type(keys, WindowEventKind::MouseMove);
    EXPECT_FALSE(keys.cursorHiddenByTyping);
}

TEST(Control, OnFootAndAtTheHelm) {
    JourneyState foot, helm;
    helm.aboard = true;
    const auto control = [](const JourneyState& journey, std::initializer_list<int> held) {
        // Half a second passes, E is newly pressed and the mouse has moved by 10 and 100. The look
        // changes by 0.002 for each step of the mouse: 0.02 in yaw and -0.2 in pitch.
        return buildControlInput(journey, 0.5, flags(held), flags({'E'}), 10, 100);
    };
    // W and S cancel each other, but Space wins over Ctrl in the next check.
    EXPECT_EQ(control(foot, {'W', 'S'}).thrustAxis, 0);
    EXPECT_EQ(control(foot, {Key::Space, Key::Ctrl}).liftAxis, 1);
    EXPECT_EQ(control(foot, {Key::Ctrl}).liftAxis, -1);
    // On foot D steps sideways and Z does nothing; at the helm Z moves sideways and D turns.
    EXPECT_EQ(control(foot, {'D', 'Z'}).strafeAxis, 1);
    EXPECT_EQ(control(helm, {'D', 'Z'}).strafeAxis, -1);
    EXPECT_EQ(control(foot, {'D', Key::Right}).turnAxis, 1);
    // At the helm the letter and the arrow add up.
    EXPECT_EQ(control(helm, {'D', Key::Right}).turnAxis, 2);
    EXPECT_DOUBLE_EQ(control(foot, {}).lookYaw, 0.02);
    EXPECT_DOUBLE_EQ(control(foot, {Key::Up}).lookPitch, 0.5 - 0.2);
    EXPECT_TRUE(control(foot, {}).pressedE);

    // With Q at the helm the arrow and the mouse turn the seat instead: 0.774 from half a second
    // of the arrow and 0.02 from the mouse, 0.794 in all. D goes on turning the ship.
    const ControlInput panning = control(helm, {'Q', 'D', Key::Right});
    EXPECT_EQ(panning.turnAxis, 1);
    EXPECT_EQ(panning.lookYaw, 0);
    EXPECT_DOUBLE_EQ(panning.seatTurn, 0.5 * 1.548 + 0.02);
    EXPECT_EQ(control(foot, {'Q'}).seatTurn, 0);

    EXPECT_FALSE(control(foot, {'C', 'L'}).heldC);
    EXPECT_FALSE(control(foot, {'C', 'L'}).heldL);
    EXPECT_TRUE(control(helm, {'C'}).heldC);
    foot.place = WalkZone::lookout;
    EXPECT_TRUE(control(foot, {'C'}).heldC);
}

TEST(Loop, AFrameIsNeitherEndlessNorNothing) {
    // The time of a frame is kept between 0.0001 and 0.335 seconds. With the first argument true
    // it is 1/60 whatever was measured.
    EXPECT_EQ(frameSeconds(false, 0.1), 0.1);
    EXPECT_EQ(frameSeconds(false, 2), 0.335);
    EXPECT_EQ(frameSeconds(false, 0.00001), 0.0001);
    EXPECT_EQ(frameSeconds(false, 0.02), 0.02);
    EXPECT_EQ(frameSeconds(true, 0.2), 1.0 / 60);
}

class Scripts : public testing::Test {
  protected:
    Scripts() { script.path = path; }
    ~Scripts() override { std::filesystem::remove(path); }
    void write(const std::string& text) const { std::ofstream(path) << text; }
    // One poll in a new frame.
    const KeySet& poll(double time) {
        // Pressed keys last one frame, so each poll starts without them; held is left to the
        // script.
        keys.pressed.reset();
        pollPilotScript(script, time, keys);
        return keys;
    }

    const std::string path = testing::TempDir() + "kelva-script-" + std::to_string(processId()) + ".txt";
    PilotScript script;
    KeySet keys;
};

TEST_F(Scripts, PilotHoldsKeysForTheirSeconds) {
    EXPECT_TRUE(poll(1).held.none()) << "no file";
    // Read at time 2: W lasts until 4.5 and Space until 2.8. The small w is skipped with its
    // number, E with a negative time is pressed but not held, and Shift is cut from 100 to 45
    // seconds, until 47. Nothing behind # counts, nor does the second line.
    write("live W 2.5 ^ 0.8 w 5 E -3 + 100 # D 4\nS 9\n");
    EXPECT_EQ(poll(2).pressed, flags({'W', Key::Space, 'E', Key::Shift}));
    EXPECT_EQ(keys.held, flags({'W', Key::Space, Key::Shift}));
    EXPECT_TRUE(poll(2.1).pressed.none()) << "a line is applied once";
    EXPECT_EQ(poll(4.4).held, flags({'W', Key::Shift}));
    EXPECT_EQ(poll(46.9).held, flags({Key::Shift}));
    EXPECT_TRUE(poll(47.1).held.none()) << "45 seconds at most";
    write("Live D 9\n");
    EXPECT_TRUE(poll(48).held.none());
    // Zero seconds still make a press.
    write("live * 0 ! 0\n");
    EXPECT_EQ(poll(49).pressed, flags({Key::F10, ScriptedQuit}));
}

TEST_F(Scripts, PilotWaitsForAHalfWrittenLine) {
    // Without a line end this could be the beginning of a longer number, so it is not applied
    // until a second poll finds the same text. Had the 2 been taken, W would be up again long
    // before time 27.
    write("live W 2");
    EXPECT_TRUE(poll(1).held.none());
    write("live W 25");
    EXPECT_TRUE(poll(2).held.none());
    EXPECT_TRUE(poll(3).held['W']) << "the same text twice";
    EXPECT_TRUE(poll(27).held['W']);
}

TEST_F(Scripts, PilotIsNotHeldByAPipe) {
    // Opening a pipe that nobody writes to normally blocks, and that would stop the whole frame
    // loop.
    ASSERT_EQ(mkfifo(path.c_str(), 0600), 0);
    EXPECT_TRUE(poll(1).held.none());
}

TEST_F(Scripts, RouteHoldsEachEntryForItsFrames) {
    // Frames 1 and 2 hold W and Shift, frame 3 holds nothing and 900 frames lift: 903 in all. Line
    // ends and double spaces separate entries alike, and 900 is the longest entry permitted.
    write("trail 2 W+\nrest 1 -  lift 900 ^");
    TimedKeyReader route(path);
    const auto next = [&] {
        keys.pressed.reset();
        return feedTimedTestKeys(route, keys);
    };
    ASSERT_TRUE(next());
    EXPECT_EQ(keys.held, flags({'W', Key::Shift}));
    EXPECT_EQ(keys.pressed, keys.held);
    ASSERT_TRUE(next());
    EXPECT_EQ(keys.held, flags({'W', Key::Shift}));
    EXPECT_TRUE(keys.pressed.none());
    ASSERT_TRUE(next());
    EXPECT_EQ(route.label, "rest");
    EXPECT_TRUE(keys.held.none());
    for (int frame = 0; frame < 900; ++frame) ASSERT_TRUE(next());
    EXPECT_FALSE(next());
    EXPECT_EQ(countRouteFrames(path), 903);
}

TEST_F(Scripts, RouteRefusesBadEntries) {
    const std::pair<const char*, const char*> cases[] = {
        {"a 0 W", "Invalid key duration"}, {"a 901 W", "Invalid key duration"},
        {"a 5", "Invalid key duration"},   {"a W 5", "Invalid key duration"},
        {"a 5 w", "Unknown test key"},     {"a 5 P", "Unknown test key"},
    };
    for (const auto& [text, message] : cases) {
        write(text);
        TimedKeyReader route(path);
        try {
            feedTimedTestKeys(route, keys);
            // Reached only when the entry was accepted.
            ADD_FAILURE() << text;
        } catch (const std::exception& error) {
            EXPECT_STREQ(error.what(), message) << text;
        }
    }
}

}  // namespace
