// Moments of the errand with the white ferry. Eyes and targets from the site's landing stage or position.
#pragma once

#include "album/journey_studies.h"

// clang-format off
inline constexpr ErrandPropView RainWheel[] = {
    {"wheel-dry", 241, 0, false},   // the rain wheel waits for rain
    {"wheel-wet", 541, 0, false},   // the rain wheel in the lodge: first morning rain runs over the full drum
    {"coil", 556, 2 * Pi, false},   // the same drum after one turn: a copper coil half wound
    {"silver", 571, 4 * Pi, true},  // the wound coil, seen from outside
};

inline constexpr FerryErrandView FamilyMoments[] = {
    // the silent window of the stranded ferry
    {"oy-silent", Errand::unmet, 94, 0, {0.422, 1.61, -6.48}, {0, 2.19, 0}, false, false},
    // Oyla's hand knocks on the ferry's lit window
    {"oy-knock", Errand::unmet, 98.4, 0, {2.7, 1.62, -4.9}, {0.3, 2.4, -1.4}, false, false},
    // the window close by: Oyla answers
    {"oy-close", Errand::asked, 99, 1.1, {0.9, 2.3, -2.5}, {0.1, 2.4, -1}, false, false},
    // she lifts her hand: the given coil glows in the wheel engine beside the window
    {"oy-lift", Errand::ready, 100, 1.2, {-2.9, 1.62, -5.4}, {-0.2, 2.2, -1.4}, true, false},
    // dusk: the whole ferry waits on its stage for an answer
    {"oy-wait", Errand::channelRuns, 166, 0, {7.9, 1.62, -10.6}, {0.3, 2.3, -0.5}, false, false},
    // along the ferry's side from its stern: the row of windows
    {"oy-side", Errand::channelRuns, 104, 0, {4.2, 1.62, -5.3}, {-1.5, 2.45, -1.3}, false, false},
    // landed at Wind Steps: both stand together in the bow window
    {"oy-together", Errand::done, 640, 6.4, {-8.9, 1.9, -1.5}, {-3.7, 3.25, 0}, true, false},
    // they leave the window
    {"oy-leave", Errand::done, 642, 7.9, {-8.3, 1.9, 1.1}, {-3.7, 3.25, 0}, true, false},
    // the ferry with its sail torn open, seen from the hall's lookout
    {"oy-torn", Errand::arrived, 646, 0, {-3.2, 7, 10.5}, {-2.6, 2.6, 0.4}, false, true},
    // as oy-silent, at Wind Steps by night: home, all quiet
    {"oy-quiet", Errand::done, 344, 200, {0.422, 1.61, -6.48}, {0, 2.19, 0}, true, false},
};

inline constexpr FerryBoatView FerryScenes[] = {
    // the ferry, small on its stage
    {"small-boat", Errand::unmet, {5, 1.59, -16}, {0, 2.38, 0}, 74, false},
    // the wheel engine that cools the ferry stands still
    {"pump", Errand::unmet, {2.3, 1.6, -6.3}, {0, 1.05, -3.24}, 74, false},
    // the screen gate, clogged with ash, its rope hanging
    {"screen", Errand::asked, {2.3, 1.6, -24.4}, {0, 1, -28.3}, 98, false},
    // the dry cooling channel, leaves on its bed
    {"drain", Errand::asked, {1, 1.6, -22.4}, {-0.1, 0, -18.9}, 98, false},
    // released water runs down the channel towards the ferry
    {"released", Errand::channelRuns, {1.9, 1.6, -25.6}, {-0.3, 0, -19}, 100, false},
    // the ferry by night, all its lamps lit
    {"lit-ferry", Errand::channelRuns, {5.6, 1.6, -11.5}, {-0.1, 2.5, 0}, 300, false},
    // the grate hoisted on its ring, water below it
    {"hoist", Errand::channelRuns, {-1.5, 1.6, -25.5}, {0.1, 1.35, -28.3}, 100, false},
    // the hub of the wheel engine with its burnt coil
    {"empty", Errand::channelRuns, {0.35, 1.6, -4.75}, {0, 1.13, -3.5}, 102, false},
    // the ferry's port side and bow by day
    {"port", Errand::channelRuns, {-7.6, 1.6, -9.4}, {-0.4, 2.5, -0.6}, 104, false},
    // the given coil glows in the hub
    {"gift", Errand::ready, {-0.3, 1.6, -4.7}, {0, 1.13, -3.5}, 106, false},
    // the given coil by night, its light on the engine
    {"gift-night", Errand::ready, {-1.9, 1.6, -6.9}, {0.1, 1.4, -2.6}, 300, false},
    // as port, at dawn after the rain
    {"port-dawn", Errand::ready, {-7.6, 1.6, -9.4}, {-0.4, 2.5, -0.6}, 585, false},
    // the ferry's rope coiled on the mooring post at Wind Steps
    {"wind-coil", Errand::done, {-7.9, 1.6, 1.5}, {-6.29, 0.95, 0.02}, 640, false},
    // holes in the torn sail, close
    {"wind-torn", Errand::arrived, {-3.4, 5.9, 6.3}, {-2.3, 3.2, 0.6}, 644, true},
    // the saved saplings in their pots before the ferry
    {"nursery", Errand::done, {2.9, 1.6, 6.2}, {0.4, 1, 3.5}, 640, false},
};

