// The readout as a picture: five lines, each in one colour channel, so that one texture carries them all and
// the shader tints each by itself. Red: the headline and the line at the right; green: the title and the
// lower line at the right; blue: the hint.
#pragma once

#include <cstdint>
#include <vector>

#include "readout/readout.h"

struct ReadoutSurface {
    int width = 1920, height = 86;      // pixels; set through resizeReadoutSurface
    std::vector<std::uint32_t> pixels;  // 0x00RRGGBB, rows from the top; empty until the first draw
    ReadoutLines drawn;                 // what the pixels show
    std::uint32_t updates = 0;
    bool clipped = false;  // a line did not fit its box, at least once
};

// For a back buffer of this width, with a texture that is still empty: the next draw is a whole one.
void resizeReadoutSurface(ReadoutSurface& surface, int width);

// Brings the picture up to date; only what changed is drawn. False when nothing did.
bool redrawReadout(ReadoutSurface& surface, const ReadoutLines& lines);
