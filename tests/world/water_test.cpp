/*
 * Checks the waters and the road beside them at chosen stations: level, width and the signed
 * distance to the edge, which is negative in the water and positive on land. Sections are computed
 * first, and points are then placed relative to them, so most cases hold no copied coordinates of
 * the banks. The last test changes WorldSeed case by case and restores DefaultSeed before it looks
 * at the tarn.
 */
#include <gtest/gtest.h>

#include "foundation/seed.h"
#include "world/layout/channel.h"
#include "world/layout/fall_stream.h"
#include "world/layout/river.h"
#include "world/layout/road.h"
#include "world/layout/start_anchor.h"
#include "world/layout/tarn.h"
#include "world/surface/water_distance.h"

namespace {

TEST(River, Course) {
    EXPECT_EQ(riverCourseAt(1072).level, 640);
    EXPECT_EQ(riverCourseAt(1092).level, 570);
    EXPECT_EQ(riverCourseAt(1112).level, 360);
    for (const double x : {33.0, 826.0, 853.0, 1125.0}) {
        SCOPED_TRACE(x);
        EXPECT_EQ(riverCourseAt(x).shiftA, 0);
        EXPECT_EQ(riverCourseAt(x).shiftB, 0);
        EXPECT_EQ(riverCourseAt(x).crossSlope, 0);
    }
    double before = riverCourseAt(0).level;
    // Steps of half a metre compare each level with the one before it; equal levels pass, so calm
    // stretches are allowed.
    for (double x = 0; x < 3500; x += 0.5) {  // no rapid runs uphill
        const double level = riverCourseAt(x).level;
        ASSERT_LE(level, before) << x;
        before = level;
    }
}

TEST(River, IslandAndBanks) {
    const RiverSection section = riverCourseAt(1000);
    // Side -1 is the bank towards smaller z and side 1 the one towards larger z, as the sums with
    // centreZ below and in the road test show.
    const double middle = riverSideChannelCentre(section, -1);
    EXPECT_LT(riverEdgeDistance(section, middle), 0);
    EXPECT_GT(riverEdgeDistance(section, section.centreZ), 0) << "the island is dry";
    const double bank = section.centreZ - riverBankHalfWidth(section, -1);
    EXPECT_NEAR(riverEdgeDistance(section, bank - 2), 2, 1e-9);
}

TEST(Road, RunsBesideTheRiver) {
    EXPECT_EQ(roadPointAt(1810), (Vec3{1810, 0, -1156.0270485736805}));
    struct Case {
        const char* name;
        double x, beyondBank;
    };
    for (const Case& c : {Case{"start of the detour", 623, 13}, Case{"end of the detour", 1620, 13},
                          Case{"before the ghat", 2200, 13}, Case{"at the ghat", 2400, 28}}) {
        const RiverSection section = riverCourseAt(c.x);
        const double bank = section.centreZ + riverBankHalfWidth(section, 1);
        EXPECT_NEAR(roadZAt(c.x, section) - bank, c.beyondBank, 1e-9) << c.name;
    }
}

TEST(Road, FootpathLeadsFromTheStartToTheRoad) {
    const StartRiverPath path = startRiverPathControls();
    EXPECT_EQ(startRiverPathPoint(0), path.p0);
    EXPECT_NEAR(startRiverPathPoint(1).z, roadPointAt(path.p3.x).z, 1e-9);
    EXPECT_GT(path.p0.x, path.p3.x);
    const Vec3 halfway = startRiverPathPoint(0.5);
    // The curve gives points by parameter, this sample by x, and both must describe the same path.
    // The window is 1 along the path and already 0 at 1.5 m beyond its start.
    const RoadAndFootpathSample sample = roadAndFootpathAt(halfway.x);
    EXPECT_NEAR(sample.footpathZ, halfway.z, 1e-3);
    EXPECT_EQ(sample.footpathWindow, 1);
    EXPECT_NEAR(placementClearance(halfway), 0, 1e-3);
    EXPECT_EQ(roadAndFootpathAt(path.p0.x + 1.5).footpathWindow, 0);
    EXPECT_NEAR(placementClearance(roadPointAt(1700)), 0, 1e-9);
    EXPECT_EQ(stripWobble(28), 0);
}

TEST(Channel, Sections) {
    EXPECT_EQ(channelStationAt(ChannelStart).halfWidth, 0);
    EXPECT_EQ(channelStationAt(ChannelEnd).halfWidth, 0);
    EXPECT_EQ(channelStationAt(25).halfWidth, 8.25) << "no wobble in the middle stretch";
    EXPECT_EQ(channelStationAt(-206).armHalfWidth, 0);
    const ChannelStation end = channelStationAt(ChannelEnd);
    // The width is 0 at the end, so the distance to the edge is the whole offset from the centre,
    // 3.
    EXPECT_EQ(channelCrossSectionDistance(end, end.centreZ + 3), 3);
    EXPECT_NEAR(channelWaterLevel(-73), 104.2, 0.05);

    double level = 0;
    const double z = channelStationAt(-300).centreZ;
    // The station along the channel is x + z + 6618, so this x leads back to station -300. The
    // later step of {30, 0, -30} keeps that sum and moves about 42 m sideways, off the water.
    const Vec3 onWater{-300 - 6618 - z, 0, z};
    EXPECT_TRUE(channelBandWaterLevel(onWater, level));
    EXPECT_NEAR(level, channelStationAt(-300).level, 0.05);
    EXPECT_FALSE(channelBandWaterLevel(onWater + Vec3{30, 0, -30}, level));
}

TEST(FallStream, Sections) {
    const StreamSection lip = fallStreamUpperAt(FallStreamLip);
    EXPECT_EQ(lip.centreX, -3384);
    EXPECT_EQ(lip.level, 752);
    EXPECT_EQ(lip.halfWidth, 15.5);
    EXPECT_EQ(fallStreamUpperAt(420).level, 496);
    EXPECT_EQ(fallStreamMargin(fallStreamUpperAt(380)), 8);
    EXPECT_EQ(fallStreamMargin(lip), 0);
    EXPECT_EQ(fallStreamMargin(fallStreamLowerAt(400)), 8);

    double level = 0;
    // Stations of this stream run against z, so station 400 lies at z = -400.
    EXPECT_TRUE(fallStreamWaterLevel({fallStreamUpperAt(400).centreX, 0, -400}, level));
    EXPECT_LT(level, 752);
    EXPECT_GT(level, 496) << "where the reaches overlap the upper one counts";
    EXPECT_EQ(fallStreamSignedDistance({-3400, 0, 384}), 1000000);
}

TEST(WaterDistance, NearAndFar) {
    const RiverSection mouth = riverCourseAt(3390), middle = riverCourseAt(2000);
    const double bank = middle.centreZ + riverBankHalfWidth(middle, 1);
    // Region and tarn are computed here, while the default seed still holds, because the loop
    // below changes it.
    const RegionRecord meadow = computeRegionRecord(0, -1);
    const TarnSite tarn = seededRegionFeature(meadow);
    struct Case {
        const char* name;
        Vec3 point;
        std::uint64_t seed;
        double distance;
    };
    // At the mouth -50 means 50 m inside the nearest edge. 1000000 and 1000000000 are not
    // measured: they are the answers where no water is in reach, the first in the default world,
    // the second in world 42.
    for (const Case& c : {
             Case{"river mouth", {3390, 0, mouth.centreZ}, DefaultSeed, -50},
             Case{"beyond a bank", {2000, 0, bank + 2}, DefaultSeed, 2},
             Case{"far away", {-641, 0, 0}, DefaultSeed, 1000000},
             Case{"far away in another world", {-641, 0, 0}, 42, 1000000000},
             Case{"across a tarn", tarn.position + 400 * meadow.inboundAcross, DefaultSeed, 165.9},
         }) {
        // The seed has to be set before the query, which answers for the current world.
        WorldSeed = c.seed;
        EXPECT_NEAR(waterSignedDistance(c.point), c.distance, 1e-9) << c.name;
    }
    WorldSeed = DefaultSeed;
    EXPECT_LT(waterSignedDistance(tarn.position), -1);
    double level = 0;
    EXPECT_TRUE(tarnWaterLevel(tarn.position, level));
    EXPECT_EQ(level, tarn.position.y);
}

}  // namespace
