/*
 * Runs the sound engine on SDL's dummy and disk audio drivers, so no sound card is needed. The
 * driver is chosen through the environment before openAudioOutput; from then on feedAudioOutput
 * hands over the journey while a player thread writes the sound. That thread keeps its own pace,
 * so the tests poll its counters with comesTrue instead of expecting them at once. The last test
 * calls writeLocalSoundtrack, where the caller's clock decides how much sound is written.
 */
#include "audio/sound_engine.h"

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <algorithm>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <stdexcept>

#include "platform/system.h"

namespace {

bool comesTrue(const std::function<bool()>& condition) {
    const double end = nowSeconds() + 10;
    while (!condition() && nowSeconds() < end) pauseSeconds(0.005);
    // Asked once more after the wait, so the condition must bear being called again after it has
    // held.
    return condition();
}

// The world's thread-local tables are large: a device whose thread has a small stack would not open.
TEST(SoundEngine, PlaysOnWhileAPictureTakesLong) {
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    SoundEngine engine;
    JourneyState journey;
    resetJourneyAtStart(journey);
    openAudioOutput(engine);
    ASSERT_TRUE(engine.output.isOpen());
    feedAudioOutput(engine, journey, false, true);  // the world is still loading
    EXPECT_FALSE(engine.player.joinable());
    feedAudioOutput(engine, journey, true, true);
    // Nothing feeds the engine during this wait: one feed has to last for more than half a second
    // of sound.
    EXPECT_TRUE(comesTrue([&] { return engine.framesWritten > SoundRate / 2; }));
    closeSoundEngine(engine);
    EXPECT_EQ(engine.errorCount, 0u);
    EXPECT_GT(engine.live.loudness, 0);

    SoundEngine muted;
    journey.mute = true;
    openAudioOutput(muted);
    EXPECT_TRUE(comesTrue([&] {
        feedAudioOutput(muted, journey, true, true);
        return muted.framesWritten > SoundRate / 10;
    }));
    closeSoundEngine(muted);
    EXPECT_EQ(muted.live.loudness, 0);
}

TEST(SoundEngine, ALostDeviceEndsTheSoundAlone) {
    // A device that writes into a file, which may not grow.
    setenv("SDL_AUDIODRIVER", "disk", 1);
    setenv("SDL_DISKAUDIOFILE", (testing::TempDir() + "device.pcm").c_str(), 1);
    // A write past the size limit raises SIGXFSZ, which would end the process. Ignored, it leaves
    // the write to fail with an error.
    signal(SIGXFSZ, SIG_IGN);
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    // Only the soft limit drops to 0; the hard one stays, so the old limit can be set again below.
    const rlimit full{0, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    SoundEngine engine;
    JourneyState journey;
    resetJourneyAtStart(journey);
    openAudioOutput(engine);
    ASSERT_TRUE(engine.output.isOpen());
    feedAudioOutput(engine, journey, true, true);
    EXPECT_TRUE(comesTrue([&] { return engine.errorCount > 0; }));
    setrlimit(RLIMIT_FSIZE, &before);
    feedAudioOutput(engine, journey, true, true);
    EXPECT_FALSE(engine.output.isOpen());
    EXPECT_EQ(engine.retainedBlocks, -1);
}

TEST(SoundEngine, ASoundtrackKeepsTheCallersTime) {
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    const std::string path = testing::TempDir() + "soundtrack.pcm";
    SoundEngine engine;
    JourneyState journey;
    resetJourneyAtStart(journey);
    openAudioOutput(engine);
    feedAudioOutput(engine, journey, true, true);  // it begins while the journey is heard
    EXPECT_THROW(writeLocalSoundtrack(engine, journey, 7, true), std::runtime_error);
    engine.soundtrack.file.open(path, std::ios::binary);
    writeLocalSoundtrack(engine, journey, 7, true);
    writeLocalSoundtrack(engine, journey, 9.9, true);
    // Time counts from the first call, at 7: 2.9 s at 44100 frames a second are 127890 frames. The
    // same moment again adds none.
    EXPECT_EQ(engine.soundtrack.frames, 127890u);
    writeLocalSoundtrack(engine, journey, 9.9, true);
    EXPECT_EQ(engine.soundtrack.frames, 127890u);
    engine.soundtrack.file.flush();
    EXPECT_EQ(std::ifstream(path, std::ios::ate | std::ios::binary).tellg(), 4 * 127890);
    EXPECT_THROW(writeLocalSoundtrack(engine, journey, 40, true), std::runtime_error);
    std::remove(path.c_str());
}

}  // namespace
