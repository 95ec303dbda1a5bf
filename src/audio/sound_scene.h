// What can be heard in this moment of the journey: called once a frame, before the mix goes on.
#pragma once

#include "audio/listener.h"
#include "world/weather/weather.h"

void updateSoundScene(VoiceBank& bank, const JourneyState& journey);

// After a jump to another journey: the next update only looks round, so that nothing knocks.
void forgetJourney(VoiceBank& bank);

// The parts of an update
struct Moment {
    const JourneyState& journey;
    Listener listener;
    WeatherSample weather;
};
void updateWeatherVoices(VoiceBank& bank, const Moment& moment);

// Boats, birds, the errand's work, the sky's seam and the ridges: silent outside the default world.
void mixActivityImpulses(VoiceBank& bank, const Moment& moment);
void mixMoverVoices(VoiceBank& bank, const Moment& moment);
void mixSeamAndRidges(VoiceBank& bank, const Moment& moment);
