/*
 * Works out, once for a frame, the colours and shared numbers that follow from the weather and the
 * frame's constants. Hour condenses the weather into weights for night, golden light, ash,
 * overcast and lightning. coloursOfDay mixes fixed palettes by these weights and packs a further
 * number beside each colour. Nothing is kept between calls, but the frame's daylight, storm, eye
 * and raster values must be filled in beforehand.
 */
#include "render/frame/day_colours.h"

#include <algorithm>
#include <cmath>

#include "foundation/shaping.h"

namespace {

constexpr Vec3 White{1, 1, 1};

Vec3 blend(Vec3 from, Vec3 to, double weight) { return from + (to - from) * weight; }
Vec3 times(Vec3 a, Vec3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
double luminance(Vec3 colour) { return dot(colour, {0.2126, 0.7152, 0.0722}); }

// Between squalls the sky opens.
double overcastIn(double storm, double rain) {
    // The stronger cause wins; the two do not add up. Rain alone reaches 0.8 at most, from 0.7
    // upwards, while a storm counts only above 0.5 but can close the sky fully.
    return std::max(smoothStep(0.5, 1, storm), 0.8 * smoothStep(0, 0.7, rain));
}

// Clouds take longer than light to grow and to dissolve.
double cloudCover(double phase) {
    double sum = 0;
    for (int i = -5; i <= 5; ++i) {
        // Eleven samples lie 4 apart, from 20 before the phase to 20 after it. At phase 0 the
        // first asks for WeatherCycle - 20 instead of -20, which relies on the schedule repeating
        // after a cycle.
        const WeatherSample weather = sampleWeatherSchedule(phase + WeatherCycle + 4 * i);
        sum += overcastIn(weather.storm, weather.rain);
    }
    return sum / 11;
}

// All colours start from these.
struct Hour {
    // Members are initialised in the order of declaration. golden reads night, and flash reads
    // flashAtEye, so those two must stay ahead of them.
    double night, ash, golden, overcast;
    double flashAtEye;
    Vec3 flash;  // lightning, thrown back by the clouds from all sides

    Hour(const WeatherSample& weather, const FrameConstants& frame)
        : night(weather.night),
          ash(weather.ash),
          golden(std::max(smoothStep(0.42, 0.10, frame.daylight.y) * smoothStep(1, 0.55, night),
                          smoothStep(0.03, 0.45, night) * smoothStep(1, 0.8, night))),
          overcast(overcastIn(weather.storm, weather.rain)),
          flashAtEye(frame.stormInfo.z),
          flash(Vec3{0.045, 0.057, 0.09} * flashAtEye) {}

    // Grey by day; nights stay blue.
    Vec3 inWeather(Vec3 colour, Vec3 grey) const {
        // The weight falls from 1 by day to 0.4 at full night. Both tints are scaled by luminance,
        // so a dark colour stays dark when it turns grey or ashen.
        const double weight = 1 - 0.6 * night;
        const Vec3 clouded = blend(colour, grey * (2.2 * luminance(colour)), 0.8 * weight * overcast);
        return blend(clouded, Vec3{1.13, 0.94, 0.80} * luminance(clouded), 0.4 * weight * ash);
    }
    Vec3 sky(Vec3 noon, Vec3 low, Vec3 dark, Vec3 grey) const {
        // Night is mixed in last, so at full night nothing golden remains. The flash is added
        // after the weather, so overcast does not dull it.
        return inWeather(blend(blend(noon, low, golden), dark, night), grey) + flash;
    }
};

Vec3 directionToStrike(const FrameConstants& frame) {
    const Float4& strike = frame.thunderhead;
    return normalize3({strike.x, strike.y + 500.0, strike.z});  // half up the bolt
}

double pixelAtOneMetre(const FrameConstants& frame) {
    const Float4& top = frame.top;
    return 2 * vectorLength({top.x, top.y, top.z}) * frame.rasterInfo.w;
}

// What a metre of air at the eye takes from green light: dust lies low, and the sky's own blue thins out
// above.
Float4 airAtEye(const WeatherSample& weather, const FrameConstants& frame) {
    const double height = frame.eyeTime.y;
    const double dust = 1 + 1.5 * weather.rain + 0.6 * weather.storm + 0.9 * weather.ash -
                        0.35 * weather.afterRain * (1 - weather.rain);
    // The haze thins to about 37 percent with each 1500 metres of height. The :: is needed because
    // the Vec3 blend above hides the one for plain numbers inside this namespace.
    return float4(5.5e-5 * std::exp((70 - height) / 1500) * dust,
                  1e-5 * ::blend(1, 0.25, smoothStep(3000, 8000, height)), std::sin(frame.passage.y),
                  std::cos(frame.passage.y));
}

}  // namespace

DayColours coloursOfDay(const WeatherSample& weather, const FrameConstants& frame) {
    const Hour hour(weather, frame);
    const double night = hour.night, golden = hour.golden, moonUp = smoothStep(0.7, 1, night);

    // Sunlight fades as night goes from 0.45 to 1, and moonlight comes in from 0.7, so the two
    // overlap. Full overcast leaves 18 percent of both.
    const Vec3 sun = (blend({3.30, 3.02, 2.55}, {3.30, 1.55, 0.52}, golden) * smoothStep(0, 0.55, 1 - night) +
                      Vec3{0.092, 0.132, 0.216} * moonUp) *
                     (1 - 0.82 * hour.overcast);
    const Vec3 glow = (blend({0.50, 0.47, 0.41}, {1.9, 0.72, 0.20}, golden) * smoothStep(0, 0.5, 1 - night) +
                       Vec3{0.029, 0.041, 0.068} * moonUp) *
                      (1 - 0.75 * hour.overcast);
    const Vec3 zenith =
        hour.sky({0.085, 0.215, 0.56}, {0.13, 0.17, 0.37}, {0.003, 0.0053, 0.0125}, {0.30, 0.35, 0.43});
    const Vec3 horizon =
        hour.sky({0.50, 0.70, 0.92}, {0.45, 0.36, 0.44}, {0.016, 0.025, 0.045}, {0.60, 0.66, 0.74});

    const Vec3 dome = 0.62 * (zenith + horizon);
    const Vec3 skyLight = blend(dome, White * luminance(dome), 0.25) * blend(1, 1.3, night);
    const Vec3 landLight = times(sun * (frame.daylight.y * 0.17) + horizon * 0.2, {1, 0.88, 0.68});

    // The floor prevents a division by zero when the light stands straight overhead.
    const double level = std::max(std::hypot(frame.daylight.x, frame.daylight.z), 0.001F);
    const double lampsLit = smoothStep(0.08, 0.65, night);
    // Full night gives 1 / 0.2 = 5, and a flash of 1 brings that down to 5 / 1.9, about 2.6.
    const double exposure = 1 / blend(1, 0.2, smoothStep(0.6, 1, night)) * (1 + 0.6 * golden) *
                            (1 + 0.25 * hour.overcast * (1 - night)) /
                            (1 + 0.9 * hour.flashAtEye);  // or lightning turns night into pale day
    return {float4(sun, golden),
            float4(zenith, hour.overcast),
            float4(horizon, lampsLit),
            float4(glow, exposure),
            float4(skyLight, 1 / level),
            float4(landLight, cloudCover(weather.phase)),
            float4(directionToStrike(frame), pixelAtOneMetre(frame)),
            airAtEye(weather, frame)};
}
