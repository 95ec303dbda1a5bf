// All that a stereo mix remembers: how loud each voice is at each ear, and every tone, noise and clock that
// sounds in it. The scene writes the targets once a frame, the synthesis follows them. A plain record: a copy
// sounds on exactly like its original.
#pragma once

#include <cstdint>

#include "foundation/vector.h"
#include "journey/journey_state.h"

struct Ears {
    double left = 0, right = 0;
};
constexpr Ears operator+(Ears a, Ears b) { return {a.left + b.left, a.right + b.right}; }
constexpr Ears operator-(Ears a, Ears b) { return {a.left - b.left, a.right - b.right}; }
constexpr Ears operator*(Ears a, double s) { return {a.left * s, a.right * s}; }
constexpr Ears operator*(double s, Ears a) { return a * s; }
constexpr Ears operator*(Ears a, Ears b) { return {a.left * b.left, a.right * b.right}; }
constexpr Ears operator/(Ears a, double s) { return {a.left / s, a.right / s}; }
constexpr Ears& operator+=(Ears& a, Ears b) { return a = a + b; }
constexpr Ears& operator*=(Ears& a, double s) { return a = a * s; }

// Goes evenly from its value to its target while a block lasts.
template <class T>
struct Ramp {
    T value{}, target{}, step{};

    void begin(int frames) { step = (target - value) / frames; }
    T next() { return value = value + step; }
};

// A struck tone that dies away. Strikes go into the real part and are heard in the imaginary one, which
// starts from silence: no click.
struct DampedMode {
    double real = 0, imaginary = 0;
    double poleReal = 0, poleImaginary = 0;  // the turn and the loss of one frame

    DampedMode(double hertz, double decaySeconds);
    void strike(double amplitude) { real += amplitude; }
    void silence() { real = imaginary = 0; }
    double next();
};

struct Noise {
    std::uint32_t state;
    double next() {  // -1..1
        state = state * 1664525u + 1013904223u;
        return static_cast<std::int32_t>(state) * 0x1p-31;
    }
};

struct BellVoice {  // of the mooring sites, and of the story
    DampedMode tones[5] = {{196, 2.0}, {392, 2.0}, {394.2, 1.23}, {928, 0.88}, {1341, 0.34}};
    Vec3 position;
    double age = 12;  // seconds since the strike; silent beyond 10
};

struct ChimePhrase {  // eight notes
    DampedMode note{196, 1.6}, second{392, 0.73}, third{589, 0.431};
    double time = 16;  // seconds; silent beyond 14
    double noteStart = -1;
    double tempo = 0, pitch = 1, strength = 1;
    int notes = 0;  // begun so far

    void start(double newPitch, double newTempo, double newStrength = 1) {
        time = noteStart = 0;
        notes = 0;
        pitch = newPitch;
        tempo = newTempo;
        strength = newStrength;
    }
};

// Rain, thunder, shutters and what is knocked on below deck.
struct WeatherVoices {
    Noise slowHissNoise{7007}, dropNoise{40182}, rumbleNoise{123829};
    DampedMode dropHigh{681, 0.038}, dropLow{151, 0.092};
    DampedMode knock{382, 0.061}, knockLow{91, 0.146};
    DampedMode thud{47, 0.769};
    DampedMode roofLeft{276, 0.060}, roofRight{318, 0.049};
    DampedMode stroke{714, 0.114}, strokeHigh{1071, 0.26}, softStroke{239, 0.071};
    Ears roofLeftGain, roofRightGain, roofLeftTarget, roofRightTarget;
    double shelter = 0, shelterTarget = 0;  // 0..1, below deck
    double stormRain = 0, rain = 0;         // 0..1
    double fastHiss = 0, slowHiss = 0, firstRumble = 0, secondRumble = 0;

    double thunderDelay = 0, thunderLevel = 0, thunderEnvelope = 0;
    double thunderPan = 0, thunderPanTarget = 0;  // -1..1
    double nextStrike = 0;                        // clock of the bank
    Vec3 strikePoint;
    double hush = 0;  // seconds: after a jump in time, thunder that still rolls dies away without a click
    ChimePhrase phrase;

    // The journey as it was at the last update
    double lastWatch = -100, lastHeight = 0, lastFlash = 0;
    std::int32_t lastActionCount = 0, lastHull = 0;
    bool shuttersClosed = false, shuttersOpen = true;
};

