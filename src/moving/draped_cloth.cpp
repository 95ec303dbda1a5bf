/*
 * Turns two neighbouring rows of cloth points into one band of coloured quads. sweepCloth calls it
 * from the top down with the row before and the new one, so the rows join without gaps.
 */
#include "moving/draped_cloth.h"

#include <cmath>

namespace {

// One colour for each strip between two of the twelve ClothColumns, so eleven; both tables must
// change with the columns.
constexpr std::uint32_t SashColours[] = {0x102D48, 0x47B4A6, 0x057682, 0x0B5768, 0x102D48, 0x11556A,
                                         0x057682, 0x0C6875, 0x07536C, 0xFFE09A, 0x102D48};
constexpr std::uint32_t WrapColours[] = {0x622020, 0xFFAD3E, 0x622020, 0xB83E16, 0xE86817, 0xE86817,
                                         0xDD5215, 0xB83E16, 0xA93912, 0xFFE09A, 0x622020};

// Columns count from 1 here, as in addClothRow: column 10 goes with colour 9.
double materialOf(Drape drape, int column) {
    if (column == 4 || column == 9) return WovenStripe;
    return column == 10 || (column == 2 && drape == Drape::Wrap) ? GoldThread : Weave;
}

// Works on each channel by itself. The weight must stay from 0 to 1, or a channel could spill into
// its neighbour. Red 0x47 halfway to 0xFF gives 163.
std::uint32_t mixColours(std::uint32_t from, std::uint32_t to, double weight) {
    std::uint32_t mixed = 0;
    for (const int shift : {16, 8, 0}) {
        const double a = from >> shift & 255, b = to >> shift & 255;
        mixed |= static_cast<std::uint32_t>(std::lround(a + weight * (b - a))) << shift;
    }
    return mixed;
}

}  // namespace

void addClothRow(const MovingFrameContext& context, Drape drape, const ClothRow& above, const ClothRow& below,
                 bool hem) {
    const bool sash = drape == Drape::Sash;
    for (int k = 1; k < static_cast<int>(ClothColumns.size()); ++k) {
        std::uint32_t colour = sash ? SashColours[k - 1] : WrapColours[k - 1];
        double material = materialOf(drape, k);
        if (sash && k == 2 && context.moored > 0) colour = mixColours(colour, 0xFFEAAC, context.moored);
        if (!sash && hem) {
            colour = k % 3 == 0 ? 0x492429 : 0x742616;
            material = Weave;
        }
        addQuad(context.mesh, above[k - 1], above[k], below[k], below[k - 1], {colour, material});
    }
}
