/*
 * Lowers the frame rate as the card nears its temperature ceiling and raises it again after a
 * steady cool spell. updateCadenceTier turns sensor samples into a tier, from 0 for every refresh
 * to 2 for the slowest, and presentIntervalForRate turns that tier into refreshes per frame. The
 * last two functions judge from the guard's latest reading whether there is thermal room.
 */
#include <algorithm>

#include "diagnostics/guard/resource_guard.h"
#include "render/display_modes.h"

namespace {

constexpr double SampleAge = 1.75;            // seconds; an older reading says nothing
constexpr std::uint32_t HeadroomMargin = 60;  // tenths of a degree below the ceiling

// To leave a tier for the next better one the card must stay this far below the ceiling for this long.
struct Release {
    int headroom;  // tenths of a degree
    double seconds;
};
// Indexed by the tier being left: tier 2 needs 17 degrees of room for 12 seconds, tier 1 needs 23
// for 25.
constexpr Release ReleaseOf[] = {{0, 0}, {230, 25}, {170, 12}};
constexpr int LowestTierHeadroom = 80, ReducedHeadroom = 110, ReducedHeadroomShared = 160;

}  // namespace

void updateCadenceTier(CadenceState& state, double sampleTime, std::uint32_t temperature,
                       std::uint32_t ceiling, bool dedicated) {
    if (sampleTime <= state.lastSample) return;
    if (state.tier == -1) state.tier = dedicated ? 0 : 1;
    // A gap in the readings breaks the cool spell, as nobody knows how warm the card was
    // meanwhile.
    if (sampleTime - state.lastSample > SampleAge) state.holdStart = -1;
    state.lastSample = sampleTime;

    // Both are made signed first, so a card above its ceiling gives a negative number and not a
    // huge one.
    const int headroom = static_cast<int>(ceiling) - static_cast<int>(temperature);
    if (headroom <= LowestTierHeadroom) {
        state.tier = 2;
    } else if (state.tier > 0) {
        const Release& release = ReleaseOf[state.tier];
        if (headroom >= release.headroom) {
            if (state.holdStart == -1) state.holdStart = sampleTime;
            if (sampleTime - state.holdStart < release.seconds) return;
            --state.tier;
        }
    } else if (headroom <= (dedicated ? ReducedHeadroom : ReducedHeadroomShared)) {
        state.tier = 1;
    }
    // Reached after a tier change or a reading without enough room, so the next spell starts from
    // nothing.
    state.holdStart = -1;
}

int presentIntervalForRate(const CadenceState& state, int refreshHz) {
    if (state.tier < 1) return 1;
    const int rate = refreshHz >= 20 && refreshHz <= 1000 ? refreshHz : 60;
    // Rounds to about 20 or 30 frames a second: at 60 Hz tier 2 gives 70 / 20 = 3 and tier 1 gives
    // 75 / 30 = 2. At 144 Hz tier 1 would give 5 and is held at 4.
    return std::clamp(state.tier == 2 ? (10 + rate) / 20 : (15 + rate) / 30, 1, 4);
}

bool gpuHasThermalHeadroom(const ResourceGuard& guard, double now) {
    return guard.sensorValid && guard.temperature + HeadroomMargin < guard.ceiling &&
           now - guard.lastValidSampleTime < SampleAge;
}

bool hasModeHeadroom(const ResourceGuard& guard, double now) {
    // Without an open sensor there is nothing to judge by, and the mode is allowed.
    return !guard.sensor.isOpen() || gpuHasThermalHeadroom(guard, now);
}
