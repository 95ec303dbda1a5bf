// The sound of a run: the journey's voices, mixed block by block into the output device.
#pragma once

#include <array>
#include <cstdint>
#include <fstream>

#include "audio/voice_bank.h"
#include "journey/journey_state.h"
#include "platform/sound.h"

// The sound of a film: a mix and a clock of its own, so that it meets the pictures.
struct Soundtrack {
    VoiceBank bank;            // starts as a copy of the live one
    std::ofstream file;        // bare 16-bit stereo
    std::uint64_t frames = 0;  // written
    std::uint32_t peak = 0;    // the largest sample
    double start = -1;         // seconds, by the caller's clock
};

struct SoundEngine {
    SoundOutput output;
    VoiceBank live;
    std::uint64_t framesWritten = 0;
    std::uint32_t emptyQueueCount = 0;  // pictures that found nothing left to play
    std::uint32_t errorCount = 0;
    int retainedBlocks = -1;  // still queued at this picture's refill; -1 without a refill

    Soundtrack soundtrack;

    double lastFeed = 0;                        // steady clock
    std::array<double, 8> pictureSeconds = {};  // between the last calls, the latest first
};

void openAudioOutput(SoundEngine& engine);  // without a device the run stays silent

// Once a picture: the voices follow the journey and the queue is filled up again.
void feedAudioOutput(SoundEngine& engine, const JourneyState& journey, bool ready, bool focused, double now);

// So many blocks last until the next picture: more than usual where pictures are slow.
int blocksToQueue(const std::array<double, 8>& pictureSeconds);

// Brings the film's sound up to `clock`, in seconds. Throws a sentence when it cannot be written, or when
// the clock has left it behind by more than the longest gap.
void writeLocalSoundtrack(SoundEngine& engine, const JourneyState& journey, double clock, bool focused,
                          double longestGap = 3);

void closeSoundEngine(SoundEngine& engine);  // with its summary line
