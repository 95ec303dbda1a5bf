/*
 * Checks the ground and water surface of the world: known heights, footprints and tiles of full
 * detail, and what it does to moving boxes and lines of sight. Expected values are either recorded
 * heights or follow from the river's own section. Two tests switch the global WorldSeed to 42 and
 * must set it back to the default, on which the other tests rely.
 */
#include "world/surface/surface.h"

#include <gtest/gtest.h>

#include "foundation/seed.h"
#include "world/layout/river.h"
#include "world/layout/road.h"
#include "world/rock/rock_body.h"
#include "world/surface/surface_contact.h"

namespace {

TEST(Surface, AuthoredPlacesLieAtTheirHeights) {
    struct Case {
        const char* name;
        Vec3 place;
        double tolerance;
        bool inEveryWorld;
    };
    for (const Case& c : {
             Case{"Rain House", {-1450.6666666666667, 1316, -288}, 1e-9, true},
             Case{"ghat", {2380, 122.57, -1401.592}, 1e-9, true},
             Case{"lookout", {1810, 246.3892108535773, -1156.0270485736805}, 1e-6, false},
             Case{"Wind Steps", {-4992, 719, -1152}, 1e-9, false},
             Case{"Fold Camp", {-2688, 106.6, -3968}, 1e-9, false},
         })
        for (const std::uint64_t seed : {DefaultSeed, std::uint64_t{42}}) {
            // The Rain House and the ghat keep their heights under any of the two seeds; the other
            // three places exist in the default world alone.
            if (seed != DefaultSeed && !c.inEveryWorld) continue;
            WorldSeed = seed;
            EXPECT_NEAR(groundHeightAt(c.place), c.place.y, c.tolerance) << c.name << " in world " << seed;
        }
    WorldSeed = DefaultSeed;
    EXPECT_NEAR(groundHeightAt(roadPointAt(1810)), 246.3892108535773, 1e-6);
}

// Heights in 1/32 m, every 128 m along x from -5376.
TEST(Surface, GroundAroundTheWesternSites) {
    const auto ground = [](int column, double z) {
        // Rounded to whole steps, so 11556 stands for about 361.1 m. The map table's test expects
        // the same numbers at its corners.
        return std::lround(32 * groundHeightAt({-5376.0 + 128 * column, 0, z}));
    };
    const long northRow[] = {11556, 10238, 8148, 5938, 4066, 3457},
               southRow[] = {19958, 16275, 12793, 6947, 9435, 12848};
    for (int c = 0; c < 6; ++c) {
        EXPECT_EQ(ground(c, -4416), northRow[c]) << c;
        EXPECT_EQ(ground(c, 768), southRow[c]) << c << ", the last three on the Fan Table";
    }
}

TEST(Surface, FootprintsAndDetail) {
    EXPECT_TRUE(insideFoldFootprint({511, 0, 0}));
    EXPECT_FALSE(insideFoldFootprint({512, 0, 0})) << "an edge is outside";
    EXPECT_TRUE(segmentTouchesFoldFootprint({512, 0, 0}, {600, 0, 0})) << "but touches";
    EXPECT_TRUE(insideFoldFootprint({-4000, 0, 0}));
    EXPECT_TRUE(isFullDetailTile(-20, -5));
    EXPECT_TRUE(isFullDetailTile(4, -7));
    EXPECT_FALSE(isFullDetailTile(5, -7));
    WorldSeed = 42;
    EXPECT_FALSE(insideFoldFootprint({-4000, 0, 0}));
    // Tiles are 256 m wide, so this one holds the Wind Steps and loses its detail with them. Tile
    // (-6, -2) holds the Rain House and keeps it.
    EXPECT_FALSE(isFullDetailTile(-20, -5));
    EXPECT_TRUE(isFullDetailTile(-6, -2));
    WorldSeed = DefaultSeed;
}

TEST(Surface, WaterCoversTheGround) {
    const RiverSection river = riverCourseAt(2000);
    const Vec3 onRiver{2000, 0, river.centreZ + 5};
    // The water is tilted across its course, so 5 m from the middle it differs from the level by
    // five times the slope.
    EXPECT_DOUBLE_EQ(topSurfaceHeightAt(onRiver), river.level + 5 * river.crossSlope);
    EXPECT_LT(groundHeightAt(onRiver), river.level - 1);
    const Vec3 ashore{2000, 0, river.centreZ + 60};
    EXPECT_EQ(topSurfaceHeightAt(ashore), groundHeightAt(ashore));
}

// A cube that sinks onto the river, and one that starts in the ground.
TEST(Surface, StopsMovingBoxes) {
    const auto drop = [](Vec3 from, double depth) {
        const MovingBox box =
            makeMovingBox(from, {{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}}, {0.5, 0.5, 0.5}, {0, -depth, 0});
        RockContact contact;
        surfaceTrianglesHitBox(box.sweepMin, box.sweepMax, {&box, 1}, contact);
        return contact;
    };
    const double x = 3200, z = riverCourseAt(x).centreZ, level = topSurfaceHeightAt({x, 0, z});
    // The cube's bottom starts 2 m above the water and falls 4, so it lands near 0.5. From level +
    // 5 it would have to fall 4.5 and misses.
    const RockContact landing = drop({x, level + 2.5, z}, 4);
    EXPECT_NEAR(landing.time, 0.5, 0.02);
    EXPECT_GT(landing.normal.y, 0.99);
    EXPECT_FALSE(landing.overlapping);
    EXPECT_GT(drop({x, level + 5, z}, 4).time, 1);
    EXPECT_TRUE(drop({x, level, z}, 4).overlapping);
    EXPECT_EQ(drop({0, 0, 0}, 4).tests, 0) << "the Fold answers for itself";

    // Slopes of a tile of full detail, 200 m from its edge and 1 m before the other one.
    for (const auto& [eastward, time] : {std::pair{200.0, 0.3157}, {255.0, 0.3803}}) {
        const Vec3 slope{-5120 + eastward, 0, -1200};
        EXPECT_NEAR(drop(slope + (topSurfaceHeightAt(slope) + 2.5) * WorldUp, 4).time, time, 1e-3);
    }
}

TEST(Surface, BlocksLinesOfSight) {
    const double ground = topSurfaceHeightAt({3600, 0, -600});
    const SightSegment segment{{3600, ground + 2, -600}, {0, -16, 8}, 0.5};
    SightLine line;
    sampleSegmentClearance(segment, 0, line);
    // At the start the line is 2 m above the surface, and the segment's margin of 0.5 is taken
    // off.
    EXPECT_NEAR(line.bankGap, 1.5, 1e-9);
    sampleSegmentAtGridCrossings(segment, segment.start.x, segment.delta.x, line);
    EXPECT_NEAR(line.bankGap, 1.5, 1e-9) << "no lines are crossed along x";
    sampleSegmentAtGridCrossings(segment, segment.start.z, segment.delta.z, line);
    // The line falls 16 m over 8 m of z from a height of 2 m, so it has to run into the ground
    // before its end.
    EXPECT_LT(line.blockFraction, 1);
    EXPECT_EQ(line.block, segment.start + line.blockFraction * segment.delta);
}

}  // namespace
