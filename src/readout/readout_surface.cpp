/*
 * Draws the five lines of a readout into a band of pixels and touches only what changed. Each
 * redraw compares the new lines with the copy in surface.drawn, clears and draws the columns that
 * differ, and then stores the new lines as that copy. The surface has to be given its width by
 * resizeReadoutSurface first; that also empties the pixels, and an empty buffer is the sign to
 * draw everything afresh.
 */
#include "readout/readout_surface.h"

#include <algorithm>
#include <stdexcept>
#include <string_view>

#include "platform/text.h"

namespace {

// Lengths are units of a 1920th of the picture's width; every box is 34 units high.
constexpr int BoxHeight = 34;
constexpr TextFont Title{TextFace::Serif, 25, 600}, Headline{TextFace::Sans, 25, 600},
    Small{TextFace::Sans, 21, 500};

struct LineBox {
    const TextFont& font;
    int left, right, top;
    TextChannel channel;
    TextAlign align;
};
// The order is that of ReadoutLines::line, as one index picks both text and box. Where two boxes
// overlap in height and columns, their channels differ.
constexpr LineBox Boxes[] = {
    {Title, 42, 278, 23, TextChannel::Green, TextAlign::Left},
    {Headline, 294, 1607, 9, TextChannel::Red, TextAlign::Left},
    {Small, 295, 1607, 40, TextChannel::Blue, TextAlign::Left},
    {Headline, 1621, 1878, 9, TextChannel::Red, TextAlign::Right},
    {Small, 1621, 1878, 40, TextChannel::Green, TextAlign::Right},
};
constexpr int QuietLeft = 1660;  // of the lines at the right, in a quiet readout

// Stands at the very edge while a take records; the text before it gives way.
constexpr std::string_view RecordingMark = "     REC";

int toPixels(const ReadoutSurface& surface, int units) { return (units * surface.width + 960) / 1920; }

// Right and bottom are exclusive. Nothing is clamped, so the range has to lie within the surface.
void clear(ReadoutSurface& surface, int left, int right, int top, int bottom) {
    for (int y = top; y < bottom; ++y) {
        const auto row = surface.pixels.begin() + static_cast<std::ptrdiff_t>(y) * surface.width;
        std::fill(row + left, row + right, 0u);
    }
}

void drawLine(ReadoutSurface& surface, int index, const ReadoutLines& lines) {
    // A copy, because the recording mark may be cut off it below.
    std::string text = lines.line[index];
    if (text.empty()) return;
    const LineBox& line = Boxes[index];
    // Only the two lines at the right are drawn when quiet, so the one left edge serves for both.
    const int left = lines.quiet ? QuietLeft : line.left, top = toPixels(surface, line.top);
    // Copied so that scaling the height leaves the shared font as it is.
    TextFont font = line.font;
    font.height = toPixels(surface, font.height);
    TextBox box{toPixels(surface, left), top, toPixels(surface, line.right),
                top + toPixels(surface, BoxHeight)};
    const TextPicture picture{surface.pixels.data(), surface.width, surface.height};
    if (text.ends_with(RecordingMark)) {
        // The view covers a literal, so its data ends in a zero as the text calls need.
        drawText(picture, font, RecordingMark.data(), box, line.align, line.channel);
        // The box shrinks by the mark's width, and the rest of the text then aligns against the
        // mark.
        box.right -= textWidth(font, RecordingMark.data());
        text.resize(text.size() - RecordingMark.size());
        // The last pair of spaces is found, so of three parts only the final one survives.
        const std::size_t gap = text.rfind("  ");  // the hull matters more than the time of day before it
        if (gap != text.npos && textWidth(font, text.c_str()) > box.right - box.left) text.erase(0, gap + 2);
    }
    // The text is drawn even when too wide; the flag only records it, and nothing here lowers it
    // again.
    if (textWidth(font, text.c_str()) > box.right - box.left) surface.clipped = true;
    drawText(picture, font, text.c_str(), box, line.align, line.channel);
}

// The boxes of the headline and the hint share three rows of units.
bool sharedRowsHoldInk(const ReadoutSurface& surface, int top, int bottom) {
    const int left = toPixels(surface, Boxes[1].left), right = toPixels(surface, Boxes[1].right);
    for (int y = top; y < bottom; ++y) {
        const std::uint32_t* row = surface.pixels.data() + static_cast<std::ptrdiff_t>(y) * surface.width;
        if (std::any_of(row + left, row + right, [](std::uint32_t pixel) { return pixel != 0; })) return true;
    }
    return false;
}

void redrawTitle(ReadoutSurface& surface, const ReadoutLines& lines, bool whole) {
    if (!whole) {
        // The title has its columns to itself, so they can be cleared over the full height without
        // harm to another line.
        if (lines.line[0] == surface.drawn.line[0]) return;
        clear(surface, toPixels(surface, Boxes[0].left), toPixels(surface, Boxes[0].right), 0,
              surface.height);
    }
    drawLine(surface, 0, lines);
}

void redrawMiddle(ReadoutSurface& surface, const ReadoutLines& lines, bool whole) {
    bool headline = whole || lines.line[1] != surface.drawn.line[1];
    bool hint = whole || lines.line[2] != surface.drawn.line[2];
    const int hintTop = toPixels(surface, Boxes[2].top);
    // Top and height are rounded apart, just as drawLine does it; one joint rounding could miss
    // the box's last row.
    const int headlineBottom = toPixels(surface, Boxes[1].top) + toPixels(surface, BoxHeight);
    // Clearing one line would cut into the other's ink in the shared rows, at a width of 1920 the
    // rows 40 to 42. If there is ink, both are cleared and drawn again.
    if (headline != hint && sharedRowsHoldInk(surface, hintTop, headlineBottom)) headline = hint = true;
    if (!whole && (headline || hint)) {
        // A headline alone clears down to the end of its box, a hint alone from its top to the
        // bottom of the band.
        clear(surface, toPixels(surface, Boxes[1].left), toPixels(surface, Boxes[1].right),
              headline ? 0 : hintTop, hint ? surface.height : headlineBottom);
    }
    if (headline) drawLine(surface, 1, lines);
    if (hint) drawLine(surface, 2, lines);
}

void redrawRight(ReadoutSurface& surface, const ReadoutLines& lines, bool whole) {
    if (!whole) {
        // The two right-hand lines share their columns and are always cleared and drawn as a pair.
        if (lines.line[3] == surface.drawn.line[3] && lines.line[4] == surface.drawn.line[4]) return;
        clear(surface, toPixels(surface, Boxes[3].left), toPixels(surface, Boxes[3].right), 0,
              surface.height);
    }
    drawLine(surface, 3, lines);
    drawLine(surface, 4, lines);
}

}  // namespace

