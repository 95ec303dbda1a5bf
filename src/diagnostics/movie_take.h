// Movie takes: the presented pictures as JPEG files, 30 a second, with their times and the sound.
//
// The card copies a picture while the game goes on; when the copy has arrived, a thread encodes and writes
// it. A film that cannot be written ends, the journey never does.
#pragma once

#include <array>
#include <memory>
#include <string>

#include "audio/sound_engine.h"
#include "diagnostics/movie_writer.h"
#include "platform/gpu.h"

struct ResourceGuard;  // diagnostics/guard/

// When a picture is due: 30 moments a second. Those that have passed are left out, not made up for.
struct PictureGrid {
    double next = 0;  // seconds since the film began
    bool isDue(double elapsed) const { return next <= elapsed + 0.004; }
    void pass(double elapsed) {
        while (isDue(elapsed)) next += 1.0 / 30;
    }
};

struct MovieTake {
    static constexpr int Slots = 4;

    bool begunOnce = false;  // a run records one take at most
    bool recording = false;
    std::string folder;  // once it has been made

    struct Slot {
        GpuCopy copy;
        double time = 0;  // steady clock
        std::uint32_t frame = 0;
    };
    std::array<Slot, Slots> slots;  // a ring
    int first = 0;                  // the oldest picture that is not written yet
    int pending = 0;                // pictures from there on ...
    int handed = 0;                 // ... of which the writer has so many
    int written = 0;                // before `first`
    int skipped = 0, busy = 0, highWater = 0;
    double start = -1;  // steady clock: the first picture
    PictureGrid grid;

    std::unique_ptr<MovieWriter> writer;
    Gpu* gpu = nullptr;
    SoundEngine* sound = nullptr;
    const ResourceGuard* guard = nullptr;
};

// False when the folder or a file cannot be made, or when the picture isn't 1920 x 1080.
bool beginMovieTake(MovieTake& take, Gpu& gpu, SoundEngine& sound, const ResourceGuard& guard,
                    const GpuTexture& picture, const std::string& baseName);

// Once for each drawn frame. False when the film had to end because it cannot be written.
bool captureTakeFrame(MovieTake& take, const GpuTexture& picture, const JourneyState& journey,
                      std::uint32_t frame, bool focused, double now);

bool endMovieTake(MovieTake& take, double now, const char* reason);  // false when not all could be written
void closeMovieTake(MovieTake& take);                                // reports a take that was not ended
