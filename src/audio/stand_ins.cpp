// Stand-ins until the real functions land; whoever writes one deletes its line here.
#include <algorithm>

#include "audio/sound_engine.h"

void updateSoundScene(VoiceBank&, const JourneyState&) {}
void synthesizeAudioBlock(VoiceBank&, std::int16_t* samples, int frames, bool) {
    std::fill_n(samples, 2 * frames, std::int16_t{0});
}
