#include "readout/wording.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "foundation/maths.h"

namespace {

int wholeDegrees(double radians) { return static_cast<int>(std::abs(radians) * 180 / Pi + 0.5); }

}  // namespace

std::string fixedText(double value, int decimals) {
    char text[64];
    std::snprintf(text, sizeof text, "%.*f", decimals, value);
    return text;
}

std::string distanceText(double metres) {
    if (metres < 99.5) return std::to_string(static_cast<int>(metres + 0.5)) + " m";
    if (metres < 1000) return std::to_string(static_cast<int>((metres + 2.5) / 5) * 5) + " m";
    std::string tenths = std::to_string(std::llrint(std::min(metres, 1e9) / 100));
    return tenths.insert(tenths.size() - 1, ".") + " km";
}

std::string relativeDirectionWords(Vec3 offset, double heading, bool coarse) {
    const double turn = std::remainder(atan2Exact(offset.x, offset.z) - heading, 2 * Pi);
    const int degrees = wholeDegrees(turn);
    if (degrees < (coarse ? 13 : 4)) return "ahead";
    if (degrees >= 168) return "behind";
    const std::string side = turn > 0 ? "right" : "left";
    if (coarse) return degrees <= 110 ? side : "back " + side;
    return side + " " + std::to_string(degrees) + " deg";
}

std::string bearingDistanceText(Vec3 offset, double heading, bool coarse) {
    const double distance = horizontalLength(offset);
    if (distance < 1.7) return distanceText(distance);
    return distanceText(distance) + " " + relativeDirectionWords(offset, heading, coarse);
}

std::string turnText(double angle) {
    const int degrees = wholeDegrees(angle);
    if (degrees < 2) return "straight in";
    return std::to_string(degrees) + (angle > 0 ? " deg right" : " deg left");
}

std::string sizeText(int a, int b) { return std::to_string(a) + " x " + std::to_string(b); }

std::string hullText(const JourneyState& journey) { return "Hull " + std::to_string(journey.hull) + "%"; }

std::string windText(const BellState& bells) {
    return "Wind  " + std::to_string(static_cast<int>(bells.wind * 100 + 0.5)) + "%";
}
