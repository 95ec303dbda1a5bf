#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <set>
#include <vector>

#include "album/study.h"
#include "camera/clearance.h"
#include "foundation/seed.h"
#include "journey/start_planning.h"
#include "world/rock/rock_body.h"
#include "world/rock/rock_column.h"
#include "world/surface/surface.h"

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

// The share of the way to what it looks at that is free of ground, rock, buildings and great trees.
double freeShare(const StudyRecord& study) {
    const Vec3 eye = study.pose.eye, target = eye + study.reach * study.pose.dir;
    return std::min(checkSightLine(eye, target, 0).blockFraction, cameraClearance(eye, target));
}

// Metres of free air around the eye.
double roomAround(Vec3 eye) {
    double room = eye.y - waterSurfaceAt(eye);
    if (insideFoldFootprint(eye) || insideSeedFoldFootprint(eye)) {
        const RockColumn column = rockColumnAt(eye);
        if (rockColumnInside(column)) return 0;
        return std::min({room, eye.y - column.nearestBelow, column.nearestAbove - eye.y});
    }
    return std::min(room, eye.y - groundHeightAt(eye));
}

TEST(StudyCatalogue, EveryViewShowsWhatItLooksAt) {
    // The bow of the hill hides what the road and the river walks look at; the others look past their
    // neighbours.
    const std::set<std::string> hidden{
        "lid",         "lid-sun",       "walk-801",  "walk-1280",      "walk-1850",
        "lower-739",   "upper-783",     "lower-907", "current-1837",   "retreat",
        "retreat-lit", "oy-silent",     "oy-close",  "ghat-lotus",     "ghat-lotus-grey",
        "ghat-lip",    "ghat-lip-grey", "ghat-wick", "ghat-wick-grey", "wind-carrier",
    };
    const World world(DefaultSeed);
    for (const StudyRecord& study : world.catalogue()) {
        const Vec3 eye = study.pose.eye;
        EXPECT_GE(roomAround(eye), 0.3) << study.name;
        if (study.name == "seed-day" || study.name == "oy-close") continue;  // at a post; under the eaves
        for (const Vec3 side : {Vec3{1, 0, 0}, {0, 1, 0}, {0, 0, 1}})  // the arm itself keeps 0.18 m to walls
            EXPECT_EQ(
                std::min(cameraClearance(eye, eye + 0.12 * side), cameraClearance(eye, eye - 0.12 * side)), 1)
                << study.name;
        if (study.reach > 0 && !hidden.contains(study.name)) {
            EXPECT_GT(freeShare(study), 0.45) << study.name;
        }
    }
}

TEST(StudyCatalogue, NoViewIsThereTwice) {
    // Time series begin with the view that they vary; the nearest regions are the nearest of their kinds,
    // too.
    const std::set<std::string> known{"dawn-time-0", "current-time-0", "plunge-time-0",
                                      "atlas-meadow-rim-light", "atlas-pass-rim-light"};
    const World world(DefaultSeed);
    std::set<std::vector<double>> seen;
    for (const StudyRecord& study : world.catalogue()) {
        const auto& [eye, dir, roll, fov] = study.pose;
        const JourneyState& state = study.state;
        const bool isNew =
            seen.insert({eye.x, eye.y, eye.z, dir.x, dir.y, dir.z, roll, fov, study.light * 1.0, study.time,
                         state.hull * 1.0, state.shutters, state.heading, double(state.note),
                         state.bellState.bells * 1.0, state.bellState.front, state.bellState.echoSeconds})
                .second;
        EXPECT_NE(isNew, known.contains(study.name)) << study.name;
    }
}

TEST(StudyCatalogue, AnotherWorldHasTheCommonViews) {
    const World world(88);
    EXPECT_EQ(world.catalogue().size(), 556);
    EXPECT_EQ(world.catalogue(true).size(), 14);
    EXPECT_EQ(world.catalogue()[2].name, "bank");
}

}  // namespace
