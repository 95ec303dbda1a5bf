/*
 * Turns one moment of the journey into targets for the continuous voices and strikes for the short
 * ones. updateSoundScene sets the basic water, hall and wind levels, lets other sources add to
 * them, and then scales the sums for height and for the walls of the hall. Events such as steps,
 * landings and bell calls are found by comparing the journey with bank.memory, the state kept from
 * the previous update. That memory is therefore renewed last, and while it isn't initialised the
 * events that compare with it stay silent.
 */
#include "audio/sound_scene.h"

#include <algorithm>
#include <cmath>

#include "foundation/seed.h"
#include "foundation/shaping.h"
#include "journey/bells.h"
#include "journey/hall_zones.h"
#include "journey/shown_weights.h"
#include "vimana/hall.h"
#include "world/layout/errand_spots.h"
#include "world/layout/reed_bend.h"
#include "world/layout/regions.h"
#include "world/layout/river.h"
#include "world/layout/sites.h"
#include "world/layout/tarn.h"
#include "world/surface/footing.h"
#include "world/weather/weather.h"

namespace {

// Lives for a single update: it holds references to the bank and the moment, so both must outlast
// it. What has to survive until the next update goes into bank.memory.
struct Scene {
    VoiceBank& bank;
    const Moment& moment;
    const JourneyState& journey = moment.journey;
    const Listener& listener = moment.listener;

    Ears from(Vec3 source, double gain, double reference) const {
        return panStereoSource(listener, source, gain, reference);
    }
    double distanceTo(Vec3 point) const { return vectorLength(point - listener.position); }
    Vec3 inHall(Vec3 local) const { return hallToWorld(journey, vimanaPoseFrame(journey), local); }

