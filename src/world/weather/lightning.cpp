/*
 * Places the lightning: the weather's phase picks one of six spots, the surface gives its height,
 * and distance weakens the stroke.
 */
#include <cmath>
#include <iterator>

#include "foundation/maths.h"
#include "foundation/shaping.h"
#include "world/surface/surface.h"
#include "world/weather/weather.h"

namespace {

constexpr Vec3 StrikeSpots[] = {{-1714, 0, -2260}, {-5067, 0, -2307}, {493, 0, -2081},
                                {-2884, 0, -345},  {1572, 0, -874},   {-3916, 0, -3738}};

}  // namespace

int lightningSpot(const WeatherSample& weather) {
    // The same wavering clock as in lightningFlash() of weather.cpp, so the spot changes just when
    // a main stroke begins. At phase 200 it gives 8.4 strokes, hence spot 8 % 6 = 2.
    const double strokes = (5.7 * sinExact(0.017 * weather.phase) + weather.phase) / 23.7;
    return static_cast<int>(std::floor(strokes)) % static_cast<int>(std::size(StrikeSpots));
}

Vec3 lightningStrikePoint(const WeatherSample& weather) {
    Vec3 point = StrikeSpots[lightningSpot(weather)];
    point.y = topSurfaceHeightAt(point);
    return point;
}

// The negative length makes it fall: 1 at 1420 m, 0 at 7900 m.
double lightningReach(double distance) { return ramp(distance, 7900, -6480); }
