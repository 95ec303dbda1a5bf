/*
 * Walks through the whole weather cycle in steps of 0.25 and checks that no colour changes visibly
 * between two neighbours.
 */
#include "render/frame/day_colours.h"

#include <gtest/gtest.h>

#include <array>
#include <cmath>

#include "world/weather/sky_light.h"

namespace {

TEST(DayColours, NothingJumpsInAWholeDay) {
    const auto shownAt = [](double time) {
        const WeatherSample weather = sampleWeatherSchedule(time);
        FrameConstants frame;
        frame.daylight.y = static_cast<float>(sunDirectionAt(weather, false).y);
        const DayColours colours = coloursOfDay(weather, frame);
        const float exposure = colours.dayGlow.w;
        // The colours are multiplied by the exposure because only the product is seen: a jump in
        // one that the other makes up for is none.
        return std::array{colours.daySun.x * exposure,       colours.dayZenith.z * exposure,
                          colours.dayHorizon.x * exposure,   colours.daySkyLight.z * exposure,
                          colours.dayLandLight.x * exposure, colours.dayLandLight.w};
    };
    auto before = shownAt(0);
    // Runs past the end of the cycle, so that the step from its last moment to its first is
    // compared too.
    for (double time = 0.25; time <= WeatherCycle + 1; time += 0.25) {
        const auto now = shownAt(time);
        for (std::size_t i = 0; i < now.size(); ++i) {
            EXPECT_LT(std::abs(now[i] - before[i]), 0.06) << "colour " << i << " at " << time;
        }
        before = now;
    }
}

}  // namespace
