// One frame after the other, 44100 a second. Nothing here reaches the world: the C library's functions do.
#include <algorithm>
#include <cmath>

#include "audio/voice_bank.h"
#include "foundation/maths.h"
#include "foundation/shaping.h"
#include "platform/sound.h"

namespace {

constexpr double FrameSeconds = 1.0 / SoundRate;
constexpr double Loudest = 28900;  // of 32767

// Moves a phase on by one frame.
double advance(double& phase, double hertz) {
    phase += 2 * Pi * hertz / SoundRate;
    // One subtraction is enough while hertz stays below SoundRate. The wrap is inaudible because
    // callers take sines only of whole multiples of the phase.
    if (phase > 2 * Pi) phase -= 2 * Pi;
    return phase;
}

// A one-pole low pass: after 1 / share calls about 63 percent of the gap is closed, so a share of
// 0.003 takes some 333 frames. The gap shrinks but does not close, hence the snaps to zero
// elsewhere.
void approach(double& value, double target, double share) { value += (target - value) * share; }
void approach(Ears& value, Ears target, double share) { value += (target - value) * share; }

bool isHeard(Ears gain, double threshold) { return gain.left + gain.right > threshold; }

// Fades a struck sound; true silence below the limit.
void fade(double& envelope, double factor, double limit) {
    envelope *= factor;
    if (envelope < limit) envelope = 0;
}

// Counts a delay down; true in the frame in which it ends.
bool runsOut(double& delay) {
    // A delay of zero means that nothing is pending, so a finished countdown does not fire twice.
    if (delay <= 0) return false;
    delay -= FrameSeconds;
    return delay <= 0;
}

template <std::size_t Count>
double ring(DampedMode (&tones)[Count]) {
    double sum = 0;
    for (DampedMode& tone : tones) sum += tone.next();
    return sum;
}

// The table is in units of the tempo. The index must be 0 to 7, so callers test notes < 8 first.
double chimeNoteStart(const ChimePhrase& phrase, int note) {
    static constexpr double starts[] = {0, 0.503, 1.149, 2.11, 4.419, 4.922, 5.668, 6.82};
    return phrase.tempo * starts[note];
}

void beginChimeNote(ChimePhrase& phrase) {
    static constexpr double pitches[] = {196, 220.5, 294, 261.33, 196, 220.5, 294, 392};
    const double hertz = phrase.pitch * pitches[phrase.notes];
    // Notes 3 and 7, the last of each group of four, ring for 1.36 tempos, the others for 0.587.
    // New modes start from zero and drop the note before, which sampleChimePhrase has faded out by
    // now.
    phrase.note = {hertz, phrase.tempo * (phrase.notes % 4 == 3 ? 1.36 : 0.587)};
    phrase.second = {2.003 * hertz, 0.486};
    phrase.third = {3.02 * hertz, 0.196};
    phrase.note.strike(0.029 * phrase.strength);
    phrase.second.strike(0.017 * phrase.strength);
    phrase.third.strike(0.008 * phrase.strength);
    phrase.noteStart = phrase.time;
    ++phrase.notes;
}

double sampleChimePhrase(ChimePhrase& phrase) {
    if (phrase.time > 14) return 0;
    if (phrase.notes < 8 && phrase.time >= chimeNoteStart(phrase, phrase.notes)) beginChimeNote(phrase);
    phrase.time += FrameSeconds;
    double envelope = std::min(39 * (phrase.time - phrase.noteStart), 1.0);
    // Closes a note over the last 1/9 second before the next. At tempo 1 the second note starts at
    // 0.503, so the first fades from 0.392 and is at zero when its modes are replaced. The eighth
    // has no successor and rings freely.
    if (phrase.notes < 8) envelope *= clamp01(9 * (chimeNoteStart(phrase, phrase.notes) - phrase.time));
    return (phrase.note.next() + phrase.second.next() + phrase.third.next()) * envelope;
}

// The roof over the walker's head: rain knocks on both its sides.
void followShelter(WeatherVoices& w) {
    // Glides while sheltered or still leaving. From 1 down, shelter passes 1e-7 after about 6700
    // frames, 0.15 seconds; then it and both roof gains become exactly zero.
    if (w.shelterTarget > 0 || w.shelter > 1e-7) {
        approach(w.shelter, w.shelterTarget, 0.0024);
        approach(w.roofLeftGain, w.roofLeftTarget, 0.0024);
        approach(w.roofRightGain, w.roofRightTarget, 0.0024);
    } else if (w.shelter > 0) {
        w.shelter = 0;
        w.roofLeftGain = w.roofRightGain = {};
    }
}

void dropRain(WeatherVoices& w, double rain, double chance, double other) {
    // chance is noise between -1 and 1, so the odds of a drop are half of 0.00107 * rain: at rain
    // 1 some 24 a second. At rain 0 the limit is 1, which the noise never reaches.
    if (chance <= 1 - 0.00107 * rain) return;
    // A second noise picks weight and side, as the first is always near 1 here. It scales the drop
    // between 0.4 and 1; from -0.08 to 0.14 neither roof side is hit.
    const double weight = (0.3 * other + 0.7) * 0.036 * rain;
    w.dropHigh.strike(0.496 * weight);
    w.dropLow.strike(0.81 * weight);
    if (other > 0.14) w.roofLeft.strike(0.77 * weight);
    if (other < -0.08) w.roofRight.strike(1.03 * weight);
}

Ears renderNoiseVoices(WeatherVoices& w, SoundCounts& counts) {
    if (runsOut(w.thunderDelay)) {
        ++counts.thunder;
        constexpr double AboveWindAndRain = 4;
        w.thunderEnvelope = AboveWindAndRain * w.thunderLevel;
        w.thud.strike(0.097 * w.thunderEnvelope);
    }
    if (w.hush > 0) {
        w.hush -= FrameSeconds;
        // Both parts of the thud shrink by the same factor, which keeps its phase; shrinking one
        // alone would bend the wave.
        for (double* value : {&w.thunderEnvelope, &w.thud.real, &w.thud.imaginary}) *value *= 0.997;
    }
    const double vb = w.rumbleNoise.next(), vc = w.dropNoise.next(), vd = w.slowHissNoise.next();
    approach(w.firstRumble, vb, 0.0127);
    approach(w.secondRumble, w.firstRumble, 0.006);
    approach(w.fastHiss, vc, 0.422);
    approach(w.slowHiss, vd, 0.041);
    followShelter(w);

    const double rain = 0.18 * w.stormRain + w.rain;
    dropRain(w, rain, vc, vd);
    // About 1.1 seconds to fall to 1/e; a thunderLevel of 1 starts at 4 and reaches true silence
    // after some 17 seconds.
    fade(w.thunderEnvelope, 0.99998, 1e-6);
    const double rumble = (0.716 * w.firstRumble + 2.4 * w.secondRumble + 0.033 * vb) * w.thunderEnvelope;
    const double thunder = w.thud.next() + rumble;
    const double hiss = (0.129 * w.fastHiss + 0.257 * w.slowHiss + 0.025 * vc) * rain;
    const double drops =
        w.dropHigh.next() * (1 - 0.67 * w.shelter) + w.dropLow.next() * (0.37 + 0.48 * w.shelter);
    const Ears roof = w.roofLeft.next() * w.roofLeftGain + w.roofRight.next() * w.roofRightGain;
    approach(w.thunderPan, w.thunderPanTarget, 0.003);

    double middle = (1 - 0.62 * w.shelter) * thunder + (1 - 0.904 * w.shelter) * hiss + drops;
    middle +=
        w.knock.next() + w.knockLow.next() + w.stroke.next() + w.strokeHigh.next() + w.softStroke.next();
    middle += sampleChimePhrase(w.phrase);
    // Taken from the left ear and added to the right, so a positive thunderPan moves thunder to
    // the right.
    const double side =
        (0.25 * w.firstRumble * w.thunderEnvelope + 0.043 * rain * w.fastHiss) * (1 - 0.924 * w.shelter) +
        thunder * w.thunderPan;
    return Ears{middle - side, middle + side} + roof;
}

Ears renderSeam(SeamVoice& seam) {
    // The ramps must move in each frame, even a silent one, or they would miss their targets at
    // the block's end. Only the phases may rest.
    const double carrier = seam.carrier.next(), beat = seam.beat.next(), tear = seam.tear.next();
    const Ears gain = seam.gain.next();
    if (!isHeard(gain, 1e-6)) return {};
    const double p = advance(seam.carrierPhase, carrier), b = advance(seam.beatPhase, beat);
    // sin(p) and sin(p + b) lie beat hertz apart and throb at that rate: a carrier of 92 and a
    // beat of 2 give 92 and 94 Hz, two swells a second.
    return gain * (0.163 * std::sin(3 * p + 0.84 * std::sin(b)) + 0.273 * std::sin(p + b) +
                   0.312 * std::sin(p) + 0.082 * tear * std::sin(7 * p + b));
}

Ears renderFracture(FractureVoice& rock, SoundCounts& counts) {
    const Ears gain = rock.gain.next();
    if (!isHeard(gain, 1e-6)) {
        // Cleared filters and modes let the rock start from silence when the gain returns, not
        // from what was left.
        rock.first = rock.second = rock.third = 0;
        rock.crackLow.silence();
        rock.crackHigh.silence();
        return {};
    }
    const double v = rock.noise.next();
    approach(rock.first, v, 0.0214);
    approach(rock.second, rock.first, 0.0117);
    approach(rock.third, rock.second, 0.00487);
    // Louder rock cracks more often. At a gain of 0.321 the odds are about 0.00005 a frame, some
    // 2.3 cracks a second.
    if (v > 1 - 0.000327 * std::max(gain.left, gain.right)) {
        ++counts.fractures;
        const double crack = 0.123 * std::abs(rock.first) + 0.046;
        rock.crackLow.strike(crack);
        rock.crackHigh.strike(0.713 * crack);
    }
    return gain * (rock.crackLow.next() + rock.crackHigh.next() + 1.74 * rock.second + 3.67 * rock.third +
                   0.234 * rock.first);
}

Ears nextToneLayerSample(ToneLayer& tones, double breath) {
    // soundHorn strikes the first note and sets this delay; the second falls on its exact frame,
    // not on a scene update.
    if (runsOut(tones.hornDelay)) tones.hornSecond.strike(0.709);
    const Ears call = tones.call.next(), drone = tones.drone.next();
    const double d = advance(tones.dronePhase, 87), c = advance(tones.callPhase, tones.callHertz.next());
    Ears sum = tones.horn * (tones.hornFirst.next() + tones.hornSecond.next());
    if (isHeard(drone, 1e-5)) sum += drone * (0.242 * std::sin(3 * d) + 0.53 * std::sin(d) + 0.69 * breath);
    if (isHeard(call, 1e-5)) {
        const double p = c + 0.069 * std::sin(3 * c) + 0.064 * breath;
        sum += call * (0.59 * std::sin(2 * p) + 0.31 * std::sin(p) + 0.347 * std::sin(3 * p) + 0.19 * breath);
    }
    return sum;
}

Ears renderActivity(ActivityVoice& work, double noise, SoundCounts& counts) {
    if (work.remaining <= 0) {
        // The next sound must rise from zero, and beginRamps starts from this value.
        work.gain.value = {};
        return {};
    }
    work.remaining -= FrameSeconds;
    const Ears gain = work.gain.next();
    if (runsOut(work.answerDelay)) {
        ++counts.answers;
        work.secondAnswer.strike(0.104);
        work.answerHigh.strike(0.037);
    }
    work.rush *= 0.999931;
    double sum = noise * work.rush;
    sum += work.wood.next() + work.beam.next() + work.ground.next();
    sum += work.firstAnswer.next() + work.secondAnswer.next() + work.answerHigh.next();
    // Fades over the last 1/21 second, about 48 ms, so silencing the tones below cuts off nothing
    // audible.
    sum *= clamp01(21 * work.remaining);
    if (work.remaining <= 0)
        for (DampedMode* tone :
             {&work.wood, &work.beam, &work.ground, &work.firstAnswer, &work.secondAnswer, &work.answerHigh})
            tone->silence();
    return gain * sum;
}

double ringBell(BellVoice& bell) {
    if (bell.age > 10) return 0;
    bell.age += FrameSeconds;
    return ring(bell.tones) * std::min(230 * bell.age, 1.0);
}

// The ramps that end exactly on their targets.
template <class Function>
void forEachPlaceRamp(VoiceBank& bank, Function&& function) {
    // Begin, step and final snap share this list, so a new place ramp has to be added only here.
    for (Ramp<Ears>* ramp :
         {&bank.hum, &bank.river, &bank.falls, &bank.wind, &bank.trickle, &bank.windBells, &bank.bell})
        function(*ramp);
    function(bank.humHertz);
    function(bank.windBrightness);
}

void beginRamps(VoiceBank& bank, int frames) {
    forEachPlaceRamp(bank, [&](auto& ramp) { ramp.begin(frames); });
    for (Ramp<Ears>* ramp :
         {&bank.tones.call, &bank.tones.drone, &bank.activity.gain, &bank.fracture.gain, &bank.seam.gain})
        ramp->begin(frames);
    for (Ramp<double>* ramp : {&bank.tones.callHertz, &bank.seam.carrier, &bank.seam.beat, &bank.seam.tear})
        ramp->begin(frames);
}

Ears renderFrame(VoiceBank& bank) {
    // Moves before any value is read below, so the last frame of a block plays at the target.
    forEachPlaceRamp(bank, [](auto& ramp) { ramp.next(); });
    const double t = bank.clock += FrameSeconds;
    const double phase = advance(bank.humPhase, bank.humHertz.value);
    const double brightness = bank.windBrightness.value;

    const double z1 = bank.first.next(), z2 = bank.second.next(), z3 = bank.third.next();
    // The names are references, so the filters remember. b comes before d, which smooths the new
    // b.
    auto& [a, b, c, d, e, f, g] = bank.filters;
    a = 0.955 * a + 0.045 * z1;
    b = 0.809 * b + 0.191 * z3;
    c = 0.987 * c + 0.013 * z2;
    d = 0.985 * d + 0.015 * b;
    e = 0.953 * e + 0.047 * z3;
    // f follows the noise over some 9000 frames, 0.2 seconds. Its slow wander swells wind and
    // trickle like gusts.
    f = 0.99989 * f + 0.00011 * z3;
    g = 0.64 * g + 0.36 * z2;

    const double s = std::sin(phase);
    // (3 - 4 * s * s) * s equals sin(3 * phase) and saves a sine.
    const double hum = 0.889 * s + 0.321 * std::sin(2 * phase + 0.134 * std::sin(1.19 * t)) +
                       0.158 * (3 - 4 * s * s) * s + 0.19 * a;
    const double wind = (4.3 * f + 1) * a + 0.47 * e + 0.127 * b * brightness;
    const double river = (0.54 + 0.103 * std::sin(3.51 * t) + 0.066 * std::sin(7.72 * t)) * (0.41 * c + g);
    const double falls = 0.173 * b + d + 0.164 * c;
    const double trickle = (0.718 * b - 0.192 * e) * (11.4 * f + 0.71);

    const double click = bank.clicks.next() * bank.clickEnvelope + bank.stepLow.next() + bank.board.next() +
                         bank.stepHigh.next();
    const double thump = z1 * bank.thumpEnvelope + bank.thump.next();
    fade(bank.clickEnvelope, 0.99932, 1e-8);
    fade(bank.thumpEnvelope, 0.99941, 1e-8);

    Ears sum = click * bank.click + hum * bank.hum.value + wind * bank.wind.value + river * bank.river.value;
    sum += falls * bank.falls.value + trickle * bank.trickle.value;
    sum += ring(bank.windBellTones) * bank.windBells.value + ringBell(bank.bellVoice) * bank.bell.value;
    sum += Ears{thump, thump} + renderNoiseVoices(bank.weather, bank.counts);
    sum += nextToneLayerSample(bank.tones, a);
    sum += renderSeam(bank.seam) + renderFracture(bank.fracture, bank.counts);
    sum += renderActivity(bank.activity, z2 + g, bank.counts);
    const double breeze = ((0.052 * brightness + 0.023) * e + 0.031 * c) * (1 - 0.852 * bank.weather.shelter);
    return sum + Ears{-breeze, breeze};
}

// The peaks of near thunder bend below the ceiling: cut off there, they would crackle.
std::int16_t toSample(double value) {
    constexpr double straight = 0.7, rest = 1 - straight;
    const double over = std::abs(value) - straight;
    // Below 0.7 nothing changes. Above, tanh starts with slope 1, so the bend has no corner, and
    // the result tends to 1: a value of 1 becomes 0.928, sample 26833.
    if (over > 0) value = std::copysign(straight + rest * std::tanh(over / rest), value);
    return static_cast<std::int16_t>(value * Loudest);
}

}  // namespace

