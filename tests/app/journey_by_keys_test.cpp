// The whole way from the keys to the world: aboard, up the river, down beside the falls, ashore and back.
#include <gtest/gtest.h>

#include <cmath>

#include "app/control_input.h"
#include "app/scripted_input.h"
#include "journey/tick.h"
#include "journey/whereabouts.h"
#include "world/surface/surface.h"

namespace {

constexpr Vec3 Meadow{1183, 367.8, -1259};  // 80 m from the foot of the falls
constexpr double BowToTheFalls = -1.45;

// Someone who looks at the world and holds keys, and never touches the mouse.
struct Player {
    JourneyState journey;
    int lowest = 0;  // frames in which the player stood below a surface

    Player() { resetJourneyAtStart(journey); }

    // Plays one frame of 1/60 second. Keys held now but not in the frame before count as pressed,
    // so a key has to be let go for a frame before it can be pressed again.
    void press(std::initializer_list<int> keys) {
        KeyFlags held;
        for (const int key : keys) held.set(key);
        ControlInput input = buildControlInput(journey, 1.0 / 60, held, held & ~before_, 0, 0);
        tickJourney(journey, input, 1.0 / 60);
        before_ = held;
        // Half a centimetre is allowed for rounding.
        lowest += topSurfaceHeightAt(journey.playerPos) > journey.playerPos.y + 0.005;
    }
    template <class Until>
    bool hold(std::initializer_list<int> keys, double seconds, const Until& until) {
        // The condition is asked before each frame, so nothing is pressed when it already holds.
        // After the last frame it is asked once more: 2 seconds give at most 120 frames and 121
        // questions.
        for (int frame = 0; frame < 60 * seconds; ++frame) {
            if (until()) return true;
            press(keys);
        }
        return until();
    }
    bool changeSeat() {
        const bool seated = journey.aboard;
        press({'E'});
        // The wait ends at once if E started no change at all; comparing aboard with its old value
        // tells that apart from a finished one.
        return hold({}, 2, [&] { return journey.transfer.kind == 0; }) && journey.aboard != seated;
    }
    bool turnTo(double yaw, int left, int right) {
        // The remainder gives the shorter way round: from -3.1 to 3.1 it is about -0.08 and not
        // 6.2, so the turn goes left.
        const auto error = [&] { return std::remainder(yaw - journey.yaw, 2 * 3.141592653589793); };
        // The key is chosen once, before the turn begins. C is held for a slower turn that does
        // not jump across the narrow window of 0.02 on either side.
        return hold({error() < 0 ? left : right, 'C'}, 8, [&] { return std::abs(error()) < 0.02; });
    }
    Vec3 way() const { return Meadow - journey.shipPos; }
    double speed() const { return horizontalLength(journey.shipVel); }

    // Fine control: forwards and back, then sideways, until the hall hangs over the place.
    bool settleOver() {
        const Vec3 ahead = directionFromYaw(journey.yaw);
        for (int round = 0; round < 12; ++round) {
            const auto along = [&] { return dot(way(), ahead); };
            const auto across = [&] { return dot(way(), rightOf(ahead)); };
            // The key is released earlier the faster the ship drifts, because it glides on: at 2
            // m/s that is 0.9 m before the place, at rest 0.4 m.
            hold({'C', along() > 0 ? 'W' : 'S'}, 9, [&] { return std::abs(along()) < 0.4 + 0.25 * speed(); });
            hold({'C', across() > 0 ? 'X' : 'Z'}, 9,
                 [&] { return std::abs(across()) < 0.4 + 0.25 * speed(); });
            // Brakes before measuring; a place passed at speed would not count as reached. What is
            // left over goes into the next round.
            hold({'F'}, 3, [&] { return speed() < 0.05; });
            if (horizontalLength(way()) < 0.8) return true;
        }
        return false;
    }

  private:
    KeyFlags before_;
};

TEST(JourneyByKeys, UpTheRiverToTheFallsAndAshore) {
    Player player;
    JourneyState& journey = player.journey;
    // Reaching the seat is not enough: the player must also be far enough forward in the hall, by
    // its own axes.
    ASSERT_TRUE(player.hold({'W'}, 14, [&] { return atHelmSeat(journey) && toVimanaLocal(journey).z > 3; }));
    ASSERT_TRUE(player.changeSeat());

    // Climbs well above the meadow before flying towards it, so that the way there is clear of the
    // ground.
    ASSERT_TRUE(player.hold({Key::Space}, 15, [&] { return journey.shipPos.y > Meadow.y + 70; }));
    // Yaw 0 looks along z, hence x before z in the arc tangent.
    ASSERT_TRUE(player.turnTo(std::atan2(player.way().x, player.way().z), 'A', 'D'));
    // Lets go 45 m before the place and brakes, leaving the rest to the fine control.
    ASSERT_TRUE(player.hold({'W'}, 40, [&] { return horizontalLength(player.way()) < 45; }));
    ASSERT_TRUE(player.hold({'F'}, 5, [&] { return player.speed() < 0.1; }));
    ASSERT_TRUE(player.turnTo(BowToTheFalls, 'A', 'D'));
    ASSERT_TRUE(player.settleOver()) << horizontalLength(player.way()) << " m off";
    ASSERT_TRUE(player.hold({Key::Ctrl}, 20, [&] { return journey.landed; })) << journey.shipPos.y;
    EXPECT_EQ(journey.hull, 100);
    // Neither the flight nor the landing may count as a collision.
    EXPECT_EQ(journey.contacts, 0u);

    ASSERT_TRUE(player.changeSeat());
    const auto fromHall = [&] { return horizontalLength(journey.playerPos - journey.shipPos); };
    ASSERT_TRUE(
        player.hold({'W'}, 20, [&] { return journey.place == WalkZone::outside && fromHall() > 35; }));
    // After this turn W alone leads from outside back to the helm.
    ASSERT_TRUE(player.turnTo(journey.heading, Key::Left, Key::Right));
    ASSERT_TRUE(player.hold({'W'}, 25, [&] { return atHelmSeat(journey) && toVimanaLocal(journey).z > 3; }));
    ASSERT_TRUE(player.changeSeat());
    EXPECT_EQ(player.lowest, 0);
}

TEST(JourneyByKeys, TheMeasuredRouteFliesAndTouchesNothing) {
    JourneyState journey;
    resetJourneyAtStart(journey);
    TimedKeyReader route(KELVA_ROUTE);
    double metres = 0;
    // The reader adds presses and leaves clearing them to the caller; otherwise a press would last
    // into the following frames.
    for (KeySet keys; feedTimedTestKeys(route, keys); keys.pressed.reset()) {
        ControlInput input = buildControlInput(journey, 1.0 / 60, keys.held, keys.pressed, 0, 0);
        tickJourney(journey, input, 1.0 / 60);
        // Speed times the length of a frame: at 15 m/s each adds 0.25 m. Walking is left out, so
        // the sum shows that the route really flies.
        if (journey.aboard) metres += horizontalLength(journey.shipVel) / 60;
    }
    EXPECT_GT(metres, 1500);
    EXPECT_EQ(journey.contacts, 0u);
}

}  // namespace
