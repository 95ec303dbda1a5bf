// The sound of a run: the journey's voices, mixed block by block into the output device.
#pragma once

#include <atomic>
#include <cstdint>
#include <fstream>
#include <mutex>
#include <thread>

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
    std::mutex lock;       // guards the next two
    VoiceBank live;        // the pictures set its voices, the player makes them sound
    bool audible = false;  // else the mix fades to silence

    // Counted by the player
    std::atomic<std::uint64_t> framesWritten = 0;
    std::atomic<std::uint32_t> emptyQueueCount = 0;  // times that nothing was left to play
    std::atomic<std::uint32_t> errorCount = 0;

    int retainedBlocks = -1;  // queued at this picture; -1 while nothing plays
    Soundtrack soundtrack;

    std::jthread player;  // keeps the queue full; the last member, so that it ends before what it uses
};

void openAudioOutput(SoundEngine& engine);  // without a device the run stays silent

// Once a picture: the voices follow the journey. From the first that is ready on, they are played.
void feedAudioOutput(SoundEngine& engine, const JourneyState& journey, bool ready, bool focused);

// Brings the film's sound up to `clock`, in seconds. Throws a sentence when it cannot be written, or when
// the clock has left it behind by more than half a minute.
void writeLocalSoundtrack(SoundEngine& engine, const JourneyState& journey, double clock, bool focused);

void closeSoundEngine(SoundEngine& engine);  // with its summary line
