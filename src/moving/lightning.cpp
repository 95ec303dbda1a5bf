/*
 * Picks where lightning strikes from the weather's phase, stepping through a fixed list of spots
 * and taking the height from the terrain.
 */
#include <cmath>

#include "foundation/maths.h"
#include "moving/moving_meshes.h"
#include "world/terrain/surface.h"

namespace {

constexpr Vec3 StrikeSpots[] = {{-1714, 0, -2260}, {-5067, 0, -2307}, {493, 0, -2081},
                                {-2884, 0, -345},  {1572, 0, -874},   {-3916, 0, -3738}};

}  // namespace

Vec3 lightningStrikePoint(const WeatherSample& weather) {
    // The sine makes the strokes uneven but is too slow to turn their count back.
    const double strokes = (5.7 * sinExact(0.017 * weather.phase) + weather.phase) / 23.7;
    Vec3 point = StrikeSpots[static_cast<int>(std::floor(strokes)) % std::size(StrikeSpots)];
    point.y = topSurfaceHeightAt(point);
    return point;
}
