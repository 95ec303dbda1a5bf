/*
 * Checks what the sound scene makes of a journey: the loudness and pitch that the voices aim for,
 * and the events that set off a step, tap, signal or thunder. The level tests run updateSoundScene
 * once on a fresh VoiceBank and read its targets, without rendering audio. The event tests keep
 * one bank and mostly let listen move journey and bank on together, because such events depend on
 * what changed since the last update. The counters in bank.counts then tell how often something
 * was set off.
 */
#include "audio/sound_scene.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>

#include "journey/boats.h"
#include "journey/hall_zones.h"
#include "world/layout/errand_spots.h"
#include "world/weather/seam.h"

namespace {

constexpr double Frame = 1.0 / 60;

JourneyState atTheGhat(double watch) {
    JourneyState journey;
    resetJourneyAtStart(journey);
    journey.watch = watch;
    return journey;
}

JourneyState inFlight(Vec3 place, double speed, double watch) {
    JourneyState journey = atTheGhat(watch);
    hoverAt(journey, place, journey.heading);
    journey.pilot = true;
    // The speed points along the world's x axis, whatever the heading.
    journey.shipVel = {speed, 0, 0};
    return journey;
}

VoiceBank heard(const JourneyState& journey) {
    VoiceBank bank;
    updateSoundScene(bank, journey);
    return bank;
}

// Returns the largest sample.
int listen(VoiceBank& bank, JourneyState& journey, double seconds) {
    // At 44100 frames a second, 735 stereo frames last 1/60 s, so the bank's clock and the
    // journey's watch advance by the same amount in each pass.
    std::int16_t samples[2 * 735];
    int loudest = 0;
    for (const double end = journey.watch + seconds; journey.watch < end;) {
        journey.watch += Frame;
        // The block is rendered before the scene is updated, so what an update sets off is first
        // heard in the next block. The bank must have had an update before, which heard gives it.
        synthesizeAudioBlock(bank, samples, 735, true);
        updateSoundScene(bank, journey);
        for (const int sample : samples) loudest = std::max(loudest, std::abs(sample));
    }
    return loudest;
}

// The expected values have five decimals and may be off by 5e-6 from rounding, hence the slightly
// wider tolerance. It expands to two statements and needs braces after an if.
#define EXPECT_EARS(ears, l, r)        \
    EXPECT_NEAR((ears).left, l, 6e-6); \
    EXPECT_NEAR((ears).right, r, 6e-6)

struct Levels {
    Ears river, falls, trickle, wind, hum;
    double humHertz;
};

void expectLevels(const JourneyState& journey, const Levels& expected) {
    const VoiceBank bank = heard(journey);
    EXPECT_EARS(bank.river.target, expected.river.left, expected.river.right);
    EXPECT_EARS(bank.falls.target, expected.falls.left, expected.falls.right);
    EXPECT_EARS(bank.trickle.target, expected.trickle.left, expected.trickle.right);
    EXPECT_EARS(bank.wind.target, expected.wind.left, expected.wind.right);
    EXPECT_EARS(bank.hum.target, expected.hum.left, expected.hum.right);
    // The pitch is compared far more tightly than the gains, so an expected value has to be given
    // in full, not rounded.
    EXPECT_NEAR(bank.humHertz.target, expected.humHertz, 1e-9);
}

TEST(SoundScene, TheGhatByDay) {
    expectLevels(atTheGhat(20), {.river = {0.29953, 0.08684},
                                 .falls = {0.12417, 0.09367},
                                 .trickle = {0.14755, 0.10707},
                                 .wind = {0.11611, 0.12183},
                                 .hum = {0.05211, 0.05211},
                                 .humHertz = 52});
}

TEST(SoundScene, FastFlight) {
    expectLevels(inFlight({600, 900, -900}, 93, 60), {.river = {0.03602, 0.01129},
                                                      .falls = {0.18645, 0.13899},
                                                      .trickle = {0.00222, 0.00210},
                                                      .wind = {0.30585, 0.34731},
                                                      .hum = {0.113, 0.113},
                                                      .humHertz = 88.809});
}

TEST(SoundScene, RidgesByNightAndTheSeamNearby) {
    EXPECT_EARS(heard(atTheGhat(330)).fracture.gain.target, 0.13723, 0.05417);
    JourneyState besideSeam = inFlight(SeamCentre - Vec3{150, 0, 0}, 0, 240);
    besideSeam.pilot = false;  // seen from behind, heard from the seat
    const VoiceBank bank = heard(besideSeam);
    EXPECT_EARS(bank.seam.gain.target, 0.12965, 0.17868);
    EXPECT_NEAR(bank.seam.carrier.target, 56.228, 6e-4);
    EXPECT_NEAR(bank.seam.beat.target, 9.579, 6e-4);
}

TEST(SoundScene, AStepEach972Millimetres) {
    JourneyState journey = atTheGhat(20);
    VoiceBank bank = heard(journey);
    for (int i = 0; i < 100; ++i) {
        journey.playerPos.x += 0.1;
        updateSoundScene(bank, journey);
    }
    // 100 moves of 0.1 m are 10 m, and 10 / 0.972 gives 10 whole steps with about 0.28 m left
    // over.
    EXPECT_EQ(bank.counts.steps, 10u);
    journey.playerPos.x += 3;  // carried, not walked
    updateSoundScene(bank, journey);
    EXPECT_EQ(bank.counts.steps, 10u);
    // At 0.972 m a step, 3 m would be three more. A leap within one update counts none, and also
    // drops the part of a step already walked.
    EXPECT_EQ(bank.memory.stride, 0);
}

// A second for each 343 m between the flash and its thunder; what strikes too far away stays silent. What is
// near fills the mix, but is not cut off.
TEST(SoundScene, ThunderFollowsTheLightning) {
    JourneyState journey = atTheGhat(200);
    VoiceBank bank = heard(journey);
    double due = 0;  // bank clock of the next thunder
    std::uint32_t thunder = 0;
    int loudest = 0;
    while (journey.watch < 420) {
        const double delayBefore = bank.weather.thunderDelay;
        // Half a frame as the duration gives exactly one pass of listen, so the delay can be
        // compared before and after a single update.
        loudest = std::max(loudest, listen(bank, journey, Frame / 2));
        // The delay runs down between strikes, so a rise means that a new one has just been
        // scheduled.
        if (bank.weather.thunderDelay > delayBefore) {
            const double distance = vectorLength(bank.weather.strikePoint - journey.playerPos);
            EXPECT_LT(distance, 7900);
            EXPECT_GE(sampleWeatherSchedule(journey.watch).flash, 0.071);
            // Sound needs distance / 343 seconds, but at most 19: a strike 3430 m away is due
            // after 10 s, one at 7000 m after 19 s instead of 20.4. Only one due time is kept, so
            // the check relies on each thunder coming before the next strike.
            due = bank.clock + std::min(distance / 343, 19.0);
        }
        if (bank.counts.thunder == thunder) continue;
        ++thunder;
        EXPECT_NEAR(bank.clock, due, 2 * Frame);
    }
    EXPECT_GT(thunder, 3u);
    EXPECT_GT(loudest, 25000);
    // 28900 is the level at which the synthesis test finds the mix limited; staying below it shows
    // that the limit was not reached.
    EXPECT_LT(loudest, 28900);
}

TEST(SoundScene, TheErrandIsHeardStrokeByStroke) {
    JourneyState journey = atTheGhat(600);
    journey.playerPos = stageSpotA2;
    VoiceBank bank = heard(journey);
    const auto reach = [&](Errand mission) {
        journey.ferry.mission = mission;
        listen(bank, journey, Frame);
    };
    reach(Errand::asked);
    EXPECT_EQ(bank.counts.answers, 1u);
    reach(Errand::pulling);
    for (; journey.ferry.screenPull < 1; journey.ferry.screenPull += 0.01) listen(bank, journey, Frame);
    // The pull grows by a hundredth a frame, and the strokes follow its progress. The last one
    // falls when the channel starts to run.
    EXPECT_EQ(bank.counts.workStrokes, 13u);
    reach(Errand::channelRuns);
    EXPECT_EQ(bank.counts.workStrokes, 14u);
    EXPECT_GT(bank.activity.gain.target.left, 0.5);
    journey.watch += 0.5;  // a jump
    listen(bank, journey, 0.1);
    // After a jump of the watch the sound of the work must be off, although the mission is still
    // the same.
    EXPECT_EQ(bank.activity.gain.target.left, 0);
}

TEST(SoundScene, ABoatAnswersTheLampOnceEachTimeItPasses) {
    JourneyState journey = atTheGhat(0);
    journey.lamp = LampStage::burning;
    while (scheduledMoverPose(0, journey.watch, journey.shipPos).tripPhase != UnderWay) journey.watch += 1;
    // The player stands 20 m below the point that the boat reaches 12 s later, so within the 40 s
    // it comes near, passes and moves away. The spot is worked out before shipPos changes, since
    // the pose takes shipPos as an argument.
    journey.playerPos = scheduledMoverPose(0, journey.watch + 12, journey.shipPos).position - 20 * WorldUp;
    journey.shipPos = {0, 5000, 0};
    VoiceBank bank = heard(journey);
    listen(bank, journey, 40);
    EXPECT_EQ(bank.counts.signals, 1u);
}

TEST(SoundScene, ALoadedJourneyKnocksNowhere) {
    JourneyState flying = inFlight({600, 900, -900}, 40, 60), landed = atTheGhat(60.1);
    landed.contacts = 5;
    landed.hull = 40;
    landed.actionCount = 9;
    landed.place = WalkZone::lowerRoom;
    landed.bellState.echo = BellEcho::rung;
    landed.bellState.bells = 2;
    landed.bellState.echoSeconds = 3;
    VoiceBank bank = heard(flying);
    listen(bank, flying, 1);
    const double nextRing = bank.memory.nextRing;
    // Contacts, hull, actions, room and bell all differ between the two journeys. Without
    // forgetting the first, the update would compare them and could take the differences for
    // events.
    forgetJourney(bank);
    updateSoundScene(bank, landed);
    EXPECT_EQ(bank.thump.real, 0);
    EXPECT_EQ(bank.thumpEnvelope, 0);
    EXPECT_EQ(bank.clickEnvelope, 0);
    EXPECT_EQ(bank.weather.knock.real, 0);
    EXPECT_EQ(bank.counts.taps + bank.counts.steps + bank.counts.calls, 0u);
    // The time of the next ring belongs to the bank and not to the journey, so it outlives the
    // change.
    EXPECT_EQ(bank.memory.nextRing, nextRing);
    landed.contacts = 6;  // from here on it is heard again
    updateSoundScene(bank, landed);
    EXPECT_EQ(bank.counts.taps, 1u);
}

}  // namespace
