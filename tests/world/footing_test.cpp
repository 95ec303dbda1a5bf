/*
 * Checks on what height a walker stands at built places, and where and between which points
 * walking is allowed. Footing is asked with a ground height chosen by the test, so the result
 * shows whether a floor or that ground won. The walking tests probe both sides of a limit, a few
 * millimetres or centimetres apart. The world seed is global, and the footing test restores it at
 * its end.
 */
#include "world/surface/footing.h"

#include <gtest/gtest.h>

#include "foundation/seed.h"
#include "world/layout/reed_bend.h"
#include "world/layout/sites.h"
#include "world/places/walkable.h"
#include "world/surface/surface.h"
#include "world/vegetation/great_trees.h"

namespace {

Vec3 atSite(int site, Vec3 local) { return SiteAnchorTable[site].position + local; }

TEST(Footing, FloorsOfThePlaces) {
    struct Case {
        const char* name;
        Vec3 point;
        double floor;  // NaN: the ground
        bool inEveryWorld = false;
    };
    const double ground = std::nan("");
    for (const Case& c : {
             // Each tread lies 0.1534 lower than the one before: the first is at 122.643 - 0.1534
             // = 122.4896, the sixteenth at 120.1886.
             Case{"ghat, first tread", ghatLocalToWorld({-7.6, 0, -26}), 122.57 + 0.073 - 0.1534},
             Case{"ghat, last tread", ghatLocalToWorld({-13.5, 0, -26}), 122.57 + 0.073 - 16 * 0.1534},
             Case{"ghat, middle of the landing", ghatLocalToWorld({0, 0, -29}), 122.764},
             Case{"ghat, meadow", ghatLocalToWorld({10, 0, 0}), ground},
             Case{"Rain House, platform", atSite(RainHouse, {-30, 0, 0}), 1316.75, true},
             Case{"Rain House, corner cut off", atSite(RainHouse, {-45.6, 0, 2.2}), ground, true},
             Case{"Rain House, berth", atSite(RainHouse, {0, 0, 0}), 1316.008, true},
             Case{"Rain House, foot of the east steps", atSite(RainHouse, {-20.1, 0, 0}), 1316.15, true},
             Case{"Rain House, top of the ramp", atSite(RainHouse, {-23.4, 0, 4.4}),
                  1316.008 + 0.742 * 8.9 / 9, true},
             Case{"Rain House, lower kerb", atSite(RainHouse, {-18, 0, 2.6}), 1316.158, true},
             Case{"Wind Steps, ramp", atSite(WindSteps, {-18.1, 0, -2.59}), 719.012 + 0.45},
             Case{"Wind Steps, last step", atSite(WindSteps, {-20.85, 0, -17}), 719.912},
             Case{"Fold Camp, bridge", atSite(FoldCamp, {0, 0, 40}), 107.332},
             Case{"Fold Camp, last island step", atSite(FoldCamp, {0, 0, 69.7}), 107.332 - 4 * 0.144},
         })
        for (const std::uint64_t seed : {DefaultSeed, std::uint64_t{42}}) {
            // Cases without the flag hold only for the default seed.
            if (seed != DefaultSeed && !c.inEveryWorld) continue;
            WorldSeed = seed;
            // The ground is given as 5, far below the floors listed, so a result of 5 means that
            // no floor was found.
            EXPECT_NEAR(footingHeightAt(c.point, 5), std::isnan(c.floor) ? 5 : c.floor, 1e-9)
                << c.name << " in world " << seed;
            // With the ground above the floors it must come back unchanged, hence the exact
            // comparison.
            EXPECT_EQ(footingHeightAt(c.point, 2000), 2000) << c.name << ": never below the ground";
        }
    WorldSeed = DefaultSeed;
}

TEST(Walkable, WallsStepsAndWater) {
    EXPECT_TRUE(isWalkable(atSite(WindSteps, {-27, 0.912, 0})));
    EXPECT_FALSE(isWalkable(atSite(WindSteps, {-30.4, 0.912, 0}))) << "rail of the Wind Steps";
    EXPECT_FALSE(isWalkable(atSite(WindSteps, {-30.4, 1.982 - 0.025, 7})));
    // Just 1.1 mm higher than the blocked point before it, so the limit lies between the two.
    EXPECT_TRUE(isWalkable(atSite(WindSteps, {-30.4, 1.982 - 0.0239, 7}))) << "stepping over the rail's top";
    EXPECT_FALSE(isWalkable(atSite(RainHouse, {-31, 0.75, 2}))) << "pillar of the Rain House";
    EXPECT_FALSE(isWalkable(ghatLocalToWorld({3.4, 0.05, -20}))) << "fountain";
    EXPECT_FALSE(isWalkable(mooringPoint(RainHouse))) << "moored boat";
    EXPECT_FALSE(isWalkable(mooringPoint(RainHouse) + Vec3{5.61, 0, 0})) << "its edge";
    EXPECT_TRUE(isWalkable(mooringPoint(RainHouse) + Vec3{5.63, 0, 0}));
    const GreatTreeRecord& tree = greatTreeTable()[0];
    EXPECT_FALSE(isWalkable({tree.x, tree.groundY, tree.z})) << "trunk of a great tree";
    // The spot beside the trunk has its own ground height, so that height is looked up again for
    // the moved point.
    const double underCrown = 0.25 * tree.height;
    EXPECT_TRUE(isWalkable({tree.x, groundHeightAt({tree.x, 0, tree.z - underCrown}), tree.z - underCrown}));

    const Vec3 terrace = atSite(WindSteps, {-23.5, 0.912, 10}), below = atSite(WindSteps, {-23, 0.662, 10});
    // The same rise of 0.25 m that is refused here would be a small step; the next line allows 0.2
    // m up from the terrace.
    EXPECT_FALSE(stepAllowed(below, terrace)) << "onto a terrace without its stair";
    EXPECT_TRUE(stepAllowed(terrace, terrace + Vec3{0.5, 0.2, 0}));
    EXPECT_TRUE(stepAllowed({0, 0, 3000}, {0.5, 0.3, 3000})) << "open country";

    EXPECT_TRUE(isOnAuthoredWalkSurface(atSite(FoldCamp, {0, 0.732, 40}))) << "bridge of Fold Camp";
    EXPECT_FALSE(isOnAuthoredWalkSurface(atSite(FoldCamp, {0, 0.6, 40})));
}

}  // namespace
