#include "vimana/support.h"

#include <algorithm>
#include <cmath>

double vimanaDeckFloorHeight(double x, double z) {
    return 2.7 + 0.102 * std::clamp((6.83 - z) / 0.38, 0.0, 1.0) * std::clamp((z - 2) / 1.2, 0.0, 1.0) *
                     std::clamp((1.035 - std::abs(x)) * 8, 0.0, 1.0);
}
