#include "render/frame/day_colours.h"

#include <gtest/gtest.h>

#include <array>
#include <cmath>

#include "world/weather/sky_light.h"

namespace {

TEST(DayColours, AClearNoonIsPaintedAsItWasChosen) {
    FrameConstants noon;
    noon.daylight = {0, 0.8F, 0.6F, 1};
    const DayColours colours = coloursOfDay({}, noon);
    const struct {
        Float4 shown;
        float r, g, b, w;
    } cases[] = {{colours.daySun, 3.30F, 3.02F, 2.55F, 0},
                 {colours.dayZenith, 0.085F, 0.215F, 0.56F, 0},
                 {colours.dayHorizon, 0.50F, 0.70F, 0.92F, 0},
                 {colours.dayGlow, 0.50F, 0.47F, 0.41F, 1}};
    for (const auto& [shown, r, g, b, w] : cases) {
        EXPECT_NEAR(shown.x, r, 1e-6);
        EXPECT_NEAR(shown.y, g, 1e-6);
        EXPECT_NEAR(shown.z, b, 1e-6);
        EXPECT_NEAR(shown.w, w, 1e-6);
    }
}

TEST(DayColours, NothingJumpsInAWholeDay) {
    const auto shownAt = [](double time) {
        const WeatherSample weather = sampleWeatherSchedule(time);
        FrameConstants frame;
        frame.daylight.y = static_cast<float>(sunDirectionAt(weather, false).y);
        const DayColours colours = coloursOfDay(weather, frame);
        const float exposure = colours.dayGlow.w;
        return std::array{colours.daySun.x * exposure,       colours.dayZenith.z * exposure,
                          colours.dayHorizon.x * exposure,   colours.daySkyLight.z * exposure,
                          colours.dayLandLight.x * exposure, colours.dayLandLight.w};
    };
    auto before = shownAt(0);
    for (double time = 0.25; time <= WeatherCycle + 1; time += 0.25) {
        const auto now = shownAt(time);
        for (std::size_t i = 0; i < now.size(); ++i) {
            EXPECT_LT(std::abs(now[i] - before[i]), 0.06) << "colour " << i << " at " << time;
        }
        before = now;
    }
}

}  // namespace
