/*
 * Sweeps a box against level triangles and checks when, from which side and whether they meet.
 * Time is a fraction of the motion, and a contact that met nothing still holds 2.
 */
#include "world/rock/rock_contacts.h"

#include <gtest/gtest.h>

namespace {

constexpr std::array<Vec3, 3> WorldAxes{{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}};
constexpr Vec3 Half{1, 2, 3};

// A large level face at y 10, against a box of half size (1, 2, 3).
RockContact touchFace(double centreY, Vec3 motion) {
    RockContact contact;
    // The corners wind so that the face points up, yet a box from below must get a normal that
    // points down.
    testTriangleInBodyFrame(makeMovingBox({0, centreY, 0}, WorldAxes, Half, motion), {-50, 10, -50},
                            {-50, 10, 90}, {90, 10, -50}, contact);
    return contact;
}

TEST(RockContacts, BoxAgainstALevelFace) {
    // From centre 17 the bottom is at 15, 5 above the face, so a motion of 10 arrives at 0.5. At
    // 12 they touch, but moving away is no contact.
    const struct {
        const char* name;
        double centreY;
        Vec3 motion;
        double time;
        Vec3 normal;
        bool overlapping;
    } cases[] = {
        {"comes down on it", 17, {0, -10, 0}, 0.5, {0, 1, 0}, false},
        {"rises from below", 3, {0, 10, 0}, 0.5, {0, -1, 0}, false},
        {"stops short", 17, {0, -4, 0}, 2, {}, false},
        {"lifts off it", 12, {0, 5, 0}, 2, {}, false},
        {"slides above it", 12.5, {8, 0, 3}, 2, {}, false},
        {"rests inside it", 11, {}, 0, {}, true},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const RockContact contact = touchFace(c.centreY, c.motion);
        EXPECT_DOUBLE_EQ(contact.time, c.time);
        EXPECT_NEAR(vectorLength(contact.normal - c.normal), 0, 1e-12);
        EXPECT_EQ(contact.overlapping, c.overlapping);
        EXPECT_EQ(contact.tests, 1);
    }
}

TEST(RockContacts, TheEarliestTriangleWins) {
    const MovingBox box = makeMovingBox({0, 17, 0}, WorldAxes, Half, {0, -10, 0});
    RockContact contact;
    // These faces are met at 0.7, 0.4 and 0.6; the earliest is neither first nor last.
    for (double y : {8.0, 11.0, 9.0}) {
        testTriangleInBodyFrame(box, {-50, y, -50}, {-50, y, 90}, {90, y, -50}, contact);
    }
    EXPECT_DOUBLE_EQ(contact.time, 0.4);
    EXPECT_EQ(contact.tests, 3);
}

}  // namespace
