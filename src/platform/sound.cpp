#include "platform/sound.h"

#include <SDL.h>

#include <algorithm>

namespace {
constexpr std::size_t BlockSamples = SoundBlockFrames * 2;
}

bool SoundOutput::open() {
    if (device_ != 0) return true;
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return false;
    SDL_AudioSpec wanted = {};
    wanted.freq = SoundRate;
    wanted.format = AUDIO_S16SYS;
    wanted.channels = 2;
    wanted.samples = SoundBlockFrames;
    // SDL's own queue plays from a thread whose stack is too small for this program's thread-local tables.
    wanted.callback = [](void* output, std::uint8_t* bytes, int length) {
        static_cast<SoundOutput*>(output)->play(reinterpret_cast<std::int16_t*>(bytes),
                                                static_cast<std::size_t>(length) / sizeof(std::int16_t));
    };
    wanted.userdata = this;
    ring_.resize(BlockSamples * SoundBlockCount);
    // Asked first, because the sound libraries complain on the terminal when they open a device in vain.
    if (SDL_GetNumAudioDevices(0) != 0) device_ = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (device_ == 0) {
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        return false;
    }
    SDL_PauseAudioDevice(device_, 0);
    return true;
}

void SoundOutput::close() {
    if (device_ == 0) return;
    SDL_CloseAudioDevice(device_);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    device_ = 0;
    queued_ = played_ = 0;
}

// Some releases of SDL ask for less than a block.
void SoundOutput::play(std::int16_t* samples, std::size_t count) {
    const std::uint64_t first = played_, there = std::min<std::uint64_t>(queued_ - first, count);
    for (std::uint64_t i = 0; i < there; ++i) samples[i] = ring_[(first + i) % ring_.size()];
    std::fill(samples + there, samples + count, std::int16_t{0});
    played_ = first + there;
}

int SoundOutput::queuedBlocks() const {
    return static_cast<int>((queued_ - played_ + BlockSamples - 1) / BlockSamples);
}

bool SoundOutput::queueBlock(const std::int16_t* frames) {
    if (device_ == 0 || SDL_GetAudioDeviceStatus(device_) != SDL_AUDIO_PLAYING) return false;
    if (queuedBlocks() == SoundBlockCount) return false;
    std::copy_n(frames, BlockSamples, &ring_[queued_ % ring_.size()]);
    queued_ += BlockSamples;
    return true;
}
