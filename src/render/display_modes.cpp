/*
 * Turns the display keys, heat and frame counts of one moment into a request for a preset, and
 * gives each reason its status line. decideModeEvent looks first for causes to fall back, then at
 * F2, and only then at the keys that ask for a larger picture. What has to last between calls
 * lives in the ModeControllerState that the caller passes in. A returned width of 0 leaves the
 * preset as it is, though the reason may still carry a message.
 */
#include "render/display_modes.h"

#include <iterator>

namespace {

constexpr int BalancedWidth = 1920, QhdWidth = 2560;
constexpr int MaxSlowFrames = 3, EnoughNativeFrames = 24;
constexpr double TrialSeconds = 12, TrialMinimum = 1;

// Every change of the preset starts the counts anew and ends a trial.
void leavePreset(ModeControllerState& state) {
    // Leaves locked alone, so the ban after heat or slow frames outlives every change of preset.
    state.stableFrames = state.nativeFrames = state.slowFrames = 0;
    state.trialDeadline = 0;
    state.nativeOn = state.highOn = state.qhdAnnounced = false;
}

ModeRequest request(int reason, int width = 0) { return {.width = width, .reason = reason}; }

ModeRequest backToBalanced(ModeControllerState& state, int reason) {
    leavePreset(state);
    return request(reason, BalancedWidth);
}

ModeRequest requestHigh(ModeControllerState& state, const ModeInput& input) {
    if (state.locked || !input.thermalHeadroom) return request(ModeReason::keepsBalanced);
    if (state.highOn) return {};
    if (state.stableFrames < EnoughStableFrames) return request(ModeReason::notStableYet);
    // Clears highOn as well, so the flag has to be set after this call.
    leavePreset(state);
    state.highOn = true;
    return request(ModeReason::high, BalancedWidth);
}

ModeRequest requestNative(ModeControllerState& state, const ModeInput& input) {
    const auto possible = [](int side) { return side >= 1 && side <= 16384; };
    if (!input.nativeFits || !possible(input.screenWidth) || !possible(input.screenHeight))
        return request(ModeReason::nativeDoesNotFit);
    leavePreset(state);
    state.nativeOn = true;
    state.trialDeadline = input.now + TrialSeconds;
    return {.width = input.screenWidth,
            .reason = ModeReason::nativeTrial,
            .height = input.screenHeight,
            .native = true};
}

ModeRequest keepNative(ModeControllerState& state, const ModeInput& input) {
    // The age is worked back from the deadline: a trial begun at 100 ends at 112, so at 101.5 its
    // age is 1.5 and Enter may count. A deadline of 0 would pass for a great age, hence the
    // separate test for it.
    const double trialAge = input.now + TrialSeconds - state.trialDeadline;
    const bool kept = input.enter && state.trialDeadline != 0 && state.nativeFrames >= EnoughNativeFrames &&
                      trialAge > TrialMinimum;
    if (!kept) return {};
    // Without a deadline the trial can no longer expire. nativeOn stays set, so heat, slow frames
    // or lost focus still end Native.
    state.trialDeadline = 0;
    return request(ModeReason::nativeKept);
}

}  // namespace

ModeRequest decideModeEvent(ModeControllerState& state, const ModeInput& input) {
    const bool elevated = input.width > BalancedWidth || state.nativeOn || state.highOn;
    // Stands before the focus test so that a frame with both causes still sets locked.
    if (elevated && (!input.thermalHeadroom || state.slowFrames >= MaxSlowFrames)) {
        state.locked = true;
        return backToBalanced(state, ModeReason::tooWarmOrSlow);
    }
    if (elevated && !input.focused) return backToBalanced(state, ModeReason::focusChanged);
    if (state.trialDeadline != 0 && input.now >= state.trialDeadline)
        return backToBalanced(state, ModeReason::trialExpired);
    // Stands above the test for started, so F2 works before the start too. In plain Balanced it
    // asks for no new width, yet the counts begin anew.
    if (input.f2 && !input.shiftF2) {
        const bool changes = input.width != BalancedWidth || state.nativeOn || state.highOn;
        leavePreset(state);
        return request(ModeReason::balanced, changes ? BalancedWidth : 0);
    }
    if (!input.started || !input.focused) return {};
    if (!input.card && (input.shiftF2 || input.f3 || input.f4)) return request(ModeReason::needsCard);
    if (input.shiftF2) return requestHigh(state, input);
    if (!input.f3 && !input.f4) return keepNative(state, input);
    if (state.locked || !input.thermalHeadroom) return request(ModeReason::keepsBalanced);

    // Widened to 64 bits before multiplying, so the product cannot overflow. A screen of 2560 x
    // 1440 does not count as large; one of 3840 x 2160 does, and F4 then needs QHD first.
    const bool largeScreen = std::int64_t{input.screenWidth} * input.screenHeight > 2560 * 1440;
    if (input.f4 && state.nativeOn) return {};
    if (input.f4 && largeScreen && input.width != QhdWidth) return request(ModeReason::qhdBeforeNative);
    // F3 out of Native goes down to QHD without waiting for stable frames. F3 at another width
    // than Balanced, with Native off, finds no trial in keepNative and changes nothing.
    if (!(input.f3 && state.nativeOn)) {
        if (state.stableFrames < EnoughStableFrames) return request(ModeReason::notStableYet);
        if (input.f4) return requestNative(state, input);
        if (input.width != BalancedWidth) return keepNative(state, input);
    }
    leavePreset(state);
    return request(ModeReason::qhd, QhdWidth);
}

// The texts are indexed by ModeReason and must keep its order; the blank at 9 fills the gap before
// nativeKept. A number outside the table gives an empty text.
const char* displayStatusText(int reason) {
    static constexpr const char* Texts[] = {
        "",
        "Balanced     1920 x 1080",
        "QHD     2560 x 1440      Checking stability     F2   Balanced",
        "F3    Check 1440p before this Native trial",
        "Wait for stable frames at this resolution",
        "Keep Balanced     Temperature or frame limits",
        "Back in Balanced     Native trial expired",
        "Back in Balanced     Focus changed",
        "Back in Balanced     Temperature or frame limits",
        "",
        "Native for this session     F2    Balanced",
        "Native trial",
        "Native needs matching display and signal sizes with video memory to spare",
        "High 1080p     Full-size clouds and river      F2   Balanced",
        "Larger pictures need a graphics card",
    };
    return reason >= 0 && reason < static_cast<int>(std::size(Texts)) ? Texts[reason] : "";
}
