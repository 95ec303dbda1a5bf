/*
 * Samples the weather cycle of 720 s and what follows from it, such as wind and the direction of
 * light, and then the pull of the seam. The weather tests mostly take a sample for a time and pass
 * it on; the wind test fills a sample by hand to switch rain and storm one at a time. Tolerances
 * of 5e-5 and the like match the decimals written in the tables.
 */
#include <gtest/gtest.h>

#include <set>
#include <tuple>

#include "foundation/seed.h"
#include "world/weather/seam.h"
#include "world/weather/sky_light.h"
#include "world/weather/weather.h"

namespace {

void expectNear(Vec3 actual, Vec3 expected, double error) {
    EXPECT_NEAR(actual.x, expected.x, error);
    EXPECT_NEAR(actual.y, expected.y, error);
    EXPECT_NEAR(actual.z, expected.z, error);
}

TEST(Weather, OneCycle) {
    struct Case {
        const char* name;
        double time, night, deepNight, ash, rain, afterRain, storm;
    };
    // Time 1020 is 300 s into the second cycle, since 1020 - 720 = 300, so its phase must be 300.
    for (const Case& c :
         {Case{"noon", 0, 0, 0, 0, 0, 0, 0}, Case{"last afternoon light", 141, 0, 0, 0, 0, 0, 0},
          Case{"evening rain", 250, 1, 0.9926, 0.2921, 0.6971, 0.67, 0.6346},
          Case{"deep night of the second cycle", 1020, 1, 1, 0.7002, 0, 0.5302, 0.8515},
          Case{"wet dawn", 540, 0, 0, 0.2009, 1, 1, 0}, Case{"dry again", 719.9, 0, 0, 0, 0, 0, 0}}) {
        SCOPED_TRACE(c.name);
        const WeatherSample weather = sampleWeatherSchedule(c.time);
        EXPECT_DOUBLE_EQ(weather.phase, c.time >= 720 ? c.time - 720 : c.time);
        EXPECT_NEAR(weather.night, c.night, 5e-5);
        EXPECT_NEAR(weather.deepNight, c.deepNight, 5e-5);
        EXPECT_NEAR(weather.ash, c.ash, 5e-5);
        EXPECT_NEAR(weather.rain, c.rain, 5e-5);
        EXPECT_NEAR(weather.afterRain, c.afterRain, 5e-5);
        EXPECT_NEAR(weather.storm, c.storm, 5e-5);
    }
}

TEST(Weather, LightningStrikesOnlyInTheStorm) {
    int strikes = 0;
    double before = 0;
    for (double time = 0; time < 720; time += 0.01) {
        const WeatherSample weather = sampleWeatherSchedule(time);
        ASSERT_LE(weather.flash, weather.storm) << time;
        // Counts a strike only where the flash rises from zero, so a flash that lasts over many
        // steps of 0.01 s counts once.
        strikes += before == 0 && weather.flash > 0;
        before = weather.flash;
    }
    EXPECT_EQ(strikes, 15);  // one each 23.7 s
}

TEST(Weather, Wind) {
    WeatherSample weather{};
    weather.phase = 300;
    // A sample of zeros has neither rain nor storm, and so no wind. Rain alone then gives a fixed
    // wind, and at a height of 7000 there is none even with both.
    EXPECT_EQ(windAt(weather, {100, 500, 200}), Vec3{});
    weather.rain = 1;
    EXPECT_EQ(windAt(weather, {100, 500, 200}), (Vec3{0.46, 0, 0.23}));
    weather.storm = 1;
    EXPECT_EQ(windAt(weather, {100, 7000, 200}), Vec3{});
    weather.rain = 0;
    const Vec3 low = windAt(weather, {100, 327, 200}), high = windAt(weather, {100, 1150, 200});
    // In a dry storm the wind at 327 has the direction of that at 1150 and 0.37 of its strength.
    // The check below rules out that both are zero.
    expectNear(low, 0.37 * high, 1e-12);
    EXPECT_GT(high.x, 0);
}

TEST(Weather, StormShelf) {
    EXPECT_EQ(stormShelfIntensity(1, {-2900, 1100, -670}), 1);
    // A strength of 0 removes the shelf even at its full point. The next two lines lie below and
    // above it at the same place.
    EXPECT_EQ(stormShelfIntensity(0, {-2900, 1100, -670}), 0);
    EXPECT_EQ(stormShelfIntensity(1, {-2900, 863, -670}), 0);
    EXPECT_EQ(stormShelfIntensity(1, {-2900, 1452, -670}), 0);
    EXPECT_EQ(stormShelfFootprint(-1599, -670), 0);
}

TEST(SkyLight, FollowsItsKeys) {
    const Vec3 noon = sunDirectionAt(sampleWeatherSchedule(720), false);
    expectNear(noon, {-0.10606, 0.65238, 0.75044}, 5e-6);
    EXPECT_EQ(sunDirectionAt(sampleWeatherSchedule(51), false), normalize3({-0.247, 0.639, 0.732}));

    // Stepped light stays exactly the same between jumps, so a set of raw doubles counts its
    // directions; light that moved smoothly would fill the set with thousands.
    std::set<std::tuple<double, double, double>> steps;
    for (double time = 0; time < 720; time += 0.05) {
        const Vec3 light = sunDirectionAt(sampleWeatherSchedule(time), true);
        steps.insert({light.x, light.y, light.z});
    }
    EXPECT_EQ(steps.size(), 39u);  // 13 intervals, 3 jumps each
}

TEST(SkyLight, StudiesPrescribeTheirOwn) {
    // The two sky directions differ, so a mix-up between the smooth and the stepped one shows.
    SkyLight sky{{1, 0, 0}, {0, 1, 0}, GreyForm};
    EXPECT_EQ(keyLightDirection(sky, true), (Vec3{-0.683, 0.572, 0.456}));
    sky.studyKind = 17;
    EXPECT_EQ(keyLightDirection(sky, true), sunDirectionAt(sampleWeatherSchedule(0), false));
    sky.studyKind = 5;
    EXPECT_EQ(keyLightDirection(sky, false), sky.steppedSkyLight);
    sky.studyKind = 0;
    EXPECT_EQ(keyLightDirection(sky, true), sky.smoothSkyLight);
}

TEST(Seam, PullsAndTears) {
    expectNear(seamAxis, {0.158954, 0.925269, -0.344400}, 5e-7);
    struct Case {
        const char* name;
        Vec3 point;
        double distance, pull, tear;
    };
    // The axis has length 1, so the second point lies 350 m from the centre; a distance of 44.7
    // puts the seam's end at about 305.3 m. The last point is about 2269 m away but gets 1e8, the
    // answer for no seam in reach.
    for (const Case& c : {Case{"centre", SeamCentre, 0, 1, 1},
                          Case{"beyond the upper end", SeamCentre + 350 * seamAxis, 44.7, 0.99992, 0.1465},
                          Case{"high above", {613, 2480, -1175}, 440.5, 0, 0},
                          Case{"out of reach", SeamCentre + Vec3{2269.1, 0, 0}, 1e8, 0, 0}}) {
        SCOPED_TRACE(c.name);
        const SeamSample seam = sampleSeamProximity(c.point);
        EXPECT_NEAR(seam.seamDistance, c.distance, 0.05);
        EXPECT_NEAR(seam.pull, c.pull, 5e-6);
        EXPECT_NEAR(seam.tear, c.tear, 5e-5);
    }
    WorldSeed = 1;
    // In another world even the centre has no seam.
    EXPECT_EQ(sampleSeamProximity(SeamCentre).seamDistance, 1e8);
    WorldSeed = DefaultSeed;
}

TEST(Seam, WaysThatPassIt) {
    struct Case {
        const char* name;
        Vec3 from, dir;
        double reach;
        bool near;
    };
    const Vec3 west = SeamCentre - Vec3{1000, 0, 0};
    // Starting 1000 m west, a reach of 580 ends 420 m from the centre and is not near, while 600
    // ends at 400 m and is. The last case starts at the centre itself, yet a direction as short as
    // 0.01 counts as no way at all.
    for (const Case& c : {Case{"straight at it", west, {2, 0, 0}, 1000, true},
                          Case{"stops short of it", west, {1, 0, 0}, 580, false},
                          Case{"reaches it", west, {1, 0, 0}, 600, true},
                          Case{"flies away from it", west, {-1, 0, 0}, 1000, false},
                          Case{"passes above it", west + Vec3{0, 800, 0}, {1, 0, 0}, 1500, false},
                          Case{"goes nowhere", SeamCentre, {0.01, 0, 0}, 1000, false}}) {
        EXPECT_EQ(segmentNearSeamAxis(c.from, c.dir, c.reach), c.near) << c.name;
    }
}

}  // namespace
