#include "world/layout/start_anchor.h"

#include "foundation/maths.h"
#include "foundation/shaping.h"

double stripWobble(double ahead) {
    return ramp(ahead, 0, 6) * ramp(ahead, 28, -7) *
           (0.139 * sinExact(0.729 * ahead) + 0.338 * sinExact(0.341 * ahead));
}
