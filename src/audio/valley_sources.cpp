// What belongs to the places of the default world: its boats and birds, the errand's work, the seam in the
// sky and the voices of the ridges.
#include <algorithm>
#include <cmath>

#include "audio/sound_scene.h"
#include "foundation/maths.h"
#include "foundation/seed.h"
#include "foundation/shaping.h"
#include "journey/birds.h"
#include "journey/boats.h"
#include "journey/errand.h"
#include "journey/flight.h"
#include "journey/lamp.h"
#include "journey/mooring_rope.h"
#include "journey/rain_wheel.h"
#include "journey/shown_weights.h"
#include "world/layout/errand_spots.h"
#include "world/weather/seam.h"

namespace {

// The boats answer a lamp that burns on the lookout, once each time they come near.
void soundHorn(VoiceBank& bank, const Moment& moment, const BoatPose& boat) {
    const JourneyState& journey = moment.journey;
    ToneLayer& tones = bank.tones;
    bool& answered = tones.answered[boat.boat];
    const Vec3 player = journey.aboard ? journey.shipPos : journey.playerPos;
    const double seen = lampReplyWeight(boat, journey.shipPos, player, journey.lamp);
    // Two limits keep the horn from stuttering: it is ready again only below 0.07 and sounds only
    // above LampIsSeen. In between, the last answer stands.
    if (seen < 0.07) answered = false;
    if (seen <= LampIsSeen || answered) return;
    // Set before the tests below, so a jump in time or a boat too far off uses up this approach:
    // no late horn.
    answered = true;
    const double elapsed = journey.watch - tones.lastWatch;
    const bool goesOn = bank.memory.initialised && elapsed >= 0 && elapsed < 0.26;
    if (!goesOn || vectorLength(boat.position - moment.listener.position) > 194) return;
    tones.horn =
        panStereoSource(moment.listener, boat.position, (1 - 0.61 * moment.listener.shelter) * 0.145, 123);
    tones.hornDelay = 0.354;
    tones.hornFirst.strike(0.868);
    ++bank.counts.signals;
}

struct BirdCall {
    int bird;
    double begins, length;  // seconds
    double hertz;
};

// By day, three birds of a flock call one after the other; then the flock is silent for a while.
void callBirds(ToneLayer& tones, const Moment& moment, int flock) {
    // Listed from last to first, since the search below takes the first whose start has passed.
    // The final entry is its fallback, for a time of exactly 0.
    static constexpr BirdCall calls[] = {{3, 0.94, 0.341, 562}, {1, 0.542, 0.29, 509}, {0, 0, 0.43, 437}};
    const Listener& listener = moment.listener;
    // A cycle of 14.78 seconds. Flock 0 begins at a watch of 4.85, flock 1 at 1.71, so their calls
    // never overlap and can share one voice and one pitch.
    const double watch = moment.journey.watch, time = std::fmod(3.14 * flock + watch + 9.93, 14.78);
    if (time > 1.56 || moment.weather.night > 0.86) return;
    const BirdPose leader = flockBirdPose(flock, 0, watch, moment.weather);
    if (vectorLength(leader.position - listener.position) > 291) return;

    const BirdCall& call = *std::find_if(std::begin(calls), std::end(calls) - 1,
                                         [&](const BirdCall& later) { return time > later.begins; });
    // At 0.7 seconds bird 1 is at (0.7 - 0.542) / 0.29 = 0.54 of its call. At 0.5 bird 0 is
    // already past 1: a pause.
    const double part = (time - call.begins) / call.length;
    if (part > 1) return;
    const BirdPose caller = call.bird == 0 ? leader : flockBirdPose(flock, call.bird, watch, moment.weather);
    const double distance = vectorLength(caller.position - listener.position);
    const double gain = smoothstep01(part / 0.16) * ramp(part, 1, -0.431) * (0.123 * caller.lift + 0.098) *
                        ramp(distance, 280, -200);
    tones.call.target += panStereoSource(listener, caller.position, gain, 27);
    // The power moves the peak of the sine forward to a part of 0.38. The bird of 437 Hz stands at
    // about 508 there and ends at 393.
    tones.callHertz.target = 88 * std::sin(Pi * std::pow(part, 0.71)) + call.hertz - 44 * part;
}

// The strokes of the ferry's errand, as its progress passes from one to the next.
class Work {
  public:
    // Made anew for each update; what must last lives in the bank's ActivityVoice and is reached
    // by reference.
    Work(VoiceBank& bank, const Moment& moment)
        : journey_(moment.journey), voice_(bank.activity), counts_(bank.counts) {}

