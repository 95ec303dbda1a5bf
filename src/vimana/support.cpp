/*
 * Raises MainDeck by at most 0.102, through three clamped ramps multiplied into one dais.
 */
#include "vimana/support.h"

#include <cmath>

#include "foundation/shaping.h"
#include "vimana/hall.h"

double vimanaDeckFloorHeight(double x, double z) {
    return MainDeck +
           0.102 * clamp01((6.83 - z) / 0.38) * clamp01((z - 2) / 1.2) * clamp01((1.035 - std::abs(x)) * 8);
}
