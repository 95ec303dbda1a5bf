// The last values of a function of one coordinate. Tiles ask for them along lattice rows, so that what
// depends on x alone is worked out once a column.
#pragma once

#include <array>
#include <limits>

#include "foundation/seed.h"
#include "world/layout/grid.h"

// compute(at), from this thread's memory where it stands there. Valid until the next call with another `at`.
template <auto compute>
const auto& remembered(double at) {
    struct Slot {
        double at = std::numeric_limits<double>::quiet_NaN();
        std::uint64_t seed = 0;
        decltype(compute(0.0)) value{};
    };
    static thread_local std::array<Slot, 256> slots;

    // Neighbouring lattice columns, and the wider ones of coarse tiles, fall into different slots.
    const auto column = static_cast<std::int64_t>(std::floor(at / LatticePitch + 0.5));
    Slot& slot = slots[static_cast<std::size_t>((column ^ (column >> 8)) & 255)];
    if (slot.at != at || slot.seed != WorldSeed) slot = {at, WorldSeed, compute(at)};
    return slot.value;
}
