// A valley east of the river, with three terraces up its sides and a rounded head.
#include "foundation/curve.h"
#include "foundation/noise.h"
#include "foundation/shaping.h"
#include "world/terrain/landforms.h"

// Cuts a terraced valley into the height handed in and returns that height unchanged outside a
// fixed box. The point's distance from a winding course gives a floor and three risers, a smooth
// minimum lets these cut the ground down, and a weight that is zero on the sides of the box blends
// the result in.
double easternValleyCarve(const ReliefSample& ground) {
    const auto [x, z, height, broad, mid, base, detail] = ground;
    if (x <= 2100 || x >= 6228 || z <= -4419 || z >= 834) return height;

    static constexpr CurvePoint course[] = {{2100, -1330}, {2453, -1432}, {2788, -1623}, {3244, -1763},
                                            {3494, -1726}, {3821, -1551}, {4205, -1638}, {4687, -1309},
                                            {5575, -1152}, {6228, -794}};
    constexpr double HeadX = 3357;  // beyond it the valley closes
    const double n175 = sampleValueNoise2D(x + 0.63 * z, z - 0.29 * x, 175, 686);
    const double n413 = sampleValueNoise2D(x - 0.22 * z, 0.28 * x + z, 413, 687);
    const double n91 = sampleValueNoise2D(0.43 * x + z, x - 0.31 * z, 91, 688);

    const double fromCourse = z - interpMonotone(x, course);
    const double across =
        ramp(std::abs(fromCourse), 124, 189) * (56 * n413 + 28 * n175 + 14 * mid) + fromCourse;
    // Past HeadX the distance grows even on the course itself, by 620 m for 1000 m, so the
    // terraces curl round and close the valley.
    const double lateral = (across > 0 ? 0.87 : 0.99) * across, beyond = 0.62 * std::max(x - HeadX, 0.0);
    const double f = std::sqrt(lateral * lateral + beyond * beyond);

    const double floor = 94 + 47 * ramp(x, 3228, -834) + 0.17 * f;
    const double i = 117 * broad + f + 83 * n413 + 22 * n175 + 16 * n91;
    // Example with quiet noise, x past 3228 and f = 400: the floor is 94 + 68, the slope adds 0.26
    // * 201 and the first riser 91, about 305 m.
    const double terraces = floor + (0.26 + 0.063 * n175 + 0.044 * n413) * std::max(f - 199, 0.0) +
                            91 * ramp(i, 223, 166) + 168 * ramp(i, 461, 190) + 179 * ramp(i, 771, 196) +
                            ramp(f, 129, 312) * (27 * n91 + 33 * n175 + 1.17 * detail);
    // The carve can't lift low ground, so this lower bound, 33 m under the floor, fills hollows
    // near the course.
    const double lowest = ramp(x, 2100, 499) * ramp(f, 604, -343) * (0.42 * detail + floor - 33);
    return blend(height, smax(lowest, smin(terraces, height, 106), 34),
                 ramp(x, 2100, 520) * ramp(x, 6228, -1536) * ramp(z, -4419, 1129) * ramp(z, 834, -1412));
}