void resizeReadoutSurface(ReadoutSurface& surface, int width) {
    // The width has to be set first, as toPixels scales by it for the height.
    surface.width = width;
    surface.height = toPixels(surface, 86);
    // The new storage is only made at the next redraw.
    surface.pixels = {};
}

bool redrawReadout(ReadoutSurface& surface, const ReadoutLines& lines) {
    const bool fresh = surface.pixels.empty();
    // The comparison covers the warning and the flags as well, so a change in those alone still
    // counts as an update and returns true.
    if (!fresh && lines == surface.drawn) return false;
    if (fresh) {
        // Checked before the buffer grows: after a throw it is still empty, and the next call
        // checks again.
        if (!hasTextFont(Title) || !hasTextFont(Headline)) throw std::runtime_error("Missing readout font.");
        surface.pixels.resize(static_cast<std::size_t>(surface.width) * surface.height);
    }
    // Going into or out of quiet moves the right-hand lines and changes which others are shown, so
    // the whole band is wiped.
    const bool whole = fresh || lines.quiet != surface.drawn.quiet;
    if (whole) clear(surface, 0, surface.width, 0, surface.height);
    ++surface.updates;
    if (!lines.quiet) {
        redrawTitle(surface, lines, whole);
        redrawMiddle(surface, lines, whole);
    }
    redrawRight(surface, lines, whole);
    // Tells the shader that the band is quiet.
    if (lines.quiet) std::fill_n(surface.pixels.begin(), 4, 0x00FFFFFFu);
    // Stored last, since the steps above compare against the old lines.
    surface.drawn = lines;
    return true;
}
