/*
 * Draws short texts into a buffer of 400 by 40 pixels and measures where the ink falls. draw
 * writes into one colour channel, inkOf finds the box around that channel's ink, and the tests
 * compare it with the text box and with textWidth.
 */
#include "platform/text.h"

#include <gtest/gtest.h>

#include <numeric>
#include <vector>

namespace {

constexpr TextFont Headline{TextFace::Sans, 25, 600};
constexpr int Width = 400, Height = 40;

// Starts inside out, so the first inked pixel sets all four sides; a right of -1 means that no ink
// was found.
struct Ink {
    int left = Width, right = -1, top = Height, bottom = -1;
};

// The box that holds all ink of one channel.
Ink inkOf(const std::vector<std::uint32_t>& pixels, TextChannel channel) {
    Ink ink;
    for (int y = 0; y < Height; ++y) {
        for (int x = 0; x < Width; ++x) {
            // The channel's value is its bit shift, and & 255 cuts out its byte.
            if ((pixels[y * Width + x] >> static_cast<int>(channel) & 255) == 0) continue;
            ink = {std::min(ink.left, x), std::max(ink.right, x), std::min(ink.top, y),
                   std::max(ink.bottom, y)};
        }
    }
    return ink;
}

std::vector<std::uint32_t> draw(const char* text, TextBox box, TextAlign align, TextChannel channel) {
    std::vector<std::uint32_t> pixels(Width * Height);
    drawText({pixels.data(), Width, Height}, Headline, text, box, align, channel);
    return pixels;
}

TEST(Text, FontsAreInstalled) {
    EXPECT_TRUE(hasTextFont(Headline));
    EXPECT_TRUE(hasTextFont({TextFace::Serif, 25, 600}));
}

TEST(Text, ALineKeepsToItsBoxAndChannel) {
    const auto pixels = draw("Take the helm", {20, 3, 300, 37}, TextAlign::Right, TextChannel::Green);
    const Ink ink = inkOf(pixels, TextChannel::Green);
    EXPECT_NEAR(ink.right, 298, 3);
    EXPECT_NEAR(ink.right - ink.left, textWidth(Headline, "Take the helm"), 6);
    // The line is centred in height: 20 is the middle between 3 and 37.
    EXPECT_NEAR((ink.top + ink.bottom) / 2.0, 20, 3);
    EXPECT_EQ(inkOf(pixels, TextChannel::Red).right, -1);
    EXPECT_EQ(inkOf(pixels, TextChannel::Blue).right, -1);
}

TEST(Text, ALongLineEndsInsideItsBox) {
    const char* text = "A line that is much wider than the box that it was given here";
    ASSERT_GT(textWidth(Headline, text), 300);
    const Ink ink = inkOf(draw(text, {20, 3, 200, 37}, TextAlign::Left, TextChannel::Red), TextChannel::Red);
    // The ink must end before the box's right edge at 200, yet go beyond 160, so not too much of
    // the line is dropped.
    EXPECT_LT(ink.right, 200);
    EXPECT_GT(ink.right, 160);
}

TEST(Text, TheHookOfAJIsWhole) {
    // The hook of a J can reach left of its starting point. A leading blank gives it room, so
    // equal sums show that the box's edge cuts nothing off.
    const auto first = draw("J", {20, 3, 300, 37}, TextAlign::Left, TextChannel::Blue);
    const auto second = draw(" J", {20, 3, 300, 37}, TextAlign::Left, TextChannel::Blue);
    EXPECT_EQ(std::accumulate(first.begin(), first.end(), 0u),
              std::accumulate(second.begin(), second.end(), 0u));
}

TEST(Text, BlanksCount) { EXPECT_GT(textWidth(Headline, "E    Hold"), textWidth(Headline, "E Hold") + 10); }

}  // namespace
