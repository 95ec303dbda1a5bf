/*
 * Checks the band of pixels into which the readout lines are drawn. redrawReadout is called again
 * and again on one surface, draws what the new lines change and tells whether it drew. The tests
 * compare such a surface with one drawn from nothing, or count the ink in a range of columns.
 */
#include "readout/readout_surface.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace {

const ReadoutLines Seated{
    {"Rain House", "E    Take the helm", "Wind from the east", "Balanced", "12 m/s     431 m"}};

// How many pixels of the columns (in pixels) hold ink.
int inkBetween(const ReadoutSurface& surface, int left, int right, std::uint32_t mask = 0xFFFFFF) {
    int count = 0;
    for (int y = 0; y < surface.height; ++y) {
        // The right column is excluded and must not pass the width, or the count would run into
        // the next row. The default mask ignores the top eight bits of a pixel.
        for (int x = left; x < right; ++x) count += (surface.pixels[y * surface.width + x] & mask) != 0;
    }
    return count;
}

TEST(ReadoutSurface, SizesFollowTheBackBuffer) {
    // The height is 86 at a width of 1920 and goes to the nearest pixel: 2560 gives 114.67, so
    // 115, and 1280 gives 57.33, so 57.
    const struct { int width, height; } cases[] = {{1920, 86}, {3840, 172}, {2560, 115}, {1280, 57}};
    for (const auto& [width, height] : cases) {
        ReadoutSurface surface;
        resizeReadoutSurface(surface, width);
        EXPECT_EQ(surface.height, height) << width;
    }
}

// A picture that was kept up to date in pieces is the picture drawn at once.
TEST(ReadoutSurface, PiecesMakeTheSamePicture) {
    ReadoutSurface kept;
    ReadoutLines lines = Seated;
    EXPECT_TRUE(redrawReadout(kept, lines));
    EXPECT_FALSE(redrawReadout(kept, lines));
    const struct {
        int line;
        const char* text;
    } changes[] = {{2, "Still air"}, {1, "Jumping gypsy"}, {2, "A hint under descenders"},
                   {1, ""},          {2, "Nothing above"}, {0, "Fold Camp"},
                   {4, "0 m/s"},     {3, "QHD     REC"},   {3, "Morning  Hull 100%     REC"}};
    for (const auto& [line, text] : changes) {
        lines.line[line] = text;
        EXPECT_TRUE(redrawReadout(kept, lines));
        // The changes pile up in kept, while fresh has no past, so a leftover of a longer text or
        // a cut descender shows as a differing pixel.
        ReadoutSurface fresh;
        redrawReadout(fresh, lines);
        EXPECT_EQ(kept.pixels, fresh.pixels) << text;
    }
    // One full drawing and nine changes make ten; the repeated call with equal lines must not
    // count.
    EXPECT_EQ(kept.updates, 1 + std::size(changes));
    EXPECT_FALSE(kept.clipped);
}

TEST(ReadoutSurface, AQuietBandKeepsItsRightEdge) {
    ReadoutSurface surface;
    redrawReadout(surface, Seated);
    ReadoutLines quiet = Seated;
    quiet.quiet = true;
    EXPECT_TRUE(redrawReadout(surface, quiet));
    EXPECT_EQ(std::count(surface.pixels.begin(), surface.pixels.begin() + 5, 0x00FFFFFFu), 4);
    // The four white pixels counted above are columns 0 to 3, so the search for stray ink starts
    // at column 4.
    EXPECT_EQ(inkBetween(surface, 4, 1660), 0);
    EXPECT_GT(inkBetween(surface, 1660, 1920), 0);
    EXPECT_TRUE(redrawReadout(surface, Seated));
    EXPECT_EQ(surface.pixels[0], 0u);
}

TEST(ReadoutSurface, TheRecordingMarkIsAlwaysWhole) {
    ReadoutLines lines;
    lines.line[3] = "Offscreen study of a very long name";
    ReadoutSurface plain, recording;
    redrawReadout(plain, lines);
    EXPECT_TRUE(plain.clipped);
    lines.line[3] = "Native 4K     REC";
    redrawReadout(recording, lines);
    ReadoutSurface mark;
    redrawReadout(mark, {{"", "", "", "     REC", ""}});
    const int markLeft = 1878 - 48;
    for (int y = 0; y < mark.height; ++y) {
        const auto at = static_cast<std::ptrdiff_t>(y) * mark.width;
        EXPECT_TRUE(std::equal(mark.pixels.begin() + at + markLeft, mark.pixels.begin() + at + mark.width,
                               recording.pixels.begin() + at + markLeft));
    }
    // The name must leave some ink to the left of the mark, so it is not given up for REC.
    EXPECT_GT(inkBetween(recording, 1621, markLeft), 0);
}

}  // namespace
