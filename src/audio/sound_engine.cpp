#include "audio/sound_engine.h"

void openAudioOutput(SoundEngine& engine) { engine.output.open(); }

void feedAudioOutput(SoundEngine& engine, const JourneyState& journey, bool ready, bool focused) {
    engine.retainedBlocks = -1;
    if (!ready && engine.framesWritten == 0) return;
    updateSoundScene(engine.live, journey);
    if (!engine.output.isOpen()) return;

    const int retained = engine.output.queuedBlocks();
    for (int block = retained; block < SoundBlockCount; ++block) {
        std::int16_t samples[2 * SoundBlockFrames];
        synthesizeAudioBlock(engine.live, samples, SoundBlockFrames, focused && !journey.mute);
        if (!engine.output.queueBlock(samples)) {
            ++engine.errorCount;
            engine.output.close();  // the run goes on without sound
            return;
        }
        engine.framesWritten += SoundBlockFrames;
    }
    engine.retainedBlocks = retained;
    if (focused && retained == 0 && engine.framesWritten > SoundBlockCount * SoundBlockFrames)
        ++engine.emptyQueueCount;
}

void closeSoundEngine(SoundEngine& engine) { engine.output.close(); }
