// Authored curves: a short table of points read as a smooth line that never overshoots them.
#pragma once

#include <span>

struct CurvePoint {
    double x, y;
};

// x values of the table rise strictly. Outside the table the end values hold.
double interpMonotone(double x, std::span<const CurvePoint> table);
