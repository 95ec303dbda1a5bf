// Rock from close by: towers and ribs between great joints, beds of uneven thickness, blocks and chips.
#pragma once

#include <cstdint>
#include <vector>

// Side x side texels that tile, four bytes each. R: height, G: how light the stone is, B and A: the slope
// along columns and rows, 0.5 for none.
std::vector<std::uint8_t> paintBlocks(int side);