    void water();
    void rainWheelWater();
    void ghatWater();
    void valleyWater();
    void hallVoices();
    void wind();
    void stormShelf();
    void fadeWithHeight();
    void muffleBelowDeck();
    void storyEvents();
    void windGust();
    void footsteps();
    void oneStep();
    void taps();
    void windBells();
    void remember();
};

void Scene::water() {
    // The river is heard from the point abreast of the listener, at the same x. Beyond 32 or 3328
    // the source stays at that end.
    const double x = std::clamp(listener.position.x, 32.0, 3328.0);
    const RiverSection river = riverCourseAt(x);
    bank.river.target = from({x, river.level, river.centreZ}, 0.382, 42);
    bank.falls.target = from({FallsFoot, 461, FallsZ}, 0.79, 217);
    const Vec3 rainHouse = SiteAnchorTable[RainHouse].position;  // two spouts pour into its basins
    // Plain assignment clears the last update's value, so this has to run before the methods that
    // add to trickle, river and falls with +=.
    bank.trickle.target = from(rainHouse + Vec3{20.14, 0.72, -5.47}, 0.31, 7.6) +
                          from(rainHouse + Vec3{-22, 1.05, 9.4}, 0.352, 6.7);
}

// The channel beside Rain House: once its screen is up, the water runs down it to the wheel.
void Scene::rainWheelWater() {
    const double near = distanceTo(stageSpotA1);
    if (journey.ferry.mission < Errand::channelRuns || near > 72) return;
    const double since = journey.ferry.sinceWaiting, run = channelProgress(journey.ferry);
    // The lower end of the running water moves with run, from the z of stageSpotA2 at 0 to that of
    // stageSpotA1 at 1.
    const double end = stageSpotA2.z + (stageSpotA1.z - stageSpotA2.z) * run;
    // The nearest wet part of the channel is what sounds beside the listener. std::clamp needs its
    // bounds in order, so end must not be less than stageSpotA2.z.
    const Vec3 besideListener{stageSpotA2.x, stageSpotA2.y,
                              std::clamp(listener.position.z, stageSpotA2.z, end)};
    // The gain swings between 0.279 and 0.429 as the wheel turns.
    const double wheel = 0.354 + 0.075 * std::sin(16 * millWheelAngle(since));
    bank.trickle.target +=
        ramp(near, 69, -32) *
        (from(stageSpotA2, 0.391, 4.6) + from(besideListener, 0.362 * smoothstep01(since / 0.51), 2.79) +
         from(stageSpotA1, wheel * ramp(run, 0.951, 0.049), 4.11));
}

// Reed Bend: the fountain, and the river at the foot of the stair, heard from the tread abreast.
void Scene::ghatWater() {
    if (!isNearGhat(listener.position)) return;
    // The listener's place along the stair, held to its two ends, picks the tread whose height the
    // river sound takes.
    const double x = std::clamp(worldToGhatLocal(listener.position).x, GhatStair.x0, GhatStair.x1);
    const double near = ramp(horizontalLength(listener.position - GhatOrigin), 51, -16);
    bank.trickle.target +=
        near * (from(ghatLocalToWorld({3.052, 0.7, -19.82}), 0.434, 2.65) +
                from(ghatLocalToWorld({x, ghatTreadHeight(x) + 0.082, -28.961}), 0.331, 2.37));
}

void Scene::valleyWater() {
    if (isAuthoredWorld()) {
        rainWheelWater();
        // The range is measured to a point at height 496, but the sound itself comes from 91
        // higher.
        const double highFalls = distanceTo({-3381, 496, -420});
        bank.falls.target += ramp(highFalls, 2200, -1380) * from({-3381, 587, -420}, 0.84, 158);
        const Vec3 foldCampStream{-2688, 104.2, -3930};
        bank.river.target += ramp(distanceTo(foldCampStream), 1800, -1320) * from(foldCampStream, 0.361, 52);
        ghatWater();
    }
    const RegionRecord& region = regionRecordAt(listener.position.x, listener.position.z);
    // This stands outside the test for the authored world, so a seeded meadow adds its water in
    // other worlds too.
    if (region.kind == Meadow) bank.river.target += from(seededRegionFeature(region).position, 0.31, 103);
}

void Scene::hallVoices() {
    const double speed = listener.speed;
    if (journey.aboard) {
        // The hum rises from 0.095 at rest to 0.113 at a speed of 93 and stays there, equal in
        // both ears. On foot it becomes a source at the ship instead.
        const double hum = 0.095 + 0.018 * clamp01(speed / 93);
        bank.hum.target = {hum, hum};
        bank.windBells.target = panVoice(0.63 * std::sin(2.11 * journey.bank - journey.orbit), 0.082);
    } else {
        bank.hum.target = from(journey.shipPos + 0.81 * WorldUp, 0.154, 17.6);
        bank.windBells.target = from(inHall({0, 4.63, 0}), 0.104, 7.6);
    }
    // Level flight at a speed of 100 gives 52 + 21.3 + 17 = 90.3 Hz; landed and at rest it is 52.
    // Climbing adds at most 5 and sinking takes off at most 6.
    bank.humHertz.target =
        52 + 0.213 * speed + std::clamp(0.086 * journey.shipVel.y, -6.0, 5.0) + (journey.landed ? 0 : 17);
}

void Scene::wind() {
    const double level = 0.119 + 0.00212 * listener.speed + 0.031 * ramp(listener.position.y, 230, 1670);
    // A speed of 100 adds 0.212 to the base of 0.119. The factor 0.4 keeps the wind well inside
    // the stereo field.
    bank.wind.target = panVoice(0.4 * listener.airSide, level);
    bank.windBrightness.target = 0.23 + 0.43 * clamp01(listener.speed / 148);
}

void Scene::stormShelf() {
    const double front = journey.bellState.front, errand = errandPhaseWeight(journey.ferry);
    // Either the front or the errand is enough to be heard from afar. The stronger of the two sets
    // that distant roar, while the gusts around the listener follow the front alone.
    if (std::max(front, errand) <= 0) return;
    const double inside = stormShelfIntensity(front, listener.position);
    bank.wind.target += from({-2900, 1125, -670}, 0.43 * std::max(errand, smoothstep01(front)), 478);
    bank.wind.target += panVoice(0.167 * listener.airSide, 0.166 * inside);
    bank.windBrightness.target += 0.6 * inside;
}

void Scene::fadeWithHeight() {
    // With high at 1 the wind keeps 16.6 percent of its level, but the hum still 42.2 percent.
    const double high = ramp(listener.position.y, 4320, 3510);
    bank.wind.target *= 1 - 0.834 * high;
    bank.windBrightness.target *= 1 - 0.731 * high;
    bank.hum.target *= 1 - 0.578 * high;
}

void Scene::muffleBelowDeck() {
    // Meant for a listener on foot in the hall: at the helm or outdoors nothing is muffled.
    if (journey.aboard || journey.place == WalkZone::outside) return;
    const double side = std::abs(toVimanaLocal(journey).x);  // a door is near
    // Away from the middle the wall counts for less. Where the ramp reaches 1, only 32 percent of
    // the shelter remains.
    const double wall = (1 - 0.68 * ramp(side, 2.18, 1.23)) * listener.shelter;
    bank.wind.target *= 1 - 0.84 * wall;
    bank.river.target *= 1 - 0.67 * wall;
    bank.falls.target *= 1 - 0.57 * wall;
    bank.windBells.target *= 1 - 0.42 * wall;
    bank.trickle.target *= 1 - 0.65 * wall;
    // The squared term makes the hum sink faster as the wall thickens: a wall of 0.5 leaves 0.725
    // of it, a wall of 1 leaves 0.27.
    bank.hum.target *= 1 - 0.37 * wall - 0.36 * wall * wall;
}

void Scene::storyEvents() {
    const BellState& bells = journey.bellState;
    const SceneMemory& last = bank.memory;
    // An echo counts as new when its kind changes or its seconds go up. The second test catches
    // the same kind starting over, and an echo that is merely running down isn't struck again.
    const bool isNew = bells.echo != last.echo || bells.echoSeconds > last.echoSeconds;
    if (!last.initialised || !isNew || bells.echoSeconds <= 0) return;

    if (bells.echo == BellEcho::rung && bells.bells >= 1) {
        static constexpr double pitches[] = {196, 294, 392};
        // The count of bells starts at one and the tables at zero. Three or more bells use the
        // last pitch, 392.
        const int site = std::min(bells.bells, 3) - 1;
        const SiteAnchor& anchor = SiteAnchorTable[site];
        strikeBellVoice(bank.bellVoice, pitches[site], anchor.position + anchor.bellOffset + 2 * WorldUp, 1);
        ++bank.counts.calls;
        // Holds the wind bells back for 5.42 seconds, unless a shake brings them forward.
        bank.memory.nextRing = bank.clock + 5.42;
    } else if (bells.echo == BellEcho::windRestored) {
        strikeBellVoice(bank.bellVoice, 247, inHall({1.42, 1.29, -5.19}), 0.693);
        ++bank.counts.rests;
    } else if (bells.echo == BellEcho::cameHome) {
        strikeBellVoice(bank.bellVoice, 196, journey.shipPos + 3 * WorldUp, 0.73);
    } else if (bells.echo == BellEcho::outOfOrder || bells.echo == BellEcho::windTooLow) {
        // A refusal gives a short knock and leaves bellVoice alone.
        bank.board.strike(0.096);
        bank.stepHigh.strike(0.052);
        bank.thumpEnvelope = 0.029;
    }
}

// The pass wind leaves the hall without a push.
void Scene::windGust() {
    // Sounds once on the change to low wind. The flag is stored even in the first update, so a
    // journey that begins in this state makes no gust.
    const bool low = journey.bellState.bells == 1 && journey.bellState.wind < PassWind;
    if (low && !bank.memory.gust && bank.memory.initialised) {
        ++bank.counts.gusts;
        bank.thump.strike(0.095);
        bank.stepLow.strike(0.053);
        bank.board.strike(0.12);
        bank.thumpEnvelope = 0.043;
    }
    bank.memory.gust = low;
}

double strideLength(const JourneyState& journey) {
    switch (journey.place) {
        case WalkZone::outside:
            return insideLodgeRoom(journey.playerPos) ? 0.411 : 0.972;
        case WalkZone::deck:
        case WalkZone::lowerRoom:
        case WalkZone::lookout:
            return 0.717;
        default:  // stairs
            return 0.497;
    }
}

void Scene::footsteps() {
    if (!bank.memory.initialised) {
        // There is no earlier position to measure from yet, so the click is only centred.
        bank.click = {1, 1};
        return;
    }
    const double moved = horizontalLength(journey.playerPos - bank.memory.playerPos);
    double& walked = bank.memory.stride;
    // A move of 3 or more in one update is a jump, not a walk. Testing the remembered aboard as
    // well keeps the move out of the seat from counting.
    if (journey.aboard || bank.memory.aboard || journey.drop || moved >= 3) {
        walked = 0;
        return;
    }
    walked += moved;
    const double stride = strideLength(journey);
    if (walked < stride) return;
    // The remainder is carried over to keep the rhythm true to the distance: 1.0 walked at a
    // stride of 0.972 leaves 0.028. One update makes one step at most, even if it covers several
    // strides.
    walked = std::fmod(walked, stride);
    oneStep();
}

void Scene::oneStep() {
    const bool ashore = journey.place == WalkZone::outside, below = journey.place == WalkZone::lowerRoom;
    // Local coordinates are worked out only for the lower room. Elsewhere they are zero, and the
    // test of below keeps that from being taken for the rug.
    const Vec3 local = below ? toVimanaLocal(journey) : Vec3{};
    const bool onRug = below && std::abs(local.x - RugMiddle.x) < RugHalfSize.x &&
                       std::abs(local.z - RugMiddle.z) < RugHalfSize.z;
    if (ashore && (insideRainHouseRectangle(journey.playerPos) || insideLodgeFootprint(journey.playerPos))) {
        bank.stepLow.strike(0.061);
        bank.stepHigh.strike(0.032);
        bank.clickEnvelope = 0.031;
    } else {
        bank.stepLow.strike(onRug ? 0.032 : 0.046);
        if (!ashore) bank.board.strike(onRug ? 0.028 : below ? 0.071 : 0.107);
        bank.clickEnvelope = ashore ? 0.071 : onRug ? 0.014 : 0.028;
    }
    ++bank.counts.steps;
    // The step has just been counted, so odd steps lean right and even ones left, starting on the
    // right.
    bank.click = panVoice(bank.counts.steps % 2 == 1 ? 0.214 : -0.214, 1);
}

void Scene::taps() {
    const SceneMemory& last = bank.memory;
    if (!last.initialised) return;
    // A landing and a new contact in the same update make one knock, not two.
    if ((journey.landed && !last.landed) || journey.contacts > last.contacts) {
        ++bank.counts.taps;
        bank.thump.strike(0.115);
        bank.board.strike(0.044);
        bank.thumpEnvelope = 0.036;
    }
    // Sitting down and getting up sound alike. This comes second, so its thump envelope replaces
    // that of a landing in the same update.
    if (journey.aboard != last.aboard) {  // the seat
        bank.thumpEnvelope = 0.027;
        bank.board.strike(0.053);
        bank.stepLow.strike(0.049);
    }
}

// They hang in the hall and ring every few seconds; a steep turn or a landing shakes them.
void Scene::windBells() {
    SceneMemory& last = bank.memory;
    const double tilt = std::abs(journey.bank);
    // Only the crossing of 0.29 shakes the bells, so a turn held at 0.4 does it once.
    const bool shaken = (tilt >= 0.29 && std::abs(last.bank) < 0.29) || (journey.landed && !last.landed);
    // A shake within 1.22 seconds of the last ring is ignored, which stops a wavering bank from
    // ringing them over and over.
    if (last.initialised && shaken && bank.clock - last.lastRing > 1.22) last.nextRing = bank.clock;
    if (bank.clock < last.nextRing) return;

    // A bank of 0.5 gives 0.145 + 0.24 = 0.385 before the varying part.
    const double strength = 0.29 * tilt + 0.24 + 0.06 * bank.clicks.next();
    bank.windBellTones[0].strike(strength);
    bank.windBellTones[1].strike(0.48 * strength);
    bank.windBellTones[2].strike(0.25 * strength);
    // The count is read before it goes up, so the fourth tone joins the first ring and every third
    // one after it.
    if (bank.counts.bells % 3 == 0) bank.windBellTones[3].strike(0.61 * strength);
    ++bank.counts.bells;
    last.lastRing = bank.clock;
    last.nextRing = bank.clock + 6.51 + 2.61 * bank.clicks.next();
}

void Scene::remember() {
    SceneMemory& memory = bank.memory;
    memory.playerPos = journey.playerPos;
    memory.contacts = journey.contacts;
    memory.bank = journey.bank;
    memory.landed = journey.landed;
    memory.aboard = journey.aboard;
    memory.echo = journey.bellState.echo;
    memory.echoSeconds = journey.bellState.echoSeconds;
    // From the next update on there is an earlier state to compare with.
    memory.initialised = true;
}

}  // namespace

