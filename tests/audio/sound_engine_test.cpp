#include "audio/sound_engine.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdio>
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
