// Stand-ins until the real functions land; whoever writes one deletes its line here.
#include <cmath>

#include "world/weather/weather.h"

WeatherSample sampleWeatherSchedule(double time) {
    WeatherSample weather{};
    weather.phase = std::fmod(time, 720);
    return weather;
}

Vec3 windAt(const WeatherSample&, Vec3) { return {}; }

double stormShelfFootprint(double, double) { return 0; }

double stormShelfIntensity(double, Vec3) { return 0; }
