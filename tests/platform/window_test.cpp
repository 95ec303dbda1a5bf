/*
 * Drives a real window on a virtual X screen: xdotool, run through the shell, sends the input, and
 * the cases poll the window's events until the wanted one comes or ten seconds pass. Screen,
 * window and event list are static and outlive a case, so a changed layout, a captured mouse or a
 * key still held would reach the next one and has to be undone before the case ends.
 */
#include "platform/window.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <functional>
#include <optional>
#include <vector>

#include "../support/virtual_screen.h"
#include "platform/system.h"

namespace {

// One screen and one window for all cases, as in the game.
class WindowTest : public testing::Test {
  protected:
    // gtest calls this before every case, but a window that already exists ends it at once, so the
    // focus is handed out a single time.
    void SetUp() override {
        if (window) return;
        screen.emplace("1920x1080x24");
        ASSERT_TRUE(screen->ready()) << "Xvfb does not start";
        window.emplace("Kelva    /    Tirun", 1920, 1080);
        ASSERT_TRUE(window->fillScreen());
        // No window manager here: the test hands out the focus itself.
        press("search --sync --onlyvisible --name Kelva windowfocus --sync");
        ASSERT_TRUE(
            waitFor([](const WindowEvent& event) { return event.kind == WindowEventKind::FocusGained; }));
    }
    // The window goes first because it lives on the screen's display.
    static void TearDownTestSuite() {
        window.reset();
        screen.reset();
    }

    static void press(const std::string& what) { ASSERT_EQ(std::system(("xdotool " + what).c_str()), 0); }

    // Events are taken in order and are gone once read, also those that did not match. What
    // follows the match stays queued for the next wait, so waits must stand in the order of the
    // events.
    static bool waitFor(const std::function<bool(const WindowEvent&)>& wanted) {
        const double end = nowSeconds() + 10;
        WindowEvent event;
        while (nowSeconds() < end) {
            while (window->nextEvent(event)) {
                seen.push_back(event);
                if (wanted(event)) return true;
            }
            pauseSeconds(0.002);
        }
        return false;
    }

    static bool waitForKey(WindowEventKind kind, int key) {
        return waitFor([=](const WindowEvent& event) { return event.kind == kind && event.key == key; });
    }

    static inline std::optional<VirtualScreen> screen;
    static inline std::optional<Window> window;
    static inline std::vector<WindowEvent> seen;
};

TEST_F(WindowTest, FillsThePrimaryScreen) {
    const Screen primary = primaryScreen();
    EXPECT_TRUE(primary.found);
    EXPECT_EQ(primary.width, 1920);
    EXPECT_EQ(primary.height, 1080);
    EXPECT_EQ(window->width(), 1920);
    EXPECT_EQ(window->height(), 1080);
    EXPECT_TRUE(window->isVisible());
    EXPECT_TRUE(window->hasFocus());
}

TEST_F(WindowTest, KeysHaveTheGamesCodes) {
    // Letters are known by their capital, and a modifier has one code without a side: Shift_R is
    // expected as plain Key::Shift.
    const struct {
        const char* name;
        int key;
    } cases[] = {
        {"w", 'W'},          {"Shift_R", Key::Shift}, {"Control_L", Key::Ctrl}, {"space", Key::Space},
        {"Left", Key::Left}, {"F10", Key::F10},       {"Return", Key::Enter},   {"Escape", Key::Esc}};
    for (const auto& [name, key] : cases) {
        press(std::string("key ") + name);
        EXPECT_TRUE(waitForKey(WindowEventKind::KeyDown, key)) << name;
        EXPECT_TRUE(waitForKey(WindowEventKind::KeyUp, key)) << name;
    }
}

TEST_F(WindowTest, LettersGoByTheirPlace) {
    EXPECT_EQ(printedOn('W'), 'W');
    ASSERT_EQ(std::system("setxkbmap fr"), 0);
    // xdotool looks for the key that prints z. On a French layout that is where a US keyboard has
    // W, and the place decides.
    press("key z");
    EXPECT_TRUE(waitForKey(WindowEventKind::KeyDown, 'W'));
    EXPECT_EQ(printedOn('W'), 'Z');
    EXPECT_EQ(printedOn('M'), ',');
    ASSERT_EQ(std::system("setxkbmap us"), 0);
}

TEST_F(WindowTest, BothShiftKeysMustRise) {
    // The stroke of Q is a marker: once its KeyUp is read, whatever the Shift keys caused before
    // it is in seen as well.
    press("keydown Shift_L keydown Shift_R keyup Shift_L key q");
    seen.clear();
    ASSERT_TRUE(waitForKey(WindowEventKind::KeyUp, 'Q'));
    for (const WindowEvent& event : seen) {
        EXPECT_FALSE(event.kind == WindowEventKind::KeyUp && event.key == Key::Shift);
    }
    press("keyup Shift_R");
    EXPECT_TRUE(waitForKey(WindowEventKind::KeyUp, Key::Shift));
}

TEST_F(WindowTest, ACapturedMouseHasNoEdge) {
    press("mousemove 960 540 click 3");
    EXPECT_TRUE(waitFor([](const WindowEvent& event) { return event.kind == WindowEventKind::RightDown; }));
    EXPECT_TRUE(waitFor([](const WindowEvent& event) { return event.kind == WindowEventKind::RightUp; }));
    window->captureMouse(true);
    double moved = 0;
    // From x = 960 only 959 pixels remain to the right. Four moves of 700 make 2800, so a sum of
    // 2700 shows that motion counts on beyond the edge.
    for (int i = 0; i < 4; ++i) press("mousemove_relative 700 0");
    EXPECT_TRUE(waitFor([&](const WindowEvent& event) {
        if (event.kind == WindowEventKind::MouseMove) moved += event.moveX;
        return moved >= 2700;
    })) << moved;
    window->captureMouse(false);
}

TEST_F(WindowTest, ASignalClosesTheWindow) {
    // The handler must be in place before the signal is raised, or SIGTERM would end the test
    // process.
    catchEndSignals();
    raise(SIGTERM);
    EXPECT_TRUE(
        waitFor([](const WindowEvent& event) { return event.kind == WindowEventKind::CloseRequested; }));
}

}  // namespace
