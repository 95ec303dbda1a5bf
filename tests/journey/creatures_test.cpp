/*
 * Checks birds, beasts, the ferry's heading and the mill wheel as functions of time. Recorded
 * poses fix a few moments, and long walks in small steps limit speed and turning, so a break
 * between two phases of a movement shows up as a jump. The results are asked for by time, with
 * nothing carried over from the moment before, which lets the loops compare any two neighbouring
 * moments.
 */
#include <gtest/gtest.h>

#include "foundation/maths.h"
#include "journey/beasts.h"
#include "journey/birds.h"
#include "journey/boats.h"
#include "journey/shown_weights.h"

namespace {

void expectAt(Vec3 place, Vec3 expected, double tolerance, const char* what) {
    EXPECT_LT(vectorLength(place - expected), tolerance)
        << what << ": " << place.x << " " << place.y << " " << place.z;
}

// The weather is sampled at the bird's own time, so that the two can't drift apart between calls.
BirdPose birdAt(int flock, int bird, double time) {
    return flockBirdPose(flock, bird, time, sampleWeatherSchedule(time));
}

TEST(Birds, LeadersInTheMorning) {
    const BirdPose river = birdAt(0, 0, 100), stream = birdAt(1, 0, 100);
    expectAt(river.position, {1026.019, 705.128, -1431.899}, 2e-3, "river");
    EXPECT_NEAR(river.heading, -1.4562, 1e-4);
    expectAt(stream.position, {-2326.538, 774.978, -1604.166}, 2e-3, "stream");
    EXPECT_NEAR(stream.heading, 2.8228, 1e-4);
}

// No jump from one moment to the next, over a whole day and past midnight.
TEST(Birds, MoveSmoothly) {
    constexpr double Step = 0.05;
    for (int flock = 0; flock < FlockCount; ++flock)
        for (int bird = 0; bird < FlockSize; ++bird) {
            BirdPose before = birdAt(flock, bird, 0);
            // Runs 20 s past the day's 720, so the step from one day into the next is covered too.
            for (double time = Step; time < 740; time += Step) {
                const BirdPose now = birdAt(flock, bird, time);
                // Divided by the step, the distance becomes a speed, so the limits hold per
                // second: 21 for the first flock and 34 for the others.
                EXPECT_LT(vectorLength(now.position - before.position) / Step, flock == 0 ? 21 : 34)
                    << flock << bird << " at " << time;
                EXPECT_LT(std::abs(std::remainder(now.heading - before.heading, 2 * Pi)) / Step, 2.5)
                    << flock << bird << " at " << time;
                before = now;
            }
        }
}

TEST(Birds, FlyWhereTheyLook) {
    for (int flock = 0; flock < FlockCount; ++flock) {
        int flown = 0;
        for (double time = 0; time < 720; ++time) {
            const BirdPose now = birdAt(flock, 0, time);
            const Vec3 way = birdAt(flock, 0, time + 0.02).position - now.position;
            // Less than 0.06 in 0.02 s is slower than 3 a second. At such a pace the direction of
            // the movement says little about where the bird looks.
            if (horizontalLength(way) < 0.06) continue;
            ++flown;
            // The arguments are x and then z, so a heading of zero points along +z.
            const double turn = atan2Exact(way.x, way.z) - now.heading;
            EXPECT_LT(std::abs(std::remainder(turn, 2 * Pi)), 0.15) << flock << " at " << time;
        }
        // If the birds hardly moved, the check above would be skipped almost every time and the
        // test would pass without having tested anything.
        EXPECT_GT(flown, 100) << flock;
    }
}

TEST(Beasts, ClimbAndSleep) {
    ASSERT_EQ(placeAnimalCount(), 8);
    // An onlooker 9000 up, too far away to matter to the animals.
    const Vec3 nobody{0, 9000, 0};
    expectAt(placeAnimalPose(4, 42, nobody).position, {-5038.01, 734.94, -1145.55}, 0.1, "feeding");
    expectAt(placeAnimalPose(1, 57, nobody).position, {2405.74, 143.95, -1384.00}, 0.1, "in the high fork");
    const PlaceAnimalPose asleep = placeAnimalPose(6, 500.28, nobody);
    expectAt(asleep.position, {-2710.90, 122.52, -3912.47}, 0.1, "asleep");
    EXPECT_NEAR(asleep.sleep, 0.705, 2e-3);
}

TEST(Beasts, MoveSmoothly) {
    constexpr double Step = 0.05;
    for (int animal = 0; animal < placeAnimalCount(); ++animal) {
        // Here the onlooker stands at the origin, unlike in the test above.
        Vec3 before = placeAnimalPose(animal, 0, {}).position;
        for (double time = Step; time < 740; time += Step) {
            const Vec3 now = placeAnimalPose(animal, time, {}).position;
            EXPECT_LT(vectorLength(now - before) / Step, 6) << animal << " at " << time;
            before = now;
        }
    }
}

TEST(WhiteFerry, TurnsAlongItsWay) {
    struct {
        double time, highPass, lowPass;
    } const cases[] = {
        {3.5, -2.2550, -2.2550}, {10, -1.7839, -2.5545}, {20, -1.5286, -1.5165}, {38, -0.7062, -0.7062}};
    FerryState ferry;
    // The one ferry is used again for each question. Both fields are set every time, so the order
    // of the calls doesn't matter.
    const auto headingAt = [&](double time, Crossing crossing) {
        ferry.ferryTime = time;
        ferry.crossing = crossing;
        return ferryHeading(ferry);
    };
    for (const auto& [time, highPass, lowPass] : cases) {
        EXPECT_NEAR(headingAt(time, Crossing::highPass), highPass, 1e-4) << time;
        EXPECT_NEAR(headingAt(time, Crossing::lowPass), lowPass, 1e-4) << time;
    }
    for (const Crossing crossing : {Crossing::lowPass, Crossing::highPass})
        for (double time = 0; time < 45; time += 0.02) {
            const double turn = headingAt(time + 0.02, crossing) - headingAt(time, crossing);
            // The limit is in radians a second: up to 33 s the ferry may turn by 6, after that by
            // no more than 2.1.
            EXPECT_LT(std::abs(std::remainder(turn, 2 * Pi)) / 0.02, time < 33 ? 6 : 2.1) << time;
        }
}

TEST(Mill, TurnsOnceTheWaterIsThere) {
    // At 5.69 s the wheel is still exactly at zero; by 10 s it has turned about three quarters of
    // the way round.
    EXPECT_EQ(millWheelAngle(5.69), 0);
    EXPECT_NEAR(millWheelAngle(10), 4.783075, 1e-6);
}

}  // namespace