    void follow(bool initialised);

  private:
    void stroke(Vec3 source, double wood, double beam, double ground) {
        // One voice serves all strokes: the newest moves the source, and its strikes add to what
        // still rings.
        voice_.source = source;
        voice_.wood.strike(wood);
        voice_.beam.strike(beam);
        voice_.ground.strike(ground);
        voice_.remaining = 0.93;
        ++counts_.workStrokes;
    }
    void ratchet(Vec3 source, bool forward, double weight) {
        stroke(source, forward ? 0.044 : 0.029, weight * (forward ? 0.036 : 0.023), weight * 0.056);
    }
    void answer(Vec3 source, double low, double high, double seconds) {
        voice_.source = source;
        voice_.firstAnswer.strike(low);
        voice_.answerHigh.strike(high);
        voice_.remaining = seconds;
    }
    void strokes(int wheelStep, int pullStep, int ferryStep);
    void ropeAndChannel(int coilStep, double coilTime);
    void answers();

    const JourneyState& journey_;
    ActivityVoice& voice_;
    SoundCounts& counts_;
};

void Work::strokes(int wheelStep, int pullStep, int ferryStep) {
    const Errand mission = journey_.ferry.mission;
    // Any change of the step counts, backwards too, and several steps passed in one update make
    // one stroke.
    if (journey_.winding && wheelStep != voice_.wheelStep)
        ratchet(RainWheelDrum + WorldUp, wheelStep > voice_.wheelStep, 1.07);
    if (mission == Errand::pulling && pullStep != voice_.pullStep)
        ratchet(stageSpotA2 + WorldUp, pullStep > voice_.pullStep, 0.7);
    if (mission == Errand::hauledIn && ferryStep != voice_.ferryStep)
        ratchet(stageSpotB1 + WorldUp, true, 1.31);
}

void Work::ropeAndChannel(int coilStep, double coilTime) {
    const Errand mission = journey_.ferry.mission, before = voice_.lastMission;
    // Both before and now must be done, so the update that first reaches done gives no coil
    // stroke.
    if (before == Errand::done && mission == Errand::done && voice_.coilStep < coilStep) {
        if (actionWindow(coilTime) <= 0) return;
        voice_.rush = 0.044;
        voice_.ground.strike(0.022);
        // The larger value wins, so the answer struck on reaching done, 5.2 seconds long, is not
        // cut to 0.393.
        voice_.remaining = std::max(voice_.remaining, 0.393);
        voice_.source = coilTakeUpPoint(coilTime);
        ++counts_.workStrokes;
    } else if (before == Errand::pulling && mission == Errand::channelRuns) {
        ratchet(stageSpotA2 + WorldUp, true, 1.64);
        voice_.rush = 0.111;
    }
}

void Work::answers() {
    const Errand mission = journey_.ferry.mission, before = voice_.lastMission;
    // Such a pair of before and now holds for one update only, since follow stores the mission
    // afterwards: an answer sounds once for each change.
    if (before == Errand::unmet && mission == Errand::asked) {
        answer(stageSpotA1 + 1.8 * WorldUp, 0.081, 0.043, 3.4);
        ++counts_.answers;
    } else if (before == Errand::arrived && mission == Errand::done) {
        answer(stageSpotB2 + 1.19 * WorldUp, 0.087, 0.051, 5.2);
        // renderActivity strikes the second note, and counts it, when this runs out; the 5.2
        // seconds above leave it room.
        voice_.answerDelay = 0.607;
    }
}

void Work::follow(bool initialised) {
    const FerryState& ferry = journey_.ferry;
    // Progress that should be whole may come out a hair low: 2.99995 still counts as step 3.
    const auto step = [](double progress) { return static_cast<int>(progress + 0.0001); };
    const bool coiling = ferry.mission == Errand::done;
    const double coilTime = coiling ? ropeWindingTime(ferry) : 0;
    const int wheelStep = step(std::abs(journey_.wheelAngle) * 24 / TwoTurns);
    const int pullStep = step(14 * ferry.screenPull);
    const int ferryStep = step(3 * std::max(ferry.ferryTime - CatchLine, 0.0));
    const int coilStep = static_cast<int>(3.32 * coilWound(coilTime));

    const double elapsed = journey_.watch - voice_.lastWatch;
    if (!initialised || elapsed < 0 || elapsed >= 0.48) {  // a jump: what still sounds fades away
        // Just inside the 1/21 second over which renderActivity fades: 21 * 0.047 = 0.987, so a
        // longer sound sinks from nearly full level without a step. A second note still waiting is
        // dropped.
        voice_.remaining = std::min(voice_.remaining, 0.047);
        voice_.answerDelay = 0;
    } else if (elapsed > 0) {
        strokes(wheelStep, pullStep, ferryStep);
        ropeAndChannel(coilStep, coilTime);
        answers();
    }
    // Stored after a jump as well, so the steps it skipped are not played later.
    voice_.wheelStep = wheelStep;
    voice_.pullStep = pullStep;
    voice_.ferryStep = ferryStep;
    voice_.coilStep = coilStep;
    voice_.lastMission = ferry.mission;
    voice_.lastWatch = journey_.watch;
}

// Rock under strain, high over the valley.
constexpr Vec3 RidgePoints[] = {
    {2458.98, 377.04, -1916.78},  {1035.41, 501.32, -1111.12}, {290.94, 707.6, -1948.74},
    {-1756.3, 528.74, -810.62},   {-1852.33, 659.89, 95.59},   {-2463.77, 461.89, -1167.13},
    {-3495.48, 739.25, -453.18},  {-4798.9, 619.79, -1223.95}, {-5312.74, 466.75, -898.07},
    {-3900.23, 458.83, -2634.02}, {-3379.58, 525.62, -3253.2}, {-1198.56, 586.47, -2872.71},
    {299.25, 457.65, -3767.37},   {1145.71, 541.56, -2431.28},
};

void hearSeam(VoiceBank& bank, const Moment& moment) {
    const Listener& listener = moment.listener;
    const SeamSample sample = sampleSeamProximity(listener.position);
    const double distance = sample.seamDistance;
    const bool seen = seamInView(moment.journey);
    if (distance >= SeamSensed && !seen) return;
    double near = ramp(distance, SeamSensed, -666);
    // In view, the seam can sound from beyond SeamSensed. The larger value wins, so sight never
    // makes it quieter.
    if (seen) near = std::max(near, 0.23 * ramp(distance, 2160, -710));

    SeamVoice& seam = bank.seam;
    seam.tear.target = sample.tear;
    // As near goes from 0 to 1, without pull or tear, the tone sinks from 106 to 68 Hz while its
    // beat quickens from 1.43 to 5.84 Hz.
    seam.carrier.target = 106 - 38 * near - 18 * sample.pull;
    seam.beat.target = 1.43 + 4.41 * near + 5.11 * sample.pull + 6 * sample.tear;
    const double gain = (0.138 * near + 0.074 * sample.pull) * (1 - 0.648 * listener.shelter);
    seam.gain.target =
        panStereoSource(listener, sample.seamPoint, gain, 711 + 949 * ramp(distance, 593, 361));
    if (gain > 0.007) bank.counts.seamBeatHertz = std::max(bank.counts.seamBeatHertz, seam.beat.target);
}

void hearRidges(VoiceBank& bank, const Moment& moment) {
    constexpr double Loudest = 0.321;
    const Listener& listener = moment.listener;
    const double strength = moment.weather.deepNight * (1 - 0.738 * listener.shelter);
    // Returning here leaves the zero target that mixSeamAndRidges has set, so the rock fades out.
    if (moment.weather.deepNight < 0.001 || listener.position.y > 2630) return;
    Ears& gain = bank.fracture.gain.target;
    for (const Vec3 point : RidgePoints) {
        const double distance = vectorLength(point - listener.position);
        if (distance >= 1540) continue;
        // Runs between 0 and 1 with a period of 7.6 seconds; the point's own coordinates shift it,
        // so the ridges do not all swell together.
        const double swell =
            0.5 * std::sin(0.823 * moment.journey.watch + 0.012 * point.y + 0.021 * point.x) + 0.5;
        gain += panStereoSource(
            listener, point, ramp(distance, 1540, -1261) * (0.247 * swell * swell + 0.109) * strength, 334);
    }
    const double larger = std::max(gain.left, gain.right);
    // One factor for both ears keeps the direction: 0.642 and 0.4 become 0.321 and 0.2.
    if (larger > Loudest) gain *= Loudest / larger;
    bank.counts.ridgeMax = std::max(bank.counts.ridgeMax, std::min(larger, Loudest));
}

}  // namespace

