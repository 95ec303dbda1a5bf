#include "world/terrain/height_field.h"

#include <gtest/gtest.h>

#include "world/terrain/regions.h"

namespace {

struct KnownHeight {
    const char* landform;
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
        EXPECT_NEAR(terrainHeightWithRiver(known.x, known.z), known.withRiver, 6e-7);
        EXPECT_NEAR(terrainHeightWeathered(known.x, known.z), known.weathered, 6e-7);
    }
}

}  // namespace