inline constexpr FerryBoatView FerryAtHome[] = {
    // garlands hang like a bracelet over the ferry's bow
    {"bracelet", Errand::done, {-9.1, 1.6, -2.2}, {-5.3, 2, 0}, 640, false},
    // from winch to mooring post: the track of the rope
    {"post-track", Errand::arrived, {-9.6, 1.6, 4.9}, {-5.9, 0.8, 1.4}, 644, false},
    // the ferry at home in falling ash
    {"home-ash", Errand::done, {8.8, 1.6, 10.6}, {-0.2, 2.4, 0}, 462, false},
    // as home-ash, in the rain that washes it off
    {"home-rain", Errand::done, {8.8, 1.6, 10.6}, {-0.2, 2.4, 0}, 552, false},
    // three years later: from the old steps over the court to the ferry
    {"old-steps", Errand::done, {-41.2, 2.6, 1.4}, {-6, 1.4, 0}, 2800, false},
    // the screen gate in falling ash, clogged
    {"sluice-ash", Errand::asked, {-2.6, 1.6, -23.6}, {0, 1, -28.3}, 466, false},
    // as sluice-ash, open, in the morning rain
    {"sluice-wet", Errand::channelRuns, {-2.6, 1.6, -23.6}, {0, 1, -28.3}, 552, false},
    // the capstan bench, its lamp amber, waiting for a coil
    {"wind-box", Errand::adrift, {-3.1, 1.6, 6.3}, {-5.5, 0.95, 3.8}, 640, true},
    // the catch line runs from the capstan up to the ferry beyond the rim
    {"wind-carrier", Errand::adrift, {-6.7, 1.62, 7.3}, {9, 8.6, -11}, 640, true},
};

inline constexpr WindStepsView OverWindSteps[] = {
    {"wind-return", 0.012, -0.355, 74},  // back on the court
    {"wind-cross", 34, -0.52, 100},      // the hall crosses the court low: pad, gangway and deck below
    {"wind-dark", 0.012, -0.21, 344},    // the landed hall at Wind Steps by night
    {"wind-washed", 9, -0.3, 588},       // the hall over the court washed by the morning rain
};

inline constexpr WindStepsWalkView WindStepsWalks[] = {
    // astern of the ferry
    {"wind-stern", 32.076, -18.158, -1.605, -0.225, 692.873, true},
    // creeping along under the ferry's hull
    {"wind-creep", 25.6, -22.9, -0.86, 0.03, 98, true},
    // a dry place in the rain: under the deck's roof, the hall outside
    {"wind-dry", -27.3, -7.6, 1.069, -0.014, 552, false},
    // the hall's stern with its gangway down: the way out
    {"wind-egress", -1.6, -19.2, 0.07, 0.1, 102, false},
    // the plateau's rim: the valley far below
    {"wind-rim", -6, -47, 2.72, -0.16, 98, false},
    // as wind-rim, when night comes up from the valley
    {"wind-rim-night", -6, -47, 2.72, -0.16, 193, false},
    // the meadow before the court: deck, hall and ferry in a row
    {"wind-plain", -1, 37, -3.034, 0.05, 640, false},
};

inline constexpr WindStepsView WindDescent[] = {
    {"wind-descent", 64.79, -1.39, 537},  // straight down on the court in the rain
};

