/*
 * Runs two separate mixes of the journey's sound. For the device, feedAudioOutput sets voice
 * targets in the live bank once a picture, while the player thread turns them into blocks; a lock
 * guards what they share. For a film, writeLocalSoundtrack copies the live bank once and from then
 * on mixes on the caller's thread, by the caller's clock. closeSoundEngine stops the player before
 * it closes the output and logs the counts.
 */
#include "audio/sound_engine.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <functional>
#include <ostream>
#include <stdexcept>

#include "audio/sound_scene.h"
#include "foundation/run_log.h"
#include "platform/system.h"

namespace {

// Pictures may take their time: what is heard meanwhile doesn't wait for them.
void keepPlaying(const std::stop_token& end, SoundEngine& engine) {
    while (!end.stop_requested()) {
        const int queued = engine.output.queuedBlocks();
        // A full queue has no room, so the thread sleeps for the length of one block before it
        // looks again.
        if (queued == SoundBlockCount) {
            pauseSeconds(1.0 * SoundBlockFrames / SoundRate);
            continue;
        }
        // The queue is also empty before the first block, which isn't a gap in the sound.
        if (queued == 0 && engine.framesWritten > 0) ++engine.emptyQueueCount;
        std::int16_t samples[2 * SoundBlockFrames];
        {
            // The lock covers only the mixing. Queueing and sleeping happen outside it, so a
            // picture waits for one block at most.
            const std::lock_guard guard(engine.lock);
            synthesizeAudioBlock(engine.live, samples, SoundBlockFrames, engine.audible);
        }
        // The thread ends here but stays joinable, so feedAudioOutput takes it as started and
        // doesn't launch another; its next call closes the output.
        if (!engine.output.queueBlock(samples)) {
            ++engine.errorCount;
            return;
        }
        engine.framesWritten += SoundBlockFrames;
    }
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

void feedAudioOutput(SoundEngine& engine, const JourneyState& journey, bool ready, bool focused) {
    const bool playing = engine.player.joinable();
    if (engine.errorCount > 0) engine.output.close();  // the run goes on without sound
    engine.retainedBlocks = playing && engine.output.isOpen() ? engine.output.queuedBlocks() : -1;
    if (!ready && !playing) return;
    {
        const std::lock_guard guard(engine.lock);
        updateSoundScene(engine.live, journey);
        engine.audible = focused && !journey.mute;
    }
    // The thread starts after the first update, so its first block already has this picture's
    // targets.
    if (!playing && engine.output.isOpen()) engine.player = std::jthread(keepPlaying, std::ref(engine));
}

void writeLocalSoundtrack(SoundEngine& engine, const JourneyState& journey, double clock, bool focused) {
    Soundtrack& track = engine.soundtrack;
    if (!track.file.is_open()) throw std::runtime_error("Cannot open the local soundtrack.");
    // A negative start marks the first call. The player changes the live bank while it mixes, so
    // the copy needs the lock; the film's bank belongs to this thread alone.
    if (track.start < 0) {
        const std::lock_guard guard(engine.lock);
        track.bank = engine.live;
        track.start = clock;
    }
    // What is due is reckoned from the start of the film rather than from the last call, so
    // rounding errors don't add up.
    long long due = std::llround(SoundRate * (clock - track.start)) - static_cast<long long>(track.frames);
    if (due < 0 || due > 30 * SoundRate) throw std::runtime_error("Soundtrack clock interrupted.");
    while (due > 0) {
        std::int16_t samples[2 * SoundBlockFrames];
        const int frames = static_cast<int>(std::min<long long>(due, SoundBlockFrames));
        synthesizeAudioBlock(track.bank, samples, frames, focused && !journey.mute);
        // Each frame holds two samples, and std::abs works in int, so even -32768 has a magnitude
        // that fits.
        for (int i = 0; i < 2 * frames; ++i)
            track.peak = std::max<std::uint32_t>(track.peak, std::abs(samples[i]));
        if (!track.file.write(reinterpret_cast<const char*>(samples), 4 * frames))
            throw std::runtime_error("Cannot write the local soundtrack.");
        track.frames += frames;
        due -= frames;
    }
    // The new targets come after the writing: the stretch up to this clock is mixed with those of
    // the previous picture.
    updateSoundScene(track.bank, journey);
}

void closeSoundEngine(SoundEngine& engine) {
    // Assigning an empty jthread asks the old one to stop and joins it. After that nothing else
    // uses the output, and the counters are final.
    engine.player = {};
    engine.output.close();
    if (engine.framesWritten > 0 || engine.soundtrack.frames > 0 || engine.errorCount > 0) logSummary(engine);
    engine.soundtrack.file.close();
}
