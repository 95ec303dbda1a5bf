// The long valley that runs south past Fold Camp, with its benches, side ridges and tributary.
#include "foundation/curve.h"
#include "world/terrain/height_field.h"
#include "world/terrain/landforms.h"

// The line runs due south for 621 m and then swings east ever more steeply.
double valleyProfileTerm(double south) {
    const double k = std::max(south - 621, 0.0);
    return (0.239 + 0.062 * ramp(k, 776, 2715)) * k * smoothstep01(k / 1568);
}

double ridgeLineTerm(double across, double height, double south) {
    return 0.153 * across + height - 0.078 * south - 52 * sinExact(0.00131 * south + 0.00241 * across) -
           26 * sinExact(0.0053 * across - 0.00119 * south);
}
