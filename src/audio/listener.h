// Who hears, and how loud a source in the world is at each ear.
#pragma once

#include "audio/voice_bank.h"
#include "journey/journey_state.h"

struct Listener {
    Vec3 position;
    Vec3 right;          // level, through the ears
    double speed = 0;    // of the hall, while seated at its helm; m/s
    double airSide = 0;  // where the air comes from, -1 left to 1 right
    double shelter = 0;  // 0..1, below deck
};
Listener listenerOf(const JourneyState& journey);

// `side` -1..1: all left to all right. An ear never loses a sound altogether.
Ears panVoice(double side, double gain);
// Half as loud at `reference` metres.
Ears panStereoSource(const Listener& listener, Vec3 source, double gain, double reference);
Ears panBoatEngine(const Listener& listener, Vec3 boat, double gain);  // within 340 m
