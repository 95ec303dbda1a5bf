/*
 * Gives the hull's measures at any z from one table, and tests points against the side wheels.
 * Both hull measures go through readOutline, so they bend at the same stations.
 */
#include "vimana/hull.h"

#include <algorithm>
#include <cmath>

#include "foundation/shaping.h"
#include "vimana/hall.h"

namespace hall {
namespace {

struct OutlineRow {
    double z, halfWidth, bottomY;
};
// The rows must rise strictly in z, since readOutline takes the first row not yet passed and
// divides by the step between two rows.
constexpr OutlineRow HullOutline[] = {
    {-8.00, 2.910, 0.372}, {-7.72, 3.240, 0.292}, {-6.64, 3.510, 0.181}, {-4.35, 3.600, 0.173},
    {-1.38, 3.600, 0.173}, {0.82, 3.600, 0.173},  {3.27, 3.510, 0.179},  {5.26, 3.190, 0.198},
    {6.76, 2.637, 0.253},  {7.64, 1.908, 0.353},  {8.00, 1.217, 0.413},
};

double readOutline(double z, double OutlineRow::*column) {
    for (std::size_t i = 1; i < std::size(HullOutline); ++i) {
        const OutlineRow &before = HullOutline[i - 1], &row = HullOutline[i];
        if (z > row.z) continue;
        const double t = clamp01((z - before.z) / (row.z - before.z));
        return before.*column + t * (row.*column - before.*column);
    }
    return std::end(HullOutline)[-1].*column;
}

}  // namespace

double hullBottomAt(double z) { return readOutline(z, &OutlineRow::bottomY); }

}  // namespace hall

double hullHalfWidthAt(double z) { return hall::readOutline(z, &hall::OutlineRow::halfWidth); }

// The absolute value of x lets one test serve both wheels.
bool pointInWheelCylinder(Vec3 p, double margin, double depth) {
    using namespace hall;
    const double radius = margin + SideWheelRadius, dz = std::abs(p.z - SideWheelAxle.z);
    if (dz > radius || std::abs(p.x) > margin + 3.993) return false;
    // No vertical distance counts between the axle's height and `depth` below it. With depth 1, a
    // point 0.5 below the axle gives 0 and one 2 below gives 1.
    const double dy = std::max({0.0, p.y - SideWheelAxle.y, SideWheelAxle.y - p.y - depth});
    return radius * radius > dy * dy + dz * dz;
}
