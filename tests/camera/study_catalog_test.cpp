#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <set>

#include "camera/study.h"
#include "foundation/noise.h"
#include "journey/start_planning.h"

namespace {

// The catalogue as start-up builds it, with the journey at its planned start. The rock is built once for one
// seed: every test needs a process of its own, which ctest gives it.
struct World {
    std::uint64_t seed;
    explicit World(std::uint64_t seed) : seed(WorldSeed) {
        WorldSeed = seed;
        planJourneyStart();
    }
    ~World() { WorldSeed = seed; }
    Studies catalogue(bool blind = false) const {
        JourneyState start;
        resetJourneyAtStart(start);
        return buildStudyCatalog(start, blind);
    }
};

TEST(StudyCatalogue, CountsNamesAndLights) {
    const World world(DefaultSeed);
    const Studies studies = world.catalogue();
    ASSERT_EQ(studies.size(), 1078);
    EXPECT_EQ(studies[2].name, "rig-falls");
    EXPECT_EQ(studies.back().name, "filter-east");
    EXPECT_EQ(std::ranges::count(studies, true, &StudyRecord::fixture), 283);
    std::array<int, 20> lights{};
    for (const StudyRecord& study : studies) ++lights[study.light];
    EXPECT_EQ(lights, (std::array{718, 249, 5, 3, 3, 3, 0, 1, 32, 5, 14, 5, 5, 5, 5, 5, 5, 5, 5, 5}));
    std::set<std::string> names;
    for (const StudyRecord& study : studies) names.insert(study.name);
    EXPECT_EQ(names.size(), 1076) << "two wind-rim, two fan-east";

    const Studies blind = world.catalogue(true);
    ASSERT_EQ(blind.size(), 292);
    EXPECT_EQ(blind.back().name, "discovery-west-rim");
}

TEST(StudyCatalogue, AnotherWorldHasTheCommonViews) {
    const World world(88);
    EXPECT_EQ(world.catalogue().size(), 556);
    EXPECT_EQ(world.catalogue(true).size(), 14);
    EXPECT_EQ(world.catalogue()[2].name, "bank");
}

}  // namespace
