#include "audio/sound_engine.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <functional>
#include <ostream>
#include <stdexcept>

#include "audio/sound_scene.h"
#include "foundation/run_log.h"

namespace {

void notePictureTime(SoundEngine& engine, double now) {
    auto& seconds = engine.pictureSeconds;
    std::move_backward(seconds.begin(), seconds.end() - 1, seconds.end());
    seconds[0] = engine.lastFeed > 0 ? now - engine.lastFeed : 0;
    if (engine.framesWritten == 0) seconds.fill(seconds[0]);  // the short rounds of loading are no pictures
    engine.lastFeed = now;
}

void logSummary(const SoundEngine& engine) {
    const SoundCounts &live = engine.live.counts, &recorded = engine.soundtrack.bank.counts;
    runLog() << "sound frames=" << engine.framesWritten << " printed=" << engine.soundtrack.frames
             << " peak=" << engine.soundtrack.peak << " steps=" << live.steps << " taps=" << live.taps
             << " bells=" << live.bells << " calls=" << live.calls << " rests=" << live.rests
             << " gusts=" << live.gusts << " work_strokes=" << live.workStrokes << " answers=" << live.answers
             << " thunder=" << live.thunder << " shutter_changes=" << live.shutterChanges
             << " shore_phrases=" << live.shorePhrases << " wick_phrases=" << live.wickPhrases
             << " high_calls=" << live.highCalls << " traffic_signals=" << live.signals
             << " ridge_max=" << live.ridgeMax << " fractures=" << live.fractures
             << " seam_beat_hz=" << live.seamBeatHertz << " recorded_calls=" << recorded.calls
             << " recorded_rests=" << recorded.rests << " empty_queue=" << engine.emptyQueueCount
             << " errors=" << engine.errorCount << std::endl;
}

}  // namespace

void openAudioOutput(SoundEngine& engine) { engine.output.open(); }

int blocksToQueue(const std::array<double, 8>& pictureSeconds) {
    std::array<double, 8> longest = pictureSeconds;  // the second longest: one hitch is no habit
    std::nth_element(longest.begin(), longest.begin() + 1, longest.end(), std::greater<>());
    const double blocks = 1.2 * longest[1] * SoundRate / SoundBlockFrames;
    return static_cast<int>(std::ceil(std::clamp<double>(blocks, SoundBlockCount, MostSoundBlocks)));
}

void feedAudioOutput(SoundEngine& engine, const JourneyState& journey, bool ready, bool focused, double now) {
    engine.retainedBlocks = -1;
    notePictureTime(engine, now);
    if (!ready && engine.framesWritten == 0) return;
    updateSoundScene(engine.live, journey);
    if (!engine.output.isOpen()) return;

    const int retained = engine.output.queuedBlocks(), wanted = blocksToQueue(engine.pictureSeconds);
    if (focused && retained == 0 && engine.framesWritten > 0) ++engine.emptyQueueCount;
    for (int block = retained; block < wanted; ++block) {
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
}

void writeLocalSoundtrack(SoundEngine& engine, const JourneyState& journey, double clock, bool focused,
                          double longestGap) {
    Soundtrack& track = engine.soundtrack;
    if (!track.file.is_open()) throw std::runtime_error("Cannot open the local soundtrack.");
    if (track.start < 0) {
        track.bank = engine.live;
        track.start = clock;
    }
    long long due = std::llround(SoundRate * (clock - track.start)) - static_cast<long long>(track.frames);
    if (due < 0 || due > longestGap * SoundRate) throw std::runtime_error("Soundtrack clock interrupted.");
    while (due > 0) {
        std::int16_t samples[2 * SoundBlockFrames];
        const int frames = static_cast<int>(std::min<long long>(due, SoundBlockFrames));
        synthesizeAudioBlock(track.bank, samples, frames, focused && !journey.mute);
        for (int i = 0; i < 2 * frames; ++i)
            track.peak = std::max<std::uint32_t>(track.peak, std::abs(samples[i]));
        if (!track.file.write(reinterpret_cast<const char*>(samples), 4 * frames))
            throw std::runtime_error("Cannot write the local soundtrack.");
        track.frames += frames;
        due -= frames;
    }
    updateSoundScene(track.bank, journey);
}

void closeSoundEngine(SoundEngine& engine) {
    engine.output.close();
    if (engine.framesWritten > 0 || engine.soundtrack.frames > 0 || engine.errorCount > 0) logSummary(engine);
    engine.soundtrack.file.close();
}
