// How large and how often a picture is shown: the player's display keys, and the cadence that follows heat.
#pragma once

#include <cstdint>

struct ResourceGuard;  // diagnostics/guard/

// ---- Display keys: Balanced, High 1080p, QHD and Native

inline constexpr int EnoughStableFrames = 110;  // to be trusted with a larger picture

struct ModeControllerState {
    // Counted by the main loop, in frames that were presented while the window was in front
    int stableFrames = 0;  // fast ones in a row
    int nativeFrames = 0;  // since Native is on
    int slowFrames = 0;    // in a row, above Balanced

    double trialDeadline = 0;   // the Native trial ends; 0: none runs
    bool locked = false;        // Balanced for the rest of the run, after heat or slow frames
    bool qhdAnnounced = false;  // the player knows that QHD runs well
    bool nativeOn = false, highOn = false;
};

struct ModeInput {
    int width = 1920;  // of the preset that is on
    double now = 0;    // seconds
    bool focused = false, started = false;
    bool thermalHeadroom = false;  // hasModeHeadroom
    bool card = true;              // no processor draws
    bool nativeFits = true;
    bool f2 = false, shiftF2 = false, f3 = false, f4 = false, enter = false;  // pressed in this frame
    int screenWidth = 0, screenHeight = 0;
};

// Values of ModeRequest::reason.
struct ModeReason {
    enum : int {
        none,
        balanced,
        qhd,
        qhdBeforeNative,
        notStableYet,
        keepsBalanced,  // too warm, or too slow before
        trialExpired,
        focusChanged,
        tooWarmOrSlow,
        nativeKept = 10,
        nativeTrial,
        nativeDoesNotFit,
        high,
        needsCard
    };
};
struct ModeRequest {
    int width = 0;  // the preset to apply; 0: no change
    int reason = ModeReason::none;
    int height = 0;  // 0: nine sixteenths of the width
    bool native = false;
};

ModeRequest decideModeEvent(ModeControllerState& state, const ModeInput& input);
const char* displayStatusText(int reason);

// ---- Cadence: a warm card presents every second, third or fourth refresh

struct CadenceState {
    int tier = -1;           // 0 every refresh, 1 about 30 a second, 2 about 20; -1 not known yet
    double holdStart = -1;   // since when it has been cool enough for the next better tier
    double lastSample = -1;  // seconds
};

// Temperatures in tenths of a degree. A dedicated card may grow warmer than one that shares its memory.
void updateCadenceTier(CadenceState& state, double sampleTime, std::uint32_t temperature,
                       std::uint32_t ceiling, bool dedicated);
int presentIntervalForRate(const CadenceState& state, int refreshHz);  // 1 to 4

// A fresh reading well below the ceiling: the first preset may be the high one.
bool gpuHasThermalHeadroom(const ResourceGuard& guard, double now);
// The same for the display keys, which a machine without a sensor has as well.
bool hasModeHeadroom(const ResourceGuard& guard, double now);
