// Rain, thunder and shutters, what is worked on below deck, and the phrases that chime on the way.
#include <algorithm>
#include <cmath>

#include "audio/sound_scene.h"
#include "foundation/seed.h"
#include "foundation/shaping.h"
#include "journey/lamp.h"
#include "journey/whereabouts.h"

namespace {

// hearLightning compares the flash with this on two successive updates, so only the climb past it
// counts as a stroke.
constexpr double FlashBegins = 0.071;
constexpr double SpeedOfSound = 343;  // m/s

// One side of the roof, over a walker below deck.
Ears roofGain(const Moment& moment, double side) {
    // The gain falls with the distance to a point on the roof that is fixed in the hall's frame.
    // Fully sheltered and 4 m away it is 1 / (0.68 + 0.44), about 0.89; the 0.44 keeps it finite
    // right at the point.
    const double shelter = moment.listener.shelter;
    if (shelter == 0) return {};
    const JourneyState& journey = moment.journey;
    const Vec3 way = hallToWorld(journey, vimanaPoseFrame(journey), {side, 2.57, -4.13}) - journey.playerPos;
    return panVoice(0.716 * dot(normalize3(way), moment.listener.right),
                    shelter / (0.17 * vectorLength(way) + 0.44));
}

// This has to come before hearLightning, which scales the thunder by the stormRain set here.
void followRain(WeatherVoices& voices, const Moment& moment) {
    const double y = moment.journey.playerPos.y;
    voices.stormRain = highWindWeight(moment.weather, y);
    voices.rain = belowWeather(y) * moment.weather.rain;
    voices.shelterTarget = moment.listener.shelter;
    voices.roofLeftTarget = roofGain(moment, -3.28);
    voices.roofRightTarget = roofGain(moment, 3.28);
}

// The hall leaves the weather below it.
void chimeOnHighClimb(VoiceBank& bank, const JourneyState& journey) {
    constexpr double Height = 7430;
    WeatherVoices& voices = bank.weather;
    // lastHeight is what remember stored on the previous update, so the climb from 7425 to 7433
    // chimes once and staying above does not. A rise of 24 or more within one update is not taken
    // for a climb.
    const double y = journey.playerPos.y, rise = y - voices.lastHeight;
    if (!isAuthoredWorld() || voices.lastHeight >= Height || y < Height || rise >= 24) return;
    if (journey.shipVel.y <= 0 || !journey.aboard || voices.phrase.time <= 12) return;
    if (horizontalLength(journey.playerPos) > 12200) return;
    voices.phrase.start(0.75, 1.49);
    ++bank.counts.highCalls;
}

// The thunder follows the lightning that is seen, as late as it is far.
void hearLightning(VoiceBank& bank, const Moment& moment) {
    WeatherVoices& voices = bank.weather;
    // A flash that stays bright over several updates begins only once.
    const bool begins = voices.lastFlash < FlashBegins && moment.weather.flash >= FlashBegins;
    // nextStrike lies on the bank's clock, not on the journey's watch, and spaces accepted strikes
    // by at least 4.91.
    if (!begins || bank.clock <= voices.nextStrike || voices.stormRain <= 0.031) return;
    voices.strikePoint = lightningStrikePoint(moment.weather);
    const double distance = vectorLength(voices.strikePoint - moment.journey.playerPos);
    const double strength = lightningReach(distance) * voices.stormRain / (1 + 0.000187 * distance);
    // The level saturates: a strength of 0.18 gives 0.59, and no strength reaches 1.18.
    voices.thunderLevel = 1.18 * strength / (0.18 + strength);  // what one sees rises above the storm
    // A strike 3430 m away is heard after 10 s. The lower limit keeps a near strike's delay above
    // 0, the value that goes with a strength too faint to count.
    voices.thunderDelay = strength > 0.003 ? std::clamp(distance / SpeedOfSound, 0.097, 19.0) : 0;
    voices.nextStrike = bank.clock + 4.91;
}

void hearShutters(VoiceBank& bank, const Moment& moment) {
    WeatherVoices& voices = bank.weather;
    const double shutters = moment.journey.shutters;
    // Only arriving at an end stop makes a sound. Moving from 0.4 to 0.6 is silent, and so is
    // resting at 0 or 1, because remember has stored that the end was already reached.
    const bool closed = shutters >= 1 && !voices.shuttersClosed;
    if (!closed && (shutters > 0 || voices.shuttersOpen)) return;
    ++bank.counts.shutterChanges;
    voices.knockLow.strike(0.066);
    voices.knock.strike(0.034);
    if (closed && moment.listener.shelter > 0.2 && voices.phrase.time > 8) {
        voices.phrase.start(1, 0.92);
        ++bank.counts.shorePhrases;
    }
}

void hearHands(WeatherVoices& voices, const JourneyState& journey) {
    // Both tests compare with the previous update, so this must run before remember overwrites the
    // stored count and hull.
    if (journey.actionCount != voices.lastActionCount) voices.knock.strike(0.026);
    if (journey.hull < voices.lastHull) {
        voices.knockLow.strike(0.087);
        voices.thud.strike(0.097);
    }
}

void hearRepair(WeatherVoices& voices, const JourneyState& journey) {
    // The hull must have grown since the last update. The caller adds that exactly one action was
    // counted, and it lets the watch advance by up to 84 here, where the other knocks allow less
    // than 1.
    if (journey.hull <= voices.lastHull || journey.actionCue <= 0.68 || !walkerAtRepairCorner(journey))
        return;
    voices.knockLow.strike(0.071);
    if (journey.bandage) {
        voices.softStroke.strike(0.083);
    } else {
        voices.stroke.strike(0.049);
        voices.strokeHigh.strike(0.031);
    }
}

void chimeAtLamp(VoiceBank& bank, const JourneyState& journey) {
    // The chime belongs to the first 0.151 of the watch after kindling; a lamp that has burned for
    // longer stays quiet.
    if (journey.lamp != LampStage::burning || journey.watch - journey.kindled >= 0.151 ||
        !walkerAtDoorBrace(journey))
        return;
    bank.weather.phrase.start(1, 1.37, 2.6);  // above the rush of high air
    ++bank.counts.wickPhrases;
}

void chimeOnceADay(VoiceBank& bank, double watch) {
    // Days are counted from 494. Just before it the floor gives -1 and at 494 it gives 0, so the
    // index grows exactly at the boundary, for earlier times too.
    const auto day = [](double time) { return std::floor((time - 494) / WeatherCycle); };
    if (day(watch) <= day(bank.weather.lastWatch)) return;
    bank.weather.phrase.start(1, 1.37);
    ++bank.counts.shorePhrases;
}

// Another time of day: its lightning has not struck yet.
void hushThunder(WeatherVoices& voices) {
    // With nextStrike at 0 the spacing from the time left behind cannot hold back the next strike.
    voices.nextStrike = voices.thunderPanTarget = voices.thunderLevel = voices.thunderDelay = 0;
    voices.hush = 0.1;
}

void remember(WeatherVoices& voices, const Moment& moment) {
    const JourneyState& journey = moment.journey;
    voices.lastWatch = journey.watch;
    voices.lastHeight = journey.playerPos.y;
    voices.lastFlash = moment.weather.flash;
    voices.shuttersClosed = journey.shutters >= 1;
    voices.shuttersOpen = journey.shutters <= 0;
    voices.lastActionCount = journey.actionCount;
    voices.lastHull = journey.hull;
}

}  // namespace

