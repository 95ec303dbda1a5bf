/*
 * Checks how the picture's size and the pace of frames are chosen. decideModeEvent gets a state
 * and one moment's input and answers with a reason number and, if the size changes, a new width;
 * the tests feed that width back as the caller would. updateCadenceTier takes one temperature at a
 * time and keeps its waits in its own state, and presentIntervalForRate turns the tier into an
 * interval for the screen. One test drives a real window and renderer on a virtual screen.
 */
#include "render/display_modes.h"

#include <gtest/gtest.h>

#include <cstdlib>

#include "../support/virtual_screen.h"
#include "diagnostics/guard/resource_guard.h"
#include "platform/window.h"
#include "render/renderer.h"
#include "render/scene.h"

namespace {

// A quiet frame in Balanced on a 4K screen.
ModeInput quiet(double now = 100) {
    return {.now = now,
            .focused = true,
            .started = true,
            .thermalHeadroom = true,
            .screenWidth = 3840,
            .screenHeight = 2160};
}

// Presses one key; the answer's width becomes the preset's.
struct Player {
    ModeControllerState state;
    ModeInput input = quiet();

    // The key is down for a single decision and released again, so no later call sees it. A width
    // of 0 means that the size stays.
    int press(bool ModeInput::*key) {
        input.*key = true;
        const ModeRequest answer = decideModeEvent(state, input);
        input.*key = false;
        if (answer.width != 0) input.width = answer.width;
        return answer.reason;
    }
    // Lets time pass with no key down, which is how deadlines and slow frames get their turn.
    int pass(double seconds) {
        input.now += seconds;
        const ModeRequest answer = decideModeEvent(state, input);
        if (answer.width != 0) input.width = answer.width;
        return answer.reason;
    }
};

TEST(DisplayModes, TheWayToNativeAndBack) {
    Player player;
    EXPECT_EQ(player.press(&ModeInput::f2), 1);
    EXPECT_EQ(player.press(&ModeInput::f4), 3);  // QHD first
    EXPECT_EQ(player.press(&ModeInput::f3), 4);  // not stable yet
    player.state.stableFrames = 110;
    EXPECT_EQ(player.press(&ModeInput::f3), 2);
    EXPECT_EQ(player.input.width, 2560);
    // The same 4 as before F3 was allowed: the change to 2560 used up the stable frames, and they
    // have to be gathered anew at each size.
    EXPECT_EQ(player.press(&ModeInput::f4), 4);
    player.state.stableFrames = 110;
    player.input.nativeFits = false;
    EXPECT_EQ(player.press(&ModeInput::f4), 12);
    EXPECT_EQ(player.input.width, 2560);
    player.input.nativeFits = true;
    EXPECT_EQ(player.press(&ModeInput::f4), 11);
    EXPECT_EQ(player.input.width, 3840);
    // The trial began at 100 and lasts 12 s unless Enter confirms it.
    EXPECT_EQ(player.state.trialDeadline, 112);

    player.state.nativeFrames = 30;
    player.input.now += 0.5;
    EXPECT_EQ(player.press(&ModeInput::enter), 0);  // too early
    player.input.now += 1.5;
    EXPECT_EQ(player.press(&ModeInput::enter), 10);
    // At 162 the old deadline of 112 is long past, so this shows that Enter ended the trial and
    // not just its prompt.
    EXPECT_EQ(player.pass(60), 0);  // kept
    EXPECT_EQ(player.press(&ModeInput::f2), 1);
    EXPECT_EQ(player.input.width, 1920);
}

TEST(DisplayModes, ATrialEndsByItself) {
    Player player;
    player.state.nativeOn = true;
    player.state.trialDeadline = 105;
    player.input.width = 3840;
    EXPECT_EQ(player.pass(4.9), 0);
    Player unfocused = player;
    unfocused.input.focused = false;
    // At 105.1 the deadline has passed as well, yet the answer is 7 and not 6: the lost focus is
    // looked at first.
    EXPECT_EQ(unfocused.pass(0.2), 7);
    EXPECT_EQ(player.pass(0.2), 6);
    EXPECT_FALSE(player.state.nativeOn);
}

TEST(DisplayModes, HeatAndSlowFramesLockBalanced) {
    Player player;
    player.state.slowFrames = 3;
    EXPECT_EQ(player.pass(1), 0);  // Balanced is never left for slowness
    player.state.highOn = true;    // as after a start in High 1080p
    EXPECT_EQ(player.pass(1), 8);
    // More than enough stable frames, so that the refusals below can come only from the lock and
    // not from the wait for stability.
    player.state.stableFrames = 200;
    for (const auto key : {&ModeInput::shiftF2, &ModeInput::f3, &ModeInput::f4})
        EXPECT_EQ(player.press(key), 5);
    EXPECT_STREQ(displayStatusText(5), "Keep Balanced     Temperature or frame limits");
    EXPECT_STREQ(displayStatusText(9), "");
    EXPECT_STREQ(displayStatusText(15), "");
}

TEST(DisplayModes, LargerPicturesNeedACard) {
    Player player;
    player.input.card = false;
    for (const auto key : {&ModeInput::shiftF2, &ModeInput::f3, &ModeInput::f4})
        EXPECT_EQ(player.press(key), 14);
    EXPECT_EQ(player.press(&ModeInput::f2), 1);
}

TEST(DisplayModes, HighIsLeftWithF2) {
    Player player;
    player.state.stableFrames = 110;
    EXPECT_EQ(player.press(&ModeInput::shiftF2), 13);
    EXPECT_TRUE(player.state.highOn);
    EXPECT_EQ(player.press(&ModeInput::shiftF2), 0);
    EXPECT_EQ(player.press(&ModeInput::f2), 1);
    EXPECT_FALSE(player.state.highOn);
}

TEST(DisplayModes, NativeFirstFillsTheScreen) {
    VirtualScreen screen("1280x720x24");
    ASSERT_TRUE(screen.ready());
    Window window("Kelva", 1280, 720);
    ASSERT_TRUE(window.fillScreen());
    Renderer renderer;
    renderer.window = &window;
    renderer.gpu = std::make_unique<Gpu>(GpuOptions{.window = window.nativeHandle()});
    renderer.gpu->open(0);
    // Makes the window half as wide behind the renderer's back; the check for native has to fill
    // the screen again before it measures. --sync waits until the size has really changed.
    ASSERT_EQ(std::system("xdotool search --sync --name Kelva windowsize --sync 640 720"), 0);
    EXPECT_TRUE(checkNativeHeadroom(renderer, 1280, 720));
    EXPECT_TRUE(renderer.gpu->windowHas(1280, 720));
    EXPECT_FALSE(checkNativeHeadroom(renderer, 1920, 1080));  // as where the desktop keeps it small

    // On another workspace a window is hidden. To show it there would be to wait for the player's return.
    ResourceGuard guard;
    renderer.guard = &guard;
    renderer.scene = std::make_unique<Scene>();
    ASSERT_EQ(std::system("xdotool search --name Kelva windowunmap --sync"), 0);
    // Takes in events until the window itself reports that it is hidden. Without this the preset
    // could be applied while isVisible is still true.
    for (WindowEvent event; window.isVisible();) window.nextEvent(event);
    applyDisplayPreset(renderer, 1280, 0, false, false);
    EXPECT_FALSE(window.isVisible());
}

// Feeds one reading a second.
struct Card {
    CadenceState state;
    double time = 100;
    int tierAfter(std::uint32_t temperature, int seconds, bool dedicated = true) {
        for (int i = 0; i < seconds; ++i) updateCadenceTier(state, time += 1, temperature, 830, dedicated);
        return state.tier;
    }
};

TEST(Cadence, FollowsTheHeat) {
    Card card;
    // Heat acts with a single reading, while cooling has to last. At 600 the wait starts anew with
    // the first of those readings, so the 26th, 25 s after it, brings tier 0.
    EXPECT_EQ(card.tierAfter(710, 1), 0);
    EXPECT_EQ(card.tierAfter(720, 1), 1);
    EXPECT_EQ(card.tierAfter(750, 1), 2);
    EXPECT_EQ(card.tierAfter(660, 12), 2);
    EXPECT_EQ(card.tierAfter(660, 1), 1);  // 12 s after the first cool reading
    EXPECT_EQ(card.tierAfter(600, 25), 1);
    EXPECT_EQ(card.tierAfter(600, 1), 0);

    Card shared;
    // A card that is not dedicated starts in tier 1 even when cool, and 670 is enough to slow it,
    // where a dedicated one still ran in tier 0 at 710.
    EXPECT_EQ(shared.tierAfter(500, 1, false), 1);
    EXPECT_EQ(shared.tierAfter(500, 25, false), 0);
    EXPECT_EQ(shared.tierAfter(670, 1, false), 1);
}

TEST(Cadence, AGapInTheReadingsRestartsTheWait) {
    Card card;
    card.tierAfter(750, 1);
    card.tierAfter(660, 10);
    // The readings so far end at 111 and the next comes at 113. Had the wait gone on from 102, the
    // tier would fall at 114; it starts again at 113 and ends at 125.
    card.time += 1;
    EXPECT_EQ(card.tierAfter(660, 12), 2);
    EXPECT_EQ(card.tierAfter(660, 1), 1);
}

TEST(Cadence, IntervalsFitTheScreen) {
    // Tier 1 at 60 Hz shows every second refresh, at 144 Hz every fourth, which is 36 a second.
    // Refresh rates of 0 and 1500 are not believed and give the same as 60, and tier -1 counts as
    // 0.
    const struct {
        int tier, refresh, interval;
    } cases[] = {{0, 60, 1},  {1, 60, 2}, {2, 60, 3},   {0, 144, 1}, {1, 144, 4},
                 {2, 144, 4}, {1, 0, 2},  {2, 1500, 3}, {1, 24, 1},  {-1, 60, 1}};
    for (const auto& [tier, refresh, interval] : cases) {
        EXPECT_EQ(presentIntervalForRate({.tier = tier}, refresh), interval) << tier << " at " << refresh;
    }
}

}  // namespace