DampedMode::DampedMode(double hertz, double decaySeconds) {
    // One frame turns by this angle and shrinks by this factor, which leaves 1/e of the tone after
    // decaySeconds. The decay must be above zero.
    const double turn = 2 * Pi * hertz / SoundRate, loss = std::exp(-1 / (SoundRate * decaySeconds));
    poleReal = loss * std::cos(turn);
    poleImaginary = loss * std::sin(turn);
}

double DampedMode::next() {
    if (std::abs(real) + std::abs(imaginary) < 1e-14) return real = imaginary = 0;
    // The imaginary part needs the old real one, which the next line overwrites.
    const double before = real;
    real = before * poleReal - imaginary * poleImaginary;
    return imaginary = imaginary * poleReal + before * poleImaginary;
}

void strikeBellVoice(BellVoice& bell, double hertz, Vec3 position, double strength) {
    struct Partial {
        double hertz, decay, strike;
    };
    // The second and third partials lie 2.313 Hz apart and beat at that rate, whatever the pitch.
    const Partial partials[] = {{hertz, 1.86, 0.096},
                                {2.013 * hertz, 1.42, 0.085},
                                {2.013 * hertz + 2.313, 1.12, 0.042},
                                {2.773 * hertz, 0.61, 0.061},
                                {5.31 * hertz, 0.347, 0.056}};
    bell.position = position;
    bell.age = 0;
    for (int i = 0; i < 5; ++i) {
        bell.tones[i] = {partials[i].hertz, partials[i].decay};
        bell.tones[i].strike(partials[i].strike * strength);
    }
}

void synthesizeAudioBlock(VoiceBank& bank, std::int16_t* samples, int frames, bool audible) {
    // Ramp::begin divides by the number of frames.
    if (frames < 1) return;
    beginRamps(bank, frames);
    for (int i = 0; i < frames; ++i) {
        const Ears sum = renderFrame(bank);
        // The frame was rendered regardless, so clocks and tones go on unheard. From full loudness
        // the mix needs about 0.16 seconds to reach the exact zero below.
        approach(bank.loudness, audible ? 1 : 0, 0.003);
        if (bank.loudness < 1e-9) bank.loudness = 0;
        samples[2 * i] = toSample(sum.left * bank.loudness);
        samples[2 * i + 1] = toSample(sum.right * bank.loudness);
    }
    // Repeated steps leave a rounding error; set exactly, an unchanged target gives a step of zero
    // in the next block.
    forEachPlaceRamp(bank, [](auto& ramp) { ramp.value = ramp.target; });
}
