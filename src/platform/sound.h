// Sound output: queued blocks of 16-bit stereo at 44100 Hz. One thread may queue while others ask.
#pragma once

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <vector>

inline constexpr int SoundRate = 44100;        // frames a second; a frame is left, right
inline constexpr int SoundBlockFrames = 1024;  // 4096 bytes
inline constexpr int SoundBlockCount = 5;      // the queue: 116 ms

class SoundOutput {
  public:
    SoundOutput() = default;
    ~SoundOutput() { close(); }
    SoundOutput(const SoundOutput&) = delete;
    SoundOutput& operator=(const SoundOutput&) = delete;

    // The default device. False when there is none: the game then runs without sound.
    bool open();
    void close();  // drops what is still queued
    bool isOpen() const { return device_ != 0; }

    // Blocks that the device has not taken yet.
    int queuedBlocks() const;

    // Appends 1024 frames. False when the device has failed or gone, or the queue is full.
    bool queueBlock(const std::int16_t* frames);

  private:
    void play(std::int16_t* samples, std::size_t count);  // on the device's own thread

    std::uint32_t device_ = 0;
    std::vector<std::int16_t> ring_;
    std::atomic<std::uint64_t> queued_ = 0, played_ = 0;  // samples so far
};
