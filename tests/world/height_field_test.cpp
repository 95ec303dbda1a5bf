/*
 * Holds the terrain to known heights and to rules about its shape: level places, no sudden cuts,
 * tile borders that match, and flat landing floors. Points are mostly given in metres, but
 * latticeHeight takes lattice indices, which are multiplied by LatticePitch to compare the two.
 * Tests that set the global world seed must restore it, because the known heights belong to the
 * default world.
 */
#include "world/terrain/height_field.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "foundation/seed.h"
#include "world/layout/grid.h"
#include "world/layout/regions.h"

namespace {

struct KnownHeight {
    const char* landform;
    // The two heights differ only where weathering acts: at "spurs" it takes off about 1.617 m, at
    // "falls" it adds 1.223 m, and in many rows it changes nothing.
    double x, z, withRiver, weathered;
};

// clang-format off
constexpr KnownHeight KnownHeights[] = {
    {"central ridges",           -900,     1900,  464.847757,  464.847757},
    {"macro landform",           9000,     9000,  355.534973,  355.534973},
    {"range bands, rim",       -14000,   -15000,  739.238465,  739.238465},
    {"outer massifs, regions",   5941,     -384,  881.692689,  881.692689},
    {"outer massifs",           -8205,    -2455, 2847.451213, 2847.451213},
    {"eastern valley",           3600,    -1500,  186.399018,  186.399018},
    {"summit crags",              120,      565, 1711.444880, 1711.444880},
    {"spurs",                     610,      731, 1299.000246, 1297.383141},
    {"walls, bend",              -500,    -3000,  622.380419,  622.380419},
    {"massif ribs",             -1700,     -150, 1234.642644, 1234.622688},
    {"massif spines",           -1100,      150,  408.720716,  407.729419},
    {"meadow, tarn",             7200,      300,  364.687551,  364.687551},
    {"pass",                    -6500,     6500,  885.368916,  885.368916},
    {"steps",                    6500,     7300, 1034.406569, 1034.406569},
    {"Wind Steps landform",     -5300,     -900,  479.376412,  479.376412},
    {"Wind Steps massif",       -3700,      500, 1253.376315, 1253.376315},
    {"Fold Camp, channel",      -2900,    -4700,  318.839395,  318.839395},
    {"fall stream cliff",       -3420,     -400,  758.536603,  758.536603},
    {"upstream valley",           500,    -1300,  772.277183,  772.936679},
    {"falls",                    1000,    -1250,  654.008444,  655.231289},
    {"road detour",               900, -1153.19,  606.623554,  606.623554},
    {"shoulder fill",            1100,     -900,  268.824306,  269.030068},
    {"bank ramp",                 800,    -1280,  681.604050,  681.604263},
    {"north bench",              1850,     -500,  342.285971,  342.285971},
    {"bed, cross slope",         2000,    -1317,  180.114123,  180.114123},
};
// clang-format on

TEST(HeightField, everyLandformHasItsHeights) {
    for (const KnownHeight& known : KnownHeights) {
        SCOPED_TRACE(known.landform);
        // The table is rounded to six decimals, which alone can be off by 5e-7, so the tolerance
        // leaves hardly anything beyond the rounding.
        EXPECT_NEAR(terrainHeightWithRiver(known.x, known.z), known.withRiver, 6e-7);
        EXPECT_NEAR(terrainHeightWeathered(known.x, known.z), known.weathered, 6e-7);
    }
}

TEST(HeightField, placesLieLevel) {
    struct Place {
        const char* name;
        double x, z, height;
        bool everyWorld;
    };
    constexpr Place places[] = {{"summit", 136, 512, 1680, true},
                                {"Rain House", -1450.6666666666667, -288, 1316, true},
                                {"ghat", 2380, -1401.592, 122.57, true},
                                {"lookout", 1810, -1156.0270485736805, 246.3892108535773, true},
                                {"Wind Steps", -4992, -1152, 719, false},
                                {"Fold Camp", -2688, -3968, 106.6, false}};
    for (const std::uint64_t seed : {DefaultSeed, std::uint64_t{1}, std::uint64_t{99}}) {
        // The heights have to follow the seed at once, although the same points were asked for in
        // the previous world.
        WorldSeed = seed;
        for (const Place& place : places)
            if (place.everyWorld || seed == DefaultSeed) {
                EXPECT_NEAR(terrainHeightWeathered(place.x, place.z), place.height, 1e-6)
                    << place.name << ", seed " << seed;
            }
    }
    WorldSeed = DefaultSeed;
}

// Height difference of two points a hair apart, where the ground jumps most between them.
double steepestJump(Vec3 from, Vec3 to) {
    const auto height = [](Vec3 p) { return terrainHeightWeathered(p.x, p.z); };
    // Halves the stretch and keeps the half with the greater height difference. A metre takes 20
    // halvings. On a plain slope the difference shrinks to almost nothing with the distance, while
    // at a cut it stays as large as the cut.
    while (horizontalLength(to - from) > 1e-6) {
        const Vec3 middle = 0.5 * (from + to);
        const double h = height(middle);
        (std::abs(h - height(from)) > std::abs(height(to) - h) ? to : from) = middle;
    }
    return std::abs(height(to) - height(from));
}

TEST(HeightField, noStraightCuts) {
    // Jumps below this are accepted, so the test rules out tall cuts and not every ledge.
    constexpr double LargestJump = 4.2;
    struct Line {
        const char* name;
        Vec3 from, to;
    };
    constexpr Line lines[] = {{"across the valley floor at Fold Camp", {-2650, 0, -7260}, {-2450, 0, -7260}},
                              {"along it, below the upper hills", {-3672, 0, -5400}, {-3672, 0, -5700}},
                              {"head of the fall stream", {-3390, 0, 200}, {-3390, 0, 380}},
                              {"behind a tarn", {6030, 0, -13796}, {6230, 0, -13796}}};
    for (const Line& line : lines)
        for (int i = 0; i < 200; ++i) {
            // Each step begins where the last one ended, so the line is searched without gaps. A
            // line of 200 m is cut into steps of 1 m.
            const Vec3 step = (line.to - line.from) * (1.0 / 200), at = line.from + double(i) * step;
            ASSERT_LT(steepestJump(at, at + step), LargestJump) << line.name << " at " << at.x << " " << at.z;
        }
}

TEST(HeightField, bordersFitTilesOfHalfTheDetail) {
    const auto at = [](double x, double z) {
        return terrainHeightWeathered(x * LatticePitch, z * LatticePitch);
    };
    // On a border, at a multiple of 96, a point with an odd index along it takes the mean of its
    // two even neighbours. A tile that keeps only every second point draws that same straight
    // edge, so no crack opens. The comparisons are exact because even a tiny difference would part
    // the tiles.
    EXPECT_EQ(latticeHeight(96, 1), (at(96, 0) + at(96, 2)) / 2);
    EXPECT_EQ(latticeHeight(-96, -1), (at(-96, -2) + at(-96, 0)) / 2);
    EXPECT_EQ(latticeHeight(1, 96), (at(0, 96) + at(2, 96)) / 2);
    // Even points on a border, and points within a tile, keep their own height.
    EXPECT_EQ(latticeHeight(96, 2), at(96, 2));
    EXPECT_EQ(latticeHeight(5, 7), at(5, 7));
}

TEST(Regions, kinds) {
    EXPECT_EQ(computeRegionRecord(0, 0).id, 905831460873149350u);
    EXPECT_EQ(computeRegionRecord(0, -1).id, 906907031190555439u);
    int count[7] = {};
    for (int z = -4; z <= 4; ++z)
        for (int x = -4; x <= 4; ++x) ++count[computeRegionRecord(x, z).kind];
    EXPECT_THAT(count, testing::ElementsAre(1, 20, 20, 11, 16, 4, 9));
}

TEST(Regions, landingFloorsAreFlat) {
    for (int z = -4; z <= 4; ++z)
        for (int x = -4; x <= 4; ++x) {
            const RegionRecord region = computeRegionRecord(x, z);
            // Leaves out the kinds before Meadow, and the three middle rows and columns of
            // regions, so at most 36 regions are checked.
            if (region.kind < Meadow || std::abs(x) <= 1 || std::abs(z) <= 1) continue;
            for (const double u : {-16, 0, 16}) {
                const Vec3 at = region.floor + u * region.inboundAlong + 21 * region.inboundAcross;
                EXPECT_NEAR(terrainHeightWeathered(at.x, at.z), region.floor.y, 1e-6)
                    << regionKindName(region.kind) << " " << x << " " << z;
            }
        }
}

}  // namespace
