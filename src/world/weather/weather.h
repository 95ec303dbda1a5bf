// Day, ash, storm and dawn: the weather of a journey time, the same in every 720 seconds.
#pragma once

#include "foundation/vector.h"

struct WeatherSample {
    double phase;  // seconds within the 720-second cycle
    double night;  // 0..1, as all that follow
    double ash;
    double rain;
    double afterRain;  // wetness that lingers
    double storm;
    double flash;  // of the lightning
    double deepNight;
};
WeatherSample sampleWeatherSchedule(double time);

Vec3 windAt(const WeatherSample& weather, Vec3 point);  // m/s
double stormShelfFootprint(double x, double z);
double stormShelfIntensity(double front, Vec3 point);  // front: of the bells' errand