void updateWeatherVoices(VoiceBank& bank, const Moment& moment) {
    WeatherVoices& voices = bank.weather;
    const JourneyState& journey = moment.journey;
    // Before the memory is initialised, -1 fails every range below, so no change is heard against
    // values that were never stored.
    const double elapsed = bank.memory.initialised ? journey.watch - voices.lastWatch : -1;
    followRain(voices, moment);

    // A watch that runs backwards or leaps by 1 or more is a jump, not play, and the differences
    // across it are not events.
    if (elapsed >= 0 && elapsed < 1) {
        chimeOnHighClimb(bank, journey);
        hearLightning(bank, moment);
        hearShutters(bank, moment);
        hearHands(voices, journey);
    } else {
        hushThunder(voices);
    }
    // The pan is worked out anew while thunder is pending or still sounding, so it follows a
    // listener who turns or walks. Full shelter narrows it from 0.47 to 0.13.
    if (voices.thunderDelay > 0 || voices.thunderEnvelope > 1e-5) {
        const Vec3 way = voices.strikePoint - journey.playerPos;
        voices.thunderPanTarget = dot(way, moment.listener.right) / std::max(vectorLength(way), 1e-6) *
                                  (0.47 - 0.34 * moment.listener.shelter);
    }
    // A count that grew by two or more, or fell, is not one fresh action.
    const bool acted = journey.actionCount == voices.lastActionCount + 1;
    if (acted && elapsed >= 0 && elapsed < 84) hearRepair(voices, journey);
    if (acted && elapsed >= 0 && elapsed < 1) chimeAtLamp(bank, journey);
    if (elapsed >= 0 && elapsed < 420) chimeOnceADay(bank, journey.watch);
    // This comes last, since everything above compares with the previous update. It also runs
    // after a jump, so that the next update starts from the new state.
    remember(voices, moment);
}
