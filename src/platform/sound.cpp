#include "platform/sound.h"

#include <SDL.h>

namespace {
constexpr std::uint32_t BlockBytes = SoundBlockFrames * 4;
}

bool SoundOutput::open() {
    if (device_ != 0) return true;
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return false;
    SDL_AudioSpec wanted = {};
    wanted.freq = SoundRate;
    wanted.format = AUDIO_S16SYS;
    wanted.channels = 2;
    wanted.samples = SoundBlockFrames;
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
    SDL_ClearQueuedAudio(device_);
    SDL_CloseAudioDevice(device_);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    device_ = 0;
}

int SoundOutput::queuedBlocks() const {
    if (device_ == 0) return 0;
    return static_cast<int>((SDL_GetQueuedAudioSize(device_) + BlockBytes - 1) / BlockBytes);
}

bool SoundOutput::queueBlock(const std::int16_t* frames) {
    return device_ != 0 && SDL_GetAudioDeviceStatus(device_) == SDL_AUDIO_PLAYING &&
           SDL_QueueAudio(device_, frames, BlockBytes) == 0;
}