inline constexpr RainHouseErrandView ChannelBank[] = {
    {"bank-dry", Errand::asked, -273.825, -0.265, false, 332, 0},     // the dry channel by night
    {"bank-open", Errand::channelRuns, -296.3, -0.12, false, 98, 0},  // the channel from the open gate, ferry at its end
    {"bank-wire", Errand::pulling, -292.4, -0.34, false, 98, 0},      // the gate's rope in hand, pulled along the dry channel
    {"bank-run", Errand::channelRuns, -292.4, -0.34, false, 100, 0},  // as bank-wire, the rope let go: water runs
    {"bank-wet", Errand::channelRuns, -285.2, -0.16, false, 552, 0},  // the way to the ferry in the morning rain
    {"bank-ash", Errand::asked, -285.2, -0.16, false, 466, 0},        // as bank-wet, before: ash falls, the channel is dry
    {"bank-flow", Errand::ready, -277.6, -0.3, false, 640, 0},        // the lower channel flows under the turning wheel engine
};

inline constexpr WindStepsFerryView Saplings[] = {
    // the saplings on the quay
    {"seed-day", {17.754, 0, -11.307}, Pi, -0.242, 674.48, false, false, 616},
    // the saplings, just set down
    {"seed-young", {19.9, 0, -12.35}, -2.959, -0.273, 640, false, false, 616},
    // the same at dawn
    {"seed-dawn", {19.9, 0, -12.35}, -2.959, -0.273, 590, false, false, 300},
    // past the saplings to the mooring post
    {"seed-post", {22.6, 0, -12.7}, -2.005, -0.056, 640, false, false, 616},
    // saplings and the moored ferry in one view
    {"seed-moor", {25.6, 0, -8.2}, -2.47, 0.031, 644, false, false, 616},
    // the same pots when the sail tore: earth and shards
    {"seed-lost", {19.9, 0, -12.35}, -2.959, -0.273, 650, false, true, 616},
    // the same in the morning rain
    {"seed-rain", {19.9, 0, -12.35}, -2.959, -0.273, 552, false, false, 300},
    // the same three years later, grown tall
    {"seed-old", {19.9, 0, -12.35}, -2.959, -0.084, 2834.48, false, false, 20},
    // from above into the pots: soil and stems
    {"seed-bed", {19.7, 0, -13.3}, -2.971, -0.755, 660, false, false, 616},
    // the same by night under the quay's two lamps
    {"seed-night", {19.9, 0, -12.35}, -2.959, -0.273, 344, false, false, 20},
    // the hall with its helm, and the family's quay beside it
    {"seed-helm", {32, 0, -2}, -1.886, 0.021, 640, false, false, 616},
    // the row of pots from the west, looking east
    {"seed-east", {16.4, 0, -13.6}, 1.752, -0.055, 640, false, false, 616},
    // a needle of rock on the horizon over the row of saplings
    {"seed-needle", {22.9, 0, -13.4}, -1.58, 0.063, 640, false, false, 616},
    // the roots of the great tree east of the quay
    {"seed-root", {50.5, 0, -8.2}, -2.034, -0.293, 640, false, false, 616},
    // back to the quay from the court's edge
    {"seed-back", {9.6, 0, -9.8}, 2.086, -0.001, 640, false, false, 616},
    // the quay and the court from the hill in the east
    {"seed-hill", {46, 0, -27}, -1.149, -0.059, 640, false, false, 616},
    // an inlet of the valley in the plateau's rim
    {"seed-inlet", {-47, 0, -50}, 3.01, -0.2, 100, false, false, 20},
    // the same at nightfall, when all is hushed
    {"seed-hush", {19.9, 0, -12.35}, -2.959, -0.273, 178, false, false, 20},
    // the same in falling ash, like snow
    {"seed-snow", {19.9, 0, -12.35}, -2.959, -0.273, 466, false, false, 20},
};

inline constexpr WindStepsErrandView CapstanMoments[] = {
    // silk garlands raised over the ferry's bow
    {"silk-bow", {9.4, 0, -19.8}, 1.212, 0.193, 660, Errand::done, 11, false, false, false},
    // the capstan without a coil, its line slack
    {"winch-dry", {10.6, 0, -12.1}, 2.232, -0.202, 640, Errand::adrift, 0, false, true, false},
    // the spare coil is set on the capstan
    {"winch-pay", {11.3, 0, -13.1}, 2.313, -0.38, 642, Errand::hauledIn, 0.6, false, true, true},
    // late: the ferry comes in over the capstan at dusk
    {"winch-late", {8.2, 0, -10.4}, 2.216, 0.461, 170, Errand::hauledIn, 6.2, false, true, false},
    // the turning capstan from its side, line running out
    {"winch-side", {13.9, 0, -8.9}, -3.048, 0, 644, Errand::hauledIn, 3, false, true, true},
    // the end of the haul: ferry down, capstan still
    {"winch-end", {8.6, 0, -13.2}, 1.976, 0.042, 646, Errand::arrived, 0, false, true, true},
};
