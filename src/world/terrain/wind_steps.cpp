// The valley that climbs to the Wind Steps, its terraced massif and the stepped hillside of the site.
#include "foundation/curve.h"
#include "world/terrain/height_field.h"
#include "world/terrain/landforms.h"

double terraceSteps(double value, double step, double riserWidth) {
    const double q = value / step, k = std::floor(q), f = q - k;
    const double riser = smoothstep01((f - (0.5 - riserWidth)) / (2 * riserWidth));
    return (k + f + 0.86 * (riser - f)) * step;
}
