// The sound of a run: the journey's voices, mixed block by block into the output device.
#pragma once

#include <cstdint>

#include "journey/journey_state.h"
#include "platform/sound.h"

struct VoiceBank {};  // the voices with their gains, pitches and clocks

struct SoundEngine {
    SoundOutput output;
    VoiceBank live;
    std::uint64_t framesWritten = 0;
    std::uint32_t emptyQueueCount = 0;  // frames that found nothing left to play
    std::uint32_t errorCount = 0;
    int retainedBlocks = -1;  // still queued at this frame's refill; -1 without a refill
};

void openAudioOutput(SoundEngine& engine);  // without a device the run stays silent

// Once a frame: the voices follow the journey and the queue is filled up again.
void feedAudioOutput(SoundEngine& engine, const JourneyState& journey, bool ready, bool focused);

void closeSoundEngine(SoundEngine& engine);  // with its summary line

// The voices
void updateSoundScene(VoiceBank& bank, const JourneyState& journey);
// 16-bit stereo; silence when not audible.
void synthesizeAudioBlock(VoiceBank& bank, std::int16_t* samples, int frames, bool audible);
