/*
 * Renders voice banks into 16-bit stereo and checks the samples themselves: exact values for the
 * noise and a bell, the limit of the mix, and smooth fades. The bank keeps its state from block to
 * block, so successive calls of play continue the same sound, and the tests use an earlier call to
 * let levels settle.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <vector>

#include "audio/voice_bank.h"

namespace {

struct Frame {
    int left, right;
    bool operator==(const Frame&) const = default;
};

// Frames from `first` on, in blocks of 1024.
std::vector<Frame> play(VoiceBank& bank, int frames, bool audible = true) {
    std::vector<Frame> played;
    std::int16_t samples[2 * 1024];
    while (static_cast<int>(played.size()) < frames) {
        // The last block may be shorter, so that exactly the wanted number of frames leaves the
        // bank and the next call goes on from there.
        const int count = std::min(1024, frames - static_cast<int>(played.size()));
        synthesizeAudioBlock(bank, samples, count, audible);
        for (int i = 0; i < count; ++i) played.push_back({samples[2 * i], samples[2 * i + 1]});
    }
    return played;
}

// Catches a wrong seed, a wrong filter and noise that is drawn in another order.
TEST(Synthesis, OnlyTheBreezeSpeaksInAFreshBank) {
    VoiceBank bank;
    bank.humHertz.target = 0;
    const std::vector<Frame> played = play(bank, 1024);
    EXPECT_EQ(played[0], (Frame{0, 0}));
    EXPECT_EQ(played[500], (Frame{99, -99}));
    EXPECT_EQ(played[1023], (Frame{-59, 59}));
}

TEST(Synthesis, ABellRingsAsItWasCast) {
    BellVoice bell;
    strikeBellVoice(bell, 196, {}, 1);
    // Entry 0 stays unused. Each next() moves its tone on by one frame, so index 44100 is one
    // second after the stroke.
    std::vector<double> rung(44101);  // rung[n]: in frame n, counted from 1
    for (std::size_t i = 1; i < rung.size(); ++i)
        for (DampedMode& tone : bell.tones) rung[i] += tone.next();
    EXPECT_NEAR(rung[1000], 0.0263237, 1e-7);
    EXPECT_NEAR(rung[44100], -0.0293941, 1e-7);
}

TEST(Synthesis, NothingIsLouderThanTheLimit) {
    VoiceBank bank;
    bank.hum.target = {60, 60};
    bank.humHertz.target = 92;
    // These frames are dropped: the gain needs time to rise to its target. The 1024 that follow
    // cover about two periods of 92 Hz, enough to meet both extremes.
    play(bank, 4096);
    const std::vector<Frame> played = play(bank, 1024);
    const auto [quietest, loudest] =
        std::minmax_element(played.begin(), played.end(), [](Frame a, Frame b) { return a.left < b.left; });
    EXPECT_EQ(loudest->left, 28900);
    EXPECT_EQ(quietest->left, -28900);
}

TEST(Synthesis, MutingFadesWithoutAClick) {
    VoiceBank bank;
    bank.hum.target = {0.4, 0.4};
    bank.humHertz.target = 52;
    std::vector<Frame> played = play(bank, 8192);
    const std::vector<Frame> muted = play(bank, 8192, false), back = play(bank, 4096);
    EXPECT_EQ(muted.back(), (Frame{0, 0}));
    // One sample could lie near a zero crossing. At 52 Hz a period has about 848 frames, so two
    // samples 200 apart, nearly a quarter period, are not both small.
    EXPECT_GT(std::abs(back[4000].left) + std::abs(back[3800].left), 300);
    played.insert(played.end(), muted.begin(), muted.end());
    played.insert(played.end(), back.begin(), back.end());
    // The three parts are joined first, so the steps at the moments of muting and unmuting are
    // checked too.
    for (std::size_t i = 1; i < played.size(); ++i)
        ASSERT_LT(std::abs(played[i].left - played[i - 1].left), 600) << i;
}

}  // namespace
