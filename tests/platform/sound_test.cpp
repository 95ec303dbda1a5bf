/*
 * Plays silence through SDL's dummy driver, then asks for a driver that does not exist. The driver
 * is chosen through the environment, which must be set before open.
 */
#include "platform/sound.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <vector>

#include "platform/system.h"

namespace {

TEST(Sound, BlocksAreQueuedAndPlayed) {
    setenv("SDL_AUDIODRIVER", "dummy", 1);  // plays into nothing, in real time
    SoundOutput output;
    ASSERT_TRUE(output.open());
    const std::vector<std::int16_t> silence(SoundBlockFrames * 2);
    for (int i = 0; i < SoundBlockCount; ++i) ASSERT_TRUE(output.queueBlock(silence.data()));
    // Playing may start while blocks are still being queued, so two may be gone already.
    EXPECT_GE(output.queuedBlocks(), SoundBlockCount - 2);
    // The deadline ends the wait if the queue never empties.
    const double end = nowSeconds() + 10;
    while (output.queuedBlocks() > 0 && nowSeconds() < end) pauseSeconds(0.005);
    EXPECT_EQ(output.queuedBlocks(), 0);
    output.close();
    EXPECT_FALSE(output.queueBlock(silence.data()));
}

TEST(Sound, NoDeviceIsNoFailure) {
    setenv("SDL_AUDIODRIVER", "no-such-driver", 1);
    SoundOutput output;
    EXPECT_FALSE(output.open());
    EXPECT_FALSE(output.isOpen());
    EXPECT_EQ(output.queuedBlocks(), 0);
}

}  // namespace
