/*
 * Finds the piece of the table that holds x and blends its two ends with a cubic whose slopes come
 * from the neighbouring secants.
 */
#include "foundation/curve.h"

#include <algorithm>

namespace {

double secant(const CurvePoint& a, const CurvePoint& b) { return (b.y - a.y) / (b.x - a.x); }

// The harmonic mean of two neighbouring secants; flat where they disagree in sign.
double sharedSlope(double left, double right) {
    // Secants 1 and 3 give 1.5, nearer the flatter one. The sign test also keeps the sum from
    // being 0.
    return left * right > 0 ? 2 * left * right / (left + right) : 0;
}

}  // namespace

double interpMonotone(double x, std::span<const CurvePoint> table) {
    if (x <= table.front().x) return table.front().y;
    if (x >= table.back().x) return table.back().y;
    // The search needs no bound, since x is below the last key here.
    std::size_t i = 1;
    while (x > table[i].x) ++i;

    const CurvePoint &from = table[i - 1], &to = table[i];
    const double h = to.x - from.x, t = (x - from.x) / h, dy = to.y - from.y, s = dy / h;
    // The curve is flat at both ends of the table, so it meets the constant values outside without
    // a kink.
    const double m1 = i + 1 == table.size() ? 0 : sharedSlope(s, secant(to, table[i + 1]));
    const double m0 = i == 1 ? 0 : sharedSlope(secant(table[i - 2], from), s);
    const double c = std::clamp(t, 0.0, 1.0);
    return from.y + dy * c * c * (3 - 2 * c) + h * t * (1 - t) * (m0 * (1 - t) - m1 * t);
}
