/*
 * Pins points of the fold's surface to known coordinates. Section points are looked up whole,
 * while rim points are computed from a section that the caller supplies, and the face band is then
 * applied to such a point in place. A change to the shape on purpose needs new numbers here.
 */
#include "world/terrain/fold_shape.h"

#include <gtest/gtest.h>

namespace {

void expectNear(Vec3 actual, Vec3 expected) {
    EXPECT_NEAR(actual.x, expected.x, 1e-6);
    EXPECT_NEAR(actual.y, expected.y, 1e-6);
    EXPECT_NEAR(actual.z, expected.z, 1e-6);
}

TEST(FoldShape, SectionsHoldTheirKeysAndEnds) {
    expectNear(foldSectionPoint(127, 3), {166, 1161, -256});
    expectNear(foldSectionPoint(2, 7), {333, 661, -679});
    expectNear(foldSectionPoint(480, 0), {0, 1281, 466});
}

TEST(FoldShape, RimPoints) {
    expectNear(foldRimPoint(100, 200, 1, foldSection(200)), {240.160400, 1206.551539, -40.353321});
    Vec3 banded = foldRimPoint(150, 230, 1, foldSection(230));
    shapeFoldFaceBand(banded, 230, 1);
    expectNear(banded, {301.180659, 928.454353, 137.772527});
}

TEST(FoldShape, RimLevels) {
    const struct {
        int lateral;
        double row;
    } levels[] = {{18, 301.396361}, {40, 284.538622}, {64, 288.580744}, {93, 327.062321}};
    for (const auto& level : levels) EXPECT_NEAR(solveFoldRimLevel(level.lateral, 1), level.row, 1e-6);
}

TEST(FoldShape, WeatheringOffset) {
    // The offset comes with the vertical part first, so it is put back into x, y, z order before
    // comparing.
    const auto [vertical, alongX, alongZ] = weatheringNoiseOffset({250, 1100, -200});
    expectNear({alongX, vertical, alongZ}, {-1.470652, -4.749611, -0.239920});
}

}  // namespace
