#include "render/frame/day_colours.h"

#include <gtest/gtest.h>

namespace {

TEST(DayColours, AClearNoonIsPaintedAsItWasChosen) {
    FrameConstants noon;
    noon.daylight = {0, 0.8F, 0.6F, 1};
    const DayColours colours = coloursOfDay(noon);
    const struct {
        Float4 shown;
        float r, g, b, w;
    } cases[] = {{colours.sun, 3.30F, 3.02F, 2.55F, 0},
                 {colours.zenith, 0.085F, 0.215F, 0.56F, 0},
                 {colours.horizon, 0.50F, 0.70F, 0.92F, 0},
                 {colours.glow, 0.50F, 0.47F, 0.41F, 1}};
    for (const auto& [shown, r, g, b, w] : cases) {
        EXPECT_NEAR(shown.x, r, 1e-6);
        EXPECT_NEAR(shown.y, g, 1e-6);
        EXPECT_NEAR(shown.z, b, 1e-6);
        EXPECT_NEAR(shown.w, w, 1e-6);
    }
}

}  // namespace
