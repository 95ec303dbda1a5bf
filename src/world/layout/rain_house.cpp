/*
 * Tells whether a plan point is on the platform by counting outline crossings.
 */
#include "world/layout/rain_house.h"

bool insideDeckPolygon(double x, double z) {
    if (x < -45.7 || x > -22.25 || std::abs(z) > 8.3) return false;
    if (-45 <= x && x <= -23.5 && std::abs(z) <= 7.5) return true;
    bool inside = false;
    PlanPoint a = RaisedWalkOutline.back();
    for (const PlanPoint b : RaisedWalkOutline) {
        // Edges of constant z fail the first test, so nothing divides by zero.
        if ((a.z > z) != (b.z > z) && x < a.x + (b.x - a.x) * (z - a.z) / (b.z - a.z)) inside = !inside;
        a = b;
    }
    return inside;
}