void updateSoundScene(VoiceBank& bank, const JourneyState& journey) {
    // Listener and weather are taken once, so the parts of this update agree on where the ears
    // are.
    const Moment moment{journey, listenerOf(journey), sampleWeatherSchedule(journey.watch)};
    Scene scene{bank, moment};
    scene.water();
    if (isAuthoredWorld()) mixActivityImpulses(bank, moment);
    scene.valleyWater();
    scene.hallVoices();
    scene.wind();
    scene.stormShelf();
    updateWeatherVoices(bank, moment);
    mixMoverVoices(bank, moment);
    mixSeamAndRidges(bank, moment);

    const WeatherVoices& weather = bank.weather;
    bank.wind.target += panVoice(-0.24, 0.338 * weather.stormRain + 0.113 * weather.rain);
    bank.windBrightness.target += 0.614 * weather.stormRain + 0.046 * weather.rain;
    // Both scale what has been summed so far, so they have to follow the last addition to the
    // wind, hum and water targets.
    scene.fadeWithHeight();
    scene.muffleBelowDeck();
    scene.storyEvents();
    scene.windGust();
    // Set again in each update, so a ringing bell keeps its place in the world while the listener
    // turns. It follows storyEvents to use the position of a bell struck just now.
    bank.bell.target = scene.from(bank.bellVoice.position, 1.06, 18);
    scene.footsteps();
    scene.taps();
    scene.windBells();
    scene.remember();
}

// The other remembered values stay but aren't compared; the next update overwrites them and sets
// the flag again.
void forgetJourney(VoiceBank& bank) { bank.memory.initialised = false; }
