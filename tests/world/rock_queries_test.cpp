// A small form that is folded like an S: a floor at height 10, a roof above it, and a top at 18.
#include <gtest/gtest.h>

#include "foundation/maths.h"
#include "world/rock/lattice.h"
#include "world/rock/rock_casts.h"
#include "world/rock/rock_column.h"
#include "world/rock/rock_contacts.h"

namespace {

constexpr RockForm SmallForm{0, 16, 0, 16, 6, 9, 0, 0, 4, 4, 4, 6};

FoldBody foldedBody() {
    // One entry for each column, repeated in every row. The line goes out along the floor to x 10,
    // back up the roof to x 4 at height 14, and out again over the top. At x 7 it is therefore met
    // three times, at 10, 12 and 16.
    constexpr struct { double x, y; } profile[] = {{0, 10}, {4, 10}, {10, 10}, {4, 14}, {10, 18}, {16, 18}};
    RockLattice lattice(SmallForm);
    for (int row = 0; row < SmallForm.rows; ++row) {
        for (int column = 0; column < SmallForm.columns; ++column) {
            lattice.points[row * SmallForm.columns + column] = {profile[column].x, profile[column].y,
                                                                2.0 * row};
        }
    }
    return finishRockBody(std::move(lattice), [](int, int) { return 0.0; });
}

class RockQueries : public testing::Test {
  protected:
    // GoogleTest makes a new fixture for each test, so each gets a body of its own.
    const FoldBody body = foldedBody();
};

TEST_F(RockQueries, ColumnUnderAnOverhang) {
    // In open air the floor is the nearest surface beneath the point; inside rock it is the
    // nearest one above, so 13 under the top gives 16. A point exactly on a surface counts as
    // outside.
    const struct {
        const char* name;
        double x, y;
        double floor;
        bool inside;
        int crossings;
    } cases[] = {
        {"above one layer", 2, 11, 10, false, 1}, {"below one layer", 2, 9, 10, true, 1},
        {"under the roof", 7, 11, 10, false, 3},  {"in the rock above the roof", 7, 13, 16, true, 3},
        {"on the top", 7, 16, 16, false, 3},      {"below everything", 7, 9, 10, true, 3},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        // z 6 lies exactly on a row of the lattice, so the crossings also show that an edge shared
        // by two triangles counts once.
        const RockColumn column = queryRockColumn(body, {c.x, c.y, 6});
        EXPECT_DOUBLE_EQ(rockColumnFloor(column), c.floor);
        EXPECT_EQ(rockColumnInside(column), c.inside);
        EXPECT_EQ(column.crossings, c.crossings);
    }
    EXPECT_DOUBLE_EQ(queryRockColumn(body, {7, 11, 6}).ceilingAbove, 12);
    EXPECT_THROW(queryRockColumn(body, {20, 11, 6}), std::runtime_error);
}

TEST_F(RockQueries, SegmentsMeetTheNearestFace) {
    // From 20 down to 0 the top at 16 is met after 4 of 20, or 0.2. Both slopes rise 4 over 6,
    // which gives a normal with y 6 / sqrt(52) = 3 / sqrt(13). Seen from behind, the normal still
    // points out of the rock.
    const struct {
        const char* name;
        Vec3 from, to;
        bool frontOnly;
        double fraction;
        double normalY;
    } cases[] = {
        {"down onto the top", {7, 20, 6.5}, {7, 0, 6.5}, true, 0.2, 3 / std::sqrt(13)},
        {"up against the roof", {7, 11, 6.5}, {7, 21, 6.5}, true, 0.1, -3 / std::sqrt(13)},
        {"out of the rock", {7, 13, 6.5}, {7, 15.9, 6.5}, true, INFINITY, 0},
        {"the same face from behind", {7, 13, 6.5}, {7, 17, 6.5}, false, 0.75, 3 / std::sqrt(13)},
        {"past the form", {-9, 12, -1}, {30, 12, -1}, false, INFINITY, 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const RockHit hit = castSegment(body, c.from, c.to, c.frontOnly);
        EXPECT_EQ(hit.found(), std::isfinite(c.fraction));
        // A miss has an infinite fraction, and the difference of two infinities is not a number,
        // so it can't be compared with EXPECT_NEAR.
        if (hit.found()) {
            EXPECT_NEAR(hit.fraction, c.fraction, 1e-12);
        }
        EXPECT_NEAR(hit.normal.y, c.normalY, 1e-12);
    }
}

TEST_F(RockQueries, ABoxStopsUnderTheRoof) {
    const std::array<Vec3, 3> axes{{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}};
    // The box's top starts at 10.75. The roof falls by 2/3 per metre towards x 10, so at x 8.25 it
    // is at 10 + 1.75 * 2/3, or 11 1/6, and the time is about 0.104.
    const MovingBox box = makeMovingBox({8, 10.5, 8}, axes, {0.25, 0.25, 3}, {0, 4, 0});
    RockContact contact;
    walkRockContacts(box, body, contact);
    EXPECT_NEAR(contact.time, (11.0 + 1.0 / 6 - 10.75) / 4,
                1e-12);  // its edge at x 8.25 meets the roof first
    EXPECT_LT(contact.normal.y, 0);
    EXPECT_FALSE(contact.overlapping);

    // Index cells share triangles; each is tested once.
    const auto overlap = [](std::array<double, 3> corners, double low, double high) {
        return std::ranges::max(corners) >= low && std::ranges::min(corners) <= high;
    };
    int inReach = 0;
    // Ids count two triangles per cell, with idColumns cells to a row. The last of these has no
    // lattice column behind it and must be skipped before its corners are looked up.
    for (std::uint32_t id = 0; id < 2u * SmallForm.idColumns * (SmallForm.rows - 1); ++id) {
        if (id / 2 % SmallForm.idColumns == SmallForm.idColumns - 1) continue;  // behind the last column
        const auto [a, b, c] = latticeTriangle(body, id);
        inReach += overlap({a.x, b.x, c.x}, box.sweepMin.x, box.sweepMax.x) &&
                   overlap({a.y, b.y, c.y}, box.sweepMin.y, box.sweepMax.y) &&
                   overlap({a.z, b.z, c.z}, box.sweepMin.z, box.sweepMax.z);
    }
    EXPECT_EQ(contact.tests, inReach);
    EXPECT_GT(contact.visited, inReach);
}

TEST_F(RockQueries, RockUnderTheFootprint) {
    // 1e9 and -1e9 stand for no rock above or below. At heading 0 the narrow side reaches x 4.221,
    // where the roof is at 13.853, wholly above 12. Turned by a quarter, that side cuts 0.221 into
    // a row of cells 2 deep; their diagonal drops 4, so the sliver reaches 0.442 below 14.
    const struct {
        const char* name;
        Vec3 point;
        double heading;
        double lowestAbove, highestBelow;
        bool straddles;
    } cases[] = {
        {"over the form", {8, 30, 8}, 0, 1e9, 18, false},
        {"between floor and roof", {8, 12, 8}, 0, 14, 10, true},
        {"its narrow side at the roof's edge", {0, 12, 8}, 0, 14 - 0.221 * 2 / 3, 10, false},
        {"its long side under the roof", {0, 12, 8}, Pi / 2, 14 - 0.221 * 2, 10, true},
        {"off the form", {40, 12, 8}, 0, 1e9, -1e9, false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const FootprintRockSpan span = probeFoldUnderFootprint(body, c.point, c.heading);
        EXPECT_NEAR(span.lowestAbove, c.lowestAbove, 1e-9);
        EXPECT_NEAR(span.highestBelow, c.highestBelow, 1e-9);
        EXPECT_EQ(span.straddling > 0, c.straddles);
        EXPECT_EQ(span.touching > 0, c.highestBelow > 0);
    }
}

TEST(RockCreases, ASharpFoldOpensAndTheBorderStays) {
    RockLattice lattice(SmallForm);
    for (int row = 0; row < SmallForm.rows; ++row) {
        for (int column = 0; column < SmallForm.columns; ++column) {
            lattice.points[row * SmallForm.columns + column] = {3.0 * column, 0, 2.0 * row};
        }
    }
    const std::vector<Vec3> flat = lattice.points;
    limitCreases(lattice, CommonCreases);
    EXPECT_EQ(lattice.points, flat);

    // A ridge along z whose faces meet at a cosine of 0.1
    for (int row = 0; row < SmallForm.rows; ++row) lattice.points[row * SmallForm.columns + 3].y = 2.7136;
    // Slopes of 2.7136 over 3 on both sides give (9 - 7.364) / (9 + 7.364) = 0.1, sharper than the
    // limit allows.
    limitCreases(lattice, CommonCreases);
    const Vec3* middle = &lattice.points[4 * SmallForm.columns];
    const auto normal = [&](int column) {
        const Vec3 across = middle[column + 1] - middle[column];
        return normalize3(cross(middle[column + SmallForm.columns] - middle[column], across));
    };
    EXPECT_GE(dot(normal(2), normal(3)), 0.247);
    // Compared exactly: the first column must not move at all, even in the rows where the ridge
    // meets the border.
    for (int row = 0; row < SmallForm.rows; ++row) {
        EXPECT_EQ(lattice.points[row * SmallForm.columns], flat[row * SmallForm.columns]);
    }
}

}  // namespace
