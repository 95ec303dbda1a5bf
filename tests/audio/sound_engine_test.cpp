#include "audio/sound_engine.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <stdexcept>

namespace {

TEST(SoundEngine, TheQueueLastsUntilTheNextPicture) {
    struct Case {
        const char* name;
        std::array<double, 8> seconds;
        int blocks;
    };
    for (const Case& c : {Case{"60 a second", {0.017, 0.016, 0.017, 0.017, 0.016, 0.017, 0.016, 0.017}, 5},
                          {"up to 90 ms", {0.09, 0.09, 0.09, 0.09, 0.09, 0.09, 0.09, 0.09}, 5},
                          {"one hitch", {0.017, 0.5, 0.017, 0.017, 0.016, 0.017, 0.016, 0.017}, 5},
                          {"a processor draws", {0.5, 0.55, 0.6, 0.52, 0.5, 0.5, 0.5, 0.5}, 29},
                          {"hardly moving", {3, 3, 3, 3, 3, 3, 3, 3}, 64}})
        EXPECT_EQ(blocksToQueue(c.seconds), c.blocks) << c.name;
}

// The world's thread-local tables are large: a device whose thread has a small stack would not open.
TEST(SoundEngine, PlaysBesideTheWorld) {
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    SoundEngine engine;
    JourneyState journey;
    resetJourneyAtStart(journey);
    openAudioOutput(engine);
    ASSERT_TRUE(engine.output.isOpen());
    feedAudioOutput(engine, journey, true, true, 1);
    EXPECT_EQ(engine.framesWritten, 5120u);
    EXPECT_EQ(engine.emptyQueueCount, 0u);
    EXPECT_EQ(engine.errorCount, 0u);
    EXPECT_GT(engine.live.loudness, 0);

    engine.output.close();  // there is only one device
    SoundEngine muted;
    journey.mute = true;
    openAudioOutput(muted);
    feedAudioOutput(muted, journey, true, true, 1);
    EXPECT_EQ(muted.framesWritten, 5120u);
    EXPECT_EQ(muted.live.loudness, 0);
}

TEST(SoundEngine, TheFirstSoundLastsUntilTheNextPicture) {
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    SoundEngine engine;
    JourneyState journey;
    resetJourneyAtStart(journey);
    openAudioOutput(engine);
    for (const double now : {1.0, 1.01, 1.02, 1.03}) feedAudioOutput(engine, journey, false, true, now);
    feedAudioOutput(engine, journey, true, true, 1.53);  // loaded, and drawn by the processor
    EXPECT_GE(engine.framesWritten, 0.5 * SoundRate);
}

TEST(SoundEngine, ASoundtrackKeepsTheCallersTime) {
    const std::string path = testing::TempDir() + "soundtrack.pcm";
    SoundEngine engine;
    JourneyState journey;
    resetJourneyAtStart(journey);
    EXPECT_THROW(writeLocalSoundtrack(engine, journey, 7, true), std::runtime_error);
    engine.soundtrack.file.open(path, std::ios::binary);
    writeLocalSoundtrack(engine, journey, 7, true);
    writeLocalSoundtrack(engine, journey, 9.9, true);
    EXPECT_EQ(engine.soundtrack.frames, 127890u);
    writeLocalSoundtrack(engine, journey, 9.9, true);
    EXPECT_EQ(engine.soundtrack.frames, 127890u);
    engine.soundtrack.file.flush();
    EXPECT_EQ(std::ifstream(path, std::ios::ate | std::ios::binary).tellg(), 4 * 127890);
    EXPECT_THROW(writeLocalSoundtrack(engine, journey, 13, true), std::runtime_error);
    std::remove(path.c_str());
}

}  // namespace