// Boats and birds.
struct ToneLayer {
    Ramp<Ears> call, drone;
    Ramp<double> callHertz{528, 528};
    double callPhase = 0, dronePhase = 0;
    DampedMode hornFirst{294, 0.41}, hornSecond{392, 0.56};
    Ears horn;
    double hornDelay = 0;   // seconds until the second note
    bool answered[2] = {};  // the boat has signalled on this approach
    double lastWatch = -1;
};

// The work of the ferry's errand, one stroke at a time.
struct ActivityVoice {
    Ramp<Ears> gain;
    DampedMode wood{649, 0.044}, beam{405, 0.162}, ground{173, 0.053};
    DampedMode firstAnswer{293.66, 0.49}, secondAnswer{392, 0.71}, answerHigh{590, 0.19};
    double rush = 0;         // of water or rope
    double answerDelay = 0;  // seconds
    double remaining = 0;    // seconds that it still sounds
    Vec3 source;

    // The journey as it was at the last update
    double lastWatch = -1;
    std::int32_t wheelStep = 0, pullStep = 0, ferryStep = 0, coilStep = 0;
    Errand lastMission = Errand::unmet;
};

struct SeamVoice {
    Ramp<Ears> gain;
    Ramp<double> carrier{92, 92}, beat{2, 2};  // Hz
    Ramp<double> tear;                         // 0..1
    double carrierPhase = 0, beatPhase = 0;
};

struct FractureVoice {  // the rock of the ridges
    Ramp<Ears> gain;
    Noise noise{766326};
    double first = 0, second = 0, third = 0;  // low passes, one behind the other
    DampedMode crackLow{129, 0.269}, crackHigh{477, 0.073};
};

// For the summary at the end of the run.
struct SoundCounts {
    std::uint32_t steps = 0, taps = 0, bells = 0, calls = 0, rests = 0, gusts = 0;
    std::uint32_t workStrokes = 0, answers = 0, thunder = 0, shutterChanges = 0;
    std::uint32_t shorePhrases = 0, wickPhrases = 0, highCalls = 0, signals = 0, fractures = 0;
    double ridgeMax = 0, seamBeatHertz = 0;  // the largest
};

// The journey as the scene last saw it.
struct SceneMemory {
    bool initialised = false;  // the next update has something to compare with
    bool aboard = false, landed = false, gust = false;
    Vec3 playerPos;
    double bank = 0;
    std::uint32_t contacts = 0;
    BellEcho echo = BellEcho::none;
    double echoSeconds = 0;
    double stride = 0;                       // metres walked since the last step
    double nextRing = 3.4, lastRing = -1.2;  // of the wind bells; clock of the bank
};

struct VoiceBank {
    // Places and hall
    Ramp<Ears> hum, river, falls, wind, trickle, windBells, bell;
    Ramp<double> humHertz, windBrightness;
    Ears click;  // of the steps, one foot left, the other right
    double humPhase = 0;
    double clock = 0;     // seconds
    double loudness = 0;  // of the whole mix: falls to silence and rises again without a click

    Noise first{117}, second{17361}, third{2392}, clicks{41827};
    struct Filters {
        double a = 0, b = 0, c = 0, d = 0, e = 0, f = 0, g = 0;
    } filters;

    // Steps, taps and thumps
    double clickEnvelope = 0, thumpEnvelope = 0;
    DampedMode stepLow{91, 0.063}, stepHigh{363, 0.048}, board{176, 0.092}, thump{47, 0.21};
    DampedMode windBellTones[4] = {{568, 0.83}, {918, 0.63}, {1354, 0.382}, {726, 0.745}};

    BellVoice bellVoice;
    WeatherVoices weather;
    ToneLayer tones;
    ActivityVoice activity;
    SeamVoice seam;
    FractureVoice fracture;

    SoundCounts counts;
    SceneMemory memory;
};

// Renders frames of 16-bit stereo. Not audible: the mix fades to silence, and all voices go on.
void synthesizeAudioBlock(VoiceBank& bank, std::int16_t* samples, int frames, bool audible);

void strikeBellVoice(BellVoice& bell, double hertz, Vec3 position, double strength);