void mixMoverVoices(VoiceBank& bank, const Moment& moment) {
    ToneLayer& tones = bank.tones;
    const JourneyState& journey = moment.journey;
    // Cleared first, because boats, birds and ferry add to them below; a voice to which nothing is
    // added glides to silence within a block.
    tones.call.target = tones.drone.target = {};
    if (!isAuthoredWorld()) return;
    for (int i = 0; i < 2; ++i) {
        const BoatPose boat = scheduledMoverPose(i, journey.watch, journey.shipPos);
        if (boat.tripPhase != Moored)
            tones.drone.target += panBoatEngine(moment.listener, boat.position, 0.127);
        soundHorn(bank, moment, boat);
        callBirds(tones, moment, i);
    }
    // Written only after the loop, so soundHorn measures the same elapsed time for both boats.
    tones.lastWatch = journey.watch;

    const FerryState& ferry = journey.ferry;
    if (ferry.mission == Errand::crossing || ferry.mission == Errand::hauledIn)
        tones.drone.target += panBoatEngine(moment.listener, ferryPosition(ferry), 0.157);
    const double outside = 1 - 0.791 * moment.listener.shelter;
    tones.call.target *= outside;
    tones.drone.target *= outside;
}

void mixActivityImpulses(VoiceBank& bank, const Moment& moment) {
    // Comes first, as it sets the source and the remaining time on which the gain depends. The
    // gain is panned anew at each update, so a sound keeps its place while the listener moves.
    Work(bank, moment).follow(bank.memory.initialised);
    ActivityVoice& voice = bank.activity;
    voice.gain.target =
        voice.remaining > 0 ? panStereoSource(moment.listener, voice.source, 1.14, 9.26) : Ears{};
}

void mixSeamAndRidges(VoiceBank& bank, const Moment& moment) {
    bank.seam.gain.target = bank.fracture.gain.target = {};
    bank.seam.tear.target = 0;
    // The resting pitch and beat are those SeamVoice starts with; the ramps glide back to them
    // while the gain fades.
    bank.seam.carrier.target = 92;
    bank.seam.beat.target = 2;
    if (!isAuthoredWorld()) return;
    hearSeam(bank, moment);
    hearRidges(bank, moment);
}
