// Day, ash, storm and dawn: the weather of a journey time, the same in every cycle.
#pragma once

#include "foundation/vector.h"

inline constexpr double WeatherCycle = 720;  // seconds

struct WeatherSample {
    double phase;  // seconds within the cycle
    double night;  // 0..1, as all that follow
    double ash;
    double rain;
    double afterRain;  // rises with each rain and lingers
    double storm;
    double flash;      // of the lightning, never above `storm`
    double deepNight;  // lies inside `night`
};
WeatherSample sampleWeatherSchedule(double time);

double belowWeather(double height);  // 1 where rain and storm reach, 0 from 2610 m on
double highWindWeight(const WeatherSample& weather, double altitude);  // the storm's wind reaches 6000 m

// m/s. The air stands still unless it rains or storms.
Vec3 windAt(const WeatherSample& weather, Vec3 point);

// Lightning strikes six spots in turn.
int lightningSpot(const WeatherSample& weather);  // 0..5
Vec3 lightningStrikePoint(const WeatherSample& weather);
double lightningReach(double distance);  // 0..1: how much of a stroke is seen and heard

// The storm shelf: a band of storm that hangs at middle height over one region while a front is up.
double stormShelfFootprint(double x, double z);
double stormShelfIntensity(double front, Vec3 point);  // front: 0..1, of the bells' errand
