/*
 * Derives the weather from time alone: the time is wrapped into the cycle, and overlapping windows
 * over that phase raise and lower night, ash, storm and rain. Wind, in turn, is computed from such
 * a sample and a place, with storm driving the gusts and rain a steady drift. The storm shelf
 * stands apart and depends on a place and a given front.
 */
#include "world/weather/weather.h"

#include <algorithm>
#include <cmath>

#include "foundation/maths.h"
#include "foundation/noise.h"
#include "foundation/shaping.h"

namespace {

// A window over the cycle: up between the first two times, down between the last two.
double window(double p, double riseFrom, double riseTo, double fallFrom, double fallTo) {
    // smoothStep() takes its edges in falling order here, which turns the second rise into a fall.
    return smoothStep(riseFrom, riseTo, p) * smoothStep(fallTo, fallFrom, p);
}

// Two strokes every 23.7 seconds or so; the period wavers.
double lightningFlash(double p) {
    // The waver changes the clock's speed by less than a tenth, so it never runs backwards.
    // lightningSpot() uses the same formula; change both together.
    const double q = std::fmod(p + 5.7 * sinExact(0.017 * p), 23.7);
    const double mainStroke = window(q, 0, 0.089, 0.094, 0.46);
    // Begins at 0.46, just where the main stroke has died away, so the sum stays within 1.
    const double afterStroke = 0.47 * window(q, 0.46, 0.54, 0.59, 1.08);
    return afterStroke + mainStroke;
}

}  // namespace

WeatherSample sampleWeatherSchedule(double time) {
    WeatherSample weather;
    // All windows below are closed at both ends of the cycle, so nothing jumps when the phase
    // wraps.
    const double p = weather.phase = std::fmod(time, WeatherCycle);
    weather.night = window(p, 141, 212, 464, 540);
    weather.deepNight = window(p, 175, 254, 444, 513);
    weather.ash = window(p, 186, 365, 493, 559);
    // Swells between 0.52 and 1 of its window. Rain and flash build on it, so it must be set
    // before them.
    weather.storm = (0.76 + 0.24 * sinExact(0.066 * p + 1.8)) * window(p, 166, 241, 439, 520);
    // Reaches 0.92 at most; at phase 245 the storm is about 0.58 and this rain 0.66.
    const double stormRain = window(p, 209, 234, 251, 291) * (0.61 * weather.storm + 0.31);
    const double dawnRain = window(p, 448, 493, 546, 606);
    weather.rain = std::max(stormRain, dawnRain);
    weather.afterRain = std::max(0.67 * window(p, 219, 247, 265, 384), window(p, 460, 532, 596, 719));
    weather.flash = lightningFlash(p) * weather.storm;
    return weather;
}

double belowWeather(double height) { return smoothStep(2610, 1743, height); }

double highWindWeight(const WeatherSample& weather, double altitude) {
    return smoothStep(6000, 2910, altitude) * weather.storm;
}

Vec3 windAt(const WeatherSample& weather, Vec3 point) {
    // These waves don't repeat with the cycle. The break goes unseen, as storm and rain are 0 at
    // the wrap and the wind with them.
    const double a = weather.phase, u = 0.00083 * point.x, v = 0.00136 * point.z;
    const double f = sinExact(0.283 * a + u - 1.31 * v);
    const double g = sinExact(2 * u + 1.327 * a + v);
    const double h = sinExact(0.179 * a + 0.43 * v + 0.92 * u);
    // In a full storm this scale is 3.5 m/s up to 327 m, 9.4 m/s from 1150 to 2910 m, and 0 from
    // 6000 m on.
    const double gust =
        highWindWeight(weather, point.y) * (0.37 + 0.63 * smoothStep(327, 1150, point.y)) * 9.4;
    const double drift = weather.rain * belowWeather(point.y);
    return {(0.83 + 0.46 * f + 0.19 * g) * gust + 0.46 * drift, (0.279 * g + 0.18 * h) * gust,
            (0.38 + 0.62 * h + 0.28 * f) * gust + 0.23 * drift};
}

double stormShelfFootprint(double x, double z) {
    const double c = x + 2900, d = z + 670;
    // Spares the noise far out. The box is wider than the shelf: at 1630 m `n` is already 1.38,
    // past the 1.25 where the shelf ends.
    if (std::abs(c) > 1300 || std::abs(d) > 1630) return 0;
    // The term with `d` shears the ellipse, so that the shelf lies aslant.
    const double e = (c - 0.235 * d) / 648, n = d / 1180;
    const double raggedRim = 0.061 * sampleValueNoise2D(x, z, 431, 17817);
    return smoothStep(1.25, 0.526, std::sqrt(e * e + n * n) + raggedRim);
}

double stormShelfIntensity(double front, Vec3 point) {
    if (front <= 0) return 0;
    // Full between 973 and 1328 m of height, gone below 863 and above 1452 m.
    return stormShelfFootprint(point.x, point.z) * smoothStep(1452, 1328, point.y) *
           smoothStep(863, 973, point.y) * smoothstep01(front);
}
